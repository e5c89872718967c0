/*
 * Carries out the changes of the game's state: GameCoreCommand records the new state, builds the
 * world of the starbase or clears a world away, and GameCommand adds the systems that draw.
 * Systems are handed to Game with a priority. On entering the starbase, pictures that it has no
 * use for are dropped before its world is built, and the server's messages for it are let through
 * last.
 */
#include "controller/command/GameCommands.h"

#include "Application.h"
#include "base/Log.h"
#include "controller/ServerController.h"
#include "enum/server/ProtocolEnum.h"
#include "game/entity/systems/interact/InteractSystem.h"
#include "game/entity/systems/shared/AnimationSystem.h"
#include "game/entity/systems/shared/BackgroundSystem.h"
#include "game/entity/systems/shared/GridSystem.h"
#include "game/entity/systems/shared/MoveSystem.h"
#include "game/entity/systems/shared/RenderSystem.h"
#include "game/entity/systems/shared/VCSystem.h"
#include "game/entity/systems/shared/WorldSystems.h"
#include "game/entity/systems/starbase/StarbaseSystem.h"
#include "game/entity/systems/starbase/StateSystem.h"
#include "model/asset/AssetModel.h"
#include "model/battle/BattleModel.h"
#include "model/player/PlayerModel.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"

namespace {

const Logger theLog("GameCoreCommand");

// Of the last full state that was entered.
PerClient<std::string> lastFaction;
// Stays false until the first pass through prune, which therefore removes nothing.
PerClient<bool> entered;

// Pictures that the new state doesn't need go.
void prune(Context& context) {
    constexpr int BATTLE = 1, SECTOR = 2, STARBASE = 4, SKY = 8;
    const std::string& state = application->STATE;
    // Whatever is neither battle nor sector counts as starbase.
    const int mode = state == StateEvent::GAME_BATTLE ? BATTLE : state == StateEvent::GAME_SECTOR ? SECTOR : STARBASE;
    const std::string faction = context.get<SectorModel>().sectorFaction();
    const bool otherSky = *lastFaction != faction;
    auto& assets = context.get<AssetModel>();
    std::vector<std::string> unused;
    // usedBy is a set of bits: a pack with 6 serves sector and starbase, so it stays there and
    // goes in battle, as 6 & 1 is 0. A pack marked with SKY alone goes by the faction instead and
    // is dropped when that changes. Names are collected first because removing packs inside the
    // loop would disturb the map being walked.
    for (auto& [name, pack] : assets.spritePacks())
        if (pack->usedBy == SKY ? otherSky : !(pack->usedBy & mode)) unused.push_back(name);
    if (*entered)
        for (const std::string& name : unused) assets.removeSpritePack(name);
    *entered = true;
    *lastFaction = faction;
}

template <class S>
S& add(Context& context, int priority) {
    auto system = make<S>();
    context.get<Game>().addSystem(system, priority);
    return *system;
}

// What the worlds of all states have in common.
void addWorld(Context& context) {
    add<AnimationSystem>(context, RENDER);
    add<BackgroundSystem>(context, MOVE);
    add<MoveSystem>(context, MOVE);
    add<FSMSystem>(context, RESOLVE_COLLISIONS);
    add<GridSystem>(context, RESOLVE_COLLISIONS);
    add<TweenSystem>(context, RESOLVE_COLLISIONS);
}

void clearWorld(Context& context) {
    auto& game = context.get<Game>();
    game.removeAllEntities();
    game.removeAllSystems();
    context.get<PlayerModel>().removeAllPlayers();
}

void enterStarbase(Context& context) {
    auto& sector = context.get<SectorModel>();
    // Comes before prune, which asks the sector model for the faction. Without a current base the
    // sector stays as it was.
    if (auto base = context.get<StarbaseModel>().currentBase()) sector.updateSector(*base->sector);
    sector.setFocusFleetID("");
    prune(context);
    addWorld(context);
    add<StarbaseSystem>(context, UPDATE);
    add<InteractSystem>(context, UPDATE);
    // Needs addWorld to have run, since the background system is looked up in the game.
    context.get<Game>().getSystem<BackgroundSystem>()->buildBackground(context.get<BattleModel>());
    context.get<ServerController>().setProtocolListener(ProtocolEnum::STARBASE_CLIENT);
}

}  // namespace

void GameCoreCommand::execute(StateEvent& event) {
    // Set before anything else, because prune reads the state from here and not from the event.
    application->STATE = event.type;
    theLog.info("The state of the game is {}", event.type);
    if (event.type == StateEvent::GAME_STARBASE) enterStarbase(context);
    if (event.type == StateEvent::GAME_BATTLE_CLEANUP) context.get<BattleModel>().cleanup();
    // Goes by the ending of the type's text, so a state's cleanup event without it would leave the
    // world standing. The battle model has been cleaned up by then.
    if (event.type.ends_with("Cleanup")) clearWorld(context);
}

void GameCommand::execute(StateEvent& event) {
    add<RenderSystem>(context, RENDER);
    add<VCSystem>(context, RENDER);
    if (event.type == StateEvent::GAME_STARBASE) add<StateSystem>(context, RESOLVE_COLLISIONS);
}
