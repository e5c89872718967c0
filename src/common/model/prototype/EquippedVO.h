#pragma once
#include <map>

#include "model/prototype/OwnedVO.h"
#include "model/prototype/RecordStats.h"

struct ModuleSlot;

// Modules by slot name. In a refit, null means that the slot will be emptied.
using SlotModules = std::map<std::string, PrototypeVOPtr>;

// A ship or building with modules in its slots.
class EquippedVO : public OwnedVO {
public:
    static constexpr double SCRAP_VALUE = 0.2;  // share of the price that scrapping returns

    virtual bool isShip() const = 0;
    void setPrototype(PrototypeVOPtr prototype) override;

    const SlotModules& modules() const { return _modules; }
    const SlotModules& refitModules() const { return _refitModules; }  // only the slots that the refit changes
    void setModules(SlotModules modules);
    void setRefitModules(SlotModules modules);
    void setModule(const std::string& slot, PrototypeVOPtr module);
    void setRefitModule(const std::string& slot, PrototypeVOPtr module);
    void removeRefitModule(const std::string& slot);

    // The modules after the refit, in the order of the prototype's slots. Empty slots are left out.
    struct Fitted {
        std::string slot;
        PrototypeVOPtr module;
    };
    const std::vector<Fitted>& fitted() const { return _fitted; }
    PrototypeVOPtr fittedIn(const std::string& slot) const;  // null if the slot is empty

    // The stat modifiers of the fitted modules, then those of the prototype. Only modifiers that affect ships count for
    // a ship, and only those that affect buildings for a building.
    const std::vector<RecordStats::Mod>& mods() const {
        if (_modsRead != RecordStats::changes()) readMods();
        return _mods;
    }

protected:
    // Looks up modules from a message. Leaves out unknown ones.
    static SlotModules modulesOf(const std::vector<ModuleSlot>& slots);

private:
    void fit();
    void readMods() const;

    SlotModules _modules;
    SlotModules _refitModules;
    std::vector<Fitted> _fitted;
    mutable std::vector<RecordStats::Mod> _mods;
    mutable unsigned _modsRead = 0;
};
