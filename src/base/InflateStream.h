#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

// Unpacks a bare deflate stream that arrives in chunks. Each chunk ends with a flush, but without the flush's last four
// bytes, which are always the same. Chunks refer to earlier ones, so none may be left out.
class InflateStream {
public:
    InflateStream();
    ~InflateStream();
    void reset();  // a new stream begins

    // Unpacks a chunk and appends the result to `bytes`. False if the chunk is damaged or `bytes` becomes longer than
    // `most`: the stream can't be used any more until reset().
    bool add(std::span<const std::uint8_t> chunk, std::vector<std::uint8_t>& bytes, std::size_t most);

private:
    struct State;
    std::unique_ptr<State> _state;
};
