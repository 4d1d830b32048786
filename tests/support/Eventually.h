#pragma once

#include <chrono>
#include <thread>

// Gives other threads and programs the time that they need, and no more.
template <class Condition>
bool Eventually(Condition condition, std::chrono::seconds patience = std::chrono::seconds(20)) {
    auto deadline = std::chrono::steady_clock::now() + patience;
    while (!condition()) {
        if (std::chrono::steady_clock::now() > deadline)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}
