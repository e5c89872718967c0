/*
 * Runs TCP connections on one network thread for objects that live on the client's thread.
 * TcpSocket and TcpDoor post their work to that thread, where Connection and Entrance carry it out
 * and answer through tellOwner. Each pair is linked by a raw owner pointer, which only the
 * client's thread may use and which the owner clears when it closes or goes. An outgoing
 * connection passes through open, connect and connected; after that, reading alternates between
 * the two threads, while sends queue up in the connection.
 */
#include "base/TcpSocket.h"

#include <asio/connect.hpp>
#include <asio/executor_work_guard.hpp>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>
#include <asio/use_future.hpp>
#include <asio/write.hpp>
#include <deque>
#include <thread>

#include "base/Error.h"
#include "base/Log.h"
#include "base/TellOwner.h"

namespace {

using asio::ip::tcp;
using Bytes = std::vector<std::uint8_t>;

const Logger theLog("Network");
constexpr int PORT_TAKEN = 8001;
constexpr std::size_t READ_SIZE = 64 * 1024;
constexpr std::size_t MOST_UNSENT = 4 << 20;  // bytes: a peer that never reads would fill the memory
// Covers the name lookup and the connecting together, as the timer starts before both.
constexpr auto LONGEST_CONNECT = std::chrono::seconds(20);
constexpr auto PAUSE = std::chrono::milliseconds(200);

// One thread serves all sockets.
class Service {
public:
    ~Service() {
        asio::post(context, [this] { context.stop(); });  // runs after all sends that were posted before
        _thread.join();
    }
    static asio::io_context& get() {
        static Service service;
        return service.context;
    }
    asio::io_context& context = *new asio::io_context(1);  // never destroyed: that would wait for pending name lookups

private:
    // Without this, run() would return as soon as no operation is pending, and later posts would
    // not be run.
    asio::executor_work_guard<asio::io_context::executor_type> _work{context.get_executor()};
    std::thread _thread{[this] { context.run(); }};
};

class TcpSocket;

// A connection on the network thread. It lives until its last operation has ended, and may outlive its owner.
struct Connection : std::enable_shared_from_this<Connection> {
    explicit Connection(tcp::socket socket = tcp::socket(Service::get())) : socket(std::move(socket)) {}

    TcpSocket* owner = nullptr;  // only for the client's thread; null once the socket is closed

    void open(const std::string& host, int port);
    void connected();
    void read();
    void send(Bytes bytes);
    void close();

private:
    using Addresses = tcp::resolver::results_type;
    void connect(const Addresses& addresses);
    void write();
    void written();
    void fail(const asio::error_code& error);

    tcp::socket socket;
    tcp::resolver resolver{Service::get()};
    asio::steady_timer timer{Service::get()};
    std::deque<Bytes> waiting;  // data to be sent
    std::size_t unsent = 0;     // number of bytes in `waiting`
    bool closed = false;
};

class TcpSocket : public Socket {
public:
    explicit TcpSocket(std::shared_ptr<Connection> connection) : _connection(std::move(connection)) {
        _connection->owner = this;
    }
    ~TcpSocket() override { close(); }

    bool connected() const override { return _connected; }
    void send(Bytes bytes) override {
        // Bytes sent before onOpen or after close() are dropped without a signal.
        if (!_connected) return;
        asio::post(Service::get(), [connection = _connection, bytes = std::move(bytes)]() mutable {
            connection->send(std::move(bytes));
        });
    }
    void close() override {
        _connected = false;
        // A second call, such as the destructor's after onEnd, finds no owner and posts nothing.
        if (!_connection->owner) return;
        _connection->owner = nullptr;
        asio::post(Service::get(), [connection = _connection] { connection->close(); });
    }

