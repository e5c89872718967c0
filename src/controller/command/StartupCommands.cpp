/*
 * Sets the game up in two stages. StartupCoreCommand maps events to commands, registers
 * controllers, models, presenters and services with the context, and at its end asks for those
 * that are needed from the beginning. StartupCommand adds the mappings for preloading and screens,
 * then dispatches the two events that set things going. The second stage relies on the first:
 * CONNECT_TO_PROXY reaches ConnectionCommand only by a mapping made there.
 */
#include "controller/command/StartupCommands.h"

#include "base/Context.h"
#include "controller/BattleLogController.h"
#include "controller/ChatController.h"
#include "controller/EventController.h"
#include "controller/GameController.h"
#include "controller/PlayerController.h"
#include "controller/RewardController.h"
#include "controller/ServerController.h"
#include "controller/SocialController.h"
#include "controller/StarbaseBaselineController.h"
#include "controller/command/ConnectionCommands.h"
#include "controller/command/LoadCommands.h"
#include "controller/command/TransitionCommands.h"
#include "controller/sound/SoundController.h"
#include "controller/transaction/TransactionCommands.h"
#include "controller/transaction/TransactionController.h"
#include "event/LoadEvent.h"
#include "event/RequestLoadEvent.h"
#include "event/TransactionEvent.h"
#include "event/signal/InteractSignal.h"
#include "event/signal/QuadrantSignal.h"
#include "model/achievement/AchievementModel.h"
#include "model/alliance/AllianceModel.h"
#include "model/asset/AssetModel.h"
#include "model/battle/BattleModel.h"
#include "model/battlelog/BattleLogModel.h"
#include "model/chat/ChatModel.h"
#include "model/event/EventModel.h"
#include "model/fleet/FleetModel.h"
#include "model/leaderboard/LeaderboardModel.h"
#include "model/mail/MailModel.h"
#include "model/mission/BlueprintModel.h"
#include "model/mission/MissionModel.h"
#include "model/motd/MotDDailyRewardModel.h"
#include "model/motd/MotDModel.h"
#include "model/player/PlayerModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SceneModel.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionModel.h"
#include "model/warfront/WarfrontModel.h"
#include "presenter/shared/EngineeringPresenter.h"
#include "presenter/shared/PreloadPresenter.h"
#include "presenter/shared/TransitionPresenter.h"
#include "service/facebook/FacebookAPI.h"
#include "service/kongregate/KongregateAPI.h"
#include "service/language/Localization.h"
#include "service/loading/LoadService.h"
#include "util/CommonFunctionUtil.h"

