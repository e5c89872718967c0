#pragma once
#include "platform/Container.h"

class Window;

// The root of all that is shown, as large as the window. There is one for each start of the client: see stage().
class Stage : public Container {
public:
    Stage();

    // In the units of all coordinates; a dense screen has more pixels than that.
    double width() const override { return _width; }
    double height() const override { return _height; }
    Signal<> onResize;

    Signal<> onFrame;     // 30 times a second
    Signal<> onFrameEnd;  // after all listeners of onFrame
    static constexpr double FRAME_RATE = 30;

    Point mousePosition() const { return _mouse; }

    // Who hears the keys: a text, the stage itself, or nobody. The stage hears them in any case.
    std::shared_ptr<Interactive> focus() const { return _focus.lock(); }
    void setFocus(const std::shared_ptr<Interactive>& object);

    bool fullScreen() const;
    void setFullScreen(bool full);
    Signal<> onFullScreen;  // it began or ended
    Point fullScreenSize() const;

    // All that is shown, as a picture in pixels of the screen.
    std::shared_ptr<Bitmap> picture();

    // What the card draws beneath everything else: see GpuDisplay.
    const std::shared_ptr<Container>& ground() const { return _ground; }

    Rectangle extent() const override { return {0, 0, _width, _height}; }

protected:
    void paint(Painter& painter, const Matrix& matrix, const Paint& paint) override;
    Interactive* find(Point own) override;

private:
    friend class Window;
    friend class Pointer;

    double _width = 0;
    double _height = 0;
    Point _mouse;
    std::weak_ptr<Interactive> _focus;
    std::shared_ptr<Container> _ground;
};

Stage& stage();
