/*
 * Runs the alliances of captains: founding, joining, inviting, ranks, texts and leaving. A guild
 * holds the alliance's data and the keys of invited players, while membership and rank are kept in
 * the accounts, so rosters and member counts are gathered from the world when they are needed. A
 * request is checked first and answered with a result code if it is refused, before anything has
 * changed. Changes to membership go through join() and dismiss(), which update the player's
 * record, the rank and the client together. Handlers that change what members see end with
 * tellMembers(), which must come after the change, as it reads the present state.
 */
#include "server/Alliances.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/Letters.h"
#include "enum/server/AllianceRankEnum.h"
#include "enum/server/AllianceResponseEnum.h"
#include "model/alliance/AllianceVO.h"
#include "server/ChatRooms.h"
#include "server/Mailroom.h"
#include "server/Rules.h"
#include "service/server/incoming/AllianceResponses.h"
#include "util/CommonRules.h"
#include "util/PlayerText.h"

using Rank = AllianceRankEnum;
using Result = AllianceResponseEnum;

namespace {

// The ladder on which shiftRank() moves by one step, so the order matters: from MEMBER, 1 leads to
// OFFICER and -1 to RECRUIT. UNAFFILIATED is left out, so that a search for it ends at std::end().
constexpr Rank RANKS[] = {Rank::RECRUIT, Rank::MEMBER, Rank::OFFICER, Rank::LEADER};

// Answers with a code. The key stays empty where the refusal concerns no particular alliance.
void result(Account& captain, Result code, const std::string& alliance = "") {
    AllianceGenericResponse response;
    response.responseEnum = code;
    response.allianceKey = alliance;
    captain.send(response);
}

// The key follows from the name alone: an alliance that is founded again under the name of a
// dissolved one gets the same key.
std::string keyOf(const std::string& name) {
    return "alliance." + AllianceVO::keyOf(name);
}

// The subject of a letter that invites to an alliance. Clients read the alliance's name from it, up to the first
// "alliance", and offer to join. So that word gets a capital within the name; the alliance is still found, as its key
// has no capitals.
std::string invitationTo(const AllianceData& alliance) {
    // Works on a copy, so the alliance keeps its spelling. "Red alliance" gives "Join Red Alliance
    // alliance". The search may go on at the same place, as the capital no longer matches. The
    // result must be the same at each call for an alliance, because join() and dissolve() find the
    // letters by comparing subjects with it.
    std::string name = alliance.name;
    for (std::size_t at = 0; (at = name.find("alliance", at)) != std::string::npos;) name[at] = 'A';
    return "Join " + name + " alliance";
}

// Neighbours count as active however old their lastOnline is, and so do captains who are signed
// in. For others the limit is strict: after exactly 28 days offline a captain is gone.
bool isActive(const Account& member) {
    constexpr double GONE = millis(28 * 24h);
    return member.isNeighbour() || member.online() || Clock::epoch() - member.lastOnline < GONE;
}

// The next leader: the highest-ranking member, if possible one who still plays.
Account& heirOf(const std::vector<std::shared_ptr<Account>>& members) {
    // Pairs compare activity first and rank second, so an active recruit comes before an officer
    // who is gone; among equals the first in the list wins. `members` must not be empty, since the
    // result of the search is dereferenced unchecked.
    return **std::ranges::max_element(members, {},
                                      [](auto& member) { return std::pair(isActive(*member), member->allianceRank); });
}

}  // namespace

// Registers the handlers of all requests about alliances. A handler that isn't listed here gets no
// requests from the desk.
Alliances::Alliances(Desk& desk, World& world) : _world(world) {
    desk.take(this, &Alliances::baseline);
    desk.take(this, &Alliances::roster);
    desk.take(this, &Alliances::create);
    desk.take(this, &Alliances::setMotd);
    desk.take(this, &Alliances::setDescription);
    desk.take(this, &Alliances::setPublic);
    desk.take(this, &Alliances::promote);
    desk.take(this, &Alliances::demote);
    desk.take(this, &Alliances::kick);
    desk.take(this, &Alliances::leave);
    desk.take(this, &Alliances::askToJoin);
    desk.take(this, &Alliances::invite);
    desk.take(this, &Alliances::ignoreInvites);
    desk.take(this, &Alliances::listPublic);
}

