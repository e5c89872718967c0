/*
 * Keeps the list of letters in step with the server while the player reads and deletes some of
 * them. Headers arrive first and build the list; details are added later to the letter with the
 * same key. Since a list from the server can be older than the player's last action, local reads
 * and deletions win over it. Invitations are derived from the subjects each time a list arrives.
 */
#include "model/mail/MailModel.h"

#include <algorithm>

#include "model/alliance/AllianceVO.h"
#include "service/server/incoming/MailResponses.h"

// Returns the keys of the alliances to which a letter with this subject invites.
static std::set<std::string> invitesIn(std::string_view subject) {
    constexpr std::string_view BEFORE = "Join";
    constexpr std::string_view AFTER = "alliance";
    constexpr int MOST = 5;  // limits the requests: each name causes a request, and anybody can write such letters
    std::set<std::string> keys;
    std::size_t at = 0;
    // Each round handles one name and goes on behind it. In "Join Star Wolves alliance" the end
    // word is found at 17, so `end` becomes 25, and cutting both words off leaves "Star Wolves".
    // The search respects upper and lower case.
    for (int names = 0; names < MOST && (at = subject.find(BEFORE, at)) != std::string::npos; ++names) {
        std::size_t end = subject.find(AFTER, at + BEFORE.size());
        if (end == std::string::npos) break;
        end += AFTER.size();
        std::string name(subject.substr(at, end - at));
        for (const char* part : {"Join ", " alliance"}) {
            std::size_t found = name.find(part);
            if (found != std::string::npos) name.erase(found, std::string_view(part).size());
        }
        keys.insert("alliance." + AllianceVO::keyOf(name));
        at = end;
    }
    return keys;
}

std::shared_ptr<MailVO> MailModel::getMailByKey(const std::string& key) const {
    auto found = std::ranges::find(_mail, key, &MailVO::key);
    return found == _mail.end() ? nullptr : *found;
}

void MailModel::addMailHeaders(const std::vector<std::shared_ptr<MailInboxData>>& headers) {
    Mails mails;
    std::set<std::string> deleted;  // letters that were deleted after the server had sent this list
    _mailInvites.clear();
    for (const auto& header : headers) {
        if (header->key.empty()) continue;
        // The key is remembered as long as the server still lists the letter. Keys that this list
        // no longer contains are dropped when `_deleted` is replaced below.
        if (_deleted.contains(header->key)) {
            deleted.insert(header->key);
            continue;
        }
        // Reuses the known record, so its loaded text and its flags survive.
        auto mail = getMailByKey(header->key);
        if (!mail) mail = std::make_shared<MailVO>();
        mail->key = header->key;
        mail->sender = header->sender;
        // Must come before the subject is overwritten: a letter whose subject has changed may
        // invite again.
        mail->isFollowed &= mail->subject == header->subject;
        mail->subject = header->subject;
        mail->isRead |= header->isRead;  // the letter may have been read after the server had sent this list
        mail->timeSent = header->timeSent;
        mails.push_back(mail);
        if (!mail->isFollowed) _mailInvites.merge(invitesIn(mail->subject));
    }
    _mail = std::move(mails);
    _deleted = std::move(deleted);
    mailHeadersUpdated.dispatch(_mail);
}

void MailModel::followInvites(const std::string& allianceKey) {
    // Without an open invitation from this alliance there is nothing to mark. The marks on the
    // letters keep addMailHeaders() from restoring the invitation with the next list.
    if (!_mailInvites.erase(allianceKey)) return;
    for (const auto& mail : _mail) mail->isFollowed |= invitesIn(mail->subject).contains(allianceKey);
}

void MailModel::addMailDetail(const MailDetailResponse& detail) {
    auto mail = getMailByKey(detail.key);
    // The letter may have been deleted while its text was on the way.
    if (!mail) return;
    mail->hasDetails = true;
    mail->senderKey = detail.sender;
    mail->allianceKey = detail.senderAlliance;
    mail->body = detail.body;
    mail->sendersRace = detail.senderRace;
    mail->showHtml = detail.html;
    mailDetailUpdated.dispatch(*mail);
}

void MailModel::updateCount(unsigned unread, unsigned total) {
    _unreadCount = unread;
    _mailCount = total;
    countUpdated.dispatch(unread, total, true);
}

void MailModel::setUnreadCount(unsigned unread) {
    _unreadCount = unread;
    countUpdated.dispatch(unread, _mailCount, false);
}

void MailModel::checkCount() {
    const auto unread = unsigned(std::ranges::count(_mail, false, &MailVO::isRead));
    // Only ever lowers the number: with 3 unread letters in the list, a count of 5 becomes 3, but
    // a count of 2 stays.
    if (unread < _unreadCount) setUnreadCount(unread);
}

void MailModel::countRead() {
    // The count is unsigned, so going below 0 would turn it into a huge number.
    setUnreadCount(_unreadCount ? _unreadCount - 1 : 0);
}

void MailModel::deleteMail(const std::string& key) {
    auto mail = getMailByKey(key);
    if (!mail) return;
    // `mail` still owns the letter after this, so `isRead` can be checked below.
    std::erase(_mail, mail);
    _deleted.insert(key);
    if (!mail->isRead) countRead();
}

void MailModel::mailRead(const std::string& key) {
    auto mail = getMailByKey(key);
    // A letter that was read before must not lower the count twice.
    if (!mail || mail->isRead) return;
    mail->isRead = true;
    countRead();
}
