#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// For the list of bookmarks.
class IBookmarkPresenter : public ICastovarPresenter {
public:
    virtual void gotoCoords(int x, int y, const std::string& sector) = 0;
    virtual std::string selectedFleet() const = 0;  // empty if it is docked or fights, or if there is none
    virtual void fleetGotoCoords(const std::string& fleet, int x, int y, const std::string& sector) = 0;
    virtual void updateBookmark(const BookmarkVO& bookmark) = 0;
    virtual void deleteBookmark(int index) = 0;
};
