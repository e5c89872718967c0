/*
 * Runs a second test process beside the first, and lets the two exchange notes as files in the
 * server's folder. The starting side writes a page file with another login token, forks, and
 * executes the test program again; an environment variable hands over the page's path to the other
 * constructor. The two sides swap the prefixes, so what one tells is what the other hears.
 */
#include "tests/play/Partner.h"

#include <doctest/doctest.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <fstream>
#include <iterator>

#include "base/Value.h"
#include "tests/play/Session.h"

namespace {

constexpr const char* PAGE = "CASTOVAR_SECOND_PAGE";

std::string read(const std::filesystem::path& path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
}

}  // namespace

Partner::Partner(const ServerProcess& server, const std::string& part)
    : page(server.folder / "second.json"), _folder(server.folder), _own("first "), _others("second ") {
    std::string own = read(server.page);
    const std::string token = Value::parse(own)["parameters"]["login-token"].text();
    own.replace(own.find(token), token.size(), "second");
    std::ofstream(page) << own;
    _process = ::fork();
    if (_process) return;
    ::prctl(PR_SET_PDEATHSIG, SIGKILL);
    ::setenv(PAGE, page.c_str(), 1);
    const std::string name = "--test-case=" + part;
    ::execl("/proc/self/exe", "castovar-tests", name.c_str(), "--no-skip", nullptr);
    ::_exit(1);
}

Partner::Partner()
    : page(std::getenv(PAGE)), _folder(std::filesystem::path(page).parent_path()), _own("second "), _others("first ") {}

Partner::~Partner() {
    if (_process <= 0) return;
    ::kill(_process, SIGKILL);
    ::waitpid(_process, nullptr, 0);
}

bool Partner::ended() {
    // _process is the child's id while it runs, 0 in the partner himself, who has no child, and -1
    // once the child is reaped, so that neither this call nor the destructor uses the id again.
    if (_process > 0 && ::waitpid(_process, &_status, WNOHANG) == _process) _process = -1;
    return _process < 0;
}

// The note gets its name only when it is complete, so the partner never reads half of it.
void Partner::tell(const std::string& name, const std::string& text) const {
    std::ofstream(_folder / (_own + "note")) << text;
    std::filesystem::rename(_folder / (_own + "note"), _folder / (_own + name));
}

std::string Partner::hear(Session& session, const std::string& name) {
    while (!std::filesystem::exists(_folder / (_others + name))) {
        REQUIRE_MESSAGE(!ended(), "The other captain has gone, without a word of: " << name);
        session.pass(200);
    }
    // Notes aren't removed, so one told long ago is still found.
    return read(_folder / (_others + name));
}

bool Partner::succeeds(Session& session) {
    while (!ended()) session.pass(200);
    return _status == 0;
}
