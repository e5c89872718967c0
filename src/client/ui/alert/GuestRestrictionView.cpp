/*
 * Builds a dialog with two ways out: continuing closes it, registering is left to the page.
 */
#include "ui/alert/GuestRestrictionView.h"

#include "service/ExternalInterfaceAPI.h"

void GuestRestrictionView::init() {
    dialog("WindowContextMenuBMD", "CodeString.GuestRestriction.Title");
    auto info = label(Look::BODY.of(14), {30, 64, 360, 90}, "CodeString.GuestRestriction.Info");
    button(ButtonEnum::BLUE_A, {30, 160, 175, 36}, "CodeString.GuestRestriction.ContinueBtn", [this] { destroy(); });
    button(ButtonEnum::GREEN_A, {215, 160, 175, 36}, "CodeString.GuestRestriction.RegisterBtn", [info] {
        // If the page can't register the guest, the dialog stays open and its text says so.
        if (!ExternalInterfaceAPI::registerGuest()) info->setKey("CodeString.GuestRestriction.NotHere");
    });
}
