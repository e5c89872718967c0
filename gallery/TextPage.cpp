/*
 * Shows how text is set, in four panels: sizes, languages, markup with links, and alignment or
 * shrinking within boxes. Three of them are built once by plain functions and then left alone.
 * Links is a class because it must keep a field into which it writes the target of a clicked link.
 * Throughout, a field gets its format, colour and wrapping first and its text afterwards.
 */
#include "gallery/Kit.h"
#include "gallery/Pages.h"

using namespace kit;

namespace {

std::shared_ptr<Panel> sizes() {
    auto panel = make<Panel>("SIZES", 520, 330);
    double y = 36;
    for (double size : {9, 11, 12, 14, 18, 24}) {
        panel->addChild(text("Kommandozentrale Stufe 7, Überlicht", size, BRIGHT), 14, y);
        // The step grows with the letters: size 12 moves on by 20.32, size 24 by 36.64. Both loops
        // share y, so the capitals begin where the plain lines ended, and a further size in either
        // list pushes down all that follows.
        y += size * 1.36 + 4;
    }
    for (double size : {16, 20, 28, 40}) {
        panel->addChild(capitals("SHIPYARD 1,250", size), 14, y - 2);
        y += size * 0.95 + 3;
    }
    return panel;
}

std::shared_ptr<Panel> languages() {
    auto panel = make<Panel>("LANGUAGES", 510, 330);
    const char* lines[][2] = {
        {"DEUTSCH", "Die Überlichtfähre erreicht in 12 Minuten die äußere Werft."},
        {"FRANÇAIS", "Le croiseur « Aurore » a quitté l’orbite ; forêts et tempêtes l’attendent."},
        {"РУССКИЙ", "Крейсер готов к вылету. Щит заряжен, экипаж на местах."},
        {"ESPAÑOL", "¿Dónde está el almirante? ¡Mañana saldrá la flota!"},
        {"ITALIANO", "L’incrociatore è già partito: più veloce della luce."},
        {"ΕΛΛΗΝΙΚΑ", "Ο στόλος επιστρέφει στη βάση."},
    };
    double y = 38;
    for (auto& line : lines) {
        // The label is markup, so a name with < or & would have to be escaped. The std::string is
        // needed because two character pointers cannot be joined with +.
        panel->addChild(text("<b>" + std::string(line[0]) + "</b>", 11, LIGHT), 14, y + 1);
        panel->addChild(text(line[1], 12, BRIGHT, 390), 100, y);
        y += 46;
    }
    return panel;
}

class Links : public Panel {
public:
    Links() : Panel("MARKUP", 520, 340) {
        // The sheet is built when the first panel of this kind is made and shared by later ones,
        // so a change to it would reach them all.
        static const auto styles = [] {
            auto sheet = std::make_shared<StyleSheet>();
            (*sheet)["a:link"] = {.color = 0x6BD7FF, .underline = 1};
            (*sheet)["a:hover"] = {.color = 0xFFE3B1};
            (*sheet)[".head"] = {.color = 0xFFE3B1, .size = 18, .bold = 1};
            return sheet;
        }();
        auto field = make<TextField>(490, 20);
        field->setStyles(styles);
        field->setTextColor(PLAIN);
        field->setWordWrap(true);
        // The height of 20 is just a start. With wrapping on, the width stays at 490 and the field
        // grows downwards with its text.
        field->setAutoSize(AutoSize::LEFT);
        // Touches each kind of markup once: classes, colours, sizes, bold, italic, underline,
        // links, list items and escaped characters. The colour '#ffff' is short on purpose: read
        // as a number it is 0x00FFFF, which is cyan.
        field->setHtml(
            "<span class='head'>Report of the day</span><br/>The <font color='#7FE08C'>1st Strike</font> has "
            "<b>won</b> near <a href='event:kepler'>Kepler</a>; the <font color='#F07A70'>Home Guard</font> has "
            "<i>not</i> been seen since. <u>Signed</u>: <a href='event:halvorsen'>Halvorsen</a>, 5 &lt; 7 &amp; all "
            "is well.<li>ingots <font color='#FFFFFF' size='16'>1,420</font></li><li>crystals "
            "<font color='#ffff'>in cyan</font></li>");
        field->link.add(on<&Links::follow>(this));
        addChild(field, 14, 36);
        _answer = addChild(text("A link tells its target when it is clicked.", 12, QUIET), 14, 156);

        auto block = addChild(make<TextField>(240, 110), 14, 218);
        block->setDefaultFormat({.align = Align::JUSTIFY});
        block->setTextColor(PLAIN);
        block->setWordWrap(true);
        block->setText(
            "Justified text fills each line from edge to edge. Only the last one of a paragraph ends where it "
            "likes to, as this one does.");
        auto wide = addChild(make<TextField>(240, 110), 266, 218);
        wide->setDefaultFormat({.leading = 6, .leftMargin = 10});
        wide->setTextColor(PLAIN);
        wide->setWordWrap(true);
        wide->setText("Six more units between the lines, and ten at their left.\nA break begins a new line.");
    }

private:
    void follow(const std::string& target) { _answer->setText("Target: " + target); }

