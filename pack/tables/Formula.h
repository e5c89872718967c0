#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "base/Value.h"

// A formula of the game's tables, such as `nice(_alloy * 1.9 ^ (level - 1))` or `'{class}{level}'`. README.md beside
// this file tells what a formula may hold. Reading and computing throw a plain sentence when something is wrong.
class Formula {
public:
    struct Scope {
        std::function<Value(const std::string& name)> field;  // ABSENT when there is none
        std::function<Value(const std::string& name)> table;  // a list of records
    };

    static Formula parse(std::string_view text);
    // A cell of a table: a number, yes, no or a text as it stands; after "=" a formula, in [ ] a list of texts.
    static Formula cell(std::string_view text);

    Value compute(const Scope& scope) const;

    struct Node;

private:
    explicit Formula(std::shared_ptr<const Node> root) : _root(std::move(root)) {}

    std::shared_ptr<const Node> _root;
};
