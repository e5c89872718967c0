/*
 * Loads the game's files in two rounds: first one XML list, then the files that the list names.
 * beginLoad registers two listeners and requests the list; the first completion leads to loadList,
 * which requests the named files, and the second one stops the listening and dispatches
 * _loadComplete. The flag listLoaded tells the two rounds apart. The remaining methods are
 * separate steps that a caller starts: the transition into the game, the choice of a character and
 * the report of a step.
 */
#include "presenter/shared/PreloadPresenter.h"

#include <algorithm>

#include "Application.h"
#include "base/Error.h"
#include "controller/ServerController.h"
#include "controller/fte/FTEController.h"
#include "event/ServerEvent.h"
#include "event/TransitionEvent.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "platform/DeviceMetrics.h"
#include "platform/Xml.h"
#include "service/loading/LoadService.h"
#include "service/server/outgoing/UniverseRequests.h"

namespace {

constexpr int NO_LOAD_LIST = 3301;
// Turns true once the list has proved to name at least one file, and from then on a completion
// means the files themselves.
PerClient<bool> listLoaded;

// The name is both the request to the loader and the key in the asset cache, so loading, reading
// and removing the list must all take it from here.
std::string loadListName() {
    return DeviceMetrics::PLATFORM == PlatformEnum::BROWSER ? "LoadMaster.xml" : "LoadMobileMaster.xml";
}

}  // namespace

void PreloadPresenter::inject(Context& context) {
    CastovarPresenter::inject(context);
    context.fill(_assetModel, _loadService, _serverController);
}

void PreloadPresenter::destroy() {
    CastovarPresenter::destroy();
    _begin.removeAll();
    _progress.removeAll();
    _loadComplete.removeAll();
    _complete.removeAll();
}

void PreloadPresenter::beginLoad() {
    // Both listeners are in place before the request, so even a completion that is reported at
    // once is heard.
    _events->add<LoadProgressEvent>(LoadProgressEvent::PROGRESS, on<&PreloadPresenter::onProgress>(this));
    _events->add<AllCompleteEvent>(AllCompleteEvent::ALL_COMPLETE, on<&PreloadPresenter::onAllComplete>(this));
    _loadService->lazyLoad(loadListName());
}

void PreloadPresenter::onProgress(LoadProgressEvent& event) {
    // Progress on the list itself is held back; views see only that of the files it names.
    if (*listLoaded) _progress.dispatch(event.loaded, event.total);
}

// Called twice: when the list of files has been loaded, and when the files themselves have.
void PreloadPresenter::onAllComplete() {
    // The listeners stay registered here, because the same handler has to hear the second
    // completion.
    if (!*listLoaded) return loadList();
    stopListening();
    _assetModel->removeFromCache(loadListName());
    _progress.removeAll();
    _loadComplete.dispatch();
}

void PreloadPresenter::loadList() {
    const LoadedFile* list = _assetModel->getFromCache(loadListName());
    // A list that isn't in the cache and one without XML both give null, which is then treated
    // like an empty list.
    auto groups = list ? list->xml : nullptr;
    // One file in any group is enough. A list whose groups are all empty fails, since nothing
    // would be requested.
    bool namesFiles =
        groups && std::ranges::any_of(groups->children, [](auto& group) { return !group.children.empty(); });
    if (!namesFiles) {
        stopListening();  // reports the failure only once
        throw Error(NO_LOAD_LIST, "The list of the game's files can't be loaded, or is empty.");
    }
    *listLoaded = true;
    // The list has two levels: groups, and in each group the files, whose text is the name to
    // load.
    for (const Xml& group : groups->children)
        for (const Xml& file : group.children) _loadService->lazyLoad(file.text);
    // Counts groups, not files: three groups with ten files between them give 3.
    _begin.dispatch(int(groups->children.size()));
}

void PreloadPresenter::stopListening() {
    _events->remove<LoadProgressEvent>(LoadProgressEvent::PROGRESS, on<&PreloadPresenter::onProgress>(this));
    _events->remove<AllCompleteEvent>(AllCompleteEvent::ALL_COMPLETE, on<&PreloadPresenter::onAllComplete>(this));
}

void PreloadPresenter::transitionToLoad() {
    _loadService->reset();
    TransitionEvent begin(TransitionEvent::TRANSITION_BEGIN);
    bool newPlayer = application->CONNECTION_STATE == ServerEvent::NEED_CHARACTER_CREATE;
    // A new player gets CREATE_CHARACTER along with PRELOAD_COMPLETE; for others the first event
    // is null.
    begin.addEvents(newPlayer ? std::make_shared<StateEvent>(StateEvent::CREATE_CHARACTER) : nullptr,
                    std::make_shared<StateEvent>(StateEvent::PRELOAD_COMPLETE));
    _events->dispatch(begin);
    // Any other state, such as the one that asks for a new character, requests no connection here.
    if (application->CONNECTION_STATE == ServerEvent::NOT_CONNECTED)
        _events->dispatch(ServerEvent(ServerEvent::CONNECT_TO_PROXY));
}

void PreloadPresenter::sendCharacterToServer(const std::string& faction, const std::string& race) {
    // the loading screen covers the time until the server answers
    _events->dispatch(TransitionEvent(TransitionEvent::TRANSITION_BEGIN));
    UniverseCreateCharacterRequest request;
    request.factionPrototype = faction;
    request.racePrototype = race;
    // The caller chooses only faction and race; the name is the one the current user already has.
    request.name = currentUser().name;
    _serverController->send(request);
}

void PreloadPresenter::trackPlayerProgress(int stepID) {
    _fteController->report(stepID);
}
