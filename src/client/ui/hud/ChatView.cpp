#include "ui/hud/ChatView.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "Application.h"
#include "base/Letters.h"
#include "base/Loop.h"
#include "base/Numbers.h"
#include "enum/server/AllianceRankEnum.h"
#include "enum/server/ChatChannelEnum.h"
#include "event/StateEvent.h"
#include "model/chat/ChatVO.h"
#include "model/motd/MotDModel.h"
#include "model/player/CurrentUser.h"
#include "platform/KeyCodes.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "service/language/Localization.h"
#include "ui/kit/ContextMenu.h"
#include "ui/kit/TabComponent.h"
#include "ui/modal/alliances/AllianceView.h"
#include "ui/modal/alliances/NoAllianceView.h"
#include "ui/modal/motd/MessageOfTheDayView.h"
#include "ui/modal/playerinfo/IgnoreListView.h"
#include "ui/modal/playerinfo/PlayerProfileView.h"
#include "util/StringUtil.h"

namespace {

constexpr double WIDTH = 515, HEAD = TabComponent::HEAD, INPUT = 29;
constexpr double HEIGHTS[] = {156, 242, 33};  // indexed by Size

}  // namespace

void ChatView::init() {
    std::vector<TabComponent::Tab> tabs;
    for (const ChatPanelVO& panel : _presenter->chatPanels()) tabs.push_back({panel.name, tabs.empty() ? 76.0 : 96});
    _strip = addChild(make<Widget>(), 0, -30);
    _ticker = _strip->label(Look::H4.left().in(0xFEF9BD).overWorld(), {8, 2, 461, 26});
    _strip->clickable([this] {
        const std::size_t count = _presenter->motdMessages().size();
        if (count) showView<MessageOfTheDayView>([&](auto& view) { view.first = int((_nextMessage - 1) % count); });
    });

    _tabs = addChild(
        make<TabComponent>(Rectangle{0, 0, WIDTH, HEIGHTS[HALF]}, tabs, [this](int tab) { select(Tab(tab)); }));
    alwaysTake(*_strip);
    alwaysTake(*_tabs);
    _head = addChild(make<Widget>());
    const char* skins[] = {ButtonEnum::ICON_WINDOW_FULL, ButtonEnum::ICON_WINDOW_HALF, ButtonEnum::ICON_WINDOW_MIN};
    for (Size size : {HALF, FULL, MIN})
        _sizes.push_back(_head->button(skins[size], {0, 5, 0, 0}, "", [=, this] { setSize(size); }));
    _background = image(PanelEnum::CONTAINER_INNER_DARK, {5, HEAD + 3, WIDTH - 10, HEIGHTS[HALF] - HEAD - INPUT - 3});
    _log = make<TextField>(480, 20);
    _log->setDefaultFormat({.font = application->TEXT_FONT, .size = 12, .leading = 1.6});
    _log->setTextColor(0xF0F0F0);
    _log->setWordWrap(true);
    _log->setAutoSize(AutoSize::LEFT);
    _log->setSelectable(true);
    _log->setSelectionColors(0xBDFEFD, 0x000000);
    _log->link.add(on<&ChatView::onLink>(this));
    _inputRow = addChild(make<Widget>(), 0, HEIGHTS[HALF] - INPUT);
    auto ignored = _inputRow->button(ButtonEnum::ICON_IGNORE, {6, 3, 0, 0}, "", [] { showView<IgnoreListView>(); });
    tooltip(*ignored, [] { return Localization::getString("CodeString.Chat.IgnoreListTooltip"); });
    constexpr int MOST_CHARACTERS = 500;
    _input = _inputRow->input({32, 3, WIDTH - 37, 22}, "CodeString.Comms.EnterMessage", MOST_CHARACTERS,
                              InputField::NO_DRAFT);
    _input->onEnter = whileAlive(this, [this] { send(); });
    _input->field()->focusIn.add(on<&ChatView::focus>(this));
    _input->field()->focusOut.add(on<&ChatView::unfocus>(this));
    _input->field()->keyUp.add(on<&ChatView::onKeyUp>(this));
    stage().keyDown.add(on<&ChatView::onKey>(this));

    constexpr auto PAUSE = 100ms;
    _pause = make<Timer>(PAUSE, 1);
    _pause->tick.add(on<&ChatView::showNews>(this));
    _presenter->addChatListener(on<&ChatView::onChat>(this));
    _presenter->addOnActiveChannelUpdatedListener(on<&ChatView::onChannels>(this));
    _presenter->addMotDUpdatedListener(on<&ChatView::restartTicker>(this));
    setSize(HALF);
    select(firstTab());
    restartTicker();
    pin([](double, double height, double scale) { return Point{0, height - HEIGHTS[HALF] * scale}; });
}

