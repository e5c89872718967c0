/*
 * Sells items on five pages that share one list of rows. The clock, the wallet, the transactions
 * and the player's choices all lead to refresh(), which computes a Deal for each item of the page
 * and compares the result with _shown. A row hands its Deal to buy(), which computes it again
 * before anything is ordered. On the page of speed-ups, the deals depend on the work that is
 * selected in StoreJobs. The functions that open a page only store their wishes if the window
 * isn't built yet; init() then applies them through showPage().
 */
#include "ui/modal/store/StoreView.h"

#include <algorithm>

#include "enum/CurrencyEnum.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/transaction/TransactionVO.h"
#include "model/transaction/WorkInfo.h"
#include "platform/Image.h"
#include "requirements/Purchases.h"
#include "service/language/Localization.h"
#include "ui/modal/store/StoreJobs.h"
#include "util/CommonFunctionUtil.h"
#include "util/StringUtil.h"

namespace {

struct Choice {
    const char* subcategory;
    const char* name;
};
constexpr Choice ALL = {"", "CodeString.Store.AllBtn"};
// Indexed by StoreView::Page, so the order must be that of the enum. The category and the
// subcategories are compared with the values in the item prototypes. Speed-ups have no filters,
// because the list of work takes that place.
const struct {
    const char* category;
    const char* name;
    const char* head;
    std::vector<Choice> filters;
} PAGES[] = {
    {"Speedups", "CodeString.Store.SpeedUpBtn", "", {}},
    {"Resources",
     "CodeString.Store.ResourcesBtn",
     "CodeString.Store.ResourcesTitle",
     {ALL,
      {"Credits", "CodeString.Store.Credits"},
      {"Alloy", "CodeString.Store.Alloy"},
      {"Energy", "CodeString.Store.Energy"},
      {"Synth", "CodeString.Store.Synthetic"}}},
    {"Protection",
     "CodeString.Store.ProtectionBtn",
     "CodeString.Store.ProtectionTitle",
     {ALL, {"Protection", "CodeString.Store.BaseProtection"}}},
    {"Buffs",
     "CodeString.Store.BuffsBtn",
     "CodeString.Store.Buffs",
     {ALL,
      {"Treasure_Finding", "CodeString.Store.TreasureFindingBuffs"},
      {"Repair_Speed", "CodeString.Store.RepairSpeedBuffs"},
      {"Salvage", "CodeString.Store.SalvageBuffs"},
      {"Bounty", "CodeString.Store.BountyBuffs"}}},
    {"Other", "CodeString.Store.OtherBtn", "", {ALL}},
};
constexpr double ITEM_STEP = 131;
constexpr const char* SHIP_SLOTS = "shipSlots";

// The sort is stable: items with the same sort number keep the order of the prototypes, so
// repeated calls give lists that refresh() can compare.
PrototypeList itemsOf(const char* category) {
    PrototypeList items;
    for (const auto& item : PrototypeModel::instance().getStoreItemPrototypes())
        if (item->getUnsafeValue("category").text() == category) items.push_back(item);
    std::ranges::stable_sort(items, {}, [](auto& item) { return item->getUnsafeValue("sort").number(); });
    return items;
}

// kinds of work that can't be sped up while a siege stops them
constexpr WorkInfo::Kind ON_BUILDINGS[] = {WorkInfo::BASE_REPAIR, WorkInfo::BASE, WorkInfo::DEFENSE};

bool finishes(const IPrototype& speedUp) {
    return speedUp.getUnsafeValue("speedupTime").number() < 0;
}

// The milliseconds that the request names; -1 finishes the work. Servers expect a price for that: in the last minutes,
// which are free, only these are requested.
int millisecondsOf(const IPrototype& speedUp, int price) {
    constexpr int SECOND = 1000;
    // An item with a speedupTime of 300 requests 300,000 ms. One that finishes the work requests
    // -1 at a price of 5, but FREE_TIME at a price of 0.
    if (!finishes(speedUp)) return speedUp.getUnsafeValue("speedupTime").integer() * SECOND;
    return price > 0 ? -1 : int(Purchases::FREE_TIME);
}

}  // namespace

