/*
 * Follows the loading of game content frame by frame, from a fake asset source through the binary
 * or JSON reader to the configuration that GameManager holds. A load moves on when Update is
 * called and has ended once that returns true, whether or not it succeeded. The cases cover
 * success, missing or unreadable assets, a refused device and a load dropped halfway. The last
 * tests exercise the loaders and the waiting loop without GameManager.
 */
#include "config/loading/GameConfigurationLoad.h"

#include <gtest/gtest.h>

#include <thread>

#include "base/ClassWide.h"
#include "config/GameManager.h"
#include "config/binary/BinaryWriter.h"
#include "tests/support/config/TestSource.h"

namespace {

// Knows one asset, which takes some frames to arrive.
class TestAssets : public GameConfigAssets {
public:
    std::string Requested;
    bool IsKnown = true;
    // Null stands for an asset that arrives with nothing in it.
    std::shared_ptr<const std::string> Bytes;
    int Frames = 3;

    // Records the path even when the asset is unknown. The returned asset refers back to this
    // object, which therefore has to outlive it.
    std::shared_ptr<GameConfigAsset> Load(const std::string& path, const std::string& extension) override {
        Requested = path + "." + extension;
        return IsKnown ? std::make_shared<Asset>(*this) : nullptr;
    }

private:
    struct Asset : GameConfigAsset {
        explicit Asset(TestAssets& assets) : Assets(assets) {}
        // Each question counts as a frame: starting from 3, the answers are false, false, true.
        // The count lives in TestAssets and is not reset, so a second load from the same object is
        // done at the first question.
        bool IsDone() const override { return --Assets.Frames <= 0; }
        std::shared_ptr<const std::string> Bytes() const override { return Assets.Bytes; }

        TestAssets& Assets;
    };
};

class GameConfigurationLoadTest : public testing::Test {
protected:
    // The body runs before the members are destroyed, so the class-wide state goes while _source
    // and _assets still exist.
    ~GameConfigurationLoadTest() override { ClassWideBase::ResetAll(); }

    void LoadAll(GameConfigurationLoad& load) {
        // Yielding gives the reading thread a chance to run between two frames.
        while (!load.Update())
            std::this_thread::yield();
    }

    // Writes the content with the real binary writer, so these tests always read the current
    // format and need no stored file.
    static std::shared_ptr<const std::string> OneCard() {
        auto card = Make<Card>();
        card->ResourceId.Id = 7;
        card->Name = "Fox";
        auto set = Make<CardSet>();
        set->Cards = {card};
        GameConfiguration content;
        content.CardCollection = {set};
        return std::make_shared<std::string>(WriteBinaryForm(content));
    }

    TestSource _source;
    // Nothing hands this object to the manager, yet its loads ask it: creating it is enough to
    // make it the asset source.
    TestAssets _assets;
    GameManager& _manager = GameManager::Instance();
};

}  // namespace

TEST_F(GameConfigurationLoadTest, ContentArrivesAtOnceAndWhole) {
    _assets.Bytes = OneCard();
    auto load = _manager.Initialize();
    EXPECT_EQ(_assets.Requested, "AppBase/GameConfiguration/bin/little_endian_game_configuration.bytes");
    // The asset needs three questions, so the first Update cannot finish. Until the load ends,
    // callers see a new configuration that has default lanes but no cards.
    EXPECT_FALSE(load->Update());
    EXPECT_FALSE(_manager.Config->initialized);
    EXPECT_FALSE(_manager.HasCards());
    EXPECT_TRUE(_manager.GetLane(CardLaneType::Default));

    LoadAll(*load);
    EXPECT_TRUE(_manager.Config->initialized);
    EXPECT_TRUE(_manager.HasCards());
    EXPECT_EQ(_manager.GetCard(7), _manager.GetCard("Fox"));
    EXPECT_FALSE(_manager.GetLane(CardLaneType::Default)) << "the shipped form has no lane triggers";
}

TEST_F(GameConfigurationLoadTest, AMatchOnThisDeviceBringsTheRulesOfCardsToo) {
    _assets.Bytes = OneCard();
    LoadAll(*_manager.Initialize());
    EXPECT_TRUE(_manager.GetCard(7)->Auras.empty());
    // The binary content has card 7 without auras. The full load reads the JSON source and brings
    // the aura to the card of the same id.
    _source.Write("CardCollection/Core.json", R"({"Cards": [{"ResourceId": {"Id": 7}, "Auras": [{}]}]})");
    _manager.Config->EnsureFullConfigurationLoad();
    EXPECT_EQ(_manager.GetCard(7)->Auras.size(), 1);
}

