#include "ui/Screens.h"

#include "pavrel/View.h"
#include "ui/modal/warfront/WarfrontView.h"

// The screens that are called by name, a line each.
void nameScreens(ViewController& views) {
    views.name<WarfrontView>("com.ui.modal.warfront.WarfrontView");
}
