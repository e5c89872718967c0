/*
 * Turns pointer events and settings into the look of a button, and clicks into its action. The
 * handlers and setters change flags and then call showState(), which picks one state by priority;
 * show() fetches the picture for it and colours the text. The label is created by the first
 * setKey(), which is called again whenever the label's room changes.
 */
#include "ui/kit/BitmapButton.h"

#include <algorithm>

#include "controller/sound/SoundController.h"
#include "enum/AudioEnum.h"
#include "ui/kit/UIFactory.h"

namespace {

struct SkinColors {
    std::string_view skin;
    std::uint32_t up, over, down;
    // The first letter is enough: D covers both Down and Disabled, while Up and Selected share the
    // first colour.
    std::uint32_t in(const char* state) const {  // a state of BitmapButton::show()
        if (*state == 'R') return over;
        return *state == 'D' ? down : up;
    }
};
constexpr SkinColors COLORS[] = {{ButtonEnum::BLUE_A, 0xD1E5F7, 0xDDFFFF, 0x48637A},
                                 {ButtonEnum::GOLD_A, 0xFFE3B1, 0xFFF2DD, 0x7A6948},
                                 {ButtonEnum::RED_A, 0xFFACAC, 0xFFDDDE, 0x7A4948},
                                 {ButtonEnum::GREEN_A, 0xACFFB4, 0xDDFFE0, 0x487A4F}};
constexpr std::string_view REPEATED[] = {ButtonEnum::BACK_ARROW, ButtonEnum::FORWARD_ARROW, ButtonEnum::SLIDER,
                                         "RandomizeNameBtn"};

}  // namespace

BitmapButton::BitmapButton(const std::string& skin, const Rectangle& box, const std::string& key)
    : _image(addChild(UIFactory::getPanel(skin + "UpBMD", {0, 0, box.width, box.height}))), _skin(skin) {
    move(box.x, box.y);
    repeats = std::ranges::count(REPEATED, skin) > 0;
    _image->name = skin;  // identifies buttons without a text (see Input)
    // Taken from the picture, as the box may have a height of 0. setKey() needs it.
    _labelHeight = _image->extent().height;
    if (!key.empty()) setKey(key);
    reach(*this);
}

void BitmapButton::setKey(const std::string& key) {
    constexpr double MARGIN = 6;
    // A picture 126 wide with the default left margin leaves 114 for the text.
    Rectangle room{_labelLeft, 0, _image->extent().width - _labelLeft - MARGIN, _labelHeight - 1};
    if (!_label) _label = label(_look, room);
    // the room may have changed since the label was created: see leaveRoom() and PriceButton::show()
    _label->setBox(room);
    _label->setKey(_key = key);
    showState();
}

void BitmapButton::setLook(const Look& look) {
    _look = look;
    // The label is built anew, since it gets its style when it is created. The key is kept for
    // that.
    removeChild(_label);
    _label = nullptr;
    if (!_key.empty()) setKey(_key);
}

void BitmapButton::setTextColor(std::uint32_t color) {
    _textColor = color;
    showState();
}

void BitmapButton::leaveRoom(double left) {
    _labelLeft = left;
    if (_label) setKey(_key);
}

void BitmapButton::setEnabled(bool enabled) {
    if (_enabled == enabled) return;
    // Only the hand cursor goes; mouseEnabled stays on, so a disabled button still catches the
    // pointer.
    _enabled = handCursor = enabled;
    showState();
}

void BitmapButton::setSelected(bool selected) {
    if (_selected == selected) return;
    _selected = selected;
    showState();
}

void BitmapButton::reach(Interactive& more) {
    // `more` itself takes the clicks on its parts
    if (auto* holder = dynamic_cast<Container*>(&more)) holder->mouseChildren = false;
    more.mouseEnabled = more.handCursor = true;
    more.rollOver.add(on<&BitmapButton::over>(this));
    more.rollOut.add(on<&BitmapButton::out>(this));
    more.mouseDown.add(on<&BitmapButton::down>(this));
    more.mouseUp.add(on<&BitmapButton::up>(this));
    more.click.add(on<&BitmapButton::press>(this));
}

void BitmapButton::over() {
    _over = true;
    if (_enabled) SoundController::instance().playSound(AudioEnum::AFX_MOUSE_DOWN_CLICK_2, 0.5);
    showState();
}

void BitmapButton::out() {
    // Also clears the pressed state, because the release may happen elsewhere and never reach
    // up().
    _over = _down = false;
    showState();
}

void BitmapButton::down() {
    _down = true;
    showState();
}

void BitmapButton::up() {
    _down = false;
    if (_enabled) SoundController::instance().playSound(AudioEnum::AFX_MOUSE_DOWN_CLICK_1, 0.5);
    showState();
}

void BitmapButton::press(MouseEvent& event) {
    // Comes before the check, so that a click on a disabled button doesn't reach what lies beneath
    // either.
    event.stop();
    if (!_enabled) return;
    if (Action kept = action) kept();  // a copy: the action may destroy this button
}

void BitmapButton::showState() {
    // Disabled outranks everything but a selection, which keeps its own picture. Below that,
    // pressing outranks selection and selection outranks the pointer.
    if (!_enabled) return show(_selected ? "Selected" : "Disabled");
    if (_down) return show("Down");
    if (_selected) return show("Selected");
    show(_over ? "RO" : "Up");
}

void BitmapButton::show(const char* state) {
    _image->setBitmap(UIFactory::getSkin(_skin, state));
    if (!_label) return;
    // A colour of one's own replaces the skin's, except that Down and Disabled turn grey.
    if (_textColor) return _label->setTextColor(*state == 'D' ? Look::GREY : *_textColor);
    // With a skin that isn't in the table the label keeps the colour it has.
    for (const SkinColors& colors : COLORS)
        if (colors.skin == _skin) _label->setTextColor(colors.in(state));
}
