#pragma once
#include "platform/Container.h"

// The place of a video that is shown by the host page: it catches the pointer there, and grows with the full screen.
class YouTubeVideoPlayer : public Container {
public:
    YouTubeVideoPlayer(double width, double height);
    void resizeDefault(double width, double height);
    Signal<bool> onFullScreenChanged;  // full, or no more

private:
    void onFullScreen();
    void layOut();

    Point _defaultSize;
};
