#pragma once
#include <map>
#include <optional>
#include <set>

#include "base/Signal.h"
#include "game/entity/nodes/shared/SharedNodes.h"
#include "game/entity/systems/interact/InteractSystem.h"

class BattleController;
class BattleModel;
class FleetModel;
class FleetVO;
class InteractFactory;
class SettingsController;

// The player's control of a battle: selects his ships by click, box, key and group, and orders them to move and to
// attack. Orders are sent at once. If the player looks for a target with keys, the order follows after a short pause.
class BattleInteractSystem : public InteractSystem, public IBattleInteractSystem {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void removeFromGame(Game& game) override;
    void update(double seconds) override;

    void init();  // called when the battle's entities exist: selects all ships and turrets of the player

    void selectOwnedShipByID(const std::string& id) override;
    std::shared_ptr<FleetVO> fleet() const override { return _fleet; }
    void addControlledListener(const Listener<const std::vector<std::shared_ptr<Entity>>&>& listener) override;
    void toggleFTEProgressOnMove() { _progressFTEOnMove = true; }  // the next order to move continues the training

protected:
    void onClick(Point at) override;
    bool onDrag(Point from, Point to) override;
    void onRelease() override;
    void onKey(int key) override;
    bool hearsDigits() const override { return true; }  // digits select groups of ships
    bool hearsKeys() const override;

private:
    using EntityPtr = std::shared_ptr<Entity>;
    using Mark = std::shared_ptr<Entity>;

    // A selected ship or turret with its marks. Ships with the same destination or target share that mark.
    struct ControlledEntity {
        EntityPtr entity;
        Mark selector;
        Mark range = nullptr;
        Mark destination = nullptr;
        Mark enemy = nullptr;
        std::string target = {};   // id of the target that the player has chosen last
        double targetTimeout = 0;  // seconds for which `target` is shown though the server's updates bring the old one

        std::string targetID() const;  // of the shown target; empty for none
        void aim(const std::string& id);
    };

    void onOwnedLeft(OwnedNode& node);
    void onEnemyLeft(EnemyNode& node);
    void releaseKey(bool& key);

    static bool isControlled(const Entity& entity);
    void control(const std::vector<EntityPtr>& entities);
    void uncontrol(const Entity& entity);
    void uncontrolAll();
    void controlAllOfType(const Entity& entity);
    void select(const EntityPtr& entity, double quickly);
    void cycleOwned(bool forwards);
    void cycleEnemy(bool forwards);
    std::vector<std::shared_ptr<FleetVO>> fleets() const;
    std::shared_ptr<FleetVO> lentFleet() const;
    void updateFleet();
    void selectSlot(int slot);
    void storeGroup(const std::string& key);
    std::vector<std::shared_ptr<FleetVO>> fleetsOfGroup(const std::string& key) const;
    void handleGroup(int digit);
    void recallGroup(int step);
    void selectNextShipType();

    void moveControlledTo(Point place);
    enum Course { KEEP_COURSE, FOLLOW_TARGET };
    void attack(const std::string& target, Course course);
    void attackPending(Course course);
    void updateRanges();
    void updateMarks();
    template <class Make>
    static Mark share(std::map<std::string, std::weak_ptr<Entity>>& marks, const std::string& key, Make make);

    BattleController* _battleController = nullptr;
    BattleModel* _battleModel = nullptr;
    FleetModel* _fleetModel = nullptr;
    InteractFactory* _interactFactory = nullptr;
    SettingsController* _settingsController = nullptr;
    NodeList<EnemyNode>* _enemies = nullptr;
    NodeList<OwnedNode>* _owned = nullptr;
    Signal<const std::vector<EntityPtr>&> _controlledUpdated;

    std::shared_ptr<FleetVO> _fleet;           // the fleet to which keys for slots and groups refer
    std::set<std::string> _singleFleetGroups;  // keys of groups that were stored with ships of a single fleet
    std::vector<ControlledEntity> _controlled;
    bool _alone = false;  // whether the shown range is that of a single ship or turret
    std::map<std::string, std::weak_ptr<Entity>> _destinations;
    std::map<std::string, std::weak_ptr<Entity>> _targets;
    Mark _box;
    Rectangle _boxArea;
    std::optional<Point> _boxBegin;
    std::optional<Point> _keyReleasedAt;  // pointer position when Ctrl or Shift was released during a box selection
    std::weak_ptr<Entity> _lastClicked;
    double _lastClickTime = 0;
    std::string _pendingTarget;
    double _pendingTime = 0;
    std::size_t _nextClass = std::size_t(-1);
    int _lastGroup = '1';
    bool _progressFTEOnMove = false;
};
