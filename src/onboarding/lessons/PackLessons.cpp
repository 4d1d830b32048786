/*
 * Leads a new player through buying a pack and then opening one, with most of the menu locked
 * meanwhile. The two TryStart methods check the conditions, lock the menu and raise the first
 * hint. From then on the moments told by MenuHints drive the stages, and the flags of NewPlayer
 * decide anew at each moment whether the shop lesson, the opening lesson or the reminder of the
 * way back gets it. Whatever a lesson locks or hides has to be given back at its end or when it
 * cannot go on, or the player is stuck in the menu.
 */
#include "onboarding/lessons/PackLessons.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "menu/StateMachine.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "menu/overlay/MainMenuOverlayController.h"
#include "onboarding/LandingPage.h"
#include "services/core/ServicesManager.h"
#include "services/features/shop/Packages.h"
#include "services/features/shop/Shop.h"
#include "services/features/shop/ShopCatalog.h"
#include "store/rewards/RewardsState.h"
#include "store/shop/PurchaseController.h"
#include "ui/loading/LoadingScreenRequest.h"

namespace {

using enum DoinkerClientEventType;
using NewPlayer::Flag;
using NavId = MainMenuNavData::Id;
using OverlayStyle = MainMenuOverlayController::Style;
using TargetType = DoinkerArrowTargetType;

constexpr int32_t ShopTutorialMinimumGold_ = 100;
constexpr const char* PackPurchasePickerCloseSubState_ = "Onboarding_FinishPackPurchaseForcePackOpen";

// Does nothing while there is no overlay.
void SetOverlayStyle(OverlayStyle style) {
    if (auto overlay = MainMenuOverlayController::Instance())
        overlay->UpdateUi(style);
}

// Counts through the ids as integers, from the first major to the last minor one, so it relies on
// their order in the enum. An id outside that range leaves no tab open.
void LockTabsBut(NavId open) {
    std::vector<NavId> locked;
    for (auto id = int32_t(MainMenuNavData::FirstMajorNavId); id <= int32_t(MainMenuNavData::LastMinorNavId); id++) {
        if (NavId(id) != open)
            locked.push_back(NavId(id));
    }
    MainMenuNavManager::Instance()->SetNonInteractableNavTabs(std::move(locked));
}

// Gives back the tabs and the buttons of the landing page. The back button and the currency
// buttons are restored by OnPurchasePickerClose and LeaveShopTutorial.
void UnlockMenu() {
    MainMenuNavManager::Instance()->SetNonInteractableNavTabs({});
    LandingPage::SetBtnsInteractable({.Misc = true, .Store = true, .Events = true});
}

bool IsPackForSale() {
    // A catalog that is not there counts as one without the pack.
    const Ptr<ShopCatalog>& catalog = Services().Shop->ChannelCatalog();
    return catalog &&
           std::ranges::count(catalog->items, NewPlayer::ShopIndividualPackItemKey_, &CatalogItem::itemKey) > 0;
}

// Others are locked until their cards are released, perhaps for weeks.
bool HasPackToOpen() {
    const Ref<Packages> packages = Services().Packages;
    // The descriptions are read only once the service is ready; until then the answer is no. A
    // kind of pack counts if it may be opened and at least one is left, so three locked packs
    // alone give false.
    return packages->IsReady() && std::ranges::any_of(packages->PackageDescriptions(), [](const auto& package) {
               return package.CanBeOpened() && package.numRemaining > 0;
           });
}

}  // namespace

DESCRIBE(PackLessons, MenuStateMachine);

void PackLessons::OnRegistration() {
    _hints = GetComponent<MenuHints>();
    _hints->OnTold.Add(this, [this](Moment moment, const Target& target, const Target&) {
        // The flags are read at each moment, so the lesson changes as soon as the backend confirms
        // one. Until the shop flag is set, moments of pack opening end in the default case of
        // TeachShop.
        if (!NewPlayer::CheckProgres_IsShopTutorialComplete())
            TeachShop(moment, target);
        else if (!NewPlayer::CheckProgres_IsPackOpenTutorialComplete())
            TeachOpening(moment, target);
        else
            RepeatWayBack(moment);
    });
}

