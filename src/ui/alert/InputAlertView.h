/*
 * An alert that takes its title, body and input description through setUp and reports the entered
 * text to a callback.
 */
#pragma once
#include "pavrel/View.h"

// Asks for one line. Enter answers like the button.
class InputAlertView : public View {
public:
    using Answered = std::function<void(const std::string& text)>;
    // The callback is taken by value, so the caller may pass a temporary lambda.
    void setUp(const std::string& title, const std::string& body, const InputPrototype& input, Answered answered);

    ViewEnum type() const override { return ViewEnum::ALERT; }
    bool typeUnique() const override { return true; }

private:
    void init() override;
    void onClose() override;
    void onTextChanged();
    void answer();

    std::string _titleText, _bodyText;
    InputPrototype _input;
    Answered _answered;
    std::shared_ptr<InputField> _inputText;
    std::shared_ptr<BitmapButton> _accept;
};
