/*
 * Plays a battle server against BattleData: BattleTeller frames each message and reads it back,
 * and the result is decoded into a battle that is carried on to the next message. The tests bring
 * in state by a baseline or a Set, then send updates and look at two things: the records
 * themselves, and the lists added, modified and removed, which tell what the latest message did.
 * The last test skips the framing and feeds raw operation bytes.
 */
#include <doctest/doctest.h>

#include <numbers>

#include "enum/RemoveReasonEnum.h"
#include "tests/service/server/BattleTeller.h"

namespace {

using Op = ReplicableOpEnum;

// Adds the client's side to BattleTeller: this end hides the inherited one and decodes the
// finished message into the battle. Bytes left over mean that the decoder stopped at another place
// than the writer.
struct Server : BattleTeller {
    void end(Fields& f, BattleData& battle) {
        auto message = BattleTeller::end(f);
        battle.decodeResponse(*message);
        CHECK(message->input.bytesAvailable() == 0);
    }
};

std::shared_ptr<BattleEntityData> ship(const char* id) {
    auto entity = make<BattleEntityData>();
    entity->id = id;
    // The health is below 0 because the two ways of sending it differ: a baseline turns -5 into 0,
    // while an update stores -5 as it is.
    entity->currentHealth = -5;
    entity->radius = 12;
    entity->rotation = std::numbers::pi / 2;
    entity->weapons.records = {make<WeaponData>(), make<WeaponData>()};
    for (auto& weapon : entity->weapons.records) weapon->weaponPrototype = "Railgun";
    entity->modules = {make<ModuleData>()};
    return entity;
}

}  // namespace

TEST_CASE("BattleData: a baseline sets everything, and updates change single records") {
    Server server;
    server.texts.capacity = 32;
    BattleData state, battle;
    state.battleState = BattleData::RUNNING;
    state.appearanceSeed = -1;
    state.entities.add(ship("a"));
    state.entities.add(ship("b"));
    state.adHits[7] = {"Hull_1", "a"};
    battle.decodeResponse(*server.baseline(state));

    CHECK(battle.hasBeenBaselined);
    // The counter starts at 100 and begin raises it before use, so the first message has tick 101.
    CHECK(battle.tick == 101);
    CHECK(battle.battleStateChanged);
    CHECK(battle.appearanceSeed == -1);
    CHECK(battle.entities.added.empty());
    REQUIRE(battle.entities.size() == 2);
    auto entity = battle.entities.find("b");
    CHECK(entity->currentHealth == 0);
    CHECK(entity->rotation == doctest::Approx(std::numbers::pi / 2));
    CHECK(entity->modules.size() == 3);

    // EndDeltas ends all levels of the update at once; otherwise each level ends by itself.
    for (bool atOnce : {true, false}) {
        Fields f = server.begin();
        server.operations(f, {BattleData::ENTITIES, Op::Modifychild});
        f.str(entity->id);
        int health = -5;
        server.operations(f, {BattleEntityData::CURRENT_HEALTH});
        f.i32(health);
        // 128 is above the range of a signed byte, so it arrives intact only if the rotation is
        // read as unsigned.
        int weapon = 1, rotation = 128;
        server.operations(f, {BattleEntityData::WEAPONS, Op::Modifychild});
        f.u8(weapon);
        server.operations(f, {WeaponData::ROTATION});
        f.u8(rotation);
        // Five levels are open here: the weapon, the list of weapons, the ship, the set of ships
        // and the battle. An operation -1 closes one level and -2 closes two, so -2, -2 and -1
        // close 2 + 2 + 1 = 5.
        if (atOnce)
            server.operations(f, {Op::EndDeltas});
        else
            server.operations(f, {-2, -2, -1});
        server.end(f, battle);
        CHECK(entity->currentHealth == -5);
        CHECK(entity->weapons.records[1]->rotation == 128);
        CHECK(entity->weapons.modified.size() == 1);
        CHECK(battle.entities.modified.size() == 1);
        CHECK(!battle.battleStateChanged);
    }
    CHECK(battle.adHits.at(7).owningShip == "a");

    // Erasing a weapon that doesn't exist is ignored, and the rest of the message is read.
    Fields f = server.begin();
    server.operations(f, {BattleData::ENTITIES, Op::Modifychild});
    f.str(entity->id);
    // The ship has weapons 0 and 1, so 2 is just past the end, and 255 is the highest index that a
    // byte can hold. The valid 0 comes last, to show that reading goes on after the other two.
    for (int weapon : {2, 255, 0}) {
        server.operations(f, {BattleEntityData::WEAPONS, Op::Erase});
        f.u8(weapon);
        server.operations(f, {-1});
    }
    int health = 7;
    server.operations(f, {BattleEntityData::CURRENT_HEALTH});
    f.i32(health);
    server.operations(f, {Op::EndDeltas});
    server.end(f, battle);
    CHECK(entity->currentHealth == 7);
    CHECK(entity->weapons.removed.size() == 1);
    CHECK(entity->weapons.records.size() == 1);

    // An update that ends at once changes no record, but the lists of changes must not keep what
    // the message before it did.
    f = server.begin();
    server.operations(f, {-1});
    server.end(f, battle);
    CHECK(battle.entities.modified.empty());
    CHECK(entity->weapons.modified.empty());

    battle.destroy();
    CHECK(!battle.hasBeenBaselined);
    CHECK(battle.entities.size() == 0);
}

