#pragma once

#include "config/cards/Card.h"
#include "engine/SceneObject.h"
#include "engine/ui/Rectangle.h"
#include "ui/input/QuorrinEvents.h"

class CardTileComponentVisuals;
class LayoutElement;
class RectTransformPositionSwapper;

// A card as one row of a list, with the number of its copies; a double card takes two lines. Its template is
// `UIDeckCardSmall`.
class DeckCardSmall : public Component,
                      public PointerDownHandler,
                      public PointerUpHandler,
                      public DeselectHandler,
                      public SubmitHandler,
                      public UpdateSelectedHandler,
                      public IInspectChangeHandler {
    DESCRIBED(DeckCardSmall, Component)

public:
    using Pressed = std::function<void(int32_t cardId, bool isPremium, bool isGhosted)>;
    using Entered = std::function<void(int32_t componentCardId, bool isPremium, Rectangle& row)>;
    using InspectChanged = std::function<void(int32_t cardId, bool isPremium, Rectangle& row, bool isInspecting)>;

    // For a row that is filled while it is inactive.
    bool UpdateVisualsOnEnable = false;

    // Ghosted copies are those that the player does not own.
    void SetData(const Ptr<Card>& card, int32_t cardCountInDeck, bool isPremium = false, bool isGhosted = false,
                 const std::string& overrideNameColorHex = {});
    void SetCount(int32_t count);
    void UpdateNameText();
    void UpdateCardArt();
    void PlayNewCardFx();

    int32_t GetCardId() const { return _cardId; }
    bool IsPremium() const { return _isPremium; }
    bool IsGhosted() const { return _isGhosted; }
    int32_t GetCount() const { return _count; }

    // For the pointer alone: a gamepad can press each row.
    void ToggleClickable(bool isClickable);
    void AddCardPressedCallback(Pressed callback) { _onPressedCallback.Add(std::move(callback)); }
    void AddCardHoverCallbacks(Entered enter, std::function<void()> exit);
    void AddInspectChangeRequestedCallback(InspectChanged callback) {
        _onInspectChangeRequested.Add(std::move(callback));
    }

    void OnPointerDown(PointerEvent&) override {}
    void OnPointerUp(PointerEvent& event) override;
    void OnDeselect(UiEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnUpdateSelected(UiEvent& event) override;
    void OnInspectChange(InspectEventData& event) override;

private:
    void Created() override;
    void Enabled() override;
    Routine UpdateVisuals();
    void SetDouble(const Card& card, bool isDouble);
    void RequestInspection(int32_t cardId, bool isInspecting);

    Ref<::LayoutElement> LayoutElement;
    std::vector<Ref<CardTileComponentVisuals>> ComponentVisuals;
    Ref<Label> CountText;
    Ref<Rectangle> CountIcon;
    Ref<Button> CardButton;
    Ref<Image> FrameImage;
    Ref<ParticleSystem> NewCardFx;
    // The effect's scale for each unit of the row's size.
    Vector2 NewCardFxScaleRatio{1, 1};
    Ref<RectTransformPositionSwapper> DoubleCardPremium;
    Ref<SceneObject> DoubleCardUniqueGem;
    Asset<Sprite> RegularFrameSprite;
    Asset<Sprite> PremiumFrameSprite;
    // Only the template `CardStamp` has one, with a picture for each rarity.
    Ref<Image> RarityCrest;
    std::vector<Asset<Sprite>> RarityCrestSprites;

    int32_t _cardId = 0;
    bool _isPremium = false;
    bool _isGhosted = false;
    int32_t _count = 0;
    // The card itself, or its halves; no more than there are tiles.
    std::vector<Ptr<Card>> _componentCards;
    int _currentInspectionIndex = -1;
    bool _isClickable = true;

    Event<int32_t, bool, bool> _onPressedCallback;
    Event<int32_t, bool, Rectangle&> _onPointerEnterCallback;
    Event<> _onPointerExitCallback;
    Event<int32_t, bool, Rectangle&, bool> _onInspectChangeRequested;
};
