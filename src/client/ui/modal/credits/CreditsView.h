#pragma once
#include "base/Value.h"
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

struct LoadedFile;

// The names of the people who made the game, page by page. Closes itself after the last page.
class CreditsView : public PresentedView<IUIPresenter> {
private:
    void init() override;
    void begin(const LoadedFile& file);
    void next();
    void scroll(double seconds);
    void fade(double seconds);

    Value::List _entries;
    std::size_t _shown = 0;
    std::shared_ptr<Label> _heading, _names;
};
