#include "app/results/EndGameWin.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/ranked/BattleVictoriesWin.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Quests.h"
#include "services/features/progress/Rewards.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"

using EndGameType = SettingsData::EndGameType;

namespace {

constexpr const char* _shaderColorName = "_GlowColor";
constexpr const char* _shaderDissolveName = "_dissolveamount";
constexpr const char* EdgeFadeStartSfxName_ = "Constellation_Transition_Intro";
constexpr const char* EdgeFadeEndSfxName_ = "Constellation_Transition_Rank";

bool WasAgainstPeople() {
    const RetryMatchRequestData& last = *SettingsManager::Instance()->LastRetryMatchRequestData;
    return last.MatchMode == MatchMode::VersusBattle ||
           (last.MatchMode == MatchMode::PracticeBattle && last.MatchType == MatchType::Multi);
}

}  // namespace

DESCRIBE(EndGameWin) {
    FIELD(_bgImg);
    FIELD(_titleImage);
    FIELD(_titleLbl);
    FIELD(_victorySprite);
    FIELD(_defeatSprite);
    FIELD(_levelUpSprite);
    FIELD(_loadingUi);
    FIELD(_battleVictoriesWin);
    FIELD(_levelSection);
    FIELD(_lvlLbl);
    FIELD(_xpGainedLbl);
    FIELD(_progressBar);
    FIELD(_progessBarLbl);
    FIELD(_levelUpLbl);
    FIELD(_clickAnywhereBtn);
    FIELD(_clickAnywhereLbl);
    FIELD(_victoryColor);
    FIELD(_defeatColor);
    FIELD(_victoryTitleColor);
    FIELD(_defeatTitleColor);
    FIELD(_disolveTime);
}

void EndGameWin::Created() {
    _bgImg->SetMaterial(_bgImg->Material()->Copy());
    _clickAnywhereBtn->OnClick.Add(this, &EndGameWin::HandleClickAnywhere);
    if (PlatformUtils::IsMobilePlatform())
        _clickAnywhereLbl->SetKey("endGameWin.message.tapanywhere");
    QuorrinWindow& window = *GetComponent<QuorrinWindow>();
    window.SubmitHandler = window.CancelHandler = [this](UiEvent& event) {
        event.Use();
        HandleClickAnywhere();
    };
}

// --- The result ---

void EndGameWin::Show(EndGameType result) {
    _endGameType = result;
    if (result == EndGameType::Lose || result == EndGameType::SpecatorLose) {
        AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::EndGameLose);
        Present(_defeatSprite, _defeatColor, _defeatTitleColor, "com.gorsefendigital.brisel.gameover.LoseTitle", 0.1f);
    } else {
        AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::EndGameWin);
        Present(_victorySprite, _victoryColor, _victoryTitleColor, "com.gorsefendigital.brisel.gameover.WinTitle",
                0.1f);
    }
}

void EndGameWin::Present(const Asset<Sprite>& backdrop, const Colour& glow, const Colour& titleTint,
                         const char* titleKey, float delay) {
    _bgImg->SetSprite(backdrop);
    _bgImg->Material()->SetColour(_shaderColorName, glow);
    _bgImg->Material()->SetFloat(_shaderDissolveName, 1);
    Tween::MaterialFloat(_bgImg->Material(), _shaderDissolveName, 0,
                         {.Seconds = _disolveTime, .Delay = delay, .Curve = Curve::EaseOut});
    Tween::Colour(*_titleImage, titleTint, {.Seconds = _disolveTime, .Delay = 0.1f, .Curve = Curve::EaseOut});
    _titleLbl->SetKey(titleKey);
    AudioPlaybackManager::PlayFxSfxAudio(EdgeFadeStartSfxName_, 0);
}

void EndGameWin::SetLoadingActive(bool isLoading) {
    _phase = isLoading ? Phase::Loading : Phase::Shown;
    _loadingUi->SetActive(isLoading);
    if (!isLoading)
        AnimationUtils::PlayFadeInAnimation(_clickAnywhereLbl->Object(), {.Delay = 3});
}

// --- What it has brought ---

void EndGameWin::UpdateXpUi() {
    if (_endGameType == EndGameType::Win && WasAgainstPeople())
        ShowVictories();
    int32_t before = ServicesManager::Instance()->Profile->ProfileDescription().xp;
    int32_t gained = ClaimExperience();
    if (gained <= 0)
        return;
    _xpGainedLbl->SetText(FormatLocalized(Localized("endGameWin.xpGained"), gained));
    StartRoutine(FillLevelBar(ProfileUtils::CalculateXpData(before), ProfileUtils::CalculateXpData(before + gained)));
}

void EndGameWin::ShowVictories() {
    const ServicesManager& services = *ServicesManager::Instance();
    if (!services.Profile->IsReady() || !services.Rewards->IsReady())
        return Log::Warning("Trying to show battle victories widget before data is on client.");
    AnimationUtils::PlayFadeInAnimation(_battleVictoriesWin->Object());
    _battleVictoriesWin->UpdateUi(services.Profile->ProfileDescription(), services.Rewards->RewardDescriptions());
}

