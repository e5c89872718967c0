/*
 * Checks the life of an order in TransactionController, from the call that gives it to the
 * server's last answer, and what happens to it when the connection or the server fails. The
 * fixture fills the player's property from a baseline, catches outgoing requests in a Proxy and
 * plays the server by passing hand-made responses to handleResponse(). Orders and answers are
 * matched by token, which the client counts up from 0. Many tests change the model at once, as the
 * client does, and then let the server refuse, confirm or forget the order to see whether the
 * model ends up where the server has it.
 */
#include <doctest/doctest.h>

#include "base/Fields.h"
#include "controller/ServerController.h"
#include "controller/transaction/OrderKind.h"
#include "controller/transaction/TransactionController.h"
#include "enum/CurrencyEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "event/ToastEvent.h"
#include "event/TransactionEvent.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/mission/BlueprintModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "requirements/Purchases.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/model/Captain.h"
#include "tests/platform/Fakes.h"
#include "util/StringUtil.h"

namespace {

using State = StarbaseTransactionStateEnum;

// A player who gives orders. recorded() returns the controller's signals since the last call.
struct TransactionFixture : Captain {
    // Collects signals as text, so that one comparison covers which came, in what order and
    // whether there were others.
    struct Recorder : Object {
        Proxy proxy;
        std::string recorded;
        void onUpdated(TransactionVO* transaction) {
            // The proxy is asked during the signal itself. If it is still quiet, the listener has
            // heard of the order before its request went out. Requests that a test has left in the
            // proxy suppress the addition.
            recorded += "updated " + transaction->id + (proxy.quiet() ? ", nothing sent;" : ";");
        }
        void onRemoved() { recorded += "removed;"; }
        void onPremium(bool added) { recorded += added ? "palladium!;" : ""; }
        // Reads two of the toast's strings by position, so it suits refund toasts. at() throws if
        // a toast has fewer strings, so this listener is added just in the tests about refunds.
        void onToast(ToastEvent& toast) { recorded += toast.strings.at(1) + " " + toast.strings.at(3) + " credits;"; }
    };
    std::shared_ptr<Recorder> recorder = make<Recorder>();
    // Sent with each answer. A test changes it when the next answers are to belong to new work.
    std::string serverKey = "key";

    TransactionFixture() {
        // Records are numbered in the order in which they are added: this one becomes
        // 7.base1.building0 and the next one 7.base1.building1.
        building("Dock1");
        building("Pylon1");
        for (const char* name : {"Tech_VUR_Dreadnought1", "Tech_VUR_Dreadnought2"}) {
            baseline.research.push_back(make<ResearchData>());
            baseline.research.back()->id = name;
            baseline.research.back()->baseID = "7.base1";
            baseline.research.back()->prototype = name;
        }
        apply();
        // Connected after the first baseline, so a test starts with an empty proxy and an empty
        // record.
        recorder->proxy.connect(context);
        transactions().addListener(TransactionSignal::TRANSACTION_UPDATED, on<&Recorder::onUpdated>(recorder.get()));
        transactions().addListener(TransactionSignal::TRANSACTION_REMOVED, on<&Recorder::onRemoved>(recorder.get()));
    }
    TransactionController& transactions() { return context.get<TransactionController>(); }
    std::string recorded() { return std::exchange(recorder->recorded, ""); }

    // Sends the same kind of request for every type, since the type passed with it decides how the
    // order is treated. Tests therefore take a StarbaseUpgradeBuildingRequest from the proxy even
    // for other orders.
    void begin(const std::string& id, const char* type, bool tracked = true) {
        StarbaseUpgradeBuildingRequest request;
        transactions().addTransaction(request, {.type = type, .id = id}, tracked);
    }
    void beginUntracked(const char* type, const std::string& id = "") { begin(id, type, false); }
    // Plays the server's answer. The token picks the order, and request tells which kind of work
    // is meant. A token of -1 stands for work that none of this session's orders began.
    void answer(int token, int request, State state, const std::string& id = "", const std::string& reason = "") {
        StarbaseTransactionResponse response;
        response.data->token = token;
        response.data->messageID = request;
        response.data->state = state;
        response.data->id = id;
        response.data->reason = reason;
        response.data->serverKey = serverKey;
        response.data->timeMS = 1000;
        transactions().handleResponse(response);
    }
};

}  // namespace

TEST_CASE_FIXTURE(TransactionFixture,
                  "transaction: listeners hear of it before its request is sent, and it lasts until its last answer") {
    begin("7.base1.building0", TransactionEvent::STARBASE_BUILDING_UPGRADE);
    CHECK(recorded() == "updated 7.base1.building0, nothing sent;");
    CHECK(recorder->proxy.take<StarbaseUpgradeBuildingRequest>()->token == 0);
    // SAVED isn't the last answer for an upgrade, so the order stays in the list. The proxy is
    // quiet again because the request was taken out above.
    answer(0, RequestEnum::STARBASE_UPGRADE_BUILDING, State::SAVED, "7.base1.building0");
    CHECK(recorded() == "updated 7.base1.building0, nothing sent;");
    CHECK(transactions().transactions().size() == 1);

    // These orders aren't tracked.
    beginUntracked(TransactionEvent::STARBASE_LAUNCH_FLEET);
    // An untracked order raises no signal when it is given, but its end is still reported. UNKNOWN
    // ends it just as TIMER_DONE does.
    CHECK(recorded().empty());
    answer(1, RequestEnum::STARBASE_LAUNCH_FLEET, State::TIMER_DONE);
    CHECK(recorded() == "removed;");
    beginUntracked(TransactionEvent::STARBASE_LAUNCH_FLEET);
    answer(2, RequestEnum::STARBASE_LAUNCH_FLEET, State::UNKNOWN);
    CHECK(recorded() == "removed;");
    CHECK(!context.get<TransactionModel>().ordered(TransactionEvent::STARBASE_LAUNCH_FLEET, ""));

    // Token 9 belongs to no order given here, yet the work is listed until it is done. The text
    // lacks "nothing sent", as the requests of the two untracked orders are still in the proxy.
    answer(9, RequestEnum::STARBASE_UPGRADE_BUILDING, State::SAVED, "another client's");
    CHECK(recorded() == "updated another client's;");
    answer(9, RequestEnum::STARBASE_UPGRADE_BUILDING, State::TIMER_DONE, "another client's");
    CHECK(recorded() == "removed;");
}

