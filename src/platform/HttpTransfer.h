#pragma once
#include "platform/Network.h"

// The real request: all of them share one thread. The address is whole.
std::shared_ptr<Transfer> startHttpTransfer(HttpRequest request);

// "name=value&…", each escaped.
std::string formOf(const std::vector<std::pair<std::string, std::string>>& fields);

// The blanks and backslashes that names of files bring along.
std::string escapedAddress(const std::string& address);
