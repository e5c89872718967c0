#pragma once
#include "presenter/shared/IEngineeringPresenter.h"
#include "ui/hud/Hud.h"

class DrawerComponent;
class Timer;

// What is being built, researched and repaired: a drawer for each kind, which the player pulls open.
class EngineeringView : public HudView<IEngineeringPresenter> {
private:
    struct Work {
        const char* title;  // over the slot; empty: it belongs to the one before
        const char* empty;  // said while nothing is done
        std::function<TransactionPtr()> find;
        const char* skin = ButtonEnum::FRAME_BLUE;
    };
    struct Bench {
        Work work;
        std::shared_ptr<Slot> slot;
        std::shared_ptr<Label> time, idle;
        int shown = -1;  // a transaction
    };
    struct Group {
        std::vector<Bench> benches;
        std::shared_ptr<Label> count;
    };
    void init() override;
    void onStateChange(const std::string& state) override;
    void addGroup(double x, const char* title, const std::vector<std::vector<Work>>& trays);
    void refresh();

    std::vector<Group> _groups;
    std::shared_ptr<Timer> _timer;
};
