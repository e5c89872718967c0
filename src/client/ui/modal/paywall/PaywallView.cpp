/*
 * Lists the packages that the platform sells and starts the purchase of the chosen one. setUp only
 * stores the answer; init parses it, sorts the packages by price and adds a row for each. The
 * index of a row is the same in _packages and _boxes, and choose and buy rely on that, so the
 * order must not change once the rows exist.
 */
#include "ui/modal/paywall/PaywallView.h"

#include <algorithm>

#include "Application.h"
#include "base/Log.h"
#include "event/PaywallEvent.h"
#include "platform/Image.h"
#include "service/facebook/FacebookAPI.h"
#include "service/kongregate/KongregateAPI.h"
#include "ui/kit/ChoiceList.h"
#include "ui/kit/ScrollList.h"

namespace {

const Logger theLog("PaywallView");
constexpr double WIDTH = 612, WINDOW = WIDTH + 36, STEP = 59, TOP = 64;

// Returns a line of a package's description, counted from 0. Line 0 isn't shown anywhere.
std::string lineOf(const std::string& description, int number) {
    std::size_t at = 0;
    for (int i = 0; i < number; ++i) {
        at = description.find("\r\n", at);
        if (at == description.npos) return "";
        at += 2;
    }
    return description.substr(at, description.find("\r\n", at) - at);
}

}  // namespace

void PaywallView::inject(Context& context) {
    PresentedView::inject(context);
    context.fill(_facebook, _kongregate);
}

void PaywallView::setUp(const std::string& packages) {
    theLog.info("setUp - Paywall string = {0}", packages);
    _text = packages;
}

void PaywallView::init() {
    Value all;
    try {
        all = Value::parse(_text);
    } catch (const std::exception& error) {
        // No return is needed here: `all` is still empty, so the check of "success" closes the
        // window.
        theLog.warn("The packages can't be read: {}", error.what());
    }
    if (!all["success"].is(Value::BOOL) || !all["success"]) return destroy();
    _packages = all["items"].list();
    constexpr double LEAST_HEIGHT = 134;  // of a window's frame
    constexpr std::size_t MOST_SEEN = 6;
    // One package would need 59, so the least height of 134 applies. Four need 236; nine get the
    // room of six, 354, and scroll.
    const double height = std::max(LEAST_HEIGHT, double(std::min(_packages.size(), MOST_SEEN)) * STEP);
    window("CodeString.PaywallView.Title", WINDOW, height + 86);
    _area = addChild(make<ScrollArea>(Rectangle{25, TOP, WIDTH + 12, height - 5}, STEP));
    _rows = _area->content().addChild(make<ChoiceList>([this](int row) { choose(row); }));
    button(ButtonEnum::GOLD_A, {(WINDOW - 180) / 2, TOP + height + 8, 180, 46}, "CodeString.PaywallView.BuyBtn",
           [this] { buy(); });
    // An empty list leaves the window open without rows. buy then finds no package at index 0 and
    // just closes it.
    if (_packages.empty()) return;
    auto price = [](const Value& one) { return one["price"].integer(); };
    // Must be counted before sorting, while the first package is still in front. With prices 50,
    // 20, 100, 50 one is cheaper, so the first package ends up at index 1; the stable sort keeps
    // it ahead of the other 50.
    const auto cheaper = std::ranges::count_if(
        _packages, [&, first = price(_packages.front())](const Value& one) { return price(one) < first; });
    std::ranges::stable_sort(_packages, {}, price);
    for (const Value& package : _packages) addPackage(package);
    _area->setHeight(double(_packages.size()) * STEP - 5);
    choose(int(cheaper));  // the package that the platform has listed first
}

void PaywallView::addPackage(const Value& package) {
    // The number of boxes so far gives the row's place, so this row's box may be added only
    // afterwards.
    auto row = _rows->add(ButtonEnum::FRAME_BLUE, {0, double(_boxes.size()) * STEP, WIDTH, STEP - 5});
    auto box = row->button(ButtonEnum::CHECKBOX, {14, 18, 0, 0}, "", {});
    box->mouseEnabled = false;
    _boxes.push_back(box);
    row->image("RazeduSymbolBMD", {46, 15, 0, 0});
    row->label(Look::H4.left().in(Look::GOLD), {80, 0, 170, STEP - 5})->setPlain(package["name"].text());
    if (!package["price"].is(Value::ABSENT))
        row->label(Look::H5, {254, 0, 110, STEP - 5})
            ->setKey("CodeString.PaywallView.Kreds", {{"[[Number.KredAmount]]", package["price"].text()}});
    const std::string& description = package["description"].text();
    const std::string more = lineOf(description, 2);
    // A single line sits in the middle of the row at 16; with a second line at 27, it moves up to
    // 6.
    row->label(Look::VALUE.left(), {372, more.empty() ? 16.0 : 6, 236, 22})->setPlain(lineOf(description, 1));
    row->label(Look::VALUE.left().in(Look::GREEN), {372, 27, 236, 22})->setPlain(more);
}

void PaywallView::choose(int row) {
    _chosen = std::size_t(row);
    _rows->show(row);
    for (std::size_t i = 0; i < _boxes.size(); ++i) _boxes[i]->setSelected(i == _chosen);
}

// The platform reports the purchase long after this window has closed. Then the event asks the server to check the
// payment.
void PaywallView::buy() {
    // Captures the presenter and not the window, which is destroyed at the end of buy, before the
    // purchase is reported.
    auto bought = [presenter = _presenter](const Value&) {
        theLog.info("onPurchaseResult - Purchase success");
        PaywallEvent event(PaywallEvent::BUY_ITEM);
        presenter->dispatch(event);
    };
    if (_chosen < _packages.size()) {
        const Value& package = _packages[_chosen];
        const std::string& id = package["identifier"].text();
        theLog.info("onBuyClicked - Attempt to purchase {0}", id);
        // Facebook is asked for a quantity of currency, Kongregate for an item by its identifier.
        // On any other network nothing is bought and the window closes.
        if (application->NETWORK == Application::NETWORK_FACEBOOK)
            _facebook->purchaseCurrency(package["quantity"].integer(), bought);
        if (application->NETWORK == Application::NETWORK_KONGREGATE) _kongregate->purchaseItems({id}, bought);
    }
    destroy();
}
