/*
 * Turns clicks on buttons, the events widget and promo panels into the window's events, and keeps
 * level and quests in step with the screen's shape. Created makes all subscriptions; after that
 * EachFrame refreshes the currency amounts and looks for a change of aspect.
 * _profileProgressActive is the shared record of whether level and quests are unfolded: the toggle
 * handler flips it, and the tutorial's quest target depends on it. Style changes and package
 * notices both end in UpdateUi.
 */
#include "app/landing/single/MainMenuWin.h"

#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Toggle.h"
#include "menu/RaiseOnClick.h"
#include "menu/overlay/CurrencyWidget.h"
#include "modes/events/MenuEventsWidget.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Quests.h"
#include "social/profile/ProfileProgressWidget.h"
#include "social/quests/QuestList.h"
#include "social/quests/QuestWin.h"
#include "store/sales/TargetedSaleWidget.h"
#include "ui/PlatformUtils.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/input/GamepadActionIcon.h"
#include "ui/windows/QuorrinWindow.h"

DESCRIBE(MainMenuWin, _backBtn, _friendsBtn, _optionsBtn, _helpBtn, _alertBtn, _packOpenBtn, _profileBtn, _deckBtn,
         _playBtn, _storeBtn, _ticketsBtn, _currencyWidget, _profileProgressWidget, _questList, _background,
         _promoPanelParent, _targetedSaleWidget, _targetedSaleObjectsToHide, _eventsWidget, _questsBtn,
         _communityBtnShow, _communityBtnHide, _backgroundLowEnd, _communityPanel, _profileProgressToggle);

void MainMenuWin::Created() {
    ListenToButtons();
    HideProgressOnSquareScreens();
    // The check allows for a missing background, as the low-end one is optional.
    for (const Ref<SceneObject>& background : {_background, _backgroundLowEnd}) {
        if (background)
            background->SetActive(false);
    }
    const auto promotions =
        PromoPanelWidget::ShowPromotions(*this, *_promoPanelParent, _targetedSaleWidget, _targetedSaleObjectsToHide);
    // ShowPromotions may return several panels; all report to one handler, which tells them apart
    // by promo type.
    for (const auto& panel : promotions)
        panel->OnPromoPanelClick.Add(this, &MainMenuWin::HandleOnPromoPanelClick);

    auto notices = PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object());
    notices->RegisterHandler("packages_refresh", Bound(this, &MainMenuWin::HandleOnPackagesRefresh));
    notices->RegisterHandler("quests_refreshed", Bound(this, &MainMenuWin::UpdateQuestList));
    if (PlatformUtils::IsGamepadAllowed())
        AddGamepadComponents();
}

void MainMenuWin::ListenToButtons() {
    RaiseOnClick(*this, {{_backBtn, OnBack},
                         {_friendsBtn, OnFriends},
                         {_optionsBtn, OnOptions},
                         {_helpBtn, OnHelp},
                         {_alertBtn, OnAlerts},
                         {_packOpenBtn, OnPackOpen},
                         {_profileBtn, OnProfile},
                         {_deckBtn, OnDeck},
                         {_ticketsBtn, OnTickets},
                         {_playBtn, OnPlay},
                         {_storeBtn, OnStore},
                         {_questsBtn, OnQuests}});
    // The community buttons are optional, hence the checks. The events widget below is used
    // without one and must be there.
    if (_communityBtnShow)
        _communityBtnShow->OnClick.Add(this, [this] { ToggleCommunityPanelVisibility(true); });
    if (_communityBtnHide)
        _communityBtnHide->OnClick.Add(this, [this] { ToggleCommunityPanelVisibility(false); });
    _eventsWidget->OnMainBtnPressed.Add(this, [this] { OnEventPressed(); });
}

void MainMenuWin::AddGamepadComponents() {
    // Adds the window component only if there is none yet, so an existing one keeps its own
    // default selection.
    if (!GetComponent<QuorrinWindow>())
        Object().AddComponent<QuorrinWindow>()->UpdateDefaultSelectable(&_optionsBtn->Object());
    GamepadActionIcon::DEBUG_AddAndInitializeComponent(_backBtn->Object(), GamepadInput::ActionType::Cancel);
    GamepadActionIcon::DEBUG_AddAndInitializeComponent(_optionsBtn->Object(), GamepadInput::ActionType::Options);
}

// The aspect is polled here because a resized window or a turned device can change it at any time.
void MainMenuWin::EachFrame() {
    _currencyWidget->ShowOwnAmounts();
    UpdateSquareAspectSpecificUi();
}

void MainMenuWin::HandleOnPackagesRefresh(const std::string& type, const std::string& data) {
    Log::Info(type + ", " + data);
    UpdateUi();
}

// --- Styles ---

void MainMenuWin::SetMainMenuStyle(MainMenuStyle style) {
    _mainMenuStyle = style;
    UpdateUi();
}

// The offset stays stored. It moves nothing by itself: the buttons take it up at the next
// SetRightSideButtonsStyle.
void MainMenuWin::SetMainMenuStyleWithRightBtnsOffset(MainMenuStyle style, float offset) {
    _rightSideBtnsOffset = offset;
    SetMainMenuStyle(style);
}

