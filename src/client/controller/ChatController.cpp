/*
 * Carries chat between the player, the server and the chat model. Outgoing text passes through
 * sendChannelMessage(), which adds the current sector to places. Incoming text passes through
 * addMessage(), which cleans it and turns places and alliances into links before it is logged. The
 * server's answers about joined and left rooms switch channels on and off in the model, and slash
 * commands can only write to channels that are on. A change of sector requests another sector
 * room, and a change of alliance switches the alliance channel.
 */
#include "controller/ChatController.h"

#include <algorithm>
#include <cmath>

#include "base/Letters.h"
#include "base/Log.h"
#include "base/Numbers.h"
#include "controller/ServerController.h"
#include "enum/PlayerUpdateEnum.h"
#include "enum/server/ChatChannelEnum.h"
#include "enum/server/ChatResponseCodeEnum.h"
#include "model/alliance/AllianceVO.h"
#include "model/chat/ChatModel.h"
#include "model/player/CurrentUser.h"
#include "model/sector/SectorModel.h"
#include "model/sector/SectorVO.h"
#include "service/language/Localization.h"
#include "service/server/incoming/ChatResponses.h"
#include "service/server/outgoing/ChatRequests.h"
#include "ui/modal/playerinfo/IgnoreListView.h"
#include "util/StringUtil.h"

namespace {

const Logger logger("ChatController");

// Serves the one-letter slash commands. UNKNOWN stands for a letter without a channel.
ChatChannelEnum channelOfLetter(char letter) {
    switch (letter) {
        case 's':
            return ChatChannelEnum::SECTOR;
        case 'g':
            return ChatChannelEnum::GLOBAL;
        case 'a':
            return ChatChannelEnum::ALLIANCE;
        case 'f':
            return ChatChannelEnum::FACTION;
        case 'm':
            return ChatChannelEnum::MEMBERS;
        default:
            return ChatChannelEnum::UNKNOWN;
    }
}

// `target` and `shown` must be escaped already.
std::string link(const char* color, const std::string& target, std::string_view shown) {
    // The target stands between single quotes, so an unescaped quote in it would end the attribute
    // early.
    std::string markup = std::string("<font color='") + color + "'><a href='event:" + target + "'>";
    return markup.append(shown) + "</a></font>";
}

// The chat log adds no line break to system messages, so they must end with one.
void endLine(std::string& text) {
    if (!text.ends_with('\n')) text += '\n';
}

// Applies `change` to the pieces between single spaces and joins the results with the same spaces.
// Two spaces in a row enclose an empty word, so `change` must accept one; an empty text is one
// empty word.
template <class Change>
std::string eachWord(std::string_view text, Change change) {
    std::string result;
    for (std::size_t at = 0;;) {
        // Without another space, find() returns npos, which min() turns into the end of the text.
        std::size_t end = std::min(text.find(' ', at), text.size());
        result += change(text.substr(at, end - at));
        if (end == text.size()) return result;
        result += ' ';
        at = end + 1;
    }
}

}  // namespace

void ChatController::inject(Context& context) {
    context.fill(_chatModel, _sectorModel, _serverController);
}

void ChatController::init() {
    _serverController->receive<ChatResponse>(on<&ChatController::recievedMessage>(this));
    _serverController->receive<ChatBaselineResponse>(on<&ChatController::addBlockedUsers>(this));
    _sectorModel->addSectorChangeListener(on<&ChatController::joinSectorChat>(this));
    currentUser().onPlayerUpdate.add(on<&ChatController::onPlayerUpdate>(this));
}

