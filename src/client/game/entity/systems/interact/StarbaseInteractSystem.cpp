/*
 * Runs building work in a base as a small state machine: in BASE a click selects, while in MOVE
 * and BUILD one building hangs on the pointer. moveSelected() and buildFromPrototype() both fill
 * _record and _selected and then meet in beginPlacing(). From there, pointer moves go through
 * follow(), which snaps the record to a cell and asks the grid whether it fits, and clicks go
 * through placeAt(). Success, giving up and the loss of the entity lead to endPlacing(), which
 * sets the state back to BASE. A moved building is out of the grid meanwhile, so giving up has to
 * restore it.
 */
#include "game/entity/systems/interact/StarbaseInteractSystem.h"

#include <algorithm>

#include "controller/fte/FTEController.h"
#include "controller/sound/SoundController.h"
#include "controller/transaction/TransactionController.h"
#include "enum/AudioEnum.h"
#include "enum/FactionEnum.h"
#include "enum/StarbaseConstructionEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "event/ToastEvent.h"
#include "game/entity/IRender.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/VCList.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/components/starbase/Platform.h"
#include "game/entity/components/starbase/Pylon.h"
#include "game/entity/factories/InteractFactory.h"
#include "game/entity/factories/StarbaseFactory.h"
#include "game/entity/systems/shared/GridSystem.h"
#include "game/entity/systems/starbase/StarbaseSystem.h"
#include "model/player/ClientID.h"
#include "model/player/CurrentUser.h"
#include "model/sector/SceneModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "platform/Stage.h"
#include "presenter/starbase/IStarbasePresenter.h"
#include "requirements/Requirements.h"

namespace {

constexpr int MAX_FAILED_BUILD_ATTEMPTS = 2;
constexpr int ABOVE_ALL = 9000;
// WHITE stands for no tint. BLOCKED is a paler red for the picture of a building, while its
// square, or a platform, gets the full RED.
constexpr std::uint32_t GREEN = 0x00FF00, RED = 0xFF0000, WHITE = 0xFFFFFF, BLOCKED = 0xFF7060;

// Incremented before use, so the first new building of a client gets number 2.
PerClient<int> lastBuildingNumber([] { return 1; });

// The entity must have a Building or a Platform: without a Building, the Platform is read
// unchecked.
std::shared_ptr<BuildingVO> recordOf(const Entity& entity) {
    if (auto building = entity.get<Building>()) return building->buildingVO;
    return entity.get<Platform>()->buildingVO;
}

bool isPlatform(const IPrototype& building) {
    return building.getUnsafeValue("constructionCategory").text() == StarbaseConstructionEnum::PLATFORM;
}

// Stores the colour in the component, too, because there may be no render object yet to take it.
void tint(Entity& entity, std::uint32_t color) {
    Animation* animation = entity.get<Animation>();
    if (!animation) return;
    animation->color = color;
    if (animation->render()) animation->render()->setColor(color);
}

// Asset of the square that marks a building's cells, in the colours of the player's faction.
std::string squareOf(const BuildingVO& building) {
    // A cell is 5 units wide: sizeX 5 gives Iso1x1, 10 gives Iso2x2, and all other sizes get
    // Iso3x3.
    const int cells = building.sizeX() / 5;
    std::string square = "Iso3x3";
    if (cells == 1) square = "Iso1x1";
    if (cells == 2) square = "Iso2x2";
    return square + FactionEnum::playable(currentUser().faction);
}

}  // namespace

void StarbaseInteractSystem::inject(Context& context) {
    InteractSystem::inject(context);
    context.fill(_interactFactory, _requirements, _starbaseFactory, _starbaseModel, _transactionController);
}

