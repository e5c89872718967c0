#pragma once
#include "model/transaction/WorkInfo.h"
#include "presenter/shared/IEngineeringPresenter.h"
#include "ui/hud/Hud.h"

class DrawerComponent;

// The bar at the top with the work under way: drawers for construction, research, ships and fleet repairs. A click on a
// running work opens the store to speed it up. A click on a free place opens the window in which such work is ordered.
class EngineeringView : public HudView<IEngineeringPresenter> {
public:
    void openDrawer(const std::string& title);
    void closeDrawers();

private:
    struct Bench {
        const char* title;  // text key of the title above the slot; empty if the title of the bench before covers both
        const char* empty;  // text key, shown in the slot while there is no work
        WorkInfo::Kind kind;
        Action begin;
        std::shared_ptr<Slot> slot = {};
        std::shared_ptr<Label> time = {}, idle = {}, hurry = {};
        TransactionPtr work = {};
        std::string icon = {};
    };
    struct Tray {
        std::vector<Bench> benches;
        const char* skin = ButtonEnum::FRAME_BLUE;
        bool onlyWhileBusy = false;
        std::shared_ptr<Widget> panel = {};

        bool hasOneTitle() const { return benches.size() == 1 || !*benches[1].title; }
    };
    struct Group {
        std::vector<Tray> trays;
        std::shared_ptr<DrawerComponent> drawer;
        std::shared_ptr<Label> count;
    };
    void init() override;
    void onStateChange(const std::string& state) override;
    void addGroup(double x, const char* title, Action open, std::vector<Tray> trays);
    void addDamageMark();
    void addBench(Tray& tray, Bench& bench, double x);
    void refresh();
    // returns the number of works of the tray's kinds, including those for which no bench is left
    std::size_t assign(Tray& tray);
    void show(Bench& bench, const TransactionPtr& work);
    void press(const Bench& bench);
    void bringToFront();

    void openLaboratory(const std::string& laboratory);
    void openInStarbase(Action open);

    std::vector<std::unique_ptr<Group>> _groups;
    std::shared_ptr<Widget> _damageMark;  // a mark that is visible while the base is damaged and not being repaired
};
