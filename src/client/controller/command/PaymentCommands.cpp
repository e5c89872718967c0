/*
 * Handles the buying of palladium. PaywallCommand serves several event types with one method: it
 * requests the list of payouts, shows it, explains why a purchase can't be made, or asks the
 * server to verify a payment. PaymentCommand opens a connection of its own and uses nothing from
 * its event.
 */
#include "controller/command/PaymentCommands.h"

#include "Application.h"
#include "base/Context.h"
#include "base/PerClient.h"
#include "controller/PlayerController.h"
#include "service/kongregate/KongregateAPI.h"
#include "service/server/connections/PlatformConnections.h"
#include "ui/alert/ConfirmationView.h"
#include "ui/modal/information/ResourceModalView.h"
#include "ui/modal/paywall/PaywallView.h"

void PaywallCommand::execute(PaywallEvent& event) {
    auto& player = context.get<PlayerController>();
    if (event.type == PaywallEvent::GET_PAYWALL) return player.requestPaywallPayouts();
    if (event.type == PaywallEvent::OPEN_PAYWALL) {
        // the player has asked twice on a slow connection
        if (context.get<ViewController>().getView<PaywallView>()) return;
        // The lambda gives the view its payouts, which arrive with the event.
        showView<PaywallView>([&](auto& view) { view.setUp(event.paywallData); });
        return;
    }
    const bool unavailable = event.type == PaywallEvent::UNAVAILABLE;
    if (unavailable || event.type == PaywallEvent::UNREACHABLE) {
        // The weak pointer doesn't keep the window alive. Once the window is destroyed or closing,
        // the next event may show a message again.
        static PerClient<std::weak_ptr<View>> told;
        // the player may have asked several times: one message is enough
        if (auto open = told->lock(); open && !open->closing()) return;
        // A known shortfall gets the window that lists what is missing. With a sum of 0 there is
        // nothing to list, and a plain message follows.
        if (event.missing.credits + event.missing.goods() > 0) {
            *told = showView<ResourceModalView>([&](auto& view) { view.setUpMissing(event.missing); });
            return;
        }
        *told = showView<ConfirmationView>([&](auto& view) {
            view.setup("CodeString.PaywallView.Title",
                       unavailable ? "CodeString.PaywallView.Unavailable" : "CodeString.PaywallView.Unreachable");
        });
        return;
    }
    // Of the types mapped in StartupCoreCommand, only BUY_ITEM gets this far. Each platform
    // supplies different proof of payment, and unused arguments stay empty. Other networks send
    // nothing.
    switch (application->NETWORK) {
        case Application::NETWORK_GOOGLEAPP:
            return player.requestPaymentVerification(event.externalTrkid, event.payoutId, event.responseData,
                                                     event.responseSignature);
        case Application::NETWORK_KONGREGATE:
            return player.requestPaymentVerification("", "", "", context.get<KongregateAPI>().gameAuthToken());
        case Application::NETWORK_FACEBOOK:
            return player.requestPaymentVerification("", "", "", "");
        default:
            break;
    }
}

void PaymentCommand::execute(ServerEvent&) {
    auto payment = make<XsollaPaymentConnection>();
    context.inject(*payment);
    payment->connect();
}
