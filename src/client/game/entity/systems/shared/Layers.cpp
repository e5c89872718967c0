/*
 * Keeps one container per layer under a common root. Adding and removing keep a layer's depths in
 * step with its children, and a moving view shifts whole containers.
 */
#include "game/entity/systems/shared/Layers.h"

#include <algorithm>

#include "platform/Container.h"

Layers::Layers(std::shared_ptr<Container> root, const std::vector<double>& speeds) : _root(std::move(root)) {
    for (double speed : speeds) _layers.push_back({_root->addChild(make<Container>()), speed, {}});
}

Layers::~Layers() {
    for (Layer& layer : _layers) layer.container->removeFromParent();
}

void Layers::add(const std::shared_ptr<DisplayObject>& object, int layer, int depth) {
    if (layer < 0 || layer >= int(_layers.size())) return;
    auto& [container, speed, depths] = _layers[std::size_t(layer)];
    if (depth < 0) {
        container->addChild(object);
        return;
    }
    // An equal depth goes above those already there: with depths 2, 5, 5 and 9, a new 5 gets index
    // 3. Child and depth share this index, so both lists must change together.
    auto above = std::ranges::upper_bound(depths, depth);
    container->addChildAt(object, int(above - depths.begin()));
    depths.insert(above, depth);
}

void Layers::remove(DisplayObject& object) {
    auto layer = std::ranges::find(_layers, object.parent(), [](const Layer& one) { return one.container.get(); });
    if (layer == _layers.end()) return;
    int index = layer->container->childIndex(object);
    // Children from depths.size() on were added without a depth and have no entry to erase.
    if (index < int(layer->depths.size())) layer->depths.erase(layer->depths.begin() + index);
    layer->container->removeChildAt(index);
}

void Layers::look(Point corner) {
    for (Layer& layer : _layers) layer.container->move(-corner.x * layer.speed, -corner.y * layer.speed);
}