Routine PackLessons::SkipWhatIsLearnt() {
    // SkipAll marks stages as done, which must not happen on flags that have not arrived yet.
    co_await WaitUntil(&NewPlayer::IsKnown);
    if (NewPlayer::CheckProgres_IsShopTutorialComplete())
        _shopTutorialProgress.SkipAll();
    if (NewPlayer::CheckProgres_IsPackOpenTutorialComplete())
        _packOpenTutorialProgress.SkipAll();
}

// --- The shop ---

bool PackLessons::CanStartShopTutorial(bool showLogs) const {
    // Returns false in each case, so that a check can log and leave in one statement. The handlers
    // ask with showLogs off, because for them a refusal is ordinary.
    auto refuse = [showLogs](const std::string& reason) {
        if (showLogs)
            Log::Warning("MenuOnboardingProgress.CanStartShopTutorial() " + reason + " doing nothing");
        return false;
    };
    if (NewPlayer::CheckProgres_IsShopTutorialComplete())
        return refuse("was called but Profile.OnboardingProgressType.IsShopTutorialComplete flag is already set,");
    // The progress may be ahead of the flag, for instance after a purchase whose flag was refused.
    // The lesson is then not started a second time.
    if (_shopTutorialProgress.IsComplete())
        return refuse("was called but client shop tutorial is already complete. Client out of sync with backend?");
    // Has to come before the gold is read from the description.
    if (!Services().Profile->IsReady()) {
        if (showLogs)
            Log::Error(
                "MenuOnboardingProgress.CanStartShopTutorial() ProfileDescription is null, we should have it set by "
                "now. Doing nothing");
        return false;
    }
    // 99 gold is refused and 100 is enough.
    if (const int32_t gold = Services().Profile->ProfileDescription().gold; gold < ShopTutorialMinimumGold_) {
        return refuse(
            Format("ProfileDescription doesn't have enought gold for shop tutorial. amount:{0}, min required:{1},",
                   gold, ShopTutorialMinimumGold_));
    }
    // The right side runs only if the pack is missing; it logs on request and gives false, which
    // is then the result.
    return IsPackForSale() || refuse(Format("the catalog lacks {0},", NewPlayer::ShopIndividualPackItemKey_));
}

bool PackLessons::TryStartShopTutorial() {
    if (!CanStartShopTutorial(true)) {
        // The lesson may have begun already, and the player's gold or the offer may be gone since.
        UnlockMenu();
        return false;
    }
    // The store button here and the store tab below are left usable together, as two ways to the
    // same place.
    LandingPage::SetBtnsInteractable({.Store = true});
    SetOverlayStyle(OverlayStyle::STORE_TUTORIAL);
    LockTabsBut(NavId::Store);
    _hints->Raise(Menu_ShopTutorialStarted, {{TargetType::Menu_ShopButton, LandingPage::GetStoreBtnTransform()}});
    return true;
}

void PackLessons::TeachShop(Moment moment, const Target& target) {
    ShopTutorialProgress& progress = _shopTutorialProgress;
    switch (moment) {
        case MenuHints::OnEnterShopState:
            return OnEnterShopState(target);
        case MenuHints::OnShopPackOptionsShown:
            // Kept even when the hint is not due, because a refused purchase replays this moment
            // with it.
            _offeredPack = target;
            // The packs are laid out again while the view of one of them is open, when this hint is not due.
            if (progress.IsStageComplete(ShopStage::EnterShopState) &&
                !progress.IsStageComplete(ShopStage::SelectIndividualPacks))
                _hints->RaiseWhenAtRest(Menu_Shop_PackOptionsShown,
                                        {TargetType::Menu_Shop_IndividualPacksButton, target});
            return;
        case MenuHints::OnShopIndividualPackPurchaseShown:
            // Accepted once, after the shop was entered. Closing and reopening the view of the
            // pack does not raise the hint again unless a refusal has set the stage back.
            if (progress.OnStageAction(ShopStage::SelectIndividualPacks))
                _hints->RaiseWhenAtRest(Menu_Shop_IndividualPackPurchaseShown,
                                        {TargetType::Menu_Shop_PurchasePackButton, target});
            return;
        case MenuHints::OnShopIndividualPackPurchaseBtnPressed:
            // A press is not yet a purchase, so the progress waits for OnShopPackPurchaseComplete
            // or OnShopPackPurchaseRefused.
            return _hints->Raise(Menu_Shop_IndividualPackPurchaseBtnPressed);
        case MenuHints::OnShopPackPurchaseRefused:
            // Clears the selection and the purchase but keeps EnterShopState. That is just the
            // state in which the call below finds the hint of the pack options due again, so the
            // order matters.
            progress.SetBack(ShopStage::SelectIndividualPacks);
            return TeachShop(MenuHints::OnShopPackOptionsShown, _offeredPack);
        case MenuHints::OnShopPackPurchaseComplete:
            return OnShopPackPurchaseComplete();
        default:
            return;
    }
}

