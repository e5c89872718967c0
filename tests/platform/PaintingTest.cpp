/*
 * Draws small scenes of images, shapes and text and compares pixels of the result, written as
 * 0xAARRGGBB. Some tests hand a tree to display.picture(), which returns its picture on a
 * transparent ground. Others add objects to the stage, let time go by with display.pass() and read
 * stage().picture(), which also covers what is kept from frame to frame. Tests that draw create a
 * Display first and work on the stage and painter that go with it.
 */
#include <SDL.h>
#include <doctest/doctest.h>
#include <zlib.h>

#include <algorithm>

#include "platform/Image.h"
#include "platform/Painter.h"
#include "platform/Shape.h"
#include "platform/TextField.h"
#include "tests/platform/Display.h"

namespace {

// Read by the replaced SDL function below. The density test changes it and leaves it at 1.
double pixelsPerPoint = 1;  // of the display on which the window is

// The colour has no alpha byte; the last argument makes the square opaque.
std::shared_ptr<Bitmap> square(int size, std::uint32_t color) {
    return make<Bitmap>(size, size, color, 1);
}

std::uint32_t alpha(const Bitmap& bitmap, int x, int y) {
    return bitmap.pixel(x, y) >> 24;
}

}  // namespace

// In place of SDL's: windows off the screen have one pixel for each point.
void SDL_GL_GetDrawableSize(SDL_Window* window, int* width, int* height) {
    // SDL lets callers pass null for a side they don't need, so the size is read into a local
    // array and each pointer is tested. At 1.25 pixels per point, 200 points become 250 pixels.
    int points[2];
    SDL_GetWindowSize(window, &points[0], &points[1]);
    if (width) *width = int(std::lround(points[0] * pixelsPerPoint));
    if (height) *height = int(std::lround(points[1] * pixelsPerPoint));
}

TEST_CASE("colours: tint, colour transform and alpha apply to all children") {
    Display display;
    auto outer = make<Container>();
    auto image = outer->addChild(make<Image>(square(20, 0x8040FF)));
    CHECK(display.picture(*outer)->pixel(10, 10) == 0xFF8040FF);
    // A tint multiplies each channel: green 0x40 times 0x80 / 0xFF gives 0x20, while red and blue
    // are multiplied by one and stay.
    image->setTint(0xFF80FF);
    CHECK(display.picture(*outer)->pixel(10, 10) == 0xFF8020FF);
    // The factor 0 wipes out the image's own colour, and the second value is added to it, so
    // exactly 0x123456 is left with the alpha unchanged.
    image->setColorTransform(0, 0x123456);
    CHECK(display.picture(*outer)->pixel(10, 10) == 0xFF123456);
    outer->setAlpha(0.5);
    auto above = make<Container>();
    above->addChild(outer);
    // Half of 255 is 127.5, which is rounded up to 128.
    CHECK(alpha(*display.picture(*above), 10, 10) == 128);
    // The value is kept as it was set, but drawing treats anything above 1 as opaque.
    outer->setAlpha(7);
    CHECK(outer->alpha() == 7);
    CHECK(alpha(*display.picture(*above), 10, 10) == 255);
    outer->setVisible(false);
    CHECK(display.picture(*above)->pixel(10, 10) == 0);
}

TEST_CASE("blend mode ADD: adds to the colour beneath, and keeps its alpha") {
    Display display;
    auto scene = make<Container>();
    scene->addChild(make<Image>(square(20, 0x204060)));
    scene->addChild(make<Image>(square(10, 0x303030)))->setBlendMode(BlendMode::ADD);
    auto picture = display.picture(*scene);
    // Channel by channel, 0x20 + 0x30 = 0x50, 0x40 + 0x30 = 0x70 and 0x60 + 0x30 = 0x90.
    CHECK(picture->pixel(5, 5) == 0xFF507090);
    CHECK(picture->pixel(15, 15) == 0xFF204060);
}

