/*
 * Reads and writes the things that a player owns, with one fields method per record for both
 * directions. Values that no member keeps are passed over with unused, so that the values after
 * them stay in place. Some methods also adjust what they moved: health is kept from falling below
 * 0, a research id is cut into base and owner, and cargo amounts are added up. Bookmarks go
 * another way: text packs them into one JSON string, and fields unpacks it again.
 */
#include "service/server/incoming/data/StarbaseRecords.h"

#include <algorithm>

#include "base/Fields.h"
#include "base/Log.h"

namespace {

const Logger logger("StarbaseRecords");

// The part of an id before the first occurrence of a word; empty if the id doesn't contain it.
std::string before(const std::string& id, const char* word) {
    // The first match counts. From "p7.base1.research.x", the word ".research" gives "p7.base1"
    // and ".base" gives "p7".
    std::size_t end = id.find(word);
    return end == std::string::npos ? "" : id.substr(0, end);
}

}  // namespace

// The sector's values are spread over the record: its id comes near the start, its prototype and
// seed at the end. All of them go straight into the sector object, so the pointer must not be null
// in either direction.
void BaseData::fields(Fields& f) {
    persisted(f, id);
    f.str(sector->id);
    f.str(ownerID);
    // The order of this list is the order in which the four amounts are sent.
    for (auto one : {&Resources::alloy, &Resources::synthetic, &Resources::energy, &Resources::credits}) {
        unsigned amount = unsigned(stock.*one);  // limited to 32 bits
        f.i64(amount);
        // This runs when writing too, so afterwards the stock holds the converted amount in both
        // directions.
        stock.*one = amount;
    }
    f.i64(lastUpdateTimeUTCMillis);
    f.i64(bubbleEnds);
    f.i32(baseRating);
    f.unused(Fields::I32);
    f.f32(sectorLocationX);
    f.f32(sectorLocationY);
    f.str(sector->prototype);
    f.i32(sector->appearanceSeed);
    f.token();
}

void BuildingData::fields(Fields& f) {
    persisted(f, id);
    f.str(type);
    f.str(baseID);
    f.str(playerOwnerID);
    f.i32(baseX);
    f.i32(baseY);
    f.f32(currentHealth);
    // The order of the arguments matters: max returns its first argument unless that is less than
    // the second, and a comparison with not-a-number is false. With the arguments swapped,
    // not-a-number would remain.
    currentHealth = std::max(0.0, currentHealth);  // also turns not-a-number into 0
    f.i32(buildState);
    // The installed modules come before those of the refit. Both lists have the same form, so only
    // the order tells them apart.
    moduleSlots(f, modules);
    moduleSlots(f, refitModules);
    f.token();
}

void ResearchData::fields(Fields& f) {
    persisted(f, id);
    // Neither of these two is sent. They can only be derived after the id was read, and they are
    // derived again on writing, which replaces values that were set by hand.
    baseID = before(id, ".research");
    playerOwnerID = before(id, ".base");
    f.str(prototype);
    f.i32(buildState);
    f.token();
}

void BuffData::fields(Fields& f) {
    persisted(f, id);
    f.str(prototype);
    // A text that isn't kept, between the prototype and the base.
    f.unused(Fields::STR);
    f.str(baseID);
    f.str(playerOwnerID);
    f.i64(began);
    f.i64(ends);
    f.token();
}

// The terms of the contract are floats, while reputation and times are 64-bit integers. Three
// values near the end aren't kept, but their types still have to match what is sent.
void TradeRouteData::fields(Fields& f) {
    persisted(f, id);
    f.str(factionPrototype);
    f.str(baseID);
    f.i64(reputation);
    f.i64(offerExpires);
    f.str(contractPrototype);
    f.f32(productivity);
    f.f32(payout);
    f.f32(duration);
    f.f32(frequency);
    f.f32(security);
    f.i64(reputationWhenBegun);
    f.i64(began);
    f.i64(end);
    f.unused(Fields::I32);
    f.f32(bribe);
    f.unused(Fields::F32);
    f.unused(Fields::F32);
    f.flag(offerRejected);
    f.token();
}

void FleetData::fields(Fields& f) {
    persisted(f, id);
    f.str(ownerID);
    f.str(sector);
    f.str(starbaseID);
    f.str(name);
    f.f32(sectorLocationX);
    f.f32(sectorLocationY);
    f.f32(currentHealth);
    // There is no upper limit: -0.25 becomes 0, but 1.2 stays 1.2.
    currentHealth = std::max(0.0, currentHealth);
    f.i32(level);
    f.i64(currentCargo);
    // The cargo is sent as three amounts, of which the first was read above. Reading 100, 20 and 5
    // gives a sum of 125. Writing sends 125, 0 and 0, so the sum survives although the division
    // into resources doesn't.
    for (int resource = 2; resource <= 3; ++resource) {
        double more = 0;
        f.i64(more);
        currentCargo += more;
    }
    f.i64(cargoCapacity);
    f.f32(loadSpeed);
    f.str(defendTarget);
    f.token();
}

