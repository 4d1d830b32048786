/*
 * Shows on each tile what its mode needs and passes on presses. PlayModeItems::UpdateUi hands each
 * tile to UpdateTile, which chooses by mode between tickets, lock, rank and arena run. An arena
 * tile then keeps itself current, as EachFrame repeats ShowArena for the stored arena. The lock
 * flag is shared: ToggleLockedStatus sets it, while the click handler and ShowArena read it.
 */
#include "modes/landing/PlayWinModeSelectItem.h"

#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Arena.h"
#include "services/features/progress/Profile.h"
#include "ui/input/EventTriggers.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/ranks/Ranks.h"

DESCRIBE(PlayWinModeSelectItem, _button, _bgImage, _titleText, _currencyContainer, _currencyText, _lockedOverlay,
         _lockedText, _unlockDescText, _rankText, _icon, _activeIndicator, _isHouse, _hidesTicketsDuringRun);
DESCRIBE(PlayModeItem, ModeType, ItemElement);

namespace {

void SetShown(const Ref<SceneObject>& part, bool isShown) {
    if (part)
        part->SetActive(isShown);
}

// An empty key clears the label instead of being looked up, so a lock without a description does
// not keep the text of an earlier one.
void SetKey(const Ref<LocalizeScrivenTelvo>& label, const std::string& key) {
    if (label)
        key.empty() ? label->SetLocalizedText("") : label->SetKey(key);
}

// Until the profile is ready, the label stays as it was. The rank and the legend position come
// from two different modes of the ladder.
void ShowRank(PlayWinModeSelectItem& tile, const RankLadders::Ladder& ladder) {
    if (!Services().Profile->IsReady())
        return;
    const auto& ratings = Services().Profile->ProfileDescription().ratings;
    tile.SetRank(Ranks::RatingOrDefault(ratings, ladder.RankMode).rank,
                 Ranks::FindPosition(ratings, ladder.LegendMode));
}

void UpdateTile(PlayWinModeSelectItem& tile, PlayModeType mode) {
    using enum PlayModeType;
    // Returning here keeps the ticket count, which HideCurrency below would remove again.
    if (mode == Tournament) {
        tile.ShowCurrency(Services().Profile->ProfileDescription().tickets);
        return tile.ToggleLockedStatus(true, "common.comingsoon");
    }
    // Arena tiles get their tickets back from FollowArena further down, if they are to show them.
    tile.HideCurrency();
    if (mode == RankedPlay) {
        ShowRank(tile, RankLadders::RankedLadder);
    } else if (mode == SoloArena) {
        // This tile has no lock: whoever enters too early is told what opens the arena.
        tile.FollowArena(ArenaType::Solo);
    } else if (mode == VersusArena) {
        const bool isOpen =
            Services().Profile->HasOnboardingProgress(Profile::OnboardingProgressType::HasUnlockedVersusArena);
        // The lock comes before FollowArena, which reads it at once. In the other order that first
        // look would go by the old lock.
        tile.ToggleLockedStatus(!isOpen, "playModeSelect.locked.title", "playModeSelect.unlock.versusArena");
        ShowRank(tile, RankLadders::ArenaLadder);
        tile.FollowArena(ArenaType::Versus);
    }
}

}  // namespace

void PlayWinModeSelectItem::Created() {
    _button->OnClick.Add(this, [this] {
        // A locked tile neither raises the event nor starts the animation.
        if (_isModeLocked)
            return;
        if (_isHouse)
            StepInside();
        OnPressed();
    });
}