TEST_CASE("bitmap: changes appear in all images that show it") {
    Display display;
    auto bitmap = square(8, 0xFF0000);
    auto scene = make<Container>();
    for (int i = 0; i < 3; ++i) scene->addChild(make<Image>(bitmap), i * 10, 0);
    // The glow's 0 leaves the colours as they are, as the next check shows. It is there to send
    // the middle image through the filters, whose result must follow the bitmap too.
    scene->childAt(1)->setFilters({Filter::innerGlow(0x00FF00, 0)});
    CHECK(display.picture(*scene)->pixel(14, 4) == 0xFFFF0000);
    bitmap->fill({0, 0, 8, 8}, 0x0000FF);
    // The images are 8 wide and start 10 apart, so these are their middles.
    for (int x : {4, 14, 24}) CHECK(display.picture(*scene)->pixel(x, 4) == 0xFF0000FF);
    // The images still refer to the bitmap, but nothing of it may be drawn any more.
    bitmap->dispose();
    CHECK(display.picture(*scene)->pixel(4, 4) == 0);
}

TEST_CASE("mask: shows only the part beneath it, also after it has moved") {
    Display display;
    auto scene = make<Container>();
    auto image = scene->addChild(make<Image>(square(30, 0xFFFFFF)));
    auto mask = scene->addChild(make<Shape>(), 5, 5);
    // The mask is black and the image beneath it stays white: the mask's area counts, not its
    // colour. It covers 5 to 15 in both directions.
    mask->fill(0).rectangle(0, 0, 10, 10);
    image->setMask(mask);
    auto picture = display.picture(*scene);
    CHECK(picture->pixel(10, 10) == 0xFFFFFFFF);
    CHECK(picture->pixel(3, 10) == 0);
    // Now it covers 15 to 25 across, so the two points must change places between shown and
    // hidden.
    mask->move(15, 5);
    picture = display.picture(*scene);
    CHECK(picture->pixel(10, 10) == 0);
    CHECK(picture->pixel(20, 10) == 0xFFFFFFFF);
    image->setMask(nullptr);
    CHECK(display.picture(*scene)->pixel(3, 10) == 0xFFFFFFFF);
    CHECK(display.picture(*scene)->pixel(20, 10) == 0xFF000000);  // the former mask is shown again
}

TEST_CASE("scroll rectangle: cuts and shifts the content, also when it is turned") {
    Display display;
    auto scene = make<Container>();
    auto list = scene->addChild(make<Container>(), 10, 10);
    list->addChild(make<Image>(square(10, 0xFF0000)));
    list->addChild(make<Image>(square(10, 0x00FF00)), 0, 10);
    // Content from y = 5 on is moved up to the list's origin at (10, 10). Red rows 5 to 9 appear
    // at y 10 to 14, green rows 10 to 14 at y 15 to 19, and the rest is cut off.
    list->setScrollRect(Rectangle{0, 5, 10, 10});
    auto picture = display.picture(*scene);
    CHECK(picture->pixel(15, 12) == 0xFFFF0000);
    CHECK(picture->pixel(15, 17) == 0xFF00FF00);
    CHECK(picture->pixel(15, 22) == 0);
    // A quarter turn about (10, 10) takes a shown point (x, y) to (10 - y, 10 + x). The red part
    // now lies at x 5 to 10, the green at 0 to 5, and nothing to the right of 10.
    list->setRotation(90);
    picture = display.picture(*scene);
    CHECK(picture->pixel(7, 15) == 0xFFFF0000);
    CHECK(picture->pixel(2, 15) == 0xFF00FF00);
    CHECK(picture->pixel(15, 15) == 0);
}

