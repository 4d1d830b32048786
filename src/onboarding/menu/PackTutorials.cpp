/*
 * Leads a new player through buying a first pack and then opening it, with the rest of the menu
 * locked meanwhile. TryStartShopTutorial locks the tabs, OnEnterShopState opens the purchase
 * picker, and the purchase sets the profile flag whose answer runs LeaveShopTutorial. That flag
 * also makes the pack tutorial due, which goes from TryStartPackOpenTutorial through grabbing and
 * opening to OnPackRevealed. Each tutorial keeps its stages in a progress object, and a handler
 * whose stage isn't accepted does nothing. Whatever a start locks has to be released on the ways
 * out, which is why UnlockMenu is also called when a start is refused.
 */
#include "app/landing/MainMenu.h"
#include "app/landing/MainMenuLandingWin.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "menu/StateMachine.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "menu/overlay/MainMenuOverlayController.h"
#include "onboarding/MenuOnboardingProgress.h"
#include "onboarding/menu/MenuOnboardingDoinkerManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/shop/Packages.h"
#include "services/features/shop/Shop.h"
#include "services/features/shop/ShopCatalog.h"
#include "store/rewards/RewardsState.h"
#include "store/shop/PurchaseController.h"
#include "ui/windows/WinManager.h"

namespace {

using enum DoinkerClientEventType;
using NavId = MainMenuNavData::Id;
using OverlayStyle = MainMenuOverlayController::Style;

constexpr int32_t ShopTutorialMinimumGold_ = 100;
constexpr const char* PackPurchasePickerCloseSubState_ = "Onboarding_FinishPackPurchaseForcePackOpen";

ServicesManager& Services() {
    return *ServicesManager::Instance();
}

void SetOverlayStyle(OverlayStyle style) {
    if (auto overlay = MainMenuOverlayController::Instance())
        overlay->UpdateUi(style);
}

// Hands over the whole list at once, built from the range of ids between the first major and the
// last minor one. An id added outside that range wouldn't be locked.
void LockTabsBut(NavId open) {
    std::vector<NavId> locked;
    for (auto id = int32_t(MainMenuNavData::FirstMajorNavId); id <= int32_t(MainMenuNavData::LastMinorNavId); id++) {
        if (NavId(id) != open)
            locked.push_back(NavId(id));
    }
    MainMenuNavManager::Instance()->SetNonInteractableNavTabs(std::move(locked));
}

// Undoes LockTabsBut and the disabled landing buttons. The landing window may not be there, and
// then only the tabs are released. The currency buttons of the overlay aren't touched here;
// LeaveShopTutorial enables them.
void UnlockMenu() {
    MainMenuNavManager::Instance()->SetNonInteractableNavTabs({});
    if (Ref<SceneObject> landing = WinManager::Instance()->GetWindow(MainMenu::GetLandingWinName()))
        landing->GetComponent<MainMenuLandingWin>()->SetBtnsInteractable(true, true, true);
}

bool IsPackForSale() {
    const Ptr<ShopCatalog>& catalog = Services().Shop->ChannelCatalog();
    // A catalog that isn't loaded counts as one without the pack.
    return catalog && std::ranges::count(catalog->items, MenuOnboardingProgress::ShopIndividualPackItemKey_,
                                         &CatalogItem::itemKey) > 0;
}

}  // namespace

// --- The shop ---

bool MenuOnboardingProgress::CanStartShopTutorial(bool showLogs) const {
    // Returns false in any case, so that each check can end in a single return, and logs only if
    // the caller wants it.
    auto refuse = [showLogs](const std::string& reason) {
        if (showLogs)
            Log::Warning("MenuOnboardingProgress.CanStartShopTutorial() " + reason + ", doing nothing");
        return false;
    };
    if (CheckProgres_IsShopTutorialComplete())
        return refuse("was called but Profile.OnboardingProgressType.IsShopTutorialComplete flag is already set");
    if (_shopTutorialProgress.IsComplete())
        return refuse("was called but client shop tutorial is already complete. Client out of sync with backend?");
    if (!Services().Profile->IsReady())
        return refuse("ProfileDescription is null, we should have it set by now");
    // Read only after the check that the profile is ready. With 99 gold the tutorial is refused,
    // with 100 it may start.
    if (const int32_t gold = Services().Profile->ProfileDescription().gold; gold < ShopTutorialMinimumGold_) {
        return refuse(
            Format("ProfileDescription doesn't have enought gold for shop tutorial. amount:{0}, min required:{1}", gold,
                   ShopTutorialMinimumGold_));
    }
    return IsPackForSale() || refuse(Format("the catalog lacks {0}", ShopIndividualPackItemKey_));
}

