#pragma once
#include "presenter/shared/IChatPresenter.h"
#include "ui/hud/Hud.h"

class InputField;
class ScrollArea;
class TabComponent;
class Timer;
struct KeyEvent;

// The chat: tabs with a log of messages each, and an input field. Names and coordinates in the log are links. A strip
// above the chat shows the titles of the messages of the day.
class ChatView : public HudView<IChatPresenter> {
private:
    enum Size { HALF, FULL, MIN };
    enum Tab { NO_TAB = -1, GLOBAL, FACTION, SECTOR, ALLIANCE, MEMBERS };
    void init() override;
    void onStateChange(const std::string& state) override;

    void setSize(Size size);
    void addScroll();
    void layOut(double height);
    Tab firstTab() const;
    void select(Tab tab);
    void onChat(unsigned panel);
    void showNews();
    void show();
    const ChatChannelVO& tabChannel() const;
    const ChatChannelVO* receivingChannel() const;
    void showPrompt();
    void onChannels();

    void onKey(KeyEvent& event);
    void onKeyUp(KeyEvent& event);
    void send();
    void focus();
    void unfocus();

    void onLink(const std::string& target);
    void openMenu(const std::string& player, const std::string& name);
    void gotoPlace(const std::string& place);

    void restartTicker();
    void showNextTitle();

    std::shared_ptr<TabComponent> _tabs;
    std::shared_ptr<Widget> _inputRow, _head;
    std::shared_ptr<Image> _background;
    std::shared_ptr<ScrollArea> _scroll;
    std::shared_ptr<TextField> _log;
    std::shared_ptr<InputField> _input;
    std::vector<std::shared_ptr<BitmapButton>> _sizes;  // buttons that change the size; indexed by Size
    Tab _tab = NO_TAB;
    const ChatChannelVO* _promptChannel = nullptr;  // the channel that the input field's prompt names
    Size _size = HALF;
    double _height = 0;
    // runs after each layout of the log; messages that arrive meanwhile are shown together
    std::shared_ptr<Timer> _pause;
    bool _hasNews = false;

    std::shared_ptr<Widget> _strip;
    std::shared_ptr<Label> _ticker;
    // The message of the day whose title the strip shows next. Counts on after the last message, which the first
    // follows.
    std::size_t _nextMessage = 0;
    std::size_t _knownMessages = 0;  // number of messages of the day when the strip last began
};
