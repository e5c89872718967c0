#pragma once
#include "base/Loop.h"
#include "ui/kit/BitmapButton.h"

// The interface of an external video player. A VideoPlayer is passed to YouTubeVideoPlayer::attach().
class VideoPlayer : public Container {
public:
    enum State { UNSTARTED = -1, ENDED = 0, PLAYING = 1, PAUSED = 2, BUFFERING = 3, VIDEO_CUED = 5 };

    virtual void setVolume(unsigned volume) = 0;  // 0 to 100
    virtual void setSize(double width, double height) = 0;
    virtual void cueVideoById(const std::string& id, double startSecond) = 0;
    virtual void loadVideoById(const std::string& id, double startSecond) = 0;  // also plays it
    virtual void playVideo() = 0;
    virtual void pauseVideo() = 0;
    virtual void stopVideo() = 0;
    virtual State getPlayerState() const = 0;

    Signal<> onReady, onStateChange;
};

// A video with its controls, which fade out while the pointer rests. Without a VideoPlayer the area is empty. The video
// and the volume that were set before are used as soon as the VideoPlayer is ready.
class YouTubeVideoPlayer : public Widget {
public:
    YouTubeVideoPlayer(double width, double height, bool autoplay = false);
    ~YouTubeVideoPlayer() override;
    void attach(const std::shared_ptr<VideoPlayer>& player);
    void resizeDefault(double width, double height);
    void updateVideo(const std::string& id);
    void stopVideo();
    void setVolume(unsigned volume);
    void onFullScreenClick();
    void onPlayVideoClick();

    Action onVideoEnd;
    Signal<bool> onFullScreenChanged;  // true if it is full-screen now

private:
    void onReady();
    void onStateChange();
    void onFullScreen();
    void onPauseClick();
    void wake();
    void rest();
    void fadeControls(double alpha);
    void loadVideo();
    void layOut();

    const bool _autoplay;
    Point _defaultSize, _size;
    bool _isReady = false;
    VideoPlayer::State _state = VideoPlayer::UNSTARTED;
    unsigned _volume = 0;
    std::string _video;
    std::shared_ptr<VideoPlayer> _player;
    std::shared_ptr<Container> _hitArea;  // over the video, which doesn't take clicks itself
    std::shared_ptr<Widget> _controls;
    std::shared_ptr<BitmapButton> _play, _pause, _maximize, _minimize;
    std::shared_ptr<Timer> _inactivity = make<Timer>(2s, 1);
};
