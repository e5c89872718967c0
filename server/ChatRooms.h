#pragma once
#include "server/Desk.h"
#include "server/World.h"
#include "service/server/outgoing/ChatRequests.h"

class ChatRooms {
public:
    ChatRooms(Desk& desk, World& world);
    void greet(Account& captain) const;
    static bool blocks(const Account& listener, const Account& speaker);
    // Sets the rank, and opens or closes the members' room, from which recruits are excluded.
    static void setRank(Account& captain, AllianceRankEnum allianceRank);

private:
    void say(Account& captain, ChatSendChatRequest& request);
    void ignore(Account& captain, ChatIgnoreChatRequest& request);
    void report(Account& captain, ChatReportChatRequest& request);
    void changeRoom(Account& captain, ChatChangeRoomRequest& request);

    World& _world;
};

// Writes a line of the server under each tab of the captain's chat, as the player sees only one of them.
void tellInChat(Account& captain, const std::string& text);
