#include "pack/icons/Workshop.h"

using namespace stuff;

namespace {

constexpr Vec up{0, 0, 1};

}  // namespace

Things goods() {
    return {
        {"Palladium",
         [](Solid& s) {
             Material crystal = glowing(plated(0xBFD8FF, 1.6, 60, 9, 0), 0x9A7CFF, 0.35);
             struct Shard {
                 double x, y, height, radius, lean;
             };
             for (auto [x, y, height, radius, lean] : {Shard{0, 0, 36, 7.5, 0},
                                                       {-9, 5, 22, 5.4, -0.30},
                                                       {9, -5, 26, 5.6, 0.28},
                                                       {7, 8, 17, 4.4, 0.2},
                                                       {-7, -8, 16, 4.4, -0.15}}) {
                 s.lathe({x, y, 0}, {lean, lean * 0.3, 1},
                         {{0, radius * 0.7}, {height * 0.3, radius}, {height * 0.72, radius * 0.86}, {height, 0.2}},
                         crystal, 6, 0);
             }
         }},
        {"Alloy",
         [](Solid& s) {
             for (auto [y, z] : {std::pair{-9.0, 0.0}, {9.0, 0.0}, {0.0, 9.0}}) {
                 s.stack({{{-15, y - 8, z}, {-15, y + 8, z}, {-13, y + 5.6, z + 8}, {-13, y - 5.6, z + 8}},
                          {{15, y - 8, z}, {15, y + 8, z}, {13, y + 5.6, z + 8}, {13, y - 5.6, z + 8}}},
                         plated(0x9FB4C8, 0.9, 26, 9, 0));
             }
         }},
        {"Credits",
         [](Solid& s) {
             int layer = 0;
             for (auto [x, y] : {std::pair{0.0, 0.0}, {1.2, -1.0}, {-0.6, 0.8}}) {
                 s.prism(polygon(8, 15, x, y, 0.39), layer * 6, layer * 6 + 5, gold, 1.4);
                 ++layer;
             }
             s.prism(polygon(8, 10, -0.6, 0.8, 0.39), 16.6, 17.8, plated(0x9A6414, 0.6, 24, 9, 0), 0.3);
             s.prism({{-5.6, -2.4}, {4.4, -6}, {1.4, 0.8}, {4.4, 7.6}, {-5.6, 4}}, 17.6, 19.4, gold, 0.5);
         }},
        {"Energy",
         [](Solid& s) {
             s.lathe({0, 0, 0}, up, {{0, 10}, {5, 11}, {7, 9}}, steel, 12, 0.3);
             s.lathe({0, 0, 6}, up, {{0, 8}, {19, 8}}, lamp(0xFFC830, 1.9), 12, 0.4);
             s.lathe({0, 0, 24}, up, {{0, 9}, {2, 11}, {7, 10}, {9, 5}, {12, 5}}, steel, 12, 0.3);
             for (int i = 0; i < 4; ++i) {
                 double x = std::cos(i * 1.57 + 0.4) * 9, y = std::sin(i * 1.57 + 0.4) * 9;
                 s.box(x - 1, x + 1, y - 1, y + 1, 5, 26, dark);
             }
         }},
        {"Synthetics",
         [](Solid& s) {
             s.ball({0, 0, 13}, 13, glowing(plated(0x2A9A4A, 1.3, 50, 9, 0), 0x40E070, 0.55), 18, 11, 0.95);
             s.lathe({0, 0, 0}, up, {{0, 9}, {4, 11}, {6, 8}}, steel, 12, 0.3);
             s.ring({0, 0, 13}, 13.4, 1.6, light, 28);
             s.lathe({0, 0, 24}, up, {{0, 6}, {4, 5}, {5, 3}}, steel, 12, 0.3);
         }},
    };
}
