/*
 * Shows a card or a card back on a Card3D that is made on first use, and turns pointer, touch and
 * selection input into events. SetData and ShowCardBack fill the same 3D card, and _shownFace
 * remembers what lies on it, so that a mere change of counts loads no picture again. Each input
 * detector carries a card id, which for a double card is that of one half. That id travels with
 * hovers and presses to the hangers and the highlight, while _cardId stands for the whole card.
 */
#include "collection/cards/DeckCard.h"

#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "cards/effects/FXFactory.h"
#include "cards/hangers/MenuCardHangersManager.h"
#include "collection/cards/UiDeckCardInputDetector.h"
#include "config/GameManager.h"
#include "engine/GameTime.h"
#include "engine/draw/Screen.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selectable.h"
#include "ui/input/GamepadInputManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(UiDeckCardInputDetector) {}

Ref<Selectable> UiDeckCardInputDetector::GetSelectable() {
    // Added on the first request; later calls return the same one.
    if (!_selectable)
        _selectable = Object().AddComponent<Selectable>();
    return _selectable;
}

DESCRIBE(DeckCard, DeckCardGlow, DeckCardGlowLegendary, _cardHolder, QuantityOwnedHolder, QuantityOwnedText,
         DeckMessageHolder, DeckMessageText, SelectedCardBackIndicator, NewIndicator, _inputDetectors);

namespace {

constexpr float LongPressDuration_ = 1;
constexpr double TapMaxHoldDuration_ = 0.25;

constexpr float CardSizing_Original2dWidth_ = 265;
constexpr float CardSizing_3dCardScale_ = 65;
constexpr float CardSizing_MagicRatio2d3d_ = CardSizing_3dCardScale_ / CardSizing_Original2dWidth_;
constexpr float CardBackLocalZPos_ = -5;
constexpr float CardFrontLocalZPos_ = 0;

// In pixels.
constexpr float ScreenEdgeMarginTop_ = 30;
constexpr float ScreenEdgeMarginRight_ = 20;
constexpr float ScreenEdgeMarginBottom_ = 20;
constexpr float ScreenEdgeMarginLeft_ = 55;

bool UsesTouch() {
    return SettingsManager::Instance()->UseTouchInput();
}

// How far to move a span so that it lies between two limits; the lower one wins.
float OffsetInto(float from, float to, float lowest, float highest) {
    // With limits of 55 and 1900, a span from 40 to 300 moves by 15 and one from 1700 to 1950 by
    // -50. A span that fits gives 0. One too long for both is aligned to the lower limit.
    return from < lowest ? lowest - from : std::min(0.f, highest - to);
}

}  // namespace

int InspectionStepThisFrame() {
    using enum GamepadInputManager::Direction;
    auto direction = GamepadInputManager::Instance().GetDirectionThisFrame();
    // Down counts forward because the detectors are numbered from the top half on.
    return direction == Down ? 1 : direction == Up ? -1 : 0;
}

void DeckCard::Created() {
    for (const auto& detector : _inputDetectors) {
        detector->OnEnter.Add(this, &DeckCard::HandleEnter);
        detector->OnExit.Add(this, &DeckCard::HandleExit);
        detector->OnClick.Add(this, &DeckCard::HandleClick);
        detector->OnDown.Add(this, &DeckCard::HandleDown);
        detector->OnUp.Add(this, &DeckCard::HandleUp);
    }
}

void DeckCard::Enabled() {
    // StopParticles uses the 3D card without a check, and a widget may be enabled before it has
    // one.
    if (_card3d)
        StopParticles();
}

void DeckCard::Disabled() {
    // Forgetting the face makes the next SetData fill the card afresh after the widget was away.
    _shownFace = {};
    _longPressRoutine.Stop();
    _isPointerOverCard = _isLongPressTriggered = false;
    // While the widget is being destroyed, the glow objects may be gone already.
    if (!IsDestroyed())
        ToggleGlow(false);
    HideHangers();
}

void DeckCard::TurnIntoView(float delay) {
    ::Transform& face = _cardHolder->Transform();
    // An unfolding that still runs is stopped first, or two tweens would set the same scale. The
    // face starts with no width, so it remains unseen until the delay is over.
    Tween::StopAll(face);
    face.SetLocalScale({0, 1, 1});
    Tween::Scale(face, {1, 1, 1}, {.Seconds = 0.14f, .Delay = delay, .Curve = Curve::EaseOut});
}