    void onOpen() {
        _connected = true;
        onConnect.dispatch();
    }
    void onRead(const Bytes& bytes) {
        onData.dispatch(bytes);
        // The next read is asked for only now, so a slow client holds back the sender instead of
        // piling up buffers.
        asio::post(Service::get(), [connection = _connection] { connection->read(); });
    }
    void onEnd(const std::string& error) {
        // Must be read before close() clears _connected. An empty text stands for the orderly end
        // of the stream; any other text, or an end before connecting, goes to onError.
        bool byPeer = _connected && error.empty();
        close();
        byPeer ? onClose.dispatch() : onError.dispatch(error);
    }

private:
    std::shared_ptr<Connection> _connection;
    bool _connected = false;
};

void Connection::open(const std::string& host, int port) {
    if (closed) return;
    auto self = shared_from_this();
    timer.expires_after(LONGEST_CONNECT);
    timer.async_wait([self](const asio::error_code& error) {
        if (!error) self->fail(asio::error::timed_out);
    });
    resolver.async_resolve(host, std::to_string(port), [self](const asio::error_code& error, const Addresses& found) {
        error ? self->fail(error) : self->connect(found);
    });
}

void Connection::connect(const Addresses& addresses) {
    // The lookup may have finished just before close() ran, and connecting would open the socket
    // again.
    if (closed) return;
    asio::async_connect(socket, addresses,
                        [self = shared_from_this()](const asio::error_code& error, const tcp::endpoint&) {
                            error ? self->fail(error) : self->connected();
                        });
}

// Accepted sockets start here too. Their timer was never set, so cancelling it does nothing.
void Connection::connected() {
    if (closed) return;
    timer.cancel();
    asio::error_code ignored;  // the connection works without these options, too
    socket.set_option(tcp::no_delay(true), ignored);
    socket.set_option(asio::socket_base::keep_alive(true), ignored);
    tellOwner(shared_from_this(), [](TcpSocket& owner) { owner.onOpen(); });
    read();
}

void Connection::read() {
    if (closed) return;
    // The read handler and the message to the owner share this buffer, which therefore lives until
    // onRead has run.
    auto buffer = std::make_shared<Bytes>(READ_SIZE);
    socket.async_read_some(asio::buffer(*buffer),
                           [self = shared_from_this(), buffer](const asio::error_code& error, std::size_t count) {
                               if (error) return self->fail(error);
                               buffer->resize(count);
                               tellOwner(self, [buffer](TcpSocket& owner) { owner.onRead(*buffer); });
                           });
}

void Connection::send(Bytes bytes) {
    if (closed) return;
    unsent += bytes.size();
    // The new block counts as well: 3 MiB waiting and 2 MiB more end the connection, and the block
    // isn't queued.
    if (unsent > MOST_UNSENT) return fail(asio::error::no_buffer_space);
    waiting.push_back(std::move(bytes));
    // With more than one block a write is already running, and written() goes on with the next.
    // Two writes at once could mix their bytes.
    if (waiting.size() == 1) write();
}

void Connection::write() {
    // The buffer only refers to the front block, which must stay until written() removes it.
    // Appending to a deque doesn't move its elements.
    asio::async_write(socket, asio::buffer(waiting.front()),
                      [self = shared_from_this()](const asio::error_code& error, std::size_t) {
                          if (error) return;  // received data may still be unread; after it, reading fails as well
                          self->written();
                      });
}

void Connection::written() {
    unsent -= waiting.front().size();
    waiting.pop_front();
    if (!waiting.empty()) write();
}

void Connection::close() {
    closed = true;
    timer.cancel();
    resolver.cancel();
    asio::error_code ignored;  // the socket may never have been open
    socket.close(ignored);
}

void Connection::fail(const asio::error_code& error) {
    if (closed) return;
    // Sets the closed flag, so only the first failure reaches the owner.
    close();
    std::string text = error == asio::error::eof ? "" : error.message();
    tellOwner(shared_from_this(), [text](TcpSocket& owner) { owner.onEnd(text); });
}

class TcpDoor;

struct Entrance : std::enable_shared_from_this<Entrance> {
    explicit Entrance(int port)
        : acceptor(Service::get(), {asio::ip::address_v4::loopback(), asio::ip::port_type(port)}) {}

    TcpDoor* owner = nullptr;  // only for the client's thread; null once the door is gone

    void wait();
    void admit(const asio::error_code& error, tcp::socket visitor);

    tcp::acceptor acceptor;
    asio::steady_timer timer{Service::get()};
};

class TcpDoor : public Door {
public:
    explicit TcpDoor(int wanted) : _entrance(std::make_shared<Entrance>(wanted)) {
        // For a wanted port of 0 the system has chosen one, which is read back here.
        port = _entrance->acceptor.local_endpoint().port();
        _entrance->owner = this;
        next();
    }
    // Waits until the port is free again.
    ~TcpDoor() override {
        _entrance->owner = nullptr;
        // Waiting for the future also keeps this object alive until the posted function has used
        // it.
        asio::post(Service::get(), asio::use_future([this] { _entrance->acceptor.close(); })).get();
    }

    void welcome(std::shared_ptr<Connection> connection) {
        // Listeners get the socket before connected() is posted, so they can't miss its signals.
        // If none keeps it, its destructor posts close() first, and connected() then returns at
        // once.
        onVisitor.dispatch(make<TcpSocket>(connection));
        asio::post(Service::get(), [connection] { connection->connected(); });
        next();
    }

private:
    void next() {
        asio::post(Service::get(), [entrance = _entrance] { entrance->wait(); });
    }

    std::shared_ptr<Entrance> _entrance;
};

void Entrance::wait() {
    acceptor.async_accept([self = shared_from_this()](const asio::error_code& error, tcp::socket visitor) {
        self->admit(error, std::move(visitor));
    });
}

void Entrance::admit(const asio::error_code& error, tcp::socket visitor) {
    // Closing the acceptor ends the pending accept with an error, and the accepting stops here.
    if (!acceptor.is_open()) return;
    if (!error) {
        auto connection = std::make_shared<Connection>(std::move(visitor));
        return tellOwner(shared_from_this(), [connection](TcpDoor& owner) { owner.welcome(connection); });
    }
    theLog.error("Nobody can be let in just now: {}", error.message());
    // An error such as a lack of file descriptors may last, and accepting again at once would keep
    // the thread busy.
    timer.expires_after(PAUSE);
    timer.async_wait([self = shared_from_this()](const asio::error_code&) { self->wait(); });
}

}  // namespace

std::shared_ptr<Socket> openTcpSocket(const std::string& host, int port) {
    auto connection = std::make_shared<Connection>();
    auto socket = make<TcpSocket>(connection);
    // Posted last, when the owner is already set. Failures to connect arrive through onError, not
    // as exceptions.
    asio::post(Service::get(), [connection, host, port] { connection->open(host, port); });
    return socket;
}

std::shared_ptr<Door> openTcpDoor(int wanted) {
    try {
        return make<TcpDoor>(wanted);
    } catch (const std::system_error& error) {
        throw Error(PORT_TAKEN, "Port " + std::to_string(wanted) + " can't be used: " + error.code().message());
    }
}
