#pragma once

#include "cards/CardLooks.h"
#include "cards/ClientCard.h"
#include "cards/face/CardFullView.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/draw/Camera.h"
#include "engine/input/Collider.h"

class CardSurroundings;
class DoubleCardController;
class PointerEvent;

struct CardBindOptions {
    // When false, the caller ends the spinner, to let several cards appear together.
    bool AutoStopLoadingSpinner = true;
    bool DontRefreshStatus = false;
};

// The defaults are those of a card at rest.
struct CardDragSettings {
    bool UseMomentum = false;
    bool UseAnimator = true;
    bool UseCollider = true;
    bool UseShadows = true;
};

// A card on the screen, in a match or in a menu. Unrotated it lies in the x-z plane, front to +y and top to +z.
class Card3D : public Component {
    DESCRIBED(Card3D, Component)

public:
    static constexpr float Width = 4.06f;
    static constexpr float Height = 5.8f;

    Ref<CardFullView> CardUI;
    // None on templates that never show a double card.
    Ref<::DoubleCardController> DoubleCardController;
    Ref<SceneObject> VisualsHolder;

    // None while the card is unbound.
    Ptr<::ClientCard> ClientCard;
    PlayerUniqueId OwnerNetId;
    bool Attacking = false;
    bool ReturningFromAttack = false;
    bool UseHalfHandPreview = false;
    bool IsMatchLogCard = false;
    // Each handler is called once, when the card goes back to the pool or is destroyed.
    Event<Card3D&> OnReset;

    // A sequence or an effect moves the card; zones leave it alone.
    bool Animating() const { return _animating; }
    void SetAnimating(bool animating) { _animating = animating; }
    // The opponent points at the card or drags it; zones leave it alone.
    bool InputVisualizing() const { return _inputVisualizing; }
    void SetInputVisualizing(bool visualizing) { _inputVisualizing = visualizing; }
    bool ProphecyActive() const { return _prophecyActive; }
    void SetProphecyActive(bool active) { _statusVisualsDirty |= std::exchange(_prophecyActive, active) != active; }

    // --- What it shows. There are no surroundings outside a match; the handles name the load of the picture ---

    RoutineHandle SetCardAndRefreshVisuals(Ptr<::ClientCard> clientCard, const Ref<CardSurroundings>& surroundings,
                                           CardBindOptions options = {});
    RoutineHandle GameHistoryLog_SetCardAndRefreshVisuals(Ptr<::ClientCard> clientCard,
                                                          const ClientPlayerState* playerStateSnapshot,
                                                          const Ref<CardSurroundings>& surroundings);
    // Fills the face anew, but keeps the picture.
    void RefreshAllVisuals(const Ref<CardSurroundings>& surroundings, CardBindOptions options = {});
    void ClearCardData();
    void SetLayoutStyle(CardVisualLayoutType type);
    void SetCardBackData(const Ptr<CardBackData>& data) { CardUI->Art.SetCardBackData(data); }
    // False when the card is no shout.
    bool SetShoutLevel(int32_t value);
    void ToggleAllVisuals(bool toggle);
    void ToggleFrontGreyscale(bool toggle);
    // A card in a row lies in the player's hand, where the next one may cover its right side.
    void SetIsInRow(bool isInRow);
    void SetCoveredPart(float part);
    bool IsInRow() const { return _isInRow; }
    // 1 = in full light.
    void SetLight(float light);
    void ToggleBackGreyscale(bool toggle);
    void ToggleCardHandShadow(bool toggle);
    void HideMechanicKeywordIcons();
    void SetLoadSpinnerEnabled(bool enabled);
    void RefreshScaleSettings();
    void SetGameboardScalingActive(bool active);

    // --- Statuses, glows and small effects ---

    // The statuses follow the card's attributes at the end of this frame.
    void RefreshStatusVisuals() { _statusVisualsDirty = true; }
    void SetStatusState(CardVisualStatusType type, bool toggle);
    void ToggleCardGlowAttacking(bool toggle) { SetStatusState(CardVisualStatusType::Attacking, toggle); }
    void UpdateLinks(CardNetUid cardUnderPointerId);
    void SetGlowState(CardGlowState state) { CardUI->UpdateGlowState(state, ClientCard); }
    void ToggleGlowType(CardVisualGlowType type, bool isOn) { CardUI->ToggleGlowType(type, isOn); }
    // Both answer `CountOf` for a card without such a glow.
    CardVisualGlowType GetPackOpenRevealCardGlowType() const;
    CardVisualGlowType GetPackOpenHintCardGlowType() const;
    void PlayRevealFx(bool isActive) { ToggleGlowType(GetPackOpenRevealCardGlowType(), isActive); }
    void PlayHintFx(bool isActive) { ToggleGlowType(GetPackOpenHintCardGlowType(), isActive); }
    void SetCardFloatingState(bool isFloating) { CardUI->SetCardFloatingState(isFloating); }
    void ShowDamage(int32_t value) { CardUI->ShowDamageNumber(value); }
    void ShowHealth(int32_t value) { CardUI->ShowHealthNumber(value); }
    void ShowPowerOfFiveFx();
    void ShowMechanicFx(UIGameMechanicTypes type);

