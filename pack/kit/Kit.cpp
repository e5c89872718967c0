/*
 * Builds the interface library and its contact sheet from the list of picture orders. library()
 * reads the orders, draws and packs the pictures, then writes them in list order. show() reads and
 * draws them again, but keeps the images and adds stretched samples. Each call that sideBySide()
 * makes writes only to its own slot of a vector sized beforehand, so the results match the list
 * whichever picture is finished first.
 */
#include <algorithm>
#include <cmath>
#include <fstream>
#include <numbers>
#include <stdexcept>

#include "base/LibraryFile.h"
#include "pack/core/Pack.h"
#include "pack/kit/Skins.h"
#include "pack/tables/Project.h"

// The interface library: every picture and symbol that windows request by name. pictures.txt lists them.
namespace {

std::vector<PictureOrder> orders() {
    std::ifstream list(projectFile("pack/lists/pictures.txt"));
    if (!list) throw std::runtime_error("pack/lists/pictures.txt is missing");
    return readOrders(list);
}

Image draw(const PictureOrder& order) {
    Canvas canvas(order.width, order.height);
    drawSkin(canvas, order);
    return canvas.image();
}

// The tutorial's arrow swings to and fro before its target. All other symbols have a single frame.
LibraryFile::Symbol symbolOf(const PictureOrder& order) {
    if (order.name != "ArrowMC") return {0, {{order.name, 0, 0}}};
    constexpr int STEPS = 24;
    constexpr double SWING = 7;
    LibraryFile::Symbol arrow{24, {}};
    for (int i = 0; i < STEPS; ++i) {
        // back grows from 0 to 14 at step 12 and returns. Step 24 would equal step 0, so it is
        // left out and the swing repeats without a halt. At a width of 60, x goes from -60 to -74:
        // the picture's right edge rests at 0.
        double back = SWING * (1 - std::cos(2 * std::numbers::pi * i / STEPS));
        arrow.frames.push_back({order.name, int(-order.width - back), -order.height / 2});
    }
    return arrow;
}

std::string library() {
    const std::vector<PictureOrder> wanted = orders();
    std::vector<std::string> packed(wanted.size());
    sideBySide(int(wanted.size()), [&](int i) { packed[i] = draw(wanted[i]).png(); });
    LibraryWriter writer;
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        const PictureOrder& order = wanted[i];
        // Pointer and size refer to the text in packed[i], which must stay unchanged until
        // writer.file() is done.
        LibraryFile::Bytes png{reinterpret_cast<const std::uint8_t*>(packed[i].data()), packed[i].size()};
        std::optional<LibraryFile::Grid> grid;
        if (order.grid)
            grid = {int(order.grid->x), int(order.grid->y), int(order.grid->width), int(order.grid->height)};
        writer.addPicture(order.name, {order.width, order.height, png, grid});
        if (order.name.ends_with("MC")) writer.addSymbol(order.name, symbolOf(order));
    }
    std::vector<std::uint8_t> file = writer.file();
    return {file.begin(), file.end()};
}

// Maps a coordinate of a stretched picture back to the source. The middle cell (start, size) fills the space between
// the edges, from the middle of its first pixel to the middle of its last.
double source(double at, double start, double size, double whole, double target) {
    double more = target - whole;
    // For a source 30 wide with a middle cell of 10 at 10, and a target of 50, more is 20. Then 5
    // stays 5, 25 becomes 10.5 + 15 * 9 / 30 = 15, and 45 becomes 25.
    if (more <= 0 || at < start) return at;
    if (at > start + size + more) return at - more;
    return start + 0.5 + (at - start) * (size - 1) / (size + more);
}

// Stretches a picture by nine slices as the client does, for contact sheets.
Image stretched(const Image& image, const Rectangle& grid, int width, int height) {
    // Never smaller than the image, as source() only widens.
    Image large(std::max(width, image.width()), std::max(height, image.height()));
    for (int y = 0; y < large.height(); ++y) {
        for (int x = 0; x < large.width(); ++x) {
            // Pixel middles go in at x + 0.5. Taking 0.5 off the result gives a column index,
            // whose fraction sets the blend.
            double left = source(x + 0.5, grid.x, grid.width, image.width(), large.width()) - 0.5;
            double top = source(y + 0.5, grid.y, grid.height, image.height(), large.height()) - 0.5;
            double sum[4] = {};
            for (int i = 0; i < 4; ++i) {
                int column = std::clamp(int(std::floor(left)) + i % 2, 0, image.width() - 1);
                int row = std::clamp(int(std::floor(top)) + i / 2, 0, image.height() - 1);
                // The left or upper neighbour weighs 1 - fraction, the other the fraction: 0.25
                // gives 0.75 and 0.25.
                double share =
                    std::abs(1 - i % 2 - (left - std::floor(left))) * std::abs(1 - i / 2 - (top - std::floor(top)));
                const std::uint8_t* from = image.at(column, row);
                // Colours are weighted by alpha and divided by the summed alpha below, so
                // transparent neighbours do not tint the edges.
                for (int j = 0; j < 3; ++j) sum[j] += share * from[j] * from[3];
                sum[3] += share * from[3];
            }
            std::uint8_t* to = large.at(x, y);
            for (int j = 0; j < 3 && sum[3] > 0; ++j) to[j] = std::uint8_t(sum[j] / sum[3] + 0.5);
            to[3] = std::uint8_t(sum[3] + 0.5);
        }
    }
    return large;
}

Pack::Pictures show() {
    const std::vector<PictureOrder> wanted = orders();
    std::vector<Image> images(wanted.size());
    sideBySide(int(wanted.size()), [&](int i) { images[i] = draw(wanted[i]); });
    Pack::Pictures pictures;
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        const PictureOrder& order = wanted[i];
        // The sample has to be made first, as the image is moved away below.
        if (order.grid && order.state == ButtonState::UP)
            pictures.emplace_back(order.name + " large", stretched(images[i], *order.grid, 240, 72));
        pictures.emplace_back(order.name, std::move(images[i]));
    }
    return pictures;
}

}  // namespace

void addKit(Pack& pack) {
    pack.group("kit", "kit lists icons portraits ships sky solid LibraryFile");
    pack.file("ui/Interface.library", library, show);
}
