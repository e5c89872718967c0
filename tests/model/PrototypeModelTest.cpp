/*
 * Checks the prototype model on a small set of JSON records and on the game's tutorial steps. The
 * fixture binds the classes and then hands its records to the model, so each test case starts with
 * the same data. The cases look records up by key and by filter, walk the tutorial steps in their
 * order, and turn split tests on and off. AssetModel is reached through instance(), not through
 * the context, and still shows the records given to the prototype model.
 */
#include <doctest/doctest.h>

#include "controller/command/Bindings.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "pavrel/ViewController.h"
#include "util/StringUtil.h"

namespace {

// Some records are incomplete: the research "broken" has just a key, and the UI asset "Broken"
// lacks imageLarge and the fields after it except its name. bindAll() must come first, because
// model() takes the model from the context.
struct Fixture {
    Context context;
    Fixture() {
        bindAll(context);
        model().addPrototypeData(Value::parse(R"({
            "ConstantPrototypes": {
                "buildingBuildTimeScalar": {"key": "buildingBuildTimeScalar", "value": 2},
                "shipBuildTimeScalar": {"key": "shipBuildTimeScalar", "value": 1}},
            "ShipPrototypes": {"Hawk": {"key": "Hawk", "faction": "VUR", "alloyCost": 12.7}},
            "WeaponPrototypes": {"Laser": {"key": "Laser", "slotType": "Weapon"}},
            "ModulePrototypes": {"Plate": {"key": "Plate", "slotType": "Defense"}},
            "ResearchPrototypes": {
                "A": {"key": "A", "requiredBuildingClass": "Lab", "filterCategory": "Beam", "requiredResearch": ""},
                "broken": {"key": "broken"},
                "B": {"key": "B", "requiredBuildingClass": "Lab", "filterCategory": "Beam", "requiredResearch": "A"}},
            "FirstNamePrototypes": {
                "1": {"key": "1", "race": "AresMagna", "gender": "Unisex"},
                "2": {"key": "2", "race": "AresMagna", "gender": "Female"}},
            "AssetPrototypes": {"Hawk": {"key": "Hawk", "spriteSheets": "a,b", "jpg": true, "bbox": "1,2,3,4"}},
            "UIAssetPrototypes": {"Hawk": {"key": "Hawk", "imageIcon": "i.png", "imageLarge": "", "imageProfile": "",
                "localizedUIName": "Ship.Hawk", "localizedDescriptionText": ""},
                "Broken": {"key": "Broken", "imageIcon": "b.png", "localizedUIName": "Ship.Broken"}},
            "OfferItemPrototypes": {"1": {"key": "1"}},
            "SplitTestPrototypes": {
                "fast": {"key": "fast", "targetClass": "ConstantPrototype", "targetKey": "buildingBuildTimeScalar",
                    "targetColumn": "value", "valueStr": "", "valueFloat": 0.5},
                "cheap": {"key": "cheap", "targetClass": "ShipPrototypes", "targetKey": "Hawk",
                    "targetColumn": "alloyCost", "valueStr": null, "valueFloat": 5},
                "unfinished": {"key": "unfinished", "targetClass": "ShipPrototypes", "targetKey": "Hawk"}},
            "format": "none"})"));
    }
    PrototypeModel& model() { return context.get<PrototypeModel>(); }
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "prototypes: found by key, by filter and by index; a faulty record is left out") {
    // The cost is cut to a whole number: 12.7 becomes 12.
    CHECK(model().getShipPrototype("Hawk")->costs().alloy == 12);
    CHECK(!model().getShipPrototype("Nobody"));
    // A module's key works here too: Plate stands among the modules, not the weapons.
    CHECK(model().getWeaponPrototype("Plate"));
    CHECK(model().getModulesBySlotType("Defense").size() == 1);
    // A and B are found; "broken" names no building class and is left out.
    CHECK(model().getResearchPrototypesByBuilding("Lab").size() == 2);
    // This filter is the building class and the category written together.
    CHECK(model().getResearchPrototypesByBuilding("LabBeam").size() == 2);
    // The space in the race doesn't matter. A Unisex name fits Male and the Female one doesn't, so
    // one of the two remains.
    CHECK(model().getFirstNameOptions("Ares Magna", "Male").size() == 1);
    REQUIRE(model().getResearchThatRequires("A").size() == 1);
    CHECK(model().getResearchThatRequires("A")[0]->name() == "B");
    CHECK_THROWS_WITH(model().getShipPrototype("Hawk")->getValue("mass"),
                      doctest::Contains("Parameter mass not found on"));
    CHECK_THROWS_WITH(model().getOfferItemsByItemGroup(""), doctest::Contains("Parameter itemGroup not found on"));
    auto asset = AssetModel::instance().getEntityData("Hawk");
    CHECK(asset->sprites == std::vector<std::string>{"sprite/a.jpg", "sprite/b.jpg"});
    CHECK(asset->visibleName == "Ship.Hawk");
    CHECK(asset->bbox.height == 4);
    asset = AssetModel::instance().getEntityData("Broken");
    CHECK(asset->iconImage == "b.png");  // the fields before the missing one are read
    CHECK(asset->visibleName.empty());
    CHECK(model().getFTEStepsByPlatform("Browser").size() == 66);
}

TEST_CASE_FIXTURE(Fixture, "tutorial: steps stand where they can lead on, and name the screen and the arrow") {
    PrototypeVOPtr before;
    for (auto& step : model().getFTEStepsByPlatform("Browser")) {
        CAPTURE(step->getValue("stepId").text());
        // TutorialSteps.cpp tells the reasons.
        const std::string& triggers = step->getValue("trigger").text();
        // At the first step, before is still null. That step must have neither this trigger nor a
        // context menu as its uiID, or these checks would read through a null pointer.
        if (triggers.find("progressOnStateChange") != triggers.npos)
            CHECK_MESSAGE(!before->getValue("uiID").text().empty(), "the step before doesn't lead to another place");
        if (before && before->getValue("trigger").text().find("checkForMission,") != std::string::npos)
            CHECK_MESSAGE(step->getValue("timeDelay").integer() > 0, "the step needs a delay");
        if (step->getValue("uiID").text().ends_with(".ContextMenu"))
            CHECK_MESSAGE(before->getValue("trigger").text().starts_with("select"), "the step before opens no menu");
        before = step;
        auto says = [&](const char* field) { return !step->getValue(field).text().empty(); };
        CHECK(says("arrowCoordinates") == says("cutoutCoordinates"));
        const std::string& place = step->getValue("cutoutCoordinates").text();
        // A place without a comma isn't a pair of coordinates, so the step must also name a uiID.
        if (!place.empty() && place.find(',') == place.npos) CHECK(says("uiID"));
        // Each screen needs a line in ui/Screens.cpp.
        std::vector<std::string> screens = {step->getValue("uiID").text()};
        for (const std::string& trigger : StringUtil::split(triggers))
            if (trigger.starts_with("closeView|")) screens.push_back(trigger.substr(trigger.find('|') + 1));
        for (const std::string& screen : screens)
            if (!screen.empty()) CHECK_MESSAGE(context.get<ViewController>().createView(screen), screen);
    }
}

TEST_CASE_FIXTURE(Fixture, "split tests: they replace values until they are cleared") {
    // The first two change nothing: "unknown" has no record, and "unfinished" names no column and
    // no value. They must not keep the two after them from being applied.
    model().setSplits({"unknown", "unfinished", "fast", "cheap"});
    // With an empty or null valueStr, valueFloat counts: 2 becomes 0.5 here, and 12.7 becomes 5
    // below. The target class may be written without the plural s, as in "ConstantPrototype".
    CHECK(PrototypeModel::BUILDING_BUILD_TIME_SCALAR() == 0.5);
    CHECK(model().getShipPrototype("Hawk")->costs().alloy == 5);
    // An empty list brings the first values back, so they must outlive the replacement.
    model().setSplits({});
    CHECK(PrototypeModel::BUILDING_BUILD_TIME_SCALAR() == 2);
    CHECK(model().getShipPrototype("Hawk")->costs().alloy == 12);
}
