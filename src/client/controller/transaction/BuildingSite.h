#pragma once
#include "base/Context.h"

class BuildingVO;
class Game;
class StarbaseFactory;
class StarbaseModel;
class StarbaseSystem;
class TransactionModel;

// Adds, removes and moves the player's buildings: in the model, and on the screen while it shows the base.
class BuildingSite : public Injectable {
public:
    void inject(Context& context) override;

    void add(const std::shared_ptr<BuildingVO>& building);
    // Shows buildings that have become part of the model or were moved in it without this class. A building whose move
    // the server hasn't answered yet stays where the player has placed it.
    void showAll();
    void remove(const std::string& id);
    // While the player is placing the building by hand, this only changes the place to which it returns if he cancels.
    void move(BuildingVO& building, int x, int y);
    void rename(const std::string& clientID, const std::string& serverID);
    void refresh(const std::string& id);  // redraws the building after its record has changed

private:
    void show(const std::shared_ptr<BuildingVO>& building);
    StarbaseSystem* starbaseSystem() const;  // null unless the player's base is on the screen
    void updateWallsAndRanges();

    Game* _game = nullptr;
    StarbaseFactory* _starbaseFactory = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionModel* _transactionModel = nullptr;
};
