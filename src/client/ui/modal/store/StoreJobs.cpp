/*
 * Draws the work under way as a list of buttons, grouped by kind, and remembers which one is
 * selected. refresh() collects the work from the presenter, compares it with the lists in _jobs
 * and rebuilds the rows if they differ; the remaining times and the highlight are set on each
 * call. The selection is kept as a token that chosen() looks up in _rows, so it can outlive a
 * rebuild. A click on work ends in _onChoice, a click on an idle row in _onLeave and the window
 * for such orders.
 */
#include "ui/modal/store/StoreJobs.h"

#include <algorithm>
#include <utility>

#include "Place.h"
#include "enum/StarbaseCategoryEnum.h"
#include "enum/TypeEnum.h"
#include "model/transaction/TransactionVO.h"
#include "platform/Image.h"
#include "service/language/Localization.h"
#include "ui/kit/ScrollList.h"
#include "ui/modal/construction/ConstructionView.h"
#include "ui/modal/fleet/DockView.h"
#include "ui/modal/shipyard/ShipyardView.h"

namespace {

// The laboratory is the type of building that a kind of research needs. It stays empty for repairs
// and building, and openOrderWindow() tells research from building by it.
struct Kind {
    WorkInfo::Kind kind;
    const char* head;  // text key of the section's title; empty if this kind belongs to the section before
    const char* idle;  // text key of the row for a kind without work; empty for no row
    const char* laboratory = "";
};
constexpr Kind KINDS[] = {
    {WorkInfo::FLEET_REPAIR, "CodeString.Transaction.State.Repair", "CodeString.Transaction.State.FleetRepair"},
    {WorkInfo::BASE_REPAIR, "", ""},
    {WorkInfo::BASE, "CodeString.Transaction.State.Base", "CodeString.Transaction.State.NoBuild"},
    {WorkInfo::DEFENSE, "CodeString.Transaction.State.Defense", "CodeString.Transaction.State.NoDefense"},
    {WorkInfo::SHIP, "CodeString.Transaction.State.Ship", "CodeString.Transaction.State.NoShip"},
    {WorkInfo::DEFENSE_RESEARCH, "CodeString.Transaction.State.Research",
     "CodeString.Transaction.State.NoDefenseResearch", TypeEnum::DEFENSE_DESIGN},
    {WorkInfo::SHIP_RESEARCH, "", "CodeString.Transaction.State.NoShipResearch", TypeEnum::SHIPYARD},
    {WorkInfo::WEAPON_RESEARCH, "", "CodeString.Transaction.State.NoWeaponResearch", TypeEnum::WEAPONS_FACILITY},
    {WorkInfo::TECH_RESEARCH, "", "CodeString.Transaction.State.TechnologyResearch", TypeEnum::ADVANCED_TECH},
};
// KINDS is indexed by WorkInfo::Kind, so the row at index 0 must have the kind with value 0, and
// so on. A swapped row makes the comparison fail, and a row missing at the end leaves next below
// WorkInfo::KINDS.
constexpr bool hasAllKinds() {
    int next = 0;
    return std::ranges::all_of(KINDS, [&](const Kind& row) { return row.kind == next++; }) && next == WorkInfo::KINDS;
}
static_assert(hasAllKinds(), "Each WorkInfo::Kind needs a row here, in its order, and a bench in EngineeringView");

constexpr double ROW_HEIGHT = 38;

void openOrderWindow(WorkInfo::Kind kind) {
    if (kind == WorkInfo::FLEET_REPAIR) {
        // DockView may still be open: it opens the shipyard, which leads to the store.
        if (!ViewController::instance().getView<DockView>()) showView<DockView>();
    } else if (kind == WorkInfo::SHIP) {
        showView<ShipyardView>();
    } else {
        showView<ConstructionView>([kind](auto& view) {
            if (*KINDS[kind].laboratory) return view.openOn(ConstructionView::RESEARCH, KINDS[kind].laboratory);
            view.openOn(ConstructionView::BUILD, kind == WorkInfo::DEFENSE ? StarbaseCategoryEnum::DEFENSE : "");
        });
    }
}

}  // namespace

StoreJobs::StoreJobs(const Rectangle& box, IStorePresenter& presenter, Action onChoice, Action onLeave)
    : _presenter(presenter), _onChoice(std::move(onChoice)), _onLeave(std::move(onLeave)) {
    constexpr double NOTCH = 18.75;
    _area = addChild(make<ScrollArea>(box, NOTCH));
}

// Each kind gets a list, even if it is empty, so that build() can index the result by kind.
StoreJobs::Jobs StoreJobs::jobs() const {
    Jobs jobs(std::size(KINDS));
    for (const auto& [token, job] : _presenter.getTransactions())
        if (auto kind = _presenter.describe(*job).kind; kind != WorkInfo::NONE && !job->isOver())
            jobs[kind].push_back(job);
    return jobs;
}

// Falls back to the first row if no row has the token, so the result is null only if there are no
// rows.
TransactionPtr StoreJobs::chosen() const {
    auto row = std::ranges::find_if(_rows, [this](const Row& one) { return one.job->token == _token; });
    if (row == _rows.end()) row = _rows.begin();
    return row == _rows.end() ? nullptr : row->job;
}