void StarbaseInteractSystem::addToGame(Game& game) {
    constexpr double FARTHEST = 0.383;
    InteractSystem::addToGame(game);
    _minZoom = FARTHEST;
    _starbaseSystem = game.getSystem<StarbaseSystem>();
    // The base class has to be named here, because this class's own follow(Point) hides the
    // inherited function. The list of platforms below isn't kept: only the news that one has left
    // matters.
    _buildings = InteractSystem::follow<BuildingNode>(game, {}, on<&StarbaseInteractSystem::onBuildingLeft>(this));
    InteractSystem::follow<PlatformNode>(game, {}, on<&StarbaseInteractSystem::onPlatformLeft>(this));
    constexpr double LEFT_EDGE = StarbaseGrid::PLAY_SPACE_NOBUILD_WIDTH, TOP = StarbaseGrid::PLAY_SPACE_NOBUILD_HEIGHT;
    constexpr double RIGHT_EDGE = StarbaseGrid::PLAY_SPACE_WIDTH - LEFT_EDGE;
    constexpr double BOTTOM = StarbaseGrid::PLAY_SPACE_HEIGHT - TOP;
    _starbaseFactory->createBoundingLine({LEFT_EDGE, TOP}, {LEFT_EDGE, BOTTOM});
    _starbaseFactory->createBoundingLine({LEFT_EDGE, TOP}, {RIGHT_EDGE, TOP});
    _starbaseFactory->createBoundingLine({RIGHT_EDGE, TOP}, {RIGHT_EDGE, BOTTOM});
    _starbaseFactory->createBoundingLine({LEFT_EDGE, BOTTOM}, {RIGHT_EDGE, BOTTOM});
}

void StarbaseInteractSystem::removeFromGame(Game& game) {
    _selected = nullptr;
    _ranges.clear();
    _interactFactory->clearRanges();
    InteractSystem::removeFromGame(game);
}

// If the player leaves the base while he is moving a building, it returns to its old place.
void StarbaseInteractSystem::onLeft(const Entity& entity) {
    if (!_selected || _selected.get() != &entity) return;
    // Only a moved building has old cells to return to. _selected is emptied before endPlacing()
    // so that the leaving entity isn't tinted any more.
    if (_state == MOVE) restore();
    _selected = nullptr;
    endPlacing();
}

StarbaseGrid& StarbaseInteractSystem::grid() const {
    return _starbaseModel->currentBase()->grid();
}

// Needs a selected entity. It is false for a platform, whatever the kind, since a platform has no
// Building.
bool StarbaseInteractSystem::is(const char* kind) const {
    return _selected->has<Building>() && recordOf(*_selected)->itemClass() == kind;
}

void StarbaseInteractSystem::onClick(Point at) {
    if (_state == BASE)
        select(at);
    else
        placeAt(at);
}

// Buildings come before the platforms beneath them. A platform can be selected only if it can be moved: nothing may
// stand on it.
void StarbaseInteractSystem::select(Point at) {
    _selected = nullptr;
    // A movable platform is taken only provisionally and the search goes on, so a building further
    // down the list still replaces it. With a platform first and a building second, the building
    // is selected.
    for (const auto& hit : entitiesAt(at)) {
        auto record = recordOf(*hit);
        const bool platform = isPlatform(*record);
        if (platform && !grid().canMovePlatform(*record)) continue;
        _selected = hit;
        if (!platform) break;
    }
    // Runs even if nothing was hit, to remove the ranges of the previous selection.
    updateRanges();
    if (!_selected || !recordOf(*_selected)->built()) return;
    if (_presenter) _presenter->onInteractionWithBaseEntity(int(at.x), int(at.y), *_selected);
    progressFTE();
}

