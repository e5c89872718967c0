/*
 * Runs the drawing an order names, found in one table that the first call merges from five
 * families and later calls reuse.
 */
#include "pack/kit/Skins.h"

#include <stdexcept>

void drawSkin(Canvas& canvas, const PictureOrder& order) {
    static const Drawings all = [] {
        Drawings drawings;
        // merge keeps an entry that is already there, so the earlier family wins a shared name.
        for (auto family : {buttonDrawings, panelDrawings, windowDrawings, markDrawings, thingDrawings})
            drawings.merge(family());
        return drawings;
    }();
    auto found = all.find(order.drawing);
    if (found == all.end()) throw std::invalid_argument(order.name + " asks for an unknown drawing: " + order.drawing);
    found->second(canvas, order);
}
