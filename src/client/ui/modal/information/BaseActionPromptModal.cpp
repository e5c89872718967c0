/*
 * Turns the bits of actionTypes into three columns, for construction, research and trade. init()
 * prepares one action per column and leaves it empty if its bit isn't set; addColumn() then shows
 * the inactive picture and disables the button. A click on an enabled button opens the suggested
 * window and closes this one.
 */
#include "ui/modal/information/BaseActionPromptModal.h"

#include "enum/FactionEnum.h"
#include "enum/TypeEnum.h"
#include "event/StarbaseEvent.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "platform/Image.h"
#include "ui/modal/construction/ConstructionView.h"
#include "ui/modal/traderoute/TradeRouteOverviewView.h"

namespace {

constexpr double WIDTH = 188, STEP = 200, X = 24;

}  // namespace

void BaseActionPromptModal::init() {
    window("CodeString.ActionPrompt.Title", 3 * STEP + 16, 344);
    image(PanelEnum::CONTAINER_NOTCHED_RIGHT_SMALL, {X, 58, 2 * STEP + WIDTH, 40});
    label(Look::SUBTITLE.left().of(16), {X + 12, 58, 2 * STEP + WIDTH - 24, 40}, "CodeString.ActionPrompt.Message");

    Action build, research, trade;
    if (actionTypes & BUILD_ACTION)
        build = [] {
            // If a ConstructionView already exists, no second one is opened, but the click still
            // closes this prompt.
            if (!ViewController::instance().getView<ConstructionView>())
                showView<ConstructionView>([](auto& view) { view.openOn(ConstructionView::BUILD); });
        };
    if (actionTypes & TRADE_ACTION) trade = [] { showView<TradeRouteOverviewView>(); };
    const struct {
        unsigned action;
        const char* facility;
    } facilities[] = {{RESEARCH_WEAPONS_ACTION, TypeEnum::WEAPONS_FACILITY},
                      {RESEARCH_DEFENSE_ACTION, TypeEnum::DEFENSE_DESIGN},
                      {RESEARCH_TECH_ACTION, TypeEnum::ADVANCED_TECH},
                      {RESEARCH_SHIPS_ACTION, TypeEnum::SHIPYARD}};
    // The order of the table is the priority, because the first match fills `research` and blocks
    // the later ones. With actionTypes 40 (8 + 32), the button leads to the defense design and not
    // to the shipyard.
    for (auto& one : facilities)
        if (!research && actionTypes & one.action)
            research = [facility = one.facility] {
                showView<ConstructionView>([=](auto& view) { view.openOn(ConstructionView::RESEARCH, facility); });
            };
    const std::string& own = currentUser().faction;
    // With an empty prefix, both file names in addColumn() are the same, so the common picture is
    // shown.
    const std::string people = own == FactionEnum::VUR ? "" : FactionEnum::getFactionShort(own) + std::string("_");
    addColumn(0, "Build", "CodeString.ActionPrompt.BuildButton", build, people);
    addColumn(1, "Research", "CodeString.ActionPrompt.ResearchButton", research);
    addColumn(2, "TradeRoute", "CodeString.ActionPrompt.TradeButton", trade);
}

// Adds a suggestion: a picture and a button. The picture may exist in a version for the player's faction, whose file
// name begins with `people`.
void BaseActionPromptModal::addColumn(int column, const std::string& art, const char* key, Action open,
                                      const std::string& people) {
    const double x = X + column * STEP;
    const std::string folder = "PromptForAction/", name = art + (open ? "_Image_Active.png" : "_Image_NonActive.png");
    auto show = [=, shown = picture({x, 108, WIDTH, 214}, "").get()](const LoadedFile& own) {
        shown->load(folder + (own.bitmap ? people : "") + name);
    };
    // The faction's picture is tried first. If it has no bitmap, `show` loads the name without the
    // prefix. `show` keeps a plain pointer to the picture, so it must not run after this window is
    // gone.
    AssetModel::instance().getFromCache("assets/" + folder + people + name, whileAlive(this, show));
    // This has to be read before the lambda below moves `open` away, since the moved function
    // could no longer tell whether there was an action.
    const bool offered = open != nullptr;
    button(ButtonEnum::BLUE_A, {x, 332, WIDTH, 40}, key, [this, open = std::move(open)] {
        open();
        destroy();
    })->setEnabled(offered);
}

// This event shows the next window that greets a returning player, if there is one.
void BaseActionPromptModal::closed() {
    StarbaseEvent next(StarbaseEvent::WELCOME_BACK);
    _presenter->dispatch(next);
}
