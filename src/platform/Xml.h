#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// An element of an XML document, with its attributes, text and children.
struct Xml {
    std::string name;
    std::string text;
    std::vector<std::pair<std::string, std::string>> attributes;
    std::vector<Xml> children;

    static Xml parse(std::string_view document);  // its root element; throws

    const std::string& attribute(std::string_view name) const;   // empty when it is missing
    double number(std::string_view name) const;                  // of an attribute; not-a-number when it is missing
    std::vector<const Xml*> named(std::string_view name) const;  // children, in document order
};
