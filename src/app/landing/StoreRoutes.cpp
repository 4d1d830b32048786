/*
 * Takes the player from the landing page to the store, pack opening, rewards, decks, friends,
 * quests and a few popups. Many handlers first ask RefusesInDemo and stop when it says yes. Routes
 * that concern accounts pass through HandleNavigationWithRegistrationPrompt, which either goes on
 * at once or leaves the next step to the prompt. Routes that sell something set the substate to
 * PurchasePickerWin and then call OpenPurchasePicker, whose close handler has to end the
 * subscription held in _onPurchasePickerClose.
 */
#include <utility>

#include "app/landing/MainMenu.h"
#include "app/prompts/AccountRegistrationWin.h"
#include "assets/AssetCatalog.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "menu/StateMachine.h"
#include "services/core/ServicesManager.h"
#include "services/core/auth/AuthData.h"
#include "services/features/progress/Rewards.h"
#include "services/features/shop/Packages.h"
#include "social/friends/FriendsWin.h"
#include "store/rewards/RewardsState.h"
#include "store/shop/PurchaseController.h"
#include "store/shop/ShopAccess.h"
#include "store/shop/StoreOpenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

// --- Guests ---

void MainMenu::HandleNavigationWithRegistrationPrompt(RegistrationPromptType registrationType,
                                                      Action onAlreadyRegistered, Action onSignUpLater) {
    const Ptr<AuthData>& account = ServicesManager::Instance()->AuthData();
    // Only an existing limited account gets as far as the prompt; a missing account is treated
    // like a registered one.
    if (!account || !account->isLimitedAccount)
        return onAlreadyRegistered();
    const SettingsManager& settings = *SettingsManager::Instance();
    // Either flag is enough to skip a Warning. Other types, such as the Incentives prompt for
    // friends, can't be silenced this way.
    if (registrationType == RegistrationPromptType::Warning &&
        (settings.GetSettings()._dontShowRegistrationWarningPrompt ||
         settings.DontShowRegistrationWarningPromptNonPersistent))
        return onSignUpLater();
    // Copied here before the next statement moves the action away. HandleOnSignUpNowPressed runs
    // this copy.
    _onAccountRegistrationCancelled = onSignUpLater;
    _accountRegistrationPrompts->Show(registrationType, std::move(onSignUpLater));
}

void MainMenu::HandleOnSignUpNowPressed() {
    // Whatever came of it, the page that the player left is gone.
    auto goOn = Bound(this, [this] {
        // Takes the action out before running it, so it runs at most once however often goOn is
        // called, and it may store a new one while it runs.
        if (Action next = std::exchange(_onAccountRegistrationCancelled, nullptr))
            next();
    });
    auto show = [this, goOn](AccountRegistrationWin& window) {
        window.Show();
        window.OnClosed.Add(this, goOn);
    };
    AccountRegistrationWin::Create(Bound(this, show), goOn);
}

// --- The store ---

void MainMenu::StartTransitionToStore(const Action& onComplete) {
    // A due tutorial goes straight in. Otherwise both answers carry the same action, so the prompt
    // can delay the way to the store but "later" doesn't block it.
    if (ShopAccess::IsTutorialDue())
        onComplete();
    else
        HandleNavigationWithRegistrationPrompt(RegistrationPromptType::Warning, onComplete, onComplete);
}

void MainMenu::HandleOnStore() {
    if (!RefusesInDemo())
        StartTransitionToStore(Bound(this, [this] { ChangeState("StoreState"); }));
}

void MainMenu::OpenPurchasePicker(const StoreOpenRequest& request, void (MainMenu::*onClose)()) {
    PurchaseController& purchases = *PurchaseController::Instance();
    // Drops the handler of an earlier picker first, or one cancel would call both. The new one is
    // added before the picker opens, so that no cancel is missed.
    purchases.OnPurchaseCancel.Remove(_onPurchasePickerClose);
    _onPurchasePickerClose = purchases.OnPurchaseCancel.Add(this, onClose);
    purchases.OpenPurchasePicker(request);
}

void MainMenu::OnPurchasePickerClose() {
    PurchaseController::Instance()->OnPurchaseCancel.Remove(_onPurchasePickerClose);
    const Ref<SceneObject>& current = StateMachine()->CurrentState();
    // With the menu itself active, no current state, or a substate that has changed meanwhile,
    // only the menu's own substate needs clearing.
    if (IsActiveAndEnabled() || !current || SubState != "PurchasePickerWin")
        return SetOwnSubState("");
    // The picker lay over another state, which gets its title and tabs back.
    SubState.clear();
    auto state = current->GetComponent<State>();
    // Passes a copy of the text, so the callee holds no reference to a field that may change
    // during the call.
    state->OnSubStateChanged(std::string(state->SubState));
}

