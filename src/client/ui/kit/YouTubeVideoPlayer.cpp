/*
 * Puts controls over an external video player and keeps them in step with it. Clicks become
 * commands to the player, and its state signal then decides whether the play or the pause button
 * is seen. Video and volume are stored here, so they can be set before a player is attached or
 * ready. Moving the pointer fades the controls in and restarts a timer, which fades them out
 * again.
 */
#include "ui/kit/YouTubeVideoPlayer.h"

#include "platform/Shape.h"
#include "platform/Stage.h"
#include "platform/Tween.h"

// The hit area is added before the controls, so that they lie above it. attach() later puts the
// player below both, at index 0.
YouTubeVideoPlayer::YouTubeVideoPlayer(double width, double height, bool autoplay)
    : _autoplay(autoplay),
      _defaultSize{width, height},
      _size(_defaultSize),
      _hitArea(addChild(make<Container>())),
      _controls(addChild(make<Widget>())) {
    auto toggle = [this] { onFullScreenClick(); };
    _maximize = _controls->button(ButtonEnum::ICON_MAXIMIZE, {}, "", toggle);
    _minimize = _controls->button(ButtonEnum::ICON_MINIMIZE, {}, "", toggle);
    _pause = _controls->button("VideoPlayerPauseBtn", {}, "", [this] { onPauseClick(); });
    _play = _controls->button("VideoPlayerPlayBtn", {}, "", [this] { onPlayVideoClick(); });
    _maximize->name = "FullScreen";
    // The play button isn't among these: it stays opaque, as it has to be found without moving the
    // pointer.
    for (auto& faded : {_maximize, _minimize, _pause}) faded->setAlpha(0);
    _minimize->setVisible(false);
    _pause->setVisible(autoplay);
    _play->setVisible(!autoplay);
    _controls->setVisible(false);
    mouseMove.add(on<&YouTubeVideoPlayer::wake>(this));
    _inactivity->tick.add(on<&YouTubeVideoPlayer::rest>(this));
    stage().fullScreenChange.add(on<&YouTubeVideoPlayer::onFullScreen>(this));
    layOut();
}

YouTubeVideoPlayer::~YouTubeVideoPlayer() {
    if (_state == VideoPlayer::PLAYING || _state == VideoPlayer::BUFFERING) stopVideo();
}

void YouTubeVideoPlayer::attach(const std::shared_ptr<VideoPlayer>& player) {
    _player = player;
    addChildAt(player, 0);
    _controls->setVisible(true);
    player->onReady.add(on<&YouTubeVideoPlayer::onReady>(this));
    player->onStateChange.add(on<&YouTubeVideoPlayer::onStateChange>(this));
}

void YouTubeVideoPlayer::onReady() {
    _isReady = true;
    // The volume is set before the video is loaded, as loading with autoplay starts it at once.
    _player->setVolume(_volume);
    layOut();
    loadVideo();
}

void YouTubeVideoPlayer::onStateChange() {
    _state = _player->getPlayerState();
    if (_state == VideoPlayer::ENDED) {
        if (Action kept = onVideoEnd) kept();  // a copy: the action may destroy this player
        // The action may have destroyed this object, so no member may be used after it.
        return;
    }
    const bool playing = _state == VideoPlayer::PLAYING;
    _play->setVisible(!playing);
    if (playing || _state == VideoPlayer::PAUSED) _pause->setVisible(playing);
}

void YouTubeVideoPlayer::resizeDefault(double width, double height) {
    _size = _defaultSize = {width, height};
    layOut();
}

void YouTubeVideoPlayer::updateVideo(const std::string& id) {
    stopVideo();
    _video = id;
    loadVideo();
}

// Called both when a video is chosen and when the player gets ready; whichever comes later does
// the work.
void YouTubeVideoPlayer::loadVideo() {
    if (_video.empty() || !_isReady) return;
    _autoplay ? _player->loadVideoById(_video, 0) : _player->cueVideoById(_video, 0);
}

void YouTubeVideoPlayer::setVolume(unsigned volume) {
    _volume = volume;
    if (_isReady) _player->setVolume(volume);
}

void YouTubeVideoPlayer::stopVideo() {
    if (_player) _player->stopVideo();
}

void YouTubeVideoPlayer::onPlayVideoClick() {
    if (_player) _player->playVideo();
}

void YouTubeVideoPlayer::onPauseClick() {
    if (_player) _player->pauseVideo();
}

// Just asks the stage. Buttons and size follow in onFullScreen(), on the stage's signal.
void YouTubeVideoPlayer::onFullScreenClick() {
    stage().setFullScreen(!stage().fullScreen());
}

void YouTubeVideoPlayer::onFullScreen() {
    const bool full = stage().fullScreen();
    _size = full ? stage().fullScreenSize() : _defaultSize;
    _maximize->setVisible(!full);
    _minimize->setVisible(full);
    onFullScreenChanged.dispatch(full);
    layOut();
}

void YouTubeVideoPlayer::layOut() {
    constexpr double FOOT = 10;
    // The fill is transparent, but gives the area a shape that the pointer can hit.
    _hitArea->drawing().clear().fill(0, 0).rectangle(0, 0, _size.x, _size.y);
    if (_player) _player->setSize(_size.x, _size.y);
    for (auto& middle : {_play, _pause})
        middle->move((_size.x - middle->width()) / 2, (_size.y - middle->height()) / 2);
    // Both corner buttons are placed by the size of _maximize, so that they share one spot. If it
    // is 24 by 24 and the video 360 high, they stand at x 24 and y 326.
    for (auto& corner : {_maximize, _minimize}) corner->move(_maximize->width(), _size.y - _maximize->height() - FOOT);
}

void YouTubeVideoPlayer::wake() {
    fadeControls(1);
    if (_state == VideoPlayer::PLAYING) Tween::to(*_pause, 1, {.alpha = 1});
    // Resetting first makes the 2 seconds count from the latest movement.
    _inactivity->reset();
    _inactivity->start();
}

void YouTubeVideoPlayer::rest() {
    fadeControls(0);
    if (_pause->alpha() > 0) Tween::to(*_pause, 1, {.alpha = 0});
}

void YouTubeVideoPlayer::fadeControls(double alpha) {
    for (auto& one : {_maximize, _minimize}) Tween::to(*one, 1, {.alpha = alpha});
}
