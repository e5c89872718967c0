#pragma once
#include <functional>

#include "platform/Container.h"

class Bitmap;
class Input;

// The root of all that is shown, as large as the window. There is one for each start of the client: stage().
class Stage : public Container {
public:
    Stage();
    ~Stage() override;

    // In the units of all coordinates; a dense screen has more pixels than that.
    double width() const override { return _size.x; }
    double height() const override { return _size.y; }
    Rectangle extent() const override { return {0, 0, _size.x, _size.y}; }
    Signal<> resize;

    static constexpr double FRAME_RATE = 30;
    Signal<> frame;
    Signal<> frameEnd;  // after all listeners of frame, and after all input that came before

    // Who hears the keys first: the text that is being typed, or nobody. The stage hears them in any case.
    std::shared_ptr<Interactive> focus() const;
    void setFocus(const std::shared_ptr<Interactive>& object);
    bool tabChildren = true;  // the Tab key goes from one input to the next …
    std::function<std::shared_ptr<Container>(const DisplayObject& input)> tabWindow;  // … in here, if it says where
    Point mousePosition() const;
    bool pointerRests() const;  // where it last pressed
    bool clickStrays() const;   // the one that is made: it was meant for a button that has just gone from there
    // All that is typed, whoever has the focus.
    Signal<const std::string&> textInput;

    bool fullScreen() const;
    void setFullScreen(bool full);
    Signal<> fullScreenChange;  // it has begun or ended
    Point fullScreenSize() const;
    double screenDpi() const;

    // All that is shown, in pixels of the screen.
    std::shared_ptr<Bitmap> picture();

    // What lies beneath everything else: see GpuDisplay.
    const std::shared_ptr<Container>& ground() const { return _ground; }

protected:
    friend class Input;
    void paint(Painter& painter, const Matrix& matrix, const Paint& paint) override;
    Interactive* find(Point own) override;

private:
    friend class Window;
    void setSize(double width, double height);

    Point _size{1280, 800};
    std::shared_ptr<Container> _ground;
    std::unique_ptr<Input> _input;
};

Stage& stage();
