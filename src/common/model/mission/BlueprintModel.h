#pragma once
#include <map>

#include "base/Signal.h"
#include "model/Model.h"

class BlueprintVO;
struct BlueprintData;

// The player's blueprints, by the name of their prototype.
class BlueprintModel : public Model {
public:
    using Blueprints = std::map<std::string, std::shared_ptr<BlueprintVO>>;

    // Shows a notice if the number of collected parts has changed. For a blueprint that the player didn't have, only if
    // isUpdate is set and no part is missing.
    void importPlayerBlueprints(const BlueprintData& data, bool isUpdate = false);
    void showToast(const std::shared_ptr<BlueprintVO>& blueprint);  // names it, and tells how many parts are collected
    // Shows the notice about the first part of a blueprint, for which importPlayerBlueprints() shows none. Does nothing
    // if the player has more parts. Works also before its record has arrived.
    void announceFirstPart(const std::string& name);
    std::shared_ptr<BlueprintVO> getBlueprintByName(const std::string& name) const;
    std::shared_ptr<BlueprintVO> getBlueprintByUIName(std::string_view uiAsset) const;
    std::shared_ptr<BlueprintVO> getBlueprintByID(std::string_view id) const;
    const Blueprints& ownedBlueprints() const { return _ownedBlueprints; }
    void removeBlueprintByName(const std::string& name) { _ownedBlueprints.erase(name); }
    void removeBlueprintsBut(const std::vector<std::shared_ptr<BlueprintData>>& present);
    // restores a blueprint after a refusal, unless the server has sent it again meanwhile
    void giveBack(const std::shared_ptr<BlueprintVO>& removed);
    Signal<> onImported;  // a message or giveBack() may have changed the list or the numbers of parts

private:
    Blueprints _ownedBlueprints;
};
