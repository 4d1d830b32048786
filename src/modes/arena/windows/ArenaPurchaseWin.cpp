/*
 * Presents an arena's gate with its entry fees and passes the player's decision on as events,
 * without charging anything itself. Show first stores the arena type, then sets up the gate and
 * texts, and last the fees. Whether the fee buttons or the entrance can be used depends on the
 * arena service knowing a run of this type. Prices, run and gold are read from the services each
 * time, so the display is only as fresh as the last call of ShowFees or ShowPurse.
 */
#include "modes/arena/windows/ArenaPurchaseWin.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "menu/overlay/CurrencyWidget.h"
#include "modes/arena/ArenaUtils.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/ranks/RankedPlayWidget.h"
#include "ui/windows/QuorrinWindow.h"

DESCRIBE(ArenaPurchaseWin, _titleText, _rulesText, _enterArenaButton, _enterArenaText, _goldFeeButton, _goldFeeText,
         _otherFeeButton, _otherFeeText, _soloGate, _soloParts, _versusGate, _versusParts, _vsArenaRankedWidget,
         _quorrinWindow, _currencyWidget);

// False as well while the prices or the profile are not loaded, so the gold button stays disabled
// until both are known. Having exactly the price is enough.
static bool HasGoldForRun() {
    const Ptr<ArenaClientDataStruct>& prices = Services().Arena->ArenaClientData();
    const Profile& profile = *Services().Profile;
    return prices && profile.IsReady() && profile.ProfileDescription().gold >= prices->costGold;
}

void ArenaPurchaseWin::Created() {
    using enum Arena::ArenaPurchaseCurrencyType;
    _goldFeeButton->OnClick.Add(this, [this] { Pay(*_goldFeeButton, Gold); });
    _otherFeeButton->OnClick.Add(this, [this] { Pay(*_otherFeeButton, Tickets); });
    _enterArenaButton->OnClick.Add(this, &ArenaPurchaseWin::WalkIn);
}

void ArenaPurchaseWin::Show(ArenaType arenaType) {
    _arenaType = arenaType;
    Object().SetActive(true);
    if (!Services().Profile->IsReady())
        Log::Warning("Trying to show ArenaPurchaseWin, but Profile service is not ready. User ticket count unknown.");
    ShowArena();
    ShowFees();
    AnimationUtils::PlayFadeInAnimation(Object());
}

void ArenaPurchaseWin::Pay(Button& button, Arena::ArenaPurchaseCurrencyType currency) {
    constexpr float SecondsToFall = 0.3f;
    AudioPlaybackManager::PlayFxSfxAudio("arena_fee", 0);
    Gate().GetComponent<Animator>()->SetTrigger("Salute");
    Ref<SceneObject> coin = button.Object().FindChild("Icon");
    // The coin falls 120 units and then jumps back to this place, ready for the next time the
    // button is shown.
    const Vector3 place = coin->Transform().LocalPosition();
    Tween::LocalPosition(coin->Transform(), place - Vector3(0, 120, 0),
                         {.Seconds = SecondsToFall, .Curve = Curve::EaseIn, .OnEnd = [coin, place] {
                              coin->Transform().SetLocalPosition(place);
                          }});
    // Raised at once, while the coin is still falling.
    OnArenaPurchase(currency);
}

void ArenaPurchaseWin::WalkIn() {
    constexpr float Nearer = 2.8f, Seconds = 0.5f, ComesBackAfter = 1;
    constexpr Vector3 PlaceOfGate(-354, -130, 0);
    AudioPlaybackManager::PlayFxSfxAudio("crowd_cheer", 0);
    ::Transform& gate = Gate().Transform();
    Tween::Scale(gate, {Nearer, Nearer, 1}, {.Seconds = Seconds, .Curve = Curve::EaseIn});
    // If the player cannot enter after all, the gate must be back at its place.
    auto comeBack = [&gate] {
        Tween::Scale(gate, Vector3::One, {.Seconds = Seconds, .Delay = ComesBackAfter});
        Tween::LocalPosition(gate, {}, {.Seconds = Seconds, .Delay = ComesBackAfter});
    };
    // Scaling moves the chosen point away from the origin, and this shift cancels it: at 2.8 the
    // point (-354, -130) lands on (-991.2, -364), so the gate moves by (991.2, 364) and the point
    // ends in the middle.
    Tween::LocalPosition(gate, PlaceOfGate * -Nearer, {.Seconds = Seconds, .Curve = Curve::EaseIn, .OnEnd = comeBack});
    // Does not wait for the zoom, so listeners run while the gate is still growing.
    OnEnterArena();
}

