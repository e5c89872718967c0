/*
 * Turns a text list of pictures into orders. A kept line is split at whitespace into name, size,
 * grid, drawing and parameters, and then the braces in its name are expanded recursively, so one
 * line can yield many orders. The choices made on the way stay with the order and decide its
 * button state once no braces are left.
 */
#include "pack/lists/Orders.h"

#include <algorithm>
#include <cstdio>
#include <istream>
#include <map>
#include <sstream>
#include <stdexcept>

namespace {

ButtonState stateOf(const std::vector<std::string>& choices) {
    static const std::map<std::string, ButtonState> states = {
        {"RO", ButtonState::OVER},
        {"Down", ButtonState::DOWN},
        {"Disabled", ButtonState::DISABLED},
        {"Selected", ButtonState::SELECTED},
    };
    // The first choice that names a state wins. "Up" isn't in the map and falls through to UP.
    for (const std::string& choice : choices)
        if (auto found = states.find(choice); found != states.end()) return found->second;
    return ButtonState::UP;
}

// Adds one order for each combination of choices in the braces of its name.
void expand(PictureOrder order, std::vector<PictureOrder>& orders) {
    std::size_t open = order.name.find('{'), close = order.name.find('}');
    if (open == std::string::npos || close == std::string::npos) {
        order.state = stateOf(order.choices);
        orders.push_back(std::move(order));
        return;
    }
    // The added comma keeps an empty last choice: "{B,}" gives "B" and "", where getline would
    // otherwise drop the second.
    std::istringstream choices(order.name.substr(open + 1, close - open - 1) + ',');
    for (std::string choice; std::getline(choices, choice, ',');) {
        PictureOrder next = order;
        next.name.replace(open, close - open + 1, choice);
        next.choices.push_back(choice);
        // The next call handles the next pair, so "{A,B}{1,2}" gives A1, A2, B1, B2.
        expand(std::move(next), orders);
    }
}

}  // namespace

bool PictureOrder::told(const std::string& word) const {
    return std::find(words.begin(), words.end(), word) != words.end();
}

const std::string& PictureOrder::word(std::size_t index) const {
    if (index >= words.size()) throw std::invalid_argument(name + " says too little about its drawing");
    return words[index];
}

std::vector<PictureOrder> readOrders(std::istream& list) {
    std::vector<PictureOrder> orders;
    for (std::string line; std::getline(list, line);) {
        if (line.empty() || line[0] == '#' || line[0] == '[') continue;
        std::istringstream words(line);
        std::string size, grid;
        PictureOrder order;
        words >> order.name >> size >> grid >> order.drawing;
        for (std::string word; words >> word;) order.words.push_back(word);
        if (auto star = order.name.find('*'); star != std::string::npos)
            order.name.replace(star, 1, "{Up,RO,Down,Disabled,Selected}");
        Rectangle cell;
        if (std::sscanf(size.c_str(), "%dx%d", &order.width, &order.height) != 2 || order.drawing.empty())
            throw std::invalid_argument("A picture's line can't be understood: " + line);
        // The grid field must be present, because the drawing is the fourth word, but text other
        // than four numbers leaves the order without a grid.
        if (std::sscanf(grid.c_str(), "%lf,%lf,%lf,%lf", &cell.x, &cell.y, &cell.width, &cell.height) == 4)
            order.grid = cell;
        expand(std::move(order), orders);
    }
    return orders;
}
