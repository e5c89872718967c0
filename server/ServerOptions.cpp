/*
 * Turns the words of the command line into a ServerOptions, one option at a time. Options that
 * aren't given keep the defaults of the struct, and of an option that is given twice the last one
 * counts. The first wrong word ends the reading with an Error.
 */
#include "server/ServerOptions.h"

#include <algorithm>

#include "base/Error.h"
#include "base/Numbers.h"

namespace {

constexpr int BAD_OPTION = 8004;
constexpr const char* REASONS[] = {"banned", "suspension", "maintenance", "forbidden"};

[[noreturn]] void fail(const std::string& text) {
    throw Error(BAD_OPTION, text + " (--help lists the options)");
}

}  // namespace

const char* const ServerOptions::USAGE =
    "--state FILE      where everything is kept; castovar.state\n"
    "--page-file FILE  writes the settings by which the client finds this server: castovar --page FILE\n"
    "--port NUMBER     of the login server; by itself it takes a free one and stays with it\n"
    "--beginners       new captains begin with a small base and the training\n"
    "--refuse REASON   lets nobody in: banned, suspension, maintenance or forbidden\n"
    "--help            this text\n";

ServerOptions ServerOptions::read(int count, const char* const* words) {
    constexpr double LAST_PORT = 65535;
    ServerOptions options;
    for (int i = 1; i < count; ++i) {
        std::string option = words[i];
        // Moves the loop's own index, so that the value isn't read as an option afterwards: in
        // "--port 8000 --beginners" it takes word 2, and the loop goes on with word 3.
        auto value = [&]() -> std::string {
            if (i + 1 == count) fail(option + " lacks its value");
            return words[++i];
        };
        if (option == "--state") {
            options.state = value();
        } else if (option == "--page-file") {
            options.page = value();
        } else if (option == "--port") {
            double port = textNumber(value());
            // Put as a negation, this refuses NaN as well, for which both comparisons are false.
            // It has to come before the conversion to int, which is undefined for numbers out of
            // range.
            if (!(port >= 1 && port <= LAST_PORT)) fail("--port takes a number from 1 to 65535");
            options.port = int(port);
        } else if (option == "--beginners") {
            options.beginners = true;
        } else if (option == "--refuse") {
            options.refuse = value();
            if (!std::ranges::count(REASONS, options.refuse)) fail("Nobody is refused for \"" + options.refuse + "\"");
        } else if (option == "--help") {
            options.help = true;
        } else {
            fail("There is no option " + option);
        }
    }
    return options;
}
