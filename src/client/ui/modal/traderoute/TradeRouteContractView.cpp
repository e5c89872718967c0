/*
 * Shows the contract of a trade route, or lets the player set its terms and offer them to the
 * corporation. The window works on its own clone of the route when negotiating, and both the
 * contract and _negotiating must be set before init(), which builds the widgets from them. Each
 * change of a slider or of the kind runs refresh(), which reads the sliders, saves the draft and
 * shows the yield. propose() sends the terms, and answer() gets the reply, perhaps after the
 * window has closed. The drafts are stored outside the view and so outlive it.
 */
#include "ui/modal/traderoute/TradeRouteContractView.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <tuple>

#include "base/PerClient.h"
#include "enum/CurrencyEnum.h"
#include "enum/ToastEnum.h"
#include "model/RecordList.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/Constant.h"
#include "model/starbase/TradeRouteVO.h"
#include "platform/Image.h"
#include "service/language/Localization.h"
#include "ui/kit/Amounts.h"
#include "ui/kit/PullDown.h"
#include "ui/kit/Slider.h"
#include "ui/modal/traderoute/TradeRouteDialogView.h"
#include "util/TradeRouteUtil.h"

namespace {

// The two columns begin at x = 40 and x = 470, and their rows at y = 196, 262 and 328. The list of
// kinds takes row 0 on the left, so the sliders there begin with row 1.
constexpr double LEFT = 40, RIGHT = 470, COLUMN = 390, ROW = 66, TOP = 196, BAR = 300;

Slider::Text in(const char* key, const char* token, int scale = 1) {
    // A value of 0.29 with a scale of 100 gives "29". Without the rounding it would be 28, as the
    // product is slightly below 29 in floating point.
    return [=](double value) {
        return Localization::getStringWithTokens(key, {{token, std::to_string(int(std::round(value * scale)))}});
    };
}

struct Draft {
    PrototypeVOPtr kind;
    TradeRouteUtil::Terms terms;
};

// Identifies a negotiation. The beginning of the last contract is part of it, so that a draft isn't used any more once
// another contract has been signed.
using Negotiation = std::tuple<std::string, std::string, unsigned>;

// The key is computed from the route in negotiate() and from its clone later. Both must agree in
// these three values, or the draft wouldn't be found again.
Negotiation negotiationOf(const TradeRouteVO& route) {
    return {route.baseID, route.corporation(), route.began};
}

// The terms that the player has set in negotiations. They are kept if he is led away, for example into a battle, and
// forgotten when he closes the window himself.
PerClient<std::map<Negotiation, Draft>> drafts;

}  // namespace

void TradeRouteContractView::negotiate(const TradeRouteVO& route, PrototypeVOPtr usual) {
    _negotiating = true;
    contract = route.clone();
    // A draft comes first, then the terms of the route itself, which the clone already has. Only a
    // route without a kind of contract starts with the usual kind and unset terms.
    if (auto draft = drafts->find(negotiationOf(route)); draft != drafts->end()) {
        const auto& [kind, terms] = draft->second;
        contract->setContractPrototype(kind);
        contract->productivity = terms.productivity;
        contract->payout = terms.payout;
        contract->duration = terms.duration;
        contract->frequency = terms.frequency;
        contract->security = terms.security;
        return;
    }
    if (route.contractPrototype()) return;
    contract->setContractPrototype(std::move(usual));
    contract->productivity = contract->payout = contract->duration = contract->frequency = contract->security =
        TradeRouteVO::UNSET;
}

