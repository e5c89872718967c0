#pragma once
#include "base/Loop.h"
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// The actions for an object of the world, or for a player's name. Opens where the player has clicked. Closes after a
// choice, after a click outside, or when the pointer leaves the menu. Example:
//
//     showView<ContextMenu>([&](auto& menu) {
//         menu.setup(Localization::getString(asset.visibleName), clicked);
//         auto choice = menu.choicesOf(this);
//         choice("CodeString.ContextMenu.Starbase.Move", [=, this] { move(*building); });
//     });
class ContextMenu : public PresentedView<IUIPresenter> {
public:
    struct Choice {
        std::string text;  // the choice's text, or its text key
        Action callback = {};
        std::string refusal = {};  // text key of the reason why the choice is disabled; empty if it can be chosen
        std::uint32_t color = 0xFFFFFF;
        std::string hint = {};  // text key of the tooltip of an enabled choice; empty for none
    };
    // The title is markup and never looked up as a text key: it may be a player's name.
    void setup(const std::string& title, Point clicked, double width = 150, const std::string& subText = "");
    void addContextMenuChoice(const Choice& choice) { _rows.push_back({{choice}, 0, {}}); }
    // Returns a function that adds choices to this menu. A choice does nothing if `owner` no longer exists when it is
    // chosen.
    auto choicesOf(Object* owner) {
        return [this, owner](const char* text, Action action, const char* refusal = "") {
            addContextMenuChoice({text, whileAlive(owner, std::move(action)), refusal});
        };
    }
    // Adds a row with several choices and arrows to select one of them. While an arrow is held, the selection jumps by
    // a block of 26 choices every 1.5 seconds. `onIndex` is called with each newly selected index.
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
    void choose(std::size_t row);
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
    std::shared_ptr<Timer> _holding = make<Timer>(1500ms);
};
