/*
 * Registers music, effects, voices and lessons as MP3 files, each with a function that makes its
 * sound. Music and effects are stereo and may loop; spoken lines have one channel and stop at
 * their end.
 */
#include "pack/core/Pack.h"
#include "pack/sound/Drawing.h"
#include "pack/sound/Effects.h"
#include "pack/sound/Mp3.h"
#include "pack/sound/Music.h"
#include "pack/sound/Voices.h"

using namespace sound;

namespace {

void add(Pack& pack, const std::string& name, const std::function<Stereo()>& make, int channels, Ending ending) {
    // Both functions capture copies, because the name is a temporary of the caller. Each calls
    // make() anew, so the picture matches the file only if make() gives the same sound every time.
    pack.file(
        "sounds/" + name + ".mp3", [=] { return mp3(make(), channels, ending); },
        [=] {
            return Pack::Pictures{{name, drawn(make())}};
        });
}

}  // namespace

void addSound(Pack& pack) {
    auto ending = [](bool goesRound) { return goesRound ? Ending::GOES_ROUND : Ending::STOPS; };
    pack.group("sound", "sound");
    for (const Piece& piece : music()) add(pack, "music/MUSIC_" + piece.file, piece.play, 2, ending(piece.goesRound));
    for (const Effect& effect : effects()) add(pack, "sfx/" + effect.file, effect.make, 2, ending(effect.goesRound));
    pack.group("voices", "sound");
    for (const Line& line : voices()) add(pack, "vo/" + line.file, line.speak, 1, Ending::STOPS);
    pack.group("lessons", "sound texts");
    for (const Line& line : lessons()) add(pack, "vo/" + line.file, line.speak, 1, Ending::STOPS);
}
