/*
 * Connects the client with the web page around it: it asks the page for login, language and store
 * data, and sends it commands, log lines and posts for friends. Calls to page functions go through
 * ask(), which does nothing without a page, and askText() and askNumber() turn the answers into
 * plain types with a default. init() works the other way and registers the functions that the page
 * may call. The share functions each fill an OpenGraphShareObject, which post() sends as a record.
 * The functions keep no state of their own but read the application, the current user and the
 * page's parameters.
 */
#include "service/ExternalInterfaceAPI.h"

#include "Application.h"
#include "base/Log.h"
#include "event/TransactionEvent.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/IPrototype.h"
#include "platform/HostPage.h"
#include "platform/HttpTransfer.h"
#include "platform/Stage.h"
#include "service/OpenGraphShareObject.h"
#include "service/language/Localization.h"

namespace {

const Logger theLog("Console");
// Alliance joins and blueprint finds are posted through this page function too; the type in the
// record tells them apart.
const char* const SHARE_TRANSACTION = "Castovar.shareTransaction";

// Without a page the result is an empty Value, which callers recognize as ABSENT. Callers
// therefore needn't check for a page first.
Value ask(const std::string& function, const Value::List& arguments = {}) {
    return hostPage().available() ? hostPage().call(function, arguments) : Value();
}

// The default replaces only an absent answer. If the page answers with an empty text, the caller
// gets the empty text.
std::string askText(const std::string& function, const char* otherwise = "", const Value::List& arguments = {}) {
    Value answer = ask(function, arguments);
    return answer.is(Value::ABSENT) ? otherwise : answer.text();
}

// Has no default of its own: an absent answer becomes whatever integer() makes of it, so callers
// can't tell a missing answer from a real 0.
int askNumber(const std::string& function, const Value::List& arguments = {}) {
    return ask(function, arguments).integer();
}

void leaveFullScreen() {  // the page is about to show something over the game
    if (stage().fullScreen()) stage().setFullScreen(false);
}

// The page's functions for posts carry the network in their names: "Castovar.shareLevelUp" becomes
// "Castovar.shareLevelUp_facebook". The answer is dropped, so a post that fails goes unnoticed
// here.
void post(const std::string& function, const OpenGraphShareObject& share) {
    ask(function + "_facebook", {share.record()});
}

bool onFacebook() {
    return hostPage().available() && application->NETWORK == Application::NETWORK_FACEBOOK;
}

// Only the four listed rarities have a picture of their own: "Epic" gives "Blueprint_Epic.png",
// while any other text, even an empty one, gives "Blueprint_Advanced.png". A new rarity needs both
// a picture and an entry in the list.
std::string blueprintImage(const IPrototype& prototype) {
    const std::string& rarity = prototype.getUnsafeValue("rarity").text();
    for (const char* known : {"Uncommon", "Rare", "Epic", "Legendary"})
        if (rarity == known) return "Blueprint_" + rarity + ".png";
    return "Blueprint_Advanced.png";
}

// The three building transactions share one picture. A type that isn't listed gives an empty file
// name.
std::string transactionImage(const std::string& type) {
    using E = TransactionEvent;
    if (type == E::STARBASE_BUILDING_BUILD || type == E::STARBASE_BUILDING_UPGRADE ||
        type == E::STARBASE_REFIT_BUILDING)
        return "BuildingComplete.png";
    if (type == E::STARBASE_REFIT_SHIP) return "ShipRefit.png";
    if (type == E::STARBASE_BUILD_SHIP) return "ShipResearchComplete.png";
    if (type == E::STARBASE_RESEARCH) return "ResearchNewTech.png";
    return "";
}

// Pictures of posts must be reachable for friends, so an asset path on this computer won't do. The page may name
// another address for that case.
std::string imageAddress(const std::string& file) {
    const std::string& assets = application->ASSET_PATH;
    // An empty asset path counts as unusable, just like one that contains "localhost".
    bool own = !assets.empty() && assets.find("localhost") == std::string::npos;
    // The parts are joined as they are, so the asset path and the "share-images" parameter must
    // each end with a slash. For "ShipRefit.png" the asset path is followed by
    // "assets/social/ShipRefit.png", the parameter by "social/ShipRefit.png" only.
    return (own ? assets + "assets/" : hostPage().parameters()["share-images"].text()) + "social/" + file;
}

// The key is only the end of the full one: "Levelup" looks up "CodeString.FacebookShareLevelup".
std::string text(const std::string& key, const Localization::Tokens& tokens = {}) {
    return Localization::getStringWithTokens("CodeString.FacebookShare" + key, tokens);
}

}  // namespace

