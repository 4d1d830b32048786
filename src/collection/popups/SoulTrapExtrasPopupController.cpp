/*
 * Counts the spare cards and their gems for a chosen priority, and announces the choice when the
 * player confirms. Show and a change of tab both lead to UpdateUI, which stores a fresh report,
 * fills the texts and starts the count-up. Confirming goes through HandleConfirm, with a warning
 * if the gems would reach the limit, to Proceed, which counts once more before raising the event.
 * Show has to run before these steps, because they use the window it stores.
 */
#include "collection/popups/SoulTrapExtrasPopupController.h"

#include <numbers>

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "collection/popups/CollectionDialogs.h"
#include "engine/Bound.h"
#include "engine/GameTime.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/input/TabGroup.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(SoulTrapExtrasPopupController::SoulTrapItem, CardQtyText, GemProfitText, GemContainer);
DESCRIBE(SoulTrapExtrasPopupController, _soulTrapItems, _totalGemProfitText, _description, _subdescription,
         _trapPriority, _gemParticles);

namespace {

using Report = Crafting::SoulTrapExtrasReportStruct;

constexpr float ANIM_TIME_SECS = 1;

// The index is a SoulTrapPriority.
constexpr std::pair<const char*, const char*> DescriptionKeys[] = {
    {"soultrappopup.all.description", "soultrappopup.all.subdescription"},
    {"soultrappopup.nonpremium.description", "soultrappopup.nonpremium.subdescription"},
    {"soultrappopup.premium.description", "soultrappopup.premium.subdescription"},
};

// Common, rare, epic, legendary: the rows in _soulTrapItems must have the same order, and no more
// than these four, as their index is used here directly.
std::array<int32_t, 4> CardsOf(const Report& report) {
    return {report.numCommon, report.numRare, report.numEpic, report.numLegendary};
}

// Keeps the order of CardsOf, so one index gives the card count and the gems of the same rarity.
std::array<int32_t, 4> GemsOf(const Report& report) {
    return {report.numCommonGems, report.numRareGems, report.numEpicGems, report.numLegendaryGems};
}

// Zero is written by hand because the pattern "#,#" has no digit for it. The prefix is put before
// zero too, so with "+" it gives "+0".
std::string GetFormattedValueText(int32_t value, const std::string& prefix = {}) {
    return prefix + (value == 0 ? "0" : Format("{0:#,#}", value));
}

}  // namespace

void SoulTrapExtrasPopupController::Created() {
    _trapPriority->OnTabSelected.Add(this, &SoulTrapExtrasPopupController::HandleTabSelected);
}

// When another dialog opens over this one, the count-up stops. Shows the full amount instead of a part of it.
void SoulTrapExtrasPopupController::Disabled() {
    if (!IsDestroyed())
        ShowGems(1);
}

void SoulTrapExtrasPopupController::Show(UIPopupWindow& popupWindow) {
    _popupWin = &popupWindow;
    popupWindow.SetTitleText(Localized("soultrap.trapall.title"));
    popupWindow.SetConfirmButtonText(Localized("cardProgression.select.buttons.continue"));
    popupWindow.SetCancelButtonText(Localized("arena.dialog.cancel"));
    // A press must not close the window by itself, since confirming may still lead to a warning or
    // to new numbers. That is why cancel is bound to Hide and Proceed hides the window on its own.
    popupWindow.SetHideOnButtonPress(false);
    popupWindow.SetConfirmCallback(Bound(this, &SoulTrapExtrasPopupController::HandleConfirm));
    popupWindow.SetCancelCallback(Bound(&popupWindow, &UIPopupWindow::Hide));
    popupWindow.Show({.Object = &Object(),
                      .ShowConfirmBtn = true,
                      .ShowCancelBtn = true,
                      .ClickingBackgroundTriggersHide = true,
                      .AwaitsStillHands = true,
                      .AwaitsLonger = true});
    UpdateUI();
}

void SoulTrapExtrasPopupController::HandleTabSelected(int tab) {
    // The exchange stores the new priority and returns the old one, so choosing the current tab
    // again does not restart the count-up.
    if (std::exchange(_priority, Crafting::SoulTrapPriority(tab)) != Crafting::SoulTrapPriority(tab))
        UpdateUI();
}

