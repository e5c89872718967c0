/*
 * Puts the members of each chat request through Fields in the order of the message, which
 * therefore has to stay fixed.
 */
#include "service/server/outgoing/ChatRequests.h"

#include "base/Fields.h"

void ChatSendChatRequest::fields(Fields& f) {
    f.i32(channel);
    f.str(playerKey);
    f.str(message);
}

void ChatIgnoreChatRequest::fields(Fields& f) {
    f.str(playerKey);
}

void ChatReportChatRequest::fields(Fields& f) {
    f.str(playerKey);
}

void ChatChangeRoomRequest::fields(Fields& f) {
    f.i32(channel);
    f.str(roomKey);
}
