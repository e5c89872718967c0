#pragma once
#include "base/Context.h"

class ChatModel;
class SectorModel;
class ServerController;
struct ChatBaselineResponse;
struct ChatChannelVO;
struct ChatResponse;
enum class ChatChannelEnum : int;
enum class PlayerUpdateEnum : int;

// Sends the player's chat messages, and adds received messages to the log. Places and alliances in received messages
// become links.
class ChatController : public Injectable {
public:
    bool chatHasFocus = false;  // the player is typing in the chat, so keys must have no other effect

    void inject(Context& context) override;
    void init() override;

    // `text` must be HTML-escaped already, also for handleSlashCommand().
    void sendChatMessageWithDefaultChannel(const std::string& text);
    void handleSlashCommand(const std::string& text);
    void linkCoords(int x, int y);  // sends a place of the current sector; in hundreds of world units

    void sendUnblockOrBlock(const std::string& playerKey);
    void sendReportChat(const std::string& playerKey);

    // Adds a message of the client itself, written as markup. It appears in the tabs that show the channel `room`, by
    // default in the sector's tab.
    void addSystemMessage(std::string text, const ChatChannelVO* room = nullptr);

private:
    void recievedMessage(ChatResponse& response);
    void addBlockedUsers(ChatBaselineResponse& baseline);
    void onPlayerUpdate(PlayerUpdateEnum kind, const std::string& before, const std::string& after);
    void joinSectorChat(const std::string& sectorID);
    void sendChannelMessage(ChatChannelEnum channel, const std::string& text);
    void addMessage(const ChatResponse& response);

    // Players write a place as "120,45". The sender's client adds his sector: "120,45(sector.7)".
    bool isPlace(double x, double y) const;
    bool mayExist(const std::string& sectorID) const;
    std::string withSector(const std::string& text) const;
    std::string withPlaceLinks(std::string_view text) const;
    std::string withLinks(const std::string& text) const;

    ChatModel* _chatModel = nullptr;
    SectorModel* _sectorModel = nullptr;
    ServerController* _serverController = nullptr;
};
