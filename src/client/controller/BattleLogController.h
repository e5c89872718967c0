#pragma once
#include <functional>

#include "base/Context.h"

class AssetModel;
class BattleLogModel;
class ServerController;

// Loads the list and the details of past battles: from the battle web path, or from the game server if there is no such
// path.
class BattleLogController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;

    // `filter` is a BattleLogFilterEnum. It has no effect if the game server sends the list.
    void battleLogGetBattleList(const std::string& filter);
    void battleLogGetBattleDetail(const std::string& battleKey);

private:
    template <class Response>
    void load(const std::string& query, std::function<void(const Response&)> add);
    static std::string ownBattles();

    AssetModel* _assetModel = nullptr;
    BattleLogModel* _battleLogModel = nullptr;
    ServerController* _serverController = nullptr;
    std::string _listQuery;  // query of the latest request for a list
};