void StoreJobs::choose(int token) {
    _token = token;
    refresh();
    // Needed although refresh() can scroll, too: it does so only if the list has changed.
    showChosen();
}

void StoreJobs::refresh() {
    auto now = jobs();
    const bool changed = now != _jobs;
    if (changed) {
        // The old rows are kept to find out whether any work is gone. If 5, 7 and 9 are listed, 9
        // is selected and 5 ends, the selection goes to 7. New work alone doesn't reset the token.
        // On the first call there are no old rows, so a token that choose() has set before
        // survives.
        const auto before = std::exchange(_rows, {});
        _jobs = std::move(now);
        build();
        auto isThere = [this](const Row& row) { return std::ranges::count(_rows, row.job, &Row::job) > 0; };
        // when any work has ended, the first work in the list is selected again
        if (!std::ranges::all_of(before, isThere)) _token = -1;
    }
    const auto chosen = this->chosen();
    for (const Row& row : _rows) {
        constexpr double SECOND = 1000;
        const double left = row.job->timeRemainingMS();
        left < 0 ? row.left->setKey("CodeString.Shared.Pending") : row.left->setBuildTime(left / SECOND);
        row.button->setSelected(row.job == chosen);
    }
    if (changed) showChosen();
}

// Scrolls to the selected work, as the prices beside the list are for this work.
void StoreJobs::showChosen() {
    const auto row = std::ranges::find(_rows, chosen(), &Row::job);
    if (row == _rows.end()) return;
    // Moves no further than needed to show the whole row. In a window 448 high, a row at 500
    // allows positions from 500 + 38 - 448 = 90 to 500: from 0 the list moves to 90, from 200 it
    // stays. The window must be at least as high as a row, or the limits of clamp would be
    // reversed.
    const double top = row->button->y(), at = _area->content().scrollRect()->y;
    _area->scrollTo(std::clamp(at, std::max(0.0, top + ROW_HEIGHT - _area->window()), top));
}

void StoreJobs::build() {
    constexpr double HEAD = 23, GAP = 3, BETWEEN = 11;
    _area->content().removeChildren();
    _rows.clear();
    double y = 0;
    for (int kind = 0; kind < int(std::size(KINDS)); ++kind) {
        if (*KINDS[kind].head) {
            // The row above has already added GAP, so only the rest of BETWEEN is missing. Without
            // any work, the first row ends at 26 + 38 = 64, y is 67 and the next title comes at
            // 75, which is 11 below the row.
            y += kind == 0 ? 0 : BETWEEN - GAP;
            _area->content().image("StoreHeaderBMD", {0, y, 0, 0});
            _area->content().label(Look::H5.left(), {8, y, 210, HEAD}, KINDS[kind].head);
            y += HEAD + GAP;
        }
        const auto& running = _jobs[std::size_t(kind)];
        for (const TransactionPtr& job : running) {
            addJob(y, job);
            y += ROW_HEIGHT + GAP;
        }
        if (!running.empty() || !*KINDS[kind].idle) continue;
        addIdle(y, WorkInfo::Kind(kind));
        y += ROW_HEIGHT + GAP;
    }
    _area->setHeight(y - GAP);
}

std::shared_ptr<BitmapButton> StoreJobs::addRow(double y, Action action) {
    return _area->content().button("StoreListBtn", {0, y, 0, 0}, "", std::move(action));
}

void StoreJobs::addJob(double y, const TransactionPtr& job) {
    // The token has to be set before _onChoice, as the owner computes its prices from chosen().
    auto row = addRow(y, [this, job] {
        choose(job->token);
        _onChoice();
    });
    const WorkInfo info = _presenter.describe(*job);
    // For a refit, the module is the large line and the name stands above it; otherwise the name
    // is large and the detail is above. The label for the time stays empty here until the loop in
    // refresh() fills it.
    const bool refits = !info.module.empty();
    row->label(Look::VALUE.left().of(12).in(Look::BODY.color), {8, 2, 110, 16})
        ->setPlain(refits ? info.name : info.detail);
    row->label(Look::H5.left().of(15), {8, 16, 214, 20})->setPlain(refits ? info.module : info.name);
    _rows.push_back({job, row, row->label(Look::VALUE.right().of(12), {118, 2, 104, 16})});
}

// Adds a row that leads to the window where work of this kind is ordered. It is disabled outside the starbase, and if
// the base lacks the laboratory.
void StoreJobs::addIdle(double y, WorkInfo::Kind kind) {
    const bool atHome = isInStarbase();
    const bool possible = atHome && (!*KINDS[kind].laboratory || _presenter.hasBuilding(KINDS[kind].laboratory));
    auto row = addRow(y, [this, kind] {
        _onLeave();
        openOrderWindow(kind);
    });
    row->setEnabled(possible);
    row->label(Look::H5.in(possible ? Look::H5.color : Look::GREY), {8, 0, 200, 38},
               possible ? KINDS[kind].idle : "CodeString.Store.UnavailableBtn");
    if (possible) return void(row->image("StoreArrowBMD", {208, 10, 0, 0}));
    row->tooltip(*row, [=] {
        return Localization::getString(atHome ? "CodeString.ResearchInformation.BuildingNotBuilt"
                                              : "CodeString.Store.OnlyAtBase");
    });
}
