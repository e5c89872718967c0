#pragma once
#include "pavrel/View.h"
#include "tests/model/Captain.h"
#include "tests/platform/Display.h"
#include "tests/ui/Hand.h"

std::vector<ModuleSlot> fitOut(const IPrototype& hull);  // returns a module for every slot

enum class Career { NEW, GROWN };

// A player who uses the client in an off-screen window.
//     Player player;
//     player.open<StoreView>();
//     player.click("BUY");
struct Player : Captain, Display, Hand {
    explicit Player(const std::string& language = "en", double density = 1, Point size = {1280, 800},
                    Career career = Career::GROWN);
    ~Player();

    // Shows a window, and waits until it has slid in.
    template <class V>
    std::shared_ptr<V> open(const std::type_identity_t<std::function<void(V&)>>& setUp = {}) {
        auto view = showView<V>(setUp);
        pass(600);
        return view;
    }

    void pass(double milliseconds) override;  // advances the client's clock
    void settle();                            // waits until all pictures are loaded and nothing slides

private:
    void addNewBase();
    void addLargeBase();
};
