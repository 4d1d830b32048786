/*
 * Shows a ClientCard on an object in the scene and keeps its layout, light, speed and collider in
 * step with it. A new card passes through Bind, TurnToFittingLayout and FillFace. FillFace fills
 * one face, or hands a double card to HandleDoubleCardSetup, which puts the first half on this
 * face and the second on the bottom card of DoubleCardController; several setters pass their value
 * on to that bottom card. Requests to redraw the status gather in _statusVisualsDirty until
 * LateFrame serves them once. ResetState gives up the card and makes the object ready for another.
 */
#include "cards/Card3D.h"

#include <algorithm>

#include "base/ClassWide.h"
#include "base/Format.h"
#include "base/Log.h"
#include "cards/CardMomentum.h"
#include "cards/CardSurroundings.h"
#include "cards/DoubleCardController.h"
#include "cards/ScreenRects.h"
#include "cards/face/CardElementScale.h"
#include "cards/face/MechanicIconController.h"
#include "config/GameManager.h"
#include "engine/GameTime.h"
#include "engine/gui/Gui.h"
#include "engine/ui/UiEvents.h"

DESCRIBE(Card3D, CardUI, ForGameZoneType, DoubleCardController, VisualsHolder);

namespace {

using Layout = CardVisualLayoutType;

// One switch for all cards: ToggleDebugInfo flips it, and each card's GuiPass reads it.
ClassWide<bool> showDebug;

struct PackGlows {
    CardRarity Rarity;
    CardVisualGlowType Reveal, Hint;
};

PackGlows PackGlowsOf(const Ptr<ClientCard>& card) {
    using enum CardVisualGlowType;
    constexpr PackGlows ByRarity[] = {
        {CardRarity::Common, CountOf, CountOf},
        {CardRarity::Rare, PackOpenRareRevealHover, PackOpenRareHintHover},
        {CardRarity::Epic, PackOpenEpicRevealHover, PackOpenEpicHintHover},
        {CardRarity::Legendary, PackOpenLegendaryRevealHover, PackOpenLegendaryHintHover},
    };
    // The end of the table stands both for no card and for a rarity without a row, so both get the
    // fallback below. A Common card does have a row.
    auto found = card ? std::ranges::find(ByRarity, card->GetRarity(), &PackGlows::Rarity) : std::end(ByRarity);
    return found == std::end(ByRarity) ? PackGlows{.Reveal = PackOpenRevealHover, .Hint = CountOf} : *found;
}

Ptr<ClientPlayerState> OwnerOf(const ClientCard& card, const Ref<CardSurroundings>& surroundings) {
    return surroundings ? surroundings->FindOwnerPlayerState(card) : nullptr;
}

// A match tells the halves; elsewhere they are as their definitions have them.
Ptr<ClientCard> HalfOf(const ClientCard& card, int index) {
    // Stays null when the match gives no half and no definition is found. Without component cards,
    // BaseCard must be set and have a reference at this index, which HandleDoubleCardSetup checks
    // beforehand.
    Ptr<ClientCard> half;
    if (card.HasComponentCards()) {
        half = card.GetComponentCard(index);
    } else if (auto definition =
                   GameManager::Instance().GetCard(card.BaseCard->DoubleCardReferences[index].resourceId)) {
        // Each call makes a new half, which knows no owner until it is given that of the whole.
        half = Make<ClientCard>(definition);
        half->OwnerNetId = card.OwnerNetId;
    }
    if (half)
        half->Premium = card.Premium;
    return half;
}

// After a move the pointer rests on its target, whose enlarged copy would go on showing what the card was before.
void RefreshEnlargedCopy(const Card3D& card, const Ref<CardSurroundings>& surroundings) {
    Ref<Card3D> copy = surroundings ? surroundings->FindEnlargedCard() : nullptr;
    if (!copy || card.IsMatchLogCard)
        return;
    // The half of a double card may bear the id of the whole, and filling the whole anew would destroy it.
    if (const auto parent = card.Object().Parent(); parent && parent->GetComponentInParents<Card3D>())
        return;
    // Filling the copy leads through FillFace back to this function; the comparison with the card
    // itself ends that circle.
    if (copy.Get() != &card && card.NetUid().IsValid() && copy->NetUid() == card.NetUid())
        copy->SetCardAndRefreshVisuals(card.ClientCard, surroundings);
}

}  // namespace

