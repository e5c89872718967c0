#pragma once
#include <string>

// New buildings, ships and trade routes get an id from the client, such as "Harrow.clientside_ship.2". It is replaced
// as soon as the server has sent its own.
std::string clientID(const std::string& kind, int number);
bool isClientID(const std::string& id);
