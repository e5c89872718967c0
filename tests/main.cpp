#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include <doctest/doctest.h>

#include "base/Error.h"
#include "base/PerClient.h"

// Otherwise one run in two hundred ends in a crash of the leak check: it takes what lies before a library's
// thread-local memory for that memory's address.
extern "C" const char* __asan_default_options();
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}

namespace {

// A failure that is reported and passed over is one of the test's, unless it takes the errors itself.
struct Unexpected : doctest::IReporter {
    explicit Unexpected(const doctest::ContextOptions&) {}
    void report_query(const doctest::QueryData&) override {}
    void test_run_start() override {}
    void test_run_end(const doctest::TestRunStats&) override {}
    void test_case_start(const doctest::TestCaseData&) override { expectNone(); }
    void test_case_reenter(const doctest::TestCaseData&) override { expectNone(); }
    void test_case_end(const doctest::CurrentTestCaseStats&) override {}
    void test_case_exception(const doctest::TestCaseException&) override {}
    void subcase_start(const doctest::SubcaseSignature&) override {}
    void subcase_end() override {}
    void log_assert(const doctest::AssertData&) override {}
    void log_message(const doctest::MessageData&) override {}
    void test_case_skipped(const doctest::TestCaseData&) override {}

    static void expectNone() {
        PerClientBase::resetAll();  // what earlier tests have left to the workers comes to nobody
        takeErrors([](const std::string&) {});
        takeErrors([](const std::string& text) { FAIL_CHECK(text); });
    }
};

REGISTER_LISTENER("unexpected", 1, Unexpected);

}  // namespace
