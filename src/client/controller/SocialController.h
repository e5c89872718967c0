/*
 * Declares the link between the server and the models for letters, alliances, leaderboards and
 * profiles. Callers use the public methods to send requests; none of these returns a result, as
 * answers arrive later in the private handlers and end up in the models. The two sets at the end
 * are shared by the handlers for letters and alliances and are emptied when the connection is
 * lost.
 */
#pragma once
#include <set>

#include "base/Context.h"
#include "enum/LeaderboardEnum.h"

// Declarations are enough here, as the class holds pointers and takes references. The source file
// includes the full types.
class AllianceModel;
class LeaderboardModel;
class MailModel;
class PlayerModel;
class ServerController;
class WarfrontModel;
struct AllianceBaselineResponse;
struct AllianceGenericResponse;
struct AllianceInviteResponse;
struct AllianceRosterResponse;
struct MailInboxResponse;
struct MailUnreadResponse;
struct PlayerProfileResponse;
struct PublicAlliancesResponse;

// Sends and receives everything about other players but the chat: letters, alliances, leaderboards, profiles and the
// list of current battles.
class SocialController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;

    void mailSendMessage(const std::string& recipient, const std::string& subject, const std::string& body);
    void mailSendAllianceMessage(const std::string& subject, const std::string& body);
    void mailGetMailbox();
    void mailGetMailDetail(const std::string& mailKey);
    void mailDelete(const std::vector<std::string>& mailKeys);
    void leaderboardRequest(LeaderboardEnum::Type type, LeaderboardEnum::Scope scope);
    // The name may be left out when the player's key is known.
    void leaderboardRequestPlayerProfile(const std::string& playerKey, const std::string& nameSearch = "");
    void allianceSendInvite(const std::string& playerKey);

private:
    // Registered in init() as the listener for a lost connection.
    void forgetRequests();
    void addEmailInvites();
    void handleMailInboxResponse(MailInboxResponse& response);
    void handleUnreadResponse(MailUnreadResponse& response);
    void handlePlayerProfile(PlayerProfileResponse& response);
    void handleAllianceBaselineResponse(AllianceBaselineResponse& response);
    void handleAllianceRosterResponse(AllianceRosterResponse& response);
    void handleAlliancePublicResponse(PublicAlliancesResponse& response);
    void handleAllianceGenericResponse(AllianceGenericResponse& response);
    void handleAllianceInviteResponse(AllianceInviteResponse& response);

    // Not owned. The pointers are null until inject() has filled them.
    AllianceModel* _allianceModel = nullptr;
    LeaderboardModel* _leaderboardModel = nullptr;
    MailModel* _mailModel = nullptr;
    PlayerModel* _playerModel = nullptr;
    ServerController* _serverController = nullptr;
    WarfrontModel* _warfrontModel = nullptr;
    // A key stays here even if the server doesn't answer, until forgetRequests() clears the set.
    std::set<std::string> _requestedAlliances;  // keys of alliances whose records have been requested
    std::set<std::string> _requestedRosters;    // keys of alliances whose members have been requested
};