void PackLessons::OnEnterShopState(const Target& storeWin) {
    // The condition is asked first, so a visit without enough gold does not use up the stage. Once
    // it is used up, later visits leave the store's first page visible.
    if (!CanStartShopTutorial(false) || !_shopTutorialProgress.OnStageAction(ShopStage::EnterShopState))
        return;
    SetOverlayStyle(OverlayStyle::STORE_TUTORIAL);
    if (auto overlay = MainMenuOverlayController::Instance())
        overlay->SetCurrencyBtnsInteractable(false);
    _hints->Raise(Menu_EnterShopState);

    // Hides the store's first page, because the lesson opens the packs at once.
    storeWin->Object().SetActive(false);
    PurchaseController& purchases = *PurchaseController::Instance();
    // Removing before adding keeps a single subscription. It has to stand before
    // OpenPurchasePicker, so that this very opening is caught as well.
    purchases.OnPurchasePickerOpenAttempt.RemoveAll(this);
    purchases.OnPurchasePickerOpenAttempt.Add(this, &PackLessons::OnPurchasePickerOpen);
    purchases.OpenPurchasePicker(StoreOpenRequest::GetCorePacksRequest());
}

void PackLessons::OnPurchasePickerOpen() {
    // The subscription outlasts the lesson, so later openings of the picker come here too and are
    // turned away.
    if (!CanStartShopTutorial(false))
        return;
    PurchaseController& purchases = *PurchaseController::Instance();
    // Subscribed at each opening and dropped again at the closing, which also gives back the
    // button locked below.
    purchases.OnPurchaseCancel.RemoveAll(this);
    purchases.OnPurchaseCancel.Add(this, &PackLessons::OnPurchasePickerClose);
    SetOverlayStyle(OverlayStyle::STORE_TUTORIAL);
    // It would do nothing before the picker is closed.
    MainMenuNavManager::Instance()->SetBackBtnInteractable(false);
}

void PackLessons::OnPurchasePickerClose() {
    PurchaseController::Instance()->OnPurchaseCancel.RemoveAll(this);
    MainMenuNavManager::Instance()->SetBackBtnInteractable(true);
    // Whoever leaves the packs no longer sees the one that this hint speaks of.
    _hints->ResetDoinkersByClientEventType(Menu_Shop_PackOptionsShown);
    // Only the landing page needs to hear of the closing; in other states nothing is passed on.
    if (LandingPage::IsOpen())
        MenuStateMachine->CurrentState()->GetComponent<State>()->OnSubStateChanged(PackPurchasePickerCloseSubState_);
}

void PackLessons::OnShopPackPurchaseComplete() {
    // A purchase made before the view of the individual pack was opened does not count. This stays
    // true after the lesson is complete, unlike the result of OnStageAction, so a further purchase
    // passes as well.
    if (!_shopTutorialProgress.ArePreviousStagesComplete(ShopStage::PurchaseIndividualPack))
        return;
    // After a refused flag, each further purchase asks for it again.
    _shopTutorialProgress.OnStageAction(ShopStage::PurchaseIndividualPack);
    _hints->Raise(Menu_Shop_IndividualPackPurchaseComplete);
    StartRoutine(LeaveShopTutorial());
}

