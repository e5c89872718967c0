/*
 * Runs the command line of the tool that makes the game's art, sound and fonts. Every run first
 * registers all groups with one Pack, whatever the command, and then picks the command by the
 * first word and the number of words. The exit code is 0 for success, 1 for a failure or for
 * faults found, and 2 when the words fit no command.
 */
#include <cstdio>
#include <exception>
#include <fstream>
#include <string>
#include <vector>

#include "pack/core/Pack.h"
#include "pack/tables/GameTables.h"
#include "pack/tables/TableChecker.h"
#include "pack/texts/Texts.h"

// Each function is defined in the folder that it is named after.
void addBase(Pack& pack);
void addFonts(Pack& pack);
void addIcons(Pack& pack);
void addKit(Pack& pack);
void addPortraits(Pack& pack);
void addShips(Pack& pack);
void addSky(Pack& pack);
void addSound(Pack& pack);
void addTables(Pack& pack);
void addTexts(Pack& pack);
void addWorld(Pack& pack);

namespace {
const char* const USAGE =
    "castovar-pack FOLDER [--only GROUP]   makes the game's art, sound and fonts, as far as they are out of date\n"
    "castovar-pack --sheet NAME FILE.png   one contact sheet of a group, or of all files whose path begins with NAME\n"
    "castovar-pack --list                  groups and files\n"
    "castovar-pack --check [FOLDER]        what is wrong with the tables, and which texts, pictures and sounds they "
    "lack;\n"
    "                                      with a finished folder also which frames the sheets lack\n";

int check(const Pack& pack, const std::string& folder) {
    const GameTables& tables = GameTables::game();
    std::vector<std::string> frames;
    // Without a folder the list stays empty and adds nothing to the count.
    if (!folder.empty()) frames = missingFrames(tables, folder);
    std::size_t faults = 0;
    for (auto& lines :
         {faultsOfTables(tables), missingTexts(tables, allTexts("en")), missingArt(tables, pack.paths()), frames}) {
        // Faults go to standard output and the total to standard error, so a redirected list holds
        // nothing but faults.
        for (const std::string& line : lines) std::printf("%s\n", line.c_str());
        faults += lines.size();
    }
    std::fprintf(stderr, "The tables have %zu faults\n", faults);
    return faults ? 1 : 0;
}

int run(const std::vector<std::string>& words) {
    Pack pack;
    // Slow groups come first, so that no long job runs alone at the end.
    addSky(pack);
    addShips(pack);
    addBase(pack);
    addWorld(pack);
    addIcons(pack);
    addSound(pack);
    addPortraits(pack);
    addKit(pack);
    addFonts(pack);
    addTables(pack);
    addTexts(pack);

    if (words.size() == 1 && words[0] == "--list") {
        pack.list();
        return 0;
    }
    if (!words.empty() && words[0] == "--check" && words.size() <= 2)
        return check(pack, words.size() == 2 ? words[1] : "");
    if (words.size() == 3 && words[0] == "--sheet") {
        // The picture is finished before the file is opened, since opening empties an existing
        // file. If contactSheet throws, the old file stays.
        std::string bytes = pack.contactSheet(words[1]).png();
        std::ofstream file(words[2], std::ios::binary);
        file << bytes;
        // Closing flushes the buffer, so the test below also catches a write that fails only at
        // the end, as on a full disk.
        file.close();
        if (file) return 0;
        std::fprintf(stderr, "Could not write %s\n", words[2].c_str());
        return 1;
    }
    if (!words.empty() && !words[0].starts_with("-")) {
        if (words.size() == 1) return pack.make(words[0], "") ? 0 : 1;
        if (words.size() == 3 && words[1] == "--only") return pack.make(words[0], words[2]) ? 0 : 1;
    }
    // Reached with no words, with an unknown option or with a wrong count, such as --sheet without
    // a file.
    std::fputs(USAGE, stderr);
    return 2;
}
}  // namespace

int main(int count, char** words) {
    try {
        return run({words + 1, words + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
