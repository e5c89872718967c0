#pragma once
#include <filesystem>
#include <string>

class ServerProcess;
class Session;

// A second captain on the same server, in a process of his own. His part is a test case that only this process runs.
// The two tell each other by named notes how far they are.
//     Partner second(*session.server, "partner process: the captain who is invited to an alliance");
//     second.hear(session, "arrived");
// In the second captain's test case:
//     Partner first;
//     Session session(first.page);
//     first.tell("arrived");
class Partner {
public:
    Partner(const ServerProcess& server, const std::string& part);
    Partner();
    ~Partner();

    void tell(const std::string& name, const std::string& text = "") const;
    std::string hear(Session& session, const std::string& name);  // waits for the partner's note, and returns its text
    bool succeeds(Session& session);  // waits until the partner's process ends; true if its test has passed

    const std::string page;  // page file with which the second captain logs in

private:
    bool ended();

    const std::filesystem::path _folder;
    const std::string _own, _others;  // prefixes of the notes' file names
    int _process = 0;
    int _status = 0;
};
