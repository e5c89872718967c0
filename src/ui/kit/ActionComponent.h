#pragma once
#include "base/Loop.h"
#include "controller/transaction/requirements/PurchaseVO.h"
#include "model/transaction/TransactionModel.h"
#include "ui/kit/BitmapButton.h"

// What something costs in the four resources. With marks a click on what the player lacks leads to where it is sold.
class ResourceComponent : public Widget {
public:
    ResourceComponent(const Rectangle& box, int columns, bool marks = true);
    void show(const Resources& costs, const Resources& missing = {});

private:
    struct Row {
        std::shared_ptr<Widget> holder;
        std::shared_ptr<Label> amount;
        std::shared_ptr<Image> check;
        std::shared_ptr<BitmapButton> more;
    };
    std::vector<Row> _rows;
};

std::string premiumText(int price);  // of palladium

// A button with what it costs in its lower half.
class PriceButton : public BitmapButton {
public:
    PriceButton(const std::string& skin, const Rectangle& box, const std::string& symbol = "");
    void show(const std::string& key, const std::string& price);  // no price: its text in the middle
    void sell(const std::string& key, int price, Action buy);  // for palladium; who lacks it is led to where it is sold

private:
    using BitmapButton::show;
    std::shared_ptr<Widget> _well;
    std::shared_ptr<Label> _price;
};

bool tellTooDear(const PurchaseVO& purchase);  // it costs more than the depots can hold; false: it doesn't

// The two buttons of a timed action: in its time for resources, or now for palladium. Where the player lacks something
// the buttons get it first, so that the window hears only of purchases that can be made. They sell one thing: a window
// that turns to another one makes them anew.
class ActionComponent : public Widget {
public:
    using Buy = std::function<void(int purchaseType)>;  // PurchaseTypeEnum
    ActionComponent(Point place, const std::string& timed, const std::string& instant,
                    std::function<PurchaseVO()> check, Buy buy);
    void refresh(bool possible);
    std::function<bool()> busy;  // asked first at each click: true, and nothing is bought

private:
    bool sells();
    void buyTimed();
    void getResources();
    void buyRest(int toldPrice);
    void buyInstant();

    const std::string _timed, _instant;
    const std::function<PurchaseVO()> _check;  // anew at each click
    const Buy _buy;
    std::shared_ptr<PriceButton> _timedButton, _resourcesButton, _instantButton;
};

// The missing parts of a blueprint: one, or all of them.
class BlueprintActionComponent : public Widget {
public:
    BlueprintActionComponent(Point place, const std::string& onePart, const std::string& allParts, Action buyOne,
                             Action buyAll);
    void show(int priceOfOne, int priceOfAll);

private:
    const std::string _onePart, _allParts;
    const Action _buyOne, _buyAll;
    std::shared_ptr<PriceButton> _one, _all;
};

bool speedUp(const TransactionPtr& work);  // opens the store at it; false: it has ended meanwhile

// In its place while the action runs: the time that is left, and two ways to shorten it. It looks each second.
class ActionInProgressComponent : public Widget {
public:
    ActionInProgressComponent(Point place, std::function<TransactionPtr()> job, Action cancel, Action speedUp);
    void refresh();                    // seen only while there is a job
    bool ran() const { return _ran; }  // it could be pressed: what he has ended or paid for himself is only awaited

private:
    const std::function<TransactionPtr()> _job;
    std::shared_ptr<Label> _left;
    std::shared_ptr<BitmapButton> _cancel, _speedUp;
    bool _ran = false;
    std::shared_ptr<Timer> _timer = make<Timer>(1000);
};
