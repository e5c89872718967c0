/*
 * Turns file names from the game's tables into functions that draw the pictures, and hands both to
 * the pack. namedPictures() collects the names and cuts each into a name and a kind; addIcons()
 * passes these to recipe(), which tries its rules from the most specific to the loosest and
 * returns a closure or null. Nothing is drawn while a recipe is chosen: a closure keeps copies of
 * what it needs and builds its model when it is called. The lookup tables shared by these steps
 * are constant and outlive the closures.
 */
#include <set>
#include <stdexcept>

#include "pack/base/Buildings.h"
#include "pack/base/Platforms.h"
#include "pack/core/Pack.h"
#include "pack/icons/Scene.h"
#include "pack/icons/Workshop.h"
#include "pack/kit/Emblems.h"
#include "pack/portraits/Busts.h"
#include "pack/tables/GameTables.h"

void addFiles(Pack& pack);
void addScenes(Pack& pack);

// The pictures that the game's tables name (UIAsset): "CoolingCoils_Icon.png" shows cooling coils at the size of an
// icon. The tables decide which exist, the first part of the name decides what is drawn.
namespace {

struct Size {
    int width;
    int height;
};

// "Icon" is 60 by 60 whatever the caller passes. "SM" takes the small size, and every other kind,
// known or not, takes the medium one.
Size sizeOf(const std::string& kind, Size medium = {100, 100}, Size small = {100, 100}) {
    if (kind == "Icon") return {60, 60};
    return kind == "SM" ? small : medium;
}

// The values are names for thing(), so several pictures can share one model: Store_Salvage,
// Buff_Daily_Salvage and Buff_Event_Salvage all show "Salvage".
const std::map<std::string, std::string>& goodsByName() {
    static const std::map<std::string, std::string> all = {
        {"Store_Alloy", "Alloy"},
        {"Store_Bounty", "Bounty"},
        {"Store_Credits", "Credits"},
        {"Store_Energy", "Energy"},
        {"Store_Other", "ShipSlot"},
        {"Store_Protection", "Bubble"},
        {"Store_Repair_Speed", "Repair"},
        {"Store_Salvage", "Salvage"},
        {"Store_Speedups", "Clock"},
        {"Store_Synth", "Synthetics"},
        {"Store_Treasure_Finding", "Treasure"},
        {"Buff_Daily_Bounty", "Bounty"},
        {"Buff_Daily_RepairSpeed", "Repair"},
        {"Buff_Daily_Salvage", "Salvage"},
        {"Buff_Daily_TreasureFinding", "Treasure"},
        {"Buff_Event_Income", "Income"},
        {"Buff_Event_Salvage", "Salvage"},
        {"Buff_Event_Yards", "ShipSlot"},
        {"Buff_Siege_Protection", "Bubble"},
        {"Offer_Admiral", "Trophy"},
        {"BeginnerOffer", "Chest"},
        {"Offer_Builder", "Repair"},
        {"Event_GateSong", "TransgateBeacon"},
        {"Event_GreatAudit", "Credits"},
        {"Event_IronFair", "ShipSlot"},
        {"Event_LanternNight", "Event"},
        {"Event_LongPatrol", "AssaultSquadron"},
        {"Event_SilentCrossing", "WarpScrambler"},
    };
    return all;
}

// The thing shown on an achievement's plaque, by the achievement's name.
const std::map<std::string, std::string>& deeds() {
    static const std::map<std::string, std::string> all = {
        {"Architect", "IntegrityField"}, {"Besieger", "BombardmentCannon"}, {"Bulwark", "Bubble"},
        {"Collector", "Blueprint"},      {"Duelist", "StrikeCannon"},       {"Hunter", "ImprovedTracking"},
        {"Merchant", "Credits"},         {"Pathfinder", "TransgateBeacon"}, {"Salvager", "Salvage"},
        {"Scholar", "PatternCodifier"},  {"Shipwright", "ShipSlot"},        {"Victor", "Trophy"}};
    return all;
}

// The plaque is pasted first and the thing over it, smaller (0.56 against 0.98), so that the
// plaque stays visible as a border. A deed missing from deeds() makes at() throw when the picture
// is drawn, not when its recipe is chosen.
Image achievement(const std::string& deed, Size size) {
    Solid back;
    plaque(back, 3, 6);
    Canvas canvas(size.width, size.height);
    canvas.paste(shot(back, size.width, size.height, {0.98}), canvas.whole().center());
    canvas.paste(shot(thing(deeds().at(deed)), size.width, size.height, {0.56}), canvas.whole().center());
    return canvas.image();
}

// A people gets its emblem alone in every kind. A corporation gets the emblem alone as an icon and
// a banner with its name otherwise; at() throws for a name in neither table.
Image sign(const std::string& whose, const std::string& kind) {
    static const std::map<std::string, std::string> peoples = {
        {"VUR", "VUR"}, {"Zavovovudiv", "SOV"}, {"Ziriraza", "ROZ"}, {"Castovar", "CAS"}};
    static const std::map<std::string, std::string> corporations = {{"Starwind", "STARWIND"},
                                                                    {"Solaris", "SOLARIS"},
                                                                    {"BlueComet", "BLUE COMET"},
                                                                    {"WhiteDwarf", "WHITE DWARF"},
                                                                    {"AcmeUniversal", "ACME UNIVERSAL"}};
    // The block is also entered for a corporation's icon, where people is the end iterator, so it
    // must be compared again before it is read.
    if (auto people = peoples.find(whose); people != peoples.end() || kind == "Icon") {
        Size size = sizeOf(kind);
        Canvas canvas(size.width, size.height);
        std::string emblem = people == peoples.end() ? whose : people->second;
        drawEmblem(canvas, emblem, canvas.whole().center(), size.width * 0.84);
        return canvas.image();
    }
    Canvas canvas(216, 56);  // the banner of a corporation carries its name
    const std::string& name = corporations.at(whose);
    drawEmblem(canvas, whose, {27, 28}, 46);
    // Longer names get smaller letters to fit beside the emblem: "SOLARIS" has 7 characters and
    // gets 27, "BLUE COMET" has 10 and gets 21, "ACME UNIVERSAL" has 14 and gets 18.
    double letters = name.size() > 9 ? 21 : 27;
    if (name.size() > 12) letters = 18;
    // The dark copy lies one unit lower and must be written first, so that the light letters cover
    // it and leave only a shadow. Adding 0.34 of the letter size moves the baseline down and keeps
    // names of any size centred on the same height.
    canvas.write(name, {132, 29 + letters * 0.34}, letters, {0x02060C, 0.6}, 1.4);
    canvas.write(name, {132, 28 + letters * 0.34}, letters, {mix(emblemColor(whose), 0xFFFFFF, 0.55)}, 1.4);
    return canvas.image();
}

// How much of its icon a hull fills. Panels show fleets by icons alone, so a larger ship has a longer icon. Small ones
// are longer than in scale, so that they stay recognisable.
double shareOfIcon(HullClass hullClass) {
    // One entry for each hull class in the order of the enum; a class added or moved there needs
    // the same change here, since the index is not checked.
    static constexpr double SHARES[] = {0.46, 0.5, 0.56, 0.62, 0.69, 0.76, 0.58};  // by HullClass
    return SHARES[int(hullClass)];
}

Image hull(People people, HullClass hullClass, int mark, const std::string& kind) {
    Solid ship = makeHull(people, hullClass, mark);
    if (kind != "LG") {
        Size size = sizeOf(kind, {100, 100}, {120, 90});
        return shot(ship, size.width, size.height, {kind == "Icon" ? shareOfIcon(hullClass) : 0.92, 0.5});
    }
    // The shipyard turns this picture by 90 degrees to the right: a hull seen from above, bow up.
    ship.flames.clear();
    Solid lying;
    constexpr float RISE = 0.8660254f;
    // The vectors are the new place and the new directions of the ship's x, y and z axes. They
    // stay at right angles and of length one (0.5 squared plus 0.8660254 squared is 1), so the
    // ship is turned by them but neither stretched nor mirrored.
    lying.join(ship, {{}, {0, -0.5f, RISE}, {1, 0, 0}, {0, RISE, 0.5f}});
    return shot(lying, 340, 520, {0.94, 0});
}

Image building(People people, const BuildingPlan& plan, int level, const std::string& kind) {
    int side = kind == "Icon" ? 128 : 100;  // windows also show the icon at the size of a building's picture
    return shot(plan.make(Style::of(people), level), side, side, {0.94, 0.7854, 0.6});
}

// The keys must have three letters, because recipe() looks up the first three characters of a
// name. Its closures keep iterators into this map and HULLS, which works because neither map ever
// changes.
const std::map<std::string, People> PEOPLES = {
    {"VUR", People::Vur}, {"SOV", People::Zavovovudiv}, {"ROZ", People::Ziriraza}, {"CAS", People::Castovar}};
const std::map<std::string, HullClass> HULLS = {
    {"Fighter", HullClass::Fighter},       {"HeavyFighter", HullClass::HeavyFighter},
    {"Corvette", HullClass::Corvette},     {"Destroyer", HullClass::Destroyer},
    {"Battleship", HullClass::Battleship}, {"Dreadnought", HullClass::Dreadnought},
    {"Transport", HullClass::Transport}};

// An empty result means either that the start doesn't match or that nothing follows it. Callers
// that accept the bare name have to compare it themselves.
std::string after(const std::string& text, const std::string& start) {
    return text.starts_with(start) ? text.substr(start.size()) : "";
}

// Returns the function that draws a picture by its name, or null for an unknown name.
std::function<Image()> recipe(const std::string& name, const std::string& kind) {
    Size size = sizeOf(kind);
    auto model = [=](const std::string& what) {
        return [=] { return shot(thing(what), size.width, size.height, {0.9}); };
    };
    if (modules().count(name)) return model(name);
    // Goods have no large picture: with "LG" the name falls through to the rules below.
    if (auto good = goodsByName().find(name); good != goodsByName().end() && kind != "LG") return model(good->second);
    if (std::string deed = after(name, "Achievement_"); !deed.empty()) return [=] { return achievement(deed, size); };
    if (std::string whose = after(name, "Faction_"); !whose.empty()) return [=] { return sign(whose, kind); };
    if (std::string rank = after(name, "Rank_"); !rank.empty()) {
        return [=] {
            Solid badge;
            // The rank must begin with a number, or std::stoi throws when the medal is drawn.
            medal(badge, std::stoi(rank));
            return shot(badge, kind == "Icon" ? 60 : 140, kind == "Icon" ? 60 : 140, {0.92});
        };
    }
    // The length check makes name[3] readable and leaves at least one letter for the class before
    // the final digit. "VUR_Fighter2" has 12 characters, so 7 are taken from position 4,
    // "Fighter", and the mark is 2. A building such as "SOV_Academy3" finds no hull class here and
    // goes on.
    if (name.size() > 5 && name[3] == '_') {  // "VUR_Fighter2"
        auto people = PEOPLES.find(name.substr(0, 3));
        auto hullClass = HULLS.find(name.substr(4, name.size() - 5));
        if (people != PEOPLES.end() && hullClass != HULLS.end())
            return [=, mark = name.back() - '0'] { return hull(people->second, hullClass->second, mark, kind); };
    }
    auto builder = PEOPLES.find(name.substr(0, 3));  // "SOV_Academy3"
    const bool isTheirs = builder != PEOPLES.end() && name.substr(3, 1) == "_";
    // Names without a people's prefix are drawn in the style of Vur.
    const People people = isTheirs ? builder->second : People::Vur;
    const std::string what = isTheirs ? name.substr(4) : name;
    for (const BuildingPlan& plan : buildingPlans()) {
        // What follows the plan's name must be nothing or a single digit, so a plan whose name
        // merely begins a longer one doesn't match. "Academy3" gives level 3, and so does a bare
        // "Academy". The closure refers to the plan itself, so buildingPlans() must keep its plans
        // alive.
        std::string level = after(what, plan.name);
        if (what == plan.name || (level.size() == 1 && std::isdigit(level[0])))
            return [=, &plan, number = level.empty() ? 3 : level[0] - '0'] {
                return building(people, plan, number, kind);
            };
    }
    // Comes after the building plans, so that a plan matching the name wins over this looser test.
    if (what.starts_with("Starbase")) {
        return [=] {
            Style style = Style::of(people);
            Solid floor = platform(style, what == "StarbasePlatformB" ? Lights::RING : Lights::LINES);
            if (what == "StarbaseArm") floor = platformArm(style);
            return shot(floor, size.width, size.height, {0.94, 0.7854, 0.6});
        };
    }
    return nullptr;
}

}  // namespace