// The service keeps the report it generated last, so it has to be generated for the current
// priority before it is read. The caller gets a copy that later counts do not change.
Report SoulTrapExtrasPopupController::CountExtras() const {
    Crafting& crafting = *ServicesManager::Instance()->Crafting;
    crafting.GenerateSoulTrapExtrasReport(_priority);
    return crafting.SoulTrapExtrasReport();
}

void SoulTrapExtrasPopupController::UpdateUI() {
    _report = CountExtras();
    _description->SetText(Localized(DescriptionKeys[size_t(_priority)].first));
    _subdescription->SetText(Localized(DescriptionKeys[size_t(_priority)].second));
    for (size_t i = 0; i < _soulTrapItems.size(); i++)
        _soulTrapItems[i].CardQtyText->SetText(GetFormattedValueText(CardsOf(_report)[i]));
    // With nothing to gain there is nothing to confirm; this is set again for each tab, as one
    // priority may yield gems and another none.
    _popupWin->SetConfirmBtnInteractable(_report.numTotalGems() > 0);
    // A count-up still running would write to the same labels as the new one.
    StopAllRoutines();
    StartRoutine(CountUp());
}

Routine SoulTrapExtrasPopupController::CountUp() {
    if (_report.numTotalGems() > 0) {
        AudioPlaybackManager::PlayFxSfxAudio("Soul_Gems_Count_Up", 0);
        _gemParticles->Play();
        // Emission ends 0.7 seconds after the start, 1 minus 0.3, so the last sparks can fade
        // while the numbers finish.
        _particlesEnd = GameTime::ExactNow() + ANIM_TIME_SECS - 0.3f;
    }
    co_await AnimationUtils::TweenValue(0, 1, ANIM_TIME_SECS, {.easeInOut = true}, [this](float part, float progress) {
        ShowGems(part);
        // The sine makes the sparks fastest halfway: the speed is about 0.67 at progress 0 and 1,
        // and 3.5 / 3, about 1.17, at 0.5.
        _gemParticles->SetSimulationSpeed((std::sin(progress * std::numbers::pi_v<float>) * 1.5f + 2) / 3);
        if (GameTime::ExactNow() >= _particlesEnd)
            _gemParticles->StopEmitting();
    });
}

void SoulTrapExtrasPopupController::ShowGems(float part) {
    // Multiplied as double, because a float cannot hold all large int32 values exactly; with part
    // 1 the result is the exact amount. Fractions are cut off, so 25 gems at 0.5 show as "+12".
    auto text = [part](int32_t gems) { return GetFormattedValueText(int32_t(gems * double(part)), "+"); };
    for (size_t i = 0; i < _soulTrapItems.size(); i++) {
        int32_t gems = GemsOf(_report)[i];
        _soulTrapItems[i].GemProfitText->SetText(text(gems));
        // Depends on the full amount, not on the part counted so far, so a row does not appear
        // late during the count-up.
        _soulTrapItems[i].GemContainer->SetActive(gems > 0);
    }
    _totalGemProfitText->SetText(_report.numTotalGems() > 0 ? text(_report.numTotalGems()) : "0");
}

void SoulTrapExtrasPopupController::HandleConfirm() {
    int32_t owned = ServicesManager::Instance()->Profile->ProfileDescription().gems;
    // The warning already comes when the sum is equal to the limit. Proceed then runs only through
    // the warning's callback.
    if (owned + _report.numTotalGems() >= CollectionDialogs::MaxGems_)
        CollectionDialogs::WarnOfGemOverflow(Bound(this, &SoulTrapExtrasPopupController::Proceed));
    else
        Proceed();
}

// Compares a new count with the one on display, rarity by rarity. If they differ, UpdateUI stores
// the new report and the dialog stays open, so the player has to confirm again with the new
// numbers in view.
void SoulTrapExtrasPopupController::Proceed() {
    // The player has got cards while the dialog was open. Shows the new numbers before anything is melted.
    if (CardsOf(CountExtras()) != CardsOf(_report))
        return UpdateUI();
    // Uses the stored report, whose total is the one the player saw, not the amount that the
    // service will answer with.
    OnReadyToSoulTrapExtras(_priority, _report.numTotalGems());
    _popupWin->Hide();
}
