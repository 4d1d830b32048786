/*
 * Sends a match request and turns a refusal into a dialog or the season rollover. `Send` passes
 * each answer on to the caller, who can hand a refusal to `HandleRefusal`.
 */
#include "modes/play/MatchRequest.h"

#include "base/Format.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Matching.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

bool MatchRequest::Send(const ClientMatchRequest& request, Answered answered) {
    // Shared with the callback, which may run long after `Send` has returned.
    auto isRefused = std::make_shared<bool>(false);
    auto handle = [isRefused, answered = std::move(answered)](const ClientMatchRequestResult& answer) {
        *isRefused = answer.resultCode != ResultCode::Ok;
        answered(answer);
    };
    Services().Matching->MatchRequestAdd(request, handle);
    // Sees only a refusal that came during the call above. One that comes later leaves the result
    // true and reaches the caller through `answered` alone.
    return !*isRefused;
}

void MatchRequest::HandleRefusal(const ClientMatchRequest& request, const ClientMatchRequestResult& answer,
                                 std::function<void()> onDismissed) {
    // On this path `onDismissed` is dropped, so a caller must not rely on it for cleaning up.
    if (answer.resultCode == ResultCode::SeasonRolloverRequired)
        WinManager::Instance()->TriggerSeasonRollover();
    else
        TellRefusal(request, answer, std::move(onDismissed));
}

void MatchRequest::TellRefusal(const ClientMatchRequest& request, const ClientMatchRequestResult& answer,
                               std::function<void()> onDismissed) {
    Notices::Insist({.TitleText = Localized("error.generic.title"),
                     .TopBodyText = Localized("matchmaking.error.failAdd", answer.requestId, answer.resultCode),
                     .BodyText = Format("deckId:{0}, matchType:{1}, matchMode:{2}, region:{3}", request.deckId,
                                        request.matchType, request.matchMode, request.region),
                     .ImageType = UIPopupWindow::GenericImageType::NoImage,
                     .HideCallback = std::move(onDismissed)});
}