// Made on first use, because widgets are filled before they were ever active.
Card3D& DeckCard::GetCard3D() {
    if (_card3d)
        return *_card3d;
    Ref<SceneObject> card = FXFactory::Instance()->GetCardInstance(CardPrefabType::Default, _cardHolder.Get());
    card->SetLayerOfTree(Object().Layer());
    // Must be set before Turn, which calls GetCard3D itself and would otherwise make card after
    // card without end.
    _card3d = card->GetComponent<Card3D>();
    // Zero differs from any real width, so FollowWidth scales the new card at once.
    _lastWidth = 0;
    Turn(false);
    FollowWidth();
    return *_card3d;
}

CardFullView& DeckCard::GetCardFullView() {
    return *GetCard3D().CardUI;
}

CardVisualElementData* DeckCard::FindCardVisualElement(CardVisualElement element) {
    return GetCardFullView().FindCardVisualElement(element);
}

// --- What it shows ---

void DeckCard::SetData(const Ptr<Card>& card, const DeckCardDisplayContext& context, bool autoStopLoadingSpinner) {
    if (!card)
        return Log::Error("Card data is null");
    _cardId = card->ResourceId.Id;
    // The card under the last press is forgotten, since it belonged to the earlier content.
    _pressedCardId = 0;
    _isPremium = context.isPremium || card->IsPremiumOnly;
    ToggleNewIndicator(false);

    // With 3 copies in the deck and 3 allowed the card counts as maxed: the message takes the
    // place of the owned count and the front turns grey. If none are left either, the message for
    // the maximum wins. Outside deck building both flags stay false, so the count is shown even
    // when it is 0.
    bool isMaxed = context.showDeckRelatedData && context.deckCardCount == context.maxDeckCopies;
    bool hasNoneLeft = context.showDeckRelatedData && context.ownedCount == 0;
    SetOwnedCount(isMaxed || hasNoneLeft ? DeckCardContextHandler::UnusedCardOwnedCount_ : context.ownedCount);
    SetMessage(isMaxed ? "stackCount.label.MaxAllowed" : hasNoneLeft ? "stackCount.label.NoneLeft" : "");
    SetHitAreas(*card);

    // When only the counts have changed, a picture that is there is not loaded again.
    Face face{_cardId, _isPremium, LocalizationManager::CurrentLanguage()};
    // The picture is filled again when card, premium state or language differ, when the caller
    // wants to stop the spinner itself, or when the art is missing. Either the last test or the
    // block below calls GetCardFullView, so _card3d exists from here on.
    if (face != _shownFace || !autoStopLoadingSpinner || GetCardFullView().Art.LacksPicture()) {
        auto clientCard = Make<ClientCard>(card);
        clientCard->Premium = _isPremium;
        // These two layouts would stay when another card is set. That of a playing card only goes with the card's data.
        const CardVisualLayoutType layout = GetCardFullView().GetLayoutStyle();
        if (layout == CardVisualLayoutType::BackShowing || layout == CardVisualLayoutType::PlayingCard) {
            _card3d->ClearCardData();
            Turn(false);
        }
        _card3d->SetCardAndRefreshVisuals(clientCard, nullptr, {.AutoStopLoadingSpinner = autoStopLoadingSpinner});
        StopParticles();
        // An inactive widget remembers no face, so its next SetData fills it once more.
        _shownFace = Object().IsActive() ? face : Face();
    }
    // This runs even when the picture is kept, because the counts alone can change the grey.
    _card3d->ToggleFrontGreyscale(isMaxed || context.ownedCount == 0);
    // Legendary cards glow otherwise than the one that lay here before.
    if (_isPointerOverCard && _glowOnHover)
        ToggleGlow(true);
}

void DeckCard::SetOwnedCount(int32_t ownedCount) {
    QuantityOwnedText->SetText(std::to_string(ownedCount));
    // The unused count serves as a sign to hide the holder, not as a number to show.
    QuantityOwnedHolder->SetActive(ownedCount != DeckCardContextHandler::UnusedCardOwnedCount_);
}

void DeckCard::SetMessage(const std::string& key) {
    DeckMessageText->SetText(key.empty() ? "" : Localized(key));
    DeckMessageHolder->SetActive(!key.empty());
}

