/*
 * Fills a window with a list of groups and categories on the left and rows of items on the right.
 * One of the two openOn functions must run first, since it stores the mode and selection that init
 * reads. Once init has built the widgets, it passes the selection to choose, as do later clicks in
 * the list and changes of the filter. choose settles the category, remembers it beyond the life of
 * the window and calls refresh, which fetches the items and makes a row for each by mode. Clicking
 * a building or research opens its details, while clicking a module hands it to the caller and
 * closes the window.
 */
#include "ui/modal/construction/ConstructionView.h"

#include <algorithm>

#include "base/PerClient.h"
#include "enum/FilterEnum.h"
#include "enum/SlotComponentEnum.h"
#include "enum/StarbaseCategoryEnum.h"
#include "enum/TypeEnum.h"
#include "model/asset/AssetModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/prototype/EquippedVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BuildingVO.h"
#include "platform/Image.h"
#include "service/language/Localization.h"
#include "ui/kit/AccordianComponent.h"
#include "ui/kit/ChoiceList.h"
#include "ui/kit/StatBar.h"
#include "ui/modal/construction/ConstructionInfoView.h"
#include "util/CommonFunctionUtil.h"
#include "util/StringUtil.h"

namespace {

using Category = StarbaseCategoryEnum;
using Slot = SlotComponentEnum;

// What `id` means depends on the table: a category of buildings in BUILDINGS, the class of a
// laboratory in LABORATORIES, a type of slot in SLOTS. Outside BUILDINGS, `categories` must not be
// empty, because choose falls back on the first one.
struct Group {
    std::string id;
    std::string title;
    std::vector<std::string> categories = {};  // of modules or research; the window adds blueprints at the end
};
// These have no categories: items() asks for buildings by group alone, and _item stays empty
// unless a caller names one.
const std::vector<Group> BUILDINGS = {{Category::STARBASE_STRUCTURE, "CodeString.Build.StarbaseStructureBtn"},
                                      {Category::INFRASTRUCTURE, "CodeString.Build.InfrastructureBtn"},
                                      {Category::RESEARCH, "CodeString.Build.ResearchBtn"},
                                      {Category::DEFENSE, "CodeString.Build.DefenseBtn"},
                                      {Category::FLEETS, "CodeString.Build.FleetsBtn"}};
// A category may occur in two laboratories, as BASE_WEAPONS does in ADVANCED_TECH and
// WEAPONS_FACILITY. So a category alone doesn't tell which list is meant, and items() passes the
// laboratory along with it. The first category of each entry is the one that opens by default.
const std::vector<Group> LABORATORIES = {
    {TypeEnum::DEFENSE_DESIGN,
     "CodeString.ConstructionView.Defense",
     {FilterEnum::ARMOR, FilterEnum::SHIP_SHIELDS, FilterEnum::ACTIVE_DEFENSES, FilterEnum::BASE_SHIELDS,
      FilterEnum::LEGACY_DEFENSE, FilterEnum::LEGACY_BASE_SHIELDS}},
    {TypeEnum::SHIPYARD,
     "CodeString.ConstructionView.Hulls",
     {FilterEnum::SHIP_HULLS, FilterEnum::SHIP_HULLS_SPECIAL, FilterEnum::INTEGRITY_FIELD}},
    {TypeEnum::ADVANCED_TECH,
     "CodeString.ConstructionView.Tech",
     {FilterEnum::BASE_WEAPONS, FilterEnum::SHIP_TECH, FilterEnum::WEAPONS_TECH, FilterEnum::BEAM_TECH,
      FilterEnum::PROJECTILE_TECH, FilterEnum::GUIDED_TECH, FilterEnum::DRONE_WEAPONS, FilterEnum::LEGACY_TECH,
      FilterEnum::LEGACY_BASE_WEAPONS}},
    {TypeEnum::WEAPONS_FACILITY,
     "CodeString.ConstructionView.Weapons",
     {FilterEnum::PROJECTILE_WEAPONS, FilterEnum::BEAM_WEAPONS, FilterEnum::GUIDED_WEAPON, FilterEnum::ARC_WEAPONS,
      FilterEnum::SPINAL_WEAPONS, FilterEnum::BASE_WEAPONS, FilterEnum::LEGACY_WEAPONS,
      FilterEnum::LEGACY_BASE_WEAPONS}}};
// The key is the type of a slot, not the slot itself; openOn looks the type up. A type that isn't
// listed here still works through slotsOf, but with categories in the order in which its modules
// come.
const std::vector<Group> SLOTS = {
    {Slot::SLOT_TYPE_ARC, "CodeString.ComponentSelection.Title.ArcWeapons", {FilterEnum::ARC_WEAPONS}},
    {Slot::SLOT_TYPE_SPINAL, "CodeString.ComponentSelection.Title.SpinalWeapons", {FilterEnum::SPINAL_WEAPONS}},
    {Slot::SLOT_TYPE_WEAPON,
     "CodeString.ComponentSelection.Title.Weapons",
     {FilterEnum::PROJECTILE_WEAPONS, FilterEnum::BEAM_WEAPONS, FilterEnum::GUIDED_WEAPON, FilterEnum::LEGACY_WEAPONS}},
    {Slot::SLOT_TYPE_TECH,
     "CodeString.ComponentSelection.Title.Technology",
     {FilterEnum::SHIP_TECH, FilterEnum::WEAPONS_TECH, FilterEnum::BEAM_TECH, FilterEnum::PROJECTILE_TECH,
      FilterEnum::GUIDED_TECH, FilterEnum::LEGACY_TECH}},
    {Slot::SLOT_TYPE_DEFENSE,
     "CodeString.ComponentSelection.Title.Defense",
     {FilterEnum::ARMOR, FilterEnum::SHIP_SHIELDS, FilterEnum::ACTIVE_DEFENSES, FilterEnum::LEGACY_DEFENSE}},
    {Slot::SLOT_TYPE_STRUCTURE, "CodeString.ComponentSelection.Title.Structure", {FilterEnum::INTEGRITY_FIELD}},
    {Slot::SLOT_TYPE_TURRET,
     "CodeString.ComponentSelection.Title.BaseTurrets",
     {FilterEnum::BASE_WEAPONS, FilterEnum::LEGACY_BASE_WEAPONS}},
    {Slot::SLOT_TYPE_SHIELD,
     "CodeString.ComponentSelection.Title.BaseShields",
     {FilterEnum::BASE_SHIELDS, FilterEnum::LEGACY_BASE_SHIELDS}},
    {Slot::SLOT_TYPE_DRONE, "CodeString.ModuleClass.DroneBay", {FilterEnum::DRONE_WEAPONS}}};

// The position in this table is what lastFilter stores and what the boxes report, so the boxes
// must be added in this order. `rarity` just picks the colour of the box; `filter` is what the
// presenter gets.
const struct {
    ModuleFilterEnum filter;
    const char* rarity;
    const char* name;
} FILTERS[] = {{ModuleFilterEnum::HIGHEST, "", "CodeString.Shared.ShowHighest"},
               {ModuleFilterEnum::COMMON, "Common", "CodeString.Shared.ShowCommonOnly"},
               {ModuleFilterEnum::ADVANCED, "Advanced1", "CodeString.Shared.ShowAdvancedOnly"},
               {ModuleFilterEnum::UNCOMMON, "Uncommon", "CodeString.Shared.ShowUncommonOnly"},
               {ModuleFilterEnum::RARE, "Rare", "CodeString.Shared.ShowRareOnly"},
               {ModuleFilterEnum::EPIC, "Epic", "CodeString.Shared.ShowEpicOnly"},
               {ModuleFilterEnum::LEGENDARY, "Legendary", "CodeString.Shared.ShowLegendaryOnly"}};

// The group and the category that were last open in a catalogue.
struct Seen {
    std::string group, item;
};
// Lives outside the window, so a catalogue opens again where it was left. The values here apply
// until choose first overwrites them. The empty category under RESEARCH makes choose take the
// first one of the laboratory.
PerClient<std::map<ConstructionView::Mode, Seen>> lastViewed([] {
    return std::map<ConstructionView::Mode, Seen>{{ConstructionView::BUILD, {Category::INFRASTRUCTURE, ""}},
                                                  {ConstructionView::RESEARCH, {TypeEnum::DEFENSE_DESIGN, ""}}};
});
// Also outlives the window: the next list of modules starts with the same filter, even for another
// slot.
PerClient<int> lastFilter;  // index in FILTERS; -1 for all modules

// Returns a text key, not the text. Blueprints aren't looked up among the assets but have a fixed
// key. A category without a record gets an empty name.
std::string nameOf(const std::string& category) {
    if (category == IConstructionPresenter::BLUEPRINT) return "CodeString.Research.Blueprints";
    auto record = AssetModel::instance().getEntityData(category);
    return record ? record->visibleName : "";
}

// Builds the group for a type of slot that SLOTS lacks, as newer game data may have some. Its title is that of the
// first category of modules that fit.
Group slotsOf(const std::string& type) {
    Group fresh{type, ""};
    for (const auto& module : PrototypeModel::instance().getModulesBySlotType(type)) {
        const std::string& category = module->getUnsafeValue("filterCategory").text();
        // Keeps one entry per category, in order of first appearance: modules of the categories A,
        // B, A give A, B.
        if (std::ranges::find(fresh.categories, category) == fresh.categories.end())
            fresh.categories.push_back(category);
    }
    // The next line and choose both take the first category, so there has to be one even if no
    // module fits the slot.
    if (fresh.categories.empty()) fresh.categories.emplace_back(IConstructionPresenter::BLUEPRINT);
    fresh.title = nameOf(fresh.categories.front());
    return fresh;
}

// Returns a copy, because a group from slotsOf exists nowhere else. An unknown id is treated as a
// type of slot whichever table is passed, so ids for BUILDINGS and LABORATORIES must be ones that
// the table has.
Group groupOf(const std::vector<Group>& groups, const std::string& id) {
    auto known = std::ranges::find(groups, id, &Group::id);
    return known == groups.end() ? slotsOf(id) : *known;
}

// The size of one row. The list is given HEIGHT + 4 = 122 for each row, so its height of 488 shows
// exactly four rows.
constexpr double WIDTH = 600, HEIGHT = 118;

// What differs between the rows of the three modes. `skin` and `act` are the look and the text key
// of the button. `locked` greys the picture and puts a lock on it, but leaves the button as it is.
struct Card {
    const char* skin;
    const char* act;
    std::string count = {};  // text after the name: "2/4"
    bool locked = false;
};

// Builds a row of a list. A click anywhere on the row presses its button.
std::shared_ptr<Widget> makeCard(const IPrototype& item, const Card& card, Action action) {
    const std::string& rarity = item.getUnsafeValue("rarity").text();
    const bool rare = rarity != "Common";
    auto row = make<Widget>();
    row->image("SelectFrameUpBMD", {0, 0, WIDTH, HEIGHT});
    auto frame = row->image("SelectionFrameBMD", {8, 9, 0, 0});
    auto picture = row->picture({10, 9, 100, 100}, assetOf(item).mediumImage);
    if (card.locked) {
        picture->setFilters({CommonFunctionUtil::getGreyScaleFilter()});
        row->image("IconBlueLockedBMD", {38, 34, 0, 0});
    }
    if (rare) frame->setFilters({CommonFunctionUtil::getRarityGlow(rarity)});
    // Translated here and set as plain text below, because the count has to follow the name and
    // isn't part of the key.
    auto name = Localization::getString(assetOf(item).visibleName);
    row->label(Look::H4.left().capitals().in(rare ? CommonFunctionUtil::getRarityColor(rarity) : Look::GOLD),
               {126, 8, 342, 28})
        ->setPlain(card.count.empty() ? name : name + " " + card.count);
    auto button = row->button(card.skin, {476, 10, 114, 28}, card.act, {});
    button->action = std::move(action);
    button->reach(*row);
    return row;
}

std::string countText(int number, int most) {
    return std::to_string(number) + "/" + std::to_string(most);
}

}  // namespace

