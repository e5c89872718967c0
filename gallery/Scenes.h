#pragma once
#include <string>

#include "tests/service/server/BattleTeller.h"

class Context;
class Game;
struct StarbaseBaselineResponse;

// The game's places for the gallery and the benchmarks: a starbase, a sector and a battle with all kinds of objects.
// The client gets them in messages, as from a server.
class Scenes {
public:
    explicit Scenes(Context& context);
    ~Scenes();
    Scenes(const Scenes&) = delete;

    // Each enter function ends the scene before. `people` is a FactionEnum.
    void enterStarbase(const std::string& people);            // a row of buildings for each level and each state
    void enterSector(const std::string& people, int fleets);  // a fifth of the fleets is in view
    void enterBattle(const std::string& people, int ships);   // half of the ships on either side, all of them firing
    void leave();

    void step(double seconds);  // lets this time pass in the scene

private:
    void enter(const char* state);
    void show();
    void beginUpgrades();
    void sendBaseline(const std::string& people, void (*fill)(StarbaseBaselineResponse&) = nullptr);

    Context& _context;
    Game& _game;
    std::weak_ptr<Game> _living;
    const char* _cleanup = nullptr;
    double _time = 0;
    BattleTeller _server;
    std::unique_ptr<BattleData> _battle;
};
