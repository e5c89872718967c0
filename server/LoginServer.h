#pragma once
#include "server/WebServer.h"
#include "server/World.h"

class Rewards;

// What clients ask over HTTP: who they are, on each play platform's own way, and which battles were fought.
class LoginServer {
public:
    LoginServer(World& world, const Rewards& rewards, std::string refuse);

    WebAnswer answer(const WebRequest& request);

    // Who may come in with this token. It holds until the player logs in anew: a client that has lost its connection
    // comes back with it.
    std::shared_ptr<Account> signIn(const std::string& key, const std::string& token) const;

private:
    std::shared_ptr<Account> playerOf(int platform, const std::string& name);
    WebAnswer logIn(int platform, const std::string& name, const WebRequest& request);
    WebAnswer battles(const WebRequest& request) const;

    World& _world;
    const Rewards& _rewards;
    std::string _refuse;
    std::map<std::string, std::string> _tokens;  // by player
};
