/*
 * Builds colour filters that screens share, and sends a player who wants to pay to the payment of
 * his platform. popPaywall() sends its events through the dispatcher that inject() stores, so
 * inject() must run before it for the same client.
 */
#include "util/CommonFunctionUtil.h"

#include "Application.h"
#include "event/PaywallEvent.h"
#include "event/ServerEvent.h"
#include "service/ExternalInterfaceAPI.h"

namespace {

// Not owned: it points into the Context given to inject(), which must live as long as events are
// sent from here.
PerClient<EventDispatcher*> events;

}  // namespace

Filter CommonFunctionUtil::getRarityGlow(std::string_view rarity) {
    std::uint32_t color = getRarityColor(rarity);
    // A rarity with the same colour as the empty name glows like "Common".
    return createGlow(color == getRarityColor("") ? getRarityColor("Common") : color);
}

// Keeps a tenth of the colour and half of the opacity.
Filter CommonFunctionUtil::getGreyScaleFilter() {
    // The weights add up to 1 before scaling, and each colour row does so again with KEPT, so
    // greys keep their brightness. Pure red of 255 becomes about 74, 49, 49.
    constexpr double KEPT = 0.1;
    constexpr double RED = 0.212671 * (1 - KEPT);
    constexpr double GREEN = 0.71516 * (1 - KEPT);
    constexpr double BLUE = 0.072169 * (1 - KEPT);
    // clang-format off
    return Filter::matrix({RED + KEPT, GREEN, BLUE, 0, 0,
                           RED, GREEN + KEPT, BLUE, 0, 0,
                           RED, GREEN, BLUE + KEPT, 0, 0,
                           0, 0, 0, 0.5, 0});
    // clang-format on
}

Filter CommonFunctionUtil::getColorMatrixFilter(std::uint32_t color) {
    return Filter::tint(color);
}

Filter CommonFunctionUtil::createGlow(std::uint32_t color, bool inner, double blurX, double blurY) {
    Filter glow = Filter::glow(color);
    glow.inner = inner;
    glow.blurX = blurX;
    glow.blurY = blurY;
    return glow;
}

void CommonFunctionUtil::popPaywall(const Resources& missing) {
    // Used only in the default case; the platforms named below send events that don't carry the
    // missing resources.
    PaywallEvent unavailable(PaywallEvent::UNAVAILABLE);
    unavailable.missing = missing;
    switch (application->NETWORK) {
        case Application::NETWORK_KONGREGATE:
            ExternalInterfaceAPI::logConsole("Open Kongregate Payment");
            (*events)->dispatch(PaywallEvent(PaywallEvent::GET_PAYWALL));
            break;
        case Application::NETWORK_FACEBOOK:
            ExternalInterfaceAPI::logConsole("Open Facebook Payment");
            (*events)->dispatch(PaywallEvent(PaywallEvent::GET_PAYWALL));
            break;
        case Application::NETWORK_XSOLLA:
            ExternalInterfaceAPI::logConsole("Open Xsolla Payment");
            (*events)->dispatch(ServerEvent(ServerEvent::OPEN_PAYMENT));
            break;
        case Application::NETWORK_GUEST:
            ExternalInterfaceAPI::logConsole("Guest Payment Restriction");
            (*events)->dispatch(ServerEvent(ServerEvent::GUEST_RESTRICTION));
            break;
        default:
            ExternalInterfaceAPI::logConsole("Payment Unavailable");
            (*events)->dispatch(unavailable);
    }
}

void CommonFunctionUtil::inject(Context& context) {
    *events = &context.events;
}
