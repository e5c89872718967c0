#pragma once
#include "pavrel/View.h"

class Timer;

// The game can't go on as it is. Nothing beneath can be reached, and only a new start ends it.
class ErrorView : public View {
public:
    ViewEnum type() const override { return ViewEnum::ERROR; }

protected:
    void build(const std::string& title, const std::string& message, const Label::Tokens& tokens = {});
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

// After an error that nobody has caught: the client starts again by itself.
class ClientCrashView : public ErrorView {
public:
    std::string errorMsg;

private:
    void init() override;
    void reload();

    std::shared_ptr<Timer> _timer;
};
