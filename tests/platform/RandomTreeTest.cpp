/*
 * Compares what the window shows after random changes with a second drawing that has no past.
 * Scene keeps a model, a tree of Items, beside the display tree on the stage. change() alters an
 * Item and passes the new value on to its display object, while afresh() builds a second tree from
 * the Items with the same setters, so a difference points to something kept wrongly between
 * frames. The model and the shown tree must therefore change together. The seed decides the course
 * of a tree, and a failed check prints the steps that led to it.
 */
#include <doctest/doctest.h>

#include <map>
#include <random>

#include "platform/Image.h"
#include "platform/Painter.h"
#include "platform/Shape.h"
#include "platform/TextField.h"
#include "tests/platform/Display.h"

// Tests all that the display keeps from frame to frame. A display tree is changed at random; after each step it must
// look like the same tree created and drawn anew.
namespace {

// In units of the stage; the test multiplies it by the density to get pixels.
constexpr Point SIZE{240, 160};
constexpr int BITMAPS = 6;
constexpr int GROUPS = 4;

// Parts of bitmap 0, which is 140 wide and high. The rest of that sheet stays transparent.
constexpr Rectangle FRAMES[] = {{10, 10, 60, 30}, {90, 70, 25, 60}};

// The full state from which an object can be built again. The defaults have to match those of a
// new display object, because add() applies only content, place and filters to the shown one.
struct Item {
    // KINDS is no kind but their number, used as the limit for random choices.
    enum Kind { GROUP, IMAGE, FRAME, SLICED, SHAPE, BOXES, TEXT, KINDS };
    Kind kind = GROUP;
    int content = 0;
    Point place;
    double scaleX = 1;
    double scaleY = 1;
    double rotation = 0;
    double alpha = 1;
    std::uint32_t tint = 0xFFFFFF;
    bool visible = true;
    bool cached = false;
    int filter = 0;
    std::optional<Rectangle> scroll;
    // The mask remains an ordinary item somewhere in the tree, and this is a second reference to
    // it.
    std::shared_ptr<Item> mask;
    // Keeps an item from masking two others, and a mask from getting a mask itself.
    bool isMask = false;
    // A plain pointer, as a shared one would form a cycle with the parent's children. Null for the
    // root.
    Item* parent = nullptr;
    std::vector<std::shared_ptr<Item>> children;
    std::shared_ptr<DisplayObject> shown;  // the item's object in the tree that is changed
};

using Pictures = std::map<int, std::shared_ptr<Bitmap>>;

struct Scene {
    explicit Scene(unsigned seed) : random(seed) {
        for (int i = 0; i < BITMAPS; ++i) colors[i] = color();
        root->shown = make<Container>();
        all.push_back(root);
    }

    // Gives 0 to count - 1, so the count must be at least 1.
    int below(int count) { return std::uniform_int_distribution(0, count - 1)(random); }
    // Sets a bit in each channel so that it is at least 0x40. Such colours stand out from the
    // black ground, where a missing object would otherwise go unnoticed.
    std::uint32_t color() { return std::uint32_t(below(0xFFFFFF)) | 0x404040; }

    // Makes a bitmap on first use and stores it in the map it is given. The shown tree and a fresh
    // tree pass different maps, so they share no bitmap.
    std::shared_ptr<Bitmap> bitmap(Pictures& pictures, int index) const {
        auto& bitmap = pictures[index];
        if (bitmap) return bitmap;
        int size = index == 0 ? 140 : 12 + index * 4;  // large bitmaps are drawn without their empty squares
        bitmap = make<Bitmap>(size, size);
        paint(*bitmap, index);
        return bitmap;
    }
    // Paints new bitmaps and repaints old ones. The areas depend on the index alone, so repainting
    // covers the old colour fully and both ways give the same pixels.
    void paint(Bitmap& bitmap, int index) const {
        double size = bitmap.width();
        if (index == 0) {  // a sprite sheet
            for (const Rectangle& frame : FRAMES) bitmap.fill(frame, colors[index]);
            return;
        }
        bitmap.fill({0, 0, size, size / 3}, colors[index]);
        // The area reaches below the bitmap and is clipped there. Flipping a bit in green and blue
        // makes it differ from the top third; the lower right part stays transparent.
        bitmap.fill({0, size / 3, size / 2, size}, colors[index] ^ 0x8080);
    }

    // A third of the numbers give no filter, a third an inner glow and a third an outer one. Equal
    // numbers give equal filters, so several images can ask for the same result.
    static std::vector<Filter> filters(int index) {
        if (index % 3 == 0) return {};
        if (index % 3 == 1) return {Filter::innerGlow(0x10204u * unsigned(index) & 0xFFFFFF, 1, 5)};
        return {Filter::glow(0x51307u * unsigned(index) & 0xFFFFFF, 1, 4)};
    }

