/*
 * Lists hulls as cards under one tab for each hull class. Choosing a tab filters the presenter's
 * hulls again and refills the scroll list, which gets its cards from a callback by index. Clicking
 * a card hands its hull to the callback of the opener and closes the window.
 */
#include "ui/modal/shipyard/ShipSchematicView.h"

#include <cmath>

#include "enum/TypeEnum.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "ui/kit/ChoiceList.h"
#include "ui/modal/shipyard/ShipCard.h"
#include "util/StringUtil.h"

void ShipSchematicView::init() {
    window("CodeString.Shipyard.SelectHullBtn", 771, 598);
    auto tabs = addChild(make<ChoiceList>([this](int i) { filterShips(HULL_CLASSES[i].itemClass); }), 24, 64);
    for (double x = 0; auto& one : HULL_CLASSES) {
        HullClassButton::dress(*tabs->add(ButtonEnum::BLUE_A, {x, 0, HullClassButton::WIDTH, HullClassButton::HEIGHT}),
                               one);
        x += HullClassButton::WIDTH + 4;
    }
    _cards = addChild(make<ScrollList>(Rectangle{24, 140, 744, 484}, ShipCard::HEIGHT + 5));
    tabs->show(0);
    filterShips(HULL_CLASSES[0].itemClass);
}

// Hulls whose research is still to be done stay in the list as locked cards, unless their
// prototype asks to be hidden until then.
void ShipSchematicView::filterShips(const std::string& itemClass) {
    PrototypeList hulls;
    for (auto& hull : _presenter->shipPrototypes())
        if (hull->itemClass() == itemClass &&
            (_presenter->isResearched(hull->getUnsafeValue("requiredResearch").text()) ||
             !hull->getUnsafeValue("hideWhileLocked")))
            hulls.push_back(hull);
    // The callback holds its own copy of the hulls, so it stays valid after this method has
    // returned.
    _cards->show(int(hulls.size()), [=, this](int i) { return card(hulls[std::size_t(i)]); });
    _cards->scrollTo(0);
}

std::shared_ptr<Widget> ShipSchematicView::card(const PrototypeVOPtr& hull) {
    auto stat = [&](const char* field) { return hull->getUnsafeValue(field).number(); };
    auto card = make<ShipCard>(
        728, *hull, "",
        std::vector<ShipCard::Stat>{{"CodeString.Shared.Power", "[[Number.Power]]", stat("power")},
                                    {"CodeString.Shared.Armor", "[[Number.Armor]]", stat("armor")},
                                    {"CodeString.Shared.Evasion", "[[Number.Evasion]]", stat("evasion")},
                                    {"CodeString.Shared.Masking", "[[Number.Masking]]", stat("masking")},
                                    {"CodeString.Shared.LoadSpeed", "[[Number.LoadSpeed]]", stat("loadSpeed")},
                                    {"CodeString.Shared.Cargo", "[[Number.Cargo]]", stat("cargo")}});
    // A hull in this list is a design without damage, so the bar is full and the text gives the
    // prototype's health, rounded down: 1250.7 counts as 1250.
    card->setHealth(1, StringUtil::commaFormatNumber(std::floor(stat("health"))));
    card->addBonuses(StringUtil::getStatLabels(TypeEnum::NO_STATS_TT, *hull));
    card->tooltip(*card, [=] { return StringUtil::getTooltip(hull->tooltipKind(), *hull); });
    const std::string research = hull->getUnsafeValue("requiredResearch").text();
    if (!_presenter->isResearched(research)) {
        auto record = PrototypeModel::instance().getResearchPrototypeByName(research);
        // If the research has no prototype record, the empty key makes the card show its lock
        // without naming the research.
        card->lock(record ? assetOf(*record).visibleName : "");
    }
    // The hull is captured by value, since the parameter is a reference that may be gone by the
    // time of the click.
    card->action = [=, this] {
        pick(hull);
        destroy();
    };
    return card;
}
