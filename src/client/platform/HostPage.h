#pragma once
#include <functional>
#include <string>

#include "base/Value.h"
#include "platform/Face.h"

// The page that the client runs in. The client calls the page's functions by name, and registers functions that the
// page may call. Only ExternalInterfaceAPI uses call().
class HostPage : public Face<HostPage> {
public:
    using Function = std::function<void(const Value::List& arguments)>;

    virtual ~HostPage() = default;
    virtual bool available() const = 0;
    // Whether players log in on the page. Otherwise logging out only ends the client.
    virtual bool hasLogin() const { return true; }
    virtual Value parameters() const = 0;  // by name, as texts; absent if the page has none
    // Calls a function of the page. Absent if the page has no answer.
    virtual Value call(const std::string& function, const Value::List& arguments = {}) = 0;
    virtual void addCallback(const std::string& name, Function function) = 0;
    // Opens an address in the player's browser, http and https only. False if that fails.
    virtual bool openLink(const std::string& url) = 0;
};

HostPage& hostPage();
