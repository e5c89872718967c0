/*
 * Shows prices and carries out purchases, from rows of resource amounts to the buttons that start,
 * speed up or cancel a timed action. A click in ActionComponent passes sells() first, then asks
 * _check for the current price, and only then buys, opens the paywall or asks a question, so it
 * doesn't rely on the price last drawn. getResources() and buyRest() lead back to each other while
 * the price rises between question and answer. The state of the instant button also records what
 * refresh() was last told, and isOffered() reads it from there. A running job is polled by a timer
 * that stops when there is no job.
 */
#include "ui/kit/ActionComponent.h"

#include "enum/CurrencyEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "model/player/CurrentUser.h"
#include "model/transaction/TransactionVO.h"
#include "platform/Image.h"
#include "platform/Shape.h"
#include "requirements/RequirementVO.h"
#include "service/language/Localization.h"
#include "ui/alert/ConfirmationView.h"
#include "ui/modal/information/ResourceModalView.h"
#include "ui/modal/store/StoreView.h"
#include "util/CommonFunctionUtil.h"
#include "util/StringUtil.h"

namespace {

constexpr const char* OFFLINE = "CodeString.Shipyard.BtnStatus.Offline";
constexpr const char* PALLADIUM = "RazeduSymbolBMD";

// Whether the purchase can be made instantly for palladium. Without a build time there is nothing to speed up, but a
// price above the depots' capacity can only be paid in palladium.
bool sellsNow(const PurchaseVO& purchase) {
    // A siege outweighs both reasons: with it the result is false even if there is a build time.
    return !purchase.isBarredBySiege && (purchase.seconds > 0 || purchase.costExceedsMaxResources);
}

}  // namespace

std::string premiumText(int price) {
    return price > 0 ? StringUtil::commaFormatNumber(price) : Localization::getString("CodeString.Shared.Free");
}

ResourceComponent::ResourceComponent(const Rectangle& box, int columns, Kind kind) {
    constexpr double ICON = 24, SIGN = 20;
    constexpr struct {
        const char *icon, *currency;
    } ROWS[] = {{"IconCreditBMD", CurrencyEnum::CREDIT},
                {"IconAlloyBMD", CurrencyEnum::ALLOY},
                {"IconEnergyBMD", CurrencyEnum::ENERGY},
                {"IconSynthBMD", CurrencyEnum::SYNTHETIC}};
    move(box.x, box.y);
    image(PanelEnum::CONTAINER_INNER_DARK, {0, 0, box.width, box.height});
    // Four amounts share the height, so a row gets all of it with four columns, half with two and
    // a quarter with one. A box of 216 by 66 with two columns gives cells of 100 by 30.
    double width = (box.width - 16) / columns, height = (box.height - 6) * columns / 4;
    for (const auto& [icon, currency] : ROWS) {
        // Two columns are filled from top to bottom: credits above alloy, energy above synthetics.
        const int i = int(_rows.size()), place = columns == 2 ? i / 2 + i % 2 * 2 : i;
        // The reference is used only within this pass, as the next emplace_back() may move the
        // rows. The index `i` was taken before the row was added.
        Row& row = _rows.emplace_back();
        row.holder = addChild(make<Widget>(), 12 + width * (place % columns), 3 + height * (place / columns));
        row.holder->image(icon, {0, (height - ICON) / 2, 0, 0})->setScale(0.75);
        // A linked row leaves 26 pixels more free behind the amount, for the check mark or the
        // plus button.
        row.amount = row.holder->label(Look::VALUE.left(), {28, 0, width - (kind == LINKED ? SIGN + 38 : 32), height});
        // The check mark and the button stay null in a plain row, and show() relies on that to
        // skip them.
        if (kind == PLAIN) continue;
        // an invisible area: the whole row leads to the store
        row.holder->drawing().fill(0, 0).rectangle(0, 0, width - 8, height);
        row.check = row.holder->image("CheckMarkBMD", {0, (height - 14) / 2, 0, 0});
        row.more = row.holder->button(ButtonEnum::PLUS, {0, (height - SIGN) / 2, 0, 0}, "",
                                      [currency] { showView<StoreView>()->openToResource(currency); });
        row.more->reach(*row.holder);
    }
}

