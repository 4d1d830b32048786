/*
 * Offers the player a way out when no history has come within 12 seconds of the scenario id. The
 * scenario id starts the routine, and the first log history sets _hasBegun, which ends the wait or
 * hides the popup. Confirming and cancelling both lead to Leave.
 */
#include "match/session/OpponentWait.h"

#include "match/session/GameNetworkManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Matching.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(OpponentWait) {}

void OpponentWait::Created() {
    const Ref<MatchNetworkClient> client = GetComponent<MatchNetworkClient>();
    // The id comes again after a reconnection; the check of the running routine prevents a second
    // popup.
    client->OnScenarioId.Add(this, [this](int32_t) {
        if (!_hasBegun && !_offering.IsRunning())
            _offering = StartRoutine(OfferToLeave());
    });
    // A listener on OnBoardHistory would release the history that waits there for the board.
    client->OnLogHistory.Add(this, [this](const auto&) { _hasBegun = true; });
}

Routine OpponentWait::OfferToLeave() {
    // Slow devices need some seconds to load the board.
    constexpr float Patience = 12;
    co_await WaitSeconds(Patience);
    if (_hasBegun)
        co_return;
    const Ref<UIPopupWindow> offer = WinManager::Instance()->Popup();
    offer->Show({.BodyText = Localized("matchmaking.nobodyYet"),
                 .ConfirmBtnText = Localized("arena.dialog.cancel"),
                 .EscapeCancels = true,
                 .ClosesByItself = true,
                 .ConfirmCallback = &Leave,
                 .CancelCallback = &Leave});
    co_await WaitUntil([this] { return _hasBegun; });
    offer->Hide();
}

void OpponentWait::Leave() {
    const Ref<GameNetworkManager> match = GameNetworkManager::Instance();
    // A spectator may have a match of their own to go back to.
    if (!match->IsSpectating())
        Services().Matching->DenyRejoin();
    match->StopMatch(false);
}
