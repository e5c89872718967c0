#pragma once
#include "pavrel/View.h"

// A question, or a message with one button.
class ConfirmationView : public View {
public:
    void setup(const std::string& title, const std::string& body,
               std::vector<ButtonPrototype> buttons = {{"CodeString.Shared.OkBtn"}});
    void init() override;

private:
    std::string _titleText, _bodyText;
    std::vector<ButtonPrototype> _buttons;
};
