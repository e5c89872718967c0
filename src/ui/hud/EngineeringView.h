#pragma once
#include "model/transaction/WorkInfo.h"
#include "presenter/shared/IEngineeringPresenter.h"
#include "ui/hud/Hud.h"

class DrawerComponent;

// What is being built, researched and repaired: a drawer for each kind, which the player pulls open. A click hurries a
// work along, or leads to where one is begun.
class EngineeringView : public HudView<IEngineeringPresenter> {
public:
    void openDrawer(const std::string& title);
    void closeDrawers();

private:
    struct Bench {
        const char* title;  // over the slot; empty: it belongs to the one before
        const char* empty;  // said while nothing is done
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
    void addRuins(Action build);
    void addBench(Tray& tray, Bench& bench, double x);
    void refresh();
    std::size_t assign(Tray& tray);  // returns the number of works, also of those that find no bench
    void show(Bench& bench, const TransactionPtr& work);
    void press(const Bench& bench);
    void comeForward();

    void research(const std::string& laboratory);
    void atHome(Action open);

    std::vector<std::unique_ptr<Group>> _groups;
    std::shared_ptr<Widget> _ruins;  // marks that something lies there
};