void ExternalInterfaceAPI::init() {
    HostPage& page = hostPage();
    // Without a page this line reaches only the log, and no callbacks are registered.
    if (!page.available()) return logConsole("Castovar init ExternalAPI - failed");
    page.addCallback("setBatteryStatus", [](const Value::List& arguments) {
        // A call with any other number of arguments is ignored, which also keeps the two reads
        // within the list.
        if (arguments.size() == 2) application->setBatteryStatus(bool(arguments[0]), arguments[1].number());
    });
    page.addCallback("sharePlayRequest", [](const Value::List&) { sharePlayRequest(); });
    // Comes after the callbacks are registered, because the page may call them as soon as it hears
    // that the client is loaded.
    onLoaded();
    logConsole("Castovar init ExternalAPI - success");
}

void ExternalInterfaceAPI::logConsole(const std::string& text, std::string_view source) {
    // The source "ToastView" and the text "shown" give "ToastView:: shown"; without a source the
    // text stands alone.
    std::string line = source.empty() ? text : std::string(source) + ":: " + text;
    // The line is passed as an argument, not as the format, so braces in a message aren't taken
    // for placeholders.
    theLog.info("{}", line);
    ask("console.log", {line});
}

std::string ExternalInterfaceAPI::getLoginProtocol() {
    return askText("Castovar.getLoginProtocol");
}

std::string ExternalInterfaceAPI::getLoginHostname() {
    return askText("Castovar.getLoginHostname");
}

int ExternalInterfaceAPI::getLoginPort() {
    return askNumber("Castovar.getLoginPort");
}

std::string ExternalInterfaceAPI::getPaymentProtocol() {
    return askText("Castovar.getPaymentProtocol");
}

std::string ExternalInterfaceAPI::getPaymentHostname() {
    return askText("Castovar.getPaymentHostname");
}

int ExternalInterfaceAPI::getPaymentPort() {
    return askNumber("Castovar.getPaymentPort");
}

std::string ExternalInterfaceAPI::getLanguageCode() {
    return askText("Castovar.getLanguageCode", "en");
}

std::string ExternalInterfaceAPI::getCountryCode() {
    return askText("Castovar.getCountryCode", "US");
}

std::string ExternalInterfaceAPI::getEntryTag() {
    return askText("Castovar.getEntryTag");
}

std::string ExternalInterfaceAPI::getFacebookUserId() {
    return askText("Castovar.getFacebookUserId");
}

std::string ExternalInterfaceAPI::getFacebookUserAccessToken() {
    return askText("Castovar.getFacebookAccessToken");
}

// Avoids askNumber(), which would squeeze the id into an int; a double holds whole numbers exactly
// up to 2 to the power of 53.
double ExternalInterfaceAPI::getPlayerKongregateUserId() {
    Value id = ask("CastovarKongregateDriver.getPlayerKongregateUserId");
    return id.is(Value::ABSENT) ? 0 : id.number();
}

std::string ExternalInterfaceAPI::getPlayerKongregateUsername() {
    return askText("CastovarKongregateDriver.getPlayerKongregateUsername");
}

std::string ExternalInterfaceAPI::getPlayerKongregateGameAuthToken() {
    return askText("CastovarKongregateDriver.getPlayerKongregateGameAuthToken");
}

std::string ExternalInterfaceAPI::getPlayerXsollaGameAuthToken() {
    return askText("Castovar.getPlayerXsollaGameAuthToken");
}

std::string ExternalInterfaceAPI::getSteamSessionTicket() {
    return askText("Castovar.getSteamSessionTicket");
}

std::string ExternalInterfaceAPI::getGuestUserId() {
    return askText("Castovar.getGuestUserId");
}

void ExternalInterfaceAPI::setGuestUserId(const std::string& id) {
    ask("Castovar.setGuestUserId", {id});
}

void ExternalInterfaceAPI::setPlayPlatform(Application::PlayPlatform network) {
    ask("Castovar.setPlayPlatform", {network});
}

std::string ExternalInterfaceAPI::GetFacebookItems() {
    return askText("Castovar.getFacebookItems");
}

// Returns the raw answer, since FacebookAPI must tell an absent result from one that it can pass
// to its caller.
Value ExternalInterfaceAPI::OpenFacebookPaywall(int quantity) {
    return ask("Castovar.openFacebookPaywall", {quantity});
}

