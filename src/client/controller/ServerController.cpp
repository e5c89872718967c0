/*
 * Connects the client to the server and hands incoming messages to the receivers registered for
 * their protocol and header. Messages that carry a tick go through the simulation clock, which is
 * given apply() to deliver them; the others reach apply() at once. A recorded battle comes from a
 * decoder that feeds the same onResponse(), so receivers handle it like a live one. disconnect()
 * gives up the connection object for good, and methods that use it afterwards do nothing.
 */
#include "controller/ServerController.h"

#include "Application.h"
#include "base/Error.h"
#include "base/Loop.h"
#include "event/ServerEvent.h"
#include "model/asset/AssetModel.h"
#include "service/server/EightTrack.h"
#include "service/server/PacketFactory.h"
#include "service/server/TinCan.h"
#include "service/server/incoming/ProxyResponses.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "util/TimeLog.h"

namespace {
constexpr auto KEEP_ALIVE = 1min;
constexpr int TWO_RECEIVERS = 2013;
constexpr int UNLISTED_RESPONSE = 2014;
}  // namespace

// Attaches the listeners before connect() can start the connection, so its first event already
// finds them.
ServerController::ServerController()
    : _proxy(make<TinCan>()), _keepAliveTimer(make<Timer>(KEEP_ALIVE)), _clock(on<&ServerController::apply>(this)) {
    _proxy->onConnection.add(on<&ServerController::onConnection>(this));
    _proxy->onResponse.add(on<&ServerController::onResponse>(this));
    _proxy->onUnknownMessage.add(on<&ServerController::reportCrash>(this));
    _keepAliveTimer->tick.add(on<&ServerController::onKeepAlive>(this));
}

void ServerController::inject(Context& context) {
    _events = &context.events;
    context.fill(_assetModel);
}

void ServerController::init() {
    TimeLog::setSender(
        whileAlive(this, [this](const std::string& log) { send(&ProxyReportLoginDataRequest::dataStr, log); }));
}

void ServerController::destroy() {
    disconnect();
    dropListeners();
}

void ServerController::connect(const std::string& address, int port, bool developer) {
    if (!_proxy) return;
    TimeLog::startTimeLog(TimeLogEnum::CONNECT_TO_PROXY);
    _proxy->init(address, port, developer);
}

void ServerController::disconnect() {
    _clock.clear();
    _keepAliveTimer->reset();
    // Empties the member before destroy() runs, so that a call back into this class during the
    // shutdown finds no connection to use.
    if (auto proxy = std::exchange(_proxy, nullptr)) proxy->destroy();
}

bool ServerController::cutOff() const {
    return _proxy && !_proxy->active();
}

void ServerController::send(IRequest& request) {
    if (!_proxy) return;
    _proxy->send(request);
    // Restarts the wait with each request, so a keep-alive is due only after a full minute of
    // silence: a request at 0:50 moves it to 1:50.
    _keepAliveTimer->reset();
    _keepAliveTimer->start();
}

void ServerController::reportCrash(const std::string& text) {
    send(&ProxyReportCrashRequest::dataStr, text);
}

void ServerController::lockRead(bool lock) {
    // Holds its own reference, because the last release dispatches the waiting messages, and a
    // receiver of one may call disconnect() meanwhile.
    if (auto proxy = _proxy) proxy->lockRead(lock);
}

void ServerController::setProtocolListener(int protocol) {
    if (!_proxy) return;
    _clock.setProtocol(protocol);
    _proxy->protocolListener = protocol;
}

void ServerController::onConnection(int state) {
    if (state != TinCan::CONNECTED) return onConnectionLost.dispatch();
    TimeLog::endTimeLog(TimeLogEnum::CONNECT_TO_PROXY);
    _events->dispatch(ServerEvent(ServerEvent::LOGIN_TO_ACCOUNT));
    _keepAliveTimer->start();
}

void ServerController::onKeepAlive() {
    TimeSyncRequest request;
    // Goes to the connection directly, as send() would reset the timer from within its own tick.
    if (_proxy) _proxy->send(request);
}

// The cast is unchecked: it relies on isTicked() being true only for classes derived from
// ITickedResponse.
void ServerController::onResponse(const std::shared_ptr<IResponse>& response) {
    if (response->isTicked())
        _clock.arrive(std::static_pointer_cast<ITickedResponse>(response));
    else
        apply(*response);
}

void ServerController::receive(int protocol, int header, const Listener<IResponse&>& receiver) {
    const std::string message = "Message " + std::to_string(header) + " of protocol " + std::to_string(protocol);
    if (!PacketFactory::getResponse(protocol, header))
        throw Error(UNLISTED_RESPONSE, message + " would never arrive: add its class to INCOMING in MessageTable.cpp");
    // try_emplace() leaves an existing entry alone, so the first receiver stays registered when
    // the second one throws.
    if (!_receivers.try_emplace({protocol, header}, receiver).second)
        throw Error(TWO_RECEIVERS, message + " has a receiver already");
}

void ServerController::apply(IResponse& response) {
    auto receiver = _receivers.find({response.protocolID, response.header});
    // an error must not stop the messages that wait behind this one
    if (receiver != _receivers.end()) guarded([&] { receiver->second(response); });
}

void ServerController::requestReplay(const std::string& battleKey) {
    if (application->BATTLE_WEB_PATH.empty()) return;
    _clock.replay = true;
    _replayDecoder = make<EightTrack>();
    _replayDecoder->onResponse.add(on<&ServerController::onResponse>(this));
    _replayDecoder->onUnknownMessage.add(on<&ServerController::reportCrash>(this));
    std::string url = application->BATTLE_WEB_PATH + "?id=" + battleKey + ".battle";
    // If the player has left before the recording is loaded, the decoder is gone and `play` isn't called.
    auto play = whileAlive(_replayDecoder.get(), [this](const LoadedFile& recording) {
        if (recording.failed) return onReplayFailed();
        _replayDecoder->init(recording.bytes);
        // A recording that loads but can't be decoded ends the same way as one that fails to load.
        if (!_replayDecoder->onReceive()) onReplayFailed();
    });
    _assetModel->getFromCache(url, play, LoadPriority::HIGH, true);
    _assetModel->removeFromCache(url);  // takes effect once the recording is loaded: only the decoder needs it
}

// Treats the recording like a battle whose server is lost: the player returns to where he came from.
void ServerController::onReplayFailed() {
    ProxyBattleDisconnectedResponse gone;
    // Calls apply() directly, so the message doesn't wait in the clock.
    apply(gone);
}

void ServerController::cleanupBattle() {
    _clock.replay = false;
    // A decoder exists only for a recording, which ends without a request to the server.
    if (auto decoder = std::exchange(_replayDecoder, nullptr)) return decoder->destroy();
    send(ProxyConnectToBattleRequest());
}