// Rows and Resources::ALL are read with the same index, so the order of ROWS in the constructor
// has to match Resources::ALL.
void ResourceComponent::show(const Resources& costs, const Resources& missing) {
    for (std::size_t i = 0; i < _rows.size(); ++i) {
        const bool lacks = missing.*Resources::ALL[i] > 0;
        const auto& [holder, amount, check, more] = _rows[i];
        amount->setNumber(costs.*Resources::ALL[i]);
        amount->setTextColor(lacks ? Look::RED : Look::GREEN);
        if (!more) continue;
        check->setVisible(!lacks);
        more->setVisible(lacks);
        // Measured after setNumber(), because the mark and the button stand right behind the
        // digits and move with their width.
        const double behind = amount->x() + amount->textWidth() + 8;
        check->setX(behind);
        more->setX(behind);
        // reach() made the whole row clickable. This takes it back for a resource that isn't
        // lacking, so only a shortage leads to the store.
        holder->mouseEnabled = lacks;
    }
}

PriceButton::PriceButton(const std::string& skin, const Rectangle& box, const std::string& symbol)
    : BitmapButton(skin, box), _well(addChild(make<Widget>(), 8, box.height - 25)) {
    bool gold = skin == ButtonEnum::GOLD_A;
    _well->image(gold ? PanelEnum::INPUT_BOX_GOLD : PanelEnum::INPUT_BOX_BLUE, {0, 0, box.width - 16, 18});
    if (!symbol.empty()) _well->image(symbol, {4, 0, 0, 0})->setScale(0.75);
    // The margin is the same on both sides although the symbol is only on the left, so the price's
    // room stays in the middle of the field. A button 136 wide has a field of 120, of which 76
    // remain beside a symbol.
    double side = symbol.empty() ? 4 : 22;
    _price =
        _well->label(Look::VALUE.in(gold ? Look::GOLD : Look::VALUE.color), {side, 0, box.width - 16 - 2 * side, 18});
}

void PriceButton::show(const std::string& key, const std::string& price) {
    constexpr double WELL = 22;
    // Has to be set before setKey(), which sizes the label from it. With a picture 55 high and a
    // price, 33 remain for the label.
    _labelHeight = _image->extent().height - (price.empty() ? 0 : WELL);
    setKey(key);
    _price->setPlain(price);
    _well->setVisible(!price.empty());
}

void PriceButton::sell(const std::string& key, int price, Action buy) {
    show(key, premiumText(price));
    // The price is fixed here but the wallet is read at the click. A changed price therefore needs
    // another call of sell(), a changed balance doesn't.
    action = [price, buy = std::move(buy)] {
        unsigned(price) <= currentUser().wallet.premium() ? buy() : CommonFunctionUtil::popPaywall();
    };
}

ActionComponent::ActionComponent(Point place, const std::string& timed, const std::string& instant,
                                 std::function<PurchaseVO()> check, Buy buy)
    : _timed(timed), _instant(instant), _check(std::move(check)), _buy(std::move(buy)) {
    move(place);
    constexpr Rectangle TIMED{0, 0, 126, 55};
    _timedButton = addChild(make<PriceButton>(ButtonEnum::BLUE_A, TIMED));
    // Lies exactly on the timed button. refresh() shows one of the two and hides the other.
    _resourcesButton = addChild(make<PriceButton>(ButtonEnum::GOLD_A, TIMED));
    _instantButton = addChild(make<PriceButton>(ButtonEnum::GOLD_A, Rectangle{136, 0, 136, 55}, PALLADIUM));
    _timedButton->name = _resourcesButton->name = "Order";  // the tutorial points at whichever of the two is visible
    // Wraps a handler so that sells() is asked at the moment of the click. `act` is captured by
    // copy, as the parameter is gone when the button is pressed.
    auto ifSold = [this](void (ActionComponent::*act)()) {
        return [=, this] {
            if (sells()) (this->*act)();
        };
    };
    _timedButton->action = ifSold(&ActionComponent::buyTimed);
    _resourcesButton->action = ifSold(&ActionComponent::getResources);
    _instantButton->action = ifSold(&ActionComponent::buyInstant);
}

