/*
 * Stages the entrance and exit of the chapter choice around an optional skin per campaign.
 * LoadCustomSkin has to finish before Show if the skin is to appear, because Show looks it up
 * among the loaded ones and otherwise goes straight to the panel. With a skin, the way in leads
 * through a black screen and the skin's animation before the panel comes. _showInProgress spans
 * that whole sequence and turns away a second Show until the panel's animation has ended or the
 * window is disabled.
 */
#include "story/episodes/EpisodeSelectWin.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Answer.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "services/features/progress/CampaignService.h"
#include "story/episodes/EpisodeSelectPanel.h"
#include "ui/loading/LoadingScreenManager.h"

constexpr const char* AnimStateEnter_ = "Enter";
constexpr const char* AnimStateIdle_ = "Idle";
constexpr const char* AnimStateExiting_ = "Exiting";
constexpr float ForegroundFadeInDuration_ = 0.5f;
constexpr float ForegroundFadeOutDuration_ = 1;

DESCRIBE(EpisodeSelectWin, _episodeSelectPanel, _foregroundFader, _skinContainer);

// --- Skins ---

bool EpisodeSelectWin::NeedsToLoadCampaignSkin(const Campaign& campaignContent) const {
    return !campaignContent.EpisodeSelectSkin.empty() && !_customSkins.contains(campaignContent.ResourceId.Id);
}

// Takes the campaign by value so that it outlives the wait. A failed load leaves no entry in
// _customSkins, so NeedsToLoadCampaignSkin stays true and the load can be tried again.
Routine EpisodeSelectWin::LoadCustomSkin(Ptr<Campaign> campaignContent) {
    const int32_t id = campaignContent->ResourceId.Id;
    auto load = AssetCache::Begin<ObjectTemplate>(campaignContent->EpisodeSelectSkin);
    co_await load;
    if (auto skin = load->Get<ObjectTemplate>())
        _customSkins[id] = SceneObject::Copy(skin, _skinContainer.Get());
    else
        Log::Error(Format(
            "EpisodeSelectWin.LoadCustomSkin() failed to load resource. campaignId:{0}, Campaign.EpisodeSelectSkin:{1}",
            id, campaignContent->EpisodeSelectSkin));
}

// When the animation ends, the skin stays in its last pose.
Routine EpisodeSelectWin::PlaySkinAnimation(Ref<SceneObject> skin, bool isEntering) {
    const char* last = isEntering ? AnimStateIdle_ : AnimStateExiting_;
    Ref<Animator> animator = skin->GetComponentInChildren<Animator>();
    // A skin without an animator or without these states has nothing to play, and the caller goes
    // on at once.
    if (!animator || !animator->HasState(AnimStateEnter_, 0) || !animator->HasState(last, 0))
        co_return;
    // An earlier run left the speed at 0 to hold the last pose.
    animator->SetSpeed(1);
    animator->Play(isEntering ? AnimStateEnter_ : AnimStateExiting_, 0);
    // Entering ends as soon as the idle state is reached; exiting has to play its state to the
    // end, at a normalised time of 1. A skin that is switched off ends the wait too, since its
    // animation might never get there.
    while (skin->IsActive() && !(animator->IsIn(last) && (isEntering || animator->Current().NormalisedTime >= 1)))
        co_await NextFrame();
    animator->SetSpeed(0);
}

// --- Coming and going ---

void EpisodeSelectWin::Show(int32_t campaignId, bool isMastery) {
    if (_showInProgress)
        return Log::Info("EpisodeSelectWin.Show() _showInProgress is true, doing nothing");
    Ptr<Campaign> campaign = CampaignService::FindCampaign(campaignId);
    if (!campaign)
        return Log::Error(
            Format("EpisodeSelectWin.Show() failed to find any campaign content given IUserCampaignData.campaignId:{0}",
                   campaignId));
    _campaignId = campaignId;
    _showInProgress = true;
    // Hides the requested skin as well. ShowWithCustomSkin switches it on again once the screen is
    // black.
    for (const auto& [id, skin] : _customSkins)
        skin->SetActive(false);
    // The instant form also stops a fade left over from an earlier showing, which would otherwise
    // go on changing the alpha.
    ForegroundFadeOut(true);
    _episodeSelectPanel->Hide(true);
    Object().SetActive(true);

    if (auto skin = _customSkins.find(campaignId); skin != _customSkins.end()) {
        StartRoutine(ShowWithCustomSkin(skin->second, isMastery));
        return;
    }
    if (!campaign->EpisodeSelectSkin.empty())
        Log::Warning(Format("EpisodeSelectWin.Show() failed to find custom skin for _campaignId:{0}", campaignId));
    ShowPanel(isMastery);
}

