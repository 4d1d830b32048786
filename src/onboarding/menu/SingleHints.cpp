/*
 * Raises the menu's one-off hints and keeps track of which new quests a window has yet to
 * announce. The handlers share one set of flags: each looks at its flag, raises an event for the
 * hint, and the flag keeps that hint from coming back. Arena handlers go through a common gate
 * that also clears the hints on screen. For quests, one method picks the next unannounced quest
 * and another marks it as seen, so the second must follow the first or the same quest is picked
 * again.
 */
#include "onboarding/MenuOnboardingProgress.h"
#include "onboarding/NewPlayerQuests.h"
#include "onboarding/menu/MenuOnboardingDoinkerManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/CampaignService.h"
#include "services/features/progress/Quests.h"

namespace {

using enum DoinkerClientEventType;
using Flag = MenuOnboardingProgress::Flag;

// Those that a window announces, each with the flag that tells it has been.
constexpr struct AnnouncedQuest {
    int32_t Quest;
    Flag Seen;
} AnnouncedQuests[] = {{NewPlayerQuests::CompleteAct2, Flag::HasSeenQuest_CompleteKVLAct2},
                       {NewPlayerQuests::CompleteAct3, Flag::HasSeenQuest_CompleteKVLAct3},
                       {NewPlayerQuests::SoloArena, Flag::HasSeenQuest_CompleteSoloArena},
                       {NewPlayerQuests::PlayMode, Flag::HasSeenQuest_PlayMode}};

// Gives null for a quest that isn't in the table, so callers must check before they read the flag.
// The pointer leads into the constant table and stays valid.
const AnnouncedQuest* FindAnnounced(int32_t quest) {
    auto found = std::ranges::find(AnnouncedQuests, quest, &AnnouncedQuest::Quest);
    return found == std::end(AnnouncedQuests) ? nullptr : found;
}

}  // namespace

// --- The solo arena ---

void MenuOnboardingProgress::RaiseInArena(Flag flag, HintEvent event) {
    // This check must come before the clearing below. Otherwise a second visit to a screen would
    // wipe the hints that stand there and put nothing in their place.
    if (!Has(Flag::HasUnlockedSoloArena) || Has(flag))
        return;
    // Its screens follow each other within one state, and all hints stand in the same place.
    _doinkerManager->DeactivateAllActiveDoinkers();
    RaiseOnce(flag, event);
}

void MenuOnboardingProgress::OnEnterSoloArenaState() {
    RaiseInArena(Flag::HasSeenSoloArenaIntro, Menu_EnterSoloArenaState);
}

void MenuOnboardingProgress::OnSoloArenaClassSelect() {
    RaiseInArena(Flag::HasSeenSoloArenaClassSelect, Menu_SoloArenaState_ClassSelect);
}

void MenuOnboardingProgress::OnSoloArenaDraftFirstPick() {
    RaiseInArena(Flag::HasSeenSoloArenaDraftScreen, Menu_SoloArenaState_DraftFirstPick);
}

void MenuOnboardingProgress::OnSoloArenaDraftSecondPick() {
    RaiseInArena(Flag::HasSeenSoloArenaDraftSecondPick, Menu_SoloArenaState_DraftSecondPick);
}

void MenuOnboardingProgress::OnSoloArenaDraftPrizePick() {
    RaiseInArena(Flag::HasSeenSoloArenaDraftPrize, Menu_SoloArenaState_DraftPrizePick);
}

void MenuOnboardingProgress::OnSoloArenaPlayScreenFromNothing() {
    RaiseInArena(Flag::HasSeenSoloArenaPlayScreen, Menu_SoloArenaState_PlayScreenFromNothing);
}

void MenuOnboardingProgress::OnSoloArenaPlayScreenFromWin() {
    RaiseInArena(Flag::HasSeenSoloArenaPlayScreenAfterWin, Menu_SoloArenaState_PlayScreenFromWin);
}

void MenuOnboardingProgress::OnSoloArenaPlayScreenFromLoss() {
    RaiseInArena(Flag::HasSeenSoloArenaPlayScreenAfterLoss, Menu_SoloArenaState_PlayScreenFromLoss);
}

// No hint here: finishing a solo arena only asks for the flag that opens the versus arena, and
// asks no more once it is set.
void MenuOnboardingProgress::OnSoloArenaComplete() {
    if (!Has(Flag::HasUnlockedVersusArena))
        Request(Flag::HasUnlockedVersusArena);
}

