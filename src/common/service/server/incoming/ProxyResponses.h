/*
 * Defines the proxy protocol's messages, none of which stores any content: the type that arrives
 * is the whole information.
 */
#pragma once
#include "enum/server/ProtocolEnum.h"
#include "enum/server/ResponseEnum.h"
#include "service/server/IResponse.h"
#include "service/server/Message.h"

template <int HEADER>
using ProxyResponse = Message<IResponse, ProtocolEnum::PROXY_CLIENT, HEADER>;

// The answer to the keep-alive message. The client ignores its content.
struct TimeSyncResponse : ProxyResponse<ResponseEnum::PROXY_TIME_SYNC> {
    void fields(Fields& f) override;
};

// This and the next two messages differ only in their header, which tells the connection that was
// lost: battle, sector or starbase.
struct ProxyBattleDisconnectedResponse : ProxyResponse<ResponseEnum::PROXY_BATTLE_DISCONNECTED> {
    void fields(Fields& f) override;
};

struct ProxySectorDisconnectedResponse : ProxyResponse<ResponseEnum::PROXY_SECTOR_DISCONNECTED> {
    void fields(Fields& f) override;
};

struct ProxyStarbaseDisconnectedResponse : ProxyResponse<ResponseEnum::PROXY_STARBASE_DISCONNECTED> {
    void fields(Fields& f) override;
};
