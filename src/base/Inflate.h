#pragma once
#include <string>
#include <string_view>

// Unpacks a whole buffer: a bare deflate stream, or one with zlib's header and checksum. Throws if the buffer is
// damaged or incomplete, or if more than `most` bytes would come out.
std::string inflateRaw(std::string_view packed, std::size_t most);
std::string inflateZlib(std::string_view packed, std::size_t most);