void MainMenu::HandleOnPromoPanelPacks() {
    SetOwnSubState("PurchasePickerWin");
    OpenPurchasePicker(StoreOpenRequest::GetPacksRequest(), &MainMenu::OnPurchasePickerClose);
}

void MainMenu::HandleOnSpecialOffers(const std::string& itemKey) {
    SetOwnSubState("PurchasePickerWin");
    OpenPurchasePicker(StoreOpenRequest::GetSpecialRequest(itemKey), &MainMenu::OnPurchasePickerClose);
}

void MainMenu::HandleOnTickets() {
    if (RefusesInDemo())
        return;
    OnSubStateChanged("PurchasePickerWin");
    OpenPurchasePicker(StoreOpenRequest::GetEventTicketsRequest(false), &MainMenu::OnPurchasePickerClose);
}

void MainMenu::HandleOnPackOpen() {
    if (RefusesInDemo())
        return;
    // With packages at hand the player goes to open them; with none, the picker offers packs to
    // buy.
    if (!ServicesManager::Instance()->Packages->PackageDescriptions().empty()) {
        PurchaseController::Instance()->ClosePurchasePicker();
        return ChangeState("PackOpenState");
    }
    OnSubStateChanged("PurchasePickerWin");
    OpenPurchasePicker(StoreOpenRequest::GetPacksRequest(), &MainMenu::OnPurchasePickerClose);
}

// Without pending rewards nothing happens here and the picker is left as it is.
void MainMenu::HandleOnPurchaseSuccess() {
    if (!HasPendingRewards())
        return;
    PurchaseController::Instance()->ClosePurchasePicker();
    GoToRewards();
}

bool MainMenu::HasPendingRewards() {
    return RewardsState::ShouldEnterRewardsState(ServicesManager::Instance()->Rewards,
                                                 RewardsState::RewardDisplayMode::All);
}

// The display mode is shared by all users of RewardsState, so it is set before the change of
// state. It matches the mode that HasPendingRewards asks about.
void MainMenu::GoToRewards() {
    *RewardsState::DisplayMode = RewardsState::RewardDisplayMode::All;
    ChangeState("RewardsState");
}

// --- The others ---

void MainMenu::HandleOnDeck() {
    if (RefusesInDemo())
        return;
    PurchaseController::Instance()->ClosePurchasePicker();
    ChangeState("DeckEditorState");
}

void MainMenu::HandleOnFriends() {
    // A guest who puts off signing up gets an empty action: the friends panel stays as it was.
    if (!RefusesInDemo())
        HandleNavigationWithRegistrationPrompt(RegistrationPromptType::Incentives,
                                               Bound(this, [this] { _friendsWin->ToggleFriendsPanel(); }), [] {});
}

void MainMenu::HandleOnQuests() {
    if (RefusesInDemo())
        return;
    _userOpenedQuestWin = true;
    SettingsManager::Instance()->HasShownQuests = false;
    ShowQuestWin(false, nullptr);
}

// All three parameters are strings, so the compiler won't notice swapped arguments: title, body,
// button.
static void Tell(const std::string& title, const std::string& body, const std::string& confirm) {
    WinManager::Instance()->Popup()->Show({.TitleText = title,
                                           .BodyText = body,
                                           .ConfirmBtnText = confirm,
                                           .ShowCloseBtn = true,
                                           .ClickingBackgroundTriggersHide = true});
}

void MainMenu::HandleOnDeals() {
    auto show = [] { Tell("TODO", "Show Deals Window", "OK"); };
    if (!RefusesInDemo())
        HandleNavigationWithRegistrationPrompt(RegistrationPromptType::Warning, show, show);
}

void MainMenu::ShowSocialComingSoonPopup() {
    if (!RefusesInDemo())
        Tell(Localized("common.comingsoon"), Localized("607692afb42d2d740b16a30fc896be8e"),
             Localized("common.dialog.ok"));
}

void MainMenu::ShowDemoModePopup() {
    WinManager::Instance()->ShowDemoPopup();
}

// A coroutine: the log line is written only after the wait on the background download has ended.
static Routine ForceBundleLoad() {
    co_await AssetCatalog::Instance()->WaitOnBackgroundDownload();
    Log::Info("FORCE BUNDLE DOWNLOAD COMPLETE");
}

void MainMenu::CheatForceBundleLoad(bool) {
    StartRoutine(ForceBundleLoad());
}
