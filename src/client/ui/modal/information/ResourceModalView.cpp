/*
 * One dialog serves three cases, told apart by the fields that the setUp methods leave behind: a
 * purchase with a price, a plain notice with an OK button, and a refund to confirm. One of these
 * methods has to run before init(), which reads the fields once to choose the texts and buttons.
 */
#include "ui/modal/information/ResourceModalView.h"

#include <cmath>

#include "platform/Image.h"
#include "service/language/Localization.h"
#include "ui/kit/ActionComponent.h"
#include "util/StringUtil.h"

void ResourceModalView::setUp(const Resources& missing, int premiumCost, Action onConfirm) {
    _amounts = missing;
    _premiumCost = premiumCost;
    _onConfirm = std::move(onConfirm);
}

void ResourceModalView::setUpMissing(const Resources& missing) {
    _amounts = missing;
    _bodyText = "CodeString.Alert.BuyResources.Wait";
    _actionText.clear();
}

void ResourceModalView::setUpRefund(const Resources& refund, const std::string& action, const std::string& item,
                                    Action onConfirm) {
    _amounts = refund;
    _item = item;
    _isRefund = true;
    _titleText = _actionText = action;
    _onConfirm = std::move(onConfirm);
}

void ResourceModalView::init() {
    constexpr double WIDTH = 175, Y = 226;
    dialog("WindowContextMenuBMD", _titleText, 420, 298);
    auto text = label(Look::BODY.of(14).middle(), {30, 54, 360, 40}, _bodyText);
    // A refund replaces the body text with the item's name and, on the next line, the translated
    // refund text.
    if (_isRefund) text->setPlain(_item + "\n" + Localization::getString("CodeString.BuildRecycle.Refund"));
    addAmounts();
    Action close = [this] { destroy(); };
    if (_actionText.empty()) {
        button(ButtonEnum::BLUE_A, {122.5, Y, WIDTH, 52}, "CodeString.Shared.OkBtn", close);
        return;
    }
    // The callback may be empty. It runs before destroy(), while the member that holds it still
    // exists.
    Action confirm = [this] {
        if (_onConfirm) _onConfirm();
        destroy();
    };
    if (_isRefund) {
        button(ButtonEnum::BLUE_A, {215, Y, WIDTH, 52}, _actionText, confirm);
    } else {
        auto buy = addChild(make<PriceButton>(ButtonEnum::GOLD_A, Rectangle{215, Y, WIDTH, 52}, "RazeduSymbolBMD"));
        buy->show(_actionText, premiumText(_premiumCost));
        buy->action = confirm;
    }
    button(ButtonEnum::RED_A, {30, Y, WIDTH, 52}, "CodeString.Shared.CancelBtn", close);
}

void ResourceModalView::addAmounts() {
    // The symbols must stand in the order of Resources::ALL, because one index picks both the
    // symbol and the amount.
    constexpr const char* SYMBOLS[] = {"LootedResourceCreditsBMD", "LootedResourceAlloyBMD", "LootedResourceEnergyBMD",
                                       "LootedResourceSyntheticsBMD"};
    for (int i = 0; i < 4; ++i) {
        double amount = _amounts.*Resources::ALL[i];
        // Missing amounts are red with a minus, while refunds and zero amounts are green without a
        // sign: a missing 500 is shown as -500.
        bool lacks = !_isRefund && amount > 0;
        auto symbol = image(SYMBOLS[i], {});
        // Two columns by two rows: i = 3 gives x = 222 and, by integer division, row 1, which lies
        // one symbol height plus 10 lower.
        symbol->move(i % 2 ? 222 : 37, 106 + i / 2 * (symbol->height() + 10));
        double edge = 52;
        label(Look::VALUE.of(16).right().in(lacks ? Look::RED : Look::GREEN),
              {symbol->x() + edge, symbol->y(), symbol->width() - edge - 10, symbol->height()})
            ->setPlain((lacks ? "-" : "") + StringUtil::commaFormatNumber(amount));
    }
}
