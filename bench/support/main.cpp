#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

#include <benchmark/benchmark.h>

#include "base/Log.h"

namespace {

// Why a run has failed, or none. Debian 12 still has older names.
template <typename Run>
const std::string* ErrorOf(const Run& run) {
    if constexpr (requires { run.skipped; })
        return run.skipped ? &run.skip_message : nullptr;
    else
        return run.error_occurred ? &run.error_message : nullptr;
}

// One figure a line. Of repeated runs only the median is shown.
class FigureReporter : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return true; }

    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            if (const std::string* error = ErrorOf(run)) {
                std::printf("%s: %s\n", run.benchmark_name().c_str(), error->c_str());
                Failed = true;
            } else if (run.repetitions <= 1 || run.aggregate_name == "median") {
                Print(run);
            }
        }
        std::fflush(stdout);
    }

    bool Failed = false;

private:
    static void Print(const Run& run) {
        std::string name = run.run_name.str();
        std::printf("%s %.4g %s\n", name.c_str(), run.GetAdjustedRealTime(),
                    benchmark::GetTimeUnitString(run.time_unit));
        for (const auto& [counter, value] : run.counters)
            std::printf("%s %s %.4g\n", name.c_str(), counter.c_str(), value.value);
    }
};

}  // namespace

int main(int argc, char** argv) {
    // Figures only: nobody listens, so no loudspeaker is looked for, and of the log only mistakes are shown.
    setenv("ALSOFT_DRIVERS", "null", false);
    Log::SetConsole(false);
    Log::AddListener([](const LogEntry& entry) {
        if (entry.Level >= LogLevel::Error)
            std::fprintf(stderr, "%s\n", entry.Text.c_str());
    });
    benchmark::Initialize(&argc, argv);
    FigureReporter reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
    return reporter.Failed;
}
