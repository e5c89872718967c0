#pragma once
#include "model/prototype/PrototypeVO.h"
#include "service/server/incoming/data/SocialRecords.h"

using AllianceMemberVO = AllianceMemberData;
using AllianceMembers = std::vector<std::shared_ptr<AllianceMemberVO>>;

// An alliance. Its texts are as players typed them: escape them before showing them as markup.
class AllianceVO : public Object {
public:
    static constexpr std::size_t MOST_MEMBERS = 100;

    // If the data has no faction, the signed-in player's is used.
    explicit AllianceVO(const AllianceData& data);

    const std::string key;
    const std::string name;
    const PrototypeVOPtr faction;
    const std::string motd;
    const std::string description;
    const bool isPublic;
    int memberCount;

    const AllianceMembers& members() const { return _members; }
    void setMembers(AllianceMembers members);    // an empty list leaves the member count unchanged
    void keepMembers(const AllianceVO& before);  // also takes over their count if the server hasn't sent one

    // Derives the last part of an alliance's key from its name. The complete key is "alliance." and this text.
    static std::string keyOf(const std::string& name);

private:
    AllianceMembers _members;
};

struct AllianceInviteVO {
    std::string inviterKey;  // empty if the invitation came by mail
    std::string inviterName;
    std::shared_ptr<AllianceVO> alliance;

    std::string allianceKey() const { return alliance ? alliance->key : ""; }
};
