#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

struct OfferVO;

// What comes on top of the next purchase of palladium, for a time.
class OfferView : public PresentedView<IUIPresenter> {
public:
    std::shared_ptr<OfferVO> offer;  // before it is shown; by default the player's first one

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
