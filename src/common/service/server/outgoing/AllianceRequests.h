/*
 * Defines the requests that a client sends about alliances. Each is a struct on top of
 * AllianceRequest, which fixes the protocol and takes the request's number as a template argument.
 * The sender fills in the members, and fields then passes them on. A request without contents
 * needs no members and no fields of its own.
 */
#pragma once
#include <string>

#include "enum/server/ProtocolEnum.h"
#include "enum/server/RequestEnum.h"
#include "service/server/IRequest.h"
#include "service/server/Message.h"

// Binds the protocol once, so that a request only states its own number. The number is part of the
// type, so it is fixed at compile time.
template <int HEADER>
using AllianceRequest = Message<IRequest, ProtocolEnum::ALLIANCE_CLIENT, HEADER>;

struct AllianceRequestBaselineRequest : AllianceRequest<RequestEnum::ALLIANCE_REQUEST_BASELINE> {
    std::string allianceKey;

    void fields(Fields& f) override;
};

struct AllianceRequestRosterRequest : AllianceRequest<RequestEnum::ALLIANCE_REQUEST_ROSTER> {
    std::string allianceKey;

    void fields(Fields& f) override;
};

// Has no key for the alliance, since the sender only supplies its name, visibility and
// description.
struct AllianceCreateAllianceRequest : AllianceRequest<RequestEnum::ALLIANCE_CREATE_ALLIANCE> {
    std::string name;
    bool publicAlliance = false;
    std::string description;

    void fields(Fields& f) override;
};

// Requests that change an alliance contain no key: they apply to the sender's own.
struct AllianceSetMOTDRequest : AllianceRequest<RequestEnum::ALLIANCE_SET_MOTD> {
    std::string motd;

    void fields(Fields& f) override;
};

struct AllianceSetDescriptionRequest : AllianceRequest<RequestEnum::ALLIANCE_SET_DESCRIPTION> {
    std::string description;

    void fields(Fields& f) override;
};

struct AllianceSetPublicRequest : AllianceRequest<RequestEnum::ALLIANCE_SET_PUBLIC> {
    bool publicAlliance = false;

    void fields(Fields& f) override;
};

// Only says who is promoted. The new rank isn't part of the request, nor is it in the one for
// demoting.
struct AlliancePromoteRequest : AllianceRequest<RequestEnum::ALLIANCE_PROMOTE> {
    std::string playerKey;

    void fields(Fields& f) override;
};

struct AllianceDemoteRequest : AllianceRequest<RequestEnum::ALLIANCE_DEMOTE> {
    std::string playerKey;

    void fields(Fields& f) override;
};

struct AllianceKickRequest : AllianceRequest<RequestEnum::ALLIANCE_KICK> {
    std::string playerKey;

    void fields(Fields& f) override;
};

// Has no contents: the request's number says everything, so fields isn't overridden.
struct AllianceLeaveRequest : AllianceRequest<RequestEnum::ALLIANCE_LEAVE_ALLIANCE> {};

// Needs a key, unlike the requests that change the sender's own alliance.
struct AllianceJoinRequest : AllianceRequest<RequestEnum::ALLIANCE_JOIN_ALLIANCE> {
    std::string allianceKey;

    void fields(Fields& f) override;
};

struct AllianceSendInviteRequest : AllianceRequest<RequestEnum::ALLIANCE_SEND_INVITE> {
    std::string playerKey;

    void fields(Fields& f) override;
};

// One request covers both directions: true to ignore invitations, false to receive them again.
struct AllianceIgnoreInvitesRequest : AllianceRequest<RequestEnum::ALLIANCE_IGNORE_INVITES> {
    bool ignoreInvites = false;

    void fields(Fields& f) override;
};

struct AllianceRequestPublicsRequest : AllianceRequest<RequestEnum::ALLIANCE_REQUEST_PUBLICS> {
    std::string faction;

    void fields(Fields& f) override;
};
