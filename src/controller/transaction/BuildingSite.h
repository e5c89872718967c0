#pragma once
#include "base/Context.h"

class BuildingVO;
class Game;
class StarbaseFactory;
class StarbaseModel;
class StarbaseSystem;

// Where the player's buildings come, go and move: in his base, and on the screen while that shows it.
class BuildingSite : public Injectable {
public:
    void inject(Context& context) override;

    void add(const std::shared_ptr<BuildingVO>& building);
    void remove(const std::string& id);
    void move(BuildingVO& building, int x, int y);  // one in the player's hand goes there when he lets go of it
    void rename(const std::string& clientID, const std::string& serverID);
    void refresh(const std::string& id);  // its record has changed

private:
    StarbaseSystem* shown() const;  // none while the player is elsewhere
    void settle();

    Game* _game = nullptr;
    StarbaseFactory* _starbaseFactory = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
};
