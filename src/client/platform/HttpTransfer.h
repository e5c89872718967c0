#pragma once
#include "platform/Network.h"

// Starts a request. All requests share one thread. The URL must have a scheme.
std::shared_ptr<Transfer> startHttpTransfer(HttpRequest request);

// "name=value&…", with names and values escaped.
std::string formOf(const std::vector<std::pair<std::string, std::string>>& fields);

// Escapes blanks and other characters that addresses may not contain, and turns backslashes into slashes: addresses
// that are built from file names have both.
std::string escapedAddress(const std::string& address);
