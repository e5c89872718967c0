#include "ui/alert/AttackAlert.h"

void AttackAlert::init() {
    if (_presenter->hasBattleEnded(battleServerAddress, fleetID)) return destroy();  // while other news was told
    question("CodeString.Alert.Battle.Title",
             fleetID.empty() ? "CodeString.Alert.BaseBattle.Body" : "CodeString.Alert.FleetBattle.Body",
             {{"CodeString.Alert.Battle.DontViewBtn", [this] { onClose(); }},
              {"CodeString.Alert.Battle.ViewBtn", [this] { onDefend(); }, ButtonEnum::RED_A}});
    _presenter->addFleetUpdateListener(on<&AttackAlert::onUpdate>(this));
    holdClicks(*this);  // it has come by itself under a busy hand
}

void AttackAlert::onClose() {
    _presenter->declineBattle();
    destroy();
}

// He isn't asked about the others any more.
void AttackAlert::onDefend() {
    ViewController::instance().removeFromQueue(typeid(AttackAlert));
    afterwards = nullptr;
    _presenter->joinBattle(battleServerAddress, fleetID);
}

void AttackAlert::onUpdate() {
    if (_presenter->hasBattleEnded(battleServerAddress, fleetID)) destroy();
}

void AttackAlert::closed() {
    if (afterwards) afterwards();
}