void ChatView::onStateChange(const std::string& state) {
    const bool fights = state == StateEvent::GAME_BATTLE;
    if (fights == _strip->visible()) restartTicker();
    _strip->setVisible(!fights);
}

// The chat grows at its upper edge. The log is removed while the edge slides, and laid out once at the end.
void ChatView::setSize(Size size) {
    constexpr double RIGHT = WIDTH - 28, LEFT = WIDTH - 50, SECONDS = 0.2;
    _size = size;
    for (Size other : {HALF, FULL, MIN}) _sizes[other]->setVisible(other != size);
    _sizes[MIN]->setX(LEFT);
    _sizes[HALF]->setX(size == FULL ? RIGHT : LEFT);
    _sizes[FULL]->setX(RIGHT);
    if (_scroll) _scroll->removeFromParent();
    _scroll = nullptr;
    const double from = std::exchange(_height, HEIGHTS[size]);
    Tween::number(
        *this, from ? SECONDS : 0, from, _height, [this](double height) { layOut(height); }, [this] { addScroll(); });
}

// Creates the log's area, unless an earlier slide has done so.
void ChatView::addScroll() {
    if (_size == MIN || _scroll) return;
    constexpr double STEP = 16;
    const double top = HEIGHTS[HALF] - _height;
    _scroll = addChild(make<ScrollArea>(Rectangle{9, top + HEAD + 5, WIDTH - 18, _height - HEAD - INPUT - 7}, STEP));
    _scroll->content().addChild(_log);
    show();
    _scroll->scrollTo(std::numeric_limits<double>::infinity());
}

void ChatView::layOut(double height) {
    const double top = HEIGHTS[HALF] - height, log = height - HEAD - INPUT - 3;
    _tabs->setY(top);
    _tabs->setSize(WIDTH, height);
    _head->setY(top);
    // width of the captions in the left column: the strip of a high chat begins to the right of them
    constexpr double CAPTIONS = 90;
    _strip->move(height > HEIGHTS[HALF] ? CAPTIONS : 0, top - 30);
    _background->setVisible(log > 0);
    _inputRow->setVisible(log > 0);
    _background->setY(top + HEAD + 3);
    if (log > 0) _background->setGridSize(WIDTH - 10, log);
}

// The tab of the channel to which the player wrote in his last session. Tabs of the alliance need an open channel.
ChatView::Tab ChatView::firstTab() const {
    const auto& panels = _presenter->chatPanels();
    const ChatChannelEnum last = _presenter->lastChannel();
    for (Tab tab : {GLOBAL, FACTION, SECTOR, ALLIANCE, MEMBERS})
        if (panels[tab].defaultSendChannel()->channelID == last)
            return tab < ALLIANCE || _presenter->getActiveChannels().contains(last) ? tab : GLOBAL;
    return GLOBAL;
}

// Two tabs need an alliance, and the last one a rank in it. Without them, another tab opens instead; but if the player
// has typed something, the current tab stays, so that his message keeps its channel.
void ChatView::select(Tab tab) {
    auto selectInstead = [this](Tab open) { _input->text().empty() ? select(open) : _tabs->show(_tab); };
    if (tab >= ALLIANCE && currentUser().alliance.empty()) {
        selectInstead(GLOBAL);
        return void(showView<NoAllianceView>());
    }
    if (tab == MEMBERS && currentUser().allianceRank < AllianceRankEnum::MEMBER) {
        selectInstead(ALLIANCE);
        return showToast(ToastEnum::WRONG, nullptr, {"CodeString.Toast.TooLowAllianceRank"});
    }
    _tabs->show(tab);
    if (std::exchange(_tab, tab) == tab) return;
    _presenter->setDefaultChannel(&tabChannel());
    showPrompt();
    show();
    if (_scroll) _scroll->scrollTo(std::numeric_limits<double>::infinity());
}

