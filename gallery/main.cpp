/*
 * Starts the program with the gallery on its stage, after taking an optional page number off the
 * command line.
 */
#include <cstdlib>

#include "gallery/Gallery.h"
#include "gallery/Pages.h"
#include "platform/DebugConsoleView.h"
#include "platform/Program.h"
#include "platform/Stage.h"

// Usage: gallery [NUMBER OF A PAGE] [OPTIONS OF THE CLIENT]
int main(int argc, char** argv) {
    int page = 0;
    if (argc > 1 && argv[1][0] != '-') {
        // Pages count from 1 for the user and from 0 inside: "3" gives 2.
        page = std::atoi(argv[1]) - 1;
        ++argv;
        --argc;
    }
    return Program::run(argc, argv, "Castovar gallery", [page](Context& context) {
        bindGame(context);
        stage().addChild(make<Gallery>(page));
        stage().addChild(make<DebugConsoleView>("§"));
    });
}
