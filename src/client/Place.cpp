/*
 * Compares the shared application state with a different state name in each function, and reads it
 * anew on every call, so no result is cached.
 */
#include "Place.h"

#include "Application.h"
#include "event/StateEvent.h"

bool isInStarbase() {
    return application->STATE == StateEvent::GAME_STARBASE;
}

bool isInSector() {
    return application->STATE == StateEvent::GAME_SECTOR;
}

bool isInBattle() {
    return application->STATE == StateEvent::GAME_BATTLE;
}

bool isEnteringSector() {
    return application->STATE == StateEvent::GAME_SECTOR_INIT;
}

bool isEnteringBattle() {
    return application->STATE == StateEvent::GAME_BATTLE_INIT;
}
