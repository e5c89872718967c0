/*
 * Lets the player confirm or drop an attack. `entity` must be set before the attack button is
 * pressed.
 */
#include "ui/alert/DropBubbleView.h"

void DropBubbleView::init() {
    question("CodeString.BubbleDropView.Title", "CodeString.BubbleDropView.Body",
             {{"CodeString.BubbleDropView.Attack", [this] { _presenter->attackEntity(*entity, true, fleet.get()); },
               ButtonEnum::RED_A},
              {"CodeString.BubbleDropView.Retreat"}});
}
