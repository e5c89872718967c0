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

// The practice server in this process, with a folder of its own for its state.
struct PracticeServer {
    PracticeServer();
    ~PracticeServer();
    void start();  // starts anew: what wasn't saved is lost, as after a crash
    // Saves and ends; `change` edits the state for the next start.
    void stop(const std::function<void(World&)>& change = {});
    int loginPort() const;
    std::vector<std::string> copies() const;  // of the state, the oldest first

    ShortWire wire;
    std::filesystem::path folder;
    ServerOptions options;
    std::shared_ptr<GameServer> server;
};

// A player who talks to the practice server as a client does.
class TestPlayer : public Object {
public:
    explicit TestPlayer(PracticeServer& practice) : _practice(practice) {}
    ~TestPlayer() override;

    // Signs in as clients do, first over HTTP. With a name, also creates a character if there is none.
    void enter(const std::string& name, const std::string& guest = "");
    void signIn();  // once more, as after a lost connection
    void connect(int port);
    std::shared_ptr<StarbaseBaselineResponse> settle(const std::string& name);  // a new captain; returns all records
    std::string id;
    std::string guestID;  // for the next login of the same player
    std::string faction = "VUR";
    std::string race = "Terran_Female2";

    void send(IRequest& request) { _link->send(request); }
    void send(IRequest&& request) { _link->send(request); }

    // begin() sends a transaction, answer() waits for the next answer to any.
    void begin(ITransactionRequest& request);
    std::shared_ptr<TransactionVO> answer();

    // Waits for the next message of that kind. All that came before it are dropped.
    template <class Response>
    std::shared_ptr<Response> next(int header = Response::HEADER) {
        return std::static_pointer_cast<Response>(await(Response::PROTOCOL, header));
    }
    std::shared_ptr<IResponse> take();           // the next message of any kind, or null
    bool heard(int protocol, int header) const;  // whether such a message waits to be taken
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

// A new player at the beginning of the training.
struct Beginner {
    Beginner();
    ManualClock clock;
    PracticeServer practice;
    std::shared_ptr<TestPlayer> player = make<TestPlayer>(practice);
    std::shared_ptr<StarbaseBaselineResponse> baseline;
};

// The class of a building, by the key of its prototype: "Dock" for "Dock3".
std::string classOf(const std::string& building);

// The first one of that class, or null.
std::shared_ptr<BuildingData> buildingOf(const StarbaseBaselineResponse& baseline, std::string_view itemClass);

// Sets the terms that the client's window proposes.
void makeUsual(StarbaseNegotiateContractRequest& contract, const std::string& faction = "Starwind");

// Sends a request to the login server; returns its status and answer.
struct LoginAnswer {
    int status;
    std::string body;
};
LoginAnswer askLogin(PracticeServer& practice, const std::string& path,
                     const std::vector<std::pair<std::string, std::string>>& fields, const std::string& body = "");
