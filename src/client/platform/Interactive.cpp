#include "platform/Interactive.h"

#include "platform/Container.h"

void Interactive::setHitArea(const std::shared_ptr<DisplayObject>& area) {
    _hitArea = area;
    _hasHitArea = bool(area);
    // Keep an area without a parent alive. But an ancestor holds this object: both would live for ever. See also
    // Container.
    bool around = false;
    for (DisplayObject* object = this; object; object = object->_parent) around |= object == area.get();
    _ownHitArea = area && !area->parent() && !around ? area : nullptr;
}

Interactive* Interactive::find(Point own) {
    if (!mouseEnabled) return nullptr;
    if (!_hasHitArea) return coversOwn(own) ? this : nullptr;
    std::shared_ptr<DisplayObject> area = _hitArea.lock();
    if (!area) return nullptr;
    // An area without a parent lies in the object's own coordinates.
    bool hit = area->parent() || area->onDisplay() ? area->covers(toGlobal(own))
                                                   : area->coversOwn(area->inner().inverse() * own);
    return hit ? this : nullptr;
}
