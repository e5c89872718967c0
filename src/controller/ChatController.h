#pragma once
#include "base/Context.h"

class ChatModel;
class SectorModel;
class ServerController;
struct ChatBaselineResponse;
struct ChatChannelVO;
struct ChatResponse;

// What the player says, and what he hears of others. Places and alliances that they name become links.
class ChatController : public Injectable {
public:
    bool chatHasFocus = false;  // keys belong to the chat alone

    void inject(Context& context) override;
    void init() override;

    // What the player has typed, escaped already.
    void sendChatMessageWithDefaultChannel(const std::string& text);
    void handleSlashCommand(const std::string& text);
    void linkCoords(int x, int y);  // tells the others of a place in this sector

    void sendUnblockOrBlock(const std::string& playerKey);
    void sendReportChat(const std::string& playerKey);

    // What the client itself has to say: markup. Answers are heard in the room where the player has asked.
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
