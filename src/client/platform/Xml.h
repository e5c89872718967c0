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

    static Xml parse(std::string_view document);  // returns the root element; throws if the document is damaged

    const std::string& attribute(std::string_view name) const;   // empty if there is no such attribute
    double number(std::string_view name) const;                  // an attribute's value; not-a-number if there is none
    std::vector<const Xml*> named(std::string_view name) const;  // the children of this name, in document order
};
