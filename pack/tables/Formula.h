#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "base/Value.h"

// A formula of the game's tables, such as `nice(_alloy * 1.9 ^ (level - 1))` or `'{class}{level}'`. README.md in this
// folder describes the syntax. Parsing and computing throw errors with a readable message.
class Formula {
public:
    struct Scope {
        std::function<Value(const std::string& name)> field;  // ABSENT for an unknown field
        std::function<Value(const std::string& name)> table;  // the records of a table, as a list
    };

    static Formula parse(std::string_view text);
    // Parses the cell of a table: a number, yes, no or plain text; "=" starts a formula, [ ] encloses a list of texts.
    static Formula cell(std::string_view text);

    Value compute(const Scope& scope) const;

    struct Node;

private:
    explicit Formula(std::shared_ptr<const Node> root) : _root(std::move(root)) {}

    std::shared_ptr<const Node> _root;
};
