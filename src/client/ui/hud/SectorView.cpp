/*
 * Builds the context menu for a clicked sector object and turns its choices into calls on the
 * presenters. A click enters at popContextMenuFromEntity, which picks a branch by the kind of
 * target, lets a fill method add the orders, appends the choices common to all kinds and hands the
 * menu over last. Many orders are checked twice: ordersOf disables them while the menu is built,
 * and orderTo or assault tests the target again at the click, because the sector goes on changing
 * while the menu is open. Separately, battle news from the presenter shows or hides the join
 * button.
 */
#include "ui/hud/SectorView.h"

#include <algorithm>
#include <cmath>

#include "base/Numbers.h"
#include "enum/CategoryEnum.h"
#include "enum/FactionEnum.h"
#include "enum/FleetStateEnum.h"
#include "enum/ToastEnum.h"
#include "enum/TypeEnum.h"
#include "game/entity/components/sector/Transgate.h"
#include "game/entity/components/shared/Attack.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "model/fleet/FleetVO.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SectorVO.h"
#include "model/starbase/BaseVO.h"
#include "orv/Entity.h"
#include "platform/Tween.h"
#include "presenter/shared/IUIPresenter.h"
#include "requirements/Requirements.h"
#include "service/language/Localization.h"
#include "service/server/incoming/data/SectorRecords.h"
#include "ui/alert/DropBubbleView.h"
#include "ui/hud/BookmarksView.h"
#include "ui/hud/EngineeringView.h"
#include "ui/kit/BitmapButton.h"
#include "ui/kit/ContextMenu.h"
#include "ui/modal/playerinfo/PlayerProfileView.h"
#include "util/CommonFunctionUtil.h"
#include "util/StringUtil.h"

namespace {

// An entity without an Attack component counts as not fighting. Where this returns true, the
// caller may therefore dereference get<Attack>().
bool inBattle(const Entity& entity) {
    auto attack = entity.get<Attack>();
    return attack && attack->inBattle;
}

// False both for an entity that stands still and for one that has no Move component. fillFleet
// tells these two cases apart with its own test for Move.
bool moves(const Entity& entity) {
    auto move = entity.get<Move>();
    return move && move->moving;
}

}  // namespace

void SectorView::inject(Context& context) {
    HudView::inject(context);
    hold(context, _uiPresenter);
}

// The button has to exist before the listeners are added, since onBattle dereferences _join
// without a check.
void SectorView::init() {
    _join = button(ButtonEnum::RED_A, {0, 100, 640, 40}, "CodeString.FleetStatus.JoinBattleBtn", [this] {
        _join->setEnabled(false);
        // Passes a copy of the address, so that a call of onBattle during joinBattle can overwrite
        // _battle without changing the argument.
        _presenter->joinBattle(std::string(_battle));
    });
    _join->name = "JoinBattle";
    _join->setVisible(false);
    _presenter->addInteractListener(on<&SectorView::popContextMenuFromEntity>(this));
    _presenter->addBattleListener(on<&SectorView::onBattle>(this));
    _presenter->addNotificationListener(on<&SectorView::onNotification>(this));
    _presenter->addOnGenericAllianceMessageRecievedListener(on<&SectorView::onAllianceMessage>(this));
    _presenter->addListenerForFleetUpdate(on<&SectorView::onFleets>(this));
    _presenter->onBattle();
    // Centres the button, which is 640 wide before scaling, but keeps it at least 385 scaled units
    // from the left edge. At scale 1, a width of 1920 gives (1920 - 640) / 2 = 640, while a width
    // of 1000 would give 180 and is raised to 385.
    pinAlsoInTraining([](double width, double, double scale) {
        return Point{std::max(385 * scale, (width - 640 * scale) / 2), 0};
    });
}

// Fleet news doesn't carry the state of the battle, so the presenter is asked again instead of the
// button being changed here.
void SectorView::onFleets() {
    _presenter->onBattle();
}