void ChatController::sendChatMessageWithDefaultChannel(const std::string& text) {
    if (!_chatModel->defaultChannel()) {
        _chatModel->setDefaultChannel(ChatModel::getChannelFromId(ChatChannelEnum::SECTOR));
        logger.error("Whoa there guy no default channel trying to set the default to sector.");
    }
    // Asked again, as the fallback above may not have found a sector channel either.
    if (const ChatChannelVO* channel = _chatModel->defaultChannel())
        sendChannelMessage(channel->channelID, text);
    else
        logger.fatal("YOU HAVE NO SECTOR CHANNEL SOMETHING IS MESSED UP! GAME OVER MAN GAME OVER");
}

void ChatController::handleSlashCommand(const std::string& text) {
    std::size_t blank = std::min(text.find(' '), text.size());
    // The first character is the slash, so "/S hello" gives the command "s". A lone slash gives an
    // empty command and is ignored.
    std::string command = lowerCase(text.substr(0, blank)).erase(0, 1);
    if (command.empty()) return;
    auto is = [&](const char* key) { return command == Localization::getString(key); };
    if (is("CodeString.Chat.SlashCommand.GetChannelUsers")) return;  // servers don't send the users of a channel
    if (is("CodeString.Chat.SlashCommand.ListBlockedUsers")) {
        showView<IgnoreListView>();
        return;
    }
    // A single letter is looked up in the switch above, a longer command by the channel's name.
    const ChatChannelEnum channel =
        command.size() == 1 ? channelOfLetter(command[0]) : ChatModel::getChannelIdFromName(command);
    // The message begins after the blank. For "/s" alone, min(3, 2) yields 2, the end of the text,
    // where substr() still returns an empty string; a position of 3 would throw.
    if (_chatModel->activeChannels().contains(channel))
        sendChannelMessage(channel, text.substr(std::min(blank + 1, text.size())));
    if (is("CodeString.Chat.SlashCommand.Help"))
        addSystemMessage(Localization::getString("CodeString.Chat.Message.HelpText"), _chatModel->defaultChannel());
}

void ChatController::linkCoords(int x, int y) {
    const ChatChannelVO* channel = _chatModel->defaultChannel();
    // Only the bare "120,45" is built here, as sendChannelMessage() appends the sector.
    if (channel) sendChannelMessage(channel->channelID, std::to_string(x) + "," + std::to_string(y));
}

void ChatController::sendChannelMessage(ChatChannelEnum channel, const std::string& text) {
    ChatSendChatRequest request;
    request.channel = channel;
    request.playerKey = currentUser().id;
    request.message = withSector(text);
    _serverController->send(request);
}

void ChatController::sendUnblockOrBlock(const std::string& playerKey) {
    // Toggles the entry first, so that isBlocked() below tells the new state and picks the
    // matching message.
    _chatModel->addOrRemoveBlocked(playerKey);
    _serverController->send(&ChatIgnoreChatRequest::playerKey, playerKey);
    addSystemMessage(
        Localization::getString(_chatModel->isBlocked(playerKey) ? "CodeString.Chat.Message.BlockedUser"
                                                                 : "CodeString.Chat.Message.UnblockedUser"),
        _chatModel->defaultChannel());
}

void ChatController::sendReportChat(const std::string& playerKey) {
    _serverController->send(&ChatReportChatRequest::playerKey, playerKey);
}

void ChatController::addSystemMessage(std::string text, const ChatChannelVO* room) {
    endLine(text);
    const ChatChannelVO* channel = ChatModel::getChannelFromId(ChatChannelEnum::SYSTEM);
    // The text goes into the log as it is, without escaping or links, because callers pass markup.
    // The entry itself belongs to the SYSTEM channel, while `room` decides where it is shown.
    _chatModel->addChatLog({"none", "", "", channel, std::move(text), ""}, room);
}

