/*
 * Chooses the sprite pack, label and moving part of a building from its class, health and level.
 * The label is built in a fixed order: sprite name, then the state, then the visual level.
 */
#include "game/entity/BuildingArt.h"

#include "enum/TypeEnum.h"
#include "game/entity/factories/StarbaseFactory.h"
#include "model/starbase/BuildingVO.h"
#include "util/CommonFunctionUtil.h"

namespace {

// The returned pointer is a TypeEnum constant, so callers don't own it.
const char* partOf(std::string_view kind) {
    if (kind == TypeEnum::REACTOR_STATION || kind == TypeEnum::SHIELD_GENERATOR || kind == TypeEnum::SURVEILLANCE ||
        kind == TypeEnum::PYLON)
        return TypeEnum::BUILDING_ANIMATION;
    if (kind == TypeEnum::POINT_DEFENSE_PLATFORM) return TypeEnum::STARBASE_TURRET;
    return kind == TypeEnum::RESOURCE_DEPOT ? TypeEnum::RESOURCE_DEPOT_CANISTER : nullptr;
}

}  // namespace

BuildingArt BuildingArt::of(const BuildingVO& building, const std::string& spriteName) {
    const std::string kind = building.itemClass();
    const double health = building.currentHealth();
    BuildingArt art;
    art.destroyed = health == 0;
    art.damaged = health < StarbaseFactory::BUILDING_DAMAGED_HEALTH;
    // Damaged buildings of all classes share one pack, so the label has to tell them apart.
    art.type = art.damaged ? TypeEnum::BUILDINGS_DAMAGED : kind;
    // Uses the class and not art.type, so damage doesn't change which part is chosen.
    art.part = partOf(kind);
    art.label = spriteName;
    // A destroyed pylon has no picture of its own: only its foot remains visible.
    if (art.destroyed && kind != TypeEnum::PYLON)
        art.label += "Destroyed";
    else if (art.damaged)
        art.label += "Damaged";
    // the same picture for all levels
    const bool alike = kind == TypeEnum::RESOURCE_DEPOT || kind == TypeEnum::POINT_DEFENSE_PLATFORM;
    // The level goes last: a damaged building with sprite name "X" and visual level 2 gets
    // "XDamaged2".
    if (!alike) art.label += std::to_string(CommonFunctionUtil::getBuildingVisualLevel(building.level()));
    return art;
}
