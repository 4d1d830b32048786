/*
 * Times the copying of an object template and its loading, once from YAML and once from a packed
 * file. The fixture writes the YAML text from Window into a temporary folder of its own and starts
 * the engine on it. Each round undoes its work while the clock is paused, so the next one starts
 * from the same state.
 */
#include <filesystem>

#include <benchmark/benchmark.h>

#include "base/Files.h"
#include "base/Random.h"
#include "engine/Engine.h"
#include "engine/content/AssetCache.h"
#include "engine/content/BundleFile.h"
#include "engine/content/ObjectTemplate.h"

namespace {

// A window of 100 objects, each with three components beside its rectangle.
std::string Window() {
    constexpr const char* Object =
        "rect: {size: [200, 50]}, components: {Image: {colour: \"#FF8000\"}, Button: {targetGraphic: .}, "
        "LayoutElement: {preferredWidth: 200}}";
    std::string text = std::string("Window: {") + Object + ", children: {\n";
    // The window itself, 9 rows and 9 * 10 cells make 1 + 9 + 90 = 100 objects.
    for (int row = 0; row < 9; row++) {
        text += "  Row " + std::to_string(row) + ": {" + Object + ", children: {\n";
        for (int cell = 0; cell < 10; cell++)
            text += "    Cell " + std::to_string(cell) + ": {" + Object + "},\n";
        text += "  }},\n";
    }
    return text + "}}";
}

class WindowBench : public benchmark::Fixture {
public:
    void SetUp(benchmark::State&) override {
        Files::MakeFolders(_folder + "/templates");
        Files::Write(_folder + "/templates/Window.yaml", Window());
        Files::SetContentFolder(_folder);
        Engine::Start({.IsHeadless = true});
    }
    void TearDown(benchmark::State&) override {
        Engine::End();
        Files::DeleteFolder(_folder);
    }

protected:
    void Load(benchmark::State& state) {
        for (auto _ : state) {
            benchmark::DoNotOptimize(AssetCache::Load<ObjectTemplate>("Window"));
            state.PauseTiming();
            // The loaded template was held by nobody after its statement, so it is dropped from
            // the cache here. Otherwise the next round would find it there and measure no loading.
            AssetCache::UnloadUnused();
            Engine::Step(0.01);
            state.ResumeTiming();
        }
    }

    std::string _folder = std::filesystem::temp_directory_path() / ("bench-" + Random::Guid());
};

BENCHMARK_DEFINE_F(WindowBench, Copy)(benchmark::State& state) {
    // Held for the whole loop, so that only the copying is timed and the template stays loaded.
    auto window = AssetCache::Load<ObjectTemplate>("Window");
    for (auto _ : state) {
        auto copy = SceneObject::Copy(window);
        state.PauseTiming();
        // Removed at once, so that copies do not pile up and slow down later rounds.
        SceneObject::DestroyNow(copy);
        Engine::Step(0.01);
        state.ResumeTiming();
    }
}

BENCHMARK_DEFINE_F(WindowBench, LoadYaml)(benchmark::State& state) {
    Load(state);
}

BENCHMARK_DEFINE_F(WindowBench, LoadPacked)(benchmark::State& state) {
    // Packs the same YAML file that SetUp wrote, so both ways of loading give the same window.
    BundleWriter writer;
    writer.AddFile(_folder, "templates/Window.yaml");
    Files::MakeFolders(_folder + "/bundles");
    Files::Write(Files::Join(_folder, ContentSource::PackedFiles), writer.Finish());
    Files::SetContentFolder(_folder + "/.");  // another name, so that the folder is looked at anew
    Load(state);
}

// Nine repetitions, each with its own SetUp and TearDown, of which only the summary is printed,
// the median among it.
void Median(benchmark::internal::Benchmark* bench) {
    bench->Unit(benchmark::kMillisecond)->Repetitions(9)->ReportAggregatesOnly();
}
BENCHMARK_REGISTER_F(WindowBench, Copy)->Name("Copy a template of 100 objects with 300 components")->Apply(Median);
BENCHMARK_REGISTER_F(WindowBench, LoadYaml)->Name("Load it from YAML")->Apply(Median);
BENCHMARK_REGISTER_F(WindowBench, LoadPacked)->Name("Load it from its packed form")->Apply(Median);

}  // namespace