void StarbaseInteractSystem::buildFromPrototype(const std::shared_ptr<IPrototype>& building,
                                                PurchaseTypeEnum purchaseType) {
    if (_state != BASE) cancel();
    _purchaseType = purchaseType;
    _record = make<BuildingVO>();
    _record->setPrototype(std::dynamic_pointer_cast<PrototypeVO>(building));
    _record->baseID = _starbaseModel->currentBase()->id;
    _record->id = clientID("building", ++*lastBuildingNumber);
    // Remembers the price at which the player agreed, for placeAt() to compare. price() reads the
    // prototype from _record, so the record must be filled first.
    _price = price();
    Point place = _sceneModel->focus();
    // Begins in the middle of the view. The snapped point isn't read again here: what counts is
    // the cell that the record gets.
    StarbaseGrid::snapToGrid(place, *_record);
    _selected = isPlatform(*building) ? _starbaseFactory->createBaseItem(_record->id, _record)
                                      : _starbaseFactory->createBuilding(_record->id, _record);
    beginPlacing(BUILD);
}

void StarbaseInteractSystem::moveSelected() {
    // A second call during a move would overwrite the home cell with the one under the pointer,
    // and cancelling would then put the building in the wrong place.
    if (!_selected || _state != BASE) return;
    _record = recordOf(*_selected);
    _record->homeX = _record->baseX;
    _record->homeY = _record->baseY;
    // Frees the building's own cells. Otherwise they would count as taken, and it couldn't be put
    // down overlapping its old place.
    grid().removeFromGrid(*_record);
    _record->inHand = true;
    beginPlacing(MOVE);
}

void StarbaseInteractSystem::beginPlacing(State state) {
    // The order matters: updateRanges() reads the state, and showFit() can colour the building's
    // square only after showSquares() has added it.
    _state = state;
    _failedAttempts = 0;
    if (_presenter) _presenter->setHudEnabled(false);
    showSquares(true);
    updateRanges();
    showFit(grid().confirmAddToGrid(*_record) == StarbaseGrid::ALL_CLEAR);
}

void StarbaseInteractSystem::onMove(Point at) {
    if (_state != BASE && _selected && _sceneModel->ready()) follow(at);
}

void StarbaseInteractSystem::follow(Point at) {
    const Rectangle& view = _sceneModel->viewArea();
    // From stage to scene: with the view's left edge at 1000 and a zoom of 0.5, a pointer at 300
    // is at 1000 + 300 / 0.5 = 1600.
    Point place{view.x + at.x / _sceneModel->zoom(), view.y + at.y / _sceneModel->zoom()};
    StarbaseGrid::snapToGrid(place, *_record);
    Position& position = *_selected->get<Position>();
    // The pointer often moves within one cell. Everything below is needed only when the building
    // gets to another one.
    if (place == position.point()) return;
    position.move(place);
    if (is(TypeEnum::PYLON)) _starbaseSystem->positionPylonBase(*_selected);
    const bool fits = grid().confirmAddToGrid(*_record) == StarbaseGrid::ALL_CLEAR;
    _starbaseSystem->findPylonConnections();
    // A building that doesn't fit is lifted to ABOVE_ALL by showFit(), which never lowers it
    // again. That is left to this sort.
    if (fits) _starbaseSystem->depthSort();
    showFit(fits);
    if (!is(TypeEnum::PYLON) && !is(TypeEnum::POINT_DEFENSE_PLATFORM))
        _starbaseSystem->showShields(false, is(TypeEnum::SHIELD_GENERATOR) ? _selected.get() : nullptr);
}

void StarbaseInteractSystem::showFit(bool fits) {
    if (!fits) _selected->get<Position>()->setDepth(ABOVE_ALL);
    if (!_selected->has<Building>()) return tint(*_selected, fits ? GREEN : RED);
    tint(*_selected, fits ? WHITE : BLOCKED);  // other buildings may hide the square
    if (auto square = _selected->get<VCList>()->getComponent(squareOf(*_record))) tint(*square, fits ? GREEN : RED);
}

