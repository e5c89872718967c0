/*
 * Plays the server's messages about mail, alliances, players, leaderboards and battles to the
 * client and checks what the models make of them. A test tells a response through the proxy;
 * SocialController passes it on to the models, whose events the Recorder writes into one text.
 * Comparing that text checks the events, their order and that there are no others. Many cases tell
 * the same thing twice or in an unusual order, because lists and records may overlap with what the
 * player has just done.
 */
#include <limits>

#include "base/Clock.h"
#include "controller/SocialController.h"
#include "enum/server/AllianceResponseEnum.h"
#include "model/alliance/AllianceModel.h"
#include "model/leaderboard/LeaderboardModel.h"
#include "model/mail/MailModel.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "model/warfront/WarfrontModel.h"
#include "service/server/incoming/AllianceResponses.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/incoming/MailResponses.h"
#include "service/server/outgoing/AllianceRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/model/GameData.h"

namespace {

struct SocialFixture : GameData {
    // Each event ends with a semicolon, so events of different models can be compared in the order
    // in which they came.
    struct Recorder : Object {
        std::string recorded;
        void onCount(unsigned unread, unsigned total, bool fromServer) {
            recorded += std::to_string(unread) + "/" + std::to_string(total) + (fromServer ? " told;" : ";");
        }
        void onAlliance(const std::string& key, AllianceVO& alliance) {
            recorded += key + " " + std::to_string(alliance.memberCount) + ";";
        }
        void onMembers(const std::string& key) { recorded += "members of " + key + ";"; }
        void onOpen() { recorded += "open;"; }
        void onResult(AllianceResponseEnum result, const std::string& key) {
            recorded += std::to_string(int(result)) + " " + key + ";";
        }
        void onBattles(const WarfrontModel::Battles& battles, const WarfrontModel::Removed& removed) {
            for (const auto& battle : battles) recorded += battle->id + battle->attackerName + " ";
            recorded += "without " + std::to_string(removed.size()) + ";";
        }
    };
    std::shared_ptr<Recorder> recorder = make<Recorder>();

    SocialFixture() {
        // Creates the controller, which must be there before the proxy tells anything.
        context.get<SocialController>();
        currentUser().faction = "VUR";
        proxy.connect(context);
        alliances().onAllianceUpdated.add(on<&Recorder::onAlliance>(recorder.get()));
        alliances().onAllianceMembersUpdated.add(on<&Recorder::onMembers>(recorder.get()));
        alliances().onOpenAlliancesUpdated.add(on<&Recorder::onOpen>(recorder.get()));
        alliances().onGenericAllianceMessageRecieved.add(on<&Recorder::onResult>(recorder.get()));
        mails().countUpdated.add(on<&Recorder::onCount>(recorder.get()));
        context.get<WarfrontModel>().addUpdateListener(on<&Recorder::onBattles>(recorder.get()));
    }
    AllianceModel& alliances() { return context.get<AllianceModel>(); }
    MailModel& mails() { return context.get<MailModel>(); }
    LeaderboardModel& boards() { return context.get<LeaderboardModel>(); }
    // Empties the text as well, so a call whose result is ignored serves to skip events that don't
    // matter.
    std::string recorded() { return std::exchange(recorder->recorded, ""); }

    // A letter's key is its position in the list, from "1" on. The same position in a later list
    // is therefore the same letter, even with another subject.
    void inbox(std::initializer_list<const char*> subjects) {
        MailInboxResponse response;
        for (const char* subject : subjects) {
            response.mailData.push_back(make<MailInboxData>());
            response.mailData.back()->key = std::to_string(response.mailData.size());
            response.mailData.back()->subject = subject;
        }
        proxy.tell(response);
    }
    void baseline(const std::string& key) {
        AllianceBaselineResponse response;
        response.alliance->key = key;
        response.alliance->factionPrototype = "Ziriraza";
        response.playerAlliance = "own";
        proxy.tell(response);
    }
    // The members are empty records; the tests look only at how many there are.
    void roster(const std::string& key, int members) {
        AllianceRosterResponse response;
        response.allianceKey = key;
        for (int i = 0; i < members; ++i) response.members.push_back(make<AllianceMemberData>());
        proxy.tell(response);
    }
    Proxy proxy;
};

}  // namespace

