/*
 * Runs scenes of the game inside the gallery, with buttons for the place and the people. A press
 * changes the chosen indices and enters the scene anew; each frame then advances the scene by one
 * step. If footprints are switched on, the frame also rebuilds the marks from the game's current
 * entities. The marks hang in the game's own display rather than in World, so World has to place
 * them there and remove them itself.
 */
#include <array>

#include "enum/FactionEnum.h"
#include "gallery/Kit.h"
#include "gallery/Pages.h"
#include "gallery/Scenes.h"
#include "game/entity/BattleUtils.h"
#include "game/entity/WorldDisplay.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/components/starbase/Platform.h"
#include "model/sector/SceneModel.h"
#include "model/starbase/StarbaseGrid.h"
#include "orv/Game.h"
#include "platform/Stage.h"

using namespace kit;

namespace {

// Side of the square texture in pixels. The footprint matrices divide by it, so texture and marks
// must use the same value.
constexpr int SIZE = 256;

// A square with a white edge.
std::shared_ptr<Texture> square() {
    constexpr int EDGE = 1;
    constexpr std::uint32_t WHITE = 0xFFFFFFFF;
    Bitmap::Pixels pixels{SIZE, SIZE, std::vector<std::uint32_t>(SIZE * SIZE, WHITE)};
    // Clears 254 pixels in each row but the first and the last, which leaves a white line all
    // round. Being white, it takes on whatever tint an image gives it.
    for (int y = EDGE; y < SIZE - EDGE; ++y) std::fill_n(pixels.data.begin() + y * SIZE + EDGE, SIZE - 2 * EDGE, 0);
    return make<Texture>(make<Bitmap>(std::move(pixels)));
}

// Marks the cells that buildings occupy, and the places of guns and engines on ships. This shows art that is misplaced.
class Marks : public Container {
public:
    void show(const Game& game) {
        // Starts from nothing each time, so marks of entities that have moved or vanished do not
        // linger.
        removeChildren();
        for (auto& entity : game.allEntities()) mark(*entity);
    }

private:
    void mark(const Entity& entity) {
        constexpr std::uint32_t BUILDING = 0xFFE060, PLATFORM = 0x40FF90, POINT = 0xFF40C0;
        auto building = entity.get<Building>();
        auto platform = entity.get<Platform>();
        // Buildings and platforms are marked by their footprint and nothing else; the return below
        // keeps them from the attach points.
        if (building || platform) {
            const BuildingVO& record = building ? *building->buildingVO : *platform->buildingVO;
            const double x = record.baseX, y = record.baseY;
            // Three corners are enough, since a rectangle on the grid becomes a parallelogram on
            // the screen.
            const Point corner = StarbaseGrid::convertGridToIso({x, y});
            const Point right = StarbaseGrid::convertGridToIso({x + record.sizeX(), y});
            const Point left = StarbaseGrid::convertGridToIso({x, y + record.sizeY()});
            // Maps the texture onto the footprint: (256, 0) must land on the right corner and (0,
            // 256) on the left one, so each edge is divided by 256. If the right corner lies (128,
            // 64) away, the first two values are 0.5 and 0.25.
            add(_square, building ? BUILDING : PLATFORM,
                {(right.x - corner.x) / SIZE, (right.y - corner.y) / SIZE, (left.x - corner.x) / SIZE,
                 (left.y - corner.y) / SIZE, corner.x, corner.y});
            return;
        }
        auto detail = entity.get<Detail>();
        // Shown is tested first, so the detail is read only for entities that have it.
        if (!entity.has<Shown>() || !detail->prototypeVO) return;
        for (const Value& name : detail->prototypeVO->getUnsafeValue("attachPoints").list()) {
            const Point point = BattleUtils::instance().getAttachPointLocation(entity, name.text());
            // The dot is 4 by 4, so moving it back by 2 puts its middle on the point.
            add(_dot, POINT, {1, 0, 0, 1, point.x - 2, point.y - 2});
        }
    }
    void add(const std::shared_ptr<Texture>& texture, std::uint32_t color, const Matrix& matrix) {
        auto image = addChild(make<Image>(texture));
        image->setTint(color);
        image->setMatrix(matrix);
    }

