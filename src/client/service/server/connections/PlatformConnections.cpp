/*
 * Logs the player in on each play platform: begin() sends what the page or the settings know of
 * him, and onPlayerDataReceived() reads the answer. The platform logins pass the answer through
 * store(), which fills the shared application and currentUser() objects; the developer's login
 * fills them itself. Only then does connectToProxy() run, so that the proxy's address and the
 * player's identity are in place before the connection starts. The payment request follows the
 * same path, but ends with destroy() instead of a proxy.
 */
#include "service/server/connections/PlatformConnections.h"

#include <cmath>
#include <stdexcept>

#include "Application.h"
#include "base/Clock.h"
#include "base/Log.h"
#include "base/Numbers.h"
#include "event/PaywallEvent.h"
#include "model/player/CurrentUser.h"
#include "platform/Network.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/kongregate/KongregateAPI.h"

using Page = ExternalInterfaceAPI;

std::shared_ptr<Connection> Connection::create(Application::PlayPlatform network) {
    switch (network) {
        case Application::NETWORK_PELGO:
        case Application::NETWORK_DEV:
            return make<PelgoConnection>();
        case Application::NETWORK_KONGREGATE:
            return make<KongregateConnection>();
        case Application::NETWORK_STEAM:
            return make<SteamConnection>();
        case Application::NETWORK_GUEST:
            return make<GuestConnection>();
        case Application::NETWORK_XSOLLA:
            return make<XsollaConnection>();
        case Application::NETWORK_FACEBOOK:
            return make<FacebookConnection>();
        default:
            // naid is read at the moment of this call, so it has to be set before. Callers must be
            // ready for null.
            return currentUser().naid.empty() ? nullptr : make<DevConnection>();
    }
}

void PlatformConnection::login(const std::string& path, const Form& fields, const std::string& body) {
    std::string host = Page::getLoginProtocol() + "://" + Page::getLoginHostname();
    request({.url = host + ":" + std::to_string(Page::getLoginPort()) + path,
             .post = true,
             .fields = fields,
             .body = body});
}

// Works on its own copy of the form, so callers can pass a braced list. The place follows the
// caller's own fields.
PlatformConnection::Form PlatformConnection::withPlace(Form fields) {
    fields.emplace_back("language", Page::getLanguageCode());
    fields.emplace_back("country", Page::getCountryCode());
    fields.emplace_back("entry-tag", Page::getEntryTag());
    return fields;
}

void PlatformConnection::onPlayerDataReceived(const std::string& answer) {
    // Comes first because it throws if there is no proxy: then neither the asset path changes nor
    // a connection starts. The call is virtual, so a platform can add its own step.
    Value player = store(answer);
    application->ASSET_PATH = player["asset-path"].text();
    connectToProxy();
}

Value PlatformConnection::store(const std::string& answer) {
    Value player = Value::parse(answer);
    // Checked before anything is written, so an answer without a proxy leaves the application and
    // the player as they were.
    if (player["proxy-ip"].text().empty()) throw std::runtime_error("The answer names no proxy");
    application->PROXY_SERVER = player["proxy-ip"].text();
    application->PROXY_PORT = player["proxy-port"].integer();
    const Value& platform = player["play-platform"];
    // The server may assign another platform than the one that chose this class. Without the
    // field, the present one stays.
    if (!platform.is(Value::ABSENT)) application->NETWORK = Application::PlayPlatform(platform.integer());
    storePlayer(player);
    // Has to follow the assignment of NETWORK above, so that the page learns the final platform.
    Page::setPlayPlatform(application->NETWORK);
    return player;
}

// Replaces the whole identity, also for a developer's login. GuestConnection relies on oAuthID
// being filled here, and takes it out again.
void PlatformConnection::storePlayer(const Value& player) {
    CurrentUser& user = currentUser();
    user.id = player["player-key"].text();
    user.naid = player["pelgo-naid"].text();
    user.authID = player["player-token"].text();
    user.oAuthID = player["player-oauth-token"].text();
    application->LANGUAGE = player["language"].text();
    application->COUNTRY = player["country"].text();
}

void PelgoConnection::begin() {
    // The token is the body itself, not a form field, so the form stays empty.
    login("/login/token", {}, application->LOGIN_TOKEN);
    Logger(_name).info("connect - Token = ");  // never log the token itself
}

void KongregateConnection::inject(Context& context) {
    PlatformConnection::inject(context);
    // Must happen before begin(), which uses the pointer without a check.
    context.fill(_kongregateAPI);
}

void KongregateConnection::begin() {
    Page::logConsole("Castovar Kongregate Auth...");
    login("/login/kongregate", withPlace({{"kongregate-user-id", numberText(_kongregateAPI->userID())},
                                          {"kongregate-user-auth-token", _kongregateAPI->gameAuthToken()}}));
}