// Uses the same lookup as the window's title, so both agree also for a type that SLOTS lacks.
std::string ConstructionView::nameOfSlot(const std::string& slotType) {
    return groupOf(SLOTS, slotType).title;
}

// Just stores the selection; nothing is shown until init. It sets no owner or slot, so it serves
// BUILD and RESEARCH, while COMPONENT needs the other overload. init calls it too, to replace an
// empty or unsuitable selection. Leaving out `item` clears the old category, which may not exist
// in the new group.
void ConstructionView::openOn(Mode mode, const std::string& group, const std::string& item) {
    _mode = mode;
    _group = group;
    _item = item;
}

// `owner` must not be null. The slot is kept twice: its type becomes the group, which decides
// title and categories, and its own name stays in _slot for the presenter's search.
void ConstructionView::openOn(std::shared_ptr<EquippedVO> owner, const std::string& slot, Pick pick) {
    _mode = COMPONENT;
    auto kind = PrototypeModel::instance().getSlotPrototype(slot);
    _group = kind ? kind->getUnsafeValue("slotType").text() : "";
    _owner = std::move(owner);
    _slot = slot;
    _pick = std::move(pick);
    // Read through _owner, as `owner` was moved from above. This is read once, so the comparison
    // in the rows is with the module that was fitted when the list was opened.
    _installed = _owner->fittedIn(slot);
}

