#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include "controller/transaction/TransactionController.h"
#include "controller/transaction/requirements/Requirements.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SceneModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "pavrel/View.h"
#include "tests/play/Session.h"

namespace {

struct Builder : Session {
    StarbaseModel& starbases = context.get<StarbaseModel>();
    BaseVO& base = *starbases.currentBase();

    Builder() { closeWindows(); }  // greetings and offers come first
    void closeWindows() {
        pass(2000);
        while (ViewController::instance().modalHasFocus()) {
            Hand::press(SDLK_ESCAPE);
            pass(600);
        }
    }
    void press(const std::string& text) {
        await([&] { return sees(text); });
        pass(600);  // its window slides in
        click(text);
    }
    std::shared_ptr<BuildingVO> newest() { return base.buildings()[base.buildings().size() - 1]; }
    // On the stage, where a building of this kind has room.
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
                if (Rectangle{200, 150, 800, 450}.contains(seen)) return seen;
            }
        FAIL("The base is full");
        return {};
    }
};

}  // namespace

TEST_CASE("a turret is ordered, placed, hurried, and armed with what has just been researched") {
    Builder session;
    const int turrets = session.base.getBuildingCount("PointDefensePlatform");
    session.press("BUILD");
    session.press("DEFENSE");
    session.press("TURRET " + std::to_string(turrets) + "/8");
    session.look("turret");
    session.press("BUILD");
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
    session.press("SPEED UP");
    session.pass(900);
    session.look("store");
    session.press("FREE");
    session.await([&] { return !transactions.getStarbaseBuildingTransaction("", turret->id); });
    session.closeWindows();

    // What he wants needs a better laboratory: the way there is told.
    session.press("RESEARCH");
    session.press("WEAPONS");
    session.press("TURRET WEAPONS");
    session.press("SENTINEL MOUNT III");
    session.pass(600);
    session.look("missing");
    session.press("WEAPONS LAB level 6");
    session.pass(600);
    session.look("laboratory");
    session.press("UPGRADE NOW");
    auto& requirements = session.context.get<Requirements>();
    auto& prototypes = session.context.get<PrototypeModel>();
    auto research = prototypes.getResearchPrototypeByName("Tech_SentinelMount3");
    session.await([&] { return requirements.canPurchaseResearch(*research).allMet(); });
    session.press("SENTINEL MOUNT III");
    session.press("RESEARCH NOW");
    session.await([&] { return requirements.isResearched(research->name()); });

    session.pass(600);
    session.click(session.place(turret->id));
    session.press("REFIT");
    session.press("EMPTY SLOT");
    session.press("SENTINEL MOUNT III");
    session.pass(600);
    session.look("refit");
    session.press("REFIT NOW");
    session.await([&] { return !turret->modules().empty() && turret->refitModules().empty(); });
    CHECK(turret->modules().begin()->second->name() == "SentinelMount3");
    session.pass(600);
    session.look("armed");
}
