/*
 * Turns what a screen wants of an alliance into server requests, and connects the screen to the
 * alliance model's signals. Most actions fill one field of a request through the private send()
 * and leave by the server controller, while invitations and the mailbox go through the social
 * controller. No request method returns a result: news comes through the model's signals, so
 * listeners belong in place before the first request.
 */
#pragma once
#include "controller/ServerController.h"
#include "controller/SocialController.h"
#include "model/alliance/AllianceModel.h"
#include "model/player/CurrentUser.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IAlliancePresenter.h"
#include "service/server/outgoing/AllianceRequests.h"

class AlliancePresenter : public CastovarPresenter<IAlliancePresenter> {
public:
    /* The base class is set up first, then the three pointers below. Until this has run they are
       null, and no other method here may be called. */
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_allianceModel, _serverController, _socialController);
    }

    void allianceBaselineRequest(const std::string& allianceKey) override {
        send<AllianceRequestBaselineRequest>(&AllianceRequestBaselineRequest::allianceKey, allianceKey);
    }
    void allianceRosterRequest(const std::string& allianceKey) override {
        send<AllianceRequestRosterRequest>(&AllianceRequestRosterRequest::allianceKey, allianceKey);
    }
    /* The faction is read from the current user at the time of the call, so the screen has no say
       in it. */
    void alliancePublicAllianceRequest() override {
        send<AllianceRequestPublicsRequest>(&AllianceRequestPublicsRequest::faction, currentUser().faction);
    }
    /* Built by hand because send() sets a single field and this request needs three. Name and
       description go out as given, even when empty. */
    void allianceCreateRequest(const std::string& name, bool isPublic, const std::string& description) override {
        AllianceCreateAllianceRequest request;
        request.name = name;
        request.publicAlliance = isPublic;
        request.description = description;
        _serverController->send(request);
    }
    void allianceJoin(const std::string& allianceKey) override {
        send<AllianceJoinRequest>(&AllianceJoinRequest::allianceKey, allianceKey);
    }
    void allianceLeave() override { _serverController->send(AllianceLeaveRequest()); }

    void allianceSetMOTD(const std::string& motd) override {
        send<AllianceSetMOTDRequest>(&AllianceSetMOTDRequest::motd, motd);
    }
    void allianceSetDescription(const std::string& description) override {
        send<AllianceSetDescriptionRequest>(&AllianceSetDescriptionRequest::description, description);
    }
    void allianceSetPublic(bool isPublic) override {
        send<AllianceSetPublicRequest>(&AllianceSetPublicRequest::publicAlliance, isPublic);
    }
    void alliancePlayerPromote(const std::string& playerKey) override {
        send<AlliancePromoteRequest>(&AlliancePromoteRequest::playerKey, playerKey);
    }
    void alliancePlayerDemote(const std::string& playerKey) override {
        send<AllianceDemoteRequest>(&AllianceDemoteRequest::playerKey, playerKey);
    }
    void alliancePlayerKick(const std::string& playerKey) override {
        send<AllianceKickRequest>(&AllianceKickRequest::playerKey, playerKey);
    }
    void allianceSendInvite(const std::string& playerKey) override { _socialController->allianceSendInvite(playerKey); }

    const Invites& getAllianceInvites() const override { return _allianceModel->getAllianceInvites(); }
    void sendGetMailboxMessage() override { _socialController->mailGetMailbox(); }

    /* Here and in the methods below, the listener goes straight into a signal of the model, so an
       update reaches it without passing through this class. */
    void addOnAllianceUpdatedListener(const Listener<const std::string&, AllianceVO&>& listener) override {
        _allianceModel->onAllianceUpdated.add(listener);
    }
    void addOnAllianceMembersUpdatedListener(const Listener<const std::string&, const Members&>& listener) override {
        _allianceModel->onAllianceMembersUpdated.add(listener);
    }
    void addOnOpenAlliancesUpdatedListener(const Listener<const Alliances&>& listener) override {
        _allianceModel->onOpenAlliancesUpdated.add(listener);
    }
    void addOnInvitedAlliancesUpdatedListener(const Listener<const Invites&>& listener) override {
        _allianceModel->onInvitedAlliancesUpdated.add(listener);
    }
    void addOnGenericAllianceMessageRecievedListener(const Listener<int, const std::string&>& listener) override {
        _allianceModel->onGenericAllianceMessageRecieved.add(listener);
    }

private:
    /* The caller names Request, and T is deduced from both arguments, which must agree exactly: a
       std::string field takes a std::string, not a bare literal. For allianceJoin() with the key
       "abc", a fresh AllianceJoinRequest gets allianceKey "abc" and is sent, its other fields as
       constructed. */
    template <class Request, class T>
    void send(T Request::*field, const T& value) {
        Request request;
        request.*field = value;
        _serverController->send(request);
    }

    AllianceModel* _allianceModel = nullptr;
    ServerController* _serverController = nullptr;
    SocialController* _socialController = nullptr;
};
