#pragma once
#include <array>
#include <string>
#include <vector>

#include "base/Clock.h"
#include "enum/LeaderboardEnum.h"

struct LeaderboardAllianceData;
struct LeaderboardData;
struct LeaderboardPlayerData;

// The row of a player or an alliance. An alliance's numbers are totals of its members, but BASE_RATING and types with
// AVERAGE in their name are averages.
struct LeaderboardEntryVO {
    struct Statistic {
        double value = 0;
        int rank = 0;
    };

    explicit LeaderboardEntryVO(const LeaderboardPlayerData& data);
    explicit LeaderboardEntryVO(const LeaderboardAllianceData& data);

    bool isAlliance;
    std::string key;
    std::string name;
    std::string racePrototype;  // for an alliance, its faction

    // For players only.
    std::string sectorOwner;
    std::string allianceKey;
    std::string allianceName;

    const Statistic& operator[](LeaderboardEnum::Type type) const { return _statistics.at(std::size_t(type)); }

    // Parts of some of these scores.
    unsigned commendationPointsPvE;
    unsigned commendationPointsPvP;
    unsigned wins;
    unsigned losses;

private:
    void set(LeaderboardEnum::Type type, double value, int rank);
    void setFights(int commendationRank, int winsRank, int ratioRank);

    std::array<Statistic, LeaderboardEnum::TYPES> _statistics;
};

// The best players or alliances by one score, at the time of the last request.
class LeaderboardVO {
public:
    void update(const LeaderboardData& data);
    bool needsUpdate() const;  // true after five minutes

    const std::vector<LeaderboardEntryVO>& players() const { return _players; }
    const std::vector<LeaderboardEntryVO>& alliances() const { return _alliances; }

private:
    std::vector<LeaderboardEntryVO> _players;
    std::vector<LeaderboardEntryVO> _alliances;
    Milliseconds _lastUpdate{};
};