void Alliances::greet(Account& captain) const {
    const std::string& own = captain.player().alliance;
    if (!own.empty()) {
        // The order matters: a new leader may be a neighbour, in which case acceptRecruit()
        // promotes the captain at once, and tell() must come last to send the rank that results
        // from both.
        replaceGoneLeader(own);
        acceptRecruit(captain);  // older servers left such captains recruits
        return tell(captain, own);
    }
    // The guild keeps just the keys of its guests, not who invited them, so these invitations name
    // no inviter.
    for (const auto& guild : _world.guilds)
        if (std::ranges::count(guild->invited, captain.key())) tellInvitation(captain, *guild, nullptr);
}

// Checks neither the name nor whether the leader is free to join; create() does so before it calls
// this. The alliance takes over the founder's faction, with which invite() and askToJoin() later
// compare that of newcomers. The description and the openness keep their defaults until the caller
// sets them.
std::shared_ptr<Guild> Alliances::found(Account& leader, const std::string& name) const {
    auto guild = make<Guild>();
    guild->data->key = keyOf(name);
    guild->data->name = name;
    guild->data->factionPrototype = leader.player().faction;
    _world.guilds.push_back(guild);
    join(leader, *guild, Rank::LEADER);
    return guild;
}

// Makes the captain a member without any check of faction, size or invitation, which are the
// caller's task. An entry in guild.invited stays, too: askToJoin() erases it beforehand.
void Alliances::join(Account& captain, const Guild& guild, Rank rank) const {
    for (const auto& letter : captain.letters)  // the letters that invited the captain no longer offer to join
        if (letter->head->subject == invitationTo(*guild.data)) letter->head->subject = guild.data->name;
    // The key and the name are both part of the player's record, so they change together.
    // stockChanged() only queues that record; tell() sends it.
    captain.player().alliance = guild.data->key;
    captain.player().allianceName = guild.data->name;
    ChatRooms::setRank(captain, rank);
    captain.stockChanged();
    captain.tell("alliance");
    _world.touch();
}

// Tells a member of a change by letter, which also reaches those who are offline. `news` names its texts: NEWS.Subject
// and NEWS.Text.
void Alliances::write(Account& member, const Account& sender, const std::string& news, const std::string& rank) const {
    // `rank` is appended as it is and so must bring its own leading blank. The text ends with the
    // alliance's name from the member's record, so this has to be called while the recipient is
    // still a member.
    deliverLetter(member, &sender, member.text(news + ".Subject") + rank,
                  member.text(news + ".Text") + " " + member.player().allianceName);
}

// Compares with the old rank to choose the letter, and therefore must do so before setRank()
// overwrites it: from MEMBER to OFFICER is "Promoted", from LEADER to OFFICER "Demoted". Other
// members learn of the change from the caller's tellMembers().
void Alliances::changeRank(Account& member, const Account& sender, Rank rank) const {
    const char* news = rank > member.allianceRank ? "Promoted" : "Demoted";
    ChatRooms::setRank(member, rank);
    write(member, sender, news, " " + member.text(CommonRules::getAllianceRankName(rank)));
}

