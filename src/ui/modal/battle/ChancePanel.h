#pragma once
#include "base/Loop.h"
#include "presenter/shared/IGameOfChancePresenter.h"
#include "ui/kit/Widget.h"

class PriceButton;
class ProgressBar;

// What the wrecks of one battle still hold: a blueprint to complete or to try again for, or a scan that may find one.
// It follows its offer by itself: to its end, and to the result of what the player has paid for. Once he has turned it
// down or bought the blueprint, its place stays empty.
class ChancePanel : public Widget {
public:
    static constexpr double HEIGHT = 194;
    ChancePanel(const Rectangle& box, std::shared_ptr<IGameOfChancePresenter> presenter);
    std::function<void(const IPrototype&)> onFound;  // once for each blueprint

    // Without an offer only a blueprint can be shown, without a blueprint the one that the offer names, or a scan.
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
    void await();  // the result of what is paid
    void onAnswer(bool granted);
    void onBlueprints();
    void onResult(const IGameOfChancePresenter::Reroll& offer);
    void tick();

    const std::shared_ptr<IGameOfChancePresenter> _presenter;
    const double _width;
    IGameOfChancePresenter::Reroll _offer;
    std::string _blueprint;               // its record; empty while none was found
    std::shared_ptr<BlueprintVO> _owned;  // what he has of it, as it is shown
    bool _waiting = false;
    std::shared_ptr<Widget> _content, _clock;
    std::shared_ptr<Label> _left;
    std::shared_ptr<ProgressBar> _bar;
    std::shared_ptr<Timer> _timer = make<Timer>(1000);
};
