#include "menu/hints/MenuHints.h"

#include "engine/GameTime.h"
#include "menu/StateMachine.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/Crafting.h"
#include "services/features/progress/CampaignService.h"

namespace {

using enum DoinkerClientEventType;
using NewPlayer::Flag;
using TargetType = DoinkerArrowTargetType;

constexpr float MaxWaitForTargetStabilizeTime_ = 1.5f;

bool CanCraft() {
    Ref<Crafting> crafting = ServicesManager::Instance()->Crafting;
    return crafting && crafting->CurrentCardType() && crafting->CurrentCardType()->CanCraft;
}

bool HasManyExtras() {
    constexpr int32_t ExtrasWorthAHint = 10;
    Crafting& crafting = *ServicesManager::Instance()->Crafting;
    crafting.GenerateSoulTrapExtrasReport(Crafting::SoulTrapPriority::TrapAll);
    const auto& extras = crafting.SoulTrapExtrasReport();
    return extras.numCommon + extras.numRare + extras.numEpic + extras.numLegendary >= ExtrasWorthAHint;
}

bool Always() {
    return true;
}

// Each comes once: for whoever has the one flag, and not yet the other.
constexpr struct {
    MenuHints::Moment Hook;
    bool (*IsDue)();
    Flag Needed;
    Flag Seen;
    DoinkerClientEventType Event;
    TargetType PointsAt = TargetType::None;
    bool IsAboutDialog = false;
} Hints[] = {
    {MenuHints::OnEnterSoloArenaState, Always, Flag::HasUnlockedSoloArena, Flag::HasSeenSoloArenaIntro,
     Menu_EnterSoloArenaState},
    {MenuHints::OnSoloArenaClassSelect, Always, Flag::HasUnlockedSoloArena, Flag::HasSeenSoloArenaClassSelect,
     Menu_SoloArenaState_ClassSelect},
    {MenuHints::OnSoloArenaDraftFirstPick, Always, Flag::HasUnlockedSoloArena, Flag::HasSeenSoloArenaDraftScreen,
     Menu_SoloArenaState_DraftFirstPick},
    {MenuHints::OnSoloArenaDraftSecondPick, Always, Flag::HasUnlockedSoloArena, Flag::HasSeenSoloArenaDraftSecondPick,
     Menu_SoloArenaState_DraftSecondPick},
    {MenuHints::OnSoloArenaDraftPrizePick, Always, Flag::HasUnlockedSoloArena, Flag::HasSeenSoloArenaDraftPrize,
     Menu_SoloArenaState_DraftPrizePick},
    {MenuHints::OnSoloArenaPlayScreenFromNothing, Always, Flag::HasUnlockedSoloArena, Flag::HasSeenSoloArenaPlayScreen,
     Menu_SoloArenaState_PlayScreenFromNothing},
    {MenuHints::OnSoloArenaPlayScreenFromWin, Always, Flag::HasUnlockedSoloArena,
     Flag::HasSeenSoloArenaPlayScreenAfterWin, Menu_SoloArenaState_PlayScreenFromWin},
    {MenuHints::OnSoloArenaPlayScreenFromLoss, Always, Flag::HasUnlockedSoloArena,
     Flag::HasSeenSoloArenaPlayScreenAfterLoss, Menu_SoloArenaState_PlayScreenFromLoss},
    {MenuHints::OnEnterPlayerProfileState, Always, Flag::HasUnlockedMenu, Flag::HasSeenPlayerProfile,
     Menu_EnterPlayerProfileState, TargetType::Menu_PlayerProfileState_TitleStats},
    {MenuHints::OnRewardSoulGemShown, Always, Flag::None, Flag::HasSeenRewardSoulGem, Menu_Rewards_SoulGemShown,
     TargetType::Menu_Rewards_Gems},
    {MenuHints::OnRewardTicketShown, Always, Flag::None, Flag::HasSeenRewardTicket, Menu_Rewards_TicketShown,
     TargetType::Menu_Rewards_Tickets},
    {MenuHints::OnSoulSummonShown, CanCraft, Flag::None, Flag::HasSeenSoulSummon,
     Menu_CollectionDeckBuilder_SoulSummonShown, TargetType::None, true},
    {MenuHints::OnSoulSightViewShown, HasManyExtras, Flag::None, Flag::HasSeenSoulTrapExtras,
     Menu_CollectionDeckBuilder_SoulSightViewShown, TargetType::Menu_DeckEditor_SoulTrapExtraButton},
    {MenuHints::OnDeckEditorTriColorCardAdded, Always, Flag::IsDeckBuilderNoviceTutorialComplete,
     Flag::HasMadeTriColorDeck, Menu_CollectionDeckBuilder_DeckBuilderTriColorCardAdded},
};

}  // namespace

DESCRIBE(MenuHints) {
    FIELD(MenuStateMachine);
}

void MenuHints::OnRegistration() {
    _doinkerManager = GetComponent<MenuOnboardingDoinkerManager>();
    MenuStateMachine->OnStateLeaving.Add(this, &MenuHints::DeactivateAllActiveDoinkers);
    MenuStateMachine->OnStateExited.Add(this, &MenuHints::DeactivateAllActiveDoinkers);
}

