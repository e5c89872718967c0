/*
 * Builds provisional ids from the player's name, and recognises them by the word "clientside"
 * anywhere in the text.
 */
#include "model/player/ClientID.h"

#include "model/player/CurrentUser.h"

std::string clientID(const std::string& kind, int number) {
    return currentUser().name + ".clientside_" + kind + "." + std::to_string(number);
}

bool isClientID(const std::string& id) {
    return id.find("clientside") != std::string::npos;
}
