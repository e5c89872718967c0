/*
 * Plans the whole sky of a place in advance, then creates entities only for the part in view.
 * buildBackground() picks a look, fills the layers with items and registers the sprite sheets;
 * onView() later turns items into entities and drops those out of view. The nebula is separate:
 * update() waits for the scene and the picture, adds one image and dispatches ready. The layers
 * must be built before a view arrives, because tileLayers() accesses them by index.
 */
#include "game/entity/systems/shared/BackgroundSystem.h"

#include <algorithm>

#include "Application.h"
#include "Place.h"
#include "enum/CategoryEnum.h"
#include "enum/FactionEnum.h"
#include "enum/TypeEnum.h"
#include "event/signal/QuadrantSignal.h"
#include "game/entity/WorldDisplay.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/systems/shared/GridSystem.h"
#include "model/asset/AssetModel.h"
#include "model/battle/BattleModel.h"
#include "model/sector/SceneModel.h"
#include "model/sector/SectorModel.h"
#include "platform/Container.h"
#include "platform/DeviceMetrics.h"
#include "platform/Image.h"
#include "platform/Stage.h"
#include "util/Random.h"

namespace {

constexpr const char* NEBULA = TypeEnum::BACKGROUND;
constexpr const char* ELEMENTS = TypeEnum::BACKGROUND_ELEMENTS;
constexpr const char* FOG_STARS = TypeEnum::BACKGROUND_FOG_STARS;

// Any other faction, also an empty one, gets the last folder.
std::string folderOf(std::string_view faction) {
    if (faction == FactionEnum::CASTOVAR) return "bg/CAS/";
    if (faction == FactionEnum::VUR) return "bg/VUR/";
    return faction == FactionEnum::ZAVOVOVUDIV ? "bg/SOV/" : "bg/ROZ/";
}

}  // namespace

// The sky of a battle or sector. -1 means that the seed decides; only battles with a sky of their own set these values.
struct BackgroundSystem::Look {
    std::string folder;
    int seed = 0;
    int nebula = -1;
    int planet = -1;
    int moons = -1;
    int asteroids = -1;
};

BackgroundSystem::BackgroundSystem() = default;
BackgroundSystem::~BackgroundSystem() = default;

void BackgroundSystem::inject(Context& context) {
    context.fill(_assetModel, _display, _quadrantSignal, _sceneModel, _sectorModel);
}

void BackgroundSystem::addToGame(Game& game) {
    _game = &game;
    _quadrantSignal->add(on<&BackgroundSystem::onView>(this));
    stage().resize.add(on<&BackgroundSystem::fitNebula>(this));
}

void BackgroundSystem::removeFromGame(Game&) {
    _quadrantSignal->remove(on<&BackgroundSystem::onView>(this));
    stage().resize.remove(on<&BackgroundSystem::fitNebula>(this));
    _sceneModel->cleanup();
    // Empty sheets remove the record and its pictures. The records of the nebula and the fog stay,
    // so the next place can use them again if its sheets are the same.
    setSheets(ELEMENTS, "");
    if (_nebula) _nebula->removeFromParent();
}

