#pragma once
#include <string>

// A letter. Its text is loaded when the player opens it. Texts are as players typed them: escape them before showing
// them as markup.
struct MailVO {
    std::string key;
    std::string sender;
    std::string subject;
    bool isRead = false;
    double timeSent = 0;      // milliseconds since 1970
    bool isFollowed = false;  // invites to an alliance that the player has joined since

    bool hasDetails = false;
    std::string senderKey;  // empty if nobody can be answered
    std::string allianceKey;
    std::string body;
    std::string sendersRace;
    bool showHtml = false;  // as the server has sent it; not used, as the client never shows a letter as HTML
};
