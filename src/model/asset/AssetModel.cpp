/*
 * Gathers the records of several tables into one entry per name and looks entries up by that name.
 * Each add method finds or creates the entry and fills in its own fields, so the tables may come
 * in any order. Where two of them write the same field, as with the visible name, the later one
 * wins. The instance must be set by init before anyone asks for it.
 */
#include "model/asset/AssetModel.h"

#include "base/Log.h"
#include "base/Numbers.h"

namespace {

const Logger theLog("AssetModel");
PerClient<AssetModel*> theModel;

// Empty text gives no parts, and a comma at the end adds none: "a,b," gives "a" and "b". An empty
// part in the middle is kept, and blanks are not trimmed.
std::vector<std::string> split(const std::string& text) {
    std::vector<std::string> parts;
    for (std::size_t at = 0; at < text.size();) {
        std::size_t comma = std::min(text.find(',', at), text.size());
        parts.push_back(text.substr(at, comma - at));
        at = comma + 1;
    }
    return parts;
}

// Only an absent field takes the default; a scale written as 0 stays 0.
double number(const IPrototype& record, const char* field, double missing) {
    const Value& value = record.getUnsafeValue(field);
    return value.is(Value::ABSENT) ? missing : value.number();
}

}  // namespace

AssetModel& AssetModel::instance() {
    return **theModel;
}

void AssetModel::init() {
    *theModel = this;
}

// The map's operator puts in a null pointer for a new name, which is filled here before it is
// dereferenced.
AssetVO& AssetModel::merged(const IPrototype& record) {
    auto& asset = _records[record.name()];
    if (!asset) asset = make<AssetVO>();
    return *asset;
}

void AssetModel::addGameAssetData(const IPrototype& record) {
    AssetVO& asset = merged(record);
    asset.type = asset.key = record.name();
    const std::string& sheets = record.getValue("spriteSheets").text();
    if (!sheets.empty()) asset.spriteSheetsString = sheets;
    const char* ending = record.getUnsafeValue("jpg") ? ".jpg" : ".png";
    // The sheets "a,b" without the jpg flag give sprite/a.png and sprite/b.png, with sprite/a.xml
    // and sprite/b.xml at the same indexes.
    for (const std::string& sheet : split(sheets)) {
        asset.sprites.push_back("sprite/" + sheet + ending);
        asset.spriteXML.push_back("sprite/" + sheet + ".xml");
    }
    auto box = split(record.getUnsafeValue("bbox").text());
    // Without exactly four parts the box stays as it was.
    if (box.size() == 4) asset.bbox = {textNumber(box[0]), textNumber(box[1]), textNumber(box[2]), textNumber(box[3])};
    asset.spriteName = record.getUnsafeValue("spriteName").text();
    asset.radius = number(record, "radius", 0);
    asset.scale = number(record, "scale", 1);
    asset.shieldScale = number(record, "shieldScale", 1);
    asset.usedBy = record.getUnsafeValue("usedBy").integer();
}

void AssetModel::addUIAssetData(const IPrototype& record) {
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

void AssetModel::addAudioAssetData(const PrototypeVO& record) {
    AssetVO& asset = merged(record);
    asset.audio = record.getValue("audio").text();
    asset.loops = record.getValue("loops").integer();
    asset.volume = record.getValue("volume").number();
    // Sharing ownership from a reference works only if a shared pointer already holds the record.
    _audioProtos.push_back(std::static_pointer_cast<const PrototypeVO>(record.shared_from_this()));
}

void AssetModel::addFilterAssetData(const IPrototype& record) {
    AssetVO& asset = merged(record);
    asset.type = record.name();
    asset.visibleName = record.getValue("uiName").text();
    asset.sort = record.getValue("sort").number();
}

// This drops the whole entry, with what the other tables wrote into it. Those who hold its pointer
// keep the object.
void AssetModel::removeGameAssetData(const std::string& name) {
    _records.erase(name);
}

std::shared_ptr<AssetVO> AssetModel::getEntityData(const std::string& name) const {
    auto found = _records.find(name);
    if (found != _records.end()) return found->second;
    theLog.debug("No entity data found for: {0}", name);
    return nullptr;
}