void TradeRouteContractView::init() {
    dialog("TradeRouteNegotiationBGBMD", _negotiating ? "CodeString.TradeRouteContract.Title.Negotiation"
                                                      : "CodeString.TradeRouteContract.Title.Active");
    _agent = _presenter->getAgent(contract->contractGroup(), contract->reputation);
    if (_agent) addAgent();
    image(PanelEnum::CONTAINER_INNER_DARK, {LEFT, 408, RIGHT + COLUMN - LEFT, 50});
    const Look look = Look::VALUE.left().of(14);
    _yield = addChild(make<Amounts>(Rectangle{LEFT + 12, 408, 648, 50}, 4, "TradeRoute", look));
    addStar(LEFT + 660, 419);
    _reputationGain = label(look, {LEFT + 696, 408, 122, 50});
    if (_negotiating) addOffers();
    addTerms();
    addKinds();
    // Must be set before the first refresh(), which returns at once if the contract's end differs
    // from it.
    _end = contract->end;
    refresh();
    everySecond(on<&TradeRouteContractView::refresh>(this));  // incomes change, and each delivery raises the reputation
}

void TradeRouteContractView::addAgent() {
    const AssetVO& agent = assetOf(*_agent);
    portrait({LEFT, 62, 104, 104}, agent.mediumImage);
    label(Look::H4.left().in(Look::GOLD), {160, 60, 400, 28}, agent.visibleName);
    label(Look::BODY.of(14).in(Look::BRIGHT), {160, 90, 700, 46}, lineOf(*_presenter, *_agent, "contractGroup"));
    // The bar lies on the star's widget to share its tooltip. Without an agent it isn't created,
    // which is why refresh() checks _reputationBar.
    auto star = addStar(160, 138);
    star->image("ViewContractRepBGBMD", {38, 4, 0, 0});
    _reputationBar = star->image("ViewContractRepBarBMD", {40, 6, 0, 0});
}

// Adds the symbol of reputation. Pictures that are added to the returned widget show its tooltip, too.
std::shared_ptr<Widget> TradeRouteContractView::addStar(double x, double y) {
    auto star = addChild(make<Widget>(), x, y);
    star->image("TradeRouteReputationBMD", {});
    tooltip(*star, [] { return Localization::getString("CodeString.TradeRouteContract.ReputationHint"); });
    return star;
}

void TradeRouteContractView::addTerms() {
    const auto percent = in("CodeString.Shared.Percent", "[[Number.PercentValue]]", 100);
    const auto hours = in("CodeString.Shared.Time.Hours", "[[Number.Hours]]");
    const auto minutes = in("CodeString.Shared.Time.Minutes", "[[Number.Minutes]]");
    // In a negotiation, the slider names the round that fits the duration, not its own position.
    // For an active contract the agreed value is shown as it is.
    const Slider::Text round = [=, this](double wish) {
        return minutes(_negotiating ? TradeRouteUtil::fittingRound(contract->duration, std::round(wish)) : wish);
    };
    const struct {
        double TradeRouteVO::*value;
        const char* name;
        double x;
        int row;
        const Slider::Text& text;
        double steps;
    } terms[] = {{&TradeRouteVO::productivity, "Productivity", LEFT, 1, percent, 100},
                 {&TradeRouteVO::payout, "Payout", LEFT, 2, percent, 100},
                 {&TradeRouteVO::duration, "Duration", RIGHT, 0, hours, 1},
                 {&TradeRouteVO::frequency, "Frequency", RIGHT, 1, round, 1},
                 {&TradeRouteVO::security, "Security", RIGHT, 2, percent, 100}};
    // The name of a term forms its text key and its constants: "Payout" leads to
    // contractPayoutMin, contractPayoutMax and contractPayoutDefault. A new term therefore needs
    // all of these. The steps count the positions per unit: 100 for percentages, 1 for whole hours
    // or minutes.
    for (auto& term : terms) {
        const std::string constants = std::string("contract") + term.name;
        auto slider = addChild(make<Slider>(Rectangle{term.x, TOP + term.row * ROW, COLUMN, 0},
                                            std::string("CodeString.TradeRouteContract.") + term.name,
                                            constant(constants + "Min"), constant(constants + "Max"), term.text,
                                            [this] { refresh(); }));
        const double agreed = (*contract).*term.value;
        // NaN stands for a term without an agreed value. It has to be tested with isnan, as NaN
        // doesn't even equal itself.
        slider->setValue(std::isnan(agreed) ? constant(constants + "Default") : agreed);
        slider->setEnabled(_negotiating);
        _terms.push_back({term.value, slider, term.steps});
    }
}

