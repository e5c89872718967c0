/*
 * Hands the members of the mail requests to Fields in message order. Deleting passes a list, so
 * one request can cover several mails.
 */
#include "service/server/outgoing/MailRequests.h"

#include "base/Fields.h"

void MailSendMailRequest::fields(Fields& f) {
    f.str(recipient);
    f.str(subject);
    f.str(body);
}

void MailDeleteMailRequest::fields(Fields& f) {
    f.strings(mail);
}

void MailReadMailRequest::fields(Fields& f) {
    f.str(mail);
}

void MailSendAllianceMailRequest::fields(Fields& f) {
    f.str(subject);
    f.str(body);
}
