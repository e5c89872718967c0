/*
 * Runs the chat panel at the lower left: tabs pick one of the presenter's logs, and a line below
 * the log sends messages. The text of the log is set in show alone, on one text field that moves
 * from scroll area to scroll area. Sizes change by moving the parts inside the view, while the
 * view itself stays pinned. Links in the log lead to a place or open a menu about a player, and
 * signals for keys, focus and channel serve the input line.
 */
#include "ui/hud/ChatView.h"

#include <cmath>
#include <limits>

#include "enum/server/AllianceRankEnum.h"
#include "model/chat/ChatVO.h"
#include "model/player/CurrentUser.h"
#include "platform/Stage.h"
#include "ui/kit/BitmapButton.h"
#include "ui/kit/ContextMenu.h"
#include "ui/kit/InputField.h"
#include "ui/kit/ScrollList.h"
#include "ui/kit/TabComponent.h"

namespace {

constexpr double WIDTH = 515, HEAD = TabComponent::HEAD, INPUT = 29;
constexpr double HEIGHTS[] = {156, 249, 33};  // by size

}  // namespace

void ChatView::init() {
    std::vector<TabComponent::Tab> tabs;
    // Only the first tab finds the list empty and gets 60; the others get 100.
    for (const ChatPanelVO& panel : _presenter->chatPanels()) tabs.push_back({panel.name, tabs.empty() ? 60.0 : 100});
    _tabs = addChild(make<TabComponent>(Rectangle{0, 0, WIDTH, HEIGHTS[HALF]}, tabs, [this](int tab) { select(tab); }));
    _head = addChild(make<Widget>());
    _back = image(PanelEnum::CONTAINER_INNER_DARK, {5, HEAD + 3, WIDTH - 10, HEIGHTS[HALF] - HEAD - INPUT - 3});
    _log = make<TextField>(480, 20);
    _log->setDefaultFormat({.size = 12, .leading = 1.6});
    _log->setTextColor(0xF0F0F0);
    _log->setWordWrap(true);
    _log->setAutoSize(AutoSize::LEFT);
    _log->link.add(on<&ChatView::onLink>(this));
    _below = addChild(make<Widget>());
    _input = _below->input({8, 3, WIDTH - 16, 22}, "CodeString.Comms.EnterMessage");
    _input->onEnter = whileAlive(this, [this] { send(); });
    _input->field()->focusIn.add(on<&ChatView::focus>(this));
    _input->field()->focusOut.add(on<&ChatView::unfocus>(this));
    stage().keyUp.add(on<&ChatView::onKey>(this));

    _presenter->addChatListener(on<&ChatView::onChat>(this));
    _presenter->addOnDefaultChannelUpdatedListener(on<&ChatView::onChannel>(this));
    setSize(HALF);
    select(0);
    // The height of HALF counts for every size, because setSize shifts the parts and not the view.
    pin([](double, double height, double scale) { return Point{0, height - HEIGHTS[HALF] * scale}; });
}

// It grows upwards.
void ChatView::setSize(Size size) {
    constexpr double STEP = 16;
    _size = size;
    // The bottom edge stays at 156: FULL starts at 156 - 249 = -93, MIN at 156 - 33 = 123.
    const double height = HEIGHTS[size], top = HEIGHTS[HALF] - height;
    _tabs->setY(top);
    _tabs->setSize(WIDTH, height);
    _head->setY(top);
    _head->removeChildren();
    auto sizeButton = [&](double x, const char* skin, Size to) {
        _head->button(skin, {x, 5, 0, 0}, "", gated([=, this] { setSize(to); }));
    };
    constexpr double LEFT = WIDTH - 50, RIGHT = WIDTH - 28;
    if (size != MIN) sizeButton(LEFT, ButtonEnum::ICON_WINDOW_MIN, MIN);
    if (size == MIN) sizeButton(LEFT, ButtonEnum::ICON_WINDOW_FULL, HALF);
    sizeButton(RIGHT, size == FULL ? ButtonEnum::ICON_WINDOW_FULL : ButtonEnum::ICON_WINDOW_HALF,
               size == FULL ? HALF : FULL);
    const double log = height - HEAD - INPUT - 3;
    _back->setVisible(size != MIN);
    _below->setVisible(size != MIN);
    // The scroll area is made anew for each size that has one. The log outlives it, as the view
    // holds it too, and show does nothing while there is no scroll area.
    if (_scroll) _scroll->removeFromParent();
    _scroll = nullptr;
    if (size == MIN) return;
    _back->removeFromParent();
    // Ends at 156 - INPUT = 127, just where the input line begins.
    _back = image(PanelEnum::CONTAINER_INNER_DARK, {5, top + HEAD + 3, WIDTH - 10, log});
    _below->setY(HEIGHTS[HALF] - INPUT);
    _scroll = addChild(make<ScrollArea>(Rectangle{9, top + HEAD + 5, WIDTH - 18, log - 4}, STEP));
    _scroll->content().addChild(_log);
    show(_presenter->getPanelLogs(unsigned(_tab)));
}

