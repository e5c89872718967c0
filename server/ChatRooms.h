#pragma once
#include "server/Desk.h"
#include "server/World.h"
#include "service/server/outgoing/ChatRequests.h"

class ChatRooms {
public:
    ChatRooms(Desk& desk, World& world);
    void greet(Captain& captain) const;

private:
    void say(Captain& captain, ChatSendChatRequest& request);
    void ignore(Captain& captain, ChatIgnoreChatRequest& request);
    void report(Captain& captain, ChatReportChatRequest& request);
    void changeRoom(Captain& captain, ChatChangeRoomRequest& request);

    World& _world;
};
