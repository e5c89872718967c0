#pragma once
#include "base/Loop.h"
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// The actions for an object of the world, or for a player's name. Opens where the player has clicked, and closes after
// a choice or when the pointer leaves it.
//     showView<ContextMenu>([&](auto& menu) {
//         menu.setup(Localization::getString(asset.visibleName), clicked);
//         auto choice = menu.choicesOf(this);
//         choice("CodeString.ContextMenu.Starbase.Move", [=, this] { move(*building); });
//     });
class ContextMenu : public PresentedView<IUIPresenter> {
public:
    struct Choice {
        std::string text;  // a text or its key
        Action callback = {};
        std::string refusal = {};  // text key of the reason why it can't be chosen; the choice is grey then
        std::uint32_t color = 0xFFFFFF;
        std::string hint = {};  // text key of its tooltip, if it can be chosen
    };
    // The title is markup and never looked up as a text key: it may be a player's name.
    void setup(const std::string& title, Point clicked, double width = 150, const std::string& subText = "");
    void addContextMenuChoice(const Choice& choice) { _rows.push_back({{choice}, 0, {}}); }
    // Returns a function that adds choices. They do nothing if `owner` no longer exists when they are chosen.
    auto choicesOf(Object* owner) {
        return [this, owner](const char* text, Action action, const char* refusal = "") {
            addContextMenuChoice({text, whileAlive(owner, std::move(action)), refusal});
        };
    }
    // A row with several choices and arrows to select one. Holding an arrow skips 26 at a time.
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
