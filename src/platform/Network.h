#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "base/Signal.h"
#include "platform/Face.h"

// A TCP connection. Its signals are sent in later turns of the Loop, never within a call. A socket that nobody holds
// any more is closed without a signal.
class Socket : public Object {
public:
    virtual bool connected() const = 0;
    virtual void send(std::vector<std::uint8_t> bytes) = 0;
    virtual void close() = 0;  // sends no signal

    Signal<> onConnect;
    Signal<const std::vector<std::uint8_t>&> onData;
    Signal<> onClose;                    // the other side has closed the connection; sent after its last data
    Signal<const std::string&> onError;  // the reason why the connection broke or couldn't be opened
};

// A request under way, or a file being read. It continues even if nobody holds it, as long as the client runs.
class Transfer : public Object {
public:
    virtual void cancel() = 0;  // sends no signal

    int status = 0;     // of HTTP; 0 for files, and if no server has answered
    double loaded = 0;  // bytes
    double total = 0;   // bytes; 0 while unknown
    std::string body;   // filled at the end, also if the answer is an error

    Signal<> onStatus;  // of HTTP only; sent before the other signals
    Signal<> onProgress;
    Signal<> onComplete;
    Signal<const std::string&> onError;  // also for a status of 400 or more
};

struct HttpRequest {
    std::string url;    // without a scheme, it is relative to Network::folder
    bool post = false;  // else GET
    std::vector<std::pair<std::string, std::string>> fields = {};  // the query of a GET, the form of a POST
    std::string body = {};                                         // of a POST without fields
};

// Opens connections, and loads files from the client's folder or from servers:
//     network().load({.url = "https://…/login/guest", .post = true, .fields = {{"language", "en"}}});
class Network : public Face<Network> {
public:
    virtual ~Network() = default;
    virtual std::shared_ptr<Socket> connect(const std::string& host, int port) = 0;
    virtual std::shared_ptr<Transfer> load(HttpRequest request) = 0;

    // Folder or URL to which addresses without a scheme are relative. Files outside the folder are never read.
    std::string folder = ".";

    // The player's language, such as "de". HTTP requests pass it on to servers, as browsers do.
    std::string language;
};

Network& network();
