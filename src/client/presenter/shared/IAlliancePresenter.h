#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "presenter/ICastovarPresenter.h"

class AllianceVO;
struct AllianceInviteVO;
struct AllianceMemberData;
enum class AllianceResponseEnum : int;

// For the alliance windows. The server decides on all requests; listeners get its answers.
class IAlliancePresenter : public ICastovarPresenter {
public:
    using Alliances = std::map<std::string, std::shared_ptr<AllianceVO>>;  // by key
    using Invites = std::map<std::string, AllianceInviteVO>;               // by the key of the alliance
    using Members = std::vector<std::shared_ptr<AllianceMemberData>>;

    virtual void allianceBaselineRequest(const std::string& allianceKey) = 0;
    virtual void allianceRosterRequest(const std::string& allianceKey) = 0;
    virtual void alliancePublicAllianceRequest() = 0;  // requests the public alliances of the player's faction
    virtual void allianceCreateRequest(const std::string& name, bool isPublic, const std::string& description) = 0;
    virtual void allianceJoin(const std::string& allianceKey) = 0;
    virtual void allianceLeave() = 0;
    virtual void allianceIgnoreInvites() = 0;

    // For officers and leaders. Only a leader can make the alliance public or private. In a public alliance, every
    // member can invite players.
    virtual void allianceSetMOTD(const std::string& motd) = 0;
    virtual void allianceSetDescription(const std::string& description) = 0;
    virtual void allianceSetPublic(bool isPublic) = 0;
    virtual void alliancePlayerPromote(const std::string& playerKey) = 0;
    virtual void alliancePlayerDemote(const std::string& playerKey) = 0;
    virtual void alliancePlayerKick(const std::string& playerKey) = 0;
    virtual void allianceSendInvite(const std::string& playerKey) = 0;

    virtual const Invites& getAllianceInvites() const = 0;
    virtual void sendGetMailboxMessage() = 0;  // some invitations come by mail

    virtual void addOnAllianceUpdatedListener(const Listener<const std::string&, AllianceVO&>& listener) = 0;
    virtual void addOnAllianceMembersUpdatedListener(const Listener<const std::string&, const Members&>& listener) = 0;
    virtual void addOnOpenAlliancesUpdatedListener(const Listener<const Alliances&>& listener) = 0;
    virtual void addOnInvitedAlliancesUpdatedListener(const Listener<const Invites&>& listener) = 0;
    // called with the alliance's key
    virtual void addOnGenericAllianceMessageRecievedListener(
        const Listener<AllianceResponseEnum, const std::string&>& listener) = 0;
};
