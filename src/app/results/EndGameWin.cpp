/*
 * Presents the outcome of a match as a lit circle that opens over a dark view of the same picture,
 * books what the match has earned, and closes the circle when the player presses. Show chooses a
 * look, which Present and OpenCircle draw; it has to come before UpdateXpUi, which reads the kept
 * result. A press counts once loading has ended and the opened picture has been seen. CloseCircle
 * then ends in OnEndGameWinComplete or, after a new level, in a second round of Present. _phase
 * and _showLevelUp carry this from one callback to the next.
 */
#include "app/results/EndGameWin.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/motion/Animator.h"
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
#include "ui/controls/FirstLook.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"

using EndGameType = SettingsData::EndGameType;

namespace {

constexpr const char* _shaderColorName = "_GlowColor";
constexpr const char* _shaderDissolveName = "_dissolveamount";
// How far the farthest corner of the backdrop is from the lamp, in widths of the backdrop.
constexpr float CircleReach = 0.62f;
constexpr const char* EdgeFadeStartSfxName_ = "Constellation_Transition_Intro";
constexpr const char* EdgeFadeEndSfxName_ = "Constellation_Transition_Rank";

// A VersusBattle counts whatever its match type, a PracticeBattle only as Multi. VersusArena is
// not among them, so an arena win shows no counted victories.
bool WasAgainstPeople() {
    const ClientMatchRequest& last = SettingsManager::Instance()->LastRetryMatchRequestData->Request;
    return last.matchMode == MatchMode::VersusBattle ||
           (last.matchMode == MatchMode::PracticeBattle && last.matchType == MatchType::Multi);
}

}  // namespace

DESCRIBE(EndGameWin, _places, _bgImg, _behindImg, _veil, _titleImage, _titleLbl, _victorySprite, _defeatSprite,
         _levelUpSprite, _victoryRibbon, _defeatRibbon, _loadingUi, _battleVictoriesWin, _levelSection, _lvlLbl,
         _xpGainedLbl, _goldSection, _goldGainedLbl, _goldEarnedSection, _progressBar, _progessBarLbl, _oldLevelLbl,
         _levelUpLbl, _clickAnywhereBtn, _clickAnywhereLbl, _victoryColor, _defeatColor, _victoryTitleColor,
         _defeatTitleColor, _disolveTime);

void EndGameWin::Created() {
    // Each image needs a material of its own: Present gives the two opposite reaches and
    // OpenCircle opposite dissolve values, and on a shared material the last value set would hold
    // for both.
    for (const Ref<Image>& image : {_bgImg, _veil})
        image->SetMaterial(image->Material()->Copy());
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
    // Everything but the two defeats takes the other branch, so SpectatorWin and even None are
    // drawn as a victory.
    if (result == EndGameType::Lose || result == EndGameType::SpecatorLose) {
        AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::EndGameLose);
        Present({.Place = "Defeat",
                 .Lamp = {0.5f, 0.39f},
                 .Backdrop = _defeatSprite,
                 .Ribbon = _defeatRibbon,
                 .Glow = _defeatColor,
                 .TitleTint = _defeatTitleColor,
                 .TitleKey = "com.gorsefendigital.brisel.gameover.LoseTitle"});
    } else {
        AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::EndGameWin);
        Present({.Place = "Victory",
                 .Lamp = {0.5f, 0.7f},
                 .Backdrop = _victorySprite,
                 .Ribbon = _victoryRibbon,
                 .Glow = _victoryColor,
                 .TitleTint = _victoryTitleColor,
                 .TitleKey = "com.gorsefendigital.brisel.gameover.WinTitle"});
    }
}

