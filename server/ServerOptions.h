#pragma once
#include <string>

// The options on the server's command line; USAGE explains them.
struct ServerOptions {
    std::string state = "castovar.state";
    std::string page;    // path of the page file; empty: none is written
    int port = 0;        // of the login server; 0: the same as last time, or any free one
    std::string refuse;  // the reason with which all logins are refused; empty: logins are allowed
    bool beginners = false;
    bool help = false;

    static ServerOptions read(int count, const char* const* words);  // throws an Error that names the wrong word
    static const char* const USAGE;
};
