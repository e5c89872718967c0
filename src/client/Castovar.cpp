/*
 * Brings the client up in a fixed order: console and error keeping first, then the settings of the
 * host page, then the startup event, and the error handler last. The settings go into the global
 * application object, where the startup commands can find them, so readPage() has to run before
 * the dispatch.
 */
#include "Castovar.h"

#include "Application.h"
#include "base/Context.h"
#include "base/Error.h"
#include "base/Log.h"
#include "controller/command/StartupCommands.h"
#include "event/StateEvent.h"
#include "model/asset/AssetModel.h"
#include "platform/DebugConsole.h"
#include "platform/DebugConsoleView.h"
#include "platform/DeviceMetrics.h"
#include "platform/HostPage.h"
#include "platform/Stage.h"
#include "platform/Window.h"
#include "service/ExternalInterfaceAPI.h"
#include "util/TimeLog.h"

namespace {

const Logger theLog("Castovar");

void readPage() {
    Value parameters = hostPage().parameters();
    // Without page parameters the network and login token stay as they were; fonts and paths are
    // still read.
    if (!parameters.is(Value::ABSENT)) {
        const Value& platform = parameters["play-platform"];
        // The platform may come as a number or as a text: text() covers both for the empty check,
        // and integer() parses a text.
        application->NETWORK =
            platform.text().empty() ? Application::NETWORK_XSOLLA : Application::PlayPlatform(platform.integer());
        application->LOGIN_TOKEN = parameters["login-token"].text();
        ExternalInterfaceAPI::setPlayPlatform(application->NETWORK);
        ExternalInterfaceAPI::submitKongregateStat("initialized", 1);
    }
    application->HEADING_FONT = ExternalInterfaceAPI::getFont(0);
    application->TEXT_FONT = ExternalInterfaceAPI::getFont(1);
    application->BATTLE_WEB_PATH = ExternalInterfaceAPI::getBattleWebPath();
    ExternalInterfaceAPI::init();
}

void showConsole() {
    constexpr const char* KEY = "§";
    stage().addChild(
        make<DebugConsoleView>(KEY, ExternalInterfaceAPI::getMainFont(), ExternalInterfaceAPI::getTraceFont()));
}

void showIcon() {
    AssetModel::instance().getFromCache("assets/Faction_Castovar_MD.png", [](const LoadedFile& file) {
        // The window is looked up when the callback runs. Without a window or a bitmap the icon
        // stays unchanged.
        if (Window* window = Window::current(); window && file.bitmap) window->setIcon(*file.bitmap);
    });
}

}  // namespace

void startCastovar(Context& context) {
    debugConsole();  // created first, so that it receives the whole log
    showConsole();
    takeErrors(nullptr);  // errors are kept until GameController can show them
    TimeLog::endTimeLog(TimeLogEnum::GAME_INITIALIZED);
    TimeLog::startTimeLog(TimeLogEnum::GAME_LOAD);
    readPage();
    ExternalInterfaceAPI::logConsole("Castovar Starts");
    DeviceMetrics::init(PlatformEnum::BROWSER);
    theLog.debug("{}", DeviceMetrics::toString());

    // Both commands must be mapped before the event is dispatched below, or it would start
    // nothing.
    context.events.map<StateEvent, StartupCoreCommand>(StateEvent::STARTUP_COMPLETE);
    context.events.map<StateEvent, StartupCommand>(StateEvent::STARTUP_COMPLETE);
    context.events.dispatch(StateEvent(StateEvent::STARTUP_COMPLETE));
    showIcon();
    takeErrors([](const std::string& text) { application->onError.dispatch(text); });
}
