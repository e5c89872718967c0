/*
 * Shows the achievements of one group, with a row for each category. refresh() joins the fixed
 * steps from the prototypes with what the player has reached into one Ladder per category, sorts
 * these and gives them to the list, which calls row() for them. The ladders share the achievement
 * objects with _achievements. So claim() can mark one as claimed and refresh the list alone, and
 * the row shows the next step without being sorted anew.
 */
#include "ui/modal/achievements/AchievementView.h"

#include <algorithm>
#include <cmath>

#include "model/achievement/AchievementVO.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Image.h"
#include "ui/kit/AccordianComponent.h"
#include "ui/kit/ProgressBar.h"
#include "util/StringUtil.h"

namespace {

constexpr double WIDTH = 622, STEP = 174;

// Ranks are expected to count from 1 without gaps: claimed() uses 0 for none, and the next step is
// looked up as claimed() + 1.
int rankOf(const IPrototype& step) {
    return step.getUnsafeValue("rank").integer();
}

}  // namespace

// The achievements of one category, by rank. An achievement is reached first; then the player claims its reward.
struct AchievementView::Ladder {
    std::map<int, PrototypeVOPtr> steps;  // those that the player's faction can reach
    std::map<int, std::shared_ptr<AchievementVO>> achieved;
    int length = 0;  // number of steps, including those of other factions

    // The highest claimed rank, or 0. The map is ordered by rank, so the last match is the
    // highest.
    int claimed() const {
        int rank = 0;
        for (auto& [step, achievement] : achieved)
            if (achievement->claimedFlag) rank = step;
        return rank;
    }
    // The lowest rank that is reached but not claimed, or null. Rewards are thus offered from the
    // bottom up.
    std::shared_ptr<AchievementVO> waiting() const {
        auto found = std::ranges::find_if(achieved, [](auto& one) { return !one.second->claimedFlag; });
        return found == achieved.end() ? nullptr : found->second;
    }
    bool finished() const { return !steps.contains(claimed() + 1); }
    // The step after the last claimed one, or the last step once the ladder is finished. With
    // steps 1 to 3 and rank 2 claimed this is step 3, and it stays so after 3 is claimed. There
    // must be at least one step; refresh() creates a ladder together with its first.
    const PrototypeVO& shown() const {
        auto next = steps.find(claimed() + 1);
        return next == steps.end() ? *steps.rbegin()->second : *next->second;
    }
};

void AchievementView::init() {
    window("CodeString.Achievements.Title", 892, 552);
    PrototypeList filters = PrototypeModel::instance().getFilterAchievementPrototypes();
    std::ranges::stable_sort(filters, {}, [](auto& filter) { return filter->getUnsafeValue("sort").number(); });
    std::vector<AccordianComponent::Group> groups;
    // The name of the filter becomes the id of the group. refresh() compares it with the
    // "filterAchievement" of the steps.
    for (auto& filter : filters) groups.push_back({{filter->name(), filter->getUnsafeValue("uiName").text()}, {}});
    image("IconStarActiveBMD", {82, 60, 0, 0});
    _count = label(Look::H3.left(), {118, 60, 116, 30});
    _groups = addChild(
        make<AccordianComponent>(Rectangle{25, 98, 210, 34}, groups, [this](auto& group, auto&) { select(group); }));
    _list = addChild(make<ScrollList>(Rectangle{250, 62, WIDTH + 14, 3 * STEP}, STEP));
    // The first group is shown before the server has answered, with nothing reached yet.
    if (!groups.empty()) {
        _groups->show(groups[0].id, "");
        select(groups[0].id);
    }
    // The listener is added before the request, so that no answer can be missed.
    _presenter->onAddAchievementsUpdatedListener(on<&AchievementView::onAchievements>(this));
    _presenter->requestAchievements();
}

void AchievementView::select(const std::string& group) {
    _group = group;
    refresh();
    _list->scrollTo(0);
}

