/*
 * Fetches lists and details of past battles and hands them to _battleLogModel. If
 * application->BATTLE_WEB_PATH is empty, the request goes to the server and the answer arrives at
 * the handlers that init() has registered; otherwise load() reads a JSON file through _assetModel.
 * Both ways fill the same response types and end in the same methods of the model. inject() must
 * run before init(), which uses its pointers.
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

// The player's own battles are always asked for anew, the others once; what has failed is tried again.
template <class Response>
void BattleLogController::load(const std::string& query, std::function<void(const Response&)> add) {
    std::string url = application->BATTLE_WEB_PATH + query;
    logger.debug("requesting {}", url);
    // Copies url, query and add, since the file may arrive after load() has returned.
    auto take = [=, this](const LoadedFile& file) {
        // Removed on arrival, so that the next request can't be answered from the cache.
        if (file.failed || query == ownBattles()) _assetModel->removeFromCache(url);
        if (file.failed) return logger.warn("failed {}", url);
        Response response;
        Fields fields = Fields::json(file.json);
        response.fields(fields);
        add(response);
    };
    _assetModel->getFromCache(url, whileAlive(this, take), LoadPriority::HIGH, true);
}

std::string BattleLogController::ownBattles() {
    return "?p=" + currentUser().id;
}

// The filters for the player's own battles extend the query, the others replace it. An unknown
// filter lists the player's own battles unfiltered.
void BattleLogController::battleLogGetBattleList(const std::string& filter) {
    if (application->BATTLE_WEB_PATH.empty()) return _serverController->send(BattleLogListRequest());
    std::string query = ownBattles();
    if (filter == BattleLogFilterEnum::SELFPVP) query += "&pvp=true";
    if (filter == BattleLogFilterEnum::SELFPVE) query += "&pve=true";
    if (filter == BattleLogFilterEnum::BASEPVP) query = "?pvpbase";
    if (filter == BattleLogFilterEnum::FLEETPVP) query = "?pvpfleet";
    if (filter == BattleLogFilterEnum::BESTPVE) query = "?bestpve";
    // Must be set before load(), whose callback compares its own query with it.
    _listed = query;
    load<BattleLogListResponse>(query, [=, this](auto& list) {
        if (query == _listed) _battleLogModel->addBattleLogList(list);  // the answer to an earlier choice may come late
    });
}

// Unlike lists, details are passed on even if the player has meanwhile chosen another battle.
void BattleLogController::battleLogGetBattleDetail(const std::string& battleKey) {
    if (!application->BATTLE_WEB_PATH.empty())
        return load<BattleLogDetailsResponse>("?detail=" + battleKey,
                                              [this](auto& details) { _battleLogModel->addBattleLogDetail(details); });
    _serverController->send(&BattleLogDetailRequest::battleLogID, battleKey);
}
