/*
 * Prepares a player with two design facilities and a connection, and lets a test play both sides:
 * it clicks or looks at an item, then answers the resulting request as the server.
 */
#include "tests/ui/Governor.h"

#include "controller/command/PaymentCommands.h"
#include "model/prototype/PrototypeModel.h"
#include "tests/ui/Work.h"
#include "ui/modal/construction/ConstructionInfoView.h"
#include "util/CommonFunctionUtil.h"

Governor::Governor() {
    connect(context);
    context.events.map<PaywallEvent, PaywallCommand>(PaywallEvent::UNAVAILABLE);
    context.get<CommonFunctionUtil>();  // opens the palladium shop
    baseline.bases.front()->stock.energy = 61075;
    building("WeaponsDesignFacility8");
    building("DefenseDesignFacility8");
    // Comes last, so that it covers the stock and both buildings.
    apply();
}

void Governor::press(const std::string& text) {
    click(text);
    settle();
}

void Governor::lookAt(const PrototypePtr& item) {
    showView<ConstructionInfoView>([&](auto& view) { view.setup(item); });
    settle();
}

void Governor::answer(const ITransactionRequest& request, const std::string& id,
                      std::initializer_list<StarbaseTransactionStateEnum> states) {
    // All reports concern the same request, in the order of the list.
    for (auto state : states) hearOfWork(request.token, request.header, id, 3'600'000, state);
    pass(20);
}

PrototypeVOPtr Governor::researchOf(const char* name) {
    return prototypes().getResearchPrototypeByName(name);
}
