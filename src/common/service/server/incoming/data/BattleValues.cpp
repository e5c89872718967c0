/*
 * Converts points and angles between the records and the battle format, for reading and writing
 * alike.
 */
#include "service/server/incoming/data/BattleValues.h"

#include <numbers>

#include "base/Fields.h"
#include "base/Geometry.h"
#include "base/Numbers.h"

void point(Fields& f, Point& point) {
    f.f32(point.x);
    f.f32(point.y);
}

void degrees(Fields& f, double& radians) {
    double degrees = radians * 180 / std::numbers::pi;
    f.f32(degrees);
    if (f.reads()) radians = degrees * std::numbers::pi / 180;
}

void turnOf256(Fields& f, double& radians) {
    // A quarter turn, pi / 2, gives 64 steps. Only reading changes radians, so writing doesn't
    // round the record.
    int steps = toInt(roundHalfUp(radians * 128 / std::numbers::pi));
    f.u8(steps);
    if (f.reads()) radians = steps * std::numbers::pi / 128;
}
