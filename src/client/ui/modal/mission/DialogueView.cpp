#include "ui/modal/mission/DialogueView.h"

#include <cmath>

#include "Application.h"
#include "event/MissionEvent.h"
#include "model/mission/MissionInfoVO.h"
#include "model/mission/MissionVO.h"
#include "platform/Image.h"
#include "platform/KeyCodes.h"
#include "platform/Stage.h"
#include "ui/kit/ProgressBar.h"

namespace {

constexpr double WIDTH = 995, HEIGHT = 186;  // of the dialogue on the strip at the bottom of the screen

}  // namespace

void DialogueView::init() {
    constexpr double TOP = 38;
    build(TOP, {60, TOP, 155, 145}, Look::DEFAULT.left().of(32).in(info->titleColor()),
          Look::BODY.of(13).in(Look::BRIGHT));
    ViewController::instance().showPanels(false);
    takeKeys();
    stage().keyUp.add(on<&DialogueView::onKey>(this));
    speak();
}

void DialogueView::build(double top, const Rectangle& portrait, const Look& title, const Look& line) {
    constexpr double TEXT = 236;
    _frame = {0, 0, WIDTH + 100, HEIGHT};
    _portrait = picture(portrait);
    _title = label(title, {TEXT, top - 3, 370, 35});
    _line = label(line, {TEXT, top + 38, 550, 90});
    _barBox = {614, top + 4, 359, 23};
    _bar = addChild(make<ProgressBar>(_barBox));
    _percent = label(Look::DEFAULT.left(), {});
    _goOn = addChild(make<Widget>(), 975, top + 38);
    _goOn->image("IconClickToContinueBMD", {34, 0, 0, 0});
    _goOn->label(Look::DEFAULT.in(0xD1E5F7), {0, 46, 120, 20}, "Click to Continue");
    handCursor = true;
    click.add(on<&DialogueView::next>(this));
}

// Takes the focus from an empty text field, so that Enter and the space bar continue the dialogue. A player who has
// begun to type keeps the focus until he has sent his text or presses Escape.
void DialogueView::takeKeys() {
    auto line = std::dynamic_pointer_cast<TextField>(stage().focus());
    if (line && line->text().empty()) stage().setFocus(nullptr);
}

void DialogueView::onEscapePressed() {
    stage().setFocus(nullptr);
}

void DialogueView::onKey(KeyEvent& event) {
    const bool enters = KeyboardKey::enters(event.keyCode);
    if (!enters && event.keyCode != ' ') return;
    if (event.target == &stage()) return next();
    if (enters) takeKeys();
}

std::shared_ptr<Effect> DialogueView::place() {
    return EffectFactory::repositionEffect([this](double width, double height) {
        setScale(application->SCALE);
        return Point{(width - WIDTH * scaleX()) / 2, height - HEIGHT * scaleY()};
    });
}

void DialogueView::addEffects() {
    auto go = whileAlive(this, [this] { next(); });
    _effects = {EffectFactory::alphaEffect(0, 1, 0, 0.5, 0.5), place(), EffectFactory::simpleBackingEffect(0, go),
                EffectFactory::stageLetterboxEffect(Direction::UP, 140, 0.5, go),
                EffectFactory::stageLetterboxEffect(Direction::DOWN, 148, 0.5, go)};
}

void DialogueView::speak() {
    // Per cent of progress from which the number stands in the middle of the bar: behind the filled part there is no
    // room for it any more.
    constexpr int NARROW = 65;
    constexpr double WORD = 60;
    if (info->hasTitle()) _title->setKey(info->npcTitle());
    if (info->hasImage()) _portrait->load(info->largeImage());
    if (info->hasDialog()) _line->setPlain(info->dialog());
    const double part = info->progressRequired ? double(info->currentProgress) / info->progressRequired : 0;
    const int percent = int(std::ceil(part * 100));
    _bar->jumpTo(part);
    const Rectangle& bar = _barBox;
    _percent->setBox({bar.x + (percent < NARROW ? bar.width * part + 4 : (bar.width - WORD / 2) / 2), bar.y, WORD, 23});
    _percent->setKey("CodeString.Shared.Percent", {{"[[Number.PercentValue]]", std::to_string(percent)}});
    if (const std::string sound = info->sound(); !sound.empty()) _presenter->playSound(sound);
}

void DialogueView::next() {
    if (!info->hasDialog()) return finish();
    ++info->currentProgress;
    speak();
}

void DialogueView::finish() {
    auto kept = shared(*this);
    const auto presenter = _presenter;
    destroy();
    if (state == MissionEvent::MISSION_SITUATIONAL) presenter->unpauseBattle();
    const auto mission = presenter->currentMission();
    // do nothing if another mission has begun: its own greeting hasn't been shown yet
    if (!mission || mission->id != info->missionID) return;
    if (state == MissionEvent::MISSION_GREETING && !mission->accepted) presenter->acceptMission();
    if (state == MissionEvent::MISSION_VICTORY && !mission->rewardAccepted) presenter->showReward();
}

void DialogueView::closed() {
    ViewController::instance().showPanels(true);
}
