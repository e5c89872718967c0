#pragma once
#include <functional>

#include "platform/Container.h"

// Shows a text near the pointer while it rests on an object. The text is computed each time. Destroying the Tooltip
// removes it.
class Tooltip : public Object {
public:
    Tooltip(Interactive& target, std::function<std::string()> text);
    ~Tooltip() override { hide(); }
    bool isOf(Interactive& target) const { return _target == target.ear(); }

private:
    void wait();
    void show(int waited);
    void follow();
    void hide();

    const std::shared_ptr<Object*> _target;
    const std::function<std::string()> _text;
    int _waits = 0;
    std::shared_ptr<Container> _box;
};
