#include "tests/ui/Windows.h"

#include <doctest/doctest.h>

#include <cstdlib>

#include "base/Chance.h"
#include "controller/sound/SoundController.h"
#include "model/player/CurrentUser.h"
#include "pack/texts/Texts.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "tests/base/Leaks.h"
#include "tests/controller/Proxy.h"
#include "util/CommonFunctionUtil.h"

namespace {

// A player with a connection, and with a world beneath the windows that counts the mouse events it gets.
struct Clicker : Proxy, Player {
    explicit Clicker(Career career) : Player("en", 1, {1280, 800}, career) {
        connect(context);
        context.get<CommonFunctionUtil>();  // opens the palladium shop
        currentUser().wallet.overridePremium(100'000);
        auto world = layer(ViewEnum::UI).addChild(make<Container>());
        world->drawing().fill(0, 0).rectangle(0, 0, 1280, 800);
        for (auto* signal : {&world->mouseDown, &world->mouseUp, &world->click})
            signal->add(on<&Count::add>(worldEvents.get()));
    }
    struct Count : Object {
        void add() { ++number; }
        int number = 0;
    };
    std::shared_ptr<Count> worldEvents = make<Count>();

    // Describes the immediate effects of a click: visible texts, sent bytes, events in the world, and open windows.
    std::string describeState() {
        std::string all = sight() + "; sent " + std::to_string(network.sockets[0]->sent.size()) + "; beneath " +
                          std::to_string(worldEvents->number) + "; open";
        for (const auto& view : ViewController::instance().currentViews()) {
            const View& shown = *view;
            all += std::string(view->closing() ? " -" : " ") + typeid(shown).name();
        }
        return all;
    }
};

// Finds all objects that can be clicked, except those for which the second click of a double click counts.
void findClickable(const Container& in, std::vector<std::shared_ptr<Interactive>>& found) {
    for (const auto& child : in.children()) {
        auto one = std::dynamic_pointer_cast<Interactive>(child);
        if (!one || !one->visible() || one->repeats) continue;
        if (one->handCursor)
            found.push_back(one);
        else if (auto inner = dynamic_cast<Container*>(child.get()))
            findClickable(*inner, found);
    }
}

void clickTwiceOnAll(const std::vector<Open>& windows, Career career) {
    Clicker player(career);
    auto& views = ViewController::instance();
    for (const Open& open : windows) {
        std::shared_ptr<View> view;
        for (std::size_t next = 0;; ++next) {
            if (!view || view->closing() || views.currentViews().size() > 1) {
                for (auto& one : std::vector(views.currentViews())) one->destroy();
                player.pass(600);
                view = open();
                player.pass(600);
            }
            std::vector<std::shared_ptr<Interactive>> targets;
            findClickable(*view, targets);
            if (next >= targets.size()) break;
            const Point at = targets[next]->toGlobal(targets[next]->extent().center());
            const View& shown = *view;
            const std::string name = typeid(shown).name();
            CAPTURE(name);
            CAPTURE(at.x);
            CAPTURE(at.y);
            std::string once;
            player.clickTwice(at, [&] { once = player.describeState(); });
            CHECK(player.describeState() == once);
        }
        for (auto& one : std::vector(views.currentViews())) one->destroy();
        player.pass(600);
    }
}

// Opens the windows with tables that lack all optional data. Some notices have nothing to show then, and stay closed.
void openAllBare(const std::vector<Open>& windows, Career career) {
    BareTables tables;
    Player player("en", 1, {1280, 800}, career);
    for (const Open& open : windows) {
        auto view = open();
        if (!view) continue;
        const View& shown = *view;
        const std::string name = typeid(shown).name();
        CAPTURE(name);
        player.settle();
        for (const std::string& fault : player.faults()) FAIL_CHECK("bare: " << fault);
        view->destroy();
        view = nullptr;
        player.settle();
    }
}

}  // namespace

void lookThrough(const std::vector<Open>& windows, Career career) {
    FixedChance chance({});  // the same pictures in each run
    const char* pictures = std::getenv("CASTOVAR_PICTURES");
    for (const Language& language : LANGUAGES) {
        Player player(language.tag, 1, {1280, 800}, career);
        auto& sounds = player.context.get<SoundController>();  // muted, as sounds go on after a window has closed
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
            for (bool patient : {true, false})  // false: it closes before its pictures have loaded
                checkLeavesNothing([&] {
                    auto again = open();
                    if (patient) player.settle();
                    again->destroy();
                    again = nullptr;
                    player.settle();
                });
        }
    }
    openAllBare(windows, career);
    clickTwiceOnAll(windows, career);
}
