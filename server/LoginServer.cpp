/*
 * Sorts each HTTP request by its path: logins first, then the battle service, then messages that
 * clients report, and 404 for the rest. A login finds or creates the account for a platform and
 * name, stores a new token under the account's key and returns both as JSON. signIn() compares a
 * key and token with that same table, so it can only succeed after a login. Battles and recordings
 * are read from the rewards object and touch no account.
 */
#include "server/LoginServer.h"

#include "base/Log.h"
#include "server/Rewards.h"

namespace {

const Logger theLog("Login");
constexpr int FORBIDDEN = 403;
constexpr int NOT_FOUND = 404;

// How the clients of each platform name their player: in this form field, or in the whole body if `field` is empty.
struct LoginForm {
    const char* path;
    Application::PlayPlatform platform;
    const char* field;
};
constexpr LoginForm LOGIN_FORMS[] = {
    {"/login/token", Application::NETWORK_PELGO, ""},
    {"/login/kongregate", Application::NETWORK_KONGREGATE, "kongregate-user-id"},
    {"/login/steam", Application::NETWORK_STEAM, "steam-session-ticket"},
    {"/login/facebook", Application::NETWORK_FACEBOOK, "facebook-user-id"},
    {"/login/xsolla", Application::NETWORK_XSOLLA, "xsolla-token"},
    {"/login/guest", Application::NETWORK_GUEST, "guest-user-id"},
    {"/fakeloginflashdev", Application::NETWORK_UNKNOWN, "fakeid"},
};

// Clients recognise the reason by words in this text.
WebAnswer refusal(const std::string& reason) {
    // logIn() comes here only with a non-empty reason. One that is not listed still refuses the
    // login, with a 403 that names no cause.
    if (reason == "banned") return {FORBIDDEN, "This account is banned"};
    if (reason == "suspension") return {FORBIDDEN, "This account is under suspension"};
    if (reason == "maintenance") return {503, "The server is closed for Castovar maintenance"};
    return {FORBIDDEN, "Forbidden"};
}

}  // namespace

LoginServer::LoginServer(World& world, const Rewards& rewards, std::string refuse)
    : _world(world), _rewards(rewards), _refuse(std::move(refuse)) {}

WebAnswer LoginServer::answer(const WebRequest& request) {
    // Paths must match exactly, and the first row that fits wins, so a path may stand in the table
    // only once.
    for (const LoginForm& form : LOGIN_FORMS)
        if (request.path == form.path)
            return logIn(form.platform, *form.field ? request[form.field] : request.body, request);
    if (request.path == "/battles") return battles(request);
    if (request.path == "/token/xsolla") return {200, "practice", "text/plain"};  // nothing is sold here
    // These clients put their message into the path itself, so only its beginning can be compared.
    // The log leaves out the slash: "/Reason=x" becomes "Reason=x".
    if (request.path.starts_with("/Reason=") || request.path.starts_with("/Failed-to-connect")) {
        theLog.info("A client reports {}", request.path.substr(1));
        return {};
    }
    return {NOT_FOUND, "There is nothing here"};
}

std::shared_ptr<Account> LoginServer::playerOf(Application::PlayPlatform platform, const std::string& name) {
    // The platform is part of the identity, so the same name on two platforms leads to two
    // accounts. With platform number 3, "anna" becomes "3 anna".
    std::string identity = std::to_string(platform) + " " + name;
    auto captain = _world.findByIdentity(identity);
    return captain ? captain : _world.add(identity);
}

WebAnswer LoginServer::logIn(Application::PlayPlatform platform, const std::string& name, const WebRequest& request) {
    // This comes before any lookup, so a refused login creates no account and leaves an earlier
    // token valid.
    if (!_refuse.empty()) return refusal(_refuse);
    bool guest = platform == Application::NETWORK_GUEST;
    // A guest without a name gets a random one, which goes back as "player-oauth-token". A client
    // that sends it as "guest-user-id" next time reaches the same account.
    std::string id = name.empty() && guest ? secret() : name;
    auto captain = playerOf(platform, id);
    std::string& token = _tokens[captain->key()];
    token = secret();
    theLog.info("Player {0} logs in on platform {1}", captain->key(), platform);
    const std::string& form = request["language"];
    // The form field goes before the language of the request itself, and two characters are kept:
    // "de-DE" becomes "de". If both are empty the account's language stays empty, and only the
    // answer says "en".
    captain->language = (form.empty() ? request.language : form).substr(0, 2);
    const std::string& country = request["country"];
    Value::Map answer = {{"proxy-ip", "127.0.0.1"},
                         {"proxy-port", _world.proxyPort},
                         {"player-key", captain->key()},
                         {"pelgo-naid", captain->key()},
                         {"player-token", token},
                         {"player-oauth-token", guest ? id : ""},
                         {"language", captain->language.empty() ? "en" : captain->language},
                         {"country", country.empty() ? "US" : country},
                         {"asset-path", ""}};
    if (platform != Application::NETWORK_UNKNOWN) answer.emplace_back("play-platform", platform);
    return {200, Value(answer).json()};
}

std::shared_ptr<Account> LoginServer::signIn(const std::string& key, const std::string& token) const {
    auto known = _tokens.find(key);
    // Looks up with find(), since operator[] would add an entry for an unknown key.
    return known == _tokens.end() || known->second != token ? nullptr : _world.findAccount(key);
}

// The battle web service: "?p=ID" lists a player's battles, with "&pvp=true" or "&pve=true" only those of one kind;
// "?pvpbase", "?pvpfleet" and "?bestpve" list those of all players; "?detail=KEY" is a single battle, "?id=KEY.battle"
// its recording.
WebAnswer LoginServer::battles(const WebRequest& request) const {
    // The first parameter that applies decides: "detail" before "id", and both before the lists.
    if (!request["detail"].empty()) {
        Value battle = _rewards.battle(request["detail"]);
        return battle ? WebAnswer{200, battle.json()} : WebAnswer{NOT_FOUND, "There was no such battle"};
    }
    if (std::string id = request["id"]; !id.empty()) {
        // Cuts at the last dot, so a key may contain dots itself: "a.7.battle" gives "a.7". An id
        // without a dot is taken whole.
        std::string recording = _rewards.recording(id.substr(0, id.rfind('.')));
        if (recording.empty()) return {NOT_FOUND, "This battle was not recorded"};
        return {200, std::move(recording), "application/octet-stream"};
    }
    // These filters come without a value, so their presence is tested, while "pvp" and "pve" below
    // need one.
    for (const char* filter : {"pvpbase", "pvpfleet", "bestpve"})
        if (request.fields.contains(filter)) return {200, _rewards.battlesOf("", filter).json()};
    for (const char* filter : {"pvp", "pve"})
        if (!request[filter].empty()) return {200, _rewards.battlesOf(request["p"], filter).json()};
    return {200, _rewards.battlesOf(request["p"], "").json()};
}
