#pragma once
#include "ui/kit/BitmapButton.h"

// A slider for a value between two limits, with its name and the value as text.
class Slider : public Widget {
public:
    using Text = std::function<std::string(double)>;
    Slider(const Rectangle& box, const std::string& key, double least, double most, Text text, Action changed = {});
    double value() const { return _value; }
    void setValue(double value);  // doesn't call the listener
    void setEnabled(bool enabled);

private:
    void grab(MouseEvent& event);
    void drag(MouseEvent& event);
    void drop();
    double partOf(double value) const;

    const double _width, _least, _most;
    const Text _text;
    const Action _changed;
    double _value = 0;
    double _grabbedAt = 0;  // pointer position at which the value would be the minimum
    std::shared_ptr<Label> _label;
    std::shared_ptr<Widget> _track;
    std::shared_ptr<BitmapButton> _handle;
};
