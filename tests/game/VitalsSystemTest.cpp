/*
 * Checks how health and shields spread from an entity's components to the rest of the game: to the
 * totals of a side, health bars, bubbles, sounds and the record shown in battle. Most of the work
 * is done in a small battle with a real context and a VitalsSystem, which keeps a log of the
 * health reports and the sounds requested. Entities are added through one helper, and changes are
 * then made directly on their components. The last case needs no battle, since Health alone passes
 * its share on.
 */
#include <doctest/doctest.h>

#include "controller/command/Bindings.h"
#include "controller/sound/SoundController.h"
#include "enum/AudioEnum.h"
#include "enum/CategoryEnum.h"
#include "enum/TypeEnum.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/VCList.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/systems/battle/VitalsSystem.h"
#include "model/asset/AssetModel.h"
#include "model/battle/BattleEntityVO.h"
#include "service/loading/RequestLoadEvent.h"

namespace {

// Key and class are the same text, so a type from TypeEnum is enough to make a record of that
// class.
PrototypeVOPtr recordOf(const char* itemClass) {
    return make<PrototypeVO>(Value(Value::Map{{"key", itemClass}, {"itemClass", itemClass}}));
}

struct Battle : Object {
    std::vector<double> told;  // shares of the player's health that onHealthChanged has sent
    std::vector<std::string> sounds;
    Context context;
    std::shared_ptr<VitalsSystem> vitals = make<VitalsSystem>();

    Battle() {
        bindAll(context);
        // Both listeners are registered before any entity is added, so the logs start with the
        // first report.
        context.events.add<RequestLoadEvent>(RequestLoadEvent::REQUEST, on<&Battle::onSound>(this));
        game().addSystem(vitals, RENDER);
        vitals->onHealthChanged.add(on<&Battle::onHealthChanged>(this));
    }
    void onSound(RequestLoadEvent& event) { sounds.push_back(event.url); }
    void onHealthChanged(const std::string& owner, double share) {
        if (owner == "me") told.push_back(share);
    }
    Game& game() { return context.get<Game>(); }

    // Without a building type this makes a ship. The maximum health is 1000 whatever the current
    // health is, and the shield starts switched off.
    Entity& add(const char* owner, int health, const char* building = nullptr) {
        auto detail = make<Detail>();
        auto record = recordOf(building ? building : TypeEnum::CORVETTE);
        detail->init(building ? CategoryEnum::BUILDING : CategoryEnum::SHIP, nullptr, record, owner);
        auto vitality = make<Health>();
        vitality->init(health, 1000);
        auto shield = make<Shield>();
        shield->init(false, 0, building);
        auto entity = make<Entity>();
        if (building) {
            auto component = make<Building>();
            component->buildingVO = make<BuildingVO>();
            component->buildingVO->setPrototype(record);
            entity->add(component);
        }
        entity->add(make<Animation>()).add(detail).add(vitality).add(shield).add(make<VCList>());
        // The entity enters the game last, so whatever reacts to it finds all its components in
        // place.
        game().addEntity(entity);
        return *entity;
    }
};

}  // namespace

TEST_CASE("side health: lost ships stay in the maximum, and pylons don't count") {
    auto battle = make<Battle>();
    auto& vitals = *battle->vitals;
    Entity& ship = battle->add("me", 1000);
    battle->add("me", 1000, TypeEnum::DOCK);
    battle->add("me", 1000, TypeEnum::PYLON).get<Health>()->setCurrentHealth(0);
    battle->add("you", 500, TypeEnum::PYLON);
    // A share is current health / (maximum + 1), so even an undamaged side stays just below 1. The
    // two pylons cause no report for "me": the first two values come from the ship and the dock.
    CHECK(battle->told == std::vector{1000 / 1001.0, 2000 / 2001.0});
    // A side that owns just a pylon has 0, while one that owns nothing at all has 1.
    CHECK(vitals.getTotalHealthByPlayer("you") == 0);
    CHECK(vitals.getTotalHealthByPlayer("nobody") == 1);

    auto bar = make<Animation>();
    // This pointer keeps the component alive after its entity has been removed, for the last step
    // of the test.
    auto health = shared(*ship.get<Health>());
    health->animation = bar;
    health->setCurrentHealth(900);
    CHECK(bar->scaleX == 0.9);
    battle->game().removeEntity(ship);
    CHECK(bar->scaleX == 0);
    // The dock's 1000 is all that is left, but the ship's 1000 stays in the maximum. The four
    // reports are two additions, the damage and the removal.
    CHECK(vitals.getTotalHealthByPlayer("me") == 1000 / 2001.0);
    CHECK(battle->told.size() == 4);
    health->setCurrentHealth(0);  // the ship has left the game, so no listener hears of it
    CHECK(battle->told.size() == 4);
}

TEST_CASE("side health: changes made while VitalsSystem is removed count once it is back") {
    auto battle = make<Battle>();
    Entity& ship = battle->add("me", 500);
    battle->game().removeSystem(*battle->vitals);
    // A removed system forgets its totals, so the side looks like one that owns nothing.
    CHECK(battle->vitals->getTotalHealthByPlayer("me") == 1);
    battle->add("me", 1000);
    ship.get<Health>()->setCurrentHealth(400);  // while the system is removed
    battle->game().addSystem(battle->vitals, RENDER);
    // On its return the system counts the entities as they are now: 400 + 1000 of 2000 + 1. The
    // change after that shows that it listens to their health again.
    CHECK(battle->vitals->getTotalHealthByPlayer("me") == 1400 / 2001.0);
    ship.get<Health>()->setCurrentHealth(0);
    CHECK(battle->vitals->getTotalHealthByPlayer("me") == 1000 / 2001.0);
}

TEST_CASE("shields: switching them on or off adds or removes their bubble, with a sound") {
    auto battle = make<Battle>();
    struct {
        const char* building;
        const char* bubble;
    } cases[] = {
        {nullptr, "Shield"}, {TypeEnum::DOCK, "BuildingShield"}, {TypeEnum::POINT_DEFENSE_PLATFORM, "TurretShield"}};
    for (auto& [building, bubble] : cases) {
        Entity& entity = battle->add("me", 1000, building);
        auto& shield = *entity.get<Shield>();
        auto& parts = *entity.get<VCList>();
        shield.setEnabled(true);
        CHECK(parts.names() == std::vector<std::string>{bubble});

        shield.animation = make<Animation>();
        shield.animation->playing = false;
        shield.setCurrentStrength(50);
        // A change of strength starts the bubble's animation for the ship but not for the two
        // buildings.
        CHECK(shield.animation->playing == !building);
        shield.setEnabled(false);
        CHECK(parts.names().empty());
    }
    // Three shields go up and down, yet each of the two sounds is requested just once.
    CHECK(battle->sounds == std::vector<std::string>{AudioEnum::AFX_SHIELDS_UP, AudioEnum::AFX_SHIELDS_DOWN});
}

TEST_CASE("Health: BattleEntityVO gets it as a share of the maximum") {
    auto shown = std::make_shared<BattleEntityVO>();
    auto health = make<Health>();
    // A maximum of 0 is raised to 1, so the share is never a division by zero.
    health->init(50, 0, shown);
    CHECK(health->maxHealth() == 1);
    health->init(50, 200, shown);
    CHECK(shown->healthPercent == 0.25);
    health->setCurrentHealth(100);
    CHECK(shown->healthPercent == 0.5);
}