    // --- Questions ---

    CardNetUid NetUid() const { return ClientCard ? ClientCard->NetUid : CardNetUid::GetInvalid(); }
    // For developers: all cards show their net uids.
    static void ToggleDebugInfo();
    bool IsRevealed() const { return ClientCard && ClientCard->IsRevealed; }
    bool IsPowerful() const { return ClientCard && ClientCard->IsPowerful(); }
    bool IsInHand() const;
    bool IsFlipped() const { return CardUI && CardUI->GetLayoutStyle() == CardVisualLayoutType::BackShowing; }
    bool IsCardArtLoading() const { return CardUI && CardUI->Art.IsLoading(); }
    bool IsTooFastForTargeting() const;
    // The kind of zone that its template is made for.
    GameZoneName GetVisualZoneType() const { return ForGameZoneType; }
    const Ref<Camera>& GetFacingCamera() const { return _facingCamera; }
    void SetFacingCamera(Ref<Camera> camera) { _facingCamera = camera; }

    // --- Its place ---

    Ref<Collider> GetCollider();
    Ref<BoxCollider> GetBoxCollider() const { return GetComponent<BoxCollider>(); }
    // Round for the local player, flat for the opponent.
    void SetAvatarCollider();
    // The size of the card in the world.
    Vector3 GetCardBounds();
    // Moves the card so that an upright orthographic camera sees all of it.
    void KeepInView(const Camera& camera);
    Vector3 GetRelativePosition(CardRelativeEdgePosition edge);
    void UpdateCardDragSettings(CardDragSettings settings);

    // --- Double cards ---

    static bool NeedsDoubleCardSetup(const Ptr<::ClientCard>& clientCard);
    Ref<Card3D> GetDoubleCardBottomCard() const;
    Ref<Collider> GetDoubleCardBottomCollider() const;
    void SetFocusTopCard(bool focus) { _focus = focus ? Focus::Top : Focus::None; }
    void SetFocusBottomCard(bool focus) { _focus = focus ? Focus::Bottom : Focus::None; }
    // Both focus the half that holds the point, first the lower one.
    void OnPointerEventReceived(const PointerEvent& event);
    void UpdateDisplayStateInputFocus(const Vector3& worldPoint);

    // --- For its next use ---

    // Keeps the facing camera, the layout, `UseHalfHandPreview` and `IsMatchLogCard`.
    void ResetState();
    // The card stays bound.
    void ResetTransform();
    void ResetScale();

private:
    enum class Focus { None, Top, Bottom };

    void Created() override;
    void Enabled() override;
    void FixedStep() override;
    void EachFrame() override;
    void GuiPass() override;
    void LateFrame() override;
    void Destroyed() override;

    void Bind(Ptr<::ClientCard> clientCard, const Ref<CardSurroundings>& surroundings, CardBindOptions options);
    void TurnToFittingLayout();
    RoutineHandle FillFace(const ClientPlayerState* ownerPlayerState, const Ref<CardSurroundings>& surroundings,
                           CardFullView::LoadOptions options);
    RoutineHandle HandleDoubleCardSetup(const ClientPlayerState* ownerPlayerState,
                                        const Ref<CardSurroundings>& surroundings, bool autoStopLoadingSpinner);

    // In Card3DStatuses.cpp.
    void UpdateStatusVisuals();
    void ShowInspectionStatuses(bool isOnBoard);
    void ShowHandStatuses();
    void ShowBoardStatuses();

    GameZoneName ForGameZoneType = GameZoneName::None;

    // As its surroundings told when it was bound.
    bool _belongsToLocalPlayer = false;
    bool _prophecyActive = false;
    bool _animating = false;
    bool _inputVisualizing = false;
    bool _statusVisualsDirty = false;
    bool _isInRow = false;
    Focus _focus = Focus::None;
    // The scale of the template; none until the card was active once.
    std::optional<Vector3> _awakeScale;
    Ref<Collider> _collider;
    Ref<Camera> _facingCamera;
    // Zero until the first step, so that a card counts as fast while it appears.
    Vector3 _lastPosition;
    // Units a second, along the board.
    float _avgVelocity = 0;
};