void PlayWinModeSelectItem::StepInside() {
    // The press also closes the street, which moves it: this animation begins a moment later to take over.
    constexpr float Nearer = 1.7f, Seconds = 0.3f, Delay = 0.01f;
    // The parent is scaled and moved, not this tile, so all houses of the street move together. It
    // needs a Rectangle.
    Ref<Rectangle> street = Object().Parent()->GetComponent<Rectangle>();
    const Vector3& house = Transform().LocalPosition();
    Tween::Scale(*street, {Nearer, Nearer, 1}, {.Seconds = Seconds, .Delay = Delay, .Curve = Curve::EaseIn});
    // If no screen has opened, the player is back in the street.
    auto leave = [street] {
        // Both tweens inwards have the same delay and length, so the scaling is due to be over as
        // well when this runs. It takes scale one and position zero as the street's place of rest.
        Tween::Scale(*street, Vector3::One, {.Seconds = Seconds, .Curve = Curve::EaseOut});
        Tween::AnchoredPosition(*street, {}, {.Seconds = Seconds, .Curve = Curve::EaseOut});
    };
    // The shift makes up for the scaling. A house at x 100, y 50 lies at 170, 85 once scaled by
    // 1.7; moving the street by -170, -35 brings it to 0, 50. So it is centred sideways and keeps
    // its height.
    Tween::AnchoredPosition(*street, {-Nearer * house.x, (1 - Nearer) * house.y},
                            {.Seconds = Seconds, .Delay = Delay, .Curve = Curve::EaseIn, .OnEnd = leave});
}

void PlayWinModeSelectItem::SetTitle(const std::string& titleKey) {
    SetKey(_titleText, titleKey);
}

void PlayWinModeSelectItem::ShowCurrency(int32_t amount) {
    SetShown(_currencyContainer, true);
    if (_currencyText)
        _currencyText->SetText(std::to_string(amount));
}

void PlayWinModeSelectItem::HideCurrency() {
    SetShown(_currencyContainer, false);
}

void PlayWinModeSelectItem::ToggleActiveIndicator(bool isActive) {
    SetShown(_activeIndicator, isActive);
}

void PlayWinModeSelectItem::FollowArena(ArenaType arena) {
    _arena = arena;
    // Shown at once, so the tile need not wait for the next frame.
    ShowArena();
}

void PlayWinModeSelectItem::ShowArena() {
    const auto services = ServicesManager::Instance();
    // Unknown marks a tile that follows no arena. Without this check, every frame would put
    // tickets on ranked tiles too. Missing services or an unready profile leave the tile as it is.
    if (_arena == ArenaType::Unknown || !services || !services->Profile->IsReady())
        return;
    // A locked tile counts as having no run, and so does a completed run: the indicator goes out
    // and the tickets show.
    const Ptr<ArenaClientInstance> run = _isModeLocked ? nullptr : services->Arena->FindRun(_arena);
    const bool isUnderWay = run && !run->isCompleted;
    ToggleActiveIndicator(isUnderWay);
    if (isUnderWay && _hidesTicketsDuringRun)
        HideCurrency();
    else
        ShowCurrency(services->Profile->ProfileDescription().tickets);
}

void PlayWinModeSelectItem::ToggleLockedStatus(bool isLocked, const std::string& lockedKey,
                                               const std::string& unlockDescriptionKey) {
    _isModeLocked = isLocked;
    SetShown(_lockedOverlay, isLocked);
    // The texts are written only when locking; unlocking leaves them as they were.
    if (isLocked) {
        SetKey(_lockedText, lockedKey);
        SetKey(_unlockDescText, unlockDescriptionKey);
    }
    // A locked icon is drawn at a quarter of its opacity.
    if (_icon)
        _icon->SetColour({1, 1, 1, isLocked ? 0.25f : 1});
}

void PlayWinModeSelectItem::SetRank(int32_t rank, int32_t legendRank) {
    if (!_rankText)
        return;
    // The label may start hidden, so giving a rank also makes it visible.
    _rankText->Object().SetActive(true);
    Ranks::SetRankLabel(*_rankText, rank, legendRank);
}

void PlayModeItems::UpdateUi(std::span<const PlayModeItem> items) {
    for (const PlayModeItem& item : items)
        UpdateTile(*item.ItemElement, item.ModeType);
}

void PlayModeItems::KeepCancel(std::span<const PlayModeItem> items) {
    // Each call adds another trigger to every button, so one call for a set of tiles is enough.
    for (const PlayModeItem& item : items)
        item.ItemElement->GetSelectable()->Object().AddComponent<CancelEventTrigger>()->Handler = [](UiEvent& event) {
            event.Use();
        };
}

Asset<Sprite> PlayModeItems::FindSprite(std::span<const PlayModeItem> items, PlayModeType mode) {
    // If a mode is listed twice, the first tile counts.
    auto item = std::ranges::find(items, mode, &PlayModeItem::ModeType);
    return item == items.end() ? nullptr : item->ItemElement->GetBgImageSprite();
}