void ArenaPurchaseWin::ShowArena() {
    // An unexpected type is logged and then gets the solo texts and parts, as only versus is
    // tested.
    const bool isVersus = _arenaType == ArenaType::Versus;
    if (!isVersus && _arenaType != ArenaType::Solo)
        Log::Warning(Format("ArenaPurchaseWin.Show() Unexpected arenaType: {0}", _arenaType));
    _titleText->SetKey(ArenaUtils::GetTitleKey(_arenaType));
    _rulesText->SetKey(isVersus ? "arena.rules.versus" : "arena.rules.solo");
    _soloGate->SetActive(!isVersus);
    _versusGate->SetActive(isVersus);
    for (const Ref<SceneObject>& part : _soloParts)
        part->SetActive(!isVersus);
    for (const Ref<SceneObject>& part : _versusParts)
        part->SetActive(isVersus);
    // A walk through the gate may still be running or about to bring it back. Those tweens must
    // end before scale and position are reset, or they would overwrite both.
    Tween::StopAll(Gate());
    Gate().Transform().SetLocalScale({1, 1, 1});
    Gate().Transform().SetLocalPosition({});
    _vsArenaRankedWidget->Object().SetActive(isVersus && _vsArenaRankedWidget->ShowOwnRank(RankLadders::ArenaLadder));
}

void ArenaPurchaseWin::ShowFees() {
    const Ptr<ArenaClientDataStruct>& prices = Services().Arena->ArenaClientData();
    const bool hasRun = Services().Arena->FindRun(_arenaType) != nullptr;
    // Without prices both fees show a dash and neither fee button can be pressed.
    _goldFeeText->SetText(prices ? std::to_string(prices->costGold) : "–");
    _otherFeeText->SetText(prices ? std::to_string(prices->costTickets) : "–");
    // The button also works with too few tickets, because it then leads to the store.
    _otherFeeButton->SetInteractable(prices != nullptr);
    // Only the way from gold to the other fee is fixed. ShowPurse sets the way back, because it
    // depends on the player's gold.
    UiSelectableUtils::SetSelectableNavigation(*_goldFeeButton, nullptr, nullptr, nullptr, _otherFeeButton);
    ShowPurse();

    _goldFeeButton->Object().SetActive(!hasRun);
    _otherFeeButton->Object().SetActive(!hasRun);
    _enterArenaButton->SetInteractable(hasRun);
    Gate().GetComponent<Animator>()->SetTrigger(hasRun ? "MakeRoom" : "StepBack");
    _enterArenaText->SetKey(hasRun ? "adventure.purchase.subtitle" : "arena.enter.needToPurchase");
    if (_quorrinWindow) {
        // The selection starts at the entrance if there is a run, otherwise at gold if the player
        // has enough, and else at the other fee.
        const Button& first = hasRun ? *_enterArenaButton : HasGoldForRun() ? *_goldFeeButton : *_otherFeeButton;
        _quorrinWindow->SelectAsDefault(&first.Object());
    }
}

// Updates only what depends on the player's amounts, and leaves the run, the gate and the default
// selection alone.
void ArenaPurchaseWin::ShowPurse() {
    if (_currencyWidget)
        _currencyWidget->ShowOwnAmounts();
    const bool hasGold = HasGoldForRun();
    _goldFeeButton->SetInteractable(hasGold);
    // With too little gold the link is removed, so that a gamepad cannot move onto the disabled
    // button.
    UiSelectableUtils::SetSelectableNavigation(*_otherFeeButton, nullptr, nullptr, hasGold ? _goldFeeButton : nullptr,
                                               nullptr);
}
