#pragma once
#include <string>

#include "Application.h"
#include "base/Clock.h"
#include "enum/server/ProtocolEnum.h"
#include "enum/server/RequestEnum.h"
#include "service/server/IRequest.h"
#include "service/server/Message.h"

template <int HEADER>
using ProxyRequest = Message<IRequest, ProtocolEnum::PROXY_CLIENT, HEADER>;

// Keeps the connection alive.
struct TimeSyncRequest : ProxyRequest<RequestEnum::PROXY_TIME_SYNC> {
    int time = int(Clock::now());
    void fields(Fields& f) override;
};

// An empty key leaves the battle.
struct ProxyConnectToBattleRequest : ProxyRequest<RequestEnum::PROXY_CONNECT_TO_BATTLE> {
    std::string key;
    void fields(Fields& f) override;
};

// An empty key leaves the sector.
struct ProxyConnectToSectorRequest : ProxyRequest<RequestEnum::PROXY_CONNECT_TO_SECTOR> {
    std::string key;
    void fields(Fields& f) override;
};

struct ClientLoginRequest : ProxyRequest<RequestEnum::PROXY_LOGIN> {
    std::string name, challengeToken;
    int clientVersion = 1;
    void fields(Fields& f) override;
};

struct ProxyReportCrashRequest : ProxyRequest<RequestEnum::PROXY_REPORT_CRASH> {
    std::string dataStr;  // cut off if it doesn't fit into a frame
    void fields(Fields& f) override;
};

struct ProxyReportLoginDataRequest : ProxyRequest<RequestEnum::PROXY_REPORT_LOGIN_DATA> {
    std::string dataStr;  // cut off if it doesn't fit into a frame
    void fields(Fields& f) override;
};

struct ProxyTutorialStepCompletedMessage : ProxyRequest<RequestEnum::PROXY_TUTORIAL_STEP_COMPLETED> {
    ProxyTutorialStepCompletedMessage();
    int stepId = 0;
    std::string pelgoNaid;
    Application::PlayPlatform network;
    void fields(Fields& f) override;
};
