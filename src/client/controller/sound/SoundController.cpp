/*
 * Keeps one SoundItem per URL and drives it from loading through playing to its end. playSound()
 * notes what is wanted, and play() either starts the item or has it loaded, after which onLoaded()
 * calls play() again. Items hold their own position and fade, but change volume through the
 * controller, so that the player's settings and the lowering beneath a voice apply everywhere.
 * Whatever starts, ends or mutes a voice must be followed by updateLevels(), which finds out
 * whether one is speaking and sets all playing channels.
 */
#include "controller/sound/SoundController.h"

#include <algorithm>

#include "controller/sound/SoundItem.h"
#include "model/asset/AssetModel.h"
#include "platform/Tween.h"

SoundItem::SoundItem(SoundController& controller, const std::string& url)
    : url(url), type(AudioEnum::typeOf(url)), _controller(controller) {}

// Keeps `_fade` with the time passed, so that play() can go on with it. Clearing `waitsForDevice`
// keeps the next effect from starting music that was paused on purpose.
void SoundItem::pause() {
    Tween::stop(*this);
    waitsForDevice = false;
    if (!channel) return;
    // The position must be read before the channel is given up, as play() continues from it.
    position = channel->position();
    channel->stop();
    channel = nullptr;
}

void SoundItem::stop() {
    pause();
    _fade.reset();
}

void SoundItem::fade(double to, double seconds, bool stopAtEnd) {
    _fade = {volume, to, seconds, stopAtEnd};
    resumeFade();
}

void SoundItem::resumeFade() {
    Tween::stop(*this);
    if (!_fade) return;
    auto step = [this](double passed) {
        _fade->passed = passed;
        // A fade of zero seconds goes straight to its final volume, without a division by zero.
        // Otherwise the share moves the volume: from 0.8 to 0.2, a share of 0.5 gives 0.5.
        const double share = _fade->seconds > 0 ? easeOut(passed / _fade->seconds) : 1;
        _controller.setSoundVolume(url, _fade->from + share * (_fade->to - _fade->from));
    };
    auto end = [this] {
        // Read before the reset, which destroys the fade. The fade must be gone before the sound
        // is paused, or the next play() would take it up again.
        const bool stops = _fade->stopAtEnd;
        _fade.reset();
        if (stops) _controller.pauseSound(url);
    };
    // Runs only the time that is left: a fade of 2 seconds paused after 0.5 counts from 0.5 to 2
    // in 1.5 seconds. The count is linear because `step` applies the easing to the whole fade, so
    // a pause doesn't bend its curve.
    Tween::number(*this, _fade->seconds - _fade->passed, _fade->passed, _fade->seconds, step, end, easeNone);
}

void SoundItem::onComplete() {
    // Cleared before onEnd(), because a listener of musicEnded may call playSound() for the same
    // URL, which does nothing while there is a channel.
    channel = nullptr;
    position = 0;
    _controller.onEnd(*this);
}

void SoundController::inject(Context& context) {
    context.fill(_assetModel);
}

std::shared_ptr<SoundItem> SoundController::getSoundItem(const std::string& url) const {
    auto found = _sounds.find(url);
    return found == _sounds.end() ? nullptr : found->second;
}

bool SoundController::isMuted(AudioEnum::Type type) const {
    return type == AudioEnum::TYPE_MUSIC ? _isMusicMuted : _areSFXMuted;
}

void SoundController::playSound(const std::string& url, double volume, double start, int loops) {
    const AudioEnum::Type type = AudioEnum::typeOf(url);
    // A sound device may have appeared since the music began. Muted effects, too, are an occasion to try.
    const auto music = type == AudioEnum::TYPE_MUSIC ? nullptr : getSoundItem(_currentMusic);
    if (music && music->waitsForDevice) play(*music);
    if (url.empty() || (type != AudioEnum::TYPE_MUSIC && isMuted(type))) return;
    // Noted even when music is muted: the item then waits in the map, and toggleMusicMute() starts
    // it.
    if (type == AudioEnum::TYPE_MUSIC) _currentMusic = url;
    if (type == AudioEnum::TYPE_VOICEOVER) _currentVoiceOver = url;
    auto item = getSoundItem(url);
    if (!item) item = _sounds[url] = make<SoundItem>(*this, url);
    // The new volume and number of loops are ignored in this case.
    if (item->channel || item->loading) return;
    item->volume = volume;
    item->loops = loops;
    // A start of 0 means "not given", so a paused sound continues where it was.
    if (start != 0) item->position = start;
    play(*item);
}

void SoundController::play(SoundItem& item) {
    if (isMuted(item.type) || item.channel || item.loading) return;
    // Returns before the previous music or voice is removed, which therefore plays on until the
    // new one is loaded.
    if (!item.sound) return load(item);
    if (item.type != AudioEnum::TYPE_SFX) {
        // Replaced music or voices leave the map altogether, so they begin anew when they are next
        // played. Pausing them first ends their channel and fade.
        std::erase_if(_sounds, [&](auto& entry) {
            SoundItem& other = *entry.second;
            if (other.type != item.type || &other == &item) return false;
            other.pause();
            return true;
        });
    }
    // Otherwise playAllSounds() would start the sound again after it had ended or been paused by
    // itself.
    item.pausedByAll = false;
    item.channel = item.sound->play(item.position, item.loops, level(item));
    if (item.channel) item.channel->onComplete.add(on<&SoundItem::onComplete>(&item));
    item.resumeFade();
    item.waitsForDevice = !item.channel && item.type == AudioEnum::TYPE_MUSIC;
    if (item.type == AudioEnum::TYPE_VOICEOVER) updateLevels();
}

