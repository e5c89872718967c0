/*
 * Builds tooltips as rows of text with font tags. The kind of tooltip selects a list of stats;
 * `ownStats` makes a `Row` of each value the item has itself, `grantedStats` of each modifier it
 * grants, and `Row::text` uses the stat's prototype to decide whether the line appears and how it
 * reads. `getStatLabels` joins these rows, adds fitted modules or unlocked research for some kinds
 * and cuts the list to a limit, and `getTooltip` puts a title and formatting around it.
 * `statLabelsBeside` reuses the same steps for an item shown next to another.
 */
#include "util/StatTooltip.h"

#include <algorithm>
#include <cmath>

#include "base/Numbers.h"
#include "enum/SlotComponentEnum.h"
#include "enum/TooltipEnum.h"
#include "enum/TypeEnum.h"
#include "model/asset/AssetRecords.h"
#include "model/fleet/ShipVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/EquippedVO.h"
#include "model/prototype/PrototypeModel.h"
#include "service/language/StringTable.h"
#include "util/CommonRules.h"
#include "util/StringUtil.h"

namespace {

using Slot = SlotComponentEnum;
using Rows = std::vector<std::string>;

// Hexadecimal digits without the leading #, which `colored` adds.
constexpr const char* LABEL_COLOR = "B3DDF2";
constexpr const char* VALUE_COLOR = "F0F0F0";
constexpr const char* BETTER_COLOR = "00FF00";
constexpr const char* WORSE_COLOR = "FF0000";

std::string colored(std::string_view color, const std::string& text) {
    return "<font color=\"#" + std::string(color) + "\">" + text + "</font>";
}

const std::string& translated(const char* key) {
    return StringTable::getString(key);
}

std::string rarityColor(const IPrototype& item) {
    const std::string& rarity = item.getUnsafeValue("rarity").text();
    // Room for six digits and the terminating zero; the colours from `getRarityColor` have no more
    // digits than that.
    char text[8];
    // advanced items have no colour of their own: only their glow shows the rarity
    bool advanced = CommonRules::isAdvanced(rarity);
    std::snprintf(text, sizeof text, "%06X", CommonRules::getRarityColor(advanced ? "" : rarity));
    return text;
}

// Prefers the name of the UI asset to that of the plain asset. Empty if neither is found, in which
// case `getTooltip` leaves out the title.
std::string nameOf(const IPrototype& item) {
    auto asset = AssetRecords::instance().getEntityData(item.uiAsset());
    if (!asset) asset = AssetRecords::instance().getEntityData(item.asset());
    return asset ? StringTable::getString(asset->visibleName) : "";
}

// Booleans don't count as numbers, so a stat that its threshold has turned into yes or no gets no
// difference in `Row::text`.
bool isNumber(const Value& value) {
    return !value.is(Value::ABSENT) && !value.is(Value::BOOL) && !std::isnan(value.number());
}

double numberOr(double fallback, const Value& value) {
    return isNumber(value) ? value.number() : fallback;
}

std::string textOf(const Value& value) {
    if (value.is(Value::BOOL)) return value ? "true" : "false";
    return value.text();
}

std::string rounded(double value, const IPrototype& stat) {
    // Scaled before it is rounded: 0.256 with a display scale of 100 becomes 25.6, shown as 26
    // without a precision and as 25.6 with a precision of 1.
    value *= numberOr(1, stat.getUnsafeValue("displayScale"));
    int precision = stat.getUnsafeValue("precision").integer();
    return precision > 0 ? fixedText(value, precision) : numberText(roundHalfUp(value));
}

// The number with the separators of the player's language: 3,7 or 3.7.
std::string localized(const std::string& number) {
    bool whole = number.find('.') == number.npos;
    // A negative whole number is returned as it is and doesn't pass through the formatter.
    return whole && number.starts_with('-') ? number : StringUtil::commaFormatNumber(number);
}

// The sign is that of the exact value, even if it is rounded to 0.
std::string signedText(double value, const IPrototype& stat) {
    if (value >= 0) return translated("CodeString.Symbol.Add") + localized(rounded(value, stat));
    // Rounded with its sign, then read back as a number to drop it, because the translated symbol
    // already stands for the minus.
    double amount = std::abs(textNumber(rounded(value, stat)));
    return translated("CodeString.Symbol.Subtract") + localized(numberText(amount));
}

// Some stats are shown as their complement: a share of 0.2 that gets through reads "stops 80 %".
bool isFlipped(const IPrototype& stat) {
    return bool(stat.getUnsafeValue("flipValue"));
}

// With a flip value of 1, the 0.2 from above becomes 0.8, which a display scale of 100 turns into
// 80.
double flipped(double value, const IPrototype& stat) {
    return isFlipped(stat) ? stat.getUnsafeValue("flipValue").number() - value : value;
}

// A line of a tooltip: "Top speed: 120 (+10)". Its text is empty if the value isn't worth a line.
struct Row {
    std::string stat;
    Value value;
    Value compared;  // NONE if there is nothing to compare with
    // "Hidden" suppresses the line, "Bonus" gives a signed number in green, "Mod" a signed number
    // in the usual colours. Other types show the plain value.
    std::string type = "Base";
    // Added to the end of the line only if it is greater than 0.
    double radius = 0;

