#pragma once
#include <deque>
#include <string>

#include "base/Clock.h"
#include "service/server/FrameReader.h"

class IRequest;
class Socket;
class Timer;

// The client's only connection to the game's proxy. A message that can't be decoded is reported as an error, and ends
// the connection.
class TinCan : public FrameReader {
public:
    static constexpr int GAME = 0;  // kinds of connections
    static constexpr int CHAT = 1;
    static constexpr int CONNECTED = 0;
    static constexpr int CONNECTION_LOST = 1;    // the proxy has closed the connection; it isn't opened again
    static constexpr int CONNECTION_FAILED = 2;  // TinCan connects again: after 1, 2 and 4 seconds, then every 5
    Signal<int> onConnection;

    TinCan() : FrameReader("TinCan") {}

    // With `developer`, later ports than the given one are tried, too: the proxies of developers and guests may listen
    // there.
    void init(const std::string& address, int port, bool developer = false);
    bool active() const;
    void send(IRequest& request);

    // Incoming messages wait while there are more locks than releases. The last release dispatches all that have
    // arrived meanwhile before it returns. A new connection starts without locks.
    void lockRead(bool lock);

    void destroy() override;

private:
    void connectToServer();
    void onOpen();
    void onData(const std::vector<std::uint8_t>& bytes);
    void onClose();
    void onError(const std::string& error);
    void choosePort();
    void receive();
    bool readNext(std::span<const std::uint8_t>& left);
    Milliseconds take(std::size_t bytes);
    void giveUp();
    void forget();
    void sendFailed(const std::string& name) const;

    std::string _address;
    int _port = 0;
    int _givenPort = 0;
    int _laterPort = 0;       // the latest alternative port that was tried
    bool _searching = false;  // no proxy has answered yet, so it may be on any of the ports
    std::shared_ptr<Socket> _socket;
    std::shared_ptr<Timer> _pause;
    Milliseconds _nextPause{};  // 0 if the proxy has answered since the last failure

    struct Piece {
        std::size_t bytes;
        Milliseconds came;
    };
    std::vector<std::uint8_t> _received;  // bytes that haven't been decoded yet
    std::deque<Piece> _pieces;            // the pieces in which those bytes arrived, with their times
    int _locks = 0;
    bool _reading = false;
};
