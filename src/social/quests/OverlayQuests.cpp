/*
 * Fills the quest list from the quest service, unless a choice between new quests is pending,
 * which Open offers in its own window instead. A click on an entry goes to OnQuestListEntry first,
 * and comes back to the list if it was not handled there.
 */
#include "social/quests/OverlayQuests.h"

#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Quests.h"
#include "social/quests/QuestChooseWin.h"
#include "social/quests/QuestEntry.h"
#include "social/quests/QuestList.h"
#include "social/quests/QuestWin.h"

DESCRIBE(OverlayQuests, _questList);

void OverlayQuests::Created() {
    _questList->SetAllowQuestSkip(true);
    _questList->OnQuestSkipped.Add(this, [] {
        Log::Info(
            "MainMenuOverlayView OnQuestSkipped() quest refresh should trigger showing of QuestChooseWin in overlay "
            "controller.");
    });
    _questList->OnQuestClicked.Add(this, &OverlayQuests::HandleOnQuestClicked);
}

void OverlayQuests::SetAllowQuestClickCallback(bool isAllowed) {
    _questList->SetAllowQuestClickCallback(isAllowed);
}

void OverlayQuests::UpdateUi() {
    auto services = ServicesManager::Instance();
    if (!Object().IsActive() || !services->IsReady())
        return;
    const Quests& quests = *services->Quests;
    // While a choice is pending the list keeps its old content, and the new quests are not marked
    // as seen.
    if (!quests.IsReady() || !quests.QuestChoices().empty())
        return;
    _questList->UpdateUi(quests.QuestDescriptions(), QuestWin::QuestDisplayMode::AllQuests);
    QuestWin::MarkNewQuestsSeen();
}

void OverlayQuests::Open() {
    Ref<Quests> quests = ServicesManager::Instance()->Quests;
    if (quests->GetResponseStatus() == Quests::ResponseStatus::Failed)
        quests->Refresh();
    // The choice takes the place of the update below; if it fails, OnGivenUp is told.
    if (!quests->QuestChoices().empty())
        return QuestChooseWin::Offer(quests->QuestChoices(), {.Name = "MainMenuOverlayController",
                                                              .OnFailed = Bound(this, [this] { OnGivenUp(); })});
    UpdateUi();
}

void OverlayQuests::HandleOnQuestClicked(QuestEntry& entry) {
    // The answer may come later than the click, so the entry is held as a Ref and tested before
    // use.
    OnQuestListEntry(entry.TypeNameHash(), Bound(this, [this, entry = Ref(&entry)](bool isHandled) {
                         if (!isHandled && entry)
                             _questList->ProcessQuestEntryClick(*entry);
                     }));
}
