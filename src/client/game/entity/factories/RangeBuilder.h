#pragma once
#include <functional>
#include <map>

#include "base/Context.h"
#include "platform/Texture.h"

class PrototypeModel;
class Shape;
class ShipVO;

// Draws the ranges of ships and buildings, and keeps the pictures.
class RangeBuilder : public Injectable {
public:
    static constexpr double PIXELS_A_UNIT = 0.5;  // of the pictures, for a unit of the world

    struct Range {
        std::shared_ptr<Texture> picture;
        Point center;  // where the ship or building is in the picture, in world units
    };

    void inject(Context& context) override;

    // The range of a ship's weapons, for a ship that heads to the right. Ships with the same weapons and ranges share a
    // picture. The more guns reach a place, the brighter it is. But if other ships' ranges are shown, too, all guns of
    // the ship together are as faint as a single one.
    enum Company { ALONE, WITH_OTHERS };
    const Range& drawShipRange(const ShipVO& ship, Company company);
    const Range& drawStarbaseRange(double maxRange, double minRange = 0);
    const Range& drawPylonRange(int length);  // length in coarse cells of the grid
    void cleanup() { _ranges.clear(); }

private:
    static constexpr double FAINT = 0.07;  // alpha of the area that a gun covers
    using Part = std::function<void(Shape&)>;
    enum Subject { SHIP, BUILDING };
    const Range& draw(const std::string& key, const std::vector<Part>& parts, Subject subject, double faint = FAINT);

    PrototypeModel* _prototypeModel = nullptr;
    std::map<std::string, Range> _ranges;
};