TEST_CASE_FIXTURE(TransactionFixture,
                  "transaction: after a speed-up or cancellation it is pending until the server answers") {
    begin("7.base1.building0", TransactionEvent::STARBASE_BUILDING_UPGRADE);
    answer(0, RequestEnum::STARBASE_UPGRADE_BUILDING, State::TIMER_RUNNING, "7.base1.building0");
    // Holds the transaction itself, so that its state can be read after later answers. The list is
    // keyed by token, so at(0) means token 0 and not the first entry.
    auto running = transactions().transactions().at(0);
    recorder->proxy.take<StarbaseUpgradeBuildingRequest>();

    // The arguments are the server's key, the token, whether to finish at once, the milliseconds
    // to save and the price. False makes it a NORMAL purchase.
    transactions().speedUpTransaction("key", 0, false, 60000, 12);
    auto faster = recorder->proxy.take<StarbaseSpeedUpTransactionRequest>();
    CHECK(faster->serverKey == "key");
    CHECK(faster->milliseconds == 60000);
    CHECK(faster->purchaseType == PurchaseTypeEnum::NORMAL);
    CHECK(faster->expectedCost.hardCurrencyCost == 12);
    CHECK(running->state == State::PENDING);

    answer(0, RequestEnum::STARBASE_SPEED_UP_TRANSACTION, State::TIMER_RUNNING, "7.base1.building0");
    // Two pieces of work now concern the same building under different tokens. The answers below
    // must end them separately.
    answer(-1, RequestEnum::STARBASE_REPAIR_BASE, State::TIMER_RUNNING, "7.base1.building0");
    recorded();  // a building can be repaired while it is upgraded
    // Work that isn't in the list can't be cancelled: no request goes out for it.
    TransactionVO ended;
    ended.token = 7;
    transactions().transactionCancel(ended);
    CHECK(recorder->proxy.quiet());
    transactions().transactionCancel(*running);
    CHECK(recorded() == "updated 7.base1.building0, nothing sent;");
    CHECK(recorder->proxy.take<StarbaseCancelTransactionRequest>()->serverKey == "key");
    CHECK(running->state == State::PENDING);
    // The cancellation is confirmed with the token and request kind of the original order, not
    // with those of the cancel request.
    answer(0, RequestEnum::STARBASE_UPGRADE_BUILDING, State::CANCELLED, "7.base1.building0");
    answer(-1, RequestEnum::STARBASE_REPAIR_BASE, State::TIMER_DONE, "7.base1.building0");
    CHECK_FALSE(context.get<TransactionModel>().last());  // speeding up and cancelling don't count as orders
}

TEST_CASE_FIXTURE(TransactionFixture,
                  "transaction: it is found by the building, ship, buff or research that it concerns") {
    CHECK(!transactions().getStarbaseBuildingTransaction("Base"));
    // The four orders get the tokens 0 to 3 in this sequence, and the checks below recognise them
    // by these numbers.
    begin("7.base1.building1", TransactionEvent::STARBASE_REFIT_BUILDING);
    begin("", TransactionEvent::STARBASE_RESEARCH);
    begin("7.base1.ship0", TransactionEvent::STARBASE_REFIT_SHIP);
    begin("7.base1.buff0", TransactionEvent::STARBASE_BUY_STORE_ITEM);
    // Turns "not found" into -1, which no order given here has as its token.
    auto token = [](const TransactionPtr& transaction) { return transaction ? transaction->token : -1; };
    const std::string category = model().getBuildingByID("7.base1.building1")->constructionCategory();
    CHECK(token(transactions().getStarbaseBuildingTransaction(category)) == 0);
    // An empty category leaves the search to the building's id alone.
    CHECK(token(transactions().getStarbaseBuildingTransaction("", "7.base1.building1")) == 0);
    CHECK(token(transactions().getStarbaseBuildingTransaction("", "7.base1.building0")) == -1);
    CHECK(transactions().getAllStarbaseBuildingTransactions().size() == 1);
    CHECK(token(transactions().getShipyardTransaction()) == 2);
    CHECK(token(transactions().getDockTransaction()) == -1);
    CHECK(token(transactions().getBuffTransaction("7.base1.buff0")) == 3);
    CHECK(token(transactions().getBuffTransaction("7.base1.buff1")) == -1);

    // The base lists a research as soon as it begins, but isResearched() is true only when it has ended.
    const std::string& lab = model().getResearchByID("Tech_VUR_Dreadnought2")->requiredBuildingClass();
    // The order has been given but has no id yet, so nothing connects it with this research, and
    // its record in the baseline counts as finished. The answer below supplies the id.
    CHECK(transactions().isResearched("Tech_VUR_Dreadnought2", lab));
    answer(1, RequestEnum::STARBASE_RESEARCH, State::TIMER_RUNNING, "Tech_VUR_Dreadnought2");
    CHECK(token(transactions().getStarbaseResearchTransactionByBuildingType(lab)) == 1);
    CHECK(!transactions().isResearched("Tech_VUR_Dreadnought2", lab));
    CHECK(transactions().isResearched("Tech_VUR_Dreadnought1", lab));
}

