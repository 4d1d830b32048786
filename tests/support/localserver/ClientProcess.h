#pragma once

#include <optional>
#include <string>

#include <sys/types.h>

// One of several clients in a test. There is one engine in each process, so each client is this program again, running
// the same test with a role to play:
//
//     TEST(TwoClients, Talk) {
//         if (auto role = ClientProcess::Role())
//             return Play(*role);
//         ClientProcess mia("Mia"), ben("Ben");
//         ...
//         EXPECT_TRUE(mia.Succeeds() && ben.Succeeds());
//     }
//
class ClientProcess {
public:
    // Starts the client. It inherits open ports, so start clients before servers, or before others need the port.
    explicit ClientProcess(const std::string& role);
    ClientProcess(const ClientProcess&) = delete;
    // Waits for its end. What failed is in the output.
    bool Succeeds() const;

    // None in the test itself.
    static std::optional<std::string> Role();

private:
    pid_t _process = 0;
};
