/*
 * Draws the dock's fleet and ship buttons from the state of the model. Each show() sets the whole
 * appearance anew, so the owner can call it at every refresh without tracking what has changed.
 * Both kinds of button pass their picture and damage to a ShipPicture and the repair state to a
 * RepairMark, which animates itself until it is told to stop.
 */
#include "ui/modal/fleet/DockButtons.h"

#include "enum/FleetStateEnum.h"
#include "model/asset/AssetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "platform/Image.h"
#include "platform/Shape.h"
#include "platform/Tween.h"
#include "service/language/Localization.h"
#include "ui/kit/Formation.h"
#include "ui/kit/ImageComponent.h"
#include "ui/kit/UIFactory.h"

// Members are initialised in the order of their declaration, so _box is ready when picture() reads
// it. The mask cuts both the picture and the red area to the shape.
ShipPicture::ShipPicture(const std::string& shape, Point place)
    : _box(0, 0, UIFactory::getBitmapData(shape)->width(), UIFactory::getBitmapData(shape)->height()),
      _damage(addChild(make<Shape>())),
      _picture(picture(_box)) {
    move(place);
    setMask(image(shape, {}));
}

void ShipPicture::show(const std::string& path, double damage) {
    _picture->load(path);
    _damage->clear().fill(0xFF0000, 0.55);
    // With a height of 80 and a damage of 0.25, the red area starts at 60 and is 20 high.
    _damage->rectangle(0, _box.height * (1 - damage), _box.width, _box.height * damage);
}

RepairMark::RepairMark(Point middle) : _circle(addChild(make<Container>())) {
    move(middle);
    // The circle lies in its own container and the wrench directly in this one, so that turn()
    // rotates the circle alone. Each image is centred on the origin, which makes the circle spin
    // about its middle.
    for (auto& [holder, name] : {std::pair{_circle.get(), "IconDockRepairCircleBMD"},
                                 {static_cast<Container*>(this), "IconDockRepairWrenchBMD"}}) {
        auto image = holder->addChild(UIFactory::getPanel(name, {}));
        image->move(-image->width() / 2, -image->height() / 2);
    }
    setVisible(false);
}

void RepairMark::show(bool repairing) {
    // Without this check, each refresh during a repair would start another turn.
    if (visible() == repairing) return;
    setVisible(repairing);
    repairing ? turn() : Tween::stop(*this);
}

// One turn takes two seconds, and its end starts the next. The even speed hides the seam between
// them.
void RepairMark::turn() {
    Tween::number(
        *this, 2, 0, 360, [this](double degrees) { _circle->setRotation(degrees); }, [this] { turn(); }, easeNone);
}

FleetButton::FleetButton(Point place, Action choose)
    : _frame(button(ButtonEnum::FLEET, {}, "", std::move(choose))),
      _queue(
          button(ButtonEnum::QUEUE, {WIDTH - 26, 0, 0, 0}, "", [this] { _queue->setSelected(!_queue->selected()); })) {
    move(place);
    tooltip(*_queue, [] { return Localization::getString("CodeString.Docks.FleetSelection.Queue"); });
    tooltip(*_frame, [this] {
        return _lock->visible() ? Localization::getString("CodeString.Docks.FleetSelection.MoreFleets") : "";
    });
    const Rectangle all = _frame->extent();
    _picture = _frame->addChild(make<ShipPicture>("MaskBtnFleetBMD", Point{}));
    _battle = _frame->image("CombatIconBMD", {(all.width - 42) / 2, (all.height - 42) / 2, 0, 0});
    _lock = _frame->image("IconBlueLockedBMD", {(all.width - 44) / 2, 30, 0, 0});
    _repair = _frame->addChild(make<RepairMark>(Point{all.width / 2, all.height / 2}));
    _status = _frame->label(Look::DEFAULT.of(12).capitals(), {2, 4, all.width - 4, 20});
}

// The order of the checks matters: a fleet on its way back counts as recalled even if it still has
// a target to defend.
const char* whereabouts(const FleetVO* fleet) {
    if (!fleet) return "CodeString.Docks.FleetSelection.NotUnlocked";
    if (!fleet->numOfShips() || fleet->sector().empty()) return "";
    if (fleet->state == FleetStateEnum::DOCKING || fleet->state == FleetStateEnum::FORCED_RECALLING)
        return "CodeString.Docks.FleetSelection.Recalled";
    return fleet->defendTarget.empty() ? "CodeString.Docks.FleetSelection.Out"
                                       : "CodeString.Alert.Battle.DefendingStatus";
}

// A null fleet gives a locked, disabled button, while a fleet without ships can still be chosen
// but has no picture. A health of 0.7 is passed on as a damage of 0.3.
void FleetButton::show(const FleetVO* fleet, bool chosen, bool repairing, bool canLeave) {
    const bool filled = fleet && fleet->numOfShips();
    _frame->setEnabled(fleet != nullptr);
    _frame->setSelected(chosen);
    _picture->show(filled ? assetOf(*fleet).smallImage : "", filled ? 1 - fleet->currentHealth() : 0);
    _battle->setVisible(filled && fleet->inBattle);
    _lock->setVisible(!fleet);
    _repair->show(repairing);
    // isQueued() also requires the box to be visible, so a fleet that can't leave drops out of the
    // joint launch even if its box is still ticked.
    _queue->setVisible(canLeave);
    _status->setKey(whereabouts(fleet));
}

ShipButton::ShipButton(Point place, bool flagship, Action choose) : BitmapButton("BtnShip", {place.x, place.y, 0, 0}) {
    action = std::move(choose);
    const Rectangle all = _image->extent();
    hitByHexagon(*this, all.width, all.height);
    _plus = label(Look::H1.of(40).in(0x4F86A8), {0, 0, all.width, all.height});
    _plus->setPlain("+");
    _picture = addChild(make<ShipPicture>("IconShipDamagedBMD", Point{3, 3}));
    if (flagship) image("DockShipBtnFlagshipBMD", {(all.width - 44) / 2, 2, 0, 0});
    _repair = addChild(make<RepairMark>(Point{32 + 17, 17 + 4}));
    // The text is put together when it is asked for, from what show() stored last. An empty slot
    // of a fixed fleet gives just the second part.
    tooltip(*this, [this] {
        return (_ship ? _ship->tooltip() : "") +
               (_isFixed ? Localization::getString("CodeString.Docks.ShipSelection.Fixed") : "");
    });
}

void ShipButton::show(const std::shared_ptr<ShipVO>& ship, const FleetVO& fleet, bool repairing) {
    _ship = ship;
    _isFixed = repairing || !fleet.sector().empty();
    name = ship ? "Ship" : "FreePlace";
    _picture->show(ship ? assetOf(*ship).smallImage : "", ship ? fleet.shownDamage(*ship) : 0);
    _plus->setVisible(!ship);
    // Whole ships carry no mark, even while their fleet is under repair.
    _repair->show(repairing && ship && ship->currentHealth() < 1);
}
