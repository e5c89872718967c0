/*
 * Connects the server's messages about letters, alliances, leaderboards and profiles with the
 * models that hold them. Requests go out through ServerController, and answers come back through
 * the handlers that init() registers, some of them directly in a model. Invitations by letter take
 * several steps: the inbox yields alliance keys, unknown alliances are requested, and their
 * records lead to requests for the lists of members. Two sets of keys keep these steps from asking
 * twice during a connection.
 */
#include "controller/SocialController.h"

#include "controller/ServerController.h"
#include "enum/server/AllianceResponseEnum.h"
#include "model/alliance/AllianceModel.h"
#include "model/leaderboard/LeaderboardModel.h"
#include "model/mail/MailModel.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "model/warfront/WarfrontModel.h"
#include "service/server/incoming/AllianceResponses.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/incoming/MailResponses.h"
#include "service/server/outgoing/AllianceRequests.h"
#include "service/server/outgoing/LeaderboardRequests.h"
#include "service/server/outgoing/MailRequests.h"

// Must run before init(), which dereferences the server controller and binds handlers to the
// models' pointers.
void SocialController::inject(Context& context) {
    context.fill(_allianceModel, _leaderboardModel, _mailModel, _playerModel, _serverController, _warfrontModel);
}

void SocialController::init() {
    ServerController& server = *_serverController;
    server.onConnectionLost.add(on<&SocialController::forgetRequests>(this));
    server.receive<MailInboxResponse>(on<&SocialController::handleMailInboxResponse>(this));
    // Handlers bound to a model need nothing from this class. The others combine several models,
    // change the current user or convert the records first.
    server.receive<MailDetailResponse>(on<&MailModel::addMailDetail>(_mailModel));
    server.receive<MailUnreadResponse>(on<&SocialController::handleUnreadResponse>(this));
    server.receive<WarfrontUpdateResponse>(on<&WarfrontModel::importData>(_warfrontModel));
    server.receive<LeaderboardResponse>(on<&LeaderboardModel::updateLeaderboardEntry>(_leaderboardModel));
    server.receive<PlayerProfileResponse>(on<&SocialController::handlePlayerProfile>(this));
    server.receive<AllianceBaselineResponse>(on<&SocialController::handleAllianceBaselineResponse>(this));
    server.receive<AllianceRosterResponse>(on<&SocialController::handleAllianceRosterResponse>(this));
    server.receive<PublicAlliancesResponse>(on<&SocialController::handleAlliancePublicResponse>(this));
    server.receive<AllianceGenericResponse>(on<&SocialController::handleAllianceGenericResponse>(this));
    server.receive<AllianceInviteResponse>(on<&SocialController::handleAllianceInviteResponse>(this));
}

// Called when the connection is lost: the requests or their answers may be lost, too, so they are sent again. Windows
// that wait for an answer about an alliance let the player ask again.
void SocialController::forgetRequests() {
    _allianceModel->handleGenericMessage(AllianceResponseEnum::ALLIANCE_CREATION_FAILED_UNKNOWN, "");
    // With the keys gone, the next inbox or alliance record can trigger the same requests again.
    // Otherwise an answer lost with the connection would be missing for good.
    _requestedAlliances.clear();
    _requestedRosters.clear();
    _mailModel->forgetDeleted();
}

void SocialController::mailSendMessage(const std::string& recipient, const std::string& subject,
                                       const std::string& body) {
    MailSendMailRequest request;
    request.recipient = recipient;
    request.subject = subject;
    request.body = body;
    _serverController->send(request);
}

void SocialController::mailSendAllianceMessage(const std::string& subject, const std::string& body) {
    MailSendAllianceMailRequest request;
    request.subject = subject;
    request.body = body;
    _serverController->send(request);
}

void SocialController::mailGetMailbox() {
    _serverController->send(MailRequestInboxRequest());
}

void SocialController::mailGetMailDetail(const std::string& mailKey) {
    _serverController->send(&MailReadMailRequest::mail, mailKey);
}

void SocialController::mailDelete(const std::vector<std::string>& mailKeys) {
    _serverController->send(&MailDeleteMailRequest::mail, mailKeys);
}

// The type and scope travel together in one request; the entries that the server returns go
// straight to LeaderboardModel.
void SocialController::leaderboardRequest(LeaderboardEnum::Type type, LeaderboardEnum::Scope scope) {
    LeaderboardRequest request;
    request.type = type;
    request.scope = scope;
    _serverController->send(request);
}

// Both values are sent as they are, so a caller that looks for a key leaves the name empty.
void SocialController::leaderboardRequestPlayerProfile(const std::string& playerKey, const std::string& nameSearch) {
    LeaderboardRequestPlayerProfileRequest request;
    request.playerKey = playerKey;
    request.nameSearch = nameSearch;
    _serverController->send(request);
}

void SocialController::allianceSendInvite(const std::string& playerKey) {
    _serverController->send(&AllianceSendInviteRequest::playerKey, playerKey);
}