// Lays the log out ten times a second at most, however many messages arrive.
void ChatView::onChat(unsigned panel) {
    if (Tab(panel) != _tab) return _tabs->alert(int(panel));
    _hasNews = true;
    if (!_pause->running()) showNews();
}

void ChatView::showNews() {
    if (!std::exchange(_hasNews, false)) return;
    show();
    _pause->reset();
    _pause->start();
}

// Shows the log of the current tab. The selected text stays selected. The scroll position stays, too, unless the end of
// the log was visible: then the new end is shown.
void ChatView::show() {
    if (!_scroll) return;
    std::string log = _presenter->getPanelLogs(unsigned(_tab));
    for (std::string_view last : {"<br></font>", "\n</font>"})  // otherwise an empty line would follow the last message
        if (log.ends_with(last)) log.erase(log.size() - last.size());
    const bool atEnd = _scroll->atEnd();
    const std::string before = _log->text();
    const int length = _log->length(), caret = _log->caret(),
              anchor = _log->selectionBegin() + _log->selectionEnd() - caret;
    const double last = _log->characterBounds(length - 1).y,
                 at = _scroll->content().scrollRect().value_or(Rectangle()).y;
    _log->setHtml(log);
    std::string_view kept = before;  // the oldest lines may have gone
    while (!_log->text().starts_with(kept)) kept.remove_prefix(std::min(kept.find('\n'), kept.size() - 1) + 1);
    const int left = characters(kept), gone = length - left;
    _log->setSelection(anchor - gone, caret - gone);
    const double risen = left ? last - _log->characterBounds(left - 1).y : 0;
    _scroll->setHeight(_log->textHeight() + 4);
    _scroll->scrollTo(atEnd ? std::numeric_limits<double>::infinity() : at - risen);
}

// The channel to which the current tab belongs. It may be closed at present.
const ChatChannelVO& ChatView::tabChannel() const {
    return *_presenter->chatPanels()[_tab].defaultSendChannel();
}

// Returns the channel that the player's next message would reach; null for none. If the current tab's channel is
// closed, that is the default channel of the presenter, or else the sector channel. Tabs of the alliance never use
// another channel.
const ChatChannelVO* ChatView::receivingChannel() const {
    const ChatChannelVO* usual = _presenter->defaultChannel();
    if (_tab >= ALLIANCE) return usual == &tabChannel() ? usual : nullptr;
    if (usual) return usual;
    const auto& open = _presenter->getActiveChannels();
    auto around = open.find(ChatChannelEnum::SECTOR);
    return around == open.end() ? nullptr : around->second;
}

void ChatView::showPrompt() {
    const ChatChannelVO* heard = receivingChannel();
    _promptChannel = heard ? heard : &tabChannel();
    _input->setPrompt(Localization::getString("CodeString.Comms.EnterMessage") + " (" +
                          Localization::getString(_promptChannel->displayName) + ")",
                      _promptChannel->channelColor);
}

// Called when channels were opened or closed. If a tab of the alliance has lost its channel, the sector tab opens
// instead. But if the player has typed something, the tab stays, and send() tells him.
void ChatView::onChannels() {
    const bool left = _tab >= ALLIANCE && !_presenter->getActiveChannels().contains(tabChannel().channelID);
    if (left && _input->text().empty()) return select(SECTOR);
    _presenter->setDefaultChannel(&tabChannel());
    if (_input->text().empty()) showPrompt();
}

void ChatView::focus() {
    _presenter->setChatHasFocus(true);
}

void ChatView::unfocus() {
    _presenter->setChatHasFocus(false);
}

// Enter moves the focus to the input field, unless another text field has it or an open window waits for keys.
void ChatView::onKey(KeyEvent& event) {
    const bool seen = visible() && parent()->visible();
    const bool takes = seen && _presenter->hudEnabled() && ViewController::instance().mayWrite();
    if (!KeyboardKey::enters(event.keyCode) || event.target != &stage() || !takes) return;
    if (_size == MIN) setSize(HALF);
    stage().setFocus(_input->field());
    const int end = _input->field()->length();
    _input->field()->setSelection(end, end);
}

// Escape gives the keys back to the game. The typed text stays in the field.
void ChatView::onKeyUp(KeyEvent& event) {
    if (event.keyCode == KeyboardKey::ESCAPE) stage().setFocus(nullptr);
}

