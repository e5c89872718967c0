/*
 * Runs the game server as a child process for a test, with its state, page file and log in a
 * temporary folder of its own. start() returns once the server has written its page file; kill()
 * ends the process and judges from its exit status and log whether it was healthy until then. The
 * folder stays until the destructor, so a test can kill the server, change its options or state
 * file, and start it again.
 */
#include "tests/play/ServerProcess.h"

#include <doctest/doctest.h>
#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <utility>

#include "server/World.h"
#include "tests/platform/TestServer.h"

ServerProcess::ServerProcess(std::vector<std::string> given)
    : options(std::move(given)), folder(std::filesystem::temp_directory_path() / ("castovar-play-" + secret())) {
    std::filesystem::create_directory(folder);
    start();
}

ServerProcess::~ServerProcess() {
    kill();
    std::filesystem::remove_all(folder);
}

void ServerProcess::start() {
    // A page file from an earlier run would end the wait below before the new server is ready.
    std::filesystem::remove(page);
    std::vector<std::string> words = options;
    words.insert(words.begin(), std::filesystem::read_symlink("/proc/self/exe").parent_path() / "castovar-server");
    words.insert(words.end(), {"--state", folder / "state", "--page-file", page});
    std::vector<char*> plain;
    for (std::string& word : words) plain.push_back(word.data());
    plain.push_back(nullptr);
    const std::string log = folder / "log";
    _process = ::fork();
    if (_process == 0) {
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);  // the server ends with the test program, however that ends
        ::dup2(::open(log.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600), STDERR_FILENO);
        ::execv(plain.front(), plain.data());
        ::_exit(1);
    }
    runUntil([this] { return std::filesystem::exists(page) || ::waitpid(_process, nullptr, WNOHANG) != 0; });
    REQUIRE(std::filesystem::exists(page));
}

void ServerProcess::kill() {
    if (!_process) return;
    ::kill(_process, SIGKILL);
    int end = 0;
    ::waitpid(std::exchange(_process, 0), &end, 0);
    // A server that had already ended by itself shows another status here than death by SIGKILL.
    const bool ran = WIFSIGNALED(end) && WTERMSIG(end) == SIGKILL;
    std::ifstream log(folder / "log");
    const std::string text{std::istreambuf_iterator<char>(log), {}};
    const bool reports = text.find("ERROR") != text.npos;  // also a crash, even if the signal has cut off its report
    CHECK_MESSAGE((ran && !reports), "The server has crashed or reported an error:\n" << text);
}