void ConstructionView::init() {
    std::vector<Group> groups = _mode == BUILD ? BUILDINGS : LABORATORIES;
    std::string title = _mode == BUILD ? "CodeString.BuildInformation.Title.Construction" : "CodeString.Research.Title";
    // A slot gets a single group, the one of its type, and the window takes its title.
    if (_mode == COMPONENT) {
        groups = {groupOf(SLOTS, _group)};
        title = groups.front().title;
    }
    if (_group.empty()) {
        openOn(_mode, (*lastViewed)[_mode].group, (*lastViewed)[_mode].item);
        // Research needs a finished laboratory. If the one that was viewed last is missing or still being built, opens
        // another one that is further.
        auto progress = [this](const Group& group) {
            // Ranks a laboratory: 0 if missing, 1 if being built, 2 if it can be used.
            auto laboratory = _presenter->getBuildingVOByClass(group.id);
            if (!laboratory) return 0;
            return laboratory->buildState == StarbaseBuildStateEnum::BUILDING ? 1 : 2;
        };
        // The comparison is strict, so on a tie the laboratory viewed last stays. With ranks 1 for
        // that one and 0, 2, 2 for the others, the first with 2 opens; if it has 2 itself, nothing
        // changes.
        auto best = std::ranges::max_element(groups, {}, progress);
        if (_mode == RESEARCH && progress(*best) > progress(groupOf(groups, _group))) openOn(_mode, best->id);
    }
    window(title, 894, 590);

    std::vector<AccordianComponent::Group> drawers;
    for (const Group& group : groups) {
        AccordianComponent::Group& drawer = drawers.emplace_back();
        drawer.id = group.id;
        drawer.name = group.title;
        for (const std::string& category : group.categories) drawer.items.push_back({category, nameOf(category)});
        // Added here and not in the tables, so that blueprints come last and choose doesn't take
        // them as the default category of a listed group.
        if (_mode != BUILD)
            drawer.items.push_back({IConstructionPresenter::BLUEPRINT, nameOf(IConstructionPresenter::BLUEPRINT)});
    }
    _groups = addChild(make<AccordianComponent>(Rectangle{25, 56, 240, 40}, drawers,
                                                [this](auto& group, auto& item) { choose(group, item); }));
    if (_mode == COMPONENT) addFilters();
    _heading = label(Look::H4.left().capitals(), {277, 54, 400, 28});
    // Lies in the same place as the rows; refresh makes it visible when there are none.
    _empty = label(Look::H4.of(20), {277, 83, WIDTH, 488}, "CodeString.ConstructionView.Empty");
    _rows = addChild(make<ScrollList>(Rectangle{277, 83, 616, 488}, HEIGHT + 4));
    // Picking null tells the caller to empty the slot, which makes sense only while a module is in
    // it.
    if (_mode == COMPONENT)
        button(ButtonEnum::RED_A, {387, 582, 240, 40}, "CodeString.Shared.ClearSlot", [this] {
            pick(nullptr);
        })->setEnabled(_installed != nullptr);
    button(ButtonEnum::BLUE_A, {637, 582, 240, 40}, "CodeString.ConstructionView.Close", [this] { destroy(); });
    // Counts, requirements and finished research can change while the window is open. This goes to
    // refresh and not to choose, so the selection and the shared stat positions are kept.
    _presenter->addTransactionListener(on<&ConstructionView::refresh>(this));
    // Has to come last, as choose uses the group list, the heading and the rows.
    choose(_group, _item);
}

