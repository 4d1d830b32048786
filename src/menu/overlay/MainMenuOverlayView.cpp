/*
 * Turns presses on the menu bars into events and arranges bars, buttons and the two pop-out
 * widgets for a given style. UpdateUi is the full refresh, and UpdateMainMenuStyleUi does the
 * layout by reducing the style to a few flags. News and quests share one background and one
 * animation flag, and their toggles are kept in step with them by silent changes, so that showing
 * or hiding a widget from code does not count as a press. On a wide mobile deck layout, LateFrame
 * repeats the placing of the right-hand buttons.
 */
#include "menu/overlay/MainMenuOverlayView.h"

#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Toggle.h"
#include "menu/RaiseOnClick.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "menu/news/MenuNewsWidget.h"
#include "menu/overlay/CurrencyWidget.h"
#include "menu/overlay/MenuBars.h"
#include "menu/overlay/QuestDock.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/Inventory.h"
#include "services/features/shop/Packages.h"
#include "ui/PlatformUtils.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/display/RectTransformSwapper.h"
#include "ui/windows/WinManager.h"

DESCRIBE(MainMenuOverlayView, _newsWidget, _questList, _widgetsBackgroundBtn, _currencyWidget, _packsContainer,
         _soulstoneContainer, _goldContainer, _ticketsContainer, _packOpenBtn, _packOpenCountLbl, _ticketsBtn,
         _optionsBtn, _friendsBtn, _helpBtn, _collectionBtn, _deckNewCardCount, _newsBtn, _questsBtn, _profileBtn,
         _topBarBg, _bottomBarBg, _barsBehindScreen, _rightSidePositionSwappers, _cornerBtns);

void MainMenuOverlayView::Created() {
    // An event trigger is used here because the listener needs the press itself: CloseWidgetsBy
    // looks up what lies at its position.
    _widgetsBackgroundBtn->Object().AddComponent<EventTrigger>()->Add(
        EventTriggerType::Click, [this](const PointerEvent& press) { OnBackground(press); });
    RaiseOnClick(*this, {{_packOpenBtn, OnPackOpen},
                         {_ticketsBtn, OnTickets},
                         {_optionsBtn, OnOptions},
                         {_friendsBtn, OnFriends},
                         {_helpBtn, OnHelp},
                         {_collectionBtn, OnCollection}});
    // The new value is ignored, because HandleWidgetToggled reads the toggle itself and may have
    // to switch it off again.
    _newsBtn->OnValueChanged.Add(this, [this](bool) { HandleWidgetToggled(*_newsBtn, OnNews); });
    _questsBtn->OnValueChanged.Add(this, [this](bool) { HandleWidgetToggled(*_questsBtn, OnQuests); });
    _profileBtn->OnValueChanged.Add(this, [this](bool isOn) {
        // The button of the open profile stays lit, also when it is pressed.
        if (!isOn)
            _profileBtn->SetOnSilently(_isInProfile);
        OnProfile();
    });
    // Keeps the number of new cards current between changes of style.
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler(
        "inventory_refresh", Bound(this, &MainMenuOverlayView::UpdateNewCardCount));
}

void MainMenuOverlayView::EachFrame() {
    _currencyWidget->ShowOwnAmounts();
}

// The notch changes sides when the phone is turned round.
void MainMenuOverlayView::LateFrame() {
    if (_isBesideWideDeck)
        MakeRoomForWideDeck();
}

// --- Styles ---

void MainMenuOverlayView::UpdateUi(MainMenuOverlayStyle style) {
    // The quest list is refreshed after the style, which decides whether presses on quests are let
    // through.
    UpdatePackCountText();
    UpdateMainMenuStyleUi(style);
    _questList->UpdateUi();
}