Routine MenuHints::SetUpTutorials() {
    co_await WaitUntil(&NewPlayer::IsKnown);
    if (!NewPlayer::IsOnboardingComplete())
        _doinkerManager->Init(PopulateDoinkerEvents());
}

// --- What screens tell ---

void MenuHints::ShowOnce(const std::string& hint, const Target& target) {
    if (!Instance() || !NewPlayer::IsKnown() || DoinkerManager::IsLearnt(hint))
        return;
    DoinkerManager::SetLearnt(hint);
    Instance()->_doinkerManager->ShowInTurn(hint, target);
}

void MenuHints::Tell(Moment moment, Target target, Target second) {
    Ref<MenuHints> hints = Instance();
    if (!hints)
        return;
    hints->TellOnce(moment, target);
    hints->OnTold(moment, target, second);
}

void MenuHints::TellOnce(Moment moment, const Target& target) {
    auto hint = std::ranges::find(Hints, moment, [](const auto& each) { return each.Hook; });
    if (hint == std::end(Hints) || NewPlayer::Has(hint->Seen) || !hint->IsDue() ||
        (hint->Needed != Flag::None && !NewPlayer::Has(hint->Needed)))
        return;
    // The screens of the arena follow each other within one state, and all hints stand in the same place.
    if (hint->Needed == Flag::HasUnlockedSoloArena)
        DeactivateAllActiveDoinkers();
    if (hint->IsAboutDialog)
        ShowWithDialog(hint->Seen, hint->Event, {});
    else if (hint->PointsAt == TargetType::None)
        RaiseOnce(hint->Seen, hint->Event);
    else
        RaiseOnce(hint->Seen, hint->Event, {{hint->PointsAt, target}});
}

// Whoever has finished the first story never needs it.
void MenuHints::OnStoryPickerWinShown(Target storyButton) {
    const int32_t story = NewPlayer::GetOnboardingCampaignId();
    if (NewPlayer::Has(Flag::HasSeenStoryPickerWin) || !CampaignService::GetUserCampaignData(story))
        return;
    if (CampaignService::IsCampaignComplete(story, false))
        NewPlayer::Request(Flag::HasSeenStoryPickerWin);
    else
        Instance()->RaiseOnce(Flag::HasSeenStoryPickerWin, Menu_StoryPickerWinShown,
                              {{TargetType::Menu_StoryPicker_StoryButton, storyButton}});
}

void MenuHints::OnStoryPickerWinHidden() {
    if (Ref<MenuHints> hints = Instance())
        hints->ResetDoinkersByClientEventType(Menu_StoryPickerWinShown);
}

// One at a time; the others wait for later results.
void MenuHints::OnRankedResultWinShown(bool canLoseStars, bool isTopTier, bool hasBonus, bool isSerpent) {
    const std::tuple<bool, Flag, HintEvent> hints[] = {
        {true, Flag::HasSeenRankedResult, Menu_HasSeenRankedResult},
        {canLoseStars, Flag::HasSeenRankedLossEnabledStar, Menu_HasSeenRankedLossEnabledStar},
        {isTopTier, Flag::HasSeenRankedLegendary, Menu_HasSeenRankedLegendary},
        {hasBonus, Flag::HasSeenRankedBonus, Menu_HasSeenRankedBonus},
        {isSerpent, Flag::HasSeenRankedSerpent, Menu_HasSeenRankedSerpent}};
    for (const auto& [applies, flag, event] : hints) {
        if (applies && Instance()->RaiseOnce(flag, event))
            return;
    }
}

bool MenuHints::HasAnyVisibleDoinkers() {
    return Instance() && Instance()->_doinkerManager->HasAnyVisibleDoinkers();
}

bool MenuHints::CheckProgress_IsAnyDeckBuilderTutorialActive() {
    const bool hasLearned = NewPlayer::CheckProgress_IsDeckBuilderNoviceComplete() &&
                            NewPlayer::CheckProgress_IsDeckBuilderAdvancedComplete();
    return !hasLearned && HasAnyVisibleDoinkers();
}

// --- Showing ---

// A hint that still waits for its target would come after the one that is to end it.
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

void MenuHints::ShowWithDialog(Flag flag, HintEvent event, std::initializer_list<Anchor> anchors) {
    _doinkerManager->ShowWithDialog(event, anchors);
    NewPlayer::Request(flag);
}

void MenuHints::RaiseWhenAtRest(HintEvent event, Anchor anchor) {
    _targetWait.Stop();
    _targetWait = StartRoutine(WaitForTargetTransformToStabilize(event, anchor));
}

Routine MenuHints::WaitForTargetTransformToStabilize(HintEvent event, Anchor anchor) {
    const Target& target = anchor.second;
    const float end = GameTime::Now() + MaxWaitForTargetStabilizeTime_;
    for (Vector3 last; target && target->Position() != last && GameTime::Now() < end;) {
        last = target->Position();
        co_await NextFrame();
    }
    if (target)
        _doinkerManager->HandleOnClientEvent(event, {anchor});
}

void MenuHints::DeactivateAllActiveDoinkers() {
    _targetWait.Stop();
    _doinkerManager->DeactivateAllActiveDoinkers();
}

void MenuHints::ResetDoinkersByClientEventType(HintEvent event) {
    _doinkerManager->ResetDoinkersByClientEventType(event);
}
