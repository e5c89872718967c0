#pragma once
#include <string>

struct PlatformEnum {
    static constexpr const char* BROWSER = "Browser";
    static constexpr const char* MOBILE = "Mobile";
};

// The client's data about the screen. init() sets it each time the client starts.
struct DeviceMetrics {
    static constexpr int DENSITY_LOW = 120;
    static constexpr int DENSITY_MEDIUM = 160;
    static constexpr int DENSITY_HIGH = 240;
    static constexpr int DENSITY_XHIGH = 320;
    static constexpr int DENSITY_XXHIGH = 480;
    static constexpr int DENSITY_DEFAULT = DENSITY_HIGH;

    static void init(const std::string& platform);
    static std::string toString();

    static inline std::string PLATFORM = PlatformEnum::BROWSER;
    // Size of the whole screen, or of the window if that is larger. "Pixels" are units of the stage. Inches are rounded
    // down.
    static inline int MAX_HEIGHT_INCHES = 0;
    static inline int MAX_HEIGHT_PIXELS = 0;
    static inline int MAX_WIDTH_INCHES = 0;
    static inline int MAX_WIDTH_PIXELS = 0;
    static inline double DENSITY = 1;  // DPI / DENSITY_DEFAULT
    static inline int DENSITY_DPI = DENSITY_DEFAULT;
    static inline int DPI = DENSITY_DEFAULT;
    static inline double SCALED_DENSITY = 1;

    // Present size of the stage, in its units; on MOBILE that of the whole screen.
    static double WIDTH_PIXELS();
    static double HEIGHT_PIXELS();
    static double WIDTH_INCHES() { return WIDTH_PIXELS() / DPI; }
    static double HEIGHT_INCHES() { return HEIGHT_PIXELS() / DPI; }
};
