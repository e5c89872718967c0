/*
 * Asks whether to view a battle and passes the choice to the presenter. Declining destroys the
 * alert, while joining leaves that to others.
 */
#include "ui/alert/AttackAlert.h"

void AttackAlert::init() {
    question("CodeString.Alert.Battle.Title",
             fleetID.empty() ? "CodeString.Alert.BaseBattle.Body" : "CodeString.Alert.FleetBattle.Body",
             {{"CodeString.Alert.Battle.DontViewBtn", [this] { onClose(); }},
              {"CodeString.Alert.Battle.ViewBtn", [this] { onDefend(); }, ButtonEnum::RED_A}});
    stayOpenWhile([this] { return !_presenter->hasBattleEnded(battleServerAddress, fleetID); });
    holdClicks(*this);  // the alert opens by itself: a click may have been meant for something else
}

void AttackAlert::onClose() {
    _presenter->declineBattle(battleServerAddress);
    destroy();
}

void AttackAlert::onDefend() {
    // Cleared before joining, because closed() would otherwise call it, even if joinBattle()
    // closes the alert at once.
    afterwards = nullptr;
    _presenter->joinBattle(battleServerAddress, fleetID);
    if (joined) joined();
}

void AttackAlert::closed() {
    if (afterwards) afterwards();
}
