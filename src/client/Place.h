#pragma once

// Where the player is, by Application::STATE. While he enters a sector or a battle, its server hasn't sent the first
// message yet.
bool isInStarbase();
bool isInSector();
bool isInBattle();
bool isEnteringSector();
bool isEnteringBattle();
