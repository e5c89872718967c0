#pragma once
#include <set>

#include "base/Geometry.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "orv/Game.h"
#include "platform/KeyCodes.h"

class ChatController;
class FTEController;
class GridSystem;
class InteractSignal;
class SceneModel;
class WorldDisplay;
class InputEvent;
struct KeyEvent;
struct MouseEvent;

// Handles the pointer and the keys in the world: drags and zooms the view, moves it to a place, or makes it follow an
// entity. Pressing and releasing on one spot is a click. There is a subclass for each place of the game, which decides
// what clicks and keys do.
class InteractSystem : public System, public virtual IInteractSystem {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void removeFromGame(Game& game) override;
    void update(double seconds) override;

    void jumpToLocation(double x, double y) override;
    void moveToLocation(double x, double y, double seconds = 1) override;
    void adjustLocation(double dx, double dy);
    void followEntity(std::shared_ptr<Entity> entity) override { _followed = entity; }
    void progressFTE() override;

    Point scenePoint(Point onStage) const;
    // Returns the selectable entities that take up the ground at this point: ships first, then the one whose picture is
    // on top, then the nearest. If only platforms or nothing take it up, the topmost entity whose picture is there
    // counts, too.
    std::vector<std::shared_ptr<Entity>> entitiesAt(Point onStage) const;
    // Makes the training wait for an action in the world, or for a click on `target`. Until then the player can't drag
    // the view.
    void setInFTE(const std::shared_ptr<Entity>& target = nullptr) {
        _inFTE = true;
        _target = target;
    }

protected:
    virtual void onClick(Point) {}  // a point of the stage, as in onMove() and onDrag()
    virtual void onMove(Point) {}   // also while no button is pressed
    bool follows() const { return !_followed.expired(); }
    virtual bool onDrag(Point, Point) { return false; }  // from, to; returns true if this must not move the view
    virtual void onRelease() {}                          // at the end of each drag
    virtual void onKey(int) {}                           // when a key is released
    virtual bool hearsDigits() const { return false; }
    virtual bool hearsKeys() const;  // false while the player types or a window is open

    bool inFTE() const { return _inFTE; }

    void zoom(double step, Point about);

    using enum KeyboardKey::Code;

    static constexpr double THRESHOLD = 5;  // pixels by which the pointer may move during a click
    bool _ctrl = false;                     // whether Ctrl and Shift were held at the latest pointer or key event
    bool _shift = false;
    double _minZoom = 0.5;
    double _maxZoom = 1.2;
    ChatController* _chatController = nullptr;
    EventDispatcher* _events = nullptr;
    FTEController* _fteController = nullptr;
    Game* _game = nullptr;
    GridSystem* _gridSystem = nullptr;
    InteractSignal* _interactSignal = nullptr;
    SceneModel* _sceneModel = nullptr;
    WorldDisplay* _display = nullptr;

private:
    void halt();
    void lookAt(Point at);
    bool somebodyTypes() const;
    void readModifiers(const InputEvent& event);
    void mouseDown(MouseEvent& event);
    void mouseMove(MouseEvent& event);
    void mouseUp(MouseEvent& event);
    void rightMouseDown(MouseEvent& event);
    void rightMouseUp(MouseEvent& event);
    void mouseWheel(MouseEvent& event);
    void onPageWheel(double delta);
    void keyDown(KeyEvent& event);
    void keyUp(KeyEvent& event);
    struct Glide {
        Point from;
        Point way;
        double time = 0;
        double seconds = 0;  // 0 if there is no glide
    };

    bool _pressed = false;
    bool _clickStrays = false;  // pressed where a button has just disappeared: the click isn't meant for the world
    bool _dragging = false;
    bool _noWindowAtPress = false;  // no window was open when the button was pressed
    bool _inFTE = false;
    std::weak_ptr<Entity> _target;
    std::set<int> _heldKeys;  // held keys that were pressed in the world
    Point _lastPointer;       // where the pointer was at the press, or at the last step of the drag
    Point _panPerFrame;       // momentum of a drag: how far the view moves in each frame
    Glide _glide;
    std::weak_ptr<Entity> _followed;
};
