#pragma once
#include <unordered_map>

#include "base/Context.h"
#include "base/Signal.h"
#include "enum/AudioEnum.h"

class AssetModel;
class Sound;
struct SoundItem;

// Plays all sounds, by their URLs. A sound is loaded when it is first played. Only one piece of music and one voice
// play at a time; while a voice speaks, everything else is quieter.
class SoundController : public Injectable, public Reachable<SoundController> {
public:
    void inject(Context& context) override;
    // Does nothing if the sound is playing or being loaded, or if it is a muted effect or voice. `start` is in ms.
    void playSound(const std::string& url, double volume = 1, double start = 0, int loops = 0);
    void pauseSound(const std::string& url);  // playSound() then continues from there
    void stopSound(const std::string& url);
    void stopMusic() { stopSound(std::string(_currentMusic)); }
    void fadeSound(const std::string& url, double volume = 0, double seconds = 1, bool stopAtEnd = false);
    void setSoundVolume(const std::string& url, double volume);
    double getSoundPosition(const std::string& url) const;
    // null if it hasn't been played, or was removed
    std::shared_ptr<SoundItem> getSoundItem(const std::string& url) const;
    void removeAudio(const std::string& url);  // frees the sound's memory; stop the sound first
    void removeAllAudio();

    void pauseAllSounds();
    void playAllSounds();  // continues the sounds that pauseAllSounds() has paused
    void stopAllSounds();

    // The player's settings: SFX for effects and voices, Music for music. Volumes are 0 to 1.
    bool areSFXMuted() const { return _areSFXMuted; }
    bool isMusicMuted() const { return _isMusicMuted; }
    double sfxVolume() const { return _sfxVolume; }
    double musicVolume() const { return _musicVolume; }
    void toggleSFXMute();
    void toggleMusicMute();
    void setSFXVolume(double factor);
    void setMusicVolume(double factor);

    Signal<> musicEnded;  // a piece of music has played to its end

private:
    friend struct SoundItem;
    bool isMuted(AudioEnum::Type type) const;
    void load(SoundItem& item);
    void onLoaded(const std::string& url, const std::shared_ptr<Sound>& sound);
    void play(SoundItem& item);
    void onEnd(SoundItem& item);
    double level(const SoundItem& item) const;
    void updateLevels();

    AssetModel* _assetModel = nullptr;
    std::unordered_map<std::string, std::shared_ptr<SoundItem>> _sounds;
    std::string _currentMusic;      // URL of the latest music, which may be loading or muted
    std::string _currentVoiceOver;  // URL of the latest voice, which may be loading
    bool _isSpeaking = false;
    bool _areSFXMuted = false;
    bool _isMusicMuted = false;
    double _sfxVolume = 1;
    double _musicVolume = 1;
};
