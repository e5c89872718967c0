#pragma once
#include "server/Desk.h"
#include "server/World.h"
#include "service/server/outgoing/ChatRequests.h"

class ChatRooms {
public:
    ChatRooms(Desk& desk, World& world);
    void greet(Account& captain) const;
    static bool blocks(const Account& listener, const Account& speaker);
    static void rise(Account& captain, int allianceRank);  // or fall; recruits have no part in the members' room

private:
    void say(Account& captain, ChatSendChatRequest& request);
    void ignore(Account& captain, ChatIgnoreChatRequest& request);
    void report(Account& captain, ChatReportChatRequest& request);
    void changeRoom(Account& captain, ChatChangeRoomRequest& request);

    World& _world;
};
