#pragma once
#include <SDL.h>
#include <doctest/doctest.h>

#include <algorithm>

#include "controller/command/FTECommand.h"
#include "controller/command/GameCommands.h"
#include "controller/fte/FTEStepVO.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Position.h"
#include "model/sector/SceneModel.h"
#include "orv/Game.h"
#include "platform/DeviceMetrics.h"
#include "platform/Texture.h"
#include "tests/ui/Player.h"

// A player who enters places of the world and leaves them: enter(StateEvent::GAME_STARBASE).
struct Traveller : Player {
    Traveller() {
        DeviceMetrics::init(PlatformEnum::BROWSER);
        context.makeAll();
    }
    void enter(const char* state) {
        StateEvent event(state);
        GameCoreCommand{context}.execute(event);
        GameCommand{context}.execute(event);
    }
    void leave(const char* state) {
        StateEvent event(state);
        GameCoreCommand{context}.execute(event);
    }
    void step(int frames) {
        for (int i = 0; i < frames; ++i) {
            game().update(0.033);
            pass(33);
        }
    }
    // Waits until every entity has its picture. Some entities are created only when others can be seen, so nothing may
    // be missing for three frames.
    void awaitPictures() {
        auto isReady = [](auto& entity) { return entity->template get<Animation>()->ready; };
        constexpr int MOST_TRIES = 4000;
        for (int quiet = 0, tries = 0; quiet < 3 && tries < MOST_TRIES; ++tries) {
            SDL_Delay(5);
            step(1);
            quiet = std::ranges::all_of(game().allEntities(), isReady) ? quiet + 1 : 0;
        }
        for (auto& entity : game().allEntities())
            CHECK_MESSAGE(isReady(entity), entity->get<Animation>()->type(), " ", entity->get<Animation>()->label());
    }
    // The topmost opaque pixel of an entity's picture, as a position on the stage.
    Point tip(const std::string& id) {
        const Entity& entity = *game().getEntity(id);
        const Animation& animation = *entity.get<Animation>();
        const Position& position = *entity.get<Position>();
        const Texture& picture = *animation.sprite();
        const SceneModel& scene = context.get<SceneModel>();
        constexpr std::uint32_t OPAQUE = 0xFF;
        for (int y = 0; y < int(picture.region.height); ++y)
            for (int x = 0; x < int(picture.region.width); ++x)
                if (picture.bitmap->pixel(int(picture.region.x) + x, int(picture.region.y) + y) >> 24 == OPAQUE)
                    return {
                        (position.x() - animation.offsetX - picture.trim.x + x - scene.viewArea().x) * scene.zoom(),
                        (position.y() - animation.offsetY - picture.trim.y + y - scene.viewArea().y) * scene.zoom()};
        return {};
    }
    // Runs a step of the training that has this trigger and nothing else.
    std::shared_ptr<FTEStepVO> teach(const char* trigger) {
        Value::Map step{{"trigger", trigger}};
        for (const char* field : {"cutoutCoordinates", "arrowCoordinates", "dialogString", "voID", "uiID", "mood"})
            step.emplace_back(field, "");
        FTEEvent event(FTEEvent::FTE_STEP, make<FTEStepVO>(std::vector<PrototypeVOPtr>{make<PrototypeVO>(step)}));
        FTECommand{context}.execute(event);
        return event.step;
    }
    Game& game() { return context.get<Game>(); }
};
