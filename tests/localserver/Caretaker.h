/*
 * Holds a separate SQLite connection to players.db, through which a test can run statements;
 * errors fail the test without stopping it.
 */
#pragma once

#include <string>

#include <gtest/gtest.h>
#include <sqlite3.h>

#include "base/Files.h"

// Another program that looks after the backend's database.
class Caretaker {
public:
    explicit Caretaker(const std::string& folder) {
        EXPECT_EQ(sqlite3_open(Files::Join(folder, "players.db").c_str(), &_connection), SQLITE_OK);
        // Waits up to 10'000 milliseconds for another connection's lock instead of failing at
        // once.
        sqlite3_busy_timeout(_connection, 10'000);
    }
    Caretaker(const Caretaker&) = delete;
    ~Caretaker() { sqlite3_close(_connection); }

    void Run(const char* statement) {
        EXPECT_EQ(sqlite3_exec(_connection, statement, nullptr, nullptr, nullptr), SQLITE_OK)
            << sqlite3_errmsg(_connection);
    }

private:
    sqlite3* _connection = nullptr;
};