    std::string text() const;
};

std::string Row::text() const {
    if (type == "Hidden") return "";
    auto record = PrototypeModel::instance().getStatPrototypeByName(stat);
    // A stat without a prototype stays visible with its raw value, so that the gap in the data is
    // noticed.
    if (!record) return "[[Missing Stat Proto: " + stat + "]] " + textOf(value);

    Value shown = value;
    double threshold = record->getUnsafeValue("boolThreshold").number();
    // With a threshold of 1, a value of 0 becomes false and 1 becomes true. Negating "less than"
    // also makes a value that isn't a number true. A threshold of 0 means that the stat has none.
    if (threshold != 0 && !std::isnan(threshold)) shown = Value(!(value.number() < threshold));
    const Value& base = record->getUnsafeValue("stdBase");
    // Tested before the comparison: a value equal to `stdBase` gets no line, whatever the other
    // item has.
    if (isNumber(shown) && isNumber(base) && shown.number() == base.number()) return "";

    std::string labelColor = type == "Bonus" ? "00FF00" : LABEL_COLOR;
    std::string valueColor = type == "Bonus" ? "A0FFA0" : VALUE_COLOR;
    // Texts stay as they are, booleans become translated words and numbers are formatted.
    // `formatValue` flips by itself, while `signedText` doesn't, hence the call of `flipped` for
    // signed numbers only.
    std::string text = textOf(shown);
    if (shown.is(Value::BOOL))
        text = translated(shown ? "CodeString.BooleanValue.True" : "CodeString.BooleanValue.False");
    else if (isNumber(shown))
        text = type == "Bonus" || type == "Mod" ? signedText(flipped(shown.number(), *record), *record)
                                                : StringUtil::formatValue(shown.number(), *record);

    StringTable::Tokens tokens = {{"[[Value]]", text}, {"[[ValueColor]]", valueColor}};
    // The prototype has two sentences, one for the value alone and one that also has room for the
    // difference.
    const char* sentence = "locKey";
    if (isNumber(shown) && isNumber(compared)) {
        double difference = shown.number() - compared.number();
        // Judged by the raw values, before the sign is flipped for display. If less is better, 0.2
        // against 0.3 differs by -0.1 and is better; a flipped stat then shows this as +0.1, still
        // in the colour for better.
        bool better = (difference < 0) == bool(record->getUnsafeValue("negativeGood"));
        if (isFlipped(*record)) difference = -difference;
        tokens.emplace_back("[[DifValue]]", signedText(difference, *record));
        tokens.emplace_back("[[DifColor]]", better ? BETTER_COLOR : WORSE_COLOR);
        sentence = "difLocKey";
    }
    const std::string& key = record->getUnsafeValue(sentence).text();
    std::string line = StringTable::getStringWithTokens(key, tokens);
    // Shows the key in place of a missing sentence, since an empty line would be dropped by `add`.
    if (line.empty()) line = "Missing Loc Data (" + key + ")";
    if (radius > 0)
        line += StringTable::getStringWithTokens("CodeString.StatRadius",
                                                 {{"[[RadColor]]", valueColor}, {"[[RadValue]]", numberText(radius)}});
    return colored(labelColor, line);
}

// Drops rows without text, so callers needn't check whether a stat is worth a line.
void add(Rows& rows, const Row& row) {
    std::string text = row.text();
    if (!text.empty()) rows.push_back(std::move(text));
}

// The stats that a tooltip of this kind shows, in order.
TooltipEnum::Stats statsOf(TypeEnum::TooltipKind kind, bool abbreviated) {
    switch (kind) {
        case TypeEnum::SHIP_RESEARCH_TT:
            return abbreviated ? TooltipEnum::SHIP_RESEARCH_ABBR : TooltipEnum::SHIP_RESEARCH;
        case TypeEnum::PROJECTILE_TT:
        case TypeEnum::PROJECTILE_TURRET_TT:
            return abbreviated ? TooltipEnum::PROJECTILE_ABBR : TooltipEnum::PROJECTILE;
        case TypeEnum::BEAM_TT:
        case TypeEnum::BEAM_TURRET_TT:
            return abbreviated ? TooltipEnum::BEAM_ABBR : TooltipEnum::BEAM;
        case TypeEnum::AREA_TT:
            return abbreviated ? TooltipEnum::AREA_ABBR : TooltipEnum::AREA;
        case TypeEnum::DRONE_TT:
        case TypeEnum::DRONE_TURRET_TT:
            return abbreviated ? TooltipEnum::DRONE_ABBR : TooltipEnum::DRONE;
        case TypeEnum::DEFENSE_TT:
            return abbreviated ? TooltipEnum::DEFENSE_ABBR : TooltipEnum::DEFENSE;
        case TypeEnum::SHIELD_TT:
            return abbreviated ? TooltipEnum::SHIELD_ABBR : TooltipEnum::SHIELD;
        case TypeEnum::ARMOR_TT:
            return abbreviated ? TooltipEnum::ARMOR_ABBR : TooltipEnum::ARMOR;
        case TypeEnum::TECH_TT:
            return abbreviated ? TooltipEnum::TECH_ABBR : TooltipEnum::TECH;
        case TypeEnum::BUILDING_TT:
        case TypeEnum::BASE_SHIELD_TT:
        case TypeEnum::BASE_TURRET_TT:
            return abbreviated ? TooltipEnum::BUILDING_ABBR : TooltipEnum::BUILDING;
        case TypeEnum::SHIP_BUILT_TT:
            // This kind has no shorter list, so `abbreviated` makes no difference here.
            return TooltipEnum::SHIP_BUILT;
        default:
            // Other kinds have no stats of their own to show, but `getStatLabels` still adds the
            // modifiers they grant.
            return {};
    }
}

Value statOf(const std::string& stat, const IPrototype& item) {
    if (auto ship = dynamic_cast<const ShipVO*>(&item)) {  // the same value as in all windows
        if (stat == "health") return std::round(ship->healthAmount());
        if (stat == "shipDps") return double(ship->shipDps());
        if (stat == "shipRange") return double(ship->maxRange());
    }
    return item.getUnsafeValue(stat);
}

// The text of a stat that is a word and not a number; empty for all other stats.
std::string wordOf(const std::string& stat, const IPrototype& item) {
    auto name = [&](const char* keys, std::initializer_list<const char*> names) -> std::string {
        // The numbers start at 1: an attack type of 2 picks "Projectile". A number outside the
        // list gives an empty text, and `ownStats` then treats the stat like any other value.
        int number = item.getUnsafeValue(stat).integer();
        if (number < 1 || number > int(names.size())) return "";
        return StringTable::getString(std::string(keys) + names.begin()[number - 1]);
    };
    if (stat == "itemClass") return StringTable::getString(StringUtil::getLocalizedResearch(item.itemClass()));
    if (stat == "damageType") return name("CodeString.DamageType.", {"energy", "explosive", "force"});
    if (stat == "attackType") return name("CodeString.AttackType.", {"Beam", "Projectile", "Guided"});
    return "";
}

// The lines about an item's stats. Without `others`, stats that are equal in both items are left out. With it, they are
// shown without a comparison, and stats that only `compared` has go to `others`.
Rows ownStats(TooltipEnum::Stats stats, const IPrototype& item, const IPrototype* compared, Rows* others = nullptr) {
    Rows rows;
    for (const std::string stat : stats) {
        std::string word = wordOf(stat, item);
        if (!word.empty()) {
            // A word gets its line at once, without a look at `compared`.
            add(rows, {.stat = stat, .value = word, .compared = {}});
            continue;
        }
        Value value = statOf(stat, item);
        Value other = compared ? statOf(stat, *compared) : Value();
        // Compared as text, since a value may be a number, a boolean or a word.
        if (compared && textOf(value) == textOf(other)) {
            if (!others) continue;
            other = {};
        }
        const bool lacking = value.is(Value::ABSENT) || value.is(Value::NONE);
        // Neither item has a number to show for this stat.
        if (lacking && !isNumber(other)) continue;
        // The 0 makes the difference come out right: if the other item has 50, the line shows 0
        // and a loss of 50.
        if (lacking) value = 0;  // only `compared` has this stat
        add(lacking && others ? *others : rows, {.stat = stat, .value = value, .compared = other});
    }
    return rows;
}

// The value that a modifier's line shows: its factor, else its percentage, else its flat bonus.
double modValue(const IPrototype& mod) {
    // The fallbacks are neutral, 1 for a factor and 0 for a percentage, so a field that is missing
    // passes the choice on to the next one.
    const double multiplier = numberOr(1, mod.getUnsafeValue("multiplier"));
    const double percent = numberOr(0, mod.getUnsafeValue("additivePercent"));
    if (multiplier != 1) return multiplier;
    return percent != 0 ? percent : numberOr(0, mod.getUnsafeValue("flatBonus"));
}

PrototypeList modsOf(const IPrototype& item) {
    PrototypeList mods;
    for (const Value& name : item.getUnsafeValue("statMods").list())
        if (auto mod = PrototypeModel::instance().getStatModPrototypeByName(name.text())) mods.push_back(mod);
    return mods;
}

// Modifiers are paired by the stat they change. Equal pairs are left out, or with `all` shown
// without a comparison. Modifiers that only `compared` grants get no line.
Rows grantedStats(const IPrototype& item, const IPrototype* compared, bool all = false) {
    Rows rows;
    PrototypeList others = compared ? modsOf(*compared) : PrototypeList();
    for (const auto& mod : modsOf(item)) {
        Row row;
        row.stat = mod->getUnsafeValue("stat").text();
        row.value = modValue(*mod);
        // Takes the first match only, even if the other item has several modifiers for this stat.
        auto other = std::ranges::find(others, row.stat, [](auto& one) { return one->getUnsafeValue("stat").text(); });
        if (other != others.end()) row.compared = modValue(**other);
        if (isNumber(row.compared) && row.compared.number() == row.value.number()) {
            if (!all) continue;
            row.compared = {};
        }
        // Replaced only after the search above, which has to pair modifiers by the stat they
        // really change and not by the one they are shown as.
        const std::string& displayStat = mod->getUnsafeValue("displayStat").text();
        if (!displayStat.empty()) row.stat = displayStat;
        row.type = mod->getUnsafeValue("type").text();
        row.radius = mod->getUnsafeValue("radius").number();
        add(rows, row);
    }
    return rows;
}

// Goes through all modules once per group, so the rows follow the order of the groups and not that
// of the slots. A module whose slot type belongs to no group isn't listed.
Rows fittedModules(const EquippedVO& ship) {
    struct Group {
        const char* title;
        std::initializer_list<const char*> slotTypes;
    };
    Rows rows;
    for (const Group& group : {Group{"CodeString.Tooltip.ModuleList.Weapons", {Slot::SLOT_TYPE_WEAPON}},
                               {"CodeString.Tooltip.ModuleList.Specials",
                                {Slot::SLOT_TYPE_ARC, Slot::SLOT_TYPE_DRONE, Slot::SLOT_TYPE_SPINAL}},
                               {"CodeString.Tooltip.ModuleList.Defense", {Slot::SLOT_TYPE_DEFENSE}},
                               {"CodeString.Tooltip.ModuleList.Tech", {Slot::SLOT_TYPE_TECH}},
                               {"CodeString.Tooltip.ModuleList.Structure", {Slot::SLOT_TYPE_STRUCTURE}}}) {
        // Remembers where the group starts. Its title is inserted there afterwards, and only if a
        // module was found, so an empty group leaves no heading.
        std::size_t title = rows.size();
        for (const auto& [slot, module] : ship.modules()) {
            if (!module) continue;
            const std::string& type = module->getUnsafeValue("slotType").text();
            if (std::ranges::find(group.slotTypes, type) != group.slotTypes.end())
                rows.push_back(" • " + colored(rarityColor(*module), nameOf(*module)));
        }
        if (rows.size() > title) rows.insert(rows.begin() + title, colored(LABEL_COLOR, translated(group.title)));
    }
    return rows;
}

}  // namespace

