/*
 * Shows one letter with buttons to answer or remove it. setMail() has to run before init(), which
 * reads the letter while it builds the window. refresh() then fills in the sender, subject, text
 * and portrait, either directly or when the presenter reports that the requested details have
 * arrived.
 */
#include "ui/modal/mail/MailView.h"

#include "model/asset/AssetModel.h"
#include "model/mail/MailVO.h"
#include "ui/modal/mail/NewMailView.h"

void MailView::setMail(std::shared_ptr<MailVO> mail, Remove remove) {
    _mail = std::move(mail);
    _remove = std::move(remove);
}

void MailView::init() {
    dialog("MailWindowMessageBMD", "CodeString.Mail.Message");
    button("MailBackArrowBtn", {20, 54, 0, 0}, "", [this] { destroy(); });
    button("MailTrashBtn", {668, 54, 0, 0}, "", [this] {
        _remove(_mail->key);
        destroy();
    });
    _portrait = portrait({20, 96, 84, 84}, "");
    _subject = label(Look::H2.left(), {118, 96, 582, 84});
    image("MailMessageRowBMD", {20, 190, 680, 230});
    _body = addChild(make<TextArea>(Look::BODY.of(16), Rectangle{32, 198, 660, 214}));
    _replies = {button("MailReplyIcon", {628, 54, 0, 0}, "", [this] { answer(); }),
                button("MailReplyBtn", {580, 432, 0, 0}, "CodeString.Mail.Reply", [this] { answer(); })};
    // Listens before asking, so that the answer can't come too early to be heard.
    _presenter->addOnMailDetailUpdatedListener(on<&MailView::refresh>(this));
    if (!_mail->hasDetails) _presenter->getMailDetails(_mail->key);
    refresh();
}

void MailView::refresh() {
    // Runs ahead of the check for details: a letter without a sender's key has nobody to answer,
    // so both reply buttons are hidden at once.
    for (auto& reply : _replies) reply->setVisible(!_mail->senderKey.empty());
    if (!_mail->hasDetails) return;
    _title->setPlain(_mail->sender);
    _subject->setPlain(_mail->subject);
    _body->setPlain(_mail->body);
    auto race = AssetModel::instance().getEntityData(_mail->sendersRace);
    _portrait->load(race ? race->smallImage : "");
}

void MailView::answer() {
    showView<NewMailView>([&](auto& view) { view.setMessageInfo(_mail->sender, _mail->senderKey, _mail->subject); });
}
