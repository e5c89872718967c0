#pragma once
#include "presenter/shared/IChatPresenter.h"
#include "ui/hud/Hud.h"

class InputField;
class ScrollArea;
class TabComponent;
class Timer;
struct KeyEvent;

// What is said, a tab for each circle, and a line to answer in. Names and places in it can be clicked. Above it the
// makers of the game have their say.
class ChatView : public HudView<IChatPresenter> {
private:
    enum Size { HALF, FULL, MIN };
    void init() override;
    void onStateChange(const std::string& state) override;

    void setSize(Size size);
    void lay(double height);
    void select(int tab);
    void onChat(unsigned panel);
    void showNews();
    void show();
    const ChatChannelVO& room() const;
    const ChatChannelVO* audience() const;
    void address();
    void onRooms();

    void onKey(KeyEvent& event);
    void onKeyUp(KeyEvent& event);
    void send();
    void focus();
    void unfocus();

    void onLink(const std::string& target);
    void openMenu(const std::string& player, const std::string& name);
    void gotoPlace(const std::string& place);

    void restartTicker();
    void tellNext();

    std::shared_ptr<TabComponent> _tabs;
    std::shared_ptr<Widget> _below, _head;
    std::shared_ptr<Image> _back;
    std::shared_ptr<ScrollArea> _scroll;
    std::shared_ptr<TextField> _log;
    std::shared_ptr<InputField> _input;
    std::vector<std::shared_ptr<BitmapButton>> _sizes;  // of Size
    int _tab = -1;
    const ChatChannelVO* _addressed = nullptr;  // to whom the player sees himself speak
    Size _size = HALF;
    double _height = 0;
    std::shared_ptr<Timer> _pause;  // after each time that the log was laid out
    bool _news = false;

    std::shared_ptr<Widget> _strip;
    std::shared_ptr<Label> _ticker;
    std::size_t _message = 0, _known = 0;  // of the ticker
};
