#pragma once
#include "pavrel/View.h"

// The game can't go on as it is. Nothing beneath can be reached, and only a new start ends it.
class ErrorView : public View {
public:
    ViewEnum type() const override { return ViewEnum::ERROR; }

protected:
    void build(const std::string& title, const std::string& message, const Label::Tokens& tokens = {});
    void addReload();
    void addEffects() override;
};

// The connection to the server, or to one of those behind it, is gone.
class DisconnectedView : public ErrorView {
public:
    std::string titleText = "CONNECTION LOST";
    std::string messageText;

private:
    void init() override;
};

// After an error that nobody has caught: the client starts again by itself. Where that hasn't helped, the player
// decides when to try it once more.
class ClientCrashView : public ErrorView {
public:
    std::string errorMsg;
    bool again = false;

private:
    void init() override;
};
