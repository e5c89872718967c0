/*
 * Builds a blueprint's picture from its prototype and asset, and on request adds the count of
 * collected parts below it.
 */
#include "ui/kit/BlueprintPicture.h"

#include "model/asset/AssetModel.h"
#include "platform/Image.h"
#include "util/CommonFunctionUtil.h"

BlueprintPicture::BlueprintPicture(Point at, const IPrototype& blueprint)
    : _parts(blueprint.getUnsafeValue("parts").integer()) {
    constexpr double SIZE = 100;
    move(at);
    const AssetVO& asset = assetOf(blueprint);
    image("SelectionFrameBMD", {})
        ->setFilters({CommonFunctionUtil::getRarityGlow(blueprint.getUnsafeValue("rarity").text())});
    // Falls back to the medium image if the asset names no large one.
    picture({2, 0, SIZE, SIZE}, asset.largeImage.empty() ? asset.mediumImage : asset.largeImage);
}

// Each call adds a new label, and a glow if wanted, without removing earlier ones, so call it once
// per picture.
void BlueprintPicture::showParts(int collected, bool shines) {
    constexpr double WIDTH = 104, FOOT = 102;
    if (shines) pulse(*image("BlueprintGlowBMD", {}), 0, 1);
    label(Look::VALUE, {0, FOOT, WIDTH, 20})
        ->setKey("CodeString.Shared.OutOf",
                 {{"[[Number.MinValue]]", std::to_string(collected)}, {"[[Number.MaxValue]]", std::to_string(_parts)}});
}
