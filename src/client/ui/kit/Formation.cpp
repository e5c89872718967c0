/*
 * Draws a fleet into a fixed set of slots, which the constructor creates once and show() fills
 * again for each fleet. A FleetVO is first converted to a list of ships, in which an empty slot
 * keeps its position. Each slot then compares its new ship with the one it held, and renews
 * picture, tooltip and damage only where they differ. Clicks and tooltips read the ship from the
 * slot, so they follow these changes.
 */
#include "ui/kit/Formation.h"

#include <algorithm>
#include <utility>

#include "model/asset/AssetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "platform/Image.h"
#include "platform/Library.h"
#include "platform/Shape.h"
#include "service/language/Localization.h"
#include "ui/kit/ImageComponent.h"
#include "ui/kit/UIFactory.h"
#include "util/StringUtil.h"

namespace {

constexpr double SCALE = 0.37, WIDTH = 126 * SCALE, HEIGHT = 114 * SCALE;

// The ship's own name, if she has one, and the names of her hull and class.
std::string hintOf(const Formation::Ship& ship) {
    // An empty slot has no hull to look up, and gets an empty text.
    if (!ship.hull) return "";
    const std::string hull = Localization::getString(assetOf(*ship.hull).visibleName);
    const std::string hullClass = Localization::getString(StringUtil::getLocalizedResearch(ship.hull->itemClass()));
    auto title = [](const std::string& name) { return "<font size=\"16\">" + name + "</font><br/>"; };
    if (ship.name.empty()) return title(hull) + hullClass;
    // The tooltip is markup, so a name that a player typed must be escaped. Here the own name is
    // the title and the hull's name moves to the second line.
    return title(StringUtil::escapeHTML(ship.name)) + hull + "<br/>" + hullClass;
}

}  // namespace

void hitByHexagon(Interactive& slot, double width, double height) {
    auto hexagon = make<Shape>();
    // The corners run clockwise from the upper left, with points at the left and right. For a
    // width of 40 and a height of 36 they begin with (10, 0), (30, 0) and (40, 18).
    hexagon->fill(0, 0).polygon({{width / 4, 0},
                                 {width * 3 / 4, 0},
                                 {width, height / 2},
                                 {width * 3 / 4, height},
                                 {width / 4, height},
                                 {0, height / 2}});
    slot.setHitArea(hexagon);
}

Formation::Formation(Point at, std::function<void(const std::string&)> chosen) : _chosen(std::move(chosen)) {
    constexpr double ICON = 60;
    constexpr Point PLACES[] = {{46, 0}, {0, 25}, {90, 25}, {0, 77}, {90, 77}, {45, 104}};
    static_assert(std::size(PLACES) == FleetVO::SLOTS);
    move(at);
    image("SectorFleetSelectionBGBMD", {});
    for (const Point& where : PLACES) {
        auto all = addChild(make<Widget>(), where.x, where.y);
        auto frame = all->image("BtnShipDisabledBMD", {});
        frame->setScale(SCALE);
        // the red area of the damage lies beneath the ship's picture, so that destroyed ships remain recognisable
        auto damage = all->addChild(make<Container>());
        auto mask = make<Image>(Library::bitmap("IconShipDamagedBMD"));
        mask->setScale(SCALE);
        mask->move(1, 1);
        damage->setMask(mask);
        // The picture's box is larger than the hexagon, which is about 47 by 42, so its offsets
        // are negative and it reaches over the rim on each side.
        auto picture = all->picture({(WIDTH - ICON) / 2, (HEIGHT - ICON) / 2, ICON, ICON});
        const std::size_t i = _places.size();
        // The index is captured, not a reference to the place, because _places still grows in this
        // loop and may move its elements.
        if (_chosen) all->clickable([this, i] { _chosen(_places[i].ship.id); });
        all->repeats = true;  // a double click selects all ships of a kind
        // Slots start without a ship and ignore the mouse; show() enables those that get one. The
        // children stay disabled, so that the slot itself receives the mouse.
        all->mouseEnabled = all->mouseChildren = false;
        hitByHexagon(*all, WIDTH, HEIGHT);
        _places.push_back({all, frame, damage, picture});
    }
}

void Formation::show(const FleetVO* fleet) {
    std::vector<Ship> ships;
    if (fleet)
        for (const auto& ship : fleet->ships())
            ships.push_back(ship ? Ship{ship, 1 - fleet->shownDamage(*ship), ship->id} : Ship());
    show(ships);
}

void Formation::show(const std::vector<Ship>& ships) {
    // Slots beyond the end of the list are cleared, so an empty list, as for a null fleet, empties
    // the whole formation.
    for (std::size_t i = 0; i < _places.size(); ++i) show(_places[i], i < ships.size() ? ships[i] : Ship());
}

void Formation::show(Place& place, const Ship& ship) {
    // The new ship must be stored first, as the tooltip's function reads it from the place. That
    // function keeps a reference to the place, so _places must not grow after the constructor.
    const Ship before = std::exchange(place.ship, ship);
    place.all->mouseEnabled = ship.hull != nullptr;
    const char* skin = ship.selected ? "BtnShipSelectedBMD" : "BtnShipUpBMD";
    place.frame->setBitmap(UIFactory::getBitmapData(ship.hull ? skin : "BtnShipDisabledBMD"));
    if (ship.hull != before.hull) place.picture->load(ship.hull ? assetOf(*ship.hull).iconImage : "");
    // this closes the old tooltip, which names another fleet's ship
    if (_chosen && ship.id != before.id) tooltip(*place.all, [&place] { return hintOf(place.ship); });
    // Damage fills the slot from the bottom: with a health of 0.75, the lowest quarter of the
    // height turns red.
    const double lost = ship.hull ? HEIGHT * (1 - ship.health) : 0;
    place.damage->setVisible(lost > 0);
    if (ship.health != before.health)
        place.damage->drawing().clear().fill(0xFF0000, 0.55).rectangle(0, HEIGHT - lost, WIDTH, lost);
}
