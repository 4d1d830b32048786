/*
 * Runs this test program again as a child process, limited to the current test, and passes the
 * role in an environment variable, where Role finds it.
 */
#include "tests/support/localserver/ClientProcess.h"

#include <cstdlib>
#include <filesystem>
#include <string_view>
#include <vector>

#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

static constexpr const char* RoleVariable = "CLIENT_PROCESS_ROLE";

std::optional<std::string> ClientProcess::Role() {
    const char* role = std::getenv(RoleVariable);
    return role ? std::optional<std::string>(role) : std::nullopt;
}

// Needs a running test, whose name becomes the child's filter.
ClientProcess::ClientProcess(const std::string& role) {
    const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
    // On Linux this link leads to the running program, whatever the working directory is.
    std::string program = std::filesystem::read_symlink("/proc/self/exe").string();
    std::string variable = std::string(RoleVariable) + "=" + role;
    std::string filter = std::string("--gtest_filter=") + test.test_suite_name() + "." + test.name();
    std::string brief = "--gtest_brief=1";
    char* arguments[] = {program.data(), filter.data(), brief.data(), nullptr};
    // The others are about this run of the tests.
    std::vector<char*> environment{variable.data()};
    for (char** entry = environ; *entry; entry++) {
        if (!std::string_view(*entry).starts_with("GTEST_"))
            environment.push_back(*entry);
    }
    // Both arrays must end with a null pointer. They only point into the strings above, which have
    // to live until the spawn.
    environment.push_back(nullptr);
    EXPECT_EQ(posix_spawn(&_process, program.c_str(), nullptr, nullptr, arguments, environment.data()), 0);
}

// Ask only once: a second wait finds no child, leaves -1 and so answers false.
bool ClientProcess::Succeeds() const {
    int status = -1;
    waitpid(_process, &status, 0);
    return status == 0;
}