void MainMenuOverlayView::UpdateMainMenuStyleUi(MainMenuOverlayStyle style) {
    using enum MainMenuOverlayStyle;
    // An example of the flags: CARDS_DECK_EDITOR has bars and shows cards, so the bars go behind
    // the screen, the small button set is used, the right-hand buttons take their alternate
    // places, and on a mobile layout the bottom bar is hidden.
    const bool isTutorial = style == STORE_TUTORIAL || style == PACK_OPEN_TUTORIAL;
    const bool showsCards = style == CARDS_COLLECTION || style == CARDS_DECK_EDITOR;
    const bool hasBars = style != MINIMAL_NO_BARS;

    _topBarBg->SetActive(hasBars);
    _bottomBarBg->SetActive(hasBars && !(showsCards && PlatformUtils::IsMobileLayout()));
    PutBarsBehindScreen(showsCards || style == ARENA_DRAFT);
    // This also locks the pack button, so the exception for PACK_OPEN_TUTORIAL has to follow it.
    // In STORE_TUTORIAL the pack button stays locked.
    SetBtnsInteractable(!isTutorial);
    const bool pointsAtPacks = style == PACK_OPEN_TUTORIAL;
    if (pointsAtPacks)
        _packOpenBtn->SetInteractable(true);
    // Runs for every style, so that the button shrinks back from 1.6 to 1 once the tutorial has
    // moved on.
    Tween::Scale(_packOpenBtn->Transform(), Vector3::One * (pointsAtPacks ? 1.6f : 1), {.Seconds = 0.3f});
    // NONE leaves the buttons as they were, since the whole object is switched off below. The bars
    // are back under this object by then and go with it.
    if (style != NONE)
        ShowButtons(style == FULL || style == STORE || isTutorial);
    if (style == FULL || isTutorial)
        UpdateNewCardCount();
    Object().SetActive(style != NONE);

    // Asks about the buttons after their own state and that of this object are settled. The small
    // set hides both buttons, so it closes an open widget too.
    if (!IsNewsBtnVisible() || !IsQuestBtnVisible())
        HideAllWidgetUi();
    for (const auto& corner : _cornerBtns)
        corner->OnBarVisibilityChanged(hasBars);
    for (const auto& swapper : _rightSidePositionSwappers) {
        if (showsCards || style == ARENA_DRAFT)
            swapper->SetToAlternatePosition();
        else
            swapper->SetToDefaultPosition();
    }
    // Comes after the swappers, because the shift for the deck has to replace the position they
    // have just set.
    _isBesideWideDeck = showsCards && PlatformUtils::IsMobileLayout();
    if (_isBesideWideDeck)
        MakeRoomForWideDeck();
}

// The collection and the draft have tabs, cards and titles on the bars, and draw them once more behind these.
void MainMenuOverlayView::PutBarsBehindScreen(bool isBehind) {
    SceneObject& place = isBehind ? *_barsBehindScreen : Object();
    for (const Ref<SceneObject>& bar : {_topBarBg, _bottomBarBg}) {
        // A bar that is already in place keeps its position among its siblings.
        if (bar->Parent() == &place)
            continue;
        bar->SetParent(&place, Placement::KeepLocal);
        bar->SetAsFirstSibling();
    }
}

// On phones the deck is as wide as the cards leave it; CollectionDeckBuilderWindow_Mobile has the same sum.
void MainMenuOverlayView::MakeRoomForWideDeck() {
    // Shifts the buttons by what the deck is wider than usual. Bars 2400 wide give 2400 * 5 / 6 -
    // 1080 = 920, which is 460 more than usual, so the buttons move 460 to the left, or 380 with a
    // notch of 80. At a width of 1848 the shift is 0.
    const auto& bars = Rectangle::Of(*this);
    const float usualWidth = 460, width = bars.Width() * 5 / 6 - 1080;
    for (const auto& swapper : _rightSidePositionSwappers) {
        auto& button = Rectangle::Of(*swapper);
        // The deck reaches below a notch, which the buttons keep clear of elsewhere.
        const auto& edges = Rectangle::Of(button.Object().Parent()->Transform());
        // The gap between the right edge of the bars and that of the button's parent, whose
        // position is taken as lying in the space of the bars.
        const float notch = bars.Area().Max().x - edges.LocalPosition().x - edges.Area().Max().x;
        // Starts from the alternate position and not from the current one, so that repeating this
        // in each frame does not add up.
        button.SetAnchoredPosition(swapper->AlternatePosition() - Vector2(width - usualWidth - notch, 0));
    }
}