void StoreView::init() {
    dialog("StoreBGBMD", "CodeString.Store.Title");
    for (int i = 0; i <= OTHER; ++i) {
        _tabs.push_back(button(ButtonEnum::BLUE_A, {28 + i * 142.0, 58, 132, 30}, PAGES[i].name,
                               [this, i] { openTo(Page(i), _subcategories[i]); }));
        _tabs.back()->setEnabled(!itemsOf(PAGES[i].category).empty());
    }
    auto onChoice = [this] {
        // The player has selected this work himself, so a hold on the buttons that remains from an
        // earlier change is lifted. This comes last, as refresh() may set a new one.
        refresh();
        _items->heldUntil = 0;
    };
    _jobs = addChild(make<StoreJobs>(Rectangle{28, 109, 247, 448}, *_presenter, onChoice, [this] { destroy(); }));
    _items = addChild(make<ScrollList>(Rectangle{305, 109, 428, 448}, ITEM_STEP));
    currentUser().wallet.onPremiumChange.add(on<&StoreView::refresh>(this));
    _presenter->addTransactionListener(on<&StoreView::refresh>(this));
    everySecond(on<&StoreView::refresh>(this));  // prices fall with the remaining time of the work
    showPage();
}

void StoreView::openTo(Page page, const std::string& subcategory) {
    _page = page;
    _subcategories[page] = subcategory;
    // init() creates _items after the tabs and the list of work, so once it exists, showPage()
    // finds all of them.
    if (_items) showPage();
}

void StoreView::showPage() {
    // The token is used up here, so that a later change of page or filter doesn't select this work
    // again. It is done before refresh(), whose prices depend on the selection.
    if (_jobToSelect != -1) _jobs->choose(std::exchange(_jobToSelect, -1));
    for (int i = 0; i <= OTHER; ++i) _tabs[std::size_t(i)]->setSelected(i == _page);
    _jobs->setVisible(_page == SPEED_UPS);
    showFilters();
    _shown.clear();
    refresh();
    _items->heldUntil = 0;  // the player has opened this page himself: its buttons work at once
    _items->scrollTo(0);
}

// The filters work by subcategory, not by currency, so the subcategory is taken from the first
// item that gives this resource. If there is none, the page shows all its items.
void StoreView::openToResource(const std::string& currency) {
    auto items = itemsOf(PAGES[RESOURCES].category);
    auto item =
        std::ranges::find(items, currency, [](auto& one) { return one->getUnsafeValue("resourceType").text(); });
    openTo(RESOURCES, item == items.end() ? "" : (*item)->getUnsafeValue("subcategory").text());
}

void StoreView::openTo(const TransactionVO& job) {
    // Must be set before openTo(), which may show the page at once.
    _jobToSelect = job.token;
    openTo(SPEED_UPS);
}

void StoreView::showFilters() {
    removeChild(_filters);
    _filters = addChild(make<Widget>(), 28, 108);
    double y = 0;
    if (*PAGES[_page].head) {
        _filters->image("StoreHeaderBMD", {});
        _filters->label(Look::H5.left(), {8, 0, 210, 23}, PAGES[_page].head);
        y = 28;
    }
    for (const Choice& choice : PAGES[_page].filters) {
        // The button can keep a reference to its choice, because PAGES lives as long as the
        // program, while the filters are replaced at each click.
        auto one = _filters->button("StoreSingleListBtn", {0, y, 0, 0}, choice.name,
                                    [this, &choice] { openTo(_page, choice.subcategory); });
        one->setSelected(choice.subcategory == _subcategories[_page]);
        y += 34;
    }
}

// Rebuilds the rows only if a price or a state has changed, so that no button goes while the player clicks on it.
void StoreView::refresh() {
    if (_page == SPEED_UPS) {
        const auto before = _jobs->chosen();
        // Has to precede deals(), as the selection may move to other work here.
        _jobs->refresh();
        if (before && before != _jobs->chosen()) holdClicks(*_items);  // the player may have meant the previous work
    }
    auto now = deals();
    // The token of the work is compared, too. If other work with the same prices is selected, the
    // rows are still rebuilt; otherwise their buttons would keep the old token, and buy() would
    // turn down each click.
    if (now == _shown) return;
    _shown = std::move(now);
    _items->show(int(_shown.size()), [this](int i) { return row(_shown[std::size_t(i)]); });
}

std::vector<StoreView::Deal> StoreView::deals() const {
    std::vector<Deal> deals;
    const std::string& wanted = _subcategories[_page];
    for (const auto& item : itemsOf(PAGES[_page].category))
        if (wanted.empty() || item->getUnsafeValue("subcategory").text() == wanted) deals.push_back(dealOf(item));
    return deals;
}

