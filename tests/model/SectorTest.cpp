/*
 * Checks two models. The sector model holds the present sector and the names of possible
 * destinations, and tells its listeners of changes; the scene model keeps a view of the screen's
 * size inside a larger scene. The sector records are built by hand, while the prototypes they
 * refer to come from the GameData fixture.
 */
#include <doctest/doctest.h>

#include "model/sector/SceneModel.h"
#include "model/sector/SectorModel.h"
#include "platform/DeviceMetrics.h"
#include "service/server/incoming/data/SectorRecords.h"
#include "tests/model/GameData.h"
#include "tests/platform/Display.h"

namespace {

std::shared_ptr<SectorData> sector(const char* id, const char* prototype = "VUR_Home") {
    auto data = make<SectorData>();
    data->id = id;
    data->prototype = prototype;
    data->sectorName = "Ostara";
    data->neighborhood = -1;
    return data;
}

struct Ear : Object {
    std::vector<std::string> heard;
    void onSector(const std::string& id) { heard.push_back(id); }
    void onFleet() { heard.push_back("fleet"); }
};

}  // namespace

TEST_CASE_FIXTURE(GameData, "sector model: has the present sector, and the names of the destinations") {
    SectorModel model;
    auto ear = make<Ear>();
    model.addSectorChangeListener(on<&Ear::onSector>(ear.get()));
    model.addSelectedFleetIDChangedListener(on<&Ear::onFleet>(ear.get()));
    model.updateSector(*sector("s1"));
    // Setting the same fleet again still tells the listeners, so "fleet" is heard twice.
    model.setFocusFleetID("f");
    model.setFocusFleetID("f");
    CHECK(ear->heard == std::vector<std::string>{"s1", "fleet", "fleet"});
    CHECK(model.sectorFaction() == "VUR");
    CHECK(model.width() == 8000);
    CHECK(model.neighborhood() == -1);
    // A sector whose prototype doesn't exist still becomes the present one, with no faction and a
    // width of 0.
    model.updateSector(*sector("s2", "Nowhere"));
    CHECK(model.sectorID() == "s2");
    CHECK(model.sectorFaction() == "");
    CHECK(model.width() == 0);

    model.addDestinations({sector("a"), sector("b")});
    model.addPrivateDestinations({sector("c")});
    // New destinations replace the earlier ones, so "a" is forgotten, but the private "c" stays.
    model.addDestinations({sector("b")});
    CHECK(model.getSectorNameFromID("a") == "");
    CHECK(model.getSectorNameFromID("b").starts_with("Ostara"));
    CHECK(model.getSectorNameFromID("c").starts_with("Ostara"));
}

TEST_CASE("scene: the view stays inside it") {
    Display display;  // 200 pixels wide
    DeviceMetrics::init(PlatformEnum::BROWSER);
    double width = DeviceMetrics::WIDTH_PIXELS(), height = DeviceMetrics::HEIGHT_PIXELS();
    SceneModel scene;
    scene.init();
    scene.buildScene(3000, 2000);
    CHECK(scene.viewArea() == Rectangle{1500 - width / 2, 1000 - height / 2, width, height});
    scene.setFocus(10, 10);
    CHECK(scene.focus() == Point{width / 2, height / 2});
    scene.setFocus(3000, 2000);
    CHECK(scene.viewArea() == Rectangle{2999 - width, 1999 - height, width, height});
    scene.setZoom(2);
    // At zoom 2 the view shows half the width, so the focus can come as near to the edge as width
    // / 4.
    scene.adjustFocus(-5000, 0);
    CHECK(scene.focus().x == width / 4);
    scene.cleanup();
    CHECK(scene.zoom() == 1);
    CHECK(!scene.ready());
    scene.buildScene(width - 49, 2000);  // the scene is narrower than the screen: its middle stays in the middle
    // With a screen of 200 the scene is 151 wide. Its middle is at 75.5, and 75.5 - 100 gives
    // -24.5; the view starts at the whole number -25.
    scene.adjustFocus(20, 0);
    CHECK(scene.viewArea().x == -25);
}
