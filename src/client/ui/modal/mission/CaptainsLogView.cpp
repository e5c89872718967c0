/*
 * Shows a list of groups and chapters on the left and a page for the chosen entry on the right. A
 * click in the list goes through select(), which sets the group, the chapter and the range of
 * missions; turn() moves within that range. Both end in refresh(), which empties the page and
 * builds it anew from these fields and the presenter's current mission. Story pages show
 * objectives, dialogue and rewards, while the simulation page takes a number and starts that
 * mission.
 */
#include "ui/modal/mission/CaptainsLogView.h"

#include "base/Chance.h"
#include "base/PerClient.h"
#include "enum/ToastEnum.h"
#include "event/MissionEvent.h"
#include "model/mission/MissionInfoVO.h"
#include "model/mission/MissionVO.h"
#include "platform/Image.h"
#include "platform/Stage.h"
#include "service/language/Localization.h"
#include "ui/kit/AccordianComponent.h"
#include "ui/kit/Amounts.h"
#include "ui/kit/PullDown.h"

namespace {

constexpr const char *STORY = "Story", *INSTANCED_MISSION = "InstancedMissions";
// The number of the last chapter, not the length of the list: chapter 0 is the training, so the
// story has 11 entries.
constexpr int CHAPTERS = 10;
constexpr double WIDTH = 706;
PerClient<std::string> lastInstancedMission;  // number of the last simulation, as the player typed it

}  // namespace

// Counts upwards from mission 1 until the presenter knows no further one. If missions 1, 2 and 3
// exist, the question for number 4 ends the loop and the result is 3; a chapter without missions
// gives 0.
int CaptainsLogView::missionsIn(int chapter) const {
    int count = 0;
    while (_presenter->getStoryMission(chapter, count + 1)) ++count;
    return count;
}

void CaptainsLogView::init() {
    window("CodeString.CaptainsLog.Title", 960, 540);
    auto current = _presenter->currentMission();
    const int reached = current ? current->chapter() : 0;
    // The last chapter reached counts as done once the reward of its final mission has been
    // accepted, even if no later mission has begun.
    const bool endsChapter =
        current && current->mission() == missionsIn(reached) && current->complete() && current->rewardAccepted;
    std::vector<AccordianComponent::Group> groups{{{STORY, "CodeString.CaptainsLog.StoryMissions"}, {}},
                                                  {{INSTANCED_MISSION, "CodeString.CaptainsLog.InstancedMissions"}, {}},
                                                  {{"Dailies", "CodeString.CaptainsLog.Dailies"}, {}},
                                                  {{"Racial", "CodeString.CaptainsLog.RacialMissions"}, {}},
                                                  {{"Events", "CodeString.CaptainsLog.Events"}, {}}};
    for (int i = 0; i <= CHAPTERS; ++i) {
        // With `reached` = 3 and that chapter unfinished, entries 0 to 2 are done, 3 is begun and
        // 4 to 10 are locked.
        const bool done = i < reached || (i == reached && endsChapter);
        const std::string name = i ? "Chapter" + std::to_string(i) : "Training";
        const auto mark = done ? AccordianComponent::DONE : AccordianComponent::BEGUN;
        groups[0].items.push_back(
            {std::to_string(i), "CodeString.CaptainsLog." + name, i > reached ? AccordianComponent::LOCKED : mark});
    }
    // An empty item means that the group's own heading was clicked. Clicking the heading of the
    // open group changes nothing, so the player keeps his page; another heading leads to the
    // chapter reached. Story items are named by their chapter number, which std::stoi turns back.
    _list = addChild(make<AccordianComponent>(Rectangle{25, 58, 210, 38}, groups, [=, this](auto& group, auto& item) {
        if (item.empty() && group == _group) return;
        select(group, item.empty() ? reached : std::stoi(item));
    }));
    // Has to exist before select(), whose refresh() clears it.
    _page = addChild(make<Widget>(), 247, 58);
    select(STORY, reached);
}

void CaptainsLogView::select(const std::string& group, int chapter) {
    auto current = _presenter->currentMission();
    // The current chapter opens at the current mission and ends there, so that later ones stay
    // hidden. Another chapter opens at mission 1 and can be read to its end.
    const bool now = current && chapter == current->chapter();
    _group = group;
    _chapter = chapter;
    _lastMission = now ? current->mission() : missionsIn(chapter);
    _mission = now ? _lastMission : 1;
    _list->show(group, group == STORY ? std::to_string(chapter) : "");
    refresh();
}

void CaptainsLogView::turn(int mission) {
    // The arrows pass the neighbouring number without checking it, so the limits are kept here.
    if (mission < 1 || mission > _lastMission) return;
    _mission = mission;
    refresh();
}