bool MenuOnboardingProgress::TryStartShopTutorial() {
    // Logs the reason here, where a start is asked for. OnEnterShopState asks silently, as the
    // shop is also entered without the tutorial.
    if (!CanStartShopTutorial(true)) {
        // It may have begun, before the gold or the offer went away.
        UnlockMenu();
        return false;
    }
    // Whoever found a way out of the store begins again.
    _shopTutorialProgress.Reset();
    // The landing window is handled in a routine, while the overlay and the tabs below are set
    // without waiting for it.
    StartRoutine(WithLandingWin([this](MainMenuLandingWin& landing) {
        landing.SetBtnsInteractable(false, true, false);
        Raise(Menu_ShopTutorialStarted, {{TargetType::Menu_ShopButton, landing.GetStoreBtnTransform()}});
    }));
    SetOverlayStyle(OverlayStyle::STORE_TUTORIAL);
    LockTabsBut(NavId::Store);
    return true;
}

void MenuOnboardingProgress::OnEnterShopState(Ref<SceneObject> storeWin) {
    // The order matters: the stage is only taken if the tutorial can run, so a refused visit
    // leaves the progress as it was.
    if (!CanStartShopTutorial(false) || !_shopTutorialProgress.OnStageAction(ShopStage::EnterShopState))
        return;
    SetOverlayStyle(OverlayStyle::STORE_TUTORIAL);
    if (auto overlay = MainMenuOverlayController::Instance())
        overlay->SetCurrencyBtnsInteractable(false);
    Raise(Menu_EnterShopState);
    // The store window gives way to the purchase picker, which is opened directly below.
    storeWin->SetActive(false);

    PurchaseController& purchases = *PurchaseController::Instance();
    // The handler of an earlier visit is removed first, otherwise a second visit would have it
    // called twice. It is added before the picker is asked to open, so that this very attempt is
    // noticed.
    purchases.OnPurchasePickerOpenAttempt.Remove(_onPurchasePickerOpen);
    _onPurchasePickerOpen =
        purchases.OnPurchasePickerOpenAttempt.Add(this, &MenuOnboardingProgress::OnPurchasePickerOpen);
    purchases.OpenPurchasePicker(StoreOpenRequest::GetCorePacksRequest());
}

void MenuOnboardingProgress::OnPurchasePickerOpen() {
    PurchaseController& purchases = *PurchaseController::Instance();
    // The handler for closing is attached only once the picker opens, and again the old one goes
    // first, since the picker may open several times.
    purchases.OnPurchaseCancel.Remove(_onPurchasePickerClose);
    _onPurchasePickerClose = purchases.OnPurchaseCancel.Add(this, &MenuOnboardingProgress::OnPurchasePickerClose);
    SetOverlayStyle(OverlayStyle::STORE_TUTORIAL);
}

void MenuOnboardingProgress::OnPurchasePickerClose() {
    PurchaseController& purchases = *PurchaseController::Instance();
    // Both handlers are dropped, so later visits to the shop outside the tutorial don't come here.
    // OnEnterShopState attaches them again if needed.
    purchases.OnPurchaseCancel.Remove(_onPurchasePickerClose);
    purchases.OnPurchasePickerOpenAttempt.Remove(_onPurchasePickerOpen);
    // The menu's current state is only asked for within the main menu.
    if (IsInMainMenu())
        MenuStateMachine->CurrentState()->GetComponent<State>()->OnSubStateChanged(PackPurchasePickerCloseSubState_);
}

