#pragma once
#include "platform/HostPage.h"

// Stands in for the web page when the client runs as a program. Its settings file is a JSON object of "parameters"
// (name to text) and "answers" (page function to its answer). If an answer is a list, the number with which the
// function is called is the index into it. Functions for the folders of languages may have an object with an answer for
// each language. Calls without an answer are logged.
//
// Some functions it performs by itself: it stores the language that the player has chosen and the guest's id, opens the
// address where guests register, reports the battery's state, and restarts the client when the client asks for it.
class DesktopPage : public HostPage {
public:
    // Without a file there are no settings. Throws if the file is no such object.
    explicit DesktopPage(const std::string& file = "");

    bool available() const override { return true; }
    Value parameters() const override { return _settings["parameters"]; }
    Value call(const std::string& function, const Value::List& arguments) override;
    void addCallback(const std::string& name, Function function) override;
    bool openLink(const std::string& url) override;

private:
    Value language(const std::string& function) const;
    Value answer(const std::string& function, const Value::List& arguments) const;

    Value _settings;
};
