#include "ui/start/TransitionView.h"

#include <algorithm>
#include <cmath>

#include "Application.h"
#include "base/Loop.h"
#include "event/ServerEvent.h"
#include "model/Transition.h"
#include "model/asset/AssetModel.h"
#include "platform/KeyCodes.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "presenter/shared/LoadingScreenHelper.h"
#include "service/language/Localization.h"
#include "util/TimeLog.h"

namespace {

constexpr Rectangle PICTURE{0, 0, 1920, 1080};
constexpr Rectangle PANEL{293, 626, 1334, 290};  // the panel around the progress bar
constexpr Rectangle TIPS{190, 916, 1540, 164};
constexpr Rectangle TIP{212, 924, 1496, 148};
constexpr const char* DEFAULT_PICTURE = "loading/LS_1.png";
constexpr auto STEP_TIME = 100ms;  // between two steps of the progress bar
constexpr auto PATIENCE = 1s;
constexpr auto SILENCE = 8s;      // time without an answer from the server after which the screen says so
constexpr int MOST_SILENCES = 8;  // number of such periods after which the player is led back
constexpr Look WORDS{.color = 0xFFFFFF};

std::shared_ptr<AssetVO> chooseLook() {
    PrototypeList records = PrototypeModel::instance().getLoadingScreenGroupPrototypes();
    std::erase_if(records,
                  [](auto& one) { return one->getUnsafeValue("loadingScreenGroup").text() != "LoadingScreen_A"; });
    if (records.empty()) return nullptr;
    return AssetModel::instance().getEntityData(*LoadingScreenHelper::chooseRandomPrototypeByWeight(records));
}

}  // namespace

TransitionView::TransitionView()
    : _timer(make<Timer>(STEP_TIME)), _patience(make<Timer>(PATIENCE, 1)), _silence(make<Timer>(SILENCE)) {}

void TransitionView::inject(Context& context) {
    PresentedView::inject(context);
    context.fill(_transition);
    _transition->onEnd.add(on<&View::destroy>(this));
}

bool TransitionView::ready() const {
    return _transition->phase() == Transition::Phase::ARRIVED;
}

// The change may have ended while the screen was waiting for the last one to fade out.
void TransitionView::init() {
    if (_presenter->failed() || _transition->phase() == Transition::Phase::RESTING) return destroy();
    buildPicture();
    _status = label(WORDS.of(16).right().overWorld(), {0, 0, 300, 24});
    _status->setVisible(false);
    layOut();
    onUpdate();

    _timer->tick.add(on<&TransitionView::onProgress>(this));
    _patience->tick.add(on<&TransitionView::onPatienceEnds>(this));
    _silence->tick.add(on<&TransitionView::onSilence>(this));
    _presenter->addCompleteListener(on<&TransitionView::onReady>(this));
    _presenter->addUpdateListener(on<&TransitionView::onUpdate>(this));
    onEffectsIn.add(on<&TransitionView::onBlack>(this));
    stage().resize.add(on<&TransitionView::layOut>(this));
    stage().keyUp.add(on<&TransitionView::onKey>(this));
}

void TransitionView::buildPicture() {
    _look = chooseLook();
    _loading = addChild(make<Widget>());
    _loading->setVisible(false);
    auto add = [this](Widget& to, const Rectangle& box, const std::string& path) { load(*to.picture(box), path); };
    _loading->drawing().gradient({0, 0}, {0, PICTURE.height}, {{0, 0x01040A}, {0.6, 0x0B2238}, {1, 0x02060D}});
    _loading->drawing().rectangle(0, 0, PICTURE.width, PICTURE.height);
    load(*_loading->picture(PICTURE), _look ? _look->largeImage : DEFAULT_PICTURE, DEFAULT_PICTURE);
    auto groove = _loading->addChild(make<Container>(), PANEL.x + 116, PANEL.y + 218);
    groove->drawing().fill(0).rectangle(0, 0, 1096, 40);
    _bar = groove->addChild(make<Container>());
    _bar->drawing().fill(0x05CE00).rectangle(0, 0, 1096, 40);
    _bar->setVisible(false);
    add(*_loading, PANEL, "loading/loading_main.png");
    add(*_loading, TIPS, "loading/loading_tips_background.png");
    _titleLabel = _loading->label(WORDS.of(32), {660, 784, 600, 40});
    add(*_loading, {797, 832, 326, 68}, "loading/loading_percentage.png");
    _percentage = _loading->label(WORDS.of(22), {929, 852, 62, 28});
    _percentage->setPlain("0%");
    _tip = _loading->label(WORDS.of(42).broken(), TIP);

    constexpr double BORDER = 26;
    auto borders = _loading->addChild(make<Widget>());
    _borders = borders;
    add(*borders, {0, 0, BORDER, PICTURE.height}, "loading/loading_screen_boarder_left.png");
    add(*borders, {PICTURE.width - BORDER, 0, BORDER, PICTURE.height}, "loading/loading_screen_boarder_right.png");
}