void SoundController::load(SoundItem& item) {
    item.loading = true;
    // The URL is copied, as the item may be removed before the file arrives.
    auto loaded = [this, url = item.url](const LoadedFile& file) { onLoaded(url, file.sound); };
    _assetModel->getFromCache(item.url, whileAlive(this, loaded), LoadPriority::LOWEST);
}

void SoundController::onLoaded(const std::string& url, const std::shared_ptr<Sound>& sound) {
    if (!sound) return;                 // the file is missing: `loading` stays set, so it isn't requested again
    _assetModel->removeFromCache(url);  // the item keeps the sound
    auto item = getSoundItem(url);
    if (!item || !item->loading) return;  // it was stopped while it was loading
    item->loading = false;
    item->sound = sound;
    // Music or a voice isn't played if a later one has replaced it meanwhile.
    bool wanted = item->type == AudioEnum::TYPE_SFX || url == _currentMusic || url == _currentVoiceOver;
    // If music was muted while it was loading, play() does nothing, but the item keeps the sound
    // for later.
    if (wanted)
        play(*item);
    else
        _sounds.erase(url);
}

void SoundController::onEnd(SoundItem& item) {
    if (item.type == AudioEnum::TYPE_MUSIC) musicEnded.dispatch();
    if (item.type != AudioEnum::TYPE_VOICEOVER) return;
    // Effects and music stay in the map, and needn't be loaded again.
    _sounds.erase(item.url);
    updateLevels();
}

void SoundController::pauseSound(const std::string& url) {
    auto item = getSoundItem(url);
    if (!item) return;
    item->pause();
    updateLevels();
}

void SoundController::stopSound(const std::string& url) {
    auto item = getSoundItem(url);
    if (!item) return;
    item->stop();
    // An effect that is still loading is removed too, so that onLoaded() finds no item and doesn't
    // start it.
    if (item->type != AudioEnum::TYPE_SFX || item->loading) _sounds.erase(url);
    updateLevels();
}

void SoundController::fadeSound(const std::string& url, double volume, double seconds, bool stopAtEnd) {
    if (auto item = getSoundItem(url)) item->fade(volume, seconds, stopAtEnd);
}

void SoundController::setSoundVolume(const std::string& url, double volume) {
    auto item = getSoundItem(url);
    if (!item) return;
    // Stored even without a channel, so that it counts when the sound is next played.
    item->volume = volume;
    if (item->channel) item->channel->setVolume(level(*item));
}

double SoundController::getSoundPosition(const std::string& url) const {
    auto item = getSoundItem(url);
    if (!item) return 0;
    return item->channel ? item->channel->position() : item->position;
}

void SoundController::removeAudio(const std::string& url) {
    _sounds.erase(url);
}

void SoundController::removeAllAudio() {
    _sounds.clear();
}

void SoundController::pauseAllSounds() {
    for (auto& [url, item] : _sounds) {
        // Sounds that were already paused don't get the mark, and so stay paused in
        // playAllSounds().
        if (!item->channel) continue;
        item->pause();
        item->pausedByAll = true;
    }
    updateLevels();
}

void SoundController::playAllSounds() {
    // Iterates over a copy, as play() may erase other items from the map.
    auto sounds = _sounds;
    for (auto& [url, item] : sounds)
        if (item->pausedByAll) play(*item);
}

void SoundController::stopAllSounds() {
    // A copy again, as stopSound() erases items.
    auto sounds = _sounds;
    for (auto& [url, item] : sounds) stopSound(url);
}

void SoundController::toggleSFXMute() {
    _areSFXMuted = !_areSFXMuted;
    updateLevels();
}

// Muted effects continue silently. Muted music is paused, and later continues from the same position.
void SoundController::toggleMusicMute() {
    _isMusicMuted = !_isMusicMuted;
    if (auto music = getSoundItem(_currentMusic)) {
        if (_isMusicMuted)
            music->pause();
        else
            play(*music);
    }
    updateLevels();
}

void SoundController::setSFXVolume(double factor) {
    _sfxVolume = factor;
    updateLevels();
}

void SoundController::setMusicVolume(double factor) {
    _musicVolume = factor;
    updateLevels();
}

// Multiplies the caller's volume by the player's setting, and by 0.2 beneath a voice. Music at
// 0.07 with a setting of 0.5 plays at 0.035, and at 0.007 while a voice speaks.
double SoundController::level(const SoundItem& item) const {
    constexpr double BENEATH_A_VOICE = 0.2;
    if (isMuted(item.type)) return 0;
    double volume = item.volume * (item.type == AudioEnum::TYPE_MUSIC ? _musicVolume : _sfxVolume);
    return _isSpeaking && item.type != AudioEnum::TYPE_VOICEOVER ? volume * BENEATH_A_VOICE : volume;
}

void SoundController::updateLevels() {
    // Must come before the loop, since level() reads `_isSpeaking`. A muted voice has level 0 and
    // doesn't count, so the music returns to its full volume.
    _isSpeaking = std::ranges::any_of(_sounds, [this](auto& entry) {
        const SoundItem& item = *entry.second;
        return item.type == AudioEnum::TYPE_VOICEOVER && item.channel && level(item) > 0;
    });
    for (auto& [url, item] : _sounds)
        if (item->channel) item->channel->setVolume(level(*item));
}