TEST_CASE_FIXTURE(SocialFixture,
                  "invitations: a letter invites into an alliance once the alliance's record has arrived") {
    // The alliance's key is formed from the subject: the name in lower case, with only its first
    // space replaced, as in "alliance.the_iron star". A subject may hold several invitations, and
    // "Join us" is none.
    inbox({"Join Star Wolves alliance", "Join The Iron Star alliance, Join Red alliance", "hello", "Join us"});
    CHECK(mails().getMailInvites() ==
          std::set<std::string>{"alliance.red", "alliance.star_wolves", "alliance.the_iron star"});
    for (const std::string& key : mails().getMailInvites())
        CHECK(proxy.take<AllianceRequestBaselineRequest>()->allianceKey == key);
    CHECK(proxy.quiet());
    // Nothing is announced yet, since the client knows just the keys and has first to ask for the
    // alliances' records.
    CHECK(recorded().empty());

    baseline("alliance.red");
    // 100 is the number of the result that announces an invitation. It comes after the record's
    // own update, so a listener can already look the alliance up.
    CHECK(recorded() == "alliance.red 0;100 alliance.red;");
    CHECK(proxy.take<AllianceRequestRosterRequest>()->allianceKey == "alliance.red");
    CHECK(alliances().getAllianceInvites().at("alliance.red").alliance->faction->name() == "Ziriraza");
    CHECK(currentUser().alliance == "own");
    std::string many = "Join Red alliance";
    // Each of the two letters names 3,001 alliances, yet exactly four requests go out. None is for
    // the red alliance, whose record is known, and the list that follows adds no more.
    for (int i = 0; i < 3000; ++i) many += ",Join " + std::to_string(i) + " alliance";
    inbox({many.c_str(), many.c_str()});
    for (int i = 0; i < 4; ++i) CHECK(proxy.take<AllianceRequestBaselineRequest>()->allianceKey != "alliance.red");
    inbox({many.c_str()});
    CHECK(proxy.quiet());
    baseline("alliance.red");
    CHECK(recorded() == "alliance.red 0;");  // the invitation isn't announced again

    AllianceInviteResponse invite;
    invite.inviterName = "Ann";
    proxy.tell(invite);  // an invitation that names no alliance
    // The message is passed on with an empty key but leaves no entry among the invitations.
    CHECK(recorded() == "100 ;");
    CHECK(alliances().getAllianceInvites().size() == 1);

    // An accepted invitation disappears, although its letter still exists. A later letter invites the player again.
    AllianceGenericResponse joined;
    joined.responseEnum = AllianceResponseEnum::JOINED;
    joined.allianceKey = "alliance.red";
    proxy.tell(joined);
    CHECK(currentUser().alliance == "alliance.red");
    CHECK(proxy.take<AllianceRequestBaselineRequest>()->allianceKey == "alliance.red");  // for the player's rank
    recorded();
    baseline("alliance.red");
    // The old letter still names the red alliance, but that invitation was used up by joining, so
    // only the record's update is recorded.
    inbox({many.c_str()});
    CHECK(recorded() == "alliance.red 0;");
    CHECK(alliances().getAllianceInvites().empty());
    // The second letter has a key that the list before didn't contain, so it counts as a new
    // invitation.
    inbox({many.c_str(), "Join Red alliance"});
    CHECK(recorded() == "100 alliance.red;");

    baseline("alliance.blue");  // the alliance's record arrives before the letter
    recorded();
    inbox({"Join Blue alliance"});
    CHECK(recorded() == "100 alliance.blue;");
}

TEST_CASE_FIXTURE(SocialFixture, "profiles: a player of the server's own stays one when his profile comes") {
    auto& players = context.get<PlayerModel>();
    // The profile replaces the whole record, and the flag has to be carried over from the old one.
    // The round with false makes sure that the flag is copied and not simply set.
    for (const bool isNPC : {true, false}) {
        auto known = make<PlayerVO>();
        known->id = "castovar";
        known->isNPC = isNPC;
        players.addPlayer(known);
        PlayerProfileResponse response;
        response.players = {make<PlayerVO>()};
        response.players[0]->id = known->id;
        proxy.tell(response);
        CHECK(players.getPlayer(known->id) != known);
        CHECK(players.getPlayer(known->id)->isNPC == isNPC);
    }
}