// A line for a channel that is closed by now stays in the input field until the player chooses another channel.
void ChatView::send() {
    const std::string text = _input->text();
    if (text.empty() || !_presenter->hudEnabled()) return;
    const ChatChannelEnum meant = _promptChannel->channelID;
    const bool forFew = meant == ChatChannelEnum::ALLIANCE || meant == ChatChannelEnum::MEMBERS;
    const ChatChannelVO* heard = receivingChannel();
    // the presenter asks guests to register, whatever channels are open
    const bool isGuest = application->NETWORK == Application::NETWORK_GUEST;
    if (!text.starts_with('/') && !isGuest && (!heard || (forFew && heard != _promptChannel))) {
        const char* why = "CodeString.Refusal.other";
        if (forFew)
            why = currentUser().alliance.empty() ? "CodeString.Toast.AllianceRemoved"
                                                 : "CodeString.Toast.TooLowAllianceRank";
        return showToast(ToastEnum::WRONG, nullptr, {why});
    }
    _presenter->sendChatMessage(StringUtil::escapeHTML(text));
    _input->setText("");
}

// Targets of links: "NameLink.7:Harrow", "AllianceLink.star_wolves", "CoordLink.12,30,sector.5".
void ChatView::onLink(const std::string& target) {
    const std::size_t dot = target.find('.');
    if (dot == target.npos || dot + 1 == target.size()) return;
    const std::string kind = target.substr(0, dot), about = target.substr(dot + 1);
    const std::size_t colon = about.find(':');
    if (kind == "NameLink" && colon != about.npos) openMenu(about.substr(0, colon), about.substr(colon + 1));
    if (kind == "AllianceLink") showView<AllianceView>([&](auto& view) { view.allianceKey = "alliance." + about; });
    if (kind == "CoordLink" && !_presenter->inFTE()) gotoPlace(about);
}

void ChatView::gotoPlace(const std::string& place) {
    constexpr double UNIT = 100;
    const std::size_t first = place.find(','), second = place.find(',', first + 1);
    if (first == place.npos || second == place.npos) return;
    _presenter->gotoCoords(toInt(std::strtod(place.c_str(), nullptr) * UNIT),
                           toInt(std::strtod(place.c_str() + first + 1, nullptr) * UNIT), place.substr(second + 1));
}

void ChatView::openMenu(const std::string& player, const std::string& name) {
    if (player == currentUser().id) return openProfile(player);
    showView<ContextMenu>([&](ContextMenu& menu) {
        menu.setup(StringUtil::escapeHTML(name), stage().mousePosition());
        auto choice = menu.choicesOf(this);
        const bool blocked = _presenter->isBlocked(player), muted = _presenter->isMuted(player);
        choice(blocked ? "CodeString.ContextMenu.Chat.Unblock" : "CodeString.ContextMenu.Chat.Block", [=, this] {
            if (_presenter->isBlocked(player) == blocked) _presenter->blockOrUnblockPlayer(player);
        });
        choice(muted ? "CodeString.ContextMenu.Chat.Unmute" : "CodeString.ContextMenu.Chat.Mute", [=, this] {
            if (_presenter->isMuted(player) == muted) _presenter->mutePlayer(player);
        });
        choice("CodeString.ContextMenu.Chat.ViewProfile", [=] { openProfile(player); });
    });
}

// Shows the titles of the messages of the day one after the other. If messages have been added, begins with the first
// of them.
void ChatView::restartTicker() {
    const std::size_t count = _presenter->motdMessages().size(), known = std::exchange(_knownMessages, count);
    _nextMessage = known < count ? known : 0;
    _ticker->setAlpha(0);
    _strip->mouseEnabled = _strip->mouseChildren = !_presenter->motdMessages().empty();
    showNextTitle();
}

void ChatView::showNextTitle() {
    constexpr double FADE = 2, READ = 10;
    const auto& messages = _presenter->motdMessages();
    if (messages.empty()) return;
    _ticker->setKey(messages[_nextMessage++ % messages.size()]->title);
    _strip->drawing().clear().fill(0, 0).rectangle(0, 0, 2 * _ticker->x() + _ticker->textWidth(), 30);
    Tween::to(*_ticker, FADE,
              {.alpha = 1,
               .onComplete = whileAlive(this, [=, this] {
                   Tween::to(*_ticker, FADE,
                             {.alpha = 0, .delay = READ, .onComplete = whileAlive(this, [this] { showNextTitle(); })});
               })});
}
