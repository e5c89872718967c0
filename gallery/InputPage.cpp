/*
 * Shows what reaches the objects of a page from keyboard and pointer, in three panels that know
 * nothing of each other. Fields holds text fields with limits, a prompt and several lines; Events
 * writes a log of the signals of two nested boxes; HitAreas lights up the object that takes the
 * pointer. The constructors build the objects and connect the handlers, and from then on the
 * signals drive the panels.
 */
#include "gallery/Kit.h"
#include "gallery/Pages.h"
#include "platform/Stage.h"

using namespace kit;

namespace {

// Draws the box into the parent itself, so it lies beneath the field, which is a child. The name
// stands 20 units above y, so callers must leave that room.
std::shared_ptr<TextField> field(Container& parent, const std::string& name, double x, double y, double width,
                                 double height = 26) {
    parent.addChild(capitals(name, 13, LIGHT), x - 2, y - 20);
    parent.drawing().fill(0x040A12).line(1, 0x28506C).rectangle(x - 0.5, y - 0.5, width + 1, height + 1);
    auto made = parent.addChild(make<TextField>(width, height), x, y);
    TextFormat format;
    format.size = 14;
    made->setDefaultFormat(format);
    made->setTextColor(BRIGHT);
    made->setSelectionColors(0x2F7CA8, 0xFFFFFF);
    made->setInput(true);
    return made;
}

class Fields : public Panel {
public:
    Fields() : Panel("INPUT", 520, 460) {
        _name = field(*this, "A NAME OF 20 LETTERS, DIGITS, ' _ - AND BLANKS", 18, 68, 480);
        _name->maxCharacters = 20;
        // The backslash keeps the hyphen from marking a range, as it does in A-Z; C++ needs it
        // doubled.
        _name->allowed = "A-Za-z0-9'_\\- ";
        _name->setText("Halvorsen");
        _name->change.add(on<&Fields::onChange>(this));
        _count = addChild(text("", 12, QUIET), 16, 96);

        auto number = field(*this, "DIGITS ALONE", 18, 146, 140);
        number->allowed = "0-9";
        number->setText("1250");
        auto long_ = field(*this, "LONGER THAN ITS BOX", 180, 146, 318);
        long_->setText("The caret takes the text along when it comes to the edge of the box");

        _prompt = field(*this, "WITH A PROMPT", 18, 206, 480);
        _prompt->focusIn.add(on<&Fields::onFocusIn>(this));
        _prompt->focusOut.add(on<&Fields::onFocusOut>(this));
        // Called by hand, since no focus has been lost yet: the field is still empty and so gets
        // its prompt.
        onFocusOut();

        auto letter = field(*this, "SEVERAL LINES", 18, 266, 480, 130);
        letter->multiline = true;
        letter->setWordWrap(true);
        letter->setText(
            "Commander,\n\nyour fleet has been seen near Kepler. Select a part of this text, copy it, and put "
            "it in again elsewhere.\n– T.");
        // 12 is the first letter of "your": the ten characters of "Commander," and two line breaks
        // come before it.
        letter->setSelection(12, 43);
        caption(*this,
                "Arrows, Home and End, by words with Ctrl, marking with Shift; double click; Ctrl+A, C, X, V; input "
                "methods.",
                16, 408, 490);
        // The change signal was connected after the first text was set, so the count is filled in
        // here: "9 of 20".
        onChange();
    }

private:
    void onChange() { _count->setText(std::to_string(_name->length()) + " of 20"); }
    // Only the prompt is cleared, never the user's own text. The flag decides and not the words,
    // so a user may type "Type a message" and keep it.
    void onFocusIn() {
        if (_prompting) _prompt->setText("");
        _prompting = false;
        _prompt->setTextColor(BRIGHT);
    }
    void onFocusOut() {
        _prompting = _prompt->text().empty();
        if (!_prompting) return;
        _prompt->setTextColor(QUIET);
        _prompt->setText("Type a message");
    }

