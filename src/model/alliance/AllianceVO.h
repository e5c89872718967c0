#pragma once
#include "model/prototype/PrototypeVO.h"
#include "service/server/incoming/data/SocialRecords.h"

using AllianceMemberVO = AllianceMemberData;
using AllianceMembers = std::vector<std::shared_ptr<AllianceMemberVO>>;

// Its texts are as players wrote them, not fit for markup.
class AllianceVO : public Object {
public:
    static constexpr std::size_t MOST_MEMBERS = 100;

    // Without a faction of its own it has the signed-in player's.
    explicit AllianceVO(const AllianceData& data);

    const std::string key;
    const std::string name;
    const PrototypeVOPtr faction;
    const std::string motd;
    const std::string description;
    const bool isPublic;
    int memberCount;

    const AllianceMembers& members() const { return _members; }
    void setMembers(AllianceMembers members);    // without any, the count stays
    void keepMembers(const AllianceVO& before);  // and counts them where the server hasn't told how many they are

    // An alliance's key follows from its name, behind "alliance.".
    static std::string keyOf(const std::string& name);

private:
    AllianceMembers _members;
};

struct AllianceInviteVO {
    std::string inviterKey;  // empty when a mail brought the invitation
    std::string inviterName;
    std::shared_ptr<AllianceVO> alliance;

    std::string allianceKey() const { return alliance ? alliance->key : ""; }
};
