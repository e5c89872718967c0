#pragma once
#include "base/Loop.h"
#include "controller/transaction/requirements/PurchaseVO.h"
#include "model/transaction/TransactionModel.h"
#include "ui/kit/BitmapButton.h"

// A price in the four resources. With `marks`, a click on a resource that the player lacks opens the store.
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

std::string premiumText(int price);  // a price in palladium as text

// A button with a price in its lower half.
class PriceButton : public BitmapButton {
public:
    PriceButton(const std::string& skin, const Rectangle& box, const std::string& symbol = "");
    void show(const std::string& key, const std::string& price);  // without a price, the text is centred
    // price in palladium; if the player has too little, a click leads to the shop
    void sell(const std::string& key, int price, Action buy);

private:
    using BitmapButton::show;
    std::shared_ptr<Widget> _well;
    std::shared_ptr<Label> _price;
};

bool tellTooDear(const PurchaseVO& purchase);  // if the price exceeds the depots' capacity, says so and returns true

// The two buttons of an action that takes time: pay resources and wait, or pay palladium and have it now. If resources
// are missing, the component sells them first, so that `buy` is only called for purchases that can be paid. It sells a
// single thing: for another one the window creates a new component.
class ActionComponent : public Widget {
public:
    using Buy = std::function<void(int purchaseType)>;  // PurchaseTypeEnum
    ActionComponent(Point place, const std::string& timed, const std::string& instant,
                    std::function<PurchaseVO()> check, Buy buy);
    void refresh(bool possible);
    std::function<bool()> busy;  // called at each click; if it returns true, nothing is bought

private:
    bool sells();
    void buyTimed();
    void getResources();
    void buyRest(int toldPrice);
    void buyInstant();

    const std::string _timed, _instant;
    const std::function<PurchaseVO()> _check;  // called at each click for the current price
    const Buy _buy;
    std::shared_ptr<PriceButton> _timedButton, _resourcesButton, _instantButton;
};

// Sells the missing parts of a blueprint: one, or all of them.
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

bool speedUp(const TransactionPtr& work);  // opens the store at this work; false if the work has ended

// Replaces the ActionComponent while the action is running: shows the remaining time, and buttons for speeding up and
// cancelling. Updates itself every second.
class ActionInProgressComponent : public Widget {
public:
    ActionInProgressComponent(Point place, std::function<TransactionPtr()> job, Action cancel, Action speedUp);
    void refresh();  // hides itself if there is no work
    // whether the buttons were enabled: false if the player has just ended or finished the work, and the answer is
    // awaited
    bool ran() const { return _ran; }

private:
    const std::function<TransactionPtr()> _job;
    std::shared_ptr<Label> _left;
    std::shared_ptr<BitmapButton> _cancel, _speedUp;
    bool _ran = false;
    std::shared_ptr<Timer> _timer = make<Timer>(1000);
};
