/*
 * Shows widgets of the game itself, filled with made-up values, once the game's files are there.
 * bindGame() has to run first: it sets the context from which loadGame() and the pages take the
 * game's services. A GamePage starts the loading, looks every 100 ms whether what it needs has
 * come, and then calls the function it was given a single time. kitPage() and purchasesPage() pass
 * the add functions in this way, and gamePage() lends the same waiting to any function that fills
 * a page.
 */
#include "Application.h"
#include "base/Context.h"
#include "base/Loop.h"
#include "controller/command/Bindings.h"
#include "controller/command/LoadCommands.h"
#include "event/LoadEvent.h"
#include "gallery/Kit.h"
#include "gallery/Pages.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/transaction/TransactionVO.h"
#include "platform/Library.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/language/Localization.h"
#include "service/loading/LoadService.h"
#include "service/loading/RequestLoadEvent.h"
#include "ui/alert/ConfirmationView.h"
#include "ui/kit/AccordianComponent.h"
#include "ui/kit/ActionComponent.h"
#include "ui/kit/DrawerComponent.h"
#include "ui/kit/PipComponent.h"
#include "ui/kit/ProgressBar.h"
#include "ui/kit/PullDown.h"
#include "ui/kit/RequirementLabel.h"
#include "ui/kit/Slider.h"
#include "ui/kit/StatBar.h"
#include "ui/kit/TabComponent.h"
#include "ui/modal/information/ResourceModalView.h"
#include "util/StringUtil.h"

namespace {

// Points to the context without owning it, so the context has to outlive the pages. One star gives
// the pointer, two give the context.
PerClient<Context*> game;

}  // namespace

void bindGame(Context& context) {
    *game = &context;
    bindAll(context);
    context.events.map<RequestLoadEvent, RequestLoadCommand>(RequestLoadEvent::REQUEST);
    context.events.map<LoadEvent, LoadCompleteCommand>(LoadEvent::COMPLETE);
}

namespace {

// Loads the game's files, unless another page has done so before.
void loadGame() {
    if (Localization::loaded()) return;
    Context& context = **game;
    context.get<AssetModel>();
    context.get<ViewController>();
    for (const char* file : {"ui/Interface.library", "data/StoragePrototypes.dat"})
        context.get<LoadService>().lazyLoad(file);
    application->LANGUAGE = ExternalInterfaceAPI::getLocalizationTag();
    context.get<Localization>().load(application->LANGUAGE);
}

// A page that is filled when the game's art, tables and texts have been loaded.
class GamePage : public Widget {
public:
    // The function is kept, since it may run long after the constructor has ended. It must
    // therefore hold copies of what it needs, not references to the caller's locals.
    explicit GamePage(std::function<void(Widget&)> fill) : _fill(std::move(fill)) {
        loadGame();
        _note = addChild(kit::text("These are parts of the game: gallery --page build/pack/page.json"), 20, 20);
        _timer->tick.add(on<&GamePage::fillWhenLoaded>(this));
        _timer->start();
        // If the files are there already, this fills the page at once instead of at the first
        // tick. The timer is started before, so that fillWhenLoaded() can stop it.
        fillWhenLoaded();
    }

private:
    void fillWhenLoaded() {
        // Texts, pictures and tables are loaded separately, so one thing of each kind is tested.
        if (!Localization::loaded() || !Library::bitmap(PanelEnum::WINDOW) ||
            PrototypeModel::instance().getResearchPrototypes().empty())
            return;
        // Stopping comes first: another tick would fill the page a second time.
        _timer->stop();
        removeChild(_note);
        _fill(*this);
    }

