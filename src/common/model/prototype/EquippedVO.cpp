/*
 * Combines the installed modules with a planned refit, and collects the stat modifiers that
 * result. Each setter stores its change and calls fit(), which rebuilds the fitted list at once.
 * The modifiers are only marked as outdated there; mods() has them read again when somebody asks.
 */
#include "model/prototype/EquippedVO.h"

#include <algorithm>

#include "base/Log.h"
#include "model/prototype/PrototypeModel.h"
#include "service/server/ModuleSlot.h"

void EquippedVO::setPrototype(PrototypeVOPtr prototype) {
    OwnedVO::setPrototype(std::move(prototype));
    fit();
}

void EquippedVO::setModules(SlotModules modules) {
    _modules = std::move(modules);
    fit();
}

void EquippedVO::setRefitModules(SlotModules modules) {
    _refitModules = std::move(modules);
    fit();
}

void EquippedVO::setModule(const std::string& slot, PrototypeVOPtr module) {
    _modules[slot] = std::move(module);
    fit();
}

void EquippedVO::setRefitModule(const std::string& slot, PrototypeVOPtr module) {
    _refitModules[slot] = std::move(module);
    fit();
}

void EquippedVO::removeRefitModule(const std::string& slot) {
    _refitModules.erase(slot);
    fit();
}

void EquippedVO::fit() {
    // Follows the prototype's slots, so a module in a slot that the prototype doesn't list is not
    // fitted.
    _fitted.clear();
    for (const Value& slot : getUnsafeValue("slots").list()) {
        // An entry of the refit wins even if it is null: with a laser installed and null in the
        // refit, the slot counts as empty.
        auto module = _refitModules.find(slot.text());
        if (module == _refitModules.end()) {
            module = _modules.find(slot.text());
            if (module == _modules.end()) continue;
        }
        if (module->second) _fitted.push_back({slot.text(), module->second});
    }
    // Makes mods() read again, as long as RecordStats::changes() isn't 0.
    _modsRead = 0;
}

PrototypeVOPtr EquippedVO::fittedIn(const std::string& slot) const {
    auto found = std::ranges::find(_fitted, slot, &Fitted::slot);
    return found == _fitted.end() ? nullptr : found->module;
}

void EquippedVO::readMods() const {
    _mods.clear();
    auto add = [&](const PrototypeVO& record) {
        for (const RecordStats::Mod& mod : RecordStats::of(record).mods)
            if (isShip() ? mod.affectsShips : mod.affectsBuildings) _mods.push_back(mod);
    };
    for (const Fitted& one : _fitted) add(*one.module);
    if (prototype()) add(*prototype());
    // Remembers the state of the records, so that mods() notices when they change later.
    _modsRead = RecordStats::changes();
}

SlotModules EquippedVO::modulesOf(const std::vector<ModuleSlot>& slots) {
    static const Logger logger("EquippedVO");
    SlotModules modules;
    for (const ModuleSlot& slot : slots) {
        auto module = PrototypeModel::instance().getWeaponPrototype(slot.module);
        // An empty name keeps its entry even if no module is found, since null empties the slot in
        // a refit. An unknown name gets no entry, so a refit leaves that slot alone.
        if (module || slot.module.empty())
            modules[slot.slot] = module;
        else
            logger.warn("The module {} in {} is unknown.", slot.module, slot.slot);
    }
    return modules;
}
