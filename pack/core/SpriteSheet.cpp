#include "pack/core/SpriteSheet.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <sstream>

namespace {
constexpr int GAP = 2;  // transparent pixels between frames, so that smoothing never mixes neighbours

struct Place {
    Image::Area area;  // the part of the frame that has pixels
    int x = 0;
    int y = 0;
};

// Places frames in rows of falling height, at most `width` wide. Returns the total height.
int arrange(std::vector<Place>& places, const std::vector<int>& order, int width) {
    int x = GAP, y = GAP, row = 0;
    for (int index : order) {
        Place& place = places[index];
        if (x + place.area.width + GAP > width) {
            x = GAP;
            y += row + GAP;
            row = 0;
        }
        place.x = x;
        place.y = y;
        x += place.area.width + GAP;
        row = std::max(row, place.area.height);
    }
    return y + row + GAP;
}
}  // namespace

SpriteSheet::SpriteSheet(const std::vector<Picture>& frames) {
    std::vector<Place> places(frames.size());
    double area = 0;
    int widest = 0;
    for (std::size_t i = 0; i < frames.size(); ++i) {
        Image::Area& kept = places[i].area;
        kept = frames[i].second.trim();
        if (kept.width == 0) kept = {0, 0, 1, 1};
        area += double(kept.width + GAP) * (kept.height + GAP);
        widest = std::max(widest, kept.width + 2 * GAP);
    }
    std::vector<int> order(frames.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(),
                     [&](int a, int b) { return places[a].area.height > places[b].area.height; });

    // Try some widths near the square root of the area, and the widest that is drawn fast. The sheet with the least
    // waste wins.
    constexpr int LIMIT = 2046;
    int width = 0, height = 0;
    for (int i = 0; i <= 12; ++i) {
        int tried = i == 12 ? LIMIT : int(std::sqrt(area) * (1 + 0.03 * i)) + GAP;
        tried = std::max(widest, tried);
        int reached = arrange(places, order, tried);
        bool better = double(tried) * reached < double(width) * height;
        bool fits = std::max(tried, reached) <= LIMIT;
        bool fitted = std::max(width, height) <= LIMIT;
        if (width == 0 || (fits && !fitted) || (better && fits == fitted)) {
            width = tried;
            height = reached;
        }
    }
    arrange(places, order, width);

    image = Image(width, height);
    std::ostringstream text;
    text << "<TextureAtlas>\n";
    for (std::size_t i = 0; i < frames.size(); ++i) {
        const auto& [name, frame] = frames[i];
        const Place& place = places[i];
        const Image::Area& kept = place.area;
        image.lay(frame.cut(kept.x, kept.y, kept.width, kept.height), place.x, place.y);
        text << "<SubTexture name=\"" << name << "\" x=\"" << place.x << "\" y=\"" << place.y << "\" width=\""
             << kept.width << "\" height=\"" << kept.height << "\" frameX=\"" << -kept.x << "\" frameY=\"" << -kept.y
             << "\" frameWidth=\"" << frame.width() << "\" frameHeight=\"" << frame.height() << "\"/>\n";
    }
    text << "</TextureAtlas>\n";
    atlas = text.str();
}
