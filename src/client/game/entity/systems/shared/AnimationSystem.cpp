/*
 * Takes each animated entity through at most one step per update: wait for its sprite pack,
 * restart after a label change, pass on a new text, or advance by the elapsed time. The steps
 * exclude each other in this order, so a text that changes together with the label is passed on in
 * a later update. Both loading and advancing end in showFrame(), which keeps the frame number, the
 * sprite and the render in step.
 */
#include "game/entity/systems/shared/AnimationSystem.h"

#include "base/Chance.h"
#include "enum/CategoryEnum.h"
#include "game/entity/IRender.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "platform/DisplayObject.h"

namespace {

// The sprite is stored even if there is no render yet.
void showFrame(Animation& animation, int frame) {
    animation.frame = frame;
    animation.setSprite(animation.spritePack->getFrame(animation.label(), frame));
    if (animation.render()) animation.render()->updateFrame(animation.sprite(), animation);
}

// Clearing labelChanged here also matters on first loading: otherwise the next update would
// restart at frame 0 and lose the frame that awaitFrames() has kept.
void countFrames(Animation& animation) {
    animation.numberOfFrames = int(animation.spritePack->getFrames(animation.label()).size());
    animation.labelChanged = false;
}

}  // namespace

void AnimationSystem::inject(Context& context) {
    context.fill(_assetModel);
}

void AnimationSystem::addToGame(Game& game) {
    _game = &game;
    _nodes = game.getNodeList<AnimationNode>();
}

void AnimationSystem::update(double seconds) {
    for (AnimationNode& node : *_nodes) {
        Animation& animation = *node.animation;
        if (!animation.ready) {
            awaitFrames(node);
        } else if (animation.labelChanged && animation.spritePack) {
            // Count before showing, as the new label may have another number of frames. Playing is
            // set again because advance() clears it at the end of an animation without replay.
            countFrames(animation);
            showFrame(animation, 0);
            animation.playing = true;
        } else if (animation.textChanged && animation.render()) {
            animation.render()->setColor(animation.color);
            animation.render()->setText(animation.text());
            animation.textChanged = false;
        } else if (seconds != 0 && animation.numberOfFrames > 1 && animation.playing) {
            advance(node, seconds);
        }
    }
}

// Pictures of platforms and of the ships of the player's faction are loaded first.
LoadPriority AnimationSystem::priorityOf(const Detail& detail) const {
    if (detail.category == CategoryEnum::STARBASE) return LoadPriority::IMMEDIATE;
    if (detail.category == CategoryEnum::BUILDING || detail.category == CategoryEnum::SECTOR) return LoadPriority::HIGH;
    if (detail.category != CategoryEnum::SHIP) return LoadPriority::LOW;
    // Without a prototype the ship counts as foreign and gets MEDIUM.
    bool own = detail.prototypeVO && detail.prototypeVO->getUnsafeValue("faction").text() == currentUser().faction;
    return own ? LoadPriority::IMMEDIATE : LoadPriority::MEDIUM;
}

void AnimationSystem::awaitFrames(AnimationNode& node) {
    Animation& animation = *node.animation;
    auto pack = _assetModel->getSpritePack(animation.type(), true, priorityOf(*node.detail));
    // Nothing is stored until the pack is ready, so the request is simply repeated on the next
    // update.
    if (!pack || !pack->ready()) return;
    animation.spritePack = pack;
    countFrames(animation);
    showFrame(animation, animation.frame);
    if (!animation.ready) return;
    // The picture's size and offsets count only from now on, so a dirty position makes GridSystem
    // compute the entity's cells again.
    if (auto position = node.entity->get<Position>())
        position->dirty = true;
    else if (animation.render() && animation.center)  // it is part of its parent's picture
        animation.render()->display().move(animation.render()->display().x() - animation.offsetX,
                                           animation.render()->display().y() - animation.offsetY);
    animation.onNotice.dispatch(Animation::ANIMATION_READY, animation);
}

void AnimationSystem::advance(AnimationNode& node, double seconds) {
    Animation& animation = *node.animation;
    int frame = animation.frame;
    // The flag is used up by the exchange, so the random jump happens once.
    if (std::exchange(animation.randomStart, false)) frame = int(animation.numberOfFrames * chance());
    animation.time += seconds;
    const double duration = animation.frameDuration();
    if (animation.time >= duration) {
        // With a duration of 0.1 and a time of 0.25, this takes 2 steps and keeps 0.05 for the
        // next update, so slow updates skip frames instead of slowing the animation.
        int steps = int(animation.time / duration);
        animation.time -= steps * duration;
        frame += steps;
    }
    if (frame == animation.frame) return;
    // Surplus steps are dropped: with 4 frames, frame 3 plus 2 steps gives 0, not 1.
    if (frame >= animation.numberOfFrames) {
        frame = 0;
        animation.playing = animation.replay;
        animation.onNotice.dispatch(Animation::ANIMATION_COMPLETE, animation);
        // Removal comes after the notice, so listeners still find the entity in the game, and the
        // return keeps the animation from being used afterwards.
        if (animation.destroyOnComplete && node.detail->category == CategoryEnum::EXPLOSION)
            return _game->removeEntity(*node.entity);
    }
    if (animation.spritePack) showFrame(animation, frame);
}
