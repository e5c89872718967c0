#pragma once
#include <set>

#include "game/entity/systems/interact/IInteractSystem.h"
#include "orv/Game.h"
#include "platform/Geometry.h"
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

// The hand in the world: it drags the view, throws it, zooms about the pointer, glides to a place or follows what
// moves. A press and release on one spot is a click; what that means, each place of the game has its own system for.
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
    // What can be selected: those whose ground it is, the nearest first, else what is drawn there on top.
    std::vector<std::shared_ptr<Entity>> entitiesAt(Point onStage) const;
    // The training waits for a click, or for one on that alone: the view stays.
    void setInFTE(const std::shared_ptr<Entity>& target = nullptr) {
        _inFTE = true;
        _target = target;
    }

protected:
    virtual void onClick(Point) {}  // on the stage
    virtual void onMove(Point) {}   // also without a button
    bool follows() const { return !_followed.expired(); }
    virtual bool onDrag(Point, Point) { return false; }  // from, to; true: it doesn't move the view
    virtual void onRelease() {}                          // of any drag
    virtual void onKey(int) {}                           // pressed and let go
    virtual bool hearsDigits() const { return false; }
    virtual bool hearsKeys() const;  // else somebody types, or a window wants an answer

    bool inFTE() const { return _inFTE; }

    void zoom(double step, Point about);

    using enum KeyboardKey::Code;

    static constexpr double THRESHOLD = 5;  // how far a hand moves that doesn't rest
    bool _ctrl = false;                     // as they were when the key or the button went down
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
    void look(Point at);
    bool somebodyTypes() const;
    void hold(const InputEvent& event);
    void mouseDown(MouseEvent& event);
    void mouseMove(MouseEvent& event);
    void mouseUp(MouseEvent& event);
    void rightMouseDown(MouseEvent& event);
    void rightMouseUp(MouseEvent& event);
    void mouseWheel(MouseEvent& event);
    void keyDown(KeyEvent& event);
    void keyUp(KeyEvent& event);
    struct Glide {
        Point from;
        Point way;
        double time = 0;
        double seconds = 0;  // 0: none
    };

    bool _pressed = false;
    bool _strays = false;  // pressed where a button has just gone: nobody means the world there
    bool _dragging = false;
    bool _alone = false;  // no window was open when it was pressed
    bool _inFTE = false;
    std::weak_ptr<Entity> _target;
    std::set<int> _keys;  // that are held, and were meant for the world
    Point _last;          // of the pointer while it is pressed
    Point _throw;         // by how much the view still moves each frame
    Glide _glide;
    std::weak_ptr<Entity> _followed;
};
