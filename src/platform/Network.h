#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "base/Signal.h"
#include "platform/Face.h"

// A TCP connection. What happens to it is told in later turns of the Loop, never inside a call. It ends without a word
// when nobody holds it any more.
class Socket : public Object {
public:
    virtual bool connected() const = 0;
    virtual void send(std::vector<std::uint8_t> bytes) = 0;
    virtual void close() = 0;  // tells nobody

    Signal<> onConnect;
    Signal<const std::vector<std::uint8_t>&> onData;
    Signal<> onClose;                    // by the other side, after its last data
    Signal<const std::string&> onError;  // why it is over, or never began
};

// A request under way, or a file being read. It goes on when nobody holds it, as long as the client runs.
class Transfer : public Object {
public:
    virtual void cancel() = 0;  // tells nobody

    int status = 0;     // of HTTP; 0 for files, and when no server has answered
    double loaded = 0;  // bytes
    double total = 0;   // 0 while it is not known
    std::string body;   // there at the end, also when the answer is an error

    Signal<> onStatus;  // of HTTP, before any of the others
    Signal<> onProgress;
    Signal<> onComplete;
    Signal<const std::string&> onError;  // a status of 400 or more is one
};

struct HttpRequest {
    std::string url;    // without a scheme: a file of the client's own folder, see Network::folder
    bool post = false;  // else GET
    std::vector<std::pair<std::string, std::string>> fields = {};  // the query of a GET, the form of a POST
    std::string body = {};                                         // of a POST without fields
};

// network().load({.url = "https://…/login/guest", .post = true, .fields = {{"language", "en"}}});
class Network : public Face<Network> {
public:
    virtual ~Network() = default;
    virtual std::shared_ptr<Socket> connect(const std::string& host, int port) = 0;
    virtual std::shared_ptr<Transfer> load(HttpRequest request) = 0;

    // Where addresses without a scheme begin: a folder, or an address itself. Nothing outside of a folder is read.
    std::string folder = ".";

    // In which the player wants to be answered: "de". Servers hear of it as browsers tell it.
    std::string language;
};

Network& network();
