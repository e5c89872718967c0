/*
 * Takes the processor and system names from uname(), and gives the program's version as a fixed
 * text.
 */
#include "platform/Machine.h"

#include <sys/utsname.h>

namespace {

utsname names() {
    // Zeroed, so the names are empty if uname() fails.
    utsname names{};
    uname(&names);
    return names;
}

}  // namespace

std::string Machine::processor() {
    return names().machine;
}

std::string Machine::system() {
    utsname all = names();
    return std::string(all.sysname) + " " + all.release;
}

std::string Machine::version() {
    return "LNX 1,0,0,0";
}
