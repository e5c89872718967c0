#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

class GameTables;

// Checks the tables against the fields that the client reads (fields.txt), and against each other. Each fault is one
// line: "Ship VUR_Fighter1: asset leads nowhere: Fighter_VRU".
std::vector<std::string> faultsOfTables(const GameTables& tables);

// Text keys that the tables refer to, but that the texts lack.
std::vector<std::string> missingTexts(const GameTables& tables, const std::map<std::string, std::string>& texts);

// Pictures, sheets and sounds that the tables refer to, but that the pack doesn't make. Paths are relative to the
// pack's folder.
std::vector<std::string> missingArt(const GameTables& tables, const std::set<std::string>& paths);

// Frames that the client looks up, but that the finished atlases in `folder` lack.
std::vector<std::string> missingFrames(const GameTables& tables, const std::string& folder);
