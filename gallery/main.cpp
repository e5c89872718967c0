#include <cctype>
#include <cstdlib>

#include "gallery/Gallery.h"
#include "platform/Program.h"
#include "platform/Stage.h"

// gallery [NUMBER OF A PAGE] [OPTIONS]
int main(int count, char** words) {
    int page = 0;
    if (count > 1 && std::isdigit(words[1][0])) {
        page = std::atoi(words[1]);
        words[1] = words[0];
        ++words;
        --count;
    }
    return Program::run(count, words, "gallery", [page](Context&) { stage().addChild(make<Gallery>(page)); });
}
