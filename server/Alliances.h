#pragma once
#include "server/Desk.h"
#include "server/World.h"
#include "service/server/outgoing/AllianceRequests.h"

class Mailroom;

class Alliances {
public:
    Alliances(Desk& desk, World& world, const Mailroom& mailroom);

    std::shared_ptr<Guild> found(Captain& leader, const std::string& name, bool open,
                                 const std::string& description) const;
    void join(Captain& captain, const Guild& guild, int rank) const;

private:
    void baseline(Captain& captain, AllianceRequestBaselineRequest& request);
    void roster(Captain& captain, AllianceRequestRosterRequest& request);
    void create(Captain& captain, AllianceCreateAllianceRequest& request);
    void setMotd(Captain& captain, AllianceSetMOTDRequest& request);
    void setDescription(Captain& captain, AllianceSetDescriptionRequest& request);
    void setPublic(Captain& captain, AllianceSetPublicRequest& request);
    void promote(Captain& captain, AlliancePromoteRequest& request);
    void demote(Captain& captain, AllianceDemoteRequest& request);
    void kick(Captain& captain, AllianceKickRequest& request);
    void leave(Captain& captain, AllianceLeaveRequest& request);
    void askToJoin(Captain& captain, AllianceJoinRequest& request);
    void invite(Captain& captain, AllianceSendInviteRequest& request);
    void ignoreInvites(Captain& captain, AllianceIgnoreInvitesRequest& request);
    void listPublic(Captain& captain, AllianceRequestPublicsRequest& request);

    std::vector<std::shared_ptr<Captain>> members(const std::string& alliance) const;
    void tell(Captain& captain, const std::string& alliance) const;
    void change(Captain& captain, const std::string& text, std::string AllianceData::*field);
    void setRank(Captain& captain, const std::string& playerKey, bool up);
    void dismiss(Captain& captain) const;

    World& _world;
    const Mailroom& _mailroom;
};
