#pragma once
#include <cstdint>
#include <string_view>

#include "base/Context.h"

class Entity;
class PlayerModel;

// The colours of factions, players and entities.
class AllegianceUtil : public Injectable, public Reachable<AllegianceUtil> {
public:
    void inject(Context& context) override;

    static std::uint32_t getFactionColor(std::string_view faction);
    static std::uint32_t getPlayerColor();        // of the signed-in player
    static std::uint32_t getPlayerBattleColor();  // of the faction for which the player fights in a battle
    // for the faction's glows, ranges, force fields and shields
    static std::uint32_t getLightColor(std::string_view faction);
    static std::uint32_t getFactionRangeColor(std::string_view faction);

    std::uint32_t getEntityColor(const Entity& entity, bool highlightOwn = true) const;
    // The colour on the map. Callers set `bright` for the player's own things, and for enemy bases that he may attack.
    std::uint32_t getMapColor(const Entity& entity, bool bright = true) const;

private:
    PlayerModel* _playerModel = nullptr;
};
