/*
 * Takes HTTP requests off sockets, passes each to the server's answer function and writes the
 * result back on the same connection. Received bytes gather in a buffer per connection until a
 * head and its whole body are there, so requests are answered in the order in which they came. The
 * server's map keeps each connection's object until the socket closes or fails, time runs out, or
 * a request is cut off.
 */
#include "server/WebServer.h"

#include <algorithm>
#include <cctype>

#include "base/Log.h"
#include "base/Loop.h"
#include "base/Numbers.h"

namespace {

const Logger theLog("Web");
// In bytes. A login stores the name that a new player's request gives.
constexpr std::size_t LARGEST_REQUEST = 16 << 10;
constexpr std::size_t MOST_VISITS = 100;
constexpr auto REQUEST_TIMEOUT = 30s;

std::string decoded(std::string_view text) {
    std::string out;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // An escape needs two hex digits after the percent sign, or it stays as it is: "%41+b"
        // becomes "A b", but "50%" is unchanged.
        bool escaped = text[i] == '%' && i + 2 < text.size() && std::isxdigit(std::uint8_t(text[i + 1])) &&
                       std::isxdigit(std::uint8_t(text[i + 2]));
        if (escaped) {
            out += char(std::stoi(std::string(text.substr(i + 1, 2)), nullptr, 16));
            i += 2;
        } else {
            out += text[i] == '+' ? ' ' : text[i];
        }
    }
    return out;
}

// Splits before decoding, so an escaped "&" or "=" stays within its value. "a=1&b" gives a the
// value 1 and b an empty one; a repeated name keeps its last value.
void readForm(std::string_view form, std::map<std::string, std::string>& fields) {
    while (!form.empty()) {
        std::string_view field = form.substr(0, form.find('&'));
        form.remove_prefix(std::min(form.size(), field.size() + 1));
        std::size_t equals = std::min(field.find('='), field.size());
        fields[decoded(field.substr(0, equals))] = decoded(field.substr(std::min(equals + 1, field.size())));
    }
}

// The value of a header, or empty.
std::string header(const std::string& head, const std::string& name) {
    auto same = [](char a, char b) { return std::tolower(std::uint8_t(a)) == std::tolower(std::uint8_t(b)); };
    // The line break in front keeps the name from matching inside another header's name or value.
    const std::string wanted = "\r\n" + name + ":";
    auto found = std::search(head.begin(), head.end(), wanted.begin(), wanted.end(), same);
    if (found == head.end()) return "";
    std::size_t begin = std::size_t(found - head.begin()) + wanted.size();
    begin = std::min(head.find_first_not_of(' ', begin), head.size());
    // The head's last header has no line break after it; the count is then huge, and substr()
    // stops at the end.
    return head.substr(begin, head.find("\r\n", begin) - begin);
}

const char* reason(int status) {
    switch (status) {
        case 200:
            return "OK";
        case 403:
            return "Forbidden";
        case 404:
            return "Not Found";
        default:
            return "Refused";
    }
}

}  // namespace

const std::string& WebRequest::operator[](const std::string& field) const {
    static const std::string none;
    auto found = fields.find(field);
    return found == fields.end() ? none : found->second;
}

// One connection, which may send several requests.
class WebServer::Visit : public Object {
public:
    Visit(WebServer& server, std::shared_ptr<Socket> socket) : _server(server), _socket(std::move(socket)) {
        _socket->onData.add(on<&Visit::onData>(this));
        _socket->onClose.add(on<&Visit::end>(this));
        _socket->onError.add(on<&Visit::end>(this));
        _idleTimeout->tick.add(on<&Visit::end>(this));
        _idleTimeout->start();
    }

private:
    void onData(const std::vector<std::uint8_t>& bytes) {
        _received.append(bytes.begin(), bytes.end());
        while (answerOne()) {
        }
        if (_received.size() > LARGEST_REQUEST) cutOff();
    }

    bool answerOne() {
        const std::string blank = "\r\n\r\n";
        std::size_t headLength = _received.find(blank);
        if (headLength == std::string::npos) return false;
        const std::string head = _received.substr(0, headLength);
        double length = textNumber(header(head, "Content-Length"));
        // Negated so that NaN is refused too. The sum is checked as a double, before the length is
        // cast to an integer.
        if (!(length >= 0 && double(headLength) + length <= double(LARGEST_REQUEST))) {
            cutOff();
            return false;
        }
        std::size_t whole = headLength + blank.size() + std::size_t(length);
        // The buffer is still untouched here, so the head is simply parsed again when more bytes
        // arrive.
        if (_received.size() < whole) return false;

        WebRequest request;
        request.language = header(head, "Accept-Language");
        request.body = _received.substr(headLength + blank.size(), std::size_t(length));
        _received.erase(0, whole);
        // Without a blank this is the end of the head; for an empty head the subtraction wraps
        // around, and adding 1 gives 0.
        std::size_t begin = std::min(head.find(' '), head.size() - 1) + 1;
        std::string target = head.substr(begin, head.find(' ', begin) - begin);
        std::size_t query = std::min(target.find('?'), target.size());
        request.path = decoded(target.substr(0, query));
        readForm(target.substr(std::min(query + 1, target.size())), request.fields);
        // Read after the query, so the form's value wins where both have a field.
        if (header(head, "Content-Type").find("form-urlencoded") != std::string::npos)
            readForm(request.body, request.fields);
        send(_server._answer(request));
        // Only an answered request restarts the time limit; bytes of an unfinished one don't
        // extend it.
        _idleTimeout->reset();
        _idleTimeout->start();
        return true;
    }

    void send(const WebAnswer& answer) {
        std::string text = "HTTP/1.1 " + std::to_string(answer.status) + " " + reason(answer.status) +
                           "\r\nContent-Type: " + answer.type +
                           "\r\nContent-Length: " + std::to_string(answer.body.size()) + "\r\n\r\n" + answer.body;
        _socket->send({text.begin(), text.end()});
    }

    void cutOff() {
        theLog.warn("A visitor is cut off: no request, or too long a one");
        end();
    }

    void end() {
        _received.clear();
        _socket->close();
        // Comes last, as the map may hold the last reference to this object.
        _server._visits.erase(this);
    }

    WebServer& _server;
    std::shared_ptr<Socket> _socket;
    std::string _received;
    std::shared_ptr<Timer> _idleTimeout = make<Timer>(REQUEST_TIMEOUT, 1);
};

void WebServer::serve(const std::shared_ptr<Socket>& socket) {
    if (_visits.size() >= MOST_VISITS) return;
    auto visit = make<Visit>(*this, socket);
    _visits[visit.get()] = visit;
}
