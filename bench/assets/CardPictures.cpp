/*
 * Measures how fast the pictures of cards get into memory: decoded straight from PNG files, loaded
 * from bundles through the catalog, and loaded while rows of cards scroll by. SetUp copies art
 * into a temporary folder, makes that the content folder and starts the engine; TearDown takes all
 * of it back. The benchmarks with bundles first call StartCatalog, which packs the folder and
 * steps the engine until the catalog is filled. MovingCardPictures reuses this setup with another
 * engine and a small scene.
 */
#include <algorithm>
#include <chrono>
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
#include "bench/engine/ThreadTime.h"
#include "config/cards/Card.h"
#include "engine/Engine.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Picture.h"
#include "engine/draw/SpriteRenderer.h"

namespace {

constexpr size_t Count = 500;

// The art of 500 cards. Without a window all work is done by one thread, so that both ways compare.
class CardPictures : public benchmark::Fixture {
public:
    void SetUp(benchmark::State&) override {
        // There must be at least one picture, because the index below is taken modulo their
        // number.
        std::vector<std::string> art = Files::List(Files::Join(_realContent, "Common000/Cards/Art"), "*.png");
        Files::MakeFolders(_folder + "/Cards/Art");
        for (size_t i = 0; i < Count; i++) {
            _names.push_back("Cards/Art/" + std::to_string(i));
            // Repeats the art when there is less than needed: with 120 pictures, card 130 gets a
            // copy of picture 10. Each copy has its own name and so counts as a picture of its
            // own.
            std::filesystem::copy_file(art.at(i % art.size()), FileOf(_names.back()));
        }
        Files::SetContentFolder(_folder);
        Files::SetPersistentFolder(_folder + "/player");
        // Starts after the folders are set, with the options of the derived class if it has its
        // own.
        Engine::Start(Options());
    }
    void TearDown(benchmark::State&) override {
        // The engine ends before the folder it works in is deleted.
        Engine::End();
        Files::SetContentFolder(_realContent);
        Files::DeleteFolder(_folder);
        // The library may run the same fixture object several times to find a number of
        // iterations. Without this, the second run would have 1,000 names, each of them twice.
        _names.clear();
    }

protected:
    virtual EngineOptions Options() const { return {.IsHeadless = true}; }
    std::string FileOf(const std::string& name) const { return _folder + "/" + name + ".png"; }

    void StartCatalog() const {
        ContentPacker(_folder, BundlePlatform::Running()).WriteTo(BundlePlatform::ShippedFolder());
        auto bundles = AssetBundleManager::Initialize(BundlePlatform::FolderName(), nullptr);
        auto catalog = SceneObject::Make("AssetCatalog")->AddComponent<AssetCatalog>();
        // Loading moves on as the engine steps, so waiting means stepping.
        while (!bundles->IsDone())
            Engine::Step(0.01);
        Engine::Step(0.01);
        auto filling = catalog->StartRoutine(catalog->PopulateAssetFileCatalog());
        while (filling.IsRunning())
            Engine::Step(0.01);
    }

    // Read when the fixture is made, before SetUp sets another content folder. SetUp finds the art
    // with it, and TearDown restores it.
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
        // Freeing 500 pictures is not part of reading them.
        state.PauseTiming();
        pictures.clear();
        state.ResumeTiming();
    }
}

BENCHMARK_DEFINE_F(CardPictures, FromBundles)(benchmark::State& state) {
    // Outside the loop, so that packing and filling the catalog are not timed.
    StartCatalog();
    for (auto _ : state) {
        // All loads are requested before the first step, so they can overlap instead of waiting
        // for each other.
        std::vector<AssetCatalog::LoadOperation> loads;
        for (const std::string& name : _names)
            loads.push_back(AssetCatalog::Instance()->LoadAssetFromPathAsync<Sprite>(name));
        while (!std::ranges::all_of(loads, [](const auto& load) { return load->IsDone(); }))
            Engine::Step(0.01);
        for (const auto& load : loads) {
            if (!load->GetAsset<Sprite>())
                state.SkipWithError("A picture is missing");
        }

        // Lets everything go while the clock stands, so that the next pass has to load the
        // pictures again.
        state.PauseTiming();
        for (auto& load : loads)
            AssetBundleLoadAssetOperation::Unload(load);
        AssetCache::UnloadUnused();
        state.ResumeTiming();
    }
}

