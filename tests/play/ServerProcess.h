#pragma once
#include <sys/types.h>

#include <filesystem>
#include <string>
#include <vector>

// The practice server in a process of its own, as players run it. Only its state file outlives the process.
class ServerProcess {
public:
    explicit ServerProcess(std::vector<std::string> options = {});
    ~ServerProcess();
    void start();
    void kill();  // at once, as in a crash; the test fails if the server has crashed before or reported an error

    std::vector<std::string> options;  // command line for the next start()
    const std::filesystem::path folder;
    const std::string page = folder / "page.json";

private:
    pid_t _process = 0;
};
