/*
 * Checks the texts that a player reads: numbers, times, durations, escaped markup and the tooltips
 * of items. Number formats depend on the language in the global application, so tests that change
 * it put it back. Durations and tooltips also need phrases and prototypes, which the fixture and
 * the tests load into a Context of their own before they ask for a text.
 */
#include <doctest/doctest.h>

#include "Application.h"
#include "controller/command/Bindings.h"
#include "enum/TypeEnum.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "service/language/Localization.h"
#include "util/StatTooltip.h"
#include "util/StringUtil.h"

namespace {

struct Fixture {
    Context context;

    Fixture() {
        bindAll(context);
        LoadedFile texts;
        // In "Row" and "Dif", brackets and spaces set off the tokens, so an expected text such as
        // "<F0F0F0 1,234>" shows which colour and which value went in.
        texts.json = Value::parse(R"({"locStrings": [
            {"phrase": "CodeString.Shared.Time.Days", "trans": "[[Number.Days]]d"},
            {"phrase": "CodeString.Shared.Time.Hours", "trans": "[[Number.Hours]]h"},
            {"phrase": "CodeString.Shared.Time.Minutes", "trans": "[[Number.Minutes]]m"},
            {"phrase": "CodeString.Shared.Time.Seconds", "trans": "[[Number.Seconds]]s"},
            {"phrase": "CodeString.ModuleClass.Railgun", "trans": "Railgun"},
            {"phrase": "CodeString.Ship.HeavyFighter", "trans": "Heavy Fighter"},
            {"phrase": "CodeString.Symbol.Add", "trans": "+"},
            {"phrase": "CodeString.Symbol.Subtract", "trans": "-"},
            {"phrase": "CodeString.BooleanValue.True", "trans": "Yes"},
            {"phrase": "CodeString.StatRadius", "trans": ", within [[RadValue]]"},
            {"phrase": "Row", "trans": "<[[ValueColor]] [[Value]]>"},
            {"phrase": "Dif", "trans": "<[[Value]]> <[[DifColor]] [[DifValue]]>"}]})");
        // The cached texts have to be in place under this path before load("en") asks for them.
        context.get<AssetModel>().cache("data/localization/001_en.txt", texts);
        context.get<Localization>().load("en");
    }
};

}  // namespace

TEST_CASE("numbers and times: their format follows language and country") {
    for (auto [number, text] :
         {std::pair{999.0, "999"}, {1000, "1,000"}, {-1234567, "-1,234,567"}, {1234.5, "1,234.5"}})
        CHECK(StringUtil::commaFormatNumber(number) == text);
    // Given as text, the number keeps the 0 at its end, which a double couldn't remember.
    CHECK(StringUtil::commaFormatNumber("1234.50") == "1,234.50");
    // 1249.6 goes to the nearest hundred in one step; by way of 1250 it would become 1,300. K and
    // M cut off the rest, so 99999 gives 99 K, but 99999.5 is first rounded to 100000. 1234567890
    // is written out in full.
    for (auto [number, text] : {std::pair{999.4, "999"},
                                {999.5, "1,000"},
                                {1249.6, "1,200"},
                                {9950, "10,000"},
                                {99999, "99 K"},
                                {99999.5, "100 K"},
                                {1234567, "1 M"},
                                {123456789, "123 M"},
                                {1234567890, "1,234,567,890"}})
        CHECK(StringUtil::abbreviateNumber(number) == text);
    const std::string before = application->LANGUAGE;
    // 13.5 hours in milliseconds, half past one in the afternoon.
    constexpr double AFTERNOON = 13.5 * 3'600'000;
    for (auto [language, text] : {std::pair{"en", "1,234.5"},
                                  {"de", "1.234,5"},
                                  {"es", "1.234,5"},
                                  {"it", "1.234,5"},
                                  {"fr", "1\u00A0234,5"}}) {
        application->LANGUAGE = language;
        CAPTURE(language);
        CHECK(StringUtil::commaFormatNumber(1234.5) == text);
        const std::string time = StringUtil::timeOfDay(AFTERNOON);
        // English ends in AM or PM, the others here don't. LANGUAGE is a string, whereas
        // `language` is a char pointer, for which == would compare addresses.
        CHECK(time.ends_with("M") == (application->LANGUAGE == "en"));
        CHECK(StringUtil::dateAndTime(AFTERNOON).ends_with(" " + time));
    }
    application->LANGUAGE = before;
    // The clock goes by the country, while the language stays the same.
    for (auto [country, sign] : {std::pair{"DE", "01:30 PM"}, {"GB", "01:30 pm"}, {"ES", "01:30 p. m."}}) {
        application->COUNTRY = country;
        CHECK(StringUtil::clock(AFTERNOON) == sign);
    }
    application->COUNTRY = "";
}

