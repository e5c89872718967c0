/*
 * Sorts what the player typed: a guest is refused before anything else is looked at, so his slash
 * commands do not run either.
 */
#include "presenter/shared/ChatPresenter.h"

#include "Application.h"
#include "event/ServerEvent.h"
#include "service/ExternalInterfaceAPI.h"

void ChatPresenter::sendChatMessage(const std::string& text) {
    if (application->NETWORK == Application::NETWORK_GUEST) {
        ExternalInterfaceAPI::logConsole("Guest Chat Restriction");
        _events->dispatch(ServerEvent(ServerEvent::GUEST_RESTRICTION));
    } else if (text.starts_with('/')) {
        _chatController->handleSlashCommand(text);
    } else {
        // Empty text ends up here too, as it has no leading slash.
        _chatController->sendChatMessageWithDefaultChannel(text);
    }
}
