#include "ui/LaterFloors.h"

#include "engine/content/AssetCache.h"
#include "engine/draw/Sprite.h"

namespace {

Routine LoadSprite(std::string spritePath, std::function<void(Asset<Sprite>)> callback, std::string) {
    auto load = AssetCache::Begin<Sprite>(spritePath);
    co_await load;
    callback(load->Get<Sprite>());
}

}  // namespace

void (*LaterFloors::PlayGenericEvent)(const std::string&) = [](const std::string&) {};
void (*LaterFloors::PlayFxSfxAudio)(const std::string&, int) = [](const std::string&, int) {};
Routine (*LaterFloors::RequestImageSprite)(std::string, std::function<void(Asset<Sprite>)>, std::string) = &LoadSprite;
void (*LaterFloors::SetLoadingWinActive)(bool, const std::string&, bool, bool, bool,
                                         float) = [](bool, const std::string&, bool, bool, bool, float) {};
void (*LaterFloors::MoveMainMenuTab)(int) = [](int) {};
void (*LaterFloors::MoveMainMenuPage)(int) = [](int) {};
