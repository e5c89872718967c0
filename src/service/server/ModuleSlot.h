#pragma once
#include <string>
#include <vector>

class Fields;

// What a slot of a ship or building holds. An empty module leaves it, or makes it, empty.
struct ModuleSlot {
    std::string slot;
    std::string module;
};

void moduleSlots(Fields& f, std::vector<ModuleSlot>& slots);
