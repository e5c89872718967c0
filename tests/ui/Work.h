#pragma once
#include <string>

#include "enum/server/RequestEnum.h"
#include "enum/server/StarbaseTransactionStateEnum.h"

// The server reports the state of ordered work. `request` is its RequestEnum value, `id` the building, ship or fleet,
// and `left` the remaining milliseconds.
void hearOfWork(int token, int request, const std::string& id, double left,
                StarbaseTransactionStateEnum state = StarbaseTransactionStateEnum::TIMER_RUNNING);

void workEverywhere();  // begins work of all kinds in the base of a Career::GROWN player
