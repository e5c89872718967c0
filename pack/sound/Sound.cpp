#include "pack/core/Pack.h"
#include "pack/sound/Effects.h"
#include "pack/sound/Mp3.h"
#include "pack/sound/Music.h"
#include "pack/sound/Voices.h"

using namespace sound;

void addSound(Pack& pack) {
    pack.group("sound", "sound");
    for (const Piece& piece : music()) {
        pack.file("sounds/music/MUSIC_" + piece.file + ".mp3",
                  [=] { return mp3(piece.play(), 2, piece.goesRound ? Ending::GOES_ROUND : Ending::STOPS); });
    }
    for (const Effect& effect : effects()) {
        pack.file("sounds/sfx/" + effect.file + ".mp3",
                  [=] { return mp3(effect.make(), 2, effect.goesRound ? Ending::GOES_ROUND : Ending::STOPS); });
    }
    pack.group("voices", "sound texts");
    for (const Line& line : voices()) {
        pack.file("sounds/vo/" + line.file + ".mp3", [=] { return mp3(line.speak(), 1); });
    }
}