Value ExternalInterfaceAPI::purchaseKongregateItems(const Value::List& items) {
    // The list is wrapped in a Value so that the page gets one argument holding all items, not one
    // argument per item.
    return ask("CastovarKongregateDriver.purchaseKongregateItems", {Value(items)});
}

int ExternalInterfaceAPI::openXsollaStore(const std::string& token) {
    return askNumber("Castovar.openXsollaStore", {token});
}

std::string ExternalInterfaceAPI::getLocalizationFolder() {
    return askText("Castovar.getLocalizationFolder", "001_en");
}

std::string ExternalInterfaceAPI::getLocalizationVOFolder() {
    return askText("Castovar.getLocalizationVOFolder", "001_en");
}

std::string ExternalInterfaceAPI::getLocalizationTag() {
    return askText("Castovar.getLocalizationTag", "en");
}

void ExternalInterfaceAPI::setLocalizationTag(const std::string& tag) {
    ask("Castovar.saveLocalizationTag", {tag});
}

std::string ExternalInterfaceAPI::getMainFont() {
    return askText("Castovar.getMainFont", "Arial");
}

std::string ExternalInterfaceAPI::getTraceFont() {
    return askText("Castovar.getTraceFont", "Verdana");
}

std::string ExternalInterfaceAPI::getFont(int index) {
    // Any index other than 1 falls back to "Agency FB" if the page gives no font.
    return askText("Castovar.getFont", index == 1 ? "Open Sans" : "Agency FB", {index});
}

std::string ExternalInterfaceAPI::getBattleWebPath() {
    return askText("Castovar.getBattleWebPath");
}

std::string ExternalInterfaceAPI::getTrailer(std::string_view faction) {
    // Reads a parameter of the page instead of calling a function: the faction is appended to
    // "trailer-" exactly as given, so its spelling and case must match the parameter's name.
    return hostPage().parameters()["trailer-" + std::string(faction)].text();
}

void ExternalInterfaceAPI::showTrailer(const std::string& address) {
    constexpr int SIZE = 80;
    ask("vidinjector", {address, SIZE});
}

void ExternalInterfaceAPI::openWallet() {
    const CurrentUser& user = currentUser();
    // The "/?" is added here, so the "wallet-page" parameter must come without a final slash or a
    // query.
    hostPage().openLink(
        hostPage().parameters()["wallet-page"].text() + "/?" +
        formOf({{"atx_id", user.id}, {"name", user.name}, {"faction", user.faction}, {"avatar", user.avatarName}}));
}

void ExternalInterfaceAPI::reload() {
    ask("Castovar.reloadSwf");
}

void ExternalInterfaceAPI::refresh() {
    ask("Castovar.onRefresh");
}

void ExternalInterfaceAPI::logOut() {
    ask("Castovar.onLogOut");
}

bool ExternalInterfaceAPI::hasLogin() {
    return hostPage().hasLogin();
}

bool ExternalInterfaceAPI::registerGuest() {
    // Tests only whether the page answered, not what it answered; even an answer of false counts
    // as support.
    return !ask("Castovar.onRegisterGuest").is(Value::ABSENT);
}

// init() already calls this at the right moment, after its callbacks are in place.
void ExternalInterfaceAPI::onLoaded() {
    ask("Castovar.onSwfLoaded");
}

void ExternalInterfaceAPI::popPixel(int number) {
    ask("Castovar.popPixel", {number});
}

void ExternalInterfaceAPI::submitKongregateStat(const std::string& name, int value) {
    ask("CastovarKongregateDriver.submitKongregateStat", {name, value});
}

// Leaves without a post if the game doesn't run on Facebook or the prototype has no asset record,
// which supplies the name and the description.
void ExternalInterfaceAPI::shareTransaction(const std::string& type, const IPrototype& prototype) {
    if (!onFacebook()) return;
    auto asset = AssetModel::instance().getEntityData(prototype.uiAsset());
    if (!asset) return;
    using E = TransactionEvent;
    OpenGraphShareObject share;
    std::string name = Localization::getString(asset->visibleName);
    if (type == E::STARBASE_RESEARCH || type == E::STARBASE_BUILDING_UPGRADE) {
        bool research = type == E::STARBASE_RESEARCH;
        // The level is read only for research and upgrades, as only their titles mention it; both
        // tokens are replaced in the localized title.
        Value level = prototype.getUnsafeValue("level");
        share.type = research ? OpenGraphShareObject::ACTION_RESEARCH : OpenGraphShareObject::ACTION_UPGRADE;
        share.title = text(research ? "Research.Title" : "Upgrade.Title",
                           {{"[[String.ItemName]]", name}, {"[[String.Level]]", std::to_string(level.integer())}});
    } else if (type == E::STARBASE_BUILDING_BUILD || type == E::STARBASE_BUILD_SHIP) {
        share.type = OpenGraphShareObject::ACTION_BUILD;
        share.title = name;
    } else if (type == E::STARBASE_REFIT_BUILDING || type == E::STARBASE_REFIT_SHIP) {
        share.type = OpenGraphShareObject::ACTION_REFIT;
        share.title = name;
    } else {
        // Any other type is posted as an upgrade and leaves the title unset.
        share.type = OpenGraphShareObject::ACTION_UPGRADE;
    }
    share.image = imageAddress(transactionImage(type));
    share.description = Localization::getString(asset->descriptionText);
    post(SHARE_TRANSACTION, share);
}

