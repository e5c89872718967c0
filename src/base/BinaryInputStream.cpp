/*
 * Moves texts, sequence tokens and 64-bit numbers through a message buffer, and keeps the tables
 * that let two bytes stand for a repeated text. The stream hands a text to the selected cache, if
 * there is one, and the cache reads or writes its bytes through the same stream. Reader and writer
 * pass each new text to the same enter(), so their tables change alike as long as messages are
 * read in the order in which they were written. A baseline replaces a table together with its
 * count and capacity.
 */
#include "base/BinaryInputStream.h"

#include <algorithm>

#include "base/Error.h"
#include "base/Numbers.h"

namespace {

constexpr int BAD_TOKEN = 2001;
constexpr int END_OF_DATA = 2002;
constexpr int TEXT_TOO_LONG = 2003;
constexpr int TOO_MUCH_TEXT = 2010;
// Limit for the text that is read through a cache, in bytes. Two bytes stand for a whole cached text, so a small
// hostile message could otherwise fill the memory. The count starts again with each message and each baseline of a
// cache: the practice server's state file contains one for each account.
constexpr std::size_t MOST_TEXT = 64 << 20;
constexpr std::uint64_t SPREAD = 33331;  // chooses the slot of a full table that is overwritten

std::uint16_t textLength(std::size_t length) {
    if (length > 65535) throw Error(TEXT_TOO_LONG, "A text is too long for a message.");
    return std::uint16_t(length);
}

}  // namespace

void StringInputCache::readBaseline(BinaryInputStream& stream) {
    table.clear();
    _slots.clear();
    stream.checkToken();
    count = stream.read<std::uint32_t>();
    capacity = stream.read<std::uint16_t>();
    // `count` goes on rising when the table is full, so it can exceed the number of texts that
    // follow: count 500 with capacity 200 means 200 texts.
    std::uint32_t length = std::min<std::uint32_t>(count, capacity);
    for (std::uint32_t i = 0; i < length; ++i) table.push_back(stream.readUTFBytes(stream.read<std::uint16_t>()));
    stream.checkToken();
}

void StringInputCache::writeBaseline(BinaryInputStream& stream) const {
    stream.writeToken();
    stream.write(count);
    stream.write(capacity);
    for (const std::string& text : table) {
        stream.write(textLength(text.size()));
        stream.writeUTFBytes(text);
    }
    stream.writeToken();
}

// The first number is an index if it is below `capacity`, otherwise `capacity` plus the length of
// a new text. With capacity 100, 7 means table[7], and 105 announces five bytes. An index past the
// end of the table gives an empty text, not an error.
void StringInputCache::readUTF(BinaryInputStream& stream, std::string& text) {
    std::uint16_t index = stream.read<std::uint16_t>();
    if (index >= capacity) {
        text = stream.readUTFBytes(index - capacity);
        enter(text);
    } else if (index < table.size()) {
        text = table[index];
    } else {
        text.clear();
    }
}

void StringInputCache::writeUTF(BinaryInputStream& stream, const std::string& text) {
    // Built at the first write, as reading never looks up an index by text.
    if (_slots.empty())
        for (std::size_t i = 0; i < table.size(); ++i) _slots[table[i]] = std::uint16_t(i);
    if (auto known = _slots.find(text); known != _slots.end()) return stream.write(known->second);
    // Length and capacity share 16 bits: with capacity 1000, a new text may have at most 64535
    // bytes.
    stream.write(textLength(text.size() + capacity));
    stream.writeUTFBytes(text);
    enter(text);
}

void StringInputCache::enter(const std::string& text) {
    std::size_t slot = table.size();
    if (count < capacity) {
        table.push_back(text);
    } else if (capacity) {
        // Depends on `count` and `capacity` alone, so both sides overwrite the same slot: count 12
        // and capacity 10 give 399972 % 10 = 2.
        slot = count * SPREAD % capacity;
        if (slot >= table.size()) table.resize(slot + 1);
        // The table can hold a text twice; its entry goes only if it names the slot that is
        // overwritten.
        if (auto old = _slots.find(table[slot]); old != _slots.end() && old->second == slot) _slots.erase(old);
        table[slot] = text;
    }
    if (!_slots.empty() && capacity) _slots[text] = std::uint16_t(slot);
    ++count;
}

void BinaryInputStream::clear() {
    bytes.clear();
    position = 0;
    sequenceToken = FIRST_TOKEN;
    _cache = nullptr;
    _cachedText = 0;
}

void BinaryInputStream::checkToken() {
    if (read<std::int32_t>() != sequenceToken) {
        throw Error(BAD_TOKEN,
                    "Bad BinaryInputStream sequence token, the calling read() function does not match the Server data "
                    "sent.");
    }
    // Rises with each token, so a read function that took too many or too few bytes is noticed at
    // the next check.
    ++sequenceToken;
}

void BinaryInputStream::writeToken() {
    write(std::int32_t(sequenceToken++));
}

void BinaryInputStream::readStringCacheBaseline() {
    _cachedText = 0;
    if (_cache) _cache->readBaseline(*this);
}

void BinaryInputStream::readUTF(std::string& text) {
    if (!_cache) {
        text = readUTFBytes(read<std::uint16_t>());
        return;
    }
    _cache->readUTF(*this, text);
    _cachedText += text.size();
    if (_cachedText > MOST_TEXT) throw Error(TOO_MUCH_TEXT, "A message repeats its texts without end.");
}

std::string BinaryInputStream::readUTFBytes(std::size_t length) {
    const std::uint8_t* from = take(length);
    return std::string(reinterpret_cast<const char*>(from), length);
}

void BinaryInputStream::writeInt64(double value) {
    // Rounding down suits negative numbers, because readInt64() adds the low half as unsigned: -1
    // has the high half -1, and -4294967296 + 4294967295 is -1 again.
    write(toInt(std::floor(value / 4294967296.0)));
    write(toInt(value));
}

void BinaryInputStream::writeUTF(const std::string& text) {
    if (_cache) return _cache->writeUTF(*this, text);
    write(textLength(text.size()));
    writeUTFBytes(text);
}

void BinaryInputStream::endOfData() {
    throw Error(END_OF_DATA, "End of data");
}
