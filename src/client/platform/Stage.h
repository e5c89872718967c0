#pragma once
#include <functional>

#include "platform/Container.h"

class Bitmap;
class Input;

// The root of everything shown, as large as the window. Each start of the client has its own: stage().
class Stage : public Container {
public:
    Stage();
    ~Stage() override;

    // In units, like all coordinates; a dense screen has more pixels than units.
    double width() const override { return _size.x; }
    double height() const override { return _size.y; }
    Rectangle extent() const override { return {0, 0, _size.x, _size.y}; }
    Signal<> resize;

    static constexpr double FRAME_RATE = 30;
    Signal<> frame;
    Signal<> frameEnd;  // sent after all listeners of `frame` have run

    // The object that gets the keys first, such as a text field; null for none. Its parents and the stage get them
    // afterwards, unless a listener stops the event.
    std::shared_ptr<Interactive> focus() const;
    void setFocus(const std::shared_ptr<Interactive>& object);
    bool tabChildren = true;  // the Tab key moves the focus to the next input field
    // Returns the container in which Tab looks for the next input field after `input`. Null, or no function: the whole
    // stage.
    std::function<std::shared_ptr<Container>(const DisplayObject& input)> tabWindow;
    Point mousePosition() const;
    bool pointerRests() const;  // the pointer is still at the place of the last left press
    bool clickStrays() const;   // the present press was probably meant for a button that has just gone
    // All typed text, whichever object has the focus.
    Signal<const std::string&> textInput;

    bool fullScreen() const;
    void setFullScreen(bool full);
    Signal<> fullScreenChange;  // full screen has begun or ended
    Point fullScreenSize() const;
    double screenDpi() const;

    // A picture of everything shown, in pixels of the screen.
    std::shared_ptr<Bitmap> picture();

    // The container beneath everything else: see GpuDisplay.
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
