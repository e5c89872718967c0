/*
 * Distributes chat lines to panels and turns them into HTML. Panels and active channels point to
 * shared channel records. A line goes to each panel that listens to its channel, where it is
 * converted and appended to the panel's text. Panels keep the lines besides the text, so
 * rewriteChatLogs() can build the text anew when colours or muted players have changed. A channel
 * must be active and open to players before it can be chosen as the default.
 */
#include "model/chat/ChatModel.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "base/Letters.h"
#include "base/PerClient.h"
#include "enum/server/ChatChannelEnum.h"
#include "service/language/Localization.h"
#include "util/CommonFunctionUtil.h"
#include "util/StringUtil.h"

namespace {

constexpr unsigned OTHER_COLOR = 0xEA8440;
constexpr std::array CHANNELS = {
    ChatChannelVO{ChatChannelEnum::GLOBAL, "CodeString.Chat.ChannelName.Global", 0xF0F0F0, true},
    ChatChannelVO{ChatChannelEnum::FACTION, "CodeString.Chat.ChannelName.Faction", 0xEA8440, true},
    ChatChannelVO{ChatChannelEnum::SECTOR, "CodeString.Chat.ChannelName.Sector", 0xF1C232, true},
    ChatChannelVO{ChatChannelEnum::ALLIANCE, "CodeString.Chat.ChannelName.Alliance", 0x79DA62, true},
    ChatChannelVO{ChatChannelEnum::MEMBERS, "CodeString.Chat.ChannelName.Members", 0x00FFFF, true},
    ChatChannelVO{ChatChannelEnum::GROUP, "CodeString.Chat.ChannelName.Group", 0xEA8440, true},
    ChatChannelVO{ChatChannelEnum::WHISPER, "", 0xD980D3, false},
    ChatChannelVO{ChatChannelEnum::SYSTEM, "", 0xFF0000, false},
    ChatChannelVO{ChatChannelEnum::BROADCAST, "", 0x52EA2E, false},
    ChatChannelVO{ChatChannelEnum::EVENT, "", 0xBF68FC, false},
};

using Records = std::map<ChatChannelEnum, ChatChannelVO>;
// Starts as a copy of CHANNELS. Panels and active channels keep pointers to these records. A
// std::map leaves its elements in place when others are added, which a vector wouldn't.
PerClient<Records> records([] {
    Records all;
    for (const ChatChannelVO& channel : CHANNELS) all[channel.channelID] = channel;
    return all;
});
// Kept apart from the records because addChannel() resets a record to its entry in CHANNELS.
PerClient<std::map<ChatChannelEnum, unsigned>> colors;  // colours that the player has changed, by channel

constexpr const char* SYSTEM_LINE = "<font color='#[[HexNumber.Color]]'>[[String.Message]]</font>";
// The outermost brackets don't belong to the token and remain in the text: Ann appears as "[Ann]:
// ".
constexpr const char* SERVER_LINE =
    "<font color='#[[HexNumber.Color]]'>[[[String.PlayerName]]]: [[String.Message]]<br></font>";
constexpr const char* PLAYER_LINE =
    "<font color='#[[HexNumber.Color]]'><a href='event:NameLink.[[String.NameLink]]'>"
    "<font color='#[[FactionHexNumber.Color]]'>[[[String.PlayerName]]]</font></a>: [[String.Message]]<br></font>";

std::string hexadecimal(unsigned color) {
    char digits[8];
    // to_chars() writes no terminating zero, so the string is made from the two ends. Eight digits
    // are enough for 32 bits.
    return {digits, std::to_chars(digits, digits + sizeof digits, color, 16).ptr};
}

}  // namespace

bool ChatPanelVO::listeningToChannel(ChatChannelEnum channelID) const {
    return std::ranges::find(channels, channelID, &ChatChannelVO::channelID) != channels.end();
}

void ChatPanelVO::addChatLog(ChatVO line) {
    // The text is empty if the sender is muted. Such a line isn't kept, so it doesn't come back
    // when he is unmuted.
    if (line.localizedMessage.empty()) return;
    logs += line.localizedMessage;
    lines.push_back(std::move(line));
    if (lines.size() <= MOST_LINES) return;
    // logs is the texts of all lines in their order, so the oldest text is its beginning. If that
    // has 40 characters, the first 40 go. Whoever changes the text of a stored line must rebuild
    // logs, or this cuts in the wrong place.
    logs.erase(0, lines.front().localizedMessage.size());
    lines.pop_front();
}

// Listening and being active are separate: the panels listen to channels that aren't active yet.
// The three channels activated here can't be written to, so there is no default channel at first.
ChatModel::ChatModel() {
    using Channel = ChatChannelEnum;
    addPanel("EN", 0, {Channel::GLOBAL});
    addPanel("CodeString.Chat.Tab.FactionName", 1, {Channel::FACTION});
    addPanel("CodeString.Chat.Tab.SectorName", 2,
             {Channel::SECTOR, Channel::BROADCAST, Channel::EVENT, Channel::SYSTEM, Channel::WHISPER});
    addPanel("CodeString.Chat.Tab.AllianceName", 3, {Channel::ALLIANCE});
    addPanel("CodeString.Chat.Tab.MembersName", 4, {Channel::MEMBERS});
    for (Channel channel : {Channel::SYSTEM, Channel::BROADCAST, Channel::EVENT}) activateChannel(channel);
}

