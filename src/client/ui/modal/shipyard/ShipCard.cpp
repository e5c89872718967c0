/*
 * Builds the entries of ship lists: a framed button with a portrait, the name at the top and the
 * stats in two rows below. The constructor lays out what every card has, and setHealth, addBonuses
 * and lock each add further parts on top. Their positions are derived from the card's width, so
 * the parts leave room for each other only if these offsets are changed together.
 */
#include "ui/modal/shipyard/ShipCard.h"

#include "base/Numbers.h"
#include "enum/FactionEnum.h"
#include "enum/TypeEnum.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "platform/Shape.h"
#include "service/language/Localization.h"
#include "ui/kit/ImageComponent.h"
#include "ui/kit/ProgressBar.h"
#include "util/CommonFunctionUtil.h"
#include "util/StringUtil.h"

namespace {
constexpr double TEXT_X = 124;
}

// The order matters: ShipSchematicView makes one tab for each entry and uses the tab's index to
// find the class again.
const HullClass HULL_CLASSES[] = {{TypeEnum::FIGHTER, "CodeString.Ship.Fighter", "LF"},
                                  {TypeEnum::HEAVY_FIGHTER, "CodeString.Ship.HeavyFighter", "HF"},
                                  {TypeEnum::CORVETTE, "CodeString.Ship.Corvette", "CV"},
                                  {TypeEnum::DESTROYER, "CodeString.Ship.Destroyer", "DD"},
                                  {TypeEnum::BATTLESHIP, "CodeString.Ship.Battleship", "BS"},
                                  {TypeEnum::DREADNOUGHT, "CodeString.Ship.Dreadnought", "DN"},
                                  {TypeEnum::TRANSPORT, "CodeString.Ship.Transport", "TS"}};

void HullClassButton::dress(BitmapButton& button, const HullClass& hullClass) {
    const std::string& faction = currentUser().faction;
    // This prefix also serves each faction that isn't tested below. The image name is then put
    // together from three parts, for example "SOV" + "LF" + "UpBMD".
    std::string people = "VUR";
    if (faction == FactionEnum::ZAVOVOVUDIV) people = "SOV";
    if (faction == FactionEnum::ZIRIRAZA) people = "TY";
    button.image(people + hullClass.sign + "UpBMD", {(WIDTH - 40) / 2, 3, 0, 0});
    button.label(Look::BUTTON.of(12), {3, 40, WIDTH - 6, 18}, hullClass.name);
}

ShipCard::ShipCard(double width, const IPrototype& ship, const std::string& ownName, const std::vector<Stat>& stats)
    : BitmapButton("SelectFrame", {0, 0, width, HEIGHT}) {
    const std::string& rarity = ship.getUnsafeValue("rarity").text();
    const Look title = Look::H4.left().capitals().in(CommonFunctionUtil::getRarityColor(rarity));
    image("SelectionFrameBMD", {6, 6, 0, 0});
    auto portrait = picture({10, 10, 96, 92}, assetOf(ship).smallImage);
    if (rarity != "Common") portrait->setFilters({CommonFunctionUtil::getRarityGlow(rarity)});
    // Where setHealth puts the bar. A card 728 wide has it at 570, and the 90 units before it are
    // kept free for the health title, which leaves 570 - 124 - 90 = 356 for the name.
    const double bar = width - 158;
    auto name = label(title, {TEXT_X, 8, bar - TEXT_X - 90, 26}, assetOf(ship).visibleName);
    if (!ownName.empty()) {
        // The ship's own name gets about 55% of the space and the hull's name the rest. With 356
        // units, the hull's name begins at 124 + 195.8 = 319.8.
        const double middle = TEXT_X + (bar - TEXT_X - 90) * 0.55;
        name->setBox({TEXT_X, 8, middle - TEXT_X - 8, 26});
        name->setPlain(ownName);
        label(title.of(14), {middle, 8, bar - 90 - middle, 26}, assetOf(ship).visibleName);
    }

    auto boxes = addChild(make<Shape>());
    const double column = (width - TEXT_X - 4) / 3;
    for (int i = 0; auto& stat : stats) {
        // Stats fill the columns from top to bottom: 0 and 1 share the first column, 2 and 3 the
        // second. Three columns of two rows give room for six; a seventh would begin beyond the
        // card's right edge.
        const double x = TEXT_X + column * (i / 2), y = 42 + 32 * (i % 2);
        boxes->fill(0x437B89, 0.3).rectangle(x, y, column - 8, 26);
        label(Look::VALUE.left(), {x + 8, y, column - 20, 26})
            ->setKey(stat.text, {{stat.token, StringUtil::commaFormatNumber(roundHalfUp(stat.value))}});
        ++i;
    }
}

void ShipCard::setHealth(double part, const std::string& points) {
    const Rectangle box{_image->extent().width - 158, 11, 146, 20};
    label(Look::H5.right(), {box.x - 88, 10, 80, 22}, "CodeString.Shared.HealthTitle");
    addChild(make<ProgressBar>(box, "FleetHealthBarGoodBMD", 0x80A090))->setAmount(part);
    label(Look::VALUE.overWorld(), box)->setPlain(points);
}

void ShipCard::addBonuses(const std::vector<std::string>& lines) {
    std::string text;
    for (const std::string& line : lines) text += (text.empty() ? "" : "<br/>") + line;
    // On a card 728 wide this box runs from 280 to 480, just short of the health title at 482.
    label(Look::VALUE.left().broken(), {TEXT_X + 156, 2, _image->extent().width - TEXT_X - 404, 40})->setMarkup(text);
}

// The message takes the same columns as the bonuses. Without a research key, only the lock on the
// portrait tells why the card is disabled.
void ShipCard::lock(const std::string& research) {
    image("IconBlueLockedBMD", {36, 31, 0, 0});
    if (!research.empty())
        label(Look::VALUE.left().in(Look::RED), {TEXT_X + 156, 8, _image->extent().width - TEXT_X - 404, 26})
            ->setKey("CodeString.ResearchInformation.ResearchRequired",
                     {{"[[String.RequiredTech]]", Localization::getString(research)}});
    setEnabled(false);
}