// Finds the price in one of three ways. Outside the speed-ups, a negative hardCurrencyCost marks
// an item whose price depends on how much of the resource it adds. The item must belong to the
// present page, as _page decides which way is taken.
StoreView::Deal StoreView::dealOf(const PrototypeVOPtr& item) const {
    Deal deal{.item = item};
    if (_page == SPEED_UPS)
        priceSpeed(deal);
    else if (item->getUnsafeValue("hardCurrencyCost").number() < 0)
        priceResource(deal);
    else
        deal.price = _presenter->getStoreItemCost(item);
    deal.pending = isPending(item);
    deal.available &= !deal.pending;
    // A free item is affordable even with an empty wallet, since 0 <= 0.
    deal.affordable = unsigned(deal.price) <= currentUser().wallet.premium();
    return deal;
}

// Whether a purchase of this item is waiting for the server's answer. For resources, a purchase of the same resource
// counts as well: both together might not fit into the depot.
bool StoreView::isPending(const PrototypeVOPtr& item) const {
    auto kind = [](const PrototypeVOPtr& one) { return one->getUnsafeValue("resourceType").text(); };
    return std::ranges::any_of(itemsOf(PAGES[_page].category), [&](auto& other) {
        return _presenter->awaits(other) && (other == item || (_page == RESOURCES && kind(other) == kind(item)));
    });
}

// Computes the price of a speed-up. Speed-ups that are longer than the remaining time aren't available.
void StoreView::priceSpeed(Deal& deal) const {
    constexpr double FREE = Purchases::FREE_TIME, SECOND = 1000;
    auto job = _jobs->chosen();
    if (job) deal.job = job->token;
    const double left = job ? job->timeRemainingMS() : 0;
    const double gained = deal.item->getUnsafeValue("speedupTime").number() * SECOND;
    if (!finishes(*deal.item))
        deal.price = deal.item->getUnsafeValue("hardCurrencyCost").integer();
    else if (left > FREE)
        deal.price = _presenter->getHardCurrencyCostFromSeconds(left / SECOND);
    // Times are in milliseconds. If FREE_TIME were 300,000 and 1,200,000 were left, an item that
    // gains 900,000 would fit and one that gains 3,600,000 wouldn't, unless it cost 1. With
    // 200,000 left, only the item that finishes the work and those with a price of 0 fit. The
    // former keeps the default price of 0 then.
    const bool fits = finishes(*deal.item) || (gained > FREE && gained <= left) || (deal.price == 1 && left > FREE) ||
                      (deal.price == 0 && left <= FREE);
    deal.available = left > 0 && fits;
    // Later reasons replace earlier ones, so their order is their rank: a siege counts more than
    // pending work or no work at all. A free speed-up that doesn't fit yet is too early, as it
    // waits for the last minutes.
    deal.reason = deal.price == 0 ? "CodeString.Store.TooEarly" : "CodeString.Store.NoSuchWork";
    if (left == 0) deal.reason = "CodeString.Store.NoWork";
    if (left < 0) deal.reason = "CodeString.Shared.Pending";
    // Without work the kind is NONE, which isn't in ON_BUILDINGS. Research, ships and fleet
    // repairs aren't either, so a siege leaves their speed-ups on sale.
    const WorkInfo::Kind kind = job ? _presenter->describe(*job).kind : WorkInfo::NONE;
    if (_presenter->siegeStopsWork() && std::ranges::count(ON_BUILDINGS, kind)) {
        deal.available = false;
        deal.reason = "CodeString.Store.UnderFire";
    }
}

void StoreView::priceResource(Deal& deal) const {
    const std::string& currency = deal.item->getUnsafeValue("resourceType").text();
    const int most = currency == CurrencyEnum::CREDIT ? _presenter->getMaxCredits() : _presenter->getMaxResources();
    const int stored = int(_presenter->getResourceCount(currency));
    deal.amount = Purchases::getStoreAmount(deal.item->getUnsafeValue("resourceAmount").integer(), most, stored);
    deal.price = _presenter->getHardCurrencyCostFromResource(deal.amount, currency);
    // The depot may be filled to the brim: with 9,500 of 10,000 stored, an amount of 500 is
    // available and 501 isn't.
    deal.available = deal.amount > 0 && stored + deal.amount <= most;
    deal.reason = "CodeString.Store.NoRoom";
}

