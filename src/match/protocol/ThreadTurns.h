#pragma once

#include <condition_variable>
#include <cstdint>
#include <mutex>

// Lets several threads finish their work in the order in which they began it.
class ThreadTurns {
public:
    // Held while work begins, so that the next turn belongs to it.
    std::unique_lock<std::mutex> Begin() { return std::unique_lock(_beginning); }
    uint64_t Take() { return _taken++; }

    // Waits for all earlier turns. False when they have ended and no later one will come.
    bool Await(uint64_t turn) {
        std::unique_lock lock(_lock);
        _hasChanged.wait(lock, [&] { return _hasEnded || _now == turn; });
        return !_hasEnded;
    }
    void Pass() {
        std::lock_guard lock(_lock);
        ++_now;
        _hasChanged.notify_all();
    }
    void End() {
        std::lock_guard lock(_lock);
        _hasEnded = true;
        _hasChanged.notify_all();
    }

private:
    std::mutex _beginning;
    uint64_t _taken = 0;

    std::mutex _lock;
    std::condition_variable _hasChanged;
    uint64_t _now = 0;
    bool _hasEnded = false;
};
