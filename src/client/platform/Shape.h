#pragma once
#include "platform/Bitmap.h"
#include "platform/DisplayObject.h"

// Vector drawing. A path begins with its style, and ends where the next style is set:
//     shape->fill(0x0B1A2A, 0.8).line(1, 0x1F4058).rectangle(0, 0, 300, 200);
//     shape->fill(0x7FD0FF, 0.5).circle(45, 45, 45).circle(45, 45, 25);   // where its parts overlap, a path has a hole
class Shape : public DisplayObject {
public:
    Shape();
    ~Shape() override;

    // A fill of alpha 0 is invisible, but takes the pointer.
    Shape& fill(std::uint32_t color, double alpha = 1);
    Shape& fill(std::shared_ptr<Bitmap> bitmap, const Matrix& matrix = {});  // the bitmap is repeated
    struct Stop {
        double at;  // from 0 to 1
        std::uint32_t color;
        double alpha = 1;
    };
    Shape& gradient(Point from, Point to, std::vector<Stop> stops);
    Shape& radial(Point center, double radius, std::vector<Stop> stops);
    // Right after a fill, this sets the outline of the same path. Otherwise a path without fill begins. Lines don't
    // take the pointer.
    Shape& line(double width, std::uint32_t color, double alpha = 1);

    Shape& rectangle(double x, double y, double width, double height);
    Shape& roundRectangle(double x, double y, double width, double height, double radius);
    Shape& circle(double x, double y, double radius);
    Shape& ellipse(double x, double y, double width, double height);  // within that box
    Shape& polygon(const std::vector<Point>& points);
    Shape& moveTo(double x, double y);
    Shape& lineTo(double x, double y);
    Shape& curveTo(double controlX, double controlY, double x, double y);
    Shape& close();
    Shape& clear();

    Rectangle extent() const override { return _extent; }

protected:
    void paint(Painter& painter, const Matrix& matrix, const Paint& paint) override;
    bool coversOwn(Point own) const override;

private:
    struct Path;
    struct Picture;

    Path& beginPath();
    Shape& add(char kind, std::initializer_list<double> values, const Rectangle& box);
    void draw(Painter& painter, double scaleX, double scaleY);

    std::vector<Path> _paths;
    std::unique_ptr<Picture> _picture;
    Rectangle _extent;
    bool _hasExtent = false;  // whether _extent is set, if only to a point
    Point _pen;
    bool _onlyBoxes = true;  // only filled rectangles, which are drawn without a picture
};