TEST_CASE("glow filters: the glow lies around the object, or inside it") {
    Display display;
    auto scene = make<Container>();
    auto image = scene->addChild(make<Image>(square(16, 0x0000FF)), 10, 10);
    // Draws the image with one filter, compares the result with that of a filtered container, and
    // returns the image's picture. Row 18 crosses the middle of the square, which covers 10 to 26.
    auto drawn = [&](const Filter& filter) {
        image->setFilters({filter});
        auto picture = display.picture(*scene);
        // A container with the same filter, which is drawn in another way, must look the same.
        auto group = make<Container>();
        group->addChild(make<Image>(square(16, 0x0000FF)), 10, 10);
        group->setFilters({filter});
        auto whole = make<Container>();
        whole->addChild(group);
        auto other = display.picture(*whole);
        // The two ways may round differently, so a difference of 2 in 255 is allowed.
        for (int i = 0; i < 40; ++i) CHECK(std::abs(int(alpha(*picture, i, 18)) - int(alpha(*other, i, 18))) <= 2);
        return picture;
    };
    auto outer = drawn(Filter::glow(0xFFFF00, 1, 6, 2));
    CHECK(outer->pixel(18, 18) == 0xFF0000FF);
    // x = 8 lies two pixels outside the square and within the glow of size 6; x = 2 lies eight
    // pixels outside and beyond it.
    CHECK(alpha(*outer, 8, 18) > 100);
    CHECK(alpha(*outer, 2, 18) == 0);
    CHECK((outer->pixel(8, 18) & 0xFFFFFF) == 0xFFFF00);
    // An inner glow must leave the outside empty. Red, which the blue square lacks, shows the
    // white glow at the edge, and the middle stays pure blue.
    auto inner = drawn(Filter::innerGlow(0xFFFFFF));
    CHECK(inner->pixel(8, 18) == 0);
    CHECK((inner->pixel(10, 18) & 0xFF0000) > 0x600000);
    CHECK(inner->pixel(18, 18) == 0xFF0000FF);
    Filter alone = Filter::glow(0xFFFF00, 1, 6, 2);
    // With knockout, the object itself is left out and just the glow around it is drawn, so the
    // middle is empty.
    alone.knockout = true;
    CHECK(drawn(alone)->pixel(18, 18) == 0);
}

TEST_CASE("filters: images at rest keep theirs when other images filter the same bitmap") {
    Display display;
    auto skin = square(8, 0xFFFFFF);
    // Each number gives another glow colour, so each image needs its own filtered version of the
    // one bitmap. The highest, 23, gives red 0xE6, which still fits into its channel.
    auto frame = [&](int i) {
        auto image = make<Image>(skin);
        image->setFilters({Filter::innerGlow(0x0A0000u * unsigned(i), 1, 20, 255)});
        return image;
    };
    auto resting = stage().addChild(make<Container>());
    for (int i = 0; i < 20; ++i) resting->addChild(frame(i), i * 10, 0);
    display.pass(200);
    auto before = stage().picture();
    // Newcomers arrive one at a time, with time for frames in between, while the first twenty stay
    // untouched. If a newcomer's filtered picture took the place of one still in use, an old
    // square would change its colour.
    for (int i = 20; i < 24; ++i) {
        stage().addChild(frame(i), (i - 20) * 10, 20);
        display.pass(40);
    }
    auto after = stage().picture();
    for (int i = 0; i < 20; ++i) CHECK(after->pixel(i * 10 + 4, 4) == before->pixel(i * 10 + 4, 4));
}

TEST_CASE("text: letters have the right width and height at an uneven scale") {
    Display display;
    auto text = make<TextField>(30, 30);
    text->setTextColor(0xFFFFFF);
    text->setText("H");
    // Returns the box around the letter's pixels. Those with an alpha of 100 or less are left out,
    // so that faint smoothed edges don't widen it.
    auto letter = [&](double scaleX, double scaleY) {
        text->setScaleX(scaleX);
        text->setScaleY(scaleY);
        auto scene = make<Container>();
        scene->addChild(text);
        auto picture = display.picture(*scene, 100, 100);
        Rectangle box;
        for (int y = 0; y < 100; ++y)
            for (int x = 0; x < 100; ++x)
                if (alpha(*picture, x, y) > 100) box = box.united({double(x), double(y), 1, 1});
        return box;
    };
    Rectangle small = letter(1, 1);
    Rectangle large = letter(3, 3);
    // At (3, 1) the width must be exactly that of the letter at three times its size and the
    // height that at normal size. The sizes are compared with real drawings, as the font's own
    // measures aren't known here.
    CHECK(letter(3, 1).width == large.width);
    CHECK(letter(3, 1).height == small.height);
    CHECK(letter(1, 3).width == small.width);
    CHECK(letter(1, 3).height == large.height);
}

