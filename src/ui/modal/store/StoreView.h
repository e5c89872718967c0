#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IStorePresenter.h"

class StoreJobs;

// Where palladium is spent: on speed for what is under way, on resources, protection, buffs and room for ships.
class StoreView : public PresentedView<IStorePresenter> {
public:
    enum Page { SPEED_UPS, RESOURCES, PROTECTION, BUFFS, OTHER };

    // Also while it still waits to be shown.
    void openTo(Page page, const std::string& subcategory = "");  // none: all that the page has
    void openToResource(const std::string& currency);             // CurrencyEnum
    void openTo(const TransactionVO& job);                        // to speed it up

private:
    // What an item costs and does just now.
    struct Deal {
        PrototypeVOPtr item;
        int price = 0;
        bool available = true;
        bool pending = false;  // he has paid for it already, and waits for the answer
        bool affordable = true;
        int amount = 0;  // of a resource
        int job = 0;     // the token of what it speeds up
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
    void buy(const Deal& shown);

    Page _page = SPEED_UPS;
    std::string _filtered[OTHER + 1];  // the subcategory that each page shows; empty: all
    int _job = -1;                     // the token of one to be chosen
    std::vector<Deal> _shown;
    std::vector<std::shared_ptr<BitmapButton>> _tabs;
    std::shared_ptr<Widget> _filters;
    std::shared_ptr<StoreJobs> _jobs;  // in place of filters, beside the speed-ups
    std::shared_ptr<ScrollList> _items;
};