    std::shared_ptr<TextField> _name;
    std::shared_ptr<TextField> _count;
    std::shared_ptr<TextField> _prompt;
    bool _prompting = false;
};

// Shows the events of the objects in the order in which they come.
class Events : public Panel {
public:
    Events() : Panel("EVENTS", 510, 460) {
        _outer = addChild(make<Container>(), 20, 46);
        _outer->drawing().fill(0x12304A).line(1, 0x3A789E).rectangle(0.5, 0.5, 219, 159);
        _outer->addChild(capitals("OUTER", 14), 8, 4);
        // As a child of the outer box, the inner one passes a press on to it, so one press gives
        // two lines in the log.
        _inner = _outer->addChild(make<Container>(), 60, 50);
        _inner->drawing().fill(0x1F5878).line(1, LIGHT).rectangle(0.5, 0.5, 119, 79);
        _inner->handCursor = true;
        _inner->addChild(capitals("INNER", 14), 8, 4);
        caption(*this, "Press, release and roll: the inner object hears it first, then the outer one.", 18, 214, 220);
        listen(*_outer);
        listen(*_inner);
        stage().keyDown.add(on<&Events::onKey>(this));
        drawing().fill(0x040A12).line(1, LINE).rectangle(259.5, 45.5, 235, 395);
        _log = addChild(text("", 11, PLAIN, 228), 262, 48);
        // kit::text() lets a field grow with its text; the log needs a fixed height to stay in its
        // box.
        _log->setAutoSize(AutoSize::NONE);
        _log->setHeight(390);
        write("Move the pointer over the boxes, or press a key.");
    }

private:
    void listen(Container& object) {
        object.mouseDown.add(on<&Events::onDown>(this));
        object.mouseUp.add(on<&Events::onUp>(this));
        object.click.add(on<&Events::onClick>(this));
        object.releaseOutside.add(on<&Events::onOutside>(this));
        object.rollOver.add(on<&Events::onOver>(this));
        object.rollOut.add(on<&Events::onOut>(this));
        object.mouseWheel.add(on<&Events::onWheel>(this));
        object.rightClick.add(on<&Events::onRightClick>(this));
    }
    void say(const MouseEvent& event, const std::string& what) {
        // currentTarget is the object whose handlers are being called. target would stay the inner
        // box while the event passes through the outer one.
        write((event.currentTarget == _inner.get() ? "inner: " : "outer: ") + what);
    }
    void onDown(MouseEvent& event) { say(event, "pressed"); }
    void onUp(MouseEvent& event) { say(event, "released"); }
    void onClick(MouseEvent& event) { say(event, "clicked"); }
    void onOutside(MouseEvent& event) { say(event, "released outside"); }
    void onOver(MouseEvent& event) { say(event, "rolled over"); }
    void onOut(MouseEvent& event) { say(event, "rolled out"); }
    void onWheel(MouseEvent& event) { say(event, "wheel " + std::to_string(int(event.delta))); }
    void onRightClick(MouseEvent& event) { say(event, "right click"); }
    void onKey(KeyEvent& event) { write("key " + std::to_string(event.keyCode)); }
    void write(const std::string& line) {
        _lines.push_back(line);
        // Keeps the last 23 lines: the 24th pushes out the oldest.
        if (_lines.size() > 23) _lines.erase(_lines.begin());
        std::string all;
        for (const std::string& one : _lines) all += one + "\n";
        _log->setText(all);
    }

    std::shared_ptr<Container> _outer;
    std::shared_ptr<Container> _inner;
    std::shared_ptr<TextField> _log;
    std::vector<std::string> _lines;
};

class HitAreas : public Panel {
public:
    HitAreas() : Panel("WHO TAKES THE POINTER", 1040, 210) {
        // The second circle lies in the same fill as the first and so cuts a hole of radius 25
        // into it.
        exhibit(0, "A ring lets the pointer through its hole.")
            ->drawing()
            .fill(0x2F7CA8)
            .circle(50, 50, 50)
            .circle(50, 50, 25);

        auto row = exhibit(1, "The button is hit anywhere on its row.");
        row->drawing().fill(0x12304A).rectangle(0, 20, 180, 60);
        auto plus = row->addChild(make<Container>(), 140, 35);
        plus->drawing().fill(0x3C9A4C).rectangle(0, 0, 30, 30);
        // The row's band of 180 by 60 units stands in for the button's own 30 by 30.
        plus->setHitArea(row);
        listen(plus);

        auto screen = exhibit(2, "With an empty hit area only the children are hit.");
        screen->drawing().fill(0x12304A).rectangle(0, 0, 160, 100);
        // A container with nothing drawn has no point to hit, so the screen's own drawing does not
        // take the pointer, while its child still does.
        screen->setHitArea(make<Container>());
        auto child = screen->addChild(make<Container>(), 50, 30);
        child->drawing().fill(0xB07A26).rectangle(0, 0, 60, 40);
        listen(child);

        auto beneath = exhibit(3, "The red box does not take the pointer; the one beneath does.");
        beneath->drawing().fill(0x2F7CA8).rectangle(0, 0, 120, 80);
        auto above = beneath->addChild(make<Container>(), 50, 30);
        above->drawing().fill(0xA83A34, 0.8).rectangle(0, 0, 110, 70);
        above->mouseEnabled = false;
    }

private:
    std::shared_ptr<Container> exhibit(int place, const std::string& words) {
        auto made = addChild(make<Container>(), 24 + place * 254, 42);
        caption(*this, words, 22 + place * 254, 148, 210);
        listen(made);
        return made;
    }
    void listen(const std::shared_ptr<Container>& object) {
        object->mouseOver.add(on<&HitAreas::onOver>(this));
        object->mouseOut.add(on<&HitAreas::onOut>(this));
    }
    // target is the object that takes the pointer, so that one is lit. The exhibit around it may
    // listen too; stop() ends the event's way before it gets there.
    void onOver(MouseEvent& event) {
        event.target->setColorTransform(1, 0x203040);
        event.stop();
    }
    void onOut(MouseEvent& event) {
        event.target->setTint(0xFFFFFF);
        event.stop();
    }
};

}  // namespace

std::shared_ptr<Container> inputPage() {
    auto page = make<Container>();
    page->addChild(make<Fields>(), 0, 0);
    page->addChild(make<Events>(), 530, 0);
    page->addChild(make<HitAreas>(), 0, 475);
    return page;
}