TEST_CASE("stretched images: they are opaque up to their edges, at any density") {
    // Both densities put edges between pixels: at 1.5, the left edge at 5 falls on 7.5, and at
    // 2.2, the right edge at 17 falls on 37.4.
    for (double density : {1.5, 2.2}) {
        Display display({200, 100}, density);
        auto skin = square(12, 0xFFFFFF);
        auto plain = stage().addChild(make<Image>(skin), 5, 5);
        auto sliced = stage().addChild(make<Image>(skin), 25, 5);
        sliced->setGrid(Rectangle{4, 4, 4, 4});
        // The 4 wide border parts keep their size, so the middle is stretched from 4 to 23 across
        // and to 13 down.
        sliced->setGridSize(31, 21);
        auto wide = stage().addChild(make<Image>(skin), 75, 5);
        wide->setWidth(51);
        auto picture = stage().picture();
        for (DisplayObject* object : std::initializer_list<DisplayObject*>{plain.get(), sliced.get(), wide.get()}) {
            Rectangle box = object->bounds();
            // Six units inside the box, the row and the column stay clear of the corners.
            int row = int((box.y + 6) * density);
            int column = int((box.x + 6) * density);
            // An edge is expected on the nearest whole pixel, with no half-transparent one beside
            // it: 7.5 becomes 8, so pixel 8 is white and pixel 7 still black.
            auto edge = [&](double at) { return int(std::round(at * density)); };
            CHECK(picture->pixel(edge(box.left()), row) == 0xFFFFFFFF);
            CHECK(picture->pixel(edge(box.left()) - 1, row) == 0xFF000000);
            // The right edge is the first pixel outside the image, so the last white one lies one
            // before it.
            CHECK(picture->pixel(edge(box.right()) - 1, row) == 0xFFFFFFFF);
            CHECK(picture->pixel(edge(box.right()), row) == 0xFF000000);
            CHECK(picture->pixel(column, edge(box.top())) == 0xFFFFFFFF);
            CHECK(picture->pixel(column, edge(box.bottom()) - 1) == 0xFFFFFFFF);
        }
    }
}

TEST_CASE("nine-slice images: the corners keep their size, also with a filter") {
    Display display;
    auto source = square(8, 0x808080);
    // The marks in two opposite corners are 2 by 2 pixels, smaller than the 3 wide border that the
    // grid leaves, so they must appear unstretched.
    source->fill({0, 0, 2, 2}, 0xFF0000);
    source->fill({6, 6, 2, 2}, 0x00FF00);
    auto image = make<Image>(source);
    image->setGrid(Rectangle{3, 3, 2, 2});
    image->setGridSize(30, 20);
    for (bool filtered : {false, true}) {
        if (filtered) image->setFilters({Filter::innerGlow(0, 0)});  // with a filter, the picture is drawn by the CPU
        auto picture = display.picture(*image);
        CHECK(picture->pixel(1, 1) == 0xFFFF0000);
        CHECK(picture->pixel(28, 18) == 0xFF00FF00);
        // These points lie just outside the marks. If the whole picture were stretched from 8 to
        // 30, the red mark would be 7.5 wide and cover (4, 1).
        for (Point at : {Point{4, 1}, Point{15, 10}, Point{28, 10}, Point{1, 18}})
            CHECK(picture->pixel(int(at.x), int(at.y)) == 0xFF808080);
    }
}

TEST_CASE("cached containers: they fill views of any size, also after the view has grown") {
    Display display;
    auto group = stage().addChild(make<Container>());
    // Larger than all views below, so a pixel of another colour means that a part of the cached
    // picture is missing.
    group->drawing().fill(0x4080C0).rectangle(0, 0, 6000, 5000);
    group->setCached(true);
    // Draws the stage by hand into a view of the given size and reads the window's pixels back.
    // They have red and blue the other way round than bitmaps do, so 0x4080C0 is read as 0xC08040.
    auto isFilled = [](Point view) {
        const int width = int(view.x), height = int(view.y);
        Painter& painter = *Painter::current();
        painter.collect(stage(), {}, width, height);
        painter.show(0);
        std::vector<std::uint32_t> pixels;
        painter.renderer.read(Renderer::WINDOW, width, height, pixels);
        return std::ranges::all_of(pixels, [](std::uint32_t pixel) { return pixel == 0xFFC08040; });
    };
    // Covers a small view, a very wide one and a very tall one. Half the size is drawn first, so
    // that the kept picture has to grow for the second check.
    for (Point size : {Point{600, 40}, {5000, 40}, {40, 4500}}) {
        CAPTURE(size.x);
        display.window.resize(size.x, size.y);
        CHECK(isFilled({size.x / 2, size.y / 2}));
        CHECK(isFilled(size));
    }
}

