/*
 * Lays out a bullet, the text and, for a requirement that is met, a check mark in one row, once in
 * the constructor.
 */
#include "ui/kit/RequirementLabel.h"

#include <cmath>

#include "platform/Image.h"

RequirementLabel::RequirementLabel(const Rectangle& box, const Requirement& requirement,
                                   std::function<void(const std::string&)> onLink)
    : _onLink(std::move(onLink)) {
    constexpr double INDENT = 14, MARK = 20;
    move(box.x, box.y);
    auto bullet = image("BulletBMD", {});
    bullet->setY(std::round((box.height - bullet->height()) / 2));
    auto text = label(Look::VALUE.left(), {INDENT, 0, box.width - INDENT - MARK, box.height});
    // follow() calls the listener without a check, so links are allowed only if there is one.
    if (_onLink) text->allowLinks();
    text->setMarkup(requirement.toHtml());
    text->link.add(on<&RequirementLabel::follow>(this));
    if (!requirement.isMet) return;
    auto mark = image("CheckMarkBMD", {});
    // Needs the markup set above, as the mark stands 8 units behind the text's actual width.
    mark->move(INDENT + text->textWidth() + 8, std::round((box.height - mark->height()) / 2));
}

void RequirementLabel::follow(const std::string& target) {
    _onLink(target);
}
