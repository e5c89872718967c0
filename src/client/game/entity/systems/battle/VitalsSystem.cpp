/*
 * Works only through callbacks from health and shield nodes, without an update of its own. Health
 * nodes feed _totals, one sum per owner, and a change to a sum is sent out through
 * onHealthChanged, except in countLost(). Shield nodes leave the sums alone: they switch a visual
 * part in the entity's VCList and play sounds or the flare of a hit.
 */
#include "game/entity/systems/battle/VitalsSystem.h"

#include "controller/sound/SoundController.h"
#include "enum/AudioEnum.h"
#include "enum/CategoryEnum.h"
#include "enum/TypeEnum.h"
#include "game/entity/IRender.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/VCList.h"
#include "game/entity/components/starbase/Building.h"
#include "platform/DisplayObject.h"

namespace {

// The pylons of a base don't count for its health.
bool isPylon(const Detail& detail) {
    return detail.category == CategoryEnum::BUILDING && detail.prototypeVO->itemClass() == TypeEnum::PYLON;
}

const char* shieldPartOf(const ShieldNode& node) {
    // Ships leave here, so node.building is read only for the shield of a building.
    if (!node.shield->isBuildingShield()) return TypeEnum::SHIELD;
    bool isTurret = node.building->buildingVO->itemClass() == TypeEnum::POINT_DEFENSE_PLATFORM;
    return isTurret ? TypeEnum::TURRET_SHIELD : TypeEnum::BUILDING_SHIELD;
}

}  // namespace

void VitalsSystem::inject(Context& context) {
    context.fill(_soundController);
}

void VitalsSystem::addToGame(Game& game) {
    follow<HealthNode>(game, on<&VitalsSystem::onHealthNodeAdded>(this), on<&VitalsSystem::onHealthNodeRemoved>(this));
    follow<ShieldNode>(game, on<&VitalsSystem::onShieldNodeAdded>(this), on<&VitalsSystem::onShieldNodeRemoved>(this));
}

void VitalsSystem::removeFromGame(Game&) {
    onHealthChanged.removeAll();
    _totals.clear();
}

double VitalsSystem::getTotalHealthByPlayer(const std::string& ownerID) const {
    auto total = _totals.find(ownerID);
    return total == _totals.end() ? 1 : total->second.percent();
}

void VitalsSystem::countLost(const std::string& ownerID, int maxHealth) {
    // Only the maximum grows, and no signal is sent: 400 of 501 becomes 400 of 801 after a lost
    // ship of 300.
    _totals[ownerID].maxHealth += maxHealth;
}

void VitalsSystem::onHealthNodeAdded(HealthNode& node) {
    node.init(on<&VitalsSystem::onHealth>(this));
    // The entry is made before the test for pylons, so a player with nothing but pylons has 0 / 1
    // = 0, not the 1 of an unknown player.
    Total& total = _totals[node.detail->ownerID];
    if (isPylon(*node.detail)) return;
    total.maxHealth += node.health->maxHealth();
    total.currentHealth += node.health->currentHealth();
    onHealthChanged.dispatch(node.detail->ownerID, total.percent());
}

void VitalsSystem::onHealthNodeRemoved(HealthNode& node) {
    // Leaving counts as losing all remaining health, while maxHealth stays. A node already at 0
    // subtracts nothing more.
    onHealth(node, 0, node.health->currentHealth());
    node.destroy();
}

void VitalsSystem::onHealth(HealthNode& node, double percent, double lost) {
    if (auto& bar = node.health->animation) {
        bar->scaleX = percent;
        if (bar->render()) bar->render()->display().setScaleX(percent);
    }
    // Pylons leave only here, after their own health bar has been updated.
    if (isPylon(*node.detail)) return;
    Total& total = _totals[node.detail->ownerID];
    total.currentHealth -= lost;
    onHealthChanged.dispatch(node.detail->ownerID, total.percent());
}

void VitalsSystem::onShieldNodeAdded(ShieldNode& node) {
    node.init(on<&VitalsSystem::onShieldEnabled>(this), on<&VitalsSystem::onShieldStrength>(this));
}

void VitalsSystem::onShieldEnabled(ShieldNode& node, bool enabled) {
    const char* part = shieldPartOf(node);
    if (!enabled)
        node.vcList->removeComponentType(part);
    else if (!node.vcList->hasComponentType(part))
        node.vcList->addComponentType(part);
    // The part is added only if it is absent, but the sound plays at each call.
    _soundController->playSound(enabled ? AudioEnum::AFX_SHIELDS_UP : AudioEnum::AFX_SHIELDS_DOWN, 0.5);
}

// A ship's shield flares up at each hit.
void VitalsSystem::onShieldStrength(ShieldNode& node) {
    Shield& shield = *node.shield;
    if (shield.enabled() && !shield.isBuildingShield() && shield.animation) shield.animation->playing = true;
}
