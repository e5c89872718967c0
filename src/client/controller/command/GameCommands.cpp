/*
 * Runs the life of a place, be it starbase, sector or battle, as StateEvents drive it. Sector and
 * battle are entered in two steps: an INIT event builds an empty world and contacts the server,
 * and a later event sets background, focus and music, relying on the systems that the first step
 * added. A starbase does all of this in one step. A CLEANUP event closes the place's panels, does
 * any leave work of that place, and then empties the Game. GameCommand adds the drawing systems
 * and the panels on top. What must outlast a place is kept in the models and in two per-client
 * values for prune().
 */
#include "controller/command/GameCommands.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "Application.h"
#include "Place.h"
#include "base/Log.h"
#include "controller/BattleController.h"
#include "controller/ServerController.h"
#include "controller/TravelController.h"
#include "controller/fte/FTEController.h"
#include "controller/sound/SoundController.h"
#include "enum/AudioEnum.h"
#include "enum/CategoryEnum.h"
#include "enum/FactionEnum.h"
#include "enum/server/ProtocolEnum.h"
#include "event/MissionEvent.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/systems/battle/AttackSystems.h"
#include "game/entity/systems/battle/ShipSystem.h"
#include "game/entity/systems/battle/VitalsSystem.h"
#include "game/entity/systems/interact/BattleInteractSystem.h"
#include "game/entity/systems/interact/SectorInteractSystem.h"
#include "game/entity/systems/interact/StarbaseInteractSystem.h"
#include "game/entity/systems/sector/FleetSystem.h"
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
#include "model/battle/BattleEntityVO.h"
#include "model/battle/BattleModel.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "model/sector/SceneModel.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/SectorRequests.h"
#include "ui/hud/BattleView.h"
#include "ui/hud/BridgeView.h"
#include "ui/hud/ChatView.h"
#include "ui/hud/CommandView.h"
#include "ui/hud/EngineeringView.h"
#include "ui/hud/IconDrawerView.h"
#include "ui/hud/MiniMapView.h"
#include "ui/hud/PlayerView.h"
#include "ui/hud/SectorView.h"
#include "ui/hud/StarbaseView.h"