TEST_CASE_FIXTURE(TransactionFixture,
                  "transaction: requests carry the expected cost, and none is sent that the player can't afford") {
    auto dock = model().getBuildingByID("7.base1.building0");
    // The last two arguments are the place where the building stood before. The request carries
    // its present place, read from the building.
    transactions().starbaseMoveBuilding(dock, 3, 4);
    CHECK(recorder->proxy.take<StarbaseMoveBuildingRequest>()->locationX == dock->baseX);

    auto buff = prototypes().getBuffPrototype("RepairSpeed_1d");
    REQUIRE(buff);
    transactions().buyStoreItemTransaction(buff, "clientside_buff", 51);  // more than the player has
    CHECK(recorder->proxy.quiet());
    // The player has exactly 50, which is enough. The price leaves the wallet at once, before the
    // server has answered.
    transactions().buyStoreItemTransaction(buff, "clientside_buff", 50);
    auto purchase = recorder->proxy.take<StarbaseBuyStoreItemRequest>();
    CHECK(purchase->buffPrototype == "RepairSpeed_1d");
    CHECK(purchase->expectedCost.hardCurrencyCost == 50);
    CHECK(purchase->expectedCost.time_cost_milliseconds == buff->buildTimeSeconds() * 1000);
    CHECK(currentUser().wallet.premium() == 0);

    // Parts of hull blueprints cost 50 % more. The price is rounded up, and all four missing parts together are
    // cheaper.
    BlueprintData found;
    found.id = "7.blueprint1";
    found.blueprintPrototype = "Tech_VUR_Fighter3";
    context.get<BlueprintModel>().importPlayerBlueprints(found);
    auto& blueprint = *context.get<BlueprintModel>().getBlueprintByID(found.id);
    // A price of 7.5 per part fits the first two rows: 7.5 becomes 8, and 22.5 becomes 23. Four
    // parts would cost 30 at that rate, but the whole set is sold for 24.
    for (auto [parts, price] : {std::pair{1, 8}, {3, 23}, {4, 24}}) {
        transactions().buyBlueprintTransaction(blueprint, parts);
        CHECK(recorder->proxy.take<StarbaseBuyoutBlueprintRequest>()->expectedCost.hardCurrencyCost == price);
    }

    // Without a wallet nothing can be minted: a web page opens where the player can get one.
    FakePage page;
    page.given = Value::Map{{"wallet-page", "https://wallet.example"}};
    currentUser().name = "A&B";
    transactions().mintNFTTransaction(0, 1, "Tech_VUR_Fighter3");
    CHECK(recorder->proxy.quiet());
    REQUIRE(page.links.size() == 1);
    // The ampersand in the name has to be escaped as %26, or it would begin a new parameter of the
    // query.
    CHECK(page.links[0].starts_with("https://wallet.example/?atx_id=" + currentUser().id + "&name=A%26B&faction="));
    currentUser().playerWalletKey = "key";
    transactions().mintNFTTransaction(0, 1, "Tech_VUR_Fighter3");
    CHECK(recorder->proxy.take<StarbaseMintNFTRequest>()->tokenPrototype == "Tech_VUR_Fighter3");
    transactions().cancelContract("7.route1");
    CHECK(recorder->proxy.take<StarbaseCancelContractRequest>()->tradeRoutePersistence == "7.route1");

    auto& purchases = context.get<Purchases>();
    // Fills the stock up to its capacity first, so that the refund below has to go beyond it.
    base().deposit(unsigned(base().caps().alloy),
                   CurrencyEnum::ALLOY);  // refunds need no free capacity
    const double alloy = base().getAmount(CurrencyEnum::ALLOY), cost = purchases.checkCost(*dock).costs.alloy;
    purchases.refund(*dock);
    CHECK(base().getAmount(CurrencyEnum::ALLOY) == alloy + cost);

    transactions().starbaseRenamePlayer("Marlow");
    CHECK(recorder->proxy.take<StarbaseRenamePlayerRequest>()->expectedCost.hardCurrencyCost ==
          prototypes().getConstantPrototypeValueByName("playerRenamePrice").integer());
    // None of these orders has raised an update or a removal, although most of them sent a
    // request.
    CHECK(recorded().empty());
}

