/*
 * Measures two pieces of loading work against a bound: filling the prototype tables from a data
 * file, compared with merely parsing that file and copying its strings, and cutting a sheet of 480
 * sprites. The constants at the end register both functions with the runner, which passes each one
 * its Bench.
 */
#include <rapidjson/document.h>

#include "base/Context.h"
#include "bench/Bench.h"
#include "controller/command/Bindings.h"
#include "model/asset/AssetModel.h"
#include "model/asset/SpriteSheet.h"
#include "model/prototype/PrototypeModel.h"
#include "pack/tables/GameTables.h"
#include "platform/Bitmap.h"
#include "platform/Xml.h"

namespace {

// For comparison: a copy of all names and texts of the file.
struct Kept {
    explicit Kept(const rapidjson::Value& value) {
        // Numbers, booleans and null match none of the three cases and leave an empty node.
        if (value.IsString()) text = value.GetString();
        if (value.IsArray())
            for (auto& part : value.GetArray()) parts.emplace_back("", Kept(part));
        if (value.IsObject())
            for (auto& [name, part] : value.GetObject()) parts.emplace_back(name.GetString(), Kept(part));
    }
    std::string text;
    std::vector<std::pair<std::string, Kept>> parts;
};

void tables(Bench& bench) {
    // Fetched before the rounds, so that neither work is timed for it.
    const std::string file = GameTables::game().file("data/StoragePrototypes.txt");
    std::size_t records = 0;
    auto keep = [&] {
        rapidjson::Document document;
        document.Parse(file.data(), file.size());
        records += Kept(document).parts.size();
    };
    auto fill = [&] {
        // A new context for each round, so that none finds the prototypes of the one before.
        Context context;
        bindAll(context);
        context.get<PrototypeModel>().addPrototypeData(Value::parse(file));
        records += context.get<PrototypeModel>().getWeaponPrototypes().size();
    };
    auto times = Bench::medians(15, {keep, fill});
    bench.ratio("filling the tables", times[1], times[0], 2);
}

// Cuts a sprite sheet as large as the game's largest one. The client does this between two frames.
void sheet(Bench& bench) {
    constexpr int FRAMES = 480;
    constexpr double MOST = 20000;  // microseconds of a frame that loading may take
    std::string atlas = "<TextureAtlas>";
    for (int i = 0; i < FRAMES; ++i) {
        // The grid has 20 columns and 24 rows. Sprite 47 lies at x = 7 * 100 = 700, y = 2 * 80 =
        // 160. The last one ends at 1990, 1910, within the bitmap of 2048.
        atlas += "<SubTexture name=\"Idle^" + std::to_string(i) + "\" x=\"" + std::to_string(i % 20 * 100) + "\" y=\"" +
                 std::to_string(i / 20 * 80) +
                 "\" width=\"90\" height=\"70\" frameX=\"-3\" frameY=\"-5\" frameWidth=\"128\" frameHeight=\"128\"/>";
    }
    const Xml xml = Xml::parse(atlas + "</TextureAtlas>");
    auto image = make<Bitmap>(2048, 2048);
    auto cut = [&] { make<SpriteSheet>("sheet")->init(image, &xml); };
    bench.limit("cutting a sheet", Bench::medians(50, {cut})[0], MOST, "us");
}

const Bench tablesBench("tables", tables);
const Bench sheetBench("sheets", sheet);

}  // namespace