TEST_CASE("markup: typed characters are escaped") {
    CHECK(StringUtil::htmlEncode("a&b<c> \"d\" 'e' 5 €") == "a&amp;b&lt;c&gt; &quot;d&quot; &apos;e&apos; 5 &euro;");
    // Both curly quotes become the straight one, so the text can't be turned back exactly.
    CHECK(StringUtil::htmlDecode("a&amp;b&lt;c &ldquo;5 &euro;&rdquo;") == "a&b<c \"5 €\"");
    // Entities are decoded first and the angle brackets escaped afterwards; the apostrophe stays
    // plain.
    CHECK(StringUtil::escapeHTML("&apos;x<a>") == "'x&lt;a&gt;");
    CHECK(StringUtil::trim("  x y\t") == "x y");
    CHECK(StringUtil::trim(" \n") == "");
}

TEST_CASE_FIXTURE(Fixture, "durations: they have at most the given number of parts") {
    // 90061.9 is 86400 + 3600 + 60 + 1, its fraction dropped. With two parts, 3725 loses its 5
    // seconds, and 79230 keeps the 00m, as a zero after the first part also counts. With no parts
    // allowed, a full day still appears, but 45 seconds give nothing. Negative times count as 0.
    for (auto [seconds, parts, text] : {std::tuple{0.0, 4, "00s "},
                                        {90061.9, 4, "01d 01h 01m 01s "},
                                        {3725, 2, "01h 02m "},
                                        {79230, 2, "22h 00m "},
                                        {86400, 1, "01d "},
                                        {86400, 0, "01d "},
                                        {45, 0, ""},
                                        {-5, 2, "00s "}})
        CHECK(StringUtil::getBuildTime(seconds, parts) == text);
    // Goes from the shown name back to its key, over more than one group of phrases. Case matters,
    // and an unknown name gives an empty string.
    CHECK(StringUtil::getLocalizedResearch("Railgun") == "CodeString.ModuleClass.Railgun");
    CHECK(StringUtil::getLocalizedResearch("Heavy Fighter") == "CodeString.Ship.HeavyFighter");
    CHECK(StringUtil::getLocalizedResearch("railgun") == "");
}

