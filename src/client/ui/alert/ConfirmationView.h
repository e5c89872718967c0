/*
 * Describes a question whose content and layer are set before it is shown.
 */
#pragma once
#include <algorithm>

#include "pavrel/View.h"

// A question, or a message with one button.
class ConfirmationView : public View {
public:
    // The default button has no action of its own.
    void setup(const std::string& title, const std::string& body,
               std::vector<ButtonPrototype> buttons = {{"CodeString.Shared.OkBtn"}});
    // Relies on the order of ViewEnum: a lower asker gives MODAL, a higher one its own type.
    void lieAbove(const View& asker) { _type = std::max(ViewEnum::MODAL, asker.type()); }
    ViewEnum type() const override { return _type; }
    void init() override;

private:
    ViewEnum _type = ViewEnum::MODAL;
    std::string _titleText, _bodyText;
    std::vector<ButtonPrototype> _buttons;
};
