/*
 * Declares the service that answers captains' requests about alliances. The private handlers take
 * requests from the desk, and lead to a few shared helpers that change accounts and guilds in the
 * world. The public methods are for callers that act without a request; they check no permissions.
 */
#pragma once
#include "server/Desk.h"
#include "server/World.h"
#include "service/server/outgoing/AllianceRequests.h"

class Alliances {
public:
    Alliances(Desk& desk, World& world);

    void greet(Account& captain) const;  // sends the captain's own alliance, or else the open invitations
    // The name must be free and acceptable, and the leader without an alliance: neither is tested.
    std::shared_ptr<Guild> found(Account& leader, const std::string& name) const;
    // Overwrites a present membership without leaving that alliance first.
    void join(Account& captain, const Guild& guild, AllianceRankEnum rank) const;
    // Sends the alliance and its roster to all members, so that open windows show changes.
    void tellMembers(const std::string& alliance) const;

private:
    void baseline(Account& captain, AllianceRequestBaselineRequest& request);
    void roster(Account& captain, AllianceRequestRosterRequest& request);
    void create(Account& captain, AllianceCreateAllianceRequest& request);
    void setMotd(Account& captain, AllianceSetMOTDRequest& request);
    void setDescription(Account& captain, AllianceSetDescriptionRequest& request);
    void setPublic(Account& captain, AllianceSetPublicRequest& request);
    void promote(Account& captain, AlliancePromoteRequest& request);
    void demote(Account& captain, AllianceDemoteRequest& request);
    void kick(Account& captain, AllianceKickRequest& request);
    void leave(Account& captain, AllianceLeaveRequest& request);
    void askToJoin(Account& captain, AllianceJoinRequest& request);
    void invite(Account& captain, AllianceSendInviteRequest& request);
    void ignoreInvites(Account& captain, AllianceIgnoreInvitesRequest& request);
    void listPublic(Account& captain, AllianceRequestPublicsRequest& request);

    // The member of the captain's own alliance with that key, or null.
    std::shared_ptr<Account> fellow(const Account& captain, const std::string& playerKey) const;
    // The alliance may be a foreign one or unknown.
    void tell(Account& captain, const std::string& alliance) const;
    void sendRoster(Account& captain, const std::string& alliance) const;
    // `longest` is in characters; `field` is the text to replace.
    void changeText(Account& captain, const std::string& text, int longest, std::string AllianceData::*field);
    void shiftRank(Account& captain, const std::string& playerKey, int by);  // 1: promotes the member, -1: demotes
    // Sends the member a letter, but doesn't refresh the windows of others.
    void changeRank(Account& member, const Account& sender, AllianceRankEnum rank) const;
    void write(Account& member, const Account& sender, const std::string& news, const std::string& rank = "") const;
    // Ends the membership, then finds a new leader or dissolves the alliance if need be.
    void dismiss(Account& captain) const;
    void dissolve(const std::string& alliance) const;  // also takes back its invitations
    void replaceGoneLeader(const std::string& alliance) const;
    void acceptRecruit(Account& captain) const;
    // `inviter` may be null.
    void tellInvitation(Account& guest, const Guild& guild, const Account* inviter) const;

    // Holds the guilds and accounts; it must outlive this object.
    World& _world;
};
