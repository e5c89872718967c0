#include "platform/Sound.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <dlfcn.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <vector>

#include "base/Clock.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "base/PerClient.h"

namespace {

const Logger theLog("Speaker");
constexpr int CHANNELS = 32;
constexpr int RATE = 44100;
constexpr int FRAME_BYTES = 4;  // two channels of 16 bits
constexpr int BUFFER_FRAMES = 1024;

bool hasDevice();

// Callers may compute a start that is negative or no finite number.
double startOf(double wanted) {
    return std::isfinite(wanted) ? std::max(0.0, wanted) : 0;
}

int level(double volume) {
    return int(std::lround(std::clamp(volume, 0.0, 1.0) * MIX_MAX_VOLUME));
}

// An unpacked sound in the format of the device.
struct Samples {
    explicit Samples(const std::string& file)
        : chunk(Mix_LoadWAV_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1)) {
        if (chunk) return;
        fault = Mix_GetError();
        SDL_TLSCleanup();  // frees the error text that SDL keeps for this worker thread
    }
    ~Samples() {
        if (chunk) Mix_FreeChunk(chunk);
    }
    Samples(const Samples&) = delete;
    double milliseconds() const { return chunk->alen / FRAME_BYTES * 1000.0 / RATE; }

    Mix_Chunk* chunk;
    std::string fault;
};

class EffectChannel;

// The device's channels. A slot becomes free only when the client has handled the end of its sound, so that no late
// notice can end the next sound.
struct Slot {
    std::shared_ptr<Samples> samples;
    Mix_Chunk part{};  // the samples of one round: at first those from the start position on
    EffectChannel* owner = nullptr;
};
std::array<Slot, CHANNELS> slots;

// Makes all rounds after the first one play the whole sound. The mixer calls this on its own thread while it plays the
// first round, and reads the chunk again before each further one.
void playWhole(int number, void*, int, void* whole) {
    Mix_Chunk& part = slots[std::size_t(number)].part;
    part.abuf = static_cast<Mix_Chunk*>(whole)->abuf;
    part.alen = static_cast<Mix_Chunk*>(whole)->alen;
}

class EffectChannel : public SoundChannel {
public:
    EffectChannel(double start, int loops, double volume) : _start(start), _loops(loops), _volume(volume) {}
    ~EffectChannel() override {  // the sound plays on
        if (_slot) _slot->owner = nullptr;
    }

    // False when no channel is free.
    bool begin(const std::shared_ptr<Samples>& samples) {
        if (_stopped) return true;
        auto free = std::ranges::find(slots, nullptr, &Slot::samples);
        if (free == slots.end()) return false;
        _length = samples->milliseconds();
        if (_start >= _length) _start = 0;
        Uint32 offset = Uint32(_start * RATE / 1000) * FRAME_BYTES;
        free->part = {0, samples->chunk->abuf + offset, samples->chunk->alen - offset, MIX_MAX_VOLUME};
        int number = int(free - slots.begin());
        Mix_Volume(number, level(_volume));
        if (offset && _loops) Mix_RegisterEffect(number, playWhole, nullptr, samples->chunk);
        if (Mix_PlayChannel(number, &free->part, _loops) < 0) return false;
        free->samples = samples;
        free->owner = this;
        _slot = &*free;
        _began = Clock::exact();
        return true;
    }
    void finish() {
        _end = position();
        *_slot = {};
        _slot = nullptr;
        if (!_stopped) onComplete.dispatch();
    }

    double position() const override {
        if (!_slot || _stopped) return _end;
        return std::fmod(_start + Clock::exact() - _began, std::max(1.0, _length));
    }
    void setVolume(double volume) override {
        _volume = volume;
        if (_slot) Mix_Volume(number(), level(volume));
    }
    void stop() override {
        if (_stopped) return;
        _end = _slot ? position() : _start;
        _stopped = true;
        if (_slot) Mix_HaltChannel(number());
    }

private:
    int number() const { return int(_slot - slots.data()); }

    double _start;
    int _loops;
    double _volume;
    Slot* _slot = nullptr;
    double _length = 0;
    double _began = 0;
    double _end = 0;
    bool _stopped = false;
};

void finishChannel(int number) {
    Slot& slot = slots[std::size_t(number)];
    if (!slot.owner) {
        slot = {};
        return;
    }
    auto kept = shared(*slot.owner);
    kept->finish();
}

void onChannelFinished(int number) {
    Loop::post([number] { finishChannel(number); });
}

class Effect : public Sound {
public:
    explicit Effect(std::string file) : _file(std::move(file)) {}

    // Begins once there is a device, as the samples get its format.
    void unpack() {
        if (_begun || !hasDevice()) return;
        _begun = true;
        auto job = [file = std::move(_file)] { return std::make_shared<Samples>(file); };
        Loop::work(std::move(job), [self = shared(*this)](const auto& samples) { self->onUnpacked(samples); });
    }
    std::shared_ptr<SoundChannel> play(double start, int loops, double volume) override {
        unpack();
        if (!_begun || (_samples && !_samples->chunk)) return nullptr;
        auto channel = make<EffectChannel>(startOf(start), std::max(0, loops), volume);
        if (!_samples)
            _waiting.push_back(channel);
        else if (!channel->begin(_samples))
            return nullptr;
        return channel;
    }

private:
    void onUnpacked(const std::shared_ptr<Samples>& samples) {
        _samples = samples;
        if (!samples->chunk) theLog.warn("A sound can't be played: {}", samples->fault);
        auto waiting = std::move(_waiting);
        for (auto& channel : waiting)
            if (!samples->chunk || !channel->begin(samples)) channel->onComplete.dispatch();
    }

