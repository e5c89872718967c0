#pragma once
#include "event/ServerEvent.h"
#include "event/StateEvent.h"

class Context;

// The steps of signing in, up to the player's first place in the game.
struct ConnectionCommand {
    Context& context;
    void execute(ServerEvent& event);

private:
    void connect();
    void login();
    void leaveRefusal();
    void forgetBattles();
    void createCharacter(bool signsIn);
    void authorized();
};

// Loads the game's files; after them the server's messages are let in.
struct PreloadCommand {
    Context& context;
    void execute(StateEvent& event);
};

// A guest has tried what he may not.
struct GuestCommand {
    Context& context;
    void execute(ServerEvent& event);
};
