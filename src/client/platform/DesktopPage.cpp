/*
 * Answers the client's calls to its web page from a settings file, a local store and the desktop.
 * call() first handles the functions that act on the program, then looks for a stored value, and
 * only then asks answer() for the one in the settings. language() serves both call() and answer(),
 * so that texts are picked in the language that the client is told. Callbacks are kept per client
 * outside the page object, where the repeated battery check finds them.
 */
#include "platform/DesktopPage.h"

#include <SDL.h>
#include <glib.h>

#include <fstream>
#include <iterator>
#include <map>

#include "base/Error.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "base/PerClient.h"
#include "platform/HttpTransfer.h"
#include "platform/LocalStore.h"
#include "platform/Program.h"

namespace {

const Logger theLog("Page");
constexpr int BAD_PAGE = 3675;
const char* const LANGUAGE = "Castovar.getLocalizationTag";

PerClient<std::map<std::string, HostPage::Function>> callbacks;

LocalStore store() {
    return LocalStore("page");
}

// Checks the outer structure once, when the page is created. Either object may be missing, but one
// of another type is an error.
Value read(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw Error(BAD_PAGE, "The page's settings can't be read: " + path);
    Value settings;
    try {
        settings = Value::parse(std::string(std::istreambuf_iterator<char>(file), {}));
    } catch (const std::exception& error) {
        throw Error(BAD_PAGE, "The page's settings in " + path + " are no JSON: " + error.what());
    }
    auto isMap = [](const Value& value) { return value.is(Value::MAP); };
    auto fits = [&](const Value& value) { return value.is(Value::ABSENT) || isMap(value); };
    if (!isMap(settings) || !fits(settings["parameters"]) || !fits(settings["answers"]))
        throw Error(BAD_PAGE, "The page's settings in " + path + " need \"parameters\" and \"answers\" as objects");
    return settings;
}

// Checks the battery once a minute, and tells the client if its state has changed.
void reportBattery(int lastPercent = -1, bool lastCharging = false) {
    // Stays negative if SDL can't tell the charge.
    int percent = -1;
    SDL_PowerState state = SDL_GetPowerInfo(nullptr, &percent);
    bool charging = state == SDL_POWERSTATE_CHARGING || state == SDL_POWERSTATE_CHARGED;
    // Returning here also ends the checks, as only the last line plans the next one. A computer
    // without a battery is therefore asked just once.
    if (state == SDL_POWERSTATE_UNKNOWN || state == SDL_POWERSTATE_NO_BATTERY || percent < 0) return;
    // The first check has -1 as its last percentage and so always reports. The client gets the
    // charge as a fraction: 57 percent becomes 0.57.
    if (percent != lastPercent || charging != lastCharging)
        (*callbacks)["setBatteryStatus"]({charging, percent / 100.0});
    Loop::after(1min, [percent, charging] { reportBattery(percent, charging); });
}

}  // namespace

HostPage& hostPage() {
    // A page that has been set up elsewhere comes first. The fallback has no settings and is only
    // created when it is needed.
    if (HostPage::current()) return *HostPage::current();
    static DesktopPage page;
    return page;
}

DesktopPage::DesktopPage(const std::string& file) {
    if (!file.empty()) _settings = read(file);
}

Value DesktopPage::call(const std::string& function, const Value::List& arguments) {
    Value first = arguments.empty() ? Value() : arguments[0];
    // The key for storing the guest's id, which is valid only on the server that issued it.
    auto guest = [this] { return "guest of " + _settings["answers"]["Castovar.getLoginHostname"].text(); };

    if (function == "console.log") return {};  // ExternalInterfaceAPI has logged the line already
    if (function == "Castovar.reloadSwf" || function == "Castovar.onRefresh") {
        Program::restart();
        return {};
    }
    if (function == "Castovar.onLogOut") {  // there is no login page to go back to
        Program::quit();
        return {};
    }
    if (function == "vidinjector") {  // plays a trailer
        openLink(first.text());
        return {};
    }
    if (function == "Castovar.saveLocalizationTag") {
        store().set("language", first);
        return {};
    }
    if (function == "Castovar.setGuestUserId") {
        store().set(guest(), first);
        return {};
    }
    Value kept;
    // What the player has chosen or the server has issued comes before the settings. If nothing is
    // stored, the guest's id can still come from the settings' answers below.
    if (function == LANGUAGE || function == "Castovar.getLanguageCode") kept = language(function);
    if (function == "Castovar.getGuestUserId") kept = store().get(guest());
    if (!kept.is(Value::ABSENT)) return kept;

    Value given = answer(function, arguments);
    // For a guest's registration, the answer is the address to open. It is returned only if it
    // could be opened; otherwise the caller gets an absent value.
    if (given.is(Value::ABSENT))  // arguments may be tokens: the log only gets their number
        theLog.info("{} has no answer. Arguments: {}", function, arguments.size());
    else if (function == "Castovar.onRegisterGuest" && !openLink(given.text()))
        return {};
    return given;
}

// The language that the player has chosen, or that of the settings file, or else the first of the desktop's languages
// for which the game has texts.
Value DesktopPage::language(const std::string& function) const {
    const Value& answers = _settings["answers"];
    // The order decides: the stored choice, the answer to the function asked, then the answer for
    // the language tag, which so serves "Castovar.getLanguageCode" as well.
    for (const Value& known : {store().get("language"), answers[function], answers[LANGUAGE]})
        if (!known.is(Value::ABSENT)) return known;
    const Value& spoken = answers["Castovar.getLocalizationFolder"];
    // GLib lists the names by preference, the more exact ones first, and ends with null. With
    // "de_DE" before "de" and an object that only has "de", the result is "de".
    for (const char* const* name = g_get_language_names(); *name && spoken.is(Value::MAP); ++name)
        if (!spoken[*name].is(Value::ABSENT)) return *name;
    return {};
}

Value DesktopPage::answer(const std::string& function, const Value::List& arguments) const {
    const Value& given = _settings["answers"][function];
    if (given.is(Value::LIST) && arguments.size() == 1 && arguments[0].is(Value::NUMBER)) {
        // With two entries, 1 gives the second and 5 an absent value. A negative number becomes a
        // huge index and so is absent, too.
        std::size_t index = std::size_t(arguments[0].integer());
        return index < given.list().size() ? given.list()[index] : Value();
    }
    if (given.is(Value::MAP) && function.starts_with("Castovar.getLocalization")) {
        const Value language = this->language(LANGUAGE);
        // "en" applies only if no language is known. A known language that the object lacks gives
        // an absent value, not the English one.
        return given[language.is(Value::TEXT) ? language.text() : "en"];
    }
    return given;
}

void DesktopPage::addCallback(const std::string& name, Function function) {
    (*callbacks)[name] = std::move(function);
    // The checks start only now because they call this callback, and in a later turn so that the
    // client can finish registering first.
    if (name == "setBatteryStatus") Loop::later([] { reportBattery(); });
}

bool DesktopPage::openLink(const std::string& url) {
    // Anything but a web address counts as a failure and isn't passed to the system, which could
    // open files or other programs for it.
    bool web = url.starts_with("http://") || url.starts_with("https://");
    if (web && SDL_OpenURL(escapedAddress(url).c_str()) == 0) return true;
    theLog.warn("A link can't be opened");  // without its address, which may contain a token
    return false;
}