TEST_CASE_FIXTURE(Fixture, "tooltips: they list an item's stats, or its differences from another item") {
    // "armor" is shown as 100 * (1 - value), as flipValue is 1 and displayScale 100: 0.25 becomes
    // 75.0. "Lost" is a key without a phrase, and "bare" lacks additivePercent and multiplier.
    context.get<PrototypeModel>().addPrototypeData(Value::parse(R"({
        "StatPrototypes": {
            "health": {"key": "health", "locKey": "Row", "difLocKey": "Dif", "displayScale": 1, "negativeGood": false,
                       "stdBase": 0},
            "armor": {"key": "armor", "locKey": "Row", "difLocKey": "Dif", "displayScale": 100, "negativeGood": true,
                      "flipValue": 1, "precision": 1},
            "masking": {"key": "masking", "locKey": "Row", "difLocKey": "Lost", "displayScale": 1, "negativeGood": false,
                        "stdBase": 100},
            "canBeRecycled": {"key": "canBeRecycled", "locKey": "Row", "difLocKey": "Dif", "displayScale": 1,
                              "negativeGood": false, "stdBase": 0}},
        "StatModPrototypes": {
            "more": {"key": "more", "modGroup": "", "stat": "health", "type": "Bonus", "flatBonus": 50,
                     "additivePercent": 0, "multiplier": 1, "radius": 150},
            "secret": {"key": "secret", "modGroup": "", "stat": "health", "type": "Hidden", "flatBonus": 5,
                       "additivePercent": 0, "multiplier": 1},
            "worn": {"key": "worn", "modGroup": "", "stat": "armor", "type": "Mod", "flatBonus": 0,
                     "additivePercent": 0, "multiplier": 1.1},
            "bare": {"key": "bare", "modGroup": "", "stat": "health", "type": "Mod", "flatBonus": 5}},
        "BuildingPrototypes": {
            "Small": {"key": "Small", "level": 2, "health": 1234.4, "armor": 0.25, "masking": 100, "canBeRecycled": true},
            "Large": {"key": "Large", "level": 2, "health": 1000, "armor": 0.15, "masking": 110, "canBeRecycled": true,
                      "statMods": ["more", "secret", "worn", "bare"]}}})"));
    auto small = context.get<PrototypeModel>().getBuildingPrototype("Small");
    auto large = context.get<PrototypeModel>().getBuildingPrototype("Large");
    // masking has no line because its value, 100, equals its stdBase.
    CHECK(StringUtil::getTooltip(TypeEnum::BASE_SHIELD_TT, *small) ==
          "<textformat blockindent=\"6\" rightmargin=\"13\">"
          "<font color=\"#B3DDF2\"><F0F0F0 1,234></font><br/>\n"
          "<font color=\"#B3DDF2\"><F0F0F0 75.0></font><br/>\n"
          "<font color=\"#B3DDF2\"><F0F0F0 Yes></font><br/>\n</textformat>");
    // Large against Small: health is 1000 - 1234.4, about -234, in red. Armor rises from 75.0 to
    // 85.0 and is green, though the stored value fell, as negativeGood is set. canBeRecycled is
    // the same in both and has no line. Of the modifiers, "secret" is hidden; "worn" raises the
    // stored armor by a tenth, which the flip turns into -10.
    CHECK(StringUtil::getTooltip(TypeEnum::BASE_SHIELD_TT, *large, true, small.get()) ==
          "<textformat blockindent=\"6\" rightmargin=\"13\">"
          "<font color=\"#B3DDF2\"><1,000> <FF0000 -234></font><br/>\n"
          "<font color=\"#B3DDF2\"><85.0> <00FF00 +10.0></font><br/>\n"
          "<font color=\"#B3DDF2\">Missing Loc Data (Lost)</font><br/>\n"
          "<font color=\"#00FF00\"><A0FFA0 +50>, within 150</font><br/>\n"
          "<font color=\"#B3DDF2\"><F0F0F0 -10></font><br/>\n"
          "<font color=\"#B3DDF2\"><F0F0F0 +5></font><br/>\n</textformat>");

    // A list has one line for each stat, whatever its sentence looks like.
    context.get<PrototypeModel>().addPrototypeData(Value::parse(R"({"WeaponPrototypes": {
        "Thin": {"key": "Thin", "itemClass": "Armor", "type": 14, "health": 5, "armor": 0.25},
        "Thick": {"key": "Thick", "itemClass": "Armor", "type": 14, "health": 7, "armor": 0.25}}})"));
    auto weapon = [&](const char* key) { return context.get<PrototypeModel>().getWeaponPrototype(key); };
    // Armor is equal in both, yet it keeps a line, in the plain form without a difference; the
    // tooltip above drops such a stat.
    CHECK(statLabelsBeside(*weapon("Thick"), *weapon("Thin")) ==
          std::vector<std::string>{"<font color=\"#B3DDF2\"><7> <00FF00 +2></font>",
                                   "<font color=\"#B3DDF2\"><F0F0F0 75.0></font>"});

    std::string before = application->LANGUAGE;
    application->LANGUAGE = "de";
    // Now Small against Large, so signs and colours turn round. The separators follow LANGUAGE at
    // once, without loading the Localization again.
    std::string german = StringUtil::getTooltip(TypeEnum::BASE_SHIELD_TT, *small, true, large.get());
    application->LANGUAGE = before;
    CHECK(german.find("<1.234> <00FF00 +234>") != german.npos);
    CHECK(german.find("<75,0> <FF0000 -10>") != german.npos);
}