class MovingCardPictures : public CardPictures {
    // Workers decode, as in the real client. Everything is drawn, but small: without a graphics card, that takes longer
    // than all the rest.
    EngineOptions Options() const override { return {.DrawsInMemory = true, .Width = 64, .Height = 64}; }

protected:
    // Four rows of five: 20 cards are in view.
    static constexpr size_t Row = 5, Visible = 4 * Row;

    void StartScene() {
        StartCatalog();
        auto camera = SceneObject::Make("Camera")->AddComponent<Camera>();
        camera->SetOrthographic(true);
        camera->Transform().SetLocalPosition({0, 0, -10});
        for (size_t i = 0; i < Visible; i++)
            _cards.push_back(SceneObject::Make("Card")->AddComponent<SpriteRenderer>());
        _pictures = SceneObject::Make("Pictures")->AddComponent<CardAssetManager>()->CardImageManager;
    }

    // Answers how many cards left the view before their pictures were there.
    size_t ShowRow(size_t first) {
        // Asks for five new pictures, then drops the oldest until 20 are left. The first four rows
        // drop nothing; from the fifth on, 25 become 20. A card that leaves without a sprite adds
        // 1. First has to be a multiple of Row below Count, so that the last index is 499 at most.
        size_t unseen = 0;
        for (size_t i = first; i < first + Row; i++) {
            Card next;
            next.Image = _names[i];
            _shown.push_back(_pictures->LoadCardAssets(next));
        }
        for (; _shown.size() > Visible; _shown.pop_front()) {
            unseen += !_pictures->GetCardSprite(_shown.front());
            _pictures->UnloadAsset(_shown.front());
        }
        return unseen;
    }

    void Draw() {
        // Sprites are fetched anew in each frame, because a picture may have arrived since the
        // last one and a new row moves all cards to other renderers. ShowRow keeps _shown within
        // the 20 renderers.
        for (size_t i = 0; i < _shown.size(); i++)
            _cards[i]->SetSprite(_pictures->GetCardSprite(_shown[i]));
        Engine::Step(1 / 60.0);
    }

private:
    std::vector<Ref<SpriteRenderer>> _cards;
    Ref<CardImageAssetManager> _pictures;
    // The oldest is in front. A receipt stays here until its picture is unloaded.
    std::deque<CardImageAssetManager::Receipt> _shown;
};

// A player flings the collection, again and again: a row comes into view and another one leaves it.
BENCHMARK_DEFINE_F(MovingCardPictures, Scrolling)(benchmark::State& state) {
    StartScene();
    // Textures that were there before the first card; they are subtracted below.
    const size_t others = Texture::AllLoaded().size();
    std::vector<std::vector<double>> frames(Count);
    size_t most = 0, unseen = 0, frame = 0;
    for (auto _ : state) {
        // Sixty frames a second. The sleep at the end of the loop gives the workers the time
        // between frames that they would have in the client.
        auto nextFrame = std::chrono::steady_clock::now() + std::chrono::microseconds(16667);
        double start = ThreadMilliseconds();
        size_t card = frame++ % Count;
        // A new row every fifth frame, twelve in a second. After card 499 it starts again with
        // card 0.
        if (card % Row == 0)
            unseen += ShowRow(card);
        Draw();
        // Taken before the sleep, which therefore counts only towards the benchmark's own time and
        // not towards slowest_frame_ms.
        frames[card].push_back(ThreadMilliseconds() - start);
        most = std::max(most, Texture::AllLoaded().size() - others);
        std::this_thread::sleep_until(nextFrame);
    }
    // The median of all passes: room for the first pictures is made only once, and virtual machines stop for some
    // milliseconds twice a second, also when nothing happens, but never twice at the same card.
    double slowest = 0;
    for (auto& passes : frames) {
        std::ranges::sort(passes);
        // With 5 * Count iterations each card has five passes, and index 2 is the median. Fewer
        // than Count iterations would leave lists empty, and this access would be invalid.
        slowest = std::max(slowest, passes[passes.size() / 2]);
    }
    state.counters["slowest_frame_ms"] = slowest;
    state.counters["most_pictures"] = static_cast<double>(most);
    state.counters["unseen"] = static_cast<double>(unseen);
}

BENCHMARK_REGISTER_F(CardPictures, FromFiles)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_REGISTER_F(CardPictures, FromBundles)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_REGISTER_F(MovingCardPictures, Scrolling)
    ->Iterations(5 * Count)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

}  // namespace
