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

// PRELOAD shows the screen that loads the game's files. PRELOAD_COMPLETE dispatches the server's messages, which have
// waited for these files.
struct PreloadCommand {
    Context& context;
    void execute(StateEvent& event);
};

// Tells a guest that what he has tried requires an account.
struct GuestCommand {
    Context& context;
    void execute(ServerEvent& event);
};