void TradeRouteContractView::addKinds() {
    const PrototypeList kinds = _presenter->getContractsFromFaction(contract->contractGroup());
    std::vector<std::string> names;
    for (auto& kind : kinds) names.push_back(assetOf(*kind).visibleName);
    label(Look::H5.left(), {LEFT, TOP, COLUMN, 20}, "CodeString.TradeRouteContract.Distribution");
    // The action copies the kinds, so that the index from the list still fits them after this
    // function has returned. If the contract's kind isn't among them, -1 is passed as the
    // selection.
    auto list = addChild(make<PullDown>(Rectangle{LEFT, TOP + 20, COLUMN, 30}, [=, this](int i) {
        contract->setContractPrototype(kinds[std::size_t(i)]);
        refresh();
    }));
    const auto kind = std::ranges::find(kinds, contract->contractPrototype());
    list->show(names, kind == kinds.end() ? -1 : int(kind - kinds.begin()));
    list->setEnabled(_negotiating);
}

void TradeRouteContractView::addOffers() {
    auto words = label(Look::VALUE.right().of(15), {LEFT + 130, 492, 290, 46});
    auto gift = button("ViewContractBribeBtn", {510, 492, 0, 0}, "CodeString.TradeRouteContract.BuyoutBtn",
                       [this] { propose(true); });
    _offers = {button("ViewContractProposeBtn", {690, 492, 0, 0}, "CodeString.TradeRouteContract.ProposeBtn",
                      [this] { propose(false); })};
    const double standing = contract->reputation;
    // The gift is offered only if it raises the patience. In that case its button must be the last
    // of _offers, because refresh() treats back() as the gift whenever _giftLabel is set.
    // Otherwise it stays out of _offers, or refresh() would enable it again.
    if (TradeRouteUtil::patience(standing, true) > TradeRouteUtil::patience(standing)) {
        _giftLabel = words;
        image("IconCreditBMD", {LEFT + 430, 500, 0, 0});
        _offers.push_back(gift);
    } else {
        words->setKey("CodeString.TradeRouteContract.NoBribe");
        gift->setEnabled(false);
    }
}

