/*
 * Fetches lists and details of battles and hands them to the battle log model. With a battle web
 * path, load() reads JSON files through the asset cache and parses them into the same response
 * types that the game server sends. Without one, a request goes to the server, and the listeners
 * from init() take the answer. Both ways end in the same two methods of the model.
 */
#include "controller/BattleLogController.h"

#include "Application.h"
#include "base/Fields.h"
#include "base/Log.h"
#include "controller/ServerController.h"
#include "enum/BattleLogFilterEnum.h"
#include "model/asset/AssetModel.h"
#include "model/battlelog/BattleLogModel.h"
#include "model/player/CurrentUser.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/outgoing/StarbaseRequests.h"

namespace {

const Logger logger("BattleLogController");

}  // namespace

void BattleLogController::inject(Context& context) {
    context.fill(_assetModel, _battleLogModel, _serverController);
}

void BattleLogController::init() {
    _serverController->receive<BattleLogListResponse>(on<&BattleLogModel::addBattleLogList>(_battleLogModel));
    _serverController->receive<BattleLogDetailsResponse>(on<&BattleLogModel::addBattleLogDetail>(_battleLogModel));
}

// Loads a JSON file from the web path, and passes it to `add`. Failed files and the unfiltered list of the player's
// battles aren't kept in the cache, so that the next call loads them again.
template <class Response>
void BattleLogController::load(const std::string& query, std::function<void(const Response&)> add) {
    std::string url = application->BATTLE_WEB_PATH + query;
    logger.debug("requesting {}", url);
    auto take = [=, this](const LoadedFile& file) {
        // The whole query is compared, so for a player 42 the file "?p=42" is dropped, while
        // "?p=42&pvp=true" stays.
        if (file.failed || query == ownBattles()) _assetModel->removeFromCache(url);
        if (file.failed) return logger.warn("failed {}", url);
        Response response;
        Fields fields = Fields::json(file.json);
        response.fields(fields);
        add(response);
    };
    // The file may arrive when this controller is gone, so whileAlive() guards the callback, which
    // uses members.
    _assetModel->getFromCache(url, whileAlive(this, take), LoadPriority::HIGH, true);
}

std::string BattleLogController::ownBattles() {
    return "?p=" + currentUser().id;
}

void BattleLogController::battleLogGetBattleList(const std::string& filter) {
    if (application->BATTLE_WEB_PATH.empty()) return _serverController->send(BattleLogListRequest());
    // The two SELF filters narrow the player's own list, the other three replace the query. With
    // an unknown filter, the unfiltered list is loaded.
    std::string query = ownBattles();
    if (filter == BattleLogFilterEnum::SELFPVP) query += "&pvp=true";
    if (filter == BattleLogFilterEnum::SELFPVE) query += "&pve=true";
    if (filter == BattleLogFilterEnum::BASEPVP) query = "?pvpbase";
    if (filter == BattleLogFilterEnum::FLEETPVP) query = "?pvpfleet";
    if (filter == BattleLogFilterEnum::BESTPVE) query = "?bestpve";
    // Set before load(), as the callback compares its own copy of the query with this member.
    _listQuery = query;
    load<BattleLogListResponse>(query, [=, this](auto& list) {
        if (query == _listQuery) _battleLogModel->addBattleLogList(list);  // ignore a late answer to an earlier filter
    });
}

void BattleLogController::battleLogGetBattleDetail(const std::string& battleKey) {
    if (!application->BATTLE_WEB_PATH.empty())
        return load<BattleLogDetailsResponse>("?detail=" + battleKey,
                                              [this](auto& details) { _battleLogModel->addBattleLogDetail(details); });
    _serverController->send(&BattleLogDetailRequest::battleLogID, battleKey);
}
