#pragma once
#include <map>

#include "base/Signal.h"
#include "model/Model.h"

class BlueprintVO;
struct BlueprintData;

// The blueprints that the player owns, by the name of their record.
class BlueprintModel : public Model {
public:
    using Blueprints = std::map<std::string, std::shared_ptr<BlueprintVO>>;

    // What was gained meanwhile is told in a toast.
    void importPlayerBlueprints(const BlueprintData& data, bool isUpdate = false);
    std::shared_ptr<BlueprintVO> getBlueprintByName(const std::string& name) const;
    std::shared_ptr<BlueprintVO> getBlueprintByUIName(std::string_view uiAsset) const;
    std::shared_ptr<BlueprintVO> getBlueprintByID(std::string_view id) const;
    const Blueprints& ownedBlueprints() const { return _ownedBlueprints; }
    void removeBlueprintByName(const std::string& name) { _ownedBlueprints.erase(name); }
    void removeBlueprintsBut(const std::vector<std::shared_ptr<BlueprintData>>& present);
    void giveBack(const std::shared_ptr<BlueprintVO>& removed);  // unless the server has told of it anew
    Signal<> onImported;                                         // what he has of one may be more or less now

private:
    void showToast(const std::shared_ptr<BlueprintVO>& blueprint);

    Blueprints _ownedBlueprints;
};
