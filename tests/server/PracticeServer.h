#pragma once
#include <deque>
#include <filesystem>
#include <functional>

#include "base/Clock.h"
#include "model/transaction/TransactionVO.h"
#include "server/GameServer.h"
#include "service/server/TinCan.h"
#include "service/server/incoming/StarbaseBaselineResponse.h"
#include "tests/server/ShortWire.h"

// The server in this process, its state in a folder of its own.
struct PracticeServer {
    PracticeServer();
    ~PracticeServer();
    void start();                                               // again: as after a crash, what was not saved is gone
    void stop(const std::function<void(World&)>& change = {});  // all is saved, and may be another by the next start
    int loginPort() const;

    ShortWire wire;
    std::filesystem::path folder;
    ServerOptions options;
    std::shared_ptr<GameServer> server;
};

// Somebody who talks to it as a client does.
class TestPlayer : public Object {
public:
    explicit TestPlayer(PracticeServer& practice) : _practice(practice) {}
    ~TestPlayer() override;

    // Signs in as clients do, first over HTTP; with a name, he also creates his character if he has none.
    void enter(const std::string& name, const std::string& guest = "");
    void signIn();  // once more, as after a lost connection
    void connect(int port);
    std::shared_ptr<StarbaseBaselineResponse> settle(const std::string& name);  // a new captain, told what he has
    std::string id;
    std::string guestID;  // by which he comes back
    std::string faction = "VUR";
    std::string race = "Terran_Female2";

    void send(IRequest& request) { _link->send(request); }
    void send(IRequest&& request) { _link->send(request); }

    // A transaction, and the next answers to any.
    void begin(ITransactionRequest& request);
    std::shared_ptr<TransactionVO> answer();

    // The next message of that kind. What came before it is passed over.
    template <class Response>
    std::shared_ptr<Response> next(int header = Response::HEADER) {
        return std::static_pointer_cast<Response>(await(Response::PROTOCOL, header));
    }
    std::shared_ptr<IResponse> take();           // the next one of any kind that has come, or none
    bool heard(int protocol, int header) const;  // and not taken yet
    bool connected() const { return _link->active(); }

private:
    std::shared_ptr<IResponse> await(int protocol, int header);
    void onResponse(const std::shared_ptr<IResponse>& response) { _heard.push_back(response); }

    PracticeServer& _practice;
    std::shared_ptr<TinCan> _link;
    int _port = 0;
    std::string _playerToken;
    std::deque<std::shared_ptr<IResponse>> _heard;
    int _token = 0;
};

// Somebody before his training.
struct Beginner {
    Beginner();
    ManualClock clock;
    PracticeServer practice;
    std::shared_ptr<TestPlayer> player = make<TestPlayer>(practice);
    std::shared_ptr<StarbaseBaselineResponse> baseline;
};

// The first one of that kind, or none.
std::shared_ptr<BuildingData> buildingOf(const StarbaseBaselineResponse& baseline, std::string_view itemClass);

// The terms that the window proposes.
void makeUsual(StarbaseNegotiateContractRequest& contract, const std::string& faction = "Starwind");

// What the login server says to such a request: the status and the answer.
struct LoginAnswer {
    int status;
    std::string body;
};
LoginAnswer askLogin(PracticeServer& practice, const std::string& path,
                     const std::vector<std::pair<std::string, std::string>>& fields, const std::string& body = "");
