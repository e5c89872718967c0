#include "controller/command/ConnectionCommands.h"

#include "Application.h"
#include "Place.h"
#include "base/Context.h"
#include "base/Log.h"
#include "controller/GameController.h"
#include "controller/ServerController.h"
#include "controller/fte/FTEController.h"
#include "controller/transaction/TransactionController.h"
#include "event/BattleEvent.h"
#include "event/PaywallEvent.h"
#include "event/SectorEvent.h"
#include "event/StarbaseEvent.h"
#include "event/TransitionEvent.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetModel.h"
#include "model/player/CurrentUser.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/warfront/WarfrontModel.h"
#include "platform/Network.h"
#include "presenter/shared/IPreloadPresenter.h"
#include "presenter/shared/ITransitionPresenter.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/language/Localization.h"
#include "service/server/connections/Connection.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "ui/GameView.h"
#include "ui/alert/ConfirmationView.h"
#include "ui/alert/GuestRestrictionView.h"
#include "ui/start/ErrorViews.h"
#include "ui/start/PreloadView.h"
#include "ui/start/ReconnectView.h"
#include "util/TimeLog.h"

namespace {

const Logger theLog("ConnectionCommand");

// Whether the game's files are loaded. Until then, the server's messages wait (lockRead).
PerClient<bool> preloaded;

// Returns the battle in which the player was when the connection was lost, if one of his fleets still fights there.
// Empty otherwise.
std::string interruptedBattle(Context& context) {
    const bool inBattle = isInBattle() || isEnteringBattle();
    const std::string& battle = context.get<BattleModel>().battleServerAddress;
    return inBattle && context.get<FleetModel>().getFleetByBattleAddress(battle) ? battle : "";
}

void goToFirstDestination(Context& context) {
    auto home = context.get<StarbaseModel>().homeBase();
    if (home && context.get<FTEController>().startInSector())
        return context.events.dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, home->sectorID()));
    std::string battle = interruptedBattle(context);
    if (home && battle.empty()) battle = home->battleServerAddress;
    if (home && battle.empty()) battle = home->instancedMissionAddress;
    if (battle.empty())
        context.events.dispatch(StarbaseEvent(StarbaseEvent::ENTER_BASE));
    else
        context.events.dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, battle));
}

// Tells why the server refuses the login. ReconnectView lies behind this screen, and offers to try again.
struct RefusalView : ConfirmationView {
    void init() override {
        ConfirmationView::init();
        showView<ReconnectView>();
    }
};

void tellRefusal(const std::string& type) {
    struct {
        const char* type;
        const char* title;
        const char* message;
    } constexpr REFUSALS[] = {
        {ServerEvent::BANNED, "ACCOUNT BANNED",
         "This Account has been banned. If you think this is wrong please contact support."},
        {ServerEvent::SUSPENSION, "ACCOUNT SUSPENSION",
         "This Account has been suspended. If you think this is wrong please contact support."},
        {ServerEvent::MAINTENANCE, "MAINTENANCE",
         "The game is currently undergoing maintenance. Please try again later."},
    };
    for (auto& refusal : REFUSALS) {
        if (type != refusal.type) continue;
        ExternalInterfaceAPI::logConsole(std::string("Failed to connect: ") + refusal.title + " - " + refusal.message);
        showView<RefusalView>([&](auto& view) {
            view.setup(refusal.title, refusal.message, {{"OK", {}, ButtonEnum::RED_A}});
        });
    }
}

}  // namespace

