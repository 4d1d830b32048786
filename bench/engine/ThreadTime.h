#pragma once

#include <algorithm>
#include <ctime>
#include <limits>
#include <vector>

inline double ThreadMilliseconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// What `work` takes of this thread, so that other programs on the machine do not count.
template <class Work>
double Milliseconds(Work work) {
    double start = ThreadMilliseconds();
    work();
    return ThreadMilliseconds() - start;
}

// Of several runs the fastest time of each frame counts: what is slow in all of them is our doing.
inline void KeepFastest(std::vector<double>& fastest, const std::vector<double>& frames) {
    fastest.resize(frames.size(), std::numeric_limits<double>::max());
    std::transform(frames.begin(), frames.end(), fastest.begin(), fastest.begin(),
                   [](double a, double b) { return std::min(a, b); });
}
