/*
 * Registers view classes under text names, so that code which holds only a name can get the
 * screen. The compiler checks the class in each line but not the text: a misspelled name still
 * builds, and the screen is then not found under the name that the tutorial uses. The function
 * only fills the given controller, so it has to run before the first lookup by name.
 */
#include "ui/Screens.h"

#include "pavrel/View.h"
#include "ui/hud/BookmarksView.h"
#include "ui/hud/BridgeView.h"
#include "ui/hud/ChatView.h"
#include "ui/hud/CommandView.h"
#include "ui/hud/EngineeringView.h"
#include "ui/hud/IconDrawerView.h"
#include "ui/hud/MiniMapView.h"
#include "ui/hud/PlayerView.h"
#include "ui/hud/SectorView.h"
#include "ui/kit/ContextMenu.h"
#include "ui/modal/battle/BattleEndView.h"
#include "ui/modal/battle/GameOfChanceListView.h"
#include "ui/modal/battlelog/BattleLogListView.h"
#include "ui/modal/building/RepairBaseView.h"
#include "ui/modal/construction/ConstructionInfoView.h"
#include "ui/modal/construction/ConstructionView.h"
#include "ui/modal/credits/CreditsView.h"
#include "ui/modal/event/EventView.h"
#include "ui/modal/faq/FAQView.h"
#include "ui/modal/fleet/DockView.h"
#include "ui/modal/fleet/ShipSelectionView.h"
#include "ui/modal/information/FullScreenPromptModal.h"
#include "ui/modal/mail/MailBoxView.h"
#include "ui/modal/mission/CaptainsLogView.h"
#include "ui/modal/motd/MessageOfTheDayView.h"
#include "ui/modal/offers/OfferView.h"
#include "ui/modal/settings/SettingsView.h"
#include "ui/modal/shipyard/ShipyardView.h"
#include "ui/modal/store/StoreView.h"
#include "ui/modal/traderoute/TradeRouteOverviewView.h"
#include "ui/modal/warfront/WarfrontView.h"

// Names all screens that the tutorial opens by name.
void nameScreens(ViewController& views) {
    // The names are fixed keys, not paths of the headers. When a class is renamed or moved, its
    // text has to stay the same as long as the tutorial's data uses it.
    views.name<BookmarksView>("com.ui.hud.sector.bookmarks.BookmarksView");
    views.name<BridgeView>("com.ui.hud.shared.bridge.BridgeView");
    // An example of a key that differs from the place of the code: the header lies in ui/kit, the
    // name says core.component.contextmenu.
    views.name<ContextMenu>("com.ui.core.component.contextmenu.ContextMenu");
    views.name<ChatView>("com.ui.hud.shared.ChatView");
    views.name<CommandView>("com.ui.hud.shared.command.CommandView");
    views.name<ConstructionInfoView>("com.ui.modal.construction.ConstructionInfoView");
    views.name<ConstructionView>("com.ui.modal.construction.ConstructionView");
    views.name<EngineeringView>("com.ui.hud.shared.engineering.EngineeringView");
    views.name<IconDrawerView>("com.ui.hud.shared.IconDrawerView");
    views.name<MiniMapView>("com.ui.hud.shared.MiniMapView");
    views.name<PlayerView>("com.ui.hud.shared.PlayerView");
    views.name<RepairBaseView>("com.ui.modal.building.RepairBaseView");
    views.name<SectorView>("com.ui.hud.sector.SectorView");
    // Here the header's folder is "information", but the key says "fullscreenprompt".
    views.name<FullScreenPromptModal>("com.ui.modal.fullscreenprompt.FullScreenPromptModal");
    views.name<MailBoxView>("com.ui.modal.mail.MailBoxView");
    views.name<SettingsView>("com.ui.modal.settings.SettingsView");
    views.name<WarfrontView>("com.ui.modal.warfront.WarfrontView");
    views.name<BattleEndView>("com.ui.modal.battle.BattleEndView");
    views.name<BattleLogListView>("com.ui.modal.battlelog.BattleLogListView");
    // The key has a part of its own, "gameofchance", although the header lies beside those of the
    // battle screens.
    views.name<GameOfChanceListView>("com.ui.modal.gameofchance.GameOfChanceListView");
    views.name<OfferView>("com.ui.modal.offers.OfferView");
    views.name<StoreView>("com.ui.modal.store.StoreView");
    views.name<CaptainsLogView>("com.ui.modal.mission.captainslog.CaptainsLogView");
    views.name<CreditsView>("com.ui.modal.credits.CreditsView");
    views.name<EventView>("com.ui.modal.event.EventView");
    views.name<FAQView>("com.ui.modal.faq.FAQView");
    views.name<MessageOfTheDayView>("com.ui.modal.motd.MessageOfTheDayView");
    views.name<TradeRouteOverviewView>("com.ui.modal.traderoute.TradeRouteOverviewView");
    // This key and the next say "dock", while both headers lie in the folder "fleet".
    views.name<DockView>("com.ui.modal.dock.DockView");
    views.name<ShipSelectionView>("com.ui.modal.dock.ShipSelectionView");
    views.name<ShipyardView>("com.ui.modal.shipyard.ShipyardView");
}
