/*
 * Shows the active event and the row of rewards that its score unlocks. init builds the fixed part
 * once, then asks for the achievements and draws what is known so far. refresh runs again when
 * they are updated and rebuilds the whole row inside _tiers. It finds the first tier above the
 * score, the target, which gets the light, the pulsing arrow and the progress bar.
 */
#include "ui/modal/event/EventView.h"

#include <algorithm>

#include "base/Numbers.h"
#include "model/asset/AssetModel.h"
#include "model/event/EventVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Image.h"
#include "platform/Shape.h"
#include "platform/Tween.h"
#include "service/language/Localization.h"
#include "ui/kit/ProgressBar.h"
#include "util/CommonFunctionUtil.h"
#include "util/StringUtil.h"

namespace {

constexpr double WIDTH = 1020, SIZE = 100, GAP = 26, TOP = 362;

// A light that runs over a reward every few seconds. It marks the next reward that the player can reach.
class Shine : public Widget {
public:
    // The light is four times as wide as the reward, and the scroll rectangle cuts off what lies
    // outside. It takes no mouse events, so the reward beneath keeps its tooltip.
    explicit Shine(double size) {
        constexpr double TIMES = 4;
        _light = image("ShineBMD", {});
        _light->setScale(size * TIMES / _light->width());
        _light->setX((size - _light->width()) / 2);
        _light->setAlpha(0);
        _light->setBlendMode(BlendMode::ADD);
        _from = (size - _light->height()) * 0.75;
        setScrollRect(Rectangle{0, 0, size, size});
        mouseEnabled = mouseChildren = false;
    }
    void run() {
        constexpr double EVERY = 3.5, REST = 2, FADE = 0.5, HOLD = 0.25;
        const double way = _light->height() / 4;
        // Rests for 2 seconds, then fades in for 0.5, holds for 0.25 and fades out for 0.5, moving
        // down all the while. At 2.25 the time is 0.25 and the alpha 0.5; at 3 the time is 1 and
        // the alpha (1.25 - 1) / 0.5 = 0.5 again. The clamp covers the rest, the hold and the end.
        auto slide = [=, this](double at) {
            const double time = std::max(0.0, at - REST);
            const double fading = time < FADE + HOLD ? time / FADE : (2 * FADE + HOLD - time) / FADE;
            _light->setAlpha(std::clamp(fading, 0.0, 1.0));
            _light->setY(_from + way * time / (EVERY - REST));
        };
        // Starts itself again at the end, so one call keeps the light going.
        Tween::number(
            *this, EVERY, 0, EVERY, slide, [this] { run(); }, easeNone);
    }

private:
    std::shared_ptr<Image> _light;
    double _from;
};

// Builds the picture of the item that a blueprint unlocks. It is empty if the game's data don't have the item.
std::shared_ptr<Widget> reward(const std::string& blueprint, double size, bool grey = false) {
    auto reward = make<Widget>();
    auto item = PrototypeModel::instance().getResearchItemPrototypeByName(blueprint);
    if (!item) return reward;
    const std::string& rarity = item->getUnsafeValue("rarity").text();
    auto picture = reward->picture({3, 3, size - 6, size - 6}, assetOf(*item).mediumImage);
    if (grey) picture->setFilters({CommonFunctionUtil::getGreyScaleFilter()});
    auto frame = reward->image(PanelEnum::CHARACTER_FRAME, {0, 0, size, size});
    if (rarity != "Common") frame->setFilters({CommonFunctionUtil::getRarityGlow(rarity)});
    reward->tooltip(*reward, [item] { return StringUtil::getTooltip(item->tooltipKind(), *item, false); });
    return reward;
}

void shine(Widget& reward, double size) {
    reward.addChild(make<Shine>(size))->run();
}

}  // namespace

void EventView::init() {
    window("EVENT", WIDTH, 604);
    _event = _presenter->currentActiveEvent();
    // Without an event just the empty window is shown. The code below and the other methods need
    // _event.
    if (!_event) return;
    const AssetVO& asset = assetOf(*_event->prototype);
    label(Look::TITLE.of(40).middle(), {40, 66, 482, 50}, asset.visibleName);
    label(Look::BODY.of(14).in(Look::BRIGHT), {50, 128, 464, 126}, asset.descriptionText);
    portrait({550, 64, 454, 254}, asset.largeImage);
    double y = 258;
    for (const std::string& text : {_event->objectiveText(), _event->rewardsText(), _event->activeEventBuffsText()}) {
        image("BulletBMD", {50, y + 6, 0, 0});
        label(Look::VALUE.left().of(14), {68, y, 450, 20}, text);
        y += 22;
    }
    _tiers = addChild(make<Widget>());
    _presenter->onAddAchievementsUpdatedListener(on<&EventView::refresh>(this));
    _presenter->requestAchievements();
    refresh();
}

