#pragma once
#include "platform/HostPage.h"

// Stands in for a page on the player's own machine. Its settings file is a JSON object of "parameters" (name to text)
// and "answers" (page function to its answer). An answer that is a list holds one for each number that the function is
// asked with; that of a language folder may be an object, by language. Calls without an answer are logged.
//
// It does by itself what a page does: it keeps the language that the player has chosen and the guest's id, opens the
// address where guests register, tells of the battery, and starts the client again when the client asks for it.
class DesktopPage : public HostPage {
public:
    explicit DesktopPage(const std::string& file = "");  // throws when the file is no such object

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
