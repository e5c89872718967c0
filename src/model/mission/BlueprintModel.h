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

    // With isUpdate, a notice tells the player of new parts.
    void importPlayerBlueprints(const BlueprintData& data, bool isUpdate = false);
    std::shared_ptr<BlueprintVO> getBlueprintByName(const std::string& name) const;
    std::shared_ptr<BlueprintVO> getBlueprintByUIName(std::string_view uiAsset) const;
    std::shared_ptr<BlueprintVO> getBlueprintByID(std::string_view id) const;
    const Blueprints& ownedBlueprints() const { return _ownedBlueprints; }
    void removeBlueprintByName(const std::string& name) { _ownedBlueprints.erase(name); }
    void removeBlueprintsBut(const std::vector<std::shared_ptr<BlueprintData>>& present);
    // restores a blueprint after a refusal, unless the server has sent it again meanwhile
    void giveBack(const std::shared_ptr<BlueprintVO>& removed);
    Signal<> onImported;  // the numbers of parts may have changed

private:
    void showToast(const std::shared_ptr<BlueprintVO>& blueprint);

    Blueprints _ownedBlueprints;
};
