/*
 * Checks that the platform given to init() sets the densities, while the width in pixels stays
 * that of the 200 by 100 stage that Display opens.
 */
#include <doctest/doctest.h>

#include "pavrel/DeviceMetrics.h"
#include "tests/platform/Display.h"

TEST_CASE("the measures of the screen") {
    Display display;
    DeviceMetrics::init(PlatformEnum::BROWSER);
    CHECK(DeviceMetrics::toString() == "DeviceMetrics{platform=Browser, densityDPI=240, dpi=240, density=1}");
    CHECK(DeviceMetrics::WIDTH_PIXELS() == 200);
    DeviceMetrics::init(PlatformEnum::MOBILE);
    CHECK(DeviceMetrics::DENSITY_DPI == DeviceMetrics::DENSITY_LOW);  // 96 dots an inch
    CHECK(DeviceMetrics::WIDTH_PIXELS() == 200);
}
