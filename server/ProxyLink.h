#pragma once
#include "base/BinaryInputStream.h"
#include "base/Clock.h"
#include "base/Socket.h"

class IRequest;
class IResponse;

// Appends a message to `out`, with the frame head that connections and recordings use.
void writeFrame(BinaryInputStream& out, const IResponse& message, int encoding,
                const std::vector<std::uint8_t>& payload);

// The game proxy's side of one connection. The frame of a request begins with its length in two bytes, that of an
// answer with four. Larger answers are compressed.
class ProxyLink : public Object {
public:
    explicit ProxyLink(std::shared_ptr<Socket> socket);
    ~ProxyLink() override;

    // Sends in the next turn of the loop, after the state was saved: clients never know more than the state file.
    void send(IResponse& message);
    void cutOff(const std::string& why);
    // Time since the last request other than a time sync, or since the connection began.
    Milliseconds idleTime() const;

    Signal<IRequest&> onRequest;
    Signal<> onEnd;

private:
    class Packer;
    void write(IResponse& message);
    void flush();
    void onData(const std::vector<std::uint8_t>& bytes);
    void read(std::vector<std::uint8_t> body);
    void end();

    std::shared_ptr<Socket> _socket;
    std::vector<std::uint8_t> _received;
    BinaryInputStream _unsent;  // frames for the next flush()
    BinaryInputStream _out;     // one message at a time; keeps the table of texts that the client knows
    std::unique_ptr<Packer> _packer;
    Milliseconds _lastInput;  // by Clock::lasting()
};
