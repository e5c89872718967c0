/*
 * Turns XML text into a tree of Xml values that own their strings, so nothing in the result refers
 * to the parser's document after parse() returns. parse() hands the root element to copy(), which
 * calls itself for the child elements. The lookups then search one element of that tree and don't
 * go down into grandchildren.
 */
#include "platform/Xml.h"

#include <limits>
#include <pugixml.hpp>

#include "base/Error.h"
#include "base/Numbers.h"

namespace {

constexpr int BAD_XML = 3674;
constexpr int DEEPEST = 200;  // a hostile document must not exhaust the stack

Xml copy(const pugi::xml_node& node, int depth) {
    // The root has depth 1, so 200 levels pass and the 201st throws.
    if (depth > DEEPEST) throw Error(BAD_XML, "XML: elements lie too deep in each other");
    Xml element;
    element.name = node.name();
    for (auto& attribute : node.attributes()) element.attributes.emplace_back(attribute.name(), attribute.value());
    for (auto& child : node.children()) {
        if (child.type() == pugi::node_element)
            element.children.push_back(copy(child, depth + 1));
        else
            element.text += child.value();
    }
    return element;
}

}  // namespace

Xml Xml::parse(std::string_view document) {
    pugi::xml_document parsed;
    auto result = parsed.load_buffer(document.data(), document.size());
    if (!result) {
        throw Error(BAD_XML,
                    std::string("XML: ") + result.description() + " (byte " + std::to_string(result.offset) + ")");
    }
    return copy(parsed.document_element(), 1);
}

const std::string& Xml::attribute(std::string_view name) const {
    static const std::string none;
    for (auto& [key, value] : attributes)
        if (key == name) return value;
    // The result is a reference, so the fallback must outlive the call.
    return none;
}

double Xml::number(std::string_view name) const {
    for (auto& [key, value] : attributes)
        if (key == name) return textNumber(value);
    return std::numeric_limits<double>::quiet_NaN();
}

std::vector<const Xml*> Xml::named(std::string_view name) const {
    // The pointers lead into `children` and dangle once that vector changes.
    std::vector<const Xml*> found;
    for (auto& child : children)
        if (child.name == name) found.push_back(&child);
    return found;
}
