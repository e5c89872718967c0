/*
 * Loads files and HTTP resources, and opens TCP connections. load() sends an address with a scheme
 * to an HTTP transfer and takes others relative to `folder`, which may be a URL itself. Local
 * files are read by a worker thread in readFile(); its result then goes to FileTransfer::finish(),
 * which sends the signals.
 */
#include "platform/Network.h"

#include <filesystem>
#include <fstream>

#include "base/Loop.h"
#include "base/TcpSocket.h"
#include "platform/HttpTransfer.h"

namespace {

bool hasScheme(std::string_view url) {
    std::size_t end = url.find("://");
    return end != std::string_view::npos && url.find_first_of("/?\\") > end;
}

struct FileContent {
    std::string bytes;
    std::string error;
};

// Reads a file of the folder. Addresses come from outside, so those that lead out of the folder are refused.
FileContent readFile(const std::string& folder, std::string url) {
    url = url.substr(0, url.find('?'));
    for (char& c : url)
        if (c == '\\') c = '/';
    // Drops leading slashes and resolves the dots: "a/../b" becomes "b", while "a/../../b" becomes
    // "../b" and is refused below.
    std::filesystem::path inside = std::filesystem::path(url).relative_path().lexically_normal();
    if (!inside.empty() && *inside.begin() == "..") return {"", "Not in the client's folder"};
    std::filesystem::path path = folder / inside;
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) return {"", "There is no such file"};
    std::ifstream file(path, std::ios::binary);
    FileContent content;
    content.bytes.resize(std::filesystem::file_size(path, error));
    file.read(content.bytes.data(), std::streamsize(content.bytes.size()));
    // A read that ends early fails as a whole, so no partial content is passed on.
    if (!file) return {"", "The file can't be read"};
    return content;
}

class FileTransfer : public Transfer {
public:
    void start(const std::string& folder, const std::string& url) {
        // The second function holds the transfer until the file is read.
        Loop::work([folder, url] { return readFile(folder, url); },
                   [self = shared(*this)](FileContent content) { self->finish(std::move(content)); });
    }
    void cancel() override { _cancelled = true; }

private:
    void finish(FileContent content) {
        if (_cancelled) return;
        if (!content.error.empty()) return onError.dispatch(content.error);
        body = std::move(content.bytes);
        loaded = total = double(body.size());
        onProgress.dispatch();
        // A handler of onProgress may have cancelled the transfer.
        if (!_cancelled) onComplete.dispatch();
    }

    bool _cancelled = false;
};

class RealNetwork : public Network {
public:
    std::shared_ptr<Socket> connect(const std::string& host, int port) override { return openTcpSocket(host, port); }

    std::shared_ptr<Transfer> load(HttpRequest request) override {
        if (!hasScheme(request.url) && hasScheme(folder)) request.url = folder + "/" + request.url;
        if (hasScheme(request.url)) return startHttpTransfer(std::move(request));
        auto transfer = make<FileTransfer>();
        transfer->start(folder, request.url);
        return transfer;
    }
};

}  // namespace

Network& network() {
    // A network that is already current goes first; the real one is made when it is first needed.
    if (Network::current()) return *Network::current();
    static RealNetwork real;
    return real;
}
