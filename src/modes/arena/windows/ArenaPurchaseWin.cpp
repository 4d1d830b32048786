#include "modes/arena/windows/ArenaPurchaseWin.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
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

DESCRIBE(ArenaPurchaseWin) {
    FIELD(_titleText);
    FIELD(_rulesText);
    FIELD(_enterArenaButton);
    FIELD(_enterArenaText);
    FIELD(_goldFeeButton);
    FIELD(_goldFeeText);
    FIELD(_otherFeeButton);
    FIELD(_otherFeeText);
    FIELD(_bgImg);
    FIELD(_soloArenaSprite);
    FIELD(_versusArenaSprite);
    FIELD(_vsArenaRankedWidget);
    FIELD(_quorrinWindow);
    FIELD(_currencyWidget);
}

void ArenaPurchaseWin::Created() {
    using enum Arena::ArenaPurchaseCurrencyType;
    _goldFeeButton->OnClick.Add(this, [this] { OnArenaPurchase(_arenaType, Gold); });
    _otherFeeButton->OnClick.Add(this, [this] { OnArenaPurchase(_arenaType, Tickets); });
    _enterArenaButton->OnClick.Add(this, [this] { OnEnterArena(); });
}

void ArenaPurchaseWin::Show(ArenaType arenaType) {
    _arenaType = arenaType;
    Object().SetActive(true);
    if (!ServicesManager::Instance()->Profile->IsReady())
        Log::Warning("Trying to show ArenaPurchaseWin, but Profile service is not ready. User ticket count unknown.");
    if (_currencyWidget)
        _currencyWidget->ShowOwnAmounts();
    ShowArena();
    ShowFees();
    AnimationUtils::PlayFadeInAnimation(Object());
}

void ArenaPurchaseWin::ShowArena() {
    const bool isVersus = _arenaType == ArenaType::Versus;
    if (!isVersus && _arenaType != ArenaType::Solo)
        Log::Warning(Format("ArenaPurchaseWin.Show() Unexpected arenaType: {0}", _arenaType));
    _titleText->SetKey(ArenaUtils::GetTitleKey(_arenaType));
    _rulesText->SetKey(isVersus ? "arena.rules.versus" : "arena.rules.solo");
    _bgImg->SetSprite(isVersus ? _versusArenaSprite : _soloArenaSprite);
    _vsArenaRankedWidget->Object().SetActive(isVersus && _vsArenaRankedWidget->ShowOwnRank(Ranks::ArenaLadder));
}

void ArenaPurchaseWin::ShowFees() {
    const ServicesManager& services = *ServicesManager::Instance();
    const Ptr<ArenaClientDataStruct>& prices = services.Arena->ArenaClientData();
    const bool hasRun = services.Arena->FindRun(_arenaType) != nullptr;
    const bool hasGold =
        prices && services.Profile->IsReady() && services.Profile->ProfileDescription().gold >= prices->costGold;
    _goldFeeText->SetText(prices ? std::to_string(prices->costGold) : "–");
    _otherFeeText->SetText(prices ? std::to_string(prices->costTickets) : "–");
    _goldFeeButton->SetInteractable(hasGold);
    // Too few tickets lead to the store.
    _otherFeeButton->SetInteractable(prices != nullptr);
    UiSelectableUtils::SetSelectableNavigation(*_goldFeeButton, nullptr, nullptr, nullptr, _otherFeeButton);
    UiSelectableUtils::SetSelectableNavigation(*_otherFeeButton, nullptr, nullptr, hasGold ? _goldFeeButton : nullptr,
                                               nullptr);

    _goldFeeButton->Object().SetActive(!hasRun);
    _otherFeeButton->Object().SetActive(!hasRun);
    _enterArenaButton->SetInteractable(hasRun);
    _enterArenaText->SetKey(hasRun ? "adventure.purchase.subtitle" : "arena.enter.needToPurchase");
    if (_quorrinWindow) {
        const Button& first = hasRun ? *_enterArenaButton : hasGold ? *_goldFeeButton : *_otherFeeButton;
        _quorrinWindow->UpdateDefaultSelectable(&first.Object(), true);
    }
}
