#pragma once
struct Point;
class Fields;

// How battle records send points and angles; the records hold radians.
void point(Fields& f, Point& point);
void degrees(Fields& f, double& radians);    // a real
void turnOf256(Fields& f, double& radians);  // one byte