    std::function<void(Widget&)> _fill;
    std::shared_ptr<TextField> _note;
    std::shared_ptr<Timer> _timer = make<Timer>(100ms);
};

// Opens show() to callers, so that a button can be put into a state by name with no pointer over
// it.
struct Still : BitmapButton {
    using BitmapButton::BitmapButton;
    using BitmapButton::show;
};

constexpr const char* WORDS[] = {"CodeString.Shared.OkBtn", "CodeString.Shared.CancelBtn",
                                 "CodeString.Shared.GetResources", "CodeString.Shared.SpeedUp"};

void addButtons(Widget& page) {
    constexpr const char* SKINS[] = {ButtonEnum::BLUE_A,  ButtonEnum::GOLD_A, ButtonEnum::RED_A,
                                     ButtonEnum::GREEN_A, ButtonEnum::HEADER, ButtonEnum::ACCORDIAN_SUBITEM};
    constexpr const char* STATES[] = {"Up", "RO", "Down", "Selected", "Disabled"};
    auto panel = page.panel({0, 0, 640, 262}, "Buttons: at rest, under the pointer, pressed, chosen, disabled");
    for (int row = 0; row < 6; ++row)
        for (int column = 0; column < 5; ++column)
            panel
                ->addChild(
                    make<Still>(SKINS[row], Rectangle{10.0 + 125 * column, 8.0 + 32 * row, 118, 27}, WORDS[row % 4]))
                ->show(STATES[column]);
    constexpr const char* SMALL[] = {ButtonEnum::CHECKBOX, ButtonEnum::BACK_ARROW, ButtonEnum::ICON_MAIL,
                                     ButtonEnum::EDIT, "CloseBtn"};
    for (int skin = 0; skin < 5; ++skin)
        for (int state = 0; state < 5; ++state)
            panel->addChild(make<Still>(SMALL[skin], Rectangle{10.0 + 125 * skin + 23 * state, 205, 0, 0}))
                ->show(STATES[state]);
}

void addTexts(Widget& page) {
    auto panel = page.panel({650, 0, 400, 262}, "Texts");
    const Look LOOKS[] = {Look::TITLE, Look::H3, Look::H4, Look::H5, Look::BUTTON, Look::VALUE};
    double y = 6;
    for (const Look& look : LOOKS) {
        panel->label(look.left(), {10, y, 180, look.size * 1.4}, "CodeString.Alert.BuyResources.Title");
        panel->label(look.left(), {200, y, 90, look.size * 1.4}, "CodeString.Alert.BuyResources.Title");
        panel->label(look.right(), {300, y, 90, look.size * 1.4})->setNumber(12500);
        // A line is 1.4 times as high as its letters, and 2 units part it from the next: a look of
        // size 20 would move y by 30.
        y += look.size * 1.4 + 2;
    }
    panel->label(Look::BODY, {10, y + 4, 380, 40}, "CodeString.Alert.BuyResources.Body");
}

void addChoices(Widget& page) {
    auto panel = page.panel({0, 272, 640, 428}, "Choices");
    // The first group has an entry without a state and one each of LOCKED, BEGUN and DONE. The
    // name "1" occurs in both groups, so an entry is known only by group and name together, as in
    // show("a", "3").
    std::vector<AccordianComponent::Group> groups = {
        {{"a", "CodeString.Warfront.Title"},
         {{"1", "CodeString.Shared.OkBtn"},
          {"2", "CodeString.Shared.CancelBtn", AccordianComponent::LOCKED},
          {"3", "CodeString.Shared.SpeedUp", AccordianComponent::BEGUN},
          {"4", "CodeString.Shared.GetResources", AccordianComponent::DONE}}},
        {{"b", "CodeString.Store.Title"}, {{"1", "CodeString.Shared.OkBtn"}}}};
    panel->addChild(make<AccordianComponent>(Rectangle{10, 10, 190, 28}, groups, [](auto&, auto&) {}))->show("a", "3");
    auto boxes = panel->addChild(make<ChoiceList>([](int) {}), 10, 230);
    for (int i = 0; i < 3; ++i) boxes->addBox(Look::VALUE.left(), {0, 24.0 * i, 190, 22}, WORDS[i]);
    boxes->show(1);

    panel
        ->addChild(make<Slider>(Rectangle{220, 10, 190, 40}, "CodeString.Store.Title", 0, 100,
                                [](double value) { return std::to_string(int(value)) + " %"; }))
        ->setValue(70);
    auto pips = panel->addChild(make<PipComponent>(Point{220, 75}, [](int) {}));
    pips->show({true, true, false, false}, 1);
    panel->input({220, 110, 190, 30}, "CodeString.Shared.CancelBtn", 0, InputField::NO_DRAFT);
    panel->input({220, 150, 190, 30}, "", 0, InputField::NO_DRAFT)->setText("Halvorsen");
    // Divided by 3.0 and not by 3: the bars show 0, a third, two thirds and 1, where whole numbers
    // would give 0, 0, 0 and 1.
    for (int i = 0; i < 4; ++i)
        panel->addChild(make<ProgressBar>(Rectangle{220, 195.0 + 22 * i, 190, 18}))->setAmount(i / 3.0);
    panel->portrait({220, 300, 84, 84}, "");

    // A hundred rows of 32 units in a height of 150, so fewer than five fit at a time. The
    // function makes the row for a number, and the value 1000 * i tells which row one sees.
    auto list = panel->addChild(make<ScrollList>(Rectangle{430, 10, 200, 150}, 32));
    list->show(100, [](int i) {
        auto row = make<Widget>();
        row->image("AllianceMemberRowBMD", {0, 0, 188, 30});
        row->label(Look::VALUE, {0, 0, 188, 30})->setNumber(1000 * i);
        row->clickable([] {});
        return row;
    });
    panel->addChild(make<TabComponent>(
        Rectangle{430, 210, 200, 110},
        std::vector<TabComponent::Tab>{{"CodeString.CommandView.Resources", 90}, {"CodeString.CommandView.Fleets", 80}},
        [](int) {}));
    panel->addChild(make<PullDown>(Rectangle{430, 170, 200, 30}, [](int) {}))->show({WORDS[0], WORDS[1], WORDS[2]}, -1);
}

void addFrame(Widget& page) {
    auto panel = page.panel({650, 272, 400, 428}, "Tooltips, dialogs, drawers");
    auto tip = panel->button(ButtonEnum::BLUE_A, {10, 10, 180, 30}, WORDS[3], {});
    // front() needs at least one module of this slot type, so the tables have to be loaded by the
    // time it runs.
    panel->tooltip(*tip, [] {
        auto& modules = PrototypeModel::instance().getModulesBySlotType("BaseTurret");
        return StringUtil::getTooltip(modules.front()->tooltipKind(), *modules.front());
    });
    panel->button(ButtonEnum::BLUE_A, {10, 50, 180, 30}, "CodeString.Alert.BuyResources.Title", [] {
        showView<ResourceModalView>([](auto& view) { view.setUp({1200, 0, 98000, 15}, 120, {}); });
    });
    panel->button(ButtonEnum::RED_A, {10, 90, 180, 30}, "CodeString.BuildRecycle.Title.Recycle", [] {
        showView<ConfirmationView>([](auto& view) {
            view.setup("CodeString.BuildRecycle.Title.Recycle", "CodeString.BuildRecycle.Refund",
                       {{WORDS[0]}, {WORDS[1]}});
        });
    });
    // The drawer that opens upwards has its contents above its own origin, at -62, -124 and -186;
    // downwards they stand at 2, 64 and 126. Either way they reach 186 units, within the length of
    // 190.
    for (auto direction : {DrawerComponent::DOWN, DrawerComponent::UP}) {
        bool up = direction == DrawerComponent::UP;
        auto drawer = panel->addChild(make<DrawerComponent>(direction, 152, 115), up ? 220 : 20, up ? 380 : 150);
        for (int i = 0; i < 3; ++i)
            drawer->content().button(ButtonEnum::FRAME_BLUE, {46, up ? -62.0 * (i + 1) : 2 + 62.0 * i, 60, 60}, "", {});
        drawer->setLength(190);
        drawer->maximize();
    }
}

void addPurchases(Widget& page) {
    auto panel = page.panel({0, 0, 640, 340}, "Purchases");
    PurchaseVO can{.costs = {1200, 500, 0, 0}, .seconds = 3725, .premium = 12};
    PurchaseVO poor = can;
    poor.canPurchase = false;
    for (int i = 0; i < 3; ++i) {
        // The first action can be bought, the second gets the values of poor, and the third has
        // those of the first but is refreshed with false. The function holds copies of both
        // values, as it outlives this loop.
        auto action = panel->addChild(make<ActionComponent>(
            Point{10, 10.0 + 65 * i}, "CodeString.Shared.OkBtn", "CodeString.Shared.SpeedUp",
            [=] { return i == 1 ? poor : can; }, [](PurchaseTypeEnum) {}));
        action->refresh(i < 2);
    }
    auto blueprint =
        panel->addChild(make<BlueprintActionComponent>(Point{10, 215}, WORDS[0], WORDS[2], Action(), Action()));
    blueprint->show(3, 1200);
    // The first job is a transaction as it is made; the second takes over an answer with a running
    // timer. Its whole time and its time left are equal, so it stands at the start.
    for (int i = 0; i < 2; ++i) {
        auto job = make<TransactionVO>();
        if (i) {
            TransactionVO answer;
            answer.state = StarbaseTransactionStateEnum::TIMER_RUNNING;
            answer.timeMS = answer.serverTimeRemainingMS = 3'725'000;
            job->importData(answer);
        }
        panel->addChild(make<ActionInProgressComponent>(
            Point{320, 10.0 + 65 * i}, [=] { return job; }, Action(), Action()));
    }
    panel->addChild(make<ResourceComponent>(Rectangle{320, 150, 290, 60}, 2))->show(can.costs, {0, 1, 0, 0});
    panel->addChild(make<ResourceComponent>(Rectangle{320, 220, 290, 34}, 4))->show(can.costs);
}

void addStats(Widget& page) {
    auto panel = page.panel({650, 0, 400, 340}, "Stats");
    double y = 10;
    // y goes 10, 44, 78 and on, so y > 60 holds from the third bar: the first two get 220 beside
    // 300, the others 300 twice.
    for (const char* stat : {"shipDps", "health", "evasion", "cargo", "mapSpeed"}) {
        panel->addChild(make<StatBar>(Rectangle{10, y, 380, 28}, stat))->setValue(300, y > 60 ? 300 : 220);
        y += 34;
    }
    // false gives the left label at 10 and true the right one at 200. Only the text of the unmet
    // one holds a link.
    for (bool met : {false, true}) {
        Requirement requirement{
            RequirementEnum::RESEARCH, met,
            [=] { return met ? "Command Center V" : "<a href=\"event:Tech\">Shields II</a> researched"; }};
        panel->addChild(make<RequirementLabel>(Rectangle{met ? 200.0 : 10.0, 270, 190, 20}, requirement, [](auto&) {}));
    }
    StatColumns::Places places;
    auto& modules = PrototypeModel::instance().getModulesBySlotType("BaseTurret");
    // Sets the first module beside the last; with a single module in the list both would be the
    // same.
    panel->addChild(make<StatColumns>(Rectangle{10, y + 6, 380, 0}, 2, places, *modules.front(), modules.back().get()));
}

}  // namespace

// The lambda copies the pointer fill, since it runs after this function has returned. The context
// is looked up when the page is filled.
std::shared_ptr<Container> gamePage(void (*fill)(Container& page, Context& context)) {
    return make<GamePage>([fill](Widget& page) { fill(page, **game); });
}

std::shared_ptr<Container> kitPage() {
    return make<GamePage>([](Widget& page) {
        addButtons(page);
        addTexts(page);
        addChoices(page);
        addFrame(page);
    });
}

std::shared_ptr<Container> purchasesPage() {
    return make<GamePage>([](Widget& page) {
        addPurchases(page);
        addStats(page);
    });
}
