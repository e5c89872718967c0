#pragma once

// States of a transaction. PENDING means that the server hasn't answered yet.
enum class StarbaseTransactionStateEnum : int {
    PENDING = -1,
    UNKNOWN = 0,
    FAILED = 1,
    SAVING = 2,
    SAVED = 3,
    TIMER_RUNNING = 4,
    TIMER_DONE = 5,
    CANCELLED = 6,
};