TEST_CASE_FIXTURE(TransactionFixture, "new session: unanswered orders of the last session are undone") {
    for (int i = 0; i < 2; ++i) ship("VUR_Corvette1", {});
    buff("RepairSpeed_1d");
    // A fleet with a sector is out, so it can be recalled.
    fleet("Patrol").sector = "sector.1";
    apply();
    CHECK(base().buffs().size() == 1);
    begin("7.base1.building0", TransactionEvent::STARBASE_BUILDING_UPGRADE);
    answer(0, RequestEnum::STARBASE_UPGRADE_BUILDING, State::TIMER_RUNNING, "7.base1.building0");
    auto placed = make<BuildingVO>();
    // The building exists on the client alone until the server has confirmed it. Undoing the order
    // must remove it.
    placed->id = "Harrow.clientside_building.1";
    placed->baseID = "7.base1";
    placed->setPrototype(prototypes().getBuildingPrototype("Pylon1"));
    model().addBuilding(placed);
    begin(placed->id, TransactionEvent::STARBASE_BUILDING_BUILD);
    FleetVO& away = *fleets().getFleet("7.base1.fleet0");
    transactions().dockRecallFleet(away);
    CHECK(away.state == FleetStateEnum::DOCKING);
    auto dock = model().getBuildingByID("7.base1.building0");
    const int home = dock->baseX;
    for (int steps = 0; steps < 2; ++steps) {
        // The building is moved first and its old place passed along, which is what an undo needs.
        // Two unanswered moves put it 10 beyond home.
        const int from = std::exchange(dock->baseX, dock->baseX + 5);
        transactions().starbaseMoveBuilding(dock, from, dock->baseY);
    }
    // Changes the client's model without an order. No undo belongs to it, so the next baseline has
    // to correct it.
    fleets().assignShipToFleet(away, fleets().getShip("7.base1.ship0"), 2);

    while (!recorder->proxy.quiet()) recorder->proxy.next<StarbaseMoveBuildingRequest>();
    transactions().endSession();
    const int from = std::exchange(dock->baseX, dock->baseX + 5);
    transactions().starbaseMoveBuilding(dock, from, dock->baseY);
    CHECK(recorder->proxy.quiet());  // nothing is sent between two sessions, as the next baseline wouldn't include it
    transactions().beginSession();
    // The building has been moved three times by 5, once of them between the sessions, and is back
    // at the start, not at one of the steps between.
    CHECK(dock->baseX == home);
    CHECK(away.state == FleetStateEnum::OUT);
    // Even the running upgrade is gone, as the server hasn't named it since the session ended. The
    // building that it concerned stays, unlike the one placed by the client.
    CHECK(transactions().transactions().empty());
    CHECK(!model().getBuildingByID(placed->id));
    CHECK(model().getBuildingByID("7.base1.building0"));

    // The next baseline lacks records that have disappeared meanwhile.
    baseline.buffs.clear();
    // Takes away the last building and the last ship. Building 0 and ship 0 remain, which is why
    // the counts below are 1.
    baseline.buildings.pop_back();
    baseline.ships.pop_back();
    apply();
    // Ship 0 was put into the fleet on the client alone, and the baseline knows nothing of that.
    CHECK(away.numOfShips() == 0);
    CHECK(fleets().ships().size() == 1);
    CHECK(fleets().builtShipCount() == 1);
    CHECK(base().buffs().empty());
    CHECK(base().buildings().size() == 1);
}

TEST_CASE_FIXTURE(TransactionFixture, "new session: work that the server names before the baseline goes on") {
    constexpr int UPGRADE = RequestEnum::STARBASE_UPGRADE_BUILDING;
    constexpr State RUNNING = State::TIMER_RUNNING;
    const std::string named = "7.base1.building0", forgotten = "7.base1.building1";
    for (const auto& [token, id] : {std::pair{0, named}, {1, forgotten}}) {
        begin(id, TransactionEvent::STARBASE_BUILDING_UPGRADE);
        answer(token, UPGRADE, RUNNING, id);
    }
    transactions().endSession();
    // After endSession() the server names two pieces of work: one ordered in the last session and
    // one under token -1. Both survive beginSession(), but the upgrade that isn't named again is
    // dropped.
    answer(0, UPGRADE, RUNNING, named);
    answer(-1, RequestEnum::STARBASE_REPAIR_FLEET, RUNNING, "7.base1.fleet0");
    transactions().beginSession();
    CHECK(transactions().getStarbaseBuildingTransaction("", named));
    CHECK_FALSE(transactions().getStarbaseBuildingTransaction("", forgotten));
    CHECK(transactions().getDockTransaction());
}

TEST_CASE_FIXTURE(Captain, "first login: the server may name work of any kind before the player's property") {
    auto& transactions = context.get<TransactionController>();
    // Puts the controller into the state before a session, with no baseline applied yet. The ids
    // named below therefore belong to nothing in the model, and handling them must not depend on
    // finding their objects.
    transactions.endSession();
    int token = 0;
    for (int request = 0; request < 60; ++request) {
        // Numbers that belong to no kind of order are skipped and use up no token.
        if (!OrderKind::ofRequest(request)) continue;
        CAPTURE(request);
        StarbaseTransactionResponse response;
        // Counts down from -1, so each piece of work has a token of its own and none of them looks
        // like an order of this client. In the end -token is the number of kinds tried.
        response.data->token = --token;
        response.data->messageID = request;
        response.data->state = State::TIMER_RUNNING;
        response.data->id = "7.base1.thing" + std::to_string(request);
        response.data->timeMS = response.data->serverTimeRemainingMS = 60'000;
        transactions.handleResponse(response);
    }
    apply();
    CHECK(int(transactions.transactions().size()) == -token);
}

TEST_CASE_FIXTURE(TransactionFixture, "restart of the base's server: only unanswered orders are undone") {
    const std::string running = "7.base1.building0", unanswered = "7.base1.building1";
    begin(running, TransactionEvent::STARBASE_BUILDING_UPGRADE);
    answer(0, RequestEnum::STARBASE_UPGRADE_BUILDING, State::TIMER_RUNNING, running);
    begin(unanswered, TransactionEvent::STARBASE_BUILDING_UPGRADE);
    // An untracked order isn't found in the list of transactions, so TransactionModel is asked for
    // it below.
    beginUntracked(TransactionEvent::STARBASE_UPDATE_FLEET, "7.base1.fleet0");
    transactions().beginSession();  // a repeated baseline: the answers will still come
    CHECK(transactions().getStarbaseBuildingTransaction("", unanswered));
    // From here on the unanswered orders can't expect an answer, but they are undone only when the
    // next session begins. The running upgrade has had an answer and stays.
    transactions().loseAnswers();
    transactions().beginSession();
    CHECK_FALSE(transactions().getStarbaseBuildingTransaction("", unanswered));
    CHECK_FALSE(context.get<TransactionModel>().ordered(TransactionEvent::STARBASE_UPDATE_FLEET, "7.base1.fleet0"));
    CHECK(transactions().getStarbaseBuildingTransaction("", running));
}

