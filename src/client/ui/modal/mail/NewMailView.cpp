/*
 * Builds the form for a new letter or a reply, checks what the player typed and passes it to the
 * presenter. setMessageInfo() comes before init(), because the recipient and the answered subject
 * decide which fields exist and under which keys they are drafted. An empty _playerKey means the
 * alliance. Sending ends in onClose(), which calls forget() on the fields before the window goes.
 */
#include "ui/modal/mail/NewMailView.h"

#include "enum/ToastEnum.h"
#include "model/player/CurrentUser.h"
#include "platform/Stage.h"
#include "util/PlayerText.h"
#include "util/StringUtil.h"

namespace {

bool isBlank(const std::string& text) {
    return StringUtil::trim(text).empty();
}

}  // namespace

void NewMailView::setMessageInfo(const std::string& name, const std::string& playerKey, const std::string& subject) {
    _name = name;
    _playerKey = playerKey;
    _answeredSubject = subject;
}

void NewMailView::init() {
    // Set before the fields are built, since draftKey() uses it; send() later compares it with the
    // current alliance.
    _alliance = currentUser().alliance;
    dialog("MailNewMessageWindowBGBMD", "CodeString.Mail.NewMessage");
    label(Look::H3.left(), {20, 50, 440, 32})->setPlain(_name);
    addSubject();
    _body = input({20, 128, 440, 182}, "CodeString.Mail.Body", PlayerText::MAIL_BODY, "letter to " + draftKey());
    button("MailReplyBtn", {340, 322, 0, 0}, "CodeString.Mail.Send", [this] { send(); });
    _body->onEnter = [this] { send(); };
    if (_subject)
        _subject->onEnter = [this] {  // first leads on to the text
            const bool goesOn = !isBlank(_subject->text()) && isBlank(_body->text());
            goesOn ? stage().setFocus(_body->field()) : send();
        };
    // A reply has no subject field, so it starts in the text, as does a letter whose subject is
    // already filled.
    stage().setFocus((_subject && _subject->text().empty() ? _subject : _body)->field());
}

std::string NewMailView::draftKey() const {
    return (_playerKey.empty() ? _alliance : _playerKey) + " " + _answeredSubject;
}

void NewMailView::addSubject() {
    constexpr Rectangle BOX{20, 86, 440, 32};
    if (_answeredSubject.empty()) {
        _subject = input(BOX, "CodeString.Mail.Subject", PlayerText::MAIL_SUBJECT, "subject to " + draftKey());
        return;
    }
    _replySubject = label(Look::H4.left(), BOX);
    // A subject that already contains "RE:" is taken as it is, so that the reply text isn't
    // wrapped around it again. send() reads the subject back from this label.
    if (_answeredSubject.find("RE:") == _answeredSubject.npos)
        _replySubject->setKey("CodeString.Mail.ReplyText", {{"[[String.Subject]]", _answeredSubject}});
    else
        _replySubject->setPlain(_answeredSubject);
}

// If the subject or the text is missing, says so and moves the focus there instead of sending the letter.
void NewMailView::send() {
    const std::string subject = _subject ? _subject->text() : _replySubject->text(), body = _body->text();
    if (isBlank(subject) || isBlank(body)) {
        stage().setFocus((_subject && isBlank(subject) ? _subject : _body)->field());
        return showToast(ToastEnum::WRONG, nullptr, {"CodeString.Mail.Incomplete"});
    }
    // The presenter isn't told which alliance is meant, so a letter begun in one alliance must not
    // go out after a change to another.
    if (_playerKey.empty() && currentUser().alliance != _alliance)
        return showToast(ToastEnum::WRONG, nullptr, {"CodeString.Toast.AllianceRemoved"});
    if (_playerKey.empty())
        _presenter->sendAllianceMailMessage(subject, body);
    else
        _presenter->sendMailMessage(_playerKey, subject, body);
    onClose();
}

void NewMailView::onClose() {
    for (const auto& field : {_subject, _body})
        if (field) field->forget();
    destroy();
}