void SectorView::onBattle(bool fights, const std::string& address) {
    _battle = address;
    // Fades in only on the change from hidden to shown, so repeated news of the same battle
    // doesn't restart the fade. The test must come before setVisible below, which would make it
    // fail each time.
    if (fights && !_join->visible()) {
        _join->setAlpha(0);
        Tween::to(*_join, 0.2, {.alpha = 1});
        // open drawers would cover the button
        if (auto works = ViewController::instance().getView<EngineeringView>()) works->closeDrawers();
    }
    _join->setVisible(fights);
}

void SectorView::onNotification(const std::string& kind, Entity& target, Entity& fleet) {
    if (kind != ISectorPresenter::BUBBLE) return;
    showView<DropBubbleView>([&](DropBubbleView& view) {
        view.entity = shared(target);
        view.fleet = shared(fleet);
        // The condition compares the entities themselves and not just their ids. It fails once
        // either one is gone, and also if another entity has taken over its id. The lambda holds
        // its own pointers, because it is called after this method has returned.
        view.stayOpenWhile(whileAlive(this, [this, base = view.entity, attacker = view.fleet] {
            return _presenter->getEntity(base->id) == base && _presenter->getEntity(attacker->id) == attacker;
        }));
    });
}

// Returns the text key of the reason why the fleet can't take orders. Empty if it can, or if `fleet` is null.
const char* SectorView::hindrance(const Entity* fleet) const {
    // A fleet without a record counts as free to take orders. The result is never null, which
    // matters because callers read its first character to tell a reason from none.
    auto record = fleet ? _presenter->getFleetVO(fleet->id) : nullptr;
    return record && record->inBattle ? "CodeString.ContextMenu.Sector.FleetFights" : "";
}

// Returns a function that adds orders to the fleet as choices. They are disabled while the fleet can't take them.
auto SectorView::ordersOf(ContextMenu& menu, const Entity* fleet) {
    // The fleet's own hindrance wins over the refusal given for a single order: if the fleet
    // fights and the base is also too weak, the player reads that the fleet fights. The reason is
    // looked up once, while the menu is built, and then holds for all orders added through this
    // function.
    return [reason = hindrance(fleet), choice = menu.choicesOf(this)](const char* text, Action action,
                                                                      const char* refusal = "") {
        choice(text, std::move(action), *reason ? reason : refusal);
    };
}

