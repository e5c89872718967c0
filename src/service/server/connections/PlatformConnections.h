#pragma once
#include <vector>

#include "service/server/connections/Connection.h"

class KongregateAPI;

// Most platforms log in alike: they post what the page knows of the player, and get the same answer.
class PlatformConnection : public Connection {
protected:
    using Form = std::vector<std::pair<std::string, std::string>>;
    using Connection::Connection;

    void login(const std::string& path, const Form& fields, const std::string& body = "");
    static Form withPlace(Form fields);  // language, country and how the player came here

    void onPlayerDataReceived(const std::string& answer) override;
    virtual Value store(const std::string& answer);  // what it says of the proxy, the platform and the player
    static void storePlayer(const Value& player);
};

// The maker's own portal. The token comes with the page.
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

// The page keeps the id by which the guest is known the next time.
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

// Logs any player in by his account id, on a developer's server.
struct DevConnection : PlatformConnection {
    DevConnection() : PlatformConnection("DevConnection", "connect") {}
    void begin() override;
    void onPlayerDataReceived(const std::string& answer) override;
};

// No login: gets the token with which the page opens its store. When that fails, the game goes on without the store.
struct XsollaPaymentConnection : Connection {
    XsollaPaymentConnection()
        : Connection("XsollaPayment", "payment", "onPlayerDataReceived", "nPaymentComplete - Failed") {}
    void begin() override;
    void onPlayerDataReceived(const std::string& answer) override;
    void onFailed(const std::string& answer) override;
    void handleServerError(const std::string& text) override;
};