TEST_CASE("lost graphics context: the next frame shows everything again") {
    Display display;
    // The scene mixes a filtered image, a shape, a text and a cached container, so that different
    // kinds of kept pictures have to be made again.
    auto scene = stage().addChild(make<Container>());
    scene->addChild(make<Image>(square(20, 0x4080C0)), 5, 5)->setFilters({Filter::glow(0xFFFF00)});
    scene->addChild(make<Shape>(), 40, 5)->fill(0xFF8000).circle(10, 10, 10);
    auto text = scene->addChild(make<TextField>(100, 30), 70, 5);
    text->setTextColor(0xFFFFFF);
    text->setText("Überlicht");
    auto group = scene->addChild(make<Container>(), 5, 40);
    group->addChild(make<Image>(square(20, 0xC04040)));
    group->setCached(true);
    display.pass(100);
    // Comparing the encoded pictures checks all pixels at once.
    std::string before = stage().picture()->png();
    display.window.loseContext();
    // The count is taken after the loss, so exactly one frame must follow, though no object has
    // changed.
    int drawn = display.window.framesDrawn();
    display.pass(100);
    CHECK(display.window.framesDrawn() == drawn + 1);
    CHECK(stage().picture()->png() == before);
    display.pass(200);
    CHECK(display.window.framesDrawn() == drawn + 1);  // no new frame, as nothing has changed
    // A later change must still cause a frame of its own, so the total is two.
    text->setText("Sprung");
    display.pass(20);
    CHECK(display.window.framesDrawn() == drawn + 2);
}

TEST_CASE("shape: it takes no picture on the graphics card before something in it can be seen") {
    Display display;
    // A picture that a shape held counts as released once the shape is gone. The growth of this
    // number therefore tells whether there was one.
    const unsigned before = Renderer::current()->released();
    auto draw = [&](double alpha) {
        auto shape = stage().addChild(make<Shape>());
        // The first outlines are filled with alpha 0, so after the first pass there is nothing to
        // see in either call.
        shape->fill(0xFF0000, 0).rectangle(0, 0, 40, 40).rectangle(10, 10, 20, 20);
        display.pass(20);
        shape->fill(0x00FF00, alpha).circle(20, 20, 5);
        display.pass(20);
        const std::uint32_t color = stage().picture()->pixel(20, 20);
        // Takes the shape off the stage. The last reference goes when the lambda returns, before
        // the caller reads the counter.
        stage().removeChildren();
        return color;
    };
    CHECK(draw(0) == 0xFF000000);
    CHECK(Renderer::current()->released() == before);
    CHECK(draw(1) == 0xFF00FF00);
    CHECK(Renderer::current()->released() == before + 1);
}

TEST_CASE("painter: containers at rest reuse their quads until something in them changes") {
    Display display;
    std::vector<std::shared_ptr<Image>> images;
    auto scene = stage().addChild(make<Container>());
    auto inner = scene->addChild(make<Container>());
    // Twenty images in a row, 9 apart. Number 10 starts at x = 90 in the top row, so (94, 4) is
    // its middle.
    for (int i = 0; i < 80; ++i)
        images.push_back(inner->addChild(make<Image>(square(8, 0x00FF00)), i % 20 * 9, i / 20 * 9));
    auto ticker = scene->addChild(make<Image>(square(8, 0xFFFFFF)), 0, 50);
    // The ticker lies outside the inner container, so the frames it causes leave that container at
    // rest.
    auto at = [&](int x, int y) {
        ticker->move(ticker->x() + 1, 50);  // a change elsewhere causes a new frame
        display.pass(20);
        return stage().picture()->pixel(x, y);
    };
    for (int i = 0; i < 6; ++i) CHECK(at(94, 4) == 0xFF00FF00);
    // Here the pixels of a bitmap change and no property of a display object does; kept quads must
    // not hide that.
    images[10]->bitmap()->fill({0, 0, 8, 8}, 0xFF0000);
    CHECK(at(94, 4) == 0xFFFF0000);
    // Several quiet frames let the container come to rest again before the next kind of change.
    for (int i = 0; i < 6; ++i) at(0, 0);
    images[10]->setVisible(false);
    CHECK(at(94, 4) == 0xFF000000);
    for (int i = 0; i < 6; ++i) at(0, 0);
    // This change is made on the parent of the resting container. The image at 63 to 71 is now cut
    // off, the one at 36 to 44 stays.
    scene->setScrollRect(Rectangle{0, 0, 50, 60});
    CHECK(at(64, 4) == 0xFF000000);
    CHECK(at(40, 4) == 0xFF00FF00);
}

