#pragma once
#include "base/Loop.h"
#include "presenter/shared/IGameOfChancePresenter.h"
#include "ui/kit/Widget.h"

class PriceButton;
class ProgressBar;

// An offer after a battle: to complete the blueprint that was found, to exchange it for another one, or to scan the
// wrecks for one. The panel follows the offer until it ends, and shows the result of a purchase. It hides itself when
// the player declines the offer.
class ChancePanel : public Widget {
public:
    static constexpr double HEIGHT = 194;
    ChancePanel(const Rectangle& box, std::shared_ptr<IGameOfChancePresenter> presenter);
    std::function<void(const IPrototype&)> onFound;  // called with the record of each blueprint that the panel shows
    Action onDeclined;                               // called when the panel has hidden itself

    // Without an offer, the panel only shows the blueprint. If `blueprint` is empty, the panel shows the blueprint that
    // the offer names, or else the offer to scan the wrecks.
    void show(const IGameOfChancePresenter::Reroll& offer, const std::string& blueprint = "");

private:
    void setBlueprint(const std::string& blueprint);
    void refresh();
    void showBlueprint();
    void showGained();
    void addName(double x, const std::string& key, std::uint32_t color);
    void showActions();
    int missingParts() const;
    std::shared_ptr<PriceButton> addAction(int place, const std::string& key, int price, Action buy);
    void awaitResult();  // shows no actions until the result of a purchase has arrived
    void onAnswer(bool granted);
    void onBlueprints();
    void onResult(const IGameOfChancePresenter::Reroll& offer);
    void tick();

    const std::shared_ptr<IGameOfChancePresenter> _presenter;
    const double _width;
    IGameOfChancePresenter::Reroll _offer;
    // name of the blueprint's record, or its id while the record isn't known yet; empty for none
    std::string _blueprint;
    // the player's parts of _blueprint when the panel was last refreshed; null for none
    std::shared_ptr<BlueprintVO> _owned;
    bool _waiting = false;
    bool _completed = false;  // whether the player has bought the missing parts; false again after a refusal
    std::shared_ptr<Widget> _content, _clock;
    std::shared_ptr<Label> _left;
    std::shared_ptr<ProgressBar> _bar;
    std::shared_ptr<Timer> _timer = make<Timer>(1s);
};
