#pragma once
#include "presenter/shared/IBookmarkPresenter.h"
#include "ui/hud/Hud.h"

// The places that the player has marked: the view or his fleet goes there.
class BookmarksView : public PresentedView<IBookmarkPresenter> {
public:
    static constexpr int MOST = 35;

private:
    void init() override;
    void refresh();
    std::shared_ptr<Widget> row(const std::shared_ptr<BookmarkVO>& bookmark);
    void rename(BookmarkVO& seen, InputField& name);
    void askToDelete(const std::shared_ptr<BookmarkVO>& seen);

    std::string _fleet;  // that was selected when he opened it
    std::shared_ptr<ScrollList> _list;
    std::shared_ptr<Label> _empty, _total;
};
