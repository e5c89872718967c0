#pragma once
#include <functional>
#include <map>
#include <string>

#include "pack/core/Image.h"
#include "pack/solid/Solid.h"

// Small models for icons. They stand on z = 0, are about 40 units large, and each has a simple outline.
using Thing = std::function<void(Solid&)>;
using Things = std::map<std::string, Thing>;
Things modules();  // by module class
Things goods();    // resources, boosts and rewards

Solid thing(const std::string& name);  // one of the above by its name; throws for an unknown one

// An achievement's plaque, in one of five metals (0 to 4). The model that stands for the achievement is drawn over it.
void plaque(Solid& solid, int metal, int corners);
// A badge of rank, 1 to 20, in plain metal: the client tints it.
void medal(Solid& solid, int rank);
// A crate of the daily rewards, days 0 to 6: closed, open with its light, or empty.
enum class Lid { CLOSED, OPEN, EMPTY };
void crate(Solid& solid, int day, Lid lid);

// Colours of light: the three kinds of damage, automatic devices (LIFE), and warnings (AMBER).
inline constexpr int ENERGY = 0x6BD7FF;
inline constexpr int BLAST = 0xFF9A50;
inline constexpr int FORCE = 0xB48CFF;
inline constexpr int LIFE = 0x70FF9A;
inline constexpr int AMBER = 0xFFD060;

// How to show a solid: in the middle of the picture, filling at most `share` of it.
struct Pose {
    double share = 0.86;
    double heading = 0.62;
    double glow = 0.7;
};
Image shot(const Solid& solid, int width, int height, const Pose& pose = {});

// The pictures that the tables' records name: "CoolingCoils_Icon.png" shows cooling coils at the size of an icon.
struct NamedPicture {
    std::string file;  // below assets/
    std::string name;
    std::string kind;  // Icon, SM, MD, LG, Profile
};
std::vector<NamedPicture> namedPictures();

// The materials of these models.
namespace stuff {
inline const Material LIGHT = plated(0x93A4B4, 0.4, 30, 7);
inline const Material STEEL = plated(0x586B7E, 0.4, 30, 6);
inline const Material DARK = plated(0x27323F, 0.35, 24, 5);
inline const Material BLUE = plated(0x1F78AC, 0.4, 30, 9);
inline const Material BRASS = plated(0xC08A34, 0.5, 26, 9);
inline const Material RED = plated(0xA03A24, 0.4, 24, 9);
inline const Material GOLD = plated(0xE0A030, 1.1, 24, 9, 0);
inline const Material PANE = glass();
inline Material glowing(Material material, int color, double strength) {
    material.glow = linear(color) * float(strength);
    return material;
}
inline Material strip(int color) {
    return lamp(color, 1.8);
}
inline Material core(int color) {
    return lamp(color, 3);
}
}  // namespace stuff
