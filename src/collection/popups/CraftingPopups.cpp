/*
 * Connects the two dialogs in which crafting is chosen with the result window and the Crafting
 * service. A dialog's event arrives with a gem amount, and the matching request is wrapped in a
 * function. The result window gets that function to run at its end, or it runs at once if this
 * object is inactive. Both kinds of request pass through Send, which covers the wait with a
 * loading screen and raises OnCraftComplete after the answer.
 */
#include "collection/popups/CraftingPopups.h"

#include "base/Format.h"
#include "base/Log.h"
#include "collection/popups/CardInfoPopupController.h"
#include "collection/popups/CraftingResultWin.h"
#include "collection/popups/SoulTrapExtrasPopupController.h"
#include "engine/GameTime.h"
#include "services/core/ServicesManager.h"
#include "ui/loading/LoadingForCallback.h"
#include "ui/windows/WinManager.h"

DESCRIBE(CraftingPopups, _cardInfoPopupController, _soulTrapExtrasPopupController, _craftingResultWin);

void CraftingPopups::Created() {
    _cardInfoPopupController->OnReadyToFinalizeCrafting.Add(this, &CraftingPopups::FinalizeCrafting);
    _soulTrapExtrasPopupController->OnReadyToSoulTrapExtras.Add(this, &CraftingPopups::TrapExtras);
}

void CraftingPopups::ShowCard(const Ptr<InventoryCardType>& cardType, bool isPremium) {
    _cardInfoPopupController->Show(cardType, isPremium, *WinManager::Instance()->Popup());
}

void CraftingPopups::ShowSpareCards() {
    _soulTrapExtrasPopupController->Show(*WinManager::Instance()->Popup());
}

bool CraftingPopups::IsBusy() const {
    return _craftingResultWin->IsShown() || _cardInfoPopupController->IsHiding();
}

void CraftingPopups::FinalizeCrafting(int32_t cardId, bool isPremium, int32_t gems) {
    auto send = [this] {
        Send([](Crafting& crafting, const std::function<void()>& onAnswered) {
            Log::Info(Format("Showing loading window before calling FinalizeCrafting() {0}", GameTime::Now()));
            // The bool in the answer is not looked at: onAnswered runs for either value, since the
            // loading screen ends only through it.
            crafting.FinalizeCrafting([onAnswered](bool) {
                Log::Info(Format("Hiding loading window in FinalizeCrafting() complete callback {0}", GameTime::Now()));
                onAnswered();
            });
        });
    };
    // The window of a card may still be open when the player has left the collection.
    if (Object().IsActive())
        _craftingResultWin->Show(cardId, isPremium, gems, send);
    else
        send();
}

void CraftingPopups::TrapExtras(Crafting::SoulTrapPriority priority, int32_t gems) {
    auto send = [this, priority] {
        Send([priority](Crafting& crafting, const std::function<void()>& onAnswered) {
            crafting.SoulTrapExtras(priority, [onAnswered](uint32_t earned) {
                // Zero gems are only logged. The answer still counts as an answer, so the loading
                // screen goes away and OnCraftComplete is raised as usual.
                if (earned == 0)
                    Log::Warning(
                        "CollectionDeckBuilderWindow Crafting.SoulTrapExtras() "
                        "callback, numGemsEarned:0");
                onAnswered();
            });
        });
    };
    if (Object().IsActive())
        _craftingResultWin->ShowForTrapExtras(gems, send);
    else
        send();
}

// The loading screen stays until the answer, on whatever screen the player is by then: a second request would be lost.
void CraftingPopups::Send(const Request& request) {
    // Checked before the loading screen is created, because only an answer ends that screen.
    // Without the service nothing is sent and OnCraftComplete is not raised.
    auto services = ServicesManager::Instance();
    if (!services || !services->Crafting)
        return;
    const LoadingForCallback loading("Crafting", {.IsImmediate = true, .HasClearBg = true, .FgDelay = 0.25f});
    // The answer may come when this component is gone, so the callback tests a Ref and does not
    // rely on the plain pointer. The loading screen is ended first and in either case; listeners
    // are told only if the component is still there.
    request(*services->Crafting, [loading, popups = Ref<CraftingPopups>(this)] {
        loading.End();
        if (popups)
            popups->OnCraftComplete();
    });
}