// Builds the menu for one click. The target must have a Detail and, if a menu comes about, a
// Position. `fleet` is the selected fleet and may be null. Choices added through `choice` are open
// to the player whatever his fleet does, while those added through `order` are disabled during its
// battle. The first matching branch decides, so an object with a waypoint type gets the mission
// menu even if it would also pass a later test.
void SectorView::popContextMenuFromEntity(int x, int y, Entity& target, Entity* fleet) {
    const Detail& detail = *target.get<Detail>();
    auto record = fleet ? _presenter->getFleetVO(fleet->id) : nullptr;
    // A selected fleet without a record or without health can't load cargo. A wreck then falls
    // through to the last branch and gets no menu at all.
    const bool able = record && record->currentHealth() > 0;
    const Point at{double(x), double(y)};
    auto menu = make<ContextMenu>();
    auto choice = menu->choicesOf(this);
    auto order = ordersOf(*menu, fleet);
    if (detail.category == CategoryEnum::SHIP) {
        menu->setup(titleOf(target), at);
        if (!fillFleet(*menu, target, fleet)) return;
    } else if (!detail.waypointType.empty()) {
        menu->setup(Localization::translate("Mission"), at, 184);
        constexpr std::pair<std::string_view, const char*> TASKS[] = {{TypeEnum::WAYPOINT_TYPE_COLLECT, "Collect"},
                                                                      {TypeEnum::WAYPOINT_TYPE_ESCORT, "Escort"},
                                                                      {TypeEnum::WAYPOINT_TYPE_SCAN, "Scan"}};
        const auto task = std::ranges::find(TASKS, detail.waypointType, [](auto& one) { return one.first; });
        // A waypoint type that isn't in the table gets no menu, not even the choices for
        // coordinates.
        if (task == std::end(TASKS)) return;
        if (fleet)
            order(task->second, orderTo(target, [this, fleet = shared(*fleet), to = shared(target)] {
                      _presenter->travelToWaypoint(*fleet, *to);
                  }));
    } else if (detail.isBase()) {
        menu->setup(Localization::getString("CodeString.ContextMenu.Sector.Starbase"), at);
        fillStarbase(*menu, target, fleet);
    } else if (target.has<Transgate>()) {
        menu->setup(Localization::getString("CodeString.ContextMenu.Sector.Travel"), at, 184);
        // fillTransgate dereferences the fleet's record, so it may be called only if there is one.
        // Otherwise the menu still opens, with just the common choices below.
        if (fleet && record) fillTransgate(*menu, target, *fleet);
    } else if (detail.isWreck() && able) {
        menu->setup(Localization::getString("CodeString.ContextMenu.Sector.CargoDebris"), at);
        auto hold = fleet->get<Cargo>();
        constexpr int FULL = 100;
        // The Cargo component on the entity takes precedence over the amount in the record, which
        // serves only where the component is missing. At 99 percent the order is still open; from
        // 100 on it is refused as a full hold.
        const int percent = record->cargoPercent(hold ? toInt(hold->cargo) : record->currentCargo);
        order("CodeString.ContextMenu.Sector.LoadCargo",
              orderTo(target, [this, wreck = shared(target),
                               who = shared(*fleet)] { _presenter->lootDerelictFleet(*wreck, who.get()); }),
              percent < FULL ? "" : "CodeString.ContextMenu.Sector.FullHold");
    } else {
        return;
    }
    // From here on the choices are the same for all targets that have a menu. Coordinates are read
    // now, so they stay those of the moment of the click even if the target moves on.
    const Position& position = *target.get<Position>();
    constexpr double UNIT = 100;
    // Links use units of 100, bookmarks the full position: a target at x = 12300 is linked as 123
    // but bookmarked as 12300.
    choice("CodeString.ContextMenu.Sector.LinkCoords",
           [this, x = toInt(position.x() / UNIT), y = toInt(position.y() / UNIT)] { _uiPresenter->linkCoords(x, y); });
    if (int(currentUser().bookmarks().size()) < BookmarksView::MOST)
        choice("CodeString.ContextMenu.Sector.AddBookmark", [this, x = toInt(position.x()), y = toInt(position.y())] {
            _uiPresenter->addBookmark(x, y);
            // The toast takes the name from the last bookmark in the list, so the new one has to
            // be there by the time addBookmark returns.
            showToast(ToastEnum::BOOKMARK, nullptr, {currentUser().bookmarks().back()->name});
        });
    auto owner = _presenter->getPlayer(detail.ownerID);
    // Only other human players have a profile to view here. The action keeps just the id, so it
    // doesn't depend on the owner's record still existing.
    if (owner && !owner->isNPC && owner->id != currentUser().id)
        choice("CodeString.ContextMenu.Chat.ViewProfile", [id = owner->id] { openProfile(id); });
    // Only here does the menu leave this method. Each early return above thus drops it unseen.
    ViewController::instance().notify(menu);
}

// Returns the menu's title for a fleet: its label on the map, with level and name. Where several fleets lie close
// together, the title tells which of them was clicked.
std::string SectorView::titleOf(const Entity& fleet) const {
    // One of the player's fleets has a record, which supplies its name and level. For others, the
    // name is the owner's and the level comes from Detail. An NPC's name is a text to translate,
    // and this must happen before escapeHTML, which could alter the text that is looked up.
    const Detail& detail = *fleet.get<Detail>();
    auto own = _presenter->getFleetVO(fleet.id);
    auto owner = _presenter->getPlayer(detail.ownerID);
    std::string name = owner ? owner->name : "";
    if (own) name = own->name();
    if (owner && owner->isNPC) name = Localization::translate(name);
    return Localization::getStringWithTokens("CodeString.ContextMenu.Sector.Fleet",
                                             {{"[[Number.Level]]", std::to_string(own ? own->level : detail.level)},
                                              {"[[String.FleetName]]", StringUtil::escapeHTML(name)}});
}