void ExternalInterfaceAPI::shareLevelUp(const std::string& title, int level, bool ofBase) {
    if (!onFacebook()) return;
    OpenGraphShareObject share;
    share.type = OpenGraphShareObject::ACTION_LEVELUP;
    share.title = title;
    // The level goes out twice: as a field of its own and inside the description.
    share.level = std::to_string(level);
    share.image = imageAddress(ofBase ? "BaseRating.png" : "Milestone_UserLevels.png");
    share.description = text(ofBase ? "BaseLevelup" : "Levelup", {{"[[String.PlayerName]]", currentUser().name},
                                                                  {"[[String.Level]]", std::to_string(level)}});
    post("Castovar.shareLevelUp", share);
}

void ExternalInterfaceAPI::shareVictory(const PlayerVO& enemy, bool againstBase) {
    if (!hostPage().available()) return;
    // Full screen has to end before the post, or the page's dialog would be hidden behind the
    // game.
    leaveFullScreen();
    Localization::Tokens tokens = {{"[[String.PlayerName]]", currentUser().name},
                                   {"[[String.PlayerFaction]]", currentUser().faction},
                                   {"[[String.EnemyName]]", enemy.name},
                                   {"[[String.EnemyFaction]]", enemy.faction}};
    // The stem selects a whole set of texts: a win against a base uses
    // "CodeString.FacebookSharePvB.Name" and its ".Description" and ".Caption". A new kind of
    // victory needs all three keys.
    std::string stem = againstBase ? "PvB" : "PvP";
    OpenGraphShareObject share;
    share.type = OpenGraphShareObject::ACTION_DEFEAT;
    share.title = enemy.name;
    share.name = text(stem + ".Name", tokens);
    share.description = text(stem + ".Description", tokens);
    share.caption = text(stem + ".Caption");
    share.image = imageAddress(againstBase ? "Destroyed_Roz_Base.png" : "WonPVPMatch.png");
    post("Castovar.sharePvPVictory", share);
}

void ExternalInterfaceAPI::shareAllianceJoin() {
    if (!onFacebook()) return;
    OpenGraphShareObject share;
    share.type = OpenGraphShareObject::ACTION_JOIN;
    share.title = "Alliance";
    share.image = imageAddress("Leaderboard_Acc.png");
    share.description = text("Alliance", {{"[[String.PlayerName]]", currentUser().name},
                                          {"[[String.AllianceName]]", currentUser().allianceName}});
    post(SHARE_TRANSACTION, share);
}

void ExternalInterfaceAPI::shareBlueprintFind(const IPrototype& prototype) {
    if (!onFacebook()) return;
    auto asset = AssetModel::instance().getEntityData(prototype.uiAsset());
    if (!asset) return;
    OpenGraphShareObject share;
    share.type = OpenGraphShareObject::ACTION_FIND;
    share.title = Localization::getString(asset->visibleName);
    // The picture depends on the rarity alone, while the title names the item itself.
    share.image = imageAddress(blueprintImage(prototype));
    share.description = text("Blueprints", {{"[[String.PlayerName]]", currentUser().name}});
    post(SHARE_TRANSACTION, share);
}

// The page can start this through the callback from init(), so it makes its own checks instead of
// relying on a caller.
void ExternalInterfaceAPI::sharePlayRequest() {
    if (!hostPage().available()) return;
    // Happens on every network that has a page, before the check for Facebook.
    leaveFullScreen();
    if (!onFacebook()) return;
    OpenGraphShareObject share;
    share.description = text("PlayRequest.Message", {{"[[String.PlayerFaction]]", currentUser().faction}});
    share.title = text("PlayRequest.Title");
    post("Castovar.sharePlayRequest", share);
}
