/*
 * Relays the signals of Health and Shield components to listeners, with the node added as first
 * argument, so that one listener can serve many entities. init() connects the node to its
 * component and the listener to the node; destroy() takes both connections apart.
 */
#pragma once
#include "game/entity/components/battle/Health.h"
#include "game/entity/components/battle/Shield.h"
#include "orv/Node.h"

// Declarations are enough for components that are only held. Health and Shield are included
// because the nodes use their signals.
class Animation;
class Detail;
class VCList;
struct Building;

// An entity with health in a battle. Listeners are told which node has changed.
class HealthNode : public Node {
public:
    Component<Animation> animation{this};
    Component<Detail> detail{this};
    Component<Health> health{this};
    Component<VCList> vcList{this};

    using Callback = Listener<HealthNode&, double, double>;  // see Health::onChange
    void init(const Callback& callback) {
        _onHealth.add(callback);
        health->onChange.add(on<&HealthNode::onHealth>(this));
    }
    // The component's signal holds a listener bound to this node, so it must be removed before the
    // node goes away.
    void destroy() override {
        _onHealth.removeAll();
        health->onChange.remove(on<&HealthNode::onHealth>(this));
    }

private:
    void onHealth(double percent, double lost) { _onHealth.dispatch(*this, percent, lost); }

    Signal<HealthNode&, double, double> _onHealth;
};

// Works like HealthNode, but with separate signals for switching the shield and for its strength.
class ShieldNode : public Node {
public:
    Component<Animation> animation{this};
    // Entities without a Building match too, so check it before use.
    Component<Building> building{this, OPTIONAL};
    Component<Shield> shield{this};
    Component<VCList> vcList{this};

    void init(const Listener<ShieldNode&, bool>& onEnabled, const Listener<ShieldNode&, int>& onStrength) {
        _onEnabled.add(onEnabled);
        _onStrength.add(onStrength);
        // ShieldNode::onEnabled is the relay method below; the plain name is the listener passed
        // in.
        shield->onEnabled.add(on<&ShieldNode::onEnabled>(this));
        shield->onStrength.add(on<&ShieldNode::onStrength>(this));
    }
    void destroy() override {
        _onEnabled.removeAll();
        _onStrength.removeAll();
        shield->onEnabled.remove(on<&ShieldNode::onEnabled>(this));
        shield->onStrength.remove(on<&ShieldNode::onStrength>(this));
    }

private:
    void onEnabled(bool enabled) { _onEnabled.dispatch(*this, enabled); }
    void onStrength(int strength) { _onStrength.dispatch(*this, strength); }

    Signal<ShieldNode&, bool> _onEnabled;
    Signal<ShieldNode&, int> _onStrength;
};
