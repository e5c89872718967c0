#pragma once
#include "presenter/shared/IChatPresenter.h"
#include "ui/hud/Hud.h"

class InputField;
class ScrollArea;
class TabComponent;
struct KeyEvent;

// What is said, a tab for each circle, and a line to answer in. Names and places in it can be clicked.
class ChatView : public HudView<IChatPresenter> {
private:
    enum Size { HALF, FULL, MIN };
    void init() override;
    void select(int tab);
    void onChat(unsigned panel, const std::string& log, bool appended);
    void show(const std::string& log);
    void onChannel(const ChatChannelVO& channel);
    void onLink(const std::string& target);
    void onKey(KeyEvent& event);
    void send();
    void focus();
    void unfocus();
    void setSize(Size size);

    std::shared_ptr<TabComponent> _tabs;
    std::shared_ptr<Widget> _below, _head;
    std::shared_ptr<Image> _back;
    std::shared_ptr<ScrollArea> _scroll;
    std::shared_ptr<TextField> _log;
    std::shared_ptr<InputField> _input;
    int _tab = 0;
    Size _size = HALF;
};
