/*
 * Builds a hull with the builder for its people and class, then recolours it for its mark. Mark 1
 * keeps the builder's own colours; for the others a livery function is added behind the paint that
 * the builder has set.
 */
#include "pack/ships/Hulls.h"

#include <algorithm>

namespace {
struct Livery {
    Vec plates;  // tint for unpainted surfaces
    Vec paint;   // replaces the colour of painted surfaces
};

Livery liveryOf(People people, int mark) {
    bool rare = mark == 3;
    switch (people) {
        case People::Vur:
            return rare ? Livery{{1.5, 1.35, 1.15}, linear(0xC88A28)} : Livery{{0.42, 0.5, 0.66}, linear(0xD8E4F0)};
        case People::Zavovovudiv:
            return rare ? Livery{{0.55, 1.25, 1.35}, linear(0xD8B45C)} : Livery{{1.7, 0.62, 0.85}, linear(0xC8C4D4)};
        case People::Ziriraza:
            return rare ? Livery{{0.36, 0.38, 0.42}, linear(0x981A10)} : Livery{{0.8, 1, 1.15}, linear(0xC98A20)};
        case People::Castovar:
            break;  // the empire has a single livery
    }
    return {{1, 1, 1}, linear(0x7A6A3E)};
}

}  // namespace

Solid makeHull(People people, HullClass hullClass, int mark) {
    static constexpr const HullBuilders* BUILDERS[] = {&VUR_HULLS, &ZAVOVOVUDIV_HULLS, &ZIRIRAZA_HULLS,
                                                       &CASTOVAR_HULLS};
    Solid hull;
    (*BUILDERS[int(people)])[int(hullClass)](hull);
    if (mark == 1) return hull;
    // The livery is captured by value because the function outlives this call. A spot of (0.02,
    // 0.2, 0.4) has a spread of 0.38, above 0.68 * 0.4 = 0.272, so it takes the livery's paint at
    // full strength.
    hull.paint.push_back([livery = liveryOf(people, mark)](Spot& spot) {
        float high = std::max({spot.color.x, spot.color.y, spot.color.z});
        float low = std::min({spot.color.x, spot.color.y, spot.color.z});
        // plates are nearly grey, panes nearly black: a strong colour means paint
        bool painted = high > 0.03f && high - low > 0.68f * high;
        spot.color = painted ? livery.paint * (high / 0.4f) : spot.color * livery.plates;
    });
    return hull;
}
