#pragma once
#include "presenter/shared/IBookmarkPresenter.h"
#include "ui/hud/Hud.h"

// The list of the player's bookmarks. Buttons move the view or the selected fleet to the bookmarked place.
class BookmarksView : public PresentedView<IBookmarkPresenter> {
public:
    static constexpr int MOST = 35;

private:
    void init() override;
    void refresh();
    std::shared_ptr<Widget> row(const std::shared_ptr<BookmarkVO>& bookmark);
    void rename(BookmarkVO& seen, InputField& name);
    void askToDelete(const std::shared_ptr<BookmarkVO>& seen);

    std::string _fleet;  // id of the fleet that was selected when the list was opened; empty for none
    std::shared_ptr<ScrollList> _list;
    std::shared_ptr<Label> _empty, _total;
};
