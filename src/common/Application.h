#pragma once
#include <limits>
#include <string>

#include "base/PerClient.h"
#include "base/Signal.h"

// Global settings and states of the running client: application->STATE. They return to these initial values when the
// client restarts.
struct Application {
    // Where the client runs. The host page and the login use these numbers.
    enum PlayPlatform : int {
        NETWORK_UNKNOWN = -1,
        NETWORK_FACEBOOK = 0,
        NETWORK_PELGO = 1,
        NETWORK_YAHOO = 12,
        NETWORK_KONGREGATE = 36,
        NETWORK_STEAM = 48,
        NETWORK_DEV = 49,
        NETWORK_GOOGLEAPP = 51,
        NETWORK_XSOLLA = 53,
        NETWORK_GUEST = 54,
    };

    static constexpr double MIN_SCREEN_X = 1280;
    static constexpr double MIN_SCREEN_Y = 800;

    // Data from the host page and the login.
    PlayPlatform NETWORK = NETWORK_UNKNOWN;
    std::string LOGIN_TOKEN;
    std::string LANGUAGE;
    std::string COUNTRY;  // "US"
    std::string PROXY_SERVER;
    int PROXY_PORT = 0;
    std::string ASSET_PATH;       // prefix of all relative URLs
    std::string BATTLE_WEB_PATH;  // where recorded battles are; empty if there are none

    // The types of the last connection event and the last state event that were handled.
    std::string CONNECTION_STATE;
    std::string STATE;

    int AVG_LOAD_TIME = 0;  // speed of the latest downloads, in bytes per millisecond

    bool GPU_ENABLED = false;
    double SCALE = 0.7;  // size of the interface, as a factor
    // Height of the training's dialogue at the lower edge of the stage, which windows leave free; 0 without a dialogue.
    // It is multiplied by SCALE.
    double FOOT = 0;
    std::string HEADING_FONT = "Agency FB";  // the host page may name other fonts
    std::string TEXT_FONT = "Open Sans";

    double batteryLife = std::numeric_limits<double>::quiet_NaN();
    bool isCharging = false;
    void setBatteryStatus(bool isCharging, double batteryLife);
    Signal<bool, double> onBatteryChargeChanged;

    // The text of every uncaught error.
    Signal<const std::string&> onError;
};

extern PerClient<Application> application;
