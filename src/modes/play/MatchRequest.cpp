#include "modes/play/MatchRequest.h"

#include "base/Format.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Matching.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

static std::string Region() {
    const auto& developer = ServicesManager::Instance()->AuthDevSettings();
    return developer && developer->Group == "e3" ? "e3" : "na";
}

void MatchRequest::Remember() const {
    RetryMatchRequestData& last = *SettingsManager::Instance()->LastRetryMatchRequestData;
    last.DeckId = DeckId;
    last.MatchType = Type;
    last.MatchMode = Mode;
    last.AiDifficulty = static_cast<AiDifficulty>(Difficulty);
    last.CampaignData = {Story.chapterEventId, Story.isMastery, Story.scenarioName,
                         static_cast<int32_t>(Story.introChoice)};
    last.Region = Region();
    last.MatchSeed = 0;
    last.ArenaMatchOrderIndex = ArenaMatchOrderIndex;
    last.FriendOuid = FriendOuid;
}

bool MatchRequest::Send(Answered answered) const {
    auto isRefused = std::make_shared<bool>(false);
    auto handle = [isRefused, answered = std::move(answered)](const ClientMatchRequestResult& answer) {
        *isRefused = answer.resultCode != ResultCode::Ok;
        if (*isRefused)
            SettingsManager::Instance()->LastRetryMatchRequestData->Clear();
        answered(answer);
    };
    ServicesManager::Instance()->Matching->MatchRequestAdd(DeckId, EventId, Type, Mode, Difficulty, Story, Region(), 0,
                                                           ArenaMatchOrderIndex, FriendOuid, UsesTurnTimers, handle);
    return !*isRefused;
}

void MatchRequest::ShowRefusal(const ClientMatchRequestResult& answer, std::function<void()> onDismissed) const {
    WinManager& windows = *WinManager::Instance();
    if (answer.resultCode == ResultCode::SeasonRolloverRequired)
        return windows.TriggerSeasonRollover();
    // A request that never reached the backend has none.
    const std::string requestId = answer.requestId.empty() ? "–" : answer.requestId;
    windows.Popup()->Show(
        {.TitleText = Localized("error.generic.title"),
         .TopBodyText = FormatLocalized(Localized("matchmaking.error.failAdd"), requestId, answer.resultCode),
         .BodyText = Format("deckId:{0}, matchType:{1}, matchMode:{2}, region:{3}", DeckId, Type, Mode, Region()),
         .ImageType = UIPopupWindow::GenericImageType::NoImage,
         .ConfirmBtnText = Localized("common.dialog.ok"),
         .HideCallback = std::move(onDismissed)});
}
