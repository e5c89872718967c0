#pragma once
#include <string>

#include "enum/server/RequestEnum.h"
#include "enum/server/StarbaseTransactionStateEnum.h"

// The server tells how far something has come that the captain has ordered. It has so many milliseconds to go.
void hearOfWork(int token, int request, const std::string& id, double left,
                int state = StarbaseTransactionStateEnum::TIMER_RUNNING);

void workEverywhere();  // at what a grown base has