void MainMenuWin::SetRightSideButtonsStyle(bool isOffset) {
    constexpr float UsualOffset = 312;
    // A stored 0 means that no offset was given. With isOffset true, 0 gives an inset of 312 and
    // 200 gives 200; with isOffset false the inset is 0 whatever is stored. The width is passed
    // back unchanged.
    const float offset = _rightSideBtnsOffset == 0 ? UsualOffset : _rightSideBtnsOffset;
    for (const Ref<Button>& button : {_optionsBtn, _helpBtn}) {
        Rectangle& rectangle = Rectangle::Of(*button);
        rectangle.SetInsetAndSize(RectangleEdge::Right, isOffset ? offset : 0, rectangle.Width());
    }
}

void MainMenuWin::SetRightSideButtonsStyleWithOffset(bool isOffset, float offset) {
    _rightSideBtnsOffset = offset;
    SetRightSideButtonsStyle(isOffset);
}

void MainMenuWin::SetCurrencyBtnsInteractable(bool interactable) {
    for (const Ref<Button>& button : {_packOpenBtn, _ticketsBtn})
        button->SetInteractable(interactable);
}

// Does nothing where the scene has no community panel.
void MainMenuWin::ToggleCommunityPanelVisibility(bool isVisible) {
    if (_communityPanel && isVisible)
        AnimationUtils::PlayStandardInAnimation(*_communityPanel);
    else if (_communityPanel)
        AnimationUtils::PlayStandardOutAnimation(*_communityPanel);
}

// --- Level and quests, which square screens keep behind a toggle ---

void MainMenuWin::HideProgressOnSquareScreens() {
    // Without the toggle the player would have no way to unfold level and quests, so they are left
    // showing on any screen.
    if (!_profileProgressToggle)
        return;
    _profileProgressToggle->OnValueChanged.Add(this, &MainMenuWin::HandleOnProfileProgressToggle);
    _profileProgressToggle->Object().SetActive(PlatformUtils::IsAspectSquarish());
    if (!PlatformUtils::IsAspectSquarish())
        return;
    _profileProgressActive = false;
    // Immediate, so that the player doesn't see the two parts fade away as the window appears.
    for (SceneObject* part : {&_profileProgressWidget->Object(), &_questList->Object()})
        AnimationUtils::PlayFadeOutAnimation(*part, {.Immediate = true});
}

void MainMenuWin::UpdateSquareAspectSpecificUi() {
    const bool isSquare = PlatformUtils::IsAspectSquarish();
    // The toggle's own active flag serves as memory of the last known shape: while it equals
    // isSquare nothing has changed and the frame costs no more. Styles other than FULL are left
    // alone, and a change of shape is caught up with once FULL returns.
    if (!_profileProgressToggle || _mainMenuStyle != MainMenuStyle::FULL ||
        _profileProgressToggle->Object().IsActiveSelf() == isSquare)
        return;
    _profileProgressToggle->Object().SetActive(isSquare);
    // Turned round by the handler: a square screen begins without it.
    _profileProgressActive = isSquare;
    // On a change to a wide screen, false was stored, the handler makes it true, fades both parts
    // in and refreshes the quests. On a change to a square one, true becomes false and both fade
    // out.
    HandleOnProfileProgressToggle();
}

void MainMenuWin::HandleOnProfileProgressToggle() {
    _profileProgressActive = !_profileProgressActive;
    auto play = _profileProgressActive ? &AnimationUtils::PlayFadeInAnimation : &AnimationUtils::PlayFadeOutAnimation;
    play(_profileProgressWidget->Object(), {});
    play(_questList->Object(), {});
    // UpdateQuestList passes over an inactive list, so a refresh that came in meanwhile is made up
    // for here.
    if (_profileProgressActive)
        UpdateQuestList();
}

void MainMenuWin::UpdateQuestList() {
    auto services = ServicesManager::Instance();
    // The order matters: the services are tested for null before their quests are asked. If any
    // condition fails, the list keeps what it shows.
    if (_questList->Object().IsActive() && services && services->Quests->IsReady())
        _questList->UpdateUi(services->Quests->QuestDescriptions(), QuestWin::QuestDisplayMode::AllQuests);
}

void MainMenuWin::HandleOnPromoPanelClick(PromoPanelWidget::PromoType promoType, const std::string& itemKey) {
    using enum PromoPanelWidget::PromoType;
    // Only the last two types hand on the item key; for the others the type alone decides. Arena
    // panels raise OnSoloArena, not OnArena.
    switch (promoType) {
        case Arena:
            return OnSoloArena();
        case Quellin:
            return OnQuellinFeature();
        case Packs:
            return OnPromoPanelPacks();
        case FeaturedItems:
        case ShopItem:
            return OnSpecialOffers(itemKey);
    }
}

// --- For the tutorial ---

Ref<Transform> MainMenuWin::GetDailyQuestsTransform() const {
    // The quests button wins if the scene has one. Otherwise the tutorial points at the list while
    // it is unfolded or can't be folded, and at the toggle that brings it back while it is folded
    // away.
    if (_questsBtn)
        return &_questsBtn->Transform();
    return _profileProgressActive || !_profileProgressToggle ? &_questList->Transform()
                                                             : &_profileProgressToggle->Transform();
}
