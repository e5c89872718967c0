/*
 * Builds an alliance from received data and lets its member list be filled in later or carried
 * over from an earlier object.
 */
#include "model/alliance/AllianceVO.h"

#include "base/Letters.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"

AllianceVO::AllianceVO(const AllianceData& data)
    : key(data.key),
      name(data.name),
      faction(PrototypeModel::instance().getFactionPrototypeByName(
          data.factionPrototype.empty() ? currentUser().faction : data.factionPrototype)),
      motd(data.motd),
      description(data.description),
      isPublic(data.publicAlliance),
      memberCount(data.memberCount) {}

void AllianceVO::setMembers(AllianceMembers members) {
    _members = std::move(members);
    if (!_members.empty()) memberCount = int(_members.size());
}

void AllianceVO::keepMembers(const AllianceVO& before) {
    _members = before._members;
    // A count of 0 is taken as not sent; any other count stays, even if the list's size differs.
    if (memberCount == 0) memberCount = int(_members.size());
}

// For example, "Red Star Fleet" becomes "red_star fleet".
std::string AllianceVO::keyOf(const std::string& name) {
    std::string key = lowerCase(name);
    std::size_t blank = key.find(' ');  // the server, too, replaces only the first blank
    if (blank != std::string::npos) key[blank] = '_';
    return key;
}