// Leaves out rewards for other factions and keeps the order of the rest. refresh relies on that
// order being by rising score.
std::vector<EventView::Tier> EventView::tiers() const {
    std::vector<Tier> tiers;
    for (const Value& tier : _event->rewards()) {
        const std::string& faction = tier["factionRequirement"].text();
        if (faction.empty() || faction == currentUser().faction)
            tiers.push_back({tier["blueprint"].text(), tier["scoreRequirement"].number()});
    }
    return tiers;
}

void EventView::refresh() {
    _tiers->removeChildren();
    const std::vector<Tier> all = tiers();
    if (all.empty()) return;
    const double score = _presenter->getScoreValueByName(_event->scoreKey());
    // With tiers at 100, 500 and 1000 and a score of 300, this is the tier at 500. A score equal
    // to a requirement has reached it. Past the last tier there is no target, and the progress bar
    // is left out.
    const auto target = std::ranges::find_if(all, [=](auto& tier) { return tier.required > score; });
    // Three tiers give 3 * 126 - 26 + 20 = 372: no gap after the last one, and a margin of 10 on
    // both sides.
    const double width = double(all.size()) * (SIZE + GAP) - GAP + 20;
    double x = (WIDTH - width) / 2 + 8;
    _tiers->image(PanelEnum::CONTAINER_INNER_DARK, {x, TOP, width, 140});
    x += 10;
    for (auto tier = all.begin(); tier != all.end(); ++tier, x += SIZE + GAP) {
        if (tier != all.begin()) addArrow(x - GAP + 1, score, tier->required, (tier - 1)->required, tier == target);
        addTier(*tier, x, score >= tier->required, tier == target);
    }
    if (target != all.end()) addProgress(*target, score, target == all.begin() ? 0 : (target - 1)->required);
}

void EventView::addTier(const Tier& tier, double x, bool reached, bool target) {
    auto shown = _tiers->addChild(reward(tier.blueprint, SIZE, !reached), x, TOP + 10);
    // The game's data lack this item. Its place in the row stays empty, without sign or score.
    if (shown->children().empty()) return;
    if (target) shine(*shown, SIZE);
    auto sign = shown->image(reached ? "EventCheckmarkBMD" : "IconBlueLockedBMD", {});
    if (reached) sign->setScale(0.65);
    sign->move(reached ? SIZE - 25 : (SIZE - sign->width()) / 2, reached ? SIZE - 28 : (SIZE - sign->height()) / 2);
    shown->label(Look::VALUE, {0, SIZE + 3, SIZE, 22})->setNumber(tier.required);
}

// `reached` is the requirement of the tier before the arrow and `required` that of the tier after
// it. The arrow lights up once the former is met.
void EventView::addArrow(double x, double score, double required, double reached, bool target) {
    auto arrow = _tiers->addChild(make<Widget>(), x, TOP + 47);
    arrow->image(score >= reached ? "NextArrowLargeBMD" : "NextArrowLargeUnlitBMD", {});
    if (target) pulse(*arrow, 0.7, 0.75);
    arrow->tooltip(*arrow, [=] {
        // Capped, so a passed tier reads 500 of 500 and not 700 of 500.
        return Localization::getStringWithTokens("CodeString.Event.Score",
                                                 {{"[[Number.Score]]", numberText(std::min(score, required))},
                                                  {"[[Number.Required]]", numberText(required)}});
    });
}

void EventView::addProgress(const Tier& target, double score, double base) {
    constexpr Rectangle BAR{30, 566, 901, 24};
    constexpr double NEXT = 50;
    // Counts from the previous tier, not from zero: a score of 300 between 100 and 500 gives 200 /
    // 400, half the bar. After an earlier tier the divisor can't be zero, as that tier is at most
    // the score and the target is above it.
    _tiers->addChild(make<ProgressBar>(BAR))->setAmount((score - base) / (target.required - base));
    _tiers->label(Look::VALUE.of(14).overWorld(), BAR)
        ->setPlain(StringUtil::commaFormatNumber(score - base) + " / " +
                   StringUtil::commaFormatNumber(target.required - base));
    _tiers->image("NextArrowUnlitBMD", {938, 564, 0, 0});
    shine(*_tiers->addChild(reward(target.blueprint, NEXT), 962, 553), NEXT);
}
