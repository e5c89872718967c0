#pragma once
#include <map>

#include "base/Context.h"
#include "controller/SimulationClock.h"

class AssetModel;
class EightTrack;
class IRequest;
class IResponse;
class ITransactionRequest;
class TinCan;
class Timer;

// Sends and receives all messages of the game server. Each receiver registers in its own init(), for example:
//
//     _server->receive<ChatResponse>(on<&ChatController::recievedMessage>(this));
//
// A message has one receiver; registering a second one throws an error. Messages without a receiver are dropped.
class ServerController : public Injectable {
public:
    ServerController();
    void inject(Context& context) override;
    void init() override;
    void destroy() override;

    void connect(const std::string& address, int port, bool developer);
    void disconnect();    // permanently: send() does nothing from now on
    bool cutOff() const;  // not connected, though disconnect() hasn't been called
    void send(IRequest& request);
    void send(IRequest&& request) { send(request); }
    void send(const ITransactionRequest&) = delete;  // TransactionController sends these, as they need a token

    // Sends a request with a single field, for example:
    //
    //     send(&MailReadMailRequest::mail, mailKey);
    template <class Request, class Field>
    void send(Field Request::*field, const std::type_identity_t<Field>& value) {
        Request request;
        request.*field = value;
        send(request);
    }
    void reportCrash(const std::string& text);

    template <class Response>
    void receive(const ListenerTo<Response, IResponse>& receiver, int header = Response::HEADER) {
        receive(Response::PROTOCOL, header, receiver);
    }

    // Incoming messages wait while there are more locks than releases. The last release dispatches the waiting messages
    // before it returns.
    void lockRead(bool lock);

    // `protocol` is the ProtocolEnum of the present place: SECTOR_CLIENT, BATTLE_CLIENT or STARBASE_CLIENT. From now
    // on, messages from sectors and battles are dropped if they have another protocol, except baselines.
    void setProtocolListener(int protocol);

    // Returns the simulated seconds of a frame from its real seconds; 0 while the client waits for the server.
    double updateSimulationTime(double seconds) { return _clock.update(seconds); }

    // Whether the end of this battle has arrived, but the simulation hasn't reached it yet.
    bool awaitsEndOf(const std::string& battle) const { return _clock.awaitsEndOf(battle); }

    void requestReplay(const std::string& battleKey);
    void cleanupBattle();  // leaves the live battle, or stops the recorded one

    Signal<> onConnectionLost;  // also sent when no connection can be made

private:
    void receive(int protocol, int header, const Listener<IResponse&>& receiver);
    void onConnection(int state);
    void onResponse(const std::shared_ptr<IResponse>& response);
    void onKeepAlive();
    void apply(IResponse& response);
    void onReplayFailed();

    EventDispatcher* _events = nullptr;
    AssetModel* _assetModel = nullptr;
    std::shared_ptr<TinCan> _proxy;
    std::shared_ptr<EightTrack> _replayDecoder;
    std::shared_ptr<Timer> _keepAliveTimer;
    SimulationClock _clock;
    std::map<std::pair<int, int>, Listener<IResponse&>> _receivers;
};
