/*
 * Runs the chat controller and its model against a proxy that plays the server. Incoming responses
 * are told to the proxy and end up as markup in the logs of the model's panels; outgoing requests
 * are taken from it one by one, and quiet() shows that none is left. Sector changes reach the
 * controller through the sector model, so most tests need no more than a model update or a
 * response to set things off. Panel 0 shows the global channel, panel 2 the sector and the
 * server's own messages, and panel 4 the members' channel.
 */
#include "Application.h"
#include "controller/ChatController.h"
#include "controller/StarbaseBaselineController.h"
#include "enum/server/ChatChannelEnum.h"
#include "enum/server/ChatResponseCodeEnum.h"
#include "event/StateEvent.h"
#include "model/chat/ChatModel.h"
#include "model/player/CurrentUser.h"
#include "model/sector/SectorModel.h"
#include "platform/Markup.h"
#include "service/server/incoming/ChatResponses.h"
#include "service/server/incoming/StarbaseBaselineResponse.h"
#include "service/server/incoming/data/SectorRecords.h"
#include "service/server/outgoing/ChatRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/model/GameData.h"

namespace {

using Channel = ChatChannelEnum;

// A player in a sector whose coordinates go from 0 to 100.
struct ChatFixture : GameData {
    // The controller has to exist before the player enters a sector, since it answers that change
    // with a request for the sector's room. The request is taken here, so that each test begins
    // with a quiet proxy.
    ChatFixture() {
        context.get<ChatController>();
        currentUser().id = "7";
        currentUser().name = "Me";
        proxy.connect(context);
        enter("sector.12");
        proxy.take<ChatChangeRoomRequest>();
    }
    // Updating the model is enough: the controller notices the new sector and asks for its room.
    void enter(const std::string& id) {
        SectorData sector;
        sector.id = id;
        sector.prototype = "VUR_March";
        context.get<SectorModel>().updateSector(sector);
    }
    ChatController& chat() { return context.get<ChatController>(); }
    ChatModel& model() { return context.get<ChatModel>(); }

    // The sender always has the key 8, which is also the player that the tests mute and block.
    void receive(ChatResponseCodeEnum code, Channel channel, const std::string& message = "",
                 const std::string& name = "Ann") {
        ChatResponse response;
        response.responseCode = code;
        response.channel = channel;
        response.senderKey = "8";
        response.senderName = name;
        response.senderFaction = "Castovar";
        response.message = message;
        proxy.tell(response);
    }
    // Receives a message, and returns its visible text and, in <>, the targets of its links.
    std::string receiveText(Channel channel, const std::string& message, const std::string& name = "Ann") {
        // Only what is added behind this position belongs to the new message. This works as long
        // as the panel hasn't begun to drop old lines, so a test can receive fewer than fifty this
        // way.
        std::size_t before = log().size();
        receive(ChatResponseCodeEnum::OK, channel, message, name);
        // Parsing removes the markup, so a character that was wrongly taken for markup would be
        // missing from the text. Link targets follow in the order of their links.
        StyledText text = parseMarkup(log().substr(before), nullptr);
        for (const auto& link : text.links) text.text += "<" + link.target + ">";
        return text.text;
    }
    const std::string& log(unsigned panel = 2) { return model().getPanelLogs(panel); }

    Proxy proxy;
};

}  // namespace