    // Each setter applies one part of an item's state to an object.
    using Setter = void (Scene::*)(DisplayObject&, const Item&, Pictures&) const;
    // Has to replace all that former content left behind, since it is also called on objects
    // already shown; hence clear() before a shape is drawn again.
    void setContent(DisplayObject& object, const Item& item, Pictures& pictures) const {
        int n = item.content;
        switch (item.kind) {
            case Item::IMAGE:
                // One number in nine gives an image without a bitmap.
                return static_cast<Image&>(object).setBitmap(n % 9 ? bitmap(pictures, n % BITMAPS) : nullptr);
            case Item::FRAME: {
                // First a texture of the whole sheet, then one for a part of it, so that images
                // show areas of a shared bitmap.
                auto sheet = make<Texture>(bitmap(pictures, 0));
                return static_cast<Image&>(object).setTexture(make<Texture>(*sheet, FRAMES[n % 2]));
            }
            case Item::SLICED: {
                auto& image = static_cast<Image&>(object);
                image.setBitmap(bitmap(pictures, 1));  // the same bitmap for all, so that filters share it
                image.setGrid(Rectangle{4, 5, 4, 3});
                return image.setGridSize(20 + n % 3 * 15, 30);
            }
            case Item::SHAPE: {
                auto& shape = static_cast<Shape&>(object);
                return void(shape.clear().fill(0xFFFFFF).line(1, 0x80FF80).roundRectangle(0, 0, 10 + n % 40, 20, 6));
            }
            case Item::BOXES:
                return void(static_cast<Shape&>(object).clear().fill(0xFFC080, 0.7).rectangle(1, 1, 5 + n % 30, 12));
            case Item::TEXT: {
                auto& text = static_cast<TextField&>(object);
                text.setTextColor(0xFFFFFF);
                return text.setText("Fleet " + std::to_string(n));
            }
            default:
                break;
        }
    }
    void setPlace(DisplayObject& object, const Item& item, Pictures&) const { object.move(item.place.x, item.place.y); }
    void setScale(DisplayObject& object, const Item& item, Pictures&) const {
        object.setScaleX(item.scaleX);
        object.setScaleY(item.scaleY);
    }
    void setRotation(DisplayObject& object, const Item& item, Pictures&) const { object.setRotation(item.rotation); }
    void setAlpha(DisplayObject& object, const Item& item, Pictures&) const { object.setAlpha(item.alpha); }
    void setTint(DisplayObject& object, const Item& item, Pictures&) const { object.setTint(item.tint); }
    void setVisible(DisplayObject& object, const Item& item, Pictures&) const { object.setVisible(item.visible); }
    void setCached(DisplayObject& object, const Item& item, Pictures&) const { object.setCached(item.cached); }
    void setFilters(DisplayObject& object, const Item& item, Pictures&) const {
        object.setFilters(filters(item.filter));
    }
    void setScroll(DisplayObject& object, const Item& item, Pictures&) const { object.setScrollRect(item.scroll); }
    // afresh() applies the whole table, so a new property of Item needs its setter here, or both
    // trees will differ. Masks are missing as they need the object of another item.
    static constexpr Setter SETTERS[] = {&Scene::setContent, &Scene::setPlace, &Scene::setScale,   &Scene::setRotation,
                                         &Scene::setAlpha,   &Scene::setTint,  &Scene::setVisible, &Scene::setCached,
                                         &Scene::setFilters, &Scene::setScroll};

    std::shared_ptr<DisplayObject> object(const Item& item) const {
        switch (item.kind) {
            case Item::GROUP:
                return make<Container>();
            case Item::SHAPE:
            case Item::BOXES:
                return make<Shape>();
            case Item::TEXT:
                return make<TextField>(70, 18);
            default:
                return make<Image>();
        }
    }
    std::shared_ptr<DisplayObject> afresh(const Item& item, Pictures& pictures,
                                          std::map<const Item*, std::shared_ptr<DisplayObject>>& made) const {
        // Remembers which object was made for the item, so that masks can be joined afterwards.
        auto object = made[&item] = this->object(item);
        for (Setter set : SETTERS) (this->*set)(*object, item, pictures);
        // Children are added in the model's order, which decides what covers what.
        for (auto& child : item.children) static_cast<Container&>(*object).addChild(afresh(*child, pictures, made));
        return object;
    }
    std::shared_ptr<DisplayObject> afresh() const {
        Pictures pictures;
        std::map<const Item*, std::shared_ptr<DisplayObject>> made;
        auto tree = afresh(*root, pictures, made);
        // Masks need a second pass, because a mask may come later in the tree than the item it
        // covers. Items are never removed from the scene, so each has an object in the map by now.
        for (auto& item : all)
            if (item->mask) made[item.get()]->setMask(made[item->mask.get()]);
        return tree;
    }

