/*
 * Builds the window in which the player picks a ship that belongs to no fleet. The presenter holds
 * the class filter: a click on a class button changes it there, and refresh() then derives the
 * pressed buttons, the list of ships and the text for an empty list from it. Each card is made by
 * card(), and a click on it passes the ship to `choose` and closes the window.
 */
#include "ui/modal/fleet/ShipSelectionView.h"

#include <algorithm>
#include <cmath>

#include "base/Numbers.h"
#include "model/fleet/ShipVO.h"
#include "ui/modal/shipyard/ShipCard.h"
#include "util/StatCalcUtil.h"
#include "util/StringUtil.h"

void ShipSelectionView::init() {
    window("CodeString.Shipyard.SelectionTitle", 771, 598);
    for (double x = 24; auto& one : HULL_CLASSES) {
        auto filter = button(ButtonEnum::BLUE_A, {x, 60, HullClassButton::WIDTH, HullClassButton::HEIGHT}, "",
                             [this, &one] { toggle(one.itemClass); });
        HullClassButton::dress(*filter, one);
        // refresh() pairs the buttons with HULL_CLASSES by index, so both must keep the same
        // order.
        _filters.push_back(filter);
        x += HullClassButton::WIDTH + 4;
    }
    _empty = label(Look::H4.of(20), {24, 132, 744, 484}, "CodeString.Alert.NoShips.Title");
    _cards = addChild(make<ScrollList>(Rectangle{24, 132, 744, 492}, ShipCard::HEIGHT + 5));
    refresh();
}

void ShipSelectionView::toggle(const std::string& itemClass) {
    std::vector<std::string> wanted = _presenter->shipSelectionFilter();
    // std::erase returns the number of removed elements: 0 means that the class was not in the
    // filter, so it is added. A second click takes it out again.
    if (!std::erase(wanted, itemClass)) wanted.push_back(itemClass);
    _presenter->setShipSelectionFilter(wanted);
    refresh();
}

void ShipSelectionView::refresh() {
    auto& wanted = _presenter->shipSelectionFilter();
    auto wants = [&](const std::string& itemClass) { return std::ranges::find(wanted, itemClass) != wanted.end(); };
    for (std::size_t i = 0; i < _filters.size(); ++i) _filters[i]->setSelected(wants(HULL_CLASSES[i].itemClass));
    std::vector<std::shared_ptr<ShipVO>> ships;
    // An empty filter lets ships of every class through. Ships that aren't built yet are left out
    // in either case.
    for (auto& ship : _presenter->unassignedShips())
        if (ship->built && (wanted.empty() || wants(ship->itemClass()))) ships.push_back(ship);
    _empty->setVisible(ships.empty());
    // This asks without the filter, to tell "no ship of the chosen classes" from "no free ship at
    // all".
    const bool isAnyFree = std::ranges::any_of(_presenter->unassignedShips(), &ShipVO::built);
    _empty->setKey(isAnyFree ? "CodeString.Alert.NoShips.OfClass" : "CodeString.Alert.NoShips.Title");
    // The callback holds its own copy of `ships`, because the local list is gone once refresh()
    // returns.
    _cards->show(int(ships.size()), [=, this](int i) { return card(ships[std::size_t(i)]); });
    _cards->scrollTo(0);
}

std::shared_ptr<Widget> ShipSelectionView::card(const std::shared_ptr<ShipVO>& ship) {
    // the same values as in the shipyard
    auto stat = [&](const char* name) { return StatCalcUtil::entityStatCalc(*ship, name); };
    auto card = make<ShipCard>(
        728, *ship, ship->shipName,
        std::vector<ShipCard::Stat>{{"CodeString.Shared.Damage", "[[Number.Damage]]", double(ship->shipDps())},
                                    {"CodeString.Shared.Armor", "[[Number.Armor]]", stat("armor")},
                                    {"CodeString.Shared.Evasion", "[[Number.Evasion]]", stat("evasion")},
                                    {"CodeString.Shared.Masking", "[[Number.Masking]]", stat("masking")},
                                    {"CodeString.Shared.Range", "[[Number.Range]]", double(ship->maxRange())},
                                    {"CodeString.Shared.Cargo", "[[Number.Cargo]]", double(ship->cargo())}});
    // currentHealth() serves as a fraction of the whole. With a healthAmount() of 250.7 and a
    // fraction of 0.5, the card shows 125 / 250.
    const double whole = std::floor(ship->healthAmount());
    card->setHealth(ship->currentHealth(), StringUtil::commaFormatNumber(roundHalfUp(ship->currentHealth() * whole)) +
                                               " / " + StringUtil::commaFormatNumber(whole));
    card->tooltip(*card, [=] { return ship->tooltip(); });
    // `choose` has to be set before a card is clicked, since calling an empty std::function
    // throws.
    card->action = [=, this] {
        choose(ship);
        destroy();
    };
    return card;
}