// The size comes from the sector, else from the battle if both its sizes are positive, else it
// stays 5000 by 5000.
void BackgroundSystem::buildBackground(const BattleModel& battle, bool useBattleData) {
    double width = 5000, height = 5000;
    if (isInSector()) {
        width = _sectorModel->width();
        height = _sectorModel->height();
    } else if (useBattleData && battle.mapSizeX > 0 && battle.mapSizeY > 0) {
        width = battle.mapSizeX;
        height = battle.mapSizeY / 2.0;
    }
    // Limit the server's values: the sky is built piece by piece, which would take forever if they were huge.
    constexpr double WIDEST = 100'000;
    constexpr int MOST = 100;
    width = std::clamp(width, 1.0, WIDEST);
    height = std::clamp(height, 1.0, WIDEST);
    Look look{.folder = folderOf(_sectorModel->sectorFaction()), .seed = _sectorModel->appearanceSeed()};
    if (useBattleData && !battle.galacticName.empty())
        look = {"bg/" + battle.galacticName + "/",
                battle.appearanceSeed,
                battle.backgroundId,
                battle.planetId,
                std::min(battle.moonQuantity, MOST),
                std::min(battle.asteroidQuantity, MOST)};

    Random random(look.seed);
    // Here and below, a value that the battle has set draws no number, so the later draws get
    // other numbers from the same seed. The upper limit is exclusive, hence the + 1.
    if (look.nebula < 0) look.nebula = random.nextMinMax(1, _sectorModel->numBackgroundSprites() + 1);
    _layers.clear();
    // Each layer's index must equal its place in the vector, as the layer constants are used to
    // access it.
    for (std::size_t i = 0; i < BackgroundLayer::speeds().size(); ++i) _layers.emplace_back(int(i), width, height);
    setSheets(NEBULA, look.folder + "BG" + std::to_string(look.nebula), JPG);
    setSheets(FOG_STARS, look.folder + "StarfieldFog");
    tileLayers();

    std::string sheets;
    constexpr int MAX_PLANETS = 2;  // exclusive
    constexpr double OFTEN = 0.92;
    bool planet = look.planet < 0 ? random.nextMinMax(0, MAX_PLANETS) : look.planet;
    // The second number is drawn only if the planet is still false. Drawing it in every case would
    // shift all later numbers and change existing skies.
    if (planet || random.nextNumber() < OFTEN) {
        if (look.planet < 0) look.planet = random.nextMinMax(1, _sectorModel->numPlanetSprites() + 1);
        sheets = look.folder + "Planet" + std::to_string(look.planet);
        addPlanet(look, random);
    }
    // Gives 1 to 16.
    if (look.asteroids < 0) look.asteroids = random.nextMinMax(1, 17);
    if (application->GPU_ENABLED && look.asteroids > 0) {
        // The sheets form one list with commas, and the asteroids may be its first entry if there
        // is no planet.
        sheets += (sheets.empty() ? "" : ",") + look.folder + "Asteroids";
        addAsteroids(look.asteroids, random);
    }
    // Items only hold the record's name, so it is enough to register the sheets after them; show()
    // needs the record when it creates the first entity.
    setSheets(ELEMENTS, sheets);
    _sceneModel->buildScene(width, height);
}

// Covers the sky with stars and fog. Called whenever the view changes, as the window may have moved to a larger screen:
// then only the missing tiles are added.
void BackgroundSystem::tileLayers() {
    // Only the part beyond the maximum counts, since the layers already cover that much. With a
    // maximum of 1920, a stage of 2200 gives 280, and a smaller stage gives 0.
    const Point growth{std::max(0.0, stage().width() - DeviceMetrics::MAX_WIDTH_PIXELS),
                       std::max(0.0, stage().height() - DeviceMetrics::MAX_HEIGHT_PIXELS)};
    if (application->GPU_ENABLED) _layers[BackgroundLayer::STAR_LAYER].tile(FOG_STARS, "StarBG", 2048, 1048, growth);
    _layers[BackgroundLayer::STAR_LAYER2].tile(FOG_STARS, "StarFG", 1024, 1024, growth);
    _layers[BackgroundLayer::FOG_LAYER].tile(FOG_STARS, "Fog", 1024, 1024, growth);
}

