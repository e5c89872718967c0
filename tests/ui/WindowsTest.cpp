#include <doctest/doctest.h>

#include "enum/FactionEnum.h"
#include "model/player/CurrentUser.h"
#include "pack/texts/Texts.h"
#include "tests/ui/Player.h"
#include "ui/alert/ConfirmationView.h"
#include "ui/alert/InputAlertView.h"
#include "ui/hud/ChatView.h"
#include "ui/hud/CommandView.h"
#include "ui/hud/EngineeringView.h"
#include "ui/hud/MiniMapView.h"
#include "ui/hud/PlayerView.h"
#include "ui/modal/information/ResourceModalView.h"
#include "ui/start/CharacterSelectView.h"
#include "ui/start/ErrorViews.h"
#include "ui/start/FactionSelectView.h"
#include "ui/start/TransitionView.h"

namespace {

using Open = std::shared_ptr<View> (*)();

std::shared_ptr<View> captains(const char* faction) {
    currentUser().faction = faction;
    return showView<CharacterSelectView>();
}

std::shared_ptr<View> disconnected(const std::string& reason) {
    return showView<DisconnectedView>([&](auto& view) {
        view.messageText =
            "Your connection was no match for the Castovar!\nPlease refresh your browser.\n\nError Message: " + reason;
    });
}

// Every window adds its line, as full as it can get.
constexpr Open WINDOWS[] = {
    []() -> std::shared_ptr<View> { return showView<TransitionView>(); },
    []() -> std::shared_ptr<View> { return showView<FactionSelectView>(); },
    [] { return captains(FactionEnum::VUR); },
    [] { return captains(FactionEnum::ZAVOVOVUDIV); },
    [] { return captains(FactionEnum::ZIRIRAZA); },
    [] { return disconnected("3025 Proxy Error"); },
    [] { return disconnected("3026 Starbase Error"); },
    [] { return disconnected("3027 Sector Error"); },
    []() -> std::shared_ptr<View> {
        return showView<ClientCrashView>([](auto& view) { view.errorMsg = "Error #2004: text"; });
    },
    []() -> std::shared_ptr<View> {
        return showView<ConfirmationView>([](auto& view) {
            view.setup("CodeString.Alert.BuyResources.Title", "CodeString.Alert.BuyResources.Body",
                       {{"CodeString.Shared.OkBtn"}, {"CodeString.Shared.CancelBtn"}});
        });
    },
    []() -> std::shared_ptr<View> {
        return showView<InputAlertView>([](auto& view) {
            view.setUp("CodeString.Alert.ChangeFleetName.Title", "CodeString.Alert.ChangeFleetName.Body",
                       {.text = "Großadmiral Weißenfels"}, {});
        });
    },
    []() -> std::shared_ptr<View> {
        return showView<ResourceModalView>([](auto& view) { view.setUp({1234567, 1234567, 0, 1234567}, 1234, {}); });
    },
    []() -> std::shared_ptr<View> {
        return showView<ResourceModalView>([](auto& view) {
            view.setUpRefund({1234567, 1234567, 0, 1234567}, "CodeString.BuildRecycle.Title.Recycle", {});
        });
    },
    []() -> std::shared_ptr<View> { return showView<PlayerView>(); },
    []() -> std::shared_ptr<View> { return showView<MiniMapView>(); },
    []() -> std::shared_ptr<View> { return showView<EngineeringView>(); },
    []() -> std::shared_ptr<View> { return showView<ChatView>(); },
    []() -> std::shared_ptr<View> { return showView<CommandView>(); },
};

}  // namespace

TEST_CASE("all windows in all languages: no text is cut or missing, nothing sticks out, nothing is left behind") {
    for (const Language& language : languages) {
        Player player(language.tag);
        for (Open open : WINDOWS) {
            int before = 0;
            for (int round : {1, 2, 3}) {  // the first fills caches, the last one closes before its pictures have come
                before = Object::alive();
                auto view = open();
                View& shown = *view;
                const std::string name = typeid(shown).name();
                CAPTURE(name);
                if (round < 3) player.settle();
                if (round == 1)
                    for (const std::string& fault : player.faults()) FAIL_CHECK(language.tag << ": " << fault);
                view->destroy();
                view = nullptr;
                player.pass(400);
                if (round == 3) CHECK(Object::alive() == before);
            }
        }
    }
}
