/*
 * Sends the player one of two ways: Offer lays the purchase picker over the current screen, while
 * LeaveFor closes it and changes the state. The public functions only choose between them, by demo
 * mode, by the packages the player owns or by waiting rewards.
 */
#include "store/shop/ShopRoutes.h"

#include "menu/DemoMode.h"
#include "menu/StateMachine.h"
#include "services/core/ServicesManager.h"
#include "services/features/shop/Packages.h"
#include "store/rewards/RewardsState.h"
#include "store/shop/PurchaseController.h"

static void Offer(const StoreOpenRequest& request) {
    PurchaseController::Instance()->OpenPurchasePicker(request);
}

static void LeaveFor(const StateInfo& next) {
    // Can be called without asking first, since a closed picker ignores it.
    PurchaseController::Instance()->ClosePurchasePicker();
    StateMachine::GoTo(next);
}

void ShopRoutes::HandleOnPromoPanelPacks() {
    Offer(StoreOpenRequest::GetPacksRequest());
}

void ShopRoutes::HandleOnSpecialOffers(const std::string& itemKey) {
    Offer(StoreOpenRequest::GetSpecialRequest(itemKey));
}

void ShopRoutes::HandleOnTickets() {
    if (!RefusesInDemo())
        Offer(StoreOpenRequest::GetEventTicketsRequest());
}

void ShopRoutes::HandleOnPackOpen() {
    if (RefusesInDemo())
        return;
    if (ServicesManager::Instance()->Packages->PackageDescriptions().empty())
        Offer(StoreOpenRequest::GetPacksRequest());
    else
        LeaveFor({"PackOpenState"});
}

void ShopRoutes::HandleOnDeck() {
    if (!RefusesInDemo())
        LeaveFor({"DeckEditorState"});
}

// --- Rewards ---

bool ShopRoutes::HasPendingRewards() {
    return RewardsState::ShouldEnterRewardsState(ServicesManager::Instance()->Rewards,
                                                 RewardsState::RewardDisplayMode::All);
}

void ShopRoutes::GoToRewards() {
    // The origin is read while the arguments are built, before LeaveFor closes the picker. Once
    // hidden, the picker's origin falls back to Unknown, and the rewards couldn't lead back.
    LeaveFor(RewardsState::InfoFor(RewardsState::RewardDisplayMode::All, PurchaseController::Instance()->Origin()));
}

void ShopRoutes::HandleOnPurchaseSuccess() {
    if (HasPendingRewards())
        GoToRewards();
}
