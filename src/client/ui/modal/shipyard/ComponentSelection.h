#pragma once
#include "model/prototype/PrototypeVO.h"
#include "ui/kit/BitmapButton.h"

// A slot of a ship or a building, with its module.
class ComponentSelection : public BitmapButton {
public:
    ComponentSelection(const std::string& slot, Point middle);
    void rotateBack();                                 // for hulls, which the shipyard shows rotated by 90 degrees
    void setModule(const PrototypeVOPtr& module);      // null if the slot is empty
    void setName(const std::shared_ptr<Label>& name);  // a label for the module's name, which reacts like the button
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