std::shared_ptr<BitmapButton> StoreView::row(const Deal& deal) {
    const AssetVO& asset = assetOf(*deal.item);
    auto row = make<BitmapButton>("StoreItemBuy", Rectangle());
    row->picture({8, 8, 100, 100}, asset.smallImage);
    row->label(Look::H5.left().capitals(), {120, 9, 276, 20}, asset.visibleName);
    auto about = row->label(Look::BODY, {120, 29, 276, 38}, asset.descriptionText);
    if (deal.amount > 0)
        row->label(Look::BODY, {120, 29 + about->textHeight(), 276, 20})
            ->setKey("CodeString.Store.AddResource",
                     {{"[[Number.ResourceCount]]", StringUtil::commaFormatNumber(deal.amount)}});
    // An unavailable row returns below without a price or an action, and its tooltip gives the
    // reason unless a purchase is pending.
    row->setEnabled(deal.available);
    if (!deal.available) {
        row->label(Look::BUTTON.in(Look::GREY), {290, 74, 108, 32},
                   deal.pending ? "CodeString.Shared.Pending" : "CodeString.Store.UnavailableBtn");
        if (!deal.pending) row->tooltip(*row, [=] { return Localization::getString(deal.reason); });
        return row;
    }
    const bool instant = _page == SPEED_UPS && (finishes(*deal.item) || deal.price == 0);
    const char* order = instant ? "CodeString.Store.InstantBtn" : "CodeString.Store.BuyBtn";
    row->label(Look::BUTTON.in(deal.affordable ? 0xD9AB70 : Look::RED).left(), {120, 74, 160, 32},
               deal.affordable ? order : "CodeString.Store.CannotAffordBtn")
        // tells the rows' buttons apart: after the end of a work, a second click doesn't speed up the next one
        ->name = std::to_string(deal.job);
    const Look look = Look::H4.in(deal.affordable ? Look::GOLD : Look::RED);
    // a background for the price, as red text can't be read on gold
    if (!deal.affordable) row->image(PanelEnum::INPUT_BOX_GOLD, {290, 78, 108, 24});
    if (deal.price) {
        row->image("RazeduSymbolBMD", {294, 78, 0, 0});
        row->label(look, {316, 74, 80, 32})->setNumber(deal.price);
    } else {
        row->label(look, {294, 74, 102, 32}, "CodeString.Shared.Free");
    }
    // The button keeps its own copy of the deal, since refresh() replaces _shown and buy() has to
    // know the price that the player saw.
    row->action = whileAlive(this, [=, this] { buy(deal); });
    return row;
}

// Buys the item at its current price, unless that is higher than the price that was shown, or the work has changed.
void StoreView::buy(const Deal& shown, Warning warning) {
    const PrototypeVOPtr& item = shown.item;
    const Deal deal = dealOf(item);
    // If 12 was shown and the price is now 11, the purchase goes on at 11. If 11 was shown and it
    // is now 12, the rows are only refreshed, and the player has to click again.
    if (!deal.available || deal.job != shown.job || deal.price > shown.price) return refresh();
    if (!deal.affordable) return CommonFunctionUtil::popPaywall();
    const char* rule = "CodeString.Store.ProtectionInSiege";  // only some servers have this text
    const bool warns = _presenter->isBesieged() && !Localization::getString(rule).empty();
    // The confirmation calls buy() again with the deal that was shown, so price and state are
    // checked once more after the time that the player took to answer.
    if (_page == PROTECTION && warns && warning == Warning::DUE)
        return showConfirmation(
            "CodeString.Store.ProtectionTitle", rule,
            {{"CodeString.Store.BuyBtn", [=, this] { buy(shown, Warning::GIVEN); }, ButtonEnum::GOLD_A},
             {"CodeString.Shared.CancelBtn"}},
            [this] { return _presenter->isBesieged(); });
    const int amount = item->getUnsafeValue("resourceAmount").integer();
    const std::string& kind = item->getUnsafeValue("resourceType").text();
    if (_page == SPEED_UPS) {
        // There is work here: without it, left would be 0 and the deal unavailable. The comparison
        // of the tokens has ensured that it is the work whose price was shown.
        _presenter->speedUpTransaction(*_jobs->chosen(), millisecondsOf(*item, deal.price), deal.price);
    } else if (_page == OTHER) {
        // On this page only ship slots are ordered; an item of another kind sends no request.
        if (kind == SHIP_SLOTS) _presenter->buyOtherItemTransaction(item, amount, deal.price);
    } else if (_page == RESOURCES && !kind.empty()) {
        _presenter->buyResourceTransaction(item, amount, deal.price);
    } else {
        _presenter->buyItemTransaction(item, deal.price);
    }
    refresh();
}
