#pragma once
#include "platform/Container.h"

// The part of the display that belongs to the graphics card: a tree of its own beneath all windows. On a machine
// without a card its driver's name holds "software", and the game draws on the stage instead.
class GpuDisplay : public Object {
public:
    ~GpuDisplay() override;

    // Tells of the root in a later turn.
    void start();
    void stop();  // hides it
    void destroy() override;

    const std::string& driver() const;
    const std::shared_ptr<Container>& root() const { return _root; }
    void setViewport(const Rectangle& viewport);

    Signal<> onRootCreated;
    Signal<> onContextCreated;  // the first one, and each that comes after a lost one

private:
    void contextCreated();
    void created();

    std::shared_ptr<Container> _root;
};