// --- Its life ---

void Card3D::Created() {
    // ResetScale returns to this scale, and does nothing as long as none was noted.
    _awakeScale = Transform().LocalScale();
    if (!VisualsHolder)
        Log::Error(Format("Visuals holder - {0} : {1}", Object().Parent() ? Object().Parent()->Name() : "", Name()));
}

void Card3D::Enabled() {
    RefreshStatusVisuals();
    RefreshScaleSettings();
    _focus = Focus::None;
}

// Measures the card's speed. A rise counts at once and a fall slowly, so that a card can't be aimed at for a
// moment after it was thrown.
void Card3D::FixedStep() {
    // Only the way along x and z counts, so lifting a card doesn't make it fast. With steps of
    // 0.02 seconds, 0.1 units in one step are a speed of 5. After a stop, 10 falls to 8, 6.4, 5.12
    // and 4.096, so IsTooFastForTargeting lets go at the fourth step.
    Vector3 position = Transform().Position();
    Vector3 way = position - std::exchange(_lastPosition, position);
    float speed = Vector2{way.x, way.z}.Length() / GameTime::FixedDelta;
    _avgVelocity = speed > _avgVelocity ? speed : _avgVelocity * 4 / 5;
}

void Card3D::EachFrame() {
    // Also covers a missing DoubleCardController, for which the bottom card is null.
    if (!GetDoubleCardBottomCard())
        return;
    using enum DoubleCardDisplayState;
    // The focus is kept between pointer events, so the state is simply set again in each frame.
    DoubleCardController->SetDisplaySate(_focus == Focus::Top ? Down : _focus == Focus::Bottom ? Up : Default);
}

void Card3D::LateFrame() {
    // CardUI is asked first, so that without it the request stays noted instead of being lost.
    if (CardUI && std::exchange(_statusVisualsDirty, false))
        UpdateStatusVisuals();
}

void Card3D::ToggleDebugInfo() {
    *showDebug = !*showDebug;
}

void Card3D::GuiPass() {
    // The camera is looked up only while the switch is on; a null one stands for both reasons to
    // draw nothing.
    Ref<Camera> camera = *showDebug ? Camera::Main() : nullptr;
    if (!camera)
        return;
    constexpr Vector2 Size{100, 30};
    const Vector2 screen = camera->PixelSize();
    const Vector3 at = camera->WorldToScreen(Transform().Position());
    // The height is turned over, because the camera counts from the bottom and the Gui from the
    // top: on a screen 1080 high, 1000 becomes 80. Clamping keeps the whole box visible when the
    // card itself is off the screen.
    Gui::Box({std::clamp(at.x - Size.x / 2, 0.f, screen.x - Size.x),
              std::clamp(screen.y - at.y, 0.f, screen.y - Size.y), Size.x, Size.y},
             ToString(NetUid()));
}

// The parts of the card read as none by now, and give back by themselves what they hold.
void Card3D::Destroyed() {
    // The event is emptied before it is called, so each handler runs once, and one that is added
    // during the call waits for the next reset.
    std::exchange(OnReset, Event<Card3D&>())(*this);
}

// The handlers of OnReset run first, while ClientCard and the owner can still be read. The row is
// left before the controller is cleared, so that a bottom card is told as well. CardUI must be
// there.
void Card3D::ResetState() {
    std::exchange(OnReset, Event<Card3D&>())(*this);
    _focus = Focus::None;
    SetIsInRow(false);
    if (DoubleCardController)
        DoubleCardController->Clear();
    ResetTransform();
    ClearCardData();
    UpdateCardDragSettings({});
    CardUI->ResetAllState();
}

// Despite its name it leaves position and rotation alone: only the scale and the four flags go
// back.
void Card3D::ResetTransform() {
    ResetScale();
    _animating = _inputVisualizing = Attacking = ReturningFromAttack = false;
}

