#pragma once
#include <limits>

#include "base/Countdown.h"
#include "base/Signal.h"
#include "model/Model.h"
#include "service/server/incoming/StarbaseResponses.h"

// The rewards for playing on consecutive days: a cycle of seven days.
class MotDDailyRewardModel : public Model {
public:
    static constexpr int DAYS = 7;
    int escalation() const { return _escalation; }  // day of the next claim at the time of the server's message, from 0
    // milliseconds until the claim at the time of the server's message; 0: at once
    double canClaimDelta() const { return _canClaimDelta; }
    double timeRemainingMS() const { return _untilClaim.left(); }  // until the next claim
    // until the cycle starts again with the first day
    double resetTimeRemainingMS() const { return _untilReset.left(); }

    // The day of the next crate. It is the first one if the player has waited for too long, even with the game open. A
    // crate that could be claimed at once when the server sent it is valid, even if the server didn't say when the
    // cycle restarts.
    int nextDay() const {
        const bool told = _canClaimDelta <= 0 && !_resets;
        return told || timeRemainingMS() > 0 || resetTimeRemainingMS() > 0 ? _escalation : 0;
    }

    // A crate is requested only once, even if several windows offer it.
    bool claimable() const { return !_asked && timeRemainingMS() <= 0; }
    void ask() {
        _asked = true;
        _blueprint.clear();
    }
    // Whether the last crate's reward names this new blueprint, or may still do so: the reward may arrive before the
    // blueprint's record or after it.
    bool mayName(const std::string& blueprint) const { return _asked || blueprint == _blueprint; }

    void addData(const StarbaseDailyResponse& daily) {
        _asked = false;
        _escalation = daily.escalation;
        _canClaimDelta = daily.canNextClaimDelta;
        _untilClaim = Countdown(daily.canNextClaimDelta);
        _untilReset = Countdown(daily.dailyResetsDelta);
        _resets = daily.dailyResetsDelta > 0;
    }
    void addRewardData(StarbaseDailyRewardResponse& reward) {
        if (_asked) expectNextDay();
        _blueprint = reward.blueprintPrototype;
        rewardResponse.dispatch(reward);
    }
    Signal<StarbaseDailyRewardResponse&> rewardResponse;

private:
    // nothing can be claimed before the server's first message
    static constexpr double NEVER = std::numeric_limits<double>::infinity();

    // Some servers answer a claim with the reward alone. Until a server tells the time of the next crate, the client
    // assumes that it can be claimed for one day, a day after the last one.
    void expectNextDay() {
        constexpr double DAY = millis(24h);
        StarbaseDailyResponse next;
        next.escalation = (nextDay() + 1) % DAYS;
        next.canNextClaimDelta = DAY;
        next.dailyResetsDelta = 2 * DAY;
        addData(next);
    }

    bool _asked = false;     // the server hasn't answered the claim yet
    std::string _blueprint;  // named by the last crate's reward; empty for none
    bool _resets = false;
    int _escalation = 0;
    double _canClaimDelta = NEVER;
    Countdown _untilClaim{NEVER};
    Countdown _untilReset{NEVER};
};
