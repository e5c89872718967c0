/*
 * Builds the entity of a ship in a battle from its battle record. The hull's prototype supplies
 * the picture and the layer, while the record supplies place, health, target and owner. Modules
 * are fitted after the components are in place, because they are written into some of them, and
 * the ship joins the game only when it is complete.
 */
#include "game/entity/factories/ShipFactory.h"

#include "base/Log.h"
#include "enum/CategoryEnum.h"
#include "enum/EntityMoveEnum.h"
#include "enum/TypeEnum.h"
#include "game/entity/BattleUtils.h"
#include "game/entity/components/battle/Health.h"
#include "game/entity/components/battle/Shield.h"
#include "game/entity/components/battle/Ship.h"
#include "game/entity/components/shared/Attack.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/components/shared/VCList.h"
#include "model/battle/BattleModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "service/server/incoming/data/BattleRecords.h"

namespace {

const Logger theLog("ShipFactory");

// The weapon's name wins over the active defense, and both win over the plain module name. The
// result refers to a string inside the module, so it is valid only as long as the module is.
const std::string& prototypeOf(const ModuleData& module) {
    if (!module.weaponPrototype.empty()) return module.weaponPrototype;
    return module.activeDefensePrototype.empty() ? module.modulePrototype : module.activeDefensePrototype;
}

}  // namespace

void ShipFactory::inject(Context& context) {
    BaseFactory::inject(context);
    context.fill(_battleModel);
}

EntityPtr ShipFactory::createShip(const BattleEntityData& data) {
    auto hull = _prototypeModel->getShipPrototype(data.shipPrototype);
    if (!hull) {
        theLog.warn("The ship {} has an unknown hull: {}", data.id, data.shipPrototype);
        return nullptr;
    }
    auto ship = createEntity(data.id, CategoryEnum::SHIP, hull->asset(), hull, data.ownerId);
    createPosition(*ship, data.location, shipLayer(hull->getUnsafeValue("faction").text()), data.rotation);
    createAnimation(*ship, {.label = ship->get<Detail>()->spriteName() + "_" +
                                     std::to_string(BattleUtils::headingFrame(data.rotation)),
                            .center = true});
    constexpr double SMOKES = 0.2;
    auto health = make<Health>();
    health->init(data.currentHealth, data.maxHealth, _battleModel->getBattleEntity(data.id), SMOKES);
    auto attack = make<Attack>();
    // Without a target, targetID keeps its default, so the NO_TARGET marker never gets into the
    // component.
    if (data.selectedTargetId != BattleEntityData::NO_TARGET) attack->targetID = data.selectedTargetId;
    auto parts = make<VCList>();
    parts->init({TypeEnum::HEALTH_BAR});
    ship->add(make<Move>(EntityMoveEnum::LERPING))
        .add(health)
        .add(attack)
        .add(parts)
        .add(make<Modules>())
        .add(make<Ship>())
        .add(make<Grid>())
        .add(make<Interactable>());
    // A ship gets one of the two marks or neither: another player's ship of the user's own battle
    // faction is neither Owned nor Enemy.
    if (data.ownerId == currentUser().id)
        ship->add(make<Owned>());
    else if (data.factionPrototype != currentUser().battleFaction)
        ship->add(make<Enemy>());
    // Has to follow the adding of Modules and VCList, which addModule uses without checking that
    // they exist.
    for (const auto& module : data.modules) addModule(*ship, data, *module);
    addEntity(ship);
    return ship;
}

void ShipFactory::addModule(Entity& ship, const BattleEntityData& data, const ModuleData& module) {
    const bool passive = module.weaponPrototype.empty() && module.activeDefensePrototype.empty();
    auto prototype = _prototypeModel->getWeaponPrototype(prototypeOf(module));
    // A module without a known prototype is skipped, and the ship is still created.
    if (!prototype) return;
    auto& modules = *ship.get<Modules>();
    modules.byAttachPoint[module.attachPointPrototype] = {module.moduleIdx, prototype};
    modules.bySlot[module.slotPrototype] = prototype;
    if (!passive && prototype->getUnsafeValue("activated")) modules.activatedModules[module.moduleIdx] = prototype;
    // From here on, only passive modules that are shields matter; weapons and active defenses are
    // done.
    if (!passive || prototype->tooltipKind() != TypeEnum::SHIELD_TT) return;
    auto shield = make<Shield>();
    shield->init(data.shieldsEnabled, data.shieldsCurrentHealth);
    ship.add(shield);
    // The check keeps a second shield module from listing the shield's picture twice.
    if (data.shieldsEnabled && !ship.get<VCList>()->hasComponentType(TypeEnum::SHIELD))
        ship.get<VCList>()->addComponentType(TypeEnum::SHIELD);
}
