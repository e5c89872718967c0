/*
 * Shows one side of a battle as a portrait with name, rating and, if given, an outcome. showSide()
 * arranges the row and uses the smaller functions for its parts, which also work on labels of
 * other views. Portrait and colour are looked up by the participant's race, which may be unknown.
 */
#include "ui/kit/Participant.h"

#include "model/asset/AssetModel.h"
#include "model/player/PlayerVO.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Image.h"
#include "service/language/Localization.h"
#include "ui/kit/ImageComponent.h"
#include "util/CommonFunctionUtil.h"

void showName(Label& label, const std::string& name) {
    // A name can be a text key, which is translated. Either way it is shown as plain text, so
    // markup in a player's name has no effect.
    label.setPlain(isNameKey(name) ? Localization::translate(name) : name);
}

void showRating(Label& label, const Participant& who) {
    label.setKey(who.withBase ? "CodeString.BattleLogs.BaseRating" : "CodeString.BattleLogs.FleetRating",
                 {{"[[Number.Rating]]", std::to_string(who.rating)}});
}

std::uint32_t colorOf(const Participant& who) {
    // The participant's own faction takes precedence over that of the race.
    if (!who.faction.empty()) return CommonFunctionUtil::getFactionColor(who.faction);
    auto race = PrototypeModel::instance().getRacePrototypeByName(who.race);
    return CommonFunctionUtil::getFactionColor(race ? race->getUnsafeValue("faction").text() : "");
}

void showSide(Widget& row, const Rectangle& box, Side side, const Participant& who, const std::string& outcome,
              std::uint32_t outcomeColor) {
    constexpr double FRAME = 84, GAP = 12;
    const bool left = side == Side::LEFT;
    auto race = PrototypeModel::instance().getRacePrototypeByName(who.race);
    auto color = colorOf(who);
    // The right side mirrors the left. In a box from 0 to 300, the left portrait starts at 0 and
    // its texts at 96; the right portrait starts at 216 and its texts end at 204.
    double x = left ? box.x : box.right() - FRAME, text = left ? box.x + FRAME + GAP : box.x;
    // Beside the portrait of 84, two lines reach from 12 to 64, and three from 3 to 78.
    double width = box.width - FRAME - GAP, y = box.y + (outcome.empty() ? 12 : 3);
    row.picture({x + 4, box.y + 4, FRAME - 8, FRAME - 8}, race ? assetOf(*race).smallImage : "");
    row.image("BattleLogSmallPortraitFrameBMD", {x, box.y, 0, 0})->setTint(color);
    Look look = left ? Look::H5.left() : Look::H5.right();
    showName(*row.label(look.of(22).in(color), {text, y, width, 28}), who.name);
    showRating(*row.label(look, {text, y + 30, width, 22}), who);
    if (!outcome.empty()) row.label(look.in(outcomeColor), {text, y + 53, width, 22}, outcome);
}
