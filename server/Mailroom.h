/*
 * Handles the mail between players. The request handlers are private because the desk calls them
 * through pointers given to it in the constructor, while the free functions work on an account
 * without needing a Mailroom.
 */
#pragma once
#include "server/Desk.h"
#include "server/World.h"
#include "service/server/outgoing/MailRequests.h"

class Mailroom {
public:
    Mailroom(Desk& desk, World& world);

    void greet(Account& captain) const;  // sends the number of letters, and of unread ones

private:
    void inbox(Account& captain, MailRequestInboxRequest& request);
    void read(Account& captain, MailReadMailRequest& request);
    void remove(Account& captain, MailDeleteMailRequest& request);
    void send(Account& captain, MailSendMailRequest& request);
    void sendToAlliance(Account& captain, MailSendAllianceMailRequest& request);
    void bring(Account& recipient, const Account& sender, const std::string& subject, const std::string& body) const;

    World& _world;
};

// The sender may be null. Subject and body are stored as given, so the caller has to limit their
// length.
void deliverLetter(Account& recipient, const Account* sender, const std::string& subject, const std::string& body);
void withdrawLetters(Account& recipient, const std::string& subject);  // removes those with this subject