    // Both textures are made once and shared by all images, which come and go with each call of
    // show().
    std::shared_ptr<Texture> _square = square();
    std::shared_ptr<Texture> _dot = make<Texture>(make<Bitmap>(4, 4, 0xFFFFFF, 1));
};

// The scenes beneath all windows, as wide as the stage. They can be scrolled, zoomed and clicked as in the game.
class World : public Container {
public:
    explicit World(Context& context) : _context(context), _scenes(context) {
        auto panel = addChild(make<Panel>("THE WORLD", 800, 78), 0, -30);
        double x = 14;
        // Places buttons from left to right by moving x on: 100 for the button and 8 for the gap.
        // They all report to press(), which tells them apart by identity.
        auto add = [&](const char* label, Button::Kind kind = Button::BLUE) {
            auto button = panel->addChild(make<Button>(label, 100, 30, kind), x, 36);
            button->onPress.add(on<&World::press>(this));
            x += 108;
            return button;
        };
        for (std::size_t i = 0; i < _places.size(); ++i) _places[i] = add(PLACES[i]);
        x += 15;
        for (std::size_t i = 0; i < _peoples.size(); ++i) _peoples[i] = add(FactionEnum::getFactionShort(PEOPLES[i]));
        x += 15;
        _switch = add("FOOTPRINTS", Button::GOLD);
        stage().frame.add(on<&World::onFrame>(this));
        // Must come after the buttons, because enter() selects among all six of them.
        enter();
    }
    // The marks are no child of World and would otherwise stay behind in the game's display.
    ~World() override { _marks->removeFromParent(); }

private:
    static constexpr std::array PLACES{"STARBASE", "SECTOR", "BATTLE"};
    static constexpr std::array PEOPLES{FactionEnum::VUR, FactionEnum::ZAVOVOVUDIV, FactionEnum::ZIRIRAZA};

    void press(Button& button) {
        if (&button == _switch.get()) {
            _marked = !_marked;
            // Returns early, so switching the marks does not restart the scene. Any other button
            // does, even one that is already selected.
            return _switch->setSelected(_marked);
        }
        // One index serves both lists, so they need the same length. Only the list that contains
        // the button changes; the other choice is kept.
        for (std::size_t i = 0; i < PLACES.size(); ++i) {
            if (_places[i].get() == &button) _place = i;
            if (_peoples[i].get() == &button) _people = i;
        }
        enter();
    }

    void enter() {
        for (std::size_t i = 0; i < PLACES.size(); ++i) {
            _places[i]->setSelected(i == _place);
            _peoples[i]->setSelected(i == _people);
        }
        // The numbers follow the order of PLACES; a change there needs one here too.
        if (_place == 0) _scenes.enterStarbase(PEOPLES[_people]);
        if (_place == 1) _scenes.enterSector(PEOPLES[_people], 100);
        if (_place == 2) _scenes.enterBattle(PEOPLES[_people], 36);
    }

    void onFrame() {
        // The scene moves first, so the marks are taken from the positions of this very frame.
        _scenes.step(1 / Stage::FRAME_RATE);
        // Set before the early return, as otherwise the last marks would stay visible after
        // switching them off.
        _marks->setVisible(_marked);
        if (!_marked) return;
        _context.get<WorldDisplay>().game()->addChild(_marks);
        const Rectangle& view = _context.get<SceneModel>().viewArea();
        // Entities are placed in the scene's coordinates. With the view at x = 300, an entity at
        // 320 has to be marked at 20.
        _marks->move(-view.x, -view.y);
        _marks->show(_context.get<Game>());
    }

    Context& _context;
    Scenes _scenes;
    std::array<std::shared_ptr<Button>, 3> _places;
    std::array<std::shared_ptr<Button>, 3> _peoples;
    std::shared_ptr<Button> _switch;
    std::shared_ptr<Marks> _marks = make<Marks>();
    std::size_t _place = 0;
    std::size_t _people = 0;
    bool _marked = false;
};

}  // namespace

std::shared_ptr<Container> worldPage() {
    return gamePage([](Container& page, Context& context) { page.addChild(make<World>(context)); });
}