// The first answer opens the group with a reward that can be claimed: the mark on the achievements button doesn't tell
// in which group it is.
void AchievementView::onAchievements(const Achievements& achievements) {
    const bool first = _achievements.empty();
    // Ranges of different length aren't equal either, so a newly reached achievement counts as a
    // change. After a claim the flag is already set here, so the server's answer equals what is
    // stored and the rows aren't sorted again under the pointer.
    const bool known = !first && std::ranges::equal(_achievements, achievements, [](auto& one, auto& other) {
        return one.first == other.first && one.second->claimedFlag == other.second->claimedFlag;
    });
    _achievements = achievements;
    if (known) return _list->refresh();  // the same achievements as before, for example in the answer to a claim
    if (auto award = first ? _presenter->waitingAward() : nullptr) {
        _group = award->getUnsafeValue("filterAchievement").text();
        _groups->show(_group, "");
    }
    refresh();
    _list->scrollTo(0);
}

// Works in three passes that build on each other. The first creates the ladders of the chosen
// group with the steps open to the player's faction, the second counts their full length, and the
// third enters what the player has reached.
void AchievementView::refresh() {
    std::map<std::string, std::shared_ptr<Ladder>> ladders;
    int achieved = 0, all = 0;
    auto& prototypes = PrototypeModel::instance().getAchievementPrototypes();
    for (auto& step : prototypes) {
        const std::string people = step->getUnsafeValue("factionType").text();
        if (step->getUnsafeValue("filterAchievement").text() != _group) continue;
        // An empty faction type means that the step is open to all factions.
        if (!people.empty() && people != currentUser().faction) continue;
        auto& ladder = ladders[step->getUnsafeValue("category").text()];
        if (!ladder) ladder = std::make_shared<Ladder>();
        ladder->steps[rankOf(*step)] = step;
        ++all;
    }
    // Counts the steps of every faction, as the row draws a star for each. It needs the ladders of
    // the first pass to know which categories are shown.
    for (auto& step : prototypes)
        if (auto found = ladders.find(step->getUnsafeValue("category").text()); found != ladders.end())
            ++found->second->length;
    for (auto& [key, achievement] : _achievements) {
        auto found = ladders.find(achievement->category());
        auto step = PrototypeModel::instance().getAchievementPrototypeByName(achievement->achievementPrototype);
        // Skips achievements of other groups and those whose prototype isn't known.
        if (found == ladders.end() || !step) continue;
        found->second->achieved[rankOf(*step)] = achievement;
        ++achieved;
    }
    std::vector<std::shared_ptr<Ladder>> rows;
    for (auto& [category, ladder] : ladders) rows.push_back(ladder);
    std::ranges::stable_sort(rows, {}, [](auto& ladder) {  // rewards that wait come first
        // False sorts before true, hence the negation: a waiting ladder with sort 30 gives (false,
        // 30) and comes before (true, 5).
        return std::pair(!ladder->waiting(), ladder->shown().getUnsafeValue("sort").number());
    });
    _count->setKey("CodeString.Shared.OutOf",
                   {{"[[Number.MinValue]]", std::to_string(achieved)}, {"[[Number.MaxValue]]", std::to_string(all)}});
    // The lambda holds its own copy of the rows, which keeps the ladders alive for as long as the
    // list may ask for them.
    _list->show(int(rows.size()), [=, this](int i) { return row(rows[std::size_t(i)]); });
}

