/*
 * Shows the questions of one category at a time, where a clicked question unfolds to reveal its
 * answer. init() gathers the categories that the topics name, sorts them and opens the first;
 * choose() then replaces the whole list with the topics of one category. toggle() notes in _open
 * which topic comes next and folds up the former one, and openNext() unfolds whatever _open holds
 * by then. While a topic slides, layOut() keeps moving the others and resizing the scroll area to
 * match.
 */
#include "ui/modal/faq/FAQView.h"

#include <algorithm>

#include "base/Letters.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Image.h"
#include "platform/Tween.h"
#include "service/language/Localization.h"
#include "ui/kit/AccordianComponent.h"
#include "ui/kit/UIFactory.h"

namespace {

constexpr Rectangle PANEL{190, 64, 546, 454};
constexpr double HEAD = 30, VISIBLE = PANEL.height - HEAD - 8, WIDTH = 522, FOLDED = 43;

std::shared_ptr<AssetVO> categoryOf(const IPrototype& topic) {
    return AssetModel::instance().getEntityData(topic.getUnsafeValue("filterCategory").text());
}

std::string questionOf(const IPrototype& topic) {
    return lowerCase(Localization::getString(assetOf(topic).visibleName));
}

}  // namespace

// A question, and the answer beneath it when it is open.
class FAQView::Topic : public Widget {
public:
    Topic(const AssetVO& asset, Action clicked) : _back(image(PanelEnum::FAQ_SUBJECT_BG, {0, 0, WIDTH, FOLDED})) {
        constexpr double ARROW = 496, TEXT = 478;
        label(Look::TITLE.of(20), {13, 6, ARROW - 19, 32}, asset.visibleName);
        _arrow = image("BtnFAQDownArrowUpBMD", {ARROW, 16, 0, 0});
        // The text is laid out at its fixed width first, and its measured height then gives the
        // label's height and _full. With a label 100 high, _full is 40 + 100 + 10 = 150.
        _answer = label(Look::BODY.of(13).in(Look::BRIGHT), {15, 40, TEXT, 1000}, asset.descriptionText);
        _answer->setHeight(_answer->textHeight() + 2 * TextField::GUTTER);
        _full = _answer->y() + _answer->height() + 10;
        lay(FOLDED);
        clickable(std::move(clicked));
    }
    double shown() const { return _shown; }
    // `laid` is called in each frame, `done` at the end
    void fold(Action laid, Action done) {
        _arrow->setBitmap(UIFactory::getBitmapData("BtnFAQDownArrowUpBMD"));
        slideTo(FOLDED, 0.3, easeIn, std::move(laid), std::move(done));
    }
    void unfold(Action laid, Action done) {
        _arrow->setBitmap(UIFactory::getBitmapData("BtnFAQUpArrowUpBMD"));
        slideTo(_full, 0.4, easeOut, std::move(laid), std::move(done));
    }

private:
    // Starts from the present height, so a click in mid-slide turns the topic round where it is.
    // The former tween is stopped first, or both would set the height.
    void slideTo(double height, double seconds, Ease ease, Action laid, Action done) {
        auto step = [this, laid = std::move(laid)](double now) {
            // This must come before laid(), because layOut() reads the height through shown().
            lay(now);
            laid();
        };
        Tween::stop(*this);
        Tween::number(*this, seconds, _shown, height, step, std::move(done), ease);
    }
    // The scroll rectangle cuts off the part of the answer that lies below the present height.
    void lay(double height) {
        _shown = std::round(height);
        _answer->setVisible(_shown > FOLDED);
        _back->setGridSize(WIDTH, _shown);
        setScrollRect(Rectangle{0, 0, WIDTH, _shown + 1});
    }

    const std::shared_ptr<Image> _back;
    std::shared_ptr<Image> _arrow;
    std::shared_ptr<Label> _answer;
    double _full = 0, _shown = 0;
};

void FAQView::init() {
    window("CodeString.FAQView.Title", 736, 486);
    image("AskRerudaBMD", {26, 52, 0, 0});
    std::vector<std::shared_ptr<AssetVO>> categories;
    for (const auto& topic : PrototypeModel::instance().getFAQEntryPrototypes())
        if (auto category = categoryOf(*topic); category && !std::ranges::count(categories, category))
            categories.push_back(category);
    std::ranges::stable_sort(categories, {}, &AssetVO::sort);
    std::vector<AccordianComponent::Group> groups;
    // The group's id is the asset's type. choose() compares it with each topic's filterCategory,
    // so the two texts must agree.
    for (auto& category : categories) groups.push_back({{category->type, category->visibleName}, {}});
    auto list = addChild(
        make<AccordianComponent>(Rectangle{26, 190, 151, 30}, groups, [this](auto& group, auto&) { choose(group); }));
    auto panel = this->panel(PANEL, "");
    _category = panel->label(Look::H3.left().of(18), {10, -26, PANEL.width - 20, 26});
    _area = panel->addChild(make<ScrollArea>(Rectangle{6, 4, PANEL.width - 8, VISIBLE}, FOLDED));
    if (groups.empty()) return;
    list->show(groups[0].id, "");
    choose(groups[0].id);
}

void FAQView::choose(const std::string& category) {
    _category->setKey(AssetModel::instance().getEntityData(category)->visibleName);
    PrototypeList topics;
    std::ranges::copy_if(PrototypeModel::instance().getFAQEntryPrototypes(), std::back_inserter(topics),
                         [&](auto& topic) { return topic->getUnsafeValue("filterCategory").text() == category; });
    // Topics with the same sort number are ordered by their question, without regard to case.
    std::ranges::stable_sort(
        topics, {}, [](auto& topic) { return std::pair(topic->getUnsafeValue("sort").integer(), questionOf(*topic)); });
    // _open doesn't own its topic, so it is cleared before the topics are released.
    _open = nullptr;
    _topics.clear();
    _area->content().removeChildren();
    for (auto& topic : topics) {
        const std::size_t number = _topics.size();
        _topics.push_back(
            _area->content().addChild(make<Topic>(assetOf(*topic), [this, number] { toggle(*_topics[number]); })));
    }
    layOut();
    _area->scrollTo(0);
}

// The open topic folds up before the clicked one unfolds.
void FAQView::toggle(Topic& topic) {
    // With A open, a click on B stores B and folds A; a click on A itself stores null, so nothing
    // unfolds afterwards.
    Topic* open = std::exchange(_open, _open == &topic ? nullptr : &topic);
    if (!open) return openNext();
    open->fold([this] { layOut(); }, [this] { openNext(); });
}

void FAQView::openNext() {
    if (!_open) return;
    _open->unfold([this] { layOut(); },
                  [this] {
                      // _open may have changed since the slide began. A topic at 300 that is 200
                      // high ends at 500, beyond the visible 416, so the area scrolls to 500 - 416
                      // + 3 = 87.
                      const double end = _open ? _open->y() + _open->shown() : 0;
                      if (end > VISIBLE) _area->scrollTo(end - VISIBLE + 3);
                  });
}

// Stacks the topics by their present heights. Three folded ones stand at 1, 49 and 97, and the
// area becomes 140 high.
void FAQView::layOut() {
    constexpr double GAP = 5;
    double y = 1;
    for (auto& topic : _topics) {
        topic->setY(y);
        y += topic->shown() + GAP;
    }
    _area->setHeight(y - GAP);
}
