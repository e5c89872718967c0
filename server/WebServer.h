#pragma once
#include <functional>
#include <map>

#include "base/Socket.h"

// A request, with as much of HTTP as the login, the battle web service and the clients' reports need.
struct WebRequest {
    std::string path;
    std::map<std::string, std::string> fields;  // of the query, and of a form
    std::string body;
    std::string language;  // the Accept-Language header, such as "de-AT,de;q=0.9"

    const std::string& operator[](const std::string& field) const;  // empty when it is absent
};

struct WebAnswer {
    int status = 200;
    std::string body = {};
    std::string type = "application/json";
};

class WebServer : public Object {
public:
    explicit WebServer(std::function<WebAnswer(const WebRequest&)> answer) : _answer(std::move(answer)) {}
    void serve(const std::shared_ptr<Socket>& socket);

private:
    class Visit;
    std::function<WebAnswer(const WebRequest&)> _answer;
    std::map<Visit*, std::shared_ptr<Visit>> _visits;
};