// Letters can invite the player to alliances that the client doesn't know yet. Each of these is requested only once, as
// there may be no alliance of that name.
void SocialController::handleMailInboxResponse(MailInboxResponse& response) {
    // The headers go in first, because the invitations read below come from the same model.
    _mailModel->addMailHeaders(response.mailData);
    _mailModel->checkCount();
    for (const std::string& key : _mailModel->getMailInvites()) {
        // A known alliance is skipped before its key is inserted. For an unknown one, insert()
        // reports whether the key is new: the first inbox that names it sends a request, and a
        // second inbox sends none.
        if (_allianceModel->getAlliances().contains(key) || !_requestedAlliances.insert(key).second) continue;
        _serverController->send(&AllianceRequestBaselineRequest::allianceKey, key);
    }
    addEmailInvites();  // for alliances whose records are known already
}

// Neither a letter nor the alliance's record contains the number of members, so the list of members is requested.
void SocialController::addEmailInvites() {
    _mailModel->followInvites(currentUser().alliance);
    _allianceModel->setEmailInvites(_mailModel->getMailInvites());
    _allianceModel->addEmailInvites();
    // A count of 0 means that the number isn't known yet. The key is inserted only in that case,
    // so an alliance whose count is known doesn't take up an entry. The alliance of an invite must
    // not be null here.
    for (const auto& [key, invite] : _allianceModel->getAllianceInvites())
        if (invite.alliance->memberCount == 0 && _requestedRosters.insert(key).second)
            _serverController->send(&AllianceRequestRosterRequest::allianceKey, key);
}

void SocialController::handleUnreadResponse(MailUnreadResponse& response) {
    _mailModel->updateCount(unsigned(response.unread), unsigned(response.total));
}

// Profiles don't say whether the server plays the player.
void SocialController::handlePlayerProfile(PlayerProfileResponse& response) {
    // The flag is copied from the known record before the new ones are handed over. A player who
    // isn't known yet keeps the value that came with the response.
    for (const auto& player : response.players)
        if (const auto known = _playerModel->getPlayer(player->id)) player->isNPC = known->isNPC;
    _playerModel->addPlayers(response.players);
}

// The record may describe an alliance other than the player's own, for example one that was
// requested because of a letter. The player's key, rank and settings are taken from the response
// in either case.
void SocialController::handleAllianceBaselineResponse(AllianceBaselineResponse& response) {
    CurrentUser& user = currentUser();
    user.setAlliance(response.playerAlliance);
    // Without this comparison, the record of an alliance that merely invites the player would
    // overwrite the name of his own.
    if (response.alliance->key == response.playerAlliance) user.allianceName = response.alliance->name;
    user.allianceRank = response.playerRank;
    user.isAllianceOpen = response.isAllianceOpen;
    user.allowAllianceInvites = response.allowAllianceInvites;
    // The model gets a new object made from the record. It must be there before addEmailInvites(),
    // which can then match the letters with it.
    _allianceModel->addAlliance(make<AllianceVO>(*response.alliance));
    addEmailInvites();
}

// The members are filed under the key in the response, so answers to several requests may arrive
// in any order.
void SocialController::handleAllianceRosterResponse(AllianceRosterResponse& response) {
    _allianceModel->updateMembers(response.allianceKey, response.members);
}

void SocialController::handleAlliancePublicResponse(PublicAlliancesResponse& response) {
    std::vector<std::shared_ptr<AllianceVO>> alliances;
    // The records are converted one by one and passed on as a whole list; an empty response passes
    // on an empty list.
    for (const auto& alliance : response.alliances) alliances.push_back(make<AllianceVO>(*alliance));
    _allianceModel->addOpenAlliances(alliances);
}

void SocialController::handleAllianceGenericResponse(AllianceGenericResponse& response) {
    using enum AllianceResponseEnum;
    // Joining and founding both change the player's alliance. Other answers leave the user as he
    // is and go on to the model below. This request bypasses _requestedAlliances, because the rank
    // is needed even if the alliance's record is known.
    if (response.responseEnum == JOINED || response.responseEnum == ALLIANCE_CREATED) {
        currentUser().setAlliance(response.allianceKey);
        // the answer brings the player's rank
        _serverController->send(&AllianceRequestBaselineRequest::allianceKey, response.allianceKey);
    }
    if (response.responseEnum == JOINED) _mailModel->followInvites(response.allianceKey);
    // Comes last, so that the user already has his new alliance when the model handles the answer.
    _allianceModel->handleGenericMessage(response.responseEnum, response.allianceKey);
}

// Unlike a letter, this invitation brings the alliance's record with it, so no request is needed
// before it can be added.
void SocialController::handleAllianceInviteResponse(AllianceInviteResponse& response) {
    _allianceModel->addInvitedAlliance(
        {response.inviterKey, response.inviterName, make<AllianceVO>(*response.alliance)});
}
