#pragma once
#include "pavrel/View.h"

// The base of windows that stop the game: they block everything beneath, and offer only a restart. GameController
// closes them if the game can go on after all.
class ErrorView : public View {
public:
    ViewEnum type() const override { return ViewEnum::ERROR; }

protected:
    void build(const std::string& title, const std::string& message, const Label::Tokens& tokens = {});
    void addReload();
    void addEffects() override;
};

// The connection to the server, or to one of the servers behind it, is lost, or the server has refused the login.
class DisconnectedView : public ErrorView {
public:
    std::string titleText = "CONNECTION LOST";
    std::string messageText;

private:
    void init() override;
};

// Shown after an uncaught error: the client restarts by itself after three seconds. With `again`, the error had
// occurred before, and the player is stuck: then a button restarts the client.
class ClientCrashView : public ErrorView {
public:
    std::string errorMsg;
    bool again = false;

private:
    void init() override;
};
