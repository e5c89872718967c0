#pragma once
#include <string>

#include "base/Context.h"
#include "base/Signal.h"
#include "base/Value.h"

struct HttpRequest;
class Transfer;

// A login flow: learns over HTTP where the game's proxy is, and who the player is there. It lives until it has handed
// over, and tries again by itself.
//     auto login = Connection::create(application->NETWORK);
//     context.inject(*login);
//     login->onProxy.add(on<&ServerController::connect>(&server));
//     login->connect();
class Connection : public Injectable {
public:
    static constexpr int MAX_CONNECTIONS = 50;  // retries

    // The flow of a play platform; none for one that has none.
    static std::shared_ptr<Connection> create(int network);

    Signal<const std::string&, int, bool> onProxy;  // its address and port; whether it is a developer's

    void inject(Context& context) override { _context = &context; }
    void connect();
    void destroy() override;

protected:
    // The words are those of its log lines.
    explicit Connection(const char* name, const char* verb = "login", const char* received = "onPlayerDataReceived",
                        const char* failed = "nAuthComplete - Failed")
        : _name(name), _verb(verb), _received(received), _failed(failed) {}

    // Sends the flow's request.
    virtual void begin() = 0;
    // Takes the answer. What it throws makes the answer an unreadable one.
    virtual void onPlayerDataReceived(const std::string& answer) = 0;
    virtual void onFailed(const std::string& answer);

    void request(HttpRequest request);
    void connectToProxy(bool developer = false);
    // Tells of it as a ServerEvent: of a failure without a known reason after a pause.
    virtual void handleServerError(const std::string& text);
    Value settings() const;  // of a developer's connection; absent until they are loaded
    std::string settingsServer() const;

    const char* const _name;
    Context* _context = nullptr;
    bool _errorMessageShown = false;

private:
    const char* const _verb;
    const char* const _received;
    const char* const _failed;

    void onStatus();
    void onComplete();
    void onIOError(const std::string& error);
    void sendFailed(const std::string& reason) const;

    std::shared_ptr<Transfer> _transfer;
    int _reconnectCount = 0;
    int _httpStatusCode = 0;
};