void Alliances::dismiss(Account& captain) const {
    // Takes the key out of the record and keeps a copy, which is needed below to find those who
    // stay. The captain has to be out before members() is called, or the last one to leave would
    // still count and the alliance would never be dissolved.
    const std::string alliance = std::exchange(captain.player().alliance, "");
    captain.player().allianceName.clear();
    ChatRooms::setRank(captain, Rank::UNAFFILIATED);
    captain.stockChanged();
    captain.tell("alliance");
    _world.touch();
    auto left = _world.members(alliance);
    // Asks whether a leader is left, not who has gone, so one rule serves for leaving and
    // expulsion. If an active officer and an active recruit remain without a leader, the officer
    // takes over; the captain who left appears as the sender of that letter.
    if (left.empty())
        dissolve(alliance);
    else if (std::ranges::none_of(left, [](auto& member) { return member->allianceRank == Rank::LEADER; }))
        changeRank(heirOf(left), captain, Rank::LEADER);
}

void Alliances::dissolve(const std::string& alliance) const {
    const auto guild = _world.guild(alliance);
    if (!guild) return;
    // The letters go before the guild does, as their subject is made from its data. Otherwise
    // guests would keep offers to join an alliance that no longer exists. Guests whom the world
    // doesn't find are skipped.
    for (const std::string& guest : guild->invited)
        if (auto captain = _world.find(guest)) withdrawLetters(*captain, invitationTo(*guild->data));
    std::erase(_world.guilds, guild);
}

// Makes another member the leader if the present one hasn't played for four weeks: only a leader can promote members to
// officers, or open and close the alliance.
void Alliances::replaceGoneLeader(const std::string& alliance) const {
    const auto members = _world.members(alliance);
    const auto leader = std::ranges::find(members, Rank::LEADER, &Account::allianceRank);
    // A neighbour who leads is never replaced, as isActive() holds for all neighbours.
    if (leader == members.end() || isActive(**leader)) return;
    // The old leader is inactive here, so any active member comes before him in heirOf(). A
    // captain who last played 30 days ago loses the lead, one who played 27 days ago keeps it.
    Account& heir = heirOf(members);
    // Both get a letter, each with the other as its sender. The old leader steps down to officer,
    // so that the alliance keeps one leader.
    changeRank(heir, **leader, Rank::LEADER);
    changeRank(**leader, heir, Rank::OFFICER);
    _world.touch();
    tellMembers(alliance);
}

// Makes a recruit a full member if the server plays the leader: nobody else in such an alliance can promote captains.
void Alliances::acceptRecruit(Account& captain) const {
    // Does nothing unless the captain is a recruit and a neighbour leads, so it can be called
    // after every join and at each greeting. The captain must have joined already, as the leader
    // is looked up through the captain's own alliance.
    const auto members = _world.members(captain.player().alliance);
    const auto leader = std::ranges::find(members, Rank::LEADER, &Account::allianceRank);
    if (captain.allianceRank == Rank::RECRUIT && leader != members.end() && (*leader)->isNeighbour())
        changeRank(captain, **leader, Rank::MEMBER);
}

// The message's last four fields are about the recipient's own alliance and rank, whichever alliance was asked for.
void Alliances::tell(Account& captain, const std::string& alliance) const {
    // Two lookups, as the alliance asked for may be a foreign one. Either can be null: an unknown
    // key leaves `alliance` in the response unset, and a captain without an alliance is told that
    // it isn't open.
    auto guild = _world.guild(alliance), own = _world.guild(captain.player().alliance);
    AllianceBaselineResponse response;
    if (guild) response.alliance = guild->data;
    response.playerAlliance = captain.player().alliance;
    response.playerRank = captain.allianceRank;
    response.isAllianceOpen = own && own->data->publicAlliance;
    response.allowAllianceInvites = captain.takesInvites;
    captain.send(response);
}

void Alliances::baseline(Account& captain, AllianceRequestBaselineRequest& request) {
    tell(captain, request.allianceKey);
}

// Reaches nobody once the last member has left, so leave() and kick() may call it without asking
// whether the alliance still exists.
void Alliances::tellMembers(const std::string& alliance) const {
    for (auto& member : _world.members(alliance)) {
        tell(*member, alliance);
        sendRoster(*member, alliance);
    }
}

void Alliances::roster(Account& captain, AllianceRequestRosterRequest& request) {
    sendRoster(captain, request.allianceKey);
}

