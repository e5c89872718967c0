/*
 * Plays several captains against a practice server and checks alliances, chat, mail and ratings by
 * what the server answers. A test sends a request and takes the next answer of a given type with
 * next(). An answer left unread could be met by a later check, so found(), join() and mailOf()
 * take the one they ask for. What must outlast a connection is checked by a new login with the
 * same guest id, and some tests stop the server to change its world directly.
 */
#include <doctest/doctest.h>

#include "enum/server/AllianceRankEnum.h"
#include "enum/server/AllianceResponseEnum.h"
#include "enum/server/ChatChannelEnum.h"
#include "enum/server/ChatResponseCodeEnum.h"
#include "model/mail/MailModel.h"
#include "server/World.h"
#include "service/server/incoming/AllianceResponses.h"
#include "service/server/incoming/ChatResponses.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/outgoing/LeaderboardRequests.h"
#include "tests/server/Commander.h"

using Result = AllianceResponseEnum;

namespace {

struct Friends {
    Friends() {
        ann->enter("Ann");
        ben->enter("Ben");
    }

    // Returns the new alliance's key.
    enum Access { OPEN, BY_INVITATION };
    static std::string found(TestPlayer& leader, const std::string& name, Access access) {
        AllianceCreateAllianceRequest create;
        create.name = name;
        create.publicAlliance = access == OPEN;
        leader.send(create);
        return leader.next<AllianceGenericResponse>()->allianceKey;
    }
    // Leaves the server's messages to the caller, unlike found() and join(): a refusal comes back
    // to the member, the invitation goes to the guest.
    static void invite(TestPlayer& member, const std::string& guest) {
        AllianceSendInviteRequest invite;
        invite.playerKey = guest;
        member.send(invite);
    }
    static Result join(TestPlayer& player, const std::string& alliance) {
        AllianceJoinRequest join;
        join.allianceKey = alliance;
        player.send(join);
        return player.next<AllianceGenericResponse>()->responseEnum;
    }
    static std::vector<std::shared_ptr<MailInboxData>> mailOf(TestPlayer& player) {
        player.send(MailRequestInboxRequest());
        return player.next<MailInboxResponse>()->mailData;
    }
    // The guest id identifies the captain, so the name can be empty. It is copied first, because
    // the assignment lets go of the old player. Messages that one had not read are gone with it,
    // and what the new one reads comes after the new login.
    void comeBack(std::shared_ptr<TestPlayer>& player) {  // by a new login
        const std::string guest = player->guestID;
        player = make<TestPlayer>(practice);
        player->enter("", guest);
    }

    // The players use the server, so they are declared after it and destroyed before it.
    ManualClock clock;
    PracticeServer practice;
    std::shared_ptr<TestPlayer> ann = make<TestPlayer>(practice), ben = make<TestPlayer>(practice);
};

}  // namespace

