/*
 * Plays the credits from a JSON file, page by page, in a clipped area. next fills the same two
 * labels for each page and starts scroll or fade, whose end calls next again. When no page is
 * left, or the file has none, the window closes.
 */
#include "ui/modal/credits/CreditsView.h"

#include "model/asset/AssetModel.h"
#include "platform/Tween.h"

namespace {

constexpr double WIDTH = 696, HEIGHT = 426;

}  // namespace

void CreditsView::init() {
    window("CodeString.SettingsView.Credits", 722, 475);
    auto area = addChild(make<Widget>(), 24, 66);
    area->setScrollRect(Rectangle{0, 0, WIDTH, HEIGHT});
    _heading = area->label(Look::H1.of(50), {0, HEIGHT, WIDTH, 70});
    _names = area->label(Look::DEFAULT.broken().of(36), {0, HEIGHT, WIDTH, 4000});
    AssetModel::instance().getFromCache("data/Credits.txt",
                                        whileAlive(this, [this](const LoadedFile& file) { begin(file); }));
}

void CreditsView::begin(const LoadedFile& file) {
    if (file.failed) return;
    _entries = file.json["Credits"].list();
    next();
}

void CreditsView::next() {
    if (_shown == _entries.size()) return destroy();
    const Value& entry = _entries[_shown++];
    _heading->setPlain(entry["title"].text());
    _names->setPlain(entry["body"].text());
    // Measured after the text is set, because scroll and fade derive the path and the centre from
    // this height.
    _names->setHeight(_names->textHeight() + 2 * TextField::GUTTER);
    const double seconds = entry["duration"].number();
    entry["type"].text() == "Fade" ? fade(seconds) : scroll(seconds);
}

void CreditsView::scroll(double seconds) {
    constexpr double ABOVE = 66;
    // A page that faded before this one has left both labels invisible.
    _heading->setAlpha(1);
    _names->setAlpha(1);
    // The heading starts at the lower edge, 426, and the names 66 below it. The page ends when the
    // last name has passed the top.
    Tween::number(
        *this, seconds, HEIGHT + ABOVE, -_names->height(),
        [this](double y) {
            _heading->setY(y - ABOVE);
            _names->setY(y);
        },
        [this] { next(); }, easeNone);
}

void CreditsView::fade(double seconds) {
    // Centres both labels as one block: with heights of 70 and 156, y is (426 - 70 - 156) / 2 =
    // 100.
    const double y = (HEIGHT - _heading->height() - _names->height()) / 2;
    _heading->setY(y);
    _names->setY(y + _heading->height());
    auto show = [this](double alpha) {
        _heading->setAlpha(alpha);
        _names->setAlpha(alpha);
    };
    Tween::number(*this, seconds / 2, 0, 1, show,
                  [=, this] { Tween::number(*this, seconds / 2, 1, 0, show, [this] { next(); }); });
}
