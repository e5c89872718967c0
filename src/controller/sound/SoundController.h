#pragma once
#include <unordered_map>

#include "base/Context.h"

class AssetModel;
class Sound;
struct SoundItem;

// Plays all sounds. Each is named by its address, fetched when it is first asked for, and heard once it has come. There
// is one music and one voice at a time, and while a voice speaks everything else is softer.
class SoundController : public Injectable, public Reachable<SoundController> {
public:
    void inject(Context& context) override;
    // A sound that is playing, or on its way, is left as it is. Times are in milliseconds.
    void playSound(const std::string& url, double volume = 1, double start = 0, int loops = 0);
    void pauseSound(const std::string& url);  // it goes on from there when it is next played
    void stopSound(const std::string& url);
    void fadeSound(const std::string& url, double volume = 0, double seconds = 1, bool stopAtEnd = false);
    void setSoundVolume(const std::string& url, double volume);
    double getSoundPosition(const std::string& url) const;
    std::shared_ptr<SoundItem> getSoundItem(const std::string& url) const;  // none that nobody has asked for
    void removeAudio(const std::string& url);                               // forgets it. Stop it first
    void removeAllAudio();

    void pauseAllSounds();
    void playAllSounds();  // those that pauseAllSounds has paused
    void stopAllSounds();

    // The player's own settings. Effects and voices have one, music has another.
    bool areSFXMuted() const { return _areSFXMuted; }
    bool isMusicMuted() const { return _isMusicMuted; }
    double sfxVolume() const { return _sfxVolume; }
    double musicVolume() const { return _musicVolume; }
    void toggleSFXMute();
    void toggleMusicMute();
    void setSFXVolume(double factor);
    void setMusicVolume(double factor);

private:
    friend struct SoundItem;
    bool isMuted(int type) const;
    void load(SoundItem& item);
    void onLoaded(const std::string& url, const std::shared_ptr<Sound>& sound);
    void play(SoundItem& item);
    void onEnd(SoundItem& item);
    double level(const SoundItem& item) const;
    void updateLevels();

    AssetModel* _assetModel = nullptr;
    std::unordered_map<std::string, std::shared_ptr<SoundItem>> _sounds;
    std::string _currentMusic;      // or the one that is to play when it has come, or when music is heard again
    std::string _currentVoiceOver;  // likewise
    bool _isSpeaking = false;
    bool _areSFXMuted = false;
    bool _isMusicMuted = false;
    double _sfxVolume = 1;
    double _musicVolume = 1;
};
