#include "game/entity/systems/interact/InteractSystem.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "controller/ChatController.h"
#include "controller/fte/FTEController.h"
#include "enum/CategoryEnum.h"
#include "event/signal/InteractSignal.h"
#include "game/entity/IRender.h"
#include "game/entity/WorldDisplay.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/components/starbase/Platform.h"
#include "game/entity/systems/shared/GridSystem.h"
#include "model/sector/SceneModel.h"
#include "model/starbase/StarbaseGrid.h"
#include "pavrel/ViewController.h"
#include "platform/HostPage.h"
#include "platform/Stage.h"

namespace {

constexpr double ZOOM_STEP = 0.1;

bool isShip(const Entity& entity) {
    return entity.get<Detail>()->category == CategoryEnum::SHIP;
}

// Whether a place lies within the area of ground that an entity takes up.
bool hits(const Entity& entity, Point place) {
    const Detail& detail = *entity.get<Detail>();
    if (detail.category == CategoryEnum::BUILDING || detail.category == CategoryEnum::STARBASE) {
        auto* building = entity.get<Building>();
        auto* platform = entity.get<Platform>();
        if (!building && !platform) return false;
        const BuildingVO& record = building ? *building->buildingVO : *platform->buildingVO;
        return Rectangle{double(record.baseX), double(record.baseY), double(record.sizeX()), double(record.sizeY())}
            .contains(StarbaseGrid::convertIsoToGrid(place));
    }
    if (!detail.assetVO) return false;
    const Point center = entity.get<Position>()->point();
    const AssetVO::Box& box = detail.assetVO->bbox;
    if (box.width > 0) return Rectangle{box.x, box.y, box.width, box.height}.contains(place - center);
    return distance(center, place) <= detail.assetVO->radius;
}

bool isDrawn(const GridNode& node, Point place) {
    constexpr double PARTS = 60;  // how far parts may stick out of the picture
    const Animation& picture = *node.animation;
    const Rectangle frame{node.position->x() - picture.offsetX, node.position->y() - picture.offsetY, picture.width(),
                          picture.height()};
    const bool near = picture.allowTransform || frame.grown(PARTS).contains(place);
    return near && picture.render() && picture.render()->shows(place);
}

// Whether a place within a ship's radius is empty space, to which the player may send other ships: large ships don't
// fill their circle. `pixel` is the size of the screen's pixels in the world.
bool isBeside(const GridNode& node, Point place, double pixel) {
    constexpr double MIDDLE = 25;           // pixels: near her middle, also a small ship is easy to hit
    constexpr double STEPS[] = {-6, 0, 6};  // pixels: a click that misses her picture by so little still counts
    if (!isShip(*node.entity) || node.entity->get<Detail>()->assetVO->bbox.width > 0) return false;
    if (!node.animation->render() || distance(node.position->point(), place) <= MIDDLE * pixel) return false;
    return std::ranges::none_of(STEPS, [&](double x) {
        return std::ranges::any_of(STEPS, [&](double y) { return isDrawn(node, place + Point{x, y} * pixel); });
    });
}

bool liesAbove(const GridNode& one, const GridNode& other) {
    if (one.position->layer() != other.position->layer()) return one.position->layer() > other.position->layer();
    const DisplayObject &picture = one.animation->render()->display(), &second = other.animation->render()->display();
    return picture.parent()->childIndex(picture) > second.parent()->childIndex(second);
}

}  // namespace

void InteractSystem::inject(Context& context) {
    _events = &context.events;
    context.fill(_chatController, _display, _fteController, _interactSignal, _sceneModel);
}

void InteractSystem::addToGame(Game& game) {
    _game = &game;
    _gridSystem = game.getSystem<GridSystem>();
    Container& world = *_display->root();
    world.mouseDown.add(on<&InteractSystem::mouseDown>(this));
    world.rightMouseDown.add(on<&InteractSystem::rightMouseDown>(this));
    world.mouseWheel.add(on<&InteractSystem::mouseWheel>(this));
    // On the stage, as a drag that has begun in the world may end over a window.
    stage().mouseMove.add(on<&InteractSystem::mouseMove>(this));
    stage().mouseUp.add(on<&InteractSystem::mouseUp>(this));
    stage().rightMouseUp.add(on<&InteractSystem::rightMouseUp>(this));
    stage().releaseOutside.add(on<&InteractSystem::mouseUp>(this));
    stage().keyDown.add(on<&InteractSystem::keyDown>(this));
    stage().keyUp.add(on<&InteractSystem::keyUp>(this));
    // Some host pages catch the wheel, and pass it on with this callback.
    hostPage().addCallback("onMouseWheel_jsCallback", whileAlive(this, [this](const Value::List& arguments) {
                               onPageWheel(arguments.empty() ? 0 : arguments[0].number());
                           }));
}

