#include "ui/hud/EngineeringView.h"

#include <algorithm>
#include <utility>

#include "Place.h"
#include "enum/StarbaseCategoryEnum.h"
#include "enum/TypeEnum.h"
#include "event/StarbaseEvent.h"
#include "event/StateEvent.h"
#include "event/signal/TransactionSignal.h"
#include "model/prototype/PrototypeModel.h"
#include "model/transaction/TransactionVO.h"
#include "service/language/Localization.h"
#include "ui/kit/ActionComponent.h"
#include "ui/kit/DrawerComponent.h"
#include "ui/modal/construction/ConstructionInfoView.h"
#include "ui/modal/construction/ConstructionView.h"
#include "ui/modal/fleet/DockView.h"
#include "ui/modal/shipyard/ShipyardView.h"
#include "util/StringUtil.h"

namespace {

using Category = StarbaseCategoryEnum;

void construct(ConstructionView::Mode mode, const std::string& group = "") {
    showView<ConstructionView>([&](auto& view) { view.openOn(mode, group); });
}

void openDock() {
    showView<DockView>();
}

}  // namespace

void EngineeringView::init() {
    // opened from elsewhere and without a group, the catalogue begins at the infrastructure
    auto build = [this](const std::string& group) {
        return [=, this] {
            const bool away = !isInStarbase();
            openInStarbase(
                [=] { construct(ConstructionView::BUILD, group.empty() && away ? Category::INFRASTRUCTURE : group); });
        };
    };
    auto laboratory = [this](const char* title, WorkInfo::Kind kind, const char* place) {
        return Bench{title, "CodeString.EngineeringView.NoResearch", kind, [=, this] { openLaboratory(place); }};
    };
    auto design = [this] { openInStarbase([] { showView<ShipyardView>(); }); };
    const char* noRepair = "CodeString.EngineeringView.NoRepair";

    addGroup(0, "CodeString.Controls.Build", build(""),
             {{{{"CodeString.EngineeringView.Repair", noRepair, WorkInfo::BASE_REPAIR, build("")},
                {"", noRepair, WorkInfo::BASE_REPAIR, build("")}},
               ButtonEnum::FRAME_RED,
               true},
              {{{"CodeString.EngineeringView.Build", "CodeString.EngineeringView.NoBuild", WorkInfo::BASE,
                 build(Category::INFRASTRUCTURE)},
                {"", "CodeString.EngineeringView.NoDefense", WorkInfo::DEFENSE, build(Category::DEFENSE)}}}});
    addGroup(161, "CodeString.Controls.Research",
             [this] { openInStarbase([] { construct(ConstructionView::RESEARCH); }); },
             {{{laboratory("CodeString.EngineeringView.Weapons", WorkInfo::WEAPON_RESEARCH, TypeEnum::WEAPONS_FACILITY),
                laboratory("CodeString.EngineeringView.Tech", WorkInfo::TECH_RESEARCH, TypeEnum::ADVANCED_TECH)}},
              {{laboratory("CodeString.EngineeringView.Defense", WorkInfo::DEFENSE_RESEARCH, TypeEnum::DEFENSE_DESIGN),
                laboratory("CodeString.EngineeringView.Hulls", WorkInfo::SHIP_RESEARCH, TypeEnum::SHIPYARD)}}});
    addGroup(322, "CodeString.Controls.Shipyard", design,
             {{{{"CodeString.EngineeringView.Build", "CodeString.EngineeringView.NoBuild", WorkInfo::SHIP, design}}}});
    addGroup(
        483, "CodeString.Controls.Fleets", openDock,
        {{{{"CodeString.EngineeringView.Repair", noRepair, WorkInfo::FLEET_REPAIR, openDock}}, ButtonEnum::FRAME_RED}});

    addDamageMark();

    _presenter->addTransactionListener(TransactionSignal::ALL, on<&EngineeringView::refresh>(this));
    everySecond(on<&EngineeringView::refresh>(this));
    refresh();
    mouseDown.add(on<&EngineeringView::bringToFront>(this));
    pin([](double width, double, double scale) { return Point{std::max(385 * scale, (width - 638 * scale) / 2), 4}; });
}

