/*
 * Builds the lists from which the player chooses buildings, research and modules. Each method
 * takes candidates from the prototype model, drops those that don't fit the category, the faction
 * or the requirements, and sorts the rest. The sorting is stable, so records with equal keys stay
 * in the order in which the model gave them.
 */
#include "presenter/starbase/ConstructionPresenter.h"

#include <algorithm>
#include <tuple>

#include "model/asset/AssetModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/player/CurrentUser.h"
#include "util/CommonFunctionUtil.h"

namespace {

double sortOf(const PrototypeVOPtr& record) {
    return record->getUnsafeValue("sort").number();
}

// HIGHEST has no case of its own and lets every rarity through; its selection is made afterwards
// by keepHighest.
bool wants(ModuleFilterEnum filter, const std::string& rarity) {
    switch (filter) {
        case ModuleFilterEnum::ADVANCED:
            return CommonFunctionUtil::isAdvanced(rarity);
        case ModuleFilterEnum::COMMON:
            return rarity == "Common";
        case ModuleFilterEnum::UNCOMMON:
            return rarity == "Uncommon";
        case ModuleFilterEnum::RARE:
            return rarity == "Rare";
        case ModuleFilterEnum::EPIC:
            return rarity == "Epic";
        case ModuleFilterEnum::LEGENDARY:
            return rarity == "Legendary";
        default:
            return true;
    }
}

// Keeps only the highest level of each kind; of equal levels, the first module.
void keepHighest(PrototypeList& modules) {
    auto level = [](const PrototypeVOPtr& module) { return module->getUnsafeValue("level").number(); };
    PrototypeList highest;
    // A better module takes over the place of the weaker one, so kinds stay in the order of their
    // first appearance: levels A1, B2, A3 become A3, B2.
    for (const auto& module : modules) {
        auto other = std::ranges::find(highest, module->itemClass(), [](auto& one) { return one->itemClass(); });
        if (other == highest.end())
            highest.push_back(module);
        else if (level(*other) < level(module))
            *other = module;
    }
    modules = std::move(highest);
}

}  // namespace

PrototypeList ConstructionPresenter::getBuildingPrototypes(const std::string& category) const {
    PrototypeList found;
    for (const auto& building : _prototypeModel->getBuildableBuildingPrototypes())
        if (building->getUnsafeValue("category").text() == category) found.push_back(building);
    // Sorted by visible name; a building without asset data counts as having an empty name and so
    // comes first.
    std::ranges::stable_sort(found, {}, [](auto& building) {
        auto asset = AssetModel::instance().getEntityData(building->asset());
        return asset ? asset->visibleName : "";
    });
    return found;
}

// Order: blueprints whose item isn't researched yet, then items whose requirements are met, then the rest.
PrototypeList ConstructionPresenter::getResearchPrototypes(const std::string& buildingClass,
                                                           const std::string& filterCategory) const {
    const bool blueprintsOnly = filterCategory == BLUEPRINT;
    struct Item {
        bool isDone;
        bool isLocked;
        double sort;
        PrototypeVOPtr record;
    };
    std::vector<Item> items;
    // The key is the building class followed by the category. For blueprints it is the class
    // alone, and the loop drops research that has no blueprint.
    for (const auto& research :
         _prototypeModel->getResearchPrototypesByBuilding(buildingClass + (blueprintsOnly ? "" : filterCategory))) {
        const std::string& faction = research->getUnsafeValue("requiredFaction").text();
        auto blueprint = _blueprintModel->getBlueprintByUIName(research->uiAsset());
        // An empty faction means that the research is open to everyone.
        if ((!faction.empty() && faction != currentUser().faction) || (blueprintsOnly && !blueprint)) continue;
        const bool isLocked = !requirementsMet(research);
        const bool isKnownOf = blueprint && (blueprint->partsCollected() || blueprint->complete());
        // A locked item marked this way still appears once a single part of its blueprint has been
        // collected.
        if (isLocked && !isKnownOf && research->getUnsafeValue("hideWhileLocked")) continue;
        // Items without a blueprint count as done too, which puts them behind the open blueprints.
        items.push_back({!blueprint || isResearched(research->name()), isLocked, sortOf(research), research});
    }
    // False sorts before true, and the lock counts only for done items. So an open blueprint with
    // sort 5 precedes an unlocked done item with sort 1, which precedes a locked done one with
    // sort 0.
    std::ranges::stable_sort(
        items, {}, [](const Item& item) { return std::tuple(item.isDone, item.isDone && item.isLocked, item.sort); });
    PrototypeList found;
    for (const Item& item : items) found.push_back(item.record);
    return found;
}

PrototypeList ConstructionPresenter::getComponents(const EquippedVO& owner, const std::string& slot,
                                                   const std::string& filterCategory, ModuleFilterEnum filter) const {
    PrototypeList found;
    auto kind = _prototypeModel->getSlotPrototype(slot);
    // An unknown slot gives an empty list.
    if (!kind) return found;
    for (const auto& module : _prototypeModel->getModulesBySlotType(kind->getUnsafeValue("slotType").text())) {
        const std::string& rarity = module->getUnsafeValue("rarity").text();
        // BLUEPRINT isn't compared with the module's own category; it stands for every rarity
        // except Common.
        const bool isListed = filterCategory == BLUEPRINT
                                  ? rarity != "Common"
                                  : module->getUnsafeValue("filterCategory").text() == filterCategory;
        if (isListed && wants(filter, rarity) && _requirements->canEquip(module, &owner, slot).allMet())
            found.push_back(module);
    }
    // Runs after the check for equipping, so a higher level that can't be fitted doesn't push out
    // a lower one that can.
    if (filter == ModuleFilterEnum::HIGHEST) keepHighest(found);
    std::ranges::stable_sort(found, {}, sortOf);
    return found;
}
