#pragma once
#include <string>

// What the server was started with.
struct ServerOptions {
    std::string state = "castovar.state";
    std::string page;    // empty: no page file is written
    int port = 0;        // of the login; 0: the last one, or any free one
    std::string refuse;  // why nobody may sign in
    bool beginners = false;
    bool help = false;

    static ServerOptions read(int count, const char* const* words);  // throws an Error that names the wrong word
    static const char* const USAGE;
};
