/*
 * Supplies the parts that the panels around the world share: notices about the alliance, short
 * texts for remaining times and the framed slot. An alliance result becomes a text key, which
 * HudView shows as a toast unless it is empty. A slot builds its frame first; pictures are then
 * added inside the frame, while texts belong to the slot itself and are tied to the frame for
 * clicks.
 */
#include "ui/hud/Hud.h"

#include <algorithm>
#include <cmath>

#include "enum/server/AllianceRankEnum.h"
#include "enum/server/AllianceResponseEnum.h"
#include "model/player/CurrentUser.h"
#include "service/ExternalInterfaceAPI.h"
#include "util/StringUtil.h"

const char* hearOfAlliance(AllianceResponseEnum result) {
    using Response = AllianceResponseEnum;
    switch (result) {
        case Response::KICKED:
        case Response::LEFT:
            currentUser().setAlliance("");
            currentUser().allianceName.clear();
            currentUser().allianceRank = AllianceRankEnum::UNAFFILIATED;
            currentUser().isAllianceOpen = false;
            return "CodeString.Toast.AllianceRemoved";
        // Joining changes nothing in CurrentUser here.
        case Response::JOINED:
            ExternalInterfaceAPI::shareAllianceJoin();
            return "CodeString.Toast.AllianceJoined";
        case Response::ALLIANCE_CREATION_FAILED_BADNAME:
            return "CodeString.Toast.AllianceBadName";
        case Response::ALLIANCE_CREATION_FAILED_NAMEINUSE:
            return "CodeString.Toast.AllianceNameInUse";
        case Response::SET_FAILED_LACKINGRANK:
            return "CodeString.Toast.AllianceRankTooLow";
        case Response::INVITE_FAILED_OFFLINE:
            return "CodeString.Toast.AllianceInviteFailedOffline";
        case Response::INVITE_FAILED_IGNORED:
            return "CodeString.Toast.AllianceInviteFailedIgnored";
        case Response::INVITE_FAILED_INALLIANCE:
            return "CodeString.Toast.AllianceInviteFailedAlreadyInAnAlliance";
        case Response::JOIN_FAILED_TOOMANYPLAYERS:
            return "CodeString.Toast.AllianceJoinFailedTooManyAlready";
        case Response::JOIN_FAILED_NOALLIANCE:
            return "CodeString.Toast.AllianceJoinFailedNoLongerExists";
        case Response::INVITED:
            return "CodeString.Toast.AllianceInviteRecieved";
        // A result without a notice gives an empty text, never null, as onAllianceMessage reads
        // its first character.
        default:
            return "";
    }
}

std::string shortTime(double milliseconds, int parts) {
    constexpr double SECOND = 1000;
    // An overdue work counts as zero; 90500 ms become 90.5 seconds.
    return StringUtil::getBuildTime(std::max(0.0, milliseconds) / SECOND, parts);
}

// The icon is created inside the frame, so the header must declare `frame` before `icon`.
Slot::Slot(const std::string& skin, Point at)
    : frame(button(skin, {0, 0, SIZE, SIZE}, "", {})), icon(frame->picture({3, 3, SIZE - 6, SIZE - 6})) {
    move(at);
}

std::shared_ptr<Label> Slot::text(const Look& look, double y, const std::string& key, double width, int lines) {
    constexpr double LINE = 1.3;
    // Centred even when wider than the slot: a width of 78 starts at -9. One line of size 15 is 20
    // high, rounded up from 19.5.
    auto words = label(look, {(SIZE - width) / 2, y, width, std::ceil(look.size * LINE * lines)}, key);
    frame->reach(*words);
    return words;
}

std::shared_ptr<Image> Slot::show(const std::string& art) {
    auto shown = frame->image(art, {});
    // Rounded to whole units: a picture 41 wide goes to 10, not 9.5.
    shown->move(std::round((SIZE - shown->width()) / 2), std::round((SIZE - shown->height()) / 2));
    return shown;
}

std::shared_ptr<Image> Slot::badge(const std::string& art) {
    constexpr double OUT = 7, ABOVE = 0.15;
    auto badge = frame->image(art, {});
    // A badge 20 x 20 goes to 47, -3 and so ends 7 beyond the right edge.
    badge->move(SIZE - badge->width() + OUT, -ABOVE * badge->height());
    return badge;
}
