/*
 * Shows one special offer: what it adds to a purchase, how long it lasts and a button that leads
 * to the paywall. init picks the offer, looks up its prototype and has the rows worked out before
 * it opens the window, because their number decides the window's height and the place of the parts
 * below the list. The list then asks rowOf for a widget for each row it is told to show. A timer
 * calls tick, which updates the remaining time and closes the window once the offer has ended.
 */
#include "ui/modal/offers/OfferView.h"

#include <algorithm>

#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Image.h"
#include "ui/kit/ScrollList.h"
#include "util/CommonFunctionUtil.h"

namespace {

constexpr double LEFT = 356, WIDTH = 430, ROWS = 226, STEP = 80;
constexpr std::size_t LEAST_ROOM = 2, MOST_SEEN = 5;  // rows that have room without scrolling, at least and at most

// Returns the picture and the texts of an offer's item; null if the game's data no longer have the item.
std::shared_ptr<AssetVO> assetOfItem(const IPrototype& item) {
    const PrototypeModel& prototypes = PrototypeModel::instance();
    const std::string& kind = item.getUnsafeValue("itemType").text();
    const std::string& name = item.getUnsafeValue("itemName").text();
    const bool thing = kind == "Blueprint" || kind == "Ship";
    // Only blueprints and ships are checked against the prototypes. An item of another kind counts
    // as known, and its name is then the key of its picture and texts instead of uiAsset.
    const bool known =
        !thing || (kind == "Blueprint" ? prototypes.getBlueprintPrototype(name) : prototypes.getPrototypeByName(name));
    return known ? AssetModel::instance().getEntityData(thing ? item.uiAsset() : name) : nullptr;
}

}  // namespace

void OfferView::init() {
    const auto& offers = currentUser().offers();
    // An offer set by the caller takes precedence. With neither that nor an offer of the player's,
    // the record stays null and the window closes before anything is drawn.
    if (!offer && !offers.empty()) offer = offers.front();
    auto record = offer ? PrototypeModel::instance().getOfferPrototypeByName(offer->offerPrototype) : nullptr;
    if (!record) return destroy();
    const auto rows = this->rows(*record);
    // One row still gets the room of two: 2 * 80 = 160, so foot is 226 + 160 + 4 = 390. Eight rows
    // get the room of five, 400, and the rest must be scrolled to.
    const double height = double(std::clamp(rows.size(), LEAST_ROOM, MOST_SEEN)) * STEP, foot = ROWS + height + 4;
    const AssetVO& asset = assetOf(*record);
    window(asset.visibleName, 796, foot + 33);
    image("RerudaBMD", {14, foot - 356, 0, 0});
    image("GoldPlateBMD", {LEFT - 15, 62, 0, 0});
    label(Look::H1.in(Look::GOLD), {LEFT, 124, WIDTH, 38}, "CodeString.OfferWindow.Bonus");
    const int least = record->getUnsafeValue("minPalladiumPurchasedReq").integer();
    label(Look::BODY.of(13).middle(), {LEFT, 168, WIDTH, 54})
        ->setKey(asset.descriptionText,
                 least > 0 ? Label::Tokens{{"[[Number.MinPurchase]]", std::to_string(least)}} : Label::Tokens());
    // The callback keeps its own copy of the rows, since the local vector is gone once init
    // returns.
    addChild(make<ScrollList>(Rectangle{LEFT, ROWS, WIDTH + 12, height}, STEP))->show(int(rows.size()), [rows](int i) {
        return rowOf(rows[std::size_t(i)]);
    });
    image(PanelEnum::CONTAINER_DOUBLE_NOTCHED_ARROWS, {LEFT, foot, 240, 61});
    label(Look::H5, {LEFT + 8, foot + 6, 224, 22}, "CodeString.OfferWindow.TimeText");
    _left = label(Look::H3.in(0xECFFFF), {LEFT + 8, foot + 27, 224, 28});
    button(ButtonEnum::GOLD_A, {LEFT + 250, foot + 4, 180, 54}, "CodeString.OfferWindow.BuyNow", [this] {
        CommonFunctionUtil::popPaywall();
        destroy();
    });
    everySecond(on<&OfferView::tick>(this));
    // Fills in the time without waiting for the timer. It comes last because tick writes to _left
    // and destroys the window if the offer is already over.
    tick();
}

std::vector<OfferView::Row> OfferView::rows(const IPrototype& record) const {
    constexpr const char* PALLADIUM = "Palladium_50x50.png";
    constexpr int PERCENT_A_PIECE = 10;
    const int amount = record.getUnsafeValue("palladium").integer(),
              more = record.getUnsafeValue("bonusPalladiumPct").integer();
    std::vector<Row> rows;
    // The percentage is worked out at 10 for each piece: an amount of 25 is shown as 250 percent.
    if (amount > 0)
        rows.push_back({PALLADIUM,
                        "CodeString.OfferWindow.BonusPalladiumTitle",
                        "CodeString.OfferWindow.BonusPalladiumBody",
                        {{"[[Number.BonusPalladium]]", std::to_string(amount)},
                         {"[[Number.BonusPercent]]", std::to_string(amount * PERCENT_A_PIECE)}}});
    if (more > 0)
        rows.push_back({PALLADIUM,
                        "CodeString.OfferWindow.PercentBonusPalladiumTitle",
                        "CodeString.OfferWindow.PercentBonusPalladiumBody",
                        {{"[[Number.BonusPercent]]", std::to_string(more)}}});
    // Items that assetOfItem doesn't find are left out, so the result can have fewer rows than the
    // item group, or none.
    for (const auto& item :
         PrototypeModel::instance().getOfferItemsByItemGroup(record.getUnsafeValue("itemGroup").text()))
        if (auto asset = assetOfItem(*item))
            rows.push_back({asset->mediumImage.empty() ? asset->smallImage : asset->mediumImage, asset->visibleName,
                            asset->descriptionText});
    return rows;
}

std::shared_ptr<Widget> OfferView::rowOf(const Row& row) {
    auto shown = make<Widget>();
    shown->image("ItemBGBMD", {});
    shown->picture({8, 6, 62, 62}, row.picture);
    shown->label(Look::H5.left().capitals(), {82, 6, WIDTH - 92, 22})->setKey(row.name, row.tokens);
    shown->label(Look::BODY, {82, 29, WIDTH - 92, 40})->setKey(row.text, row.tokens);
    return shown;
}

// Shows the remaining time, and closes the window when the offer ends.
void OfferView::tick() {
    constexpr double SECOND = 1000;
    // Milliseconds, while the label is given seconds: 90000 becomes 90. The offer can't be null
    // here, as init starts the timer only after finding its record.
    const double left = offer->timeRemainingMS();
    if (left <= 0) return destroy();
    _left->setBuildTime(left / SECOND);
}
