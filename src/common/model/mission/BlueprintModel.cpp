/*
 * Keeps the player's blueprints by name and shows a notice when parts are gained. Each record from
 * the server replaces the stored BlueprintVO by a new one, and comparing the two tells whether
 * there is something to announce. announceFirstPart() covers the first part, about which the
 * import stays silent, by entering a blueprint before its record arrives. The entries must never
 * be null, as the searches use them unchecked.
 */
#include "model/mission/BlueprintModel.h"

#include <algorithm>

#include "base/Log.h"
#include "event/ToastEvent.h"
#include "model/mission/BlueprintVO.h"
#include "model/prototype/PrototypeModel.h"
#include "service/language/StringTable.h"
#include "service/server/incoming/data/StarbaseRecords.h"

namespace {
const Logger logger("BlueprintModel");
}

// Pointers taken earlier keep showing the old state, because a new object takes the entry.
void BlueprintModel::importPlayerBlueprints(const BlueprintData& data, bool isUpdate) {
    auto prototype = PrototypeModel::instance().getBlueprintPrototype(data.blueprintPrototype);
    if (!prototype) return logger.warn("{} is left out: nobody knows what {} is.", data.id, data.blueprintPrototype);
    auto blueprint = make<BlueprintVO>();
    blueprint->importData(data, prototype);
    auto owned = std::exchange(_ownedBlueprints[blueprint->name()], blueprint);
    // For a known blueprint, any change of the remaining parts counts: from 3 to 2 brings a
    // notice, 3 again doesn't. An unknown one is announced only if it arrives complete in an
    // update, so records imported with isUpdate false don't announce everything the player already
    // owns.
    bool gained =
        owned ? owned->partsRemaining() != blueprint->partsRemaining() : isUpdate && blueprint->partsRemaining() <= 0;
    if (gained) showToast(blueprint);
    onImported.dispatch();
}

// Announces only while exactly one part is collected. The entry made here has no id from the
// server, so getBlueprintByID() can't find it by one until the real record has replaced it.
void BlueprintModel::announceFirstPart(const std::string& name) {
    auto blueprint = getBlueprintByName(name);
    auto prototype = PrototypeModel::instance().getBlueprintPrototype(name);
    if (!blueprint && prototype) {
        BlueprintData first;
        first.partsCollectedBank = 1;
        blueprint = _ownedBlueprints[name] = make<BlueprintVO>();  // so that its record brings no second notice
        blueprint->importData(first, prototype);
    }
    if (blueprint && blueprint->partsCollected() == 1) showToast(blueprint);
}

void BlueprintModel::removeBlueprintsBut(const std::vector<std::shared_ptr<BlueprintData>>& present) {
    const auto removed = std::erase_if(_ownedBlueprints, [&](const auto& owned) {
        return std::ranges::none_of(present, [&](auto& data) { return data->id == owned.second->id; });
    });
    // Listeners hear of it once, however many went, and not at all if none did.
    if (removed) onImported.dispatch();
}

void BlueprintModel::giveBack(const std::shared_ptr<BlueprintVO>& removed) {
    // Doesn't overwrite: if a record has brought the blueprint back in the meantime, the newer
    // entry stays.
    _ownedBlueprints.try_emplace(removed->name(), removed);
    onImported.dispatch();
}

void BlueprintModel::showToast(const std::shared_ptr<BlueprintVO>& blueprint) {
    std::string text = StringTable::getString("CodeString.Toast.BlueprintComplete");
    if (!blueprint->complete())
        text = StringTable::getStringWithTokens(
            "CodeString.Toast.BlueprintPartGained",
            {{"[[Number.partsCollected]]", std::to_string(blueprint->partsCollected())},
             {"[[Number.partsTotal]]", std::to_string(blueprint->totalParts())}});
    ToastEvent toast(ToastEnum::BLUEPRINT);
    toast.prototype = blueprint;
    if (!text.empty()) toast.strings = {text};
    // While the notice waits, the part may be exchanged, or further parts may come.
    toast.ended = [this, name = blueprint->name(), parts = blueprint->partsCollected()] {
        // Looks the blueprint up by name, since an import may have replaced the object. If a
        // notice for 2 parts is waiting when the third comes, 3 differs from 2 and the old notice
        // has ended. The function uses `this`, so the model must outlive the notice.
        auto owned = getBlueprintByName(name);
        return !owned || owned->partsCollected() != parts;
    };
    _events->dispatch(toast);
}

std::shared_ptr<BlueprintVO> BlueprintModel::getBlueprintByName(const std::string& name) const {
    auto found = _ownedBlueprints.find(name);
    return found == _ownedBlueprints.end() ? nullptr : found->second;
}

// The map is keyed by name, so this search and the one by id go through the entries one by one.
std::shared_ptr<BlueprintVO> BlueprintModel::getBlueprintByUIName(std::string_view uiAsset) const {
    for (const auto& [name, blueprint] : _ownedBlueprints)
        if (blueprint->uiAsset() == uiAsset) return blueprint;
    return nullptr;
}

std::shared_ptr<BlueprintVO> BlueprintModel::getBlueprintByID(std::string_view id) const {
    for (const auto& [name, blueprint] : _ownedBlueprints)
        if (blueprint->id == id) return blueprint;
    return nullptr;
}
