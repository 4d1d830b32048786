#pragma once

#include <ctime>

// What `work` takes of this thread, so that other programs on the machine do not count.
template <class Work>
double Milliseconds(Work work) {
    auto now = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
    };
    double start = now();
    work();
    return now() - start;
}
