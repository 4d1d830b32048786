/*
 * Draws a single day of the reward calendar and plays its effects. SetData stores the reward and
 * fills in the texts, the closed window, the tooltip and, for a day claimed earlier, the mark. The
 * icon is requested when the object is enabled, so the data has to be set before that. The flag
 * for today chooses between the open window and a closed one, and also steers the status text and
 * the snow around the mark. Old marks and a fresh claim share PlayStamp, with different timings.
 */
#include "store/rewards/DailyRewardItem.h"

#include "assets/UIResourceManager.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Lists.h"
#include "config/modes/Goods.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(DailyRewardItem, _toggle, _windows, _rewardIcon, _rewardQtyText, _dayText, _activeIndicator, _signOfToday,
         _signsOfOthers, _claimedIndicator, _claimedMark, _snowSplash, _tooltipTrigger);

namespace {

using Keys = UIResourceManager;
using Visibility = DailyRewardDescription::PreRewardedVisibiliyType;
using PreviewTextRow = std::pair<std::string_view, const char*>;

// A text may have a place for the amount.
constexpr PreviewTextRow PreviewTexts[] = {
    {Keys::RewardDisplayKey_GoldBag_, "loginReward.gold.description"},
    {Keys::RewardDisplayKey_GemBag_, "loginReward.soulGems.description"},
    {Keys::RewardDisplayKey_Tickets_, "loginReward.eventTickets.description"},
    {Keys::RewardDisplayKey_Title_, "loginReward.title.description"},
    {Keys::RewardDisplayKey_CorePack_, "loginReward.corePack.description"},
    {Keys::RewardDisplayKey_CardBack_, "loginReward.cardBack.description"},
    {Keys::RewardDisplayKey_SingleCardCommon_, "loginReward.random.card.common"},
    {Keys::RewardDisplayKey_SingleCardRare_, "loginReward.random.card.rare"},
    {Keys::RewardDisplayKey_SingleCardEpic_, "loginReward.random.card.epic"},
    {Keys::RewardDisplayKey_SingleCardLegendary_, "loginReward.random.card.legendary"},
};

// A delivered reward counts as known even if its visibility still names a mystery. Amount, closed
// window and preview text all depend on this.
bool IsKnown(const DailyRewardDescription& reward) {
    return reward.delivered || reward.preRewardedVisibility == Visibility::Visible;
}

}  // namespace

void DailyRewardItem::SetData(const DailyRewardDescription& reward, int day, bool isClaimable) {
    _reward = reward;
    // Stays true after the claim, when the day is no longer claimable but was delivered today.
    _isTodaysReward = isClaimable || reward.deliveredToday;
    _loginCountToClaim = day;

    _dayText->SetText(std::to_string(day));
    // An unknown reward shows 1, so the number doesn't give away the real amount.
    _rewardQtyText->SetText(std::to_string(IsKnown(reward) ? reward.amount : 1));
    _activeIndicator->SetActive(_isTodaysReward);
    _signOfToday->SetActive(_isTodaysReward);
    _signsOfOthers->SetActive(!_isTodaysReward);
    const float size = _isTodaysReward ? 1.4f : 1;
    _rewardIcon->Transform().SetLocalScale({size, size, 1});
    // The name must match a child of the windows exactly. A known reward uses "Future", the others
    // the name of their visibility; for today no child matches, so all closed windows are off.
    const std::string window = IsKnown(reward) ? "Future" : ToString(reward.preRewardedVisibility);
    for (const Ref<SceneObject>& each : _windows->Children())
        each->SetActive(!_isTodaysReward && each->Name() == window);
    _tooltipTrigger->SetLocalizedMessages({StatusText(), GetRewardLocalizedPreviewText(reward)});
    // Today's claim is left out here, because its mark comes down through PlayClaimAnim when the
    // button is pressed.
    if (reward.delivered && !_isTodaysReward) {
        // The marks of all days appear one after another.
        const float delay = 0.08f * static_cast<float>(day);
        // Darkens the day from clear to 60 percent black. Day 10 begins after 0.8 seconds,
        // together with its mark.
        Tween::Colour(*_claimedIndicator, {0, 0, 0, 0.6f},
                      {.From = Colour{0, 0, 0, 0}, .Seconds = 0.3f, .Delay = delay});
        PlayStamp({.Delay = delay, .FromScale = 2, .SecondsDown = 0.2f, .SecondsBack = 0.1f});
    }
}

