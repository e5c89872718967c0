#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

class GameTables;

// Holds the tables against the list of fields that the client reads (fields.txt), and against each other.
// Every fault is one line: "Ship VUR_Fighter1: asset leads nowhere: Fighter_VRU".
std::vector<std::string> faultsOfTables(const GameTables& tables);

// Keys of texts that the tables name and the string table lacks.
std::vector<std::string> missingTexts(const GameTables& tables, const std::map<std::string, std::string>& texts);

// Pictures, sheets and sounds that the tables name and the pack doesn't make; paths as the pack lists them.
std::vector<std::string> missingArt(const GameTables& tables, const std::set<std::string>& paths);

// Frames that the client looks for and the finished atlases in this folder lack.
std::vector<std::string> missingFrames(const GameTables& tables, const std::string& folder);
