#pragma once

class BuildingVO;

// Whether the shield of a generator covers a building. A generator without a shield module covers nothing, and none
// covers itself.
bool covers(const BuildingVO& generator, const BuildingVO& building);
