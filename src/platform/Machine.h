#pragma once
#include <string>

// What the client may tell of the computer that it runs on.
struct Machine {
    static std::string processor();  // "x86_64"
    static std::string system();     // "Linux 6.1.0"
    static std::string version();    // of this program, as "LNX 1,0,0,0"
};
