/*
 * Checks how markup becomes styled text and how a text field lays that text out and draws it. The
 * markup cases compare the parser's text, runs, sections and links directly. The field cases set a
 * text and then measure it through letter bounds, line counts and text sizes, mostly relative to
 * another measurement, so that they depend little on the font. The colour case draws the field and
 * reads single pixels.
 */
#include <doctest/doctest.h>

#include "base/Letters.h"
#include "platform/Markup.h"
#include "platform/TextField.h"
#include "tests/platform/Display.h"

TEST_CASE("markup: tags, entities and styles are read, and broken markup stays as text") {
    StyledText text =
        parseMarkup("a<font color='#ffff' size=\"16\">b<b>c</b></font> 5 < 7 &lt;&#8226;&amp; R&D</i>", nullptr);
    // A lone "<" and the "&" of "R&D" stay as they are, while the closing tag without an opening
    // one vanishes.
    CHECK(text.text == "abc 5 < 7 <\u2022& R&D");
    // Only "b" and "c" have runs, because text without a style of its own gets none.
    REQUIRE(text.runs.size() == 2);
    CHECK(text.runs[0].style.color == 0x00FFFF);  // "#ffff" lacks its leading zeros
    CHECK(text.runs[1].style.size == 16);
    CHECK(text.runs[1].style.bold == 1);
    // The line break in the source after the br tag adds no second one, and an opening p tag alone
    // doesn't break the line.
    CHECK(parseMarkup("one<br/>\ntwo<br>three<p>four</p>", nullptr).text == "one\ntwo\nthreefour");
    CHECK(parseMarkup("<a href='event:x", nullptr).text == "<a href='event:x");
    CHECK(parseMarkup("bad \xFF byte", nullptr).text == "bad \uFFFD byte");
    StyledText block = parseMarkup(
        "one<br/><textformat blockindent=\"6\" rightmargin=\"13\" leading=\"-2\">two<br/>\n</textformat>three",
        nullptr);
    REQUIRE(block.sections.size() == 3);
    CHECK(block.sections[0] == StyledText::Section());
    // The section begins at letter 4, after "one" and its line break. Then come leading -2, block
    // indent 6 and right margin 13. The next section begins at 8, as "two" and one break take four
    // letters.
    CHECK(block.sections[1] == StyledText::Section{4, {}, -2, 6, 13});
    CHECK(block.sections[2] == StyledText::Section{.begin = 8});

    // Upper case also changes the tags, attributes and entities, which must still be understood.
    // The "ß" becomes "SS", and the link's target is kept in capitals.
    StyledText loud = parseMarkup(upperCase("<font color='#ff'>größe</font> &lt; <a href='event:x'>y</a>"), nullptr);
    CHECK(loud.text == "GRÖSSE < Y");
    CHECK(loud.runs[0].style.color == 0xFF);
    CHECK(loud.links[0].target == "X");

    StyleSheet styles{{"a:link", {.color = 0xE7E7E7}}, {".head", {.size = 24}}};
    // The class finds the ".head" style, and a link takes "a:link" without asking for it. Only the
    // "event:" prefix is cut from the target, whose own colon stays.
    StyledText styled = parseMarkup("<span class='head'>x</span><a href='event:NameLink.7:Ann'>Ann</a>", &styles);
    CHECK(styled.runs[0].style.size == 24);
    CHECK(styled.runs[1].style.color == 0xE7E7E7);
    CHECK(styled.links[0].target == "NameLink.7:Ann");
    // Entities in attributes are decoded after the value has been delimited, so an encoded quote
    // doesn't end it.
    CHECK(parseMarkup("<a href='event:&apos;&lt;&quot;'>5 &euro;</a>", nullptr).links[0].target == "'<\"");
}

TEST_CASE("text field: a new format applies to texts that are set afterwards") {
    auto field = make<TextField>(300, 100);
    field->setText("Command");
    double narrow = field->textWidth();
    TextFormat large;
    large.size = 24;
    field->setDefaultFormat(large);
    // The text that is already there keeps its old size until it is set again.
    CHECK(field->textWidth() == narrow);
    field->setText("Command");
    CHECK(field->textWidth() == doctest::Approx(2 * narrow).epsilon(0.001));
    large.letterSpacing = 2;
    field->setDefaultFormat(large);
    field->setText("Command");
    // "Command" has seven letters, so a spacing of 2 adds at least 6 * 2 = 12 between them.
    CHECK(field->textWidth() > 2 * narrow + 11);
}