void EngineeringView::onStateChange(const std::string& state) {
    if (state == StateEvent::GAME_BATTLE) destroy();
}

// Moves this bar in front of the other panels, as an open drawer reaches over them.
void EngineeringView::bringToFront() {
    layer(type()).addChild(shared(*this));
}

void EngineeringView::openDrawer(const std::string& title) {
    for (auto& group : _groups)
        if (group->drawer->parent()->name == title) group->drawer->open();
}

void EngineeringView::closeDrawers() {
    for (auto& group : _groups)
        if (group->drawer->expanded()) group->drawer->close();
}

void EngineeringView::addGroup(double x, const char* title, Action open, std::vector<Tray> trays) {
    auto group = std::make_unique<Group>();
    group->trays = std::move(trays);
    auto holder = addChild(make<Widget>(), x, 0);
    holder->name = title;
    group->drawer = holder->addChild(make<DrawerComponent>(DrawerComponent::DOWN, 152, 115), 1.5, 29);
    // a half open drawer would hide the slot to which the tutorial points
    group->drawer->canDragExpand = [this] { return !_presenter->inFTE(); };
    for (Tray& tray : group->trays) {
        constexpr double FIRST = 7.5, APART = 67;
        tray.panel = group->drawer->content().addChild(make<Widget>(), 5, 0);
        tray.panel->image(PanelEnum::CONTAINER_INNER_DARK, {0, 0, 142, 134});
        for (std::size_t i = 0; i < tray.benches.size(); ++i)
            addBench(tray, tray.benches[i], FIRST + APART * double(i));
    }
    auto button = holder->button(ButtonEnum::BLUE_A, {0, 0, 155, 41}, "", std::move(open));
    button->name = "Open";
    button->image(PanelEnum::NUMBER_BOX, {8, 7, 26, 26});
    group->count = button->label(Look::H4, {8, 7, 26, 26});
    button->label(Look::BUTTON.of(18), {38, 0, 111, 40}, title);
    _groups.push_back(std::move(group));
}

// Adds a mark for a damaged base. A click on it shows a damaged building, for the player to click on. It doesn't open
// RepairBaseView, as the player can only close that window by ordering the repair.
void EngineeringView::addDamageMark() {
    _damageMark = addChild(make<Widget>(), -9, -4);  // at the left corner: titles reach the right one
    pulse(*_damageMark->image("IconMissionExclamationBMD", {}), 0.3, 0.5);
    _damageMark->clickable([this] { openInStarbase(whileAlive(this, [this] { _presenter->showDamage(); })); });
    tooltip(*_damageMark, [] { return Localization::getString("CodeString.EngineeringView.Damaged"); });
}

void EngineeringView::addBench(Tray& tray, Bench& bench, double x) {
    if (*bench.title)
        tray.panel->label(Look::H5.of(14).left(), {x - 1, 1, tray.hasOneTitle() ? 130.0 : 66, 18}, bench.title);
    bench.slot = tray.panel->addChild(make<Slot>(tray.skin, Point{x, 36}));
    bench.slot->frame->action = [this, &bench] { press(bench); };
    bench.slot->name = "Job";  // the tutorial points at the whole slot, as its texts can be clicked, too
    bench.slot->handCursor = true;
    bench.idle =
        bench.slot->label(Look::DEFAULT.of(12).in(0x8FB4D0).broken(), {1, 0, Slot::SIZE - 2, Slot::SIZE}, bench.empty);
    bench.idle->setMiddle(true);
    bench.time = bench.slot->text(Look::DEFAULT.of(15).in(0xECFFFF), -19, "", 66);
    bench.hurry = bench.slot->text(Look::H4.of(16).in(Look::GOLD), 63, "CodeString.Shared.SpeedUp", 66);
    tooltip(*bench.slot->frame, [this, &bench] {
        const WorkInfo work = bench.work ? _presenter->describe(*bench.work) : WorkInfo();
        return StringUtil::escapeHTML(work.ship.empty() ? work.name : work.ship);
    });
}

