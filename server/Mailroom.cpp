/*
 * Keeps each player's letters in the account, oldest first, and answers the mail requests that the
 * constructor registers at the desk. Letters written by players pass through bring(), which checks
 * for blocks and limits the texts before deliverLetter() stores them. Each change to the letters
 * is followed by tellCount() or a touch() of the world, and the two free functions leave touch()
 * to their callers.
 */
#include "server/Mailroom.h"

#include <algorithm>

#include "base/Clock.h"
#include "server/ChatRooms.h"
#include "util/PlayerText.h"

namespace {

constexpr std::size_t MOST_LETTERS = 200;

// Subjects may be twice as long as players can type them: replies put "RE:" before the subject of the letter that they
// answer.
std::string subjectOf(const std::string& text) {
    return PlayerText::name(text, 2 * PlayerText::MAIL_SUBJECT);
}

void tellCount(Account& captain) {
    MailUnreadResponse count;
    count.total = int(captain.letters.size());
    count.unread = int(std::ranges::count_if(captain.letters, [](auto& letter) { return !letter->head->isRead; }));
    captain.send(count);
}

}  // namespace

Mailroom::Mailroom(Desk& desk, World& world) : _world(world) {
    desk.take(this, &Mailroom::inbox);
    desk.take(this, &Mailroom::read);
    desk.take(this, &Mailroom::remove);
    desk.take(this, &Mailroom::send);
    desk.take(this, &Mailroom::sendToAlliance);
}

void Mailroom::greet(Account& captain) const {
    tellCount(captain);
}

void deliverLetter(Account& recipient, const Account* sender, const std::string& subject, const std::string& body) {
    auto letter = make<Letter>();
    letter->head->key = recipient.newID("mail");
    letter->head->subject = subject;
    letter->head->timeSent = Clock::epoch();
    // Head and text travel separately, the heads with inbox() and the text with read(), so both
    // carry the key that links them.
    letter->text->key = letter->head->key;
    letter->text->body = body;
    // A letter without a sender comes from the server, and its sender fields keep their defaults.
    if (sender) {
        const BaselinePlayerData& player = sender->player();
        letter->head->sender = player.name;
        letter->text->sender = sender->key();
        letter->text->senderAlliance = player.alliance;
        letter->text->senderRace = player.avatarName;
    }
    // A full mailbox loses its oldest letter, read or not, so the number stays at 200.
    if (recipient.letters.size() >= MOST_LETTERS) recipient.letters.erase(recipient.letters.begin());
    recipient.letters.push_back(letter);
    tellCount(recipient);
}

void withdrawLetters(Account& recipient, const std::string& subject) {
    // The count is sent only if something was removed.
    if (std::erase_if(recipient.letters, [&](auto& letter) { return letter->head->subject == subject; }))
        tellCount(recipient);
}

void Mailroom::inbox(Account& captain, MailRequestInboxRequest&) {
    MailInboxResponse response;
    // Taken from the same clock as timeSent, so the difference between them is a letter's age.
    response.nowMillis = Clock::epoch();
    // Runs backwards through the list, so the newest letter comes first.
    for (auto letter = captain.letters.rbegin(); letter != captain.letters.rend(); ++letter)
        response.mailData.push_back((*letter)->head);
    captain.send(response);
}

void Mailroom::read(Account& captain, MailReadMailRequest& request) {
    for (auto& letter : captain.letters) {
        // An unknown key gets no reply at all.
        if (letter->head->key != request.mail) continue;
        letter->head->isRead = true;
        captain.send(*letter->text);
        _world.touch();
    }
}

void Mailroom::remove(Account& captain, MailDeleteMailRequest& request) {
    // Only the captain's own letters are searched, so keys of other letters have no effect.
    std::erase_if(captain.letters, [&](auto& letter) { return std::ranges::count(request.mail, letter->head->key); });
    _world.touch();
}

// The recipient is given by key, or by the name that a player has typed.
void Mailroom::send(Account& captain, MailSendMailRequest& request) {
    // A key goes before a name, in case some text fits both.
    auto recipient = _world.find(request.recipient);
    if (!recipient) recipient = _world.findByName(request.recipient);
    if (recipient) return bring(*recipient, captain, request.subject, request.body);
    // The writer gets a letter from the server in place of an error. It keeps the subject, so it
    // can be matched to the failed one.
    deliverLetter(captain, nullptr, subjectOf(request.subject),
                  captain.text("NobodyKnown") + " " + PlayerText::name(request.recipient));
    _world.touch();
}

void Mailroom::sendToAlliance(Account& captain, MailSendAllianceMailRequest& request) {
    // Each member is checked separately, so one who blocks the sender does not keep the letter
    // from the others.
    for (auto& member : _world.members(captain.player().alliance))
        bring(*member, captain, request.subject, request.body);
}

// Delivers a letter that a player has written. If the recipient has blocked the sender, it is dropped without notice.
void Mailroom::bring(Account& recipient, const Account& sender, const std::string& subject,
                     const std::string& body) const {
    if (ChatRooms::blocks(recipient, sender)) return;
    deliverLetter(recipient, &sender, subjectOf(subject), PlayerText::lines(body, PlayerText::MAIL_BODY));
    _world.touch();
}