    std::shared_ptr<TextField> _answer;
};

std::shared_ptr<Panel> boxes() {
    auto panel = make<Panel>("BOXES", 510, 340);
    enum Size { FIXED, SHRUNK };
    // Draws a frame and puts a field of the given size over it. FIXED keeps the size of the
    // letters and lets the box cut what is too long; SHRUNK reduces it until the words fit and
    // then centres them vertically. The field is returned for further changes.
    auto box = [&](double x, double y, double width, double height, Align align, const std::string& words, double size,
                   Size given = FIXED) {
        // The frame lies half a unit outside the field, so its line covers the pixels around the
        // box and none of the text's area.
        panel->drawing().fill(0x040A12).line(1, LINE).rectangle(x - 0.5, y - 0.5, width + 1, height + 1);
        auto field = panel->addChild(make<TextField>(width, height), x, y);
        field->setDefaultFormat({.size = size, .align = align});
        field->setTextColor(BRIGHT);
        // Boxes of height 24 hold a single line and must not wrap; those of height 64 do.
        field->setWordWrap(height > 24);
        field->setText(words);
        if (given == FIXED) return field;
        // The words are already in the field at this point, because fittingSize works on the
        // field's own text. They are set once more below, as the default format applies to text
        // that is set after it.
        field->setDefaultFormat({.size = field->fittingSize(size, width, height), .align = align});
        field->setText(words);
        // Half of the free height goes above the text: 16 high in a box of 24 at y = 98 should
        // begin at 102. The gutter is subtracted because the text starts that far below the
        // field's upper edge.
        field->setY(std::round(y + (height - field->textHeight()) / 2 - TextField::GUTTER));
        return field;
    };
    box(16, 44, 150, 24, Align::LEFT, "left", 14);
    box(180, 44, 150, 24, Align::CENTER, "centred", 14);
    box(344, 44, 150, 24, Align::RIGHT, "right", 14);
    caption(*panel, "Aligned in their boxes", 14, 72);
    box(16, 98, 150, 24, Align::CENTER, "BUILD", 30, SHRUNK);
    box(180, 98, 150, 24, Align::CENTER, "Weiterforschen", 30, SHRUNK);
    box(344, 98, 150, 24, Align::CENTER, "Forschungsabteilung verlegen", 30, SHRUNK);
    caption(*panel, "Shrunk from 30 until they fit", 14, 126);
    box(16, 152, 150, 64, Align::CENTER, "Two lines are shrunk as a whole until the last word has room", 30, SHRUNK);
    box(180, 152, 150, 64, Align::LEFT,
        "What does not fit is cut by the box, here after three lines: nobody reads this any more.", 12);
    auto colored = box(344, 152, 150, 64, Align::CENTER, "recoloured\nby a matrix", 16);
    // Each row gives one channel from red, green, blue, alpha and a constant. The first three rows
    // hold only constants, so any colour turns into (250, 157, 47); the last row keeps alpha, and
    // with it the shape of the letters.
    colored->setFilters({Filter::matrix({0, 0, 0, 0, 250, 0, 0, 0, 0, 157, 0, 0, 0, 0, 47, 0, 0, 0, 1, 0})});

    auto slanted = panel->addChild(capitals("SLANTED", 28, 0xF0B858), 30, 290);
    slanted->setRotation(-14);
    auto quarter = panel->addChild(capitals("QUARTER", 18, LIGHT), 250, 236);
    // Turned about its own upper left corner, the text runs downwards and lies to the left of x =
    // 250.
    quarter->setRotation(90);
    panel->addChild(capitals("FADING", 28), 350, 260)->setAlpha(0.35);
    return panel;
}

}  // namespace

// The left panels are up to 520 wide, so the right column starts at 530; the upper ones are 330
// high, so the lower row starts at 345.
std::shared_ptr<Container> textPage() {
    auto page = make<Container>();
    page->addChild(sizes(), 0, 0);
    page->addChild(languages(), 530, 0);
    page->addChild(make<Links>(), 0, 345);
    page->addChild(boxes(), 530, 345);
    return page;
}
