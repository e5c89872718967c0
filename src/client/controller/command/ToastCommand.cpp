/*
 * Turns a ToastEvent into a ToastView and queues it. ToastCommand::execute() finds the event's
 * kind in TOASTS, drops the notice during training unless its row allows it, and calls the row's
 * function to build it. Several of these functions start from a shared helper, small(), pictured()
 * or resources(), and then set the title and message. A function may return null, and then nothing
 * is queued. Texts are taken from the event one by one with nextString(), so the order of these
 * calls must match the order of the event's strings.
 */
#include "controller/command/ToastCommand.h"

#include <algorithm>
#include <array>

#include "base/Error.h"
#include "base/Letters.h"
#include "controller/fte/FTEController.h"
#include "controller/toast/ToastController.h"
#include "enum/CurrencyEnum.h"
#include "event/ToastEvent.h"
#include "event/TransactionEvent.h"
#include "model/asset/AssetModel.h"
#include "model/fleet/ShipVO.h"
#include "model/mission/BlueprintVO.h"
#include "model/mission/MissionInfoVO.h"
#include "model/player/CurrentUser.h"
#include "model/starbase/BuildingVO.h"
#include "model/transaction/TransactionVO.h"
#include "model/transaction/WorkType.h"
#include "service/language/Localization.h"
#include "ui/toast/ToastView.h"
#include "util/StringUtil.h"

