#pragma once

#include <vector>

// The threads of this process that work for the main one: sockets, loaders. Tests let game time pass only while they
// all sleep, so that no time limit of the client runs out because the machine is busy.
class OtherThreads {
public:
    OtherThreads() = default;
    OtherThreads(const OtherThreads&) = delete;
    ~OtherThreads() { Close(); }

    void WaitUntilIdle();

private:
    bool IsAnyBusy();
    void Open();
    void Close();

    std::vector<int> _statusFiles;
};