TEST_CASE("BattleData: a second Set replaces an attack, Erase removes it") {
    Server server;
    BattleData battle;
    for (int round = 1; round <= 2; ++round) {  // the second attack replaces the first
        ProjectileAttackData attack;
        // As an int this id is negative; attackId prints it as unsigned, and 0x80000001 is
        // 2147483649.
        attack.id = int(0x80000001);
        attack.startTick = round;
        attack.rotation = std::numbers::pi;
        Fields f = server.begin();
        server.operations(f, {BattleData::PROJECTILE_ATTACKS, Op::Set});
        attack.fields(f);
        server.operations(f, {-2});
        server.end(f, battle);
    }
    REQUIRE(battle.projectileAttacks.size() == 1);
    auto attack = battle.projectileAttacks.added.at(0);
    CHECK(attack->startTick == 2);
    CHECK(attack->rotation == std::numbers::pi);
    CHECK(attackId(attack->id) == "Attack2147483649");

    RemovedAttackData removal;
    removal.id = attack->id;
    removal.reason = RemoveReasonEnum::Intercepted;
    removal.x = 4;
    // The same removal is sent twice. The first takes the attack out, so the second finds nothing
    // and decodeResponse throws. A missing weapon is ignored, but a missing attack is an error.
    for (bool present : {true, false}) {
        Fields f = server.begin();
        server.operations(f, {BattleData::PROJECTILE_ATTACKS, Op::Erase});
        removal.fields(f);
        server.operations(f, {-2});
        if (present) {
            server.end(f, battle);
            CHECK(battle.projectileAttacks.size() == 0);
            CHECK(battle.projectileAttacks.removed.at(0)->x == 4);
        } else {
            CHECK_THROWS_WITH(server.end(f, battle),
                              doctest::Contains("ReplicableSet erasing 2147483649 that is not present"));
        }
    }
}

TEST_CASE("BattleData: debuffs are set, changed and erased by type and weapon") {
    Server server;
    BattleData state, battle;
    state.entities.add(ship("a"));
    battle.decodeResponse(*server.baseline(state));
    std::string id = "a", type = "Slow", weapon = "web";
    DebuffMapByType& debuffs = battle.entities.find(id)->debuffs;

    // Sends an operation on the weapons of this type; `state` writes its data.
    auto change = [&](int operation, auto state) {
        Fields f = server.begin();
        server.operations(f, {BattleData::ENTITIES, Op::Modifychild});
        f.str(id);
        server.operations(f, {BattleEntityData::DEBUFFS});
        // The first message creates an empty entry for the type, for Modifychild to work on. The
        // entry stays when its last weapon is erased, so this runs once.
        if (debuffs.values.empty()) {
            server.operations(f, {Op::Insertdefault});
            f.str(type);
        }
        server.operations(f, {Op::Modifychild});
        f.str(type);
        server.operations(f, {operation});
        f.str(weapon);
        state(f);
        // EndDeltas fits all three operations, though they leave different numbers of levels open:
        // after Modifychild the debuff itself is still open, after Set and Erase it is not.
        server.operations(f, {Op::EndDeltas});
        server.end(f, battle);
        CHECK(debuffs.modified.size() == 1);
        return debuffs.values.at(type);
    };
    BattleDebuff debuff;
    debuff.prototype = "General_Slow";
    debuff.stackCount = 2;
    auto weapons = change(Op::Set, [&](Fields& f) { debuff.fields(f); });
    CHECK(weapons->added.at(weapon)->prototype == "General_Slow");

    debuff.stackCount = 3;
    change(Op::Modifychild, [&](Fields& f) {
        server.operations(f, {BattleDebuff::STACK_COUNT});
        debuff.change(BattleDebuff::STACK_COUNT, f);
    });
    CHECK(weapons->added.empty());
    CHECK(weapons->modified.at(weapon)->stackCount == 3);

    change(Op::Erase, [](Fields&) {});
    CHECK(weapons->values.empty());
    CHECK(weapons->removed == std::vector<std::string>{weapon});
}

TEST_CASE("BattleData: impossible operations are refused") {
    // The numbers are written as single bytes. In the third case 0, 1, 'x' is a text: its length 1
    // in two bytes, then its letter. The last case names a field and ends before the operation.
    struct {
        std::vector<int> operations;
        const char* refusal;
    } cases[] = {{{14}, "invalid operation 14"},
                 {{BattleData::ENTITIES, 101}, "ReplicableSet invalid operation 101"},
                 {{BattleData::ENTITIES, Op::Modifychild, 0, 1, 'x'}, "ReplicableSet modifying x that is not present"},
                 {{BattleData::ENTITIES}, "End of data"}};
    for (auto& c : cases) {
        BattleData battle;
        BattleDataResponse response;
        response.header = ResponseEnum::BATTLE_UPDATE;
        for (int operation : c.operations) response.input.write(std::int8_t(operation));
        CHECK_THROWS_WITH(battle.decodeResponse(response), doctest::Contains(c.refusal));
    }
}
