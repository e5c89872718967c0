#pragma once
#include "base/Signal.h"
#include "model/Model.h"
#include "model/RecordList.h"
#include "model/player/PlayerVO.h"

// All players whom the client knows in the current state of the game, including the signed-in one.
class PlayerModel : public Model {
public:
    Signal<PlayerVO&> onPlayerAdded;

    void addPlayer(const std::shared_ptr<PlayerVO>& player) {
        _players.add(player);
        onPlayerAdded.dispatch(*player);
    }
    void addPlayers(const std::vector<std::shared_ptr<PlayerVO>>& players) {
        for (const auto& player : players) addPlayer(player);
    }
    std::shared_ptr<PlayerVO> getPlayer(const std::string& id) const { return _players.find(id); }
    const RecordList<PlayerVO>& getPlayers() const { return _players; }
    void removePlayer(const std::string& id) { _players.remove(id); }
    void removeAllPlayers() { _players = {}; }

private:
    RecordList<PlayerVO> _players;
};
