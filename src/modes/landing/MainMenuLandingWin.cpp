#include "modes/landing/MainMenuLandingWin.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "menu/RaiseOnClick.h"
#include "menu/world/MenuWorld.h"
#include "modes/events/EventUtils.h"
#include "modes/events/MenuEventsWidget.h"
#include "modes/play/QuickPlay.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Events.h"
#include "store/sales/TargetedSaleWidget.h"
#include "ui/PlatformUtils.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(MainMenuLandingWin, _controls, _playBtn, _soloBtn, _versusBtn, _storeBtn, _eventsBtn, _quickPlayLbl,
         _targetedSaleWidget, _eventsWidget, _targetedSaleObjectsToHide, _promoPanelParent, _background,
         _backgroundLowEnd);

std::string MainMenuLandingWin::GetLandingWinName() {
    return PlatformUtils::IsMobileLayout() ? "MainMenuLandingWin_Mobile" : "MainMenuLandingWin_Desktop";
}

void MainMenuLandingWin::Created() {
    RaiseOnClick(*this, {{_playBtn, OnPlay},
                         {_soloBtn, OnSoloPlay},
                         {_versusBtn, OnVersus},
                         {_storeBtn, OnStore},
                         {_eventsBtn, OnEventPressed}});
    _playBtn->OnClick.Add(this, [] { MenuWorld::Instance()->SetOut(); });
    _eventsWidget->OnMainBtnPressed.Add(this, [this] { OnEventPressed(); });
    _eventsWidget->OnRewardBtnPressed.Add(this, [this] { OnEventRewardPressed(); });
    _targetedSaleWidget->OnTargetedSaleWinShow.Add(this, [this] { OnTargetedSaleWinShow(); });
    _targetedSaleWidget->OnTargetedSaleWinHide.Add(this, [this] { OnTargetedSaleWinHide(); });
    ShowBackground();
    _promoPanels =
        PromoPanelWidget::ShowPromotions(*this, *_promoPanelParent, _targetedSaleWidget, _targetedSaleObjectsToHide);
    for (const auto& panel : _promoPanels)
        panel->OnPromoPanelClick.Add(this, &MainMenuLandingWin::HandleOnPromoPanelClick);
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler(
        "packages_refresh", Bound(this, &MainMenuLandingWin::HandleOnPackagesRefresh));
}

void MainMenuLandingWin::HandleOnPackagesRefresh(const std::string& type, const std::string& data) {
    Log::Info(type + ", " + data);
    UpdateUi();
}

// Fetches the events anew when one has ended, also while its tile is hidden or shows no time.
Routine MainMenuLandingWin::FollowEvents() {
    constexpr float SecondsBetween = 5;
    for (;; co_await WaitSeconds(SecondsBetween)) {
        co_await WaitUntil([] {
            const auto event = EventUtils::FindEvent();
            return event && event->HasEndedSinceReceived();
        });
        Answer<> refreshed;
        Services().Events->Refresh(refreshed);
        co_await refreshed;
        _eventsWidget->UpdateUi();
    }
}

void MainMenuLandingWin::ShowBackground() {
    bool isLowEnd = _backgroundLowEnd && PlatformUtils::IsMobilePlatform();
    _background->SetActive(!isLowEnd);
    if (_backgroundLowEnd)
        _backgroundLowEnd->SetActive(isLowEnd);
    if (auto image = (isLowEnd ? _backgroundLowEnd : _background)->GetComponent<Image>())
        image->SetPointerTarget(false);
}

void MainMenuLandingWin::UpdateUi() {
    _eventsWidget->UpdateUi();
    _eventsWidget->SetInteractability(_eventsBtnInteractable);
    _eventsBtn->SetInteractable(_eventsBtnInteractable);
    _storeBtn->SetInteractable(_storeBtnInteractable);
    for (const Ref<Button>& button : {_playBtn, _soloBtn, _versusBtn, _targetedSaleWidget->GetComponent<Button>()})
        button->SetInteractable(_miscBtnsInteractable);
    for (const auto& panel : _promoPanels)
        panel->SetInteractable(_miscBtnsInteractable);
    QuickPlay::Find("MainMenuLandingWin.UpdateUi").ShowCaption(*_quickPlayLbl);
}

void MainMenuLandingWin::SetBtnsInteractable(LandingButtons usable) {
    _miscBtnsInteractable = usable.Misc;
    _storeBtnInteractable = usable.Store;
    _eventsBtnInteractable = usable.Events;
    UpdateUi();
}

void MainMenuLandingWin::HandleOnPromoPanelClick(PromoPanelWidget::PromoType promoType, const std::string& itemKey) {
    using enum PromoPanelWidget::PromoType;
    switch (promoType) {
        case Arena:
            return OnFeatureArena();
        case FeaturedItems:
            return OnFeatureShopFeaturedItems(itemKey);
        case ShopItem:
            return OnFeatureShopItem(itemKey);
        case Quellin:
            return OnFeatureQuellin();
        case Packs:
            return OnFeaturePacks();
    }
    Log::Error(Format("MainMenuLandingWin.HandleOnPromoPanelClick() unsupported promoType:{0}", promoType));
}
