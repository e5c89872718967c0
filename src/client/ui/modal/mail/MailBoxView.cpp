/*
 * Lists the player's letters and keeps the ticked ones as keys in _ticked, apart from the rows,
 * which are rebuilt on each refresh. Every change, whether from the server, a tick, opening or
 * deleting, ends in refresh(), which derives the rows, the upper checkbox and the bin from the
 * presenter's mail and _ticked. Opening a letter shows a MailView that can delete it through a
 * callback to remove().
 */
#include "ui/modal/mail/MailBoxView.h"

#include <algorithm>

#include "model/mail/MailVO.h"
#include "platform/Image.h"
#include "ui/modal/mail/MailView.h"
#include "util/StringUtil.h"

namespace {

// A row that lights up under the pointer.
class MailRow : public Widget {
public:
    MailRow() : _background(image("MailMessageBlueRowBMD", {})), _shine(image("MailTabRollOverBMD", {})) {
        rollOver.add(on<&MailRow::over>(this));
        rollOut.add(on<&MailRow::out>(this));
        // The shine starts hidden, as no rollOut comes before the first rollOver.
        out();
    }
    void dim() { _background->setTint(0x808080); }

private:
    void over() { _shine->setVisible(true); }
    void out() { _shine->setVisible(false); }

    const std::shared_ptr<Image> _background, _shine;
};

}  // namespace

void MailBoxView::init() {
    dialog("MailWindowMessageBMD", "CodeString.Mail.Mailbox");
    image("MailWindowMainBMD", {15, 96, 690, 366});
    _all = button(ButtonEnum::CHECKBOX, {36, 65, 0, 0}, "", [this] { tickAll(); });
    _partlyTickedMark = _all->image("CheckboxBtnDeselectBMD", {});
    // The keys are copied into a new vector, because remove() erases from _ticked while it goes
    // through them.
    _bin = button("MailTrashBtn", {668, 56, 0, 0}, "", [this] { remove({_ticked.begin(), _ticked.end()}); });
    _empty = label(Look::H4.of(24), {15, 96, 690, 366}, "CodeString.Mail.NoMail");
    _list = addChild(make<ScrollList>(Rectangle{24, 111, 674, 336}, 48));
    _presenter->addOnMailHeadersUpdatedListener(on<&MailBoxView::refresh>(this));
    _presenter->addMailCountUpdateListener(on<&MailBoxView::onCounts>(this));
    _presenter->sendGetMailboxMessage();
    // Shows the letters that the presenter already has, without waiting for the answer to the
    // request.
    refresh();
}

void MailBoxView::onCounts(unsigned, unsigned, bool fromServer) {
    // Other count updates cause no request to the server.
    if (fromServer) _presenter->sendGetMailboxMessage();
}

void MailBoxView::refresh() {
    auto mails = _presenter->mail();
    std::ranges::stable_sort(mails, std::greater(), &MailVO::timeSent);
    // Counts the letters present and not the size of _ticked, which may still hold keys of letters
    // that have gone. With 2 of 3 ticked, the mark for a partial choice and the bin appear; with 3
    // of 3, the box itself is selected. With no letters the count is 0, so neither applies.
    const auto ticked =
        std::size_t(std::ranges::count_if(mails, [&](auto& mail) { return _ticked.contains(mail->key); }));
    _all->setSelected(ticked && ticked == mails.size());
    _partlyTickedMark->setVisible(ticked && ticked < mails.size());
    _empty->setVisible(mails.empty());
    _all->setVisible(!mails.empty());
    _bin->setVisible(ticked > 0);
    _list->show(int(mails.size()), [=, this](int i) { return row(mails[std::size_t(i)]); });
}

std::shared_ptr<Widget> MailBoxView::row(const std::shared_ptr<MailVO>& mail) {
    constexpr std::uint32_t NEW = 0xF0F0F0, READ = 0xBFBFBF;
    constexpr double HEIGHT = 44;
    auto row = make<MailRow>();
    if (mail->isRead) row->dim();
    row->clickable([=, this] { open(mail); });
    auto box = row->button(ButtonEnum::CHECKBOX, {12, 13, 0, 0}, "", [=, this] {
        // insert() reports false if the key was already there; the click then removes the tick.
        if (!_ticked.insert(mail->key).second) _ticked.erase(mail->key);
        refresh();
    });
    box->setSelected(_ticked.contains(mail->key));
    // tells the boxes apart: if a letter goes, a second click in the same place doesn't tick the next one
    box->name = mail->key;
    const Look look = Look::H4.left().in(mail->isRead ? READ : NEW);
    row->label(look, {44, 0, 180, HEIGHT})->setPlain(mail->sender);
    row->label(look, {234, 0, 268, HEIGHT})->setPlain(mail->subject);
    row->label(look.right().of(15), {508, 0, 140, HEIGHT})->setPlain(StringUtil::dateAndTime(mail->timeSent));
    return row;
}

void MailBoxView::open(const std::shared_ptr<MailVO>& mail) {
    _presenter->mailRead(mail->key);
    refresh();
    // The letter's window can still be open when this one is gone, so its callback is bound to the
    // life of this view.
    showView<MailView>(
        [&](auto& view) { view.setMail(mail, whileAlive(this, [this](const std::string& key) { remove({key}); })); });
}

void MailBoxView::tickAll() {
    // Reads the state that the last refresh() left. If some or all letters are ticked, the click
    // clears every tick; if none is, it ticks them all.
    const bool none = !_all->selected() && !_partlyTickedMark->visible();
    _ticked.clear();
    if (none)
        for (auto& mail : _presenter->mail()) _ticked.insert(mail->key);
    refresh();
}

void MailBoxView::remove(const std::vector<std::string>& keys) {
    _presenter->deleteMail(keys);
    // Removes the ticks along with the letters. A key that wasn't ticked, as may happen when a
    // letter is deleted from its own window, is simply ignored by erase().
    for (const std::string& key : keys) _ticked.erase(key);
    refresh();
}
