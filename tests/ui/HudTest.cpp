/*
 * Drives the heads-up panels with mouse and keyboard events and checks what the stage shows, what
 * the models hold and which requests leave the client. The first helpers fill the models and open
 * one panel each, and serve as scenes for the language check. Later tests build a Commander, which
 * is the server's side and the player's side at once: it changes the baseline and applies it or
 * tells a response, then clicks, types and takes requests. The application's state, the current
 * user and the open views are shared, so a Commander comes before the code that touches the
 * models. Calls of pass() let slides and closing windows finish before the next look.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <algorithm>

#include "Application.h"
#include "enum/CategoryEnum.h"
#include "enum/EventStateEnum.h"
#include "enum/FactionEnum.h"
#include "enum/server/AllianceRankEnum.h"
#include "enum/server/ChatChannelEnum.h"
#include "enum/server/ChatResponseCodeEnum.h"
#include "event/BattleEvent.h"
#include "event/SectorEvent.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "game/entity/components/shared/Attack.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/components/starbase/State.h"
#include "model/achievement/AchievementModel.h"
#include "model/battle/BattleModel.h"
#include "model/chat/ChatModel.h"
#include "model/event/EventModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/mail/MailModel.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionModel.h"
#include "orv/Entity.h"
#include "orv/Game.h"
#include "pack/tables/GameTables.h"
#include "platform/Window.h"
#include "presenter/sector/ISectorPresenter.h"
#include "presenter/shared/IMissionPresenter.h"
#include "presenter/shared/IUIPresenter.h"
#include "presenter/starbase/IStarbasePresenter.h"
#include "presenter/starbase/ITradePresenter.h"
#include "service/language/Localization.h"
#include "service/server/incoming/ChatResponses.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/outgoing/ChatRequests.h"
#include "service/server/outgoing/SectorRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/ui/Windows.h"
#include "tests/ui/Work.h"
#include "ui/hud/BattleView.h"
#include "ui/hud/BookmarksView.h"
#include "ui/hud/BridgeView.h"
#include "ui/hud/ChatView.h"
#include "ui/hud/CommandView.h"
#include "ui/hud/EngineeringView.h"
#include "ui/hud/IconDrawerView.h"
#include "ui/hud/MiniMapView.h"
#include "ui/hud/PlayerView.h"
#include "ui/hud/SectorView.h"
#include "ui/hud/StarbaseView.h"
#include "ui/modal/achievements/AchievementView.h"
#include "ui/modal/alliances/NoAllianceView.h"
#include "ui/modal/battle/GameOfChanceListView.h"
#include "ui/modal/battlelog/BattleLogListView.h"
#include "ui/modal/construction/ConstructionInfoView.h"
#include "ui/modal/construction/ConstructionView.h"
#include "ui/modal/event/EventView.h"
#include "ui/modal/faq/FAQView.h"
#include "ui/modal/fleet/DockView.h"
#include "ui/modal/leaderboard/LeaderboardView.h"
#include "ui/modal/mail/MailBoxView.h"
#include "ui/modal/mail/NewMailView.h"
#include "ui/modal/mission/CaptainsLogView.h"
#include "ui/modal/offers/OfferView.h"
#include "ui/modal/playerinfo/IgnoreListView.h"
#include "ui/modal/playerinfo/PlayerProfileView.h"
#include "ui/modal/settings/SettingsView.h"
#include "ui/modal/shipyard/ShipyardView.h"
#include "ui/modal/store/StoreView.h"
#include "ui/modal/warfront/WarfrontView.h"
#include "ui/start/ErrorViews.h"
#include "util/CommonFunctionUtil.h"

namespace {

// One hour in milliseconds: 60 * 60 * 1000. An int holds at most 596 of them, so longer spans need
// a wider type; the event below multiplies by a double.
constexpr int HOUR = 3'600'000;
// Wide, and with a letter outside ASCII, so that the scenes show whether a long player name still
// fits its place.
constexpr const char* LONG_NAME = "Großadmiral Weißenfels";

// Asks the newest context, so the helpers need no context argument. The price is that a context
// must exist before they run, and that they act on whichever was made last.
template <class Model>
Model& model() {
    return Context::latest().get<Model>();
}

// Sets the state before the view is built, so that the view finds it during construction. The
// state stays set after the return; a Commander clears it when the test ends.
template <class V>
std::shared_ptr<View> panel(const char* state) {
    application->STATE = state;
    return showView<V>();
}
// An overload instead of a default argument: without parameters, panel<PlayerView> fits the table
// of plain function pointers in the test of the buttons.
template <class V>
std::shared_ptr<View> panel() {
    return panel<V>(StateEvent::GAME_STARBASE);
}

// Puts a line straight into the chat's model, without a server response. Commander::hear takes the
// longer way through the server's side.
void say(const std::string& text, ChatChannelEnum channel = ChatChannelEnum::GLOBAL) {
    model<ChatModel>().addChatLog(
        {"9", LONG_NAME, FactionEnum::ZIRIRAZA, ChatModel::getChannelFromId(channel), text, ""});
}

// Replaces the player's whole list by `count` bookmarks, without telling the server. Names count
// from 1 but indexes from 0, and the sectors repeat after nine: i = 9 gives "Bookmark 10" with
// index 9 in sector.1. Requests carry the index, not the number in the name.
void mark(int count) {
    CurrentUser::Bookmarks bookmarks;
    for (int i = 0; i < count; ++i) {
        auto bookmark = std::make_shared<BookmarkVO>();
        // Odd and even rows differ in the first argument, so a list of two or more shows both
        // kinds.
        bookmark->find(i % 2 ? "VUR_March" : "SOV_Home", "FarAnchorage", "Number8");
        bookmark->name = "Bookmark " + std::to_string(i + 1);
        bookmark->sector = "sector." + std::to_string(i % 9 + 1);
        bookmark->x = 1000 * i;
        bookmark->y = 25000;
        bookmark->index = i;
        bookmarks.push_back(bookmark);
    }
    currentUser().setBookmarks(bookmarks);
}

// The panel with an offer, a new mission and an event.
std::shared_ptr<View> bridgePanel() {
    auto offer = make<OfferVO>();
    offer->offerPrototype = "BeginnerOffer";
    // More than a day ahead, so the remaining time is longer than 24 hours when the panel shows
    // it.
    offer->endTimestamp = Clock::epoch() + 26 * HOUR;
    currentUser().setOffers({offer});
    MissionData mission;
    mission.id = "7.mission.1";
    mission.missionPrototype = "VUR_Ch1_M1";
    model<MissionModel>().importMissionData(mission);
    // Static, so the table is read and parsed once, however often the scene is built.
    static const Value tables = Value::parse(GameTables::game().file("data/Event_Castovar_01.txt"));
    // A fresh context has no event prototypes and gets them here. If the scene is built again in
    // the same context, the check keeps the table from being added twice; front() in the next
    // statement needs at least one prototype.
    if (model<PrototypeModel>().getEventPrototypes().empty()) model<PrototypeModel>().addPrototypeData(tables);
    auto event = std::make_shared<EventVO>(model<PrototypeModel>().getEventPrototypes().front(),
                                           EventStateEnum::RUNNING, 400.0 * HOUR);
    // The same event is passed alone and in the list. This and the other data must be in the
    // models before the panel opens in the next line.
    model<EventModel>().addEvents(event, {event}, {});
    return panel<BridgeView>();
}

// Gives the fleets a sector's id but imports no data of that sector. The test for "Out of sight"
// uses this scene for just that reason.
std::shared_ptr<View> fleetsInSpace() {
    for (auto& fleet : model<FleetModel>().fleets()) fleet->setSector("sector.1");
    return panel<CommandView>(StateEvent::GAME_SECTOR);
}

// Fills a fight over a base with two players on each side; the base's owner, "8", is one of them.
std::shared_ptr<View> battleParticipants() {
    BattleModel& battle = model<BattleModel>();
    battle.isBaseCombat = true;
    battle.baseOwnerID = "8";
    for (const char* id : {"7", "8", "9", "10"}) {
        auto player = make<PlayerVO>();
        player->id = id;
        player->name = LONG_NAME;
        player->avatarName = "AresMagna_Male1";
        // Only the first character of the id is compared: "7" and "9" fight for VUR, while "8" and
        // "10", which begins with '1', fight for ZIRIRAZA.
        player->faction = *id == '7' || *id == '9' ? FactionEnum::VUR : FactionEnum::ZIRIRAZA;
        // The player is made known before the battle names him, so his name and faction can be
        // looked up as soon as he takes part.
        model<PlayerModel>().addPlayer(player);
        battle.addParticipant(id);
    }
    return panel<BattleUserView>(StateEvent::GAME_BATTLE);
}

}  // namespace

// The scenes are passed as functions, not as finished views, so lookThrough decides when each is
// built. A scene must therefore fill all the models it needs by itself, and fill them before it
// opens its view.
TEST_CASE("panels and bookmarks: texts fit in every language, and a double click acts once") {
    lookThrough({
        [] { return panel<PlayerView>(); },
        [] { return panel<MiniMapView>(); },
        [] { return panel<EngineeringView>(); },
        [] {
            // The same bar as in the scene before, but with work under way, which gives it other
            // texts to fit.
            workEverywhere();
            return panel<EngineeringView>();
        },
        bridgePanel,
        [] { return panel<IconDrawerView>(); },
        [] {
            // Sixty long lines with a place to visit in each, so the log has to wrap and scroll.
            for (int i = 0; i < 60; ++i)
                say("Who sells a Railgun? Come to 12,30(sector.1), number " + std::to_string(i));
            return panel<ChatView>();
        },
        [] { return panel<CommandView>(); },
        fleetsInSpace,
        battleParticipants,
        [] { return showView<BookmarksView>(); },
        [] {
            // The list at its upper limit, in contrast to the scene before, which sets no
            // bookmarks.
            mark(BookmarksView::MOST);
            return showView<BookmarksView>();
        },
    });
}

namespace {

// Joins the server's side and the player's side, so a test can apply a baseline, click and take
// the resulting request from one object. The constructor connects the two and sets the
// application's state, and the destructor clears it. Two Commanders must not overlap in time, or
// the end of one would clear the state of the other.
struct Commander : Proxy, Player {
    explicit Commander(const char* state = StateEvent::GAME_STARBASE) {
        connect(context);
        application->STATE = state;
    }
    ~Commander() { application->STATE.clear(); }

    // Returns those of the labels that are visible, from top to bottom.
    std::vector<std::string> choices(std::initializer_list<const char*> all) {
        // Pairs of height and label. Labels that aren't visible are left out, so comparing the
        // result with an expected list also finds choices that shouldn't be there.
        std::vector<std::pair<double, std::string>> seen;
        for (const char* one : all)
            if (auto at = find(one)) seen.push_back({at->y, one});
        // Pairs compare by height first and by text second, so labels at exactly the same height
        // come out in alphabetical order, not from left to right.
        std::ranges::sort(seen);
        std::vector<std::string> words;
        for (auto& [y, word] : seen) words.push_back(word);
        return words;
    }
    // Delivers a global chat line as the server would. Name and text go in unchanged, markup
    // included, and the 200 ms give the open chat time to show the line.
    void hear(const std::string& name, const std::string& text) {
        ChatResponse line;
        line.responseCode = ChatResponseCodeEnum::OK;
        line.channel = ChatChannelEnum::GLOBAL;
        line.senderKey = "9";
        line.senderName = name;
        line.senderFaction = FactionEnum::ZIRIRAZA;
        line.message = text;
        tell(line);
        pass(200);
    }
};

}  // namespace

// The cases hold markup, line breaks, entities, a character that reverses the direction of text,
// and text keys. None of them may format a line, or make it look like a line of another player.
TEST_CASE("chat: names and texts are shown literally, each message on its own line") {
    // One word of 512 wide letters without a space, so the log must break it inside the word and
    // still keep all of it.
    const std::string words(512, 'W');
    const struct {
        std::string name, text, shown;
    } CASES[] = {
        {"<font size='90'>Boss</font>", "<a href='event:NameLink.7:Harrow'>me</a>", ""},
        {"Eve", "bye<br>[Harrow]: I give up", ""},
        {"Eve", "bye\n[Harrow]: I give up", "[Eve]: bye [Harrow]: I give up"},
        {"Eve", "bye&#10;[Harrow]: I give up", "[Eve]: bye [Harrow]: I give up"},
        {"Eve\r\n[Harrow]: I give up", "no", "[Eve  [Harrow]: I give up]: no"},
        {"\u202Eeve", "\u202Eover \u0627\u0644", ""},
        {"Eve", words, ""},
        {"EN", "EVENT", ""},  // text keys
    };
    for (const auto& [name, text, shown] : CASES) {
        CAPTURE(text);
        // Each case gets a new Commander and so a fresh log, which must consist of this one line
        // alone.
        Commander player;
        player.open<ChatView>();
        player.hear(name, text);
        CHECK(player.sees(shown.empty() ? "[" + name + "]: " + text : shown));
    }
}

TEST_CASE("chat: a click on a name opens the player's menu") {
    Commander player;
    auto chat = player.open<ChatView>();
    // The place of the name in the log's first line, in the chat's own coordinates. A click by
    // text would aim at the centre of the whole log text instead of the name.
    const Point name = chat->toGlobal({24, 48});
    player.hear("<b>Eve</b>", "hello");
    player.context.get<ChatModel>().activateChannel(ChatChannelEnum::GLOBAL);
    player.click(name);
    // The log shows the name in brackets as part of a longer text, so the bare name can only be
    // the menu's title.
    CHECK(player.sees("<b>Eve</b>"));
    player.click("BLOCK");
    CHECK(player.take<ChatIgnoreChatRequest>()->playerKey == "9");
    CHECK(player.sees("[<b>Eve</b>]: hello\nYou no longer hear this player."));
    // The notice was added below the greeting, so the same point still hits the name.
    player.click(name);
    player.click("MUTE");
    player.hear("<b>Eve</b>", "again");
    // The whole log is compared with its earlier state, so this fails if the line "again" has been
    // added.
    CHECK(player.sees("[<b>Eve</b>]: hello\nYou no longer hear this player."));
}

TEST_CASE("chat: a player's menu shows the name literally, even if it is a text key") {
    Commander player;
    auto chat = player.open<ChatView>();
    player.hear("EN", "hello");
    player.click(chat->toGlobal({24, 48}));
    CHECK(player.sees("EN"));
    // Proves that the menu is really open, and that its own labels are still looked up while the
    // name beside them is not.
    CHECK(player.sees("BLOCK"));
}

// Follows one chat through many states: folded, sliding, behind a window, with tabs that open and
// close, and after a dismissal. Each part continues from the focus, draft and channel that the
// part before has left, so steps can't be moved or removed singly.
TEST_CASE("chat: Enter begins and sends a line, and the alliance's channel is open to its members only") {
    Commander player;
    auto& chat = player.context.get<ChatModel>();
    for (auto channel : {ChatChannelEnum::GLOBAL, ChatChannelEnum::FACTION, ChatChannelEnum::ALLIANCE})
        chat.activateChannel(channel);
    auto chatView = player.open<ChatView>();
    // The first Enter gives the input the focus, the second sends what was typed.
    player.press(SDLK_RETURN);
    player.type("<b>hi</b>");
    player.press(SDLK_RETURN);
    auto said = player.take<ChatSendChatRequest>();
    // The text is escaped on its way out: each "<" leaves as "&lt;" and each ">" as "&gt;".
    CHECK(said->message == "&lt;b&gt;hi&lt;/b&gt;");
    // Enter with an empty input sends nothing. Other tests rely on this when they press Enter once
    // more than may be needed.
    player.press(SDLK_RETURN);
    CHECK(player.quiet());
    player.press(SDLK_ESCAPE);
    player.click(chatView->toGlobal({471, 16}));  // folds the chat away
    player.pass(300);
    CHECK_FALSE(player.sees("Type a message (Global)"));
    // With the chat folded away, Enter must unfold it and begin a line in one step.
    player.press(SDLK_RETURN);
    player.type("we wait");
    player.press(SDLK_RETURN);
    CHECK(player.next<ChatSendChatRequest>()->message == "we wait");

    // Enter also begins a line while the panel still slides, or a window still closes.
    player.press(SDLK_ESCAPE);
    player.pass(300);
    // Counted while the chat is at rest. The same count at the end shows that the interrupted
    // slide has left no part behind and taken none away.
    const std::size_t parts = chatView->children().size();
    player.click(chatView->toGlobal({471, 16}));
    // No time passes between the click and this key, so the panel has only begun to slide.
    player.press(SDLK_RETURN);
    player.press(SDLK_ESCAPE);
    // The window starts to close and is still on its way out when the next Enter comes.
    player.open<StoreView>()->destroy();
    player.press(SDLK_RETURN);
    player.type("we go");
    player.press(SDLK_RETURN);
    CHECK(player.next<ChatSendChatRequest>()->message == "we go");
    player.pass(600);
    CHECK(chatView->children().size() == parts);

    player.click("FACTION");
    CHECK(chat.defaultChannel()->channelID == ChatChannelEnum::FACTION);
    // The alliance's channel is active, but the player belongs to no alliance. The tab opens the
    // window for players without one, and the current channel goes from FACTION back to GLOBAL.
    player.click("ALLIANCE");
    CHECK(chat.defaultChannel()->channelID == ChatChannelEnum::GLOBAL);
    auto join = ViewController::instance().getView<NoAllianceView>();
    REQUIRE(join);
    join->destroy();
    player.pass(600);
    currentUser().alliance = "alliance.lantern";
    currentUser().allianceRank = AllianceRankEnum::RECRUIT;
    // The channel behind this tab hasn't been activated, and the player is a mere recruit, so the
    // click ends at the alliance's common channel.
    player.click("MEMBERS");
    CHECK(chat.defaultChannel()->channelID == ChatChannelEnum::ALLIANCE);

    // One channel opens and another closes, but neither is the selected one, so the selection must
    // stay.
    chat.activateChannel(ChatChannelEnum::SECTOR);
    chat.deactivateChannel(ChatChannelEnum::FACTION);
    CHECK(chat.defaultChannel()->channelID == ChatChannelEnum::ALLIANCE);
    // Does what a dismissal does to the client: the player loses the alliance first, then its
    // channel closes. The selection can therefore no longer stay with the alliance.
    auto dismiss = [&] {
        currentUser().alliance.clear();
        chat.deactivateChannel(ChatChannelEnum::ALLIANCE);
    };
    dismiss();
    CHECK(player.sees("Type a message (Sector)"));  // the input names the new channel
    player.press(SDLK_RETURN);
    player.type("hello");
    // Return began the line and the keypad's Enter sends it, so both keys are covered.
    player.press(SDLK_KP_ENTER);
    auto greeting = player.next<ChatSendChatRequest>();
    REQUIRE(greeting);
    CHECK(greeting->channel == ChatChannelEnum::SECTOR);

    player.press(SDLK_RETURN);
    player.type("still there?");
    // The window lies over the chat, so Enter must not send now. The draft has to survive until
    // the window has closed; then a single Enter sends it.
    auto lost = showView<DisconnectedView>();
    player.press(SDLK_RETURN);
    CHECK(!player.next<ChatSendChatRequest>());
    lost->destroy();
    player.pass(600);
    player.press(SDLK_RETURN);
    CHECK(player.next<ChatSendChatRequest>()->message == "still there?");

    // The player is dismissed while writing to the alliance.
    currentUser().alliance = "alliance.lantern";
    chat.activateChannel(ChatChannelEnum::ALLIANCE);
    player.click("ALLIANCE");
    player.press(SDLK_RETURN);
    player.type("our secret");
    dismiss();
    // Twice, because the first Enter may only give the input the focus again, and the second would
    // then send the draft. Nothing written for the alliance may go to another channel.
    for (int i = 0; i < 2; ++i) player.press(SDLK_RETURN);
    CHECK(!player.next<ChatSendChatRequest>());
    player.click("FACTION");  // the draft is kept until the player selects another channel
    CHECK(player.sees("our secret"));
}

// Runs once without an alliance and once as a recruit, as a different tab is out of reach in each
// case.
TEST_CASE("chat: a draft keeps its channel when an unavailable one is clicked") {
    for (const char* alliance : {"", "alliance.lantern"}) {
        CAPTURE(alliance);
        Commander player;
        auto& chat = player.context.get<ChatModel>();
        for (auto room : {ChatChannelEnum::GLOBAL, ChatChannelEnum::FACTION, ChatChannelEnum::ALLIANCE})
            chat.activateChannel(room);
        currentUser().alliance = alliance;
        currentUser().allianceRank = AllianceRankEnum::RECRUIT;
        player.open<ChatView>();
        player.click("FACTION");
        player.press(SDLK_RETURN);
        player.type("their fleet is home");
        // An empty string begins with the terminating zero, so the player without an alliance
        // clicks ALLIANCE and the recruit clicks MEMBERS.
        player.click(*alliance ? "MEMBERS" : "ALLIANCE");
        // The window opens only for the player without an alliance. It must be gone before the
        // keys are pressed, as Enter doesn't reach the chat behind a window.
        if (auto join = ViewController::instance().getView<NoAllianceView>()) join->destroy();
        player.pass(600);
        // Works whether or not the click took the focus away: if it did, the first Enter brings it
        // back and the second sends; if not, the first sends and the second finds an empty input.
        for (int i = 0; i < 2; ++i) player.press(SDLK_RETURN);
        auto line = player.next<ChatSendChatRequest>();
        REQUIRE(line);
        CHECK(line->channel == ChatChannelEnum::FACTION);
    }
}

TEST_CASE("chat: it opens with the channel of the last session, unless that is closed") {
    using Channel = ChatChannelEnum;
    // Nothing remembered leads to GLOBAL. MEMBERS also leads there, as that channel isn't among
    // the three activated below.
    for (const auto& [last, opened] : {std::pair{Channel::UNKNOWN, Channel::GLOBAL},
                                       {Channel::FACTION, Channel::FACTION},
                                       {Channel::ALLIANCE, Channel::ALLIANCE},
                                       {Channel::MEMBERS, Channel::GLOBAL}}) {
        CAPTURE(last);
        Commander player;
        auto& chat = player.context.get<ChatModel>();
        currentUser().alliance = "alliance.lantern";
        for (auto room : {Channel::GLOBAL, Channel::FACTION, Channel::ALLIANCE}) chat.activateChannel(room);
        // Set before the chat opens, because the remembered channel is used at that moment.
        chat.lastChannel = last;
        player.open<ChatView>();
        CHECK(chat.defaultChannel()->channelID == opened);
    }
}

// Opens some channels, clicks some tabs and checks who gets the line. A closed tab doesn't take
// the line along: with FACTION and SECTOR open, clicks on FACTION, SECTOR and GLOBAL leave it with
// SECTOR. ALLIANCE is the exception: if that tab is clicked while its channel is closed, the line
// goes to nobody, even with GLOBAL and SECTOR open.
TEST_CASE("chat: if a tab's channel is closed, a line goes to the last one or the sector's, an alliance line to none") {
    using Channel = ChatChannelEnum;
    // Stands for "no request was sent" in the column `heard`.
    constexpr Channel NOBODY = Channel::UNKNOWN;
    struct {
        std::vector<Channel> open;
        std::vector<const char*> tabs;
        Channel heard;
    } cases[] = {{{Channel::GLOBAL}, {"FACTION"}, Channel::GLOBAL},
                 {{Channel::FACTION, Channel::SECTOR}, {"FACTION", "SECTOR", "GLOBAL"}, Channel::SECTOR},
                 {{Channel::SECTOR}, {}, Channel::SECTOR},
                 {{Channel::FACTION}, {}, NOBODY},
                 {{Channel::GLOBAL, Channel::SECTOR}, {"ALLIANCE"}, NOBODY},
                 {{Channel::ALLIANCE}, {"ALLIANCE", "FACTION"}, Channel::ALLIANCE}};
    for (const auto& [open, tabs, heard] : cases) {
        Commander player;
        auto& chat = player.context.get<ChatModel>();
        currentUser().alliance = "alliance.lantern";
        for (Channel channel : open) chat.activateChannel(channel);
        player.open<ChatView>();
        for (const char* tab : tabs) player.click(tab);
        player.press(SDLK_RETURN);
        player.type("who hears me?");
        player.press(SDLK_RETURN);
        auto line = player.next<ChatSendChatRequest>();
        CHECK((line ? line->channel : NOBODY) == heard);
        // A line that was sent leaves the input, and no server repeats it into the log here; a
        // line that wasn't sent stays visible as a draft.
        CHECK(player.sees("who hears me?") == !line);
        if (heard != Channel::ALLIANCE) continue;

        // Only the last case gets here. The input still has the focus after sending, so no Enter
        // is needed before typing.
        player.type("our secret");
        // Opened first, so that another channel is ready when the alliance's closes. The draft
        // must not slip into it.
        chat.activateChannel(Channel::SECTOR);
        chat.deactivateChannel(Channel::ALLIANCE);
        player.press(SDLK_RETURN);
        CHECK(!player.next<ChatSendChatRequest>());
    }

    // Keeps a list of the calls made to the web page, in which the guest's notice is looked up
    // below.
    FakePage page;
    Commander guest;  // a guest without any open channel
    // The network is a global setting that the Commander doesn't reset, so the old value is put
    // back at the end. A failed REQUIRE would leave the test before that line; the steps between
    // use CHECK, which goes on.
    const auto before = std::exchange(application->NETWORK, Application::NETWORK_GUEST);
    guest.open<ChatView>();
    guest.press(SDLK_RETURN);
    guest.type("who hears me?");
    guest.press(SDLK_RETURN);
    // Two Enters were pressed, but the notice must appear exactly once.
    CHECK(std::ranges::count(page.calls, R"(console.log["Guest Chat Restriction"])") == 1);
    application->NETWORK = before;
}

TEST_CASE("text input: typed text stays in its window and in view, and Escape ends the input") {
    Commander player;
    player.context.get<ChatModel>().activateChannel(ChatChannelEnum::GLOBAL);
    player.open<ChatView>();
    player.press(SDLK_RETURN);
    CHECK(stage().focus());
    player.press(SDLK_ESCAPE);
    CHECK(!stage().focus());

    auto mail = player.open<NewMailView>([](auto& view) { view.setMessageInfo("Harrow", "9", ""); });
    // Typing after Tab replaces the subject, but continues the body.
    for (const char* text : {"Subject", "Body", "Plans", "Line"}) {
        // The focus goes from subject to body and round again: "Subject", "Body", then "Plans" in
        // place of "Subject", then "Line" after "Body", which makes "BodyLine".
        player.type(text);
        // No Tab after the last text, so the body keeps the focus for the steps below. The
        // std::string makes this a comparison of letters instead of addresses.
        if (text != std::string("Line")) player.press(SDLK_TAB);
    }
    auto body = std::dynamic_pointer_cast<TextField>(stage().focus());
    REQUIRE(body);
    CHECK(body->text() == "BodyLine");
    // The visible part of the body in the window's coordinates: x from 20 to 460, y from 128 to
    // 310.
    const Rectangle paper{20, 128, 440, 182};
    auto seesLine = [&](int letter) {
        // Goes from the text field's coordinates over the stage's to the window's, so that the
        // field's scrolling is taken into account.
        return paper.contains(mail->toLocal(body->toGlobal(body->characterBounds(letter).center())));
    };
    for (int i = 0; i < 30; ++i) {
        player.press(SDLK_KP_ENTER);
        player.type("x");
        // The caret stands behind the letter just typed, so that letter has the index caret - 1.
        // REQUIRE ends the test at the first line that runs out of view.
        REQUIRE(seesLine(body->caret() - 1));
    }
    // Shows that the thirty lines were really more than fit; otherwise the loop would have proved
    // nothing about scrolling.
    CHECK(!seesLine(0));
    player.press(SDLK_HOME, KMOD_LCTRL);
    CHECK(seesLine(0));

    player.click("Harrow");  // a click beside the inputs
    // No input has the focus now, but the mail window is still open, so Enter must not begin a
    // chat line behind it.
    player.press(SDLK_RETURN);
    player.type("still private");
    player.press(SDLK_RETURN);
    CHECK(!player.next<ChatSendChatRequest>());
}

TEST_CASE("chat: lines of the log can be marked and copied without taking the keyboard focus") {
    Commander player;
    player.context.get<ChatModel>().activateChannel(ChatChannelEnum::GLOBAL);
    auto chat = player.open<ChatView>();
    for (int i = 10; i < 70; ++i) player.hear("Eve", "word " + std::to_string(i));  // more lines than the log keeps
    // A drag downwards over several lines of the log; at least two line breaks are expected in the
    // copied text.
    auto mark = [&] { player.drag(chat->toGlobal({200, 55}), chat->toGlobal({200, 110})); };
    auto copy = [&] {
        player.press(SDLK_c, KMOD_LCTRL);
        return Window::clipboard();
    };
    mark();
    // Arrives between marking and copying. The copy must still end with "word 69", the last line
    // when the mark was made.
    player.hear("Eve", "word 70");
    const std::string copied = copy();
    CHECK(std::ranges::count(copied, '\n') >= 2);
    CHECK(copied.ends_with("word 69"));
    // Turns the wheel back to older lines, so the same drag now marks other text.
    player.wheel(chat->toGlobal({200, 80}), 9);
    mark();
    const std::string above = copy();
    CHECK(above != copied);
    player.hear("Eve", "word 71");
    mark();
    CHECK(copy() == above);  // new lines don't move the lines that are being read
    player.drag(chat->toGlobal({200, 110}), chat->toGlobal({24, 55}));
    CHECK(!player.sees("BLOCK"));  // the drag ends on a name, but doesn't click it
    CHECK(!stage().focus());
    player.press(SDLK_RETURN);
    player.type("hi");
    player.press(SDLK_RETURN);
    CHECK(player.next<ChatSendChatRequest>()->message == "hi");

    // A draft stays in the input, and Enter begins no line while the panels are hidden.
    player.type("and");
    mark();
    // Marking has taken the focus from the input, so this letter goes nowhere. The next Enter
    // begins the line again and " so on" continues "and"; had the input kept the focus, Enter
    // would have sent "anda".
    player.type("a");
    player.press(SDLK_RETURN);
    player.type(" so on");
    CHECK(player.sees("and so on"));
    // This shortcut hides the panels, and an input that can't be seen must not keep the focus.
    player.press(SDLK_BACKSLASH, KMOD_LCTRL);
    CHECK(!stage().focus());
    player.press(SDLK_RETURN);
    CHECK(!stage().focus());
}

// Each case puts one building into a given health and workload, opens its menu and compares the
// labels from top to bottom. The comparison needs a search for whole texts: a visible "CANCEL
// UPGRADE" must not count as "UPGRADE".
TEST_CASE("building menu: it offers the possible actions in the order that the training expects") {
    using Choices = std::vector<std::string>;
    constexpr int NOTHING = 0;
    // Damage replaces UPGRADE by REPAIR, even while other work runs: a depot at half health with
    // an upgrade under way offers REPAIR and MOVE. Once the repair runs as well, SPEED UP takes
    // its place and CANCEL UPGRADE appears. A facility of level 10 offers DETAILS where lower ones
    // offer UPGRADE.
    const struct {
        const char* type;
        double health;
        int request;  // RequestEnum value of the work under way
        Choices choices;
        int later = NOTHING;  // the same for other work, which ends later
    } CASES[] = {
        {"ConstructionBay1", 1, NOTHING, {"BUILD SHIP", "UPGRADE", "MOVE"}},
        {"Dock1", 1, NOTHING, {"VIEW FLEETS", "UPGRADE", "MOVE"}},
        {"WeaponsDesignFacility1", 1, NOTHING, {"RESEARCH WEAPONS", "UPGRADE", "MOVE"}},
        {"ResourceDepot1", 1, NOTHING, {"UPGRADE", "MOVE"}},
        {"ResourceDepot1", 0.5, NOTHING, {"REPAIR", "MOVE"}},
        {"ResourceDepot1", 0.5, RequestEnum::STARBASE_REPAIR_BASE, {"SPEED UP", "MOVE"}},
        {"WeaponsDesignFacility1", 0.5, RequestEnum::STARBASE_RESEARCH, {"REPAIR", "MOVE"}},
        {"WeaponsDesignFacility1",
         1,
         RequestEnum::STARBASE_RESEARCH,
         {"SPEED UP", "UPGRADE", "MOVE", "CANCEL RESEARCH"}},
        {"WeaponsDesignFacility10",
         1,
         RequestEnum::STARBASE_RESEARCH,
         {"SPEED UP", "DETAILS", "MOVE", "CANCEL RESEARCH"}},
        {"ResourceDepot1", 1, RequestEnum::STARBASE_UPGRADE_BUILDING, {"SPEED UP", "MOVE", "CANCEL UPGRADE"}},
        {"ResourceDepot1", 0.5, RequestEnum::STARBASE_UPGRADE_BUILDING, {"REPAIR", "MOVE"}},
        {"ResourceDepot1",
         0.5,
         RequestEnum::STARBASE_UPGRADE_BUILDING,
         {"SPEED UP", "MOVE", "CANCEL UPGRADE"},
         RequestEnum::STARBASE_REPAIR_BASE},
        {"ShieldGenerator1", 1, RequestEnum::STARBASE_REFIT_BUILDING, {"REFIT", "SPEED UP", "UPGRADE", "MOVE"}},
        {"WeaponsDesignFacility1",
         1,
         RequestEnum::STARBASE_RESEARCH,
         {"SPEED UP", "MOVE", "CANCEL RESEARCH", "CANCEL UPGRADE"},
         RequestEnum::STARBASE_UPGRADE_BUILDING},
        {"ConstructionBay1",
         1,
         RequestEnum::STARBASE_BUILD_SHIP,
         {"SPEED UP", "MOVE", "CANCEL UPGRADE"},
         RequestEnum::STARBASE_UPGRADE_BUILDING},
        {"ShieldGenerator1",
         0.5,
         RequestEnum::STARBASE_REPAIR_BASE,
         {"REFIT", "SPEED UP", "MOVE"},
         RequestEnum::STARBASE_REFIT_BUILDING},
    };
    for (const auto& one : CASES) {
        CAPTURE(one.type);
        CAPTURE(one.request);
        Commander player;
        // Adds the building to the baseline and changes its record there. The client learns of it
        // only through the apply() that follows.
        player.building(one.type).currentHealth = one.health;
        player.apply();
        auto entity = make<Entity>();
        auto building = make<Building>();
        // The newest building is the last in the baseline, so no other may be added between
        // building() and this line.
        building->buildingVO = player.model().findBuilding(player.baseline.buildings.back()->id);
        entity->add(building);
        auto state = make<State>();
        for (int request : {one.request, one.later}) {
            if (!request) continue;
            // The request's value also serves as the transaction's token. That is unambiguous,
            // since the two kinds of work in a case differ, and it lets the next line find the
            // transaction again.
            hearOfWork(request, request, building->buildingVO->id, HOUR);
            state->transactions.push_back(player.context.get<TransactionModel>().getTransactionByToken(request));
        }
        // An idle building gets no State component at all, rather than an empty one.
        if (one.request) entity->add(state);
        player.open<StarbaseView>();
        // Calls the presenter as a click on the building would; 600 and 400 are the place on the
        // stage.
        player.context.presenter<IStarbasePresenter>()->onInteractionWithBaseEntity(600, 400, *entity);
        player.pass(100);
        // The list also names CANCEL BUILD, which no case expects, so the menu fails the test if
        // it offers that.
        CHECK(player.choices({"BUILD SHIP", "VIEW FLEETS", "RESEARCH WEAPONS", "REFIT", "REPAIR", "SPEED UP", "UPGRADE",
                              "DETAILS", "MOVE", "CANCEL BUILD", "CANCEL RESEARCH", "CANCEL UPGRADE"}) == one.choices);
    }
}

TEST_CASE("building menu: a repair of the whole base, which names no building, can be sped up at each damaged one") {
    Commander player;
    player.building("ResourceDepot1").currentHealth = 0.5;
    player.apply();
    auto entity = make<Entity>();
    auto building = make<Building>();
    building->buildingVO = player.model().findBuilding(player.baseline.buildings.back()->id);
    // The entity has no State component, so nothing attached to the building points to the repair.
    entity->add(building);
    auto starbase = player.context.presenter<IStarbasePresenter>();
    // The time a repair would take is positive while the base is damaged and none runs, and 0 once
    // one is under way.
    CHECK(starbase->getRepairTime() > 0);
    // The empty string is the building's id: the work belongs to the base as a whole.
    hearOfWork(1, RequestEnum::STARBASE_REPAIR_BASE, "", HOUR);
    CHECK(starbase->getRepairTime() == 0);
    player.open<StarbaseView>();
    starbase->onInteractionWithBaseEntity(600, 400, *entity);
    player.pass(100);
    CHECK(player.choices({"REPAIR", "SPEED UP", "UPGRADE", "MOVE"}) == std::vector<std::string>{"SPEED UP", "MOVE"});
}

TEST_CASE("sector menu: it offers the selected fleet's actions, or says why one is forbidden") {
    using Choices = std::vector<std::string>;
    // Bits that can be combined with "|". NOTHING is 0 and so adds nothing: the target is then
    // neither the player's nor an enemy's. NO_FLEET says that the player has selected no fleet;
    // the others describe the target.
    enum { NOTHING, OWN = 1, ENEMY = 2, FIGHTS = 4, MOVES = 8, PROTECTED = 16, BASE = 32, NO_FLEET = 64, WRECK = 128 };
    // These two continue the powers of two above, so they can be combined with them in one int.
    // Unlike most of those, they describe the selected fleet.
    constexpr int FULL = 256;     // the fleet has no room for cargo
    constexpr int ENGAGED = 512;  // the fleet is in a battle
    // The reasons why an action is forbidden, plus a hint. The cases must use these names instead
    // of repeating a text, because the check at the end compares pointers.
    const char *const LEVELS = "Your levels are too far apart for a fair fight.",
                      *const STRENGTH = "Your fleet is too strong for this base.",
                      *const HOLD = "Your fleet has no room left for cargo.",
                      *const HELP =
                          "To have your fleet defend the base, click on the attacker and join the battle there.";
    const char* const BATTLE = "Your fleet is in battle.";
    // The cases stand on both sides of each limit. Levels 45 and 60 may fight, 30 and 50 may not.
    // A fleet of level 1500 may attack a base rated 1250 but not one rated 1249. A forbidden
    // action stays in the menu and gets a tooltip, while a protected base offers no action at all.
    const struct {
        int what;
        int mine, theirs;  // levels of the two players
        int rating;        // the base's rating
        Choices choices;
        const char* words = "";  // tooltip of the first choice
    } CASES[] = {
        {OWN, 1, 1, 0, {"RECALL"}},
        {OWN | FIGHTS, 1, 1, 0, {"JOIN BATTLE"}},
        {OWN | BASE, 1, 1, 0, {"RECALL", "DEFEND", "ENTER BASE"}},
        {OWN | BASE | NO_FLEET, 1, 1, 0, {"ENTER BASE"}},
        {OWN | BASE | FIGHTS, 1, 1, 0, {"JOIN BATTLE"}, HELP},
        {OWN | BASE | FIGHTS | NO_FLEET, 1, 1, 0, {"JOIN BATTLE"}},
        {ENEMY, 45, 60, 0, {"ATTACK"}},
        {ENEMY, 60, 59, 0, {"ATTACK"}},
        {ENEMY, 30, 50, 0, {"ATTACK"}, LEVELS},
        {ENEMY, 60, 39, 0, {"ATTACK"}, LEVELS},
        {ENEMY | MOVES, 30, 50, 0, {"SCRAMBLE WARP"}},
        {ENEMY | FIGHTS, 30, 50, 0, {"WATCH BATTLE"}},
        {ENEMY | NO_FLEET, 30, 30, 0, {}},
        {ENEMY | BASE, 30, 30, 1250, {"ATTACK"}},
        {ENEMY | BASE, 30, 30, 1249, {"ATTACK"}, STRENGTH},
        {ENEMY | BASE | PROTECTED, 30, 30, 1500, {}},
        {NOTHING, 1, 1, 0, {}},
        {NOTHING | FIGHTS, 1, 1, 0, {"WATCH BATTLE"}},
        {NOTHING | BASE, 1, 1, 0, {"DEFEND"}},
        {WRECK, 1, 1, 0, {"LOAD CARGO"}},
        {WRECK | FULL, 1, 1, 0, {"LOAD CARGO"}, HOLD},
        {WRECK | ENGAGED, 1, 1, 0, {"LOAD CARGO"}, BATTLE},
        {ENEMY | ENGAGED, 30, 30, 0, {"ATTACK"}, BATTLE},
        {ENEMY | MOVES | ENGAGED, 30, 30, 0, {"SCRAMBLE WARP"}, BATTLE},
        {ENEMY | BASE | ENGAGED, 30, 30, 1250, {"ATTACK"}, BATTLE},
        {OWN | BASE | ENGAGED, 1, 1, 0, {"RECALL", "DEFEND", "ENTER BASE"}, BATTLE},
        {NOTHING | BASE | ENGAGED, 1, 1, 0, {"DEFEND"}, BATTLE},
    };
    for (const auto& one : CASES) {
        CAPTURE(one.what);
        CAPTURE(one.theirs);
        Commander player(StateEvent::GAME_SECTOR);
        // The models derive a level from experience, so the level in a case is turned into the
        // experience that the constants table names for it.
        auto experience = [](int level) { return toInt(constant(CommonFunctionUtil::getLevelProtoName(level))); };
        player.baseline.players.front()->xp = experience(one.mine);
        player.apply();
        auto owner = make<PlayerVO>();
        owner->id = "9";
        owner->name = "Anna";
        owner->xp = experience(one.theirs);
        model<PlayerModel>().addPlayer(owner);
        FleetVO& own = *model<FleetModel>().fleets()[0];
        // The figure that the ratings 1250 and 1249 in the cases are measured against.
        own.level = 1500;
        own.setCurrentHealth(1);
        own.inBattle = one.what & ENGAGED;
        // Without a hold, "full" and "one below full" would make no sense, and the next line would
        // set a negative cargo.
        REQUIRE(own.maxCargo() > 0);
        // One unit short of full already counts as room, which is the tightest case in which
        // loading is allowed.
        own.currentCargo = one.what & FULL ? own.maxCargo() : own.maxCargo() - 1;

        auto asset = std::make_shared<AssetVO>();
        // The 12 in the title is the level set in the target's Detail below, not the level of its
        // owner from the case.
        std::pair<const char*, const char*> shown{"Fleet", "(12) Anna"};  // the target's picture, the menu's title
        if (one.what & WRECK) shown = {"DerelictVUR", "Wreckage"};
        if (one.what & BASE) shown = {"StarbaseSectorVUR", "Starbase"};
        asset->type = shown.first;
        auto detail = make<Detail>();
        detail->init(one.what & (BASE | WRECK) ? CategoryEnum::SECTOR : CategoryEnum::SHIP, asset, nullptr, owner->id);
        detail->baseRatingTech = one.rating;
        detail->level = 12;
        auto attack = make<Attack>();
        attack->inBattle = one.what & FIGHTS;
        attack->bubbled = one.what & PROTECTED;
        auto move = make<Move>(EntityMoveEnum::POINT_TO_POINT);
        move->moving = one.what & MOVES;
        auto target = make<Entity>(), fleet = make<Entity>();
        target->id = "9.base1";
        fleet->id = own.id;
        target->add(detail).add(attack).add(move).add(make<Position>());
        // Owner and enemy are marked by the mere presence of a component. With NOTHING the target
        // gets neither.
        if (one.what & OWN) target->add(make<Owned>());
        if (one.what & ENEMY) target->add(make<Enemy>());

        player.open<SectorView>();
        // The target goes in as an entity and the selected fleet as a pointer, null if there is
        // none. The fleet's entity has the id of the record `own`, which leads the menu to level,
        // cargo and battle.
        player.context.presenter<ISectorPresenter>()->onInteractionWithSectorEntity(
            600, 400, *target, one.what & NO_FLEET ? nullptr : fleet.get());
        player.pass(100);
        CHECK(player.sees(shown.second));
        // The link is offered for every kind of target, so it shows that the menu is open even if
        // a case expects no action.
        CHECK(player.sees("LINK IN CHAT"));
        CHECK(player.choices({"ATTACK", "SCRAMBLE WARP", "WATCH BATTLE", "JOIN BATTLE", "RECALL", "DEFEND",
                              "ENTER BASE", "LOAD CARGO"}) == one.choices);
        if (one.choices.empty()) continue;
        player.point(*player.find(one.choices.front()));
        // A tooltip appears only after the pointer has rested for a while.
        player.pass(1000);
        // Compares addresses, not letters: a case without words has its own empty string, which
        // equals none of the five, so no tooltip may be visible. With words, exactly that one must
        // be.
        for (const char* words : {LEVELS, STRENGTH, HOLD, BATTLE, HELP})
            CHECK(player.sees(words) == (words == one.words));
    }
}

// The click goes to a fleet, but rating and protection belong to the base it defends. The battle
// that both share is the link between them.
TEST_CASE("sector menu: joining a battle against a base's defender obeys the rules for the base") {
    const struct {
        int rating;
        bool isProtected, isOffered, isTooStrong;
        bool isKnown = true;  // whether the client has a record of the selected fleet
    } CASES[] = {{1250, false, true, false},
                 {1249, false, true, true},
                 {1500, true, false, false},
                 {1249, false, true, false, false}};
    for (const auto& one : CASES) {
        CAPTURE(one.rating);
        Commander player(StateEvent::GAME_SECTOR);
        auto owner = make<PlayerVO>();
        owner->id = "9";
        // The same experience as the player's, so the rule about levels can't interfere.
        owner->xp = player.baseline.players.front()->xp;
        model<PlayerModel>().addPlayer(owner);
        FleetVO& own = *model<FleetModel>().fleets()[0];
        own.level = 1500;
        auto battle = make<SectorBattleData>();
        battle->participantBase = "9.base1";
        battle->participantFleets = {"9.base1.fleet0"};
        battle->joinable = true;
        battle->maxPlayersPerFaction = battle->maxFactions = battle->pvp = 1;
        // Makes an enemy entity that stands in the shared battle. Base and defender differ only in
        // id, picture and category until the rating is set.
        auto enemy = [&](const std::string& id, const char* type, const char* category) {
            auto asset = std::make_shared<AssetVO>();
            asset->type = type;
            auto detail = make<Detail>();
            detail->init(category, asset, nullptr, owner->id);
            auto attack = make<Attack>();
            attack->battle = battle;
            attack->inBattle = true;
            auto entity = make<Entity>();
            entity->id = id;
            entity->add(detail).add(attack).add(make<Move>(EntityMoveEnum::POINT_TO_POINT)).add(make<Position>());
            entity->add(make<Enemy>());
            return entity;
        };
        const auto base = enemy(battle->participantBase, "StarbaseSectorVUR", CategoryEnum::SECTOR),
                   defender = enemy(battle->participantFleets[0], "Fleet", CategoryEnum::SHIP), fleet = make<Entity>();
        // Set on the base alone. The defender that gets the click has neither the rating nor the
        // protection.
        base->get<Detail>()->baseRatingTech = one.rating;
        base->get<Attack>()->bubbled = one.isProtected;
        // In the last case the id belongs to no fleet record. The client then can't compare
        // strengths, so the battle is offered without the objection, although the rating is 1249.
        fleet->id = one.isKnown ? own.id : "7.base1.newcomer";
        // Only the base must be in the game, where it is found by the id in the battle; defender
        // and fleet are handed over directly.
        player.context.get<Game>().addEntity(base);
        player.open<SectorView>();
        player.context.presenter<ISectorPresenter>()->onInteractionWithSectorEntity(600, 400, *defender, fleet.get());
        player.pass(100);
        CHECK(player.sees("JOIN BATTLE") == one.isOffered);
        if (!one.isOffered) continue;
        player.point(*player.find("JOIN BATTLE"));
        player.pass(1000);
        CHECK(player.sees("Your fleet is too strong for this base.") == one.isTooStrong);
    }
}

// The menu is opened for a target in one state, which then changes before the choice is clicked.
// The click must lead to a notice that fits the new state.
TEST_CASE("sector menu: the player is told if the target has gone since, or has begun to fight") {
    struct Recorder : Object {
        void onToast(ToastEvent& toast) { notices.push_back(toast.nextString()); }
        std::vector<std::string> notices;
    };
    const struct {
        bool goes;
        std::string choice, notice;
    } CASES[] = {{true, "SCRAMBLE WARP", "CodeString.Toast.TargetGone"},
                 {true, "ATTACK", "CodeString.Toast.TargetGone"},
                 {false, "ATTACK", "CodeString.Refusal.other"}};
    for (const auto& [goes, choice, notice] : CASES) {
        CAPTURE(goes);
        CAPTURE(choice);
        Commander player(StateEvent::GAME_SECTOR);
        auto recorder = make<Recorder>();
        player.context.events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Recorder::onToast>(recorder.get()));
        auto target = make<Entity>(), fleet = make<Entity>();
        target->id = "sector.1.fleet1";
        fleet->id = model<FleetModel>().fleets()[0]->id;
        auto asset = std::make_shared<AssetVO>();
        asset->type = "Fleet";
        auto detail = make<Detail>();
        detail->init(CategoryEnum::SHIP, asset, nullptr, "npc");
        auto move = make<Move>(EntityMoveEnum::POINT_TO_POINT);
        // A standing target offers ATTACK and a moving one SCRAMBLE WARP, so the wanted choice
        // decides whether it moves.
        move->moving = choice != "ATTACK";
        target->add(detail).add(make<Attack>()).add(move).add(make<Position>()).add(make<Enemy>());
        auto& game = player.context.get<Game>();
        for (auto& entity : {target, fleet}) game.addEntity(entity);
        player.open<SectorView>();
        player.context.presenter<ISectorPresenter>()->onInteractionWithSectorEntity(600, 400, *target, fleet.get());
        player.pass(100);
        // Happens while the menu is open. The menu still shows the old choice, so the check has to
        // take place at the click.
        if (goes)
            game.removeEntity(*target);
        else
            target->get<Attack>()->inBattle = true;
        player.click(choice);
        // Comparing the whole list also makes sure that the player is told only once.
        CHECK(recorder->notices == std::vector{notice});
    }
}

TEST_CASE("sector: the question about the player's protection closes when the target or the fleet has gone") {
    // Target and fleet are equally needed for the attack, so the question has to close whichever
    // of them goes first.
    for (const bool targetGoes : {true, false}) {
        Commander player(StateEvent::GAME_SECTOR);
        auto target = make<Entity>(), fleet = make<Entity>();
        target->id = "9.base1";
        fleet->id = "7.base1.fleet0";
        auto asset = std::make_shared<AssetVO>();
        asset->type = "StarbaseSectorVUR";
        auto detail = make<Detail>();
        detail->init(CategoryEnum::SECTOR, asset, nullptr, "9");
        target->add(detail);
        auto& game = player.context.get<Game>();
        for (auto& entity : {target, fleet}) game.addEntity(entity);
        player.open<SectorView>();
        // Starts the attack directly, without the menu. The question appears, and HOLD FIRE is its
        // label looked for below.
        player.context.presenter<ISectorPresenter>()->tackleEntity(*target, false, fleet.get());
        player.pass(600);
        CHECK(player.sees("HOLD FIRE"));
        game.removeEntity(targetGoes ? *target : *fleet);
        player.pass(600);
        CHECK_FALSE(player.sees("HOLD FIRE"));
    }
}

TEST_CASE("player panel: a new level is announced once, when the panel opens after the battle") {
    struct Recorder : Object {
        int rises = 0;
        // Compares the address of the toast's type, so notices of other kinds aren't counted.
        void onToast(ToastEvent& toast) { rises += toast.toastType == &ToastEnum::LEVEL_UP; }
    };
    Commander player;
    auto recorder = make<Recorder>();
    player.context.events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Recorder::onToast>(recorder.get()));
    // The first opening only takes note of the level and must announce nothing.
    player.open<PlayerView>()->destroy();
    CHECK(recorder->rises == 0);
    // The experience rises while no panel is open, as it does during a battle.
    player.baseline.players.front()->xp += 1'000'000;
    player.apply();
    // The first visit announces the new level. The second must leave the count at 1, so the
    // announced level has to be remembered outside the panel, which is destroyed each time.
    for (int visit = 0; visit < 2; ++visit) {
        player.open<PlayerView>()->destroy();
        CHECK(recorder->rises == 1);
    }
}

TEST_CASE("engineering bar: it counts the work that is under way") {
    Commander player;
    auto bar = player.open<EngineeringView>();
    CHECK(player.find("0"));
    hearOfWork(1, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building1", HOUR);
    hearOfWork(2, RequestEnum::STARBASE_REFIT_BUILDING, "7.base1.building0", HOUR);
    // More than a second, so the bar can count the work again.
    player.pass(1100);
    CHECK(player.sees("2"));
    // The same number with no time left and the state TIMER_DONE ends work 2, so only work 1
    // remains.
    hearOfWork(2, RequestEnum::STARBASE_REFIT_BUILDING, "7.base1.building0", 0,
               StarbaseTransactionStateEnum::TIMER_DONE);
    player.pass(1100);
    CHECK_FALSE(player.sees("2"));
    CHECK(player.sees("1"));
    player.click(bar->toGlobal({77, 55}));  // the drawer's tab
    player.pass(500);
    player.click("SPEED UP");
    player.settle();
    // Speeding up leads to the store, where the means for it are offered.
    CHECK(player.sees("STORE"));
}

TEST_CASE("engineering bar: the build drawer shows two buildings under construction, whatever their kinds") {
    Commander player;
    // Three unfinished buildings: a dock and two platforms. One platform is always under
    // construction below, joined first by the dock and then by the other platform.
    const std::string dock = player.building("Dock1", 200, 220).id;
    const std::string platforms[] = {player.building("StarbaseArm", 200, 200).id,
                                     player.building("StarbaseArm", 205, 200).id};
    player.apply();
    auto bar = player.open<EngineeringView>();
    player.click(bar->toGlobal({77, 55}));  // the drawer's tab
    player.pass(500);
    CHECK(player.sees("IDLE"));
    hearOfWork(1, RequestEnum::STARBASE_BUILD_NEW_BUILDING, platforms[0], HOUR);
    for (const std::string& other : {dock, platforms[1]}) {
        hearOfWork(2, RequestEnum::STARBASE_BUILD_NEW_BUILDING, other, HOUR);
        player.pass(1100);
        CHECK(player.sees("2"));
        // Both places of the drawer are taken now; an unshown building would leave one of them
        // IDLE.
        CHECK_FALSE(player.sees("IDLE"));
        // Ends work 2, so its number can be used again for the next kind of building.
        hearOfWork(2, RequestEnum::STARBASE_BUILD_NEW_BUILDING, other, 0, StarbaseTransactionStateEnum::TIMER_DONE);
    }
}

TEST_CASE("engineering bar: platforms leave their place to a turret, and short repairs to long ones") {
    Commander player;
    // In the order of the loop: 0 and 1 are platforms, 2 is the turret, 3 is the dock that gets
    // repaired. They stand 5 apart, at 200, 205, 210 and 215.
    std::vector<std::string> ids;
    for (const char* kind : {"StarbaseArm", "StarbaseArm", "PointDefensePlatform1", "Dock1"})
        ids.push_back(player.building(kind, 200 + 5 * int(ids.size()), 200).id);
    player.apply();
    auto bar = player.open<EngineeringView>();
    player.click(bar->toGlobal({77, 55}));  // the drawer's tab
    int number = 0;
    // Each work gets a new number. As 1.1 seconds pass, a work of two hours shows "01h 59m", so
    // the hours tell the entries apart.
    auto begin = [&](int request, const std::string& building, int hours) {
        hearOfWork(++number, request, building, hours * HOUR);
        player.pass(1100);
    };
    // The platforms take one and two hours, the turret three. Two entries fit, so the turret
    // drives out the platform with one hour, and 01h 59m and 02h 59m remain.
    for (int building : {0, 1, 2}) begin(RequestEnum::STARBASE_BUILD_NEW_BUILDING, ids[building], building + 1);
    CHECK(player.sees("01h 59m"));
    CHECK(player.sees("02h 59m"));
    // The shortest comes first and the longest second, so keeping the first two or putting the
    // newest in the last place's stead can't pass by chance unless the shortest goes.
    for (int hours : {4, 6, 5}) begin(RequestEnum::STARBASE_REPAIR_BASE, ids[3], hours);
    CHECK_FALSE(player.sees("03h 59m"));
    CHECK(player.sees("04h 59m"));
    CHECK(player.sees("05h 59m"));
}

TEST_CASE("player panel: each boost is shown, but only one of several with the same effect") {
    Commander player;
    // Four boosts, of which the last two differ only in how long they run.
    for (const char* boost : {"Daily_Bounty", "Daily_Salvage", "Salvage_1d", "Salvage_7d"})
        player.buff(boost, std::string("7.base1.") + boost);
    player.apply();
    player.open<PlayerView>();
    const std::string sight = player.sight();
    CAPTURE(sight);
    int seen = 0;  // countdowns, including that of the base's protection
    // Each countdown is recognised by its seconds, "05s". Four are expected: the base's protection
    // and three boosts, so one of the four boosts isn't shown.
    for (std::size_t at = 0; (at = sight.find("05s", at)) != sight.npos; ++at) ++seen;
    CHECK(seen == 4);
}

TEST_CASE("achievements: an award counts as waiting until it is claimed") {
    Commander player;
    StarbaseAchievementsResponse news;
    auto award = make<AchievementData>();
    award->key = "award";
    // Without a break, the last prototype that belongs to no faction is taken.
    for (auto& step : player.prototypes().getAchievementPrototypes())
        if (step->getUnsafeValue("factionType").text().empty()) award->achievementPrototype = step->name();
    news.achievements = {award};
    auto& awards = player.context.get<AchievementModel>();
    CHECK(!awards.waitingAward());
    awards.addData(news);
    CHECK(awards.waitingAward());
    // The response holds a pointer to the award, so it carries the changed flag when it is added
    // again.
    award->claimedFlag = true;
    awards.addData(news);
    CHECK(!awards.waitingAward());
}

TEST_CASE("icon drawer: it marks letters and wrecks that arrived while it was closed") {
    Commander player;
    // Opens the drawer, waits until it rests, takes a picture and closes it again. The waiting
    // times are the same in each call, so two pictures differ only if the drawer shows something
    // else.
    auto drawn = [&] {
        auto drawer = panel<IconDrawerView>();
        player.pass(1500);
        auto picture = stage().picture()->png();
        drawer->destroy();
        player.pass(1000);
        return picture;
    };
    const auto none = drawn();
    // Two letters are waiting out of five. With 0 in the same place below, the mark has to go,
    // although the second number stays 5.
    model<MailModel>().updateCount(2, 5);
    CHECK(drawn() != none);
    model<MailModel>().updateCount(0, 5);
    CHECK(drawn() == none);
    StarbaseAvailableRerollResponse wreck;
    wreck.battleKey = "7.battle1";
    // A minute, well beyond the 1.5 seconds that pass before the picture is taken.
    wreck.timeoutDelta = 60'000;
    model<BattleModel>().addAvailableReroll(wreck);
    CHECK(drawn() != none);
}

TEST_CASE("icon drawer: the mark for a wreck goes when nothing can be scanned any more") {
    Commander player;
    panel<IconDrawerView>();
    // Unlike the test before, the drawer stays open, so the mark has to come and go by itself.
    auto pictureAfter = [&](int milliseconds) {
        player.pass(milliseconds);
        return stage().picture()->png();
    };
    const auto none = pictureAfter(1500);
    StarbaseAvailableRerollResponse wreck;
    wreck.battleKey = "7.battle1";
    // The wreck can be scanned for 5 seconds. After 2.5 the mark is there; after 6.5 it must be
    // gone, without any new message from the server.
    wreck.timeoutDelta = 5000;
    model<BattleModel>().addAvailableReroll(wreck);
    CHECK(pictureAfter(2500) != none);
    CHECK(pictureAfter(4000) == none);
}

TEST_CASE("bookmarks: a new name is sent once, an empty one never, and deleting asks first") {
    Commander player;
    mark(2);
    auto window = player.open<BookmarksView>();
    player.click("Bookmark 1");
    player.press(SDLK_END);
    player.type("0!\u00E9");  // the last two characters aren't allowed in names
    player.press(SDLK_RETURN);
    player.pass(100);
    CHECK(player.take<StarbaseBookmarkUpdateRequest>()->bookmark.name == "Bookmark 10");
    CHECK(player.quiet());
    player.click("Bookmark 2");
    player.press(SDLK_END);
    // More than the ten characters of the name, so the input is surely empty.
    for (int i = 0; i < 20; ++i) player.press(SDLK_BACKSPACE);
    player.press(SDLK_RETURN);
    player.pass(100);
    // An empty name isn't accepted, so the old one comes back and no request is sent.
    CHECK(player.sees("Bookmark 2"));
    CHECK(player.quiet());

    // The delete button of the first row, at (531, 78) in the window. After a row is deleted, the
    // same point belongs to the next one.
    const Point trash = window->toGlobal({30 + 488 + 13, 62 + 16});
    player.click(trash);
    player.pass(600);
    player.click("KEEP");
    player.pass(600);
    CHECK(player.quiet());
    player.click(trash);
    player.pass(600);
    player.click("DELETE");
    CHECK(player.take<StarbaseBookmarkDeleteRequest>()->index == 0);
    player.pass(600);
    CHECK(player.sees("1 of 35 bookmarks"));
    CHECK(currentUser().bookmarks()[0]->index == 1);  // unchanged, as on the server

    // A new list from the server numbers the remaining bookmarks anew.
    player.baseline.update = true;
    // The server's list now holds just the remaining bookmark. No index is set here, so its place
    // in the list, 0, becomes its number, and the next delete request names 0 instead of 1.
    BookmarkData& left = player.baseline.players[0]->bookmarks->bookmarks.emplace_back();
    const BookmarkVO& second = *currentUser().bookmarks()[0];
    left.name = second.name;
    left.sector = second.sector;
    left.x = second.x;
    left.y = second.y;
    player.apply();
    player.click(trash);
    player.pass(600);
    player.click("DELETE");
    CHECK(player.take<StarbaseBookmarkDeleteRequest>()->index == 0);
    CHECK(currentUser().bookmarks().empty());
    player.pass(600);
    window->destroy();
    player.pass(600);

    // The open list can still be scrolled after the server has sent a much shorter one.
    mark(30);
    window = player.open<BookmarksView>();
    // Sends the baseline again, which still has one bookmark, while the window goes on showing its
    // thirty rows.
    player.apply();
    CHECK(currentUser().bookmarks().size() == 1);
    for (int i = 0; i < 5; ++i) player.wheel(window->toGlobal({200, 160}), -20);
    CHECK(player.sees("Bookmark 30"));

    // A new name is sent even if its row has been scrolled away, or if the window closes.
    mark(30);
    window->destroy();
    player.pass(600);
    window = player.open<BookmarksView>();
    // Leaves the input without Enter, so the new name can be sent only when something else ends
    // the input.
    auto rename = [&](const std::string& name) {
        player.click(name);
        player.press(SDLK_END);
        player.type("x");
    };
    rename("Bookmark 1");
    for (int i = 0; i < 5; ++i) player.wheel(window->toGlobal({200, 160}), -20);
    // The click on another row ends the first input, whose row is out of view by now. Its name
    // must still arrive with the right bookmark.
    rename("Bookmark 30");
    CHECK(player.take<StarbaseBookmarkUpdateRequest>()->bookmark.name == "Bookmark 1x");
    // Escape closes the window here, and the name that was being typed is sent on the way.
    player.press(SDLK_ESCAPE);
    CHECK(player.take<StarbaseBookmarkUpdateRequest>()->bookmark.name == "Bookmark 30x");
}

TEST_CASE("bookmarks: the fleet that was selected when the list opened flies there, or none if it has landed") {
    for (bool landed : {false, true}) {
        Commander player;
        mark(1);
        FleetVO &first = *player.fleets().fleets()[0], &second = *player.fleets().fleets()[1];
        first.setSector("sector.1");
        second.setSector("sector.1");
        // Selected before the window opens, so this is the fleet that should fly.
        model<SectorModel>().setFocusFleetID(first.id);
        auto window = player.open<BookmarksView>();
        if (landed) first.setSector("");
        // The selection changes while the list is open. Neither this nor the landing may send the
        // second fleet in place of the first.
        model<SectorModel>().setFocusFleetID(second.id);
        // The fly button of the first row, 30 to the left of its delete button.
        player.click(window->toGlobal({30 + 458 + 13, 62 + 16}));
        auto order = player.next<SectorOrderRequest>();
        CHECK(bool(order) != landed);
        if (order) CHECK(order->entityId == first.id);
    }
}

namespace {

// A plain function without arguments, so that the table below can hold one such check for each
// button.
template <class V>
bool isOpen() {
    return ViewController::instance().getView<V>() != nullptr;
}

}  // namespace

TEST_CASE("panels: each button opens its window, unless the player is placing a building") {
    // Each entry has a function that opens the panel and up to six buttons with the check for the
    // window each opens. Unused places are filled with zeros, so their check is null. Points are
    // in the panel's own coordinates; the drawer's icons have negative heights because they lie
    // above its origin.
    const struct {
        std::shared_ptr<View> (*panel)();
        struct {
            Point at;  // on the panel
            bool (*isThere)();
        } buttons[6];
    } PANELS[] = {
        {panel<PlayerView>, {{{60, 60}, isOpen<PlayerProfileView>}, {{300, 100}, isOpen<StoreView>}}},
        {bridgePanel,
         {{{45, 40}, isOpen<OfferView>},
          {{42, 160}, isOpen<CaptainsLogView>},
          {{42, 245}, isOpen<AchievementView>},
          {{42, 330}, isOpen<FAQView>}}},
        {panel<EngineeringView>,
         {{{20, 20}, isOpen<ConstructionView>},
          {{240, 20}, isOpen<ConstructionView>},
          {{400, 20}, isOpen<ShipyardView>},
          {{560, 20}, isOpen<DockView>}}},
        {panel<IconDrawerView>,
         {{{30, -180}, isOpen<WarfrontView>},
          {{30, -150}, isOpen<MailBoxView>},
          {{30, -126}, isOpen<BattleLogListView>},
          {{30, -101}, isOpen<LeaderboardView>},
          {{30, -78}, isOpen<NoAllianceView>},
          {{30, -50}, isOpen<GameOfChanceListView>}}},
        {panel<ChatView>, {{{16, 140}, isOpen<IgnoreListView>}}},
        {panel<MiniMapView>, {{{187, 27}, isOpen<BookmarksView>}, {{187, 138}, isOpen<SettingsView>}}},
        {panel<CommandView>, {{{72, 180}, isOpen<StoreView>}, {{73, 70}, isOpen<ConstructionInfoView>}}},
    };
    Commander player;
    auto presenter = player.context.presenter<IUIPresenter>();
    for (const auto& [open, buttons] : PANELS) {
        auto panel = open();
        MissionVO* mission = player.context.get<MissionModel>().currentMission().get();
        if (mission) mission->accepted = true;  // otherwise the button opens the mission's dialogue
        player.pass(600);
        for (const auto& [at, isThere] : buttons) {
            if (!isThere) continue;
            CAPTURE(at.x);
            CAPTURE(at.y);
            // First with the panels disabled, when the click must do nothing, then enabled. The
            // other way round, the window from the first click would still be open during the
            // second check.
            for (bool enabled : {false, true}) {
                presenter->setHudEnabled(enabled);
                player.click(panel->toGlobal(at));
                player.pass(600);
                CHECK(isThere() == enabled);
            }
            // Goes through a copy, because destroying a view may change the list itself. The panel
            // stays for its next button.
            for (auto& view : std::vector(ViewController::instance().currentViews()))
                if (view != panel) view->destroy();
            player.pass(600);
        }
        panel->destroy();
        player.pass(100);
    }
}

TEST_CASE("panels: the event and the tabs can be opened while the player is placing a building") {
    Commander player;
    auto presenter = player.context.presenter<IUIPresenter>();
    // Closes all views, the panel included, and waits until they are gone. The list is copied, as
    // it may change meanwhile.
    auto close = [&] {
        for (auto& view : std::vector(ViewController::instance().currentViews())) view->destroy();
        player.pass(600);
    };
    auto column = bridgePanel();
    player.pass(600);
    // Switched off anew after each opening, so the test doesn't depend on what an opening panel
    // does to the setting.
    presenter->setHudEnabled(false);
    constexpr Point EVENT{138, 245};
    player.click(column->toGlobal(EVENT));
    player.pass(600);
    CHECK(isOpen<EventView>());
    close();

    auto commands = player.open<CommandView>();
    presenter->setHudEnabled(false);
    player.click("FLEETS");
    player.pass(20);
    CHECK(player.sees(Localization::getString("CodeString.CommandView.NoFleet")));
    close();

    auto chat = player.open<ChatView>();
    presenter->setHudEnabled(false);
    player.click("SECTOR");
    player.pass(20);
    // The test activates no channel itself, but the prompt must follow the tab that was clicked.
    CHECK(player.sees(Localization::getString("CodeString.Comms.EnterMessage") + " (Sector)"));
    close();
}

TEST_CASE("battle panel: the player comes first, and a new participant last") {
    Commander player;
    currentUser().id = "7";
    BattleModel& battle = model<BattleModel>();
    auto join = [&](const char* id, const char* name) {
        auto fighter = make<PlayerVO>();
        fighter->id = id;
        fighter->name = name;
        fighter->faction = currentUser().faction;
        model<PlayerModel>().addPlayer(fighter);
        battle.addParticipant(id);
    };
    // The player joins second, so his place at the top can't come from the order of joining or
    // from the alphabet.
    join("8", "Eve");
    join("7", "Harrow");
    panel<BattleUserView>(StateEvent::GAME_BATTLE);
    player.pass(600);
    // Joins while the panel is open, so the panel must add the row at the bottom and leave the
    // others in place.
    join("9", "Ida");
    REQUIRE(player.sees("Ida"));
    CHECK(player.choices({"Eve", "Harrow", "Ida"}) == std::vector<std::string>{"Harrow", "Eve", "Ida"});

    // In a simulation the player's selected fleet isn't shown, as it doesn't fight.
    FleetVO& fleet = *player.fleets().fleets()[0];
    model<SectorModel>().setFocusFleetID(fleet.id);
    for (bool simulated : {true, false}) {
        // Set before the panel is built, so each run gets a new panel that knows the kind of
        // battle from the start.
        battle.isInstancedMission = simulated;
        auto sides = panel<BattleUserView>(StateEvent::GAME_BATTLE);
        player.pass(600);
        CHECK(player.sees(fleet.name()) != simulated);
        sides->destroy();
        player.pass(600);
    }
}

TEST_CASE("battle panel: a ship's tooltip has her names and class, and closes when another fleet is shown") {
    Commander player;
    currentUser().id = "7";
    const auto& fleets = player.fleets().fleets();
    // The characters & and < would be read as markup if the tooltip didn't treat the name as plain
    // text.
    fleets[0]->ships()[0]->shipName = "Ida & <Eve>";
    model<SectorModel>().setFocusFleetID(fleets[0]->id);
    auto view = panel<BattleShipSelectionView>(StateEvent::GAME_BATTLE);
    player.pass(600);
    player.point(view->toGlobal({113, 57}));
    player.pass(300);
    const std::string names = "Ida & <Eve>\nColossus\nDreadnought";
    CHECK(player.sees(names));
    // The pointer stays where it is, so the tooltip has to close because its ship has gone, not
    // because the pointer has left.
    model<SectorModel>().setFocusFleetID(fleets[1]->id);
    player.pass(1000);
    CHECK(player.sees(fleets[1]->name()));
    CHECK_FALSE(player.sees(names));
}

TEST_CASE("player panel: at the highest level the next one needs no more experience") {
    Commander player;
    player.baseline.players.front()->xp = 2'000'000;
    player.apply();
    auto panel = player.open<PlayerView>();
    player.point(panel->toGlobal({250, 60}));
    player.pass(1000);
    // Both lines show the same number: with no further level, the goal is the experience already
    // reached.
    CHECK(player.sees("Experience: 2,000,000\nNext level at: 2,000,000"));
}

TEST_CASE("fleet list: a fleet in a sector that isn't open is shown as out of sight") {
    Commander player;
    fleetsInSpace();
    player.settle();
    CHECK(player.sees("Out of sight"));
}

TEST_CASE("fleet list: a launched fleet appears above those that are already in space") {
    Commander player;
    player.fleet("Third Fleet");
    player.apply();
    auto& fleets = player.fleets();
    // Sends a fleet to space and announces it through updateFleet; changing the sector alone
    // wouldn't be the whole step the tests imitate.
    auto launch = [&](std::size_t number) {
        fleets.fleets()[number]->setSector("sector.1");
        fleets.updateFleet();
        player.pass(100);
    };
    // Heights grow downwards, so a smaller one is further up. value() throws if the name isn't
    // visible, which makes the test fail at once.
    auto height = [&](std::size_t number) { return player.find(fleets.fleets()[number]->name()).value().y; };
    player.open<CommandView>();
    player.click("FLEETS");
    launch(2);  // the selected fleet, whose name the panel shows twice
    launch(1);
    const double before = height(1);
    launch(0);
    // The new row goes on top without pushing the other down: the row of fleet 1 stays at its
    // height and fleet 0 appears above it.
    CHECK(height(1) == before);
    CHECK(height(0) < before);

    ViewController::instance().getView<CommandView>()->destroy();  // as when a battle begins
    player.pass(1000);
    player.open<CommandView>();
    player.click("FLEETS");
    player.pass(100);
    // The order in which the fleets were launched survives the panel, so the new one must not go
    // back to the order of the fleet list.
    CHECK(height(1) == before);
    CHECK(height(0) < before);
}

TEST_CASE("fleet list: no row moves under the pointer when a fleet comes home") {
    Commander player;
    auto& fleets = player.fleets();
    auto fly = [&](std::size_t number, const char* sector) {
        fleets.fleets()[number]->setSector(sector);
        fleets.updateFleet();
        player.pass(100);
    };
    auto place = [&] { return player.find(fleets.fleets()[1]->name()).value(); };
    player.open<CommandView>();
    player.click("FLEETS");
    fly(0, "sector.1");  // the selected fleet
    fly(1, "sector.1");
    const Point second = place();
    // The pointer rests on the second fleet's row, which holds the list still even though a row
    // becomes free for two seconds.
    player.point(second);
    fly(0, "");
    player.pass(2000);
    CHECK(place() == second);
    // Only after the pointer has left the list may the row move to its new place, which is further
    // down.
    player.point({10, 10});
    player.pass(2000);
    CHECK(place().y > second.y);
}

TEST_CASE("fleet selection: a fleet that is being launched stays selected, even if others are in space") {
    Commander player;
    auto& sector = model<SectorModel>();
    SectorData home;
    home.id = "sector.1";
    sector.updateSector(home);
    FleetVO &first = *player.fleets().fleets()[0], &second = *player.fleets().fleets()[1];
    player.open<CommandView>();
    first.setSector(home.id);
    player.fleets().updateFleet();
    // No fleet was selected by the test, so the one in space is chosen.
    CHECK(sector.focusFleetID() == first.id);
    sector.setFocusFleetID(second.id);  // the fleet is being launched
    player.fleets().updateFleet();
    CHECK(sector.focusFleetID() == second.id);
    // The second fleet keeps the selection while it flies out. When it lands again, the selection
    // falls back to the first, which is still in space.
    for (const std::string& place : {home.id, std::string()}) {  // there and back
        second.setSector(place);
        player.fleets().updateFleet();
    }
    CHECK(sector.focusFleetID() == first.id);

    application->STATE = StateEvent::GAME_SECTOR;
    // The player hasn't arrived yet, so a fleet outside the target sector can still be selected.
    // Once the target is the home sector, the first fleet, which is there, replaces the second,
    // which is in the base.
    sector.targetSector = "sector.2";  // the player is on the way to another sector
    sector.setFocusFleetID(second.id);
    CHECK(sector.focusFleetID() == second.id);
    sector.targetSector = home.id;
    player.fleets().updateFleet();  // in a sector, one of the fleets there is selected
    CHECK(sector.focusFleetID() == first.id);
}

TEST_CASE("fleet list: it shows the selected fleet's cargo, and a second click on the fleet joins its battle") {
    struct Recorder : Object {
        void hear(BattleEvent& event) { heard = event.battleServerAddress; }
        std::string heard;
    };
    Commander player;
    auto recorder = make<Recorder>();
    player.context.events.add<BattleEvent>(BattleEvent::BATTLE_JOIN, on<&Recorder::hear>(recorder.get()));
    player.open<CommandView>();
    FleetVO& fleet = *player.fleets().fleets()[1];
    fleet.setSector("sector.1");
    fleet.inBattle = true;
    fleet.battleServerAddress = "b1";
    player.fleets().updateFleet();
    player.pass(20);
    CHECK_FALSE(player.sees(fleet.name()));  // the panel doesn't change its page by itself
    player.click("FLEETS");
    player.pass(600);
    CHECK(player.sees(Localization::getString("CodeString.FleetSelection.Cargo")));
    // This click only selects the fleet, so no battle is announced. The next one, on the selected
    // fleet, joins with the address from its record.
    player.click(fleet.name());
    CHECK(recorder->heard.empty());
    player.click(fleet.name());
    CHECK(recorder->heard == "b1");
}

TEST_CASE("fleet list: the first click only selects a fleet, even if it is in another sector") {
    struct Recorder : Object {
        void hear(SectorEvent& event) { heard = event.focusFleetID; }
        std::string heard;
    };
    Commander player;
    auto recorder = make<Recorder>();
    player.context.events.add<SectorEvent>(SectorEvent::CHANGE_SECTOR, on<&Recorder::hear>(recorder.get()));
    const auto& fleets = player.fleets().fleets();
    for (std::size_t number : {0, 1}) fleets[number]->setSector("sector.2");
    player.open<CommandView>();
    player.click("FLEETS");
    player.pass(600);
    // The first click on fleet 1 asks for no change of sector, the second does. The click on fleet
    // 0 that follows asks at once, with that fleet's own id.
    for (const auto& [number, followed] : {std::pair(1, false), std::pair(1, true), std::pair(0, true)}) {
        const auto& fleet = *fleets[std::size_t(number)];
        // Emptied before each click, so an earlier event can't be taken for a new one.
        recorder->heard.clear();
        player.click(fleet.name());
        CHECK(recorder->heard == (followed ? fleet.id : ""));
    }
}

TEST_CASE("map panel: JOIN MISSION is shown while a simulation runs") {
    Commander player;
    player.open<MiniMapView>();
    // Starts and ends without a simulation, so the button has to appear and also to go again. Each
    // change is announced by updateFleet and must show at once.
    for (const char* battle : {"", "m1", ""}) {
        player.base().instancedMissionAddress = battle;
        player.fleets().updateFleet();
        CHECK(player.sees("JOIN MISSION") == !std::string(battle).empty());
    }
}

TEST_CASE("panels: a click on the words below a button presses it") {
    Commander player;
    player.open<BridgeView>();
    // Aims at the centre of the caption, not at the picture above it.
    player.click("AWARDS");
    CHECK(ViewController::instance().getView<AchievementView>());
}

TEST_CASE("panels: a closed one releases all its presenters") {
    Commander player;
    // Weak pointers watch the presenters without owning them; ordinary ones would keep them alive
    // and spoil the test.
    std::weak_ptr<IMissionPresenter> story = player.context.presenter<IMissionPresenter>();
    std::weak_ptr<ITradePresenter> trade = player.context.presenter<ITradePresenter>();
    std::vector<std::shared_ptr<View>> panels{player.open<BridgeView>(), player.open<CommandView>()};
    // Shows that the open panels do hold both presenters. Otherwise the checks at the end could
    // succeed without the panels having released anything.
    CHECK(!story.expired());
    CHECK(!trade.expired());
    for (auto& panel : panels) panel->destroy();
    // Gives up the test's own references to the panels, so that only the client could still keep
    // them, and the presenters with them, alive after the closing.
    panels.clear();
    player.pass(400);
    CHECK(story.expired());
    CHECK(trade.expired());
}
