/*
 * Declares the mail requests as plain data: a sender fills in the members, then fields() hands
 * them to Fields. The alias supplies protocol and base class.
 */
#pragma once
#include <string>
#include <vector>

#include "enum/server/ProtocolEnum.h"
#include "enum/server/RequestEnum.h"
#include "service/server/IRequest.h"
#include "service/server/Message.h"

template <int HEADER>
using MailRequest = Message<IRequest, ProtocolEnum::MAIL_CLIENT, HEADER>;

// Has no members and no fields() of its own, since the header alone says what is wanted.
struct MailRequestInboxRequest : MailRequest<RequestEnum::MAIL_REQUEST_INBOX> {};

struct MailSendMailRequest : MailRequest<RequestEnum::MAIL_SEND_MAIL> {
    std::string recipient;
    std::string subject;
    std::string body;

    void fields(Fields& f) override;
};

struct MailDeleteMailRequest : MailRequest<RequestEnum::MAIL_DELETE_MAIL> {
    std::vector<std::string> mail;  // keys

    void fields(Fields& f) override;
};

struct MailReadMailRequest : MailRequest<RequestEnum::MAIL_READ_MAIL> {
    std::string mail;

    void fields(Fields& f) override;
};

// Has no recipient, unlike MailSendMailRequest.
struct MailSendAllianceMailRequest : MailRequest<RequestEnum::MAIL_SEND_ALLIANCE_MAIL> {
    std::string subject;
    std::string body;

    void fields(Fields& f) override;
};
