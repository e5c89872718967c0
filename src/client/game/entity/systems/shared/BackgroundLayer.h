#pragma once
#include <map>
#include <string>
#include <vector>

#include "base/Geometry.h"
#include "util/rtree/RTree.h"

// A picture in the sky.
struct BackgroundItem {
    std::string id;
    const char* type;   // name of the asset
    std::string label;  // name of the frame
    int layer;
    double x, y;
    double width, height;
    double scale;
};

// A layer of the sky. Layer 0 is the farthest; nearer ones move faster with the view.
class BackgroundLayer {
public:
    static constexpr int STAR_LAYER = 0;
    static constexpr int STAR_LAYER2 = 1;
    static constexpr int PLANET_LAYER_1 = 2;
    static constexpr int MOON_LAYER_1 = 3;
    static constexpr int ASTEROID_LAYER_1 = 6;
    static constexpr int ASTEROID_LAYER_2 = 7;
    static constexpr int FOG_LAYER = 8;
    static const std::vector<double>& speeds();

    BackgroundLayer(int index, double sceneWidth, double sceneHeight);

    const BackgroundItem& add(const char* type, const std::string& label, double width, double height, double x = 0,
                              double y = 0, double scale = 1);
    // Covers the layer with tiles, also what a window shows that is wider and higher by `growth` than the screen at the
    // client's start. Later calls only add the tiles that are missing.
    void tile(const char* type, const std::string& label, double width, double height, Point growth);
    // Returns the visible items. x and y are the upper left corner of the view in the world; the size is in screen
    // units.
    std::vector<const BackgroundItem*> getItemsByRect(double x, double y, double width, double height) const;

    double width() const { return _width; }
    double height() const { return _height; }
    double parallaxSpeed() const { return speeds()[std::size_t(_index)]; }

private:
    int _index;
    int _count;
    double _width;  // what the screen can show of the layer, by its size at the client's start
    double _height;
    Point _tiled{-1, -1};  // the layer has tiles up to here
    std::map<std::string, BackgroundItem> _items;
    RTree _tree;
};
