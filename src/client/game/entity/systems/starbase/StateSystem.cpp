/*
 * Shows running work at the buildings as a construction ship and a time bar. refresh() runs at
 * each tick of the timer and at each transaction signal. It gathers the transactions by building,
 * stores them in the building's State component, and then goes through all nodes with a State to
 * update ship and bar. A building whose work has ended loses its State there, which takes it out
 * of later rounds.
 */
#include "game/entity/systems/starbase/StateSystem.h"

#include <algorithm>

#include "enum/TypeEnum.h"
#include "game/entity/IRender.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/VCList.h"
#include "game/entity/components/starbase/State.h"
#include "game/entity/factories/StarbaseFactory.h"
#include "game/entity/systems/starbase/Construction.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionModel.h"
#include "model/transaction/TransactionVO.h"
#include "model/transaction/WorkType.h"
#include "platform/DisplayObject.h"

void StateSystem::inject(Context& context) {
    context.fill(_starbaseFactory, _starbaseModel, _transactionModel);
}

void StateSystem::addToGame(Game& game) {
    _game = &game;
    _nodes = game.getNodeList<StateNode>();
    follow<VCNode>(game, {}, on<&StateSystem::onHidden>(this));
    _transactionModel->addListener(TransactionSignal::TRANSACTION, on<&StateSystem::refresh>(this));
    _timer->tick.add(on<&StateSystem::refresh>(this));
    _timer->start();
}

// Undoes what addToGame() started, so that neither the timer nor the transactions call refresh()
// for a game that the system has left.
void StateSystem::removeFromGame(Game&) {
    _timer->stop();
    _transactionModel->removeListener(on<&StateSystem::refresh>(this));
}

// Returns the building at which a transaction is shown. Research, and work on ships and fleets, is shown at the
// building that does it. Null if the base on the screen doesn't have this building.
std::shared_ptr<Entity> StateSystem::getEntity(const TransactionVO& transaction) const {
    // Work on a building carries the building's own id, so this finds it directly. The search by
    // class below is for the other kinds of work, and only for those of the base on the screen.
    auto entity = _game->getEntity(transaction.id);
    if (!entity && transaction.baseID == _starbaseModel->currentBaseID()) {
        const WorkType& work = WorkType::of(transaction.type);
        std::string place = work.place;
        if (work.kind == WorkInfo::TECH_RESEARCH)
            if (auto research = _starbaseModel->getResearchByID(transaction.id))
                place = research->getUnsafeValue("requiredBuildingClass").text();
        auto building = place.empty() ? nullptr : _starbaseModel->getBuildingByClass(place);
        if (building) entity = _game->getEntity(building->id);
    }
    // Ship and bar are parts in the VCList, so a building without one can't show anything and
    // counts as not found.
    return entity && entity->has<VCList>() ? entity : nullptr;
}

// If the construction ship was about to leave when the building was hidden, it must not return with the building.
void StateSystem::onHidden(VCNode& node) {
    auto state = node.entity->get<State>();
    if (!state || !state->showConstruction()) node.vcList->removeComponentType(TypeEnum::BUILDING_CONSTRUCTION);
}

// Work that was sped up or cancelled stays visible until the server has sent its new time or its end.
void StateSystem::refresh() {
    std::map<std::shared_ptr<Entity>, std::vector<TransactionPtr>> busy;
    for (auto& [token, transaction] : _transactionModel->transactions()) {
        auto entity = getEntity(*transaction);
        if (!entity) continue;
        auto state = entity->get<State>();
        // A transaction without time left is kept only if the building already shows it. A new one
        // with time 0 never gets a bar.
        if (transaction->timeMS > 0 || (state && std::ranges::count(state->transactions, transaction)))
            busy[entity].push_back(transaction);
    }

    for (auto& [entity, transactions] : busy) {
        // The work that ends soonest comes first in the State's list.
        std::ranges::sort(transactions, {}, [](auto& one) { return one->timeRemainingMS(); });
        // The loop below runs over entities with a State, so a newly busy building needs the
        // component before that.
        if (!entity->has<State>()) entity->add(make<State>());
        State& state = *entity->get<State>();
        state.transactions = transactions;
        state.readTime();
    }
    for (StateNode& node : *_nodes) {
        // A copy of the pointer, because the entity is still needed after its State, on which the
        // node depends, has been removed.
        auto entity = node.entity;
        if (busy.contains(entity)) {
            showConstruction(node);
            showTime(node);
            continue;
        }
        // Emptied before showConstruction(), which asks the State whether the ship is still
        // wanted.
        node.state->transactions.clear();
        showConstruction(node);
        node.vcList->removeComponentType(TypeEnum::STATE_BAR);
        entity->remove<State>();
        _starbaseFactory->updateStarbaseBuilding(*entity);
    }
}

// Adds the ship when it is wanted and missing. When it is no longer wanted, a ship that exists as
// an entity is sent off through its state machine, while a part that is merely listed is removed
// at once.
void StateSystem::showConstruction(StateNode& node) {
    constexpr const char* PART = TypeEnum::BUILDING_CONSTRUCTION;
    const bool there = node.vcList->hasComponentType(PART);
    if (node.state->showConstruction()) {
        if (!there) node.vcList->addComponentType(PART);
    } else if (auto ship = there ? node.vcList->getComponent(PART) : nullptr) {
        FSM& machine = *ship->get<FSM>();
        // The machine is only moved forward. A ship that is already ascending or further on isn't
        // set back to the start of its departure.
        if (machine.state() < Construction::BEAM_ASCEND) machine.setState(Construction::BEAM_ASCEND);
    } else if (there) {
        node.vcList->removeComponentType(PART);
    }
}

void StateSystem::showTime(StateNode& node) {
    if (!node.vcList->hasComponentType(TypeEnum::STATE_BAR)) node.vcList->addComponentType(TypeEnum::STATE_BAR);
    auto bar = node.vcList->getComponent(TypeEnum::STATE_BAR);
    // The part can be listed without having an entity. The bar is then filled in by a later
    // refresh().
    if (!bar) return;
    Animation& animation = *bar->get<Animation>();
    animation.scaleX = node.state->percentageDone;
    if (animation.text() != node.state->remaining) animation.setText(node.state->remaining);
    // The scale is also kept in the animation above, since there may be nothing rendered yet to
    // apply it to.
    if (animation.render()) animation.render()->display().setScaleX(animation.scaleX);
}
