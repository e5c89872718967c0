#pragma once
#include "pavrel/View.h"

// Edits a text of an alliance. As a View without a presenter, this window stays open when the game's state changes,
// unless a battle begins. The text that the player has typed is kept then.
class AllianceEditInfoView : public View {
public:
    // Set these before the window is shown.
    std::string titleText;  // text key
    int maxChars = 0;
    std::string bodyText;  // initial text
    std::function<void(const std::string&)> callback;

private:
    void init() override;
    void accept();
    void onClose() override;

    std::shared_ptr<InputField> _text;
};
