#pragma once
#include <limits>
#include <string>

#include "base/PerClient.h"
#include "base/Signal.h"

// The settings of the running client that every part reads: application->STATE. They are back at these values when the
// client starts again.
struct Application {
    static constexpr int NETWORK_UNKNOWN = -1;
    static constexpr int NETWORK_FACEBOOK = 0;
    static constexpr int NETWORK_PELGO = 1;
    static constexpr int NETWORK_YAHOO = 12;
    static constexpr int NETWORK_KONGREGATE = 36;
    static constexpr int NETWORK_STEAM = 48;
    static constexpr int NETWORK_DEV = 49;
    static constexpr int NETWORK_GOOGLEAPP = 51;
    static constexpr int NETWORK_XSOLLA = 53;
    static constexpr int NETWORK_GUEST = 54;

    static constexpr double MIN_SCREEN_X = 1280;
    static constexpr double MIN_SCREEN_Y = 800;

    // The play platform, and what the page and the login say of the player.
    int NETWORK = NETWORK_UNKNOWN;
    std::string LOGIN_TOKEN;
    std::string LANGUAGE;
    std::string COUNTRY;  // "US"
    std::string PROXY_SERVER;
    int PROXY_PORT = 0;
    std::string ASSET_PATH;       // put before every relative address
    std::string BATTLE_WEB_PATH;  // empty: no recorded battles

    // The types of the last connection event and the last state event that were handled.
    std::string CONNECTION_STATE;
    std::string STATE;

    int AVG_LOAD_TIME = 0;  // of the last loads: bytes a millisecond

    bool GPU_ENABLED = false;
    double SCALE = 0.7;                      // of the interface
    double FOOT = 0;                         // of the screen, times SCALE: windows leave it to whoever speaks there
    std::string HEADING_FONT = "Agency FB";  // the page may name others
    std::string TEXT_FONT = "Open Sans";

    double batteryLife = std::numeric_limits<double>::quiet_NaN();
    bool isCharging = false;
    void setBatteryStatus(bool isCharging, double batteryLife);
    Signal<bool, double> onBatteryChargeChanged;

    // The text of every error that nobody caught.
    Signal<const std::string&> onError;
};

extern PerClient<Application> application;