void DailyRewardItem::Enabled() {
    // Days count from 1, so 0 means that SetData has not run and there is no reward to load an
    // icon for.
    if (_loginCountToClaim == 0)
        return;
    auto show = [this](const Asset<Sprite>& sprite) {
        _rewardIcon->SetSprite(sprite);
        _rewardIcon->Object().SetActive(true);
    };
    StartRoutine(UIResourceManager::Instance()->GetDailyRewardIcon(_reward, false, Bound(this, show)));
}

void DailyRewardItem::PlayOpening() {
    AudioPlaybackManager::PlayFxSfxAudio("gift_shutters", 0);
    Tween::Scale(_activeIndicator->Transform(), {1, 1, 1},
                 {.From = Vector3(0.55f, 0.9f, 1), .Seconds = SecondsToOpen, .Curve = Curve::EaseOutBack});
}

void DailyRewardItem::PlayClaimAnim() {
    PlayStamp({.Delay = 0, .FromScale = 5, .SecondsDown = SecondsToStamp, .SecondsBack = 0.25f});
    StartRoutine(SoundStamp(SecondsToStamp));
}

// Starts a little early, because the recording must be read first and begins with silence.
Routine DailyRewardItem::SoundStamp(float secondsDown) {
    constexpr float SecondsBefore = 0.1f;
    // For a claim this waits 0.35 - 0.1 = 0.25 seconds. The time given must not be shorter than
    // the lead.
    co_await WaitSeconds(secondsDown - SecondsBefore);
    AudioPlaybackManager::PlayFxSfxAudio("gift_stamp", 0);
}

// Brings the mark down in two scalings, the second timed to begin when the first ends. A claim
// shrinks it from 5 to 0.9 in 0.35 seconds, then lets it spring to 1.5 by 0.6 seconds. The snow
// switches on at the moment of impact, and just for today.
void DailyRewardItem::PlayStamp(const Stamp& stamp) {
    const Vector3 one{1, 1, 1};
    _claimedIndicator->Object().SetActive(true);
    // Invisible at first, so that a mark with a delay doesn't show before its turn.
    _claimedMark->SetAlpha(0);
    Tween::Colour(*_claimedMark, {1, 1, 1, 1}, {.Seconds = 0.3f, .Delay = stamp.Delay});
    Tween::Scale(
        _claimedMark->Transform(), one * 0.9f,
        {.From = one * stamp.FromScale, .Seconds = stamp.SecondsDown, .Delay = stamp.Delay, .Curve = Curve::EaseIn});
    Tween::Scale(_claimedMark->Transform(), one * 1.5f,
                 {.Seconds = stamp.SecondsBack,
                  .Delay = stamp.Delay + stamp.SecondsDown,
                  .Curve = Curve::EaseOutBack,
                  .OnBegin = [this] { _snowSplash->SetActive(_isTodaysReward); }});
}

std::string DailyRewardItem::StatusText() const {
    const std::string key = StatusKey();
    // The text for a coming day needs its number filled in, which a bare key can't carry.
    return key.empty() ? Localized("loginReward.claimCount", _loginCountToClaim) : Localized(key);
}

std::string DailyRewardItem::StatusKey() const {
    if (_isTodaysReward)
        return "loginReward.todaysReward";
    return _reward.delivered ? "loginReward.alreadyClaimed" : "";
}

std::string DailyRewardItem::GetRewardLocalizedPreviewText(const DailyRewardDescription& reward) {
    if (IsKnown(reward)) {
        // The fixed table goes first; a key that it lacks may still be the icon of a card set's
        // packs, which is then named after that set.
        if (auto row = Lists::Find(PreviewTexts, reward.displayKey, &PreviewTextRow::first))
            return Localized(row->second, reward.amount);
        for (const CardSetGoods& set : CardSetGoods::All()) {
            if (set.HasPacks() && set.RewardIcon() == reward.displayKey)
                return Localized(set.PackNameKey(), reward.amount);
        }
    } else if (reward.preRewardedVisibility == Visibility::Mystery) {
        return Localized("loginReward.mystery.description");
    } else if (reward.preRewardedVisibility == Visibility::MysteryCard) {
        return Localized("loginReward.mystery.card.description");
    }
    // Reached by a known reward that neither the table nor a set has, and by a visibility without
    // a text of its own. The raw key then stands in for the description.
    return reward.displayKey;
}

void DailyRewardItem::TriggerSelected() {
    _toggle->OnValueChanged(_toggle->IsOn());
}

void DailyRewardItem::OnSelect(UiEvent&) {
    // With a gamepad, moving the focus to a day is enough to choose it and so to change the
    // preview.
    if (SettingsManager::UseGamepad())
        _toggle->SetOn(true);
}

void DailyRewardItem::OnSubmit(UiEvent&) {
    if (SettingsManager::UseGamepad())
        OnGamepadSubmit();
}
