#pragma once
#include <doctest/doctest.h>

#include "base/Object.h"

// Runs `visit` until no more objects are left than before. A single visit may keep some for the next one, such as a
// picture that arrived late, but a leak adds objects each time.
template <class Visit>
void checkLeavesNothing(Visit visit) {
    constexpr int MOST = 10;
    for (int i = 0; i < MOST; ++i) {
        const int before = Object::alive();
        visit();
        if (Object::alive() <= before) return;
    }
    FAIL_CHECK("Each visit leaves something behind");
}
