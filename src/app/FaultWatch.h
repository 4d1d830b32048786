#pragma once

#include <mutex>
#include <optional>

#include "base/Log.h"
#include "engine/Singleton.h"

// Lives as long as the client: gives memory back when the system runs short of it, and tells the backend of exceptions.
class FaultWatch : public Singleton<FaultWatch> {
    DESCRIBED(FaultWatch, Component)

public:
    static void Begin();

private:
    void OnRegistration() override;
    void EachFrame() override;
    void LowMemory() override;
    void Destroyed() override;

    void Note(const LogEntry& entry);

    static constexpr uint32_t MostExceptions = 20;

    double _lastUnloadTime = -1;
    int64_t _lastExceptionFrame = 0;
    uint32_t _exceptionCount = 0;

    int _listener = -1;
    // Exceptions are logged on any thread. Of those of one frame only the first can be reported.
    std::mutex _access;
    std::optional<LogEntry> _exception;
};