void InteractSystem::removeFromGame(Game&) {
    dropListeners();
}

Point InteractSystem::scenePoint(Point onStage) const {
    const Rectangle& view = _sceneModel->viewArea();
    const Point seen = _display->root()->toLocal(onStage);  // the world may be shaking
    return {std::trunc(view.x + seen.x / _sceneModel->zoom()), std::trunc(view.y + seen.y / _sceneModel->zoom())};
}

// Ends everything that moves the view, including a drag, so that something else can move it.
void InteractSystem::halt() {
    _pressed = false;
    if (std::exchange(_dragging, false)) onRelease();
    _panPerFrame = {};
    _glide = {};
    _followed.reset();
}

void InteractSystem::lookAt(Point at) {
    _sceneModel->setFocus(at.x, at.y);
    _interactSignal->scroll(at.x, at.y);
}

void InteractSystem::jumpToLocation(double x, double y) {
    if (!_sceneModel->ready()) return;
    halt();
    lookAt({x, y});
}

void InteractSystem::adjustLocation(double dx, double dy) {
    if (!_sceneModel->ready()) return;
    _sceneModel->adjustFocus(dx, dy);
    _interactSignal->scroll(dx, dy);
}

void InteractSystem::moveToLocation(double x, double y, double seconds) {
    if (!_sceneModel->ready()) return;
    halt();
    const Point from = _sceneModel->focus();
    _glide = {from, Point{x, y} - from, 0, seconds};
}

// Moves the view: by the momentum of a drag, by a glide to a place, or to the followed entity. Only one of these at a
// time.
void InteractSystem::update(double seconds) {
    constexpr double DECAY = 0.9, END = 0.4;
    if (_pressed) {
        // no momentum if the pointer rests before it is released
        _panPerFrame = _panPerFrame * 0.5;
    } else if (_panPerFrame.x != 0 || _panPerFrame.y != 0) {
        adjustLocation(_panPerFrame.x, _panPerFrame.y);
        _panPerFrame = _panPerFrame * DECAY;
        if (std::abs(_panPerFrame.x) < END && std::abs(_panPerFrame.y) < END) _panPerFrame = {};
    } else if (_glide.seconds > 0) {
        _glide.time += seconds;
        const double share = std::min(1.0, _glide.time / _glide.seconds);
        const Point place = _glide.from + _glide.way * share;
        if (share == 1) _glide = {};
        lookAt(place);
    } else if (auto entity = _followed.lock()) {
        const Move* move = entity->get<Move>();
        if (!move)
            _followed.reset();
        else if (!move->directionChanged)  // otherwise its position is still that of the movement's beginning
            lookAt(entity->get<Position>()->point());
    }
}

void InteractSystem::readModifiers(const InputEvent& event) {
    _ctrl = event.ctrl;
    _shift = event.shift;
}

void InteractSystem::mouseDown(MouseEvent& event) {
    if (_dragging) mouseUp(event);  // the other button was still dragging
    readModifiers(event);
    if (!_inFTE) halt();  // in the training, the view still moves to the object that is to be clicked
    _pressed = true;
    _clickStrays = stage().clickStrays();
    _noWindowAtPress = !ViewController::instance().modalHasFocus();
    _lastPointer = event.global;
}

// The right button works like the left one, unless the left one is pressed.
void InteractSystem::rightMouseDown(MouseEvent& event) {
    if (!event.buttonDown) mouseDown(event);
}

void InteractSystem::rightMouseUp(MouseEvent& event) {
    if (!event.buttonDown) mouseUp(event);
}

void InteractSystem::mouseMove(MouseEvent& event) {
    const Point now = event.global;
    onMove(now);
    if (!_pressed) return readModifiers(event);
    _ctrl |= event.ctrl;
    _shift |= event.shift;
    if (!_dragging &&
        (_inFTE || (std::abs(now.x - _lastPointer.x) <= THRESHOLD && std::abs(now.y - _lastPointer.y) <= THRESHOLD)))
        return;
    _dragging = true;
    // a window has opened: end the drag
    if (_noWindowAtPress && ViewController::instance().modalHasFocus()) return mouseUp(event);
    const Point from = std::exchange(_lastPointer, now);
    _panPerFrame = {};
    if (onDrag(from, now)) return;
    _panPerFrame = from - now;
    adjustLocation(_panPerFrame.x / _sceneModel->zoom(), _panPerFrame.y / _sceneModel->zoom());
}