Routine EpisodeSelectWin::ShowWithCustomSkin(Ref<SceneObject> skin, bool isMastery) {
    ForegroundFadeIn({}, true);
    Answer<> black;
    LoadingScreenManager::Blackout(black);
    co_await black;
    // Not awaited: the cover clears for one second while the skin is already playing its entrance.
    ForegroundFadeOut();
    skin->SetActive(true);
    co_await PlaySkinAnimation(skin, true);
    ShowPanel(isMastery);
}

// onComplete is called in both forms, before the return when instant and at the end of the tween
// otherwise.
void EpisodeSelectWin::ForegroundFadeIn(const std::function<void()>& onComplete, bool instant) {
    _foregroundFader->Object().SetActive(true);
    if (!instant) {
        Tween::Alpha(*_foregroundFader, 1, {.From = 0, .Seconds = ForegroundFadeInDuration_, .OnEnd = onComplete});
        return;
    }
    _foregroundFader->SetAlpha(1);
    if (onComplete)
        onComplete();
}

void EpisodeSelectWin::ForegroundFadeOut(bool instant) {
    // An active fader is needed for the tween to be seen; when instant, it goes off right away.
    // The tween's own end switches it off in the other case.
    _foregroundFader->Object().SetActive(!instant);
    if (instant) {
        Tween::StopAll(*_foregroundFader);
        return _foregroundFader->SetAlpha(0);
    }
    Tween::Alpha(*_foregroundFader, 0, {.From = 1, .Seconds = ForegroundFadeOutDuration_, .OnEnd = [this] {
                                            _foregroundFader->Object().SetActive(false);
                                        }});
}

void EpisodeSelectWin::ShowPanel(bool isMastery) {
    _episodeSelectPanel->Show(_campaignId, isMastery, [this] { _showInProgress = false; });
}

// Runs the panel's Show again without the skin's entrance. The three checks keep a late call from
// opening the panel in a closed window or for another campaign.
void EpisodeSelectWin::UpdateEpisodePanelUi(int32_t campaignId, bool isMastery) {
    if (!Object().IsActive())
        Log::Warning("EpisodeSelectWin.UpdateEpisodePanelUi() EpisodeSelectWin is not active");
    else if (!_episodeSelectPanel->Object().IsActive())
        Log::Warning("EpisodeSelectWin.UpdateEpisodePanelUi() _episodeSelectPanel is not active");
    else if (campaignId != _campaignId)
        Log::Warning(
            Format("EpisodeSelectWin.UpdateEpisodePanelUi() _campaignId:{0} is different than given "
                   "userCampaignData.campaignId:{1}, they should be the same!",
                   _campaignId, campaignId));
    else
        ShowPanel(isMastery);
}

Routine EpisodeSelectWin::Hide() {
    if (!Object().IsActive())
        co_return;
    // Stops a ShowWithCustomSkin still under way, which would otherwise bring the panel back
    // during the exit.
    StopAllRoutines();
    _episodeSelectPanel->Hide(false);
    if (auto found = _customSkins.find(_campaignId); found != _customSkins.end()) {
        co_await PlaySkinAnimation(found->second, false);
        Answer<> black;
        LoadingScreenManager::Blackout(black);
        co_await black;
    } else {
        Log::Warning(Format("EpisodeSelectWin.Hide() failed to find loaded custom skin GameObject _campaignId:{0}",
                            _campaignId));
    }
    // If the entrance was stopped above, its callback never cleared _showInProgress. Disabled does
    // so, and the next Show is accepted.
    Object().SetActive(false);
}
