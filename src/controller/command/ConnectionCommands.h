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
    void closeRefusal();
    void forgetBattles();
    void createCharacter(bool signsIn);
    void authorized();
};

// PRELOAD shows the screen that loads the game's files. PRELOAD_COMPLETE lets the server's messages in.
struct PreloadCommand {
    Context& context;
    void execute(StateEvent& event);
};

// A guest has tried something that requires an account.
struct GuestCommand {
    Context& context;
    void execute(ServerEvent& event);
};
