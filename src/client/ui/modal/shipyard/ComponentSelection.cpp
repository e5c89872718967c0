/*
 * Draws one slot of a ship or building as a button whose skin depends on the slot's type, with the
 * module's icon in a container of its own. Setting a module stores it and then renews the icon,
 * its glow and the attached label. Button and label share the same hover handlers, so pointing at
 * either one brightens the name and enlarges the icon.
 */
#include "ui/modal/shipyard/ComponentSelection.h"

#include "enum/SlotComponentEnum.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Image.h"
#include "platform/Tween.h"
#include "ui/kit/ImageComponent.h"
#include "util/CommonFunctionUtil.h"
#include "util/StringUtil.h"

namespace {

using Slot = SlotComponentEnum;

// A slot without a prototype record yields an empty type, for which skinOf falls through to the
// special skin.
std::string typeOf(const std::string& slot) {
    auto record = PrototypeModel::instance().getSlotPrototype(slot);
    return record ? record->getUnsafeValue("slotType").text() : "";
}

std::string skinOf(const std::string& type) {
    if (type == Slot::SLOT_TYPE_WEAPON || type == Slot::SLOT_TYPE_TURRET) return "WeaponSlot";
    if (type == Slot::SLOT_TYPE_DEFENSE || type == Slot::SLOT_TYPE_SHIELD) return "ShieldSlot";
    if (type == Slot::SLOT_TYPE_TECH || type == Slot::SLOT_TYPE_STRUCTURE) return type + "Slot";
    return "SpecialSlot";
}

}  // namespace

ComponentSelection::ComponentSelection(const std::string& slot, Point middle)
    : BitmapButton(skinOf(typeOf(slot)), {}), _type(typeOf(slot)), _icon(addChild(make<Container>())) {
    constexpr double ICON = 60;
    name = _type;
    const double half = _image->extent().width / 2;
    move(middle.x - half, middle.y - half);
    // The container's origin lies in the middle of the button and the picture starts at -60 / 2 =
    // -30 on both axes, so scaling and rotating the container keep the icon centred.
    _icon->move(half, half);
    _picture = _icon->addChild(make<ImageComponent>(Rectangle{-ICON / 2, -ICON / 2, ICON, ICON}));
    rollOver.add(on<&ComponentSelection::light>(this));
    rollOut.add(on<&ComponentSelection::dim>(this));
    tooltip(*this, [this] { return _module ? StringUtil::getTooltip(_module->tooltipKind(), *_module) : ""; });
}

void ComponentSelection::rotateBack() {
    _image->setRotation(-90);
    // The skin turns about its top left corner, which puts it above the button; moving it down by
    // its width brings it back. The icon turns about its own centre and needs no shift.
    _image->setY(_image->extent().width);
    _icon->setRotation(-90);
}

std::uint32_t ComponentSelection::color() const {
    return _module ? CommonFunctionUtil::getRarityColor(_module->getUnsafeValue("rarity").text()) : Look::GREY;
}

void ComponentSelection::setModule(const PrototypeVOPtr& module) {
    _module = module;
    _picture->load(module ? assetOf(*module).iconImage : "");
    _picture->setFilters(module ? std::vector{Filter::glow(color())} : std::vector<Filter>());
    // Passing the same label again updates its text and colour for the new module without
    // registering the handlers twice.
    setName(_name);
    showState();
}

void ComponentSelection::setName(const std::shared_ptr<Label>& name) {
    if (!name) return;
    if (name != _name) {
        reach(*name);
        name->rollOver.add(on<&ComponentSelection::light>(this));
        name->rollOut.add(on<&ComponentSelection::dim>(this));
    }
    _name = name;
    _name->setKey(_module ? assetOf(*_module).visibleName : "CodeString.Shipyard.EmptySlot");
    _name->setTextColor(color());
}

// With a module, the skin is a little transparent: it only frames the module's icon.
void ComponentSelection::show(const char* state) {
    BitmapButton::show(state);
    _image->setAlpha(_module ? 0.8 : 1);
}

// Also lights up while the button is disabled, so that the player sees which name belongs to which slot.
void ComponentSelection::light() {
    if (_name) _name->setTextColor(0xB3DDF2);
    grow(1.15);
}

void ComponentSelection::dim() {
    if (_name) _name->setTextColor(color());
    grow(1);
}

void ComponentSelection::grow(double scale) {
    Tween::to(*_icon, 0.2, {.scaleX = scale, .scaleY = scale, .ease = easeIn});
}