void MainMenuOverlayView::ShowButtons(bool isFullSet) {
    _optionsBtn->Object().SetActive(true);
    // The small set leaves it as it was.
    if (isFullSet)
        _friendsBtn->Object().SetActive(true);
    // In the small set only the options button is sure to show; everything from here on goes.
    _helpBtn->Object().SetActive(isFullSet);
    for (SceneObject* part :
         {&_questsBtn->Object(), &_profileBtn->Object(), &_newsBtn->Object(), &_collectionBtn->Object(),
          _packsContainer.Get(), _soulstoneContainer.Get(), _goldContainer.Get(), _ticketsContainer.Get()})
        part->SetActive(isFullSet);
}

void MainMenuOverlayView::UpdateNewCardCount() {
    // Without an inventory the label and its visibility stay as they were.
    const auto& inventory = ServicesManager::Instance()->Inventory->InventoryDescription();
    if (!inventory)
        return;
    int count = 0;
    // Both variants of a card type are asked for, and each new one counts: a type that is new in
    // both adds 2.
    for (const auto& type : inventory->cardTypes)
        count += type->IsNew(true) + type->IsNew(false);
    // Inactive objects are included because the line below may have hidden the counter at 0, and
    // its label must still be found.
    _deckNewCardCount->GetComponentInChildren<Label>(Inactive::Include)->SetText(std::to_string(count));
    _deckNewCardCount->SetActive(count > 0);
}

void MainMenuOverlayView::UpdatePackCountText() {
    _packOpenCountLbl->SetText(std::to_string(ServicesManager::Instance()->Packages->TotalPackagesRemaining()));
}

// The options button is left out, so a tutorial does not lock it. Locking also closes news and
// quests, as their buttons no longer answer.
void MainMenuOverlayView::SetBtnsInteractable(bool interactable) {
    SetCurrencyBtnsInteractable(interactable);
    for (const Ref<Selectable>& control : std::initializer_list<Ref<Selectable>>{_friendsBtn, _helpBtn, _questsBtn,
                                                                                 _profileBtn, _newsBtn, _collectionBtn})
        control->SetInteractable(interactable);
    _questList->SetAllowQuestClickCallback(interactable);
    if (!interactable)
        HideAllWidgetUi();
}

// What is set here lasts until SetBtnsInteractable runs again, which each style update does.
void MainMenuOverlayView::SetCurrencyBtnsInteractable(bool interactable) {
    _packOpenBtn->SetInteractable(interactable);
    _ticketsBtn->SetInteractable(interactable);
}

void MainMenuOverlayView::SetProfileToggleValue(bool isOn) {
    // The handler in Created falls back on this flag when a press turns the button off: true
    // lights it again, false leaves it dark.
    _isInProfile = isOn;
    if (isOn)
        _profileBtn->SetOn(true);
    else
        _profileBtn->SetOnSilently(false);
}

// --- News and quests ---

void MainMenuOverlayView::HandleWidgetToggled(Toggle& button, const Event<>& event) {
    // Pressing the lit button of a widget raises nothing here. During an animation the event still
    // goes out, with the button already off; IsWidgetAnimating tells the listener so.
    if (!button.IsOn())
        return;
    // A press during the animation does not count. A button that stayed on would swallow the next press.
    if (_isWidgetAnimating)
        button.SetOnSilently(false);
    event();
}

void MainMenuOverlayView::SetNewsWidgetVisibility(bool isVisible) {
    SetWidgetVisibility(_newsWidget->Object(), *_newsBtn, isVisible);
}

void MainMenuOverlayView::SetQuestListVisibility(bool isVisible) {
    SetWidgetVisibility(_questList->Object(), *_questsBtn, isVisible);
}

void MainMenuOverlayView::SetWidgetVisibility(SceneObject& widget, Toggle& button, bool isVisible) {
    // Silent, because a raised change would come back through HandleWidgetToggled as if the player
    // had pressed.
    button.SetOnSilently(isVisible);
    // HideAllWidgetUi asks both widgets to close, and one that is already hidden must not play its
    // way out.
    if (!isVisible && !widget.IsActiveSelf())
        return;
    // Set before the animation starts. If the callback came at once, setting the flag afterwards
    // would leave it on and block the buttons.
    _isWidgetAnimating = true;
    AnimationUtils::Options options{.CompleteCallback = Bound(this, [this] { _isWidgetAnimating = false; })};
    if (!isVisible)
        return AnimationUtils::PlayStandardOutAnimation(widget, options);
    AnimationUtils::PlayStandardInAnimation(widget, options);
}

