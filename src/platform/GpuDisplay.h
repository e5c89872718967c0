#pragma once
#include "platform/Container.h"

// The part of the display that belongs to the graphics card: a tree of its own, beneath all windows. On a machine
// without a card the driver's name holds "software"; the game then draws on the stage, and this is not needed.
class GpuDisplay : public Object {
public:
    GpuDisplay();
    ~GpuDisplay() override;

    void start();  // both signals follow in a later turn
    void stop();
    void destroy() override;

    const std::string& driver() const;
    const std::shared_ptr<Container>& root() const { return _root; }

    Signal<> rootCreated;
    Signal<> contextCreated;  // the first context, and every one that comes after a lost one

private:
    void created();
    void onContextCreated();

    std::shared_ptr<Container> _root;
};