void ConstructionView::addFilters() {
    image(PanelEnum::CONTAINER_INNER_DARK, {25, 363, 240, 208});
    // Goes through choose rather than refresh, so that the new list starts at the top and lays out
    // its stats afresh.
    auto filters = addChild(make<ChoiceList>([this](int i) {
                                *lastFilter = i;
                                choose(_group, _item);
                            }),
                            35, 370);
    // Lets the player clear the choice. The index is then -1, for which items() asks for modules
    // of any rarity.
    filters->canBeNone = true;
    // Each box is 26 high with a gap of 2. The seven take 7 * 28 = 196, which fits into the panel
    // of 208 with its margin of 7 at the top.
    for (double y = 0; const auto& one : FILTERS) {
        filters->addBox(Look::DEFAULT.left().in(CommonFunctionUtil::getRarityColor(one.rarity)), {0, y, 226, 26},
                        one.name);
        y += 28;
    }
    filters->show(*lastFilter);
}

// Shows the items of `group`, or, if `item` isn't empty, those of this category of the group. Modules and research are
// only shown by category: if `item` is empty, the group's first category is shown.
void ConstructionView::choose(const std::string& group, const std::string& item) {
    _group = group;
    _item = item;
    if (_mode != BUILD && item.empty())
        _item = groupOf(_mode == RESEARCH ? LABORATORIES : SLOTS, group).categories.front();
    (*lastViewed)[_mode] = {_group, _item};
    _groups->show(_group, _item);
    _heading->setKey(_mode == BUILD ? groupOf(BUILDINGS, group).title : nameOf(_item));
    _rows->scrollTo(0);
    // Must precede refresh, whose rows share these positions. Another category can have other
    // stats, so the old positions wouldn't suit it.
    _places.clear();
    refresh();
}