const ChatChannelVO* ChatModel::getChannelFromId(ChatChannelEnum id) {
    auto found = records->find(id);
    return found == records->end() ? nullptr : &found->second;
}

unsigned ChatModel::getChannelColorFromId(ChatChannelEnum id) {
    // The player's own colour comes first, then the one in CHANNELS, then OTHER_COLOR.
    if (auto changed = colors->find(id); changed != colors->end()) return changed->second;
    auto known = std::ranges::find(CHANNELS, id, &ChatChannelVO::channelID);
    return known == CHANNELS.end() ? OTHER_COLOR : known->channelColor;
}

void ChatModel::updateChannelColor(ChatChannelEnum id, unsigned color) {
    // The channel's record keeps its old colour until addChannel() is called for it, and lines
    // already converted keep theirs until rewriteChatLogs().
    if (std::ranges::find(CHANNELS, id, &ChatChannelVO::channelID) != CHANNELS.end()) (*colors)[id] = color;
}

void ChatModel::addChannel(ChatChannelEnum id, bool active) {
    auto known = std::ranges::find(CHANNELS, id, &ChatChannelVO::channelID);
    // Assigns to the existing record if there is one. Its address stays the same, so panels that
    // point to it see the change.
    ChatChannelVO& channel = (*records)[id] = known == CHANNELS.end() ? ChatChannelVO{id, "", 0, false} : *known;
    channel.channelColor = getChannelColorFromId(id);
    if (active) activateChannel(id);
}

ChatPanelVO* ChatModel::panelOf(unsigned id) {
    auto found = std::ranges::find(_chatPanels, id, &ChatPanelVO::id);
    return found == _chatPanels.end() ? nullptr : &*found;
}

void ChatModel::addPanel(const std::string& name, unsigned id, const std::vector<ChatChannelEnum>& channels) {
    ChatPanelVO& panel = _chatPanels.emplace_back();
    panel.id = id;
    panel.name = name;
    for (ChatChannelEnum channel : channels)
        if (auto* record = getChannelFromId(channel)) panel.channels.push_back(record);
}

void ChatModel::removePanel(unsigned id) {
    auto found = std::ranges::find(_chatPanels, id, &ChatPanelVO::id);
    if (found != _chatPanels.end()) _chatPanels.erase(found);
}

void ChatModel::addChannelToPanel(unsigned panel, ChatChannelEnum channel) {
    auto* to = panelOf(panel);
    auto* record = getChannelFromId(channel);
    if (to && record && !to->listeningToChannel(channel)) to->channels.push_back(record);
}

void ChatModel::removeChannelToPanel(unsigned panel, ChatChannelEnum channel) {
    // Records are shared, so comparing the pointers is enough.
    if (auto* from = panelOf(panel)) std::erase(from->channels, getChannelFromId(channel));
}

ChatChannelEnum ChatModel::getChannelIdFromName(std::string_view name) {
    constexpr std::array<std::pair<std::string_view, ChatChannelEnum>, 6> NAMES = {
        {{"global", ChatChannelEnum::GLOBAL},
         {"sector", ChatChannelEnum::SECTOR},
         {"group", ChatChannelEnum::GROUP},
         {"alliance", ChatChannelEnum::ALLIANCE},
         {"members", ChatChannelEnum::MEMBERS},
         {"faction", ChatChannelEnum::FACTION}}};
    // Both the English and the translated name are accepted. They are compared in lower case, so
    // the caller must pass "global", not "Global". The record can be used unchecked because
    // CHANNELS contains all six channels.
    for (auto& [english, id] : NAMES)
        if (name == english || name == lowerCase(Localization::getString(getChannelFromId(id)->displayName))) return id;
    return ChatChannelEnum::UNKNOWN;
}

void ChatModel::activateChannel(ChatChannelEnum id) {
    const ChatChannelVO* channel = getChannelFromId(id);
    if (!channel) return;
    // Must come before setDefaultChannel(), which refuses channels that aren't active.
    _activeChannels[id] = channel;
    if (!_defaultChannel && id == ChatChannelEnum::GLOBAL) setDefaultChannel(channel);
    activeChannelUpdated.dispatch(_activeChannels);
}

// Closes a channel. If the player has written to it, he now writes to the sector channel, if that is open.
void ChatModel::deactivateChannel(ChatChannelEnum id) {
    if (!_activeChannels.erase(id)) return;
    if (_defaultChannel == getChannelFromId(id)) {
        auto sector = _activeChannels.find(ChatChannelEnum::SECTOR);
        // Set directly, since setDefaultChannel() would refuse null. onDefaultChannelUpdated isn't
        // sent here; listeners get activeChannelUpdated.
        _defaultChannel = sector == _activeChannels.end() ? nullptr : sector->second;
    }
    activeChannelUpdated.dispatch(_activeChannels);
}

