#include "social/quests/OverlayQuests.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "services/core/HTTPUtils.h"
#include "services/core/ResultCode.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Quests.h"
#include "social/quests/QuestChooseWin.h"
#include "social/quests/QuestEntry.h"
#include "social/quests/QuestList.h"
#include "social/quests/QuestWin.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/windows/WinManager.h"

DESCRIBE(OverlayQuests) {
    FIELD(_questList);
}

void OverlayQuests::Created() {
    _questList->SetAllowQuestSkip(true);
    _questList->OnQuestSkipped.Add(this, [] {
        Log::Info(
            "MainMenuOverlayView OnQuestSkipped() quest refresh should trigger showing of QuestChooseWin in overlay "
            "controller.");
    });
    _questList->OnQuestClicked.Add(this, &OverlayQuests::HandleOnQuestClicked);
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler(
        "quests_refreshed", Bound(this, [this](auto&&...) { _choosing.reset(); }));
}

void OverlayQuests::SetAllowQuestClickCallback(bool isAllowed) {
    _questList->SetAllowQuestClickCallback(isAllowed);
}

bool OverlayQuests::IsChoosing() const {
    return WinManager::Instance()->IsWindowActive(QuestChooseWin::WindowName);
}

void OverlayQuests::UpdateUi() {
    auto services = ServicesManager::Instance();
    if (!Object().IsActive() || !services->IsReady())
        return;
    const Quests& quests = *services->Quests;
    if (quests.GetResponseStatus() == Quests::ResponseStatus::Succeeded && quests.QuestChoices().empty())
        _questList->UpdateUi(quests.QuestDescriptions(), QuestWin::QuestDisplayMode::AllQuests);
}

void OverlayQuests::Open() {
    Ref<Quests> quests = ServicesManager::Instance()->Quests;
    if (quests->GetResponseStatus() == Quests::ResponseStatus::Failed)
        return quests->Refresh();
    if (!quests->QuestChoices().empty())
        return QuestChooseWin::Offer(quests->QuestChoices(), Bound(this, &OverlayQuests::HandleOnQuestChoiceClicked));
    UpdateUi();
    QuestWin::MarkNewQuestsSeen();
}

void OverlayQuests::HandleOnQuestChoiceClicked(int32_t questTypeHash) {
    Log::Info(
        Format("MainMenuOverlayController.HandleOnQuestChoiceClicked() about to hide QuestChooseWin, show LoadingWin, "
               "and call service SelectQuest with hash:{0}",
               questTypeHash));
    WinManager::Instance()->HideWindow(QuestChooseWin::WindowName);
    _choosing.emplace("MainMenuOverlayController");
    auto selected = [this, questTypeHash](const HTTPUtils::BaseResult& answer) {
        Log::Info(
            Format("MainMenuOverlayController.HandleOnQuestChoiceClicked() Quest service SelectQuest callback. "
                   "resultCode:{0}, questTypeHash:{1}",
                   answer.resultCode, questTypeHash));
        if (answer.resultCode == ResultCode::Ok)
            return;
        // The choice cannot be left, so it is not offered again now.
        _choosing.reset();
        OnGivenUp();
    };
    ServicesManager::Instance()->Quests->SelectQuest(questTypeHash, Bound(this, selected));
}

void OverlayQuests::HandleOnQuestClicked(QuestEntry& entry) {
    OnQuestListEntry(entry.TypeNameHash(), Bound(this, [this, entry = Ref(&entry)](bool isHandled) {
                         if (!isHandled && entry)
                             _questList->ProcessQuestEntryClick(*entry);
                     }));
}
