/*
 * Stores a battery report in the fields first and only then signals it, so that listeners can
 * already read both.
 */
#include "Application.h"

#include "base/Log.h"

PerClient<Application> application;

namespace {
const Logger theLog("Application");
}

void Application::setBatteryStatus(bool charging, double life) {
    isCharging = charging;
    batteryLife = life;
    onBatteryChargeChanged.dispatch(charging, life);
    theLog.info("Battery status changed: isCharging = {}, batteryLife = {}.", charging, life);
}