void ChatController::recievedMessage(ChatResponse& response) {
    switch (response.responseCode) {
        case ChatResponseCodeEnum::OK:
            return addMessage(response);
        case ChatResponseCodeEnum::ROOM_JOINED:
            logger.info("SUCCESS: Room Joined {}", int(response.channel));
            // From now on, handleSlashCommand() accepts this channel.
            return _chatModel->activateChannel(response.channel);
        case ChatResponseCodeEnum::ROOM_LEFT:
            logger.info("SUCCESS: Room Left {}", int(response.channel));
            return _chatModel->deactivateChannel(response.channel);
        case ChatResponseCodeEnum::NO_SUCH_PLAYER:
            return logger.error("ERROR: No Such Player");
        case ChatResponseCodeEnum::NO_SUCH_CHAT_ROOM:
            return logger.error("ERROR: No Chat Channel");
        default:
            return;
    }
}

void ChatController::addMessage(const ChatResponse& response) {
    const ChatChannelVO* channel = ChatModel::getChannelFromId(response.channel);
    if (!channel) return logger.warn("A message on the unknown channel {} is left out.", int(response.channel));
    // The sender's client has escaped the text.
    std::string message = StringUtil::htmlDecode(shortened(response.message, ChatSendChatRequest::LONGEST));
    const bool fromSystem = response.channel == ChatChannelEnum::SYSTEM;
    // Players' messages are kept on one line: after a line break, a player could imitate a message from somebody else.
    bool fromServer =
        fromSystem || response.channel == ChatChannelEnum::BROADCAST || response.channel == ChatChannelEnum::EVENT;
    // This must follow the decoding, or a line break written as an HTML entity would slip through.
    if (!fromServer) message = StringUtil::oneLine(message);
    if (fromSystem) endLine(message);
    constexpr std::size_t LONGEST_NAME = 100;  // bytes; a longer name would fill the log
    // The order matters: the text is encoded before withLinks() adds its markup, as the tags of
    // the links would otherwise be shown as text. It also gives link() the escaped parts that it
    // needs.
    _chatModel->addChatLog({response.senderKey, shortened(response.senderName, LONGEST_NAME), response.senderFaction,
                            channel, withLinks(StringUtil::htmlEncode(message)), ""});
}

void ChatController::addBlockedUsers(ChatBaselineResponse& baseline) {
    _chatModel->setBlockedList(baseline.ignoredPlayers);
    currentUser().allianceRank = baseline.allianceRank;
}

void ChatController::onPlayerUpdate(PlayerUpdateEnum kind, const std::string& before, const std::string& after) {
    // Changing from one alliance to another keeps the channel active; only an empty new value
    // switches it off.
    if (kind != PlayerUpdateEnum::TYPE_ALLIANCE || before == after) return;
    if (after.empty())
        _chatModel->deactivateChannel(ChatChannelEnum::ALLIANCE);
    else
        _chatModel->activateChannel(ChatChannelEnum::ALLIANCE);
}

// Three sectors share a room: of nine consecutive numbers the first, fourth and seventh, the second, fifth and eighth,
// or the third, sixth and ninth.
void ChatController::joinSectorChat(const std::string& sectorID) {
    // Without a sector id, the player joins the room of sector 1, "sector.1.0".
    const int number = sectorID.empty() ? 1 : SectorVO::numberOf(sectorID);
    // For sector 14, the row is 14 % 3 = 2 and the block is floor(13 / 9) = 1, so the room is
    // "sector.2.1", shared with 11 and 17. A remainder of 0 counts as row 3.
    int row = number % 3 ? number % 3 : 3;
    // Subtracting 1 keeps sector 9 in block 0, together with 3 and 6.
    int block = int(std::floor((number - 1.0) / 9));
    ChatChangeRoomRequest request;
    request.channel = ChatChannelEnum::SECTOR;
    request.roomKey = "sector." + std::to_string(row) + "." + std::to_string(block);
    _serverController->send(request);
    logger.info("Change Room Request: Sector Channel {}", sectorID);
}

