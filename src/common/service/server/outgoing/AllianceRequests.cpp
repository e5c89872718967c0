/*
 * Lists the contents of the alliance requests in the order in which they are sent. Most consist of
 * a single value: a key, a text or a flag. The order of calls is the format, which matters for the
 * one request with several values.
 */
#include "service/server/outgoing/AllianceRequests.h"

#include "base/Fields.h"

void AllianceRequestBaselineRequest::fields(Fields& f) {
    f.str(allianceKey);
}

void AllianceRequestRosterRequest::fields(Fields& f) {
    f.str(allianceKey);
}

// The flag stands between the two texts, as in the declaration.
void AllianceCreateAllianceRequest::fields(Fields& f) {
    f.str(name);
    f.flag(publicAlliance);
    f.str(description);
}

void AllianceSetMOTDRequest::fields(Fields& f) {
    f.str(motd);
}

void AllianceSetDescriptionRequest::fields(Fields& f) {
    f.str(description);
}

void AllianceSetPublicRequest::fields(Fields& f) {
    f.flag(publicAlliance);
}

void AlliancePromoteRequest::fields(Fields& f) {
    f.str(playerKey);
}

void AllianceDemoteRequest::fields(Fields& f) {
    f.str(playerKey);
}

void AllianceKickRequest::fields(Fields& f) {
    f.str(playerKey);
}

void AllianceJoinRequest::fields(Fields& f) {
    f.str(allianceKey);
}

void AllianceSendInviteRequest::fields(Fields& f) {
    f.str(playerKey);
}

// Sends the wanted state itself, so repeating the request doesn't reverse it.
void AllianceIgnoreInvitesRequest::fields(Fields& f) {
    f.flag(ignoreInvites);
}

void AllianceRequestPublicsRequest::fields(Fields& f) {
    f.str(faction);
}