    // Prefers the first items: they are groups, so that changes affect many objects.
    std::shared_ptr<Item> any() {
        int count = int(all.size());
        return all[std::size_t(below(below(3) ? count : std::min(count, GROUPS + 1)))];
    }
    // Walks up from the inner item. It is also true if both are the same item.
    static bool holds(const Item& outer, const Item* inner) {
        while (inner && inner != &outer) inner = inner->parent;
        return inner;
    }

    void insert(const std::shared_ptr<Item>& item, Item& parent) {
        // Taken out of the old list before the new place is drawn, since the parent may stay the
        // same and the place must count without the item. The reference passed in must therefore
        // not point into that list.
        if (item->parent) std::erase(item->parent->children, item);
        item->parent = &parent;
        int at = below(int(parent.children.size()) + 1);
        parent.children.insert(parent.children.begin() + at, item);
        // The same index is used for the display tree, so that both trees keep the same order.
        static_cast<Container&>(*parent.shown).addChildAt(item->shown, at);
    }

    // Items are only appended, so a number in the story means the same item to the end.
    std::string number(const std::shared_ptr<Item>& item) const {
        return std::to_string(std::ranges::find(all, item) - all.begin());
    }

    std::string add(Item::Kind kind) {
        // The search ends at some point, as the root is a group itself.
        auto parent = any();
        while (parent->kind != Item::GROUP) parent = any();
        auto added = std::make_shared<Item>();
        added->kind = kind;
        added->content = below(1000);
        // Items inside groups get smaller offsets, as those add up with the depth and could push
        // them out of view.
        added->place = {double(below(parent == root ? 100 : 40)), double(below(parent == root ? 60 : 30))};
        // These images share one bitmap, so different filters on it compete for what is kept.
        if (kind == Item::SLICED) added->filter = below(30);
        added->shown = object(*added);
        setContent(*added->shown, *added, pictures);
        setPlace(*added->shown, *added, pictures);
        setFilters(*added->shown, *added, pictures);
        insert(added, *parent);
        all.push_back(added);
        return number(added) + " of kind " + std::to_string(added->kind) + " in " + number(parent);
    }

    std::string change() {
        auto item = any();
        // Passes a value on to the shown object and returns words for the story. The item must
        // have its new value before this is called.
        auto set = [&](Setter setter, const char* words) {
            (this->*setter)(*item->shown, *item, pictures);
            return words + number(item);
        };
        // The root keeps its own properties. If it is picked, an item is added instead.
        switch (item == root ? 0 : below(16)) {
            case 0:
                // The limit of 60 keeps the work for each step bounded.
                return all.size() < 60 ? add(Item::Kind(below(Item::KINDS))) : "nothing";
            case 1:
                item->content = below(1000);
                return set(&Scene::setContent, "content of ");
            case 2:
                // Quarter units also put objects between two pixels.
                item->place = {below(300) / 4.0, below(160) / 4.0};
                return set(&Scene::setPlace, "place of ");
            case 3:
                // Gives 0.5 to 2.25 in steps of a quarter.
                item->scaleX = item->scaleY = 0.5 + below(8) / 4.0;
                return set(&Scene::setScale, "scale of ");
            case 4:
                item->scaleX = 0.5 + below(8) / 4.0;
                return set(&Scene::setScale, "uneven scale of ");
            case 5:
                // Three of four times the item is upright; otherwise it gets a multiple of 45
                // degrees.
                item->rotation = below(4) ? 0 : below(8) * 45;
                return set(&Scene::setRotation, "rotation of ");
            case 6:
                item->alpha = below(3) ? 1 : 0.5;
                return set(&Scene::setAlpha, "alpha of ");
            case 7:
                item->tint = below(2) ? 0xFFFFFF : color();
                return set(&Scene::setTint, "tint of ");
            case 8:
                item->visible = below(3);
                return set(&Scene::setVisible, "visibility of ");
            case 9:
                item->cached = below(2);
                return set(&Scene::setCached, "cached: ");
            case 10:
                item->filter = below(30);
                return set(&Scene::setFilters, "filters of ");
            case 11:
                item->scroll = {};
                if (below(2)) item->scroll = Rectangle{double(below(10)), 3, 30, 20};
                return set(&Scene::setScroll, "scroll rectangle of ");
            case 12: {
                auto mask = any();
                // The old mask is set free first, so it can be chosen again, even for the same
                // item.
                if (item->mask) item->mask->isMask = false;
                // A mask must be no group and not the item itself. Chains are ruled out as well:
                // it may neither have a mask nor serve another item, and the item may not be a
                // mask.
                bool fits = mask->kind != Item::GROUP && mask != item && !mask->mask && !mask->isMask && !item->isMask;
                item->mask = fits ? mask : nullptr;
                if (fits) mask->isMask = true;
                item->shown->setMask(fits ? mask->shown : nullptr);
                return "mask of " + number(item) + (fits ? ": " + number(mask) : ": none");
            }
            case 13: {
                auto parent = any();
                // An item can't be put into itself or into something it contains, or the tree
                // would become a loop.
                if (parent->kind != Item::GROUP || holds(*item, parent.get())) return "nothing";
                insert(item, *parent);
                return number(item) + " into " + number(parent);
            }
            case 14: {
                int index = below(BITMAPS);
                colors[index] = color();
                // A bitmap that nobody has used yet is painted with the new colour when it is
                // made. One in use is repainted in place, and the objects that show it have to
                // notice.
                if (pictures.contains(index)) paint(*pictures[index], index);
                return "bitmap " + std::to_string(index);
            }
            default: {
                double scale = 0.5 + below(6) / 4.0;
                // Draws the shown object into another bitmap at another scale. The model stays as
                // it is, so the window's picture must not change through this.
                make<Bitmap>(60, 60)->draw(*item->shown, {scale, 0, 0, scale, 0, 0});
                return number(item) + " drawn elsewhere";
            }
        }
    }

