/*
 * Checks the pack's list of library pictures against the names quoted in the client's sources, and
 * against itself. The first two cases read the real list through listed(), by a path relative to
 * the project's folder, while the last hands readOrders wrong lines. Sizes and names come from the
 * list alone; no picture is opened.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "pack/lists/Orders.h"
#include "tests/pack/Quoted.h"

namespace {

std::vector<PictureOrder> listed() {
    std::ifstream list("pack/lists/pictures.txt");
    return readOrders(list);
}

}  // namespace

TEST_CASE("library pictures: the pack draws every one that the client's code uses") {
    const std::vector<PictureOrder> orders = listed();
    auto known = [&](auto fits) {
        return std::any_of(orders.begin(), orders.end(), [&](const PictureOrder& order) { return fits(order.name); });
    };
    int asked = 0;
    for (const std::string& text : quoted("src")) {
        if (!text.ends_with("BMD") && !text.ends_with("BMP") && !text.ends_with("MC")) continue;
        CAPTURE(text);  // the code may build names from their endings
        // A quoted "UpBMD" would be met by an order such as "BtnUpBMD", since an ending is enough.
        CHECK(known([&](const std::string& name) { return name.ends_with(text); }));
        ++asked;
    }
    // Without a lower bound, a search that finds no names would pass.
    CHECK(asked > 30);
    for (const std::string& skin : quoted("src/client/enum/ui")) {
        if (!skin.starts_with("Btn") || skin.ends_with("BMD")) continue;
        CAPTURE(skin);
        // The code quotes a button's skin without its state, so here the whole name must match.
        CHECK(known([&](const std::string& name) { return name == skin + "UpBMD"; }));
    }
}

TEST_CASE("library pictures: grids lie inside their pictures, and no name is given twice") {
    std::vector<std::string> names;
    for (const PictureOrder& order : listed()) {
        CAPTURE(order.name);
        names.push_back(order.name);
        if (!order.grid) continue;
        CHECK(order.grid->right() <= order.width);
        CHECK(order.grid->bottom() <= order.height);
    }
    // adjacent_find compares neighbours only, so equal names must first be brought together.
    std::sort(names.begin(), names.end());
    CHECK(std::adjacent_find(names.begin(), names.end()) == names.end());
}

TEST_CASE("library pictures: the error quotes the faulty line of the list") {
    for (const char* line : {"ButtonBMD", "ButtonBMD wide 1,1,2,2 button", "ButtonBMD 10x10 1,1,2,2"}) {
        std::istringstream list(line);
        CHECK_THROWS_WITH_AS(readOrders(list), doctest::Contains(line), std::invalid_argument);
    }
}
