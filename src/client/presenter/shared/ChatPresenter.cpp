/*
 * Sends chat text, or runs it as a command after a slash, unless guests are refused.
 */
#include "presenter/shared/ChatPresenter.h"

void ChatPresenter::sendChatMessage(const std::string& text) {
    if (refusesGuest("Chat")) return;
    if (text.starts_with('/'))
        _chatController->handleSlashCommand(text);
    else
        _chatController->sendChatMessageWithDefaultChannel(text);
}
