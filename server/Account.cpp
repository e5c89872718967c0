/*
 * Keeps what one player owns, saves and loads it, and reports changes to the client. Game code
 * alters a record and passes it to changed(), which updates the calculators through learn() and
 * collects the record in _news. stockChanged() adds the wallet and the bases to the same message.
 * Nothing leaves before tell() sends the collected message, or tellAll() sends the whole property
 * in its place. After loading, learnAll() brings the calculators up to date.
 */
#include "server/Account.h"

#include <algorithm>
#include <tuple>

#include "base/Clock.h"
#include "enum/server/RequestEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/prototype/IPrototype.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "pack/tables/GameTables.h"
#include "pack/texts/Texts.h"
#include "server/ProxyLink.h"
#include "server/Saved.h"

using Baseline = StarbaseBaselineResponse;

namespace {

// A list of possessions, and the section of the client's message that contains it.
template <class Record>
struct Section {
    // A pointer to a member, so the same entry finds the list both in property and in the message
    // of changes.
    std::vector<std::shared_ptr<Record>> Baseline::*records;
    int number;
};

// All lists that Account::changed() takes records of. After a restart, they are loaded in this order.
constexpr std::tuple SECTIONS{
    Section<BuildingData>{&Baseline::buildings, Baseline::BASELINE_BUILDING},
    Section<BuffData>{&Baseline::buffs, Baseline::BASELINE_BUFF},
    Section<ResearchData>{&Baseline::research, Baseline::BASELINE_RESEARCH},
    Section<TradeRouteData>{&Baseline::tradeRoutes, Baseline::BASELINE_TRADE_ROUTE},
    Section<ShipData>{&Baseline::ships, Baseline::BASELINE_SHIP},
    Section<FleetData>{&Baseline::fleets, Baseline::BASELINE_FLEET},
    Section<MissionData>{&Baseline::missions, Baseline::BASELINE_MISSION},
    Section<BlueprintData>{&Baseline::blueprints, Baseline::BASELINE_BLUEPRINT},
};

// learn() updates a record in the calculators of Rules.

// The calculators don't use these.
void learn(const ShipData&) {}
void learn(const FleetData&) {}
void learn(const MissionData&) {}
void learn(const BlueprintData&) {}

// Without the modules of a refit under way: they have no effect before its end.
void learn(const BuildingData& building) {
    StarbaseModel& bases = StarbaseModel::instance();
    bases.importBuildingData(building);
    // Looked up after the import, as the calculators may have no building under this id; then
    // there is nothing to clear. The costs are calculated last, so that they no longer include the
    // refit.
    const auto known = bases.findBuilding(building.id);
    if (!known) return;
    known->setRefitModules({});
    known->calculateCosts();
}

void learn(const BuffData& buff) {
    StarbaseModel::instance().importBuffData(buff);
}

void learn(const ResearchData& research) {
    StarbaseModel::instance().importResearchData(research);
}

void learn(const TradeRouteData& route) {
    StarbaseModel::instance().importTradeRouteData(route);
}

}  // namespace

void Stock::fields(Fields& f) {
    // The order is part of the save format. Exchanging two amounts here would exchange them in
    // existing saves.
    for (double* amount : {&credits, &alloy, &energy, &synthetic, &palladium}) f.i64(*amount);
}

Work::Work() : state(make<TransactionVO>()) {}

// The same calls read and write, so their order must stay. A save of version 7 has mends and left
// but neither rounds nor formerFleet, which then keep their initial values.
void Work::fields(Fields& f, int version) {
    state->fields(f);
    paid.fields(f);
    if (version >= 4) f.str(formerName);
    if (version < 7) return;
    f.f32(mends);
    f.i64(left);
    if (version >= 8) f.i32(rounds);
    if (version >= 9) f.str(formerFleet);
}

void Letter::fields(Fields& f, int /*version*/) {
    head->fields(f);
    text->fields(f);
}

void Booty::fields(Fields& f, int /*version*/) {
    f.str(fleet);
    for (auto one : Resources::ALL) f.i64(goods.*one);
}

void WaitingShip::fields(Fields& f, int /*version*/) {
    f.str(ship);
    f.str(fleet);
}

void ScanOffer::fields(Fields& f, int /*version*/) {
    f.str(battle);
    f.str(blueprint);
    f.i32(level);
    f.i64(ends);
}

Account::Account() = default;
Account::~Account() = default;

int Account::settlingIn() {
    // Looked up on the first call and kept for as long as the server runs. The table needs at
    // least one record.
    static const int seconds = GameTables::game().records("_StartStock").front()["peace"].integer();
    return seconds;
}