// Coordinates are in hundreds of world units, so a width of 35000 allows x from 0 to 350, both
// included. NaN fails these comparisons and is no place.
bool ChatController::isPlace(double x, double y) const {
    constexpr double UNKNOWN_SECTOR = 35000;
    double width = _sectorModel->width() > 0 ? _sectorModel->width() : UNKNOWN_SECTOR;
    double height = _sectorModel->height() > 0 ? _sectorModel->height() : UNKNOWN_SECTOR;
    return x >= 0 && x <= width * 0.01 && y >= 0 && y <= height * 0.01;
}

// Players can type any sector id. A link to a sector that doesn't exist would lead the reader to his own base.
bool ChatController::mayExist(const std::string& sectorID) const {
    // While no destinations are known, nothing can be ruled out, so any id passes. The current
    // sector passes even if it has no name in the list.
    return _sectorModel->destinations().empty() || sectorID == _sectorModel->sectorID() ||
           !_sectorModel->getSectorNameFromID(sectorID).empty();
}

std::string ChatController::withSector(const std::string& text) const {
    return eachWord(text, [&](std::string_view word) {
        std::string result(word);
        std::size_t comma = word.find(',');
        // Words without a comma, or with nothing after the first one, such as "hello,", stay as
        // they are.
        if (comma == std::string::npos || comma + 1 == word.size()) return result;
        bool place = isPlace(textNumber(word.substr(0, comma)), textNumber(word.substr(comma + 1)));
        return place ? result + "(" + _sectorModel->sectorID() + ")" : result;
    });
}

std::string ChatController::withPlaceLinks(std::string_view text) const {
    return eachWord(text, [&](std::string_view word) {
        std::size_t comma = word.find(',');
        // The bracket is searched from the comma on. Without a comma, the search starts at the
        // word's end and finds nothing, so the next check covers both cases.
        std::size_t sector = word.find('(', std::min(comma, word.size()));
        if (sector == std::string::npos || !word.ends_with(')')) return std::string(word);
        double x = textNumber(word.substr(0, comma));
        // In "120,45(sector.7)" the comma is at 3 and the bracket at 6, so y has 6 - 3 - 1 = 2
        // characters. The id has 16 - 6 - 2 = 8, which leaves out both brackets.
        double y = textNumber(word.substr(comma + 1, sector - comma - 1));
        const std::string sectorID(word.substr(sector + 1, word.size() - sector - 2));
        if (!isPlace(x, y) || !mayExist(sectorID)) return std::string(word);
        // The target is built from the parsed numbers, while the reader sees the word as it was
        // typed.
        return link("#a9dcff", "CoordLink." + numberText(x) + "," + numberText(y) + "," + sectorID, word);
    });
}

// Turns places, and alliances written as "[alliance.Star Wolves]", into links.
std::string ChatController::withLinks(const std::string& text) const {
    constexpr std::string_view TAG = "[alliance.";
    std::string result;
    std::string_view rest = text;
    // `rest` is the text not yet written to the result, and `at` is a position in it. Tags are
    // found before the text is split into words, because alliance names may contain spaces.
    for (std::size_t at = 0; (at = rest.find(TAG, at)) != std::string::npos;) {
        std::size_t begin = at + TAG.size();
        std::size_t end = rest.find_first_of("[]", begin);
        // An unclosed tag, an empty name or another "[" inside the name makes no link. The search
        // goes on behind the tag, and `rest` keeps the text: in "[alliance.[alliance.A]" the first
        // tag stays plain and the second becomes a link.
        if (end == std::string::npos || end == begin || rest[end] == '[') {
            at = begin;
            continue;
        }
        std::string name(rest.substr(begin, end - begin));
        // Place links are made only in the text around the tags, so a name that looks like a place
        // can't put one link inside another.
        result += withPlaceLinks(rest.substr(0, at)) + link("#2ecc71", "AllianceLink." + AllianceVO::keyOf(name), name);
        // Drops everything up to and including "]", so the search starts again at 0.
        rest.remove_prefix(end + 1);
        at = 0;
    }
    return result + withPlaceLinks(rest);
}