// Returns the action of a choice that sends a fleet to a target. If the target has gone since the menu was opened, the
// player is told.
Action SectorView::orderTo(Entity& target, Action order) {
    // Comparing pointers also catches a new entity that has been given the old id. The action
    // shares ownership of the target, so reading its id is valid even after the sector has dropped
    // it.
    return [this, shown = shared(target), order = std::move(order)] {
        if (_presenter->getEntity(shown->id) == shown) return order();
        showToast(ToastEnum::WRONG, nullptr, {"CodeString.Toast.TargetGone"});
    };
}

// Returns the action of the choices that attack a target. Attacking a target that is in a battle means joining that
// battle on the other side. So if a battle has begun or ended since the menu was opened, the order is refused.
Action SectorView::assault(Entity& target, Entity* fleet) {
    // `fights` is a snapshot from the building of the menu. If the target was idle then and fights
    // at the click, false meets true and no order is sent. orderTo wraps this test, so a vanished
    // target is reported first. Without a fleet, `who` is null and hindrance returns an empty
    // text, which leads to the general refusal.
    return orderTo(target,
                   [this, shown = shared(target), who = fleet ? shared(*fleet) : nullptr, fights = inBattle(target)] {
                       if (inBattle(*shown) == fights) return _presenter->attackEntity(*shown, false, who.get());
                       const char* reason = hindrance(who.get());  // this very fleet may have begun the battle
                       showToast(ToastEnum::WRONG, nullptr, {*reason ? reason : "CodeString.Refusal.other"});
                   });
}

// Returns false if there is no menu for this fleet.
bool SectorView::fillFleet(ContextMenu& menu, Entity& target, Entity* fleet) {
    // The record belongs to the selected fleet, not to the target. It is null if none is selected
    // or if the presenter has no record of it.
    auto record = fleet ? _presenter->getFleetVO(fleet->id) : nullptr;
    const bool recalled = record && record->state == FleetStateEnum::FORCED_RECALLING;
    auto choice = menu.choicesOf(this);
    auto order = ordersOf(menu, fleet);
    const auto shown = shared(target), who = fleet ? shared(*fleet) : nullptr;
    // The actions run after this method has returned, so they copy the shared pointers instead of
    // referring to the parameters.
    auto watch = [=, this] { _presenter->watchBattle(*shown); };
    auto attack = assault(target, fleet);
    if (target.has<Owned>()) {
        if (recalled) return false;
        // For the player's own fleet, joining just means opening the view of a battle in which it
        // already takes part, so no attack order is sent. Recall is offered only outside a battle.
        if (inBattle(target))
            choice("CodeString.ContextMenu.Sector.JoinBattle", watch);
        else
            choice("CodeString.ContextMenu.Sector.Recall", [=, this] { _presenter->recallFleet(*shown); });
        return true;
    }
    if (inBattle(target)) {
        choice("CodeString.ContextMenu.Sector.WatchBattle", watch);
        // Watching needs no fleet, but joining needs an enemy target, a selected fleet and room in
        // the battle. canJoinBattle returns false without battle data, so `battle` can be
        // dereferenced below.
        if (!target.has<Enemy>() || !fleet || !canJoinBattle(*target.get<Attack>())) return true;
        // An attack on the defenders of a base counts as an attack on the base.
        const std::string& baseID = target.get<Attack>()->battle->participantBase;
        const auto base = baseID.empty() ? nullptr : _presenter->getEntity(baseID);
        // Without a base in the battle, or with one that isn't an enemy, joining is offered as for
        // fleets in open space. If an enemy base takes part, its bubble removes the choice, and
        // otherwise refusal is asked about the base and not about the clicked fleet.
        if (!base || !base->has<Enemy>())
            order("CodeString.ContextMenu.Sector.JoinBattle", attack);
        else if (!base->get<Attack>()->bubbled)
            order("CodeString.ContextMenu.Sector.JoinBattle", attack, refusal(*base, *fleet));
    } else if (target.has<Enemy>() && record && record->currentHealth() > 0 && !recalled) {
        // A target that can't move at all gets no order. One under way can only be tackled, one at
        // rest can be attacked.
        if (!target.has<Move>()) return true;
        if (moves(target))
            order("Scramble Warp", orderTo(target, [=, this] { _presenter->tackleEntity(*shown, false, who.get()); }));
        else
            order("CodeString.ContextMenu.Sector.Attack", attack, refusal(target, *fleet));
    }
    return true;
}

