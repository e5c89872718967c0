/*
 * Opens the windows a player meets around the start of the game, and the dialogs that ask
 * something, and has lookThrough examine them. The list holds functions instead of finished views,
 * so a view comes into being when lookThrough calls its opener. An opener sets the model state
 * that its window needs, or fills the view in the callback of showView, and returns the view to
 * examine.
 */
#include <doctest/doctest.h>

#include "enum/FactionEnum.h"
#include "model/Transition.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "requirements/Requirements.h"
#include "service/language/Localization.h"
#include "tests/ui/Windows.h"
#include "ui/alert/ConfirmationView.h"
#include "ui/alert/InputAlertView.h"
#include "ui/kit/ActionComponent.h"
#include "ui/modal/information/ResourceModalView.h"
#include "ui/start/CharacterSelectView.h"
#include "ui/start/ErrorViews.h"
#include "ui/start/FactionSelectView.h"
#include "ui/start/ReconnectView.h"
#include "ui/start/TransitionView.h"

namespace {

// The faction has to be set before showView, as the view is built there. It stays in the current
// user afterwards, so an opener must not count on the former one.
std::shared_ptr<View> captains(const char* faction) {
    currentUser().faction = faction;
    return showView<CharacterSelectView>();
}

// The callback captures `reason` by reference, so it has to run before this function returns.
std::shared_ptr<View> disconnected(const std::string& reason) {
    return showView<DisconnectedView>([&](auto& view) {
        view.messageText =
            "Your connection was no match for the Castovar!\nPlease refresh your browser.\n\nError Message: " + reason;
    });
}

}  // namespace

TEST_CASE("start windows and questions: texts fit in every language, and a double click acts once") {
    lookThrough({
        [] {
            // Runs when lookThrough calls the opener, so latest() is the Context of that moment,
            // not the one present when the list was built. The transition begins first, so that
            // the view finds it.
            Context::latest().get<Transition>().begin(nullptr, nullptr);
            return showView<TransitionView>();
        },
        [] { return showView<FactionSelectView>(); },
        [] { return captains(FactionEnum::VUR); },
        [] { return captains(FactionEnum::ZAVOVOVUDIV); },
        [] { return captains(FactionEnum::ZIRIRAZA); },
        [] { return disconnected("3025 Proxy Error"); },
        [] { return disconnected("3026 Starbase Error"); },
        [] { return disconnected("3027 Sector Error"); },
        [] {
            return showView<DisconnectedView>([](auto& view) {
                // Title and body are keys here, where disconnected() fills messageText with a
                // finished sentence, so the same field is tried with both.
                view.titleText = "CodeString.Alert.LoginRefused.Title";
                view.messageText = "CodeString.Alert.LoginRefused.Body";
            });
        },
        [] { return showView<ReconnectView>(); },
        [] { return showView<ClientCrashView>([](auto& view) { view.errorMsg = "Error #2004: text"; }); },
        [] {
            return showView<ClientCrashView>([](auto& view) {
                view.errorMsg = "Error #2004: text";
                view.again = true;
            });
        },
        [] {
            return showView<ConfirmationView>([](auto& view) {
                view.setup("CodeString.Alert.BuyResources.Title", "CodeString.Alert.BuyResources.Body",
                           {{"CodeString.Shared.OkBtn"}, {"CodeString.Shared.CancelBtn"}});
            });
        },
        [] {
            return showView<ConfirmationView>([](auto& view) {
                view.setup("CodeString.Alert.CancelShip.Title", "CodeString.Alert.CancelShip.Body",
                           {{"CodeString.Shared.YesBtn"}, {"CodeString.Shared.NoBtn"}});
            });
        },
        [] {
            return showView<InputAlertView>([](auto& view) {
                view.setUp("CodeString.Alert.ChangeFleetName.Title", "CodeString.Alert.ChangeFleetName.Body",
                           {.text = "Großadmiral Weißenfels"}, {});
            });
        },
        [] {
            return showView<ResourceModalView>([](auto& view) {
                // Seven digits make the amounts wide, and the 0 covers an empty one.
                view.setUp({1234567, 1234567, 0, 1234567}, 1234, {});
            });
        },
        [] {
            return showView<ResourceModalView>([](auto& view) { view.setUpMissing({1234567, 1234567, 0, 1234567}); });
        },
        [] {
            return showView<ResourceModalView>([](auto& view) {
                view.setUpRefund({1234567, 1234567, 0, 1234567}, "CodeString.BuildRecycle.Title.Recycle",
                                 "Schildgenerator Stufe 10 (Gepanzerte Energiebarriere)", {});
            });
        },
        [] {
            return showView<ConfirmationView>([](auto& view) {
                // The title goes in as a key, but the body is translated here, in the language
                // loaded when the opener runs.
                view.setup("CodeString.Store.ProtectionTitle",
                           Localization::getString("CodeString.Store.ProtectionInSiege"),
                           {{"CodeString.Store.BuyBtn"}, {"CodeString.Shared.CancelBtn"}});
            });
        },
        [] {
            const auto research = PrototypeModel::instance().getResearchPrototypeByName("Tech_ParticleBlaster_Rare");
            askToComplete(1234, Context::latest().get<Requirements>().canResearch(*research), {}, [] { return true; });
            // askToComplete opens the window itself; the newest view is the last in the
            // controller's list.
            return ViewController::instance().currentViews().back();
        },
        [] {
            return showView<InputAlertView>([](auto& view) {
                // The keys of the title and of both body sentences begin with this text. The two
                // sentences are joined with a space, so the dialog has to hold them at once.
                const std::string body = "CodeString.Alert.ChangeShipName.";
                view.setUp(body + "Title",
                           Localization::getStringWithTokens(body + "Body", {{"[[Number.Credits]]", "50,000"}}) + " " +
                               Localization::getString(body + "LeavesFleet"),
                           {.text = "Großadmiral Weißenfels"}, {});
            });
        },
    });
}