// Reads or writes the whole account, depending on f. Later versions only append, and each early
// return marks where an older save ends. A new field therefore belongs at the end, behind a check
// for a new version; put anywhere else, it would shift what follows in existing saves.
void Account::fields(Fields& f, int version) {
    f.str(identity);
    f.str(_key);
    f.i32(_lastID);
    // Income is collected up to this time. It is stored by itself, as property->fields() converts a time that it reads
    // to the client's clock.
    double collected = founded() ? base().lastUpdateTimeUTCMillis : 0;
    f.i64(collected);
    property->fields(f);
    // founded() is asked again because its answer can change: when loading, the base exists only
    // after property has been read. When saving, this puts back the value that was there.
    if (founded()) base().lastUpdateTimeUTCMillis = collected;
    saved(f, works, version);
    // Older servers paid for trade every minute, up to `collected`. So the current round only pays for the time since
    // then.
    if (version < 8)
        for (const auto& work : works)
            if (work->state->messageID == RequestEnum::STARBASE_NEGOTIATE_CONTRACT) work->state->began = collected;
    saved(f, letters, version);
    f.strings(ignored);
    f.records(rewarded);
    f.records(scores);
    f.records(battles);
    f.strings(readNews);
    f.i32(allianceRank);
    f.flag(takesInvites);
    f.i32(loginDay);
    f.i64(nextClaim);
    f.i64(lastOnline);
    if (version < 4) return;
    f.i32(peace);
    f.strings(grudges);
    if (version < 5) return;
    f.strings(visited);
    if (version < 7) return;
    saved(f, scans, version);
    saved(f, booty, version);
    if (version < 9) return;
    for (auto one : Resources::ALL) f.i64(owed.*one);
    f.strings(prizes);
    if (version < 10) return;
    saved(f, waitingShips, version);
    if (version >= 12) f.str(language);
}

std::string Account::newID(const std::string& kind) {
    // The counter is shared by all kinds and saved with the account, so a number doesn't return
    // after a restart. With _lastID at 7, a building gets "building8" and a fleet after it
    // "fleet9".
    return _key + ".base1." + kind + std::to_string(++_lastID);
}

std::string Account::text(const std::string& key) const {
    static std::map<std::string, Texts> byLanguage;
    auto known = std::ranges::find(LANGUAGES, language, &Language::tag);
    // The texts of a language are loaded on first use and then shared by all accounts. An unknown
    // language falls back to English and uses its entry, so it isn't loaded twice.
    auto [texts, isNew] = byLanguage.try_emplace(known == LANGUAGES.end() ? "en" : language);
    if (isNew) texts->second = allTexts(texts->first);
    // Short keys are the server's own: "X" becomes "CodeString.Server.X", while a key that starts
    // with "CodeString." is used as it is.
    return texts->second.at((key.starts_with("CodeString.") ? "" : "CodeString.Server.") + key);
}

// Only creates the building. The caller has to put it into property and pass it to changed().
std::shared_ptr<BuildingData> Account::newBuilding(const std::string& type, int x, int y) {
    auto building = make<BuildingData>();
    building->id = newID("building");
    building->type = type;
    building->baseID = base().id;
    building->playerOwnerID = _key;
    building->baseX = x;
    building->baseY = y;
    building->currentHealth = 1;
    building->buildState = StarbaseBuildStateEnum::DONE;
    return building;
}

std::shared_ptr<BlueprintData> Account::blueprint(const std::string& prototype) const {
    const auto& all = property->blueprints;
    auto found = std::ranges::find(all, prototype, [](auto& one) { return one->blueprintPrototype; });
    return found == all.end() ? nullptr : *found;
}

bool Account::knows(const std::string& research) const {
    return std::ranges::any_of(property->research, [&](auto& one) {
        // Research that is still under way doesn't count.
        return one->prototype == research && one->buildState == StarbaseBuildStateEnum::DONE;
    });
}

double Account::score(std::string_view key) const {
    for (const auto& score : scores)
        if (score->scoreKey == key) return score->value;
    return 0;
}

void Account::addScore(const std::string& key, double value) {
    const std::string contest = event ? event->getValue("scoreKey").text() : "";
    // A contest counts the same deeds under a longer key: points for "X" also go to a contest
    // whose key starts with "Event_X_". The call of addScore() below can't repeat this, since a
    // key never starts with a longer text that contains it.
    if (contest.starts_with("Event_" + key + "_")) {
        const double before = score(contest);
        addScore(contest, value);
        // Gives the prizes whose requirement this step has crossed. From 90 to 110 points, those
        // at 100 and 110 are won, but one at 90 was reached before and isn't given again.
        for (const Value& prize : event->getValue("rewards").list())
            if (const double least = prize["scoreRequirement"].number(); before < least && least <= score(contest))
                prizes.push_back(prize["blueprint"].text());
    }
    auto known = std::ranges::find(scores, key, [](auto& score) { return score->scoreKey; });
    if (known != scores.end()) return void((*known)->value += value);
    auto score = make<ScoreData>();
    score->key = _key + ".score." + key;
    score->scoreKey = key;
    score->value = value;
    scores.push_back(score);
}

