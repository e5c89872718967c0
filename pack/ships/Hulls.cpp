#include "pack/ships/Hulls.h"

Solid makeHull(People people, HullClass hullClass) {
    switch (people) {
        case People::Vur:
            return makeVurHull(hullClass);
        case People::Zavovovudiv:
            return makeZavovovudivHull(hullClass);
        case People::Ziriraza:
            return makeZirirazaHull(hullClass);
        case People::Castovar:
            break;
    }
    return makeCastovarHull(hullClass);
}
