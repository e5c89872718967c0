#pragma once
#include "base/Context.h"

class Container;
class GpuDisplay;

// Where the world is drawn, beneath all windows.
class WorldDisplay : public Injectable {
public:
    WorldDisplay();
    ~WorldDisplay() override;
    void init() override;
    void destroy() override;

    const std::shared_ptr<Container>& root() const { return _root; }  // takes the pointer's events for the whole world
    const std::shared_ptr<Container>& sky() const { return _sky; }    // in screen units
    const std::shared_ptr<Container>& game() const { return _game; }  // in world units

    // Direction: 1 sideways, 2 up and down, 3 both. The amplitudes (pixels) of simultaneous shakes add up, to
    // MOST_SHAKE at most.
    static constexpr double MOST_SHAKE = 10;
    void shake(double amplitude, int seconds, int speed, int direction);
    void update(double seconds);
    bool isShaking() const { return _shake.seconds > 0; }

private:
    void onRootCreated();
    void fit();

    std::shared_ptr<Container> _root;
    std::shared_ptr<Container> _sky;
    std::shared_ptr<Container> _game;
    std::shared_ptr<GpuDisplay> _gpu;

    struct Shake {
        double amplitude = 0;  // at the beginning; it decreases to 0
        int seconds = 0;
        int speed = 0;
        int direction = 0;
        int wave = 0;
        double time = 0;
        double now() const { return seconds ? amplitude * (1 - time / seconds) : 0; }
    };
    Shake _shake;
};
