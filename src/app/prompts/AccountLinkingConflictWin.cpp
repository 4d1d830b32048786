/*
 * Asks the player to choose between two profiles and passes the answer to the callback that came
 * with the question. ProfileChoiceHandler loads the window, Show fills it, and confirm, cancel or
 * close all end in Answer, which calls back and then destroys the window.
 */
#include "app/prompts/AccountLinkingConflictWin.h"

#include <utility>

#include "app/prompts/AccountLinkingConflictWinChoiceWidget.h"
#include "app/prompts/AccountRegistrationWin.h"
#include "engine/ui/Button.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/input/TabGroup.h"
#include "ui/windows/WinManager.h"

DESCRIBE(AccountLinkingConflictWin, _closeBtn, _tabGroup, _choice1_Widget, _choice2_Widget, _confirmBtn, _cancelBtn);

static constexpr const char* WindowName = "AccountLinkingConflictWin";

void AccountLinkingConflictWin::ProfileChoiceHandler(const std::string&, const std::string&,
                                                     const ProfileForOuidResponse& profile1,
                                                     const ProfileForOuidResponse& profile2,
                                                     SelectionCallback selectionCallback) {
    // Captures copies, because the window may be ready only after this method has returned and its
    // reference parameters are gone.
    auto ask = [=](SceneObject& window) {
        window.GetComponent<AccountLinkingConflictWin>()->Show(profile1, profile2, selectionCallback);
    };
    WinManager& windows = *WinManager::Instance();
    // If the window can't be had, the caller still gets an answer, namely Cancel.
    windows.WhenMissing(windows.PreloadWin(WindowName, ask), [=] { selectionCallback(UserChoice::Cancel); });
}

void AccountLinkingConflictWin::Created() {
    _closeBtn->OnClick.Add(this, &AccountLinkingConflictWin::HandleCancel);
    _cancelBtn->OnClick.Add(this, &AccountLinkingConflictWin::HandleCancel);
    _confirmBtn->OnClick.Add(this, &AccountLinkingConflictWin::HandleConfirm);
}

void AccountLinkingConflictWin::Show(const ProfileForOuidResponse& profile1, const ProfileForOuidResponse& profile2,
                                     SelectionCallback selectionCallback) {
    _selectionCallback = std::move(selectionCallback);
    _choice1_Widget->SetData(profile1, {.IsGuestAccount = true});
    _choice2_Widget->SetData(profile2, {.IsGuestAccount = false});
    WinManager::Instance()->MoveToFront(Object());
    AnimationUtils::PlayStandardInAnimation(Object());
}

void AccountLinkingConflictWin::EachFrame() {
    // Confirming stays disabled until one of the profiles is selected.
    _confirmBtn->SetInteractable(_tabGroup->AreAnyTabsActive());
}

void AccountLinkingConflictWin::HandleConfirm() {
    int chosen = _tabGroup->GetActiveIndex();
    // Index 0 gives Option_1 and 1 gives Option_2; any other index counts as Cancel.
    Answer(chosen == 0 ? UserChoice::Option_1 : chosen == 1 ? UserChoice::Option_2 : UserChoice::Cancel);
}

// Answers only once, although the buttons stay visible for a moment.
void AccountLinkingConflictWin::Answer(UserChoice choice) {
    // Emptied before the call, so a second click finds no callback and returns.
    auto callback = std::exchange(_selectionCallback, nullptr);
    if (!callback)
        return;
    // Shown before the callback runs, so it is already up when the linking goes on; a cancel needs
    // no loading window.
    if (choice != UserChoice::Cancel)
        AccountRegistrationWin::SetAccountLinkingLoadingWinActive(true);
    callback(choice);
    WinManager::Instance()->HideAndDestroyWindow(WindowName);
}