// Ends the lesson even when the backend has refused the flag.
Routine PackLessons::LeaveShopTutorial() {
    // A local of the routine, so it lives on across the wait below.
    Answer<HTTPUtils::BaseResult> answered;
    Services().Profile->SetOnboardingProgress(Flag::IsShopTutorialComplete, answered);
    {
        // The block ends the life of the request as soon as the answer is there, before the picker
        // closes and the menu changes.
        const LoadingScreenRequest waiting("PackLessons", {.HasClearBg = true});
        co_await waiting.For(answered);
    }
    PurchaseController::Instance()->ClosePurchasePicker();
    UnlockMenu();
    // Undoes the lock set in OnEnterShopState.
    if (auto overlay = MainMenuOverlayController::Instance())
        overlay->SetCurrencyBtnsInteractable(true);
    const bool hasRewards =
        RewardsState::ShouldEnterRewardsState(Services().Rewards, RewardsState::RewardDisplayMode::All);
    Log::Info(Format("MenuOnboardingprogress.OnShopPackPurchaseComplete() shouldEnterREwardsState:{0}", hasRewards));
    // Else the purchase itself leads on to them.
    if (!hasRewards)
        MainMenuNavManager::Instance()->SetNavIds(NavId::Main, NavId::Invalid, MainMenuNavData::SlideStyle::Normal);
}

// --- The pack ---

bool PackLessons::TryStartPackOpenTutorial() {
    auto refuse = [](const std::string& reason) {
        Log::Warning("MenuOnboardingProgress.TryStartPackOpenTutorial() " + reason);
        return false;
    };
    // If the shop flag was refused, this lesson does not start either, and the moments keep going
    // to TeachShop.
    if (!NewPlayer::CheckProgres_IsShopTutorialComplete())
        return refuse(
            "was called but Profile.OnboardingProgressType.IsShopTutorialComplete flag is false, Shop tutorial should "
            "coime BEFORE pack open tutorial, doing nothing");
    if (NewPlayer::CheckProgres_IsPackOpenTutorialComplete())
        return refuse(
            "was called but Profile.OnboardingProgressType.IsPackOpenTutorialComplete flag is already set, doing "
            "nothing");
    if (_packOpenTutorialProgress.IsComplete())
        return refuse(
            "was called but client packOpen tutorial is already complete. Client out of sync with backend? doing "
            "nothing");
    // HasPackToOpen would say no here as well; asking first tells packs that are not loaded from
    // packs that are gone. The menu is unlocked because an earlier start may have left it locked.
    if (!Services().Packages->IsReady()) {
        UnlockMenu();
        Log::Error(
            "MenuOnboardingProgress.TryStartPackOpenTutorial() PackageDescriptions is null, we should have it set by "
            "now. Doing nothing");
        return false;
    }
    if (!HasPackToOpen()) {
        // The player may have opened the pack and left before the lesson was over.
        UnlockMenu();
        return refuse(
            "ServicesManager.Instance.Packages.TotalPackagesRemaining is less than 1, we need at least 1 pack to open "
            "to do the tutorial. Doing Nothing");
    }
    LandingPage::SetBtnsInteractable({});
    SetOverlayStyle(OverlayStyle::PACK_OPEN_TUTORIAL);
    // No tab stays open; the hint leads to the button in the overlay instead.
    LockTabsBut(NavId::Invalid);
    auto overlay = MainMenuOverlayController::Instance();
    // Without an overlay the hint is still raised, with a null target.
    _hints->Raise(Menu_PackOpenTutorialStarted,
                  {{TargetType::Menu_TopBar_OpenPacksButton, overlay ? overlay->GetOpenPacksBtnTransform() : nullptr}});
    return true;
}

void PackLessons::TeachOpening(Moment moment, const Target& target) {
    switch (moment) {
        case MenuHints::OnEnterPackOpenState:
            return OnEnterPackOpenState();
        case MenuHints::OnUnopenedPackShown:
            return OnUnopenedPackShown(target);
        case MenuHints::OnUnopenedPackGrabbed:
            if (_packOpenTutorialProgress.OnStageAction(PackOpenStage::GrabUnopenedPack))
                _hints->Raise(Menu_PackOpenState_PackGrabbed, {{TargetType::Menu_PackOpenState_OpenLocation, target}});
            return;
        case MenuHints::OnPackOpened:
            return OnPackOpened();
        case MenuHints::OnPackRevealed:
            return OnPackRevealed();
        case MenuHints::OnPackOpeningRefused:
            // Clears the grab and the stages after it but keeps EnterPackOpenState, so the next
            // pack shown brings its hint again.
            return _packOpenTutorialProgress.SetBack(PackOpenStage::GrabUnopenedPack);
        default:
            return;
    }
}

