#pragma once
#include <filesystem>
#include <string>

class ServerProcess;
class Session;

// Another captain on the same server, in a process of his own: a test case that is skipped otherwise plays his part.
// The two tell each other how far they are, by notes with a name.
//     Partner second(*session.server, "partner process: the captain who is invited to an alliance");
//     second.hear(session, "arrived");
// And in his part:
//     Partner first;
//     Session session(first.page);
//     first.tell("arrived");
class Partner {
public:
    Partner(const ServerProcess& server, const std::string& part);
    Partner();
    ~Partner();

    void tell(const std::string& name, const std::string& text = "") const;
    std::string hear(Session& session, const std::string& name);  // as soon as it has been told
    bool succeeds(Session& session);                              // at the end of his part

    const std::string page;  // of the second captain

private:
    bool ended();

    const std::filesystem::path _folder;
    const std::string _own, _others;  // how the names of notes begin
    int _process = 0;
    int _status = 0;
};