TEST_CASE_FIXTURE(ChatFixture, "chat: a message's text is shown literally, with links to places and alliances") {
    struct Case {
        const char* written;
        const char* shown;
    };
    // Without `shown`, the text must appear as it was written, with no link but the one on the
    // name. Links are normalized while the visible text is not: 12.50 is linked as 12.5, and "The
    // Iron Star" as "the_iron star", with only its first space replaced. Coordinates outside 0 to
    // 100 aren't linked, nor are those inside an alliance's name. Line breaks become spaces, also
    // when written as entities, to keep a player's message on one line. Entities are decoded once,
    // so &amp;#10; ends as the visible text &#10;.
    const Case cases[] = {
        {"hello", "hello\n<NameLink.8:Ann>"},
        {"meet at 20,30(sector.12) now", "meet at 20,30(sector.12) now\n<NameLink.8:Ann><CoordLink.20,30,sector.12>"},
        {"12.50,0(a'b)", "12.50,0(a'b)\n<NameLink.8:Ann><CoordLink.12.5,0,a'b>"},
        {"200,30(x) -5,1(x) a,b(x) 1,000 20,30( 20,30) ,", nullptr},
        {"join [alliance.The Iron Star] or [alliance.Ann's]!",
         "join The Iron Star or Ann's!\n<NameLink.8:Ann><AllianceLink.the_iron star><AllianceLink.ann's>"},
        {"[alliance.] [alliance.[x] [allianceX] [alliance.", nullptr},
        {"[alliance.a 1,2(x) b]1,2(x)", "a 1,2(x) b1,2(x)\n<NameLink.8:Ann><AllianceLink.a_1,2(x) b><CoordLink.1,2,x>"},
        // Markup characters, with and without escapes by the sender's client.
        {"&lt;b> &amp; <a href='event:x'>y</a>", "<b> & <a href='event:x'>y</a>\n<NameLink.8:Ann>"},
        {"1,2('><a_href='event:evil'>x)",
         "1,2('><a_href='event:evil'>x)\n<NameLink.8:Ann><CoordLink.1,2,'><a_href='event:evil'>x>"},
        {"[[String.NameLink]] [[String.PlayerName]]", nullptr},
        {"one\n[Admin]: two", "one [Admin]: two\n<NameLink.8:Ann>"},
        {"a&#10;b&#x2028;c\u2029d&#X85;e&amp;#10;f", "a b c d e&#10;f\n<NameLink.8:Ann>"},
    };
    for (const Case& each : cases) {
        CAPTURE(each.written);
        std::string text = each.shown ? each.shown : each.written + std::string("\n<NameLink.8:Ann>");
        CHECK(receiveText(Channel::SECTOR, each.written) == "[Ann]: " + text);
    }
    // Long messages are cut, and so are long names below, which appear twice: in the text and in
    // the link.
    CHECK(receiveText(Channel::SECTOR, std::string(60'000, 'x')).size() < 3000);
    // A name is as literal as a message, both where it is displayed and inside the link's target.
    const char* name = "<b>\"O'Neil\" 5€ [[String.Message]]";
    CHECK(receiveText(Channel::SECTOR, "hi", name) ==
          "[" + std::string(name) + "]: hi\n<NameLink.8:" + std::string(name) + ">");
    // A line break in the name would make the rest look like a line of its own, so it becomes a
    // space as well.
    CHECK(receiveText(Channel::SECTOR, "hi", "A]: oh\n[Admin\u2028") ==
          "[A]: oh [Admin ]: hi\n<NameLink.8:A]: oh [Admin >");
    // The server's messages may have several lines. They have no sender to link to, and an empty
    // name is replaced by one that depends on the channel.
    CHECK(receiveText(Channel::BROADCAST, "hi\nall", "") == "[Admin]: hi\nall\n");
    CHECK(receiveText(Channel::EVENT, "hi", "") == "[Unknown]: hi\n");
    CHECK(receiveText(Channel::SECTOR, "hi", std::string(5000, 'x')).size() < 500);
    // A line break at the end isn't doubled by the one that ends each entry.
    for (const char* text : {"down at 8\n", "down at 8"}) CHECK(receiveText(Channel::SYSTEM, text) == "down at 8\n");
    CHECK(receiveText(Channel::SECTOR, "CodeString.Shared.CancelBtn") ==
          "[Ann]: CodeString.Shared.CancelBtn\n<NameLink.8:Ann>");  // text keys in players' messages aren't translated
    CHECK(receiveText(Channel::BROADCAST, "CodeString.Shared.CancelBtn", "") == "[Admin]: CANCEL\n");
    CHECK(receiveText(Channel(99), "hi").empty());
    // This one compares the markup itself, to fix the nesting of colours, link and line end that
    // parsing hides.
    receive(ChatResponseCodeEnum::OK, Channel::MEMBERS, "hi");
    CHECK(log(4) ==
          "<font color='#ffff'><a href='event:NameLink.8:Ann'><font color='#ff00'>[Ann]</font></a>: hi<br></font>");
}

TEST_CASE_FIXTURE(ChatFixture, "chat: places are linked only in sectors that the server has named") {
    // One sector is known as a destination and sector.12 because the player is there; sector.99 is
    // neither, so its coordinates stay plain text. While no destinations are known, as in the test
    // of literal texts, any sector is linked.
    auto known = make<SectorData>();
    known->id = "sector.7";
    context.get<SectorModel>().addDestinations({known});
    CHECK(receiveText(Channel::SECTOR, "1,2(sector.7) 1,2(sector.12) 1,2(sector.99)") ==
          "[Ann]: 1,2(sector.7) 1,2(sector.12) 1,2(sector.99)\n"
          "<NameLink.8:Ann><CoordLink.1,2,sector.7><CoordLink.1,2,sector.12>");
}

TEST_CASE_FIXTURE(ChatFixture, "chat: a tab keeps its last fifty lines, without those of muted players") {
    for (int line = 0; line < 51; ++line)
        receive(ChatResponseCodeEnum::OK, Channel::GLOBAL, "line" + std::to_string(line));
    std::string before = log(0);
    // The "<" that follows each text keeps line1 from being found in line10.
    CHECK(before.find("line0<") == std::string::npos);
    CHECK(before.find("line1<") != std::string::npos);
    // Calling this again lifts the mute. Muting drops new messages for good, but lines already
    // displayed stay until the log is rewritten. They are kept meanwhile, so rewriting after the
    // second call brings them back, without "unheard".
    model().mutePlayer("8");
    receive(ChatResponseCodeEnum::OK, Channel::GLOBAL, "unheard");
    CHECK(log(0) == before);
    model().rewriteChatLogs(0);
    CHECK(log(0).empty());
    model().mutePlayer("8");
    model().rewriteChatLogs(0);
    CHECK(log(0) == before);
    receive(ChatResponseCodeEnum::OK, Channel::GLOBAL, "heard");
    CHECK(log(0).find("line1<") == std::string::npos);
    CHECK(log(0).find("line2<") != std::string::npos);
}

TEST_CASE_FIXTURE(ChatFixture, "chat: tabs and channels can be added, coloured and removed") {
    CHECK(ChatModel::getChannelColorFromId(Channel::SECTOR) == 0xF1C232);
    CHECK(ChatModel::getChannelColorFromId(Channel(99)) == 0xEA8440);
    ChatModel::updateChannelColor(Channel::GROUP, 0x123456);
    // this record was created before the change
    CHECK(ChatModel::getChannelFromId(Channel::GROUP)->channelColor == 0xEA8440);
    // Adding the channel makes it use the new colour, unlike the record checked above.
    model().addChannel(Channel::GROUP, true);
    CHECK(model().activeChannels().at(Channel::GROUP)->channelColor == 0x123456);
    // The unknown channel in the list must not keep the others from working.
    model().addPanel("CREW", 7, {Channel::GROUP, Channel::UNKNOWN});
    receive(ChatResponseCodeEnum::OK, Channel::GROUP, "hi");
    CHECK(log(7).find("123456") != std::string::npos);
    model().removeChannelToPanel(7, Channel::GROUP);
    model().addChannelToPanel(7, Channel::GLOBAL);
    const std::string before = log(7);
    receive(ChatResponseCodeEnum::OK, Channel::GROUP, "nobody hears");
    CHECK(log(7) == before);
    receive(ChatResponseCodeEnum::OK, Channel::GLOBAL, "all hear");
    CHECK(log(7).ends_with("all hear<br></font>"));
    model().removePanel(7);
    CHECK(log(7).empty());
}

TEST_CASE_FIXTURE(ChatFixture,
                  "chat: a typed line goes to the channel that its slash command names, if the player is in it") {
    // No room has been joined yet, so there is no default channel and nothing is sent.
    chat().sendChatMessageWithDefaultChannel("to nobody");
    CHECK(proxy.quiet());
    receive(ChatResponseCodeEnum::ROOM_JOINED, Channel::SECTOR);
    receive(ChatResponseCodeEnum::ROOM_JOINED, Channel::GLOBAL);
    chat().sendChatMessageWithDefaultChannel("at 20,30  or 1,000 not 200,30 or 20,");
    auto request = proxy.take<ChatSendChatRequest>();
    CHECK(request->channel == Channel::GLOBAL);
    CHECK(request->playerKey == "7");
    // Coordinates without a sector get the player's current one. A pair outside the sector, such
    // as 200,30, and an incomplete one stay unchanged, and so does the spacing.
    CHECK(request->message == "at 20,30(sector.12)  or 1,000(sector.12) not 200,30 or 20,");

    struct Case {
        const char* typed;
        Channel channel;
        const char* sent;
    };
    // UNKNOWN means that nothing may be sent. A command is one letter or the channel's full name,
    // in upper or lower case; /ab is not taken for /a. A command without text still sends an empty
    // message.
    const Case cases[] = {{"/S hello", Channel::SECTOR, "hello"},
                          {"/Global hello", Channel::GLOBAL, "hello"},
                          {"/g", Channel::GLOBAL, ""},
                          {"/a hello", Channel::UNKNOWN, ""},  // the player is in no alliance
                          {"/x hello", Channel::UNKNOWN, ""},
                          {"/ab hello", Channel::UNKNOWN, ""},
                          {"/ hello", Channel::UNKNOWN, ""},
                          {"", Channel::UNKNOWN, ""}};
    const unsigned shown = 0;  // the panel of the global channel
    for (const Case& each : cases) {
        CAPTURE(each.typed);
        chat().handleSlashCommand(each.typed);
        CHECK(proxy.quiet() == (each.channel == Channel::UNKNOWN));
        if (each.channel == Channel::UNKNOWN) continue;
        request = proxy.take<ChatSendChatRequest>();
        CHECK(request->channel == each.channel);
        CHECK(request->message == each.sent);
    }

    ChatBaselineResponse baseline;
    baseline.ignoredPlayers = {"8", "9"};
    baseline.allianceRank = AllianceRankEnum::MEMBER;
    proxy.tell(baseline);
    CHECK(currentUser().allianceRank == AllianceRankEnum::MEMBER);
    CHECK(model().isBlocked("9"));
    chat().handleSlashCommand("/who");
    // Still empty after the messages sent above: they aren't displayed until the server sends them
    // back.
    CHECK(log(shown).empty());
    chat().handleSlashCommand("/help");
    CHECK(parseMarkup(log(shown), nullptr).text.starts_with("/g global"));
    // The help appears only in the panel of the global channel.
    CHECK(log().empty());
    for (const char* player : {"8", "9"}) {
        // The same call blocks and unblocks. Both players are blocked by the baseline, so each
        // call removes one, and the request to the server is the same kind either way.
        chat().sendUnblockOrBlock(player);
        CHECK(proxy.take<ChatIgnoreChatRequest>()->playerKey == player);
    }
    CHECK(model().blockedList().empty());
}

TEST_CASE_FIXTURE(ChatFixture,
                  "chat: the player joins each sector's room and has the alliance channel while in an alliance") {
    // The expected rooms fit this rule: first the sector's number modulo 3, with 3 in place of 0,
    // then (number - 1) / 9 rounded down. So 9 gives 3 and 0, while 10 gives 1 and 1. An id
    // without a number counts as 0, hence the -1, but an empty id gets the room of sector 1. A new
    // sector leads to a request even if its room is the same, as with "sector" and "sector.x".
    for (auto [sector, room] : {std::pair{"sector.1", "sector.1.0"},
                                {"sector.9.x", "sector.3.0"},
                                {"sector.10", "sector.1.1"},
                                {"sector", "sector.3.-1"},
                                {"sector.x", "sector.3.-1"},
                                {"", "sector.1.0"}}) {
        enter(sector);
        auto request = proxy.take<ChatChangeRoomRequest>();
        CHECK(request->roomKey == room);
        CHECK(request->channel == Channel::SECTOR);
    }
    currentUser().setAlliance("alliance.x");
    CHECK(model().activeChannels().contains(Channel::ALLIANCE));
    receive(ChatResponseCodeEnum::ROOM_JOINED, Channel::SECTOR);
    receive(ChatResponseCodeEnum::ROOM_JOINED, Channel::GLOBAL);
    // The system channel can't be the default one, so this call changes nothing.
    model().setDefaultChannel(ChatModel::getChannelFromId(Channel::SYSTEM));
    CHECK(model().defaultChannel()->channelID == Channel::GLOBAL);
    currentUser().setAlliance("");
    CHECK(!model().activeChannels().contains(Channel::ALLIANCE));
    CHECK(model().defaultChannel()->channelID == Channel::GLOBAL);
    // Leaving the default channel's room makes another joined channel the default, until none is
    // left.
    receive(ChatResponseCodeEnum::ROOM_LEFT, Channel::GLOBAL);
    CHECK(model().defaultChannel()->channelID == Channel::SECTOR);
    receive(ChatResponseCodeEnum::ROOM_LEFT, Channel::SECTOR);
    CHECK(!model().defaultChannel());
}

TEST_CASE_FIXTURE(ChatFixture, "chat: the sector room follows a base that moves while its player is there") {
    // This controller handles the baseline below, so it has to exist before the response is told.
    context.get<StarbaseBaselineController>();
    application->STATE = StateEvent::GAME_STARBASE;
    StarbaseBaselineResponse baseline;
    baseline.update = true;
    baseline.baselineType = StarbaseBaselineResponse::BASELINE_BASE;
    baseline.bases = {make<BaseData>()};
    baseline.bases[0]->id = "7.base";
    baseline.bases[0]->sector = make<SectorData>();
    baseline.bases[0]->sector->id = "sector.20";
    baseline.bases[0]->sector->prototype = "VUR_March";
    // The second baseline brings the same sector, so it must not lead to another request. Sector
    // 20 has the room 2.2, as 20 modulo 3 is 2 and 19 / 9 is 2 when rounded down.
    for (int times = 0; times < 2; ++times) proxy.tell(baseline);
    CHECK(proxy.take<ChatChangeRoomRequest>()->roomKey == "sector.2.2");
    CHECK(proxy.quiet());
}
