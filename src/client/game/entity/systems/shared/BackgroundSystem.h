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

// The sky of a place: a nebula that never moves, and layers of stars, a planet with moons, asteroids and fog. It is
// built from a seed that the server has sent. The same seed must always give the same sky, so the order of the random
// numbers must not change.
class BackgroundSystem : public System {
public:
    BackgroundSystem();
    ~BackgroundSystem() override;
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void removeFromGame(Game& game) override;
    void update(double seconds) override;

    // Also creates the scene (SceneModel). With `useBattleData`, the battle's own size and sky apply, if it has them.
    void buildBackground(const BattleModel& battle, bool useBattleData = false);
    Signal<> ready;  // the nebula is loaded, so the place can be shown

private:
    struct Look;
    enum Format { PNG, JPG };
    void setSheets(const char* record, const std::string& sheets, Format format = PNG);
    void tileLayers();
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