// Three relations lead to three menus: the player's own base, an enemy's, and any other. The owner
// may be unknown and the fleet may be null, so each branch tests what it needs.
void SectorView::fillStarbase(ContextMenu& menu, Entity& base, Entity* fleet) {
    auto record = fleet ? _presenter->getFleetVO(fleet->id) : nullptr;
    auto owner = _presenter->getPlayer(base.get<Detail>()->ownerID);
    const Attack* attack = base.get<Attack>();
    const bool fights = inBattle(base);
    const auto shownBase = shared(base);
    const auto shownFleet = fleet ? shared(*fleet) : nullptr;
    auto choice = menu.choicesOf(this);
    auto order = ordersOf(menu, fleet);
    auto defend = [&] {
        // Defending makes sense only for the base of a human player, and the choice disappears
        // once the fleet already defends this base. The helper itself is used only inside this
        // method and may hold references, but its action copies the pointers.
        if (record && owner && !owner->isNPC && record->defendTarget != base.id)
            order("CodeString.ContextMenu.Sector.Defend",
                  orderTo(base, [=, this] { _presenter->defendBase(*shownFleet, *shownBase); }));
    };
    auto watch = [&](const char* text) {  // shows the battle to the player; his selected fleet doesn't join it
        // Added directly and not through `order`, so it stays enabled while the selected fleet
        // fights elsewhere. The hint appears only if there is a fleet with a record that isn't in
        // a battle.
        menu.addContextMenuChoice(
            {.text = text,
             .callback = whileAlive(this, [=, this] { _presenter->watchBattle(*shownBase); }),
             .hint = record && !record->inBattle ? "CodeString.ContextMenu.Sector.BringFleet" : ""});
    };
    if (base.has<Owned>()) {
        if (record && !fights) {
            order("CodeString.ContextMenu.Sector.Recall", [=, this] { _presenter->recallFleet(*shownFleet); });
            defend();
        }
        if (fights)
            watch("CodeString.ContextMenu.Sector.JoinBattle");
        else
            choice("CodeString.ContextMenu.Sector.Enter", [=, this] { _presenter->enterStarbase(shownBase.get()); });
    } else if (base.has<Enemy>()) {
        // Without a fleet, or with the bubble up, an enemy base offers no orders. The menu still
        // opens with the common choices. The test for `attack` also covers its use below.
        if (!record || !attack || attack->bubbled) return;
        if (!fights)
            order("CodeString.ContextMenu.Sector.Attack", assault(base, fleet), refusal(base, *fleet));
        else if (canJoinBattle(*attack))
            order("CodeString.ContextMenu.Sector.JoinBattle", assault(base, fleet), refusal(base, *fleet));
    } else if (fights) {
        watch("CodeString.ContextMenu.Sector.WatchBattle");
    } else {
        defend();
    }
}

// Leaves out the current sector, since travelling there would lead nowhere. The result is sorted
// by sector number because addDestinations derives the nearest sector from a position in this
// list.
SectorView::Sectors SectorView::destinationsOf(std::string_view faction) const {
    Sectors found;
    for (const auto& sector : _presenter->getTransgateDestinations())
        if (sector->sectorFaction() == faction && sector->id != _presenter->currentSector().id) found.push_back(sector);
    std::ranges::sort(found, {}, [](auto& sector) { return SectorVO::numberOf(sector->id); });
    return found;
}