TEST_CASE("text field: the box adapts to the text if it has an auto size") {
    auto field = make<TextField>(100, 50);
    field->move(200, 0);
    field->setText("Sector");
    CHECK(field->width() == 100);
    field->setAutoSize(AutoSize::CENTER);
    double width = field->width();
    // The box is 2 wider than the text on each side.
    CHECK(width == doctest::Approx(field->textWidth() + 4));
    // The box was 100 wide at x = 200, and centring keeps its middle at 200 + 100 / 2 = 250.
    CHECK(field->x() + width / 2 == doctest::Approx(250));
    CHECK(field->height() == doctest::Approx(field->textHeight() + 4));
    field->setAutoSize(AutoSize::LEFT);
    field->setWordWrap(true);
    field->setWidth(60);
    double line = field->textHeight();
    field->setText("Sector Kepler is lost and will not come back");
    // With word wrap the width stays as set, and only the height follows the text.
    CHECK(field->width() == 60);
    CHECK(field->numLines() > 3);
    CHECK(field->textHeight() == doctest::Approx(line * field->numLines()));
    field->setScaleX(2);
    CHECK(field->width() == doctest::Approx(120));
}

TEST_CASE("fitting size: the largest one, in whole steps, at which the text fits") {
    for (bool wrap : {false, true}) {
        auto field = make<TextField>(160, 40);
        TextFormat format;
        auto set = [&](double size) {
            format.size = size;
            field->setDefaultFormat(format);
            field->setText("Forschungsabteilung der Werft verlegen");
        };
        format.letterSpacing = wrap ? 0 : 1;
        field->setWordWrap(wrap);
        set(50);
        double size = field->fittingSize(50, 160, 40);
        CAPTURE(wrap);
        CHECK(size > 4);
        CHECK(size < 50);
        // The box of 160 by 40 leaves 156 by 36 for the text after 2 on each side. The extra 0.05
        // allows for rounding.
        auto fits = [&] { return field->textWidth() <= 156.05 && field->textHeight() <= 36.05; };
        set(size);
        CHECK(fits());
        set(size + 1);
        CHECK((!fits() || wrap));  // a larger text may still fit if a long word is broken
    }
}

TEST_CASE("text field: characters are found by index and by point") {
    auto field = make<TextField>(100, 100);
    field->setText("aé\n\nz");
    // Indices count letters, not bytes: "é" takes two bytes in UTF-8 but counts once.
    CHECK(field->length() == 5);
    CHECK(field->numLines() == 3);
    Rectangle first = field->characterBounds(0);
    CHECK(first.x == doctest::Approx(2));
    CHECK(field->characterBounds(1).x == doctest::Approx(first.right()));
    CHECK(field->characterBounds(4).y == doctest::Approx(first.y + 2 * first.height));
    CHECK(field->characterBounds(5) == Rectangle());
    // A point to the right of a line yields the line break that ends it, here letter 2. A point
    // below the text yields a letter of the last line.
    CHECK(field->characterAt({90, 5}) == 2);
    CHECK(field->characterAt({0, 95}) == 4);
    field->setText("");
    // An empty text is still one line high.
    CHECK(field->textHeight() == doctest::Approx(first.height));
    CHECK(field->textWidth() == 0);
}

TEST_CASE("text direction: no name reverses itself or the rest of the line") {
    // The first two names carry invisible marks that force the direction from right to left, and
    // the third consists of Hebrew letters, which run that way by themselves.
    for (const std::string name : {"\u202Eworrah", "\u2067\u202Bworrah", "\u05D0\u05D1\u05D2"}) {
        CAPTURE(name);
        auto field = make<TextField>(300, 100);
        const std::string rest = "]: on my way";
        field->setText("[" + name + rest);
        // Counted from the end, so that it doesn't matter how many letters of the name the field
        // keeps.
        const int end = field->length() - int(rest.size());
        auto left = [&](int letter) { return field->characterBounds(letter).x; };
        CHECK(left(0) < left(end));
        CHECK(left(end) < left(end + 3));
        // The Latin names must also read from left to right themselves: "a" stands before "h".
        // Hebrew is left out, since its letters rightly run the other way.
        if (name.ends_with("rrah")) CHECK(left(end - 2) < left(end - 1));
    }
}

TEST_CASE("line breaks: there is none between a slash and the name of a command") {
    auto field = make<TextField>(100, 100);
    field->setWordWrap(true);
    field->setText("say /blocked to see them");
    // find() counts bytes, which equal letter indices here because the text is plain ASCII.
    auto top = [&](const char* word) { return field->characterBounds(int(field->text().find(word))).y; };
    bool apart = false;
    for (double width = 40; width < 120; ++width) {
        CAPTURE(width);
        field->setWidth(width);
        CHECK(top("/") == top("blocked"));
        // Remembers whether the line broke before the slash at some width. Otherwise the check
        // above could pass merely because no break ever came near the command.
        apart |= top("say") < top("/");
    }
    CHECK(apart);
}

