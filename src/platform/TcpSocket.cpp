/*
 * Runs TCP connections for the client's thread by splitting each in two. TcpSocket belongs to the
 * client's thread and posts its requests to the one service thread, where Connection does the
 * work. Results come back through tellOwner, which drops them once the owner is cleared. A
 * connection is opened or taken over, reports that it is connected, then reads piece by piece
 * until it fails or is closed. Handlers hold the Connection by shared pointer, so it outlives its
 * TcpSocket while operations are pending.
 */
#include "platform/TcpSocket.h"

#include <asio/connect.hpp>
#include <asio/executor_work_guard.hpp>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>
#include <asio/write.hpp>
#include <deque>
#include <thread>

#include "platform/TellOwner.h"

namespace {

using asio::ip::tcp;
using Bytes = std::vector<std::uint8_t>;

constexpr std::size_t READ_SIZE = 64 * 1024;
constexpr auto LONGEST_CONNECT = std::chrono::seconds(20);

// One thread serves all sockets.
class Service {
public:
    ~Service() {
        context.stop();
        _thread.join();
    }
    static asio::io_context& get() {
        static Service service;
        return service.context;
    }
    asio::io_context context{1};

private:
    // Without this guard run() would return as soon as no operation is pending. The thread is
    // declared last because members are built in that order, and it uses the context at once.
    asio::executor_work_guard<asio::io_context::executor_type> _work{context.get_executor()};
    std::thread _thread{[this] { context.run(); }};
};

class TcpSocket;

// What the socket's thread works on. It lives until its last operation has ended, its owner perhaps not as long.
struct Connection : std::enable_shared_from_this<Connection> {
    Connection() : socket(Service::get()), resolver(Service::get()), timer(Service::get()) {}

    // Set, cleared and tested there only, so it needs no lock.
    TcpSocket* owner = nullptr;  // for the client's thread alone

    void open(const std::string& host, int port);
    void take(int handle);
    void read();
    void send(Bytes bytes);
    void close();

private:
    void write();
    void connected();
    void fail(const asio::error_code& error);

    tcp::socket socket;
    tcp::resolver resolver;
    asio::steady_timer timer;
    // The front one is being written and must stay in place until that ends; pushing behind it
    // doesn't move it.
    std::deque<Bytes> waiting;  // to be sent
    bool closed = false;
};

class TcpSocket : public Socket {
public:
    TcpSocket(const std::string& host, int port) : TcpSocket() {
        asio::post(Service::get(), [connection = _connection, host, port] { connection->open(host, port); });
    }
    explicit TcpSocket(int handle) : TcpSocket() {
        asio::post(Service::get(), [connection = _connection, handle] { connection->take(handle); });
    }
    ~TcpSocket() override { close(); }

    bool connected() const override { return _connected; }
    void send(Bytes bytes) override {
        if (!_connected) return;
        asio::post(Service::get(), [connection = _connection, bytes = std::move(bytes)]() mutable {
            connection->send(std::move(bytes));
        });
    }
    // Tells no listener. The owner is cleared here at once, so results already on their way are
    // dropped, and a second call does nothing.
    void close() override {
        _connected = false;
        if (!_connection->owner) return;
        _connection->owner = nullptr;
        asio::post(Service::get(), [connection = _connection] { connection->close(); });
    }

    void onOpen() {
        _connected = true;
        onConnect.dispatch();
    }
    // The next read is asked for only after the listeners are done, which holds back a fast
    // sender: 150000 bytes take at least three rounds of 65536. If a listener closes the socket,
    // that close is posted first and the read then does nothing.
    void onRead(const Bytes& bytes) {
        onData.dispatch(bytes);
        asio::post(Service::get(), [connection = _connection] { connection->read(); });
    }
    void onEnd(const std::string& error) {
        // Must be taken before close() resets _connected. An empty error on an open connection is
        // the peer's regular end and gives onClose; a timeout while connecting gives onError with
        // its message.
        bool byPeer = _connected && error.empty();
        close();
        byPeer ? onClose.dispatch() : onError.dispatch(error);
    }

private:
    TcpSocket() : _connection(std::make_shared<Connection>()) { _connection->owner = this; }

    std::shared_ptr<Connection> _connection;
    bool _connected = false;
};

void Connection::open(const std::string& host, int port) {
    if (closed) return;
    auto self = shared_from_this();
    // One limit for the lookup and the connecting together. Cancelling the timer calls its handler
    // with an error, which is ignored.
    timer.expires_after(LONGEST_CONNECT);
    timer.async_wait([self](const asio::error_code& error) {
        if (!error) self->fail(asio::error::timed_out);
    });
    resolver.async_resolve(
        host, std::to_string(port), [self](const asio::error_code& error, const tcp::resolver::results_type& found) {
            if (error) return self->fail(error);
            // The lookup may have succeeded just before close(); connecting now would open the
            // socket again.
            if (self->closed) return;
            asio::async_connect(self->socket, found, [self](const asio::error_code& failure, const tcp::endpoint&) {
                failure ? self->fail(failure) : self->connected();
            });
        });
}

void Connection::take(int handle) {
    asio::error_code error;
    socket.assign(tcp::v4(), handle, error);
    error ? fail(error) : connected();
}

void Connection::connected() {
    if (closed) return;
    timer.cancel();
    asio::error_code ignored;  // without these the connection still works
    socket.set_option(tcp::no_delay(true), ignored);
    socket.set_option(asio::socket_base::keep_alive(true), ignored);
    tellOwner(shared_from_this(), [](TcpSocket& owner) { owner.onOpen(); });
    read();
}

void Connection::read() {
    if (closed) return;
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
    waiting.push_back(std::move(bytes));
    // Only one write may run at a time, or the bytes of two messages could mix. With three
    // messages sent in a row, the first starts writing at size 1, and the others wait for its
    // handler to go on with them.
    if (waiting.size() == 1) write();
}

void Connection::write() {
    asio::async_write(socket, asio::buffer(waiting.front()),
                      [self = shared_from_this()](const asio::error_code& error, std::size_t) {
                          if (error) return;  // what came before is still to be read, then reading fails as well
                          self->waiting.pop_front();
                          if (!self->waiting.empty()) self->write();
                      });
}

void Connection::close() {
    closed = true;
    timer.cancel();
    resolver.cancel();
    asio::error_code ignored;  // it may never have been open
    socket.close(ignored);
}

// Lookup, timer, connecting and reading all end here, but closing sets closed, so the owner hears
// of one failure at most and of none after its own close. The end of the stream becomes an empty
// text, which onEnd looks for.
void Connection::fail(const asio::error_code& error) {
    if (closed) return;
    close();
    std::string text = error == asio::error::eof ? "" : error.message();
    tellOwner(shared_from_this(), [text](TcpSocket& owner) { owner.onEnd(text); });
}

}  // namespace

std::shared_ptr<Socket> openTcpSocket(const std::string& host, int port) {
    return make<TcpSocket>(host, port);
}

std::shared_ptr<Socket> takeTcpSocket(int handle) {
    return make<TcpSocket>(handle);
}