    std::minstd_rand random;
    std::uint32_t colors[BITMAPS];
    std::shared_ptr<Item> root = std::make_shared<Item>();
    std::vector<std::shared_ptr<Item>> all;
    Pictures pictures;
};

std::vector<std::uint32_t> shown(Point size) {
    std::vector<std::uint32_t> pixels;
    Painter::current()->renderer.read(Renderer::WINDOW, int(size.x), int(size.y), pixels);
    return pixels;
}

std::vector<std::uint32_t> drawn(DisplayObject& tree, Point size, double density) {
    Painter& painter = *Painter::current();
    // Put back after the extra drawing, so that the stage's next frame finds the painter's flag as
    // it was.
    bool again = painter.again;
    painter.collect(tree, {density, 0, 0, density, 0, 0}, int(size.x), int(size.y));
    painter.show(0);
    painter.again = again;
    return shown(size);
}

// Compares blue, green and red and leaves out the alpha. Per channel, a difference of 16 passes
// and one of 17 fails.
bool alike(std::uint32_t one, std::uint32_t other) {
    constexpr int ROUNDING = 16;
    auto close = [&](int shift) { return std::abs(int(one >> shift & 255) - int(other >> shift & 255)) <= ROUNDING; };
    return close(0) && close(8) && close(16);
}

}  // namespace

TEST_CASE("painter: after random changes, a tree looks like the same tree drawn anew") {
    constexpr unsigned TREES = 12;  // rare faults need hundreds
    constexpr int STEPS = 30;
    for (double density : {1.0, 1.5}) {
        Point size = SIZE * density;
        Display display(SIZE, density);
        for (unsigned seed = 1; seed <= TREES; ++seed) {
            Scene scene(seed);
            stage().removeChildren();
            stage().addChild(scene.root->shown);
            // Groups come first, so they take places 1 to 4 behind the root, where any() prefers
            // them.
            for (int i = 0; i < 40; ++i) scene.add(i < GROUPS ? Item::GROUP : Item::Kind(scene.below(Item::KINDS)));
            // Mixes the tree well before the first comparison.
            for (int i = 0; i < 80; ++i) scene.change();
            std::string story = "Tree " + std::to_string(seed);
            for (int step = 0; step < STEPS; ++step) {
                // One or two changes for each step.
                for (int i = scene.below(2); i >= 0; --i) story += ", " + scene.change();
                // Happens in about one of 200 steps, so that kept pictures are also rebuilt in the
                // middle of a course.
                if (!scene.below(200)) {
                    display.window.loseContext();
                    story += ", context lost";
                }
                // The time varies from 60 to 200, so that some changes meet a tree that has just
                // moved and others one that has been at rest for a while.
                display.pass(20 * (3 + scene.below(8)));
                story += ";";
                INFO(story);
                const auto kept = shown(size);  // read before the new tree is drawn in the same window
                // Stops at the first difference, since later steps would most likely repeat it and
                // lengthen the story.
                REQUIRE(std::ranges::equal(kept, drawn(*scene.afresh(), size, density), alike));
            }
        }
    }
}
