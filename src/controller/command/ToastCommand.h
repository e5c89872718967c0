#pragma once

class Context;
class ToastEvent;

// Builds the requested notice ("toast"), and queues it in ToastController.
struct ToastCommand {
    Context& context;
    void execute(ToastEvent& event);
};
