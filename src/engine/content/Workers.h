#pragma once

#include <atomic>
#include <functional>

// Threads that decode content. What runs there touches no object, asset or other state of the main thread. A headless
// client has none: work runs inside the call that gives it away, so that every run takes the same frames.
namespace Workers {

void Run(std::function<void()> work);
bool IsWorker();
// In a headless client that runs already, to measure what is left to the main thread.
void UseThreads();

}  // namespace Workers

// Stands first in work that somebody waits for, and ends the wait whatever happens, for want of memory too.
class EndOfWork {
public:
    explicit EndOfWork(std::atomic<bool>& isDone) : _isDone(isDone) {}
    EndOfWork(const EndOfWork&) = delete;
    ~EndOfWork() {
        _isDone = true;
        _isDone.notify_all();
    }

private:
    std::atomic<bool>& _isDone;
};
