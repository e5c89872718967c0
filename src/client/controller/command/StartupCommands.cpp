/*
 * Connects event types to the commands that handle them, and starts the client. StartupCoreCommand
 * maps the game's own events, then binds all classes and creates their objects. StartupCommand
 * adds the commands that lead to screens, then dispatches the first two events. StartupCoreCommand
 * must run first, because the mapping for CONNECT_TO_PROXY, which StartupCommand dispatches, is
 * made there. An event type may have commands from both.
 */
#include "controller/command/StartupCommands.h"

#include "base/Context.h"
#include "controller/command/AlertCommands.h"
#include "controller/command/Bindings.h"
#include "controller/command/ConnectionCommands.h"
#include "controller/command/FTECommand.h"
#include "controller/command/GameCommands.h"
#include "controller/command/LoadCommands.h"
#include "controller/command/MissionCommand.h"
#include "controller/command/PaymentCommands.h"
#include "controller/command/ToastCommand.h"
#include "controller/command/TransitionCommands.h"
#include "controller/command/WelcomeBackCommand.h"
#include "event/LoadEvent.h"
#include "event/ToastEvent.h"
#include "service/loading/RequestLoadEvent.h"

void StartupCoreCommand::execute(StateEvent&) {
    auto& events = context.events;
    for (const char* type :
         {StateEvent::GAME_STARBASE_CLEANUP, StateEvent::GAME_BATTLE_CLEANUP, StateEvent::GAME_SECTOR_CLEANUP,
          StateEvent::DEFAULT_CLEANUP, StateEvent::GAME_BATTLE_INIT, StateEvent::GAME_SECTOR_INIT,
          StateEvent::GAME_STARBASE, StateEvent::GAME_BATTLE, StateEvent::GAME_SECTOR})
        events.map<StateEvent, GameCoreCommand>(type);
    // CONNECT_TO_PROXY is the event that StartupCommand dispatches to begin the connection.
    for (const char* type :
         {ServerEvent::CONNECT_TO_PROXY, ServerEvent::LOGIN_TO_ACCOUNT, ServerEvent::NEED_CHARACTER_CREATE,
          ServerEvent::AUTHORIZED, ServerEvent::FAILED_TO_CONNECT, ServerEvent::MAINTENANCE, ServerEvent::BANNED,
          ServerEvent::SUSPENSION})
        events.map<ServerEvent, ConnectionCommand>(type);
    events.map<ServerEvent, GuestCommand>(ServerEvent::GUEST_RESTRICTION);
    events.map<BattleEvent, BattleCoreCommand>(BattleEvent::BATTLE_JOIN);
    events.map<SectorEvent, SectorCoreCommand>(SectorEvent::CHANGE_SECTOR);
    // One command takes all five types and tells them apart by event.type. A type missing from
    // this list would never reach it.
    for (const char* type : {PaywallEvent::GET_PAYWALL, PaywallEvent::OPEN_PAYWALL, PaywallEvent::BUY_ITEM,
                             PaywallEvent::UNAVAILABLE, PaywallEvent::UNREACHABLE})
        events.map<PaywallEvent, PaywallCommand>(type);
    events.map<ServerEvent, PaymentCommand>(ServerEvent::OPEN_PAYMENT);
    // Both types share a command, but ENTER_INSTANCED_MISSION only joins a battle and leaves the
    // current base as it is.
    events.map<StarbaseEvent, StarbaseCoreCommand>(StarbaseEvent::ENTER_BASE);
    events.map<StarbaseEvent, StarbaseCoreCommand>(StarbaseEvent::ENTER_INSTANCED_MISSION);
    events.map<LoadEvent, LoadCompleteCommand>(LoadEvent::COMPLETE);
    events.map<RequestLoadEvent, RequestLoadCommand>(RequestLoadEvent::REQUEST);
    for (const char* type :
         {TransitionEvent::TRANSITION_BEGIN, TransitionEvent::TRANSITION_FAILED, TransitionEvent::TRANSITION_COMPLETE})
        events.map<TransitionEvent, TransitionCoreCommand>(type);
    events.map<ToastEvent, ToastCommand>(ToastEvent::SHOW_TOAST);

    // Binding has to come before makeAll(), which can create only what is bound by then.
    bindAll(context);
    context.makeAll();
}

void StartupCommand::execute(StateEvent&) {
    auto& events = context.events;
    // These two are needed for a single start, so each mapping serves one event. They must exist
    // before PRELOAD is dispatched at the end of this method.
    events.mapOnce<StateEvent, PreloadCommand>(StateEvent::PRELOAD);
    events.mapOnce<StateEvent, PreloadCommand>(StateEvent::PRELOAD_COMPLETE);
    events.map<StateEvent, CreateCharacterCommand>(StateEvent::CREATE_CHARACTER);
    events.map<StateEvent, ShutdownCommand>(StateEvent::SHUTDOWN_START);
    events.map<StateEvent, ShutdownCommand>(StateEvent::SHUTDOWN_FINISH);
    // TRANSITION_BEGIN already has TransitionCoreCommand, which hands the events to the presenter.
    // This second command shows the view.
    events.map<TransitionEvent, TransitionCommand>(TransitionEvent::TRANSITION_BEGIN);
    // The same command handles BATTLE_JOIN, mapped in StartupCoreCommand. It sets isReplay by
    // comparing the event's type with BATTLE_REPLAY.
    events.map<BattleEvent, BattleCoreCommand>(BattleEvent::BATTLE_REPLAY);
    for (const char* type : {BattleEvent::BATTLE_COUNTDOWN, BattleEvent::BATTLE_STARTED, BattleEvent::BATTLE_ENDED})
        events.map<BattleEvent, BattleAlertCommand>(type);
    for (const char* type : {StarbaseEvent::ALERT_FLEET_BATTLE, StarbaseEvent::ALERT_STARBASE_BATTLE,
                             StarbaseEvent::ALERT_INSTANCED_MISSION_BATTLE})
        events.map<StarbaseEvent, StarbaseCommand>(type);
    for (const char* type :
         {MissionEvent::MISSION_FAILED, MissionEvent::MISSION_GREETING, MissionEvent::MISSION_SITUATIONAL,
          MissionEvent::MISSION_VICTORY, MissionEvent::SHOW_REWARDS})
        events.map<MissionEvent, MissionCommand>(type);
    for (const char* type : {FTEEvent::FTE_STEP, FTEEvent::FTE_COMPLETE}) events.map<FTEEvent, FTECommand>(type);
    events.map<StarbaseEvent, WelcomeBackCommand>(StarbaseEvent::WELCOME_BACK);
    for (const char* type : {StateEvent::GAME_STARBASE, StateEvent::GAME_SECTOR, StateEvent::GAME_BATTLE})
        events.map<StateEvent, GameCommand>(type);
    // GAME_BATTLE thus has three commands: GameCoreCommand, GameCommand and this one.
    events.map<StateEvent, SiegeCommand>(StateEvent::GAME_BATTLE);

    // Dispatching comes last, so that the commands for these events and for those that follow are
    // in place.
    events.dispatch(ServerEvent(ServerEvent::CONNECT_TO_PROXY));
    events.dispatch(StateEvent(StateEvent::PRELOAD));
}
