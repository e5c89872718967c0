/*
 * Measures what the display code costs per frame, each time in an offscreen window with a stage
 * filled for one case: moving sprites, a resting window, changing labels and a window that is
 * being opened. The measured part is mostly collect(), which gathers the quads; show() draws them
 * in the unmeasured pause. Three of the benches set a plain loop against it that does the least
 * work for a similar result, and the last has a fixed limit in milliseconds. The benches share the
 * one stage, so each removes its children at the end.
 */
#include <pango/pangocairo.h>

#include <cmath>

#include "bench/Bench.h"
#include "platform/GlyphFace.h"
#include "platform/Image.h"
#include "platform/Painter.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "platform/Window.h"

namespace {

// The vertex buffers hold four times as many entries, one for each corner.
constexpr int SPRITES = 2000;

// Collects the quads of all objects: the part of a frame that the client's own code does.
void collect() {
    Painter::current()->collect(stage(), {}, 1280, 800);
}

// Draws the collected quads. Afterwards the caches are as cold as between two frames of the game.
void show() {
    // Starts the count anew, so that drawCalls afterwards holds the calls of the last frame only.
    Painter::current()->renderer.drawCalls = 0;
    Painter::current()->show(0);
    std::vector<std::uint32_t> pixel;
    // Reading a pixel back needs the finished picture, so drawing that is still queued doesn't run
    // into the next measured function.
    Painter::current()->renderer.read(Renderer::WINDOW, 1, 1, pixel);
}

// For comparison: writes the vertices of as many quads in a plain loop.
void writeQuads(std::vector<Vertex>& vertices, int turn) {
    for (int i = 0; i < SPRITES; ++i) {
        // 0.0174 is about one degree in radians, so neighbouring quads differ by a degree. With 16
        // as half the side, a quad measures 32.
        float angle = float(i + turn) * 0.0174f;
        float c = std::cos(angle) * 16;
        float s = std::sin(angle) * 16;
        // The remainders scatter the quads over the view of 1280 by 800: x stays within 16 to 1265
        // and y within 16 to 785. Quad 40 lands at (246, 596).
        float x = float(i * 37 % 1250 + 16);
        float y = float(i * 53 % 770 + 16);
        Vertex* corner = &vertices[std::size_t(i) * 4];
        // The corners go around from the top left. At angle 0, c is 16 and s is 0, which gives (x
        // - 16, y - 16), (x + 16, y - 16), (x + 16, y + 16) and (x - 16, y + 16).
        corner[0] = {x - c + s, y - s - c, 0, 0, ~0u, 0};
        corner[1] = {x + c + s, y + s - c, 1, 0, ~0u, 0};
        corner[2] = {x + c - s, y + s + c, 1, 1, ~0u, 0};
        corner[3] = {x - c - s, y - s + c, 0, 1, ~0u, 0};
    }
    // Tells the compiler that the memory is read here; otherwise it could drop the loop, whose
    // result nobody uses.
    asm volatile("" : : "r"(vertices.data()) : "memory");
}

// For comparison: writes the vertices of existing images. Reading these from memory takes longer than the computation.
void writeImages(const std::vector<std::shared_ptr<Image>>& images, std::vector<Vertex>& vertices) {
    // The caller provides room for four vertices per image; nothing is checked here.
    Vertex* corner = vertices.data();
    for (const auto& image : images) {
        // Half the width serves for both directions, because the images are square.
        const double angle = image->rotation() * 0.0174, half = image->extent().width / 2;
        const float c = float(std::cos(angle) * half), s = float(std::sin(angle) * half);
        const float x = float(image->x()), y = float(image->y());
        const std::uint32_t tint = image->tint();
        *corner++ = {x - c + s, y - s - c, 0, 0, tint, 0};
        *corner++ = {x + c + s, y + s - c, 1, 0, tint, 0};
        *corner++ = {x + c - s, y + s + c, 1, 1, tint, 0};
        *corner++ = {x - c - s, y - s + c, 0, 1, tint, 0};
    }
    asm volatile("" : : "r"(vertices.data()) : "memory");
}

const Bench sprites("moving sprites", [](Bench& bench) {
    // Declared first and therefore destroyed last, after the textures and images.
    Window window({.offscreen = true});
    std::vector<std::shared_ptr<Texture>> sheets;
    for (int i = 0; i < 8; ++i)
        sheets.push_back(make<Texture>(make<Bitmap>(1024, 1024, 0x205080u * unsigned(i + 1), 0.5)));
    std::vector<std::shared_ptr<Image>> images;
    // Neighbouring sprites use different sheets. If each change of texture took a draw call of its
    // own, a frame would need 2,000, while the limit below is 4.
    for (int i = 0; i < SPRITES; ++i)
        images.push_back(
            stage().addChild(make<Image>(make<Texture>(*sheets[std::size_t(i % 8)], Rectangle{0, 0, 32, 32}))));

    int turn = 0;
    std::vector<Vertex> vertices(SPRITES * 4);
    // Sets all three properties of each image in every round. The angle grows by a degree each
    // time; position and tint keep the values that belong to the image's index.
    auto move = [&] {
        ++turn;
        for (int i = 0; i < SPRITES; ++i) {
            Image& image = *images[std::size_t(i)];
            image.move(i * 37 % 1250 + 16, i * 53 % 770 + 16);
            image.setRotation(i + turn);
            image.setTint(0x80FF00u + unsigned(i));
        }
    };
    auto times = Bench::medians(
        200,
        {[&] { writeImages(images, vertices); },
         [&] {
             move();
             collect();
         }},
        [&] {
            // Runs after the comparison loop too, so that both functions start after a drawn
            // frame.
            collect();
            show();
        },
        0.25);
    bench.ratio("2,000 placed, turned, tinted and collected", times[1], times[0], 3);
    // Belongs to the last frame drawn, since the pause with show() also follows the last measured
    // function.
    bench.limit("draw calls", Painter::current()->renderer.drawCalls, 4, "");
    stage().removeChildren();
});

const Bench resting("resting windows", [](Bench& bench) {
    Window window({.offscreen = true});
    std::vector<std::shared_ptr<Bitmap>> bitmaps;
    // The widths run from 24 to 63, so no two of the bitmaps have the same size.
    for (int i = 0; i < 40; ++i) bitmaps.push_back(make<Bitmap>(24 + i, 24, 0x304050, 0.5));
    for (int i = 0; i < 150; ++i) {
        // Five columns of 250 and 30 lines of 26 fill 1250 by 780, so all rows are in view. Row 7
        // is at (500, 26).
        auto row = stage().addChild(make<Container>(), i % 5 * 250, i / 5 * 26);
        row->drawing().fill(0x102030).rectangle(0, 0, 240, 24);
        for (int j = 0; j < 5; ++j) {
            auto group = row->addChild(make<Container>(), j * 45, 2);
            for (int k = 0; k < 2; ++k)
                group->addChild(make<Image>(bitmaps[std::size_t(i * 7 + j * 3 + k) % 40]), k * 20, 0);
        }
        // The groups are children 0 to 4 of the row and these labels 5 to 7. The second
        // measurement fetches its label as childAt(5) with an unchecked cast, so this order must
        // not change.
        for (int j = 0; j < 3; ++j) {
            auto label = row->addChild(make<TextField>(80, 24), j * 80, 0);
            label->setTextColor(0xFFFFFF);
            label->setText("Level " + std::to_string(i * 3 + j));
        }
    }
    // Draws a few frames beforehand, so that the work of the first appearance isn't measured.
    for (int i = 0; i < 5; ++i) {
        collect();
        show();
    }
    std::vector<Vertex> vertices(SPRITES * 4);
    std::size_t quads = 0;
    auto times = Bench::medians(200,
                                {[&] { writeQuads(vertices, 1); },
                                 [&] {
                                     collect();
                                     // Read right after collect(), while the batch holds this
                                     // frame. Each quad has four vertices.
                                     quads = Painter::current()->batch().count() / 4;
                                 }},
                                [&] {
                                    collect();
                                    show();
                                });
    // The plain loop writes SPRITES quads, but the stage has another number, so the time is
    // scaled. If 2,000 quads took 10 µs and the stage had 3,000, the floor would be 15 µs.
    double each = times[0] / SPRITES;
    bench.ratio((std::to_string(quads) + " quads collected").c_str(), times[1], each * double(quads), 1);

    // When a single label changes its text, the rest of the window must stay cheap.
    auto counter =
        std::static_pointer_cast<TextField>(std::static_pointer_cast<Container>(stage().childAt(70))->childAt(5));
    // Counts on from round to round, so that the label gets a new text each time.
    int count = 0;
    times = Bench::medians(200,
                           {[&] { writeQuads(vertices, 1); },
                            [&] {
                                counter->setText(std::to_string(++count));
                                collect();
                            }},
                           [&] {
                               collect();
                               show();
                           });
    // Uses the number of quads from the measurement above; they aren't counted again here.
    bench.ratio("the same while one label counts", times[1], times[0] / SPRITES * double(quads), 7);
    stage().removeChildren();
});

const Bench labels("labels", [](Bench& bench) {
    Window window({.offscreen = true});
    std::vector<std::shared_ptr<TextField>> fields;
    // Eight columns of 160 and 25 lines of 24 keep all 200 labels within the view.
    for (int i = 0; i < 200; ++i) {
        auto field = stage().addChild(make<TextField>(160, 24), i % 8 * 160, i / 8 * 24);
        field->setTextColor(0xFFFFFF);
        fields.push_back(field);
    }
    // For comparison: only the layout of the same texts.
    PangoLayout* bare = pango_layout_new(textContext());
    // The layout keeps a copy of the description, so this one still has to be freed at the end.
    PangoFontDescription* font = pango_font_description_from_string("Open Sans 12px");
    pango_layout_set_font_description(bare, font);
    int count = 0;
    // Both functions draw from the same counter, so no text comes twice and remembering earlier
    // texts doesn't help either of them.
    auto words = [&] { return "Level " + std::to_string(++count) + " Command Center"; };
    auto times = Bench::medians(100,
                                {[&] {
                                     for (int i = 0; i < 200; ++i) {
                                         std::string text = words();
                                         pango_layout_set_text(bare, text.data(), int(text.size()));
                                         // Pango puts off the layout until something asks for a
                                         // result; without this call the loop would only store
                                         // texts.
                                         pango_layout_get_size(bare, nullptr, nullptr);
                                     }
                                 },
                                 [&] {
                                     for (auto& field : fields) field->setText(words());
                                     collect();
                                 }},
                                [&] {
                                    collect();
                                    show();
                                });
    bench.ratio("200 changed in a frame", times[1], times[0], 3);
    pango_font_description_free(font);
    g_object_unref(bare);
    stage().removeChildren();
});

const Bench opening("opening a window", [](Bench& bench) {
    Window window({.offscreen = true});
    std::vector<std::shared_ptr<Bitmap>> icons;
    for (int i = 0; i < 10; ++i) icons.push_back(make<Bitmap>(56, 56, 0x806040u + unsigned(i), 1));
    auto skin = make<Bitmap>(32, 32, 0x2F7CA8, 1);
    // Builds the window from nothing: the measured time includes the removal of the previous one.
    // The icons and the skin are made outside and survive, so only objects, filters and labels are
    // new in each round.
    auto open = [&] {
        stage().removeChildren();
        auto list = stage().addChild(make<Container>());
        constexpr std::uint32_t RARITIES[] = {0xE7E7E7, 0x6ADB4C, 0x5285F7, 0xAB58FF, 0xFA9D2F, 0xFAFA66};
        // Ten by ten items of 70 by 78 take up 700 by 780 and fit into the view.
        for (int i = 0; i < 100; ++i) {
            auto item = list->addChild(make<Container>(), i % 10 * 70, i / 10 * 78);
            auto frame = item->addChild(make<Image>(skin));
            frame->setGrid(Rectangle{10, 10, 4, 4});
            frame->setGridSize(64, 64);
            frame->setFilters({Filter::innerGlow(RARITIES[i % 6])});
            item->addChild(make<Image>(icons[std::size_t(i % 10)]), 4, 4);
            auto label = item->addChild(make<TextField>(64, 20), 0, 60);
            label->setTextColor(0xFFFFFF);
            label->setText("x" + std::to_string(i));
        }
    };
    auto times = Bench::medians(50, {[&] {
                                    open();
                                    collect();
                                }},
                                show);
    // A sixth of a frame at 30 frames a second, about 5.6 ms.
    bench.limit("100 framed items", times[0] / 1000, 1000.0 / 30 / 6, "ms");
    stage().removeChildren();
});

}  // namespace
