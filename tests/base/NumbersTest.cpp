/*
 * Checks how numbers become text and integers, and how JSON is read and written. Conversions are
 * tested at the values where their form changes, such as 1e21, a half or the limit of 32 bits.
 * Failure has two forms here: textNumber() returns NaN, while Value::parse() throws.
 */
#include <doctest/doctest.h>

#include <limits>

#include "base/Numbers.h"
#include "base/Value.h"

TEST_CASE("numbers: they become text and back, also with fixed decimals") {
    const std::pair<double, const char*> texts[] = {{0, "0"},
                                                    {-0.0, "0"},
                                                    {1.5, "1.5"},
                                                    {0.1 + 0.2, "0.30000000000000004"},
                                                    {1e20, "100000000000000000000"},
                                                    {1e21, "1e+21"},
                                                    {1e-6, "0.000001"},
                                                    {1.5e-7, "1.5e-7"},
                                                    {-12345678, "-12345678"},
                                                    {std::nan(""), "NaN"}};
    for (auto& [number, text] : texts) {
        CHECK(numberText(number) == text);
        // NaN is unequal even to itself, so it can't be compared after the way back.
        if (!std::isnan(number)) CHECK(textNumber(text) == number);
    }
    struct Fixed {
        double value;
        int decimals;
        const char* text;
    };
    // Exact halves go away from zero: 2.5 gives 3 and -2.5 gives -3. But 1.005 and 10.235 are
    // stored slightly below what is written, so they are rounded down. A result of zero loses its
    // sign, and the number of decimals is capped.
    const Fixed fixed[] = {{0.5, 0, "1"},
                           {2.5, 0, "3"},
                           {-2.5, 0, "-3"},
                           {1.005, 2, "1.00"},
                           {0.125, 2, "0.13"},
                           {10.235, 2, "10.23"},
                           {1234.5678, 1, "1234.6"},
                           {-0.001, 2, "0.00"},
                           {3, 2, "3.00"},
                           {0.5, 1000, "0.50000000000000000000"}};
    for (auto& [value, decimals, text] : fixed) CHECK(fixedText(value, decimals) == text);
    CHECK(textNumber("  12.5 ") == 12.5);
    CHECK(textNumber("0x1F") == 31);
    CHECK(textNumber("") == 0);
    for (const char* text : {"12px", "nan", "inf", "-", "1 2", "."}) CHECK(std::isnan(textNumber(text)));
}

TEST_CASE("numbers: toInt() truncates towards zero, and wraps at 32 bits") {
    CHECK(toInt(12.9) == 12);
    CHECK(toInt(-12.9) == -12);
    // This is 2^32 + 1, so 1 is left after wrapping. The next value, 2^31, is one more than the
    // largest int and becomes the smallest.
    CHECK(toInt(4294967297.0) == 1);
    CHECK(toInt(2147483648.0) == std::numeric_limits<int>::min());
    CHECK(toInt(std::nan("")) == 0);
    CHECK(toInt(1e300) == toInt(std::fmod(1e300, 4294967296.0)));
    // Halves go up here, not away from zero as in fixedText(), which turns -2.5 into -3.
    CHECK(roundHalfUp(-2.5) == -2);
}

TEST_CASE("JSON: keeps its order, tells absent from null, and broken texts are refused") {
    // The keys aren't in alphabetical order, so a container that sorts them would fail the
    // comparison below.
    const char* text = R"({"b":[1,2.5,"x\n\"ü"],"a":null,"m":{"t":true,"e":{},"l":[]}})";
    Value value = Value::parse(text);
    CHECK(value.json() == text);
    CHECK(value["a"].is(Value::NONE));
    CHECK(value["c"].is(Value::ABSENT));
    CHECK(value["b"].list()[2].text() == "x\n\"ü");
    CHECK(bool(value["m"]["e"]));
    CHECK(Value("12.7").integer() == 12);
    CHECK(Value::parse("[12.50, 76561198000000001]").list()[0].text() == "12.5");
    // At this size neighbouring doubles are 16 apart, so the last digit survives only if the
    // number's digits are kept.
    CHECK(Value::parse("[12.50, 76561198000000001]").list()[1].text() == "76561198000000001");
    CHECK(Value::parse("[0e100, -1.5e3]").list()[1].number() == -1500);
    for (std::string bad : {"", "{", "[1,]", "{\"a\":1}x", "nope"}) CHECK_THROWS(Value::parse(bad));
    // Nesting this deep must end in an exception and not exhaust the stack.
    CHECK_THROWS(Value::parse(std::string(100000, '[')));
}