Rows StringUtil::composeResearchUnlockTooltip(const IPrototype& building, bool listNames, bool allRarities) {
    Rows rows;
    for (const auto& research : PrototypeModel::instance().getResearchPrototypes()) {
        const std::string& faction = research->getUnsafeValue("requiredFaction").text();
        // Research without a required faction is open to everyone; otherwise the faction has to be
        // the current player's. Unless `allRarities` is set, only common items count.
        if (research->getUnsafeValue("requiredBuilding").text() == building.name() &&
            (faction.empty() || faction == currentUser().faction) &&
            (allRarities || research->getUnsafeValue("rarity").text() == "Common"))
            rows.push_back(" • " + colored(VALUE_COLOR, nameOf(*research)));
    }
    // Without any research there is no heading either, rather than a count of 0.
    if (rows.empty()) return rows;
    // Counted before the names are cleared, so the heading is right even when it stands alone.
    std::string count = std::to_string(rows.size());
    if (!listNames) rows.clear();
    rows.insert(rows.begin(), colored(LABEL_COLOR, StringTable::getStringWithTokens("CodeString.Tooltip.UnlockCount",
                                                                                    {{"[[count]]", count}})));
    return rows;
}

std::string StringUtil::formatValue(double value, const IPrototype& stat) {
    return localized(rounded(flipped(value, stat), stat));
}