TEST_CASE_FIXTURE(TransactionFixture, "ended work: late and repeated answers are ignored") {
    const std::string dock = "7.base1.building0";
    for (const State end : {State::TIMER_DONE, State::CANCELLED}) {
        begin(dock, TransactionEvent::STARBASE_BUILDING_UPGRADE);
        // The tokens go on counting from one pass to the next, so the current one is asked for.
        const int token = context.get<TransactionModel>().last()->token;
        auto tell = [&](State state) { answer(token, RequestEnum::STARBASE_UPGRADE_BUILDING, state, dock); };
        tell(State::TIMER_RUNNING);
        tell(end);
        recorded();
        // One late answer claims that the work still runs, the other repeats its end. The first
        // must not bring the order back, and the second must not report another removal.
        for (const State late : {State::TIMER_RUNNING, end}) tell(late);
        CHECK(recorded().empty());
        CHECK(transactions().transactions().empty());
    }
}

TEST_CASE_FIXTURE(TransactionFixture,
                  "recycling: a ship is removed once it is recycled, but not if the server refuses") {
    ship("VUR_Corvette1", {});
    apply();
    constexpr int REQUEST = RequestEnum::STARBASE_RECYCLE_SHIP;
    // The refusal comes first because the ship has to be there for the second pass, which removes
    // it.
    for (State end : {State::FAILED, State::TIMER_DONE}) {
        begin("7.base1.ship0", TransactionEvent::STARBASE_RECYCLE_SHIP);
        int token = transactions().getShipyardTransaction()->token;
        answer(token, REQUEST, State::SAVED, "7.base1.ship0");
        CHECK(fleets().getShip("7.base1.ship0"));
        answer(token, REQUEST, end, "7.base1.ship0");
        CHECK(!transactions().getShipyardTransaction());
        // Both sides are truth values: the ship is missing exactly if the work was done.
        CHECK(!fleets().getShip("7.base1.ship0") == (end == State::TIMER_DONE));
    }
}

TEST_CASE_FIXTURE(TransactionFixture,
                  "transaction: the first answer can already name the repaired building or the research") {
    // One order covers the whole base, so the server answers it once per building with the same
    // token 0. The first answer must not keep the second from being applied.
    transactions().starbaseRepairBuildings(PurchaseTypeEnum::NORMAL);
    for (const char* id : {"7.base1.building0", "7.base1.building1"}) {
        // Health is set to 0 just before the answer, so a value above 0 can come from this answer
        // alone.
        model().getBuildingByID(id)->setCurrentHealth(0);
        answer(0, RequestEnum::STARBASE_REPAIR_BASE, State::SAVED, id);
        CHECK(model().getBuildingByID(id)->currentHealth() > 0);
    }
    begin("", TransactionEvent::STARBASE_RESEARCH);
    // The order was given without an id, and its only answer both names the research and ends it.
    // The record with that name must go, while the other research stays.
    answer(1, RequestEnum::STARBASE_RESEARCH, State::CANCELLED, "Tech_VUR_Dreadnought2");
    CHECK(!model().getResearchByID("Tech_VUR_Dreadnought2"));
    CHECK(model().getResearchByID("Tech_VUR_Dreadnought1"));
}

TEST_CASE_FIXTURE(TransactionFixture,
                  "building moves: after two overlapping moves the building stands where the server has it") {
    constexpr State DONE = State::TIMER_DONE, FAILED = State::FAILED;
    // steps tells how many moves of 5 the building ends away from its start. Both moves are sent
    // before either is answered. If the first fails and the second succeeds, it is 2 and not 1,
    // since a move names a place and not a distance: the server puts the building at home + 10.
    struct {
        State answers[2];
        int steps;
    } constexpr CASES[]{{{DONE, DONE}, 2}, {{DONE, FAILED}, 1}, {{FAILED, DONE}, 2}, {{FAILED, FAILED}, 0}};
    auto dock = model().getBuildingByID("7.base1.building0");
    for (const auto& [answers, steps] : CASES) {
        // Read anew in each case, because the building starts where the last case has left it.
        const int home = dock->baseX;
        std::vector<int> tokens;
        for (int i = 0; i < 2; ++i) {
            const int from = std::exchange(dock->baseX, dock->baseX + 5);
            transactions().starbaseMoveBuilding(dock, from, dock->baseY);
            tokens.push_back(recorder->proxy.take<StarbaseMoveBuildingRequest>()->token);
        }
        for (int i = 0; i < 2; ++i) answer(tokens[std::size_t(i)], RequestEnum::STARBASE_MOVE_BUILDING, answers[i]);
        CHECK(dock->baseX == home + 5 * steps);
    }
}

