#pragma once
#include <string>

// Data about this computer and program, for the log.
struct Machine {
    static std::string processor();  // "x86_64"
    static std::string system();     // "Linux 6.1.0"
    static std::string version();    // of this program, as "LNX 1,0,0,0"
};
