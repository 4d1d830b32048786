#include "config/loading/JobManager.h"

#include <pthread.h>

#include <algorithm>
#include <chrono>
#include <shared_mutex>
#include <thread>

#include "base/Log.h"

namespace {

using namespace std::chrono_literals;

constexpr int32_t MaxJobCount_ = 1'000'000;

// Held by every running job. It is never destroyed, because threads may outlive everything else.
std::shared_timed_mutex& ProcessIsAlive() {
    static auto* mutex = new std::shared_timed_mutex;
    return *mutex;
}

// Jobs read tables that are gone once the process ends, so its end waits a moment for them and lets no new one start.
struct EndOfProcess {
    ~EndOfProcess() { (void)ProcessIsAlive().try_lock_for(2s); }
};

}  // namespace

JobManager::JobManager() : JobManager(static_cast<int>(std::thread::hardware_concurrency()) - 1) {}

JobManager::JobManager(int threadCount) : _threadCount(std::max(threadCount, 1)) {
    static EndOfProcess end;
    for (int i = 0; i < _threadCount; i++)
        std::thread(&JobManager::Run, _sharedData, i).detach();
}

void JobManager::Enqueue(std::function<void()> job) {
    {
        std::lock_guard lock(_sharedData->Guard);
        _sharedData->Jobs.push_back(std::move(job));
    }
    ++_sharedData->UnexecutedCount;
    while (_sharedData->UnexecutedCount >= MaxJobCount_)
        std::this_thread::sleep_for(1ms);
    _sharedData->Semaphore.release();
}

void JobManager::ReleaseAllThreads() {
    std::lock_guard lock(_releaseLock);
    if (_threadCount == 0)
        return;
    _sharedData->Stop = true;
    _sharedData->Semaphore.release(_threadCount);
    _threadCount = 0;
}

std::function<void()> JobManager::SharedData::TakeJob() {
    std::lock_guard lock(Guard);
    if (Jobs.empty())
        return nullptr;
    std::function<void()> job = std::move(Jobs.front());
    Jobs.pop_front();
    return job;
}

void JobManager::Run(const std::shared_ptr<SharedData>& sharedData, int threadIndex) {
    std::string index = std::to_string(threadIndex);
    pthread_setname_np(pthread_self(), ("JobThread_" + index).substr(0, 15).c_str());
    while (true) {
        sharedData->Semaphore.acquire();
        if (sharedData->Stop)
            return;
        std::shared_lock alive(ProcessIsAlive());
        std::function<void()> job = sharedData->TakeJob();
        if (!job) {
            Log::Error("Job Thread " + index + ": Awoke with no jobs on the queue");
            continue;
        }
        try {
            job();
        } catch (const std::exception& exception) {
            Log::Error("Job Exception (thread " + index + "): " + exception.what());
        } catch (...) {
            Log::Error("Job Exception (thread " + index + "): unknown");
        }
        // What the job held goes before others take it for finished.
        job = nullptr;
        --sharedData->UnexecutedCount;
    }
}
