#pragma once
#include "ui/kit/Widget.h"

// A picture for each of its states, and a text if it has one. It keeps the pointer to itself also while it is disabled:
// the row beneath it is not pressed in its place.
class BitmapButton : public Widget {
public:
    BitmapButton(const std::string& skin, const Rectangle& box, const std::string& key = "");
    void setKey(const std::string& key);     // its text
    void setLook(const Look& look);          // of its text
    void setTextColor(std::uint32_t color);  // in all states; by default the skin's
    void leaveRoom(double left);             // for a sign before the text
    bool enabled() const { return _enabled; }
    void setEnabled(bool enabled);
    bool selected() const { return _selected; }
    void setSelected(bool selected);
    void reach(Interactive& more);  // presses it as well: the words beside a box, the whole row of a list
    Action action;

protected:
    virtual void show(const char* state);  // "Up", "RO", "Down", "Disabled", "Selected"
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
