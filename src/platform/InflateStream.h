#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

// Unpacks a bare deflate stream that comes in chunks. Each ends with a flush whose last four bytes, always the same,
// are left out; what was sent before stays known to the next.
class InflateStream {
public:
    InflateStream();
    ~InflateStream();
    void reset();  // a new stream begins

    // Adds a chunk to the bytes. False when it is damaged, or gives more than that: the stream is of no use then.
    bool add(std::span<const std::uint8_t> chunk, std::vector<std::uint8_t>& bytes, std::size_t most);

private:
    struct State;
    std::unique_ptr<State> _state;
};