Baseline& Account::news(int section) {
    if (!_news) {
        _news = make<Baseline>();
        _news->update = true;
    }
    // Sections are bits. They add up over several changes and tell the client which lists of the
    // message to read.
    _news->baselineType |= section;
    return *_news;
}

template <class Record>
void Account::changed(const std::shared_ptr<Record>& record) {
    // The calculators learn of the change at once, the client only with tell(). The message shares
    // the record instead of copying it, so edits made before tell() are sent too. The record isn't
    // added to property here.
    learn(*record);
    // Picks the entry by type, so each record type may occur only once in SECTIONS.
    const auto& [records, section] = std::get<Section<Record>>(SECTIONS);
    (news(section).*records).push_back(record);
}

// The template is defined here, so other files can only use the types listed below. A new kind of
// record needs a line here, an entry in SECTIONS and a learn().
template void Account::changed(const std::shared_ptr<BuildingData>&);
template void Account::changed(const std::shared_ptr<ResearchData>&);
template void Account::changed(const std::shared_ptr<BuffData>&);
template void Account::changed(const std::shared_ptr<TradeRouteData>&);
template void Account::changed(const std::shared_ptr<ShipData>&);
template void Account::changed(const std::shared_ptr<FleetData>&);
template void Account::changed(const std::shared_ptr<MissionData>&);
template void Account::changed(const std::shared_ptr<BlueprintData>&);

void Account::learnAll() const {
    auto learnEach = [this](const auto& section) {
        for (const auto& record : (*property).*section.records) learn(*record);
    };
    // The comma fold runs from left to right, which keeps the order of SECTIONS.
    std::apply([&](const auto&... sections) { (learnEach(sections), ...); }, SECTIONS);
}

void Account::stockChanged() {
    Baseline& update = news(Baseline::BASELINE_PLAYER | Baseline::BASELINE_BASE);
    // These lists are replaced and not appended to, so repeated calls before tell() don't send
    // anything twice.
    update.players = property->players;
    update.playerWalletKey = property->playerWalletKey;
    update.bases = property->bases;
}

void Account::tell(const std::string& reason) {
    // Taken out before sending, so that later changes start a new message. Without changes,
    // nothing is sent.
    auto update = std::exchange(_news, nullptr);
    if (!update) return;
    update->nowMillis = Clock::epoch();
    update->updateReason = reason;
    send(*update);
}

void Account::tellAll() {
    // Changes still waiting are dropped, as the whole property goes out instead.
    _news = nullptr;
    property->nowMillis = Clock::epoch();
    send(*property);
}

// Shifts the stored points in time by the same amount, so that the remaining durations stay equal.
// A negative amount moves them back. A new field that holds a point in time has to be added here.
void Account::moveTimes(double milliseconds) {
    for (const auto& work : works) {
        work->state->began += milliseconds;
        work->state->ends += milliseconds;
    }
    for (const auto& buff : property->buffs) {
        buff->began += milliseconds;
        buff->ends += milliseconds;
    }
    for (const auto& base : property->bases) {
        base->lastUpdateTimeUTCMillis += milliseconds;
        base->bubbleEnds += milliseconds;
    }
    for (const auto& offer : scans) offer->ends += milliseconds;
    for (const auto& letter : letters) letter->head->timeSent += milliseconds;
    nextClaim += milliseconds;
    // Zero means that there is no such time yet. Shifted, it would look like a real one.
    if (lastOnline > 0) lastOnline += milliseconds;
}

void Account::send(IResponse& message) {
    // Without a connection, the message is dropped and not kept for later.
    if (link) link->send(message);
}

// Applies a refit: a change replaces the module in its slot, or is appended if the slot is new.
// Slot 1 with A and the changes 1 to B and 2 to C give 1 with B and 2 with C. If a slot occurs
// twice in refit, the last change wins.
void fit(std::vector<ModuleSlot>& modules, std::vector<ModuleSlot>& refit) {
    for (const ModuleSlot& change : refit) {
        auto slot = std::ranges::find(modules, change.slot, &ModuleSlot::slot);
        if (slot == modules.end())
            modules.push_back(change);
        else
            slot->module = change.module;
    }
    // Emptied so that a second call can't apply the same refit again.
    refit.clear();
}