void InteractSystem::mouseUp(MouseEvent& event) {
    if (!_dragging) readModifiers(event);
    if (!std::exchange(_pressed, false)) return;
    if (!std::exchange(_dragging, false)) {
        if (!_clickStrays && stage().extent().contains(event.global)) onClick(event.global);
        return;
    }
    onRelease();
    constexpr double FAST = 10;
    if (std::abs(_panPerFrame.x) <= FAST && std::abs(_panPerFrame.y) <= FAST) _panPerFrame = {};
    // After the release, the view still moves ten times as far as in the last frame. With this limit, its present
    // middle stays visible.
    constexpr double FARTHEST = 0.04;
    const Rectangle& view = _sceneModel->viewArea();
    const double share = std::max(std::abs(_panPerFrame.x) / view.width, std::abs(_panPerFrame.y) / view.height);
    if (share > FARTHEST) _panPerFrame = {_panPerFrame.x * FARTHEST / share, _panPerFrame.y * FARTHEST / share};
}

bool InteractSystem::somebodyTypes() const {
    return _chatController->chatHasFocus || stage().focus();
}

bool InteractSystem::hearsKeys() const {
    return !somebodyTypes() && !ViewController::instance().modalHasFocus();
}

void InteractSystem::mouseWheel(MouseEvent& event) {
    if (!ViewController::instance().modalHasFocus()) zoom(event.delta > 0 ? ZOOM_STEP : -ZOOM_STEP, event.global);
}

void InteractSystem::onPageWheel(double delta) {
    MouseEvent event;
    event.global = stage().mousePosition();
    event.delta = delta;
    mouseWheel(event);
}

// Zooms about a point of the stage: the place in the world that lies there doesn't move.
void InteractSystem::zoom(double step, Point about) {
    if (_fteController->running()) return;
    const double before = _sceneModel->zoom();
    const double after = std::max(_minZoom, std::min(_maxZoom, std::round((before + step) * 10) / 10));
    if (after == before) return;
    const Rectangle view = _sceneModel->viewArea();
    const Point place{view.x + about.x / before, view.y + about.y / before};
    _sceneModel->setZoom(after);
    const Rectangle& now = _sceneModel->viewArea();
    adjustLocation(place.x - now.x - about.x / after, place.y - now.y - about.y / after);
    _interactSignal->zoom(after);
}

void InteractSystem::progressFTE() {
    if (std::exchange(_inFTE, false)) _fteController->nextStep();
}

void InteractSystem::keyDown(KeyEvent& event) {
    readModifiers(event);
    if (hearsKeys()) _heldKeys.insert(event.keyCode);
}

// Ignores keys that were pressed in a window which has closed since.
void InteractSystem::keyUp(KeyEvent& event) {
    readModifiers(event);
    if (!_heldKeys.erase(event.keyCode) || !hearsKeys()) return;
    const bool minus =
        event.keyCode == SUBTRACT || event.keyCode == MINUS || (event.keyCode == '6' && !hearsDigits() && minusIsSix());
    if (minus) zoom(-ZOOM_STEP, stage().mousePosition());
    if (event.keyCode == ADD || event.keyCode == PLUS) zoom(ZOOM_STEP, stage().mousePosition());
    onKey(event.keyCode);
}

std::vector<std::shared_ptr<Entity>> InteractSystem::entitiesAt(Point onStage) const {
    std::vector<std::shared_ptr<Entity>> found;
    if (!_sceneModel->ready()) return found;
    const Point place = scenePoint(onStage);
    const auto target = _inFTE ? _target.lock() : nullptr;
    const double pixel = 1 / _sceneModel->zoom();
    const GridNode* top = nullptr;  // the topmost entity whose picture is there
    bool stands = false;            // something other than a platform takes up the ground there
    auto isGround = [](const Entity& entity) { return entity.get<Detail>()->category == CategoryEnum::STARBASE; };
    for (GridNode* node : _gridSystem->getEntitiesAt(place.x, place.y)) {
        if (target && node->entity != target) continue;
        if (!node->animation->visible || !node->entity->has<Interactable>()) continue;
        if (hits(*node->entity, place) && (target || !isBeside(*node, place, pixel))) {
            found.push_back(node->entity);
            stands |= !isGround(*node->entity);
        }
        if (isDrawn(*node, place) && (!top || liesAbove(*node, *top))) top = node;
    }
    const bool isFound = top && std::ranges::count(found, top->entity) > 0;
    if (!stands && top && !isFound && (found.empty() || !isGround(*top->entity))) found.push_back(top->entity);
    std::ranges::stable_sort(found, {}, [&](auto& entity) {
        const double way = distance(entity->template get<Position>()->point(), place);
        return std::tuple(!isShip(*entity), !top || entity != top->entity, way);
    });
    return found;
}
