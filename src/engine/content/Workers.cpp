#include "engine/content/Workers.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "base/Log.h"
#include "engine/Engine.h"
#include "engine/FrameSystem.h"

namespace {

thread_local bool isWorker = false;
// Without a window every run must take the same frames, so work runs inside the call that gives it away. The same goes
// for the time after the end, when threads would use what is being taken down.
std::atomic<bool> runsInPlace = true;

void RunOne(const std::function<void()>& work) {
    try {
        work();
    } catch (...) {
        Log::CurrentException("worker");
    }
}

class Pool {
public:
    Pool() {
        // The main thread and the sound need a core, too.
        unsigned count = std::clamp(std::thread::hardware_concurrency() / 2, 1u, 4u);
        for (unsigned i = 0; i < count; i++)
            _threads.emplace_back([this] { RunAll(); });
    }

    ~Pool() { Stop(); }

    // What has not begun is dropped.
    void Stop() {
        {
            std::lock_guard lock(_mutex);
            _isEnding = true;
        }
        _arrived.notify_all();
        for (std::thread& thread : _threads)
            thread.join();
        _threads.clear();
    }

    void Add(std::function<void()> work) {
        {
            std::lock_guard lock(_mutex);
            _waiting.push_back(std::move(work));
        }
        _arrived.notify_one();
    }

private:
    void RunAll() {
        isWorker = true;
        std::unique_lock lock(_mutex);
        while (true) {
            _arrived.wait(lock, [this] { return _isEnding || !_waiting.empty(); });
            if (_isEnding)
                return;
            std::function<void()> work = std::move(_waiting.front());
            _waiting.pop_front();
            lock.unlock();
            RunOne(work);
            work = nullptr;
            lock.lock();
        }
    }

    std::mutex _mutex;
    std::condition_variable _arrived;
    std::deque<std::function<void()>> _waiting;
    bool _isEnding = false;
    std::vector<std::thread> _threads;
};

}  // namespace

static std::unique_ptr<Pool> pool;

static const FrameSystem choosesPlace(FrameStep::Start, [] { runsInPlace = Engine::Options().IsHeadless; });
static const FrameSystem stops(FrameStep::End, [] {
    runsInPlace = true;
    if (pool)
        pool->Stop();
    pool = nullptr;
});

void Workers::Run(std::function<void()> work) {
    if (runsInPlace)
        return RunOne(work);
    // Needs no lock: without the pool there are no workers, and only the main thread comes here.
    if (!pool)
        pool = std::make_unique<Pool>();
    pool->Add(std::move(work));
}

void Workers::UseThreads() {
    runsInPlace = false;
}

bool Workers::IsWorker() {
    return isWorker;
}