void CaptainsLogView::refresh() {
    _page->removeChildren();
    if (_group == STORY) return showMission();
    const bool simulation = _group == INSTANCED_MISSION;
    _page->panel({0, 0, WIDTH, 512},
                 simulation ? "CodeString.CaptainsLog.InstancedMissions" : "CodeString.CaptainsLog.ComingSoon");
    if (simulation) showSimulation();
}

void CaptainsLogView::showMission() {
    auto current = _presenter->currentMission();
    auto info = [this](const char* moment) { return _presenter->getMissionInfo(moment, _chapter, _mission, true); };
    auto greeting = info(MissionEvent::MISSION_GREETING), victory = info(MissionEvent::MISSION_VICTORY);
    if (!current || !greeting || !victory) return;  // the story has no such mission
    const bool past = _chapter < current->chapter(), now = !past && _mission == current->mission();
    // Within the current chapter the range ends at the current mission, so one that isn't current
    // lies behind it and counts as done.
    const bool done = !now || current->complete();
    // The line that says how a mission at home is done is spoken with its greeting, in space only before the fight.
    const bool isTold = done || (current->accepted && !current->leadsIntoSpace());

    // A finished mission takes its objectives from the victory, and the null pointer leaves out
    // the progress counter.
    showObjectives(done ? *victory : *greeting, done ? nullptr : current.get());
    std::vector spoken = {greeting};
    if (isTold) spoken.push_back(info(MissionEvent::MISSION_SITUATIONAL));
    if (done) spoken.push_back(victory);
    showLines(spoken);
    showRewards(*greeting);
    // The button's handler holds `current`, which keeps that mission alive while goToMission()
    // compares its address with the presenter's mission.
    if (now && !current->rewardAccepted)
        _page->button(ButtonEnum::BLUE_A, {WIDTH - 220, 470, 220, 40}, "CodeString.CaptainsLog.GoToMission",
                      [this, current] { goToMission(*current); });

    std::vector<std::string> names;
    for (int i = 1; i <= _lastMission; ++i)
        names.push_back(Localization::getStringWithTokens("CodeString.CaptainsLog.Mission",
                                                          {{"[[Mission:Number]]", std::to_string(i)}}));
    _page->button(ButtonEnum::BACK_ARROW, {218, 4, 0, 0}, "", [this] { turn(_mission - 1); })->setEnabled(_mission > 1);
    _page->button(ButtonEnum::FORWARD_ARROW, {466, 4, 0, 0}, "", [this] { turn(_mission + 1); })
        ->setEnabled(_mission < _lastMission);
    // The list counts from 0 and missions from 1: mission 3 is entry 2, and choosing entry 2 calls
    // turn(3).
    _page->addChild(make<PullDown>(Rectangle{246, 0, 214, 30}, [this](int i) { turn(i + 1); }))
        ->show(names, _mission - 1);
}

void CaptainsLogView::showObjectives(MissionInfoVO& info, const MissionVO* running) {
    constexpr double ROW = 26;
    auto panel = _page->panel({0, 38, WIDTH, 96}, "CodeString.CaptainsLog.MissionObjectives");
    const bool done = info.currentProgress == info.progressRequired;
    // Nothing here counts the objectives: the loop relies on objective() to move `info` on until
    // hasObjectives() is false, which is why `info` isn't const.
    for (double y = 8; info.hasObjectives(); y += ROW) {
        panel->image(done ? "BtnCheckBoxSelectedBMD" : "BtnCheckBoxUpBMD", {12, y, 0, 0});
        panel->label(Look::VALUE.left().in(0xD1E5F7), {40, y - 3, 540, 24})->setPlain(info.objective());
    }
    // A mission with a single step needs no counter. With 2 of 5 steps done, the tokens are 2 and
    // 5.
    if (running && running->progressRequired() > 1)
        panel->label(Look::VALUE.right(), {WIDTH - 112, 5, 100, 24})
            ->setKey("CodeString.Shared.OutOf", {{"[[Number.MinValue]]", std::to_string(running->progress)},
                                                 {"[[Number.MaxValue]]", std::to_string(running->progressRequired())}});
}

// Shows the lines of a mission's dialogues, scrolled to the last one.
void CaptainsLogView::showLines(const std::vector<std::shared_ptr<MissionInfoVO>>& spoken) {
    constexpr double STEP = 134, HEIGHT = 130, FACE = 122;
    auto panel = _page->panel({0, 142, WIDTH, 168}, "CodeString.CaptainsLog.Description");
    auto lines = panel->addChild(make<ScrollArea>(Rectangle{6, 5, WIDTH - 10, HEIGHT}, STEP));
    // Runs on across all the dialogues, so that each one continues below the one before.
    double y = 0;
    for (const auto& info : spoken)
        for (; info->hasDialog(); y += STEP) {
            auto line = lines->content().addChild(make<Widget>(), 0, y);
            line->image(PanelEnum::CONTAINER_NOTCHED, {0, 0, WIDTH - 24, HEIGHT});
            line->portrait({4, 4, FACE, FACE}, info->mediumImage());
            line->label(Look::BODY.of(13).in(Look::BRIGHT), {FACE + 16, 12, WIDTH - 174, HEIGHT - 20})
                ->setPlain(info->dialog());
        }
    // The gap below the last line is taken off again: three lines end at y = 402, and 402 - (134 -
    // 130) gives a height of 398.
    lines->setHeight(y - (STEP - HEIGHT));
    lines->scrollTo(y);
}

