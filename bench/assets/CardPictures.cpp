#include <algorithm>
#include <filesystem>

#include <benchmark/benchmark.h>

#include "assets/AssetCatalog.h"
#include "assets/BundlePlatform.h"
#include "assets/packing/ContentPacker.h"
#include "base/Files.h"
#include "base/Random.h"
#include "engine/Engine.h"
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
        Engine::Start({.IsHeadless = true});
    }
    void TearDown(benchmark::State&) override {
        Engine::End();
        Files::SetContentFolder(_realContent);
        Files::DeleteFolder(_folder);
        _names.clear();
    }

protected:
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

BENCHMARK_REGISTER_F(CardPictures, FromFiles)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_REGISTER_F(CardPictures, FromBundles)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
