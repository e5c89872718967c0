/*
 * Builds the parts of a screen and controls how they react to the pointer. The functions that
 * build parts create one, add it as a child and hand it back, so a caller can adjust it while the
 * widget keeps it. Composite parts such as panels and portraits are put together from the simpler
 * functions. Closing works the other way: deafen() walks down the same tree of children and takes
 * listeners and tooltips away.
 */
#include "ui/kit/Widget.h"

#include "base/Clock.h"
#include "controller/sound/SoundController.h"
#include "enum/AudioEnum.h"
#include "platform/Tween.h"
#include "ui/kit/BitmapButton.h"
#include "ui/kit/ImageComponent.h"
#include "ui/kit/InputField.h"
#include "ui/kit/Tooltip.h"
#include "ui/kit/UIFactory.h"

std::shared_ptr<Label> Widget::label(const Look& look, const Rectangle& box, const std::string& key) {
    auto label = addChild(make<Label>(look, box));
    if (!key.empty()) label->setKey(key);
    return label;
}

std::shared_ptr<Image> Widget::image(const std::string& name, const Rectangle& box) {
    return addChild(UIFactory::getPanel(name, box));
}

// The origin of the returned widget lies HEAD below the top of the box, which is why the header
// has a negative y. A box at y 100 with height 124 puts the widget at 126, the header from 100 to
// 126 and the dark area from 124 to 224. The 2 units of overlap leave no gap between them.
std::shared_ptr<Widget> Widget::panel(const Rectangle& box, const std::string& title) {
    constexpr double HEAD = 26;
    auto panel = addChild(make<Widget>(), box.x, box.y + HEAD);
    panel->image(PanelEnum::CONTAINER_INNER_DARK, {0, -2, box.width, box.height - HEAD + 2});
    panel->image(PanelEnum::HEADER, {0, -HEAD, box.width, HEAD});
    panel->label(Look::H5.left(), {10, -HEAD, box.width - 20, HEAD}, title);
    return panel;
}

std::shared_ptr<ImageComponent> Widget::picture(const Rectangle& box, const std::string& path) {
    auto picture = addChild(make<ImageComponent>(box));
    picture->load(path);
    return picture;
}

// The frame is added after the face, to lie over its edges. The tint colours just the frame.
std::shared_ptr<ImageComponent> Widget::portrait(const Rectangle& box, const std::string& path, std::uint32_t tint) {
    auto face = picture({box.x + 2, box.y + 2, box.width - 4, box.height - 4}, path);
    image(PanelEnum::CHARACTER_FRAME, box)->setTint(tint);
    return face;
}

std::shared_ptr<BitmapButton> Widget::button(const std::string& skin, const Rectangle& box, const std::string& key,
                                             Action action) {
    auto button = addChild(make<BitmapButton>(skin, box, key));
    if (action) button->action = whileAlive(this, std::move(action));
    return button;
}

std::shared_ptr<InputField> Widget::input(const Rectangle& box, const std::string& prompt, int maxCharacters,
                                          const std::string& purpose) {
    return addChild(make<InputField>(box, prompt, maxCharacters, purpose));
}

void Widget::tooltip(Interactive& target, std::function<std::string()> text) {
    // A target has one tooltip per widget: the former one is destroyed here, which also hides its
    // text.
    std::erase_if(_tooltips, [&](auto& one) { return one->isOf(target); });
    _tooltips.push_back(
        make<Tooltip>(target, [ear = ear(), text = std::move(text)] { return *ear ? text() : std::string(); }));
}

void Widget::clickable(Action action) {
    _clicked = std::move(action);
    handCursor = true;
    click.add(on<&Widget::clicked>(this));
    // These listeners stay for good. To switch the lighting and sounds off, clear handCursor; the
    // action itself still runs on a click.
    rollOver.add(on<&Widget::lightUp>(this));
    rollOut.add(on<&Widget::lightDown>(this));
}

void Widget::clicked() {
    if (handCursor) SoundController::instance().playSound(AudioEnum::AFX_MOUSE_DOWN_CLICK_1, 0.5);
    if (Action kept = _clicked) kept();  // a copy: the action may destroy this widget
}

void Widget::lightUp() {
    constexpr std::uint32_t LIGHT = 0x101C26;
    if (!handCursor) return;
    SoundController::instance().playSound(AudioEnum::AFX_MOUSE_DOWN_CLICK_2, 0.5);
    setColorTransform(1, LIGHT);
}

// Doesn't ask for handCursor, so that a widget switched off under the pointer doesn't stay lit.
void Widget::lightDown() {
    setColorTransform(1, 0);
}

// A child that is a Widget goes through deafen(), as it has tooltips to clear too. Other
// containers are searched as well, because widgets may lie deeper inside them.
static void deafenAll(Container& container) {
    container.dropListeners();
    for (auto& child : container.children())
        if (auto* widget = dynamic_cast<Widget*>(child.get()))
            widget->deafen();
        else if (auto* inner = dynamic_cast<Container*>(child.get()))
            deafenAll(*inner);
}

void Widget::deafen() {
    _tooltips.clear();
    deafenAll(*this);
}

void holdClicks(Container& container) {
    container.heldUntil = Clock::exact() + millis(1s);
}

void pulse(DisplayObject& object, double least, double seconds) {
    // The present opacity decides the direction. With `least` 0.4, an object at 1 fades to 0.4,
    // and the next call finds 0.4 and fades back to 1.
    double from = object.alpha();
    Tween::number(
        object, seconds, from, from < 1 ? 1 : least, [&object](double alpha) { object.setAlpha(alpha); },
        [&object, least, seconds] { pulse(object, least, seconds); });
}