// Built anew from the accounts at each call. A key without members gives an empty roster, which is
// sent all the same.
void Alliances::sendRoster(Account& captain, const std::string& alliance) const {
    AllianceRosterResponse response;
    response.allianceKey = alliance;
    for (auto& member : _world.members(alliance)) {
        auto data = make<AllianceMemberData>();
        data->key = member->key();
        data->name = member->player().name;
        data->xp = unsigned(member->player().xp);
        // Seconds instead of milliseconds, as those would not fit into 32 bits: 1,700,000,000,000
        // becomes 1,700,000,000.
        data->lastOnline = unsigned(member->lastOnline / 1000);
        data->rank = member->allianceRank;
        response.members.push_back(data);
    }
    captain.send(response);
}

// All refusals come before found(), which adds the guild to the world and makes the captain its
// leader at once.
void Alliances::create(Account& captain, AllianceCreateAllianceRequest& request) {
    const std::string name = PlayerText::name(request.name, PlayerText::ALLIANCE_NAME);
    if (name.empty()) return result(captain, Result::ALLIANCE_CREATION_FAILED_BADNAME);
    if (_world.guild(keyOf(name)) || _world.findGuildByName(name))  // keys may be the same for different names
        return result(captain, Result::ALLIANCE_CREATION_FAILED_NAMEINUSE);
    if (!captain.player().alliance.empty()) return result(captain, Result::ALLIANCE_CREATION_FAILED_UNKNOWN);
    // found() has already sent the player's record, but the description and the openness are set
    // after it. So the alliance is sent by tell() below, when it is complete; the founder is its
    // one member.
    auto guild = found(captain, name);
    guild->data->description = PlayerText::lines(request.description, PlayerText::ALLIANCE_DESCRIPTION);
    guild->data->publicAlliance = request.publicAlliance;
    tell(captain, guild->data->key);
    result(captain, Result::ALLIANCE_CREATED, guild->data->key);
}

// Shared by the message of the day and the description: `field` selects which text of the record
// is replaced. Needs at least the rank of an officer. A text of exactly `longest` characters is
// accepted, a longer one is refused rather than cut.
void Alliances::changeText(Account& captain, const std::string& text, int longest, std::string AllianceData::*field) {
    auto guild = _world.guild(captain.player().alliance);
    if (!guild) return result(captain, Result::SET_FAILED_UNKNOWN);
    const std::string& key = guild->data->key;
    if (captain.allianceRank < Rank::OFFICER) return result(captain, Result::SET_FAILED_LACKINGRANK, key);
    if (characters(text) > longest) return result(captain, Result::SET_FAILED_TOOLONG, key);
    (*guild->data).*field = text;
    _world.touch();
    result(captain, Result::SET_SUCCESS, key);
    tellMembers(key);
}

void Alliances::setMotd(Account& captain, AllianceSetMOTDRequest& request) {
    changeText(captain, request.motd, PlayerText::ALLIANCE_MOTD, &AllianceData::motd);
}

void Alliances::setDescription(Account& captain, AllianceSetDescriptionRequest& request) {
    changeText(captain, request.description, PlayerText::ALLIANCE_DESCRIPTION, &AllianceData::description);
}

void Alliances::setPublic(Account& captain, AllianceSetPublicRequest& request) {
    auto guild = _world.guild(captain.player().alliance);
    // Officers may change the texts, but not this. A captain without an alliance is refused with
    // the same code.
    bool allowed = guild && captain.allianceRank == Rank::LEADER;
    if (!allowed) return result(captain, Result::SET_FAILED_LACKINGRANK, captain.player().alliance);
    guild->data->publicAlliance = request.publicAlliance;
    _world.touch();
    result(captain, Result::SET_SUCCESS, guild->data->key);
    tellMembers(guild->data->key);
}