void BackgroundSystem::addPlanet(const Look& look, Random& random) {
    constexpr double SIZE = 1024, MOON = 256, MARGIN = 0.13;
    BackgroundLayer& layer = _layers[BackgroundLayer::PLANET_LAYER_1];
    // Gives 1.00 to 1.34.
    const double scale = 1 + random.nextMinMax(0, 35) / 100.0;
    // For a layer 2000 wide, this gives -300 up to just below 1400, so the planet may be cut off
    // at the left or upper edge.
    auto somewhere = [&](double size) { return random.nextMinMax(int(0 - size * 0.15), int(size - size * 0.3)); };
    // x and y are drawn in statements of their own, because C++ doesn't fix the order in which the
    // arguments of a call are evaluated.
    const double x = somewhere(layer.width());
    const double y = somewhere(layer.height());
    const BackgroundItem& planet = layer.add(ELEMENTS, "Planet" + std::to_string(look.planet), SIZE, SIZE, x, y, scale);

    constexpr int MAX_MOONS = 3;  // exclusive
    int moons = look.moons < 0 ? random.nextMinMax(0, MAX_MOONS) : look.moons;
    for (int i = 0; i < moons; ++i) {
        // Moons take layers 3, 4 and 5 in turn, and the fourth is in layer 3 again. None shares
        // the planet's layer, so each shifts against it when the view moves.
        BackgroundLayer& near = _layers[std::size_t(BackgroundLayer::MOON_LAYER_1 + i % 3)];
        const double farther = 1 - near.parallaxSpeed();
        // Picks a place over the planet, without 13% at each side, and divides it to make up for
        // the moon layer's own movement. For a planet at 100 with a width of 1024 and a moon in
        // layer 3, the range is 233.12 / 0.975 to 990.88 / 0.975, so 239 up to just below 1016.
        auto before = [&](double at, double size) {
            return random.nextMinMax(int((at + size * MARGIN) / farther), int((at + size - size * MARGIN) / farther));
        };
        const std::string label = "Moon" + std::to_string(random.nextMinMax(1, 3));
        // Drawn before the call, so that x surely comes before y in the random sequence.
        const double moonX = before(planet.x, planet.width);
        near.add(ELEMENTS, label, MOON, MOON, moonX, before(planet.y, planet.height));
    }
}

void BackgroundSystem::addAsteroids(int count, Random& random) {
    BackgroundLayer& front = _layers[BackgroundLayer::ASTEROID_LAYER_2];
    BackgroundLayer& back = _layers[BackgroundLayer::ASTEROID_LAYER_1];
    // For a size of 4000, this gives -800 up to just below 3200.
    auto somewhere = [&](double size) { return random.nextMinMax(int(0 - size * 0.2), int(size - size * 0.2)); };
    for (int i = 0; i < count; ++i) {
        const double x = somewhere(front.width());
        const double y = somewhere(front.height());
        front.add(ELEMENTS, "AsteroidFG", 2048, 1024, x, y);
        // The number is drawn for each asteroid, whether or not it gets a companion. The
        // companion's place is reduced by its layer's speed: with 0.13, an x of 1000 becomes 870.
        if (random.nextNumber() < 0.7)
            back.add(ELEMENTS, "AsteroidBG", 2048, 1024, x - x * back.parallaxSpeed(), y - y * back.parallaxSpeed());
    }
}

// Sets the sprite sheets of a background asset. If the last place had the same ones, their loaded pictures are kept.
void BackgroundSystem::setSheets(const char* record, const std::string& sheets, Format format) {
    auto asset = _assetModel->getEntityData(record);
    // Only the list of sheets is compared, not the format.
    if (asset && asset->spriteSheetsString == sheets) return;
    if (asset) {
        // The record and the sprite pack go together, as both belong to the old sheets.
        _assetModel->removeGameAssetData(record);
        _assetModel->removeSpritePack(record);
    }
    if (sheets.empty()) return;
    _assetModel->addGameAssetData(PrototypeVO(Value::Map{{"key", record},
                                                         {"spriteName", record},
                                                         {"spriteSheets", sheets},
                                                         {"jpg", format == JPG},
                                                         {"usedBy", AssetVO::SKY}}));
}