void DeckCard::SetHitAreas(const Card& card) {
    // A single card uses the first detector only. A double card replaces its own id by those of
    // its halves, in the order of the references.
    std::vector<int32_t> ids{_cardId};
    if (card.HasSubtype(CardSubtype::Double)) {
        ids.clear();
        for (const UniqueResourceReference& half : card.DoubleCardReferences) {
            bool exists = GameManager::Instance().GetCard(half.resourceId) != nullptr;
            if (!exists) {
                Log::Error(
                    Format("DeckCard.SetData() detected double card, but failed to find Card data from "
                           "DoubleCardReferences[{0}] resourceId:{1}",
                           ids.size(), half.resourceId));
            }
            // A half that is not found still takes its place as 0, so that the other half keeps
            // its own detector.
            ids.push_back(exists ? half.resourceId : 0);
        }
    }
    // Brings the list to exactly one id per detector. Added entries are 0, which switches their
    // detectors off below.
    ids.resize(_inputDetectors.size());
    for (size_t i = 0; i < ids.size(); i++) {
        _inputDetectors[i]->CardId = ids[i];
        _inputDetectors[i]->Object().SetActive(ids[i] != 0);
    }
}

void DeckCard::ShowCardBack(const std::string& cardBackItemKey, bool isSelected, bool showGreyscale) {
    _cardBackItemKey = cardBackItemKey;
    ToggleNewIndicator(false);
    SelectedCardBackIndicator->SetActive(isSelected);
    ShowBack(GameManager::Instance().Config->CardSharedGraphics->FindCardBackData(cardBackItemKey), showGreyscale);
}

void DeckCard::ShowBack(const Ptr<CardBackData>& data, bool isGrey) {
    // No card id applies to a back; whoever listens goes by the item key instead.
    _cardId = _pressedCardId = 0;
    QuantityOwnedHolder->SetActive(false);
    SetMessage("");
    // The data of the earlier front is cleared before the card is turned. GetCard3D also makes the
    // card if need be, so the direct uses of _card3d below are valid.
    GetCard3D().ClearCardData();
    Turn(true);
    _card3d->SetCardBackData(data);
    _card3d->ToggleBackGreyscale(isGrey);
    // A back has no halves, so one detector serves the whole face.
    for (const auto& detector : _inputDetectors)
        detector->Object().SetActive(detector == _inputDetectors.front());
}

void DeckCard::ShowCardFront() {
    _cardBackItemKey.clear();
    SelectedCardBackIndicator->SetActive(false);
    // A widget without a 3D card needs no turning, as GetCard3D makes each new card face up.
    if (_card3d)
        Turn(false);
}

void DeckCard::Turn(bool showsBack) {
    float angle = showsBack ? 180 : 0;
    // Whatever was shown no longer counts after a turn, so the next SetData fills the card even if
    // it is the same one.
    _shownFace = {};
    GetCard3D().Transform().SetLocalEulerAngles({-90, angle, 0});
    // The back lies at another depth than the front, so position and angle must change together.
    _card3d->Transform().SetLocalPosition({0, 0, showsBack ? CardBackLocalZPos_ : CardFrontLocalZPos_});
    _card3d->SetLayoutStyle(showsBack ? CardVisualLayoutType::BackShowing : CardVisualLayoutType::Default);
}

void DeckCard::StopParticles() {
    for (const auto& particles : _card3d->Object().GetComponentsInChildren<ParticleSystem>())
        particles->StopEmitting();
}

void DeckCard::ToggleGlow(bool isOn) {
    // Without a card or its data, the ordinary glow is used.
    bool isLegendary = _card3d && _card3d->ClientCard && _card3d->ClientCard->GetRarity() == CardRarity::Legendary;
    // At most one of the two glows is on, and switching off clears both.
    DeckCardGlow->SetActive(isOn && !isLegendary);
    DeckCardGlowLegendary->SetActive(isOn && isLegendary);
}

void DeckCard::SetPackOpenGlowState(bool isOn) {
    GetCard3D().PlayRevealFx(isOn);
}

bool DeckCard::IsCardArtLoading() const {
    return _card3d && _card3d->IsCardArtLoading();
}

void DeckCard::FinishLoad() {
    GetCard3D().SetLoadSpinnerEnabled(false);
}

// --- Its place ---

void DeckCard::FollowWidth() {
    float width = RectTransform().Width();
    // The exchange stores the new width and compares the old one, so an unchanged width costs
    // nothing. Without a 3D card the stored width is left alone.
    if (!_card3d || std::exchange(_lastWidth, width) == width)
        return;
    // The 3D card is scaled in proportion to the widget: a width of 265 gives 65, and 530 gives
    // 130.
    float scale = width * CardSizing_MagicRatio2d3d_;
    _card3d->Transform().SetLocalScale({scale, scale, scale});
}

void DeckCard::SetDesiredHeight(float height) {
    // The width follows from the proportions of the 3D card, and the scale is then adapted at
    // once.
    RectTransform().SetSize({height * Card3D::Width / Card3D::Height, height});
    FollowWidth();
}

