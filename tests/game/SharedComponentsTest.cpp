/*
 * Checks three kinds of game component without a running game: how an animation gets its offset
 * and frame time, how a list of parts reports its changes, and how long a module rests after use.
 * Each case builds its own objects and shares nothing with the others. Where callbacks matter,
 * they write into a text log that is emptied when it is read, so each check covers just the steps
 * since the previous one. Time comes from a clock that the test moves by hand.
 */
#include <doctest/doctest.h>

#include "base/Clock.h"
#include "game/entity/components/battle/Ship.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/VCList.h"
#include "model/prototype/PrototypeVO.h"
#include "platform/Texture.h"

namespace {

// The log keeps the order of the calls as well as their number: "-Shield1+Shield1" is a removal
// followed by an addition, for the entity with id "1".
struct Ear : Object {
    std::string heard;
    void onAdd(Entity& entity, const std::string& name) { heard += "+" + name + entity.id; }
    void onRemove(Entity& entity, const std::string& name) { heard += "-" + name + entity.id; }
    std::string take() { return std::exchange(heard, ""); }
};

}  // namespace

TEST_CASE("Animation: the first frame sets the offset, and again after setType()") {
    auto frame = make<Texture>(make<Bitmap>(40, 20));
    auto larger = make<Texture>(make<Bitmap>(100, 60));
    auto animation = make<Animation>();
    animation->init("Ship", "Idle", true, 0, 30, true, 5, 0);
    animation->setSprite(nullptr);
    CHECK(!animation->ready);
    animation->setSprite(frame);
    // A second frame of another size must not move the picture. The offset stays half of the first
    // frame plus the offset given to init(): 40 / 2 + 5 = 25 and 20 / 2 + 0 = 10. After setType()
    // the larger frame counts: 100 / 2 + 5 = 55.
    animation->setSprite(larger);
    CHECK(animation->ready);
    CHECK(animation->offsetX == 25);
    CHECK(animation->offsetY == 10);

    animation->setType("Wreck");
    CHECK(!animation->ready);
    CHECK(animation->sprite() == larger);  // until the new type's first frame is loaded
    CHECK(animation->offsetY == 10);
    animation->setSprite(larger);
    CHECK(animation->offsetX == 55);
    CHECK(animation->offsetY == 30);

    // Setting the label that it already has doesn't count as a change.
    animation->setLabel("Idle");
    CHECK(!animation->labelChanged);
    animation->numberOfFrames = 10;
    // Without a duration the rate from init() decides. With one, the frames share it: 2 / 10 =
    // 0.2.
    CHECK(animation->frameDuration() == 1 / 30.0);
    animation->duration = 2;
    CHECK(animation->frameDuration() == 0.2);
}

TEST_CASE("VCList: callbacks build and remove parts while they are registered") {
    auto ear = make<Ear>();
    auto ship = make<Entity>();
    ship->id = "1";
    auto parts = make<VCList>();
    parts->init({"HealthBar"});
    parts->addComponentType("Shield");
    // Parts that are already in the list aren't reported on registration, so the log starts with
    // EntityName.
    parts->addCallbacks(on<&Ear::onAdd>(ear.get()), on<&Ear::onRemove>(ear.get()), *ship);
    parts->addComponentType("EntityName");
    CHECK(ear->take() == "+EntityName1");
    // Adding a part again rebuilds it: removed first, then added. Removing one that is gone
    // reports nothing.
    parts->addComponentType("Shield");
    CHECK(ear->take() == "-Shield1+Shield1");
    parts->removeComponentType("Shield");
    parts->removeComponentType("Shield");
    CHECK(ear->take() == "-Shield1");
    // The list can still be changed without callbacks; just the reports stop.
    parts->removeCallbacks();
    parts->removeComponentType("HealthBar");
    CHECK(ear->take().empty());
    CHECK(parts->names() == std::vector<std::string>{"EntityName"});

    auto asset = make<AssetVO>();
    asset->type = "EntityName";
    auto detail = make<Detail>();
    detail->init("VFX", asset);
    auto name = make<Entity>();
    name->add(detail);
    // The first entity has no Detail, so the search must pass over it and go on to the one whose
    // asset has the wanted type.
    parts->components = {make<Entity>(), name};
    CHECK(parts->getComponent("EntityName") == name);
    CHECK(!parts->getComponent("Shield"));
}

TEST_CASE("Modules: an activated module is inactive until its reload time has passed") {
    ManualClock clock;
    auto modules = make<Modules>();
    modules->activatedModules[3] = make<PrototypeVO>(Value::Map{{"reloadTime", 2}});
    CHECK(modules->isActive(3));
    CHECK(!modules->isActive(4));
    modules->activateModule(3);
    // The reload time is in seconds and the clock in milliseconds: 2000 - 1500 leaves 500.
    clock.advance(1500);
    CHECK(modules->moduleCooldownTimeRemaining(3) == 500);
    CHECK(!modules->isActive(3));
    clock.advance(500);
    CHECK(modules->isActive(3));
}
