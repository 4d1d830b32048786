#include "ui/LaterFloors.h"

#include <atomic>
#include <memory>
#include <optional>

#include "assets/AssetBundleManager.h"
#include "base/Files.h"
#include "base/Log.h"
#include "engine/content/Workers.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Sprite.h"
#include "engine/sound/SoundGroup.h"

namespace {

struct PictureLoad {
    std::atomic<bool> IsDone = false;
    std::optional<Picture> Result;
};

// From the folders of the content packs.
Routine LoadSprite(std::string spritePath, std::function<void(Asset<Sprite>)> callback, std::string) {
    auto load = std::make_shared<PictureLoad>();
    Workers::Run([load, spritePath] {
        try {
            if (auto file = Files::Read(Files::Join(Files::ContentFolder(), spritePath + ".png")))
                load->Result = Picture::Decode(*file);
        } catch (const std::exception& error) {
            Log::Error(spritePath + ": " + error.what() + "; it is not shown.");
        }
        load->IsDone = true;
    });
    co_await WaitUntil([load] { return load->IsDone.load(); });
    callback(load->Result ? Make<Sprite>(Make<Texture>(std::move(*load->Result), spritePath)) : nullptr);
}

void PlayGroup(const std::string& eventName) {
    if (auto group = SoundGroup::Find(eventName))
        group->Play();
}

}  // namespace

void (*LaterFloors::PlayGenericEvent)(const std::string&) = &PlayGroup;
void (*LaterFloors::PlayFxSfxAudio)(const std::string&, int) = [](const std::string& name, int) { PlayGroup(name); };
void (*LaterFloors::StopEvent)(const std::string&) = [](const std::string& name) {
    if (auto group = SoundGroup::Find(name))
        group->Stop();
};
Routine (*LaterFloors::RequestImageSprite)(std::string, std::function<void(Asset<Sprite>)>, std::string) = &LoadSprite;
void (*LaterFloors::SetLoadingWinActive)(bool, const std::string&, bool, bool, bool,
                                         float) = [](bool, const std::string&, bool, bool, bool, float) {};
void (*LaterFloors::MoveMainMenuTab)(int) = [](int) {};
void (*LaterFloors::MoveMainMenuPage)(int) = [](int) {};
void (*LaterFloors::ShowInputHardware)(bool) = [](bool) {};
LaterFloors::Decks (*LaterFloors::GetDecks)() = [] { return Decks{}; };
void (*LaterFloors::DeleteDeck)(int64_t, std::function<void(bool)>) = [](int64_t, std::function<void(bool)> callback) {
    callback(false);
};
void (*LaterFloors::KickSpectators)(const std::string&) = [](const std::string&) {};
void (*LaterFloors::PlayerExitGameRequested)() = [] {};
void (*LaterFloors::StopMatch)(bool) = [](bool) {};
void (*LaterFloors::RequestOptOut)(WhenAnswered) = [](WhenAnswered callback) { callback(false); };
void (*LaterFloors::RequestOptIn)(WhenAnswered) = [](WhenAnswered callback) { callback(false); };
void (*LaterFloors::DoE3Reset)() = [] {};
void (*LaterFloors::GetLegalDocument)(const std::string&, LegalTextType, std::function<void(const std::string&)>) =
    [](const std::string&, LegalTextType, std::function<void(const std::string&)> callback) { callback(""); };
void (*LaterFloors::ShowLegalText)(const std::string&, bool) = [](const std::string&, bool) {};
void (*LaterFloors::ShowGlossaryWindow)() = [] {};
void (*LaterFloors::HideGlossaryWin)() = [] {};
void (*LaterFloors::ShowLoadingProgress)(int, int) = [](int, int) {};
int (*LaterFloors::NumDownloading)() = [] {
    return AssetBundleManager::HasDownloadingStarted() ? AssetBundleManager::NumDownloading() : 0;
};
std::string (*LaterFloors::PopDownloadError)() = &AssetBundleManager::PopError;
