/*
 * Tests the windows for alliances, rankings, achievements, letters, blocked players and profiles
 * in two ways. First, functions such as noAlliance() and leaderboard() fill the models directly
 * and return an open window, and lookThrough gets them to check the texts. Then Citizen gives the
 * tests a connected player: a test opens a window and clicks, takes the request from the proxy,
 * answers it with tell(), lets some time pass and checks what the window shows. Data often arrives
 * after the window has opened, as it would from a server, so the windows must cope with missing
 * and late records.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include "base/Letters.h"
#include "controller/ChatController.h"
#include "controller/PlayerController.h"
#include "controller/SocialController.h"
#include "enum/FactionEnum.h"
#include "enum/server/AllianceRankEnum.h"
#include "enum/server/AllianceResponseEnum.h"
#include "model/achievement/AchievementModel.h"
#include "model/alliance/AllianceModel.h"
#include "model/chat/ChatModel.h"
#include "model/leaderboard/LeaderboardModel.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/BaseVO.h"
#include "service/language/Localization.h"
#include "service/server/incoming/AllianceResponses.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/incoming/MailResponses.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/incoming/data/SectorRecords.h"
#include "service/server/outgoing/AllianceRequests.h"
#include "service/server/outgoing/ChatRequests.h"
#include "service/server/outgoing/LeaderboardRequests.h"
#include "service/server/outgoing/MailRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/ui/Windows.h"
#include "ui/hud/Hud.h"
#include "ui/modal/achievements/AchievementView.h"
#include "ui/modal/alliances/AllianceEditInfoView.h"
#include "ui/modal/alliances/AllianceView.h"
#include "ui/modal/alliances/NoAllianceView.h"
#include "ui/modal/leaderboard/LeaderboardView.h"
#include "ui/modal/mail/MailBoxView.h"
#include "ui/modal/playerinfo/IgnoreListView.h"
#include "ui/modal/playerinfo/PlayerProfileView.h"
#include "util/CommonFunctionUtil.h"

namespace {

using Rank = AllianceRankEnum;
using Result = AllianceResponseEnum;

constexpr const char* LONG_NAME = "Großadmiral Weißenfels";
// Reads like markup, so a window that interprets names instead of printing them shows something
// else than these characters.
constexpr const char* HOSTILE = "<b>Ann</b> &amp; [Ben]";
const std::string TEXT =
    "Every evening at eight we meet at the gate of Kepler Reach. Bring what flies, leave what doesn't.\n\n"
    "Whoever is away for more than two weeks without a word makes room for somebody else. <font size=\"99\">No</font> "
    "raids on neighbours who fight for the same people.\n";

AllianceModel& alliances() {
    return Context::latest().get<AllianceModel>();
}

// The key is made from the name as it stands: "starlings" gives alliance.starlings, while "Iron
// Star" keeps its blank and capitals. A test that needs another key sets it afterwards.
std::shared_ptr<AllianceData> alliance(const std::string& name, int members) {
    auto data = make<AllianceData>();
    data->key = "alliance." + name;
    data->name = name;
    data->motd = TEXT;
    data->description = TEXT + TEXT + TEXT;
    data->memberCount = members;
    data->publicAlliance = true;
    return data;
}

// The first member is the leader; the others take turns: 1 is a member, 2 a recruit, 3 an officer,
// and so on. XP falls by 100 from one to the next, so no two are equal.
AllianceMembers members(int count) {
    constexpr Rank RANKS[] = {Rank::LEADER, Rank::OFFICER, Rank::MEMBER, Rank::RECRUIT};
    AllianceMembers members;
    for (int i = 0; i < count; ++i) {
        auto member = make<AllianceMemberVO>();
        member->key = "member" + std::to_string(i);
        member->name = i % 3 ? LONG_NAME : "Captain " + std::to_string(i);
        if (i == 2) member->name = HOSTILE;
        member->rank = i ? RANKS[1 + i % 3] : Rank::LEADER;
        member->xp = unsigned(1'000'000 - i * 100);
        members.push_back(member);
    }
    return members;
}

void setMembership(const std::string& key, Rank rank) {
    currentUser().setAlliance(key);
    currentUser().allianceRank = rank;
}

// The record is there before the window opens, and comes again with 40 members afterwards, so the
// window is both built from known data and updated while it is open.
std::shared_ptr<View> ownAlliance(Rank rank) {
    const std::string name = "Sternenbund der Weiten 123";
    setMembership("alliance." + name, rank);
    alliances().addAlliance(make<AllianceVO>(*alliance(name, 0)));
    auto view = showView<AllianceView>([&](auto& view) { view.allianceKey = "alliance." + name; });
    alliances().addAlliance(make<AllianceVO>(*alliance(name, 0)));
    alliances().updateMembers("alliance." + name, members(40));
    return view;
}

std::shared_ptr<View> noAlliance() {
    setMembership("", Rank::UNAFFILIATED);
    std::vector<std::shared_ptr<AllianceVO>> open;
    for (int i = 0; i < 14; ++i)
        open.push_back(make<AllianceVO>(
            *alliance((i % 2 ? "Iron Star " : "Sternenbund der Weiten ") + std::to_string(i), 100 - i)));
    // Opened first, while the lists are still empty; the 14 alliances then arrive both as open
    // ones and as invitations.
    auto view = showView<NoAllianceView>();
    alliances().addOpenAlliances(open);
    for (auto& one : open) alliances().addInvitedAlliance({"1", LONG_NAME, one});
    return view;
}

// Presses the button with this text key, at any depth. Returns false if there is none.
bool press(Container& in, const std::string& key) {
    // Searches depth first and stops at the first match. The label is a child of its button, so
    // the button to press is the container being searched.
    for (auto& child : in.children()) {
        auto* label = dynamic_cast<Label*>(child.get());
        auto* button = dynamic_cast<BitmapButton*>(&in);
        // Comparing with the localized text makes this work in whatever language is set. The
        // action is called directly, so it doesn't matter where the button is or whether a pointer
        // could reach it.
        if (label && button && label->text() == upperCase(Localization::getString(key))) return button->action(), true;
        if (auto* inner = dynamic_cast<Container*>(child.get()); inner && press(*inner, key)) return true;
    }
    return false;
}

std::shared_ptr<View> pressIn(const std::string& key, std::shared_ptr<View> view) {
    // Ends the test if the button is missing; otherwise the unchanged window would pass for the
    // page behind the button.
    REQUIRE(press(*view, key));
    return view;
}

// Answers the latest request for a ranking.
void answerBoard(int rows) {
    constexpr const char* RACES[] = {"Terran_Female2", "AresMagna_Male1", "Sototh_Female2"};
    constexpr const char* FACTIONS[] = {FactionEnum::VUR, FactionEnum::ZIRIRAZA, FactionEnum::ZAVOVOVUDIV};
    auto& boards = Context::latest().get<LeaderboardModel>();
    LeaderboardResponse response;
    LeaderboardData& data = *response.leaderboardData;
    // Takes over what the model asked for last, so the answer belongs to the ranking now on
    // display.
    data.leaderboardType = boards.lastRequestedType;
    data.leaderboardScope = boards.lastLeaderboardScope;
    for (int i = 0; i < rows; ++i) {
        auto player = make<LeaderboardPlayerData>();
        // Row 6 is the player's own, so it takes at least seven rows to have it in the list.
        player->playerKey = i == 6 ? currentUser().id : "player" + std::to_string(i);
        player->name = i % 2 ? LONG_NAME : "Captain " + std::to_string(i);
        if (i == 3) player->name = HOSTILE;
        player->racePrototype = RACES[i % 3];
        player->allianceName = i % 4 ? "Sternenbund der Weiten 123" : "";
        player->sectorOwner = "sector.home";
        player->baseRating = 123456 - i;
        player->commendationPointsPvE = unsigned(1000 * i);
        // Falls while the points on the line before rise, and stays above zero in every row: with
        // 30 rows it goes from 12,000 down to 400.
        player->commendationPointsPvP = unsigned(400 * (rows - i));
        player->wins = 10;
        player->losses = 3;
        player->baseRatingRank = player->commendiationCombinedRank = player->kdrRank = i + 1;
        data.players.push_back(player);
        auto alliance = make<LeaderboardAllianceData>();
        alliance->name = "Sternenbund der Weiten " + std::to_string(i);
        alliance->factionPrototype = FACTIONS[i % 3];
        alliance->numMembers = 1000 - i;
        alliance->avgRating = 1234.5 - i;
        alliance->avgBaseRatingRank = alliance->numMembersRank = i + 1;
        data.alliances.push_back(alliance);
    }
    boards.updateLeaderboardEntry(response);
}

std::shared_ptr<View> leaderboard(const std::string& board = "") {
    setMembership("alliance.own", Rank::MEMBER);
    auto home = make<SectorData>();
    home->id = "sector.home";
    home->prototype = "VUR_Home";
    home->sectorName = "Ostara";
    home->sectorEnum = "Ostara";
    Context::latest().get<SectorModel>().addDestinations({home});
    auto view = showView<LeaderboardView>();
    // The button comes before the answer: answerBoard() replies to the latest request, which must
    // be the one for this board.
    if (!board.empty()) pressIn(board, view);
    answerBoard(30);
    return view;
}

// Passes the data straight to the model, not through the proxy, so tests with and without a
// connection can use it. Each call brings the same three scores along, whatever steps it is given.
void receiveAchievements(std::initializer_list<std::pair<const char*, bool>> steps) {
    StarbaseAchievementsResponse response;
    for (auto [step, claimed] : steps) {
        response.achievements.push_back(make<AchievementData>());
        response.achievements.back()->key = std::string("achievement.") + step;
        response.achievements.back()->achievementPrototype = step;
        response.achievements.back()->claimedFlag = claimed;
    }
    for (auto [key, value] : {std::pair{"Wins", 77}, {"KillsNPC", 4}, {"BuildingLevels", 40}}) {
        response.scores.push_back(make<ScoreData>());
        response.scores.back()->scoreKey = key;
        response.scores.back()->value = value;
    }
    Context::latest().get<AchievementModel>().addData(response);
}

std::shared_ptr<View> achievements() {
    auto view = showView<AchievementView>();
    receiveAchievements({{"Victor_1", true},
                         {"Victor_2", true},
                         {"Duelist_1", true},
                         {"Duelist_2", false},
                         {"Duelist_3", false},
                         {"Besieger_1", true},
                         {"Besieger_2", true},
                         {"Besieger_3", true},
                         {"Besieger_4", true},
                         {"Besieger_5", true}});
    return view;
}

std::shared_ptr<View> ignoreList() {
    std::vector<std::string> ids;
    for (int i = 0; i < 12; ++i) ids.push_back("blocked" + std::to_string(i));
    Context::latest().get<ChatModel>().setBlockedList(ids);
    // The ids are known before the window opens, the names only afterwards, so the rows have to be
    // filled in later.
    auto view = showView<IgnoreListView>();
    for (auto& id : ids) {
        auto player = make<PlayerVO>();
        player->id = id;
        player->name = LONG_NAME;
        Context::latest().get<PlayerModel>().addPlayer(player);
    }
    return view;
}

std::shared_ptr<View> profile(const char* faction, const char* race) {
    auto player = make<PlayerVO>();
    player->id = "8.other";
    player->name = LONG_NAME;
    player->faction = faction;
    player->avatarName = race;
    player->xp = 12'000'000;
    player->commendationPointsPVE = 4000;
    player->commendationPointsPVP = 9000;
    // An officer's rank in an alliance and plenty of XP let the window offer INVITE and MESSAGE; a
    // later test takes both away and finds MESSAGE gone.
    setMembership("alliance.own", Rank::OFFICER);
    currentUser().setFaction(faction);
    currentUser().setXP(500'000'000);
    auto view = showView<PlayerProfileView>([](auto& view) { view.playerKey = "8.other"; });
    Context::latest().get<PlayerModel>().addPlayer(player);
    return view;
}

std::shared_ptr<View> ownProfile() {
    currentUser().allianceName = "Sternenbund der Weiten 123";
    currentUser().avatarName = "Terran_Female2";
    return showView<PlayerProfileView>([](auto& view) { view.playerKey = currentUser().id; });
}

}  // namespace

TEST_CASE("alliance windows: texts fit in every language, and a double click acts once") {
    // Gets functions instead of windows, so each window can be built afresh, with its models
    // filled again, for every pass.
    lookThrough({
        noAlliance,
        [] { return pressIn("CodeString.NoAlliance.Invites", noAlliance()); },
        [] { return pressIn("CodeString.Alliance.Create", noAlliance()); },
        [] { return ownAlliance(Rank::LEADER); },
        [] { return pressIn("CodeString.Alliance.Members", ownAlliance(Rank::LEADER)); },
        [] {
            return showView<AllianceEditInfoView>([](auto& view) {
                view.titleText = "CodeString.Alliance.EditDescription";
                view.maxChars = 512;
                view.bodyText = TEXT + TEXT + TEXT;
            });
        },
        [] { return profile(FactionEnum::VUR, "Terran_Female2"); },
        [] { return pressIn("CodeString.PlayerProfileView.Report", profile(FactionEnum::VUR, "Terran_Female2")); },
        ownProfile,
        [] { return leaderboard(); },
        [] { return leaderboard("CodeString.Leaderboard.Type.CommendationRank"); },
        [] { return leaderboard("CodeString.Leaderboard.Scope.TopAlliances"); },
        [] { return leaderboard("CodeString.Leaderboard.Type.NumOfMembers"); },
        achievements,
        ignoreList,
    });
}

namespace {

// A player with a connection whose server side the test plays.
struct Citizen : Player {
    // The two get() calls drop their result: they make sure that both controllers exist before the
    // first answer comes in.
    Citizen() {
        proxy.connect(context);
        context.get<SocialController>();
        context.get<PlayerController>();
        currentUser().id = "me";
        currentUser().setFaction(FactionEnum::VUR);
    }
    void receiveResult(Result result, const std::string& alliance = "") {
        AllianceGenericResponse response;
        response.responseEnum = result;
        response.allianceKey = alliance;
        proxy.tell(response);
        pass(20);
    }
    // Brings the alliance's record and the player's own membership in one message. The name is the
    // same for all keys, so tests tell alliances apart by key.
    void receiveAlliance(const std::string& alliance, Rank rank) {
        AllianceBaselineResponse response;
        response.alliance->key = alliance;
        response.alliance->name = "Iron Star";
        response.alliance->motd = "<b>Hello</b>";
        response.playerAlliance = alliance;
        response.playerRank = rank;
        proxy.tell(response);
        pass(20);
    }
    Proxy proxy;
};

}  // namespace

TEST_CASE_FIXTURE(Citizen, "alliances: open ones can be searched and joined") {
    open<NoAllianceView>();
    CHECK(proxy.take<AllianceRequestPublicsRequest>()->faction == FactionEnum::VUR);
    CHECK(sees("NO ALLIANCE FOUND"));
    PublicAlliancesResponse answer;
    answer.alliances = {alliance("Iron Star", 12), alliance("Red Dawn", 40), alliance("starlings", 7)};
    proxy.tell(answer);
    pass(20);
    // Sorted by size, not in the order of the answer: 40, 12, then 7 members.
    CHECK(find("Red Dawn")->y < find("Iron Star")->y);
    CHECK(find("Iron Star")->y < find("starlings")->y);
    click("Search alliances");
    // Letter case doesn't count: STAR finds Iron Star and starlings.
    type("STAR");
    CHECK(!sees("Red Dawn"));
    CHECK(sees("starlings"));
    press(SDLK_RETURN);

    click("JOIN");  // in the last row
    CHECK(proxy.take<AllianceJoinRequest>()->allianceKey == "alliance.starlings");
    click("JOIN");
    CHECK(proxy.quiet());                                         // the first request hasn't been answered yet
    context.get<ServerController>().onConnectionLost.dispatch();  // its answer won't come
    click("JOIN");
    proxy.take<AllianceJoinRequest>();
    // A refusal frees the button again, so each round ends with a new request that waits for the
    // next answer.
    for (Result refusal : {Result::JOIN_FAILED_TOOMANYPLAYERS, Result::JOIN_FAILED_NOALLIANCE}) {
        receiveResult(refusal);
        click("JOIN");
        proxy.take<AllianceJoinRequest>();
    }
    receiveResult(Result::JOINED, "alliance.starlings");
    pass(600);
    CHECK(currentUser().alliance == "alliance.starlings");
    CHECK(ViewController::instance().currentViews().empty());
}

TEST_CASE_FIXTURE(Citizen, "invitations: they are listed even if the player hasn't opened the mailbox") {
    open<NoAllianceView>();
    proxy.take<AllianceRequestPublicsRequest>();
    // Opening this page asks for the inbox, because invitations arrive as letters.
    click("INVITATIONS");
    proxy.take<MailRequestInboxRequest>();
    MailInboxResponse inbox;
    inbox.mailData.push_back(make<MailInboxData>());
    inbox.mailData.back()->key = "1";
    // The subject is the only trace of the alliance: "Iron Star" becomes alliance.iron_star, in
    // small letters and with an underscore for the blank.
    inbox.mailData.back()->subject = "Join Iron Star alliance";
    proxy.tell(inbox);
    CHECK(proxy.take<AllianceRequestBaselineRequest>()->allianceKey == "alliance.iron_star");
    AllianceBaselineResponse answer;
    answer.alliance = alliance("Iron Star", 12);
    answer.alliance->key = "alliance.iron_star";
    proxy.tell(answer);
    AllianceRosterResponse roster;
    roster.allianceKey = proxy.take<AllianceRequestRosterRequest>()->allianceKey;
    // The same empty record three times, as only the number matters here. The 3 in "3 / 100" comes
    // from this list and not from the 12 in the alliance's record.
    roster.members.resize(3, make<AllianceMemberData>());
    proxy.tell(roster);
    pass(20);
    CHECK(sees("3 / 100"));
    click("ACCEPT");
    CHECK(proxy.take<AllianceJoinRequest>()->allianceKey == "alliance.iron_star");
    // The refusal tells that the alliance is gone, which must outlast the next copy of the inbox.
    receiveResult(Result::JOIN_FAILED_NOALLIANCE, "alliance.iron_star");
    proxy.tell(inbox);  // the letter still invites to the dissolved alliance
    pass(20);
    CHECK(!sees("Iron Star"));
}

TEST_CASE_FIXTURE(Citizen, "alliances: founding one needs a valid name that isn't in use") {
    open<NoAllianceView>();
    proxy.take<AllianceRequestPublicsRequest>();
    click("CREATE");
    // The first click opens the page, this one tries to send it without a name.
    click("CREATE");
    CHECK(proxy.quiet());
    click("Alliance name");
    type("   ");
    click("CREATE");
    CHECK(proxy.quiet());
    // Fields are found by the text they show, which is now the three blanks.
    click("   ");
    type("Wölfe <1>");
    click("What is your alliance about?");
    type("<b>Peace</b>");
    // Each refusal must leave the page open with its texts, or the next click couldn't send the
    // same name and description again.
    for (Result refusal : {Result::ALLIANCE_CREATION_FAILED_BADNAME, Result::ALLIANCE_CREATION_FAILED_NAMEINUSE,
                           Result::ALLIANCE_CREATION_FAILED_UNKNOWN}) {
        click("CREATE");
        auto request = proxy.take<AllianceCreateAllianceRequest>();
        // The ö and the angle brackets are taken out of the name, while the description keeps its
        // tags.
        CHECK(request->name.find("Wlfe 1") != request->name.npos);
        CHECK(request->description == "<b>Peace</b>");
        CHECK(request->publicAlliance);
        receiveResult(refusal);
    }
    click("CREATE");
    proxy.take<AllianceCreateAllianceRequest>();
    receiveResult(Result::ALLIANCE_CREATED, "alliance.wlfe_1");
    CHECK(currentUser().alliance == "alliance.wlfe_1");
    pass(600);
    CHECK(ViewController::instance().currentViews().empty());
}

TEST_CASE_FIXTURE(Citizen,
                  "alliances: the rank decides which actions are offered, even if it changes in the open window") {
    const std::string key = "alliance.iron_star";
    alliances().addOpenAlliances({make<AllianceVO>(*alliance("iron_star", 1))});  // the record from an earlier search
    auto view = open<AllianceView>([&](auto& view) { view.allianceKey = key; });
    CHECK(proxy.take<AllianceRequestBaselineRequest>()->allianceKey == key);
    CHECK(proxy.take<AllianceRequestRosterRequest>()->allianceKey == key);
    // The record from the search isn't enough: until the server's answer the window shows no
    // alliance.
    CHECK(sees("NO ALLIANCE FOUND"));
    CHECK(!sees("MEMBERS"));
    receiveAlliance(key, Rank::LEADER);
    AllianceRosterResponse roster;
    roster.allianceKey = key;
    // The order is mixed, so the list has to sort by rank and then by XP: me, Eve, Ann, Ben. Eve's
    // 4,000,000,000 is above 2,147,483,647 and would turn negative in a signed 32-bit comparison,
    // putting her below Ann.
    const std::tuple<const char*, Rank, unsigned> members[] = {{"Ben", Rank::RECRUIT, 1},
                                                               {"Ann", Rank::OFFICER, 5},
                                                               {"me", Rank::LEADER, 0},
                                                               {"Eve", Rank::OFFICER, 4'000'000'000}};
    for (auto& [name, rank, xp] : members) {
        roster.members.push_back(make<AllianceMemberData>());
        roster.members.back()->key = roster.members.back()->name = name;
        roster.members.back()->rank = rank;
        roster.members.back()->xp = xp;
    }
    proxy.tell(roster);
    pass(20);
    CHECK(sees("<b>Hello</b>"));
    CHECK(sees("Members: 4 / 100"));
    CHECK(!sees("LEAVE"));  // a leader can't leave the other members
    click("Open to everybody");
    CHECK(proxy.take<AllianceSetPublicRequest>()->publicAlliance);

    click("MEMBERS");
    proxy.take<AllianceRequestRosterRequest>();
    CHECK(find("me")->y < find("Eve")->y);
    CHECK(find("Eve")->y < find("Ann")->y);
    CHECK(find("Ann")->y < find("Ben")->y);
    // Clicks a button in the member's row: 0 promotes, 1 demotes, 2 removes. They are 24 apart,
    // from x 584 in the window; only y depends on the member, so a button that isn't offered must
    // leave a gap.
    auto act = [&](const char* name, int button) {
        click(Point{view->toGlobal({584.0 + 24 * button, 0}).x, find(name)->y});
        pass(20);
    };
    act("Ben", 0);
    CHECK(proxy.take<AlliancePromoteRequest>()->playerKey == "Ben");
    act("Ben", 0);  // ignored until the server answers: Ben would rise by two ranks
    act("Ben", 2);  // Remove, which keeps its place although a recruit has no Demote
    pass(600);
    // Neither the second Promote nor Remove has sent anything: the first is held back, the other
    // waits for the player to confirm it.
    CHECK(proxy.quiet());
    click("REMOVE");
    CHECK(proxy.take<AllianceKickRequest>()->playerKey == "Ben");
    act("Ann", 1);
    CHECK(proxy.take<AllianceDemoteRequest>()->playerKey == "Ann");
    // The window still has Ann as an officer, as no new list has come. The next rank would be
    // leader, so the player is asked before handing over.
    act("Ann", 0);
    CHECK(proxy.quiet());
    pass(600);
    click("HAND OVER");
    CHECK(proxy.take<AlliancePromoteRequest>()->playerKey == "Ann");
    pass(600);
    // The result carries no ranks, so the list and the record have to be requested again to learn
    // what has changed.
    receiveResult(Result::SET_SUCCESS, key);
    proxy.take<AllianceRequestRosterRequest>();
    proxy.take<AllianceRequestBaselineRequest>();

    receiveAlliance(key, Rank::MEMBER);
    click("INFORMATION");
    CHECK(!sees("MESSAGE ALL"));
    CHECK(sees("Your rank: Member"));
    click("LEAVE");
    pass(600);
    CHECK(proxy.quiet());  // the player is asked first
    // Arrives while the question is still open. Both the question and the alliance's window must
    // go, and nothing may be sent for the unconfirmed LEAVE.
    receiveResult(Result::KICKED, key);
    pass(600);
    CHECK(!sees("IRON STAR"));
    CHECK(!sees("CANCEL"));
    CHECK(proxy.quiet());
}

TEST_CASE_FIXTURE(Citizen, "alliances: an officer who is demoted or dismissed while he edits a text keeps it") {
    const std::string key = "alliance.iron_star";
    // The first round is the counter-check: with the rank unchanged, the text is accepted and its
    // window closes. In the other two the window must stay open, or the typed text would be lost.
    for (Rank rank : {Rank::OFFICER, Rank::MEMBER, Rank::UNAFFILIATED}) {
        CAPTURE(rank);
        auto view = open<AllianceView>([&](auto& view) { view.allianceKey = key; });
        receiveAlliance(key, Rank::OFFICER);
        // The button has no text to find, so its x is given in the window's coordinates and its y
        // is taken from the heading beside it.
        click(Point{view->toGlobal({684, 0}).x, find("MESSAGE OF THE DAY")->y});
        pass(600);
        auto window = ViewController::instance().getView<AllianceEditInfoView>();
        REQUIRE(window);
        type("Truce!");
        if (rank == Rank::UNAFFILIATED)
            hearOfAlliance(Result::KICKED);
        else
            receiveAlliance(key, rank);
        pass(100);
        press(SDLK_RETURN, KMOD_LCTRL);
        CHECK(window->closing() == (rank == Rank::OFFICER));
        click(window->toGlobal({455, 21}));  // the cross; else the text would be kept for the next time
        ViewController::instance().destroyAllViews();
        pass(600);
    }
}

// The second click comes too late to count as a double click.
TEST_CASE_FIXTURE(Citizen, "lists: a second click doesn't hit the entry that has moved under the pointer") {
    constexpr double APART = 600;
    SUBCASE("alliance members") {
        const std::string key = "alliance.iron_star";
        auto tell = [&](std::initializer_list<std::pair<const char*, Rank>> members) {
            AllianceRosterResponse roster;
            roster.allianceKey = key;
            for (auto& [name, rank] : members) {
                roster.members.push_back(make<AllianceMemberData>());
                roster.members.back()->key = roster.members.back()->name = name;
                roster.members.back()->rank = rank;
            }
            proxy.tell(roster);
            pass(20);
        };
        auto view = open<AllianceView>([&](auto& view) { view.allianceKey = key; });
        receiveAlliance(key, Rank::LEADER);
        tell({{"Ann", Rank::MEMBER}, {"Ben", Rank::MEMBER}});
        click("MEMBERS");
        // Throws away the requests made so far, so that take() and the quiet() at the end see just
        // what the two clicks cause.
        proxy.network.sockets[0]->sent.clear();
        // Runs between the clicks: as an officer Ben moves above Ann, and her button comes under
        // the pointer. A second promotion, for her, would be noticed by quiet() at the end.
        auto promoted = [&] { tell({{"Ann", Rank::MEMBER}, {"Ben", Rank::OFFICER}}); };
        clickTwice({view->toGlobal({584, 0}).x, find("Ben")->y}, promoted, APART);
        CHECK(proxy.take<AlliancePromoteRequest>()->playerKey == "Ben");
    }
    SUBCASE("blocked players") {
        auto view = ignoreList();
        pass(600);
        proxy.network.sockets[0]->sent.clear();
        // The first click unblocks blocked0, whereupon the next entry moves up; nothing else has
        // to happen between the clicks.
        clickTwice(view->toGlobal({314, 74}), {}, APART);
        CHECK(proxy.take<ChatIgnoreChatRequest>()->playerKey == "blocked0");
    }
    SUBCASE("letters") {
        MailInboxResponse inbox;
        // Adds one letter to those sent before: keys and times count 1, 2, so the second letter is
        // the newer one.
        auto arrive = [&] {
            inbox.mailData.push_back(make<MailInboxData>());
            inbox.mailData.back()->timeSent = double(inbox.mailData.size());
            inbox.mailData.back()->key = std::to_string(inbox.mailData.size());
            proxy.tell(inbox);
            pass(20);
        };
        auto view = open<MailBoxView>();
        arrive();
        // Selects the first letter, then clicks again after the second has arrived. Had that click
        // hit a row, the delete request below would name other letters than just "1".
        clickTwice(view->toGlobal({24 + 22, 111 + 22}), arrive, APART);
        proxy.network.sockets[0]->sent.clear();
        click(view->toGlobal({680, 66}));
        CHECK(proxy.take<MailDeleteMailRequest>()->mail == std::vector<std::string>{"1"});
    }
    CHECK(proxy.quiet());
}

TEST_CASE_FIXTURE(
    Citizen, "alliance message: an edit is sent after the alliance's window has closed, but to no other alliance") {
    // Leaves the text's window open while its alliance's window is destroyed, which is the state
    // both rounds need.
    auto edit = [this](const std::string& key) {
        setMembership(key, Rank::OFFICER);
        auto view = open<AllianceView>([&](auto& view) { view.allianceKey = key; });
        proxy.take<AllianceRequestBaselineRequest>();
        proxy.take<AllianceRequestRosterRequest>();
        receiveAlliance(key, Rank::OFFICER);
        click(view->toGlobal({684, 71}));  // the pen above the message
        pass(600);
        view->destroy();
    };
    edit("alliance.old_friends");
    type("?");
    ViewController::instance().closeWindows();
    pass(600);
    edit("alliance.iron_star");
    // The draft "?" for the other alliance must not turn up here: the text would then differ from
    // the message and be sent to the wrong alliance.
    click("ACCEPT");
    CHECK(proxy.quiet());  // nothing has changed
    press(SDLK_ESCAPE);
    click("<b>Hello</b>");
    press(SDLK_END);
    type("!");
    // This time there is a change, and it goes out although edit() has destroyed the alliance's
    // window.
    click("ACCEPT");
    CHECK(proxy.take<AllianceSetMOTDRequest>()->motd == "<b>Hello</b>!");
}

TEST_CASE_FIXTURE(Citizen, "leaderboards: a late answer isn't shown under another ranking's name") {
    auto ask = [&] { return proxy.take<LeaderboardRequest>()->type; };
    auto answer = [&](LeaderboardEnum::Type type, const char* name) {
        LeaderboardResponse response;
        response.leaderboardData->leaderboardType = type;
        response.leaderboardData->leaderboardScope = LeaderboardEnum::PLAYER_GLOBAL;
        response.leaderboardData->players = {make<LeaderboardPlayerData>()};
        response.leaderboardData->players[0]->name = name;
        response.leaderboardData->players[0]->playerKey = name;
        proxy.tell(response);
        pass(600);
    };
    open<LeaderboardView>();
    CHECK(ask() == LeaderboardEnum::BASE_RATING);
    pass(1000);
    click("VICTORIES");
    CHECK(ask() == LeaderboardEnum::WINS);
    // This answers the first request, after the player has already switched to VICTORIES.
    answer(LeaderboardEnum::BASE_RATING, "Ann");
    CHECK(!sees("Ann"));
    answer(LeaderboardEnum::WINS, "Ben");
    CHECK(sees("Ben"));
    click("BASE RATING");
    CHECK(sees("Ann"));
    // The late answer was kept for its own ranking, so going back needs no new request.
    CHECK(proxy.quiet());
    click("Ann");
    CHECK(proxy.take<LeaderboardRequestPlayerProfileRequest>()->playerKey == "Ann");
}

TEST_CASE_FIXTURE(Citizen, "achievements: their steps are claimed one by one, the lowest first") {
    open<AchievementView>();
    proxy.take<StarbaseRequestAchievementsRequest>();
    // The higher step arrives first, yet the lower one has to be offered first.
    receiveAchievements({{"Victor_2", false}, {"Victor_1", false}});
    pass(20);
    CHECK(sees("2 / 20"));
    // No answer comes between the clicks: the window goes on to the next step by itself.
    for (const char* step : {"Victor_1", "Victor_2"}) {
        click("CLAIM");
        CHECK(proxy.take<StarbaseClaimAchievementRewardRequest>()->achievement == std::string("achievement.") + step);
    }
    CHECK(!sees("CLAIM"));
    CHECK(sees("Victor III"));
    CHECK(sees("77 / 80"));
}

TEST_CASE_FIXTURE(Citizen, "achievements: goals and rewards are shown as in their records, even huge numbers") {
    // Rich_1 has a reward but no goal, and Long_1 a goal but no reward, so a missing value could
    // show as NaN or as a reward that isn't there. The goal of 9,000,000,000 is too large for 32
    // bits.
    prototypes().addPrototypeData(Value::parse(R"({
        "FilterAchievementPrototypes": {"Great": {"key": "Great", "uiName": "Great deeds", "sort": -1}},
        "AchievementPrototypes": {
            "Rich_1": {"key": "Rich_1", "category": "Rich", "filterAchievement": "Great", "rank": 1, "creditsReward": 2},
            "Long_1": {"key": "Long_1", "category": "Long", "filterAchievement": "Great", "rank": 1,
                       "scoreKey": "Parsecs", "scoreRequired": 9000000000}}})"));
    StarbaseAchievementsResponse scores;
    scores.scores = {make<ScoreData>()};
    scores.scores[0]->scoreKey = "Parsecs";
    scores.scores[0]->value = 5e9;
    open<AchievementView>();
    proxy.take<StarbaseRequestAchievementsRequest>();
    context.get<AchievementModel>().addData(scores);
    pass(20);
    CHECK(sees("5,000,000,000 / 9,000,000,000"));
    CHECK(!sees("BLUEPRINT PART"));
    CHECK(!sees("NaN"));
    receiveAchievements({{"Rich_1", false}});
    pass(20);
    baseline.bases.front()->stock.credits = 4e9;
    apply();
    click("CLAIM");  // only the server checks whether the depots have room
    CHECK(proxy.take<StarbaseClaimAchievementRewardRequest>()->achievement == "achievement.Rich_1");
}

TEST_CASE_FIXTURE(Citizen, "achievements: rewards keep their places while others are claimed") {
    open<AchievementView>();
    receiveAchievements({{"Victor_1", false}, {"Duelist_1", false}});
    pass(20);
    const Point second = *find("CLAIM");
    // The CLAIM found is the one of Duelist I. Moving it by the distance between the two titles
    // gives the one of Victor I: with titles at 300 and 200, a button at 320 leads to 220.
    click(Point{second.x, second.y - find("Duelist I")->y + find("Victor I")->y});
    CHECK(sees("Victor II"));
    receiveAchievements({{"Victor_1", true}});  // the server's answer
    pass(20);
    CHECK(find("CLAIM") == second);
}

TEST_CASE_FIXTURE(
    Citizen, "achievements: the window opens where a reward waits, and stays on the page that the player selects") {
    open<AchievementView>();
    receiveAchievements({{"Architect_1", false}});
    pass(20);
    // Nothing has been clicked so far: the window has turned to the page with the waiting reward
    // by itself.
    CHECK(sees("CLAIM"));
    click("BATTLES");
    // The same reward arrives once more, and this time the window mustn't turn the page.
    receiveAchievements({{"Architect_1", false}});
    pass(20);
    CHECK(!sees("CLAIM"));
}

TEST_CASE_FIXTURE(Citizen, "profile: a second click on INVITE doesn't report the player") {
    auto view = profile(FactionEnum::VUR, "Terran_Female2");
    proxy.take<LeaderboardRequestPlayerProfileRequest>();
    pass(600);
    const Point invite = *find("INVITE");
    // INVITE disappears with the first click; REPORT must not move into its place, where the
    // second click would hit it.
    clickTwice(invite);
    CHECK(proxy.take<AllianceSendInviteRequest>()->playerKey == "8.other");
    pass(2000);
    click(invite);
    CHECK(proxy.quiet());
    const Point report = *find("REPORT");
    click(report);
    CHECK(proxy.take<ChatReportChatRequest>()->playerKey == "8.other");

    // A refused invitation can be repeated.
    for (Result refusal : {Result::INVITE_FAILED_OFFLINE, Result::SET_FAILED_LACKINGRANK}) {
        CHECK_FALSE(sees("INVITE"));
        context.get<AllianceModel>().handleGenericMessage(refusal, "");
        pass(20);
        REQUIRE(find("INVITE") == invite);
        click(invite);
    }

    // REPORT keeps its place if the player can't write letters yet and has no alliance.
    view->destroy();
    pass(600);
    currentUser().setXP(0);
    currentUser().alliance.clear();
    open<PlayerProfileView>([](auto& view) { view.playerKey = "8.other"; });
    // The record is already in the model, so its arrival is announced by hand for the new window.
    context.get<PlayerModel>().onPlayerAdded.dispatch(*context.get<PlayerModel>().getPlayer("8.other"));
    pass(20);
    CHECK(!sees("MESSAGE"));
    CHECK(find("REPORT") == report);
}

TEST_CASE_FIXTURE(Citizen, "profile: it keeps its data when a record with less data arrives") {
    profile(FactionEnum::VUR, "Terran_Female2");
    pass(600);
    // Holds nothing but the id, so taking it over as it is would empty the name.
    auto passing = make<PlayerVO>();
    passing->id = "8.other";
    context.get<PlayerModel>().addPlayer(passing);
    CHECK(sees(upperCase(LONG_NAME)));
}

TEST_CASE_FIXTURE(Citizen, "profile: the own base can be moved to the player's, unless it is already beside it") {
    baseline.bases[0]->sector->id = "sector.1";
    apply();
    profile(FactionEnum::VUR, "Terran_Female2");
    PlayerVO& other = *context.get<PlayerModel>().getPlayer("8.other");
    other.baseSector = "sector.1";
    other.baseYPos = base().sectorLocationY;
    // Exactly NEIGHBOURHOOD still counts as beside the player; one unit more brings the button.
    for (const double way : {BaseVO::NEIGHBOURHOOD, BaseVO::NEIGHBOURHOOD + 1}) {
        other.baseXPos = base().sectorLocationX + way;
        // The position is changed without any event, so the window has to notice it by itself
        // within this time.
        pass(1100);
        CHECK(sees("MOVE BASE HERE") == (way > BaseVO::NEIGHBOURHOOD));
    }
}

TEST_CASE_FIXTURE(Citizen, "profile: RENAME needs a valid name and enough palladium") {
    currentUser().wallet.overridePremium(100);
    context.get<CommonFunctionUtil>();
    open<PlayerProfileView>([](auto& view) { view.playerKey = "me"; });
    // Nothing, a single letter, blanks and digits alone are refused; just the last name is sent.
    // It is Cyrillic, so names aren't limited to the letters A to Z.
    for (const char* name : {"", "ж", "  ", "1001", "Бим"}) {
        click("RENAME");
        pass(600);
        type(name);
        press(SDLK_RETURN);
        pass(600);
        CHECK(proxy.quiet() == (std::string(name) != "Бим"));
    }
    CHECK(proxy.take<StarbaseRenamePlayerRequest>()->newName == "Бим");
    currentUser().setName("Бим");
    CHECK(sees("БИМ"));
    currentUser().wallet.overridePremium(100);
    click("RENAME");
    pass(600);
    // The blank at the end is left out of the comparison, so this counts as the present name.
    type("Бим ");
    press(SDLK_RETURN);
    pass(600);
    CHECK(proxy.quiet());  // the player has this name already
    // One less than the price, so the window for the new name mustn't open at all.
    currentUser().wallet.overridePremium(unsigned(constant("playerRenamePrice")) - 1);
    click("RENAME");
    pass(600);
    CHECK(!sees("NEW NAME"));
}

TEST_CASE_FIXTURE(Citizen, "blocked players: they are listed when their names arrive, and a click unblocks them") {
    context.get<ChatModel>().setBlockedList({"ann", "ben"});
    context.get<ChatController>().handleSlashCommand("/blocked");
    pass(600);
    auto view = ViewController::instance().getView<IgnoreListView>();
    REQUIRE(view);
    for (const char* id : {"ann", "ben"}) CHECK(proxy.take<LeaderboardRequestPlayerProfileRequest>()->playerKey == id);
    PlayerProfileResponse answer;
    // eve isn't blocked and must not be listed, and ben comes twice but has to vanish with one
    // click. The list follows the order of this answer, not that of the blocked ids.
    for (const char* id : {"eve", "ben", "ann", "ben"}) {
        answer.players.push_back(make<PlayerVO>());
        answer.players.back()->id = answer.players.back()->name = id;
    }
    proxy.tell(answer);
    pass(20);
    CHECK(!sees("eve"));
    CHECK(find("ben")->y < find("ann")->y);
    click(Point{view->toGlobal({314, 0}).x, find("ben")->y});
    CHECK(proxy.take<ChatIgnoreChatRequest>()->playerKey == "ben");
    CHECK(!sees("ben"));
    // Ben is unblocked by now, so the same answer must not bring him back.
    proxy.tell(answer);
    pass(20);
    CHECK(!sees("ben"));
    CHECK(!sees("Nobody"));
    click(Point{view->toGlobal({314, 0}).x, find("ann")->y});
    CHECK(sees("Nobody"));
}
