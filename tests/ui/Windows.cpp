#include "tests/ui/Windows.h"

#include <doctest/doctest.h>

#include <cstdlib>

#include "base/Chance.h"
#include "controller/sound/SoundController.h"
#include "pack/texts/Texts.h"
#include "tests/base/Leaks.h"

void lookThrough(const std::vector<Open>& windows, Career career) {
    FixedChance chance({});  // the same pictures each time
    const char* pictures = std::getenv("CASTOVAR_PICTURES");
    for (const Language& language : languages) {
        Player player(language.tag, 1, {1280, 800}, career);
        auto& sounds = player.context.get<SoundController>();  // they end in their own time
        sounds.toggleSFXMute();
        sounds.toggleMusicMute();
        int number = 0;
        for (const Open& open : windows) {
            ++number;
            auto view = open();
            const View& shown = *view;
            const std::string name = typeid(shown).name();
            CAPTURE(name);
            player.settle();
            for (const std::string& fault : player.faults()) FAIL_CHECK(language.tag << ": " << fault);
            if (pictures)
                player.save(std::string(pictures) + "/" + name.substr(name.find_first_not_of("0123456789")) +
                            (career == Career::NEW ? "-new-" : "-") + std::to_string(number) + "-" + language.tag +
                            ".png");
            view->destroy();
            view = nullptr;
            for (bool patient : {true, false})  // or it closes before its pictures have come
                checkLeavesNothing([&] {
                    auto again = open();
                    if (patient) player.settle();
                    again->destroy();
                    again = nullptr;
                    player.settle();
                });
        }
    }
}
