#pragma once
#include "model/prototype/PrototypeVO.h"
#include "ui/kit/BitmapButton.h"

// A slot of a ship or a building, with the module that is in it. A hull lies turned to the right on its plan: what
// stands on it is turned back.
class ComponentSelection : public BitmapButton {
public:
    ComponentSelection(const std::string& slot, Point middle, bool onHull = false);
    void setModule(const PrototypeVOPtr& module);  // none: it is empty
    void setName(
        const std::shared_ptr<Label>& name);  // shows the module's, somewhere else; both light up and act alike
    const std::string& slotType() const { return _type; }

private:
    void show(const char* state) override;
    void light();
    void dim();
    void grow(double scale);
    std::uint32_t color() const;

    const std::string _type;
    PrototypeVOPtr _module;
    std::shared_ptr<Container> _icon;
    std::shared_ptr<ImageComponent> _picture;
    std::shared_ptr<Label> _name;
};
