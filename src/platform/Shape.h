#pragma once
#include "platform/Bitmap.h"
#include "platform/DisplayObject.h"

// Vector drawing. A path begins with its style, and goes on until the next one:
//     shape->fill(0x0B1A2A, 0.8).line(1, 0x1F4058).rectangle(0, 0, 300, 200);
//     shape->fill(0x7FD0FF, 0.5).circle(45, 45, 45).circle(45, 45, 25);   // where parts of a path overlap is a hole
class Shape : public DisplayObject {
public:
    // A fill of alpha 0 is not seen, but takes the pointer.
    Shape& fill(std::uint32_t color, double alpha = 1);
    Shape& fill(std::shared_ptr<Bitmap> bitmap, const Matrix& matrix = {});  // repeated
    struct Stop {
        double at;  // 0 to 1
        std::uint32_t color;
        double alpha = 1;
    };
    Shape& gradient(Point from, Point to, std::vector<Stop> stops);
    Shape& glow(Point center, double radius, std::vector<Stop> stops);  // a round gradient
    // Right after a fill it is the outline of the same path; else a path without fill begins. Lines take no pointer.
    Shape& line(double width, std::uint32_t color, double alpha = 1);

    Shape& rectangle(double x, double y, double width, double height);
    Shape& rectangle(const Rectangle& box) { return rectangle(box.x, box.y, box.width, box.height); }
    Shape& roundRectangle(double x, double y, double width, double height, double radius);
    Shape& circle(double x, double y, double radius);
    Shape& ellipse(double x, double y, double width, double height);  // in that box
    Shape& polygon(const std::vector<Point>& points);
    Shape& moveTo(double x, double y);
    Shape& lineTo(double x, double y);
    Shape& curveTo(double controlX, double controlY, double x, double y);  // quadratic
    Shape& close();
    Shape& clear();

    Rectangle extent() const override { return _extent; }

protected:
    void paint(Painter& painter, const Matrix& matrix, const Paint& paint) override;
    bool coversOwn(Point own) const override;

private:
    friend class Painter;
    struct Path;
    struct Picture;

    Path& path();
    void add(char kind, std::initializer_list<double> values);
    void extend(const Rectangle& box);
    void draw(Painter& painter, double scaleX, double scaleY);

    std::vector<std::shared_ptr<Path>> _paths;
    std::shared_ptr<Picture> _picture;
    Rectangle _extent;
};