void ConnectionCommand::execute(ServerEvent& event) {
    const bool signsIn = application->CONNECTION_STATE == ServerEvent::LOGIN_TO_ACCOUNT;
    application->CONNECTION_STATE = event.type;
    theLog.info("execute - Application.CONNECTION_STATE = {0}", event.type);
    if (event.type == ServerEvent::CONNECT_TO_PROXY)
        connect();
    else if (event.type == ServerEvent::LOGIN_TO_ACCOUNT)
        login();
    else if (event.type == ServerEvent::NEED_CHARACTER_CREATE)
        createCharacter(signsIn);
    else if (event.type == ServerEvent::AUTHORIZED)
        authorized();
    else
        context.events.dispatch(TransitionEvent(TransitionEvent::TRANSITION_FAILED));
    tellRefusal(event.type);
    if (event.refused)
        showView<DisconnectedView>([](auto& view) {
            view.titleText = "CodeString.Alert.LoginRefused.Title";
            view.messageText = "CodeString.Alert.LoginRefused.Body";
        });
    else if (event.type == ServerEvent::FAILED_TO_CONNECT)
        ExternalInterfaceAPI::refresh();
    context.presenter<ITransitionPresenter>()->updateView();
}

void ConnectionCommand::connect() {
    network().language = ExternalInterfaceAPI::getLocalizationTag();
    auto login = Connection::create(application->NETWORK);
    if (!login) {
        application->CONNECTION_STATE = ServerEvent::NOT_CONNECTED;
        return;
    }
    context.inject(*login);
    login->onProxy.add(on<&ServerController::connect>(&context.get<ServerController>()));
    login->connect();
}

void ConnectionCommand::login() {
    TimeLog::startTimeLog(TimeLogEnum::LOGIN_TO_ACCOUNT);
    ClientLoginRequest request;
    request.name = currentUser().id;
    request.challengeToken = currentUser().authID;
    auto& server = context.get<ServerController>();
    server.send(request);
    if (!*preloaded) server.lockRead(true);
    context.get<GameController>().disconnect();  // a new session: the next alert completes the login
    context.get<TransactionController>().endSession();
    context.get<FTEController>().beginSession();
    context.presenter<ITransitionPresenter>()->setFailed(false);
    closeRefusal();
    forgetBattles();
}

// Closes the screens about an earlier refusal: the client has connected again by itself.
void ConnectionCommand::closeRefusal() {
    auto& views = context.get<ViewController>();
    if (auto told = views.getView<RefusalView>()) told->destroy();
    views.removeFromQueue(typeid(RefusalView));
    if (auto again = views.getView<ReconnectView>()) again->destroy();
    if (auto preload = views.getView<PreloadView>()) preload->goOn();
}

// Battles may have ended while the connection was lost. After each login the server names those that go on.
void ConnectionCommand::forgetBattles() {
    context.get<WarfrontModel>().clear();
    for (const auto& base : context.get<StarbaseModel>().bases()) {
        base->battleServerAddress.clear();
        base->instancedMissionAddress.clear();
    }
}

// A character that the client sent before this login has been lost. Clearing avatarName makes CreateCharacterCommand
// begin from the start, instead of saying that the name is taken.
void ConnectionCommand::createCharacter(bool signsIn) {
    if (signsIn) currentUser().avatarName.clear();
    context.events.dispatch(StateEvent(StateEvent::CREATE_CHARACTER));
}

void ConnectionCommand::authorized() {
    ExternalInterfaceAPI::popPixel(1);
    TimeLog::endTimeLog(TimeLogEnum::LOGIN_TO_ACCOUNT);
    goToFirstDestination(context);
    const auto network = application->NETWORK;
    if (network == Application::NETWORK_KONGREGATE || network == Application::NETWORK_FACEBOOK)
        context.events.dispatch(PaywallEvent(PaywallEvent::BUY_ITEM));
}

void PreloadCommand::execute(StateEvent& event) {
    auto presenter = context.presenter<IPreloadPresenter>();
    if (event.type == StateEvent::PRELOAD) {
        // load the language first: a refused login is explained in it, too
        context.get<Localization>().load(ExternalInterfaceAPI::getLocalizationTag());
        showView<GameView>();
        showView<PreloadView>();
        return;
    }
    presenter->completeSignal().dispatch();
    *preloaded = true;
    context.get<ServerController>().lockRead(false);  // handles all waiting messages before it returns
}

void GuestCommand::execute(ServerEvent&) {
    showView<GuestRestrictionView>();
}
