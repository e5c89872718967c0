#pragma once
#include "pavrel/View.h"

// Asks for a line of text. Enter submits it like the button, unless the focus is in a text field of another screen.
class InputAlertView : public View {
public:
    using Answered = std::function<void(const std::string& text)>;
    void setUp(const std::string& title, const std::string& body, const InputPrototype& input, Answered answered);

    ViewEnum type() const override { return ViewEnum::ALERT; }
    bool typeUnique() const override { return true; }

private:
    void init() override;
    void onClose() override;
    void onKeyDown(KeyEvent& event);
    void onKeyUp(KeyEvent& event);
    void onTextChanged();
    void answer();

    std::string _titleText, _bodyText;
    InputPrototype _input;
    Answered _answered;
    bool _enters = false;  // whether Enter was pressed while the question was open
    std::shared_ptr<InputField> _inputText;
    std::shared_ptr<BitmapButton> _accept;
};
