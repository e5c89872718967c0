/*
 * Forward declarations and shared-pointer aliases let presenter interfaces name their records
 * without including the headers. An incomplete type is enough for a reference, a pointer or a
 * shared_ptr; calling a member on one needs its full definition.
 */
#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

// What presenters hand out, by name alone. A screen includes what it looks into: that keeps all others cheap.
class BaseVO;
class BattleLogVO;
class BattleRerollVO;
class BlueprintVO;
class BuffVO;
class BuildingVO;
class Entity;
class EquippedVO;
class EventVO;
class FleetVO;
class IPrototype;
class LeaderboardVO;
class MissionInfoVO;
class MissionVO;
class MotDDailyRewardModel;
class MotDModel;
class PrototypeVO;
class RequirementVO;
class ResearchVO;
class SectorVO;
class ShipVO;
class TradeRouteVO;
class TransactionVO;
struct AchievementVO;
struct BattleEntityVO;
struct BookmarkVO;
struct ChatChannelVO;
struct ChatPanelVO;
struct MailVO;
struct MotDVO;
struct PlayerVO;
struct Resources;
struct WorkInfo;
// An interface can return a RecordList by reference on the strength of this line; walking through
// one takes its own header.
template <class T>
class RecordList;

using PrototypePtr = std::shared_ptr<IPrototype>;
using PrototypeVOPtr = std::shared_ptr<PrototypeVO>;
using PrototypeList = std::vector<PrototypeVOPtr>;
using SlotModules = std::map<std::string, PrototypeVOPtr>;
using TransactionPtr = std::shared_ptr<TransactionVO>;