void ChatModel::setDefaultChannel(const ChatChannelVO* channel) {
    if (!channel || !channel->playerSendable || !_activeChannels.contains(channel->channelID)) return;
    _defaultChannel = channel;
    onDefaultChannelUpdated.dispatch(*channel);
}

void ChatModel::overrideDefaultChannelByChannelID(ChatChannelEnum id) {
    setDefaultChannel(getChannelFromId(id));
    // The position counts all active channels in the order of their ids, including those that
    // can't be written to. With two active channels before the default one, it is 2. If the
    // requested channel was refused, the position of the previous default is sent, or nothing if
    // there is none.
    unsigned position = 0;
    for (auto& [active, channel] : _activeChannels) {
        if (channel == _defaultChannel) return onDefaultChannelOverriden.dispatch(position);
        ++position;
    }
}

const std::string& ChatModel::getPanelLogs(unsigned id) const {
    // Static, because a reference to it is returned.
    static const std::string none;
    auto panel = std::ranges::find(_chatPanels, id, &ChatPanelVO::id);
    return panel == _chatPanels.end() ? none : panel->logs;
}

void ChatModel::addChatLog(const ChatVO& line, const ChatChannelVO* room) {
    for (ChatPanelVO& panel : _chatPanels) {
        // A given room decides which panels show the line. Its colour and pattern still follow the
        // line's own channel.
        if (!panel.listeningToChannel((room ? room : line.channel)->channelID)) continue;
        // Each panel gets its own copy, as the conversion writes into the line.
        ChatVO shown = line;
        convertVOToText(shown);
        panel.addChatLog(std::move(shown));
        // True means that a line was added, false in rewriteChatLogs() that the whole text is new.
        // It is also sent if the panel has dropped an empty line.
        chatSignal.dispatch(panel.id, panel.logs, true);
    }
}

void ChatModel::rewriteChatLogs(unsigned id) {
    ChatPanelVO* panel = panelOf(id);
    if (!panel) return;
    panel->logs.clear();
    // Lines of muted players become empty but stay in the list, so another rewrite after unmuting
    // brings them back.
    for (ChatVO& line : panel->lines) {
        convertVOToText(line);
        panel->logs += line.localizedMessage;
    }
    chatSignal.dispatch(id, panel->logs, false);
}

void ChatModel::convertVOToText(ChatVO& line) const {
    line.localizedMessage.clear();
    if (isMuted(line.userID)) return;
    ChatChannelEnum channel = line.channel->channelID;
    bool fromSystem = channel == ChatChannelEnum::SYSTEM;
    bool fromServer = channel == ChatChannelEnum::BROADCAST || channel == ChatChannelEnum::WHISPER ||
                      channel == ChatChannelEnum::EVENT;
    // The substitute is stored in the line, so a later rewrite finds it there.
    if (fromServer && line.userName.empty()) line.userName = channel == ChatChannelEnum::EVENT ? "Unknown" : "Admin";

    // Whispers use the server's pattern but carry a player's words, which are inserted as written.
    // System, broadcast and event messages go through translate().
    const bool isWritten = !fromSystem && (!fromServer || channel == ChatChannelEnum::WHISPER);  // by a player
    // The name is placed within markup, and also in the link as "id:name", so its special
    // characters are encoded first.
    std::string name = StringUtil::htmlEncode(StringUtil::oneLine(line.userName));
    const char* pattern = fromServer ? SERVER_LINE : PLAYER_LINE;
    if (fromSystem) pattern = SYSTEM_LINE;
    line.localizedMessage = Localization::localizeStringWithTokens(
        pattern, {{"[[HexNumber.Color]]", hexadecimal(line.channel->channelColor)},
                  {"[[FactionHexNumber.Color]]", hexadecimal(CommonFunctionUtil::getFactionColor(line.userFaction))},
                  {"[[String.NameLink]]", StringUtil::htmlEncode(line.userID) + ":" + name},
                  {"[[String.PlayerName]]", name},
                  {"[[String.Message]]", isWritten ? line.message : Localization::translate(line.message)}});
}

void ChatModel::mutePlayer(const std::string& id) {
    // Switches between muted and not muted: erase() returns 0 if the id wasn't there. Text already
    // shown changes with the next rewriteChatLogs().
    if (!_muted.erase(id)) _muted.insert(id);
}

bool ChatModel::isBlocked(const std::string& id) const {
    return std::ranges::find(_blocked, id) != _blocked.end();
}

void ChatModel::addOrRemoveBlocked(const std::string& id) {
    // Works as a switch like mutePlayer(), but new ids go to the end, so the list keeps the order
    // in which players were blocked.
    if (!std::erase(_blocked, id)) _blocked.push_back(id);
}
