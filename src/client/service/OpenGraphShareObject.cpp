/*
 * Builds the map that the page receives for a post and that toString() writes as JSON; its keys
 * are the names the page reads.
 */
#include "service/OpenGraphShareObject.h"

Value OpenGraphShareObject::record() const {
    return Value::Map{{"type", type},
                      {"url", url},
                      {"title", title},
                      {"image", image},
                      {"level", level},
                      {"data", data},
                      {"description", description},
                      {"name", name},
                      {"caption", caption}};
}
