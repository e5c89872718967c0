#pragma once
#include <map>

#include "presenter/shared/IMiniMapPresenter.h"
#include "ui/hud/Hud.h"

class IUIPresenter;
class Timer;

// The round map of the view's surroundings, and the buttons around it: bookmarks, mission, settings, full screen, and
// the ways from the current place to the starbase, the sector or the running simulation.
class MiniMapView : public HudView<IMiniMapPresenter> {
public:
    void inject(Context& context) override;

private:
    void init() override;
    void onStateChange(const std::string& state) override;
    void buildBattery();
    void updateBatteryLife(bool charging, double level);
    void buildMap();
    void buildButtons();
    void showTravelButtons();
    void showMission();
    void showTime();
    void showFullScreen();
    void showCoordinates(double x, double y);

    void add(Entity& entity);
    void remove(Entity& entity);
    void showSimulation();
    void clear();
    void colorIcons();
    void placeIcons();
    void colorIcon(Image& icon, const Entity& entity);
    void placeIcon(Image& icon, const Entity& entity);
    std::uint32_t colorOf(const Entity& entity) const;

    void press(MouseEvent& event);
    void drag(MouseEvent& event);
    void leaveMap();
    void release(MouseEvent& event);
    void wheel(MouseEvent& event);
    void grabZoom(MouseEvent& event);

    std::shared_ptr<IUIPresenter> _uiPresenter;
    std::shared_ptr<Container> _icons, _layers[3];
    std::shared_ptr<Widget> _battery;
    std::shared_ptr<Image> _charging;
    std::shared_ptr<Container> _charge;
    std::shared_ptr<Widget> _mapArea, _zoom, _travelButtons;
    std::shared_ptr<Label> _time, _coordinates;
    std::shared_ptr<BitmapButton> _bookmarks, _find, _mission, _maximize, _minimize, _simulation;
    std::map<std::string, std::shared_ptr<Image>> _shown;  // by entity id
    std::shared_ptr<Timer> _timer;
    Point _pressed;
    enum { NOTHING, MAP, ZOOM } _dragged = NOTHING;
};