// If neither the file nor its substitute can be loaded, `picture` shows what is drawn beneath it.
void TransitionView::load(ImageComponent& picture, const std::string& path, const std::string& substitute) {
    ++_awaited;
    auto take = [=, this, &picture](const LoadedFile& file) {
        if (file.bitmap)
            picture.load(path);
        else if (!substitute.empty())
            load(picture, substitute);
        --_awaited;
        showPicture();
    };
    AssetModel::instance().getFromCache("assets/" + path, whileAlive(this, take));
}

// Fades in the picture when all its parts are loaded, as one.
void TransitionView::showPicture() {
    if (!_black || _awaited > 0 || _loading->visible()) return;
    _loading->setVisible(true);
    _loading->setCached(true);
    _loading->setAlpha(0);
    Tween::to(*_loading, 0.2, {.alpha = 1, .onComplete = [loading = _loading.get()] { loading->setCached(false); }});
}

void TransitionView::addEffects() {
    _effects = {EffectFactory::fullScreenFadeEffect(0.3, 0.3)};
    _mute = application->STATE.empty();  // the player may have muted the effects, but the settings arrive later
}

void TransitionView::onBlack() {
    _black = true;
    _mute = false;
    showPicture();
    _patience->start();
    setOut();
}

void TransitionView::setOut() {
    _silence->reset();
    _silence->start();
    _presenter->sendEvents();
}

// Leads the player back after too many periods of silence, unless urgent files are still being loaded.
void TransitionView::onSilence() {
    _silent = true;
    onUpdate();
    if (_silence->currentCount() >= MOST_SILENCES && !_presenter->hasWaiting()) _presenter->turnBack();
}

// Shows the reason for the wait if it takes long.
void TransitionView::onPatienceEnds() {
    _status->setVisible(!ready());
}

void TransitionView::resetEvents() {
    if (!_black) return;  // the change hasn't begun yet, so it will lead to the new destination anyway
    _silent = false;
    _timer->stop();
    onUpdate();
    setOut();
}

void TransitionView::onReady() {
    if (!ready()) return;  // the old place has been loaded
    _silence->stop();
    onUpdate();
    _timer->start();
}

void TransitionView::onUpdate() {
    if (_presenter->failed()) return destroy();
    _status->setKey(ready() ? "CodeString.TransitionEvent.Loading" : _presenter->connectingText());
    if (!_look || !Localization::loaded()) return;
    const bool silent = _silent && !ready();
    _titleLabel->setKey(silent ? _presenter->connectingText() : _look->visibleName);
    _tip->setKey(silent ? "CodeString.TransitionEvent.NoAnswer" : _look->descriptionText);
    _tip->setY(TIP.y + std::round((TIP.height - _tip->textHeight()) / 2));
}

// Advances the bar in steps, so that it never seems to stand still. Files that can't be loaded don't hold it up.
void TransitionView::onProgress() {
    constexpr double STEP = 0.07;
    bool loading = _presenter->hasWaiting();
    _percentage->setPlain(std::to_string(std::lround(_amount * 100)) + "%");
    if (!loading || _presenter->estimatedLoadCompleted() > _amount) {
        _amount = std::min(_amount + STEP, 1.0);
        _bar->setVisible(true);
        _bar->setScaleX(_amount);
    }
    if (!loading && _amount == 1) destroy();
}

void TransitionView::onKey(KeyEvent& event) {
    if (event.keyCode == KeyboardKey::F12) _status->setVisible(!_status->visible());
}

void TransitionView::layOut() {
    double width = stage().width(), height = stage().height();
    double scale = std::min(width / PICTURE.width, height / PICTURE.height);
    _loading->setScale(scale);
    _loading->move((width - PICTURE.width * scale) / 2, (height - PICTURE.height * scale) / 2);
    _borders->setVisible(PICTURE.width * scale < width - 1);
    _status->setBox({width - 312, 8, 300, 24});
}

void TransitionView::closed() {
    _timer->stop();
    _silence->stop();
    _transition->end();
    // the picture is large and rarely needed: free its memory
    if (_look) AssetModel::instance().removeFromCache("assets/" + _look->largeImage);
    const bool goesOn = application->CONNECTION_STATE == ServerEvent::NEED_CHARACTER_CREATE;
    if (goesOn || _presenter->failed()) return;  // the player hasn't entered the game yet
    TimeLog::endTimeLog(TimeLogEnum::GAME_LOAD);
    TimeLog::finish();
}
