#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class IResponse;

// The recording of a battle: the frames of all messages that viewers were sent, as one compressed stream.
class Recording {
public:
    Recording();
    ~Recording();

    void add(IResponse& message);
    void finish(const std::vector<std::string>& victors, int tick, int timeStep);
    const std::string& bytes() const { return _bytes; }

private:
    class Packer;
    void write(const IResponse& message, int encoding, const std::vector<std::uint8_t>& payload);

    std::string _bytes;
    std::unique_ptr<Packer> _packer;
};