TEST_CASE_FIXTURE(Friends, "captains: two of them can chat, write letters and join one alliance") {
    for (auto& player : {ann, ben}) player->next<WarfrontUpdateResponse>();

    ChatSendChatRequest line;
    line.channel = ChatChannelEnum::GLOBAL;
    line.message = "Anybody there?";
    ann->send(line);
    for (auto& player : {ann, ben}) {
        auto heard = player->next<ChatResponse>();
        CHECK(heard->senderName == "Ann");
        CHECK(heard->message == "Anybody there?");
    }

    AllianceCreateAllianceRequest create;
    create.name = "Iron Star";
    ann->send(create);
    // The key is the name in lower case with underscores for blanks; the next one shows that
    // letters outside ASCII are lowered too.
    CHECK(ann->next<AllianceGenericResponse>()->allianceKey == "alliance.iron_star");
    create.name = "Éclair";
    ben->send(create);
    CHECK(ben->next<AllianceGenericResponse>()->allianceKey == "alliance.éclair");
    // Ben leaves his own alliance again before joining Ann's. The answer is taken here, so that
    // the general answers checked later belong to the joins.
    ben->send(AllianceLeaveRequest());
    ben->next<AllianceGenericResponse>();
    AllianceSendInviteRequest invite;
    invite.playerKey = ben->id;
    ann->send(invite);
    AllianceJoinRequest join;
    join.allianceKey = ben->next<AllianceInviteResponse>()->alliance->key;
    ben->send(join);
    CHECK(ben->next<AllianceBaselineResponse>()->playerAlliance == join.allianceKey);
    ben->send(join);  // twice
    CHECK(ben->next<AllianceGenericResponse>()->responseEnum == Result::JOINED);
    CHECK(ben->next<AllianceGenericResponse>()->responseEnum == Result::JOIN_FAILED_NOALLIANCE);
    ben->send(MailRequestInboxRequest());  // clients offer to join the alliance that such a letter names
    const auto inbox = ben->next<MailInboxResponse>();
    CHECK(std::ranges::none_of(inbox->mailData, [](auto& mail) { return mail->subject.starts_with("Join "); }));
    AllianceRequestRosterRequest roster;
    roster.allianceKey = join.allianceKey;
    ann->send(roster);
    CHECK(ann->next<AllianceRosterResponse>()->members.size() == 2);

    line.channel = ChatChannelEnum::MEMBERS;
    line.message = "Don't tell the recruits.";
    ann->send(line);
    AlliancePromoteRequest promote;
    promote.playerKey = ben->id;
    ann->send(promote);
    // Ben was still a recruit when the first line was sent. His next chat message is the entry to
    // the room, which shows that he wasn't sent that line.
    auto room = ben->next<ChatResponse>();
    CHECK(room->responseCode == ChatResponseCodeEnum::ROOM_JOINED);
    CHECK(room->channel == ChatChannelEnum::MEMBERS);
    line.message = "Welcome among us.";
    ann->send(line);
    CHECK(ben->next<ChatResponse>()->message == "Welcome among us.");

    MailSendMailRequest mail;
    mail.recipient = "Ann";
    mail.subject = "Hello";
    ben->send(mail);
    // Earlier counts of 0 may still be waiting; reading goes on until the letter is counted.
    while (ann->next<MailUnreadResponse>()->unread == 0) {
    }
    ann->send(MailRequestInboxRequest());
    CHECK(ann->next<MailInboxResponse>()->mailData[0]->subject == "Hello");

    LeaderboardRequest board;
    board.type = LeaderboardEnum::BASE_RATING;
    board.scope = LeaderboardEnum::PLAYER_GLOBAL;
    ann->send(board);
    // Only two captains have logged in; the rest of the players are the server's own.
    CHECK(ann->next<LeaderboardResponse>()->leaderboardData->players.size() > 8);
}

TEST_CASE_FIXTURE(Friends, "alliances: two can't have the same name, whatever its case and blanks") {
    found(*ann, "Iron Star", OPEN);
    // All four come down to alliance.iron_star: case, blanks at the start and runs of blanks don't
    // count, and an underscore equals a blank.
    for (const char* taken : {"Iron Star", " IRON  STAR", "Iron   Star", "iron_star"}) {
        CAPTURE(taken);
        AllianceCreateAllianceRequest create;
        create.name = taken;
        ben->send(create);
        CHECK(ben->next<AllianceGenericResponse>()->responseEnum == Result::ALLIANCE_CREATION_FAILED_NAMEINUSE);
    }
    CHECK_FALSE(found(*ben, "Iron Stars", OPEN).empty());
}

TEST_CASE_FIXTURE(Friends, "alliances: a member who is offline gets one letter for each change of rank or membership") {
    AllianceCreateAllianceRequest create;
    create.name = "Iron Star";
    create.publicAlliance = true;
    ann->send(create);
    AllianceJoinRequest join;
    join.allianceKey = ann->next<AllianceGenericResponse>()->allianceKey;
    ben->send(join);
    // Waiting for the roster makes sure that Ben has joined before he disconnects.
    ben->next<AllianceRosterResponse>();
    // Copied, because `ben` is about to be released, and the requests and the login still need
    // them.
    const std::string id = ben->id, guest = ben->guestID;
    ben = nullptr;

    AlliancePromoteRequest promote;
    AllianceDemoteRequest demote;
    AllianceKickRequest kick;
    promote.playerKey = demote.playerKey = kick.playerKey = id;
    ann->send(promote);
    ann->send(demote);
    ann->send(kick);
    ann->send(kick);  // the member is gone already
    // One answer for each of the four requests, the useless second kick included. After them all
    // four have been handled, so Ben's login can't come too early.
    for (int answers = 0; answers < 4; ++answers) ann->next<AllianceGenericResponse>();
    ben = make<TestPlayer>(practice);
    ben->enter("", guest);
    ben->send(MailRequestInboxRequest());
    const auto inbox = ben->next<MailInboxResponse>();
    std::vector<std::string> subjects;
    for (const auto& letter : inbox->mailData)
        if (letter->sender == "Ann") subjects.push_back(letter->subject);
    // Newest first: expelled, demoted, promoted. The second kick adds no letter.
    CHECK(subjects == std::vector<std::string>{"You were expelled from your alliance", "You were demoted: Recruit",
                                               "You were promoted: Member"});
    MailReadMailRequest read;
    read.mail = inbox->mailData[0]->key;
    ben->send(read);
    CHECK(ben->next<MailDetailResponse>()->body == "You no longer belong to the alliance Iron Star");
}

