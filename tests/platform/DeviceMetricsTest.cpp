/*
 * Checks that the platform given to init() decides the densities, and that the width in pixels
 * comes from the open Display.
 */
#include <doctest/doctest.h>

#include "platform/DeviceMetrics.h"
#include "tests/platform/Display.h"

TEST_CASE("device metrics: density and sizes depend on the platform") {
    Display display;
    DeviceMetrics::init(PlatformEnum::BROWSER);
    CHECK(DeviceMetrics::toString() == "DeviceMetrics{platform=Browser, densityDPI=240, dpi=240, density=1}");
    CHECK(DeviceMetrics::WIDTH_PIXELS() == 200);
    // 200 pixels at 240 dots an inch are about 0.83 inches.
    CHECK(DeviceMetrics::WIDTH_INCHES() == doctest::Approx(200 / 240.0));
    DeviceMetrics::init(PlatformEnum::MOBILE);
    CHECK(DeviceMetrics::DENSITY_DPI == DeviceMetrics::DENSITY_LOW);  // 96 dots per inch
    CHECK(DeviceMetrics::MAX_WIDTH_INCHES == 2);
    CHECK(DeviceMetrics::WIDTH_PIXELS() == 200);
}
