#pragma once

// States of a transaction. PENDING means that the server hasn't answered yet.
struct StarbaseTransactionStateEnum {
    static constexpr int PENDING = -1;
    static constexpr int UNKNOWN = 0;
    static constexpr int FAILED = 1;
    static constexpr int SAVING = 2;
    static constexpr int SAVED = 3;
    static constexpr int TIMER_RUNNING = 4;
    static constexpr int TIMER_DONE = 5;
    static constexpr int CANCELLED = 6;
};
