#pragma once
#include "service/server/IServerData.h"

// A line that the battle server wants drawn to see what it thinks.
struct DebugLineData : IServerData {
    int id = 0;
    double startX = 0;
    double startY = 0;
    double endX = 0;
    double endY = 0;
    int startColor = 0;  // 0xRRGGBB
    int endColor = 0;
    std::string relativeToKey;

    void fields(Fields& f) override;
};
