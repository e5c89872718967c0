#include "pack/core/Pack.h"
#include "pack/sound/Mp3.h"
#include "pack/sound/Music.h"

using namespace sound;

void addSound(Pack& pack) {
    pack.group("sound", "sound texts");
    for (const Piece& piece : music()) {
        pack.file("sounds/music/MUSIC_" + piece.file + ".mp3",
                  [=] { return mp3(piece.play(), 2, piece.goesRound ? Ending::GOES_ROUND : Ending::STOPS); });
    }
}
