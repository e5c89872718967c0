/*
 * Gathers the records of four asset tables into one AssetVO per name and looks them up for
 * screens. Each add method writes only its own table's fields, but type and visibleName are set by
 * more than one, so there the table added last wins. assetOf() builds on the lookup and adds the
 * choice of a faction's look for buildings.
 */
#include "model/asset/AssetRecords.h"

#include "base/Log.h"
#include "base/Numbers.h"
#include "enum/FactionEnum.h"
#include "model/player/CurrentUser.h"
#include "util/StringUtil.h"

namespace {

const Logger theLog("AssetRecords");

// Only an absent field yields the substitute; a field that holds 0 stays 0.
double number(const IPrototype& record, const char* field, double missing) {
    const Value& value = record.getUnsafeValue(field);
    return value.is(Value::ABSENT) ? missing : value.number();
}

}  // namespace

AssetVO& AssetRecords::merged(const IPrototype& record) {
    // The index operator inserts a null pointer for a new name, which the next line replaces
    // before anyone can see it.
    auto& asset = _records[record.name()];
    if (!asset) asset = make<AssetVO>();
    return *asset;
}

void AssetRecords::addGameAssetData(const IPrototype& record) {
    AssetVO& asset = merged(record);
    // Only this table sets the key; the UI and filter tables set just the type, and the audio
    // table neither.
    asset.type = asset.key = record.name();
    const std::string& sheets = record.getValue("spriteSheets").text();
    if (!sheets.empty()) asset.spriteSheetsString = sheets;
    const char* ending = record.getUnsafeValue("jpg") ? ".jpg" : ".png";
    // Both lists grow in step, so a sheet's picture and its XML share an index. A sheet "ship"
    // gives "sprite/ship.png", or ".jpg" if the record says so, and "sprite/ship.xml".
    for (const std::string& sheet : StringUtil::split(sheets)) {
        asset.sprites.push_back("sprite/" + sheet + ending);
        asset.spriteXML.push_back("sprite/" + sheet + ".xml");
    }
    auto box = StringUtil::split(record.getUnsafeValue("bbox").text());
    // Unless there are exactly four parts, the box keeps its earlier value, which is all zeros in
    // a new asset.
    if (box.size() == 4) asset.bbox = {textNumber(box[0]), textNumber(box[1]), textNumber(box[2]), textNumber(box[3])};
    asset.spriteName = record.getUnsafeValue("spriteName").text();
    // Replaces the default in AssetVO: without this field the radius becomes 0, not 1.
    asset.radius = number(record, "radius", 0);
    asset.scale = number(record, "scale", 1);
    asset.shieldScale = number(record, "shieldScale", 1);
    asset.usedBy = record.getUnsafeValue("usedBy").integer();
}

void AssetRecords::addUIAssetData(const IPrototype& record) {
    AssetVO& asset = merged(record);
    asset.type = record.name();
    asset.iconImage = record.getValue("imageIcon").text();
    asset.smallImage = record.getUnsafeValue("imageSmall").text();
    asset.mediumImage = record.getUnsafeValue("imageMedium").text();
    asset.largeImage = record.getValue("imageLarge").text();
    asset.profileImage = record.getValue("imageProfile").text();
    asset.visibleName = record.getValue("localizedUIName").text();
    asset.descriptionText = record.getValue("localizedDescriptionText").text();
}

void AssetRecords::addAudioAssetData(const PrototypeVO& record) {
    AssetVO& asset = merged(record);
    asset.audio = record.getValue("audio").text();
    asset.loops = record.getValue("loops").integer();
    asset.volume = record.getValue("volume").number();
    // The record must already be owned by a shared_ptr, or shared_from_this() throws. The list
    // then keeps it alive.
    _audioProtos.push_back(std::static_pointer_cast<const PrototypeVO>(record.shared_from_this()));
}

void AssetRecords::addFilterAssetData(const IPrototype& record) {
    AssetVO& asset = merged(record);
    asset.type = record.name();
    asset.visibleName = record.getValue("uiName").text();
    asset.sort = record.getValue("sort").number();
}

void AssetRecords::removeGameAssetData(const std::string& name) {
    // Drops the whole merged asset, including what the other tables gave it. The list of audio
    // records is unaffected.
    _records.erase(name);
}

std::shared_ptr<AssetVO> AssetRecords::getEntityData(const std::string& name) const {
    auto found = _records.find(name);
    if (found != _records.end()) return found->second;
    theLog.debug("No entity data found for: {0}", name);
    return nullptr;
}

// For buildings, returns the look of the player's own faction.
const AssetVO& assetOf(const IPrototype& record) {
    // Static, so that the returned reference stays valid after the call.
    static const AssetVO NONE;
    const AssetRecords& assets = AssetRecords::instance();
    auto asset = assets.getEntityData(record);
    if (!asset) return NONE;
    // A positive sizeX is what marks a record as a building.
    const bool isBuilding = record.getUnsafeValue("sizeX").integer() > 0;
    if (!isBuilding) return *asset;
    const std::string people = FactionEnum::getFactionShort(currentUser().faction);
    // The faction's variant is stored under its short name, an underscore and the common type. If
    // there is none, the common look is used.
    auto theirs = assets.getEntityData(people + "_" + asset->type);
    return theirs ? *theirs : *asset;
}