void Card3D::ResetScale() {
    if (_awakeScale)
        Transform().SetLocalScale(*_awakeScale);
}

// --- What it shows ---

RoutineHandle Card3D::SetCardAndRefreshVisuals(Ptr<::ClientCard> clientCard, const Ref<CardSurroundings>& surroundings,
                                               CardBindOptions options) {
    // The card must not be null, since Bind reads its owner. Bind comes first because the layout
    // depends on ClientCard and on whose card it is; from here on only the member may be used, as
    // the argument was moved away.
    Bind(std::move(clientCard), surroundings, options);
    TurnToFittingLayout();
    if (DoubleCardController)
        DoubleCardController->Clear();
    return FillFace(OwnerOf(*ClientCard, surroundings).Get(), surroundings,
                    {.AutoStopLoadingSpinner = options.AutoStopLoadingSpinner});
}

RoutineHandle Card3D::GameHistoryLog_SetCardAndRefreshVisuals(Ptr<::ClientCard> clientCard,
                                                              const ClientPlayerState* playerStateSnapshot,
                                                              const Ref<CardSurroundings>& surroundings) {
    // The player state comes from the caller and not from the surroundings, and the layout stays
    // as it was set before.
    Bind(std::move(clientCard), surroundings, {});
    return FillFace(playerStateSnapshot, surroundings, {});
}

void Card3D::RefreshAllVisuals(const Ref<CardSurroundings>& surroundings, CardBindOptions options) {
    if (!ClientCard)
        return;
    // With |= an earlier request survives, even when this call asks for no refresh.
    _statusVisualsDirty |= !options.DontRefreshStatus;
    FillFace(OwnerOf(*ClientCard, surroundings).Get(), surroundings, {.LoadAssets = false});
}

void Card3D::Bind(Ptr<::ClientCard> clientCard, const Ref<CardSurroundings>& surroundings, CardBindOptions options) {
    OwnerNetId = clientCard->OwnerNetId;
    _belongsToLocalPlayer = surroundings && surroundings->BelongsToLocalPlayer(*clientCard);
    // Comes after the lines that read clientCard, which is empty once it was moved.
    ClientCard = std::move(clientCard);
    _statusVisualsDirty |= !options.DontRefreshStatus;
}

// A card that the opponent has revealed shows its face even where the zone wants its back.
void Card3D::TurnToFittingLayout() {
    const Ptr<Card>& card = ClientCard->BaseCard;
    if (!card)
        return;
    // The cases that aren't named here, such as a face-down card of the local player, keep their
    // layout.
    if (!IsFlipped() && card->HasSubtype(CardSubtype::PlayingCard)) {
        CardUI->SetLayoutStyle(_facingCamera, Layout::PlayingCard, true);
    } else if (IsFlipped() && IsRevealed() && !_belongsToLocalPlayer) {
        CardUI->SetLayoutStyle(_facingCamera,
                               card->HasSubtype(CardSubtype::Double) ? Layout::DoubleCard : Layout::Default,
                               card->HasSubtype(CardSubtype::Item) || card->HasSubtype(CardSubtype::Spell));
    }
}

// Common end of the ways to show a card. The enlarged copy and the surroundings are told first,
// and for double cards as well, because that branch returns early.
RoutineHandle Card3D::FillFace(const ClientPlayerState* ownerPlayerState, const Ref<CardSurroundings>& surroundings,
                               CardFullView::LoadOptions options) {
    RefreshEnlargedCopy(*this, surroundings);
    if (surroundings)
        surroundings->OnCardRefreshed(*this);
    if (NeedsDoubleCardSetup(ClientCard))
        return HandleDoubleCardSetup(ownerPlayerState, surroundings, options.AutoStopLoadingSpinner);
    if (DoubleCardController) {
        DoubleCardController->Clear();
        // A layout that is left over from a double card would show only the upper half.
        if (CardUI->GetLayoutStyle() == Layout::DoubleCard)
            SetLayoutStyle(Layout::Default);
    }
    return CardUI->SetCardData(_facingCamera, ClientCard, ownerPlayerState, surroundings, options);
}

