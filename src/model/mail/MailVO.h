#pragma once
#include <string>

// A mail: first its head, then, once it is opened, the rest. Its texts are as players wrote them, not fit for markup.
struct MailVO {
    std::string key;
    std::string sender;
    std::string subject;
    bool isRead = false;
    double timeSent = 0;  // milliseconds since 1970

    bool hasDetails = false;
    std::string senderKey;  // empty: nobody who could be answered
    std::string allianceKey;
    std::string body;
    std::string sendersRace;
    bool showHtml = false;  // as its sender's server says; it is shown as it was written all the same
};