// Adds a row in which the player can select one of these sectors and travel there. `remembered` is the index that he
// selected last time; if it is -1, the nearest sector is selected.
void SectorView::addDestinations(ContextMenu& menu, const Sectors& sectors, int& remembered, Entity& gate,
                                 Entity& fleet) {
    if (sectors.empty()) return;
    constexpr int RING = 3;  // each faction holds every third sector
    const int near = std::max(0, (SectorVO::numberOf(_presenter->currentSector().id) - 1) / RING);
    // For sector number 7, near is (7 - 1) / 3 = 2, the third entry in a faction's sorted list.
    // The upper bound keeps the index valid where the list is shorter: a remembered 5 among 4
    // sectors becomes 3. The return for an empty list is needed too, as the bound would then be
    // -1.
    const int selected = std::min(remembered < 0 ? near : remembered, int(sectors.size()) - 1);
    std::vector<ContextMenu::Choice> choices;
    for (const auto& sector : sectors)
        choices.push_back(
            {Localization::getString(sector->sectorName()) + " " + Localization::getString(sector->sectorEnum()),
             whileAlive(this, [this, id = sector->id, to = shared(gate),
                               who = shared(fleet)] { _presenter->travelViaTransgate(id, *who, *to); }),
             hindrance(&fleet), CommonFunctionUtil::getFactionColor(sector->sectorFaction())});
    // The callback keeps a reference to `remembered` and writes to it later. Callers must pass an
    // int that outlives the menu, not a local variable.
    menu.addContextMenuMultiChoice(std::move(choices), selected, [&remembered](int index) { remembered = index; });
}

// Adds one row of destinations per group, then single orders. The caller must have made sure that
// the fleet has a record, because the search for its home dereferences it unchecked.
void SectorView::fillTransgate(ContextMenu& menu, Entity& gate, Entity& fleet) {
    const PrototypeModel& tables = PrototypeModel::instance();
    const SectorVO& here = _presenter->currentSector();
    Sectors own;
    const std::string& custom = gate.get<Transgate>()->customDestinationPrototypeGroup;
    // A gate without a custom group, or with one that isn't in the tables, leaves `own` empty, and
    // addDestinations then adds no row. Otherwise the sectors follow the order of the group's
    // entries and aren't sorted by number.
    if (auto group = custom.empty() ? nullptr : tables.getTransgateCustomDestinationPrototype(custom))
        for (const auto& place : tables.getTransgateCustomDestinationGroupByCustomDestinationGroup(
                 group->getUnsafeValue("transgateCustomDestinationGroup").text()))
            for (const auto& sector : _presenter->getPrivateDestinations())
                if (sector->id == place->getUnsafeValue("sectorKey").text() && sector->id != here.id)
                    own.push_back(sector);
    addDestinations(menu, own, _uiPresenter->csContextMenuDefaultIndex(), gate, fleet);
    addDestinations(menu, destinationsOf(FactionEnum::VUR), _uiPresenter->vurContextMenuDefaultIndex(), gate, fleet);
    addDestinations(menu, destinationsOf(FactionEnum::ZIRIRAZA), _uiPresenter->rozContextMenuDefaultIndex(), gate,
                    fleet);
    addDestinations(menu, destinationsOf(FactionEnum::ZAVOVOVUDIV), _uiPresenter->sovContextMenuDefaultIndex(), gate,
                    fleet);

    auto choice = menu.choicesOf(this);
    auto order = ordersOf(menu, &fleet);
    const auto to = shared(gate), who = shared(fleet);
    auto mission = _presenter->currentMission();
    // Offered only between accepting the mission and accepting its reward, and only if it takes
    // place in another sector.
    if (mission && mission->accepted && !mission->rewardAccepted && !mission->sector.empty() &&
        mission->sector != here.id)
        order("CodeString.ContextMenu.Sector.MissionSector", [=, this] {
            // If another mission has become current since the menu was opened, the click does
            // nothing, so the fleet isn't sent to an outdated sector.
            if (_presenter->currentMission() == mission) _presenter->travelViaTransgate(mission->sector, *who, *to);
        });
    auto home = _presenter->getBase(_presenter->getFleetVO(fleet.id)->starbaseID);
    if (home && home->sectorID() != here.id)
        order("CodeString.ContextMenu.Sector.Recall", [=, this] { _presenter->recallFleet(*who, to.get()); });
    const bool isThere = home && home->adjoins(here.id, gate.get<Position>()->point());
    // Relocation needs a sector held by the player's own faction and a gate that his base doesn't
    // already adjoin. The action keeps the gate's id instead of the entity, as that is all the
    // request needs.
    if (!isThere && currentUser().faction == here.sectorFaction() && here.neighborhood >= 0)
        choice("CodeString.ContextMenu.Sector.Relocate", [this, id = gate.id] { relocate(id); });
}