// Changes only what is remembered, not what is drawn. Without the zero speed, the next card on
// this object could start out as too fast to be aimed at.
void Card3D::ClearCardData() {
    ClientCard = nullptr;
    OwnerNetId = PlayerUniqueId::GetInvalid();
    _belongsToLocalPlayer = false;
    _lastPosition = Vector3::Zero;
    _avgVelocity = 0;
    _prophecyActive = false;
}

// Treats the wanted type as a wish, and the order of the corrections matters, since each works on
// the result of the one before. BackShowing for a revealed card of the opponent becomes Default,
// and then DoubleCard if there is a bottom card. Without a card the type is taken as it is.
void Card3D::SetLayoutStyle(CardVisualLayoutType type) {
    bool itemOrSpell = false;
    if (const Card* card = ClientCard ? ClientCard->BaseCard.Get() : nullptr) {
        if (type == Layout::BackShowing && IsRevealed() && !_belongsToLocalPlayer)
            type = Layout::Default;
        if (type != Layout::BackShowing && GetDoubleCardBottomCard())
            type = Layout::DoubleCard;
        if (type != Layout::BackShowing && type != Layout::DoubleCard && card->HasSubtype(CardSubtype::PlayingCard))
            type = Layout::PlayingCard;
        // The face of a double card shows its first half, which decides about its numbers.
        itemOrSpell = !card->HasSubtype(CardSubtype::Creature) && !GetDoubleCardBottomCard();
    }
    // Must be compared before the next line, which changes the layout of CardUI.
    _statusVisualsDirty |= type != CardUI->GetLayoutStyle();
    CardUI->SetLayoutStyle(_facingCamera, type, itemOrSpell);
    if (DoubleCardController)
        DoubleCardController->SetLayoutStyle(type);
}

bool Card3D::SetShoutLevel(int32_t value) {
    const bool isShout =
        CardUI && ClientCard && ClientCard->BaseCard && ClientCard->BaseCard->HasSubtype(CardSubtype::Shout);
    if (isShout)
        CardUI->UpdateShoutLevel(value);
    return isShout;
}

void Card3D::ToggleAllVisuals(bool toggle) {
    VisualsHolder->SetActive(toggle);
    // Showing the card asks for a fresh status; hiding it leaves the request as it was.
    _statusVisualsDirty |= toggle;
}

void Card3D::ToggleFrontGreyscale(bool toggle) {
    CardUI->ToggleFrontGreyscale(toggle);
    if (DoubleCardController)
        DoubleCardController->ToggleFrontGreyscale(toggle);
}

void Card3D::SetIsInRow(bool isInRow) {
    // A repeated call ends here, and so doesn't touch the light or the covered part that were set
    // in the meantime.
    if (std::exchange(_isInRow, isInRow) == isInRow)
        return;
    CardUI->SetIsInRow(isInRow);
    if (const Ref<Card3D> half = GetDoubleCardBottomCard())
        half->SetIsInRow(isInRow);
    // Only leaving the row uncovers the card, while the light goes back to full in both
    // directions.
    if (!isInRow)
        SetCoveredPart(0);
    SetLight(1);
}

void Card3D::SetCoveredPart(float part) {
    CardUI->SetCoveredPart(part);
    if (const Ref<Card3D> half = GetDoubleCardBottomCard())
        half->SetCoveredPart(part);
}

void Card3D::SetLight(float light) {
    CardUI->SetLight(light);
    if (const Ref<Card3D> half = GetDoubleCardBottomCard())
        half->SetLight(light);
}

void Card3D::ToggleBackGreyscale(bool toggle) {
    CardUI->ToggleBackGreyscale(toggle);
    if (Ref<Card3D> half = GetDoubleCardBottomCard())
        half->ToggleBackGreyscale(toggle);
}

void Card3D::ToggleCardHandShadow(bool toggle) {
    CardUI->SetVisualElementActive(_facingCamera, CardVisualElement::HandShadow, toggle);
}

void Card3D::HideMechanicKeywordIcons() {
    CardUI->SetVisualElementActive(_facingCamera, CardVisualElement::MechanicKeywordIcons, false);
}