TEST_CASE("paragraphs: each one has its own margins and alignment") {
    auto field = make<TextField>(200, 200);
    field->setWordWrap(true);
    field->setHtml(
        "one<br/><textformat blockindent='30' rightmargin='40'>two two two two two two two two</textformat>"
        "<br/><p align='right'>three</p>four");
    const std::string& text = field->text();
    auto boundsOf = [&](const char* word) { return field->characterBounds(int(text.find(word))); };
    double line = boundsOf("one").height;
    CHECK(boundsOf("one").x == 2);
    // The block indent of 30 is added to the field's own margin of 2.
    CHECK(boundsOf("two").x == 32);
    CHECK(boundsOf("two").y == doctest::Approx(2 + line));
    CHECK(field->characterBounds(int(text.find("three")) + 4).right() == doctest::Approx(198));
    CHECK(boundsOf("four").x == 2);
    // Indent and right margin leave 200 - 4 - 30 - 40 = 126 for the second paragraph, which takes
    // two lines. The other three take one each.
    CHECK(field->numLines() == 5);  // the second paragraph breaks within its margins
    CHECK(boundsOf("four").y == doctest::Approx(2 + 4 * line));
    CHECK(field->textHeight() == doctest::Approx(5 * line));
    CHECK(field->characterAt(boundsOf("three").center()) >= int(text.find("three")));
    CHECK(field->characterAt({0, boundsOf("four").center().y}) == int(text.find("four")));
    // The height has room for four lines of the present size, but the text needs five, so a
    // smaller size must result.
    double fitting = field->fittingSize(12, 200, 4 * line + 4);
    CHECK(fitting < 12);
    CHECK(fitting > 6);
}

TEST_CASE("text layout: a long log has the same lines as its paragraphs alone, also after it has moved on") {
    auto fieldOf = [](const std::string& html) {
        auto field = make<TextField>(200, 100);
        field->setDefaultFormat({.size = 12, .leading = 1.6});
        field->setWordWrap(true);
        field->setHtml(html);
        return field;
    };
    auto paragraph = [](int number) {
        // Two of three paragraphs are one unbroken word of 90 to 489 letters, which has to be
        // broken inside. Number 11 gives 90 + 407 % 400 = 97 letters.
        const std::string words = number % 3 ? std::string(std::size_t(90 + number * 37 % 400), 'm') : "one two";
        return "<b>" + std::to_string(number) + "</b> " + words + (number % 4 ? "" : "<br><br>end");
    };
    auto log = fieldOf("");
    // Each round drops the oldest paragraph and appends a new one, as a log does. The field is
    // reused, so that anything wrongly kept from the previous layout shows up against the fresh
    // field below.
    for (int first = 0; first < 3; ++first) {
        std::string html;
        int lines = 0;
        for (int number = first; number < first + 20; ++number) {
            html += (html.empty() ? "" : "<br>") + paragraph(number);
            lines += fieldOf(paragraph(number))->numLines();
        }
        log->setHtml(html);
        REQUIRE(log->text().size() > 2000);
        CHECK(log->numLines() == lines);
        const double line = log->characterBounds(0).height;
        // Leading counts only between lines, so there is one less of it than there are lines.
        CHECK(log->textHeight() == doctest::Approx(lines * line + (lines - 1) * 1.6).epsilon(0.001));
        const auto fresh = fieldOf(html);
        for (int at = 0; at < log->length(); at += 7) CHECK(log->characterBounds(at) == fresh->characterBounds(at));
    }
}

TEST_CASE("text colours: letters have their own, and MATRIX filters change them") {
    Display display;
    auto field = make<TextField>(60, 40);
    TextFormat format;
    // The stem of a large bold "I" covers its central pixel completely, so the colour there isn't
    // blended with the background.
    format.size = 30;
    format.bold = true;
    field->setDefaultFormat(format);
    field->setTextColor(0xFF0000);
    field->setText("I");
    Rectangle letter = field->characterBounds(0);
    int x = int(letter.center().x);
    int y = int(letter.center().y);
    CHECK(display.picture(*field)->pixel(x, y) == 0xFFFF0000);
    field->setTextColor(0x00FF00);
    CHECK(display.picture(*field)->pixel(x, y) == 0xFF00FF00);
    // Four rows of five numbers yield red, green, blue and alpha. Red and green become 0, blue
    // takes the old green and alpha stays, so the green letter turns blue.
    field->setFilters({Filter::matrix({0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 1, 0})});
    CHECK(display.picture(*field)->pixel(x, y) == 0xFF0000FF);
    field->setFilters({});
    field->setHtml("<font color='#123456'>I</font>");
    CHECK(display.picture(*field)->pixel(x, y) == 0xFF123456);
}
