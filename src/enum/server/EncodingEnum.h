#pragma once

// How the payload of an incoming frame is written.
struct EncodingEnum {
    static constexpr int UNKNOWN = 0;
    static constexpr int BINARY = 1;
    static constexpr int JSON = 2;
    static constexpr int BSON = 3;
    static constexpr int BINARYZLIBCOMPRESSED = 4;
};
