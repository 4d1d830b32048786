/*
 * Each time the component is enabled, a routine looks up the avatar by name, loads its sprite and
 * fades it in; disabling stops the routine, so a name set meanwhile counts from the next start.
 */
#include "social/AvatarImage.h"

#include "assets/HeldLoad.h"
#include "config/GameManager.h"
#include "engine/ui/Image.h"
#include "ui/animation/AnimationUtils.h"

DESCRIBE(AvatarImage, _avatarName);

void AvatarImage::Created() {
    _avatarImage = GetComponent<Image>();
}

Routine AvatarImage::LoadPicture() {
    // In seconds. The picture appears after the window around it.
    constexpr float Pause = 0.3f;
    auto config = GameManager::Instance().Config;
    auto avatar = config ? config->AvatarCollection->FindAvatar(_avatarName) : nullptr;
    auto catalog = AssetCatalog::Instance();
    if (!avatar || !catalog)
        co_return;
    // Begins before the pause, so that loading uses that time.
    HeldLoad load(catalog->LoadAssetFromPathAsync<Sprite>(avatar->Image));
    // Hides the previous sprite until the new one fades in.
    _avatarImage->SetAlpha(0);
    co_await WaitSeconds(Pause);
    if (!load.Operation)
        co_return;
    co_await load.Operation;
    auto sprite = load.Operation->GetAsset<Sprite>();
    if (!sprite)
        co_return;
    _avatarImage->SetSprite(sprite);
    _avatarImage->SetColour(Colour::White);
    _avatarImage->SetPreservesAspect(true);
    AnimationUtils::PlayFadeInAnimation(Object());
}