// Searches the captain's own alliance only, so the key of a player elsewhere gives null. The
// captain is among the fellows; the callers rule that case out by demanding a rank above the
// member's.
std::shared_ptr<Account> Alliances::fellow(const Account& captain, const std::string& playerKey) const {
    auto fellows = _world.members(captain.player().alliance);
    auto found = std::ranges::find(fellows, playerKey, &Account::key);
    return found == fellows.end() ? nullptr : *found;
}

void Alliances::shiftRank(Account& captain, const std::string& playerKey, int by) {
    const std::string& alliance = captain.player().alliance;
    auto member = fellow(captain, playerKey);
    // std::end(RANKS) stands for "impossible" from here on: an unknown player, a rank outside the
    // ladder, or a step that leads off it.
    auto rank = member ? std::ranges::find(RANKS, member->allianceRank) : std::end(RANKS);
    // The member must rank below the captain. So the member is not a leader, and a step up stays
    // within the ladder; a step down needs the test for RECRUIT in the next line.
    bool known = rank != std::end(RANKS) && captain.allianceRank > member->allianceRank;
    auto to = known && (by > 0 || rank != std::begin(RANKS)) ? rank + by : std::end(RANKS);
    // Officers can't promote anybody to officer.
    bool allowed = to != std::end(RANKS) && captain.allianceRank >= Rank::OFFICER &&
                   (captain.allianceRank == Rank::LEADER || *to < captain.allianceRank);
    // An officer may make a recruit a member, as MEMBER is below OFFICER, but not a member an
    // officer. The leader may take each step that the ladder has, including the one that hands
    // over the lead.
    if (!allowed) return result(captain, Result::SET_FAILED_LACKINGRANK, alliance);
    changeRank(*member, captain, *to);
    // An alliance has one leader: promoting a member to leader makes the former leader an officer.
    if (member->allianceRank == Rank::LEADER) captain.allianceRank = Rank::OFFICER;
    _world.touch();
    // A demoted member gets this code besides the letter; a promoted one learns of it from the
    // letter and from tellMembers().
    if (by < 0) result(*member, Result::YOUGOTDEMOTED, alliance);
    result(captain, Result::SET_SUCCESS, alliance);
    tellMembers(alliance);
}

void Alliances::promote(Account& captain, AlliancePromoteRequest& request) {
    shiftRank(captain, request.playerKey, 1);
}

void Alliances::demote(Account& captain, AllianceDemoteRequest& request) {
    shiftRank(captain, request.playerKey, -1);
}

void Alliances::kick(Account& captain, AllianceKickRequest& request) {
    const std::string alliance = captain.player().alliance;
    auto member = fellow(captain, request.playerKey);
    // The rank must be strictly higher, so officers can't expel each other or the leader, and
    // nobody can expel himself.
    if (!member || captain.allianceRank < Rank::OFFICER || captain.allianceRank <= member->allianceRank)
        return result(captain, Result::SET_FAILED_LACKINGRANK, alliance);
    // Before dismiss(), because the letter quotes the alliance's name, which dismiss() clears from
    // the member's record.
    write(*member, captain, "Expelled");
    dismiss(*member);
    result(*member, Result::KICKED, alliance);
    result(captain, Result::SET_SUCCESS, alliance);
    tellMembers(alliance);
}

void Alliances::leave(Account& captain, AllianceLeaveRequest&) {
    // A copy, as dismiss() empties the field, while the answer and the news to those who stay
    // still need the key.
    const std::string alliance = captain.player().alliance;
    if (alliance.empty()) return result(captain, Result::SET_FAILED_UNKNOWN);
    dismiss(captain);
    result(captain, Result::LEFT, alliance);
    tellMembers(alliance);
}

