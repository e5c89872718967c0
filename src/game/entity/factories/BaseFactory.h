#pragma once
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "orv/Game.h"

class AssetModel;
class Bitmap;
class PrototypeModel;
class SoundController;
struct Point;
using EntityPtr = std::shared_ptr<Entity>;

// What the factories share, in which all things of the world are put together.
class BaseFactory : public Injectable {
public:
    void inject(Context& context) override;
    void destroyEntity(Entity& entity);  // takes all that belongs to it out of the world

protected:
    // How it is drawn: createAnimation(*entity, {.label = "HealthBar", .offsetY = 40});
    struct Look {
        std::string type = {};   // of the sprite pack; empty: the entity's own
        std::string label = {};  // of the frames; empty: the entity's own
        bool center = false;
        double offsetX = 0;
        double offsetY = 0;
        double scaleX = 1;
        double scaleY = 1;
        bool transform = false;  // it turns and scales
        std::uint32_t color = 0;
        BlendMode blend{};
        double alpha = 1;
        bool playing = true;   // through its frames
        bool visible = false;  // else the grid, or whoever made it, shows it
    };

    // An entity is in the world once addEntity has put it there. Without an id it gets one of its own.
    EntityPtr createEntity(const std::string& id, const char* category, const std::string& asset,
                           PrototypePtr prototype = nullptr, const std::string& ownerID = "") const;
    static Position& createPosition(Entity& entity, double x, double y, int layer, double rotation = 0);
    static Animation& createAnimation(Entity& entity, const Look& look);
    void addEntity(const EntityPtr& entity) const { _game->addEntity(entity); }

    // A child that follows its parent, on a layer of its own. It is in the world already.
    EntityPtr createFollower(Entity& parent, const char* category, const std::string& asset, int layer,
                             const Look& look) const;
    // A child that lies inside its parent's picture, at a place and a height there; index -1: on top.
    EntityPtr createPart(Entity& parent, const std::string& asset, const Look& look, double x, double y,
                         int index = -1) const;

    // A picture that is stretched between two places.
    EntityPtr createLine(const std::string& id, Point from, Point to, int layer,
                         const std::shared_ptr<Bitmap>& picture) const;

    void playSound(const AssetVO* asset) const;
    static std::uint32_t colorIn(const IPrototype& weapon, const char* field);  // "FF8800"; 0 without one
    static int shipLayer(std::string_view faction);  // the ships of a people are drawn together

    AssetModel* _assetModel = nullptr;
    Game* _game = nullptr;
    PrototypeModel* _prototypeModel = nullptr;
    SoundController* _soundController = nullptr;
};