// Marks the cells that are taken. Pylons stand in open space, other buildings on platforms. So if the selected building
// is a pylon, only the cells of pylons are marked, and otherwise only the cells of other buildings.
void StarbaseInteractSystem::showSquares(bool shown) {
    for (BuildingNode& node : *_buildings) {
        if (!node.vcList) continue;
        const std::string square = squareOf(*node.building->buildingVO);
        // Removal must not look at _selected, which is already null here when a new building is
        // cancelled or the entity has left.
        if (!shown)
            node.vcList->removeComponentType(square);
        else if (bool(node.pylon) == _selected->has<Pylon>() && !node.vcList->hasComponentType(square))
            node.vcList->addComponentType(square);
    }
}

void StarbaseInteractSystem::placeAt(Point at) {
    if (!_selected) return;
    // What must be paid can rise while the player looks for a place. He hasn't agreed to the
    // higher price, so the placing is cancelled rather than charged.
    const bool dearer = _state == BUILD && price() > _price;
    if (dearer || grid().confirmAddToGrid(*_record) != StarbaseGrid::ALL_CLEAR) {
        SoundController::instance().playSound(AudioEnum::AFX_WRONG, 0.5);
        // Two clicks on a bad place are forgiven, and the third gives up. Clicks during the
        // training or at a risen price don't count, as the increment is then never reached.
        const bool givesUp = !dearer && !_fteController->running() && ++_failedAttempts > MAX_FAILED_BUILD_ATTEMPTS;
        if (givesUp) tellNoRoom();
        if (dearer || givesUp) cancel();
        return;
    }
    // Kept apart from _record, which buildFromPrototype() replaces when the next platform follows.
    auto record = _record;
    const bool again = _shift && isPlatform(*record);
    if (_state == MOVE) {
        record->inHand = false;
        grid().addToGrid(*record);
        // The record already has its new cell, so the old one is passed along separately.
        _transactionController->starbaseMoveBuilding(record, record->homeX, record->homeY);
    } else {
        build();
    }
    // Must come before endPlacing(), which empties _selected.
    _gridSystem->forceGridCheck(*_selected);
    endPlacing();
    progressFTE();
    if (!again) return;
    const RequirementVO next = _requirements->canBuild(*record->prototype());
    if (!next.purchaseVO.canPurchase || !next.isMet(RequirementEnum::UNDER_MAX_COUNT)) return;
    buildFromPrototype(record->prototype(), PurchaseTypeEnum::NORMAL);
    // The new platform begins in the middle of the view, so it is brought under the pointer
    // without waiting for the next move.
    follow(at);
}

void StarbaseInteractSystem::tellNoRoom() const {
    const BaseVO& base = *_starbaseModel->currentBase();
    // A building of 10 by 15 units needs 2 * 3 = 6 platforms. If the base may get only 4 more, the
    // toast names the platform limit, otherwise the lack of room.
    const int tiles = (_record->sizeX() / 5) * (_record->sizeY() / 5);  // of platforms that carry the building
    const int possible =
        base.getBuildingMaxCount(TypeEnum::STARBASE_ARM) - base.getBuildingCount(TypeEnum::STARBASE_ARM);
    ToastEvent toast(ToastEnum::WRONG);
    if (!StarbaseGrid::needsPlatform(*_record))
        toast.strings = {"CodeString.Toast.OpenSpace"};
    else
        toast.strings = {possible < tiles ? "CodeString.Toast.PlatformLimit" : "CodeString.Toast.NoRoom"};
    _events->dispatch(toast);
}

// A NORMAL purchase costs 0 here, so it can never become dearer while it is being placed.
int StarbaseInteractSystem::price() const {
    const PurchaseVO purchase = _requirements->canBuild(*_record->prototype()).purchaseVO;
    if (_purchaseType == PurchaseTypeEnum::INSTANT) return purchase.premium;
    return _purchaseType == PurchaseTypeEnum::GET_RESOURCES ? purchase.resourcePremiumCost : 0;
}

