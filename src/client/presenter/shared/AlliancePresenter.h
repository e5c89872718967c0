/*
 * Sends the player's alliance actions to the server and connects views to the signals of the
 * alliance model. The request methods return no result and don't touch the model themselves, so a
 * view learns of changes through the listeners. Sending an invitation and fetching the mailbox go
 * through the social controller instead of a direct request.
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
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_allianceModel, _serverController, _socialController);
    }

    void allianceBaselineRequest(const std::string& allianceKey) override {
        /* This form of send() takes a pointer to a field and its value; the field's class tells
           which request is meant. The field must therefore be declared in the request class
           itself: for an inherited one, the pointer's type would name the base class. */
        _serverController->send(&AllianceRequestBaselineRequest::allianceKey, allianceKey);
    }
    void allianceRosterRequest(const std::string& allianceKey) override {
        _serverController->send(&AllianceRequestRosterRequest::allianceKey, allianceKey);
    }
    void alliancePublicAllianceRequest() override {
        /* Asks for alliances of the player's own faction, as it is at the time of the call. */
        _serverController->send(&AllianceRequestPublicsRequest::faction, currentUser().faction);
    }
    void allianceCreateRequest(const std::string& name, bool isPublic, const std::string& description) override {
        /* Three fields have to be set, so the request is filled by hand; the short form of send()
           sets just one. Name and description go out as given, without a test for length or
           content. */
        AllianceCreateAllianceRequest request;
        request.name = name;
        request.publicAlliance = isPublic;
        request.description = description;
        _serverController->send(request);
    }
    void allianceJoin(const std::string& allianceKey) override {
        _serverController->send(&AllianceJoinRequest::allianceKey, allianceKey);
    }
    void allianceLeave() override { _serverController->send(AllianceLeaveRequest()); }
    void allianceIgnoreInvites() override { _serverController->send(AllianceIgnoreInvitesRequest()); }

    void allianceSetMOTD(const std::string& motd) override {
        _serverController->send(&AllianceSetMOTDRequest::motd, motd);
    }
    void allianceSetDescription(const std::string& description) override {
        _serverController->send(&AllianceSetDescriptionRequest::description, description);
    }
    void allianceSetPublic(bool isPublic) override {
        _serverController->send(&AllianceSetPublicRequest::publicAlliance, isPublic);
    }
    /* Promotion, demotion and kick take the key of a player, whereas joining takes that of an
       alliance. Both are plain strings, so the compiler won't notice a mix-up. */
    void alliancePlayerPromote(const std::string& playerKey) override {
        _serverController->send(&AlliancePromoteRequest::playerKey, playerKey);
    }
    void alliancePlayerDemote(const std::string& playerKey) override {
        _serverController->send(&AllianceDemoteRequest::playerKey, playerKey);
    }
    void alliancePlayerKick(const std::string& playerKey) override {
        _serverController->send(&AllianceKickRequest::playerKey, playerKey);
    }
    void allianceSendInvite(const std::string& playerKey) override { _socialController->allianceSendInvite(playerKey); }

    /* Gives what the model holds now and asks the server for nothing; for later changes use
       addOnInvitedAlliancesUpdatedListener(). */
    const Invites& getAllianceInvites() const override { return _allianceModel->getAllianceInvites(); }
    void sendGetMailboxMessage() override { _socialController->mailGetMailbox(); }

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
    /* The sector presenter adds its listeners to the same signal, so a message reaches the views
       of both. */
    void addOnGenericAllianceMessageRecievedListener(
        const Listener<AllianceResponseEnum, const std::string&>& listener) override {
        _allianceModel->onGenericAllianceMessageRecieved.add(listener);
    }

private:
    AllianceModel* _allianceModel = nullptr;
    ServerController* _serverController = nullptr;
    SocialController* _socialController = nullptr;
};