void PackLessons::OnEnterPackOpenState() {
    // If there is no pack, the stage is not used up. Later stages are then refused too, and the
    // lesson stays silent.
    if (!HasPackToOpen() || !_packOpenTutorialProgress.OnStageAction(PackOpenStage::EnterPackOpenState))
        return;
    // Hidden until the cards are revealed or no pack is left to open; ShowWayBack brings it back
    // in both cases.
    if (Target back = MainMenuNavManager::Instance()->GetBackBtnTransform())
        back->Object().SetActive(false);
    _hints->Raise(Menu_EnterPackOpenState);
}

void PackLessons::OnUnopenedPackShown(const Target& pack) {
    if (!HasPackToOpen()) {
        // The backend may have opened them although its answer was lost.
        _hints->ResetDoinkersByClientEventType(Menu_PackOpenState_UnopenedPackShown);
        _hints->ResetDoinkersByClientEventType(Menu_PackOpenState_PackGrabbed);
        // Without this the back button would stay hidden with nothing left to open. The flag is
        // not asked for, so the lesson does not count as learnt.
        return ShowWayBack();
    }
    // Showing a pack is no stage of its own, so the hint may come again each time one is laid out,
    // until it is grabbed.
    if (pack && _packOpenTutorialProgress.IsStageComplete(PackOpenStage::EnterPackOpenState) &&
        !_packOpenTutorialProgress.IsStageComplete(PackOpenStage::GrabUnopenedPack))
        _hints->Raise(Menu_PackOpenState_UnopenedPackShown, {{TargetType::Menu_PackOpenState_UnopenedPack, pack}});
}

// After a drag the grab is already done, so the first call is refused and the second accepted.
// With a key the first call fills in the grab; without it OpenPack would be out of turn, and the
// reveal after it too.
void PackLessons::OnPackOpened() {
    // A key or a gamepad opens it without a drag.
    if (_packOpenTutorialProgress.OnStageAction(PackOpenStage::GrabUnopenedPack))
        _hints->ResetDoinkersByClientEventType(Menu_PackOpenState_UnopenedPackShown);
    if (_packOpenTutorialProgress.OnStageAction(PackOpenStage::OpenPack))
        _hints->Raise(Menu_PackOpenState_PackOpened);
}

void PackLessons::OnPackRevealed() {
    if (!_packOpenTutorialProgress.OnStageAction(PackOpenStage::RevealPackContents))
        return;
    // The button has to be visible before the hint points at it.
    ShowWayBack();
    TellWayBack();
    // The menu is unlocked without waiting for the answer. Until the flag is confirmed, moments
    // still go to TeachOpening, and RepeatWayBack takes over after that.
    NewPlayer::Request(Flag::IsPackOpenTutorialComplete);
    UnlockMenu();
}

void PackLessons::ShowWayBack() {
    if (Target back = MainMenuNavManager::Instance()->GetBackBtnTransform())
        back->Object().SetActive(true);
}

void PackLessons::TellWayBack() {
    _isWayBackTold = true;
    _hints->Raise(Menu_PackOpenState_PackCardsRevealed,
                  {{TargetType::Menu_BackButton, MainMenuNavManager::Instance()->GetBackBtnTransform()}});
}

// The hint is away while another pack is open, because there is no way back until the cards of that one are turned.
void PackLessons::RepeatWayBack(Moment moment) {
    // If a second pack is opened in the same visit, OnPackOpened removes the hint and
    // OnPackRevealed raises it again. On a new visit the mark is cleared first, so the hint does
    // not return.
    if (moment == MenuHints::OnEnterPackOpenState)
        _isWayBackTold = false;
    else if (moment == MenuHints::OnPackOpened)
        _hints->ResetDoinkersByClientEventType(Menu_PackOpenState_PackCardsRevealed);
    else if ((moment == MenuHints::OnPackRevealed || moment == MenuHints::OnPackOpeningRefused) && _isWayBackTold)
        TellWayBack();
}