bool tellTooDear(const PurchaseVO& purchase) {
    if (purchase.costExceedsMaxResources)
        showView<ConfirmationView>([](auto& view) {
            view.setup("CodeString.Alert.BuyResources.Title", "CodeString.ResearchInformation.UnderMaxResource");
        });
    return purchase.costExceedsMaxResources;
}

// False once the window has closed, or the action has begun.
bool ActionComponent::isOffered() const {
    // refresh() enables the instant button exactly when a purchase is possible, even while that
    // button is hidden, so its state stands for the last argument.
    return onDisplay() && visible() && _instantButton->enabled();
}

// Whether a purchase is possible now. Checked at each click and after the question about missing resources.
bool ActionComponent::sells() {
    // `busy` may be unset, and calling an empty std::function would throw. It is asked last, so
    // not at all once the offer has ended.
    return isOffered() && (!busy || !busy());
}

void ActionComponent::buyTimed() {
    const PurchaseVO purchase = _check();
    if (tellTooDear(purchase)) return;
    // If resources have run short since the last refresh, nothing is bought; the redraw puts the
    // resources button in this one's place.
    purchase.canPurchase ? _buy(PurchaseTypeEnum::NORMAL) : refresh(true);
}

void ActionComponent::buyInstant() {
    const PurchaseVO purchase = _check();
    // The instant offer may have ended since it was drawn, for example through a siege. The redraw
    // then hides the button.
    if (!sellsNow(purchase)) return refresh(true);
    // A price equal to the balance can still be paid.
    const bool affordable = unsigned(purchase.premium) <= currentUser().wallet.premium();
    affordable ? _buy(PurchaseTypeEnum::INSTANT) : CommonFunctionUtil::popPaywall();
}

// Three outcomes: nothing is missing any more, so the normal button returns; the missing resources
// can't be paid with palladium, so the paywall opens; otherwise the player is asked.
void ActionComponent::getResources() {
    PurchaseVO purchase = _check();
    if (purchase.canPurchase) return refresh(true);
    if (!purchase.canPurchaseResourcesWithPremium) return CommonFunctionUtil::popPaywall(purchase.missing);
    showView<ResourceModalView>([&](auto& view) {
        // The answer comes later, so the inner action keeps its own copy of the purchase and
        // passes on the price that the player was told.
        view.setUp(purchase.missing, purchase.resourcePremiumCost,
                   whileAlive(this, [=, this] { buyRest(purchase.resourcePremiumCost); }));
        view.stayOpenWhile(whileAlive(this, [this] { return isOffered(); }));
    });
}

// Prices may have changed while the question was open. If the new price is higher than `toldPrice`, the player is asked
// again.
void ActionComponent::buyRest(int toldPrice) {
    if (!sells()) return;
    const PurchaseVO purchase = _check();
    // If 120 was told, a new price of 100 is bought at once, while 130 goes back to
    // getResources(), which asks again with 130. That call also handles the case that nothing is
    // missing any more.
    const bool holds = purchase.canPurchaseResourcesWithPremium && purchase.resourcePremiumCost <= toldPrice;
    holds ? _buy(PurchaseTypeEnum::GET_RESOURCES) : getResources();
}

void ActionComponent::refresh(bool possible) {
    // Without a possible purchase _check isn't called, and the timed and instant buttons both
    // appear disabled with the offline text.
    PurchaseVO purchase = possible ? _check() : PurchaseVO();
    // A price above the depots' capacity keeps the timed button, so that a click on it reaches
    // tellTooDear() and explains the obstacle.
    bool pays = !possible || purchase.canPurchase || purchase.costExceedsMaxResources;
    _timedButton->setVisible(pays);
    _resourcesButton->setVisible(!pays);
    _instantButton->setVisible(!possible || sellsNow(purchase));
    // Must be set even if the button was just hidden, since isOffered() reads it.
    _instantButton->setEnabled(possible);
    _timedButton->setEnabled(possible);
    std::string time = possible ? StringUtil::getBuildTime(purchase.seconds) : "";
    _timedButton->show(possible ? _timed : OFFLINE, time);
    _resourcesButton->show("CodeString.Shared.GetResources", time);
    _instantButton->show(possible ? _instant : OFFLINE, possible ? premiumText(purchase.premium) : "");
}