TEST_CASE_FIXTURE(SocialFixture, "alliances: the members stay when the alliance's record is replaced") {
    baseline("a");
    PublicAlliancesResponse open;
    proxy.tell(open);
    // The one event comes from the baseline: an empty list of open alliances announces nothing.
    CHECK(recorded() == "a 0;");
    open.alliances = {make<AllianceData>(), make<AllianceData>()};  // the second has no key
    open.alliances[0]->key = "a";
    open.alliances[0]->memberCount = 12;
    proxy.tell(open);
    CHECK(recorded() == "a 12;open;");
    roster("a", 0);
    // The first update shows the empty roster's count of 0, the second again the 12 from the
    // public list, so a roster without members doesn't replace a known count.
    CHECK(recorded() == "a 0;a 12;members of a;");
    roster("a", 3);
    roster("", 3);
    roster("b", 3);
    // The roster without a key is ignored. For "b", whose record is unknown, only the members are
    // announced.
    CHECK(recorded() == "a 3;a 3;members of a;members of b;");
    baseline("a");
    CHECK(alliances().getAlliances().at("a")->members().size() == 3);

    // One member has left since.
    recorded();
    // The new record says 2 while the roster still holds 3 members; the server's newer count wins.
    open.alliances[0]->memberCount = 2;
    proxy.tell(open);
    CHECK(recorded() == "a 2;open;");
    AllianceInviteResponse invite;
    invite.alliance->key = "a";
    // The invitation has its own count, which must hold even where the known roster is larger, as
    // in the second round.
    for (int count : {3, 2}) {
        invite.alliance->memberCount = count;
        proxy.tell(invite);
        CHECK(alliances().getAllianceInvites().at("a").alliance->memberCount == count);
        roster("a", 3);
    }
}

TEST_CASE_FIXTURE(SocialFixture,
                  "mailbox: letters deleted or read while a list is under way stay so, and don't count as unread") {
    // Lists the letters in the model's order and marks the unread ones with an exclamation mark.
    auto subjects = [this] {
        std::string all;
        for (const auto& mail : mails().mail()) all += mail->subject + (mail->isRead ? " " : "! ");
        return all;
    };
    auto count = [this](int unread) {
        MailUnreadResponse response;
        response.unread = response.total = unread;
        proxy.tell(response);
    };
    inbox({"one", "two", "three"});
    count(3);
    mails().deleteMail("1");
    mails().deleteMail("2");
    mails().mailRead("3");
    count(4);  // counted before the server knew of the changes, with a new letter
    inbox({"one", "two", "three", "four"});
    CHECK(subjects() == "three four! ");
    // Of the server's 4 unread letters, two were deleted and one was read here meanwhile, which
    // leaves 1.
    CHECK(mails().unreadCount() == 1);
    for (const char* key : {"3", "4"}) mails().deleteMail(key);
    CHECK(mails().unreadCount() == 0);

    // A list without the deleted letters confirms the deletions. Key "1" may then be used again,
    // and the next letter with it must appear.
    inbox({});  // now the server knows of the changes
    inbox({"another one"});
    CHECK(subjects() == "another one! ");
    mails().deleteMail("1");
    // The deletion never reached the server, so it is forgotten with the connection and the letter
    // comes back.
    context.get<ServerController>().onConnectionLost.dispatch();  // before the deletion was sent
    inbox({"another one"});
    CHECK(subjects() == "another one! ");
}

TEST_CASE_FIXTURE(SocialFixture,
                  "mailbox: a new list keeps the loaded letter texts, and reading a letter lowers the unread count") {
    inbox({"one", "two"});
    MailDetailResponse detail;
    detail.key = "2";
    detail.body = "text";
    proxy.tell(detail);
    // No letter has this key, so the text has nowhere to go and must not create a letter.
    detail.key = "3";
    proxy.tell(detail);
    inbox({"one", "renamed"});
    auto mail = mails().getMailByKey("2");
    // The subject comes from the new list, while the text loaded earlier is carried over to the
    // new record.
    CHECK(mail->subject == "renamed");
    CHECK(mail->body == "text");
    CHECK(!mails().getMailByKey("1")->hasDetails);

    MailUnreadResponse unread;
    unread.unread = 1;
    unread.total = 9;
    proxy.tell(unread);
    mails().mailRead("1");
    mails().mailRead("1");
    mails().deleteMail("1");
    mails().deleteMail("1");
    mails().deleteMail("2");
    // Five calls after the server's count lead to just two events. Repeated calls change nothing,
    // the unread count stops at 0, and the total stays the server's 9.
    CHECK(recorded() == "1/9 told;0/9;0/9;");
    CHECK(mails().mail().empty());
}

