#include "ui/fte/FTEOverlayView.h"

#include "controller/fte/FTEStepVO.h"
#include "platform/Library.h"
#include "platform/Shape.h"
#include "platform/Stage.h"

void FTEOverlayView::init() {
    _mute = true;
    parent()->setChildIndex(*this, 0);  // whoever speaks stands before it
    _arrow = addChild(make<Container>());
    _arrow->mouseEnabled = _arrow->mouseChildren = false;
    if (auto arrow = Library::symbol("ArrowMC")) _arrow->addChild(arrow);
    _size = {stage().width(), stage().height()};
    point();
    click.add(on<&FTEOverlayView::onClick>(this));
    stage().resize.add(on<&FTEOverlayView::layOut>(this));
    stage().mouseUp.add(on<&FTEOverlayView::onPress>(this));
    stage().mouseMove.add(on<&FTEOverlayView::onMove>(this));
    if (view) view->onEffectsIn.add(on<&FTEOverlayView::point>(this));
}

// What it points at in the world stays in the middle of the screen.
void FTEOverlayView::layOut() {
    const Point by{(stage().width() - _size.x) / 2, (stage().height() - _size.y) / 2};
    _size = {stage().width(), stage().height()};
    if (!view && step->cutout) {
        step->cutout->x += by.x;
        step->cutout->y += by.y;
    }
    if (!view && step->arrowPosition)
        *step->arrowPosition = {step->arrowPosition->x + by.x, step->arrowPosition->y + by.y};
    point();
}

void FTEOverlayView::point() {
    if (!_arrow) return;  // it waits to be shown
    const bool there = !view || view->isDoneIn();
    auto onStage = [this](Point own) { return view ? view->toGlobal(own) : own; };
    Shape& sheet = drawing().clear().fill(0, 0).rectangle(0, 0, _size.x, _size.y);
    if (there && step->cutout) {
        const Point from = onStage({step->cutout->x, step->cutout->y}),
                    to = onStage({step->cutout->right(), step->cutout->bottom()});
        sheet.rectangle(from.x, from.y, to.x - from.x, to.y - from.y);
    }
    _arrow->setVisible(there && step->arrowPosition);
    if (!_arrow->visible()) return;
    const Point at = onStage(*step->arrowPosition);
    _arrow->move(at.x, at.y);
    _arrow->setRotation(step->arrowRotation);
}

void FTEOverlayView::onClick() {
    if (clickToContinue) _presenter->fteNextStep();
}

// What lies under the pointer, if it fills the hole: small things beside it are not meant.
Interactive* FTEOverlayView::aim(const MouseEvent& event) const {
    constexpr double MOST = 0.9;
    if (!view || !step->cutout) return nullptr;
    const Rectangle& hole = *step->cutout;
    for (Interactive* one = event.target; one && one != view.get(); one = one->parent()) {
        const Rectangle common = one->bounds(view.get()).intersection(hole);
        if (one->handCursor && view->contains(*one) && common.width * common.height > MOST * hole.width * hole.height)
            return one;
    }
    return nullptr;
}

// The click comes after this: first what is pressed acts on it, then the training goes on.
void FTEOverlayView::onPress(MouseEvent& event) {
    if (auto aimed = aim(event)) aimed->click.add(on<&FTEOverlayView::onDone>(this));
}

void FTEOverlayView::onMove(MouseEvent& event) {
    if (onRollOver && aim(event)) onDone();
}

void FTEOverlayView::onDone() {
    _presenter->fteNextStep();
}
