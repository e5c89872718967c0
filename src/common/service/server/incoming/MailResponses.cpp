/*
 * Decodes the unread count, the inbox and a single mail; the reading order is fixed by the binary
 * layout, with a sequence number on either side.
 */
#include "service/server/incoming/MailResponses.h"

#include "base/Fields.h"

void MailUnreadResponse::fields(Fields& f) {
    f.token();
    f.i32(unread);
    f.i32(total);
    f.token();
}

void MailInboxResponse::fields(Fields& f) {
    f.token();
    f.i64(nowMillis);
    f.records(mailData);
    f.token();
}

void MailDetailResponse::fields(Fields& f) {
    f.token();
    f.str(key);
    f.str(sender);
    f.str(senderAlliance);
    f.str(senderRace);
    f.str(body);
    f.flag(html);
    f.token();
}