void MainMenuOverlayView::SetBackgroundVisibility(bool isVisible) {
    _widgetsBackgroundBtn->Object().SetActive(isVisible);
}

void MainMenuOverlayView::HideAllWidgetUi() {
    // Can be called when nothing is open: it then only makes sure that the background and both
    // buttons are off, without an animation.
    SetBackgroundVisibility(false);
    SetQuestListVisibility(false);
    SetNewsWidgetVisibility(false);
}

// The navigation has a back button, and some windows bring their own.
static bool IsBackButton(const Ref<SceneObject>& control) {
    return control && (control == &MainMenuNavManager::Instance()->GetBackBtnTransform()->Object() ||
                       control->IsOrLiesUnder(WinManager::Instance()->GetRoot("BarButtons")));
}

void MainMenuOverlayView::CloseWidgetsBy(const PointerEvent& press) {
    // The background has to go before the lookup, or the hit test would find it instead of the
    // control behind it.
    SetBackgroundVisibility(false);
    const Ref<SceneObject> control = FindOnBars(press);
    const Ref<Toggle> toggle = control ? control->GetComponent<Toggle>() : nullptr;
    const bool isOfWidget = toggle && (toggle == _newsBtn || toggle == _questsBtn);
    // The other one of news and quests was pressed, and takes the place of the open one.
    if (isOfWidget && !toggle->IsOn())
        return toggle->SetOn(true);
    HideAllWidgetUi();
    // The open widget's own button has just been switched off, so a forwarded click would switch
    // it on again. A back button only closes the widget here and does not also leave the screen.
    if (isOfWidget || IsBackButton(control))
        return;
    // The handler gets a copy, since the caller's press is const.
    PointerEvent click = press;
    UiEvents::Send(control, &PointerClickHandler::OnPointerClick, click);
}

Ref<SceneObject> MainMenuOverlayView::FindOnBars(const PointerEvent& press) const {
    // A press outside both bars finds nothing, even if a control of the screen lies there.
    for (const Ref<SceneObject>& bar : {_topBarBg, _bottomBarBg}) {
        if (static_cast<const Rectangle&>(bar->Transform())
                .ContainsScreenPoint(press.Position, press.PressCamera.Get()))
            return UiEvents::FindHandler<PointerClickHandler>(Pointer::HitAt(press.Position).Object);
    }
    return nullptr;
}

void MainMenuOverlayView::MoveWidgetsTo(SceneObject& root) {
    for (SceneObject* part : {&_widgetsBackgroundBtn->Object(), &_questList->Object(), &_newsWidget->Object()}) {
        if (part->Parent() != &root)
            part->SetParent(&root, Placement::KeepLocal);
    }
}

Ref<SceneObject> MainMenuOverlayView::FaceOfWidgets() const {
    // A widget is the answer only while it fades out, when it is still active but the background
    // is gone. In all other cases, also with nothing open, it is the background, so the result is
    // never null.
    for (SceneObject* widget : {&_questList->Object(), &_newsWidget->Object()}) {
        if (widget->IsActiveSelf() && !_widgetsBackgroundBtn->Object().IsActiveSelf())
            return widget;
    }
    return &_widgetsBackgroundBtn->Object();
}

bool MainMenuOverlayView::IsNewsWidgetVisible() const {
    return _newsWidget->Object().IsActive();
}

bool MainMenuOverlayView::IsQuestListVisible() const {
    return _questList->Object().IsActive();
}

bool MainMenuOverlayView::IsQuestListOpen() const {
    // Closing switches the button off at once, while the list stays active until its animation
    // ends.
    return IsQuestListVisible() && _questsBtn->IsOn();
}

bool MainMenuOverlayView::IsNewsBtnVisible() const {
    return _newsBtn->Object().IsActive();
}

bool MainMenuOverlayView::IsQuestBtnVisible() const {
    return _questsBtn->Object().IsActive();
}

Ref<Transform> MainMenuOverlayView::GetOpenPacksBtnTransform() const {
    return &_packOpenBtn->Transform();
}

Ref<Transform> MainMenuOverlayView::GetTicketsBtnTransform() const {
    return &_ticketsBtn->Transform();
}

Ref<Transform> MainMenuOverlayView::GetDailyQuestTransform() const {
    // This is the button that opens the quests, not an entry in the list.
    return &_questsBtn->Transform();
}
