#pragma once
#include <map>
#include <set>

#include "base/Signal.h"
#include "model/Model.h"
#include "model/alliance/AllianceVO.h"

enum class AllianceResponseEnum : int;

// The alliances that the client knows, and the invitations to the player.
class AllianceModel : public Model {
public:
    using Alliances = std::map<std::string, std::shared_ptr<AllianceVO>>;  // by key
    using Invites = std::map<std::string, AllianceInviteVO>;               // by the alliance's key

    // Replaces the record with the same key. The new record keeps the old one's members.
    void addAlliance(const std::shared_ptr<AllianceVO>& alliance);
    void addOpenAlliances(const std::vector<std::shared_ptr<AllianceVO>>& alliances);
    void addInvitedAlliance(const AllianceInviteVO& invite);
    void updateMembers(const std::string& allianceKey, const AllianceMembers& members);
    void handleGenericMessage(AllianceResponseEnum result, const std::string& allianceKey);

    // Some invitations come by mail. They are added to the list of invitations as soon as the alliance's record is
    // known.
    void setEmailInvites(std::set<std::string> allianceKeys) { _emailInvites = std::move(allianceKeys); }
    void addEmailInvites();

    const Alliances& getAlliances() const { return _alliances; }
    const Invites& getAllianceInvites() const { return _invites; }

    Signal<const std::string&, AllianceVO&> onAllianceUpdated;
    Signal<const Alliances&> onOpenAlliancesUpdated;
    Signal<const Invites&> onInvitedAlliancesUpdated;
    Signal<const std::string&, const AllianceMembers&> onAllianceMembersUpdated;
    Signal<AllianceResponseEnum, const std::string&> onGenericAllianceMessageRecieved;  // with the alliance's key

private:
    void store(Alliances& alliances, const std::shared_ptr<AllianceVO>& alliance);
    void forget(const std::string& allianceKey);

    Alliances _alliances;
    Alliances _openAlliances;
    Invites _invites;
    std::set<std::string> _emailInvites;
};