void Card3D::SetLoadSpinnerEnabled(bool enabled) {
    CardUI->Art.SetLoadingSpinnerActive(enabled);
    if (DoubleCardController)
        DoubleCardController->SetLoadingSpinnerActive(enabled);
}

void Card3D::RefreshScaleSettings() {
    // Enabled may call this before a card is bound, and then ClientCard is null.
    if (CardUI && CardUI->ScaleController)
        CardUI->ScaleController->UpdateScales(ClientCard);
}

void Card3D::SetGameboardScalingActive(bool active) {
    if (CardUI->ScaleController)
        CardUI->ScaleController->SetBoardScaling(active);
}

CardVisualGlowType Card3D::GetPackOpenRevealCardGlowType() const {
    return PackGlowsOf(ClientCard).Reveal;
}

CardVisualGlowType Card3D::GetPackOpenHintCardGlowType() const {
    return PackGlowsOf(ClientCard).Hint;
}

void Card3D::ShowPowerOfFiveFx() {
    if (CardUI && CardUI->MechanicKeywordIconController)
        CardUI->MechanicKeywordIconController->TriggerPowerOfFive();
}

void Card3D::ShowMechanicFx(UIGameMechanicTypes type) {
    if (CardUI && CardUI->MechanicKeywordIconController)
        CardUI->MechanicKeywordIconController->TriggerMechanicFx(type);
}

// --- Questions ---

bool Card3D::IsInHand() const {
    // Cards in the Prophecy zone count as being in the hand.
    return ClientCard &&
           (ClientCard->GameZoneName == GameZoneName::Hand || ClientCard->GameZoneName == GameZoneName::Prophecy);
}

bool Card3D::IsTooFastForTargeting() const {
    constexpr float FastestTarget = 5;
    return _avgVelocity > FastestTarget;
}

// --- Its place ---

Ref<Collider> Card3D::GetCollider() {
    // Looked up once and then kept, which also lets the choice made by SetAvatarCollider stand.
    if (!_collider)
        _collider = GetComponent<Collider>();
    return _collider;
}

// Leaves one of the two colliders switched on: the sphere for the local player, the flat one
// otherwise. Needs Bind to have run, as that decides whose card it is. The flat one is sought
// among inactive children too.
void Card3D::SetAvatarCollider() {
    Ref<Collider> round = GetComponent<SphereCollider>();
    Ref<Collider> flat = Object().GetComponentInChildren<FlatCollider>(Inactive::Include);
    _collider = _belongsToLocalPlayer ? round : flat;
    for (const Ref<Collider>& collider : {round, flat}) {
        if (collider)
            collider->SetEnabled(collider == _collider);
    }
}

Vector3 Card3D::GetCardBounds() {
    // A box gives the card's own measures, however it is turned. World bounds lie along the axes
    // and grow with a slanted card; their extents are half sizes, hence the doubling.
    if (auto box = GetCollider().As<BoxCollider>())
        return box->Size().ScaledBy(Transform().WorldScale());
    return GetCollider()->WorldBounds().Extents * 2;
}

// Works in parts of the view from 0 to 1. With an orthographic size of 5 and an aspect of 2, the
// view is 20 by 10; a card 2 wide and 3 high gets an inset of 0.02 + 1/20 = 0.07 and a rise of
// 0.02 + 1.5/10 = 0.17, so a centre at x = 0.01 moves to 0.07. The depth is kept.
void Card3D::KeepInView(const Camera& camera) {
    constexpr float Margin = 0.02f;
    const Vector3 size = Vector3(Width, 0, Height).ScaledBy(Transform().WorldScale());
    const float viewHeight = 2 * camera.OrthographicSize();
    // At most 0.5: a card larger than the view is centred, and the lower limit of the clamp never
    // passes the upper one.
    const float inset = std::min(0.5f, Margin + (size.x / 2 / (viewHeight * camera.Aspect())));
    const float rise = std::min(0.5f, Margin + (size.z / 2 / viewHeight));
    const Vector3 seen = camera.WorldToView(Transform().Position());
    Transform().SetPosition(
        camera.ViewToWorld({std::clamp(seen.x, inset, 1 - inset), std::clamp(seen.y, rise, 1 - rise), seen.z}));
}

