#include <doctest/doctest.h>

#include <algorithm>

#include "controller/transaction/TransactionController.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SceneModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "requirements/Requirements.h"
#include "tests/play/Session.h"

namespace {

struct Builder : Session {
    static constexpr Rectangle SIGHT{200, 150, 800, 450};  // part of the stage that no panel covers
    StarbaseModel& starbases = context.get<StarbaseModel>();
    BaseVO& base = *starbases.currentBase();

    Builder() { clearDesk(); }  // closes the windows that open at the start
    std::shared_ptr<BuildingVO> newest() { return base.buildings()[base.buildings().size() - 1]; }
    enum Health { WHOLE, DAMAGED };
    // A building of this class, in this state, that no panel covers.
    std::shared_ptr<BuildingVO> inSight(const std::string& itemClass, Health health = WHOLE) {
        for (auto& building : base.buildings())
            if (building->itemClass() == itemClass && (building->currentHealth() < 1) == (health == DAMAGED) &&
                SIGHT.contains(place(building->id)))
                return building;
        FAIL("Out of sight: " << itemClass);
        return nullptr;
    }
    // A position on the stage where the base has room for a building of this kind, and no panel covers it.
    Point freePlace(const std::string& kind) {
        constexpr int FROM = 240, TO = 340, CELL = 5;
        BuildingVO planned;
        planned.setPrototype(context.get<PrototypeModel>().getBuildingPrototype(kind));
        const SceneModel& scene = context.get<SceneModel>();
        for (planned.baseX = FROM; planned.baseX < TO; planned.baseX += CELL)
            for (planned.baseY = FROM; planned.baseY < TO; planned.baseY += CELL) {
                if (base.grid().confirmAddToGrid(planned) != StarbaseGrid::ALL_CLEAR) continue;
                const Point at = StarbaseGrid::convertBuildingGridToIso(planned);
                const Point seen{(at.x - scene.viewArea().x) * scene.zoom(),
                                 (at.y - scene.viewArea().y) * scene.zoom()};
                if (SIGHT.contains(seen)) return seen;
            }
        FAIL("The base is full");
        return {};
    }
};

}  // namespace

TEST_CASE("turret: it can be built, sped up and fitted with a newly researched weapon") {
    Builder session;
    const int turrets = session.base.getBuildingCount("PointDefensePlatform");
    session.choose("BUILD");
    session.choose("DEFENSE");
    session.choose("TURRET " + std::to_string(turrets) + "/8");
    session.look("turret");
    session.choose("BUILD");
    session.pass(600);
    const Point place = session.freePlace("PointDefensePlatform1");
    session.point(place);
    session.look("in the hand");
    session.click(place);
    auto& transactions = session.context.get<TransactionController>();
    session.await([&] { return session.newest()->built(); });
    auto turret = session.newest();
    CHECK(session.base.getBuildingCount("PointDefensePlatform") == turrets + 1);
    CHECK(transactions.getStarbaseBuildingTransaction("", turret->id));
    session.pass(300);
    session.look("under construction");

    session.click(session.place(turret->id));
    session.choose("SPEED UP");
    session.pass(900);
    session.look("store");
    session.choose("FREE");
    session.await([&] { return !transactions.getStarbaseBuildingTransaction("", turret->id); });
    session.clearDesk();

    // The weapon's research requires a better weapons lab. A click on this requirement leads to the lab's upgrade.
    session.choose("RESEARCH");
    session.choose("WEAPONS");
    session.choose("TURRET WEAPONS");
    session.choose("SENTINEL MOUNT III");
    session.pass(600);
    session.look("missing");
    session.choose("WEAPONS LAB level 6");
    session.pass(600);
    session.look("laboratory");
    session.choose("UPGRADE NOW");
    auto& requirements = session.context.get<Requirements>();
    auto& prototypes = session.context.get<PrototypeModel>();
    auto research = prototypes.getResearchPrototypeByName("Tech_SentinelMount3");
    session.await([&] { return requirements.canPurchaseResearch(*research).allMet(); });
    session.choose("SENTINEL MOUNT III");
    session.choose("RESEARCH NOW");
    session.await([&] { return requirements.isResearched(research->name()); });

    session.pass(600);
    session.click(session.place(turret->id));
    session.choose("REFIT");
    session.choose("EMPTY SLOT");
    session.choose("SENTINEL MOUNT III");
    session.pass(600);
    session.look("refit");
    session.choose("REFIT NOW");
    session.await([&] { return !turret->modules().empty() && turret->refitModules().empty(); });
    CHECK(turret->modules().begin()->second->name() == "SentinelMount3");
    session.pass(600);
    session.look("armed");
}

TEST_CASE("base: buildings can be repaired, refitted and scrapped, and a blueprint completed") {
    Builder session;
    auto& requirements = session.context.get<Requirements>();
    auto shield = session.inSight("ShieldGenerator");
    session.click(session.place(shield->id));
    session.choose("REFIT");
    session.choose("EMPTY SLOT");
    session.choose("ADD");
    session.choose("REFIT NOW");
    session.await([&] { return !shield->modules().empty() && shield->refitModules().empty(); });
    CHECK(shield->forceShielding() > 0);
    session.pass(600);

    auto turret = session.inSight("PointDefensePlatform");
    const unsigned alloy = session.base.stock().alloy;
    session.click(session.place(turret->id));
    session.choose("UPGRADE");
    session.choose("SCRAP");
    session.await([&] { return session.sees("CANCEL"); });
    session.choose("SCRAP");
    session.pass(1000);  // time for the server's answer, which could undo the order
    CHECK_FALSE(session.starbases.getBuildingByID(turret->id));
    CHECK(session.base.stock().alloy > alloy);

    session.choose("RESEARCH");
    session.choose("WEAPONS");
    session.choose("BLUEPRINTS");
    session.choose("TUNED PULSE LASER 2/4");
    session.await([&] { return session.sees("BUY 1 PART"); });
    session.choose("COMPLETE");
    session.choose("YES");
    session.await([&] { return !session.sees("BLUEPRINTS"); });
    session.choose("RESEARCH");
    session.choose("TUNED PULSE LASER");
    session.choose("RESEARCH NOW");
    session.await([&] { return requirements.isResearched("Tech_PulseLaser_Uncommon"); });
    session.clearDesk();

    // Repairs come last, because nothing can be scrapped while they are under way.
    auto tower = session.inSight("Surveillance", session.DAMAGED);
    auto wreck = *std::ranges::find(session.base.buildings(), 0, &BuildingVO::currentHealth);
    session.click(session.place(tower->id));
    session.choose("REPAIR");
    session.await([&] { return session.sees("DAMAGE REPORT"); });
    session.choose("REPAIR");
    session.await([&] { return tower->buildState == StarbaseBuildStateEnum::REPAIRING; });
    session.click(session.place(tower->id));
    session.choose("SPEED UP");
    // The tower's repair takes too long to be finished for free: select the destroyed turret, the second in the list.
    // It stays selected when the first turret is repaired, because the store then selects the first repair that is
    // left.
    session.choose("Turret");
    session.choose("FREE");
    auto repair = session.context.get<TransactionController>().getBaseRepairTransaction(wreck->id);
    CHECK((!repair || repair->timeRemainingMS() <= 0));  // otherwise it ends by itself, after four minutes
    session.await([&] { return wreck->currentHealth() == 1; });
}
