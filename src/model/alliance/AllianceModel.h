#pragma once
#include <map>
#include <set>

#include "base/Signal.h"
#include "model/Model.h"
#include "model/alliance/AllianceVO.h"

// The alliances that the player has heard of, and those that would have him.
class AllianceModel : public Model {
public:
    using Alliances = std::map<std::string, std::shared_ptr<AllianceVO>>;  // by key
    using Invites = std::map<std::string, AllianceInviteVO>;               // by the alliance's key

    // A new record takes over the members that are known already.
    void addAlliance(const std::shared_ptr<AllianceVO>& alliance);
    void addOpenAlliances(const std::vector<std::shared_ptr<AllianceVO>>& alliances);
    void addInvitedAlliance(const AllianceInviteVO& invite);
    void updateMembers(const std::string& allianceKey, const AllianceMembers& members);
    void handleGenericMessage(int result, const std::string& allianceKey);

    // Mails invite as well: once the alliance itself is known, that counts as an invitation.
    void setEmailInvites(std::set<std::string> allianceKeys) { _emailInvites = std::move(allianceKeys); }
    void addEmailInvites();

    const Alliances& getAlliances() const { return _alliances; }
    const Invites& getAllianceInvites() const { return _invites; }

    Signal<const std::string&, AllianceVO&> onAllianceUpdated;
    Signal<const Alliances&> onOpenAlliancesUpdated;
    Signal<const Invites&> onInvitedAlliancesUpdated;
    Signal<const std::string&, const AllianceMembers&> onAllianceMembersUpdated;
    Signal<int, const std::string&> onGenericAllianceMessageRecieved;  // an AllianceResponseEnum

private:
    void store(Alliances& alliances, const std::shared_ptr<AllianceVO>& alliance);

    Alliances _alliances;
    Alliances _openAlliances;
    Invites _invites;
    std::set<std::string> _emailInvites;
    std::set<std::string> _followed;  // the mails that brought these are still there
};
