#pragma once
#include "base/Event.h"

// Requests a change to another sector, with the view centred on a fleet or a point. A fleet's own sector counts rather
// than `sector`. Without either, the sector is the one that was shown last, or that of the current base.
class SectorEvent : public Event {
public:
    static constexpr const char* CHANGE_SECTOR = "ChangeSector";

    explicit SectorEvent(std::string_view type, std::string_view sector = "", std::string_view focusFleetID = "",
                         int focusX = 0, int focusY = 0)
        : Event(type), sector(sector), focusFleetID(focusFleetID), focusX(focusX), focusY(focusY) {}

    std::string sector;
    std::string focusFleetID;
    int focusX;
    int focusY;
    bool toMission = false;  // centre on the current mission's place instead of a point
};
