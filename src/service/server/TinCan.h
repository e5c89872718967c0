#pragma once
#include <deque>
#include <string>

#include "service/server/FrameReader.h"

class IRequest;
class Socket;
class Timer;

// The client's one connection to the game proxy. A message that can't be read is an error that nobody catches, and ends
// it without further words.
class TinCan : public FrameReader {
public:
    static constexpr int GAME = 0;  // the kinds of connections
    static constexpr int CHAT = 1;
    static constexpr int CONNECTED = 0;
    static constexpr int CONNECTION_LOST = 1;    // for good: the proxy has closed it
    static constexpr int CONNECTION_FAILED = 2;  // TinCan connects again: after 1, 2 and 4 seconds, then every 5
    Signal<int> onConnection;

    TinCan() : FrameReader("TinCan") {}

    // A developer's proxy, and that of a guest, may listen on a later port than the given one.
    void init(const std::string& address, int port, bool developer = false);
    bool active() const;
    void send(IRequest& request);

    // Reading waits as long as there are more locks than releases. The last release hands out all that has come
    // meanwhile, before it returns. A new connection begins without locks.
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
    double take(std::size_t bytes);
    void giveUp();
    void forget();
    void sendFailed(const std::string& name) const;

    std::string _address;
    int _port = 0;
    int _givenPort = 0;
    int _laterPort = 0;       // the last that was tried
    bool _searching = false;  // no proxy has spoken yet that may be on any of them
    std::shared_ptr<Socket> _socket;
    std::shared_ptr<Timer> _pause;
    double _nextPause = 0;  // 0: the proxy has spoken since the last failure

    struct Piece {
        std::size_t bytes;
        double came;
    };
    std::vector<std::uint8_t> _received;  // not read yet
    std::deque<Piece> _pieces;            // in which it has come
    int _locks = 0;
    bool _reading = false;
};
