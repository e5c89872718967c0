/*
 * Plays purchases in the store, the offer window and the paywall through simulated clicks, then
 * checks which texts are shown and which requests go out. The first test case opens the windows in
 * ordinary and extreme states, while the later ones play a session through Shopper or a plain
 * Player. The usual path is to announce work with hearOfWork, open a window, click a text and take
 * the request that results, after which quiet proves that nothing else was sent. The application,
 * the current user and the prototypes are shared state, so a session sets the game state and
 * wallet it needs before it opens a window. Between steps the tests let time pass, because windows
 * take up changes with a delay.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <algorithm>

#include "Application.h"
#include "base/Clock.h"
#include "controller/command/PaymentCommands.h"
#include "enum/CurrencyEnum.h"
#include "event/StateEvent.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionModel.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/platform/Fakes.h"
#include "tests/ui/Windows.h"
#include "tests/ui/Work.h"
#include "ui/modal/building/RefitBuildingView.h"
#include "ui/modal/fleet/DockView.h"
#include "ui/modal/offers/OfferView.h"
#include "ui/modal/paywall/PaywallView.h"
#include "ui/modal/shipyard/ShipyardView.h"
#include "ui/modal/store/StoreView.h"
#include "util/CommonFunctionUtil.h"

namespace {

// Both are milliseconds: HOUR is 3,600,000. Products are computed as int, which has room for 596
// hours, so the 26 hours of an offer fit well.
constexpr int MINUTE = 60'000, HOUR = 60 * MINUTE;
// The packages are out of order by price (500, 99.5, 1000), so that sorting can be told from the
// order in which they were sent. The last one lacks a description and a quantity. In the raw
// string, \r\n stays an escape sequence, which the JSON parser turns into line breaks.
constexpr const char* PACKAGES = R"({"success": true, "items": [
    {"identifier": "b", "name": "550 Palladium", "price": 500, "quantity": 550, "description": "-\r\nMost popular\r\n10% more"},
    {"identifier": "a", "name": "100 Palladium", "price": 99.5, "quantity": 100, "description": "-\r\nA handful"},
    {"identifier": "c", "name": "1200 Palladium", "price": 1000}]})";

// Returns the base type, which lets all the openers given to lookThrough share one signature. A
// caller that needs more of StoreView has to cast the result back.
std::shared_ptr<View> open(StoreView::Page page) {
    application->STATE = StateEvent::GAME_STARBASE;
    auto view = showView<StoreView>();
    view->openTo(page);
    return view;
}

// Each call makes a new object, even for the same prototype. The offer test relies on this to
// imitate a server that repeats its offer.
std::shared_ptr<OfferVO> makeOffer(const char* prototype) {
    auto offer = make<OfferVO>();
    offer->offerPrototype = prototype;
    // 26 hours is one day and two hours, so the remaining time has a part in days as well as in
    // hours.
    offer->endTimestamp = Clock::epoch() + 26 * HOUR;
    currentUser().setOffers({offer});
    return offer;
}

// The callback borrows the local offer by reference, so it has to run before this function
// returns.
std::shared_ptr<View> offered(const char* prototype) {
    auto offer = makeOffer(prototype);
    return showView<OfferView>([&](auto& view) { view.offer = offer; });
}

// An offer with more items than the window shows at once. They are added only once, as this runs for each language.
std::shared_ptr<View> richOffer() {
    // The eight items added below bring the group above this limit (8 > 5), so the next call takes
    // the early return. A group that is large enough from the start is left as it is.
    constexpr std::size_t MOST_SEEN = 5;
    if (PrototypeModel::instance().getOfferItemsByItemGroup("BeginnerOffer").size() > MOST_SEEN)
        return offered("BeginnerOffer");
    Value::Map items;
    // Counts in characters from '1' to '8', which gives the keys Rich1 to Rich8. Appending a
    // single character works for one-digit numbers only.
    for (char number = '1'; number < '9'; ++number)
        items.push_back(
            {std::string("Rich") + number,
             Value::Map{{"itemGroup", "BeginnerOffer"}, {"itemType", "Buff"}, {"itemName", "Store_Bubble_3d"}}});
    PrototypeModel::instance().addPrototypeData(Value::Map{{"OfferItemPrototypes", items}});
    return offered("BeginnerOffer");
}

}  // namespace

TEST_CASE("store windows: texts fit in every language, and a double click acts once") {
    // Openers run again for each language, so they have to work repeatedly and can't rely on a
    // fresh start. They cover both ends of a range where possible, such as a paywall with ten
    // packages and one with none.
    lookThrough({
        [] { return open(StoreView::SPEED_UPS); },
        [] {
            workEverywhere();
            return open(StoreView::SPEED_UPS);
        },
        [] { return open(StoreView::RESOURCES); },
        [] {
            auto view = open(StoreView::RESOURCES);
            // The static cast has no check at run time. It holds because open creates a StoreView.
            std::static_pointer_cast<StoreView>(view)->openToResource(CurrencyEnum::SYNTHETIC);
            return view;
        },
        [] { return open(StoreView::PROTECTION); },
        [] { return open(StoreView::BUFFS); },
        [] { return open(StoreView::OTHER); },
        [] { return offered("BeginnerOffer"); },
        [] { return offered("Offer_Builder"); },
        richOffer,
        [] { return showView<PaywallView>([](auto& view) { view.setUp(PACKAGES); }); },
        [] {
            // Builds the JSON by hand, from "100 Palladium" for 1 up to "1000 Palladium" for 10. A
            // comma goes before each entry but the first, as JSON allows none after the last.
            // These records have no identifier, quantity or description.
            std::string many;
            for (int i = 1; i <= 10; ++i)
                many += (i > 1 ? "," : "") + std::string(R"({"name": ")") + std::to_string(100 * i) +
                        R"( Palladium", "price": )" + std::to_string(i) + "}";
            return showView<PaywallView>(
                [&](auto& view) { view.setUp(R"({"success": true, "items": [)" + many + "]}"); });
        },
        [] { return showView<PaywallView>([](auto& view) { view.setUp(R"({"success": true, "items": []})"); }); },
    });
}

namespace {

// A player in the starbase who owns 1000 of the premium currency and whose requests can be taken
// and answered. Loops create one in each round, so that a purchase in one round doesn't lower the
// balance of the next.
struct Shopper : Proxy, Player {
    Shopper() {
        // The context belongs to a base class. Bases are complete before this body runs, so it can
        // be connected here.
        connect(context);
        // PaywallEvent::UNREACHABLE isn't mapped here: the one test that needs it adds the mapping
        // itself.
        context.events.map<PaywallEvent, PaywallCommand>(PaywallEvent::UNAVAILABLE);
        context.get<CommonFunctionUtil>();  // opens the palladium shop
        application->STATE = StateEvent::GAME_STARBASE;
        currentUser().wallet.overridePremium(1000);
    }
};

// Reads the price from the prototypes instead of repeating it, so the tests still hold when the
// data change. The item has to exist, since its record is dereferenced at once.
int priceOf(const std::string& item) {
    return PrototypeModel::instance().getStoreItemPrototypeByName(item)->getValue("hardCurrencyCost").integer();
}

}  // namespace

// The steps build on one another: the wallet is already lighter after the protection, and the
// resources page is still narrowed to energy when the player returns to it.
TEST_CASE("store: protection, resources and ship slots are sold at the shown price") {
    Shopper player;
    auto store = player.open<StoreView>();
    player.click("PROTECTION");
    // The prices also serve as labels to click on. This ties the number that the player sees to
    // the one that the request must carry as its expected cost.
    const int day = priceOf("Bubble_1d"), slot = priceOf("ShipSlots_1");
    player.click(std::to_string(day));
    auto protection = player.take<StarbaseBuyStoreItemRequest>();
    CHECK(protection->buffPrototype == "Bubble_1d");
    CHECK(protection->expectedCost.hardCurrencyCost == day);
    // The price is deducted as soon as the item is ordered. The cast avoids a comparison of signed
    // with unsigned numbers.
    CHECK(currentUser().wallet.premium() == 1000 - unsigned(day));

    // A non-empty address means that a battle is going on at the base, and clearing it further
    // down ends the battle. Here the click has to bring up the warning without ordering anything.
    player.base().battleServerAddress = "siege";
    player.click("PROTECTION, 3 DAYS");
    player.settle();
    const std::string warning =
        "Your base is under attack. Protection does not end this battle, it only keeps off the next attackers.";
    CHECK(player.sees(warning));
    CHECK(player.quiet());
    player.base().battleServerAddress.clear();
    // Nobody presses a button: the warning has to go away by itself within 1.5 seconds once the
    // battle is over.
    player.pass(1500);
    CHECK_FALSE(player.sees(warning));

    store->openToResource(CurrencyEnum::ENERGY);
    // The window needs a moment to take up a change before its texts are looked up. The same short
    // wait recurs below wherever the model has been changed.
    player.pass(20);
    CHECK_FALSE(player.sees("PURSE OF CREDITS"));
    player.click("BUY");
    CHECK(player.take<StarbaseBuyResourceRequest>()->resource == CurrencyEnum::ENERGY);
    CHECK_FALSE(player.sees("BUY"));  // nothing more can be bought before the resources have arrived

    player.click("OTHER");
    // Keeps the place instead of the text, so that the clicks hit the same spot whatever the
    // button shows while the order is pending.
    const Point room = player.find(std::to_string(slot)).value();
    // The second round proves that the answer, matched by its token, releases the button again.
    // Without it, the next purchase would be ignored like the extra click below.
    for (int times : {1, 2}) {
        CAPTURE(times);
        player.click(room);
        auto bought = player.take<StarbaseBuyOtherStoreItemRequest>();
        CHECK(bought->itemAmount == 1);
        player.click(room);  // ignored until the server answers
        CHECK(player.quiet());
        hearOfWork(bought->token, RequestEnum::STARBASE_BUY_OTHER_STORE_ITEM, "", 0,
                   StarbaseTransactionStateEnum::TIMER_DONE);
        player.pass(20);
    }
    player.click("RESOURCES");
    CHECK_FALSE(player.sees("PURSE OF CREDITS"));  // the page still shows energy
    player.click("OTHER");

    // One unit too little: for a price of 50 the wallet would hold 49. The price must be at least
    // 1, because 0 - 1 would become a huge balance when cast to unsigned.
    currentUser().wallet.overridePremium(unsigned(slot - 1));
    player.pass(20);
    CHECK(player.sees("GET MORE"));
    player.click(std::to_string(slot));
    CHECK(player.quiet());
}

TEST_CASE("palladium shop: one message appears if it doesn't answer, however often it was asked") {
    Shopper player;
    player.context.events.map<PaywallEvent, PaywallCommand>(PaywallEvent::UNREACHABLE);
    // Three events in a row must produce one message, so a single OK has to leave no window in
    // focus. The second round shows that closing the message lets a later failure be reported
    // again.
    for (int time : {1, 2}) {
        CAPTURE(time);
        for (int i = 0; i < 3; ++i) player.context.events.dispatch(PaywallEvent(PaywallEvent::UNREACHABLE));
        player.pass(600);
        player.click("OK");
        player.pass(600);
        CHECK(!ViewController::instance().modalHasFocus());
    }
}

TEST_CASE("store: protection and speed-ups are sold even if their records name no resources") {
    Shopper player;
    // Gives both items records with hardly more than a price. The prices differ, so a click on the
    // number picks exactly one item.
    player.prototypes().addPrototypeData(Value::parse(R"({"StoreItemPrototypes": {
        "Bubble_1d": {"key": "Bubble_1d", "category": "Protection", "hardCurrencyCost": 77},
        "Haste": {"key": "Haste", "category": "Speedups", "hardCurrencyCost": 88, "speedupTime": 3600}}})"));
    hearOfWork(1, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building1", 2 * HOUR);
    player.open<StoreView>();
    player.click("88");
    // The record gives speedupTime in seconds and the request carries milliseconds: 3600 becomes
    // 3,600,000. The work has two hours left, so one hour fits.
    CHECK(player.take<StarbaseSpeedUpTransactionRequest>()->milliseconds == HOUR);
    player.click("PROTECTION");
    player.click("77");
    CHECK(player.take<StarbaseBuyStoreItemRequest>()->buffPrototype == "Bubble_1d");
}

TEST_CASE("store: an item that has become dearer is bought only once its new price is shown") {
    Shopper player;
    player.open<StoreView>()->openToResource(CurrencyEnum::ALLOY);
    player.pass(20);
    player.wheel(*player.find("CRATE OF ALLOY"), -5);
    // Empties the depots after the window has last drawn its price, which makes filling them
    // dearer. The first click must follow without any time passing, as it stands for a player who
    // still sees the old price. After 20 ms the new price is shown and the same click buys.
    player.base().withdraw(player.base().stock().alloy, CurrencyEnum::ALLOY);
    player.click("FULL ALLOY DEPOTS");
    CHECK(player.quiet());
    player.pass(20);
    player.click("FULL ALLOY DEPOTS");
    CHECK(player.take<StarbaseBuyResourceRequest>()->resource == CurrencyEnum::ALLOY);
}

TEST_CASE("speed-ups: only those that fit the remaining time are sold, and the last five minutes are free") {
    // Markers for the column sent. WHOLE is also the real value in the request: -1 milliseconds
    // means all the time that is left. NOTHING means that no request goes out, and it serves as a
    // remaining time of 0 in one row.
    constexpr int NOTHING = 0, WHOLE = -1;
    struct {
        double left;
        const char* item;
        int sent;  // milliseconds
        int price;
        bool besieged = false;
    } const CASES[] = {{2 * HOUR, "FINISH NOW", WHOLE, 4},          {2 * HOUR, "30 MINUTES", 30 * MINUTE, 1},
                       {2 * HOUR, "FIVE MINUTES", NOTHING, 0},      {31 * MINUTE, "1 HOUR", NOTHING, 0},
                       {6 * MINUTE, "30 MINUTES", 30 * MINUTE, 1},  {5 * MINUTE, "30 MINUTES", NOTHING, 0},
                       {5 * MINUTE, "FIVE MINUTES", 5 * MINUTE, 0}, {5 * MINUTE, "FINISH NOW", 5 * MINUTE, 0},
                       {NOTHING, "FINISH NOW", NOTHING, 0},         {2 * HOUR, "FINISH NOW", NOTHING, 0, true}};
    for (const auto& [left, item, sent, price, besieged] : CASES) {
        CAPTURE(left);
        CAPTURE(item);
        Shopper player;
        // With no time left, no work is announced at all, so the click meets a page without work.
        if (left > 0) hearOfWork(1, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building1", left);
        if (besieged) player.base().battleServerAddress = "siege";
        player.open<StoreView>();
        player.click(item);
        if (sent == NOTHING) {
            CHECK(player.quiet());
            continue;
        }
        auto request = player.take<StarbaseSpeedUpTransactionRequest>();
        // hearOfWork derives the key from the token: token 1 gives "work1".
        CHECK(request->serverKey == "work1");
        CHECK(request->milliseconds == sent);
        CHECK(request->expectedCost.hardCurrencyCost == price);
        player.pass(20);
        CHECK(player.sees("Pending"));
        player.click(item);
        CHECK(player.quiet());  // nothing is bought twice before the server answers
    }
}

// Guards against a click that hits the wrong work because the selection has just moved by itself.
// After such a move the speed-up buttons ignore clicks for a while, and one second later they work
// again.
TEST_CASE("speed-ups: they apply to the selected work, and after its end to the next one") {
    Shopper player;
    hearOfWork(1, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building1", 2 * HOUR);
    hearOfWork(2, RequestEnum::STARBASE_REPAIR_FLEET, "7.base1.fleet1", 3 * HOUR);
    hearOfWork(3, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building2", 4 * HOUR);
    auto store = player.open<StoreView>();
    store->openTo(*player.context.get<TransactionModel>().getTransactionByToken(1));
    player.pass(20);
    // The callback takes the request of the first click and then removes that work. Clicks that
    // come after it meet a page whose selection has moved on to work2.
    player.clickTwice(
        *player.find("30 MINUTES"),
        [&] {
            CHECK(player.take<StarbaseSpeedUpTransactionRequest>()->serverKey == "work1");
            player.context.get<TransactionModel>().removeTransaction(1);
            player.pass(20);
        },
        500);
    player.click("30 MINUTES");
    CHECK(player.quiet());  // the click was meant for the work that has ended
    player.pass(1000);
    player.click("30 MINUTES");
    CHECK(player.take<StarbaseSpeedUpTransactionRequest>()->serverKey == "work2");

    // When other work ends, the first work in the list is selected, too.
    hearOfWork(4, RequestEnum::STARBASE_REPAIR_FLEET, "7.base1.fleet2", 3 * HOUR);
    // Selects the work with 4 hours left, although work4 has 3. When work2 ends, work4 is
    // therefore first and takes over the selection, even though the selected work is still
    // running.
    store->openTo(*player.context.get<TransactionModel>().getTransactionByToken(3));
    player.pass(20);
    player.context.get<TransactionModel>().removeTransaction(2);
    player.pass(20);
    player.click("30 MINUTES");
    CHECK(player.quiet());  // the click was meant for the work that was selected before
    player.pass(1000);
    player.click("30 MINUTES");
    CHECK(player.take<StarbaseSpeedUpTransactionRequest>()->serverKey == "work4");
}

// Twelve repairs of one hour come before the refit of three hours and push it out of view. The
// first opening proves that it is hidden by default, without which the second check would mean
// little.
TEST_CASE("speed-ups: the list scrolls to the work for which the store was opened") {
    Shopper player;
    for (int i = 0; i < 12; ++i)
        hearOfWork(i, RequestEnum::STARBASE_REPAIR_BASE, "7.base1.building" + std::to_string(i), HOUR);
    hearOfWork(20, RequestEnum::STARBASE_REFIT_SHIP, "7.base1.ship7", 3 * HOUR);
    player.open<StoreView>();
    CHECK_FALSE(player.sees("Destroyer"));
    player.press(SDLK_ESCAPE);
    player.settle();
    player.open<StoreView>()->openTo(*player.context.get<TransactionModel>().getTransactionByToken(20));
    player.pass(20);
    CHECK(player.sees("Destroyer"));
}

TEST_CASE("speed-ups: work that the player selects can be sped up at once") {
    Shopper player;
    hearOfWork(1, RequestEnum::STARBASE_REPAIR_FLEET, "7.base1.fleet1", 3 * HOUR);
    hearOfWork(2, RequestEnum::STARBASE_REFIT_SHIP, "7.base1.ship7", 3 * HOUR);
    hearOfWork(3, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building2", 3 * HOUR);
    player.open<StoreView>();
    player.context.get<TransactionModel>().removeTransaction(1);
    player.pass(20);
    // A selection made by the player lifts the pause that follows the end of other work. That is
    // why no time passes between this click and the next.
    player.click("Destroyer");
    player.click("30 MINUTES");
    CHECK(player.take<StarbaseSpeedUpTransactionRequest>()->serverKey == "work2");
}

TEST_CASE("SPEED UP: the store replaces the window, and stays open when the work is finished") {
    // The openers are stored as functions and not called yet, because a window must be opened
    // after the Shopper of its round exists.
    const Open dock = [] { return showView<DockView>(); }, shipyard = [] { return showView<ShipyardView>(); };
    const Open turret = [] {
        return showView<RefitBuildingView>(
            [](auto& view) { view.setBuildingVO(StarbaseModel::instance().getBuildingByID("7.base1.building0")); });
    };
    const struct {
        Open open;
        int job;
        const char* id;
        const char* before = "";  // button that leads to SPEED UP; empty for none
    } WINDOWS[] = {{dock, RequestEnum::STARBASE_REPAIR_FLEET, "7.base1.fleet1"},
                   {dock, RequestEnum::STARBASE_REFIT_SHIP, "7.base1.ship7", "REFIT"},
                   {shipyard, RequestEnum::STARBASE_REFIT_SHIP, "7.base1.ship7"},
                   {turret, RequestEnum::STARBASE_REFIT_BUILDING, "7.base1.building0"}};
    for (const auto& window : WINDOWS) {
        // The difference of the addresses is the index of the row, 0 to 3. It needs the loop
        // variable to be a reference, as a copy wouldn't lie within the array.
        CAPTURE(&window - WINDOWS);
        Shopper player;
        // The list of ships can contain empty places, hence the check before use.
        for (auto& ship : player.fleets().getFleet("7.base1.fleet0")->ships())
            if (ship) ship->setCurrentHealth(1);
        // Four minutes are within the last five, which are free, so the store offers FREE.
        hearOfWork(1, window.job, window.id, 4 * MINUTE);
        window.open();
        player.settle();
        // The first character of an empty string is the terminating zero, so rows without a button
        // skip this click.
        if (*window.before) player.click(window.before);
        player.settle();
        player.click("SPEED UP");
        player.settle();
        // A reference, not a copy: the check at the end of the round has to see the list as it is
        // then. A size of 1 means that the store took the window's place instead of lying on top
        // of it.
        auto& shown = ViewController::instance().currentViews();
        CHECK(shown.size() == 1);
        player.click("FREE");
        player.take<StarbaseSpeedUpTransactionRequest>();
        player.context.get<TransactionModel>().removeTransaction(1);
        player.settle();
        CHECK(player.sees("SPEED-UPS"));
        player.press(SDLK_ESCAPE);
        player.settle();
        CHECK(shown.empty());
    }
}

TEST_CASE("store: its link to fleet repairs leads back to the open dock") {
    Shopper player;
    auto dock = player.open<DockView>();
    player.open<StoreView>();
    player.click("Repair a fleet");
    player.settle();
    // Compares pointers, so it must be the very dock that was opened first, with the store gone,
    // and not a second dock.
    CHECK(ViewController::instance().currentViews() == std::vector<std::shared_ptr<View>>{dock});
}

TEST_CASE("offer: the window closes when its time is over, not when the server repeats the offer") {
    Player player;
    offered("BeginnerOffer");
    player.pass(600);
    // A new object with the same prototype, as if the server had sent the offer again. The open
    // window has to survive this.
    makeOffer("BeginnerOffer");
    player.pass(2000);
    CHECK(player.sees("BUY NOW"));
    // 2000 ms have passed since the offer was repeated, so a jump of 26 hours leads beyond the end
    // of both offers.
    player.clock.advance(26 * HOUR);
    player.pass(2000);
    CHECK_FALSE(player.sees("BUY NOW"));
    // An offer whose prototype isn't known has nothing to show, so its window has to close at
    // once.
    auto unknown = offered("Offer_OfLastYear");
    CHECK(unknown->closing());
}

TEST_CASE("palladium shop: the play platform sells the packages, and the cheapest comes first") {
    for (auto network : {Application::NETWORK_KONGREGATE, Application::NETWORK_FACEBOOK}) {
        FakePage page;
        Shopper player;
        // The application outlives this round, so the old network is kept and put back at the end.
        const auto before = std::exchange(application->NETWORK, network);
        // Prepares the answers of both platforms in each round. The count of calls below then
        // shows which of them was really asked.
        page.answers["CastovarKongregateDriver.purchaseKongregateItems"] = Value::Map{};
        page.answers["Castovar.openFacebookPaywall"] = Value::Map{};
        auto view = player.open<PaywallView>([](auto& view) { view.setUp(PACKAGES); });
        player.pass(20);
        // A smaller y is higher on the screen: the package for 99.5 stands above the one for 500,
        // although it was sent second.
        CHECK(player.find("100 Palladium")->y < player.find("550 Palladium")->y);
        CHECK(player.sees("10% more"));
        player.click("100 Palladium");
        player.click("BUY");
        CHECK(view->closing());
        // Facebook is given the quantity, 100, while Kongregate is given a list of identifiers.
        // The arguments are recorded as a list themselves, hence the double brackets around "a".
        const char* sale = network == Application::NETWORK_FACEBOOK
                               ? "Castovar.openFacebookPaywall[100]"
                               : R"(CastovarKongregateDriver.purchaseKongregateItems[["a"]])";
        CHECK(std::ranges::count(page.calls, sale) == 1);
        application->NETWORK = before;
    }
    Shopper player;
    FakePage page;
    const auto before = std::exchange(application->NETWORK, Application::NETWORK_FACEBOOK);
    page.answers["Castovar.openFacebookPaywall"] = Value::Map{};
    player.open<PaywallView>([](auto& view) {  // the first package is selected, even without a name
        view.setUp(R"({"success": true, "items": [{"price": 5, "quantity": 50}, {"price": 1, "quantity": 10}]})");
    });
    player.click("BUY");
    // 50 is the quantity of the first record as it was sent, although the second one costs less.
    CHECK(std::ranges::count(page.calls, "Castovar.openFacebookPaywall[50]") == 1);
    application->NETWORK = before;
    player.pass(600);

    auto empty = player.open<PaywallView>([](auto& view) { view.setUp(R"({"success": true, "items": []})"); });
    player.pass(20);
    player.click("BUY");
    CHECK(empty->closing());
    // Has to come after the network has been put back, otherwise the call would still be made for
    // Facebook.
    CommonFunctionUtil::popPaywall();  // this platform sells no palladium
    player.pass(600);
    CHECK(player.sees("PALLADIUM"));
    CHECK(player.quiet());
    // An empty text, broken JSON, a list instead of an object, a missing success and a failed one.
    // Each closes the window at once, unlike the valid answer without packages above, which stays
    // open until BUY is clicked.
    for (const char* bad : {"", "{", "[]", R"({"items": []})", R"({"success": false, "items": []})"}) {
        auto view = player.open<PaywallView>([=](auto& view) { view.setUp(bad); });
        CHECK_MESSAGE(view->closing(), bad);
    }
}
