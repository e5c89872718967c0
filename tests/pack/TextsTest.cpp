/*
 * Tests the reader of text files and then the texts of the game. English is the measure:
 * translations must have its keys, tokens and tags. Further cases compare the texts with the
 * sectors of the galaxy and with the levels in the building tables, so a change there can make a
 * text wrong. The last one writes a language's table and reads it back.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <set>
#include <stdexcept>
#include <utility>

#include "base/Value.h"
#include "model/prototype/PrototypeModel.h"
#include "model/prototype/RecordStats.h"
#include "pack/texts/Texts.h"
#include "server/Galaxy.h"
#include "service/language/OwnWords.h"

namespace {

// The tokens and tags that a translation must keep. The targets of links may differ: a translation can link to pages in
// its own language.
std::multiset<std::string> marks(const std::string& text) {
    std::multiset<std::string> found;
    // From "[[n]] <a href=x>go</a>" this takes "[[n", "<a" and "</a": a mark stops before its end
    // or before " href=", whichever comes first. The multiset ignores the order, which a
    // translation may change, but not how often a mark occurs.
    for (auto [begin, end] : {std::pair{"[[", "]]"}, std::pair{"<", ">"}}) {
        for (size_t at = text.find(begin); at != text.npos; at = text.find(begin, at + 1))
            found.insert(text.substr(at, std::min(text.find(end, at), text.find(" href=", at)) - at));
    }
    return found;
}

}  // namespace

TEST_CASE("texts: sections, long lines and comments are read, and wrong lines are refused") {
    Texts texts;
    // A section's name and a point go before each key until [] ends the section. The first "="
    // divides key and text; later ones belong to the text, as do those in an indented line, which
    // is joined on with one blank.
    readTexts(
        "# a comment\n"
        "[Code.Shared]\n"
        "Ok = OK\n"
        "Long = one line\n"
        "    goes on = here\\nand here\n"
        "\n"
        "[]\n"
        "Plain words = a = b\n",
        "test", texts);
    CHECK(texts == Texts{{"Code.Shared.Ok", "OK"},
                         {"Code.Shared.Long", "one line goes on = here\nand here"},
                         {"Plain words", "a = b"}});

    // In turn: a line without "=", a continuation with no text before it, and a key given twice.
    for (const char* wrong : {"no text", "  nothing to go on with", "A = 1\nA = 2"}) {
        CAPTURE(wrong);
        Texts none;
        CHECK_THROWS_AS(readTexts(wrong, "test", none), std::runtime_error);
    }
}

TEST_CASE("texts: every language keeps the tokens of the English text, and none is empty") {
    Texts english = allTexts("en");
    // emplace changes nothing if the key exists, so its second value tells whether a word of
    // OWN_WORDS already stands among the English texts.
    for (const auto& [key, words] : OWN_WORDS)
        CHECK_MESSAGE(english.emplace(key, words).second, key << " stands twice");
    for (const Language& language : LANGUAGES) {
        CAPTURE(language.tag);
        for (const auto& [key, text] : translations(language.tag)) {
            CAPTURE(key);
            CHECK_FALSE(text.empty());
            // Must stop the test, because at() below would throw for a key that English lacks.
            REQUIRE(english.contains(key));
            CHECK(marks(text) == marks(english.at(key)));
        }
    }
}

TEST_CASE("texts: every language has all English texts, except a name that is the same everywhere") {
    Texts english = translations("en");
    english.insert(std::begin(OWN_WORDS), std::end(OWN_WORDS));
    std::erase_if(english, [](const auto& entry) { return entry.second == "Zido"; });
    for (const Language& language : LANGUAGES) {
        // OWN_WORDS were added to the English side only for this comparison, so English isn't
        // measured against itself.
        if (language.tag == "en") continue;
        const Texts translated = translations(language.tag);
        for (const auto& [key, text] : english)
            CHECK_MESSAGE(translated.contains(key), "pack/texts/" << language.tag << " lacks " << key);
    }
}

TEST_CASE("texts: French lines don't end inside quotation marks or before a percent sign") {
    // A line may break at an ordinary blank, so these places need a no-break space.
    for (const auto& [key, text] : translations("fr"))
        for (const char* broken : {"« ", " »", " %"}) CHECK_MESSAGE(text.find(broken) == text.npos, key);
}

TEST_CASE("texts: missions and agents mention only places that exist in the game") {
    const Rules rules;
    std::set<std::string> there;
    for (const auto& sector : allSectors(rules)) there.insert(sector->sectorName);
    for (const Value& place : rules.texts.records("_Place")) {
        // The key of a place is the name of a sector. Only places without a sector are searched
        // for in the texts.
        if (there.contains(place["key"].text())) continue;
        for (const Language& language : LANGUAGES)
            for (const auto& [key, text] : allTexts(language.tag))
                if (key.starts_with("CodeString.Mission.") || key.starts_with("CodeString.Agent."))
                    CHECK_MESSAGE(text.find(place["text"].text()) == text.npos, language.tag << ' ' << key);
    }
}

TEST_CASE("texts: they name the level of the building that opens trade routes and allows shield generators") {
    const Rules rules;
    const struct {
        const char *itemClass, *stat;
        int least;
        std::vector<std::string> keys;
    } limits[] = {{"Surveillance", "MaxContracts", 2, {"TradeRouteDisplay.LockedReason"}},
                  {"Surveillance", "MaxContracts", 3, {"TradeRouteDisplay.LockedReasonMax"}},
                  {"CommandCenter",
                   "MaxShield",
                   3,
                   {"Mission.VUR_Ch7_M1.Situation", "Mission.SOV_Ch7_M1.Situation", "Mission.ROZ_Ch7_M1.Situation"}}};
    for (const auto& limit : limits) {
        // Climbs from level 1 to the first level with a large enough bonus, which is the level the
        // texts must name. If no level has one, the REQUIRE on the building ends the search after
        // the highest.
        int level = 1;
        auto allows = [&] {
            const auto building = rules.tables.getBuildingPrototypeByClassAndLevel(limit.itemClass, level);
            REQUIRE(building);
            return std::ranges::any_of(RecordStats::of(*building).mods, [&](auto& mod) {
                return mod.stat == RecordStats::number(limit.stat) && mod.flatBonus >= limit.least;
            });
        };
        while (!allows()) ++level;
        for (const Language& language : LANGUAGES) {
            const Texts texts = allTexts(language.tag);
            for (const std::string& key : limit.keys) {
                const std::string& text = texts.at("CodeString." + key);
                // The blank before the number keeps level 4 from being found in 14.
                CHECK_MESSAGE(text.find(" " + std::to_string(level)) != text.npos, text);
            }
        }
    }
}

TEST_CASE("texts: the client reads back what was written") {
    const Texts german = allTexts("de");
    const Value table = Value::parse(textTable(german));
    Texts read;
    for (const Value& entry : table["locStrings"].list()) read[entry["phrase"].text()] = entry["trans"].text();
    CHECK(read == german);
    // Two empty tables would also be equal; a known word rules that out.
    CHECK(read["CodeString.Shared.CancelBtn"] == "ABBRECHEN");
}