int32_t EndGameWin::ClaimExperience() {
    Rewards& rewards = *ServicesManager::Instance()->Rewards;
    int32_t gained = 0;
    std::vector<RewardId> ids;
    bool isOfStory = false;
    for (const RewardDescription& reward : rewards.RewardDescriptions()) {
        // The window of quests claims these, when it shows them as completed.
        if (reward.source == RewardSource::Quest)
            continue;
        for (const RewardPassDescription& pass : reward.rewardPasses) {
            if (pass.claimed || pass.rewardContainerType != RewardContainerType::None)
                continue;
            gained += pass.xp;
            RewardId& id = ids.emplace_back();
            id.rewardId = reward.rewardId;
            id.passIndex = pass.rewardPassIndex;
            isOfStory |= reward.source == RewardSource::Campaign;
        }
    }
    if (ids.empty())
        return 0;
    rewards.AcceptReward(ids, [isOfStory](const auto& results) {
        Log::Info(results ? "Containerless reward claimed." : "Containerless reward claim came back with null");
        // The first story matches bring quests.
        if (isOfStory)
            ServicesManager::Instance()->Quests->Refresh();
    });
    return gained;
}

Routine EndGameWin::FillLevelBar(ProfileUtils::CalculatedXpData before, ProfileUtils::CalculatedXpData after) {
    bool isLevelUp = before.Lvl != after.Lvl;
    _showLevelUp = isLevelUp;
    _lvlLbl->SetText(std::to_string(before.Lvl));
    _levelUpLbl->SetText(std::to_string(after.Lvl));
    ShowBar(static_cast<float>(before.RelativeXp), before.XpToLevel);
    AnimationUtils::PlayFadeInAnimation(*_levelSection);
    co_await WaitSeconds(1);
    if (isLevelUp) {
        co_await FillBar(before.RelativeXp, before.XpToLevel, before.XpToLevel);
        co_await SwapLevel(after.Lvl);
    }
    bool startsAnew = isLevelUp || after.RelativeXp < before.RelativeXp;
    co_await FillBar(startsAnew ? 0 : before.RelativeXp, after.RelativeXp, after.XpToLevel);
}

Routine EndGameWin::FillBar(int32_t from, int32_t to, int32_t full) {
    Answer<> filled;
    Tween::Value(*this, static_cast<float>(to), [=, this](float value) { ShowBar(value, full); },
                 {.From = static_cast<float>(from), .Seconds = 0.5f, .Curve = Curve::EaseIn, .OnEnd = filled});
    co_await filled;
}

Routine EndGameWin::SwapLevel(int32_t level) {
    CanvasGroup& number = *_lvlLbl->GetComponent<CanvasGroup>();
    Answer<> gone, landed;
    Tween::Alpha(number, 0, {.Seconds = 0.1f, .Delay = 0.1f, .OnEnd = gone});
    co_await gone;
    _lvlLbl->SetText(std::to_string(level));
    Tween::Alpha(number, 1, {.Seconds = 0.2f, .Delay = 0.1f, .Curve = Curve::EaseInOut});
    Tween::Scale(_lvlLbl->Transform(), {1, 1, 1},
                 {.From = Vector3(3, 3, 1), .Seconds = 0.3f, .Curve = Curve::EaseInOut, .OnEnd = landed});
    co_await landed;
}

void EndGameWin::ShowBar(float value, int32_t full) {
    // The last level needs nothing more.
    _progressBar->SetFillAmount(full > 0 ? value / static_cast<float>(full) : 1);
    _progessBarLbl->SetText(Format("{0}/{1}", static_cast<int32_t>(std::ceil(value)), full));
}

// --- Leaving ---

void EndGameWin::HandleClickAnywhere() {
    if (_phase != Phase::Shown)
        return;
    _phase = Phase::Dissolving;
    if (!_showLevelUp)
        AudioPlaybackManager::FadeBgMusicVolumeOut(_disolveTime);
    AudioPlaybackManager::PlayFxSfxAudio(EdgeFadeEndSfxName_, 0);
    // Whatever dissolve is still to come would take this one's place.
    Tween::MaterialFloat(_bgImg->Material(), _shaderDissolveName, 1,
                         {.From = _bgImg->Material()->Float(_shaderDissolveName),
                          .Seconds = _disolveTime,
                          .Curve = Curve::EaseInOut,
                          .OnEnd = Bound(this, [this] {
                              if (std::exchange(_showLevelUp, false))
                                  ShowLevelUp();
                              else
                                  OnEndGameWinComplete();
                          })});
}

void EndGameWin::ShowLevelUp() {
    _phase = Phase::Shown;
    AnimationUtils::PlayFadeOutAnimation(_battleVictoriesWin->Object());
    _levelSection->SetActive(false);
    AnimationUtils::PlayStandardInAnimation(*_levelUpLbl->Object().Parent(), {.Delay = 0.3f});
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::LevelUp);
    Present(_levelUpSprite, _defeatColor, _victoryTitleColor, "VictoryCam2.LevelUp", 0.3f);
}
