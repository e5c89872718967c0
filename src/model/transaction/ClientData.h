#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>

class BaseVO;
class PrototypeVO;
class BuildingVO;
class IPrototype;

// What the sender of a transaction wants back with its answers. Each kind of transaction uses its own few.
struct ClientData {
    int token = 0;
    std::string type = {};
    std::string id = {};  // of what it acts on: the client's own until the server has given one
    int purchaseType = 0;
    int baseX = 0;  // where a building stood before it was moved
    int baseY = 0;
    std::shared_ptr<BuildingVO> buildingVO = {};                       // the one recycled
    std::map<std::string, std::shared_ptr<PrototypeVO>> modules = {};  // those before a refit
    std::map<std::string, double> healths = {};  // of a fleet's ships before they were repaired at once
    std::shared_ptr<BaseVO> baseVO = {};         // where research began
    std::shared_ptr<IPrototype> prototype = {};  // what was researched or bought, or a building before it grew
    std::function<void(bool)> answered = {};     // whether a trading house signs
};