TEST_CASE("window: after a change of size, the stage has the new size and is drawn again") {
    struct Listener : Object {
        void resized() { ++count; }
        int count = 0;
    };
    Display display;
    auto listener = make<Listener>();
    stage().resize.add(on<&Listener::resized>(listener.get()));
    stage().addChild(make<Image>(square(20, 0x4080C0)), 210, 110);
    display.pass(20);
    display.window.resize(300, 150);
    // Checked before time passes: the signal is sent during the change of size itself, and just
    // once.
    CHECK(listener->count == 1);
    CHECK(stage().width() == 300);
    display.pass(20);
    auto picture = stage().picture();
    CHECK(picture->width() == 300);
    CHECK(picture->pixel(220, 120) == 0xFF4080C0);
}

TEST_CASE("window: units keep their size on a display of another density, or their pixels if the density is fixed") {
    // A wanted density of 0 follows the display; another value is fixed. The last two members are
    // the expected density and the stage's width in units.
    struct Case {
        double wanted, pixelsPerPoint, density, width;
    };
    // The window is 200 points wide. With two pixels per point and a fixed density of 1, its 400
    // pixels make 400 units; if the density follows, it stays at 200. The last case for each
    // wanted value sets the ratio back to 1.
    constexpr Case CASES[] = {{0, 2, 2, 200}, {0, 1.25, 1.25, 200}, {0, 1, 1, 200}, {1, 2, 1, 400}, {1, 1, 1, 200}};
    for (double wanted : {0.0, 1.0}) {
        Display display({200, 100}, wanted);
        for (const Case& one : CASES) {
            if (one.wanted != wanted) continue;
            CAPTURE(one.pixelsPerPoint);
            pixelsPerPoint = one.pixelsPerPoint;
            // The event is put into the queue by hand, and handleInput() takes the new ratio from
            // the replaced SDL function.
            SDL_Event event{};
            event.type = SDL_WINDOWEVENT;
            event.window.event = SDL_WINDOWEVENT_SIZE_CHANGED;
            SDL_PushEvent(&event);
            display.window.handleInput();
            CHECK(display.window.density() == one.density);
            CHECK(stage().width() == one.width);
        }
    }
}

TEST_CASE("window: the interface is as dense as the screen, in quarter steps, if the whole of it has room") {
    struct Screen {
        double width, height, inches, density;
    };
    for (const Screen& screen : {Screen{1366, 768, 14, 1},
                                 {1920, 1080, 14, 1.25},
                                 {1920, 1080, 15.6, 1.25},
                                 {1920, 1080, 24, 1},
                                 {1920, 1200, 14, 1.5},
                                 {2560, 1440, 14, 1.75},
                                 {2560, 1440, 27, 1},
                                 {3840, 2160, 15.6, 2.5},
                                 {3840, 2160, 27, 1.5},
                                 {7680, 4320, 27, 3}}) {
        CAPTURE(screen.width);
        CAPTURE(screen.inches);
        // Pixels along the diagonal divided by inches. A screen of 1920 by 1080 at 14 inches has
        // about 157 and gets 1.25; 1920 by 1200 has about 162 and gets 1.5, the same as 3840 by
        // 2160 at 27 inches with 163.
        const double dotsPerInch = std::hypot(screen.width, screen.height) / screen.inches;
        CHECK(Window::densityFor({screen.width, screen.height}, dotsPerInch) == screen.density);
    }
}