namespace {

const Logger theLog("GameCoreCommand");

// Set by prune(): the faction of the last place's sector, and whether there was a last place.
PerClient<std::string> lastFaction;
PerClient<bool> entered;

// Drops the sprite packs that the new place doesn't need. Packs that couldn't be loaded are dropped, too, so that they
// are requested again.
void prune(Context& context) {
    // Starbase is the fallback outside sector and battle. The value is tested as a bit against
    // usedBy, so a pack can serve several places: one marked for SECTOR and BATTLE survives the
    // step from sector to battle, but goes in a starbase.
    int place = AssetVO::STARBASE;
    if (isInSector()) place = AssetVO::SECTOR;
    if (isInBattle()) place = AssetVO::BATTLE;
    const std::string faction = context.get<SectorModel>().sectorFaction();
    const bool otherSky = *lastFaction != faction;
    auto& assets = context.get<AssetModel>();
    // Names are collected first and removed afterwards, because removing a pack inside the loop
    // could invalidate the iteration. SKY packs follow the faction and not the place: they stay
    // while the sector's faction is the same as at the last call.
    std::vector<std::string> unused;
    for (auto& [name, pack] : assets.spritePacks())
        if (pack->failed() || (pack->usedBy == AssetVO::SKY ? otherSky : !(pack->usedBy & place)))
            unused.push_back(name);
    // On the first call nothing is removed, not even a failed pack; the call only records the
    // faction for the next comparison.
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

// Adds the systems that all places have in common.
void addWorld(Context& context) {
    add<AnimationSystem>(context, RENDER);
    add<BackgroundSystem>(context, MOVE);
    add<MoveSystem>(context, MOVE);
    add<FSMSystem>(context, RESOLVE_COLLISIONS);
    add<GridSystem>(context, RESOLVE_COLLISIONS);
    add<TweenSystem>(context, RESOLVE_COLLISIONS);
}

// Ends a place for its presenter: the panels that belong to the place close.
template <class Presenter>
void closeHud(Context& context) {
    auto presenter = context.presenter<Presenter>();
    presenter->highfive();
    presenter->cleanup();
    presenter->shun();
}

void clearWorld(Context& context) {
    auto& game = context.get<Game>();
    game.removeAllEntities();
    game.removeAllSystems();
    context.get<PlayerModel>().removeAllPlayers();
}

// Needs a world from addWorld(), or there is no BackgroundSystem to dereference. enterSector() and
// enterBattle() count on the approach step for that.
BackgroundSystem& background(Context& context) {
    return *context.get<Game>().getSystem<BackgroundSystem>();
}

struct Theme {
    const char* faction;
    const char* music;
    double volume;
    const char* ambience;
};
constexpr Theme THEMES[] = {
    {FactionEnum::VUR, AudioEnum::AFX_BG_VUR_THEME, 0.17, AudioEnum::AFX_STG_AMBIENT_VUR_SPACE_SOUNDS},
    {FactionEnum::ZAVOVOVUDIV, AudioEnum::AFX_BG_ZAVOVOVUDIV_THEME, 0.18,
     AudioEnum::AFX_STG_AMBIENT_ZAVOVOVUDIV_SPACE_SOUNDS},
    {FactionEnum::ZIRIRAZA, AudioEnum::AFX_BG_ZIRIRAZA_THEME, 0.14, AudioEnum::AFX_STG_AMBIENT_ZIRIRAZA_SPACE_SOUNDS}};

// Compares by content, as the string_view makes strings of the char pointers. Returns null for a
// faction without an entry, so callers have to handle a place without a theme.
const Theme* themeOf(std::string_view faction) {
    auto theme = std::ranges::find(THEMES, faction, &Theme::faction);
    return theme == std::end(THEMES) ? nullptr : theme;
}

void enterStarbase(Context& context) {
    auto& sector = context.get<SectorModel>();
    // The sector must be updated before prune(), which reads the faction from the same model to
    // decide about the sky packs.
    if (auto base = context.get<StarbaseModel>().currentBase()) sector.updateSector(*base->sector);
    // With no fleet selected, a later sectorFocus() can fall through to the player's base instead
    // of an old selection.
    sector.setFocusFleetID("");
    prune(context);
    addWorld(context);
    add<StarbaseSystem>(context, UPDATE);
    add<StarbaseInteractSystem>(context, UPDATE);
    background(context).buildBackground(context.get<BattleModel>());
    context.get<ServerController>().setProtocolListener(ProtocolEnum::STARBASE_CLIENT);
    playMusic(context);
}

// Builds an empty world, and requests the sector. The server's baseline then leads to enterSector().
void approachSector(Context& context) {
    addWorld(context);
    add<FleetSystem>(context, RESOLVE_COLLISIONS);
    add<SectorInteractSystem>(context, UPDATE);
    auto& server = context.get<ServerController>();
    // The listener is switched before the requests go out, so that no answer to them can arrive
    // under the previous place's protocol.
    server.setProtocolListener(ProtocolEnum::SECTOR_CLIENT);
    server.send(&ProxyConnectToSectorRequest::key, context.get<SectorModel>().targetSector);
    server.send(SectorRequestBaselineRequest());
}

// Returns where a fleet is now. Before the first frame, the entity of a moving fleet is still where its movement began.
Point currentPlaceOf(const Entity& fleet) {
    const Position& place = *fleet.get<Position>();
    const auto move = fleet.get<Move>();
    if (!move || !move->directionChanged) return place.point();
    // A fleet that is 3 into a movement of 12 has a share of 0.25, so between x 100 and x 300 it
    // is at 150. The cap stops a late fleet at its target. With 1.0 as the first argument,
    // std::min also returns 1 when a totalTime of 0 makes the quotient infinite or NaN.
    const double share = std::min(1.0, move->time / move->totalTime);
    return {std::lerp(place.x(), move->target.x, share), std::lerp(place.y(), move->target.y, share)};
}

// The place to show first: the requested one, the mission's target, the selected fleet, or the player's base.
Point sectorFocus(Context& context) {
    auto& sector = context.get<SectorModel>();
    const auto mission = context.get<TravelController>().awaitedPlace();
    // An x of 0 counts as no request, whatever y holds. Returning here or for a mission also skips
    // followEntity(), so a selected fleet is followed only when its own place becomes the focus.
    if (sector.focusLocation.x != 0) return sector.focusLocation;
    if (mission) return *mission;
    auto fleet = context.get<Game>().getEntity(sector.focusFleetID());
    if (fleet && fleet->has<Move>() && fleet->get<Move>()->moving)
        context.get<Game>().getSystem<SectorInteractSystem>()->followEntity(fleet);
    if (fleet) return currentPlaceOf(*fleet);
    auto base = context.get<StarbaseModel>().currentBase();
    return base ? base->sectorLocation() : Point{};
}

void enterSector(Context& context) {
    prune(context);
    background(context).buildBackground(context.get<BattleModel>());
    const Point focus = sectorFocus(context);
    context.get<SceneModel>().setFocus(focus.x, focus.y);
    SectorSetViewLocationRequest view;
    // The casts cut off the fraction for the server, so 120.9 becomes 120, while the scene gets
    // the exact value.
    view.x = int(focus.x);
    view.y = int(focus.y);
    context.get<ServerController>().send(view);
    const std::string& launched = context.get<SectorModel>().launchedFleet;
    if (!launched.empty() && !context.get<Game>().getEntity(launched))
        context.get<Game>().getSystem<SectorInteractSystem>()->awaitFleet(launched);
    playMusic(context);
}

void approachBattle(Context& context) {
    // windows that stay open when the place changes would cover the battle, and take its keys
    ViewController::instance().closeWindows();
    addWorld(context);
    add<ActiveDefenseSystem>(context, RENDER);
    add<AreaSystem>(context, RESOLVE_COLLISIONS);
    add<BeamSystem>(context, RESOLVE_COLLISIONS);
    add<DroneSystem>(context, RESOLVE_COLLISIONS);
    add<ShipSystem>(context, RESOLVE_COLLISIONS);
    add<StarbaseSystem>(context, RESOLVE_COLLISIONS);
    add<TrailFXSystem>(context, RENDER);
    add<VitalsSystem>(context, RENDER);
    add<BattleInteractSystem>(context, UPDATE);
    auto& server = context.get<ServerController>();
    server.setProtocolListener(ProtocolEnum::BATTLE_CLIENT);
    auto& battle = context.get<BattleModel>();
    battle.finished = false;  // the previous battle may have ended during the transition
    // A replay uses the same world and listener, but asks for the replay instead of connecting to
    // the battle.
    if (battle.isReplay) return server.requestReplay(battle.battleServerAddress);
    server.send(&ProxyConnectToBattleRequest::key, battle.battleServerAddress);
}

// The place to show first. In a battle for a base, that is the place of the last living ship. In other battles it is
// the middle between the first ship and the last one of another player, or nothing if the battle is over: the view then
// stays in the middle.
std::optional<Point> battleFocus(Context& context) {
    const auto& battle = context.get<BattleModel>();
    std::optional<Point> first, last;
    std::string owner;
    // Overwriting keeps the last match: in a base battle, first ends up as the last ship with
    // health left, and last stays empty. Elsewhere the first record with an entity fixes first and
    // owner, and each later one of another owner replaces last.
    for (const auto& record : battle.battleEntities()) {
        const auto entity = context.get<Game>().getEntity(record->id);
        if (!entity) continue;
        const Point place = entity->get<Position>()->point();
        if (battle.isBaseCombat) {
            if (record->category == CategoryEnum::SHIP && record->healthPercent > 0) first = place;
        } else if (!first) {
            first = place;
            owner = record->ownerID;
        } else if (record->ownerID != owner) {
            last = place;
        }
    }
    if (!battle.isBaseCombat && battle.timeRemaining() == 0) return {};
    // Covers base battles, battles where a single owner has entities, and the case that nothing
    // was found, in which the result is empty.
    if (!first || !last) return first;
    // Points at (100, 40) and (300, 80) give a focus of (200, 60).
    return (*first + *last) * 0.5;
}

void enterBattle(Context& context) {
    prune(context);
    background(context).buildBackground(context.get<BattleModel>(), true);
    if (auto focus = battleFocus(context)) context.get<SceneModel>().setFocus(focus->x, focus->y);
    playMusic(context);
    context.get<Game>().getSystem<BattleInteractSystem>()->init();
}

// If the battle belongs to the player's current mission, a character of the story comments on it.
void commentOnMission(Context& context, const char* moment) {
    auto mission = context.get<MissionModel>().currentMission();
    // Training missions stay silent, and so does a battle that belongs to no mission or to one
    // that isn't current.
    if (mission && !mission->isFTE() && mission->id == context.get<BattleModel>().missionID)
        context.events.dispatch(MissionEvent(moment));
}

void leaveBattle(Context& context) {
    const auto& battle = context.get<BattleModel>();
    // Has to run before the cleanup below, because finished, wonLastBattle and missionID all come
    // from the BattleModel that is cleaned up last. A battle left before its end gets no comment.
    if (battle.finished && !battle.wonLastBattle) commentOnMission(context, MissionEvent::MISSION_FAILED);
    context.get<BattleController>().cleanup();
    context.get<ServerController>().cleanupBattle();
    context.get<BattleModel>().cleanup();
}

void leaveSector(Context& context, const std::string& next) {
    // If another sector follows, approachSector() sends a connect request with the new target, so
    // the one without a target is sent only when the player goes elsewhere.
    if (next != StateEvent::GAME_SECTOR_INIT) context.get<ServerController>().send(ProxyConnectToSectorRequest());
    // playMusic() found the ambience by the same lookup, so this must happen while the SectorModel
    // still holds the sector being left. The theme's music isn't stopped here.
    if (auto theme = themeOf(context.get<SectorModel>().sectorFaction()))
        context.get<SoundController>().stopSound(theme->ambience);
}

// Shows a panel if it isn't open yet.
template <class V>
void showUnlessOpen() {
    if (!ViewController::instance().getView<V>()) showView<V>();
}

// Panels shown with showUnlessOpen() can outlast a change of place, so they are opened only if
// missing; the others are shown on each entry. The battle branch returns before the panels that
// starbase and sector share.
void showHud(Context& context) {
    if (isInBattle()) {
        const auto& battle = context.get<BattleModel>();
        const auto& participants = battle.participants;
        const bool fights = std::ranges::find(participants, currentUser().id) != participants.end();
        showView<BattleUserView>();
        showUnlessOpen<MiniMapView>();
        if (fights && !battle.isInstancedMission && !battle.isReplay) showView<BattleShipSelectionView>();
        return showUnlessOpen<ChatView>();
    }
    showUnlessOpen<PlayerView>();
    if (isInStarbase()) showView<StarbaseView>();
    showUnlessOpen<MiniMapView>();
    if (isInSector()) showView<SectorView>();
    showUnlessOpen<BridgeView>();
    showUnlessOpen<EngineeringView>();
    showUnlessOpen<ChatView>();
    showUnlessOpen<CommandView>();
    showUnlessOpen<IconDrawerView>();
}

}  // namespace

void playMusic(Context& context) {
    auto& sounds = context.get<SoundController>();
    auto play = [&](const char* url, double volume) {
        constexpr int LOOPS = 100;
        sounds.playSound(url, volume, 0, LOOPS);
    };
    auto& training = context.get<FTEController>();
    if (training.hasMusic()) return training.playMusic();
    if (isInBattle()) return play(AudioEnum::AFX_BG_BATTLE_MUSIC, 0.2);
    // A sector sounds like its owner, any other place like the player's own faction. Without a
    // theme, a starbase starts nothing, while a sector stops the music.
    const auto theme = themeOf(isInSector() ? context.get<SectorModel>().sectorFaction() : currentUser().faction);
    if (isInStarbase() && theme) play(theme->music, theme->volume);
    if (!isInSector()) return;
    if (!theme) return sounds.stopMusic();
    // In a sector of the player's own faction the main theme plays at 0.07; a VUR player in a
    // ZIRIRAZA sector hears that faction's theme at 0.14. The ambience starts in both cases, and
    // leaveSector() stops it.
    if (theme->faction == currentUser().faction)
        play(AudioEnum::AFX_BG_MAIN_THEME, 0.07);
    else
        play(theme->music, theme->volume);
    play(theme->ambience, 1);
}

void GameCoreCommand::execute(StateEvent& event) {
    // Stored before the handlers run, so that whatever reads the state from here on gets the new
    // one.
    application->STATE = event.type;
    theLog.info("The state of the game is {}", event.type);
    if (event.type == StateEvent::GAME_STARBASE) enterStarbase(context);
    if (event.type == StateEvent::GAME_SECTOR_INIT) approachSector(context);
    if (event.type == StateEvent::GAME_SECTOR) enterSector(context);
    // The order matters in a cleanup: the presenter closes the panels, then leaveSector() or
    // leaveBattle() runs, and clearWorld() comes last, so the earlier steps still find the
    // entities and systems.
    if (event.type == StateEvent::GAME_STARBASE_CLEANUP) closeHud<IStarbasePresenter>(context);
    if (event.type == StateEvent::GAME_SECTOR_CLEANUP) closeHud<ISectorPresenter>(context);
    if (event.type == StateEvent::GAME_BATTLE_CLEANUP) closeHud<IBattlePresenter>(context);
    if (event.type == StateEvent::GAME_SECTOR_CLEANUP) leaveSector(context, event.nextState);
    if (event.type == StateEvent::GAME_BATTLE_INIT) approachBattle(context);
    if (event.type == StateEvent::GAME_BATTLE) enterBattle(context);
    if (event.type == StateEvent::GAME_BATTLE_CLEANUP) leaveBattle(context);
    if (StateEvent::isCleanup(event.type)) clearWorld(context);
}

// Adds its systems without looking for existing ones, so it should run once per place, after the
// world is built; clearWorld() removes them together with the others.
void GameCommand::execute(StateEvent& event) {
    add<RenderSystem>(context, RENDER);
    add<VCSystem>(context, RENDER);
    if (event.type == StateEvent::GAME_STARBASE) add<StateSystem>(context, RESOLVE_COLLISIONS);
    showHud(context);
    if (event.type == StateEvent::GAME_BATTLE) commentOnMission(context, MissionEvent::MISSION_SITUATIONAL);
}
