/*
 * Declares the making and the removal of an entity's parts as pure virtual calls, so code can work
 * with whatever implementation it is handed. The create calls take the parent entity by reference,
 * so a parent has to exist before its parts.
 */
#pragma once
#include <memory>
#include <string>

class BuildingVO;
class Entity;
using EntityPtr = std::shared_ptr<Entity>;

// Makes the parts that an entity has while it is seen. Some have nothing to show: none then.
class IVCFactory {
public:
    // Lets an implementation be deleted through a pointer to this class.
    virtual ~IVCFactory() = default;

    virtual EntityPtr createBuildingAnimation(const BuildingVO& building, Entity& parent) = 0;
    virtual EntityPtr createBuildingConstruction(const BuildingVO& building, Entity& parent) = 0;
    virtual EntityPtr createDebuffTray(Entity& parent) = 0;
    virtual EntityPtr createHealthBar(Entity& parent) = 0;
    virtual EntityPtr createIsoSquare(Entity& parent, const std::string& type) = 0;
    virtual EntityPtr createName(Entity& parent, const std::string& text) = 0;
    virtual EntityPtr createBuildingShield(const BuildingVO& building, Entity& parent) = 0;
    virtual EntityPtr createShield(Entity& parent) = 0;
    virtual EntityPtr createStateBar(Entity& parent) = 0;
    virtual EntityPtr createTurret(const BuildingVO& building, Entity& parent) = 0;
    virtual EntityPtr createStarbaseShield(Entity& parent) = 0;
    virtual EntityPtr createDepotCannisters(const BuildingVO& building, Entity& parent) = 0;
    // Takes the part itself, not its parent.
    virtual void destroyComponent(Entity& component) = 0;
};