namespace {

using ToastPtr = std::shared_ptr<ToastView>;
constexpr std::uint32_t GOLD = 0xFAC973;

ToastPtr small(std::uint32_t color, const std::string& title, const std::string& message) {
    auto toast = make<ToastView>("ToastSmallBMD");
    toast->title(color, title);
    toast->message(message);
    return toast;
}

// Returns null if the event's prototype has no asset record.
ToastPtr pictured(const ToastEvent& event) {
    // An event without a prototype gives null too. Callers that get a toast back may therefore
    // dereference event.prototype.
    if (!event.prototype || !AssetModel::instance().getEntityData(*event.prototype)) return nullptr;
    const AssetVO& asset = assetOf(*event.prototype);
    // "Default.png" counts as no picture, just like an empty name, and the small image is used
    // instead.
    const bool hasMedium = !asset.mediumImage.empty() && asset.mediumImage != "Default.png";
    auto toast = make<ToastView>("ToastLargeBMD");
    toast->showPicture(hasMedium ? asset.mediumImage : asset.smallImage);
    return toast;
}

// The amounts are ordered as in Resources::ALL. Their four symbols are part of the background picture.
ToastPtr resources(const std::array<std::string, 4>& amounts) {
    auto toast = make<ToastView>("ToastResourcesBMD");
    // The index gives the place in a grid of two by two: i % 2 chooses the column and i / 2 the
    // row. For i = 1 the label is at 225, 100 (top right), for i = 2 at 75, 135 (bottom left).
    for (int i = 0; i < 4; ++i)
        toast->label(Look::H3.left().in(0xF0F0F0), {i % 2 ? 225.0 : 75, i / 2 ? 135.0 : 100, 105, 28},
                     amounts[std::size_t(i)]);
    return toast;
}

// Takes the general entry for the transaction's type and adapts it where the type alone doesn't
// tell what happened. The entry is copied, so the changes affect this notice only.
WorkType workOf(const TransactionVO& done, const IPrototype& item) {
    WorkType work = WorkType::of(done.type);
    // Work without a duration has timeMS 0 and must not count as expired. With timeMS 3600000 and
    // nothing remaining, it does.
    const bool expired = done.timeMS != 0 && done.timeRemainingMS() == 0;
    // The same type stands for buying an item and for the end of its effect; only the expired one
    // gets the other text and voice.
    if (done.type == TransactionEvent::STARBASE_BUY_STORE_ITEM && expired) {
        work.notice = "CodeString.Toast.BuffExpired";
        work.voice = AudioEnum::VO_ALERT_BUFF_EXPIRED;
    }
    // Other resource types keep the general notice.
    if (done.type == TransactionEvent::STARBASE_BUY_RESOURCES && item.getUnsafeValue("resourceType").text() == "credit")
        work.notice = "CodeString.Toast.CreditsDeposited";
    return work;
}

// Whether the item is a turret or shield generator without a module. New ones do nothing until they are refitted.
bool lacksModule(const IPrototype& item) {
    // The cast gives null for an item that isn't a BuildingVO. Such an item has no module to look
    // at, so it counts as lacking one if it has slots.
    auto owned = dynamic_cast<const BuildingVO*>(&item);
    return !item.getUnsafeValue("slots").list().empty() && !(owned && owned->firstModule());
}

// Announces finished work. The title and voice come from workOf(), the message from the first case
// below that fits.
ToastPtr transaction(ToastEvent& event) {
    auto toast = pictured(event);
    if (!toast || !event.transaction) return nullptr;
    const IPrototype& item = *event.prototype;
    const auto ship = std::dynamic_pointer_cast<ShipVO>(event.prototype);
    const WorkType work = workOf(*event.transaction, item);
    if (!*work.notice) return toast;
    toast->title(GOLD, work.notice);
    toast->sound = work.voice;
    // The order matters: a fleet repair shows the item's name whatever else applies, and a ship's
    // own name comes before the texts for buildings. A ship with an empty shipName gets the
    // visible name of its asset at the end. Names are set as plain text, so they aren't looked up
    // as keys.
    if (work.kind == WorkInfo::FLEET_REPAIR)
        toast->message()->setPlain(item.name());
    else if (ship && !ship->shipName.empty())
        toast->message()->setPlain(ship->shipName);
    else if (work.type == TransactionEvent::STARBASE_BUILDING_UPGRADE)
        toast->message()->setKey(
            "CodeString.BuildUpgrade.BuildingLevel",
            {{"[[String.BuildingName]]", assetOf(item).visibleName},
             {"[[Number.BuildingLevel]]", std::to_string(item.getUnsafeValue("level").integer())}});
    else if (work.type == TransactionEvent::STARBASE_BUILDING_BUILD && lacksModule(item))
        toast->message()->setKey("CodeString.Toast.RefitFirst",
                                 {{"[[String.BuildingName]]", assetOf(item).visibleName}});
    else
        toast->message(assetOf(item).visibleName);
    return toast;
}

// Accepts only a BlueprintVO. With another prototype, or none, no notice appears.
ToastPtr blueprint(ToastEvent& event) {
    if (!std::dynamic_pointer_cast<BlueprintVO>(event.prototype)) return nullptr;
    auto toast = pictured(event);
    if (!toast) return nullptr;
    toast->title(GOLD, "CodeString.Toast.Blueprint");
    // The name is translated here because it becomes part of a longer text, with the event's
    // string on a second line.
    toast->message()->setMarkup(Localization::getString(assetOf(*event.prototype).visibleName) + "<br/>" +
                                event.nextString());
    return toast;
}

ToastPtr threshold(ToastEvent& event) {
    auto toast = pictured(event);
    if (!toast) return nullptr;
    // The first string is the title and the second the message. Two statements keep them in this
    // order.
    toast->title(GOLD, event.nextString());
    toast->message(event.nextString());
    return toast;
}

ToastPtr achievement(ToastEvent& event) {
    auto toast = pictured(event);
    if (!toast) return nullptr;
    toast->title(Look::GREEN, "CodeString.Achievement.ToastTitle");
    toast->message(assetOf(*event.prototype).visibleName);
    return toast;
}

ToastPtr delivery(ToastEvent& event) {
    // The strings arrive as title, message, alloy, credits, energy and a fourth amount, but
    // resources() wants credits before alloy. Named variables keep the order of reading apart from
    // the order of display.
    const std::string title = event.nextString(), message = event.nextString();
    const std::string alloy = StringUtil::commaFormatNumber(event.nextString()), credits = event.nextString();
    const std::string energy = StringUtil::commaFormatNumber(event.nextString());
    auto toast = resources({credits, alloy, energy, StringUtil::commaFormatNumber(event.nextString())});
    toast->title(GOLD)->setPlain(title);
    toast->message(message);
    return toast;
}

// Needs event.mission to be set, since it is dereferenced at once.
ToastPtr reward(ToastEvent& event) {
    const MissionInfoVO& mission = *event.mission;
    std::array<std::string, 4> amounts;
    // Resources::ALL holds pointers to members, so the amounts come out in just the order that
    // resources() expects.
    for (std::size_t i = 0; i < amounts.size(); ++i)
        amounts[i] = StringUtil::commaFormatNumber(mission.reward.*Resources::ALL[i]);
    auto toast = resources(amounts);
    toast->title(GOLD, "CodeString.Toast.MissionComplete");
    const unsigned palladium = mission.palladiumCurrencyReward;
    // The first index tells whether there is palladium, the second whether there is a blueprint. A
    // reward of 50 palladium with a blueprint gives TEXTS[1][1], "RewardBoth"; neither gives
    // TEXTS[0][0], "Reward".
    constexpr const char* TEXTS[][2] = {{"CodeString.Toast.Reward", "CodeString.Toast.RewardBlueprint"},
                                        {"CodeString.Toast.RewardPalladium", "CodeString.Toast.RewardBoth"}};
    toast->message()->setKey(TEXTS[palladium > 0][mission.blueprintReward],
                             {{"[[Number.Amount]]", std::to_string(palladium)}});
    return toast;
}

ToastPtr lesson(ToastEvent& event) {
    auto toast = make<ToastView>("ToastLargeBMD");
    toast->title(GOLD, event.nextString());
    toast->showBanner(event.picture);
    return toast;
}

ToastPtr alert(ToastEvent& event) {
    return small(Look::RED, "CodeString.Toast.Alert", event.nextString());
}

ToastPtr level(ToastEvent&) {
    // The title stays empty at first, because small() can't fill in the level. The next statement
    // sets it from the current user, not from the event.
    auto toast = small(GOLD, "", "CodeString.Toast.Congratulations");
    toast->title(GOLD)->setKey("CodeString.Shared.Level",
                               {{"[[Number.Level]]", std::to_string(currentUser().level())}});
    return toast;
}

ToastPtr palladium(ToastEvent&) {
    auto toast = make<ToastView>("ToastLargeBMD");
    toast->showPicture("Palladium_LG.png");
    toast->title(GOLD, "CodeString.Toast.Congratulations");
    // The event carries no amount. The wallet remembers what was added last.
    const unsigned added = currentUser().wallet.getPrevAddedAmount(CurrencyEnum::PREMIUM);
    toast->message()->setKey("CodeString.Shared.PalladiumAdded",
                             {{"[[Number.Amount]]", StringUtil::commaFormatNumber(added)}});
    return toast;
}

// Links each kind of notice to the function that builds it. A kind without a row makes execute()
// throw.
constexpr struct {
    // A reference, because execute() recognises a kind by its address and not by its contents.
    const ToastKind& kind;
    ToastPtr (*make)(ToastEvent&);
    // Whether the notice may appear during training. Only FTE_REWARD and MISSION_REWARD set this.
    bool inTraining = false;
} TOASTS[] = {
    {ToastEnum::FLEET_DOCKED, delivery},
    {ToastEnum::FLEET_REPAIRED, transaction},
    {ToastEnum::REFUND, delivery},
    {ToastEnum::FOUND, delivery},
    {ToastEnum::FTE_REWARD, lesson, true},
    {ToastEnum::LEVEL_UP, level},
    {ToastEnum::MISSION_NEW,
     [](ToastEvent&) { return small(GOLD, "CodeString.Toast.IncomingMessage", "CodeString.Toast.NewMission"); }},
    {ToastEnum::MISSION_REWARD, reward, true},
    {ToastEnum::TRANSACTION_COMPLETE, transaction},
    {ToastEnum::WRONG, alert},
    {ToastEnum::NEWS, alert},
    {ToastEnum::GOOD_NEWS,
     [](ToastEvent& event) { return small(GOLD, "CodeString.Toast.IncomingMessage", event.nextString()); }},
    {ToastEnum::RAIDERS,
     [](ToastEvent& event) { return small(Look::RED, "CodeString.Toast.BaseInDanger", event.nextString()); }},
    {ToastEnum::BESIEGED, alert},
    {ToastEnum::SIEGE_ADVICE, alert},
    {ToastEnum::PALLADIUM_ADDED, palladium},
    {ToastEnum::ALLIANCE,
     [](ToastEvent& event) { return small(Look::GREEN, "CodeString.Toast.AllianceTitle", event.nextString()); }},
    {ToastEnum::BLUEPRINT, blueprint},
    {ToastEnum::BUBBLE_ALERT, threshold},
    {ToastEnum::BASE_RELOCATED,
     [](ToastEvent& event) {
         // Read in its own statement, because C++ doesn't fix the order in which function
         // arguments are evaluated. Otherwise title and message could be swapped.
         const std::string title = event.nextString();
         return small(Look::GREEN, title, event.nextString());
     }},
    {ToastEnum::BOOKMARK,
     [](ToastEvent& event) {
         // Both texts are set afterwards as plain text: the title is already translated, for the
         // sake of the capitals, and the message is not a key.
         auto toast = small(Look::GREEN, "", "");
         toast->title(Look::GREEN)->setPlain(upperCase(Localization::getString("CodeString.Bookmarks.Title")));
         toast->message()->setPlain(event.nextString());
         return toast;
     }},
    {ToastEnum::ACHIEVEMENT, achievement}};

}  // namespace

void ToastCommand::execute(ToastEvent& event) {
    // Compares addresses, so event.toastType must point to the ToastEnum object itself; a copy or
    // null isn't found.
    auto found = std::ranges::find_if(TOASTS, [&](auto& toast) { return &toast.kind == event.toastType; });
    if (found == std::end(TOASTS)) throw Error(2301, "Tried to create a Toast with an invalid type");
    // Comes after the search, so an unknown kind is reported during training too.
    if (context.get<FTEController>().running() && !found->inTraining) return;
    if (auto toast = found->make(event)) context.get<ToastController>().addToast(*event.toastType, toast, event.ended);
}