TEST_CASE_FIXTURE(SocialFixture, "leaderboards: values are rounded, and a ranking expires after five minutes") {
    using Board = LeaderboardEnum;
    ManualClock clock(400'000);
    CHECK(!boards().getLeaderboardData());
    LeaderboardResponse response;
    LeaderboardData& data = *response.leaderboardData;
    data.leaderboardType = Board::KILL_DEATH_RATIO;
    data.leaderboardScope = Board::PLAYER_SECTOR;
    // Wins, losses and the expected ratio, rounded to two places: 1/8 is 0.125 and becomes 0.13,
    // 1/200 is 0.005 and becomes 0.01, while 1/201 falls just below and becomes 0. Without losses
    // the ratio equals the wins, which avoids a division by zero.
    const std::vector<std::tuple<unsigned, unsigned, double>> fights = {
        {7, 3, 2.33}, {2, 3, 0.67}, {1, 8, 0.13}, {1, 200, 0.01}, {1, 201, 0}, {5, 0, 5}, {0, 0, 0}};
    for (auto [wins, losses, ratio] : fights) {
        data.players.push_back(make<LeaderboardPlayerData>());
        data.players.back()->wins = wins;
        data.players.back()->losses = losses;
    }
    data.alliances = {make<LeaderboardAllianceData>()};
    LeaderboardAllianceData& alliance = *data.alliances[0];
    // A rating that isn't a number is shown as 0, and the 1234.9 below loses its fraction instead
    // of being rounded up.
    alliance.avgRating = std::numeric_limits<double>::quiet_NaN();
    alliance.avgHighestFleetRating = 1234.9;
    alliance.avgHighestFleetRank = 3;
    // This is 2^32 + 1. The board keeps 32 bits of it, so the value read back is 1.
    alliance.totalExperience = 4294967297;
    proxy.tell(response);

    const LeaderboardVO* board = boards().getLeaderboardData();
    REQUIRE(board);
    for (std::size_t i = 0; i < fights.size(); ++i)
        CHECK(board->players()[i][Board::KILL_DEATH_RATIO].value == std::get<2>(fights[i]));
    const LeaderboardEntryVO& row = board->alliances()[0];
    CHECK(row[Board::BASE_RATING].value == 0);
    CHECK(row[Board::ALLIANCE_AVERAGE_HIGHEST_FLEET_RATING].value == 1234);
    CHECK(row[Board::ALLIANCE_AVERAGE_HIGHEST_FLEET_RATING].rank == 3);
    CHECK(row[Board::EXPERIENCE].value == 1);

    clock.advance(300'000);
    // Exactly five minutes later the ranking is still valid; one millisecond more and it is gone.
    CHECK(boards().getLeaderboardDataByType(Board::KILL_DEATH_RATIO, Board::PLAYER_SECTOR) == board);
    clock.advance(1);
    CHECK(!boards().getLeaderboardData());
    CHECK(!boards().getLeaderboardDataByType(Board::KILL_DEATH_RATIO, Board::PLAYER_GLOBAL));
}

TEST_CASE_FIXTURE(SocialFixture,
                  "war front: the newest battle comes first, and one that is sent again stays in its row") {
    WarfrontUpdateResponse response;
    for (const char* id : {"a", "b"}) {
        response.warfronts.push_back(make<WarfrontData>());
        response.warfronts.back()->id = id;
    }
    proxy.tell(response);
    // Only "a" is sent again, now with an attacker, and it stays behind "b" instead of moving to
    // the front as a new battle would.
    response.warfronts.pop_back();
    response.warfronts[0]->attackerName = "Ann";
    // No battle has this id. The list is unchanged by it, but the removal is still counted in the
    // event.
    response.removed = {"x"};
    proxy.tell(response);
    response.warfronts.clear();
    response.removed = {"a"};
    proxy.tell(response);
    CHECK(recorded() == "b a without 0;b aAnn without 1;b without 1;");
}

TEST_CASE_FIXTURE(SocialFixture, "profiles: a player's level follows from the experience") {
    PlayerProfileResponse response;
    response.players = {make<PlayerVO>()};
    response.players[0]->id = "8";
    // The response sets no level, so a value above 1 can only have been worked out from these
    // points.
    response.players[0]->xp = 1'000'000;
    proxy.tell(response);
    CHECK(context.get<PlayerModel>().getPlayer("8")->level() > 1);
}
