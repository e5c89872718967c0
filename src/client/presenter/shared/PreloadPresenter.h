/*
 * Declares the presenter that loads the game's files and leads the player on into the game. Views
 * follow the load through signals, which they get by reference to add their own listeners, while
 * the private handlers take it from the list to the files.
 */
#pragma once
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IPreloadPresenter.h"

class AssetModel;
class LoadService;
class ServerController;
struct LoadProgressEvent;

class PreloadPresenter : public CastovarPresenter<IPreloadPresenter> {
public:
    void inject(Context& context) override;
    void destroy() override;

    void beginLoad() override;
    void transitionToLoad() override;
    Signal<int>& beginSignal() override { return _begin; }
    Signal<int, int>& progressSignal() override { return _progress; }
    Signal<>& loadCompleteSignal() override { return _loadComplete; }
    Signal<>& completeSignal() override { return _complete; }

    void sendCharacterToServer(const std::string& faction, const std::string& race) override;
    void trackPlayerProgress(int stepID) override;

private:
    void onProgress(LoadProgressEvent& event);
    void onAllComplete();
    void loadList();
    void stopListening();

    /* Null until inject has run, so the load can't begin before that. */
    AssetModel* _assetModel = nullptr;
    LoadService* _loadService = nullptr;
    ServerController* _serverController = nullptr;
    /* Carries the number of groups in the list. */
    Signal<int> _begin;
    /* Carries the loaded and total amounts of the progress event. */
    Signal<int, int> _progress;
    Signal<> _loadComplete;
    Signal<> _complete;
};
