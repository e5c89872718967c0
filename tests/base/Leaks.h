#pragma once
#include <doctest/doctest.h>

#include "base/Object.h"

// A visit may leave something for the next one, such as a picture that came late; a leak stays after every visit.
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