Value KongregateConnection::store(const std::string& answer) {
    // Throws if the answer is unusable, so success is logged only after the player has been
    // stored.
    Value player = PlatformConnection::store(answer);
    Page::logConsole("Castovar Auth Successful!");
    return player;
}

void KongregateConnection::onFailed(const std::string& answer) {
    Page::logConsole("Castovar Auth Failure!");
    handleServerError(answer);  // after every failure, not only the first
}

void SteamConnection::begin() {
    Page::logConsole("Catsovar Ticket = ");
    login("/login/steam", withPlace({{"steam-session-ticket", Page::getSteamSessionTicket()}}));
}

// Unlike the other logins that send a form through login(), this one sends no language, country or
// entry tag.
void FacebookConnection::begin() {
    Page::logConsole("Catsovar Facebook Auth...");
    login("/login/facebook", {{"facebook-user-id", Page::getFacebookUserId()},
                              {"facebook-access-token", Page::getFacebookUserAccessToken()}});
}

void GuestConnection::begin() {
    login("/login/guest", withPlace({{"guest-user-id", Page::getGuestUserId()}}));
}

void GuestConnection::onPlayerDataReceived(const std::string& answer) {
    store(answer);
    // For a guest, the token field carries the guest's id. It is moved out, so that oAuthID is
    // empty again before the connection starts: "g7" goes to the page, and "" stays in
    // currentUser().
    const std::string id = std::exchange(currentUser().oAuthID, "");
    if (!id.empty()) Page::setGuestUserId(id);  // the answer may lack the id that was sent
    Page::logConsole("Castovar Auth Successful!");
    connectToProxy(true);
}

void GuestConnection::onFailed(const std::string& answer) {
    PlatformConnection::onFailed(answer);
    Page::logConsole("Castovar auth failed cause of error!");
}

XsollaConnection::XsollaConnection() : PlatformConnection("XsollaConnection") {
    Page::logConsole("Castovar Xsolla Connection Startup");
}

void XsollaConnection::begin() {
    Page::logConsole("Castovar Token Sending...");
    Page::logConsole("Connecting: " + settingsServer());
    login("/login/xsolla", withPlace({{"xsolla-token", Page::getPlayerXsollaGameAuthToken()}}));
}

// Differs from the inherited method in leaving ASSET_PATH as it is.
void XsollaConnection::onPlayerDataReceived(const std::string& answer) {
    store(answer);
    connectToProxy();
}

void DevConnection::begin() {
    Value settings = this->settings();
    // Settings that aren't loaded yet, or have no text here, leave the present asset path in use.
    if (settings["assetPath"].is(Value::TEXT)) application->ASSET_PATH = settings["assetPath"].text();
    // Also the fallback for the answer: if that says "auto", the game's proxy is on this same
    // server.
    application->PROXY_SERVER = settingsServer();
    // The time changes from login to login, so that no cache replies with an old answer.
    request({.url = "http://" + application->PROXY_SERVER + ":4000/fakeloginflashdev",
             .fields = {{"fakeid", currentUser().naid}, {"cacheavoidance", numberText(std::floor(Clock::epoch()))}}});
}

void DevConnection::onPlayerDataReceived(const std::string& answer) {
    constexpr int USUAL_PORT = 20000;
    Value player = Value::parse(answer);
    const std::string& proxy = player["proxy-ip"].text();
    if (proxy.empty()) throw std::runtime_error("The answer names no proxy");
    if (proxy != "auto") application->PROXY_SERVER = proxy;
    const Value& port = player["proxy-port"];
    // The word "unknown" gives 20000, while a port such as 21000 is used as it is.
    application->PROXY_PORT = port.text() == "unknown" ? USUAL_PORT : port.integer();
    storePlayer(player);
    connectToProxy(true);
}

void XsollaPaymentConnection::begin() {
    std::string host = Page::getPaymentProtocol() + "://" + Page::getPaymentHostname();
    request({.url = host + ":" + std::to_string(Page::getPaymentPort()) + "/token/xsolla",
             .post = true,
             .fields = {{"xsolla-token", Page::getPlayerXsollaGameAuthToken()}}});
}

// The answer isn't parsed but handed to the page whole. No proxy follows, so the object has to end
// itself here.
void XsollaPaymentConnection::onPlayerDataReceived(const std::string& answer) {
    Page::openXsollaStore(answer);
    destroy();
}

void XsollaPaymentConnection::onFailed(const std::string& answer) {
    Connection::onFailed(answer);
    Page::logConsole("Castovar Payment failed cause of error!");
}

// Replaces the report as a ServerEvent, so a failed payment only tells the paywall that the store
// can't be reached. The event goes out before destroy() ends the object.
void XsollaPaymentConnection::handleServerError(const std::string&) {
    _context->events.dispatch(PaywallEvent(PaywallEvent::UNREACHABLE));
    destroy();
}