void DeckCard::EnsureOnScreen() {
    Ref<Camera> camera = Canvas::CameraOf(Object());
    // Without a camera no screen position can be worked out, so the widget stays where it is.
    if (!Object().IsActive() || !camera)
        return;
    auto corners = RectTransform().WorldCorners();
    Vector3 low = camera->WorldToScreen(corners[0]), high = camera->WorldToScreen(corners[2]);
    Vector3 offset{OffsetInto(low.x, high.x, ScreenEdgeMarginLeft_, Screen::Width() - ScreenEdgeMarginRight_),
                   OffsetInto(low.y, high.y, ScreenEdgeMarginBottom_, Screen::Height() - ScreenEdgeMarginTop_), 0};
    // The shift is in pixels, so it is added to the screen point and the sum is taken back to the
    // world.
    if (offset != Vector3::Zero)
        Transform().SetPosition(camera->ScreenToWorld(GetPositionScreenPoint() + offset));
}

void DeckCard::PlaceBeside(const Rectangle& anchor, RectangleEdge side, float widths) {
    auto corners = anchor.WorldCorners();
    // For an anchor from 100 to 300 and widths of 0.5 the distance is 100, which puts the widget's
    // position at 400 on the right or at 0 on the left. EnsureOnScreen may then move it back into
    // view.
    float left = corners[0].x, right = corners[2].x, distance = (right - left) * widths;
    Transform().SetPosition(
        {side == RectangleEdge::Right ? right + distance : left - distance, anchor.Position().y, anchor.Position().z});
    EnsureOnScreen();
}

Vector3 DeckCard::GetPositionScreenPoint() const {
    Ref<Camera> camera = Canvas::CameraOf(Object());
    return camera ? camera->WorldToScreen(Transform().Position()) : Vector3();
}

// --- Input ---

void DeckCard::ToggleInteractability(bool isInteractable) {
    _isInteractable = isInteractable;
    GetDefaultSelectable()->SetInteractable(isInteractable);
}

void DeckCard::ToggleRootRaycastTarget(bool isTarget) {
    for (const auto& detector : _inputDetectors)
        detector->GetComponent<Graphic>()->SetPointerTarget(isTarget);
}

void DeckCard::SetColliderActive(bool isActive) {
    // A collider may be absent, so each is checked before use.
    for (const auto& collider : {GetCard3D().GetCollider(), GetCard3D().GetDoubleCardBottomCollider()}) {
        if (collider)
            collider->SetEnabled(isActive);
    }
}

Ref<Selectable> DeckCard::GetDefaultSelectable() const {
    return GetComponent<Selectable>();
}

void DeckCard::ShowHangersOf(int32_t cardId, bool instant) {
    auto hangers = MenuCardHangersManager::Instance();
    if (!hangers || cardId == 0)
        return;
    hangers->ShowCardHangers(cardId, RectTransform(), {.IsInstant = instant});
}

void DeckCard::HideHangers() {
    if (auto hangers = MenuCardHangersManager::Instance())
        hangers->HideCardHangers();
}

void DeckCard::InspectComponentCard(int componentIndex, bool instantHangers) {
    // The cast turns a negative index into a huge number, so one comparison rejects both ends.
    if (size_t(componentIndex) >= _inputDetectors.size())
        return Log::Error(Format("DeckCard.InspectComponentCard() invalid index:{0}", componentIndex));
    Inspect(_inputDetectors[componentIndex]->CardId, instantHangers);
}

void DeckCard::Inspect(int32_t cardId, bool instantHangers) {
    // Hangers explain a front, so none are shown while the card is turned over; the highlight is
    // updated in either case.
    if (!DisableHangers && !GetCard3D().IsFlipped())
        ShowHangersOf(cardId, instantHangers);
    UpdateDoubleCardDisplay(cardId);
}

void DeckCard::StopInspection() {
    HideHangers();
    UpdateDoubleCardDisplay(0);
}

void DeckCard::UpdateDoubleCardDisplay(int32_t focusedCardId) {
    Card3D& card = GetCard3D();
    // Both halves are cleared first, so at most one is highlighted afterwards. An id of 0 leaves
    // both without focus.
    card.SetFocusTopCard(false);
    card.SetFocusBottomCard(false);
    if (focusedCardId != 0 && focusedCardId == _inputDetectors[0]->CardId)
        card.SetFocusTopCard(true);
    else if (focusedCardId != 0 && focusedCardId == _inputDetectors[1]->CardId)
        card.SetFocusBottomCard(true);
}

