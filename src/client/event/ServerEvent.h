#pragma once
#include "base/Event.h"

// Events of the connection and the account. NOT_CONNECTED is never sent: it is only a value of CONNECTION_STATE.
class ServerEvent : public Event {
public:
    static constexpr const char* NOT_CONNECTED = "NotConnected";
    static constexpr const char* CONNECT_TO_PROXY = "ConnectToProxy";
    static constexpr const char* LOGIN_TO_ACCOUNT = "LoginToAccount";
    static constexpr const char* AUTHORIZED = "Authorized";
    static constexpr const char* NEED_CHARACTER_CREATE = "NeedCharacterCreate";
    static constexpr const char* FAILED_TO_CONNECT = "FailedToConnect";
    static constexpr const char* MAINTENANCE = "Maintenance";
    static constexpr const char* SUSPENSION = "Suspension";
    static constexpr const char* BANNED = "Banned";
    static constexpr const char* OPEN_PAYMENT = "OpenPayment";
    static constexpr const char* GUEST_RESTRICTION = "GuestRestriction";

    using Event::Event;

    bool refused = false;  // for FAILED_TO_CONNECT: the server refused the login, so trying again is useless
};
