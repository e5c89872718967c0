#pragma once
#include <bit>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class BinaryInputStream;

// Texts that the server sends once and refers to by index afterwards. Both sides add them by the same rule, so their
// tables stay equal as long as every message that uses the cache is read in order.
class StringInputCache {
public:
    void readBaseline(BinaryInputStream& stream);
    void writeBaseline(BinaryInputStream& stream) const;
    void readUTF(BinaryInputStream& stream, std::string& text);
    void writeUTF(BinaryInputStream& stream, const std::string& text);

    std::uint32_t count = 0;
    std::uint16_t capacity = 0;
    std::vector<std::string> table;

private:
    void enter(const std::string& text);

    std::unordered_map<std::string, std::uint16_t> _slots;  // index by text, for the writer
};

// A big-endian buffer from which messages are read, and to which they are written.
class BinaryInputStream {
public:
    static constexpr int FIRST_TOKEN = 1000000000;

    BinaryInputStream() = default;
    explicit BinaryInputStream(std::vector<std::uint8_t> bytes) : bytes(std::move(bytes)) {}

    std::vector<std::uint8_t> bytes;
    std::size_t position = 0;
    std::size_t bytesAvailable() const { return bytes.size() - position; }
    void clear();  // empties the buffer and deselects the text cache; the caches keep their texts

    int sequenceToken = FIRST_TOKEN;
    void checkToken();
    void writeToken();

    // The text caches of two kinds of messages, which last as long as the connection. Battles have caches of their own.
    StringInputCache sectorAlwaysVisibleStringInputCache;
    StringInputCache starbaseBaselineStringInputCache;
    void setStringInputCache(StringInputCache* cache) { _cache = cache; }
    StringInputCache* stringInputCache() const { return _cache; }
    void readStringCacheBaseline();

    template <class T>
    T read() {
        T value;
        std::memcpy(&value, take(sizeof(T)), sizeof(T));
        if constexpr (sizeof(T) == 2) return T(__builtin_bswap16(std::uint16_t(value)));
        if constexpr (sizeof(T) == 4) return T(__builtin_bswap32(std::uint32_t(value)));
        if constexpr (sizeof(T) == 8) return T(__builtin_bswap64(std::uint64_t(value)));
        return value;
    }
    template <class T>
    void write(T value) {
        for (std::size_t i = sizeof(T); i--;) bytes.push_back(std::uint8_t(std::make_unsigned_t<T>(value) >> 8 * i));
    }

    // a real number takes four bytes in incoming messages
    double readDouble() { return std::bit_cast<float>(read<std::uint32_t>()); }
    double readInt64() {
        double high = read<std::int32_t>();
        return high * 4294967296.0 + read<std::uint32_t>();
    }
    void readUTF(std::string& text);  // from the selected text cache, if any
    std::string readUTF() {
        std::string text;
        readUTF(text);
        return text;
    }
    std::string readUTFBytes(std::size_t length);
    void writeFloat(double value) { write(std::bit_cast<std::uint32_t>(float(value))); }
    void writeDouble(double value) { write(std::bit_cast<std::uint64_t>(value)); }
    void writeInt64(double value);
    void writeUTF(const std::string& text);  // through the selected text cache, if any
    void writeUTFBytes(std::string_view text) { bytes.insert(bytes.end(), text.begin(), text.end()); }

private:
    const std::uint8_t* take(std::size_t count) {
        if (bytesAvailable() < count) endOfData();
        const std::uint8_t* from = bytes.data() + position;
        position += count;
        return from;
    }
    [[noreturn]] static void endOfData();

    StringInputCache* _cache = nullptr;
    // bytes of text that were read through a cache since clear() or the latest cache baseline
    std::size_t _cachedText = 0;
};
