#pragma once
#include <memory>
#include <vector>

class Container;
class DisplayObject;
struct Point;

// The draw layers of the world or of its sky, the lowest first. In each, what has a depth lies in that order, and what
// has none on top of it. The view moves the layers, not what lies in them.
class Layers {
public:
    // For each how far it follows the view: 1 in the world, less in the sky.
    Layers(std::shared_ptr<Container> root, const std::vector<double>& speeds);
    ~Layers();

    void add(const std::shared_ptr<DisplayObject>& object, int layer, int depth);
    void remove(DisplayObject& object);
    void look(Point corner);

private:
    struct Layer {
        std::shared_ptr<Container> container;
        double speed;
        std::vector<int> depths;  // of the lowest children
    };
    std::shared_ptr<Container> _root;
    std::vector<Layer> _layers;
};
