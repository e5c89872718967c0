#pragma once

class Context;
class LoadEvent;
class RequestLoadEvent;

struct RequestLoadCommand {
    Context& context;
    void execute(RequestLoadEvent& event);
};

// Passes a loaded file on: to the game data, the sprite sheets, the picture library or the file cache.
struct LoadCompleteCommand {
    Context& context;
    void execute(LoadEvent& event);
};