void CaptainsLogView::showRewards(const MissionInfoVO& info) {
    auto panel = _page->panel({0, 318, WIDTH, 138}, "CodeString.MissionOverview.Rewards");
    // Without extra rewards the amounts stand near the middle of the panel, (706 - 350) / 2 being
    // 178; otherwise they move left to make room.
    const bool more = info.palladiumCurrencyReward || info.blueprintReward;
    panel->addChild(make<Amounts>(Rectangle{more ? 24.0 : 180.0, 8, 350, 96}, 2, "LootedResource", Look::VALUE.of(15)))
        ->show(info.reward, Look::VALUE.color);
    double y = 18;
    // Draws one amount in the right column and moves y down for the next. With both rewards,
    // palladium stands at 18 and the blueprint at 62; a blueprint alone takes 18.
    auto extra = [&](unsigned amount) {
        panel->image("ResourceBoxBMD", {582, y, 0, 0});
        panel->label(Look::VALUE, {582, y, 100, 24})->setNumber(amount);
        y += 44;
    };
    if (info.palladiumCurrencyReward) {
        panel->image("IconPalladiumBMD", {542, y - 5, 0, 0});
        extra(info.palladiumCurrencyReward);
    }
    if (info.blueprintReward) {
        panel->label(Look::H5.right(), {400, y, 172, 24}, "CodeString.Achievement.BlueprintPiece");
        extra(1);
    }
}

// Moves the view to the mission's target. If the mission has ended while the player was reading, only updates the
// window.
void CaptainsLogView::goToMission(const MissionVO& shown) {
    if (_presenter->currentMission().get() != &shown || shown.rewardAccepted) return refresh();
    // An empty answer means that the move was accepted; otherwise it is the text of the toast, and
    // the window stays open.
    const std::string refusal = _presenter->moveToMissionTarget();
    if (refusal.empty()) return destroy();
    showToast(ToastEnum::WRONG, nullptr, {refusal});
}

void CaptainsLogView::showSimulation() {
    constexpr double MIDDLE = (WIDTH - 300) / 2;
    _presenter->requestAllScores();
    // Only the first visit draws a number; later ones offer what was typed last. If chance() gives
    // 0.5, int(0.5 * 801) is 400 and the number is 9400.
    if (lastInstancedMission->empty()) *lastInstancedMission = std::to_string(9000 + int(chance() * 801));
    _page->label(Look::BODY.middle().of(15), {13, 78, WIDTH - 26, 90})
        ->setPlain(Localization::getString("CodeString.CaptainsLog.SimulationText"));  // only some servers have it
    _page->label(Look::H4.in(0xFFFFFF), {MIDDLE, 180, 300, 26},
                 "CodeString.CaptainsLog.WriteInstancedMissionNumberText");
    _number = _page->input({MIDDLE + 50, 212, 200, 32}, "", 4, InputField::NO_DRAFT);
    _number->field()->allowed = "0123456789";
    _number->setText(*lastInstancedMission);
    _number->field()->change.add(on<&CaptainsLogView::onNumber>(this));
    stage().setFocus(_number->field());
    // Equal ends select nothing and put the cursor behind the last digit.
    _number->field()->setSelection(_number->field()->length(), _number->field()->length());
    // Clears the button of an earlier page, since onNumber() also runs while a simulation is on
    // and no button is shown.
    _start = nullptr;
    if (_presenter->isInstancedMissionOn()) {
        _page->label(Look::H5.in(0xFF0000), {MIDDLE - 100, 260, 500, 24},
                     "CodeString.CaptainsLog.WarningInstancedMissionOnText");
        return;
    }
    _start = _page->button(ButtonEnum::BLUE_A, {WIDTH - 220, 462, 210, 40},
                           "CodeString.CaptainsLog.GoToInstancedMission", [this] { startSimulation(); });
    // The number was filled in before the listener was added, so the button's first state is set
    // by hand.
    onNumber();
}

void CaptainsLogView::startSimulation() {
    if (_presenter->isInstancedMissionOn()) return refresh();  // a new simulation would end the running one
    _presenter->startInstancedMission("M" + *lastInstancedMission);
    destroy();
}

void CaptainsLogView::onNumber() {
    *lastInstancedMission = _number->text();
    // Both an empty text and one made of zeros alone have no other digit, so "" and "0000" disable
    // the button while "0050" enables it.
    if (_start) _start->setEnabled(lastInstancedMission->find_first_not_of('0') != std::string::npos);
}
