/*
 * Holds the shipped templates against the names that cards, buttons, arena voice lines and music
 * entries ask for. The fixture sets up a client and a fresh configuration, and the tests walk
 * lists in that configuration or the template folder. FindMissing copies one template into the
 * scene, looks each name up through the static SoundGroup::Find and destroys the copy again. A
 * lookup therefore has to come after the copy that brings the sound and before that copy is
 * destroyed.
 */
#include <gtest/gtest.h>

#include "assets/LoadingUtilities.h"
#include "assets/packing/CardShares.h"
#include "base/Files.h"
#include "config/GameManager.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/sound/Playlist.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundGroupLoader.h"
#include "tests/support/engine/TestClient.h"
#include "ui/controls/QuorrinButton.h"

namespace {

// Answers what is missing in the loader of that path.
std::vector<std::string> FindMissing(const std::string& path, const std::vector<std::string>& events) {
    auto loader = AssetCache::Load<ObjectTemplate>(path);
    // A template that can't be loaded is answered with its bare path, so the comparison with an
    // empty list fails even when no name was asked for.
    if (!loader)
        return {path};
    Ref<SceneObject> object = SceneObject::Copy(loader);
    std::vector<std::string> missing;
    for (const std::string& event : events) {
        // An empty name means that nothing is played. A card with four empty names still needs its
        // template to load.
        if (!event.empty() && !SoundGroup::Find(event))
            missing.push_back(path + ": " + event);
    }
    SceneObject::DestroyNow(object);
    return missing;
}

class SoundContent : public testing::Test {
protected:
    // The body runs after the members below are initialised, so it fills the new configuration
    // that config already refers to.
    SoundContent() { GameManager::Instance().Config->LoadSourceGameConfiguration(); }

    TestClient client;
    // GameManager's pointer owns the object behind this reference. A test that puts another
    // configuration there would leave config dangling.
    GameConfiguration& config = *(GameManager::Instance().Config = Make<GameConfiguration>());
};

using Names = std::vector<std::string>;

TEST_F(SoundContent, EachCardHasWhatItPlays) {
    for (const Ptr<CardSet>& set : config.CardCollection) {
        for (const Ptr<Card>& card : set->Cards)
            EXPECT_EQ(FindMissing(FindKindSounds(*card),
                                  {card->PlayCardVO, card->AttackCardVO, card->HitCardVO, card->DeathCardVO}),
                      Names());
    }
}

TEST_F(SoundContent, EachButtonHasWhatItPlays) {
    const std::string folder = Files::Join(Files::ContentFolder(), "templates/");
    // Windows are only collected here and checked in a second pass, because the shared sounds have
    // to be known before the first button is judged, whatever the order of the files.
    std::vector<Asset<ObjectTemplate>> windows;
    for (const std::string& file : Files::List(folder)) {
        // Cuts off the folder and the extension: "x/templates/a/b.ext" becomes "a/b".
        const std::string path = Files::WithoutExtension(file.substr(folder.size()));
        const bool isEverywhere = path.starts_with(LoadingUtilities::GetUiSfxPath(""));
        // A copy makes its sounds known.
        if (isEverywhere)
            SceneObject::Copy(AssetCache::Load<ObjectTemplate>(path));
        else if (path.find("/Audio/") == std::string::npos)
            windows.push_back(AssetCache::Load<ObjectTemplate>(path));
    }
    for (const Asset<ObjectTemplate>& window : windows) {
        // These windows are loaded but not copied, so the names of their own loaders are gathered
        // by hand, inactive ones included.
        Names own;
        for (const auto& loader : window->Root().GetComponentsInChildren<SoundGroupLoader>(Inactive::Include))
            own.push_back(loader->Name());
        for (const auto& button : window->Root().GetComponentsInChildren<QuorrinButton>(Inactive::Include)) {
            for (const char* field : {"_clickAudioName", "_hoverAudioName", "_toggleOnAudioName", "_toggleOffAudioName",
                                      "_nonInteractableAudioName"}) {
                // The field is found by its name and read from the start of the whole object,
                // which is what dynamic_cast to void* gives. The cast to std::string is unchecked,
                // so each field listed above must be of that type.
                const auto& sound = *static_cast<std::string*>(
                    QuorrinButton::StaticClass().FindField(field)->In(dynamic_cast<void*>(button.Get())));
                EXPECT_TRUE(sound.empty() || SoundGroup::Find(sound) || std::ranges::count(own, sound) > 0)
                    << window->Root().Name() << "/" << button->Name() << " " << sound;
            }
        }
    }
}

TEST_F(SoundContent, TheAnnouncerHasWords) {
    for (const Ptr<ArenaVOData>& entry : config.SoloArenaData->VOData) {
        Names lines;
        for (const ArenaWeightedVOAudio& line : entry->WeightedAudio)
            lines.push_back(line.AudioName);
        EXPECT_EQ(
            FindMissing(LoadingUtilities::GetArenaAudioCreatorPath("en_US", entry->ResourceId.UniqueName, 0), lines),
            Names());
    }
}

TEST_F(SoundContent, EveryTriggerAndPlaymatHasMusic) {
    std::vector<Ptr<AudioBgMusicData>> all;
    // New triggers are covered by themselves, while playmats are listed by hand below.
    for (const EnumInfo::Member& trigger : DescribeEnum(AudioBgMusicTriggerType()).Members())
        all.push_back(
            config.AudioPlaybackData->FindBgMusicByTrigger(static_cast<AudioBgMusicTriggerType>(trigger.Value)));
    for (PlaymatType playmat : {PlaymatType::Original, PlaymatType::RealmsOfUmbrath})
        all.push_back(config.AudioPlaybackData->FindBgMusicByPlaymat(playmat));
    for (const Ptr<AudioBgMusicData>& music : all) {
        // Assertions end the test here, since the lines after them use the pointer; the
        // expectations let it go on to the next entry.
        ASSERT_TRUE(music);
        auto loader = AssetCache::Load<ObjectTemplate>(music->PrefabPath);
        ASSERT_TRUE(loader) << music->PrefabPath;
        Ref<SceneObject> object = SceneObject::Copy(loader);
        auto playlist = Playlist::Find(music->Playlist);
        ASSERT_TRUE(playlist) << music->Playlist;
        // Find answers with a position, so 0 is a hit as well.
        EXPECT_GE(playlist->Find(music->StartingClip), 0) << music->StartingClip;
        if (!music->Ambient.empty())
            EXPECT_EQ(FindMissing(LoadingUtilities::GetFxSfxAudioCreatorPath(music->Ambient, 0), {music->Ambient}),
                      Names());
        SceneObject::DestroyNow(object);
    }
}

}  // namespace
