#pragma once
struct Point;
class Fields;

// Points and angles in the battle server's formats. The records hold radians.
void point(Fields& f, Point& point);
void degrees(Fields& f, double& radians);    // sent as a real number
void turnOf256(Fields& f, double& radians);  // sent as one byte, 256 to a full turn