void EngineeringView::refresh() {
    constexpr double TRAY = 140, HEAD = 30, FOOT = 5;
    _damageMark->setVisible(_presenter->needsRepair());
    for (auto& group : _groups) {
        std::size_t count = 0;
        double y = HEAD;
        for (Tray& tray : group->trays) {
            count += assign(tray);
            const bool busy = std::ranges::any_of(tray.benches, [](auto& bench) { return bench.work != nullptr; });
            tray.panel->setVisible(busy || !tray.onlyWhileBusy);
            tray.panel->setY(y);
            if (tray.panel->visible()) y += TRAY;
        }
        group->count->setNumber(double(count));
        group->drawer->setLength(y + FOOT);
    }
}

// Each bench shows the longest work of its own kind; platforms count as buildings. Further works take the tray's free
// benches. Works that wait for the server have no time yet, and those that are bought are done at once: both are left
// out.
std::size_t EngineeringView::assign(Tray& tray) {
    struct Job {
        double left;  // milliseconds
        WorkInfo::Kind kind;
        TransactionPtr work;
    };
    std::vector<Job> jobs;
    for (const auto& [token, work] : _presenter->transactions()) {
        const WorkInfo info = _presenter->describe(*work);
        const auto kind = info.isPlatform ? WorkInfo::BASE : info.kind;
        if (work->timeMS > 0 && std::ranges::count(tray.benches, kind, &Bench::kind))
            jobs.push_back({work->timeRemainingMS(), kind, work});
    }
    std::ranges::stable_sort(jobs, std::greater(), &Job::left);
    const std::size_t count = jobs.size();
    std::map<const Bench*, TransactionPtr> chosen;
    for (const bool ofOwnKind : {true, false}) {
        for (const Bench& bench : tray.benches) {
            auto next = std::ranges::find_if(jobs, [&](auto& job) { return !ofOwnKind || job.kind == bench.kind; });
            if (next == jobs.end() || chosen[&bench]) continue;
            chosen[&bench] = next->work;
            jobs.erase(next);
        }
        if (!tray.hasOneTitle()) break;
    }
    for (Bench& bench : tray.benches) {
        const auto next = chosen[&bench];
        // the player may have meant the previous work
        if (bench.work && next && next != bench.work) holdClicks(*tray.panel);
        show(bench, next);
    }
    return count;
}

void EngineeringView::show(Bench& bench, const TransactionPtr& work) {
    bench.work = work;
    const std::string icon = work ? _presenter->describe(*work).image : "";
    if (std::exchange(bench.icon, icon) != icon) bench.slot->icon->load(icon);
    bench.idle->setVisible(!work);
    bench.hurry->setVisible(work != nullptr);
    bench.time->setPlain(work ? shortTime(work->timeRemainingMS()) : "");
}

void EngineeringView::press(const Bench& bench) {
    bench.work ? void(speedUp(bench.work)) : bench.begin();
}

// Opens the laboratory's catalogue. If the base has no such laboratory, opens the window in which it can be built.
void EngineeringView::openLaboratory(const std::string& laboratory) {
    if (_presenter->getBuildingCount(laboratory) > 0)
        return openInStarbase([=] { construct(ConstructionView::RESEARCH, laboratory); });
    openInStarbase([=] {
        showView<ConstructionInfoView>([&](auto& view) {
            view.setup(PrototypeModel::instance().getBuildingPrototypeByClassAndLevel(laboratory, 1));
        });
    });
}

// Opens a window that only works in the starbase. If the player is elsewhere, he is taken to his base first.
void EngineeringView::openInStarbase(Action open) {
    if (isInStarbase()) return open();
    StarbaseEvent event(StarbaseEvent::ENTER_BASE);
    event.onArrival = std::move(open);
    _presenter->dispatch(event);
}