void MenuOnboardingProgress::OnShopPackOptionsShown(Target item) {
    // Showing the options isn't a stage: it needs the shop to be entered and leaves the progress
    // alone, so the hint can be raised again when the options come back.
    if (CheckProgres_IsShopTutorialComplete() || !_shopTutorialProgress.IsStageComplete(ShopStage::EnterShopState) ||
        _shopTutorialProgress.IsComplete())
        return;
    // Only one wait runs at a time. Without the stop, an older wait could still raise its hint for
    // a button that the player has left behind.
    _targetWait.Stop();
    _targetWait =
        StartRoutine(RaiseWhenAtRest(Menu_Shop_PackOptionsShown, {TargetType::Menu_Shop_IndividualPacksButton, item}));
}

void MenuOnboardingProgress::OnShopIndividualPackPurchaseShown(Target goldPurchaseButton) {
    if (CheckProgres_IsShopTutorialComplete() || !_shopTutorialProgress.OnStageAction(ShopStage::SelectIndividualPacks))
        return;
    // Also ends a wait that OnShopPackOptionsShown has left running, as both share _targetWait.
    _targetWait.Stop();
    _targetWait = StartRoutine(RaiseWhenAtRest(Menu_Shop_IndividualPackPurchaseShown,
                                               {TargetType::Menu_Shop_PurchasePackButton, goldPurchaseButton}));
}

void MenuOnboardingProgress::OnShopIndividualPackPurchaseBtnPressed() {
    // Takes no stage, so a purchase that fails can be tried again and the press is raised each
    // time.
    if (!CheckProgres_IsShopTutorialComplete())
        Raise(Menu_Shop_IndividualPackPurchaseBtnPressed);
}

void MenuOnboardingProgress::OnShopPackPurchaseComplete() {
    if (CheckProgres_IsShopTutorialComplete() ||
        !_shopTutorialProgress.OnStageAction(ShopStage::PurchaseIndividualPack))
        return;
    Raise(Menu_Shop_IndividualPackPurchaseComplete);
    // The menu stays locked until the answer arrives, because the unlocking is done in the
    // callback.
    Services().Profile->SetOnboardingProgress(Flag::IsShopTutorialComplete,
                                              Bound(this, &MenuOnboardingProgress::LeaveShopTutorial));
}

// Whatever the backend has answered.
void MenuOnboardingProgress::LeaveShopTutorial() {
    PurchaseController::Instance()->ClosePurchasePicker();
    UnlockMenu();
    if (auto overlay = MainMenuOverlayController::Instance())
        overlay->SetCurrencyBtnsInteractable(true);
    // With rewards to show, the navigation is left alone; otherwise the player is sent back to the
    // main tab, where the pack tutorial's landing buttons are.
    const bool hasRewards =
        RewardsState::ShouldEnterRewardsState(Services().Rewards, RewardsState::RewardDisplayMode::All);
    Log::Info(Format("MenuOnboardingprogress.OnShopPackPurchaseComplete() shouldEnterREwardsState:{0}", hasRewards));
    if (!hasRewards)
        MainMenuNavManager::Instance()->SetNavIds(NavId::Main, NavId::Invalid, MainMenuNavData::SlideStyle::Normal);
}

// --- The pack ---

bool MenuOnboardingProgress::IsPackOpenTutorialDue() const {
    // True only between the two flags: the shop tutorial is confirmed and the pack tutorial isn't
    // yet.
    return CheckProgres_IsShopTutorialComplete() && !CheckProgres_IsPackOpenTutorialComplete();
}

