/*
 * Builds two constant tables, one for each direction, whose entries pair the protocol and id
 * constants of a message class with a function that makes a new object of it.
 */
#include "service/server/MessageTable.h"

#include "service/server/incoming/ProxyResponses.h"
#include "service/server/outgoing/ProxyRequests.h"

namespace {

template <class T>
constexpr MessageEntry<IRequest> request() {
    // Without the cast the lambda would return a pointer to T, and would not convert to the
    // entry's function pointer.
    return {T::PROTOCOL, T::HEADER, [] { return std::shared_ptr<IRequest>(make<T>()); }};
}

// Some classes stand for more than one id.
template <class T>
constexpr MessageEntry<IResponse> response(int header = T::HEADER) {
    // The id goes into the entry only; the maker does not pass it to the object.
    return {T::PROTOCOL, header, [] { return std::shared_ptr<IResponse>(make<T>()); }};
}

constexpr MessageEntry<IRequest> OUTGOING[] = {
    request<TimeSyncRequest>(),
    request<ProxyConnectToBattleRequest>(),
    request<ProxyConnectToSectorRequest>(),
    request<ClientLoginRequest>(),
    request<ProxyReportCrashRequest>(),
    request<ProxyReportLoginDataRequest>(),
    request<ProxyTutorialStepCompletedMessage>(),
};

constexpr MessageEntry<IResponse> INCOMING[] = {
    response<ProxyBattleDisconnectedResponse>(),
    response<ProxySectorDisconnectedResponse>(),
    response<ProxyStarbaseDisconnectedResponse>(),
};

}  // namespace

std::span<const MessageEntry<IRequest>> outgoingMessages() {
    // The array is static, so the span never dangles.
    return OUTGOING;
}

std::span<const MessageEntry<IResponse>> incomingMessages() {
    return INCOMING;
}
