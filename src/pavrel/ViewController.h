#pragma once
#include <functional>
#include <map>
#include <typeindex>

#include "base/Context.h"
#include "pavrel/ViewStack.h"

class View;
struct KeyEvent;

// All screens that are shown or wait. One of a unique kind is alone in its layer: others of that kind wait for its end.
class ViewController : public Injectable, public Reachable<ViewController> {
public:
    void inject(Context& context) override;
    void init() override;
    void destroy() override;

    // Shows a screen, or lets it wait. One that can't be built leaves nothing behind, and its error goes on to the
    // caller.
    void notify(const std::shared_ptr<View>& view);
    void destroyView(View& view);  // it has gone out
    void showWaiting();            // there may be room now, or the pictures that windows need
    void destroyAllViews();        // those that wait are dropped
    void closeWindows();           // the player is to see the world

    // Finds the view of exactly that class: a shown one before a waiting one, and never one that is closing. Null if
    // there is none.
    template <class V>
    std::shared_ptr<V> getView() const {
        return std::static_pointer_cast<V>(getView(typeid(V)));
    }
    std::shared_ptr<View> getView(std::type_index type) const;
    void removeFromQueue(std::type_index type);

    // The tutorial calls screens by name, "com.ui.modal.store.StoreView": see ui/Screens.cpp.
    template <class V>
    void name(const std::string& name) {
        _screens.insert_or_assign(name, Screen{typeid(V), [] { return std::shared_ptr<View>(make<V>()); }});
    }
    std::shared_ptr<View> getView(const std::string& name) const;     // likewise
    std::shared_ptr<View> createView(const std::string& name) const;  // not shown yet; none under an unknown name

    std::shared_ptr<View> top() const;  // of the windows that the player can touch; none if there is none

    // A window has the player's attention: the game's world takes no keys and no wheel.
    bool modalHasFocus() const;
    bool showsError() const;  // an ErrorView covers all others: what is sent now may not reach the server
    bool mayWrite() const;    // outside of windows: also while one leaves, unless another waits for that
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
    void keyUp(KeyEvent& event);  // Ctrl and backslash hide the panels around the world

    Context* _context = nullptr;
    std::map<std::string, Screen> _screens;
    std::vector<std::shared_ptr<View>> _shown;    // the newest last
    std::vector<std::shared_ptr<View>> _waiting;  // the oldest first
};

// showView<StoreView>()->openTo(…);   or showView<RefitBuildingView>([&](auto& view) {…});   from rows and kit as well
template <class V>
std::shared_ptr<V> showView(const std::type_identity_t<std::function<void(V&)>>& setUp = {}) {
    auto view = make<V>();
    if (setUp) setUp(*view);
    ViewController::instance().notify(view);
    return view;
}
