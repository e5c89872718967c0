#pragma once

class Missions;
class Rules;
class Works;
class World;

// Loads the possessions of all saved captains into the calculators. First removes what names an entry that the game's
// tables no longer have, as all parts of the server rely on known entries: a new kind of entry in a saved record
// belongs here, too. Nothing else is lost:
// - The price of works on removed things comes back, and that of the modules of removed ships and buildings.
// - A building of a missing level gets the highest lower one.
// - Without one of its modules, a ship or building remains.
// - After a missing mission, the story goes on with the next one.
// - If their sector is missing, the base moves to its people's home sector, and the fleets into the dock.
// Claimed achievements stay, as their rewards must not be paid again if the entry comes back.
void loadCaptains(World& world, Rules& rules, Works& works, const Missions& missions);