BlueprintActionComponent::BlueprintActionComponent(Point place, const std::string& onePart, const std::string& allParts,
                                                   Action buyOne, Action buyAll)
    : _onePart(onePart), _allParts(allParts), _buyOne(std::move(buyOne)), _buyAll(std::move(buyAll)) {
    move(place);
    _one = addChild(make<PriceButton>(ButtonEnum::GOLD_A, Rectangle{0, 0, 136, 55}, PALLADIUM));
    _all = addChild(make<PriceButton>(ButtonEnum::GOLD_A, Rectangle{146, 0, 136, 55}, PALLADIUM));
}

// Gives the buttons their texts and actions, which the constructor leaves out. It has to be called
// before they are of use, and again whenever a price changes.
void BlueprintActionComponent::show(int priceOfOne, int priceOfAll) {
    _one->sell(_onePart, priceOfOne, _buyOne);
    _all->sell(_allParts, priceOfAll, _buyAll);
}

void askToComplete(int price, const RequirementVO& research, const Action& buy, const Condition& lasts) {
    std::string question = Localization::getStringWithTokens("CodeString.GameOfChance.CompleteBody",
                                                             {{"[[Number.Price]]", premiumText(price)}});
    std::string lacks;
    // Collects one line for each requirement that is unmet and meant to be shown. Blueprint
    // requirements are left out, as the parts are what is being bought. If none remain, the
    // question ends after the price.
    for (const Requirement& one : research.requirements)
        if (!one.isMet && one.showIfMet() && one.kind != RequirementEnum::BLUEPRINT) lacks += "<br/>" + one.toHtml();
    if (!lacks.empty()) question += "<br/>" + Localization::getString("CodeString.GameOfChance.StillNeeded") + lacks;
    showView<ConfirmationView>([&](auto& view) {
        view.setup("CodeString.Dialogue.Complete", question,
                   {{"CodeString.Shared.YesBtn", buy, ButtonEnum::GREEN_A}, {"CodeString.Shared.NoBtn"}});
        view.stayOpenWhile(lasts);
    });
}

bool speedUp(const TransactionPtr& work) {
    // The work is looked up again by its token, so the store gets the model's running transaction
    // and not the one passed in.
    auto running = work ? TransactionModel::instance().running(work->token) : nullptr;
    if (running) showView<StoreView>()->openTo(*running);
    return running != nullptr;
}

ActionInProgressComponent::ActionInProgressComponent(Point place, std::function<TransactionPtr()> job, Action cancel,
                                                     Action speedUp)
    : _job(std::move(job)) {
    move(place);
    _speedUp = button(ButtonEnum::GOLD_A, {0, 0, 126, 55}, "CodeString.Shared.SpeedUp", std::move(speedUp));
    _speedUp->name = "SpeedUp";
    _cancel = button(ButtonEnum::RED_A, {136, 26, 136, 29}, "CodeString.Shared.CancelBtn", std::move(cancel));
    image(PanelEnum::INPUT_BOX_BLUE, {136, 0, 136, 22});
    _left = label(Look::VALUE, {140, 0, 128, 22});
    _timer->tick.add(on<&ActionInProgressComponent::refresh>(this));
    // Comes last because it uses the label and both buttons. It also starts the timer if there is
    // a job already.
    refresh();
}

void ActionInProgressComponent::refresh() {
    TransactionPtr job = _job();
    setVisible(job != nullptr);
    // Without a job the timer stops, so a later job isn't noticed by itself: refresh() has to be
    // called from outside.
    job ? _timer->start() : _timer->stop();
    const double left = job ? job->timeRemainingMS() : 0;
    const bool awaited = !job || left < 0 || job->state == StarbaseTransactionStateEnum::CANCELLED;
    // Time left sets this, and it stays true when the time reaches 0. A negative time, a
    // cancellation or a missing job clears it. A job first seen with 0 left doesn't count as
    // having run.
    _ran = !awaited && (_ran || left > 0);
    if (!job) return;
    left < 0 ? _left->setKey("CodeString.Shared.Pending") : _left->setBuildTime(left / 1000);
    _cancel->setEnabled(left > 0);
    _speedUp->setEnabled(left > 0);
}
