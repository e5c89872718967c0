#include "pavrel/View.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Error.h"
#include "base/Loop.h"
#include "controller/sound/SoundController.h"
#include "enum/AudioEnum.h"
#include "event/ToastEvent.h"
#include "platform/Image.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "presenter/IGamePresenter.h"
#include "ui/alert/ConfirmationView.h"
#include "ui/alert/InputAlertView.h"
#include "ui/kit/ScrollList.h"

void View::addEffects() {
    _effects = {EffectFactory::resizeEffect(), EffectFactory::simpleBackingEffect(0.75),
                EffectFactory::genericMoveEffect(Direction::UP, Direction::UP, 0.5, 0.3)};
}

void View::open(Context& context) {
    _viewController = &ViewController::instance();
    inject(context);
    if (presenter()) presenter()->addStateListener(on<&View::onStateChange>(this));
    // A place's own presenter doesn't tell of state changes: its screens close when the player leaves the place.
    if (auto* place = dynamic_cast<IGamePresenter*>(presenter())) place->addCleanupListener(on<&View::destroy>(this));
    mouseDown.add(on<&View::stop>(this));
    rightMouseDown.add(on<&View::stop>(this));
    mouseWheel.add(on<&View::onWheel>(this));
    init();
    if (_lasts) {
        stage().frame.add(on<&View::closeIfEnded>(this));
        mouseUp.add(on<&View::closeIfEnded>(this));  // sent before the click of a button
        closeIfEnded();                              // the subject may have ended while the screen was waiting
    }
    if (_closing) return;  // there is nothing to show
    addEffects();
    // screens without effects (menus) make a sound only when they close
    if (!_effects.empty()) playSound(AudioEnum::AFX_UI_WINDOW_OPEN);
    run(&Effect::goIn, &View::effectsDoneIn);
}

// Collects the visible lists that have more content than fits.
static void findLists(const Container& in, std::vector<ScrollArea*>& lists) {
    for (const auto& child : in.children()) {
        auto* inner = dynamic_cast<Container*>(child.get());
        if (!inner || !inner->visible()) continue;
        auto* list = dynamic_cast<ScrollArea*>(inner);
        if (!list)
            findLists(*inner, lists);
        else if (list->scrolls())
            lists.push_back(list);
    }
}

// The wheel also scrolls while the pointer is beside a list; of several lists, the nearest.
void View::onWheel(MouseEvent& event) {
    event.stop();
    std::vector<ScrollArea*> lists;
    findLists(*this, lists);
    const Point at = event.global;
    auto nearest = std::ranges::min_element(lists, {}, [&](const ScrollArea* list) {
        const Rectangle box = list->bounds(&stage());
        return distance(at, {std::clamp(at.x, box.x, box.right()), std::clamp(at.y, box.y, box.bottom())});
    });
    if (nearest != lists.end()) (*nearest)->wheel(event);
}

void View::run(void (Effect::*phase)(View&, Effect::Done), void (View::*done)()) {
    int current = ++_phase;
    auto finished = std::make_shared<std::vector<bool>>(_effects.size() + 1);
    auto finish = [=, this, weak = weak_from_this()](std::size_t effect) {
        auto kept = weak.lock();
        if (!kept || current != _phase) return;
        (*finished)[effect] = true;
        if (std::ranges::count(*finished, false) == 0) (this->*done)();
    };
    auto effects = _effects;
    for (std::size_t i = 0; i < effects.size(); ++i) (*effects[i].*phase)(*this, [=] { finish(i); });
    finish(effects.size());
}

void View::effectsDoneIn() {
    _doneIn = true;
    onEffectsIn.dispatch();
}

void View::destroy() {
    if (_closing) return;
    _closing = true;
    auto kept = shared(*this);
    // the screen was waiting, or was never shown
    if (!_viewController) return ViewController::instance().destroyView(*this);
    if (_phase) playSound(AudioEnum::AFX_UI_WINDOW_CLOSE);  // no sound if it was never visible
    leave();
    guarded([this] { closed(); });  // the view must leave the display in any case
    run(&Effect::goOut, &View::effectsDoneOut);
}

// Cuts the screen off from all events of the game and the player. Only the focused text field still hears that it loses
// the focus, as its text may have to be saved.
void View::leave() {
    if (auto focus = stage().focus(); focus && contains(*focus)) stage().setFocus(nullptr);
    for (auto& presenter : std::exchange(_held, {})) {
        presenter->removeStateListener(on<&View::onStateChange>(this));
        guarded([&] { presenter->shun(); });
    }
    deafen();
    mouseEnabled = mouseChildren = false;
}

// Closes a question whose subject has ended. A click that was meant for the question must not hit what lay beneath it,
// so an invisible cover takes its place for a second.
void View::closeIfEnded() {
    if (_closing || _lasts()) return;
    if (_phase) {
        const Rectangle place = bounds(parent());
        auto cover = parent()->addChildAt(make<Container>(), parent()->childIndex(*this));
        cover->drawing().fill(0, 0).rectangle(place.x, place.y, place.width, place.height);
        Loop::after(1s, [cover] { cover->removeFromParent(); });
    }
    destroy();
}