// A negative `most` means no limit. The rows are cut from the end, so the item's own stats are the
// last to go and modules or research the first.
Rows StringUtil::getStatLabels(TypeEnum::TooltipKind kind, const IPrototype& item, int most, const IPrototype* compared,
                               bool abbreviated) {
    Rows all = ownStats(statsOf(kind, abbreviated), item, compared);
    auto append = [&](const Rows& rows) { all.insert(all.end(), rows.begin(), rows.end()); };
    append(grantedStats(item, compared));
    // Null for items that can't carry modules; these skip the module list.
    auto ship = dynamic_cast<const EquippedVO*>(&item);
    if (kind == TypeEnum::SHIP_BUILT_TT && ship) append(fittedModules(*ship));
    if (kind == TypeEnum::BUILDING_TT) append(composeResearchUnlockTooltip(item));
    if (most >= 0 && all.size() > std::size_t(most)) all.resize(std::size_t(most));
    return all;
}

Rows statLabelsBeside(const IPrototype& item, const IPrototype& other) {
    Rows last;
    // Fills `last` with the stats that only `other` has, so this call has to come before the loop
    // that copies `last`. Because `last` is passed, equal stats keep their line.
    Rows all = ownStats(statsOf(item.tooltipKind(), true), item, &other, &last);
    // Modifiers come before the stats that only the other item has.
    for (const Rows& more : {grantedStats(item, &other, true), last}) all.insert(all.end(), more.begin(), more.end());
    return all;
}

std::string StringUtil::getTooltip(TypeEnum::TooltipKind kind, const IPrototype& item, bool withTitle,
                                   const IPrototype* compared, bool abbreviated) {
    std::string text;
    if (std::string name = withTitle ? nameOf(item) : ""; !name.empty())
        text = "<font size=\"16\" color=\"#" + rarityColor(item) + "\">" + name + "</font><br/>\n";
    text += "<textformat blockindent=\"6\" rightmargin=\"13\">";
    // Passes -1 to show all rows.
    for (const std::string& row : getStatLabels(kind, item, -1, compared, abbreviated)) text += row + "<br/>\n";
    return text + "</textformat>";
}
