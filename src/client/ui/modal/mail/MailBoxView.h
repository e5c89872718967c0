#pragma once
#include <set>

#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// The player's letters, the newest first. A click on a letter opens it. Ticked letters can be deleted together.
class MailBoxView : public PresentedView<IUIPresenter> {
    void init() override;
    void onCounts(unsigned unread, unsigned total, bool fromServer);
    void refresh();
    std::shared_ptr<Widget> row(const std::shared_ptr<MailVO>& mail);
    void open(const std::shared_ptr<MailVO>& mail);
    void tickAll();
    void remove(const std::vector<std::string>& keys);

    std::set<std::string> _ticked;  // keys of the ticked letters
    std::shared_ptr<BitmapButton> _all, _bin;
    std::shared_ptr<Image> _partlyTickedMark;  // mark on _all: some letters are ticked, but not all of them
    std::shared_ptr<Label> _empty;
    std::shared_ptr<ScrollList> _list;
};