TEST_CASE_FIXTURE(TransactionFixture,
                  "refusals: a toast shows the server's reason, but none appears for cancelled work") {
    struct Reader : Object {
        void read(ToastEvent& event) { told = event.nextString(); }
        std::string told;
    };
    auto reader = make<Reader>();
    context.events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Reader::read>(reader.get()));
    constexpr State FAILED = State::FAILED, CANCELLED = State::CANCELLED;
    using Type = TransactionEvent;
    struct {
        const char* type;
        int request;
        State end;
        // reason is what the server writes, and told is the end of the expected text key. An empty
        // told means that no toast may appear.
        const char *reason, *told;
    } constexpr CASES[]{
        {Type::STARBASE_BUILDING_UPGRADE, RequestEnum::STARBASE_UPGRADE_BUILDING, FAILED, "too dear", "too dear"},
        {Type::STARBASE_LAUNCH_FLEET, RequestEnum::STARBASE_LAUNCH_FLEET, FAILED, "still in the dock",
         "still in the dock"},
        {Type::STARBASE_RENAME_PLAYER, RequestEnum::STARBASE_RENAME_PLAYER, FAILED, "name taken", "name taken"},
        {Type::STARBASE_RESEARCH, RequestEnum::STARBASE_RESEARCH, FAILED, "words of another server", "other"},
        {Type::STARBASE_RESEARCH, RequestEnum::STARBASE_RESEARCH, CANCELLED, "too dear", ""},
        {Type::STARBASE_RECALL_FLEET, RequestEnum::STARBASE_RECALL_FLEET, FAILED, "it fights", ""}};
    for (const auto& one : CASES) {
        CAPTURE(one.type);
        begin("7.base1.building0", one.type);
        answer(context.get<TransactionModel>().last()->token, one.request, one.end, "", one.reason);
        // exchange() empties the reader, so a toast from one case can't be taken for that of the
        // next. The first character of told decides whether a key is expected at all.
        CHECK(std::exchange(reader->told, "") == (*one.told ? std::string("CodeString.Refusal.") + one.told : ""));
    }
    // An order that is lost with its session is undone without a toast, as the server hasn't
    // refused it.
    begin("7.base1.building0", Type::STARBASE_BUILDING_UPGRADE);
    transactions().endSession();
    transactions().beginSession();
    CHECK(reader->told.empty());
}

TEST_CASE_FIXTURE(TransactionFixture,
                  "refusals: the order's changes are undone, even if the server had begun to save them") {
    // Refuses the order given last, after an answer that it is being saved. That answer must not
    // make the client forget how to undo the order.
    auto refuse = [this](int request) {
        const int token = context.get<TransactionModel>().last()->token;
        answer(token, request, State::SAVING);
        answer(token, request, State::FAILED);
    };
    fleet("Patrol");
    // Ship 0 stands in the fleet at index 1 and is damaged, and ship 1 belongs to no fleet.
    ship("VUR_Corvette1", {}, "7.base1.fleet0", 1).currentHealth = 0.5;
    ship("VUR_Corvette1", {});
    apply();
    FleetVO& patrol = *fleets().getFleet("7.base1.fleet0");
    // A copy, since the order below changes the fleet's own list.
    const FleetVO::Ships ships = patrol.ships();

    // The new list has ship 1 at index 0 and nothing at index 1, so ship 0 leaves the fleet. The
    // refusal has to restore both places.
    transactions().dockUpdateFleet(patrol, {fleets().getShip("7.base1.ship1")});
    CHECK(patrol.ships()[0]);
    CHECK(!patrol.ships()[1]);
    refuse(RequestEnum::STARBASE_UPDATE_FLEET);
    CHECK(patrol.ships() == ships);
    // The list holds the ship outside the fleet: ship 1 is back in it, and ship 0 isn't.
    CHECK(fleets().ships().size() == 1);

    transactions().dockChangeFleetName(patrol, "Vanguard");
    refuse(RequestEnum::STARBASE_RENAME_FLEET);
    CHECK(patrol.name() == "Patrol");

    transactions().dockRepairShip(patrol, PurchaseTypeEnum::INSTANT);
    CHECK(patrol.currentHealth() == 1);
    refuse(RequestEnum::STARBASE_REPAIR_FLEET);
    CHECK(patrol.currentHealth() == 0.5);
    transactions().dockRepairShip(patrol, PurchaseTypeEnum::NORMAL);
    // The refusal must not bring back the 0.5 from before the order, since the baseline has
    // meanwhile brought a newer value.
    baseline.ships[0]->currentHealth = 0.75;  // the server has repaired a part
    apply();
    refuse(RequestEnum::STARBASE_REPAIR_FLEET);
    CHECK(patrol.currentHealth() == 0.75);

    // A baseline that was sent before the order doesn't bring the recycled building back.
    auto dock = model().getBuildingByID("7.base1.building0");
    // Asks the grid whether the building could be placed where it stands. It can't if its cells
    // are taken, so after the refusal this shows that the building occupies them again.
    const auto fits = [&] { return base().grid().confirmAddToGrid(*dock) == StarbaseGrid::ALL_CLEAR; };
    transactions().starbaseRecycleBuilding(dock);
    apply();
    CHECK(!model().getBuildingByID(dock->id));
    refuse(RequestEnum::STARBASE_RECYCLE_BUILDING);
    // Compares pointers: the same object has returned, so pointers to it held elsewhere stay good.
    CHECK(model().getBuildingByID(dock->id) == dock);
    CHECK(!fits());

    baseline.missions.push_back(make<MissionData>());
    baseline.missions.back()->missionPrototype = "VUR_Ch1_M4";
    apply();
    auto mission = context.get<MissionModel>().currentMission();
    transactions().missionAccept(mission);
    CHECK(mission->accepted);
    refuse(RequestEnum::STARBASE_MISSION_ACCEPT);
    CHECK(!mission->accepted);
    transactions().missionAcceptRewards(mission);
    CHECK(mission->rewardAccepted);
    refuse(RequestEnum::STARBASE_MISSION_ACCEPT_REWARDS);
    CHECK(!mission->rewardAccepted);

    std::string told;
    StarbaseNegotiateContractRequest contract;
    // The callback hears of a refusal too, as false, and is called once for it.
    transactions().requestContract(contract, [&](bool signs) { told += signs ? "signed;" : "refused;"; });
    refuse(RequestEnum::STARBASE_NEGOTIATE_CONTRACT);
    CHECK(told == "refused;");
}

