/*
 * Chooses the colours in which factions, ranges and entities are shown. Simple queries look a
 * faction up in one constant table and fall back to DEFAULT. The two entity queries first find the
 * owner through the player model, so inject() has to run before them, and then test owner,
 * mission, event and faction in that order.
 */
#include "game/entity/AllegianceUtil.h"

#include "enum/FactionEnum.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Traits.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "orv/Entity.h"

namespace {

struct Colors {
    const char* faction;
    std::uint32_t base;
    std::uint32_t owner;  // lighter, for the player's own things
    std::uint32_t light;
};
constexpr Colors COLORS[] = {{FactionEnum::ZIRIRAZA, 0xFF5444, 0xFF9888, 0xFF7D4F},
                             {FactionEnum::VUR, 0x4477FF, 0x88DDFF, 0x6BD7FF},
                             {FactionEnum::ZAVOVOVUDIV, 0x8833FF, 0xCC77FF, 0xC96BFF},
                             {FactionEnum::CASTOVAR, 0xC0FF27, 0x00FF00, 0x38F050}};
constexpr std::uint32_t RANGE = 0xCCCCCC, DEFAULT = 0x00CC00, DERELICT = 0xFFEE44;
constexpr std::uint32_t NPC_ENEMY = 0xFFFFFF, NPC_FRIENDLY = 0x444444, NPC_MISSION = 0xFFEE88, NPC_EVENT = 0xDDCC66;

// Compares by content. The result points into the constant table, so it stays valid; it is null
// for an unlisted or empty faction, which callers turn into DEFAULT.
const Colors* colorsOf(std::string_view faction) {
    for (const Colors& colors : COLORS)
        if (colors.faction == faction) return &colors;
    return nullptr;
}

std::uint32_t ownerColor(std::string_view faction) {
    auto colors = colorsOf(faction);
    return colors ? colors->owner : DEFAULT;
}

}  // namespace

void AllegianceUtil::inject(Context& context) {
    context.fill(_playerModel);
}

std::uint32_t AllegianceUtil::getFactionColor(std::string_view faction) {
    auto colors = colorsOf(faction);
    return colors ? colors->base : DEFAULT;
}

std::uint32_t AllegianceUtil::getPlayerColor() {
    return getFactionColor(currentUser().faction);
}

std::uint32_t AllegianceUtil::getPlayerBattleColor() {
    return getFactionColor(currentUser().battleFaction);
}

std::uint32_t AllegianceUtil::getLightColor(std::string_view faction) {
    auto colors = colorsOf(faction);
    return colors ? colors->light : DEFAULT;
}

// Every listed faction gets the same colour; the lookup only separates listed factions from
// unlisted ones.
std::uint32_t AllegianceUtil::getFactionRangeColor(std::string_view faction) {
    return colorsOf(faction) ? RANGE : DEFAULT;
}

// The entity must have a Detail. For a VUR player's own ship the result is 0x88DDFF with
// highlightOwn and 0x4477FF without it.
std::uint32_t AllegianceUtil::getEntityColor(const Entity& entity, bool highlightOwn) const {
    auto owner = _playerModel->getPlayer(entity.get<Detail>()->ownerID);
    if (!owner) return DERELICT;
    if (!owner->isNPC)
        return highlightOwn && owner->id == currentUser().id ? ownerColor(owner->faction)
                                                             : getFactionColor(owner->faction);
    // Mission comes before event, and both before faction, so an entity with both components gets
    // NPC_MISSION.
    if (entity.has<Mission>()) return NPC_MISSION;
    if (entity.has<EventComponent>()) return NPC_EVENT;
    return owner->faction == currentUser().faction ? NPC_FRIENDLY : NPC_ENEMY;
}

// Differs from getEntityColor() in that `bright` applies to any player's entity, not just one's
// own, and CASTOVAR is treated separately.
std::uint32_t AllegianceUtil::getMapColor(const Entity& entity, bool bright) const {
    auto owner = _playerModel->getPlayer(entity.get<Detail>()->ownerID);
    if (!owner) return DERELICT;
    const bool ofEmpire = owner->faction == FactionEnum::CASTOVAR;
    if (!owner->isNPC) {
        if (ofEmpire) return DEFAULT;
        return bright ? ownerColor(owner->faction) : getFactionColor(owner->faction);
    }
    if (entity.has<Mission>()) return NPC_MISSION;
    // CASTOVAR entities skip the event colour and go on to the faction tests: 0x444444 if the user
    // is of that faction, otherwise 0xC0FF27.
    if (entity.has<EventComponent>() && !ofEmpire) return NPC_EVENT;
    if (owner->faction == currentUser().faction) return NPC_FRIENDLY;
    return ofEmpire ? getFactionColor(owner->faction) : NPC_ENEMY;
}
