#pragma once
#include <string>
#include <vector>

class Fields;

// A slot of a ship or building and its module. An empty module text means an empty slot.
struct ModuleSlot {
    std::string slot;
    std::string module;
};

void moduleSlots(Fields& f, std::vector<ModuleSlot>& slots);