void Alliances::askToJoin(Account& captain, AllianceJoinRequest& request) {
    auto guild = _world.guild(request.allianceKey);
    // An invitation opens a closed alliance to the captain, but the faction must match and the
    // captain must be in no alliance either way.
    bool invited = guild && std::ranges::count(guild->invited, captain.key()) > 0;
    bool welcome = guild && guild->data->factionPrototype == captain.player().faction &&
                   captain.player().alliance.empty() && (guild->data->publicAlliance || invited);
    if (!welcome) return result(captain, Result::JOIN_FAILED_NOALLIANCE, request.allianceKey);
    // Tested before the invitation is used up, so a guest who finds the alliance full can try
    // again later.
    if (_world.members(request.allianceKey).size() >= AllianceVO::MOST_MEMBERS)
        return result(captain, Result::JOIN_FAILED_TOOMANYPLAYERS, request.allianceKey);
    // An invitation serves once: who leaves a closed alliance needs a new one to return.
    std::erase(guild->invited, captain.key());
    join(captain, *guild, Rank::RECRUIT);
    // Needs the membership that join() has just set, and comes before tellMembers(), so that the
    // roster shows the final rank.
    acceptRecruit(captain);
    tellMembers(request.allianceKey);
    result(captain, Result::JOINED, request.allianceKey);
}

void Alliances::invite(Account& captain, AllianceSendInviteRequest& request) {
    auto guild = _world.guild(captain.player().alliance);
    auto guest = _world.find(request.playerKey);
    if (!guild || !guest || guest->player().faction != guild->data->factionPrototype)
        return result(captain, Result::SET_FAILED_UNKNOWN);
    // In an open alliance recruits may invite, too; in a closed one it takes an officer.
    const bool allowed = guild->data->publicAlliance || captain.allianceRank >= Rank::OFFICER;
    if (!allowed) return result(captain, Result::SET_FAILED_LACKINGRANK);
    if (!guest->takesInvites || ChatRooms::blocks(*guest, captain))
        return result(captain, Result::INVITE_FAILED_IGNORED);
    if (!guest->player().alliance.empty()) return result(captain, Result::INVITE_FAILED_INALLIANCE);
    // Invited already: a second letter would only fill the mailbox.
    if (std::ranges::count(guild->invited, guest->key())) return;
    guild->invited.push_back(guest->key());
    _world.touch();
    // A neighbour refuses at once by a letter that goes to the captain, with the neighbour as its
    // sender. The key stays in guild->invited, so asking again has no effect and brings no second
    // letter.
    if (guest->isNeighbour())
        return deliverLetter(captain, guest.get(), captain.text("Declined.Subject"), captain.text("Declined.Text"));
    tellInvitation(*guest, *guild, &captain);
    // The subject has to be exactly that of invitationTo(), or join() and dissolve() wouldn't find
    // the letter again.
    deliverLetter(*guest, &captain, invitationTo(*guild->data), guild->data->description);
}

void Alliances::tellInvitation(Account& guest, const Guild& guild, const Account* inviter) const {
    // The count isn't kept up to date by join() or dismiss(), so it is taken afresh before the
    // data is sent. The guild is const here, but the record to which it points is not.
    guild.data->memberCount = int(_world.members(guild.data->key).size());
    AllianceInviteResponse invitation;
    invitation.alliance = guild.data;
    if (inviter) {
        invitation.inviterKey = inviter->key();
        invitation.inviterName = inviter->player().name;
    }
    guest.send(invitation);
}

void Alliances::ignoreInvites(Account& captain, AllianceIgnoreInvitesRequest& request) {
    // Concerns future invitations only: invite() asks for this flag, while those already made stay
    // open.
    captain.takesInvites = !request.ignoreInvites;
    _world.touch();
}

void Alliances::listPublic(Account& captain, AllianceRequestPublicsRequest& request) {
    PublicAlliancesResponse response;
    for (auto& guild : _world.guilds) {
        // Goes by the faction in the request, not by the captain's own.
        if (!guild->data->publicAlliance || guild->data->factionPrototype != request.faction) continue;
        guild->data->memberCount = int(_world.members(guild->data->key).size());
        response.alliances.push_back(guild->data);
    }
    captain.send(response);
}
