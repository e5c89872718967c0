#pragma once
#include "Application.h"
#include "server/WebServer.h"
#include "server/World.h"

class Rewards;

// Answers clients over HTTP: logins, as each play platform sends them, and the battle web service.
class LoginServer {
public:
    LoginServer(World& world, const Rewards& rewards, std::string refuse);

    WebAnswer answer(const WebRequest& request);

    // The account for which a login has given out this token, or null. A token holds until the player's next login or a
    // restart of the server, so that a client can reconnect with it.
    std::shared_ptr<Account> signIn(const std::string& key, const std::string& token) const;

private:
    std::shared_ptr<Account> playerOf(Application::PlayPlatform platform, const std::string& name);
    WebAnswer logIn(Application::PlayPlatform platform, const std::string& name, const WebRequest& request);
    WebAnswer battles(const WebRequest& request) const;

    World& _world;
    const Rewards& _rewards;
    std::string _refuse;
    std::map<std::string, std::string> _tokens;  // by player key
};
