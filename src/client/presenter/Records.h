/*
 * Lets the presenters' interfaces name records in pointers, references and signatures without
 * including their definitions. The shared_ptr aliases work with incomplete types too, but code
 * that reads a member of a record needs that record's own header.
 */
#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

// Forward declarations of the records that presenters return. A screen includes only the headers of the records that it
// uses.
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
// An enum can be declared ahead of its values only with its underlying type, which must be the
// same in the definition.
enum class AllianceResponseEnum : int;
enum class ChatChannelEnum : int;
enum class PurchaseTypeEnum : int;
enum class UnavailableRerollEnum : int;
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
template <class T>
class RecordList;

using PrototypePtr = std::shared_ptr<IPrototype>;
using PrototypeVOPtr = std::shared_ptr<PrototypeVO>;
using PrototypeList = std::vector<PrototypeVOPtr>;
using SlotModules = std::map<std::string, PrototypeVOPtr>;
using TransactionPtr = std::shared_ptr<TransactionVO>;
