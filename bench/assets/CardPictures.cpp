#include <algorithm>
#include <chrono>
#include <ctime>
#include <deque>
#include <filesystem>
#include <thread>

#include <benchmark/benchmark.h>

#include "assets/AssetCatalog.h"
#include "assets/BundlePlatform.h"
#include "assets/CardAssetManager.h"
#include "assets/packing/ContentPacker.h"
#include "base/Files.h"
#include "base/Random.h"
#include "config/Card.h"
#include "engine/Engine.h"
#include "engine/FrameSystem.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Sprite.h"

namespace {

constexpr size_t Count = 500;

// The art of 500 cards. Without a window all work is done by one thread, so that both ways compare.
class CardPictures : public benchmark::Fixture {
public:
    void SetUp(benchmark::State&) override {
        std::vector<std::string> art = Files::List(Files::Join(_realContent, "Common000/Cards/Art"), "*.png");
        Files::MakeFolders(_folder + "/Cards/Art");
        for (size_t i = 0; i < Count; i++) {
            _names.push_back("Cards/Art/" + std::to_string(i));
            std::filesystem::copy_file(art.at(i % art.size()), FileOf(_names.back()));
        }
        Files::SetContentFolder(_folder);
        Files::SetPersistentFolder(_folder + "/player");
        Engine::Start({.IsHeadless = IsHeadless()});
    }
    void TearDown(benchmark::State&) override {
        Engine::End();
        Files::SetContentFolder(_realContent);
        Files::DeleteFolder(_folder);
        _names.clear();
    }

protected:
    virtual bool IsHeadless() const { return true; }
    std::string FileOf(const std::string& name) const { return _folder + "/" + name + ".png"; }

    void StartCatalog() const {
        ContentPacker(_folder, BundlePlatform::Running()).WriteTo(BundlePlatform::ShippedFolder());
        auto bundles = AssetBundleManager::Initialize(BundlePlatform::FolderName(), nullptr);
        auto catalog = SceneObject::Make("AssetCatalog")->AddComponent<AssetCatalog>();
        while (!bundles->IsDone())
            Engine::Step(0.01);
        Engine::Step(0.01);
        auto filling = catalog->StartRoutine(catalog->PopulateAssetFileCatalog());
        while (filling.IsRunning())
            Engine::Step(0.01);
    }

    const std::string _realContent = Files::ContentFolder();
    const std::string _folder = std::filesystem::temp_directory_path() / ("bench-" + Random::Guid());
    std::vector<std::string> _names;
};

BENCHMARK_DEFINE_F(CardPictures, FromFiles)(benchmark::State& state) {
    for (auto _ : state) {
        // All stay in memory, like those from bundles.
        std::vector<Picture> pictures;
        for (const std::string& name : _names)
            pictures.push_back(Picture::Decode(Files::Read(FileOf(name)).value()));
        state.PauseTiming();
        pictures.clear();
        state.ResumeTiming();
    }
}

BENCHMARK_DEFINE_F(CardPictures, FromBundles)(benchmark::State& state) {
    StartCatalog();
    for (auto _ : state) {
        std::vector<AssetCatalog::LoadOperation> loads;
        for (const std::string& name : _names)
            loads.push_back(AssetCatalog::Instance()->LoadAssetFromPathAsync<Sprite>(name));
        while (!std::ranges::all_of(loads, [](const auto& load) { return load->IsDone(); }))
            Engine::Step(0.01);
        for (const auto& load : loads) {
            if (!load->GetAsset<Sprite>())
                state.SkipWithError("A picture is missing");
        }

        state.PauseTiming();
        for (auto& load : loads)
            AssetBundleLoadAssetOperation::Unload(load);
        AssetCache::UnloadUnused();
        state.ResumeTiming();
    }
}

// Of this thread, so that other programs on the machine do not count.
double Milliseconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// Nothing is shown here, and without a graphics card an empty picture takes longer than all the rest.
double beforeDrawing = 0;
const FrameSystem measures(FrameStep::Layout, [] { beforeDrawing = Milliseconds(); });

class MovingCardPictures : public CardPictures {
    // Workers decode, as in the real client.
    bool IsHeadless() const override { return false; }
};

// A player flings the collection: one card a frame comes into view and another one leaves it.
BENCHMARK_DEFINE_F(MovingCardPictures, Scrolling)(benchmark::State& state) {
    constexpr size_t Visible = 18;
    StartCatalog();
    auto pictures = SceneObject::Make("Cards")->AddComponent<CardAssetManager>()->CardImageManager;
    const size_t others = Texture::AllLoaded().size();
    std::deque<CardImageAssetManager::Receipt> shown;
    std::vector<double> frames;
    size_t most = 0, seen = 0, card = 0;
    for (auto _ : state) {
        auto nextFrame = std::chrono::steady_clock::now() + std::chrono::microseconds(16667);
        double start = Milliseconds();
        Card next;
        next.Image = _names[card++ % Count];
        shown.push_back(pictures->LoadCardAssets(next));
        if (shown.size() > Visible) {
            seen += pictures->GetCardSprite(shown.front()) != nullptr;
            pictures->UnloadAsset(shown.front());
            shown.pop_front();
        }
        Engine::Step(1 / 60.0);
        frames.push_back(beforeDrawing - start);
        most = std::max(most, Texture::AllLoaded().size() - others);
        std::this_thread::sleep_until(nextFrame);
    }
    // Virtual machines stop for some milliseconds twice a second, also when nothing happens.
    std::ranges::sort(frames);
    state.counters["slow_frame_ms"] = frames[frames.size() * 95 / 100];
    state.counters["most_pictures"] = static_cast<double>(most);
    state.counters["seen"] = static_cast<double>(seen);
}

BENCHMARK_REGISTER_F(CardPictures, FromFiles)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_REGISTER_F(CardPictures, FromBundles)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_REGISTER_F(MovingCardPictures, Scrolling)->Iterations(Count)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
