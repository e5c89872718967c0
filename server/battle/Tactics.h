#pragma once
#include <vector>

class Fight;

// Gives orders to the ships of a fleet that no player commands, the same ones that players can give. Fleets of low
// levels leave each ship to itself; higher ones concentrate their fire and withdraw damaged ships. To be called about
// once a second.
void lead(Fight& fight, const std::vector<int>& ships, int level);
