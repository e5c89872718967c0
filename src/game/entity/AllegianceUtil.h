#pragma once
#include <cstdint>
#include <string_view>

#include "base/Context.h"

class Entity;
class PlayerModel;

// Whose things have which colour.
class AllegianceUtil : public Injectable, public Reachable<AllegianceUtil> {
public:
    void inject(Context& context) override;

    static std::uint32_t getFactionColor(std::string_view faction);
    static std::uint32_t getPlayerColor();                         // of the signed-in player
    static std::uint32_t getPlayerBattleColor();                   // of those for whom he fights
    static std::uint32_t getLightColor(std::string_view faction);  // of its lamps, fields and shields
    static std::uint32_t getFactionRangeColor(std::string_view faction);

    std::uint32_t getEntityColor(const Entity& entity, bool highlightOwn = true) const;
    // On the map: bright for what is the player's own, and for bases that he may attack.
    std::uint32_t getMapColor(const Entity& entity, bool bright = true) const;

private:
    PlayerModel* _playerModel = nullptr;
};
