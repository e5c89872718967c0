#pragma once
#include <map>

#include "game/entity/systems/shared/BackgroundLayer.h"
#include "orv/Game.h"

class AssetModel;
class BattleModel;
class Image;
class QuadrantSignal;
class Random;
class SceneModel;
class SectorModel;
class WorldDisplay;
struct Rectangle;

// The sky of a place: a nebula at rest, and layers of stars, a planet with its moons, asteroids and fog, built from the
// seed that the server gave the place. The same seed and screen give the same sky, so the order of all draws stands.
class BackgroundSystem : public System {
public:
    BackgroundSystem();
    ~BackgroundSystem() override;
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void removeFromGame(Game& game) override;
    void update(double seconds) override;

    // Also makes the scene. A battle may have a sky of its own.
    void buildBackground(const BattleModel& battle, bool useBattleData = false);
    Signal<> ready;  // the nebula is there: the player may look

private:
    struct Look;
    void setSheets(const char* record, const std::string& sheets, bool jpg = false);
    void addPlanet(const Look& look, Random& random);
    void addAsteroids(int count, Random& random);
    std::shared_ptr<Entity> show(const BackgroundItem& item);
    void onView(const Rectangle& visible);
    void fitNebula();

    AssetModel* _assetModel = nullptr;
    QuadrantSignal* _quadrantSignal = nullptr;
    SceneModel* _sceneModel = nullptr;
    SectorModel* _sectorModel = nullptr;
    WorldDisplay* _display = nullptr;
    Game* _game = nullptr;
    std::vector<BackgroundLayer> _layers;
    std::map<std::string, std::shared_ptr<Entity>> _shown;
    std::shared_ptr<Image> _nebula;
};