void View::effectsDoneOut() {
    _effects.clear();
    removeFromParent();
    _viewController->destroyView(*this);
}

void View::abandon() {
    _closing = true;
    leave();
    effectsDoneOut();
}

// Closes the screen to make room for another one of its class. Without a sound or effect if it hasn't finished opening:
// the player can't have read it.
void View::giveWay() {
    if (_doneIn) return destroy();
    _mute = true;
    destroy();
    effectsDoneOut();
}

void View::playSound(const char* url) {
    if (!_mute && type() != ViewEnum::UI) SoundController::instance().playSound(url, 0.5);
}

void View::onEscapePressed() {
    if (type() != ViewEnum::UI && type() != ViewEnum::ERROR && presenter() && !presenter()->inFTE()) onClose();
}

void View::dialog(const std::string& picture, const std::string& title, double width, double height) {
    constexpr double BAND = 42, CLOSE = 22;
    _frame = image(picture, {0, 0, width, height})->extent();
    double slope = std::min(_frame.width * 0.55, 340.0);  // where the band behind the title ends in the picture
    _title = label(Look::TITLE.of(24), {26, 0, slope - 48, BAND}, title);
    button("CloseBtn", {_frame.width - CLOSE - 14, 10, 0, 0}, "", [this] { onClose(); });
}

void View::window(const std::string& title, double width, double height) {
    constexpr double HEAD = 44, SIDE = 11, CLOSE_HEAD = 113;
    _frame = {0, 0, width + SIDE, height + HEAD};
    image(PanelEnum::WINDOW, {SIDE, HEAD, width, height});
    image(PanelEnum::WINDOW_SIDE_HEADER, {0, HEAD, 0, 0});
    constexpr double ENDS = 175;  // width of the head's picture besides the title: its left end and its slope
    const double least = std::min(345.0, width - 20);  // in narrow windows, the slope ends before the close tab
    auto head = image(PanelEnum::WINDOW_HEADER, {0, 0, least, HEAD});
    image(PanelEnum::WINDOW_X_HEADER, {width - CLOSE_HEAD + SIDE, 20, 0, 0});
    _title = label(Look::TITLE, {25, 2, width / 2, 40}, title);
    head->setGridSize(std::max(least, std::round(_title->textWidth()) + ENDS), HEAD);
    // The picture is large and mostly transparent: only the cross may catch the pointer.
    auto close = button(ButtonEnum::CLOSE, {width - CLOSE_HEAD + SIDE + 60, 21, 0, 0}, "", [this] { onClose(); });
    close->setScrollRect(Rectangle{0, 16, 13, 9});
    close->setScale(4);
}

void View::question(const std::string& title, const std::string& body, const std::vector<ButtonPrototype>& buttons) {
    constexpr double WIDTH = 420, MARGIN = 30, GAP = 10, WIDEST = 175, HEIGHT = 36;
    dialog("WindowContextMenuBMD", title);
    label(Look::BODY.of(14), {MARGIN, 64, WIDTH - 2 * MARGIN, 90}, body);
    double count = double(buttons.size());
    double width = std::min(WIDEST, (WIDTH - 2 * MARGIN + GAP) / count - GAP);
    double right = count > 1 ? WIDTH - MARGIN : (WIDTH + width) / 2;
    for (const ButtonPrototype& one : buttons) {
        button(one.type, {right - width, 160, width, HEIGHT}, one.text,
               [this, callback = one.callback, doClose = one.doClose] {
                   if (callback) callback();
                   if (doClose) destroy();
               });
        right -= width + GAP;
    }
}

static Condition whileOpen(View& asker, Condition lasts) {
    return whileAlive(&asker, [lasts = std::move(lasts)] { return !lasts || lasts(); });
}

void View::showConfirmation(const std::string& title, const std::string& body, std::vector<ButtonPrototype> buttons,
                            Condition lasts) {
    for (ButtonPrototype& one : buttons)
        if (one.callback) one.callback = whileAlive(this, std::move(one.callback));
    showView<ConfirmationView>([&](auto& view) {
        view.setup(title, body, std::move(buttons));
        view.lieAbove(*this);
        view.stayOpenWhile(whileOpen(*this, std::move(lasts)));
    });
}

void View::showInputAlert(const std::string& title, const std::string& body, const InputPrototype& input,
                          std::function<void(const std::string&)> answered, Condition lasts) {
    showView<InputAlertView>([&](auto& view) {
        view.setUp(title, body, input, whileAlive(this, std::move(answered)));
        view.stayOpenWhile(whileOpen(*this, std::move(lasts)));
    });
}

void View::everySecond(const Listener<>& listener) {
    _seconds = make<Timer>(1s);
    _seconds->tick.add(listener);
    _seconds->start();
}

void View::showToast(const ToastKind& kind, const std::shared_ptr<IPrototype>& prototype,
                     std::vector<std::string> strings) {
    if (!presenter()) return;
    ToastEvent event(kind);
    event.prototype = prototype;
    event.strings = std::move(strings);
    presenter()->dispatch(event);
}
