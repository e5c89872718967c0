#pragma once
#include <map>

#include "model/prototype/OwnedVO.h"
#include "model/prototype/RecordStats.h"

struct ModuleSlot;

// Modules by the name of their slot. In a refit, a slot without module is one to be emptied.
using SlotModules = std::map<std::string, PrototypeVOPtr>;

// A ship or a building, with modules in the slots that its record names.
class EquippedVO : public OwnedVO {
public:
    static constexpr double SCRAP_VALUE = 0.2;  // the part of its price that it gives back

    virtual bool isShip() const = 0;
    void setPrototype(PrototypeVOPtr prototype) override;

    const SlotModules& modules() const { return _modules; }
    const SlotModules& refitModules() const { return _refitModules; }  // what a refit changes
    void setModules(SlotModules modules);
    void setRefitModules(SlotModules modules);
    void setModule(const std::string& slot, PrototypeVOPtr module);
    void setRefitModule(const std::string& slot, PrototypeVOPtr module);
    void removeRefitModule(const std::string& slot);

    // What the slots hold once the refit is done, in the order of the record's slots; empty ones are left out.
    struct Fitted {
        std::string slot;
        PrototypeVOPtr module;
    };
    const std::vector<Fitted>& fitted() const { return _fitted; }
    PrototypeVOPtr fittedIn(const std::string& slot) const;  // none while it is empty

    // The modifiers that count for it: those of the fitted modules, then its own.
    const std::vector<RecordStats::Mod>& mods() const {
        if (_modsRead != RecordStats::changes()) readMods();
        return _mods;
    }

protected:
    // Modules as messages name them. Unknown ones are left out.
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