Vector3 Card3D::GetRelativePosition(CardRelativeEdgePosition edge) {
    // Indexed by the value of the edge, so the order must match CardRelativeEdgePosition. A value
    // outside the table gives the centre of the card.
    constexpr Vector3 Directions[] = {{0, 0, 1}, {1, 0, 0}, {0, 0, -1}, {-1, 0, 0}};
    if (size_t(edge) >= std::size(Directions))
        return Transform().Position();
    return Transform().Position() + GetCollider()->WorldBounds().Extents.ScaledBy(Directions[size_t(edge)]);
}

void Card3D::UpdateCardDragSettings(CardDragSettings settings) {
    // The component is added at the first call and afterwards only switched on and off.
    Ref<CardMomentum> momentum = GetComponent<CardMomentum>();
    if (!momentum)
        momentum = Object().AddComponent<CardMomentum>();
    momentum->SetEnabled(settings.UseMomentum);
    CardUI->SetShadowCastingActive(settings.UseShadows);
    if (CardUI->Animator)
        CardUI->Animator->SetEnabled(settings.UseAnimator);
    GetCollider()->SetEnabled(settings.UseCollider);
}

// --- Double cards ---

bool Card3D::NeedsDoubleCardSetup(const Ptr<::ClientCard>& clientCard) {
    return clientCard && (clientCard->HasComponentCards() || clientCard->HasCardSubtype(CardSubtype::Double));
}

RoutineHandle Card3D::HandleDoubleCardSetup(const ClientPlayerState* ownerPlayerState,
                                            const Ref<CardSurroundings>& surroundings, bool autoStopLoadingSpinner) {
    // Leaves before anything has changed. HalfOf relies on this check, as it reads references 0
    // and 1.
    if (!DoubleCardController || !ClientCard->BaseCard || ClientCard->BaseCard->DoubleCardReferences.size() < 2)
        return {};
    Ptr<::ClientCard> first = HalfOf(*ClientCard, 0), second = HalfOf(*ClientCard, 1);
    // Both halves must exist before the layout changes, or the card would be left half filled.
    if (!first || !second)
        return {};
    SetLayoutStyle(Layout::DoubleCard);
    DoubleCardController->SetEnabled(true);
    DoubleCardController->SetCardData(second, surroundings, autoStopLoadingSpinner);
    // An earlier SetIsInRow could reach only the bottom card that was there at that time, so the
    // state is handed on after the half was filled.
    if (const Ref<Card3D> half = GetDoubleCardBottomCard())
        half->SetIsInRow(_isInRow);
    return CardUI->SetCardData(_facingCamera, first, ownerPlayerState, surroundings,
                               {.AutoStopLoadingSpinner = autoStopLoadingSpinner});
}

Ref<Card3D> Card3D::GetDoubleCardBottomCard() const {
    return DoubleCardController ? DoubleCardController->Card3D() : nullptr;
}

Ref<Collider> Card3D::GetDoubleCardBottomCollider() const {
    return DoubleCardController ? DoubleCardController->GetCollider() : nullptr;
}

void Card3D::OnPointerEventReceived(const PointerEvent& event) {
    const Ref<Camera> camera = ScreenRects::CameraOf(Object());
    if (!camera)
        return;
    // The pointer has no depth of its own. Taking that of the card puts the world point where the
    // bounds of the halves can contain it.
    const float distance = camera->WorldToScreen(Transform().Position()).z;
    UpdateDisplayStateInputFocus(camera->ScreenToWorld({event.Position.x, event.Position.y, distance}));
}

void Card3D::UpdateDisplayStateInputFocus(const Vector3& worldPoint) {
    const Ref<Collider> bottom = GetDoubleCardBottomCollider();
    if (!bottom)
        return;
    auto holdsPoint = [&](const Ref<Collider>& half) { return half->WorldBounds().Contains(worldPoint); };
    // The bottom half is asked first and wins where the bounds overlap. EachFrame turns the focus
    // into a display state.
    _focus = holdsPoint(bottom) ? Focus::Bottom : holdsPoint(GetCollider()) ? Focus::Top : Focus::None;
}