std::vector<NamedPicture> namedPictures() {
    // A set, because several records or fields may name the same file; it also puts the pictures
    // in a fixed order.
    std::set<std::string> files;
    const GameTables& tables = GameTables::game();
    for (const Value& record : tables.records("UIAsset")) {
        for (const char* field : {"imageIcon", "imageSmall", "imageMedium", "imageLarge", "imageProfile"})
            if (std::string file = record[field].text(); !file.empty()) files.insert(file);
    }
    std::vector<NamedPicture> pictures;
    for (const std::string& file : files) {
        // The last underscore divides name and kind, since names contain underscores too:
        // "Store_Repair_Speed_Icon.png" becomes "Store_Repair_Speed" and "Icon". A file without an
        // underscore is left out.
        std::string stem = file.substr(0, file.rfind('.'));
        std::size_t cut = stem.rfind('_');
        if (cut != std::string::npos) pictures.push_back({file, stem.substr(0, cut), stem.substr(cut + 1)});
    }
    return pictures;
}

void addIcons(Pack& pack) {
    addScenes(pack);
    addFiles(pack);
    pack.group("icons", "icons kit portraits ships base sky solid");
    // A name without a recipe is passed over silently and adds no picture.
    for (const auto& [file, name, kind] : namedPictures())
        if (auto make = recipe(name, kind)) pack.picture("assets/" + file, make);
}