// Sends nothing by itself: the request goes out only when the player accepts the second dialog. A
// balance below the price leads to the offer to buy instead, while a balance equal to the price is
// enough.
void SectorView::relocate(const std::string& gate) {
    const int price = toInt(constant("playerRenamePrice"));
    if (currentUser().wallet.premium() < unsigned(price))
        return showConfirmation(
            "CodeString.Alert.NotEnoughPalladium.Title", "CodeString.Alert.NotEnoughPalladium.Body",
            {{"CodeString.Shared.BuyPalladium", [] { CommonFunctionUtil::popPaywall(); }, ButtonEnum::GOLD_A},
             {"CodeString.Shared.CancelBtn"}});
    showConfirmation(
        "CodeString.Alert.RelocateToTransgate.Title",
        Localization::getStringWithTokens("CodeString.Alert.RelocateToTransgate.Body",
                                          {{"[[Number.Price]]", std::to_string(price)}}),
        {{"CodeString.Shared.Accept",
          [this, gate] { _presenter->relocateToTransgate(_presenter->currentSector().id, gate); }, ButtonEnum::GOLD_A},
         {"CodeString.Shared.CancelBtn"}});
}

// Returns the text key of the reason why the player may not attack, or an empty text if he may.
const char* SectorView::refusal(const Entity& target, const Entity& fleet) const {
    const Detail& detail = *target.get<Detail>();
    auto owner = _presenter->getPlayer(detail.ownerID);
    // Targets without a known owner and those of NPCs are open to everyone, so no levels are
    // compared.
    if (!owner || owner->isNPC) return "";
    if (Requirements::toAttack(currentUser(), *owner) != Hindrance::NONE)
        return "CodeString.ContextMenu.Sector.UnevenLevels";
    // A rating of 0 counts as not set, and the base's level stands in: rating 0 with level 12
    // compares the fleet against 12.
    const int rating = detail.baseRatingTech ? detail.baseRatingTech : detail.baseLevel;
    auto record = _presenter->getFleetVO(fleet.id);
    return detail.isBase() && record && Requirements::toAttackBase(record->level, rating) != Hindrance::NONE
               ? "CodeString.ContextMenu.Sector.WeakBase"
               : "";
}

// Tells whether the player's faction may enter this battle. It counts the fleets and the base by
// faction of their owner, then applies the limits carried in the battle data.
bool SectorView::canJoinBattle(const Attack& attack) const {
    if (!attack.battle) return false;
    const SectorBattleData& battle = *attack.battle;
    std::map<std::string, int> factions;
    auto ids = battle.participantFleets;
    // The base's id is empty if no base takes part. The loop skips that, as well as participants
    // whose entity or owner the presenter doesn't know.
    ids.push_back(battle.participantBase);
    for (const std::string& id : ids) {
        auto entity = id.empty() ? nullptr : _presenter->getEntity(id);
        auto owner = entity ? _presenter->getPlayer(entity->get<Detail>()->ownerID) : nullptr;
        if (owner && owner->faction != FactionEnum::CASTOVAR) ++factions[owner->faction];
    }
    const std::string& mine = currentUser().faction;
    // Asked with contains and stored, because operator[] would insert the player's faction with a
    // count of 0 and so raise the number of factions tested below.
    const bool present = factions.contains(mine);
    if (present && factions[mine] > battle.maxPlayersPerFaction) return false;
    if (!present && int(factions.size()) > battle.maxFactions) return false;
    if (int(battle.participantPlayers.size()) > battle.maxPlayersPerFaction * battle.maxFactions) return false;
    const std::string& first = battle.firstJoiningFactionPrototype;
    // Where pvp is 0, the faction that joined first keeps the battle to itself: if it is set and
    // isn't the player's, he can't join. While it is empty, any faction may.
    return battle.joinable && (battle.pvp != 0 || first.empty() || first == mine);
}