void DeckCard::HandleEnter(PointerEvent&, int32_t cardId) {
    if (!_isInteractable)
        return;
    _isPointerOverCard = true;
    if (_glowOnHover)
        ToggleGlow(true);
    Inspect(cardId, false);
    // Listeners get the id of the whole card and that of the part under the pointer; the two
    // differ for a double card.
    OnHover(_cardId, cardId, _isPremium);
}

void DeckCard::HandleExit() {
    if (!_isInteractable)
        return;
    _isPointerOverCard = false;
    _longPressRoutine.Stop();
    ToggleGlow(false);
    StopInspection();
    // Leaving ends a long press that was triggered and clears its flag, which lets clicks through
    // again.
    if (std::exchange(_isLongPressTriggered, false) && UsesTouch())
        OnPressStop();
}

void DeckCard::HandleDown(PointerEvent&, int32_t cardId) {
    if (!_isInteractable || !UsesTouch())
        return;
    // A new press starts the wait from zero, so only one wait runs at a time.
    _longPressRoutine.Stop();
    _longPressRoutine = StartRoutine(WaitForLongPress(cardId));
    UpdateDoubleCardDisplay(cardId);
}

Routine DeckCard::WaitForLongPress(int32_t cardId) {
    co_await WaitSeconds(LongPressDuration_);
    // The finger must still be over the card after the full second.
    if (!_isPointerOverCard)
        co_return;
    _pressedCardId = cardId;
    // Set before the event is raised; HandleClick ignores the click of this press because of it.
    // The long press is reported as a secondary one, like a right click.
    _isLongPressTriggered = true;
    OnPress(*this, true);
}

void DeckCard::HandleUp() {
    // The flag stays set here, so that a click which follows the release is still ignored.
    // HandleExit or Disabled clears it.
    if (!_isInteractable || !UsesTouch() || !_isLongPressTriggered)
        return;
    OnPressStop();
    UpdateDoubleCardDisplay(0);
}

void DeckCard::HandleClick(PointerEvent& event, int32_t cardId) {
    // A click ends the wait, or a short touch could still become a long press later.
    _longPressRoutine.Stop();
    const bool isSecondary = event.Button == MouseButton::Right;
    if (!_isInteractable || _isLongPressTriggered || (event.Button != MouseButton::Left && !isSecondary))
        return;
    _pressedCardId = cardId;
    // A touch held for 0.1 seconds raises OnTap and then OnPress as well; one held for 0.5 seconds
    // raises only OnPress.
    if (UsesTouch() && Pointer::SecondsHeld(event.Finger) < TapMaxHoldDuration_)
        OnTap(*this, isSecondary);
    OnPress(*this, isSecondary);
    UpdateDoubleCardDisplay(cardId);
}

void DeckCard::OnSelect(UiEvent&) {
    if (!_isInteractable)
        return;
    ToggleGlow(true);
    // A selection has no pointer position, so the first detector's id is reported as the part.
    // Hangers wait until inspection is switched on.
    OnHover(_cardId, _inputDetectors[0]->CardId, _isPremium);
}

void DeckCard::OnDeselect(UiEvent&) {
    if (!_isInteractable)
        return;
    ToggleGlow(false);
    // An index of -1 means that nothing is inspected, which keeps OnUpdateSelected from stepping.
    _currentInspectionIndex = -1;
    StopInspection();
}

void DeckCard::OnSubmit(UiEvent&) {
    if (_isInteractable)
        OnPress(*this, false);
}

void DeckCard::OnInspectChange(InspectEventData& event) {
    if (!_isInteractable)
        return;
    _currentInspectionIndex = event.IsInspecting ? 0 : -1;
    if (event.IsInspecting)
        InspectComponentCard(0, true);
    else
        StopInspection();
}

void DeckCard::OnUpdateSelected(UiEvent& event) {
    if (!SettingsManager::UseGamepad() || _currentInspectionIndex < 0)
        return;
    int next = _currentInspectionIndex + InspectionStepThisFrame();
    // From index 0 a step up gives -1, which the cast makes far too large. A step down from the
    // only half of a single card meets an inactive detector. Both leave the inspection and the
    // event as they are.
    if (next == _currentInspectionIndex || size_t(next) >= _inputDetectors.size() ||
        !_inputDetectors[next]->Object().IsActive())
        return;
    // The event is used only when the step is really taken.
    event.Use();
    _currentInspectionIndex = next;
    InspectComponentCard(next, true);
}
