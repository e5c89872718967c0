#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include <doctest/doctest.h>
#include <execinfo.h>
#include <sanitizer/common_interface_defs.h>

#include <array>
#include <cstdlib>
#include <filesystem>
#include <iostream>

#include "base/Clock.h"
#include "base/Error.h"
#include "base/PerClient.h"

// Without this, one run in two hundred ends in a crash of the leak check, which misreads the address of a library's
// thread-local memory.
extern "C" const char* __asan_default_options();
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}

namespace {

// Gives the tests, and the programs that they start, folders of their own. So they don't see the player's settings, and
// leave nothing behind.
struct TestFolders {
    TestFolders() {
        std::string made = std::filesystem::temp_directory_path() / "castovar-tests-XXXXXX";
        if (!::mkdtemp(made.data())) throw std::runtime_error("No folder for the tests in " + made);
        folder = made;
        ::setenv("TMPDIR", made.c_str(), 1);
        ::setenv("XDG_DATA_HOME", settings().c_str(), 1);
        ::setenv("LANGUAGE", "en", 1);
        ::setenv("TZ", "UTC0", 1);
        // The clock runs five times as fast, because battles last minutes.
        const std::string hurried = "5 " + std::to_string(std::time(nullptr)) + "000";
        ::setenv(Clock::PACE, hurried.c_str(), 0);
    }
    ~TestFolders() { std::filesystem::remove_all(folder); }
    std::filesystem::path settings() const { return folder / "settings"; }
    std::filesystem::path folder;
} testFolders;

// Prints the lines of the test that led to a failure in a helper function.
void printCallers() {
    std::array<void*, 64> places{};
    const int depth = ::backtrace(places.data(), int(places.size()));
    bool inside = false;  // the line of the failure itself is printed by doctest
    for (int i = 0; i < depth; ++i) {
        std::array<char, 512> text{};
        __sanitizer_symbolize_pc(static_cast<char*>(places[std::size_t(i)]) - 1, "%s:%l", text.data(), text.size());
        const std::string line = text.data();
        const std::size_t at = line.find("/tests/");
        if (at == line.npos || line.starts_with(__FILE__)) continue;
        if (std::exchange(inside, true)) std::cout << "Called from " << line.substr(at + 1) << "\n";
    }
}

// Makes a test fail if the client reports an error, unless the test handles errors itself.
struct FailOnReportedError : doctest::IReporter {
    explicit FailOnReportedError(const doctest::ContextOptions&) {}
    void report_query(const doctest::QueryData&) override {}
    void test_run_start() override {}
    void test_run_end(const doctest::TestRunStats&) override {}
    void test_case_start(const doctest::TestCaseData&) override { expectNoErrors(); }
    void test_case_reenter(const doctest::TestCaseData&) override { expectNoErrors(); }
    void test_case_end(const doctest::CurrentTestCaseStats&) override {}
    void test_case_exception(const doctest::TestCaseException&) override {}
    void subcase_start(const doctest::SubcaseSignature&) override {}
    void subcase_end() override {}
    void log_assert(const doctest::AssertData& data) override {
        if (data.m_failed) printCallers();
    }
    void log_message(const doctest::MessageData& data) override {
        if (data.m_severity != doctest::assertType::is_warn) printCallers();
    }
    void test_case_skipped(const doctest::TestCaseData&) override {}

    static void expectNoErrors() {
        PerClientBase::resetAll();  // drops results that worker threads still owe to earlier tests
        std::filesystem::remove_all(testFolders.settings());
        takeErrors([](const std::string&) {});
        takeErrors([](const std::string& text) { FAIL_CHECK(text); });
    }
};

REGISTER_LISTENER("unexpected", 1, FailOnReportedError);

}  // namespace
