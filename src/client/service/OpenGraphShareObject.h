#pragma once
#include <string>

#include "base/Value.h"

// The content of a post for the player's friends. The page gets no value for fields that aren't set.
struct OpenGraphShareObject {
    static constexpr const char* ACTION_BUILD = "build";
    static constexpr const char* ACTION_UPGRADE = "upgrade";
    static constexpr const char* ACTION_REFIT = "refit";
    static constexpr const char* ACTION_RESEARCH = "research";
    static constexpr const char* ACTION_LEVELUP = "levelup";
    static constexpr const char* ACTION_DEFEAT = "defeat";
    static constexpr const char* ACTION_JOIN = "join";
    static constexpr const char* ACTION_FIND = "find";

    Value type;
    Value url;
    Value title;
    Value image;
    Value level;
    Value data;
    Value description;
    Value name;
    Value caption;

    Value record() const;
    std::string toString() const { return record().json(); }
};
