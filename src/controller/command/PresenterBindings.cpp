/*
 * Pairs six presenter interfaces with the classes that implement them, so that whoever asks the
 * context for an interface needn't know the class; the engineering, preload and transition pairs
 * are bound by StartupCoreCommand as well.
 */
#include "base/Context.h"
#include "controller/command/Bindings.h"
#include "presenter/battle/BattlePresenter.h"
#include "presenter/sector/SectorPresenter.h"
#include "presenter/shared/EngineeringPresenter.h"
#include "presenter/shared/PreloadPresenter.h"
#include "presenter/shared/TransitionPresenter.h"
#include "presenter/starbase/StarbasePresenter.h"

void bindPresenters(Context& context) {
    context.presenter<IBattlePresenter, BattlePresenter>();
    context.presenter<IEngineeringPresenter, EngineeringPresenter>();
    context.presenter<IPreloadPresenter, PreloadPresenter>();
    context.presenter<ISectorPresenter, SectorPresenter>();
    context.presenter<IStarbasePresenter, StarbasePresenter>();
    context.presenter<ITransitionPresenter, TransitionPresenter>();
}