    std::string _file;                  // empty once a worker thread has it
    bool _begun = false;                // a worker thread unpacks the file, or has done so
    std::shared_ptr<Samples> _samples;  // null until the worker thread has finished
    std::vector<std::shared_ptr<EffectChannel>> _waiting;
};

struct Stream {
    explicit Stream(std::string bytes)
        : file(std::move(bytes)), music(Mix_LoadMUS_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1)) {}
    ~Stream() {
        if (music) Mix_FreeMusic(music);
    }
    std::string file;
    Mix_Music* music;
};

// The device plays one streamed sound at a time. `playingNumber` counts these sounds, so that a late notice that one
// has ended doesn't end the next one.
class MusicChannel;
std::shared_ptr<Stream> playing;
MusicChannel* playingFor = nullptr;
std::atomic<int> playingNumber = 0;

void endMusic() {
    Mix_HaltMusic();
    playing = nullptr;
    playingFor = nullptr;
}

class MusicChannel : public SoundChannel {
public:
    ~MusicChannel() override {  // the music plays on
        if (plays()) playingFor = nullptr;
    }

    bool begin(const std::shared_ptr<Stream>& stream, double start, int loops, double volume) {
        if (playingFor) playingFor->stop();
        endMusic();
        ++playingNumber;
        Mix_VolumeMusic(level(volume));
        if (Mix_FadeInMusicPos(stream->music, loops + 1, 0, start / 1000) != 0) return false;
        playing = stream;
        playingFor = this;
        return true;
    }
    void finish() {
        endMusic();
        onComplete.dispatch();
    }

    double position() const override {
        return plays() ? std::max(0.0, Mix_GetMusicPosition(playing->music) * 1000) : _end;
    }
    void setVolume(double volume) override {
        if (plays()) Mix_VolumeMusic(level(volume));
    }
    void stop() override {
        if (!plays()) return;
        _end = position();
        endMusic();
    }

private:
    bool plays() const { return playingFor == this; }

    double _end = 0;
};

void finishMusic(int number) {
    if (!playing || number != playingNumber) return;
    if (!playingFor) return endMusic();
    auto kept = shared(*playingFor);
    kept->finish();
}

void onMusicFinished() {
    Loop::post([number = playingNumber.load()] { finishMusic(number); });
}

class Music : public Sound {
public:
    explicit Music(std::string file) : _file(std::move(file)) {}
    std::shared_ptr<SoundChannel> play(double start, int loops, double volume) override {
        if (!hasDevice()) return nullptr;
        if (!_stream) {
            _stream = std::make_shared<Stream>(std::move(_file));
            if (!_stream->music) theLog.warn("A sound can't be played: {}", Mix_GetError());
        }
        if (!_stream->music) return nullptr;
        auto channel = make<MusicChannel>();
        return channel->begin(_stream, startOf(start), std::max(0, loops), volume) ? channel : nullptr;
    }

private:
    std::string _file;                // empty once the stream has it
    std::shared_ptr<Stream> _stream;  // null until it first plays
};

// Stops all sounds when the client ends.
struct Hush {
    ~Hush() {
        endMusic();
        Mix_HaltChannel(-1);
    }
};
PerClient<std::shared_ptr<Hush>> hush;

// Without a sound device, the driver's library would fill the terminal with messages. hasDevice() logs a single one.
void sayNothing(const char*, int, const char*, int, const char*, ...) {}

void silenceDriver() {
    if (void* set = dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"))
        reinterpret_cast<int (*)(decltype(&sayNothing))>(set)(sayNothing);
}

struct Speaker {
    Speaker() { silenceDriver(); }
    ~Speaker() {
        *hush = nullptr;
        if (isOpen) Mix_CloseAudio();
        Mix_Quit();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    void open() {
        if (!SDL_WasInit(SDL_INIT_AUDIO) && SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
        Mix_Init(MIX_INIT_MP3 | MIX_INIT_OGG);
        isOpen = Mix_OpenAudio(RATE, AUDIO_S16SYS, 2, BUFFER_FRAMES) == 0;
        if (!isOpen) return;
        Mix_AllocateChannels(CHANNELS);
        Mix_ChannelFinished(onChannelFinished);
        Mix_HookMusicFinished(onMusicFinished);
    }

    bool isOpen = false;
    double lastTry = -INFINITY;  // of Clock::exact()
};

// Opens the sound device if it isn't open. A device may appear while the game runs. Searching can take longer than a
// frame, so it happens at most every ten seconds.
bool hasDevice() {
    constexpr double INTERVAL = millis(10s);
    static Speaker speaker;
    const double now = Clock::exact();
    if (!speaker.isOpen && now - speaker.lastTry >= INTERVAL) {
        speaker.open();
        const bool isFirst = speaker.lastTry < 0;
        speaker.lastTry = now;
        if (!speaker.isOpen && isFirst) theLog.warn("There is no sound: {}", SDL_GetError());
    }
    if (speaker.isOpen && !*hush) *hush = std::make_shared<Hush>();
    return speaker.isOpen;
}

}  // namespace

std::shared_ptr<Sound> musicOf(std::string file) {
    return make<Music>(std::move(file));
}

std::shared_ptr<Sound> effectOf(std::string file) {
    auto effect = make<Effect>(std::move(file));
    effect->unpack();
    return effect;
}
