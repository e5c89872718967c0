#pragma once
#include "platform/HostPage.h"

// Stands in for the web page when the client runs as a program. Its settings file is a JSON object of "parameters"
// (name to text) and "answers" (page function to its answer). If an answer is a list and the function is called with a
// single number, this number is the index into the list. For functions whose names begin with
// "Castovar.getLocalization", the answer may be an object with a value for each language. Calls without an answer are
// logged.
//
// DesktopPage performs some functions itself: it stores the player's language and the guest's id, opens trailers and
// the address where guests register, restarts the client, and ends it when the player logs out. It reports the
// battery's state through the callback "setBatteryStatus".
class DesktopPage : public HostPage {
public:
    // Without a file there are no settings. Throws if the file can't be read or isn't such an object.
    explicit DesktopPage(const std::string& file = "");

    bool available() const override { return true; }
    bool hasLogin() const override { return false; }
    Value parameters() const override { return _settings["parameters"]; }
    Value call(const std::string& function, const Value::List& arguments) override;
    void addCallback(const std::string& name, Function function) override;
    bool openLink(const std::string& url) override;

private:
    Value language(const std::string& function) const;
    Value answer(const std::string& function, const Value::List& arguments) const;

    Value _settings;
};
