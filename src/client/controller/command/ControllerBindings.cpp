/*
 * Registers the controllers and the ViewController as single objects of the Context, so that
 * commands which ask for the same class share one object and the state in it.
 */
#include "base/Context.h"
#include "controller/BattleController.h"
#include "controller/BattleLogController.h"
#include "controller/ChatController.h"
#include "controller/EventController.h"
#include "controller/GameController.h"
#include "controller/PlayerController.h"
#include "controller/RewardController.h"
#include "controller/SectorController.h"
#include "controller/ServerController.h"
#include "controller/SettingsController.h"
#include "controller/SocialController.h"
#include "controller/StarbaseBaselineController.h"
#include "controller/TravelController.h"
#include "controller/command/Bindings.h"
#include "controller/fte/FTEController.h"
#include "controller/sound/SoundController.h"
#include "controller/toast/ToastController.h"
#include "controller/transaction/TransactionController.h"
#include "pavrel/ViewController.h"

// The order of these lines doesn't matter: an object is created at its first use, not here, so
// controllers may ask the Context for one another whatever their place in the list. A new
// controller needs its own line here before the Context knows how to create it.
void bindControllers(Context& context) {
    context.single<BattleController>();
    context.single<BattleLogController>();
    context.single<ChatController>();
    context.single<EventController>();
    context.single<FTEController>();
    context.single<GameController>();
    context.single<PlayerController>();
    context.single<RewardController>();
    context.single<SectorController>();
    context.single<ServerController>();
    context.single<SettingsController>();
    context.single<SocialController>();
    context.single<SoundController>();
    context.single<StarbaseBaselineController>();
    context.single<ToastController>();
    context.single<TransactionController>();
    context.single<TravelController>();
    context.single<ViewController>();
}