std::shared_ptr<Widget> AchievementView::row(const std::shared_ptr<Ladder>& ladder) {
    constexpr double TEXT = 124, STAR = 30, RIGHT = WIDTH - 10;
    const PrototypeVO& step = ladder->shown();
    const AssetVO& asset = assetOf(step);
    auto row = make<Widget>();
    auto card = row->panel({0, 0, WIDTH, STEP - 5}, asset.visibleName);
    card->picture({12, 21, 100, 100}, asset.smallImage);
    // The stars end at the right edge. With 5 steps the first stands at 612 - 150 = 462 and the
    // last at 582. A star lights up when the reward is claimed, not when the step is reached.
    for (int i = 0; i < ladder->length; ++i)
        card->image(i < ladder->claimed() ? "IconStarActiveBMD" : "IconStarInactiveBMD",
                    {RIGHT - STAR * (ladder->length - i), 8, 0, 0});
    if (!ladder->finished()) {
        card->label(Look::BODY.of(14).in(Look::BRIGHT), {TEXT, 10, 320, 46}, asset.descriptionText);
        addRewards(*card, step);
    }
    // A waiting reward takes the place of the progress bar, hence the early return. The button's
    // action holds the achievement by a shared pointer, so it outlives a refresh() that replaces
    // _achievements.
    if (auto achievement = ladder->waiting()) {
        card->button(ButtonEnum::GREEN_A, {RIGHT - 150, 54, 150, 36}, "CodeString.Achievement.ClaimBtn",
                     whileAlive(this, [=, this] { claim(*achievement); }));
        return row;
    }
    const std::string key = step.getUnsafeValue("scoreKey").text();
    if (key.empty()) return row;
    const Rectangle bar{TEXT, 62, RIGHT - TEXT, 24};
    const double most = step.getUnsafeValue("scoreRequired").number();
    // The score may go beyond the goal: 1200 of 1000 is shown as 1000. A goal of 0 would divide by
    // zero below, so the bar is simply full then.
    const double score = std::min(most, _presenter->getScoreValueByName(key));
    card->addChild(make<ProgressBar>(bar))->setAmount(most > 0 ? score / most : 1);
    card->label(Look::VALUE.overWorld(), bar)
        ->setKey("CodeString.Shared.OutOf", {{"[[Number.MinValue]]", StringUtil::commaFormatNumber(score)},
                                             {"[[Number.MaxValue]]", StringUtil::commaFormatNumber(most)}});
    return row;
}

// Setting the flag moves claimed() up by one, so the row goes on to the next step. If that one is
// reached too, its button appears in the same place.
void AchievementView::claim(AchievementVO& achievement) {
    achievement.claimedFlag = true;  // marked at once, before the server has answered
    _presenter->claimAchievementReward(achievement.key);
    _list->refresh();  // the rows keep their order, as the player may be about to click on the next reward
}

// The prototype holds a share of the player's credit limit, not an amount. A share of 0.25 with a
// limit of 50001 gives 12500.
double AchievementView::creditsOf(const IPrototype& step) const {
    return std::floor(step.getUnsafeValue("creditsReward").number() * _presenter->maxCredits());
}

void AchievementView::addRewards(Widget& row, const IPrototype& step) {
    constexpr double Y = 102, HEIGHT = 30, GAP = 18;
    // The place of the next piece in the line. It moves on by the measured width of each text, so
    // words of different length in other languages don't overlap.
    double x = 124;
    auto word = [&](const Look& look, const std::string& key) {
        auto text = row.label(look, {x, Y, 200, HEIGHT}, key);
        x += text->textWidth() + 10;
    };
    auto add = [&](double amount, const char* symbol, const char* key) {
        // A reward that the step doesn't give takes no room.
        if (amount <= 0) return;
        if (*symbol) x += row.image(symbol, {x, Y + 3, 0, 0})->width() + 4;
        if (*key) word(Look::H5.left(), key);
        auto text = row.label(Look::VALUE.left().of(15), {x, Y, 110, HEIGHT});
        text->setNumber(amount);
        x += text->textWidth() + GAP;
    };
    word(Look::H5.left().in(Look::GOLD), "CodeString.Achievements.Rewards");
    auto reward = [&](const char* field) { return step.getUnsafeValue(field).number(); };
    const bool blueprint = step.getUnsafeValue("blueprintReward").number() != 0;
    add(reward("hardCurrencyReward"), "RazeduSymbolBMD", "");
    add(reward("experienceReward"), "", "CodeString.Achievement.Exp");
    add(creditsOf(step), "IconCreditBMD", "");
    // A blueprint reward without a number of parts counts as one piece. 0 makes add() skip it.
    add(blueprint ? std::max(1.0, reward("blueprintRewardParts")) : 0, "", "CodeString.Achievement.BlueprintPiece");
}
