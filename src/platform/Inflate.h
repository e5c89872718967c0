#pragma once
#include <string>
#include <string_view>

// Unpacks a whole buffer: a bare deflate stream, or one with zlib's head and checksum. Throws when it is damaged or
// cut, or when more than the given number of bytes would come out.
std::string inflateRaw(std::string_view packed, std::size_t most);
std::string inflateZlib(std::string_view packed, std::size_t most);