void BackgroundSystem::update(double) {
    // Once the nebula exists there is nothing left to do here, so ready is dispatched only once.
    if (_nebula || !_sceneModel->ready()) return;
    auto pack = _assetModel->getSpritePack(NEBULA, true, LoadPriority::IMMEDIATE);
    if (!pack || !pack->ready()) return;
    _nebula = make<Image>(pack->getFrame("BG", 0));
    _nebula->setBlendMode(BlendMode::NONE);
    // Fitted before it is added, so it is never shown in its original size. Index 0 puts it behind
    // the other children of the sky.
    fitNebula();
    _display->sky()->addChildAt(_nebula, 0);
    ready.dispatch();
}

// Makes the nebula cover the whole screen, even if the window has moved to a larger one or the world shakes.
void BackgroundSystem::fitNebula() {
    // A width of 0 would also be a divisor below.
    if (!_nebula || _nebula->width() == 0) return;  // its picture may be missing
    const double width = std::max<double>(DeviceMetrics::MAX_WIDTH_PIXELS, stage().width());
    const double height = std::max<double>(DeviceMetrics::MAX_HEIGHT_PIXELS, stage().height());
    // Back to the natural size first; otherwise the new factor would be computed from a picture
    // that is already enlarged.
    _nebula->setScale(1);
    constexpr double MARGINS = 2 * WorldDisplay::MOST_SHAKE;
    // The larger ratio wins, so both directions are covered. A picture of 2048 by 1536 that must
    // fill 2560 by 1440 is scaled by 1.25.
    _nebula->setScale(std::max({1.0, (width + MARGINS) / _nebula->width(), (height + MARGINS) / _nebula->height()}));
    // The size is now the enlarged one, so the surplus is spread evenly and the position is zero
    // or negative.
    _nebula->move((width - _nebula->width()) / 2, (height - _nebula->height()) / 2);
}

// Creates the items of the sky that are in view, and removes the others. The sky isn't zoomed: if the world is
// enlarged, more of the sky is visible than of the world.
void BackgroundSystem::onView(const Rectangle& visible) {
    // Must come before the search below, or the new tiles would be missing until the next change
    // of the view.
    tileLayers();
    // One cell more than the screen, because the view can move within its cells without a new
    // signal from GridSystem.
    const double width = std::max(visible.width, DeviceMetrics::WIDTH_PIXELS() + GridSystem::CELL_SIZE);
    const double height = std::max(visible.height, DeviceMetrics::HEIGHT_PIXELS() + GridSystem::CELL_SIZE);
    const double x = std::max(0.0, visible.x), y = std::max(0.0, visible.y);  // as RenderSystem places the layers
    std::map<std::string, std::shared_ptr<Entity>> seen;
    for (const BackgroundLayer& layer : _layers)
        for (const BackgroundItem* item : layer.getItemsByRect(x, y, width, height)) {
            auto known = _shown.find(item->id);
            // An item that stays in view keeps its entity, so its animation isn't loaded anew.
            seen[item->id] = known == _shown.end() ? show(*item) : known->second;
        }
    // The old map still owns the entities while they are removed, so it is replaced only
    // afterwards.
    for (auto& [id, entity] : _shown)
        if (!seen.contains(id)) _game->removeEntity(*entity);
    _shown = std::move(seen);
}

std::shared_ptr<Entity> BackgroundSystem::show(const BackgroundItem& item) {
    auto entity = make<Entity>();
    entity->id = item.id;
    auto detail = make<Detail>();
    detail->init(CategoryEnum::BACKGROUND, _assetModel->getEntityData(item.type));
    auto position = make<Position>();
    position->init(item.x, item.y, 0, item.layer);
    auto animation = make<Animation>();
    animation->init(item.type, item.label);
    // The entity gets no Grid component, so GridSystem doesn't switch its visibility; it exists
    // only while it is in view.
    animation->visible = true;
    animation->allowTransform = true;
    animation->scaleX = animation->scaleY = item.scale;
    entity->add(detail).add(position).add(animation);
    _game->addEntity(entity);
    return entity;
}
