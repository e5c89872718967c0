#pragma once
#include "enum/LayerEnum.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "orv/Game.h"

class AssetModel;
class Bitmap;
class PrototypeModel;
class SoundController;
using EntityPtr = std::shared_ptr<Entity>;

// The common part of the factories, which create the entities of the world.
class BaseFactory : public Injectable {
public:
    void inject(Context& context) override;
    void destroyEntity(Entity& entity);  // removes the entity and its parts from the world

protected:
    // How an entity is drawn, for example:
    //
    //     createAnimation(*entity, {.label = "HealthBar", .offsetY = 40});
    struct Look {
        std::string type = {};   // sprite pack; if empty, that of the entity's asset
        std::string label = {};  // frames in the pack; if empty, those of the asset
        bool center = false;
        double offsetX = 0;
        double offsetY = 0;
        double scaleX = 1;
        double scaleY = 1;
        bool transform = false;  // rotates and scales the picture
        std::uint32_t color = 0;
        BlendMode blend{};
        double alpha = 1;
        bool playing = true;   // repeats its frames
        bool visible = false;  // if false, GridSystem or the caller makes it visible
    };

    // Creates an entity, which the caller must add with addEntity(). If `id` is empty, the entity gets a unique one.
    // Nothing is drawn if `asset` has no record in pack/tables/assets.txt. Add new names to needed.txt there, too: then
    // `./test` reports a missing record.
    EntityPtr createEntity(const std::string& id, const char* category, const std::string& asset,
                           PrototypePtr prototype = nullptr, const std::string& ownerID = "") const;
    static Position& createPosition(Entity& entity, Point place, LayerEnum layer, double rotation = 0);
    static Animation& createAnimation(Entity& entity, const Look& look);
    void addEntity(const EntityPtr& entity) const { _game->addEntity(entity); }

    // Creates a child that moves with its parent, on a layer of its own, and adds it to the world.
    EntityPtr createFollower(Entity& parent, const char* category, const std::string& asset, LayerEnum layer,
                             const Look& look) const;
    // Creates a child within its parent's picture, and adds it to the world. `index` is its drawing order there; -1 for
    // on top.
    EntityPtr createPart(Entity& parent, const std::string& asset, const Look& look, double x, double y,
                         int index = -1) const;

    // Stretches a picture between two places, and adds it to the world.
    EntityPtr createLine(const std::string& id, Point from, Point to, LayerEnum layer,
                         const std::shared_ptr<Bitmap>& picture) const;

    void playSound(const AssetVO* asset) const;
    static std::uint32_t colorIn(const IPrototype& weapon, const char* field);  // reads "FF8800"; 0 for none
    static LayerEnum shipLayer(std::string_view faction);                       // each faction's ships have a layer

    AssetModel* _assetModel = nullptr;
    Game* _game = nullptr;
    PrototypeModel* _prototypeModel = nullptr;
    SoundController* _soundController = nullptr;
};