void EndGameWin::Present(const Look& look) {
    _places->Play(look.Place);
    _behindImg->SetSprite(look.Backdrop);
    _bgImg->SetSprite(look.Backdrop);
    // Without a backdrop, 1 by 1 stands in, so that no missing sprite is read. A picture of 1600
    // by 900 gives 900 / 1600 = 0.5625 below, its height in widths, the unit that CircleReach uses
    // too.
    const Vector2 size = look.Backdrop ? look.Backdrop->Size() : Vector2(1, 1);
    for (const Ref<Image>& image : {_bgImg, _veil}) {
        // Both images get the same lamp and proportions, so that they share one circle. The reach
        // differs in its sign: 0.62 for the veil, -0.62 for the lit picture.
        const float reach = image == _veil ? CircleReach : -CircleReach;
        image->Material()->SetColour(_shaderColorName, look.Glow);
        image->Material()->SetVector("_Centre", {look.Lamp.x, look.Lamp.y, size.y / size.x, reach});
    }
    OpenCircle(look.Delay);
    _titleImage->SetSprite(look.Ribbon);
    Tween::Colour(*_titleImage, look.TitleTint, {.Seconds = _disolveTime, .Delay = 0.1f, .Curve = Curve::EaseOut});
    _titleLbl->SetKey(look.TitleKey);
    AudioPlaybackManager::PlayFxSfxAudio(EdgeFadeStartSfxName_, 0);
}

void EndGameWin::OpenCircle(float delay) {
    _veil->Object().SetActive(true);
    _bgImg->Object().SetActive(true);
    _bgImg->Material()->SetFloat(_shaderDissolveName, 1);
    _veil->Material()->SetFloat(_shaderDissolveName, 0);
    Tween::MaterialFloat(_bgImg->Material(), _shaderDissolveName, 0,
                         {.Seconds = _disolveTime, .Delay = delay, .Curve = Curve::EaseOut});
    auto opened = [this] {
        // The same picture behind them is enough now. That one can't dissolve, so nothing has to be painted below it.
        _veil->Object().SetActive(false);
        _bgImg->Object().SetActive(false);
        // Started only when the circle is open, so that HasBeenSeen in HandleClickAnywhere speaks
        // of the whole picture.
        _clickAnywhereBtn->GetComponent<FirstLook>()->Await();
    };
    Tween::MaterialFloat(
        _veil->Material(), _shaderDissolveName, 1,
        {.Seconds = _disolveTime, .Delay = delay, .Curve = Curve::EaseOut, .OnEnd = Bound(this, opened)});
}

// Sets no starting values but runs on from the open state, which HandleClickAnywhere ensures by
// ignoring presses while the veil is active. Both images stay active afterwards, so presses are
// dropped until another opening has ended.
void EndGameWin::CloseCircle(std::function<void()> onEnd) {
    _veil->Object().SetActive(true);
    _bgImg->Object().SetActive(true);
    Tween::MaterialFloat(_veil->Material(), _shaderDissolveName, 0,
                         {.Seconds = _disolveTime, .Curve = Curve::EaseInOut});
    Tween::MaterialFloat(_bgImg->Material(), _shaderDissolveName, 1,
                         {.Seconds = _disolveTime, .Curve = Curve::EaseInOut, .OnEnd = std::move(onEnd)});
}

// Loading blocks HandleClickAnywhere. For spectators EndGameState calls this with false alone,
// which leads out of the initial Loading.
void EndGameWin::SetLoadingActive(bool isLoading) {
    _phase = isLoading ? Phase::Loading : Phase::Shown;
    _loadingUi->SetActive(isLoading);
    if (!isLoading)
        AnimationUtils::PlayFadeInAnimation(_clickAnywhereLbl->Object(), {.Delay = 3});
}

// --- What it has brought ---

// The level for that experience. On the highest one nothing more is needed.
static ProfileUtils::CalculatedXpData LevelAt(int32_t xp) {
    ProfileUtils::CalculatedXpData level = ProfileUtils::CalculateXpData(xp);
    if (level.Lvl == ProfileUtils::MaxLevel)
        level.XpToLevel = 0;
    return level;
}

