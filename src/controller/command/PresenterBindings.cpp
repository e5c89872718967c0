#include "base/Context.h"
#include "controller/command/Bindings.h"
#include "presenter/shared/EngineeringPresenter.h"
#include "presenter/shared/PreloadPresenter.h"
#include "presenter/shared/TransitionPresenter.h"

void bindPresenters(Context& context) {
    context.presenter<IEngineeringPresenter, EngineeringPresenter>();
    context.presenter<IPreloadPresenter, PreloadPresenter>();
    context.presenter<ITransitionPresenter, TransitionPresenter>();
}
