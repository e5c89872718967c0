/*
 * Measures how fast StatCalcUtil and ShipVO compute stats from many modifiers, and whether the
 * results are right. records() makes up the game data, while add() describes the same modifiers as
 * plain structs, so that sum() can work out the expected value in a simple loop. The two
 * descriptions must be changed together, or the last limit fails. run() loads the records first,
 * then a base and 200 ships that refer to them by name, and compares both ways in the same rounds.
 */
#include "bench/Bench.h"
#include "controller/command/Bindings.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/asset/AssetModel.h"
#include "model/fleet/ShipVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/StarbaseModel.h"
#include "service/server/incoming/data/StarbaseRecords.h"
#include "util/StatCalcUtil.h"

namespace {

constexpr int KINDS = 40;  // number of different buildings, buffs, hulls and modules; each has its own modifiers
constexpr int SLOTS = 12;

std::string name(const char* kind, int number) {
    // Numbers beyond the kinds start again: name("Module", 45) is "Module5".
    return kind + std::to_string(number % KINDS);
}

// Returns game data whose records have four modifiers each. One of the four changes the damage. In every second record,
// the modifiers have a condition.
Value records() {
    Value::Map mods, buildings, buffs, ships, modules;
    Value::List slots;
    // The same names appear in run(), as keys of a ship's modules and as the slot that is asked
    // for.
    for (int i = 0; i < SLOTS; ++i) slots.push_back("Cruiser_Weapon" + std::to_string(i));
    for (int i = 0; i < KINDS; ++i) {
        // The building, buff, hull and module with the same number share these four modifiers.
        Value::List names;
        for (int j = 0; j < 4; ++j) {
            names.push_back(name("Mod", i) + "_" + std::to_string(j));
            // With an odd number the modifier depends on the attack type: those of number 5 need
            // type 5 % 4 = 1. With an even number there is no condition. add() repeats scope,
            // bonus, percentage and multiplier.
            mods.emplace_back(names.back().text(), Value::Map{{"key", names.back()},
                                                              {"stat", j == 0 ? "damage" : "other" + std::to_string(j)},
                                                              {"scope", 4},
                                                              {"flatBonus", i},
                                                              {"additivePercent", 0.5},
                                                              {"multiplier", 1},
                                                              {"modGroup", ""},
                                                              {"conditionStat", i % 2 ? "attackType" : ""},
                                                              {"conditionComp", "=="},
                                                              {"conditionValue", i % 4}});
        }
        // All kinds of records get the same fields, whether or not a kind needs them.
        auto record = [&](const char* kind) {
            Value::Map record{{"key", name(kind, i)}, {"itemClass", "Bench"}, {"level", 1},
                              {"sizeX", 5},           {"sizeY", 5},           {"slots", slots},
                              {"statMods", names},    {"slotType", "Weapon"}, {"constructionCategory", "Base"},
                              {"attackType", i % 4},  {"damage", 10}};
            for (const char* field : {"attackMethod", "reloadTime", "health", "powerCost", "repairCredits",
                                      "repairAlloy", "repairEnergy", "repairSynthetic", "repairTimeSeconds"})
                record.emplace_back(field, 1);
            return record;
        };
        buildings.emplace_back(name("Building", i), record("Building"));
        buffs.emplace_back(name("Buff", i), record("Buff"));
        ships.emplace_back(name("Ship", i), record("Ship"));
        modules.emplace_back(name("Module", i), record("Module"));
    }
    return Value::Map{{"StatModPrototypes", mods},
                      {"BuildingPrototypes", buildings},
                      {"BuffPrototypes", buffs},
                      {"ShipPrototypes", ships},
                      {"WeaponPrototypes", modules}};
}

// For comparison: the same modifiers in an array, for a plain loop.
struct Mod {
    // `stat` is the modifier's place among its four, where 0 stands for the damage. A `condition`
    // of 0 means that the modifier applies to every attack type.
    int stat, scope, condition, conditionValue;
    double flatBonus, additivePercent, multiplier;
};

// Adds up flat bonuses and percentages and multiplies the multipliers, then combines them once. A
// base of 10 with two modifiers of +5 and 0.5 per cent each gives (10 + 10) * 1.01 = 20.2. Without
// a matching modifier the base is returned unchanged.
double sum(const Mod* begin, const Mod* end, double base, int attackType) {
    double flat = 0, percent = 0, multiplier = 1;
    for (const Mod* mod = begin; mod != end; ++mod) {
        if (mod->stat != 0 || mod->scope < 3 || (mod->condition && mod->conditionValue != attackType)) continue;
        flat += mod->flatBonus;
        percent += mod->additivePercent;
        multiplier *= mod->multiplier;
    }
    return (base + flat) * (1 + percent / 100) * multiplier;
}

// Adds four entries, of which sum() counts at most the first. fillBase() leaves out `condition`,
// so its modifiers count for all attack types; ships pass the parity of the number, as records()
// does.
void add(std::vector<Mod>& mods, int kind, int condition = 0) {
    for (int j = 0; j < 4; ++j) mods.push_back({j, 4, condition, kind % 4, double(kind), 0.5, 1});
}

// Adds a full base. Returns the modifiers that apply to it.
std::vector<Mod> fillBase(StarbaseModel& starbases) {
    std::vector<Mod> mods;
    BaseData base;
    base.id = "base";
    // Imported before the buildings and buffs, which refer to the base by its id.
    starbases.importBaseWithoutTrade(base);
    // 120 buildings are three of each kind. The 60 buffs below come to two each of kinds 0 to 19
    // and one each of the others. Together this makes 720 entries, 180 of them for the damage.
    for (int i = 0; i < 120; ++i) {
        BuildingData building;
        building.id = "building" + std::to_string(i);
        building.baseID = base.id;
        building.type = name("Building", i);
        building.buildState = StarbaseBuildStateEnum::DONE;
        starbases.importBuildingData(building);
        add(mods, i % KINDS);
    }
    for (int i = 0; i < 60; ++i) {
        BuffData buff;
        buff.id = "buff" + std::to_string(i);
        buff.baseID = base.id;
        buff.prototype = name("Buff", i);
        starbases.importBuffData(buff);
        add(mods, i % KINDS);
    }
    return mods;
}

void run(Bench& bench) {
    Context context;
    bindAll(context);
    auto& prototypes = context.get<PrototypeModel>();
    // Has to come before the base and the ships, because these look up their prototypes by name.
    prototypes.addPrototypeData(records());

    const std::vector<Mod> baseMods = fillBase(context.get<StarbaseModel>());
    std::vector<std::shared_ptr<ShipVO>> ships;
    std::vector<std::vector<Mod>> shipMods;
    for (int i = 0; i < 200; ++i) {
        ships.push_back(make<ShipVO>());
        shipMods.emplace_back();
        SlotModules modules;
        for (int slot = 0; slot < SLOTS; ++slot) {
            // The modules start at the ship's own number, so neighbouring ships are fitted
            // differently. Slot 7 of ship 35 gets kind 42 % 40 = 2.
            modules["Cruiser_Weapon" + std::to_string(slot)] = prototypes.getWeaponPrototype(name("Module", i + slot));
            add(shipMods.back(), (i + slot) % KINDS, (i + slot) % 2);
        }
        // The modifiers of the hull. With those of the 12 modules a ship has 13 * 4 = 52 entries.
        add(shipMods.back(), i % KINDS, i % 2);
        ships.back()->setModules(modules);
        ships.back()->setPrototype(prototypes.getShipPrototype(name("Ship", i)));
    }

    // One calculation is too short to be timed alone, so each round does a hundred and the result
    // is divided again. The base value changes with `i`, which gives each call a different input.
    constexpr int REPEATS = 100;
    double wanted = 0, got = 0, shipsWanted = 0, shipsGot = 0;
    auto times =
        Bench::medians(200, {[&] {
                                 for (int i = 0; i < REPEATS; ++i)
                                     wanted += sum(baseMods.data(), baseMods.data() + baseMods.size(), i, 0);
                             },
                             [&] {
                                 for (int i = 0; i < REPEATS; ++i) got += StatCalcUtil::baseStatCalc("damage", i);
                             },
                             [&] {
                                 // 10 is the damage in every record. The attack type is that of
                                 // the module in slot 0, whose kind is i % KINDS.
                                 for (std::size_t i = 0; i < ships.size(); ++i)
                                     shipsWanted += sum(shipMods[i].data(), shipMods[i].data() + shipMods[i].size(), 10,
                                                        i % KINDS % 4);
                             },
                             [&] {
                                 for (auto& ship : ships)
                                     shipsGot += StatCalcUtil::entityStatCalc(*ship, "damage", 0, "Cruiser_Weapon0");
                             }});
    bench.ratio("one of a full base", times[1] / REPEATS, times[0] / REPEATS, 5);
    bench.ratio("one of 200 ships", times[3] / ships.size(), times[2] / ships.size(), 5);

    // Computes all values of a ship. The damage per second and the range of each weapon depend on seven stats.
    constexpr int STATS = SLOTS * 7;
    // Receives the results of the loop below; they have no meaning of their own.
    double all = 0;
    // The loop sums each ship's modifiers once per stat, 84 times in all. `stat` only varies the
    // base value and the attack type; the entries that count are those for the damage each time.
    auto whole = Bench::medians(20, {[&] {
                                         for (const auto& mods : shipMods)
                                             for (int stat = 0; stat < STATS; ++stat)
                                                 all += sum(mods.data(), mods.data() + mods.size(), stat, stat % 4);
                                     },
                                     [&] {
                                         for (auto& ship : ships) ship->calculateCosts();
                                     }});
    asm volatile("" : : "r"(&all) : "memory");  // keeps the compiler from removing the loops
    bench.ratio("all that a ship shows and costs", whole[1] / ships.size(), whole[0] / ships.size(), 5);
    // Each pair of totals grows over the same rounds and inputs, so the totals must agree at the
    // end. Since they add up many floating-point results, a difference of up to 1 is accepted.
    bench.limit("differences", std::abs(wanted - got) + std::abs(shipsWanted - shipsGot), 1, "in all");
}

const Bench stats("stats", run);

}  // namespace
