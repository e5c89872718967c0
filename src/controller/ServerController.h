#pragma once
#include <map>

#include "base/Context.h"
#include "controller/SimulationClock.h"

class AssetModel;
class EightTrack;
class IRequest;
class IResponse;
class TinCan;
class Timer;

// The one door between the client and the game server. Whoever wants a message says so in his init:
//     _server->receive<StarbaseBaselineResponse>(on<&StarbaseBaselineController::handle…>(this));
// A message has one receiver, a second one is an error; without one it is dropped.
class ServerController : public Injectable {
public:
    ServerController();
    void inject(Context& context) override;
    void init() override;
    void destroy() override;

    void connect(const std::string& address, int port, bool developer);
    void disconnect();    // for good: from here on nothing is sent
    bool cutOff() const;  // the connection has ended against the client's will
    void send(IRequest& request);
    void send(IRequest&& request) { send(request); }

    // One of which a single field is filled in: send(&MailReadMailRequest::mail, mailKey).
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

    // Reading waits while anybody holds a lock; the last release hands out what has come meanwhile.
    void lockRead(bool lock);

    // The state of the game decides whose messages pass: a ProtocolEnum.
    void setProtocolListener(int protocol);

    // The simulated seconds by which the world moves on in a frame.
    double updateSimulationTime(double seconds) { return _clock.update(seconds); }

    void requestReplay(const std::string& battleKey);
    void cleanupBattle();  // leaves the battle, or ends its recording

    Signal<> onConnectionLost;  // it tries again by itself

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
