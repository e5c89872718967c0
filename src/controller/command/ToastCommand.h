#pragma once

class Context;
class ToastEvent;

// Fills the toast that was asked for, and hands it to those that wait their turn.
struct ToastCommand {
    Context& context;
    void execute(ToastEvent& event);
};
