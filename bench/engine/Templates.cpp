#include <benchmark/benchmark.h>

#include "base/Files.h"
#include "engine/Engine.h"
#include "engine/content/AssetCache.h"
#include "engine/content/BundleFile.h"
#include "engine/content/ObjectTemplate.h"

namespace {

class Widget : public Component {
    DESCRIBED(Widget, Component)

public:
    Colour _colour;
    Vector2 _size;
    float _speed = 1;
    std::string _text;
    Ref<Widget> _next;

private:
    void Created() override {}
    void EachFrame() override {}
};
DESCRIBE(Widget) {
    FIELD(_colour);
    FIELD(_size);
    FIELD(_speed);
    FIELD(_text);
    FIELD(_next);
}

class Picture : public Widget {
    DESCRIBED(Picture, Widget)
};
DESCRIBE(Picture) {}

class Caption : public Widget {
    DESCRIBED(Caption, Widget)
};
DESCRIBE(Caption) {}

// A window of 100 objects, each with three components that have text, colour, size and a reference.
std::string Window() {
    constexpr const char* Components =
        "{Widget: {_next: /Window/Row 0, _text: quest.title}, Picture: {_next: ., _colour: \"#FF8000\"}, Caption: "
        "{_size: [1, 2]}}";
    std::string text = std::string("Window:\n  components: ") + Components + "\n  children:\n";
    for (int row = 0; row < 9; row++) {
        text += "    Row " + std::to_string(row) + ":\n      components: " + Components + "\n      children:\n";
        for (int cell = 0; cell < 10; cell++)
            text += "        Cell " + std::to_string(cell) + ": {components: " + Components + "}\n";
    }
    return text;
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
            AssetCache::UnloadUnused();
            Engine::Step(0.01);
            state.ResumeTiming();
        }
    }

    std::string _folder = Files::Join(Files::CacheFolder(), "bench-content");
};

BENCHMARK_DEFINE_F(WindowBench, Copy)(benchmark::State& state) {
    auto window = AssetCache::Load<ObjectTemplate>("Window");
    for (auto _ : state) {
        auto copy = SceneObject::Copy(window);
        state.PauseTiming();
        SceneObject::DestroyNow(copy);
        Engine::Step(0.01);
        state.ResumeTiming();
    }
}

BENCHMARK_DEFINE_F(WindowBench, LoadYaml)(benchmark::State& state) {
    Load(state);
}

BENCHMARK_DEFINE_F(WindowBench, LoadPacked)(benchmark::State& state) {
    BundleWriter writer;
    writer.AddFile(_folder, "templates/Window.yaml");
    Files::Write(Files::Join(_folder, ContentSource::PackedFiles), writer.Finish());
    Files::SetContentFolder(_folder + "/.");  // another name, so that the folder is looked at anew
    Load(state);
}

void Median(benchmark::internal::Benchmark* bench) {
    bench->Unit(benchmark::kMillisecond)->Repetitions(9)->ReportAggregatesOnly();
}
BENCHMARK_REGISTER_F(WindowBench, Copy)->Name("Copy a template of 100 objects with 300 components")->Apply(Median);
BENCHMARK_REGISTER_F(WindowBench, LoadYaml)->Name("Load it from YAML")->Apply(Median);
BENCHMARK_REGISTER_F(WindowBench, LoadPacked)->Name("Load it from its packed form")->Apply(Median);

}  // namespace
