#pragma once
#include <functional>
#include <map>
#include <typeindex>

#include "base/Context.h"
#include "pavrel/ViewStack.h"

class View;
struct KeyEvent;

// Manages all screens that are visible or waiting. A screen with typeUnique() is never shown together with another one
// of its layer: the later screen waits until the earlier one closes.
class ViewController : public Injectable, public Reachable<ViewController> {
public:
    void inject(Context& context) override;
    void init() override;
    void destroy() override;

    // Shows a screen, or queues it. If it can't be built, it is removed and the exception is thrown on to the caller.
    void notify(const std::shared_ptr<View>& view);
    void destroyView(View& view);  // removes a screen that has finished its closing effects, or is still waiting
    void showWaiting();            // shows queued screens that no longer have to wait
    void destroyAllViews();        // also empties the queue
    void closeWindows();           // closes all screens of type MODAL, so that the player sees the world
    void showPanels(bool shown);   // shows or hides all panels around the world

    // Finds the view of exactly that class: a shown one before a waiting one, and never one that is closing. Null if
    // there is none.
    template <class V>
    std::shared_ptr<V> getView() const {
        return std::static_pointer_cast<V>(getView(typeid(V)));
    }
    std::shared_ptr<View> getView(std::type_index type) const;
    void removeFromQueue(std::type_index type);

    // Gives a screen a name by which the tutorial can open it: "com.ui.modal.store.StoreView" (ui/Screens.cpp).
    template <class V>
    void name(const std::string& name) {
        _screens.insert_or_assign(name, Screen{typeid(V), [] { return std::shared_ptr<View>(make<V>()); }});
    }
    std::shared_ptr<View> getView(const std::string& name) const;     // null if it is neither visible nor queued
    std::shared_ptr<View> createView(const std::string& name) const;  // doesn't show it yet; null for an unknown name

    std::shared_ptr<View> top() const;  // the topmost window that the player can use; null if none is open

    // Whether a window has the player's attention: the world then gets no keys and no wheel.
    bool modalHasFocus() const;
    // whether a screen of type ERROR covers all others: requests that are sent now may not reach the server
    bool showsError() const;
    // all screens of type ERROR that are visible or waiting
    std::vector<std::shared_ptr<View>> errors() const;
    bool mayWrite() const;  // whether keys may go to the chat: no window is open or waiting
    const std::vector<std::shared_ptr<View>>& currentViews() const { return _shown; }

private:
    struct Screen {
        std::type_index type;
        std::function<std::shared_ptr<View>()> make;
    };
    void makeRoom(const View& view);
    bool admits(const View& view) const;
    void show(const std::shared_ptr<View>& view);
    std::shared_ptr<Container> windowOf(const DisplayObject& input) const;
    void escape(KeyEvent& event);
    void keyUp(KeyEvent& event);  // Ctrl and backslash hide or show the panels around the world

    Context* _context = nullptr;
    std::map<std::string, Screen> _screens;
    std::vector<std::shared_ptr<View>> _shown;    // the latest last
    std::vector<std::shared_ptr<View>> _waiting;  // the oldest first
};

// Creates and shows a screen, from anywhere. `setUp` is called before the screen's init().
//     showView<StoreView>()->openTo(…);
//     showView<RefitBuildingView>([&](auto& view) {…});
template <class V>
std::shared_ptr<V> showView(const std::type_identity_t<std::function<void(V&)>>& setUp = {}) {
    auto view = make<V>();
    if (setUp) setUp(*view);
    ViewController::instance().notify(view);
    return view;
}
