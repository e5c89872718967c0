/*
 * Keeps a table of cells with the entities that touch them, and derives from it what is visible.
 * New nodes wait until their picture has a width, then enter the cells; later they are moved when
 * their position is dirty. Movements of the view arrive through onInteract(), which updates
 * visibility, the quadrant known to the server and the listeners, in this order. The table is
 * built on the first update with a ready scene, and a node's own Cells must always match the lists
 * that contain it.
 */
#include "game/entity/systems/shared/GridSystem.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Place.h"
#include "controller/ServerController.h"
#include "event/signal/InteractSignal.h"
#include "event/signal/QuadrantSignal.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Position.h"
#include "model/sector/SceneModel.h"
#include "service/server/outgoing/SectorRequests.h"

void GridSystem::inject(Context& context) {
    context.fill(_interactSignal, _quadrantSignal, _sceneModel, _serverController);
}

void GridSystem::addToGame(Game& game) {
    _nodes = follow<GridNode>(game, on<&GridSystem::join>(this), on<&GridSystem::leave>(this));
    _interactSignal->add(on<&GridSystem::onInteract>(this));
}

void GridSystem::removeFromGame(Game&) {
    _interactSignal->remove(on<&GridSystem::onInteract>(this));
}

// Places outside the scene belong to the cells at its edge.
Grid::Cells GridSystem::cellsOf(const Rectangle& area) const {
    // With 10 columns, 1250 gives cell 2, 6000 gives 9 and -30 gives 0.
    auto cell = [](double place, int cells) { return int(std::clamp(place / CELL_SIZE, 0.0, cells - 1.0)); };
    return {cell(area.left(), _columns), cell(area.top(), _rows), cell(area.right(), _columns),
            cell(area.bottom(), _rows)};
}

// The right and bottom cells are included, hence the + 1: columns 2 to 4 start at 1000 and are
// 1500 wide.
Rectangle GridSystem::areaOf(const Cells& cells) {
    return {double(cells.left) * CELL_SIZE, double(cells.top) * CELL_SIZE,
            double(cells.right - cells.left + 1) * CELL_SIZE, double(cells.bottom - cells.top + 1) * CELL_SIZE};
}

const std::vector<GridNode*>& GridSystem::getEntitiesAt(double x, double y) const {
    static const std::vector<GridNode*> NOBODY;
    // Before build() there are no cells to look in; the static list lets the method still return a
    // reference.
    if (_cells.empty()) return NOBODY;
    Cells cells = cellsOf({x, y, 0, 0});
    return _cells[std::size_t(cells.top * _columns + cells.left)];
}

void GridSystem::build() {
    const Rectangle& bounds = _sceneModel->bounds();
    // Rounded up, so a width of 5001 gets 11 columns. At least one cell is needed, as cellsOf()
    // clamps to the number of cells minus 1.
    _columns = std::max(1, int(std::ceil(bounds.width / CELL_SIZE)));
    _rows = std::max(1, int(std::ceil(bounds.height / CELL_SIZE)));
    _cells.resize(std::size_t(_columns) * std::size_t(_rows));
    updateQuadrant();
    updateVisibleCells();
}

void GridSystem::update(double) {
    if (!_sceneModel->ready()) return;
    if (_cells.empty()) build();
    // Goes backwards, so erasing a node doesn't make the loop skip the next one.
    for (std::size_t i = _withoutSize.size(); i-- > 0;) {
        GridNode& node = *_withoutSize[i];
        if (node.animation->width() <= 0) continue;
        _withoutSize.erase(_withoutSize.begin() + std::ptrdiff_t(i));
        updateCells(node);
    }
    // Nodes without a place are left to the loop above, even if they are dirty.
    for (GridNode& node : *_nodes)
        if (node.position->dirty && placed(node)) updateCells(node);
}

void GridSystem::join(GridNode& node) {
    node.grid->cells = {};
    _withoutSize.push_back(&node);
}

// The node must leave both lists, as they hold plain pointers. The removal is announced only for a
// placed node, since only such a node was announced as added.
void GridSystem::leave(GridNode& node) {
    std::erase(_withoutSize, &node);
    if (!placed(node)) return;
    removeFromCells(node);
    entityRemoved.dispatch(*node.entity);
}

void GridSystem::forceGridCheck(Entity& entity) {
    GridNode* node = _nodes->find(entity);
    if (node && placed(*node)) updateCells(*node);
}

void GridSystem::updateCells(GridNode& node) {
    const Animation& animation = *node.animation;
    Cells cells = cellsOf({node.position->x() - animation.offsetX, node.position->y() - animation.offsetY,
                           animation.width(), animation.height()});
    // A movement within the same cells ends here, without touching the lists.
    if (cells == node.grid->cells) return;
    // Read before addToCells(), which makes the node count as placed. The signal comes last, so
    // listeners already find the entity in its cells.
    bool isNew = !placed(node);
    if (!isNew) removeFromCells(node);
    addToCells(node, cells);
    if (isNew) entityAdded.dispatch(*node.entity);
}

void GridSystem::addToCells(GridNode& node, const Cells& cells) {
    node.grid->cells = cells;
    node.animation->visible = cells.meets(_visible);
    for (int row = cells.top; row <= cells.bottom; ++row)
        for (int column = cells.left; column <= cells.right; ++column) cell(column, row).push_back(&node);
}

void GridSystem::removeFromCells(GridNode& node) {
    // Resetting the cells also marks the node as not placed.
    Cells cells = std::exchange(node.grid->cells, {});
    for (int row = cells.top; row <= cells.bottom; ++row)
        for (int column = cells.left; column <= cells.right; ++column) std::erase(cell(column, row), &node);
}

// Determines which cells are in view now, and shows or hides their entities.
void GridSystem::updateVisibleCells() {
    // Both the old and the new cells are visited, the old ones to hide what has left the view. An
    // entity is judged by its whole range, so one that is partly in view stays visible even when
    // reached through a hidden cell.
    Cells before = std::exchange(_visible, cellsOf(_sceneModel->viewArea()));
    for (const Cells& cells : {before, _visible})
        for (int row = cells.top; row <= cells.bottom; ++row)
            for (int column = cells.left; column <= cells.right; ++column)
                for (GridNode* node : cell(column, row)) node->animation->visible = node->grid->cells.meets(_visible);
    _quadrantSignal->visibleHashChanged(areaOf(_visible));
}

void GridSystem::updateQuadrant() {
    Point focus = _sceneModel->focus();
    constexpr double REACH = QUADRANT_RADIUS * CELL_SIZE;
    // A focus at 5000 gives 3500 to 6500, so cells 7 to 13. At the scene's edge the range is cut
    // off.
    _quadrant = cellsOf({focus.x - REACH, focus.y - REACH, 2 * REACH, 2 * REACH});
}

void GridSystem::onInteract(std::string_view kind) {
    if (!_sceneModel->ready() || _cells.empty()) return;
    // A new resolution is passed on even if the cells are the same, because BackgroundSystem may
    // then need more tiles.
    if (kind == InteractSignal::RESOLUTION_CHANGE || cellsOf(_sceneModel->viewArea()) != _visible) updateVisibleCells();
    // The server sends only the surroundings of one place, so name the new place when the view has left them.
    if (isInSector() && !areaOf(_quadrant).contains(_sceneModel->focus())) {
        // Renewed around the focus before sending, so further movements inside it send no more
        // requests.
        updateQuadrant();
        SectorSetViewLocationRequest request;
        request.x = int(_sceneModel->focus().x);
        request.y = int(_sceneModel->focus().y);
        _serverController->send(request);
    }
    viewChanged.dispatch(kind);
}
