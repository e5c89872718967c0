#include "ui/Screens.h"

#include "pavrel/View.h"

// The screens that are called by name, a line each: views.name<StoreView>("com.ui.modal.store.StoreView");
void nameScreens(ViewController&) {}
