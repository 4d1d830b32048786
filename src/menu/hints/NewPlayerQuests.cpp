/*
 * Decides which onboarding quest still has to be announced and records that it has been. The table
 * pairs a quest with the profile flag that marks it as seen, and `FindUnseen` joins the two.
 * `GetNewQuestToShow` picks a quest without changing anything; `OnNewQuestSeen` then asks for the
 * flag, so the same quest is offered until that flag is set.
 */
#include "menu/hints/NewPlayerQuests.h"

#include <algorithm>

#include "base/Lists.h"
#include "base/Log.h"
#include "menu/hints/MenuHints.h"
#include "menu/hints/NewPlayer.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Quests.h"

namespace {

using NewPlayer::Flag;

constexpr struct AnnouncedQuest {
    int32_t Quest;
    Flag Seen;
} AnnouncedQuests[] = {{NewPlayerQuests::CompleteAct2, Flag::HasSeenQuest_CompleteKVLAct2},
                       {NewPlayerQuests::CompleteAct3, Flag::HasSeenQuest_CompleteKVLAct3},
                       {NewPlayerQuests::SoloArena, Flag::HasSeenQuest_CompleteSoloArena},
                       {NewPlayerQuests::PlayMode, Flag::HasSeenQuest_PlayMode}};

// None for a quest that needs no announcement, or has had it.
const AnnouncedQuest* FindUnseen(int32_t quest) {
    const AnnouncedQuest* announced = Lists::Find(AnnouncedQuests, quest, &AnnouncedQuest::Quest);
    return announced && !NewPlayer::Has(announced->Seen) ? announced : nullptr;
}

}  // namespace

bool NewPlayerQuests::IsNPEQuest(int32_t questHash) {
    return std::ranges::count(All, questHash) > 0;
}

bool NewPlayerQuests::HasSeenAllOnboardingQuests() {
    return std::ranges::all_of(AnnouncedQuests, &NewPlayer::Has, &AnnouncedQuest::Seen);
}

int32_t NewPlayerQuests::GetNewQuestToShow() {
    if (HasSeenAllOnboardingQuests())
        return 0;
    const Quests& quests = *ServicesManager::Instance()->Quests;
    if (!quests.IsReady())
        Log::Warning("MenuOnboardingProgress.GetNewQuestToShow() can't check quests because QuestDescriptions is null");
    // The order of the quest list decides, not that of `AnnouncedQuests`: the first entry that is
    // in the table and unseen wins. `SoulSummon`, for one, is not in the table and is skipped.
    for (const Ptr<QuestDescription>& quest : quests.QuestDescriptions()) {
        if (FindUnseen(quest->typeNameHash))
            return quest->typeNameHash;
    }
    return 0;
}

void NewPlayerQuests::OnNewQuestSeen(int32_t questId) {
    const AnnouncedQuest* unseen = FindUnseen(questId);
    // Covers quests without an announcement as well as repeated calls, so once the flag is set
    // neither the hint event nor the request goes out again.
    if (!unseen)
        return;
    if (questId == CompleteAct2)
        MenuHints::Instance()->Raise(DoinkerClientEventType::Menu_Rewards_NewQuestShown);
    NewPlayer::Request(unseen->Seen);
}
