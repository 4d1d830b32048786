#pragma once

#include "collection/cards/DeckCardContextHandler.h"
#include "config/looks/CardVisuals.h"
#include "engine/SceneObject.h"
#include "engine/ui/Rectangle.h"
#include "services/core/LocalizedLanguage.h"
#include "ui/input/QuorrinEvents.h"

class Card3D;
class CardFullView;
class UiDeckCardInputDetector;
struct CardBackData;
struct CardVisualElementData;

// A card in the menus: the board's own card on a canvas, as wide as its rectangle, with counts, markers and hangers.
//
//     auto widget = CardFactory::Instance()->CloneDeckCard(holder);    // or {use: UIDeckCard}
//     DeckCardContextHandler::SetContext(*widget, card, isPremium);
class DeckCard : public Component,
                 public SelectHandler,
                 public DeselectHandler,
                 public SubmitHandler,
                 public UpdateSelectedHandler,
                 public IInspectChangeHandler {
    DESCRIBED(DeckCard, Component)

public:
    // The flag tells a secondary press: the right button, or a finger that is held.
    Event<DeckCard&, bool> OnPress;
    // Raised before `OnPress` when a finger was lifted at once.
    Event<DeckCard&, bool> OnTap;
    // Raised when a finger has ended a long press.
    Event<> OnPressStop;
    // Tells the whole card, the half under the pointer, and whether it is premium.
    Event<int32_t, int32_t, bool> OnHover;

    bool DisableHangers = false;

    // --- What it shows ---

    void SetData(const Ptr<Card>& card, const DeckCardDisplayContext& context, bool autoStopLoadingSpinner = true);
    void ShowCardBack(const std::string& cardBackItemKey, bool isSelected = false, bool showGreyscale = false);
    void ShowRewardCardBack(const Ptr<CardBackData>& cardBackData) { ShowBack(cardBackData, false); }
    void ShowCardFront();
    // -1 hides the badge.
    void SetOwnedCount(int32_t ownedCount);
    void ToggleNewIndicator(bool isShown) { NewIndicator->SetActive(isShown); }
    void ToggleDisplay(bool isShown) { Object().SetActive(isShown); }
    // Turns the face alone, so that the card takes presses meanwhile.
    void TurnIntoView(float delay);
    void SetPackOpenGlowState(bool isOn);
    bool IsCardArtLoading() const;
    // Ends the loading spinner.
    void FinishLoad();

    // 0 while a back is shown.
    int32_t GetCardId() const { return _cardId; }
    // A double card answers the half that was pressed.
    int32_t GetPressedCardId() const { return _pressedCardId; }
    const std::string& GetCardBackItemKey() const { return _cardBackItemKey; }
    bool IsPremium() const { return _isPremium; }

    Card3D& GetCard3D();
    CardFullView& GetCardFullView();
    CardVisualElementData* FindCardVisualElement(CardVisualElement element);

    // --- Its place ---

    Rectangle& RectTransform() const { return Rectangle::Of(*this); }
    // The width follows.
    void SetDesiredHeight(float height);
    void EnsureOnScreen();
    // Puts the card beside `anchor`, at its height. From that edge of the anchor to the middle of the card it is
    // `widths` times the anchor's width.
    void PlaceBeside(const Rectangle& anchor, RectangleEdge side, float widths);
    Vector3 GetPositionScreenPoint() const;

    // --- Input ---

    void ToggleInteractability(bool isInteractable);
    void ToggleRootRaycastTarget(bool isTarget);
    void ToggleGlowOnHover(bool glows) { _glowOnHover = glows; }
    void SetColliderActive(bool isActive);
    Ref<Selectable> GetDefaultSelectable() const;
    void InspectComponentCard(int componentIndex, bool instantHangers);
    void StopInspection();
    // Shows them even when `DisableHangers` is set.
    void ShowHangers(bool instant = false) { ShowHangersOf(_cardId, instant); }
    static void HideHangers();

    void OnSelect(UiEvent& event) override;
    void OnDeselect(UiEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnUpdateSelected(UiEvent& event) override;
    void OnInspectChange(InspectEventData& event) override;

private:
    struct Face {
        int32_t CardId = 0;
        bool IsPremium = false;
        LocalizedLanguage Language = {};

        bool operator==(const Face&) const = default;
    };

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void LateFrame() override { FollowWidth(); }

    void FollowWidth();
    void SetMessage(const std::string& key);
    void SetHitAreas(const Card& card);
    void ShowBack(const Ptr<CardBackData>& data, bool isGrey);
    void Turn(bool showsBack);
    void StopParticles();
    void ToggleGlow(bool isOn);
    void ShowHangersOf(int32_t cardId, bool instant);
    void Inspect(int32_t cardId, bool instantHangers);
    void UpdateDoubleCardDisplay(int32_t focusedCardId);

    void HandleEnter(PointerEvent& event, int32_t cardId);
    void HandleExit();
    void HandleDown(PointerEvent& event, int32_t cardId);
    void HandleUp();
    void HandleClick(PointerEvent& event, int32_t cardId);
    Routine WaitForLongPress(int32_t cardId);

    Ref<SceneObject> DeckCardGlow;
    Ref<SceneObject> DeckCardGlowLegendary;
    Ref<SceneObject> _cardHolder;
    Ref<SceneObject> QuantityOwnedHolder;
    Ref<Label> QuantityOwnedText;
    Ref<SceneObject> DeckMessageHolder;
    Ref<Label> DeckMessageText;
    Ref<SceneObject> SelectedCardBackIndicator;
    Ref<SceneObject> NewIndicator;
    // The whole card or its upper half, then its lower half.
    std::vector<Ref<UiDeckCardInputDetector>> _inputDetectors;

    Ref<Card3D> _card3d;
    Face _shownFace;
    int32_t _cardId = 0;
    int32_t _pressedCardId = 0;
    std::string _cardBackItemKey;
    bool _isPremium = false;
    bool _isInteractable = true;
    bool _glowOnHover = true;
    // The half that the gamepad inspects; -1 = none.
    int _currentInspectionIndex = -1;
    float _lastWidth = 0;
    RoutineHandle _longPressRoutine;
    bool _isPointerOverCard = false;
    bool _isLongPressTriggered = false;
};

// The gamepad's step between the halves of a double card in this frame: -1 up, 1 down, 0 none.
int InspectionStepThisFrame();
