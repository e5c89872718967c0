#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IStorePresenter.h"

class StoreJobs;

// The store, in which palladium buys speed-ups of work under way, resources, protection, buffs and room for ships.
class StoreView : public PresentedView<IStorePresenter> {
public:
    enum Page { SPEED_UPS, RESOURCES, PROTECTION, BUFFS, OTHER };

    // Each of these functions can be called before and after the window is shown.
    void openTo(Page page, const std::string& subcategory = "");  // without a subcategory: all items of the page
    void openToResource(const std::string& currency);             // CurrencyEnum
    void openTo(const TransactionVO& job);                        // to speed up this work

private:
    // The current price and state of an item.
    struct Deal {
        PrototypeVOPtr item;
        int price = 0;
        bool available = true;
        const char* reason = "";  // text key: why the item isn't available
        bool pending = false;     // bought already, but the server hasn't answered yet
        bool affordable = true;
        int amount = 0;  // amount of the resource that the item adds; 0 for other items
        int job = 0;     // token of the work that a speed-up is for; 0 for other items
        bool operator==(const Deal&) const = default;
    };
    void init() override;
    void showPage();
    void showFilters();
    void refresh();
    std::vector<Deal> deals() const;
    Deal dealOf(const PrototypeVOPtr& item) const;
    bool isPending(const PrototypeVOPtr& item) const;
    void priceSpeed(Deal& deal) const;
    void priceResource(Deal& deal) const;
    std::shared_ptr<BitmapButton> row(const Deal& deal);
    enum class Warning { DUE, GIVEN };  // about what protection does during a siege
    void buy(const Deal& shown, Warning warning = Warning::DUE);

    Page _page = SPEED_UPS;
    std::string _subcategories[OTHER + 1];  // the subcategory that each page shows; empty for all items
    int _jobToSelect = -1;                  // token of the work to select when the page is shown; -1 for none
    std::vector<Deal> _shown;
    std::vector<std::shared_ptr<BitmapButton>> _tabs;
    std::shared_ptr<Widget> _filters;
    std::shared_ptr<StoreJobs> _jobs;  // the list of work, which replaces the filters on the page of speed-ups
    std::shared_ptr<ScrollList> _items;
};
