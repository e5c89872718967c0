/*
 * Declares what stands between the first loading and its screens, and what supplies the records
 * for making a character. Progress and completion are told through four signals that the presenter
 * owns, while models and services are reached through plain pointers that start as null.
 */
#pragma once
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IPreloadPresenter.h"

struct LoadProgressEvent;
class LoadService;
class ServerController;

class PreloadPresenter : public CastovarPresenter<IPreloadPresenter> {
public:
    // Static, so it belongs to no single presenter: one created later can still read it.
    static PerClient<bool> complete;  // the first loading is over

    void inject(Context& context) override;
    void destroy() override;

    void beginLoad() override;
    void transitionToLoad() override;
    // The four signals are handed out as changeable references, so a screen connects to them
    // directly. They are members held by value, so such a reference must not be used once the
    // presenter is gone.
    Signal<int>& beginSignal() override { return _begin; }
    Signal<int, int>& progressSignal() override { return _progress; }
    Signal<>& loadCompleteSignal() override { return _loadComplete; }
    Signal<>& completeSignal() override { return _complete; }

    void sendCharacterToServer(const std::string& faction, const std::string& race) override;
    void trackPlayerProgress(int stepID) override;

    PrototypeList getRacePrototypesByFaction(const std::string& faction, const std::string& race) const override;
    PrototypeVOPtr getRacePrototypeByName(const std::string& name) const override;
    PrototypeList getFirstNameOptions(const std::string& race, const std::string& gender) const override;
    PrototypeList getLastNameOptions(const std::string& race, const std::string& gender) const override;
    // A reference to a vector of read-only records, unlike the lists above: those are returned by
    // value, so a caller may reorder his list but still shares the records in it.
    const std::vector<std::shared_ptr<const PrototypeVO>>& getAudioProtos() const override;
    std::shared_ptr<AssetVO> getEntityData(const std::string& assetName) const override;
    void loadPortraitIcon(const std::string& assetName, ImageCallback callback) override;
    void loadPortraitLarge(const std::string& assetName, ImageCallback callback) override;

private:
    void onProgress(LoadProgressEvent& event);
    void onAllComplete();
    void loadList();
    void stopListening();

    AssetModel* _assetModel = nullptr;
    LoadService* _loadService = nullptr;
    PrototypeModel* _prototypeModel = nullptr;
    ServerController* _serverController = nullptr;
    Signal<int> _begin;
    Signal<int, int> _progress;
    Signal<> _loadComplete;
    Signal<> _complete;
};
