/*
 * Shared ground for tests that need a running match server. The fixture starts one at a port that
 * the system picks, Join connects a player to it, and Claim fetches the host's end of that
 * connection by the secret key. Meanwhile the log is collected instead of printed, so that
 * HasLogged can look for a line.
 */
#pragma once

#include <gtest/gtest.h>

#include <mutex>
#include <string>
#include <vector>

#include "base/Log.h"
#include "match/protocol/TcpNetworkClient.h"
#include "match/protocol/TcpNetworkServer.h"
#include "tests/support/Eventually.h"

const std::string SecretKey = "00000000-0000-4000-8000-0123456789ab";

// A match host at a free port of this device, and what the log says meanwhile.
class MatchDoor : public testing::Test {
protected:
    MatchDoor() {
        Log::SetConsole(false);
        _listener = Log::AddListener([this](const LogEntry& entry) {
            // Network threads may log while the test searches, so both sides take the lock.
            std::lock_guard lock(_lock);
            _log.push_back(entry.Text);
        });
    }
    ~MatchDoor() override {
        // The listener holds a pointer to this fixture and must go before the members do.
        Log::RemoveListener(_listener);
        Log::SetConsole(true);
    }

    TcpNetworkClient Join(const std::string& userName, const std::string& secretKey = SecretKey) {
        return TcpNetworkClient("127.0.0.1", Server.Port(), {secretKey, userName}, Key);
    }
    std::optional<TcpNetworkServer::NewConnection> Claim(const std::string& secretKey = SecretKey) {
        std::optional<TcpNetworkServer::NewConnection> connection;
        // The login may still be on its way, so this asks repeatedly. If none comes in time, the
        // result is empty.
        Eventually([&] { return (connection = Server.AcquireRequestedConnection(secretKey)).has_value(); });
        return connection;
    }
    // True once the log has held the line.
    bool HasLogged(const std::string& line) {
        return Eventually([&] {
            std::lock_guard lock(_lock);
            // The line must match an entry's whole text.
            return std::ranges::count(_log, line) > 0;
        });
    }

    EncryptionKey Key = ZAVOEncryption::GenerateKey();
    TcpNetworkServer Server{"127.0.0.1", 0};

private:
    std::mutex _lock;
    std::vector<std::string> _log;
    int _listener;
};
