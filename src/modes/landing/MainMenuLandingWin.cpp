/*
 * Turns presses on the landing page into the window's events and keeps its tiles up to date.
 * Created subscribes to the buttons, the event tile, the sale tile and the promo panels.
 * SetBtnsInteractable stores three flags and UpdateUi applies them, so a refresh that comes later
 * keeps a lock in force. FollowEvents runs beside this from enabling to disabling and updates the
 * event tile.
 */
#include "modes/landing/MainMenuLandingWin.h"

#include <type_traits>

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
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

// Without a listener the press leads nowhere, and nothing else would tell why.
template <class... Arguments>
static void Raise(const char* handler, const Event<Arguments...>& event, std::type_identity_t<Arguments>... arguments) {
    // The event alone decides the argument types, as type_identity_t keeps the other parameters
    // out of deduction.
    if (!event.HasHandlers())
        return Log::Error(Format("MainMenuLandingWin.{0}() has no listener", handler));
    event(arguments...);
}

void MainMenuLandingWin::Created() {
    ListenToButtons();
    ShowBackground();
    // The answer also holds the hidden panels, so one that appears later already has its click
    // handler, and UpdateUi can lock it beforehand.
    _promoPanels =
        PromoPanelWidget::ShowPromotions(*this, *_promoPanelParent, _targetedSaleWidget, _targetedSaleObjectsToHide);
    for (const auto& panel : _promoPanels)
        panel->OnPromoPanelClick.Add(this, &MainMenuLandingWin::HandleOnPromoPanelClick);
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler(
        "packages_refresh", Bound(this, &MainMenuLandingWin::HandleOnPackagesRefresh));
}

void MainMenuLandingWin::ListenToButtons() {
    // The template on which those of the two layouts build has no doors to Solo and Versus.
    auto raiseOnClick = [this](const Ref<Button>& button, const char* handler, const Event<>& event) {
        // The captured reference leads to a member of this window, not to a local, so it still
        // holds when the click comes after this method has returned.
        if (button)
            button->OnClick.Add(this, [handler, &event] { Raise(handler, event); });
    };
    raiseOnClick(_playBtn, "HandleOnPlay", OnPlay);
    raiseOnClick(_soloBtn, "HandleOnSoloPlay", OnSoloPlay);
    raiseOnClick(_versusBtn, "HandleOnVersus", OnVersus);
    raiseOnClick(_storeBtn, "HandleOnStore", OnStore);
    raiseOnClick(_eventsBtn, "HandleOnEventPressed", OnEventPressed);
    _playBtn->OnClick.Add(this, [] { MenuWorld::Instance()->SetOut(); });
    // These four are passed on without the check in Raise, so no error is logged when nobody
    // listens. The tile's main button raises the same event as _eventsBtn.
    _eventsWidget->OnMainBtnPressed.Add(this, [this] { OnEventPressed(); });
    _eventsWidget->OnRewardBtnPressed.Add(this, [this] { OnEventRewardPressed(); });
    _targetedSaleWidget->OnTargetedSaleWinShow.Add(this, [this] { OnTargetedSaleWinShow(); });
    _targetedSaleWidget->OnTargetedSaleWinHide.Add(this, [this] { OnTargetedSaleWinHide(); });
}

void MainMenuLandingWin::HandleOnPackagesRefresh(const std::string& type, const std::string& data) {
    Log::Info(type + ", " + data);
    UpdateUi();
}

// Fetches the events anew when one has ended, also while its tile is hidden or shows no time.
Routine MainMenuLandingWin::FollowEvents() {
    constexpr float SecondsBetween = 5;
    // The pause is the loop's step: the first check comes at once, and five seconds pass after
    // each refresh. Without it, an event that still counts as ended after a refresh would cause
    // one request after another.
    for (;; co_await WaitSeconds(SecondsBetween)) {
        // The event is looked up again at each check, so a replaced one is noticed. With no event
        // the routine just keeps waiting.
        co_await WaitUntil([] {
            const auto event = EventUtils::FindEvent();
            return event && event->HasEndedSinceReceived();
        });
        Answer<> refreshed;
        Services().Events->Refresh(refreshed);
        // The tile is updated only after the answer, or it would still be drawn from the ended
        // event.
        co_await refreshed;
        _eventsWidget->UpdateUi();
    }
}

void MainMenuLandingWin::ShowBackground() {
    // Without a low-end background this is false on every platform, so the full one is shown. With
    // one, a phone shows the low-end background and a desktop the full one.
    bool isLowEnd = _backgroundLowEnd && PlatformUtils::IsMobilePlatform();
    _background->SetActive(!isLowEnd);
    if (_backgroundLowEnd)
        _backgroundLowEnd->SetActive(isLowEnd);
    // Only the background in use is changed, so that its picture does not catch the pointer.
    if (auto image = (isLowEnd ? _backgroundLowEnd : _background)->GetComponent<Image>())
        image->SetPointerTarget(false);
}

void MainMenuLandingWin::UpdateUi() {
    _eventsWidget->UpdateUi();
    _eventsWidget->SetInteractability(_eventsBtnInteractable);
    _eventsBtn->SetInteractable(_eventsBtnInteractable);
    _storeBtn->SetInteractable(_storeBtnInteractable);
    // The button of the personal offer shares its flag with the play buttons, not with the store.
    for (const Ref<Button>& button : {_playBtn, _soloBtn, _versusBtn, _targetedSaleWidget->GetComponent<Button>()})
        button->SetInteractable(_miscBtnsInteractable);
    for (const auto& panel : _promoPanels)
        panel->SetInteractable(_miscBtnsInteractable);
    QuickPlay::Find("MainMenuLandingWin.UpdateUi").ShowCaption(*_quickPlayLbl);
}

// Each call replaces all three flags, and a field left out is false: {.Store = true} leaves the
// store usable and locks the rest. Before the first call everything is usable.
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
            return Raise("HandleOnFeatureArena", OnFeatureArena);
        case FeaturedItems:
            return Raise("HandleOnFeatureShopFeaturedItems", OnFeatureShopFeaturedItems, itemKey);
        case ShopItem:
            return Raise("HandleOnFeatureShopItem", OnFeatureShopItem, itemKey);
        case Quellin:
            return Raise("HandleOnFeatureQuellin", OnFeatureQuellin);
        case Packs:
            return Raise("HandleOnFeaturePacks", OnFeaturePacks);
    }
    // Every case above returns, so only a value outside the five gets here.
    Log::Error(Format("MainMenuLandingWin.HandleOnPromoPanelClick() unsupported promoType:{0}", promoType));
}
