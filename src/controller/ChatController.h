#pragma once
#include "base/Context.h"

class ChatModel;
class SectorModel;
class ServerController;
struct ChatBaselineResponse;
struct ChatChannelVO;
struct ChatResponse;

// Sends the player's chat messages, and adds received ones to the log. Places and alliances in them become links.
class ChatController : public Injectable {
public:
    bool chatHasFocus = false;  // the player is typing in the chat, so keys must have no other effect

    void inject(Context& context) override;
    void init() override;

    // The text must be escaped already.
    void sendChatMessageWithDefaultChannel(const std::string& text);
    void handleSlashCommand(const std::string& text);
    void linkCoords(int x, int y);  // posts a place of the current sector; in hundreds of world units

    void sendUnblockOrBlock(const std::string& playerKey);
    void sendReportChat(const std::string& playerKey);

    // Adds a message of the client itself, written as markup. It appears in the tabs that show the channel `room`.
    void addSystemMessage(std::string text, const ChatChannelVO* room = nullptr);

private:
    void recievedMessage(ChatResponse& response);
    void addBlockedUsers(ChatBaselineResponse& baseline);
    void onPlayerUpdate(int kind, const std::string& before, const std::string& after);
    void joinSectorChat(const std::string& sectorID);
    void sendChannelMessage(int channel, const std::string& text);
    void addMessage(const ChatResponse& response);

    // "120,45" means a place in the sector of the sender, whose client adds that sector: "120,45(sector.7)".
    bool isPlace(double x, double y) const;
    bool mayExist(const std::string& sectorID) const;
    std::string withSector(const std::string& text) const;
    std::string withPlaceLinks(std::string_view text) const;
    std::string withLinks(const std::string& text) const;

    ChatModel* _chatModel = nullptr;
    SectorModel* _sectorModel = nullptr;
    ServerController* _serverController = nullptr;
};
