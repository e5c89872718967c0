/*
 * Helpers for the panels around the world: how far they shrink, opening windows by name, small
 * pictures and short times, and widgets for a framed slot and a fleet's ships. The free functions
 * keep no state here. The widgets build their fixed parts in the constructor; a later show first
 * takes down what the previous one drew, so it can be repeated at will.
 */
#include "ui/hud/Hud.h"

#include <algorithm>
#include <cmath>

#include "model/asset/AssetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "platform/Library.h"
#include "platform/Shape.h"
#include "ui/kit/BitmapButton.h"
#include "ui/kit/ImageComponent.h"
#include "ui/kit/UIFactory.h"
#include "util/StringUtil.h"

// The tighter side decides, so that both fit: 1024 x 600 gives min(0.8, 0.75) = 0.75. Below 0.5 it
// shrinks no further.
double scaleOfHud(double width, double height) {
    constexpr double WIDTH = 1280, HEIGHT = 800, SMALLEST = 0.5;
    return std::clamp(std::min(width / WIDTH, height / HEIGHT), SMALLEST, 1.0);
}

// Finds out by creating the view, which is not handed to notify here.
bool hasWindow(const std::string& name) {
    return ViewController::instance().createView(name) != nullptr;
}

void openWindow(const std::string& name) {
    if (auto view = ViewController::instance().createView(name)) ViewController::instance().notify(view);
}

std::string smallImage(const IPrototype& item) {
    auto asset = AssetModel::instance().getEntityData(item);
    return asset ? asset->smallImage : "";
}

// A time that has already run out counts as 0.
std::string shortTime(double milliseconds, int parts) {
    constexpr double SECOND = 1000;
    return StringUtil::getBuildTime(std::max(0.0, milliseconds) / SECOND, parts);
}

Slot::Slot(const std::string& skin, Point at)
    : frame(button(skin, {0, 0, SIZE, SIZE}, "", {})), icon(frame->picture({3, 3, SIZE - 6, SIZE - 6})) {
    move(at.x, at.y);
}

std::shared_ptr<Label> Slot::text(const Look& look, double y, const std::string& key, double width) {
    constexpr double LINE = 1.3;
    // Centred on the frame even when wider than it: a width of 78 starts at (60 - 78) / 2 = -9.
    return label(look, {(SIZE - width) / 2, y, width, std::ceil(look.size * LINE)}, key);
}

void Slot::show(const std::string& art) {
    if (_art) _art->removeFromParent();
    _art = art.empty() ? nullptr : frame->image(art, {});
    // Rounded to whole pixels. Art larger than the frame gets a negative offset and sticks out on
    // both sides.
    if (_art) _art->move(std::round((SIZE - _art->width()) / 2), std::round((SIZE - _art->height()) / 2));
}

Formation::Formation(Point at, std::function<void(const std::string&)> chosen) : _chosen(std::move(chosen)) {
    move(at.x, at.y);
    image("SectorFleetSelectionBGBMD", {});
    _ships = addChild(make<Widget>());
}

void Formation::show(const FleetVO* fleet, const std::vector<std::string>& selected) {
    constexpr double SCALE = 0.37, WIDTH = 126 * SCALE, HEIGHT = 114 * SCALE, ICON = 60;
    constexpr Point SLOTS[] = {{46, 0}, {0, 25}, {90, 25}, {0, 77}, {90, 77}, {45, 104}};
    _ships->removeChildren();
    for (std::size_t i = 0; i < std::size(SLOTS); ++i) {
        // Read by slot number, so the list needs an entry for each slot, null where no ship
        // stands.
        auto ship = fleet ? fleet->ships()[i] : nullptr;
        auto slot = _ships->addChild(make<Widget>(), SLOTS[i].x, SLOTS[i].y);
        const bool chosen = ship && std::ranges::find(selected, ship->id) != selected.end();
        slot->image(!ship ? "BtnShipDisabledBMD" : chosen ? "BtnShipSelectedBMD" : "BtnShipUpBMD", {})->setScale(SCALE);
        if (!ship) continue;
        auto asset = AssetModel::instance().getEntityData(*ship);
        slot->picture({(WIDTH - ICON) / 2, (HEIGHT - ICON) / 2, ICON, ICON}, asset ? asset->iconImage : "");
        if (_chosen) slot->clickable([this, id = ship->id] { _chosen(id); });
        const double damage = 1 - ship->currentHealth();
        if (damage <= 0) continue;
        auto fill = slot->addChild(make<Container>());
        // Rises from the lower edge: at 0.75 health it covers the lowest quarter.
        fill->drawing().fill(0xFF0000, 0.55).rectangle(0, HEIGHT * (1 - damage), WIDTH, HEIGHT * damage);
        auto mask = make<Image>(Library::bitmap("IconShipDamagedBMD"));
        mask->setScale(SCALE);
        mask->move(1, 1);
        fill->setMask(mask);
    }
}