TEST_CASE_FIXTURE(TransactionFixture, "palladium: new palladium is celebrated, refunded palladium isn't") {
    unsigned& premium = baseline.players[0]->premium;
    baseline.update = true;
    currentUser().wallet.onPremiumChange.add(on<&Recorder::onPremium>(recorder.get()));
    // The wallet is now 20 below the baseline, which still has the full amount. Applying it adds
    // these 20 again, and that must not look like a gift.
    currentUser().wallet.withdraw(20, CurrencyEnum::PREMIUM);  // paid in advance for an order that the server refuses
    apply();
    CHECK(recorded().empty());
    CHECK(currentUser().wallet.premium() == premium);

    begin("7.base1.building0", TransactionEvent::STARBASE_BUILDING_UPGRADE);
    answer(0, RequestEnum::STARBASE_UPGRADE_BUILDING, State::TIMER_RUNNING, "7.base1.building0");
    transactions().transactionCancel(*transactions().transactions().at(0));
    recorded();
    // While a cancellation is pending, a rise of the balance is taken for its refund, so these 30
    // aren't celebrated.
    premium += 30;
    apply();
    CHECK(recorded().empty());
    answer(0, RequestEnum::STARBASE_UPGRADE_BUILDING, State::CANCELLED, "7.base1.building0");
    recorded();

    // No order is open any more, so this rise counts as new palladium.
    premium += 100;
    apply();
    CHECK(recorded() == "palladium!;");
    CHECK(currentUser().wallet.getPrevAddedAmount(CurrencyEnum::PREMIUM) == 100);
}

TEST_CASE_FIXTURE(TransactionFixture,
                  "cancelled work: a toast names the refund, but not if a lost connection has ended the work") {
    const std::string dock = "7.base1.building0";
    building("CommandCenter7");  // its capacity leaves room for credits
    // A reference into the baseline: a change to credits reaches the client with the next apply().
    // It stays valid when the stock is assigned as a whole further down.
    double& credits = baseline.bases[0]->stock.credits = 100;
    baseline.update = true;
    apply();
    context.events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Recorder::onToast>(recorder.get()));
    // Giving the order and cancelling it take one token each, so the orders themselves have 0, 2
    // and 4.
    for (int token : {0, 2, 4}) {
        begin(dock, TransactionEvent::STARBASE_BUILDING_UPGRADE);
        answer(token, RequestEnum::STARBASE_UPGRADE_BUILDING, State::TIMER_RUNNING, dock);
        transactions().transactionCancel(*transactions().transactions().at(token));
        recorded();
        if (token == 0) {
            // The refund comes before the answer here, so the toast can name what the balances
            // have gained: 30 palladium and 50 credits.
            credits += 50;
            baseline.players[0]->premium += 30;  // paid to speed it up
            apply();
            answer(token, RequestEnum::STARBASE_UPGRADE_BUILDING, State::CANCELLED, dock);
            CHECK(recorded() == "You receive 30 palladium and: 50 credits;removed;");
            // With a full stock the next refund can't show as a gain. The toast in the next pass
            // names the price of Dock2 instead, the level to which Dock1 was being upgraded.
            baseline.bases[0]->stock = base().caps();
            apply();
        } else if (token == 2) {
            answer(token, RequestEnum::STARBASE_UPGRADE_BUILDING, State::CANCELLED, dock);
            const auto level = prototypes().getBuildingPrototype("Dock2");
            const double price = context.get<Purchases>().checkCost(*level).costs.credits;
            CHECK(recorded() ==
                  "CodeString.BuildRecycle.Refund " + StringUtil::commaFormatNumber(price) + " credits;removed;");
        } else {
            transactions().endSession();
            // The work has disappeared with the old session and wasn't confirmed as cancelled, so
            // no refund may be announced.
            transactions().beginSession();
            CHECK(recorded().find("credits") == std::string::npos);
        }
    }
}

