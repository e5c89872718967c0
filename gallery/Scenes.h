#pragma once
#include <string>

#include "tests/service/server/BattleTeller.h"

class Context;
class Game;

// The places of the world, told as a server would tell them, with everything in them that there is. They are there to
// be looked at and to be measured.
class Scenes {
public:
    explicit Scenes(Context& context);
    ~Scenes();
    Scenes(const Scenes&) = delete;

    // Each leaves the one before. A people is one of FactionEnum.
    void enterStarbase(const std::string& people);            // a row for each level and each state
    void enterSector(const std::string& people, int fleets);  // a fifth of them in view
    void enterBattle(const std::string& people, int ships);   // half of them on either side, all of them firing
    void leave();

    void step(double seconds);  // of the server's time

private:
    void enter(const char* state);
    void show();
    void beginWorks();
    void tell(const std::string& people, bool withBase);

    Context& _context;
    Game& _game;
    std::weak_ptr<Game> _living;
    const char* _cleanup = nullptr;
    double _time = 0;
    BattleTeller _server;
    std::unique_ptr<BattleData> _battle;
};
