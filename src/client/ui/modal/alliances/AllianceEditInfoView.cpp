/*
 * Lets the player edit a text and hands the result to `callback`, from the button or on Enter.
 * What has been typed is kept as a draft until onClose() forgets it.
 */
#include "ui/modal/alliances/AllianceEditInfoView.h"

#include "enum/server/AllianceRankEnum.h"
#include "model/player/CurrentUser.h"
#include "platform/Stage.h"

void AllianceEditInfoView::init() {
    constexpr double WIDTH = 480, HEIGHT = 320, MARGIN = 24, BUTTON = 160;
    dialog("WindowContextMenuBMD", titleText, WIDTH, HEIGHT);
    // The purpose joins title and alliance, so that drafts of different texts or alliances don't
    // mix.
    _text = input({MARGIN, 60, WIDTH - 2 * MARGIN, 190}, "CodeString.Shared.EnterText", maxChars,
                  titleText + " of " + currentUser().alliance);
    _text->setText(bodyText);
    _text->onEnter = [this] { accept(); };
    button(ButtonEnum::BLUE_A, {(WIDTH - BUTTON) / 2, 264, BUTTON, 34}, "CodeString.Shared.Accept",
           [this] { accept(); });
    stage().setFocus(_text->field());
}

void AllianceEditInfoView::accept() {
    const std::string text = _text->text();
    // An unchanged text isn't sent, and the window stays open. An empty one passes if it was empty
    // before.
    if (!bodyText.empty() && text == bodyText) return;
    callback(text);
    // An officer who has been demoted or dismissed meanwhile can't save his text. He keeps it, to copy it.
    if (currentUser().allianceRank >= AllianceRankEnum::OFFICER) onClose();
}

void AllianceEditInfoView::onClose() {
    _text->forget();
    destroy();
}
