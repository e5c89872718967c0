/*
 * Derives the client's density and screen size from the platform's name and the stage. init() must
 * run after the stage exists and before the values are used; until then, they hold their defaults.
 * Later changes of the window's size show only in WIDTH_PIXELS() and HEIGHT_PIXELS(), and not on
 * MOBILE.
 */
#include "platform/DeviceMetrics.h"

#include <algorithm>

#include "base/Numbers.h"
#include "platform/Stage.h"

void DeviceMetrics::init(const std::string& platform) {
    PLATFORM = platform;
    DPI = platform == PlatformEnum::BROWSER ? DENSITY_DEFAULT : toInt(stage().screenDpi());
    DENSITY_DPI = DENSITY_XXHIGH;
    // Goes from large to small, so the smallest bucket that isn't below DPI wins: 200 gives 240,
    // and anything above 320 keeps 480.
    for (int bucket : {DENSITY_XHIGH, DENSITY_HIGH, DENSITY_MEDIUM, DENSITY_LOW})
        if (DPI <= bucket) DENSITY_DPI = bucket;
    DENSITY = SCALED_DENSITY = double(DPI) / DENSITY_DEFAULT;

    Point screen = stage().fullScreenSize();  // a window can span more than one screen
    screen = {std::max(screen.x, stage().width()), std::max(screen.y, stage().height())};
    // Always landscape on MOBILE: 1080 x 1920 becomes 1920 x 1080.
    if (platform == PlatformEnum::MOBILE) screen = {std::max(screen.x, screen.y), std::min(screen.x, screen.y)};
    MAX_WIDTH_PIXELS = toInt(screen.x);
    MAX_HEIGHT_PIXELS = toInt(screen.y);
    MAX_WIDTH_INCHES = toInt(screen.x / DPI);
    MAX_HEIGHT_INCHES = toInt(screen.y / DPI);
}

double DeviceMetrics::WIDTH_PIXELS() {
    return PLATFORM == PlatformEnum::MOBILE ? MAX_WIDTH_PIXELS : stage().width();
}

double DeviceMetrics::HEIGHT_PIXELS() {
    return PLATFORM == PlatformEnum::MOBILE ? MAX_HEIGHT_PIXELS : stage().height();
}

std::string DeviceMetrics::toString() {
    return "DeviceMetrics{platform=" + PLATFORM + ", densityDPI=" + numberText(DENSITY_DPI) +
           ", dpi=" + numberText(DPI) + ", density=" + numberText(DENSITY) + "}";
}
