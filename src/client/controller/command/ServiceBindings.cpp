/*
 * Registers helpers, factories, platform APIs and a few models with the context, so that other
 * classes can get them from there. Most entries name one class for the context to create, while a
 * few bind an interface, a second type or a finished object. Like the models, they must be bound
 * before StartupCoreCommand calls makeAll().
 */
#include "base/Context.h"
#include "controller/command/Bindings.h"
#include "controller/transaction/BuildingSite.h"
#include "controller/transaction/Orders.h"
#include "event/signal/InteractSignal.h"
#include "event/signal/QuadrantSignal.h"
#include "game/entity/AllegianceUtil.h"
#include "game/entity/BattleUtils.h"
#include "game/entity/WorldDisplay.h"
#include "game/entity/factories/AttackFactory.h"
#include "game/entity/factories/InteractFactory.h"
#include "game/entity/factories/RangeBuilder.h"
#include "game/entity/factories/SectorFactory.h"
#include "game/entity/factories/ShipFactory.h"
#include "game/entity/factories/StarbaseFactory.h"
#include "game/entity/factories/VCFactory.h"
#include "game/entity/factories/VFXFactory.h"
#include "model/asset/AssetModel.h"
#include "model/sector/SceneModel.h"
#include "orv/FrameTickProvider.h"
#include "orv/Game.h"
#include "requirements/Purchases.h"
#include "requirements/Requirements.h"
#include "service/facebook/FacebookAPI.h"
#include "service/kongregate/KongregateAPI.h"
#include "service/language/Localization.h"
#include "service/loading/LoadService.h"
#include "util/CommonFunctionUtil.h"

void bindServices(Context& context) {
    context.single<AllegianceUtil>();
    context.single<AssetModel>();
    // AssetRecords becomes a second way to reach the AssetModel bound above, so both types lead to
    // the same records.
    context.same<AssetRecords, AssetModel>();
    context.single<AttackFactory>();
    context.single<BattleUtils>();
    context.single<BuildingSite>();
    context.single<CommonFunctionUtil>();
    context.single<FacebookAPI>();
    context.single<Game>();
    // Users ask for the interface ITickProvider and get a FrameTickProvider, so the implementation
    // can be changed here alone.
    context.single<ITickProvider, FrameTickProvider>();
    context.single<KongregateAPI>();
    context.single<InteractFactory>();
    context.single<LoadService>();
    context.single<Localization>();
    context.single<Orders>();
    context.single<Purchases>();
    context.single<RangeBuilder>();
    context.single<Requirements>();
    context.single<SceneModel>();
    context.single<SectorFactory>();
    context.single<ShipFactory>();
    context.single<StarbaseFactory>();
    context.single<VFXFactory>();
    context.single<VCFactory>();
    context.single<WorldDisplay>();
    // The two signals are made right here, and the context receives the finished objects instead
    // of a class to create.
    context.value(make<InteractSignal>());
    context.value(make<QuadrantSignal>());
}