void EndGameWin::UpdateXpUi() {
    // Has to come first: ShowGold checks whether the victories are on screen to choose the place
    // for the gold, and the widget gets the rewards before ClaimGain sends the claim for them.
    if (_endGameType == EndGameType::Win && WasAgainstPeople())
        ShowVictories();
    const ProfileStruct& profile = Services().Profile->ProfileDescription();
    // A copy from before the claim, since `profile` is a reference and may change later. With 950
    // before and 100 gained, the bar runs from LevelAt(950) to LevelAt(1050).
    const int32_t before = profile.xp;
    const Gain gained = ClaimGain();
    if (gained.Gold > 0) {
        const std::string amount = "+" + Localized("loginReward.gold.description", gained.Gold);
        _goldGainedLbl->SetText(amount);
        ShowGold(*_goldSection, amount);
    } else if (_endGameType == EndGameType::Win && profile.dailyGold >= BattleVictoriesWin::MostDailyGold) {
        // Tells a winner why there is no gold: the daily limit is reached. A win below the limit
        // shows no gold line.
        ShowGold(*_goldEarnedSection, Localized("endGameWin.goldEarned"));
    }
    if (gained.Experience <= 0)
        return;
    _xpGainedLbl->SetText(Localized("endGameWin.xpGained", gained.Experience));
    StartRoutine(FillLevelBar(LevelAt(before), LevelAt(before + gained.Experience)));
}

void EndGameWin::ShowGold(SceneObject& plate, const std::string& line) {
    // Beside the counted victories, a third plate would stand before those who cheer.
    if (_battleVictoriesWin->Object().IsActive())
        return _battleVictoriesWin->ShowGold(line);
    AnimationUtils::PlayFadeInAnimation(plate);
}

void EndGameWin::ShowVictories() {
    // Without this data the widget stays hidden, and ShowGold then falls back on the plates.
    if (!Services().Profile->IsReady() || !Services().Rewards->IsReady())
        return Log::Warning("Trying to show battle victories widget before data is on client.");
    AnimationUtils::PlayFadeInAnimation(_battleVictoriesWin->Object());
    _battleVictoriesWin->UpdateUi(Services().Profile->ProfileDescription(), Services().Rewards->RewardDescriptions());
}

// Adds up the unclaimed passes and claims them in a single call. The sums come from the
// descriptions, so the bar can start without waiting for the answer. Two open passes, one with 40
// experience and one with 25 gold, give {40, 25} and two ids.
EndGameWin::Gain EndGameWin::ClaimGain() {
    Rewards& rewards = *Services().Rewards;
    Gain gained;
    std::vector<RewardId> ids;
    bool isOfStory = false;
    for (const RewardDescription& reward : rewards.RewardDescriptions()) {
        // Rewards of quests are claimed by the window that shows them as completed.
        if (reward.source == RewardSource::Quest)
            continue;
        for (const RewardPassDescription& pass : reward.rewardPasses) {
            if (pass.claimed || pass.rewardContainerType != RewardContainerType::None)
                continue;
            gained.Experience += pass.xp;
            gained.Gold += pass.gold;
            RewardId& id = ids.emplace_back();
            id.rewardId = reward.rewardId;
            // The pass's own index, not its place in this loop, so that skipped passes don't shift
            // the later ones.
            id.passIndex = pass.rewardPassIndex;
            isOfStory |= reward.source == RewardSource::Campaign;
        }
    }
    if (ids.empty())
        return gained;
    // The callback captures a flag and not the window, which may be gone when the answer comes. It
    // refreshes the quests even after a null answer.
    rewards.AcceptReward(ids, [isOfStory](const auto& results) {
        Log::Info(results ? "Containerless reward claimed." : "Containerless reward claim came back with null");
        // Matches of the first story may bring new quests.
        if (isOfStory)
            Services().Quests->Refresh();
    });
    return gained;
}

