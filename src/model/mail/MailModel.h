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

    // Replaces the whole mailbox; what is known of its mails stays.
    void addMailHeaders(const std::vector<std::shared_ptr<MailInboxData>>& headers);
    void addMailDetail(const MailDetailResponse& detail);
    void updateCount(unsigned unread, unsigned total, bool fromServer);
    void checkCount();  // it may have been told before the player has read or deleted some
    void deleteMail(const std::string& key);
    void forgetDeleted() { _deleted.clear(); }  // the server may never have heard of it
    void mailRead(const std::string& key);

    // The keys of the alliances that invite the player in a subject: "Join Star Wolves alliance".
    const std::set<std::string>& getMailInvites() const { return _mailInvites; }

    Signal<unsigned, unsigned, bool> countUpdated;  // unread, all, and whether the server says so
    Signal<const Mails&> mailHeadersUpdated;
    Signal<MailVO&> mailDetailUpdated;

private:
    void findInvites(std::string_view subject);
    void countRead();

    Mails _mail;
    std::set<std::string> _deleted;  // until a list comes without them
    std::set<std::string> _mailInvites;
    unsigned _unreadCount = 0;
    unsigned _mailCount = 0;
};