TEST_CASE("stage picture: changes before and after it are both drawn") {
    Display display;
    auto group = stage().addChild(make<Container>());
    auto image = group->addChild(make<Image>(square(20, 0xFFFFFF)));
    group->setCached(true);
    display.pass(60);
    // No time passes before the picture is taken, so taking it must itself renew the cached
    // container.
    image->setTint(0xFF0000);
    CHECK(stage().picture()->pixel(5, 5) == 0xFFFF0000);
    // Taking a picture must not use up the notice that the window needs a frame: after this change
    // exactly one has to follow.
    image->setTint(0x0000FF);
    int drawn = display.window.framesDrawn();
    display.pass(20);
    CHECK(display.window.framesDrawn() == drawn + 1);
    CHECK(stage().picture()->pixel(5, 5) == 0xFF0000FF);
}

TEST_CASE("bitmap: colours are kept, areas are clipped, and broken files are refused") {
    auto bitmap = make<Bitmap>(4, 4);
    // An alpha of 0.5 is stored as 0x80, and the colour comes back in full, not darkened by the
    // alpha.
    bitmap->setPixel(1, 1, 0xFF8000, 0.5);
    CHECK(bitmap->pixel(1, 1) == 0x80FF8000);
    // This pixel lies outside the 4 by 4 bitmap and is ignored.
    bitmap->setPixel(9, 9, 0xFFFFFF);
    // The area runs from -5 up to 1, so (0, 0) is the one pixel that gets filled.
    bitmap->fill({-5, -5, 6, 6}, 0x102030);
    CHECK(bitmap->pixel(0, 0) == 0xFF102030);
    CHECK(bitmap->pixel(1, 1) == 0x80FF8000);
    auto copy = make<Bitmap>(4, 4, 0xFFFFFF, 1);
    // Pixel (1, 1) lands on (3, 3); source rows and columns from 2 on would fall outside and are
    // dropped.
    copy->copy(*bitmap, {0, 0, 4, 4}, {2, 2});
    CHECK(copy->pixel(3, 3) == 0x80FF8000);
    CHECK(copy->pixel(1, 1) == 0xFFFFFFFF);
    // Source and target are the same bitmap. Pixel (3, 3) goes to (0, 0), and what would land at
    // -1 is cut off.
    copy->copy(*copy, {2, 2, 2, 2}, {-1, -1});
    CHECK(copy->pixel(0, 0) == 0x80FF8000);

    std::string file = bitmap->png();
    CHECK(make<Bitmap>(Bitmap::decode(file))->pixel(1, 1) == 0x80FF8000);
    // Tries cuts at each length up to nine bytes short of the end. The last eight bytes hold the
    // type and checksum of the closing PNG chunk and no pixels, so cuts there aren't tried.
    for (std::size_t length = 0; length + 8 < file.size(); ++length)
        CHECK_THROWS(Bitmap::decode(file.substr(0, length)));
    CHECK_THROWS(Bitmap::decode("no picture"));
    CHECK_THROWS(make<Bitmap>(-1, 5));
    // A header that claims 16,000 by 16,000 pixels, with its checksum.
    constexpr std::size_t HEADER = 12, WIDTH = 18, HEIGHT = 22, SUM = 29;
    // Sizes are stored as four bytes with the highest first. The upper two are already zero for a
    // 4 by 4 picture, so the lower two become 0x3E80, which is 16,000.
    for (std::size_t at : {WIDTH, HEIGHT}) file.replace(at, 2, "\x3E\x80");
    // The checksum covers the chunk's type and its data, 17 bytes from 12 to 28. It has to match,
    // or the file could be refused for its checksum instead of its size.
    const auto sum = crc32(0, reinterpret_cast<const Bytef*>(&file[HEADER]), SUM - HEADER);
    for (std::size_t i = 0; i < 4; ++i) file[SUM + i] = char(sum >> (24 - 8 * i));
    CHECK_THROWS_WITH(Bitmap::decode(file), doctest::Contains("zero width"));
}
