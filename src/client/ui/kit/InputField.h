#pragma once
#include "ui/kit/Widget.h"

class ScrollArea;

// A text field with one line, or with several if its box is higher than three lines. While it is empty and not focused,
// it shows a prompt.
class InputField : public Widget {
public:
    // The typed text is kept as a draft when the window closes, as a battle may close it at any time. The next field
    // with the same purpose restores it. Call forget() when the text has been sent or discarded. NO_DRAFT is for
    // searches, short names, and panels that never close.
    static constexpr const char* NO_DRAFT = "";
    InputField(const Rectangle& box, const std::string& prompt, int maxCharacters, const std::string& purpose,
               double size = 13);
    std::string text() const { return _prompting ? "" : _field->text(); }
    void setText(const std::string& text);  // without effect while there is a draft: call forget() first
    void setPrompt(const std::string& text, std::uint32_t typed);  // the prompt, and the colour of the typed text
    void forget();
    Action onEnter;  // called on Enter, or on Ctrl and Enter in a field with several lines
    Action onLeave;  // called when the field has lost the focus
    const std::shared_ptr<TextField>& field() const { return _field; }  // for its signals, focus and allowed characters

private:
    void show(const std::string& text);
    void showPrompt();
    void focusIn();
    void focusOut();
    void onKey(KeyEvent& event);
    void enter();
    void follow();
    bool hasDraft() const;
    void restoreDraft();
    void keepDraft();

    std::string _prompt;
    std::string _draftKey;  // user id and purpose; empty for a field without drafts
    std::uint32_t _color = 0xECFFFF;
    bool _prompting = false;
    std::shared_ptr<ScrollArea> _lines;
    int _followed = 0;  // position of the caret when its line was last scrolled into view
    std::shared_ptr<TextField> _field;
};