// The single source of the shown list. _item has no effect on buildings, and the rarity filter
// applies to modules alone.
PrototypeList ConstructionView::items() const {
    if (_mode == BUILD) return _presenter->getBuildingPrototypes(_group);
    if (_mode == RESEARCH) return _presenter->getResearchPrototypes(_group, _item);
    return _presenter->getComponents(*_owner, _slot, _item,
                                     *lastFilter < 0 ? ModuleFilterEnum::ALL : FILTERS[*lastFilter].filter);
}

// Whether another slot of the ship holds a module of the shown category, of which a ship can have only one.
bool ConstructionView::isKindTaken() const {
    // _owner is null in the other two modes. The slot being filled is left out, so its own module
    // doesn't count and can be exchanged for another of its kind.
    return _owner && _owner->isShip() && std::ranges::any_of(_owner->fitted(), [this](const EquippedVO::Fitted& other) {
               return other.slot != _slot && other.module->getUnsafeValue("filterCategory").text() == _item &&
                      !other.module->getUnsafeValue("uniqueCategory").text().empty();
           });
}

// Returns the text key for an empty list.
const char* ConstructionView::whyEmpty() const {
    // Comes before the question about the filter, because clearing the filter wouldn't help while
    // another slot holds such a module.
    if (isKindTaken()) return "CodeString.ComponentSelection.UniqueEquipped";
    // Asks again without the player's filter. If that finds modules, the filter is what emptied
    // the list, and the text says so.
    const bool isFiltered = _mode == COMPONENT && !_presenter->getComponents(*_owner, _slot, _item).empty();
    return isFiltered ? "CodeString.ConstructionView.NoneOfRarity" : "CodeString.ConstructionView.Empty";
}

void ConstructionView::refresh() {
    PrototypeList found = items();
    _empty->setVisible(found.empty());
    if (found.empty()) _empty->setKey(whyEmpty());
    // The function keeps its own copy of `found`, so an index still means the same item if a row
    // is built after this method has returned.
    _rows->show(int(found.size()), [=, this](int i) {
        const auto& item = found[std::size_t(i)];
        if (_mode == COMPONENT) return module(item);
        return _mode == BUILD ? building(item) : research(item);
    });
}

// Shows an item's details. This list closes when the player orders the item there.
void ConstructionView::open(const PrototypeVOPtr& item) {
    showView<ConstructionInfoView>([&](auto& view) { view.setup(item, whileAlive(this, [this] { destroy(); })); });
}

