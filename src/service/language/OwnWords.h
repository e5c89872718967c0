#pragma once
#include <utility>

// Texts of the client that servers' text tables may lack: they are used where the key is missing there. Their
// translations are in pack/texts.
inline constexpr std::pair<const char*, const char*> OWN_WORDS[] = {
    {"CodeString.CharacterSelect.NameTaken", "This name belongs to another captain. Choose one of your own."},
    {"CodeString.GuestRestriction.NotHere", "Registering is not possible here. You can go on playing as a guest."},
    {"CodeString.BattleEnd.BaseFallen", "The command center has fallen: the base is taken."},
    {"CodeString.BattleEnd.BaseHeld", "Time has run out, and the command center still stands."},
    {"CodeString.BattleEnd.BaseRelieved", "No attacker is left: the base is saved."},
    {"CodeString.BattleEnd.NobodyLeft", "Time has run out, and both sides still stand."},
    {"CodeString.PendingScans.Empty", "There is nothing to scan. After a victory over Castovar you have five minutes."},
    {"CodeString.UnavailableReroll.NoVictor", "Nobody has won: there is no wreckage to share out."},
    {"CodeString.IgnoreList.Empty", "Nobody"},
    {"CodeString.Event.Score", "Current Score: [[Number.Score]]<br/>Required Score: [[Number.Required]]"},
    {"CodeString.EngineeringView.Damaged", "Buildings are damaged. Click on one of them to have the base repaired."},
    {"CodeString.CommandView.NoFleet", "No fleet is out"},
    {"CodeString.Fleet.Status.Unseen", "Out of sight"},
    {"CodeString.OfferWindow.NoOffer", "There is no offer at the moment."},
    {"CodeString.Bookmarks.Empty", "Click anything in a sector to bookmark it."},
    {"CodeString.ContextMenu.Sector.Defend", "Defend"},
    {"CodeString.ContextMenu.Sector.UnevenLevels", "Your levels are too far apart for a fair fight."},
    {"CodeString.ContextMenu.Sector.WeakBase", "Your fleet is too strong for this base."},
    {"CodeString.ContextMenu.Sector.FullHold", "Your fleet has no room left for cargo."},
    {"CodeString.ContextMenu.Sector.BringFleet",
     "To have your fleet defend the base, click on the attacker and join the battle there."},
    {"CodeString.CaptainsLog.SimulationText",
     "Two fleets of equal strength, and you command one of them. Nothing is won and nothing is lost.\nThe number "
     "decides who fights: 1 brings a few fighters, 39 the battleships. At 40 it begins anew."},

    // Names on the map.
    {"CodeString.Waypoint.collect", "Lost Cargo"},
    {"CodeString.Waypoint.escort", "Convoy"},
    {"CodeString.Waypoint.scan", "Old Beacon"},

    {"CodeString.Shipyard.LeavesFleet", "LEAVES HER FLEET MEANWHILE"},
    {"CodeString.Docks.Status.Repairing", "REPAIRING"},
    {"CodeString.Docks.DefendBaseHint", "Launch the fleet, then click on your base on the map to have it defended."},
    {"CodeString.Docks.RelieveBaseHint",
     "Your base is under attack. Launch the fleet, then click on the attacker on the map and join the battle."},
    {"CodeString.Docks.FleetSelection.Queue", "Leaves together with the chosen fleet"},
    {"CodeString.Docks.FleetSelection.MoreFleets", "A better dock has room for another fleet."},
    {"CodeString.Alert.ChangeShipName.LeavesFleet", "Until it is done, she is out of her fleet."},
    {"CodeString.Alliance.NameLetters", "Letters from A to Z, digits, spaces, ' and _"},
    {"CodeString.Alliance.NameMissing", "An alliance needs a name. Choose one first."},
    {"CodeString.AllianceInfoDisplay.LeaveBody", "Do you want to leave this alliance?"},
    {"CodeString.AllianceMemberDisplay.Remove", "REMOVE"},
    {"CodeString.AllianceMemberDisplay.RemoveBody", "Remove [[String.PlayerName]] from the alliance?"},
    {"CodeString.PlayerProfileView.Invited", "Invited"},
    {"CodeString.PlayerProfileView.Reported",
     "Reported. Muted in the chat until the next start, or a click on the name there."},
    {"CodeString.ConstructionView.Empty", "Nothing here yet. Research and battles bring more."},
    {"CodeString.PaywallView.Unavailable",
     "Palladium isn't for sale here. Missions, achievements and every seventh daily crate bring some."},
    {"CodeString.PaywallView.Unreachable", "The shop doesn't answer just now. Please come back a little later."},
    {"CodeString.TransitionEvent.NoAnswer", "The server does not answer yet. The game goes on as soon as it does."},
    {"CodeString.Alert.LoginRefused.Title", "LOGIN REFUSED"},
    {"CodeString.Alert.LoginRefused.Body",
     "The server does not accept your login.\nPress RELOAD to try again. If that does not help, write to our support."},
    {"CodeString.ClientCrash.Again",
     "Error [[Number:ErrorCount]] has come back.\nPress RELOAD to try again. If that does not help, write to our "
     "support."},
    {"CodeString.Toast.RewardPalladium", "You receive [[Number.Amount]] palladium and:"},
    {"CodeString.Toast.WorkStopped", "WORK STOPPED"},

    // Reasons for which the server refuses an order. The last part of each key is the server's own word for it.
    {"CodeString.Refusal.too dear", "Order refused:\nit costs more than you have."},
    {"CodeString.Refusal.no room there", "Order refused:\nthere is no room for it there."},
    {"CodeString.Refusal.under fire", "Order refused:\nyour base is under attack."},
    {"CodeString.Refusal.nothing is damaged", "Order refused:\nnothing is damaged."},
    {"CodeString.Refusal.still in the dock",
     "Your fleet couldn't leave:\nit is under repair, wrecked, or draws too much power."},
    {"CodeString.Refusal.name taken", "Order refused:\nanother captain bears this name."},
    {"CodeString.Refusal.other", "Order refused:\nit is not possible at the moment."},

    {"CodeString.TradeRouteDisplay.CancelHint", "Ends this contract at once"},
    {"CodeString.TradeRouteContract.NoBribe", "They think the best of you already"},
};
