/*
 * Registers the client's model classes with the context, one single() call per class, so that
 * commands can fetch them with context.get(), as BattleCoreCommand does with BattleModel. The
 * function holds no state and makes no choices. It has to run before StartupCoreCommand calls
 * makeAll(), which creates the objects of the bound classes.
 */
#include "controller/command/Bindings.h"
#include "model/Transition.h"
#include "model/achievement/AchievementModel.h"
#include "model/alliance/AllianceModel.h"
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
#include "model/sector/SectorModel.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionModel.h"
#include "model/warfront/WarfrontModel.h"

// The entries are in alphabetical order of class name, so their order says nothing about which
// model needs which. AssetModel and SceneModel are bound in bindServices() instead.
void bindModels(Context& context) {
    context.single<AchievementModel>();
    context.single<AllianceModel>();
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
    context.single<SectorModel>();
    context.single<StarbaseModel>();
    context.single<TransactionModel>();
    context.single<Transition>();
    context.single<WarfrontModel>();
}
