/*
 * Defines the mail protocol's messages: the counts, the list of mails, and the full text of one
 * mail.
 */
#pragma once
#include <string>
#include <vector>

#include "enum/server/ProtocolEnum.h"
#include "enum/server/ResponseEnum.h"
#include "service/server/IResponse.h"
#include "service/server/Message.h"
#include "service/server/incoming/data/SocialRecords.h"

template <int HEADER>
using MailResponse = Message<IResponse, ProtocolEnum::MAIL_CLIENT, HEADER>;

struct MailUnreadResponse : MailResponse<ResponseEnum::MAIL_UNREAD> {
    int unread = 0;
    int total = 0;

    void fields(Fields& f) override;
};

struct MailInboxResponse : MailResponse<ResponseEnum::MAIL_INBOX> {
    /* Sent as i64 but held in a double, which is exact for whole numbers up to 2^53. */
    double nowMillis = 0;
    std::vector<std::shared_ptr<MailInboxData>> mailData;

    void fields(Fields& f) override;
};

struct MailDetailResponse : MailResponse<ResponseEnum::MAIL_DETAIL> {
    std::string key;
    std::string sender;
    std::string senderAlliance;
    std::string senderRace;
    std::string body;
    /* Sent after body, so it is known only once the text has been read. */
    bool html = false;

    void fields(Fields& f) override;
};