Routine EndGameWin::FillLevelBar(ProfileUtils::CalculatedXpData before, ProfileUtils::CalculatedXpData after) {
    bool isLevelUp = before.Lvl != after.Lvl;
    // Set before the first wait, so that a press while the bar is still filling leads to the new
    // level too.
    _showLevelUp = isLevelUp;
    _lvlLbl->SetText(std::to_string(before.Lvl));
    _oldLevelLbl->SetText(std::to_string(before.Lvl));
    _levelUpLbl->SetText(std::to_string(after.Lvl));
    ShowBar(static_cast<float>(before.RelativeXp), before.XpToLevel);
    _levelSection->SetActive(true);
    co_await WaitSeconds(1);
    // From level 4 with 80 of 100 to level 5 with 30 of 150, the bar goes from 80 to 100, the
    // number changes, and the bar goes from 0 to 30. Several levels at once take one swap: from 4
    // to 6 the number changes straight to 6.
    if (isLevelUp) {
        co_await FillBar(before.RelativeXp, before.XpToLevel, before.XpToLevel);
        co_await SwapLevel(after.Lvl);
    }
    // Once the highest level is full, its experience counts on from 0.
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
    const Curve strongEaseInOut{{{0, 0, 0}, {0.5f, 0.5f, 3}, {1, 1, 0}}};
    CanvasGroup& number = *_lvlLbl->GetComponent<CanvasGroup>();
    Answer<> gone, landed;
    Tween::Alpha(number, 0, {.Seconds = 0.1f, .Delay = 0.1f, .OnEnd = gone});
    co_await gone;
    _lvlLbl->SetText(std::to_string(level));
    // The fade takes 0.1 + 0.2 = 0.3 seconds, as long as the scale below, so waiting for `landed`
    // covers both.
    Tween::Alpha(number, 1, {.Seconds = 0.2f, .Delay = 0.1f, .Curve = strongEaseInOut});
    Tween::Scale(_lvlLbl->Transform(), {1, 1, 1},
                 {.From = Vector3(3, 3, 1), .Seconds = 0.3f, .Curve = strongEaseInOut, .OnEnd = landed});
    co_await landed;
}

void EndGameWin::ShowBar(float value, int32_t full) {
    // On the last level nothing more is needed, and the bar is full.
    _progressBar->SetFillAmount(full > 0 ? value / static_cast<float>(full) : 1);
    // Rounded up in the text but not in the bar: 29.2 of 150 reads 30/150 at a fill of about 0.19.
    _progessBarLbl->SetText(full > 0 ? Format("{0}/{1}", static_cast<int32_t>(std::ceil(value)), full) : "");
}

// --- Leaving ---

void EndGameWin::HandleClickAnywhere() {
    // Nobody has seen the result yet: the press was for the table.
    const bool isSeen = !_veil->Object().IsActive() && _clickAnywhereBtn->GetComponent<FirstLook>()->HasBeenSeen();
    if (_phase != Phase::Shown || !isSeen)
        return;
    // Set before the circle closes: click, submit and cancel all come here, and a second press
    // must not start the closing again.
    _phase = Phase::Dissolving;
    if (!_showLevelUp)
        AudioPlaybackManager::FadeBgMusicVolumeOut(_disolveTime);
    AudioPlaybackManager::PlayFxSfxAudio(EdgeFadeEndSfxName_, 0);
    // CloseCircle brings _bgImg back with the old picture right after this, so the old result
    // shrinks away and uncovers the new one.
    if (_showLevelUp)
        _behindImg->SetSprite(_levelUpSprite);
    CloseCircle(Bound(this, [this] {
        // The flag is cleared as it is read, so the press after the level-up finds it false and
        // completes the window.
        if (std::exchange(_showLevelUp, false))
            ShowLevelUp();
        else
            OnEndGameWinComplete();
    }));
}

void EndGameWin::ShowLevelUp() {
    // Allows presses again, though HandleClickAnywhere still ignores them until the new circle is
    // open and the veil inactive.
    _phase = Phase::Shown;
    AnimationUtils::PlayFadeOutAnimation(_battleVictoriesWin->Object());
    _levelSection->SetActive(false);
    _goldSection->SetActive(false);
    _goldEarnedSection->SetActive(false);
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::LevelUp);
    // With the glow of a defeat, which is meant, and the title of a victory.
    Present({.Place = "LevelUp",
             .Lamp = {0.5f, 0.636f},
             .Backdrop = _levelUpSprite,
             .Ribbon = _victoryRibbon,
             .Glow = _defeatColor,
             .TitleTint = _victoryTitleColor,
             .TitleKey = "VictoryCam2.LevelUp",
             .Delay = 0.3f});
}
