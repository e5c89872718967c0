#pragma once
#include <string>
#include <utility>
#include <vector>

#include "base/Socket.h"
#include "platform/Face.h"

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
