#pragma once
#include <string>
#include <string_view>

#include "Application.h"
#include "base/Value.h"

class IPrototype;
struct PlayerVO;

// Calls functions of the web page that hosts the client. If the page doesn't answer, each function returns a default:
// an empty text or 0 unless a comment says otherwise.
struct ExternalInterfaceAPI {
    // Called once, when the client starts. From then on the page may call the client.
    static void init();

    // Writes a line to the page's console and to the log. It begins with the source, such as "com.ui.alert.ToastView".
    static void logConsole(const std::string& text, std::string_view source = {});

    // Login and payment.
    static std::string getLoginProtocol();
    static std::string getLoginHostname();
    static int getLoginPort();
    static std::string getPaymentProtocol();
    static std::string getPaymentHostname();
    static int getPaymentPort();
    static std::string getLanguageCode();  // "en"
    static std::string getCountryCode();   // "US"
    static std::string getEntryTag();
    static std::string getFacebookUserId();
    static std::string getFacebookUserAccessToken();
    static double getPlayerKongregateUserId();
    static std::string getPlayerKongregateUsername();
    static std::string getPlayerKongregateGameAuthToken();
    static std::string getPlayerXsollaGameAuthToken();
    static std::string getSteamSessionTicket();
    static std::string getGuestUserId();
    static void setGuestUserId(const std::string& id);
    static void setPlayPlatform(Application::PlayPlatform network);

    // Purchases. Functions that return a Value return the page's result object; ABSENT if there is none.
    static std::string GetFacebookItems();  // JSON
    static Value OpenFacebookPaywall(int quantity);
    static Value purchaseKongregateItems(const Value::List& items);
    static int openXsollaStore(const std::string& token);

    // Language, fonts, addresses.
    static std::string getLocalizationFolder();    // "001_en"
    static std::string getLocalizationVOFolder();  // "001_en"
    static std::string getLocalizationTag();       // "en"
    static void setLocalizationTag(const std::string& tag);
    static std::string getMainFont();       // "Arial"
    static std::string getTraceFont();      // "Verdana"
    static std::string getFont(int index);  // 0 "Agency FB", 1 "Open Sans"
    static std::string getBattleWebPath();

    static std::string getTrailer(std::string_view faction);  // returns the web address of the faction's trailer
    static void showTrailer(const std::string& address);
    static void openWallet();  // opens the page on which the player connects a wallet

    // These three end the client after this turn of the loop. reload() and refresh() then start a new one; logOut()
    // leaves the game, or leads to the page's login.
    static void reload();
    static void refresh();
    static void logOut();
    static bool hasLogin();       // false if logOut() only ends the client
    static bool registerGuest();  // false if the page can't register guests

    static void onLoaded();
    static void popPixel(int number);
    static void submitKongregateStat(const std::string& name, int value);

    // Posts for the player's friends. Only Facebook supports them. Things without an asset record aren't posted.
    static void shareTransaction(const std::string& type, const IPrototype& prototype);
    static void shareLevelUp(const std::string& title, int level, bool ofBase);
    static void shareVictory(const PlayerVO& enemy, bool againstBase);
    static void shareAllianceJoin();
    static void shareBlueprintFind(const IPrototype& prototype);
    static void sharePlayRequest();
};
