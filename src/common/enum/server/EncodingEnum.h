#pragma once

// The format of an incoming frame's content.
struct EncodingEnum {
    static constexpr int UNKNOWN = 0;
    static constexpr int BINARY = 1;
    static constexpr int JSON = 2;
    static constexpr int BSON = 3;
    static constexpr int BINARYZLIBCOMPRESSED = 4;
};
