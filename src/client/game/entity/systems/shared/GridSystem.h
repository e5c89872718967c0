#pragma once
#include "base/Geometry.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/nodes/shared/SharedNodes.h"
#include "orv/Game.h"

class InteractSignal;
class QuadrantSignal;
class SceneModel;
class ServerController;

// Divides the world into square cells. Entities are visible if one of their cells is in view, and for a click only the
// entities in one cell must be checked.
class GridSystem : public System {
public:
    static constexpr int CELL_SIZE = 500;
    static constexpr int QUADRANT_RADIUS = 3;  // cells on each side of the view's focus that the minimap shows
    static constexpr double quadrantSize() { return QUADRANT_RADIUS * 2 * CELL_SIZE; }

    // For the minimap: entities that enter or leave the grid, and movements of the view.
    Signal<Entity&> entityAdded;
    Signal<Entity&> entityRemoved;
    Signal<std::string_view> viewChanged;  // a kind of InteractSignal

    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void removeFromGame(Game& game) override;
    void update(double seconds) override;

    const std::vector<GridNode*>& getEntitiesAt(double x, double y) const;
    void forceGridCheck(Entity& entity);  // updates the entity's cells at once

private:
    using Cells = Grid::Cells;
    void build();
    void join(GridNode& node);
    void leave(GridNode& node);
    void updateCells(GridNode& node);
    void addToCells(GridNode& node, const Cells& cells);
    void removeFromCells(GridNode& node);
    void updateVisibleCells();
    void updateQuadrant();
    void onInteract(std::string_view kind);
    Cells cellsOf(const Rectangle& area) const;
    static Rectangle areaOf(const Cells& cells);
    static bool placed(const GridNode& node) { return node.grid->cells.right >= 0; }
    std::vector<GridNode*>& cell(int column, int row) { return _cells[std::size_t(row * _columns + column)]; }

    InteractSignal* _interactSignal = nullptr;
    QuadrantSignal* _quadrantSignal = nullptr;
    SceneModel* _sceneModel = nullptr;
    ServerController* _serverController = nullptr;
    NodeList<GridNode>* _nodes = nullptr;
    int _columns = 0;
    int _rows = 0;
    std::vector<std::vector<GridNode*>> _cells;  // by rows
    std::vector<GridNode*> _withoutSize;  // nodes whose animation has no width yet; update() puts them into cells
    Cells _visible;
    Cells _quadrant;
};
