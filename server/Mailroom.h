#pragma once
#include "server/Desk.h"
#include "server/World.h"
#include "service/server/outgoing/MailRequests.h"

class Mailroom {
public:
    Mailroom(Desk& desk, World& world);

    void greet(Captain& captain) const;  // how much mail there is
    void deliver(Captain& recipient, const Captain* sender, const std::string& subject, const std::string& body) const;

private:
    void inbox(Captain& captain, MailRequestInboxRequest& request);
    void read(Captain& captain, MailReadMailRequest& request);
    void remove(Captain& captain, MailDeleteMailRequest& request);
    void send(Captain& captain, MailSendMailRequest& request);
    void sendToAlliance(Captain& captain, MailSendAllianceMailRequest& request);

    World& _world;
};
