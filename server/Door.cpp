/*
 * Listens on a TCP port of the loopback address and hands out connections as sockets through
 * onVisitor. A separate thread waits for them and only posts their descriptors to the Loop, where
 * the signal is dispatched. The destructor ends that thread by shutting the listening socket down.
 */
#include "server/Door.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "base/Error.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "platform/TcpSocket.h"

namespace {

const Logger theLog("Door");
constexpr int PORT_TAKEN = 8001;

// Runs on a thread of its own until the door is closed.
void accept(int file, const std::function<void(int)>& arrive) {
    constexpr auto PAUSE = std::chrono::milliseconds(200);
    for (;;) {
        int visitor = ::accept4(file, nullptr, nullptr, SOCK_CLOEXEC);
        if (visitor >= 0) {
            Loop::post([arrive, visitor] { arrive(visitor); });
        } else if (errno == EINVAL || errno == EBADF) {
            // The shutdown in the destructor makes accept4 fail with EINVAL, which ends the
            // thread.
            return;
        } else if (errno != EINTR && errno != ECONNABORTED) {
            theLog.error("Nobody can be let in just now: {}", std::strerror(errno));
            // Lasting errors, such as too many open files, would otherwise make this loop spin.
            std::this_thread::sleep_for(PAUSE);
        }
    }
}

}  // namespace

Door::Door(int wanted) : _file(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    constexpr int WAITING = 64;
    int yes = 1;  // the port of a server that has just ended is free
    ::setsockopt(_file, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(std::uint16_t(wanted));
    socklen_t size = sizeof address;
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    if (::bind(_file, plain, size) != 0 || ::listen(_file, WAITING) != 0) {
        // Read before close, which may change errno.
        std::string why = std::strerror(errno);
        ::close(_file);
        throw Error(PORT_TAKEN, "Port " + std::to_string(wanted) + " can't be used: " + why);
    }
    ::getsockname(_file, plain, &size);
    // For port 0 the system has chosen one, so the real number is read back.
    port = ntohs(address.sin_port);
    std::function<void(int)> arrive =
        whileAlive(this, [this](int visitor) { onVisitor.dispatch(takeTcpSocket(visitor)); });
    _thread = std::thread([file = _file, arrive] { accept(file, arrive); });
}

Door::~Door() {
    ::shutdown(_file, SHUT_RDWR);
    // Joined before close, so that the thread can't use a descriptor number that has been given to
    // another file.
    _thread.join();
    ::close(_file);
}