void StartupCoreCommand::execute(StateEvent&) {
    auto& events = context.events;
    // GameCoreCommand keeps the type of the event as application->STATE, and cleanupType chooses
    // by that what ends a place. A state left out of this list would not be recorded, and the next
    // change of place would clean up after the wrong one.
    for (const char* type :
         {StateEvent::GAME_STARBASE_CLEANUP, StateEvent::GAME_BATTLE_CLEANUP, StateEvent::GAME_SECTOR_CLEANUP,
          StateEvent::DEFAULT_CLEANUP, StateEvent::GAME_BATTLE_INIT, StateEvent::GAME_SECTOR_INIT,
          StateEvent::GAME_STARBASE, StateEvent::GAME_BATTLE, StateEvent::GAME_SECTOR})
        events.map<StateEvent, GameCoreCommand>(type);
    // From the wish to connect to an answer such as BANNED, these go to one command, which has the
    // event's type to tell them apart.
    for (const char* type :
         {ServerEvent::CONNECT_TO_PROXY, ServerEvent::LOGIN_TO_ACCOUNT, ServerEvent::NEED_CHARACTER_CREATE,
          ServerEvent::AUTHORIZED, ServerEvent::FAILED_TO_CONNECT, ServerEvent::MAINTENANCE, ServerEvent::BANNED,
          ServerEvent::SUSPENSION})
        events.map<ServerEvent, ConnectionCommand>(type);
    events.map<BattleEvent, BattleCoreCommand>(BattleEvent::BATTLE_JOIN);
    events.map<SectorEvent, SectorCoreCommand>(SectorEvent::CHANGE_SECTOR);
    // Both ways into the command are told apart there by type: ENTER_BASE may change the current
    // base, while ENTER_INSTANCED_MISSION only looks for a battle to join.
    events.map<StarbaseEvent, StarbaseCoreCommand>(StarbaseEvent::ENTER_BASE);
    events.map<StarbaseEvent, StarbaseCoreCommand>(StarbaseEvent::ENTER_INSTANCED_MISSION);
    events.map<LoadEvent, LoadCompleteCommand>(LoadEvent::COMPLETE);
    events.map<RequestLoadEvent, RequestLoadCommand>(RequestLoadEvent::REQUEST);
    // StartupCommand maps the same three types once more, to TransitionCommand. At
    // TRANSITION_BEGIN this core command has to come first, because it hands over the pair of
    // events before the other one calls sendEvents.
    for (const char* type :
         {TransitionEvent::TRANSITION_BEGIN, TransitionEvent::TRANSITION_FAILED, TransitionEvent::TRANSITION_COMPLETE})
        events.map<TransitionEvent, TransitionCoreCommand>(type);
    events.map<TransactionEvent, StarbaseNegotiateContractCommand>(
        TransactionEvent::STARBASE_NEGOTIATE_CONTRACT_REQUEST);
    events.map<TransactionEvent, StarbaseRecycleShipCommand>(TransactionEvent::STARBASE_RECYCLE_SHIP);
    events.map<TransactionEvent, StarbaseUpdateFleetCommand>(TransactionEvent::STARBASE_UPDATE_FLEET);

    context.single<BattleLogController>();
    context.single<ChatController>();
    context.single<EventController>();
    context.single<GameController>();
    context.single<PlayerController>();
    context.single<RewardController>();
    context.single<ServerController>();
    context.single<SocialController>();
    context.single<SoundController>();
    context.single<StarbaseBaselineController>();
    context.single<TransactionController>();

    // Commands fetch these with context.get each time they run and count on finding what earlier
    // ones have left there: a ship renamed in FleetModel by one answer is looked up by its new id
    // at the next.
    context.single<AchievementModel>();
    context.single<AllianceModel>();
    context.single<AssetModel>();
    context.single<BattleLogModel>();
    context.single<BattleModel>();
    context.single<BlueprintModel>();
    context.single<ChatModel>();
    context.single<EventModel>();
    context.single<FleetModel>();
    context.single<LeaderboardModel>();
    context.single<MailModel>();
    context.single<MissionModel>();
    context.single<MotDDailyRewardModel>();
    context.single<MotDModel>();
    context.single<PlayerModel>();
    context.single<PrototypeModel>();
    context.single<SceneModel>();
    context.single<SectorModel>();
    context.single<StarbaseModel>();
    context.single<TransactionModel>();
    context.single<WarfrontModel>();

    // Bound by interface, since TransitionCoreCommand and TransitionCommand ask for
    // ITransitionPresenter and not for the class.
    context.presenter<ITransitionPresenter, TransitionPresenter>();
    context.presenter<IPreloadPresenter, PreloadPresenter>();
    context.presenter<IEngineeringPresenter, EngineeringPresenter>();

    context.single<CommonFunctionUtil>();
    context.single<FacebookAPI>();
    context.single<KongregateAPI>();
    context.single<LoadService>();
    context.single<Localization>();
    // The signals are handed over as finished objects, where the lines above name only a class.
    context.value(make<InteractSignal>());
    context.value(make<QuadrantSignal>());

    // These wait for the server's messages from the start.
    context.get<BattleLogController>();
    // The results of these calls are dropped on purpose: asking is what matters. A line removed
    // because it seems to do nothing would leave its controller missing until somebody else asked
    // for it. They stand below all registrations, so that whatever they need themselves is bound
    // by then.
    context.get<ChatController>();
    context.get<GameController>();
    context.get<PlayerController>();
    context.get<RewardController>();
    context.get<SocialController>();
    context.get<StarbaseBaselineController>();
    context.get<TransactionController>();

    // Their operations are called without them.
    context.get<CommonFunctionUtil>();
    context.get<SoundController>();
}

// Mappings first, dispatches last: an event sent before its command is mapped would not reach it.
void StartupCommand::execute(StateEvent&) {
    auto& events = context.events;
    // The beginning and the end of preloading go to the same command.
    events.map<StateEvent, PreloadCommand>(StateEvent::PRELOAD, true);
    events.map<StateEvent, PreloadCommand>(StateEvent::PRELOAD_COMPLETE, true);
    for (const char* type :
         {TransitionEvent::TRANSITION_BEGIN, TransitionEvent::TRANSITION_FAILED, TransitionEvent::TRANSITION_COMPLETE})
        events.map<TransitionEvent, TransitionCommand>(type);
    // The core stage maps BATTLE_JOIN to this same command; a replay is added only here, with the
    // events that lead to screens.
    events.map<BattleEvent, BattleCoreCommand>(BattleEvent::BATTLE_REPLAY);

    // Nothing here looks at the outcome of connecting before the preloading is asked for, so
    // neither may count on the other being finished.
    events.dispatch(ServerEvent(ServerEvent::CONNECT_TO_PROXY));
    events.dispatch(StateEvent(StateEvent::PRELOAD));
}