TEST_F(GameConfigurationLoadTest, FailedLoadEndsWithoutCards) {
    struct {
        const char* Name;
        bool IsKnown;
        std::shared_ptr<const std::string> Bytes;
        // The start of the expected message; empty means that no error may be reported at all.
        std::string Error;
    } cases[] = {
        {"unknown", false, nullptr, "FAILED TO LOAD GAME CONFIG ASSET: little_endian_game_configuration"},
        {"empty", true, nullptr, ""},
        {"not in the binary form", true, std::make_shared<std::string>("no content"), "exception: "},
        {"only a part", true, std::make_shared<std::string>(WriteBinaryForm(CardSet())), "exception: "},
    };
    for (auto& [name, isKnown, bytes, error] : cases) {
        SCOPED_TRACE(name);
        // The cases share one source, so errors of the case before would spoil the count below.
        _source.Errors.clear();
        _assets.IsKnown = isKnown;
        _assets.Bytes = bytes;
        LoadAll(*_manager.Initialize());
        // This flag says that loading is over, not that it worked; whether there is content is a
        // separate question to HasCards.
        EXPECT_TRUE(_manager.Config->initialized);
        EXPECT_FALSE(_manager.HasCards());
        // Has to be an ASSERT, because the next check reads the first error and must not run when
        // there is none.
        ASSERT_EQ(_source.Errors.size(), error.empty() ? 0 : 1);
        if (!error.empty())
            EXPECT_TRUE(_source.Errors[0].starts_with(error)) << _source.Errors[0];
    }
}

TEST_F(GameConfigurationLoadTest, RefusesDevicesOfTheOtherByteOrder) {
    auto config = Make<GameConfiguration>();
    // Passing the byte order in lets the test pose as another device. The refusal comes before
    // anything is requested, as the empty path below shows, and still marks the configuration as
    // initialized.
    GameConfigurationLoad load(config, std::endian::big);
    LoadAll(load);
    EXPECT_TRUE(load.IsDeviceRefused());
    EXPECT_TRUE(config->initialized);
    EXPECT_EQ(_assets.Requested, "");
    EXPECT_EQ(_source.Errors,
              (std::vector<std::string>{"GameConfig Load Failed: Big Endian devices are not supported."}));
}

TEST_F(GameConfigurationLoadTest, MayBeDroppedWhileTheThreadReads) {
    // The asset is done at the first question, so the single Update below can already start the
    // reading.
    _assets.Frames = 0;
    _assets.Bytes = OneCard();
    // How far the thread gets before the load is dropped differs from run to run, so several
    // rounds are made. Whatever it has read by then must not reach the configuration.
    for (int i = 0; i < 20; i++) {
        auto load = _manager.Initialize();
        load->Update();
        load = nullptr;
        EXPECT_FALSE(_manager.Config->initialized);
    }
}

TEST_F(GameConfigurationLoadTest, WithoutAJobManagerTheLoaderReadsByItself) {
    _assets.Bytes = OneCard();
    Ptr<GameConfiguration> content;
    // The missing job manager is the null argument. The result reaches the callback in the Update
    // that returns true, so content must still be null after each one that returns false.
    GameConfigBinaryAssetLoader loader(
        nullptr, "content", [&](const auto& loaded) { content = loaded; }, std::endian::little);
    while (!loader.Update())
        EXPECT_FALSE(content);
    EXPECT_EQ(content->CardCollection.size(), 1);

    _assets.Bytes = std::make_shared<std::string>("no content");
    // Called directly, the read passes its exception on to the caller.
    EXPECT_ANY_THROW(loader.GetAssetData());
}

// In each frame, each loader tells how many it still needs.
TEST(WaitOnLoads, EndsOneFrameAfterTheLastLoader) {
    struct Loader : IGameConfigAssetLoader {
        Loader(int frames, std::string& story) : Frames(frames), Story(story) {}
        bool Update() override {
            Story += std::to_string(Frames);
            // True just once, when the count hits 0. Asked again, it would go below zero and never
            // report an end, so the waiter must let go of a finished loader.
            return --Frames == 0;
        }
        int Frames;
        std::string& Story;
    };
    std::string story;
    WaitOnLoads waiter;
    for (int frames : {3, 1, 2})
        waiter.Add(std::make_unique<Loader>(frames, story));
    while (waiter.MoveNext())
        story += ' ';
    // The first frame asks 3, 1 and 2, and the middle loader ends. The second asks 2 and 1, the
    // third the last 1. MoveNext still returns true in that frame, hence the final space; the
    // fourth call asks nobody and returns false.
    EXPECT_EQ(story, "312 21 1 ");
}

TEST(GameConfigJSONLoader, HandsOverASectionOnceItIsThere) {
    TestAssets assets;
    assets.Bytes = std::make_shared<const std::string>("[3, 4]");
    std::vector<int32_t> section;
    // Constructing the loader already requests the asset, before any Update.
    GameConfigJSONLoader<std::vector<int32_t>> loader("numbers", [&](auto loaded) { section = loaded; });
    EXPECT_EQ(assets.Requested, "AppBase/GameConfiguration/numbers.json");
    while (!loader.Update())
        EXPECT_TRUE(section.empty());
    EXPECT_EQ(section, (std::vector{3, 4}));
}
