/*
 * Watches the running client for two kinds of trouble: it unloads unused assets when the system is
 * short of memory, and sends logged exceptions to error reporting. The log listener only puts an
 * exception aside under a lock, and EachFrame fetches and sends it.
 */
#include "app/FaultWatch.h"

#include <utility>

#include "engine/GameTime.h"
#include "engine/content/AssetCache.h"
#include "services/core/ErrorReporting.h"
#include "services/core/ServicesManager.h"

DESCRIBE(FaultWatch) {}

void FaultWatch::Begin() {
    if (!Instance())
        SceneObject::Make("FaultWatch")->AddComponent<FaultWatch>();
}

void FaultWatch::OnRegistration() {
    Object().KeepOverSceneChanges();
    // The listener holds a pointer to this component, so Destroyed has to remove it.
    _listener = Log::AddListener([this](const LogEntry& entry) { Note(entry); });
}

void FaultWatch::Destroyed() {
    Log::RemoveListener(_listener);
}

// --- Memory ---

void FaultWatch::LowMemory() {
    constexpr double UnloadCooldown = 3;
    Log::Info("WARNING: Application received low memory warning from OS");
    // A negative time means that nothing was unloaded yet. Warnings within three seconds of the
    // last unloading are only logged.
    if (_lastUnloadTime >= 0 && GameTime::RealSinceStart() - _lastUnloadTime <= UnloadCooldown)
        return;
    AssetCache::UnloadUnused();
    _lastUnloadTime = GameTime::RealSinceStart();
}

// --- Exceptions ---

void FaultWatch::Note(const LogEntry& entry) {
    if (entry.Level != LogLevel::Exception)
        return;
    std::lock_guard lock(_access);
    // The first exception since the last frame is kept, and those that follow it are dropped.
    if (!_exception)
        _exception = entry;
}

void FaultWatch::EachFrame() {
    constexpr int64_t FramesBetweenReports = 60;
    std::optional<LogEntry> exception;
    {
        std::lock_guard lock(_access);
        // Emptied in every frame, even if no report may be sent now, so an exception that comes
        // too soon after a report is dropped, not sent late. The lock ends before the sending, and
        // logging threads wait only for this exchange.
        exception = std::exchange(_exception, std::nullopt);
    }
    auto services = ServicesManager::Instance();
    if (!exception || !services || !services->ErrorReporting || _exceptionCount > MostExceptions ||
        GameTime::FrameNumber() - _lastExceptionFrame < FramesBetweenReports)
        return;
    _lastExceptionFrame = GameTime::FrameNumber();
    std::string report = "RUNTIME EXCEPTION:\n" + exception->Text + "\n" + exception->Stack + "\n";
    // The report that passes the limit is still sent, with the note. If the limit were 5, the
    // sixth would carry it, and the check above would stop the seventh.
    if (++_exceptionCount > MostExceptions)
        report += "Exception limit exceed, reporting disabled for this client\n";
    services->ErrorReporting->SendErrorReport(report);
}