// Some circles are for members only.
void ChatView::select(int tab) {
    constexpr int ALLIANCE = 3, MEMBERS = 4;
    // Tabs 0 to 2 are open to everyone, 3 needs an alliance, and 4 also a rank of MEMBER or above.
    // A refused click sets the strip back to the former tab.
    const bool open = tab < ALLIANCE || (!currentUser().alliance.empty() &&
                                         (tab < MEMBERS || currentUser().allianceRank >= AllianceRankEnum::MEMBER));
    if (!open) return _tabs->show(_tab);
    _tab = tab;
    _tabs->show(tab);
    _presenter->setDefaultChannel(_presenter->chatPanels()[std::size_t(tab)].defaultSendChannel());
    show(_presenter->getPanelLogs(unsigned(tab)));
}

void ChatView::onChat(unsigned panel, const std::string& log, bool) {
    if (int(panel) == _tab) show(log);
}

// Whoever reads what was said before is left in peace.
void ChatView::show(const std::string& log) {
    constexpr std::string_view BREAK = "<br>";
    if (!_scroll) return;
    // Must be read before the text changes, because a longer log moves the end away from the
    // reader's position.
    const bool atEnd = _scroll->atEnd();
    _log->setHtml(log.ends_with(BREAK) ? log.substr(0, log.size() - BREAK.size()) : log);
    _scroll->setHeight(_log->textHeight() + 4);
    if (atEnd) _scroll->scrollTo(std::numeric_limits<double>::infinity());
}

void ChatView::onChannel(const ChatChannelVO& channel) {
    _input->field()->setTextColor(channel.channelColor);
}

void ChatView::focus() {
    _presenter->setChatHasFocus(true);
}

void ChatView::unfocus() {
    _presenter->setChatHasFocus(false);
}

// Enter begins to write, if nothing else takes what is typed.
void ChatView::onKey(KeyEvent& event) {
    constexpr int ENTER = 13;
    // In MIN the input line is hidden and must not get the focus.
    if (event.keyCode != ENTER || !_presenter->hudEnabled() || _size == MIN) return;
    if (!std::dynamic_pointer_cast<TextField>(stage().focus())) stage().setFocus(_input->field());
}

void ChatView::send() {
    const std::string text = _input->text();
    if (text.empty()) return;
    _presenter->sendChatMessage(text);
    _input->setText("");
    stage().setFocus(_input->field());
}

// "NameLink.7:Harrow", "CoordLink.12,30,sector.5"
void ChatView::onLink(const std::string& target) {
    // Only the first dot splits, so the name of a sector may contain dots itself.
    const std::size_t dot = target.find('.');
    if (dot == target.npos) return;
    const std::string kind = target.substr(0, dot), about = target.substr(dot + 1);
    if (kind == "CoordLink" && !_presenter->inFTE()) {
        constexpr double UNIT = 100;
        // Without a comma, first + 1 wraps round to 0, the second search fails as well and the
        // link is dropped.
        const std::size_t first = about.find(','), second = about.find(',', first + 1);
        if (second == about.npos) return;
        // "12,30,sector.5" leads to 1200, 3000 and "sector.5"; strtod stops at the comma by
        // itself.
        _presenter->gotoCoords(int(std::strtod(about.c_str(), nullptr) * UNIT),
                               int(std::strtod(about.c_str() + first + 1, nullptr) * UNIT), about.substr(second + 1));
    }
    const std::size_t colon = about.find(':');
    if (kind != "NameLink" || colon == about.npos) return;
    const std::string id = about.substr(0, colon), name = about.substr(colon + 1);
    if (id == currentUser().id) return;
    // The callbacks wait for a click in the menu, by which time this view may be gone, hence
    // whileAlive. They copy id, as the local one ends with this call.
    showView<ContextMenu>([&](ContextMenu& menu) {
        menu.setup(name, stage().mousePosition());
        menu.addContextMenuChoice(
            {_presenter->isBlocked(id) ? "CodeString.ContextMenu.Chat.Unblock" : "CodeString.ContextMenu.Chat.Block",
             whileAlive(this, [=, this] { _presenter->blockOrUnblockPlayer(id); })});
        menu.addContextMenuChoice(
            {_presenter->isMuted(id) ? "CodeString.ContextMenu.Chat.Unmute" : "CodeString.ContextMenu.Chat.Mute",
             whileAlive(this, [=, this] { _presenter->mutePlayer(id); })});
    });
}