void StarbaseInteractSystem::build() {
    _record->popuplateFromEntity(_selected->id);
    _transactionController->starbaseBuild(_record, _purchaseType);
    _starbaseModel->addBuilding(_record);
}

void StarbaseInteractSystem::cancel() {
    if (_state == BUILD) {
        // Emptied first, so that onLeft() ignores the entity if its removal is reported, and the
        // placing doesn't end twice.
        auto unbuilt = std::exchange(_selected, nullptr);
        // before endPlacing() updates the force fields, which the building may block
        _starbaseFactory->destroyStarbaseItem(*unbuilt);
        return endPlacing();
    }
    // Puts the record back on its home cell, from which the next line computes the position of the
    // picture.
    restore();
    _selected->get<Position>()->move(StarbaseGrid::convertBuildingGridToIso(*_record));
    if (is(TypeEnum::PYLON)) _starbaseSystem->positionPylonBase(*_selected);
    _gridSystem->forceGridCheck(*_selected);
    endPlacing();
}

void StarbaseInteractSystem::restore() {
    _record->inHand = false;
    _record->place(_record->homeX, _record->homeY);
    auto base = _starbaseModel->getBaseByID(_record->baseID);  // not currentBase(), which may be another one by now
    // If the building has gone from its base in the meantime, its cells stay free.
    if (base && base->buildings().find(_record->id)) base->grid().forceToGrid(*_record);
}

void StarbaseInteractSystem::endPlacing() {
    // onLeft() also comes here when a merely selected building disappears. Then there is no
    // placing to undo, only the ranges to clear.
    if (_state != BASE) {
        showSquares(false);
        if (_selected) tint(*_selected, WHITE);
        if (_presenter) _presenter->setHudEnabled(true);
        _starbaseSystem->findPylonConnections();
        _starbaseSystem->depthSort();
    }
    // Both are reset before updateRanges(), which then finds nothing selected and only clears the
    // ranges and resets the shields.
    _state = BASE;
    _selected = nullptr;
    updateRanges();
}

void StarbaseInteractSystem::onKey(int key) {
    // During the training the player can't back out, so a placing that it asks for isn't lost.
    if (key == ESCAPE && _state != BASE && !_fteController->running()) cancel();
}

// Shows the range of the selected or new building. While a building is moved, shows all ranges that matter for its new
// place.
void StarbaseInteractSystem::updateRanges() {
    _ranges.clear();
    _starbaseSystem->showShields(true);
    if (!_selected) return;
    const std::string kind = recordOf(*_selected)->itemClass();
    const bool hasRange =
        kind == TypeEnum::POINT_DEFENSE_PLATFORM || kind == TypeEnum::PYLON || kind == TypeEnum::SHIELD_GENERATOR;
    const bool moves = _state == MOVE;
    // A moved pylon shows the ranges of all pylons, and a moved building without a range those of
    // shield generators and point defense platforms. When nothing is moved, only the selected or
    // new building shows its own, if it has one.
    auto matters = [&](const BuildingNode& node) {
        if (!moves) return node.entity == _selected && hasRange;
        const std::string other = node.building->buildingVO->itemClass();
        if (hasRange) return other == kind;
        return other == TypeEnum::SHIELD_GENERATOR || other == TypeEnum::POINT_DEFENSE_PLATFORM;
    };
    constexpr double BESIDE = 0.4;  // alpha for the ranges of other buildings
    for (BuildingNode& node : *_buildings) {
        auto range = matters(node) ? _interactFactory->createRange(*node.entity) : nullptr;
        if (!range) continue;
        if (node.entity != _selected) range->get<Animation>()->setAlpha(BESIDE);
        _ranges.push_back(range);
    }
    if (moves ? kind != TypeEnum::PYLON && kind != TypeEnum::POINT_DEFENSE_PLATFORM
              : kind == TypeEnum::SHIELD_GENERATOR)
        _starbaseSystem->showShields(false, moves ? nullptr : _selected.get());
}
