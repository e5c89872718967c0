#pragma once
#include <functional>
#include <string>

#include "base/Value.h"
#include "platform/Face.h"

// The page that the client runs in: its functions by name, which ExternalInterfaceAPI alone calls, and the functions
// that it may call.
class HostPage : public Face<HostPage> {
public:
    using Function = std::function<void(const Value::List& arguments)>;

    virtual ~HostPage() = default;
    virtual bool available() const = 0;
    virtual Value parameters() const = 0;  // name to text; absent when the page gives none at all
    // Absent when the page has no answer.
    virtual Value call(const std::string& function, const Value::List& arguments = {}) = 0;
    virtual void addCallback(const std::string& name, Function function) = 0;
    // Shows an address in the user's browser: http and https only. False when it is refused.
    virtual bool openLink(const std::string& url) = 0;
};

HostPage& hostPage();