TEST_CASE_FIXTURE(Friends, "alliances: a login brings the member's own record, or the invitations of others") {
    const std::string alliance = found(*ann, "Star alliance", BY_INVITATION);
    for (int times = 0; times < 3; ++times) invite(*ann, ben->id);
    CHECK(ben->next<AllianceInviteResponse>()->inviterName == "Ann");
    comeBack(ben);
    // The old connection's messages are gone, so this invitation was sent again after the login.
    CHECK(ben->next<AllianceInviteResponse>()->alliance->key == alliance);

    MailModel mail;
    mail.addMailHeaders(mailOf(*ben));
    CHECK(mail.getMailInvites() == std::set{alliance});
    // Three invitations have left a single letter.
    CHECK(std::ranges::count(mail.mail(), "Ann", &MailVO::sender) == 1);

    CHECK(join(*ben, alliance) == Result::JOINED);
    comeBack(ben);
    const auto own = ben->next<AllianceBaselineResponse>();
    CHECK(own->alliance->key == alliance);
    CHECK(own->playerRank == AllianceRankEnum::RECRUIT);
    CHECK_FALSE(own->isAllianceOpen);
}

TEST_CASE_FIXTURE(Friends,
                  "alliances: a dissolved one takes back its invitations, also for a new one of the same name") {
    found(*ann, "Iron Star", BY_INVITATION);
    invite(*ann, ben->id);
    // Each count uses a new MailModel, so that letters from an earlier inbox aren't counted.
    auto invites = [&] {
        MailModel mail;
        mail.addMailHeaders(mailOf(*ben));
        return mail.getMailInvites().size();
    };
    CHECK(invites() == 1);
    // Ann is the only member, so the alliance is dissolved when she leaves.
    ann->send(AllianceLeaveRequest());
    CHECK(ann->next<AllianceGenericResponse>()->responseEnum == Result::LEFT);
    CHECK(invites() == 0);
    // found() runs first and gives the new alliance the old name. Ben's invitation was for the
    // dissolved one and must not open it.
    CHECK(join(*ben, found(*ann, "Iron Star", BY_INVITATION)) == Result::JOIN_FAILED_NOALLIANCE);
}

TEST_CASE_FIXTURE(Friends, "alliances: members hear of a fellow's new name") {
    const std::string alliance = found(*ann, "Iron Star", OPEN);
    CHECK(join(*ben, alliance) == Result::JOINED);
    StarbaseRenamePlayerRequest rename;
    rename.newName = "Benno";
    ben->begin(rename);
    const auto isKnown = [](auto& member) { return member->name == "Benno"; };
    // Rosters from before the renaming, such as one for Ben's joining, may still be waiting with
    // the old name and are passed over.
    while (std::ranges::none_of(ann->next<AllianceRosterResponse>()->members, isKnown)) {
    }
}

