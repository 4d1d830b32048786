#pragma once

#include <span>
#include <string>

#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Image.h"
#include "services/features/matches/ArenaType.h"
#include "ui/settings/PlayModeType.h"

class LocalizeScrivenTelvo;

// The tile of a way to play. All but its button and picture may be missing; the template is `ModeTile`.
class PlayWinModeSelectItem : public Component {
    DESCRIBED(PlayWinModeSelectItem, Component)

public:
    // Never raised while the mode is locked.
    Event<> OnPressed;

    void SetTitle(const std::string& titleKey);
    void ShowCurrency(int32_t amount);
    void HideCurrency();
    // Tells that a run is under way.
    void ToggleActiveIndicator(bool isActive);
    // From now on the tile tells that a run in that arena is under way, or else how many tickets the player has.
    void FollowArena(ArenaType arena);
    void ToggleLockedStatus(bool isLocked, const std::string& lockedKey = {},
                            const std::string& unlockDescriptionKey = {});
    bool IsModeLocked() const { return _isModeLocked; }
    void SetRank(int32_t rank, int32_t legendRank);

    Asset<Sprite> GetBgImageSprite() const { return _bgImage->Sprite(); }
    const Ref<Button>& GetSelectable() const { return _button; }

private:
    void Created() override;
    void EachFrame() override { ShowArena(); }
    void ShowArena();
    // The view moves from the street into this house.
    void StepInside();

    Ref<Button> _button;
    Ref<Image> _bgImage;
    Ref<LocalizeScrivenTelvo> _titleText;
    Ref<SceneObject> _currencyContainer;
    Ref<Label> _currencyText;
    Ref<SceneObject> _lockedOverlay;
    Ref<LocalizeScrivenTelvo> _lockedText;
    Ref<LocalizeScrivenTelvo> _unlockDescText;
    Ref<LocalizeScrivenTelvo> _rankText;
    Ref<Image> _icon;
    Ref<SceneObject> _activeIndicator;

    // Drawn as a house, with the other tiles as its street.
    bool _isHouse = false;
    // Unless it does, the tile tells both.
    bool _hidesTicketsDuringRun = true;

    bool _isModeLocked = false;
    ArenaType _arena = ArenaType::Unknown;
};

struct PlayModeItem {
    DESCRIBED(PlayModeItem)
    PlayModeType ModeType = PlayModeType::None;
    Ref<PlayWinModeSelectItem> ItemElement;
};

// What all windows do with their tiles.
namespace PlayModeItems {

// Tickets, runs, locks and ranks, as the player has them now.
void UpdateUi(std::span<const PlayModeItem> items);
// A gamepad's cancel on one of the tiles goes no further.
void KeepCancel(std::span<const PlayModeItem> items);
// None without such a tile.
Asset<Sprite> FindSprite(std::span<const PlayModeItem> items, PlayModeType mode);

}  // namespace PlayModeItems