// Calls back first, since _pick belongs to the window that is then closed. A null module stands
// for clearing the slot.
void ConstructionView::pick(const PrototypeVOPtr& module) {
    _pick(module);
    destroy();
}

std::shared_ptr<Widget> ConstructionView::building(const PrototypeVOPtr& item) {
    const int count = _presenter->getBuildingCount(item->itemClass());
    const int most = _presenter->getBuildingMaxCount(item->itemClass());
    // Set only for a class that allows one building and has it. With several, a row couldn't tell
    // which one to upgrade.
    auto only = count == 1 && most == 1 ? _presenter->getBuildingVOByClass(item->itemClass(), true) : nullptr;
    Card card{ButtonEnum::BLUE_A, "CodeString.ConstructionItem.Details", countText(count, most)};
    // Room for another building wins over an upgrade. So 0/1 and 2/4 offer to build, 1/1 offers
    // the upgrade if there is one, and 4/4 just shows details.
    if (count < most)
        card = {ButtonEnum::GREEN_A, "CodeString.ConstructionItem.Build", card.count};
    else if (only && !only->getUnsafeValue("upgrade").text().empty())
        card = {ButtonEnum::GREEN_A, "CodeString.ConstructionItem.Upgrade", card.count};
    auto row = makeCard(*item, card, whileAlive(this, [=, this] { open(item); }));
    row->label(Look::BODY.of(13), {126, 42, 464, 72}, assetOf(*item).descriptionText);
    row->tooltip(*row, [=] { return StringUtil::getTooltip(item->tooltipKind(), *item, false); });
    return row;
}

std::shared_ptr<Widget> ConstructionView::research(const PrototypeVOPtr& item) {
    auto blueprint = _presenter->getBlueprint(item->name());
    // Requirements don't matter once the item is researched, so a known item is never locked.
    const bool known = _presenter->isResearched(item->name()), locked = !known && !_presenter->requirementsMet(item);
    Card card{ButtonEnum::RED_A, "CodeString.ConstructionItem.Locked"};
    // The order decides: known, then ready for research, then locked with an unfinished blueprint,
    // then just locked. An item with unmet requirements and 2 of 4 blueprint parts gets the gold
    // button and the count 2/4, yet still shows the lock.
    if (known)
        card = {ButtonEnum::BLUE_A, "CodeString.ConstructionItem.Details"};
    else if (!locked)
        card = {ButtonEnum::GREEN_A, "CodeString.ConstructionItem.Research"};
    else if (blueprint && !blueprint->complete())
        card = {ButtonEnum::GOLD_A, "CodeString.ConstructionItem.Complete"};
    if (blueprint && blueprint->partsRemaining() > 0)
        card.count = countText(blueprint->partsCollected(), blueprint->totalParts());
    card.locked = locked;
    auto row = makeCard(*item, card, whileAlive(this, [=, this] { open(item); }));
    // The research record only refers to what it unlocks. Stats and tooltip come from that item,
    // while name, picture and rarity come from the research record.
    auto unlocked =
        PrototypeModel::instance().getResearchItemPrototypeByName(item->getUnsafeValue("referenceName").text());
    // Without such an item the row is still usable, just without stats and tooltip.
    if (!unlocked) return row;
    row->addChild(make<StatColumns>(Rectangle{126, 42, 464, 72}, 2, _places, *unlocked));
    row->tooltip(*row, [=] { return StringUtil::getTooltip(unlocked->tooltipKind(), *unlocked, false); });
    return row;
}

std::shared_ptr<Widget> ConstructionView::module(const PrototypeVOPtr& item) {
    auto row = makeCard(*item, {ButtonEnum::BLUE_A, "CodeString.ConstructionItem.Add"},
                        whileAlive(this, [=, this] { pick(item); }));
    // Stats are compared with those of the fitted module. The fitted module's own row gets null,
    // as comparing it with itself would say nothing.
    row->addChild(make<StatColumns>(Rectangle{126, 42, 464, 72}, 2, _places, *item,
                                    _installed == item ? nullptr : _installed.get()));
    row->tooltip(*row, [=] { return StringUtil::getTooltip(item->tooltipKind(), *item); });
    return row;
}
