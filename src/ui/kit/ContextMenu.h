#pragma once
#include "base/Loop.h"
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// What can be done with something in the world, or with a player's name: it opens where he was clicked, and closes when
// something was chosen or the pointer leaves it.
//     showView<ContextMenu>([&](auto& menu) {
//         menu.setup(Localization::getString(asset.visibleName), clicked);
//         auto choice = menu.choicesOf(this);
//         choice("CodeString.ContextMenu.Starbase.Move", [=, this] { move(*building); });
//     });
class ContextMenu : public PresentedView<IUIPresenter> {
public:
    struct Choice {
        std::string text;  // or its key
        Action callback = {};
        std::string refusal = {};  // the key of why it can't be chosen: it is grey, and tells so
        std::uint32_t color = 0xFFFFFF;
        std::string hint = {};  // the key of what is told of one that can be chosen
    };
    // The title is markup and never looked up as a text key: it may be a player's name.
    void setup(const std::string& title, Point clicked, double width = 150, const std::string& subText = "");
    void addContextMenuChoice(const Choice& choice) { _rows.push_back({{choice}, 0, {}}); }
    // Adds them one by one, for somebody who may have gone when one is chosen.
    auto choicesOf(Object* owner) {
        return [this, owner](const char* text, Action action, const char* refusal = "") {
            addContextMenuChoice({text, whileAlive(owner, std::move(action)), refusal});
        };
    }
    // One row for several choices, with arrows to go through them. Who held an arrow goes on in steps of 26.
    void addContextMenuMultiChoice(std::vector<Choice> choices, int selected, std::function<void(int)> onIndex = {}) {
        _rows.push_back({std::move(choices), selected, std::move(onIndex)});
    }
    bool destroyOnRollout = true;

private:
    struct Row {
        std::vector<Choice> choices;
        int selected;
        std::function<void(int)> onIndex;
    };
    void init() override;
    void addEffects() override {}
    void comeBack();
    void addRow(std::size_t number, double y);
    void turn(std::size_t row, int to);
    void hold(MouseEvent& event);
    void go(int to);
    void jump();
    void release();
    void left();

    struct Arrow {
        const Interactive* button;
        std::size_t row;
        int direction;
    };
    std::string _name, _subText;
    Point _clicked;
    double _width = 150;
    std::vector<Row> _rows;
    std::shared_ptr<Widget> _content;
    std::vector<std::shared_ptr<BitmapButton>> _buttons;
    std::vector<Arrow> _arrows;
    Arrow _held{};
    std::shared_ptr<Timer> _holding = make<Timer>(1500);
};
