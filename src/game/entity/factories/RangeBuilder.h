#pragma once
#include <functional>
#include <map>

#include "base/Context.h"
#include "platform/Texture.h"

class PrototypeModel;
class Shape;
class ShipVO;

// Draws how far things reach, each shape once.
class RangeBuilder : public Injectable {
public:
    static constexpr double DETAIL = 0.5;  // pixels of a picture for each unit of the world

    struct Range {
        std::shared_ptr<Texture> picture;
        Point center;  // of whose range it is, in the picture
    };

    void inject(Context& context) override;

    // What a ship's weapons reach, ahead of it to the right. Ships with the same weapons share it.
    const Range& drawShipRange(const ShipVO& ship);
    const Range& drawStarbaseRange(double maxRange, double minRange = 0);
    const Range& drawPylonRange(int length);  // in coarse cells
    void cleanup() { _ranges.clear(); }

private:
    using Part = std::function<void(Shape&)>;
    const Range& draw(const std::string& key, const std::string& faction, const std::vector<Part>& parts, bool shines);

    PrototypeModel* _prototypeModel = nullptr;
    std::map<std::string, Range> _ranges;
};
