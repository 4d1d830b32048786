/*
 * Runs jobs on a manager with one thread and checks their order, the handling of an exception, and
 * what becomes of running and waiting jobs when the manager goes away. Jobs report through locals
 * captured by reference, so a test has to wait for them before it reads those locals or returns.
 */
#include "config/loading/JobManager.h"

#include <gtest/gtest.h>
#include <pthread.h>

#include <future>
#include <thread>

#include "base/Log.h"

namespace {

// Has no time limit: a job that does not end hangs the test here.
void Finish(const JobManager& jobs) {
    while (jobs.HasOpenJobs())
        std::this_thread::yield();
}

}  // namespace

TEST(JobManager, RunsJobsInOrderOnOneNamedThread) {
    JobManager jobs(-5);  // one is the least
    std::string story;
    jobs.Enqueue([&] {
        char name[16];
        pthread_getname_np(pthread_self(), name, sizeof name);
        story += name;
    });
    jobs.Enqueue([&] { story += " one"; });
    jobs.Enqueue([&] { story += " two"; });
    Finish(jobs);
    EXPECT_EQ(story, "JobThread_0 one two");
}

TEST(JobManager, FailedJobCountsAsFinished) {
    // Keeps the expected error off the console; it is switched on again below for later tests.
    Log::SetConsole(false);
    std::string logged;
    int listener = Log::AddListener([&](const LogEntry& entry) { logged = entry.Text; });
    {
        JobManager jobs(1);
        jobs.Enqueue([] { throw std::runtime_error("broken"); });
        Finish(jobs);
    }
    Log::RemoveListener(listener);
    Log::SetConsole(true);
    EXPECT_EQ(logged, "Job Exception (thread 0): broken");
}

TEST(JobManager, RunningJobOutlivesItsManager) {
    std::promise<void> isRunning, mayGoOn, isOver;
    auto manager = std::make_unique<JobManager>(1);
    manager->Enqueue([&] {
        isRunning.set_value();
        mayGoOn.get_future().wait();
        isOver.set_value();
    });
    // The job holds a copy of the pointer, so the use count tells whether the job still exists.
    auto timesRun = std::make_shared<int>();
    manager->Enqueue([timesRun] { ++*timesRun; });
    // The first job must occupy the only thread before the release, or it might be dropped itself.
    isRunning.get_future().wait();
    manager->ReleaseAllThreads();
    EXPECT_TRUE(manager->HasOpenJobs());
    manager = nullptr;

    mayGoOn.set_value();
    // The job uses the promises of this function, which must therefore live until it is done.
    isOver.get_future().wait();
    // The job that waited is destroyed with the thread, without having run.
    while (timesRun.use_count() > 1)
        std::this_thread::yield();
    EXPECT_EQ(*timesRun, 0);
}
