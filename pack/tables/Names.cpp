/*
 * Builds composed texts from the _Name records in table order, so a record can use a text that an
 * earlier one has added.
 */
#include "pack/tables/Names.h"

#include "base/Numbers.h"
#include "pack/tables/GameTables.h"

namespace {

void fill(std::string& text, const std::string& token, const std::string& value) {
    // The search goes on behind the inserted value, so a value that contains the token itself
    // can't make it loop forever.
    for (std::size_t at = text.find(token); at != text.npos; at = text.find(token, at + value.size()))
        text.replace(at, token.size(), value);
}

}  // namespace

void addNames(std::map<std::string, std::string>& texts) {
    auto written = [&](const Value& key) {
        auto found = texts.find(key.text());
        return found == texts.end() ? std::string() : found->second;
    };
    for (const Value& record : GameTables::game().records("_Name")) {
        std::string text = record["text"] ? record["text"].text() : written(record["pattern"]);
        if (text.empty()) continue;  // the checker reports it
        fill(text, "[[Name]]", written(record["name"]));
        fill(text, "[[Number]]", numberText(record["number"].number()));
        texts.emplace(record["key"].text(), text);
    }
}
