#pragma once
#include <vector>

class Fight;

// How those whom the server plays lead their ships: by the orders that captains have as well. The first of them leave
// each ship to itself, later ones know more. To be called about once a second.
void lead(Fight& fight, const std::vector<int>& ships, int level);
