#pragma once
#include "ui/kit/BitmapButton.h"

class FleetVO;
class Shape;
class ShipVO;

// A ship's picture in the shape of its button. It is coloured red from the bottom up, in proportion to the damage.
class ShipPicture : public Widget {
public:
    ShipPicture(const std::string& shape, Point place);
    void show(const std::string& path, double damage);  // `path` is below "assets/"; `damage` is 0 to 1

private:
    const Rectangle _box;
    std::shared_ptr<Shape> _damage;
    std::shared_ptr<ImageComponent> _picture;
};

// A wrench in a turning circle, shown over fleets and ships that are being repaired.
class RepairMark : public Container {
public:
    RepairMark(Point middle);
    void show(bool repairing);

private:
    void turn();
    std::shared_ptr<Container> _circle;
};

// Returns the text key that says where the fleet is. Empty if it is at home. Null stands for a fleet that the dock has
// no room for yet.
const char* whereabouts(const FleetVO* fleet);

// One of the player's fleets, or a locked place for a further one. Fleets whose box is ticked launch together with the
// selected fleet.
class FleetButton : public Widget {
public:
    static constexpr double WIDTH = 83;
    FleetButton(Point place, Action choose);
    void show(const FleetVO* fleet, bool chosen, bool repairing, bool canLeave);
    bool isQueued() const { return _queue->visible() && _queue->selected(); }

private:
    const std::shared_ptr<BitmapButton> _frame, _queue;
    std::shared_ptr<ShipPicture> _picture;
    std::shared_ptr<Image> _battle, _lock;
    std::shared_ptr<RepairMark> _repair;
    std::shared_ptr<Label> _status;
};

// A slot of a fleet, with its ship. The first slot is the flagship's.
class ShipButton : public BitmapButton {
public:
    ShipButton(Point place, bool flagship, Action choose);
    void show(const std::shared_ptr<ShipVO>& ship, const FleetVO& fleet, bool repairing);

private:
    using BitmapButton::show;
    std::shared_ptr<ShipVO> _ship;
    bool _isFixed = false;  // the fleet is away or under repair: its ships can't be changed
    std::shared_ptr<ShipPicture> _picture;
    std::shared_ptr<Label> _plus;
    std::shared_ptr<RepairMark> _repair;
};
