#pragma once
#include <iosfwd>
#include <optional>
#include <string>
#include <vector>

#include "base/Geometry.h"

enum class ButtonState { UP, OVER, DOWN, SELECTED, DISABLED };

// A request for one picture, from a line of pictures.txt.
struct PictureOrder {
    std::string name;
    int width = 0;
    int height = 0;
    std::optional<Rectangle> grid;  // the middle cell, if the picture is stretched by nine slices
    std::string drawing;
    std::vector<std::string> words;    // parameters of the drawing
    std::vector<std::string> choices;  // the choice made in each pair of braces of the name
    ButtonState state = ButtonState::UP;

    bool told(const std::string& word) const;
    bool named(const std::string& part) const { return name.find(part) != std::string::npos; }
    const std::string& word(std::size_t index) const;  // throws when there are too few
};

// Reads pictures.txt: one order for each picture. Throws for a line that it can't parse.
std::vector<PictureOrder> readOrders(std::istream& list);
