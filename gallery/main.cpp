#include <cstdlib>
#include <cstring>

#include "gallery/Gallery.h"
#include "platform/DebugConsoleView.h"
#include "platform/Program.h"
#include "platform/Stage.h"

// gallery [--page NUMBER] [the options of the client]
int main(int argc, char** argv) {
    int page = 0;
    if (argc > 2 && std::strcmp(argv[1], "--page") == 0) {
        page = std::atoi(argv[2]) - 1;
        argv[2] = argv[0];
        argv += 2;
        argc -= 2;
    }
    return Program::run(argc, argv, "Castovar gallery", [page](Context&) {
        stage().addChild(make<Gallery>(page));
        stage().addChild(make<DebugConsoleView>("§"));
    });
}
