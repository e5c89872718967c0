/*
 * Keeps a folder of generated files up to date with the recipes that make them. group() sets the
 * name and stamp that the following picture(), sheet() and file() calls copy into their recipes,
 * so it must come first. make() compares those stamps with the record in the folder, runs the
 * stale recipes through sideBySide() and records the results; contactSheet() runs the `show`
 * functions instead and writes no files. Recipes run on several threads at once, so make() guards
 * its record and counters with a mutex.
 */
#include "pack/core/Pack.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <future>
#include <mutex>
#include <set>
#include <sstream>
#include <stdexcept>
#include <thread>

#include "pack/core/Caption.h"
#include "pack/core/SpriteSheet.h"
#include "pack/core/Stamps.h"

namespace fs = std::filesystem;

namespace {
const char* const RECORD_NAME = ".made";  // lists the files that were made, each with the stamp of its sources

// A file that cannot be opened gives an empty string, so a first run starts with an empty record.
std::string read(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// Writes to a temporary file and renames it: readers see the old file or the new one, never half of one.
void write(const fs::path& path, const std::string& bytes) {
    fs::create_directories(path.parent_path());
    fs::path half = path;
    half += ".part";
    std::ofstream file(half, std::ios::binary);
    file.write(bytes.data(), std::streamsize(bytes.size()));
    file.close();
    // close() flushes, so a full disk shows here, before the rename replaces the old file.
    if (!file) throw std::runtime_error("Could not write " + half.string());
    fs::rename(half, path);
}

std::map<std::string, std::string> readRecord(const fs::path& path) {
    std::map<std::string, std::string> stamps;
    std::string text = read(path);
    // Without a line break, rfind() gives npos; adding 1 wraps to 0 and empties the text.
    text.resize(text.rfind('\n') + 1);  // the last line may have been cut short
    std::istringstream lines(text);
    // A name reaches to the end of its line and may hold blanks. A later line for the same name
    // wins, which make() needs because it appends.
    for (std::string stamp, name; lines >> stamp && std::getline(lines >> std::ws, name);) stamps[name] = stamp;
    return stamps;
}
}  // namespace

void sideBySide(int count, const std::function<void(int)>& work) {
    // The caller works, too, and another thread joins in whenever a core is free. So a job may call sideBySide() itself
    // without crowding out the others.
    static std::atomic<int> idle{int(std::thread::hardware_concurrency()) - 1};
    std::atomic<int> next{0};
    std::exception_ptr failure;
    std::mutex guard;
    std::vector<std::thread> helpers;
    std::function<void()> run = [&] {
        for (int i = next++; i < count; i = next++) {
            if (next < count) {
                // Takes a free core from the count; if there was none, the else branch gives it
                // back.
                if (idle-- > 0) {
                    std::lock_guard lock(guard);
                    helpers.emplace_back([&] {
                        run();
                        ++idle;
                    });
                } else {
                    ++idle;
                }
            }
            try {
                work(i);
            } catch (...) {
                std::lock_guard lock(guard);
                // Only the first exception is kept; the remaining jobs still run.
                if (!failure) failure = std::current_exception();
            }
        }
    };
    run();
    ++idle;  // this thread only waits for the others from here on: its core is free
    // Helpers may start more helpers, so the list can grow during this loop. The lock is let go
    // before join(), since a running helper needs it to add another. Once the end is reached, no
    // helper is left that could.
    for (std::size_t i = 0;; ++i) {
        std::thread helper;
        {
            std::lock_guard lock(guard);
            if (i == helpers.size()) break;
            helper = std::move(helpers[i]);
        }
        helper.join();
    }
    // The caller takes its core back. The count may drop below 0 for a while, and then no helper
    // starts.
    --idle;
    if (failure) std::rethrow_exception(failure);
}

void Pack::group(const std::string& name, const std::string& folders) {
    _group = name;
    std::string all;
    std::istringstream words("core " + folders);
    for (std::string folder; words >> folder;) all += FOLDER_STAMPS.at(folder);
    std::uint64_t hash = 0xcbf29ce484222325;
    for (char letter : all) hash = (hash ^ std::uint8_t(letter)) * 0x100000001b3;
    char text[17];
    std::snprintf(text, sizeof text, "%016llx", static_cast<unsigned long long>(hash));
    _stamp = text;
}

void Pack::picture(const std::string& path, std::function<Image()> make) {
    auto bytes = [=] {
        Image image = make();
        return path.ends_with(".jpg") ? image.jpeg() : image.png();
    };
    // The contact sheet calls make() anew and labels the picture with its bare file name:
    // "a/b.jpg" becomes "b".
    file(path, bytes, [=] { return Pictures{{fs::path(path).stem().string(), make()}}; });
}

void Pack::sheet(const std::string& name, std::function<Pictures()> make) {
    std::string path = "sprite/" + name;
    auto files = [=] {
        SpriteSheet sheet(make());
        return Files{{path + ".png", sheet.image.png()}, {path + ".xml", sheet.atlas}};
    };
    // One recipe for both files: if either is stale, both are made again, so that atlas and
    // picture match.
    _recipes.push_back({_group, _stamp, {path + ".png", path + ".xml"}, files, make});
}

void Pack::file(const std::string& path, std::function<std::string()> make, std::function<Pictures()> show) {
    _recipes.push_back({_group, _stamp, {path}, [=] { return Files{{path, make()}}; }, std::move(show)});
}

bool Pack::make(const std::string& folder, const std::string& onlyGroup) {
    fs::path root = folder, recordPath = root / RECORD_NAME;
    fs::create_directories(root);
    std::map<std::string, std::string> made = readRecord(recordPath);

    std::set<std::string> known;
    std::vector<const Recipe*> due;
    for (const Recipe& recipe : _recipes) {
        // Recipes of other groups count as known, too; otherwise a run for one group would delete
        // their files.
        known.insert(recipe.paths.begin(), recipe.paths.end());
        // made[path] adds an empty stamp for an unknown path; the loop at the end leaves those
        // out.
        auto fresh = [&](const std::string& path) { return made[path] == recipe.stamp && fs::exists(root / path); };
        bool wanted = onlyGroup.empty() || recipe.group == onlyGroup;
        if (wanted && !std::all_of(recipe.paths.begin(), recipe.paths.end(), fresh)) due.push_back(&recipe);
    }
    // Only files named in the record are deleted; others in the folder stay.
    std::erase_if(made, [&](const auto& entry) {
        if (known.count(entry.first)) return false;
        fs::remove(root / entry.first);
        return true;
    });

    // Each file is recorded as soon as it is written: after an interruption the next run continues from there.
    std::ofstream record(recordPath, std::ios::app);
    std::mutex guard;
    std::size_t done = 0, failed = 0;
    auto makeOne = [&](int index) {
        const Recipe& recipe = *due[index];
        std::string failure;
        try {
            for (const auto& [path, bytes] : recipe.make()) write(root / path, bytes);
        } catch (const std::exception& error) {
            failure = error.what();
        }
        std::lock_guard lock(guard);
        ++done;
        if (!failure.empty()) {
            ++failed;
            std::fprintf(stderr, "%s: %s\n", recipe.paths[0].c_str(), failure.c_str());
            return;
        }
        for (const std::string& path : recipe.paths) {
            made[path] = recipe.stamp;
            record << recipe.stamp << ' ' << path << '\n';
        }
        record.flush();
    };
    // Runs apart so that this thread can report every 5 seconds: 30 of 120 gives 25 %.
    auto work = std::async(std::launch::async, [&] { sideBySide(int(due.size()), makeOne); });
    while (work.wait_for(std::chrono::seconds(5)) != std::future_status::ready) {
        std::lock_guard lock(guard);
        std::fprintf(stderr, "Art and sound: %zu %%\n", done * 100 / due.size());
    }
    work.get();
    record.close();

    // The record has grown by a line for each file made; this rewrites it with one line per path.
    // It is closed first, since write() replaces the file.
    std::string lines;
    for (const auto& [path, stamp] : made) {
        if (!stamp.empty()) lines += stamp + ' ' + path + '\n';
    }
    write(recordPath, lines);
    return failed == 0;
}

Image Pack::contactSheet(const std::string& name) const {
    std::vector<const Recipe*> shown;
    for (const Recipe& recipe : _recipes) {
        if (recipe.show && (recipe.group == name || recipe.paths[0].starts_with(name))) shown.push_back(&recipe);
    }
    if (shown.empty()) throw std::runtime_error("Nothing that can be shown is called " + name);

    std::vector<Pictures> parts(shown.size());
    // Each job fills a slot of its own, so no lock is needed and the recipes keep their order.
    sideBySide(int(shown.size()), [&](int i) { parts[i] = shown[i]->show(); });
    Pictures pictures;
    for (Pictures& part : parts) {
        // show only some frames of long animations, unless there is a single recipe
        std::size_t step = parts.size() == 1 || part.size() <= 16 ? 1 : part.size() / 8;
        // 20 frames give a step of 2 and show 10; 100 give 12 and show 9.
        for (std::size_t i = 0; i < part.size(); i += step) {
            auto& [label, image] = part[i];
            Image::Area kept = image.trim();
            pictures.push_back({label, image.cut(kept.x, kept.y, kept.width, kept.height)});
        }
    }

    constexpr int WIDTH = 1600, CAPTION = 12, SPACE = 6;
    struct Place {
        int x, y;
    };
    std::vector<Place> places;
    int x = SPACE, y = SPACE, row = 0;
    for (const auto& [label, image] : pictures) {
        int cell = std::max(image.width(), captionWidth(label));
        // The first picture of a row stays even if it is too wide, and lay() cuts it off; a break
        // there would only add an empty row.
        if (x > SPACE && x + cell + SPACE > WIDTH) {
            x = SPACE;
            y += row + CAPTION + SPACE;
            row = 0;
        }
        places.push_back({x, y});
        x += cell + SPACE;
        row = std::max(row, image.height());
    }
    // `y` is the top of the last row, whose height has not been added yet.
    Image sheet(WIDTH, y + row + CAPTION + SPACE);
    for (int i = 0; i < sheet.height(); ++i) {
        for (int j = 0; j < WIDTH; ++j) {
            std::uint8_t* pixel = sheet.at(j, i);
            pixel[0] = 14, pixel[1] = 22, pixel[2] = 34, pixel[3] = 255;
        }
    }
    for (std::size_t i = 0; i < pictures.size(); ++i) {
        const auto& [label, image] = pictures[i];
        sheet.lay(image, places[i].x, places[i].y);
        writeCaption(sheet, label, places[i].x, places[i].y + image.height() + 1);
    }
    return sheet;
}

std::set<std::string> Pack::paths() const {
    std::set<std::string> all;
    for (const Recipe& recipe : _recipes) all.insert(recipe.paths.begin(), recipe.paths.end());
    return all;
}

void Pack::list() const {
    for (const Recipe& recipe : _recipes) {
        for (const std::string& path : recipe.paths) std::printf("%s %s\n", recipe.group.c_str(), path.c_str());
    }
}
