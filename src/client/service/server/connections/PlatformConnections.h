#pragma once
#include <vector>

#include "service/server/connections/Connection.h"

class KongregateAPI;

// The common part of most logins: they post what the page knows of the player, and get the same kind of answer.
class PlatformConnection : public Connection {
protected:
    using Form = std::vector<std::pair<std::string, std::string>>;
    using Connection::Connection;

    void login(const std::string& path, const Form& fields, const std::string& body = "");
    static Form withPlace(Form fields);  // adds language, country and entry tag

    void onPlayerDataReceived(const std::string& answer) override;
    virtual Value store(const std::string& answer);  // stores the proxy, the platform and the player
    static void storePlayer(const Value& player);
};

// Pelgo's own portal. The page provides the token.
struct PelgoConnection : PlatformConnection {
    PelgoConnection() : PlatformConnection("PelgoConnection", "connect") {}
    void begin() override;
};

struct KongregateConnection : PlatformConnection {
    KongregateConnection() : PlatformConnection("KongregateConnection", "login", "onAuthComplete") {}
    void inject(Context& context) override;
    void begin() override;
    Value store(const std::string& answer) override;
    void onFailed(const std::string& answer) override;

private:
    KongregateAPI* _kongregateAPI = nullptr;
};

struct SteamConnection : PlatformConnection {
    SteamConnection() : PlatformConnection("SteamConnection") {}
    void begin() override;
};

struct FacebookConnection : PlatformConnection {
    FacebookConnection() : PlatformConnection("FacebookConnection") {}
    void begin() override;
};

// The page stores the guest's id for the next login.
struct GuestConnection : PlatformConnection {
    GuestConnection() : PlatformConnection("GuestConnection") {}
    void begin() override;
    void onPlayerDataReceived(const std::string& answer) override;
    void onFailed(const std::string& answer) override;
};

struct XsollaConnection : PlatformConnection {
    XsollaConnection();
    void begin() override;
    void onPlayerDataReceived(const std::string& answer) override;
};

// On a developer's server: logs in any player by account id.
struct DevConnection : PlatformConnection {
    DevConnection() : PlatformConnection("DevConnection", "connect") {}
    void begin() override;
    void onPlayerDataReceived(const std::string& answer) override;
};

// Not a login: gets the token for the page's store. If that fails, the game goes on without the store.
struct XsollaPaymentConnection : Connection {
    XsollaPaymentConnection()
        : Connection("XsollaPayment", "payment", "onPlayerDataReceived", "nPaymentComplete - Failed") {}
    void begin() override;
    void onPlayerDataReceived(const std::string& answer) override;
    void onFailed(const std::string& answer) override;
    void handleServerError(const std::string& text) override;
};
