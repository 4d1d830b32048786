#pragma once

#include <atomic>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <semaphore>

// Runs jobs on threads of its own, first come, first served. Threads and jobs may outlive it: a job shares ownership of
// all that it touches.
class JobManager {
public:
    // One thread fewer than the device has processors.
    JobManager();
    // Makes at least one thread.
    explicit JobManager(int threadCount);
    JobManager(const JobManager&) = delete;
    ~JobManager() { ReleaseAllThreads(); }

    // A job that throws is logged and counts as finished. Waits while a million others are open.
    void Enqueue(std::function<void()> job);
    // Whoever sees false also sees all that the jobs have written.
    bool HasOpenJobs() const { return _sharedData->UnexecutedCount > 0; }
    // Each thread ends after its present job. Jobs that wait are never run and stay open.
    void ReleaseAllThreads();

private:
    struct SharedData {
        std::mutex Guard;
        std::deque<std::function<void()>> Jobs;
        std::counting_semaphore<> Semaphore{0};
        std::atomic<int32_t> UnexecutedCount = 0;
        std::atomic<bool> Stop = false;

        std::function<void()> TakeJob();
    };

    static void Run(const std::shared_ptr<SharedData>& sharedData, int threadIndex);

    std::shared_ptr<SharedData> _sharedData = std::make_shared<SharedData>();
    std::mutex _releaseLock;
    int _threadCount;
};
