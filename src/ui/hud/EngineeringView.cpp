/*
 * Shows at the top of the screen, in four groups, what the base is working on. Each group keeps
 * its benches in a drawer that a button opens and closes, with the number of busy ones on top. A
 * bench carries a function that looks for its transaction; refresh calls it for each bench, on
 * transaction signals and once a second, and fills in picture, time and count. The groups must be
 * built before the first refresh, and battle ends the view.
 */
#include "ui/hud/EngineeringView.h"

#include <algorithm>
#include <utility>

#include "base/Loop.h"
#include "enum/StarbaseConstructionEnum.h"
#include "event/StateEvent.h"
#include "event/TransactionEvent.h"
#include "event/signal/TransactionSignal.h"
#include "model/transaction/TransactionVO.h"
#include "ui/kit/BitmapButton.h"
#include "ui/kit/DrawerComponent.h"
#include "ui/kit/ImageComponent.h"

void EngineeringView::init() {
    auto building = [this](const char* category) {
        // Returns the search and not its result, so that refresh asks anew each time. The category
        // is kept as a bare pointer, so it must be a text that lasts, such as a constant.
        return [=, this] { return _presenter->getStarbaseBuildingTransaction(category); };
    };
    auto research = [this](const char* title, const char* place) {
        return Work{title, "CodeString.EngineeringView.NoResearch",
                    [=, this] { return _presenter->getStarbaseResearchTransaction(place); }};
    };
    auto first = [this](std::vector<std::string_view> types) {
        return [=, this]() -> TransactionPtr {
            // Takes the first transaction whose type is listed; with several of them running, the
            // bench shows only that one.
            for (const auto& [token, transaction] : _presenter->transactions())
                if (std::ranges::find(types, transaction->type) != types.end()) return transaction;
            return nullptr;
        };
    };
    addGroup(0, "CodeString.Controls.Build",
             {{{"CodeString.EngineeringView.Build", "CodeString.EngineeringView.NoBuild",
                building(StarbaseConstructionEnum::BASE)},
               {"", "CodeString.EngineeringView.NoDefense", building(StarbaseConstructionEnum::DEFENSE)}}});
    addGroup(161, "CodeString.Controls.Research",
             {{research("CodeString.EngineeringView.Weapons", "WeaponsDesignFacility"),
               research("CodeString.EngineeringView.Tech", "AdvancedTechFacility")},
              {research("CodeString.EngineeringView.Defense", "DefenseDesignFacility"),
               research("CodeString.EngineeringView.Hulls", "ShipDesignFacility")}});
    addGroup(322, "CodeString.Controls.Shipyard",
             {{{"CodeString.EngineeringView.Build", "CodeString.EngineeringView.NoBuild",
                first({TransactionEvent::STARBASE_BUILD_SHIP, TransactionEvent::STARBASE_REFIT_SHIP,
                       TransactionEvent::STARBASE_RECYCLE_SHIP})}}});
    addGroup(483, "CodeString.Controls.Fleets",
             {{{"CodeString.EngineeringView.Repair", "CodeString.EngineeringView.NoRepair",
                first({TransactionEvent::STARBASE_REPAIR_FLEET}), ButtonEnum::FRAME_RED}}});
    _presenter->addTransactionListener(TransactionSignal::ALL, on<&EngineeringView::refresh>(this));
    constexpr double SECOND = 1000;
    _timer = make<Timer>(SECOND);
    _timer->tick.add(on<&EngineeringView::refresh>(this));
    _timer->start();
    refresh();
    // Centred by a width of 638, the last group's 483 plus its button's 155, but at least 385 from
    // the left: at scale 1 a width of 1600 gives 481, and 1200 gives 385.
    pin([](double width, double, double scale) { return Point{std::max(385 * scale, (width - 638 * scale) / 2), 4}; });
}

void EngineeringView::onStateChange(const std::string& state) {
    if (state == StateEvent::GAME_BATTLE) destroy();
}

void EngineeringView::addGroup(double x, const char* title, const std::vector<std::vector<Work>>& trays) {
    constexpr double HEIGHT = 140;  // of a tray
    auto group = addChild(make<Widget>(), x, 0);
    auto drawer = group->addChild(make<DrawerComponent>(DrawerComponent::DOWN, 152, 115), 1.5, 29);
    // One tray gives 175; two give 315, with the trays at 30 and 170.
    drawer->setLength(HEIGHT * double(trays.size()) + 35);
    Group shown;
    for (std::size_t row = 0; row < trays.size(); ++row) {
        auto tray = drawer->content().addChild(make<Widget>(), 5, 30 + HEIGHT * double(row));
        tray->image(PanelEnum::CONTAINER_INNER_DARK, {0, 0, 142, 134});
        double left = 7.5;
        for (const Work& work : trays[row]) {
            constexpr double APART = 67;
            // With a single bench, or a second one without a title, the first title gets the width
            // of the tray. The size is tested first, since a lone bench has no neighbour at index
            // 1.
            const bool alone = trays[row].size() == 1 || !*trays[row][1].title;
            if (*work.title) tray->label(Look::H5.of(14).left(), {left - 1, 1, alone ? 130.0 : 66, 18}, work.title);
            auto slot = tray->addChild(make<Slot>(work.skin, Point{left, 36}));
            auto idle = slot->label(Look::DEFAULT.of(12).in(0x8FB4D0).broken(),
                                    {1, 12, Slot::SIZE - 2, Slot::SIZE - 12}, work.empty);
            shown.benches.push_back({work, slot, slot->text(Look::DEFAULT.of(15).in(0xECFFFF), -19, "", 66), idle});
            left += APART;
        }
    }
    // The button keeps a bare pointer to the drawer; both are children of the same group.
    group->button(ButtonEnum::BLUE_A, {0, 0, 155, 41}, "", gated([drawer = drawer.get()] {
                      if (drawer->expanded())
                          drawer->minimize(false);
                      else
                          drawer->maximize(false);
                  }));
    group->image(PanelEnum::NUMBER_BOX, {8, 7, 26, 26});
    shown.count = group->label(Look::H4, {8, 7, 26, 26});
    group->label(Look::BUTTON.of(18), {38, 0, 111, 40}, title);
    _groups.push_back(std::move(shown));
}

void EngineeringView::refresh() {
    for (Group& group : _groups) {
        int running = 0;
        for (Bench& bench : group.benches) {
            auto work = bench.work.find();
            running += work != nullptr;
            const int token = work ? work->token : 0;
            // Token 0 stands for an idle bench. The picture is loaded only when the token differs
            // from the one last shown, so most passes of the timer change just time and count.
            if (std::exchange(bench.shown, token) != token) {
                bench.slot->icon->load(work ? _presenter->transactionImage(*work) : "");
                bench.idle->setVisible(!work);
            }
            bench.time->setPlain(work ? shortTime(work->timeRemainingMS()) : "");
        }
        group.count->setNumber(running);
    }
}
