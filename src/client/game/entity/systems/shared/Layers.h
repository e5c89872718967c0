#pragma once
#include <memory>
#include <vector>

class Container;
class DisplayObject;
struct Point;

// The drawing layers of the world or of its sky, the lowest first. In each layer, objects with a depth are sorted by
// it, and objects without one lie on top. When the view moves, only the layers are moved, not their objects.
class Layers {
public:
    // `speeds` tells how far each layer moves with the view: 1 in the world, less in the sky.
    Layers(std::shared_ptr<Container> root, const std::vector<double>& speeds);
    ~Layers();

    void add(const std::shared_ptr<DisplayObject>& object, int layer, int depth);
    void remove(DisplayObject& object);
    void look(Point corner);

private:
    struct Layer {
        std::shared_ptr<Container> container;
        double speed;
        std::vector<int> depths;  // of the children with a depth, which are the lowest
    };
    std::shared_ptr<Container> _root;
    std::vector<Layer> _layers;
};
