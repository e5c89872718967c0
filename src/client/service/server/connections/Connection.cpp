/*
 * Logs in over HTTP and ends with the address of the proxy or an error event. connect enters the
 * connection in running, which keeps it alive, and calls begin; request attaches the handlers to
 * the transfer. An answer goes to onPlayerDataReceived, a failed transfer to onIOError, which
 * plans the retries. connectToProxy loads the texts, hands out the proxy's address and destroys
 * the connection. nextPause is shared by the connections and doubles with each failure, up to 30
 * seconds.
 */
#include "service/server/connections/Connection.h"

#include <algorithm>

#include "Application.h"
#include "base/Letters.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "event/ServerEvent.h"
#include "model/asset/AssetModel.h"
#include "platform/Network.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/language/Localization.h"

namespace {

constexpr int FORBIDDEN = 403;
constexpr Milliseconds SHORTEST_PAUSE = 1s, LONGEST_PAUSE = 30s;

// The pause before the next attempt, and before the page hears of a failure. The page then restarts the client, so this
// value must outlive the client.
Milliseconds nextPause = SHORTEST_PAUSE;

PerClient<std::vector<std::shared_ptr<Connection>>> running;

struct Reason {
    const char* word;
    const char* event;
};
constexpr Reason REASONS[] = {{"suspension", ServerEvent::SUSPENSION},
                              {"banned", ServerEvent::BANNED},
                              {"castovar maintenance", ServerEvent::MAINTENANCE}};

// The first match in the order of REASONS wins: a text with both "banned" and "suspension" gives
// SUSPENSION.
const Reason* reasonIn(const std::string& text) {
    for (auto& reason : REASONS)
        if (text.find(reason.word) != std::string::npos) return &reason;
    return nullptr;
}

void slowDown() {
    nextPause = std::min(nextPause * 2, LONGEST_PAUSE);
}

}  // namespace

void Connection::connect() {
    auto self = shared(*this);
    // Retries call connect again, so the entry may exist already.
    if (std::ranges::find(*running, self) == running->end()) running->push_back(self);
    begin();
}

void Connection::destroy() {
    dropListeners();
    _transfer = nullptr;
    // This may drop the last reference to the connection, so callers must not use its members
    // afterwards.
    std::erase(*running, shared(*this));
}

void Connection::request(HttpRequest request) {
    Logger(_name).info("{0} - Logging into {1}", _verb, request.url);
    _transfer = network().load(std::move(request));
    _transfer->onStatus.add(on<&Connection::onStatus>(this));
    _transfer->onComplete.add(on<&Connection::onComplete>(this));
    _transfer->onError.add(on<&Connection::onIOError>(this));
}

void Connection::onStatus() {
    _httpStatusCode = _transfer->status;
}

void Connection::onComplete() {
    Logger(_name).info("{0}", _received);
    // Copied because destroy empties _transfer, and onFailed needs the text even if that happened
    // before an exception.
    const std::string answer = _transfer->body;
    try {
        onPlayerDataReceived(answer);
        nextPause = SHORTEST_PAUSE;
    } catch (const std::exception&) {  // don't log the exception's text: it may quote a token
        onFailed(answer);
        slowDown();
    }
}

void Connection::onFailed(const std::string& answer) {
    Logger(_name).error("{0}", _failed);
    if (!_errorMessageShown) handleServerError(answer);
}

void Connection::onIOError(const std::string&) {
    Logger(_name).error("onIOError - Http status code - {0}", _httpStatusCode);
    sendFailed("Failed-to-Auth");
    const std::string text = _transfer->body;
    bool again = !reasonIn(text) && _httpStatusCode != FORBIDDEN && _reconnectCount < MAX_CONNECTIONS;
    // For an unknown failure the page restarts the client, which would discard the answer to a retry. So the page hears
    // of it only once a retry has failed as well. The client goes on retrying, as some pages do nothing.
    bool tell = !_errorMessageShown && (!again || _reconnectCount > 0 || reasonIn(lowerCase(text)));
    if (again) {
        ++_reconnectCount;
        // For an unknown failure the page's event comes after nextPause and the retry after twice
        // that, so the event is first. Starting at 1 second, the first failure is retried silently
        // after 1; the second, with the pause now at 2, is reported after 2 and retried after 4.
        Loop::after(tell ? nextPause * 2 : nextPause, whileAlive(this, [this] { connect(); }));
    }
    if (tell) handleServerError(text);
    slowDown();
}

void Connection::handleServerError(const std::string& text) {
    _errorMessageShown = true;
    // A known reason is reported at once, any other failure after nextPause.
    if (auto* reason = reasonIn(lowerCase(text))) return _context->events.dispatch(ServerEvent(reason->event));
    Loop::after(nextPause, whileAlive(this, [this] {
                    ServerEvent failed(ServerEvent::FAILED_TO_CONNECT);
                    failed.refused = _httpStatusCode == FORBIDDEN;
                    _context->events.dispatch(failed);
                }));
}

void Connection::sendFailed(const std::string& reason) const {
    network().load({.url = "https://" + ExternalInterfaceAPI::getLoginHostname() + "/Reason=" + reason +
                           "&http-Status-Code=" + std::to_string(_httpStatusCode) + "&Security-Error-Fired=false",
                    .fields = {{"reason", reason}}});
}

void Connection::connectToProxy(bool developer) {
    ExternalInterfaceAPI::logConsole("Castovar connect to proxy");
    application->LANGUAGE = ExternalInterfaceAPI::getLocalizationTag();
    // With an empty tag the "en" texts are loaded, while LANGUAGE itself stays empty. The load is
    // started before onProxy tells the listeners, and destroy comes last because the connection
    // may not outlive it.
    _context->get<Localization>().load(application->LANGUAGE.empty() ? "en" : application->LANGUAGE);
    onProxy.dispatch(application->PROXY_SERVER, application->PROXY_PORT, developer);
    destroy();
}

Value Connection::settings() const {
    const LoadedFile* file = _context->get<AssetModel>().getFromCache("data/DefaultConnection.txt");
    return file ? file->json : Value();
}

std::string Connection::settingsServer() const {
    Value server = settings()["server"];
    // A setting that isn't text gives "localhost" instead.
    return server.is(Value::TEXT) ? server.text() : "localhost";
}
