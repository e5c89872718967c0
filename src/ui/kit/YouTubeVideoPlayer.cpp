/*
 * Redraws one invisible rectangle whenever its size may have changed: as large as the screen in
 * full screen, else of the default size.
 */
#include "ui/kit/YouTubeVideoPlayer.h"

#include "platform/Shape.h"
#include "platform/Stage.h"

YouTubeVideoPlayer::YouTubeVideoPlayer(double width, double height) : _defaultSize{width, height} {
    stage().fullScreenChange.add(on<&YouTubeVideoPlayer::onFullScreen>(this));
    layOut();
}

void YouTubeVideoPlayer::resizeDefault(double width, double height) {
    _defaultSize = {width, height};
    layOut();
}

void YouTubeVideoPlayer::onFullScreen() {
    // Comes first, so that listeners already find the new size.
    layOut();
    onFullScreenChanged.dispatch(stage().fullScreen());
}

void YouTubeVideoPlayer::layOut() {
    Point size = stage().fullScreen() ? stage().fullScreenSize() : _defaultSize;
    drawing().clear().fill(0, 0).rectangle(0, 0, size.x, size.y);
}
