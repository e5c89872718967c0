#pragma once
#include "ui/kit/Widget.h"

// A button with a picture for each state, and optionally a text. Also while disabled it catches the pointer, so that
// the row beneath isn't pressed instead.
class BitmapButton : public Widget {
public:
    BitmapButton(const std::string& skin, const Rectangle& box, const std::string& key = "");
    void setKey(const std::string& key);     // text key
    void setLook(const Look& look);          // style of the text
    void setTextColor(std::uint32_t color);  // for all states; by default the skin decides
    void leaveRoom(double left);             // for a symbol to the left of the text
    bool enabled() const { return _enabled; }
    void setEnabled(bool enabled);
    bool selected() const { return _selected; }
    void setSelected(bool selected);
    // clicks on `more` also press this button, for example on the label of a checkbox or the whole row
    void reach(Interactive& more);
    Action action;

protected:
    // shows the picture of a state: "Up", "RO" (under the pointer), "Down", "Disabled" or "Selected"
    virtual void show(const char* state);
    void showState();

    double _labelHeight;
    double _labelLeft = 6;
    std::shared_ptr<Image> _image;

private:
    void over();
    void out();
    void down();
    void up();
    void press(MouseEvent& event);

    const std::string _skin;
    std::string _key;
    Look _look = Look::BUTTON;
    std::optional<std::uint32_t> _textColor;
    bool _enabled = true;
    bool _selected = false;
    bool _over = false;
    bool _down = false;
    std::shared_ptr<Label> _label;
};
