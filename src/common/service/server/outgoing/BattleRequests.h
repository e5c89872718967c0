/*
 * Defines the requests that a client sends during a battle: orders to an entity, pausing and
 * retreating. BattleRequest fixes the protocol, and each struct adds its number and contents.
 */
#pragma once
#include <string>

#include "enum/server/ProtocolEnum.h"
#include "enum/server/RequestEnum.h"
#include "service/server/IRequest.h"
#include "service/server/Message.h"

/* Works like a base class with one open parameter, the number of the request. */
template <int HEADER>
using BattleRequest = Message<IRequest, ProtocolEnum::BATTLE_CLIENT, HEADER>;

struct BattleMoveOrderRequest : BattleRequest<RequestEnum::BATTLE_MOVE_ORDER> {
    std::string entityID;
    int startTick = 0;
    int targetX = 0;
    int targetY = 0;

    void fields(Fields& f) override;
};

struct BattleAttackOrderRequest : BattleRequest<RequestEnum::BATTLE_ATTACK_ORDER> {
    std::string entityID;
    int issuedTick = 0;
    std::string targetID;
    int subSystemTarget = 0;
    bool moveToTarget = false;

    void fields(Fields& f) override;
};

/* Names the module but not whether it should be on or off, unlike BattlePauseRequest, which
   contains the wanted state. */
struct BattleToggleModuleOrderRequest : BattleRequest<RequestEnum::BATTLE_TOGGLE_MODULE_ORDER> {
    std::string entityID;
    int issuedTick = 0;
    std::string targetID;
    int moduleID = 0;

    void fields(Fields& f) override;
};

struct BattlePauseRequest : BattleRequest<RequestEnum::BATTLE_PAUSE> {
    bool pause = false;

    void fields(Fields& f) override;
};

/* Has no contents, not even an entity, so fields isn't overridden. */
struct BattleRetreatRequest : BattleRequest<RequestEnum::BATTLE_RETREAT> {};
