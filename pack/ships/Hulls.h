#pragma once
#include <array>
#include <string>

#include "pack/solid/Solid.h"

// The ships of the four peoples, seven classes each. A class differs from the next smaller class by its length, its
// count of engines and turrets, and one new feature.
enum class People { Vur, Zavovovudiv, Ziriraza, Castovar };
enum class HullClass { Fighter, HeavyFighter, Corvette, Destroyer, Battleship, Dreadnought, Transport };

inline constexpr std::array PEOPLES{People::Vur, People::Zavovovudiv, People::Ziriraza, People::Castovar};
inline constexpr std::array HULL_CLASSES{HullClass::Dreadnought, HullClass::Battleship, HullClass::Destroyer,
                                         HullClass::Transport,   HullClass::Corvette,   HullClass::HeavyFighter,
                                         HullClass::Fighter};  // the slowest to draw first

// The model of a hull, with flames. `mark`, 1 to 3, chooses the livery: a common, a better or a rare one.
Solid makeHull(People people, HullClass hullClass, int mark = 1);

// One builder for each class, in the order of HullClass.
using HullBuilders = std::array<void (*)(Solid&), 7>;
extern const HullBuilders VUR_HULLS, ZAVOVOVUDIV_HULLS, ZIRIRAZA_HULLS, CASTOVAR_HULLS;
