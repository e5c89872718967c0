#pragma once
#include "platform/Container.h"

// A display tree of its own, beneath all windows, in which the game shows its world. Without a graphics card, driver()
// contains "software", and the game leaves out some layers of the sky.
class GpuDisplay : public Object {
public:
    GpuDisplay();
    ~GpuDisplay() override;

    void start();  // both signals are sent in a later turn
    void stop();
    void destroy() override;

    const std::string& driver() const;
    const std::shared_ptr<Container>& root() const { return _root; }

    Signal<> rootCreated;
    Signal<> contextCreated;  // the first graphics context is there, or a new one after a loss

private:
    void created();
    void onContextCreated();

    std::shared_ptr<Container> _root;
};
