#pragma once
#include <functional>

#include "base/Context.h"

class AssetModel;
class BattleLogModel;
class ServerController;

// Past battles come from the battle web path, or, where the page names none, from the server.
class BattleLogController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;

    void battleLogGetBattleList(const std::string& filter);  // BattleLogFilterEnum; the server gives all
    void battleLogGetBattleDetail(const std::string& battleKey);

private:
    template <class Response>
    void load(const std::string& query, std::function<void(const Response&)> add);
    static std::string ownBattles();

    AssetModel* _assetModel = nullptr;
    BattleLogModel* _battleLogModel = nullptr;
    ServerController* _serverController = nullptr;
    std::string _listed;  // what the player has chosen last
};
