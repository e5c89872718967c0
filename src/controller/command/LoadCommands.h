#pragma once

class Context;
class LoadEvent;
class RequestLoadEvent;

struct RequestLoadCommand {
    Context& context;
    void execute(RequestLoadEvent& event);
};

// Puts what has come where the client looks for it.
struct LoadCompleteCommand {
    Context& context;
    void execute(LoadEvent& event);
};
