/*
 * Passes chat lines between captains and tells clients which rooms they have joined or left. say()
 * offers a line to all captains who are online, and hears() decides for each by faction, alliance,
 * rank, sector room and ignore list. That state lives in the accounts: greet() resets the sector
 * room and sends the rest at the start, and ignore(), setRank() and changeRoom() change it later.
 * tellInChat() goes around all this and writes to one captain directly.
 */
#include "server/ChatRooms.h"

#include <algorithm>

#include "base/Letters.h"
#include "base/Log.h"
#include "enum/server/AllianceRankEnum.h"
#include "enum/server/ChatChannelEnum.h"
#include "enum/server/ChatResponseCodeEnum.h"
#include "service/server/incoming/ChatResponses.h"

using Channel = ChatChannelEnum;

namespace {

const Logger theLog("Chat");

void tellRoom(Account& captain, ChatResponseCodeEnum code, Channel channel) {
    ChatResponse response;
    response.responseCode = code;
    response.channel = channel;
    captain.send(response);
}

bool isMember(const Account& captain) {
    return captain.allianceRank >= AllianceRankEnum::MEMBER;
}

// The ignore list comes first and holds for all channels.
bool hears(const Account& listener, const Account& speaker, Channel channel) {
    if (ChatRooms::blocks(listener, speaker)) return false;
    const BaselinePlayerData& own = listener.player();
    const BaselinePlayerData& other = speaker.player();
    switch (channel) {
        case Channel::GLOBAL:
            return true;
        case Channel::FACTION:
            return own.faction == other.faction;
        case Channel::ALLIANCE:
            // Two captains without an alliance have equal, empty names, so the check for an empty
            // one keeps them apart.
            return !other.alliance.empty() && own.alliance == other.alliance;
        case Channel::MEMBERS:
            // Stricter than ALLIANCE: someone in the same alliance with a rank below MEMBER hears
            // that channel, but not this one.
            return isMember(listener) && isMember(speaker) && own.alliance == other.alliance;
        case Channel::SECTOR:
            return listener.sectorRoom == speaker.sectorRoom;
        default:
            // On other channels, the line only returns to its speaker.
            return &listener == &speaker;
    }
}

}  // namespace

ChatRooms::ChatRooms(Desk& desk, World& world) : _world(world) {
    desk.take(this, &ChatRooms::say);
    desk.take(this, &ChatRooms::ignore);
    desk.take(this, &ChatRooms::report);
    desk.take(this, &ChatRooms::changeRoom);
}

void ChatRooms::greet(Account& captain) const {
    captain.sectorRoom.clear();  // the client asks for its sector's room as soon as it knows the sector
    ChatBaselineResponse baseline;
    baseline.ignoredPlayers = captain.ignored;
    baseline.allianceRank = captain.allianceRank;
    captain.send(baseline);
    for (Channel channel : {Channel::GLOBAL, Channel::FACTION})
        tellRoom(captain, ChatResponseCodeEnum::ROOM_JOINED, channel);
    if (isMember(captain)) tellRoom(captain, ChatResponseCodeEnum::ROOM_JOINED, Channel::MEMBERS);
}

// Works one way: the speaker's own list doesn't matter here.
bool ChatRooms::blocks(const Account& listener, const Account& speaker) {
    return std::ranges::count(listener.ignored, speaker.key()) > 0;
}

void ChatRooms::setRank(Account& captain, AllianceRankEnum allianceRank) {
    const bool before = isMember(captain);
    captain.allianceRank = allianceRank;
    // Only crossing the MEMBER rank opens or closes the room. A promotion from MEMBER to a higher
    // rank sends nothing.
    if (isMember(captain) == before) return;
    tellRoom(captain, before ? ChatResponseCodeEnum::ROOM_LEFT : ChatResponseCodeEnum::ROOM_JOINED, Channel::MEMBERS);
}

// The line is also sent to its speaker: clients don't show their own lines by themselves.
void ChatRooms::say(Account& captain, ChatSendChatRequest& request) {
    ChatResponse line;
    line.responseCode = ChatResponseCodeEnum::OK;
    line.channel = request.channel;
    // The sender's details come from the account, so a request only chooses the channel and the
    // text.
    line.senderKey = captain.key();
    line.senderName = captain.player().name;
    line.senderFaction = captain.player().faction;
    line.message = shortened(request.message, request.LONGEST);
    for (auto& listener : _world.captains)
        if (listener->online() && hears(*listener, captain, request.channel)) listener->send(line);
}

void ChatRooms::ignore(Account& captain, ChatIgnoreChatRequest& request) {
    // The same request adds and removes: with A on the list, it takes A off, and the next one puts
    // A back. As erasing comes first, a key is never listed twice. Unknown players aren't added.
    bool forgiven = std::erase(captain.ignored, request.playerKey) > 0;
    if (!forgiven && _world.find(request.playerKey)) captain.ignored.push_back(request.playerKey);
    _world.touch();
}

void ChatRooms::report(Account& captain, ChatReportChatRequest& request) {
    theLog.info("{0} reports {1}", captain.key(), request.playerKey);
}

void ChatRooms::changeRoom(Account& captain, ChatChangeRoomRequest& request) {
    // From room "a" to "b", the client is told ROOM_LEFT, then ROOM_JOINED. An empty key only
    // leaves, and the first request after greet() only joins.
    if (!captain.sectorRoom.empty()) tellRoom(captain, ChatResponseCodeEnum::ROOM_LEFT, request.channel);
    captain.sectorRoom = request.roomKey;
    if (!request.roomKey.empty()) tellRoom(captain, ChatResponseCodeEnum::ROOM_JOINED, request.channel);
}

// Doesn't ask hears(), so neither rank nor the ignore list holds these lines back.
void tellInChat(Account& captain, const std::string& text) {
    ChatResponse line;
    line.responseCode = ChatResponseCodeEnum::OK;
    line.senderKey = captain.key();  // a click on the name opens this player's profile
    line.senderName = captain.text("CodeString.Toast.Alert");
    line.message = text;
    // The last line's tab is marked if another one is open: SECTOR, which shows the server's lines in red.
    for (Channel channel : {Channel::ALLIANCE, Channel::MEMBERS, Channel::FACTION, Channel::GLOBAL, Channel::SYSTEM}) {
        line.channel = channel;
        captain.send(line);
    }
}