TEST_CASE_FIXTURE(TransactionFixture, "cancelled work: the toast waits until the server has sent the refund") {
    building("CommandCenter7");  // its capacity leaves room for credits
    double& credits = baseline.bases[0]->stock.credits = 100;
    baseline.update = true;
    apply();
    context.events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Recorder::onToast>(recorder.get()));
    begin("7.base1.building0", TransactionEvent::STARBASE_BUILDING_UPGRADE);
    answer(0, RequestEnum::STARBASE_UPGRADE_BUILDING, State::TIMER_RUNNING, "7.base1.building0");
    transactions().transactionCancel(*transactions().transactions().at(0));
    recorded();
    answer(0, RequestEnum::STARBASE_UPGRADE_BUILDING, State::CANCELLED, "7.base1.building0");
    // The answer has come before any change of the balances, so there is nothing to name yet.
    CHECK(recorded() == "removed;");
    // Listens for celebrations as well. The expected text below contains none, so refunded
    // palladium isn't taken for new.
    currentUser().wallet.onPremiumChange.add(on<&Recorder::onPremium>(recorder.get()));
    credits += 50;
    baseline.players[0]->premium += 30;
    // The same baseline is applied twice. The first time brings the toast, and the second time
    // must not repeat it.
    for (const char* told : {"You receive 30 palladium and: 50 credits;", ""}) {
        apply();
        CHECK(recorded() == told);
    }

    const std::string patrol = fleet("Patrol").id;  // it has no ships, so its repair is free
    apply();
    // The tokens 0 and 1 went to the upgrade above and its cancellation, so the two repairs have 2
    // and 4.
    for (const int token : {2, 4}) {
        begin(patrol, TransactionEvent::STARBASE_REPAIR_FLEET);
        answer(token, RequestEnum::STARBASE_REPAIR_FLEET, State::TIMER_RUNNING, patrol);
        transactions().transactionCancel(*transactions().transactions().at(token));
        recorded();
        // With token 2 there is palladium to give back, so a toast appears although the credits
        // are 0. With token 4 nothing comes back, and the work is removed silently.
        baseline.players[0]->premium += token == 2 ? 30 : 0;  // paid to speed it up
        apply();
        answer(token, RequestEnum::STARBASE_REPAIR_FLEET, State::CANCELLED, patrol);
        CHECK(recorded() == (token == 2 ? "You receive 30 palladium and: 0 credits;removed;" : "removed;"));
        // Income after the end of the work must not be announced as a late refund.
        credits += 50;  // the base's income
        apply();
        CHECK(recorded().empty());
    }

    const std::string center = "7.base1.building2";
    auto building = model().getBuildingByID(center);
    begin(center, TransactionEvent::STARBASE_BUILDING_UPGRADE);
    answer(6, RequestEnum::STARBASE_UPGRADE_BUILDING, State::TIMER_RUNNING, center);
    transactions().transactionCancel(*transactions().transactions().at(6));
    answer(6, RequestEnum::STARBASE_UPGRADE_BUILDING, State::CANCELLED, center);
    // Ordering the upgrade again right after the cancellation spends the refund before the client
    // has seen it.
    transactions().starbaseUpgradeBuilding(building, building->prototype(), PurchaseTypeEnum::NORMAL);
    recorded();
    // The stock was 250 before. At 50 it has fallen, and at 500 it has risen, but that rise is no
    // longer connected with the cancelled work.
    for (double stock : {50, 500}) {  // the refund has been spent again; later the base has earned something
        credits = stock;
        apply();
        CHECK(recorded() == "");
    }
}

TEST_CASE_FIXTURE(TransactionFixture,
                  "refit: a ship returns to its place in the fleet once changes to that fleet are answered") {
    fleet("First Watch");
    ShipData& record = ship("VUR_Fighter1", {});  // in the yard since an earlier session
    apply();
    FleetVO& first = *fleets().fleets()[0];
    int token = 0;
    // Answers for a refit without an order of this client, hence the token -1. The ship's id
    // connects the answers with the ship.
    auto work = [&](State state) { answer(-1, RequestEnum::STARBASE_REFIT_SHIP, state, record.id); };
    const struct {
        State end;
        bool changes;
        State answer = State::TIMER_DONE;  // to the fleet's change; some servers only say that it is saved
    } CASES[] = {{State::CANCELLED, true},
                 {State::CANCELLED, false},
                 {State::TIMER_DONE, true, State::SAVED},
                 {State::TIMER_DONE, true},
                 {State::TIMER_DONE, false}};
    for (const auto& [end, changes, answered] : CASES) {
        CAPTURE(end);
        serverKey += "'";  // each refit is a work of its own
        // Each case starts with the ship outside the fleet, wherever the last one has left her.
        fleets().removeShipFromFleet(record.id);
        work(State::TIMER_RUNNING);
        CHECK_FALSE(fleets().getShip(record.id)->built);
        // The server's record now names the fleet and index 2, and it arrives while the refit is
        // still listed as running.
        record.fleetOwner = first.id;
        record.positionIndex = 2;
        record.buildState = StarbaseBuildStateEnum::DONE;
        fleets().importShipData(record);
        // Sends the fleet's present ships, without the one being refitted, as an unanswered
        // change.
        if (changes) transactions().dockUpdateFleet(first, first.ships());
        work(end);
        // While that change is unanswered, the ship stays out, since its list doesn't contain her.
        // Without a change she takes index 2 as soon as the refit ends, whether it was done or
        // cancelled.
        CHECK(first.getShipIndexByID(record.id) == (changes ? -1 : 2));
        // Only changes to the fleet use up tokens here, so the count moves on in these cases
        // alone.
        if (changes) answer(token++, RequestEnum::STARBASE_UPDATE_FLEET, answered, first.id);
        CHECK(first.getShipIndexByID(record.id) == 2);
    }
    fleets().removeShipFromFleet(record.id);
    baseline.update = true;
    // No work is involved this time. The record in the baseline still names the fleet and index 2,
    // and that is enough.
    apply();  // the new baseline puts the ship into its fleet
    CHECK(first.getShipIndexByID(record.id) == 2);
}

TEST_CASE_FIXTURE(TransactionFixture,
                  "fleets: a ship that was taken out stays out, though an older record still names her place") {
    const std::string id = fleet("First Watch").id;
    for (int slot : {0, 1}) ship("VUR_Fighter1", {}, id, slot);
    apply();
    FleetVO& watch = *fleets().getFleet(id);
    baseline.update = true;
    // The two ships are taken out one after the other. The first order ends with SAVED and the
    // second with TIMER_DONE, and both must settle the change.
    for (const auto& [slot, end] : {std::pair{0, State::SAVED}, {1, State::TIMER_DONE}}) {
        FleetVO::Ships ships = watch.ships();
        ships[slot] = nullptr;
        transactions().dockUpdateFleet(watch, ships);
        // This baseline still has the ship in her old place. Neither it nor the answer that
        // follows may put her back.
        apply();
        answer(context.get<TransactionModel>().last()->token, RequestEnum::STARBASE_UPDATE_FLEET, end, id);
        CHECK(watch.ships() == ships);
        // Now the server's record agrees with the order, which is the starting point for the next
        // ship.
        baseline.ships[slot]->fleetOwner.clear();
        apply();
    }
}
