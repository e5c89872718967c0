/*
 * Serves network tests from a loopback socket. The constructor starts a thread that accepts a
 * connection, hands it to the callback and closes it before taking the next one. The destructor
 * waits for that thread, so a callback that never returns would block it.
 */
#include "tests/platform/TestServer.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

std::string TestServer::Peer::read(std::size_t count) {
    std::string bytes(count, '\0');
    std::size_t have = 0;
    // recv() may deliver less than was asked for, so it is repeated until the count is reached,
    // the client closes or an error occurs.
    while (have < count) {
        ssize_t more = ::recv(_file, bytes.data() + have, count - have, 0);
        if (more <= 0) break;
        have += std::size_t(more);
    }
    bytes.resize(have);
    return bytes;
}

std::string TestServer::Peer::readRequest() {
    std::string request;
    // Single bytes are read so that nothing of the body is consumed before its length is known.
    while (!request.ends_with("\r\n\r\n")) {
        std::string next = read(1);
        if (next.empty()) return request;
        request += next;
    }
    const std::string length = "Content-Length: ";
    std::size_t at = request.find(length);
    if (at != std::string::npos) request += read(std::stoul(request.substr(at + length.size())));
    return request;
}

void TestServer::Peer::write(std::string bytes) {
    ::send(_file, bytes.data(), bytes.size(), MSG_NOSIGNAL);
}

TestServer::TestServer(std::function<void(Peer&)> serve) : _listener(::socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    // The port is still 0, so the system picks a free one, which getsockname() then reports.
    socklen_t size = sizeof address;
    ::bind(_listener, reinterpret_cast<sockaddr*>(&address), size);
    ::listen(_listener, 10);
    ::getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    _address = "http://127.0.0.1:" + std::to_string(port);
    _thread = std::thread([listener = _listener, serve = std::move(serve)] {
        for (;;) {
            int file = ::accept(listener, nullptr, nullptr);
            if (file < 0) return;
            Peer peer(file);
            serve(peer);
            ::close(file);
        }
    });
}

TestServer::~TestServer() {
    ::shutdown(_listener, SHUT_RDWR);
    // The shutdown makes accept() fail, which ends the loop. Closing comes after the join, so that
    // the thread can't meet a descriptor number that has been reused.
    _thread.join();
    ::close(_listener);
}

std::string answer(const std::string& status, const std::string& body) {
    return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) +
           "\r\nConnection: close\r\n\r\n" + body;
}
