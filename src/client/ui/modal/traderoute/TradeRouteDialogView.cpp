/*
 * Lays out a window around a text of unknown length, and looks up the lines that agents say.
 * setUpDialog() just stores its arguments; init() reads them and fits the window's height to the
 * text, so the speaker must be set by then.
 */
#include "ui/modal/traderoute/TradeRouteDialogView.h"

#include <algorithm>

#include "base/Chance.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"

std::string lineOf(const ITradePresenter& presenter, const IPrototype& agent, const char* group, Line line) {
    // Two lookups: the agent's field gives the name of a group, and the group gives the lines.
    const PrototypeList lines = presenter.getAgentDialogByGroup(agent.getUnsafeValue(group).text());
    if (lines.empty()) return "";
    return (line == Line::ANY ? anyOf(lines) : lines.front())->getUnsafeValue("dialogString").text();
}

void TradeRouteDialogView::setUpDialog(Kind kind, PrototypeVOPtr speaker, const std::string& text) {
    _kind = kind;
    _speaker = std::move(speaker);
    _text = text;
}

// An agent's portrait stands to the left of the text, a corporation's logo above it.
void TradeRouteDialogView::init() {
    constexpr double WIDTH = 430, BUTTON = 140, HEIGHT = 40, FOOT = 30, LEAST = 110;
    const AssetVO& asset = assetOf(*_speaker);
    const bool agent = _kind == AGENT;
    auto words = make<Label>(Look::BODY.of(13).in(Look::BRIGHT),
                             agent ? Rectangle{150, 58, 250, 400} : Rectangle{30, 126, 370, 400});
    words->setKey(_text, {{"[[String.PlayerName]]", currentUser().name}});
    words->setHeight(words->textHeight() + 2 * TextField::GUTTER);
    // The button goes below the text, or below the portrait if that reaches lower. A one-line
    // greeting gives 58 + 110 + 15 = 183, and the window becomes 183 + 40 + 30 = 253 high.
    const double end = words->y() + std::max(agent ? LEAST : 0, words->height()) + 15;
    dialog(agent ? "GreetingsWindowBMD" : "CorpWindowBMD", asset.visibleName, WIDTH, end + HEIGHT + FOOT);
    if (agent)
        portrait({20, 60, 104, 104}, asset.mediumImage);
    else
        picture({107, 52, 216, 60}, asset.mediumImage);
    addChild(words);
    button("MiddleBtn", {(WIDTH - BUTTON) / 2, end, 0, 0}, "CodeString.Shared.OkBtn", [this] { destroy(); });
}
