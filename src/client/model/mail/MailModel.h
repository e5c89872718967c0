#pragma once
#include <set>

#include "base/Signal.h"
#include "model/Model.h"
#include "model/mail/MailVO.h"

struct MailDetailResponse;
struct MailInboxData;

// The player's mailbox.
class MailModel : public Model {
public:
    using Mails = std::vector<std::shared_ptr<MailVO>>;

    const Mails& mail() const { return _mail; }
    std::shared_ptr<MailVO> getMailByKey(const std::string& key) const;
    unsigned unreadCount() const { return _unreadCount; }
    unsigned mailCount() const { return _mailCount; }

    // Replaces the list of letters. Texts that are loaded already are kept.
    void addMailHeaders(const std::vector<std::shared_ptr<MailInboxData>>& headers);
    void addMailDetail(const MailDetailResponse& detail);
    void updateCount(unsigned unread, unsigned total);  // as the server counts
    // lowers the number of unread letters to that in the list: the player may have read some since the server sent it
    void checkCount();
    void deleteMail(const std::string& key);
    void forgetDeleted() { _deleted.clear(); }  // connection lost: the server may not know of the deletions
    void mailRead(const std::string& key);

    // Keys of the alliances that invite the player by a letter's subject: "Join Star Wolves alliance".
    const std::set<std::string>& getMailInvites() const { return _mailInvites; }
    // Called when the player has joined this alliance. If he leaves it, only later letters can invite him again.
    void followInvites(const std::string& allianceKey);

    // unread letters, all letters, and whether the server has sent these numbers
    Signal<unsigned, unsigned, bool> countUpdated;
    Signal<const Mails&> mailHeadersUpdated;
    Signal<MailVO&> mailDetailUpdated;

private:
    void setUnreadCount(unsigned unread);
    void countRead();

    Mails _mail;
    std::set<std::string> _deleted;  // keys of deleted letters, until the server sends a list without them
    std::set<std::string> _mailInvites;
    unsigned _unreadCount = 0;
    unsigned _mailCount = 0;
};
