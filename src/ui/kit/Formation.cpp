/*
 * Draws a fleet as six fixed slots, each empty, occupied or selected, with damage in red behind
 * the ship's icon. A fleet is first turned into a plain list of ships, and a caller may also pass
 * such a list directly; both ways end in the same drawing. The slots are built afresh each time,
 * while the background stays.
 */
#include "ui/kit/Formation.h"

#include <algorithm>

#include "model/asset/AssetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "platform/Image.h"
#include "platform/Library.h"
#include "platform/Shape.h"
#include "ui/kit/ImageComponent.h"

Formation::Formation(Point at, std::function<void(const std::string&)> chosen) : _chosen(std::move(chosen)) {
    move(at.x, at.y);
    image("SectorFleetSelectionBGBMD", {});
    _ships = addChild(make<Widget>());
}

void Formation::show(const FleetVO* fleet, const std::vector<std::string>& selected) {
    std::vector<Ship> ships;
    // A gap in the fleet becomes an empty entry, so the ships after it keep their slots. No fleet
    // gives an empty list, and thus six empty slots.
    if (fleet)
        for (const auto& ship : fleet->ships())
            ships.push_back(ship ? Ship{ship, ship->currentHealth(), ship->id,
                                        std::ranges::find(selected, ship->id) != selected.end()}
                                 : Ship());
    show(ships);
}

void Formation::show(const std::vector<Ship>& ships) {
    constexpr double SCALE = 0.37, WIDTH = 126 * SCALE, HEIGHT = 114 * SCALE, ICON = 60;
    constexpr Point SLOTS[] = {{46, 0}, {0, 25}, {90, 25}, {0, 77}, {90, 77}, {45, 104}};
    _ships->removeChildren();
    for (std::size_t i = 0; i < std::size(SLOTS); ++i) {
        // A short list leaves the remaining slots empty; entries beyond the sixth are not drawn.
        const Ship ship = i < ships.size() ? ships[i] : Ship();
        auto slot = _ships->addChild(make<Widget>(), SLOTS[i].x, SLOTS[i].y);
        slot->image(!ship.hull      ? "BtnShipDisabledBMD"
                    : ship.selected ? "BtnShipSelectedBMD"
                                    : "BtnShipUpBMD",
                    {})
            ->setScale(SCALE);
        // An empty slot takes no clicks.
        if (!ship.hull) continue;
        const double damage = 1 - ship.health;
        if (damage > 0) {  // beneath the ship: lost ones can be told apart
            auto fill = slot->addChild(make<Container>());
            // The red fills from the bottom: health 0.75 starts it at three quarters of the
            // height, health 0 covers everything. The mask trims it to the damage picture.
            fill->drawing().fill(0xFF0000, 0.55).rectangle(0, HEIGHT * (1 - damage), WIDTH, HEIGHT * damage);
            auto mask = make<Image>(Library::bitmap("IconShipDamagedBMD"));
            mask->setScale(SCALE);
            mask->move(1, 1);
            fill->setMask(mask);
        }
        slot->picture({(WIDTH - ICON) / 2, (HEIGHT - ICON) / 2, ICON, ICON}, assetOf(*ship.hull).iconImage);
        // The id is copied because the ship lasts only for this pass of the loop.
        if (_chosen) slot->clickable([this, id = ship.id] { _chosen(id); });
    }
}