// Computes the yield of the present terms. If the contract has ended or was replaced by another one, the old numbers
// stay. If the game's data don't have its kind, the yield is unknown.
void TradeRouteContractView::refresh() {
    if (contract->end != _end) return;
    const double known = std::clamp(contract->reputation / constant("contractRepReq_Legendary"), 0.0, 1.0);
    // Crops the picture of the bar: half of the reputation required for contractRepReq_Legendary
    // shows 150 of 300 pixels, and anything above the requirement shows the full 300.
    if (_reputationBar) _reputationBar->setScrollRect(Rectangle{0, 0, std::round(BAR * known), 18});
    if (!contract->contractPrototype()) return;
    if (_negotiating) {
        for (auto& [value, slider, steps] : _terms)
            // as precise as in the server's answer
            (*contract).*value = float(std::round(slider->value() * steps) / steps);
        // Follows the loop because it needs the new duration, and precedes the terms below, so
        // that the yield, the draft and the offer have the same round.
        contract->frequency = TradeRouteUtil::fittingRound(contract->duration, contract->frequency);
        // updates the texts: the length of a round depends on the duration
        for (auto& term : _terms) term.slider->setValue(term.slider->value());
    }
    const TradeRouteUtil::Terms terms{.productivity = contract->productivity,
                                      .payout = contract->payout,
                                      .duration = contract->duration,
                                      .frequency = contract->frequency,
                                      .security = contract->security};
    // Saved at each refresh, so nothing has to be done when the window goes for another reason
    // than onClose().
    if (_negotiating) (*drafts)[negotiationOf(*contract)] = {contract->contractPrototype(), terms};
    const IPrototype& kind = *contract->contractPrototype();
    const double credits = _presenter->tradeRouteCreditIncome(), goods = _presenter->tradeRouteResourceIncome();
    auto show = [](Label& label, double amount) {
        label.setKey("CodeString.Shared.PerHr", {{"[[Number.ValuePerHr]]", std::to_string(int(amount))}});
    };
    const Resources yield = TradeRouteUtil::delivery(kind, credits, goods, terms);
    for (std::size_t i = 0; i < std::size(Resources::ALL); ++i) show((*_yield)[i], yield.*Resources::ALL[i]);
    show(*_reputationGain, TradeRouteUtil::reputation(kind, goods, terms));
    // _giftPrice changes together with its label, so propose() can take it for the price that the
    // player has seen.
    _giftPrice = TradeRouteUtil::priceOfGift(unsigned(credits));
    if (_giftLabel)
        _giftLabel->setKey("CodeString.TradeRouteContract.CurrentBribe",
                           {{"[[Number.CurrentBribeValue]]", std::to_string(_giftPrice)}});
    // All offers are blocked while an answer is awaited. The gift also depends on the credits, so
    // its state is set again below.
    for (auto& offer : _offers) offer->setEnabled(!_waiting);
    if (!_giftLabel) return;
    _giftLabel->setTextColor(canPayGift() ? Look::VALUE.color : Look::RED);
    _offers.back()->setEnabled(!_waiting && canPayGift());
}

bool TradeRouteContractView::canPayGift() const {
    return _presenter->getResourceCount(CurrencyEnum::CREDIT) >= unsigned(_giftPrice);
}

// Sends the terms to the corporation. If the corporation has signed a contract meanwhile, closes the window instead. If
// the gift now costs more than was shown, only shows the new price.
void TradeRouteContractView::propose(bool bought) {
    for (const auto& route : _presenter->tradeRoutes())
        if (route->end && route->corporation() == contract->corporation()) return onClose();
    if (bought && TradeRouteUtil::priceOfGift(_presenter->tradeRouteCreditIncome()) > _giftPrice) return refresh();
    _waiting = true;
    refresh();
    // The callback holds a reference to the view, so that it still exists when the answer comes
    // after the window was closed. answer() then checks closing().
    _presenter->negotiate(*contract, bought, [=, this, kept = shared(*this)](bool signs) { answer(signs, bought); });
}

// Shows the agent's reply, and closes the window if he signs. If a gift was refused because the player lacks the
// credits, shows a notice instead. If the window has been closed meanwhile, a notice shows the agent's refusal.
void TradeRouteContractView::answer(bool signs, bool bought) {
    if (closing() && signs) return;
    _waiting = false;
    // Left out for a closed window, since refresh() would save the draft again that onClose() has
    // erased.
    if (!closing()) refresh();
    if (!signs && bought && !canPayGift()) return showToast(ToastEnum::WRONG, nullptr, {"CodeString.Refusal.too dear"});
    // Without an agent there are no words and no dialog, but a signature still closes the window
    // below.
    const std::string words =
        _agent ? lineOf(*_presenter, *_agent, signs ? "acceptGroup" : "rejectGroup", Line::ANY) : "";
    if (!words.empty() && closing())
        showToast(ToastEnum::WRONG, nullptr, {words});
    else if (!words.empty())
        showView<TradeRouteDialogView>([&](auto& view) { view.setUpDialog(view.AGENT, _agent, words); });
    // A signature for a closed window has returned at the top, so onClose() isn't run a second
    // time here.
    if (signs) onClose();
}

void TradeRouteContractView::onClose() {
    // Erasing the draft is what sets this apart from a mere destroy(): the next negotiation starts
    // from the route's own terms or the defaults.
    drafts->erase(negotiationOf(*contract));
    destroy();
}