// --- Profile, rewards, stories and ranks ---

void MenuOnboardingProgress::OnEnterPlayerProfileState(Target titlesTab) {
    // While the menu is still locked nothing is raised and the flag stays unset, so a later visit
    // can still show the hint.
    if (Has(Flag::HasUnlockedMenu))
        RaiseOnce(Flag::HasSeenPlayerProfile, Menu_EnterPlayerProfileState,
                  {{TargetType::Menu_PlayerProfileState_TitleStats, titlesTab}});
}

void MenuOnboardingProgress::OnRewardSoulGemShown() {
    RaiseOnce(Flag::HasSeenRewardSoulGem, Menu_Rewards_SoulGemShown);
}

void MenuOnboardingProgress::OnRewardTicketShown() {
    RaiseOnce(Flag::HasSeenRewardTicket, Menu_Rewards_TicketShown);
}

void MenuOnboardingProgress::OnStoryPickerWinShown(Target storyButton) {
    if (Has(Flag::HasSeenStoryPickerWin) || !GetOnboardingCampaign())
        return;
    // A player who has already finished the campaign gets no hint, but the flag below is requested
    // all the same. The question is therefore settled the first time a campaign is there,
    // whichever way it goes.
    if (!CampaignService::IsCampaignComplete(GetOnboardingCampaignId(), false))
        Raise(Menu_StoryPickerWinShown, {{TargetType::Menu_StoryPicker_StoryButton, storyButton}});
    Request(Flag::HasSeenStoryPickerWin);
}

void MenuOnboardingProgress::OnStoryPickerWinHidden() {
    _doinkerManager->ResetDoinkersByClientEventType(Menu_StoryPickerWinShown);
}

// One hint at a time; the others wait for later results.
void MenuOnboardingProgress::OnRankedResultWinShown(bool canLoseStars, bool isTopTier, bool hasBonus, bool isSerpent) {
    // The order is the priority. Take a result with a bonus where stars can be lost: if the
    // general hint was seen before, the one about losing stars comes now, and the bonus has to
    // wait for another result that has one.
    const std::tuple<bool, Flag, HintEvent> hints[] = {
        {true, Flag::HasSeenRankedResult, Menu_HasSeenRankedResult},
        {canLoseStars, Flag::HasSeenRankedLossEnabledStar, Menu_HasSeenRankedLossEnabledStar},
        {isTopTier, Flag::HasSeenRankedLegendary, Menu_HasSeenRankedLegendary},
        {hasBonus, Flag::HasSeenRankedBonus, Menu_HasSeenRankedBonus},
        {isSerpent, Flag::HasSeenRankedSerpent, Menu_HasSeenRankedSerpent}};
    for (const auto& [applies, flag, event] : hints) {
        // A hint that was already raised must give false here, or it would block those below it
        // for good.
        if (applies && RaiseOnce(flag, event))
            return;
    }
}

// --- Quests ---

bool MenuOnboardingProgress::IsNPEQuest(int32_t questHash) {
    return std::ranges::count(NewPlayerQuests::All, questHash) > 0;
}

// Looks only at the quests in the table above, not at everything that IsNPEQuest accepts.
bool MenuOnboardingProgress::HasSeenAllOnboardingQuests() const {
    return std::ranges::all_of(AnnouncedQuests, &Has, &AnnouncedQuest::Seen);
}

// The quest service's order decides which comes first, not the order of the table. With nothing
// left to announce the result is the invalid id, which callers have to test for.
int32_t MenuOnboardingProgress::GetNewQuestToShow() const {
    for (const Ptr<QuestDescription>& quest : ServicesManager::Instance()->Quests->QuestDescriptions()) {
        if (const AnnouncedQuest* announced = FindAnnounced(quest->typeNameHash); announced && !Has(announced->Seen))
            return quest->typeNameHash;
    }
    return UniqueResourceId::InvalidResourceId_;
}

void MenuOnboardingProgress::OnNewQuestSeen(int32_t questId) {
    const AnnouncedQuest* announced = FindAnnounced(questId);
    // Quests outside the table, and those already marked, end here, so calling this twice for one
    // quest does no harm once the flag is set.
    if (!announced || Has(announced->Seen))
        return;
    // Only this quest brings a hint along with its announcement; the others are just marked.
    if (questId == NewPlayerQuests::CompleteAct2)
        Raise(Menu_Rewards_NewQuestShown);
    Request(announced->Seen);
}
