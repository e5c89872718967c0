#pragma once

class Context;
class ToastEvent;

// Builds the requested notice ("toast"), and queues it in ToastController. During the training, most notices are
// dropped.
struct ToastCommand {
    Context& context;
    void execute(ToastEvent& event);
};
