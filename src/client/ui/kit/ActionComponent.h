#pragma once
#include "base/Loop.h"
#include "model/transaction/TransactionModel.h"
#include "requirements/PurchaseVO.h"
#include "ui/kit/BitmapButton.h"

class RequirementVO;
enum class PurchaseTypeEnum : int;

// A price in the four resources. If it is LINKED, a click on a resource that the player lacks opens the store.
class ResourceComponent : public Widget {
public:
    enum Kind { LINKED, PLAIN };
    ResourceComponent(const Rectangle& box, int columns, Kind kind = LINKED);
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

std::string premiumText(int price);  // a price in palladium as text; 0 gives "Free"

// A button with a price or a build time in its lower half.
class PriceButton : public BitmapButton {
public:
    PriceButton(const std::string& skin, const Rectangle& box, const std::string& symbol = "");
    // `price` may be any text; if it is empty, the button's label is centred
    void show(const std::string& key, const std::string& price);
    // Shows a price in palladium. A click calls `buy`, or opens the paywall if the player has too little palladium.
    void sell(const std::string& key, int price, Action buy);

private:
    using BitmapButton::show;
    std::shared_ptr<Widget> _well;
    std::shared_ptr<Label> _price;
};

bool tellTooDear(const PurchaseVO& purchase);  // if the price exceeds the depots' capacity, says so and returns true

// The two buttons of an action that takes time: pay resources and wait, or pay palladium and have it now. If resources
// are missing, the component offers them for palladium, and then calls `buy` with GET_RESOURCES. `buy` is only called
// for purchases that the player can pay. Each component sells one thing: for another thing the window creates a new
// component.
class ActionComponent : public Widget {
public:
    using Buy = std::function<void(PurchaseTypeEnum)>;
    ActionComponent(Point place, const std::string& timed, const std::string& instant,
                    std::function<PurchaseVO()> check, Buy buy);
    void refresh(bool possible);
    std::function<bool()> busy;  // checked before each purchase; if it returns true, nothing is bought

private:
    bool isOffered() const;
    bool sells();
    void buyTimed();
    void getResources();
    void buyRest(int toldPrice);
    void buyInstant();

    const std::string _timed, _instant;
    const std::function<PurchaseVO()> _check;  // returns the current price; called by refresh() and at each click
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

// Asks the player before all missing parts of a blueprint are bought. Names the price in palladium, and which buildings
// and research the blueprint's own research still requires. The question closes when `lasts` returns false.
void askToComplete(int price, const RequirementVO& research, const Action& buy, const Condition& lasts);

// opens the store to speed up this work; false if the work has ended or waits for the server
bool speedUp(const TransactionPtr& work);

// Replaces the ActionComponent while the action is running: shows the remaining time, and buttons for speeding up and
// cancelling. Updates itself every second.
class ActionInProgressComponent : public Widget {
public:
    ActionInProgressComponent(Point place, std::function<TransactionPtr()> job, Action cancel, Action speedUp);
    void refresh();  // hides itself if there is no work
    // Whether the work was last seen running, or its time has run out since. False if the work is unconfirmed or was
    // cancelled, that is, while the server's answer to the player's own order is awaited.
    bool ran() const { return _ran; }

private:
    const std::function<TransactionPtr()> _job;
    std::shared_ptr<Label> _left;
    std::shared_ptr<BitmapButton> _cancel, _speedUp;
    bool _ran = false;
    std::shared_ptr<Timer> _timer = make<Timer>(1s);
};