bool MenuOnboardingProgress::TryStartPackOpenTutorial() {
    auto refuse = [](const std::string& reason) {
        Log::Warning("MenuOnboardingProgress.TryStartPackOpenTutorial() " + reason + ", doing nothing");
        return false;
    };
    if (!IsPackOpenTutorialDue() || _packOpenTutorialProgress.IsComplete())
        return refuse("was called before the shop tutorial or after its own end");
    // The number of packs is only asked for once the packages are ready. One pack is enough.
    if (!Services().Packages->IsReady() || Services().Packages->TotalPackagesRemaining() < 1) {
        // The player may have left halfway, with the pack open.
        UnlockMenu();
        return refuse("we need at least 1 pack to open to do the tutorial");
    }
    // Starts from the first stage, even if an earlier run was left halfway.
    _packOpenTutorialProgress.Reset();
    StartRoutine(WithLandingWin([](MainMenuLandingWin& landing) { landing.SetBtnsInteractable(false, false, false); }));
    SetOverlayStyle(OverlayStyle::PACK_OPEN_TUTORIAL);
    // Names no tab to spare, as the way on leads through the button in the top bar that the hint
    // below points at.
    LockTabsBut(NavId::Invalid);
    auto overlay = MainMenuOverlayController::Instance();
    // Without an overlay the hint is raised with an empty target.
    Raise(Menu_PackOpenTutorialStarted,
          {{TargetType::Menu_TopBar_OpenPacksButton, overlay ? overlay->GetOpenPacksBtnTransform() : nullptr}});
    return true;
}

void MenuOnboardingProgress::OnEnterPackOpenState() {
    if (!IsPackOpenTutorialDue() || !_packOpenTutorialProgress.OnStageAction(PackOpenStage::EnterPackOpenState))
        return;
    // The way back is hidden while the pack is being opened; OnPackRevealed shows it again.
    if (Target back = MainMenuNavManager::Instance()->GetBackBtnTransform())
        back->Object().SetActive(false);
    Raise(Menu_EnterPackOpenState);
}

void MenuOnboardingProgress::OnUnopenedPackShown(Target pack) {
    // Takes no stage, so the hint may be raised anew for each pack shown until one has been
    // grabbed.
    if (IsPackOpenTutorialDue() && pack && !_packOpenTutorialProgress.IsStageComplete(PackOpenStage::GrabUnopenedPack))
        Raise(Menu_PackOpenState_UnopenedPackShown, {{TargetType::Menu_PackOpenState_UnopenedPack, pack}});
}

void MenuOnboardingProgress::OnUnopenedPackGrabbed(Target dropTarget) {
    // Grabbing moves the hint from the pack to the place where it has to be dropped.
    if (IsPackOpenTutorialDue() && _packOpenTutorialProgress.OnStageAction(PackOpenStage::GrabUnopenedPack))
        Raise(Menu_PackOpenState_PackGrabbed, {{TargetType::Menu_PackOpenState_OpenLocation, dropTarget}});
}

void MenuOnboardingProgress::OnPackOpened() {
    if (!IsPackOpenTutorialDue())
        return;
    // A key or a gamepad opens it without a drag.
    if (_packOpenTutorialProgress.OnStageAction(PackOpenStage::GrabUnopenedPack))
        _doinkerManager->ResetDoinkersByClientEventType(Menu_PackOpenState_UnopenedPackShown);
    // After a drag the grab stage is already done and only this one is taken. Without a drag both
    // are taken in one call, and the hint that asked for the grab is reset above.
    if (_packOpenTutorialProgress.OnStageAction(PackOpenStage::OpenPack))
        Raise(Menu_PackOpenState_PackOpened);
}

void MenuOnboardingProgress::OnPackRevealed() {
    if (!IsPackOpenTutorialDue() || !_packOpenTutorialProgress.OnStageAction(PackOpenStage::RevealPackContents))
        return;
    // The button is made active before the hint that points at it is raised.
    Target back = MainMenuNavManager::Instance()->GetBackBtnTransform();
    if (back)
        back->Object().SetActive(true);
    Raise(Menu_PackOpenState_PackCardsRevealed, {{TargetType::Menu_BackButton, back}});
    // The menu is unlocked right after the request, unlike at the end of the shop tutorial, which
    // waits for the answer.
    Request(Flag::IsPackOpenTutorialComplete);
    UnlockMenu();
}
