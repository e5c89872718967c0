#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

struct OfferVO;

// A special offer: the items that the player gets on top of his next purchase of palladium, if he buys in time.
class OfferView : public PresentedView<IUIPresenter> {
public:
    std::shared_ptr<OfferVO> offer;  // set it before the window is shown; by default the player's first offer

private:
    void init() override;
    struct Row {
        std::string picture, name, text;
        Label::Tokens tokens = {};
    };
    std::vector<Row> rows(const IPrototype& record) const;
    static std::shared_ptr<Widget> rowOf(const Row& row);
    void tick();

    std::shared_ptr<Label> _left;
};
