#pragma once
#include "base/BinaryInputStream.h"
#include "platform/Network.h"

class IRequest;
class IResponse;

// A message in its frame, as clients read it from the line and from recordings.
void writeFrame(BinaryInputStream& out, const IResponse& message, int encoding,
                const std::vector<std::uint8_t>& payload);

// The game proxy's side of one connection: requests come in frames with a length of two bytes, answers go out in
// frames with one of four, the larger ones packed.
class ProxyLink : public Object {
public:
    explicit ProxyLink(std::shared_ptr<Socket> socket);
    ~ProxyLink() override;

    // In the next turn of the loop: nobody hears of what isn't saved yet.
    void send(IResponse& message);
    void cutOff(const std::string& why);
    double idleTime() const;  // milliseconds since the last request that the player caused, or since the connection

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
    BinaryInputStream _waiting;  // frames
    BinaryInputStream _out;      // it keeps what texts the client knows
    std::unique_ptr<Packer> _packer;
    double _lastInput;  // by Clock::lasting()
};
