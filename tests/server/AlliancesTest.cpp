#include <doctest/doctest.h>

#include "enum/server/ChatChannelEnum.h"
#include "enum/server/ChatResponseCodeEnum.h"
#include "service/server/incoming/AllianceResponses.h"
#include "service/server/incoming/ChatResponses.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "tests/server/Commander.h"

namespace {

struct Friends {
    Friends() {
        ann->enter("Ann");
        ben->enter("Ben");
    }

    ManualClock clock;
    PracticeServer practice;
    std::shared_ptr<TestPlayer> ann = make<TestPlayer>(practice), ben = make<TestPlayer>(practice);
};

}  // namespace

TEST_CASE_FIXTURE(Friends, "captains hear, write to and join each other") {
    for (auto& player : {ann, ben}) player->next<WarfrontUpdateResponse>();

    ChatSendChatRequest line;
    line.channel = 8;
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
    CHECK(ann->next<AllianceGenericResponse>()->allianceKey == "alliance.iron_star");
    create.name = "Éclair";
    ben->send(create);
    CHECK(ben->next<AllianceGenericResponse>()->allianceKey == "alliance.éclair");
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
    CHECK(ben->next<AllianceGenericResponse>()->responseEnum == 16);
    CHECK(ben->next<AllianceGenericResponse>()->responseEnum == 13);
    ben->send(MailRequestInboxRequest());  // clients offer what letters invite to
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
    while (ann->next<MailUnreadResponse>()->unread == 0) {
    }
    ann->send(MailRequestInboxRequest());
    CHECK(ann->next<MailInboxResponse>()->mailData[0]->subject == "Hello");

    LeaderboardRequest board;
    board.type = 1;
    board.scope = 1;
    ann->send(board);
    CHECK(ann->next<LeaderboardResponse>()->leaderboardData->players.size() > 8);
}

TEST_CASE_FIXTURE(Friends, "whoever is away when his place in an alliance changes reads of it, once") {
    AllianceCreateAllianceRequest create;
    create.name = "Iron Star";
    create.publicAlliance = true;
    ann->send(create);
    AllianceJoinRequest join;
    join.allianceKey = ann->next<AllianceGenericResponse>()->allianceKey;
    ben->send(join);
    ben->next<AllianceRosterResponse>();
    const std::string id = ben->id, guest = ben->guestID;
    ben = nullptr;

    AlliancePromoteRequest promote;
    AllianceDemoteRequest demote;
    AllianceKickRequest kick;
    promote.playerKey = demote.playerKey = kick.playerKey = id;
    ann->send(promote);
    ann->send(demote);
    ann->send(kick);
    ann->send(kick);  // nobody is there any more
    for (int answers = 0; answers < 4; ++answers) ann->next<AllianceGenericResponse>();
    ben = make<TestPlayer>(practice);
    ben->enter("", guest);
    ben->send(MailRequestInboxRequest());
    const auto inbox = ben->next<MailInboxResponse>();
    std::vector<std::string> subjects;
    for (const auto& letter : inbox->mailData)
        if (letter->sender == "Ann") subjects.push_back(letter->subject);
    CHECK(subjects == std::vector<std::string>{"You were expelled from your alliance", "You were demoted: Recruit",
                                               "You were promoted: Member"});
    MailReadMailRequest read;
    read.mail = inbox->mailData[0]->key;
    ben->send(read);
    CHECK(ben->next<MailDetailResponse>()->body == "You no longer belong to the alliance Iron Star");
}