TEST_CASE_FIXTURE(Friends, "alliances: blocked players can't invite, and captains of other factions can't join") {
    const std::string alliance = found(*ann, "Iron Star", OPEN);
    ChatIgnoreChatRequest block;
    block.playerKey = ann->id;
    ben->send(block);
    MailSendMailRequest mail;
    mail.recipient = ben->id;
    mail.subject = "Hello";
    ann->send(mail);
    invite(*ann, ben->id);
    CHECK(ann->next<AllianceGenericResponse>()->responseEnum == Result::INVITE_FAILED_IGNORED);
    CHECK(std::ranges::none_of(mailOf(*ben), [](auto& letter) { return letter->sender == "Ann"; }));

    auto enemy = make<TestPlayer>(practice);
    // Faction and race have to be set before enter(), which logs the captain in.
    enemy->faction = "Ziriraza";
    enemy->race = "AresMagna_Male1";
    enemy->enter("Zoe");
    // The alliance is open, so a missing invitation can't be the reason for the refusal.
    CHECK(join(*enemy, alliance) == Result::JOIN_FAILED_NOALLIANCE);
    invite(*ann, enemy->id);
    CHECK(ann->next<AllianceGenericResponse>()->responseEnum == Result::SET_FAILED_UNKNOWN);
    StarbaseMoveStarbaseRequest move;
    move.targetPlayer = ann->id;
    enemy->begin(move);
    CHECK(enemy->next<StarbaseMoveStarbaseResponse>()->status == StarbaseMoveStarbaseResponse::REFUSED);
}

TEST_CASE_FIXTURE(Friends, "alliances: a neighbour declines an invitation by letter, once") {
    found(*ann, "Iron Star", OPEN);
    LeaderboardRequestPlayerProfileRequest search;
    search.nameSearch = "Maeve Blackwood";
    ann->send(search);
    // at(0) throws if the search finds nobody, so the test can't go on with a wrong id.
    const std::string neighbour = ann->next<PlayerProfileResponse>()->players.at(0)->id;
    for (int times = 0; times < 2; ++times) invite(*ann, neighbour);
    CHECK(std::ranges::count_if(mailOf(*ann), [](auto& letter) {
              return letter->sender == "Maeve Blackwood" && letter->subject == "About your invitation";
          }) == 1);
}

TEST_CASE_FIXTURE(Friends, "alliances: the highest-ranking active member replaces a leader who is long gone") {
    const std::string alliance = found(*ann, "Iron Star", OPEN);
    auto cem = make<TestPlayer>(practice);
    cem->enter("Cem");
    for (auto& player : {ben, cem}) CHECK(join(*player, alliance) == Result::JOINED);
    // After 20 days the leader keeps her place, after 30 she loses it. Cem outranks Ben but has
    // been away just as long as Ann, so Ben becomes leader although he is only a recruit.
    for (int days : {20, 30}) {
        practice.stop([&](World& world) {
            world.find(cem->id)->allianceRank = AllianceRankEnum::OFFICER;
            // The days are turned into milliseconds, with a double as factor: 30 days are
            // 2,592,000,000 ms, more than a 32-bit int holds.
            for (auto& player : {ann, cem})
                world.find(player->id)->lastOnline = Clock::epoch() - days * 24 * 3'600'000.0;
        });
        practice.start();
        comeBack(ben);
        CHECK((ben->next<AllianceBaselineResponse>()->playerRank == AllianceRankEnum::LEADER) == (days == 30));
    }
    comeBack(ann);
    CHECK(ann->next<AllianceBaselineResponse>()->playerRank == AllianceRankEnum::OFFICER);
    CHECK(mailOf(*ann).at(0)->subject == "You were demoted: Officer");
}

TEST_CASE_FIXTURE(Friends, "alliances: where the server plays the leader, captains are full members") {
    AllianceRequestPublicsRequest list;
    list.faction = ann->faction;
    ann->send(list);
    // No captain of this test has founded an alliance, so the first of the list is one of the
    // server's.
    const std::string alliance = ann->next<PublicAlliancesResponse>()->alliances.at(0)->key;
    CHECK(join(*ann, alliance) == Result::JOINED);
    comeBack(ann);
    CHECK(ann->next<AllianceBaselineResponse>()->playerRank == AllianceRankEnum::MEMBER);

    // The rank is set back in the world while the server is stopped, and the next login has to
    // raise it again and bring a letter about it.
    practice.stop([&](World& world) { world.find(ann->id)->allianceRank = AllianceRankEnum::RECRUIT; });
    practice.start();
    comeBack(ann);  // an older server left her a recruit
    CHECK(ann->next<AllianceBaselineResponse>()->playerRank == AllianceRankEnum::MEMBER);
    CHECK(mailOf(*ann).at(0)->subject == "You were promoted: Member");
}
