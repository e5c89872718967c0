#pragma once
#include <limits>

#include "base/Countdown.h"
#include "base/Signal.h"
#include "model/Model.h"
#include "service/server/incoming/StarbaseResponses.h"

// The reward for coming back day after day: seven days, then the first again.
class MotDDailyRewardModel : public Model {
public:
    static constexpr int DAYS = 7;
    int escalation() const { return _escalation; }                      // the day of the next claim then, from 0
    double canClaimDelta() const { return _canClaimDelta; }             // when the server told it; 0: at once
    double timeRemainingMS() const { return _untilClaim.left(); }       // until the next claim
    double resetTimeRemainingMS() const { return _untilReset.left(); }  // until the days begin anew

    // Whoever stays away for too long begins anew, also with the game open. What can be claimed at once the server has
    // told, whether or not it tells when the days begin anew.
    int nextDay() const {
        const bool told = _canClaimDelta <= 0 && !_resets;
        return told || timeRemainingMS() > 0 || resetTimeRemainingMS() > 0 ? _escalation : 0;
    }

    // Each crate is asked for once, whichever window does it.
    bool claimable() const { return !_asked && timeRemainingMS() <= 0; }
    void ask() { _asked = true; }

    void addData(const StarbaseDailyResponse& daily) {
        _asked = false;
        _escalation = daily.escalation;
        _canClaimDelta = daily.canNextClaimDelta;
        _untilClaim = Countdown(daily.canNextClaimDelta);
        _untilReset = Countdown(daily.dailyResetsDelta);
        _resets = daily.dailyResetsDelta > 0;
    }
    void addRewardData(StarbaseDailyRewardResponse& reward) { rewardResponse.dispatch(reward); }
    Signal<StarbaseDailyRewardResponse&> rewardResponse;

private:
    // Nothing can be claimed before the server has spoken.
    static constexpr double NEVER = std::numeric_limits<double>::infinity();

    bool _asked = false;
    bool _resets = false;
    int _escalation = 0;
    double _canClaimDelta = NEVER;
    Countdown _untilClaim{NEVER};
    Countdown _untilReset{NEVER};
};