void ShipData::fields(Fields& f) {
    persisted(f, id);
    f.str(prototype);
    f.str(ownerID);
    f.str(fleetOwner);
    f.i32(positionIndex);
    f.str(shipName);
    // Two texts between the name and the health that aren't kept.
    f.unused(Fields::STR);
    f.unused(Fields::STR);
    f.f32(currentHealth);
    currentHealth = std::max(0.0, currentHealth);
    f.i32(buildState);
    moduleSlots(f, modules);
    moduleSlots(f, refitModules);
    f.token();
}

void MissionData::fields(Fields& f) {
    persisted(f, id);
    f.str(missionPrototype);
    f.str(playerOwner);
    f.str(transgate);
    f.str(sector);
    f.i32(progress);
    f.flag(accepted);
    f.flag(rewardAccepted);
    // This text separates the flags from the transgate's position and isn't kept.
    f.unused(Fields::STR);
    f.f32(transGateSectorLocationX);
    f.f32(transGateSectorLocationY);
    f.token();
}

void BlueprintData::fields(Fields& f) {
    persisted(f, id);
    f.str(blueprintPrototype);
    f.str(playerOwner);
    f.i32(partsCollected);
    f.i32(partsCollectedBank);
    f.token();
}

// Packs the bookmarks into an object with a single list. Without bookmarks the result is an empty
// text instead of an object with an empty list, and fields treats that case separately.
std::string BookmarksData::text() const {
    if (bookmarks.empty()) return "";
    Value::List entries;
    for (const BookmarkData& bookmark : bookmarks) {
        // Reading goes through BookmarkData::fields, not through this list of names, so a new
        // value in a bookmark has to be added in both places.
        entries.push_back(Value::Map{{"name", bookmark.name},
                                     {"sector", bookmark.sector},
                                     {"SectorProto", bookmark.sectorPrototype},
                                     {"NameProto", bookmark.sectorNamePrototype},
                                     {"EnumProto", bookmark.sectorEnumPrototype},
                                     {"x", bookmark.x},
                                     {"y", bookmark.y},
                                     {"index", bookmark.index}});
    }
    return Value(Value::Map{{"bookmarks", entries}}).json();
}

void BookmarksData::fields(Fields& f) {
    // The local variable hides the method of the same name, hence the explicit this. For reading
    // it only has to be an empty string to receive the text.
    std::string text = f.reads() ? "" : this->text();
    f.str(text);
    // Writing is finished once the text is sent. When an empty text is read, the present bookmarks
    // stay as they are.
    if (!f.reads() || text.empty()) return;
    // Cleared before parsing, so the old bookmarks are gone even if the new text turns out to be
    // unreadable.
    bookmarks.clear();
    Value document;
    try {
        document = Value::parse(text);
    } catch (const std::exception&) {
        // The exception ends here, so one bad text doesn't interrupt the reading of the rest of
        // the message.
        logger.warn("The stored bookmarks can't be read.");
    }
    for (const Value& entry : document["bookmarks"].list()) {
        Fields inner = Fields::json(entry);
        const Value& index = entry["index"];  // most servers leave it out: the position in the list is used then
        // The reference is valid only until the next emplace_back, which may move the elements.
        BookmarkData& bookmark = bookmarks.emplace_back();
        // The new bookmark is already counted in the size, so 1 is subtracted: the third entry
        // without an index gets 2.
        bookmark.index = index.is(Value::NUMBER) ? index.integer() : int(bookmarks.size()) - 1;
        bookmark.fields(inner);
    }
}

// Passes over one crew member without storing anything. The types have to match the sent values
// one by one, or everything after this record would be read from the wrong place.
void unusedCrewMember(Fields& f) {
    f.token();
    f.unused(Fields::STR);  // fleet
    f.unused(Fields::STR);  // prototype
    f.unused(Fields::I32);  // rarity
    f.unused(Fields::STR);  // rank
    f.unused(Fields::STR);  // player
    f.unused(Fields::I64);  // first name
    f.unused(Fields::I64);  // last name
    f.unused(Fields::I64);  // experience
    f.unused(Fields::I32);  // state
    f.unused(Fields::I64);  // training started
    f.unused(Fields::I64);  // training ends
    f.unused(Fields::FLAG);
    f.unused(Fields::I64);  // pending experience
    // Four texts of the same kind, one for each slot.
    for (int slot = 1; slot <= 4; ++slot) f.unused(Fields::STR);
    f.token();
}

// A shorter form with its own layout: the rank comes before the rarity, and the names are texts
// instead of 64-bit numbers. The two functions can't replace each other.
void unusedCrewInfo(Fields& f) {
    f.token();
    f.unused(Fields::STR);  // prototype
    f.unused(Fields::STR);  // rank
    f.unused(Fields::I32);  // rarity
    f.unused(Fields::STR);  // first name
    f.unused(Fields::STR);  // last name
    f.token();
}
