#pragma once
#include <sys/types.h>

#include <filesystem>
#include <string>
#include <vector>

// The server as players have it, a process of its own: its state is all that outlives it.
class ServerProcess {
public:
    explicit ServerProcess(std::vector<std::string> options = {});
    ~ServerProcess();
    void start();
    void kill();  // as a crash or a power cut would do it

    std::vector<std::string> options;  // of the next start
    const std::filesystem::path folder;
    const std::string page = folder / "page.json";

private:
    pid_t _process = 0;
};
