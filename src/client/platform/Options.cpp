/*
 * Turns the words of the command line into an Options object that starts with the defaults.
 * Switches stand alone, while other options take the next word as their value. If an option is
 * repeated, the last one counts. Wrong input ends in fail(), whose error points to --help.
 */
#include "platform/Options.h"

#include <cmath>
#include <map>

#include "base/Error.h"
#include "base/Numbers.h"

namespace {

constexpr int BAD_OPTION = 3673;

[[noreturn]] void fail(const std::string& text) {
    throw Error(BAD_OPTION, text + " (--help lists the options)");
}

double number(const std::string& option, const std::string& text) {
    double value = textNumber(text);
    // Rejects NaN and infinity as well as negative numbers; 0 is allowed.
    if (text.empty() || !std::isfinite(value) || value < 0) fail(option + " takes a number, not \"" + text + "\"");
    return value;
}

}  // namespace

const char* const Options::USAGE =
    "--page FILE        the settings of the host page: see docs/host-page.md\n"
    "--offscreen        plays without a display\n"
    "--size WxH         the size of the window; 1280x800, or what the screen has room for\n"
    "--density N        pixels for each unit, as on a dense screen\n"
    "--shot FILE        saves a picture of the stage, as PNG, and goes on\n"
    "--after SECONDS    when it is taken; 5\n"
    "--run SECONDS      ends by itself\n"
    "--gpu auto|on|off  what the graphics driver is taken for: the game draws its world in one of two ways\n"
    "--help             this text\n";

Options Options::read(int count, const char* const* words) {
    constexpr double SMALLEST = 100;
    constexpr double LARGEST = 16384;
    constexpr double DENSEST = 4;
    Options options;
    // Word 0 is the program's name.
    for (int i = 1; i < count; ++i) {
        std::string option = words[i];
        auto value = [&]() -> std::string {
            // Moves `i` on, so that the loop doesn't take the value for an option. The word is
            // taken whatever it looks like: "--shot --run" names a file "--run".
            if (i + 1 == count) fail(option + " lacks its value");
            return words[++i];
        };
        if (option == "--page") {
            options.page = value();
        } else if (option == "--offscreen") {
            options.offscreen = true;
        } else if (option == "--size") {
            std::string size = value();
            std::size_t x = size.find('x');
            if (x == std::string::npos) fail("--size takes two numbers, as in 1280x800");
            // Fractions are cut off before the range check, so a side of 99.9 counts as 99 and is
            // refused.
            options.width = std::floor(number(option, size.substr(0, x)));
            options.height = std::floor(number(option, size.substr(x + 1)));
            options.fits = false;
            for (double side : {options.width, options.height})
                if (side < SMALLEST || side > LARGEST) fail("No window has a size of " + size);
        } else if (option == "--density") {
            // Higher densities are lowered to 4 without an error; 0 leaves the choice to the
            // screen's resolution.
            options.density = std::min(number(option, value()), DENSEST);
        } else if (option == "--shot") {
            options.shot = value();
        } else if (option == "--after") {
            options.after = number(option, value());
        } else if (option == "--run") {
            options.run = number(option, value());
        } else if (option == "--gpu") {
            using Gpu = Window::Gpu;
            static const std::map<std::string, Gpu> choices{{"auto", Gpu::AUTO}, {"on", Gpu::ON}, {"off", Gpu::OFF}};
            auto choice = choices.find(value());
            if (choice == choices.end()) fail("--gpu takes auto, on or off");
            options.gpu = choice->second;
        } else if (option == "--help") {
            // Reading goes on, so a wrong option after --help still throws.
            options.help = true;
        } else {
            fail("There is no option " + option);
        }
    }
    return options;
}
