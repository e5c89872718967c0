/*
 * Keeps three collections by alliance key: known alliances, open ones and invitations. The same
 * alliance can be in several of them, so changes to members or a removal go through all three.
 * Listeners are told after the collections have changed.
 */
#include "model/alliance/AllianceModel.h"

#include "enum/server/AllianceResponseEnum.h"

void AllianceModel::store(Alliances& alliances, const std::shared_ptr<AllianceVO>& alliance) {
    if (alliance->key.empty()) return;
    auto& known = alliances[alliance->key];
    // The new record takes over the old one's members before it replaces it; afterwards the old
    // one may be gone.
    if (known) alliance->keepMembers(*known);
    known = alliance;
    onAllianceUpdated.dispatch(alliance->key, *alliance);
}

void AllianceModel::addAlliance(const std::shared_ptr<AllianceVO>& alliance) {
    store(_alliances, alliance);
    auto open = _openAlliances.find(alliance->key);
    if (open != _openAlliances.end()) open->second = alliance;  // replaces the outdated record
}

void AllianceModel::addOpenAlliances(const std::vector<std::shared_ptr<AllianceVO>>& alliances) {
    // An empty list changes nothing and sends no signal. Other lists are merged in, and alliances
    // they don't name stay.
    if (alliances.empty()) return;
    for (const auto& alliance : alliances) store(_openAlliances, alliance);
    onOpenAlliancesUpdated.dispatch(_openAlliances);
}

void AllianceModel::addInvitedAlliance(const AllianceInviteVO& invite) {
    std::string key = invite.allianceKey();
    if (!key.empty()) {
        auto known = _invites.find(key);
        if (known != _invites.end()) invite.alliance->keepMembers(*known->second.alliance);
        _invites[key] = invite;
    }
    // Both signals are sent even if the key is empty and nothing was stored.
    onInvitedAlliancesUpdated.dispatch(_invites);
    handleGenericMessage(AllianceResponseEnum::INVITED, key);
}

void AllianceModel::updateMembers(const std::string& allianceKey, const AllianceMembers& members) {
    if (allianceKey.empty()) return;
    for (Alliances* alliances : {&_alliances, &_openAlliances}) {
        auto found = alliances->find(allianceKey);
        if (found == alliances->end()) continue;
        // Holds the record while listeners run, since one of them may replace it in the map. After
        // addAlliance() both maps can share one record, which is then updated and announced twice.
        std::shared_ptr<AllianceVO> alliance = found->second;
        alliance->setMembers(members);
        onAllianceUpdated.dispatch(allianceKey, *alliance);
    }
    auto invite = _invites.find(allianceKey);
    if (invite != _invites.end()) {
        invite->second.alliance->setMembers(members);
        onInvitedAlliancesUpdated.dispatch(_invites);
    }
    onAllianceMembersUpdated.dispatch(allianceKey, members);
}

// Removes an alliance that no longer exists, with its invitation.
void AllianceModel::forget(const std::string& allianceKey) {
    _alliances.erase(allianceKey);
    if (_openAlliances.erase(allianceKey)) onOpenAlliancesUpdated.dispatch(_openAlliances);
    if (_invites.erase(allianceKey)) onInvitedAlliancesUpdated.dispatch(_invites);
}

void AllianceModel::handleGenericMessage(AllianceResponseEnum result, const std::string& allianceKey) {
    // Comes before the signal, so that its listeners no longer find the alliance in the
    // collections.
    if (result == AllianceResponseEnum::JOIN_FAILED_NOALLIANCE) forget(allianceKey);
    if (result == AllianceResponseEnum::JOINED) _invites.erase(allianceKey);
    onGenericAllianceMessageRecieved.dispatch(result, allianceKey);
}

// Has to be called again once more records have arrived, as addAlliance() doesn't do it. Keys
// without a record are passed over, and those already among the invitations aren't added twice.
void AllianceModel::addEmailInvites() {
    for (const std::string& key : _emailInvites) {
        auto alliance = _alliances.find(key);
        if (alliance != _alliances.end() && !_invites.contains(key)) addInvitedAlliance({"", "", alliance->second});
    }
}
