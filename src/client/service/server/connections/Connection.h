#pragma once
#include <string>

#include "Application.h"
#include "base/Context.h"
#include "base/Signal.h"
#include "base/Value.h"

struct HttpRequest;
class Transfer;

// A login: gets the address of the game's proxy and the player's identity over HTTP. The object keeps itself alive
// until it has passed them on, and repeats failed requests. Example:
//
//   auto login = Connection::create(application->NETWORK);
//   context.inject(*login);
//   login->onProxy.add(on<&ServerController::connect>(&server));
//   login->connect();
class Connection : public Injectable {
public:
    static constexpr int MAX_CONNECTIONS = 50;  // highest number of retries

    // Creates the login of a play platform. For an unknown platform, creates a developer's login if currentUser().naid
    // is set, otherwise returns null.
    static std::shared_ptr<Connection> create(Application::PlayPlatform network);

    Signal<const std::string&, int, bool> onProxy;  // address, port, and whether it is a developer's proxy

    void inject(Context& context) override { _context = &context; }
    void connect();
    void destroy() override;

protected:
    // The parameters are words for log lines.
    explicit Connection(const char* name, const char* verb = "login", const char* received = "onPlayerDataReceived",
                        const char* failed = "nAuthComplete - Failed")
        : _name(name), _verb(verb), _received(received), _failed(failed) {}

    // Sends the login request.
    virtual void begin() = 0;
    // Reads the answer. Throwing means that the answer can't be read.
    virtual void onPlayerDataReceived(const std::string& answer) = 0;
    virtual void onFailed(const std::string& answer);

    void request(HttpRequest request);
    void connectToProxy(bool developer = false);
    // Reports the failure as a ServerEvent, after a pause if the reason is unknown.
    virtual void handleServerError(const std::string& text);
    Value settings() const;  // settings of a developer's connection; ABSENT until they are loaded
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
