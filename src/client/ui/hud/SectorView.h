/*
 * Declares the sector's part of the HUD. The presenter drives it through the handlers, and the
 * remaining methods build one menu per click, so nothing of a menu is stored here; only the join
 * button and its battle last between calls.
 */
#pragma once
#include "presenter/sector/ISectorPresenter.h"
#include "ui/hud/Hud.h"

class ContextMenu;
class IUIPresenter;
struct Attack;

// Opens the context menu of an object in the sector when it is clicked. While the selected fleet is in a battle, also
// shows a button that leads there.
class SectorView : public HudView<ISectorPresenter> {
public:
    void inject(Context& context) override;

private:
    using Sectors = std::vector<std::shared_ptr<SectorVO>>;
    void init() override;
    void popContextMenuFromEntity(int x, int y, Entity& target, Entity* fleet);
    void onFleets();
    void onBattle(bool inBattle, const std::string& address);
    void onNotification(const std::string& kind, Entity& target, Entity& fleet);

    const char* hindrance(const Entity* fleet) const;
    // The return type is deduced, so the definition has to stand above the first use in the source
    // file.
    auto ordersOf(ContextMenu& menu, const Entity* fleet);
    std::string titleOf(const Entity& fleet) const;
    Action orderTo(Entity& target, Action order);
    Action assault(Entity& target, Entity* fleet);
    bool fillFleet(ContextMenu& menu, Entity& target, Entity* fleet);
    void fillStarbase(ContextMenu& menu, Entity& target, Entity* fleet);
    void fillTransgate(ContextMenu& menu, Entity& gate, Entity& fleet);
    void addDestinations(ContextMenu& menu, const Sectors& sectors, int& remembered, Entity& gate, Entity& fleet);
    // Like hindrance, must not return null, since ordersOf passes the text on and an empty one
    // means no objection.
    const char* refusal(const Entity& target, const Entity& fleet) const;
    bool canJoinBattle(const Attack& attack) const;
    void relocate(const std::string& gate);
    Sectors destinationsOf(std::string_view faction) const;

    std::shared_ptr<IUIPresenter> _uiPresenter;
    // Null until init has run.
    std::shared_ptr<BitmapButton> _join;
    // Address from the latest battle news, read when the button is clicked.
    std::string _battle;
};
