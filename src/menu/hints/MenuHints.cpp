/*
 * Turns what menu screens report into events for the menu's hint manager, which holds the rules
 * that show and hide hints. Tell first tries the hints that come by themselves, then passes the
 * moment to the lessons through OnTold; lessons answer with Raise, RaiseOnce or RaiseWhenAtRest.
 * Flags of the player's profile keep a hint from coming twice. A single pending wait for a moving
 * target is shared by all of these, and any newer event or change of menu state cancels it.
 */
#include "menu/hints/MenuHints.h"

#include "engine/GameTime.h"
#include "menu/StateMachine.h"
#include "services/features/progress/CampaignService.h"

using enum DoinkerClientEventType;
using NewPlayer::Flag;
using TargetType = DoinkerArrowTargetType;

constexpr float MaxWaitForTargetStabilizeTime_ = 1.5f;

DESCRIBE(MenuHints, MenuStateMachine);

void MenuHints::OnRegistration() {
    _doinkerManager = GetComponent<MenuOnboardingDoinkerManager>();
    MenuStateMachine->OnStateLeaving.Add(this, &MenuHints::DeactivateAllActiveDoinkers);
    MenuStateMachine->OnStateExited.Add(this, &MenuHints::DeactivateAllActiveDoinkers);
    // The purchase picker opens over the screen without a change of state.
    MenuStateMachine->OnSubStateChanged.Add(this, [this](SceneObject&, const std::string& subState) {
        if (subState == State::PurchasePickerSubState)
            DeactivateAllActiveDoinkers();
    });
}

// The rules depend on the player's flags, so they can be built only once those are known. With
// onboarding complete the manager gets no rules at all.
Routine MenuHints::SetUpTutorials() {
    co_await WaitUntil(&NewPlayer::IsKnown);
    if (!NewPlayer::IsOnboardingComplete())
        _doinkerManager->Init(PopulateDoinkerEvents());
}

// --- What screens tell ---

void MenuHints::ShowOnce(const std::string& hint, const Target& target) {
    if (!Instance() || !NewPlayer::IsKnown() || DoinkerManager::IsLearnt(hint))
        return;
    // Reached only when the menu's hints exist and the player is known; a call that comes too
    // early does not use up the hint.
    DoinkerManager::SetLearnt(hint);
    Instance()->_doinkerManager->Show(hint, target);
}

void MenuHints::Tell(Moment moment, Target target, Target second) {
    Ref<MenuHints> hints = Instance();
    if (!hints)
        return;
    hints->TellOnce(HintEvent(moment), target);
    hints->OnTold(moment, target, second);
}

// Whoever has finished the first story never needs this hint.
void MenuHints::OnStoryPickerWinShown(Target storyButton) {
    const int32_t story = NewPlayer::GetOnboardingCampaignId();
    if (NewPlayer::Has(Flag::HasSeenStoryPickerWin) || !CampaignService::GetUserCampaignData(story))
        return;
    if (CampaignService::IsCampaignComplete(story))
        NewPlayer::Request(Flag::HasSeenStoryPickerWin);
    else
        Instance()->RaiseOnce(Flag::HasSeenStoryPickerWin, Menu_StoryPickerWinShown,
                              {{TargetType::Menu_StoryPicker_StoryButton, storyButton}});
}

void MenuHints::OnStoryPickerWinHidden() {
    if (Ref<MenuHints> hints = Instance())
        hints->ResetDoinkersByClientEventType(Menu_StoryPickerWinShown);
}

// Shows one hint at a time; the others wait for later results.
void MenuHints::OnRankedResultWinShown(RankedResult result) {
    const std::tuple<bool, Flag, HintEvent> hints[] = {
        {true, Flag::HasSeenRankedResult, Menu_HasSeenRankedResult},
        {result.CanLoseStars, Flag::HasSeenRankedLossEnabledStar, Menu_HasSeenRankedLossEnabledStar},
        {result.IsTopTier, Flag::HasSeenRankedLegendary, Menu_HasSeenRankedLegendary},
        {result.HasBonus, Flag::HasSeenRankedBonus, Menu_HasSeenRankedBonus},
        {result.IsSerpent, Flag::HasSeenRankedSerpent, Menu_HasSeenRankedSerpent}};
    // The order sets the priority. A player with no flags whose result has CanLoseStars and
    // HasBonus gets the general hint first, the one on lost stars at the next such result, and the
    // one on the bonus after that.
    for (const auto& [applies, flag, event] : hints) {
        if (applies && Instance()->RaiseOnce(flag, event))
            return;
    }
}

bool MenuHints::CheckProgress_IsAnyDeckBuilderTutorialActive() {
    const bool hasLearned = NewPlayer::CheckProgress_IsDeckBuilderNoviceComplete() &&
                            NewPlayer::CheckProgress_IsDeckBuilderAdvancedComplete();
    return !hasLearned && HasAnyVisibleDoinkers() && !Instance()->AreDeckLessonsComplete();
}

// --- Showing ---

// A hint that still waits for its target would come after the event that is to end it.
void MenuHints::Raise(HintEvent event, std::initializer_list<Anchor> anchors) {
    _targetWait.Stop();
    _doinkerManager->HandleOnClientEvent(event, anchors);
}

bool MenuHints::RaiseOnce(Flag flag, HintEvent event, std::initializer_list<Anchor> anchors) {
    if (NewPlayer::Has(flag))
        return false;
    Raise(event, anchors);
    NewPlayer::Request(flag);
    return true;
}

void MenuHints::RaiseWhenAtRest(HintEvent event, Anchor anchor) {
    // Only the latest target is waited for; an earlier hint whose target has not come to rest is
    // dropped.
    _targetWait.Stop();
    _targetWait = StartRoutine(WaitForTargetTransformToStabilize(event, anchor));
}

Routine MenuHints::WaitForTargetTransformToStabilize(HintEvent event, Anchor anchor) {
    const Target& target = anchor.second;
    const float end = GameTime::Now() + MaxWaitForTargetStabilizeTime_;
    // At rest means the same position in two successive frames. A target that keeps moving gets
    // its hint after 1.5 seconds anyway, and one that disappears gets none.
    for (Vector3 last; target && target->Position() != last && GameTime::Now() < end;) {
        last = target->Position();
        co_await NextFrame();
    }
    // Goes to the manager directly, because Raise would stop _targetWait, which is this routine.
    if (target)
        _doinkerManager->HandleOnClientEvent(event, {anchor});
}

void MenuHints::DeactivateAllActiveDoinkers() {
    _targetWait.Stop();
    _doinkerManager->DeactivateAllActiveDoinkers();
}
