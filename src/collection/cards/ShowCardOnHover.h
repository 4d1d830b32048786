#pragma once

#include "collection/cards/DeckCard.h"
#include "engine/GameTime.h"

// Where the preview of an element goes.
struct HoverPreviewPlace {
    // What it stands beside; none = the element itself.
    Ref<Rectangle> CardParentTransform = {};
    // None = the one that was set before, or else the factory's shared one.
    Ref<DeckCard> TooltipDeckCard = {};
    // Left or Right.
    RectangleEdge AnchorEdge = RectangleEdge::Left;
    // Moves the preview further to the left.
    float DistanceFromAnchor = 0;
};

// Shows a card widget beside the element on its object while the pointer rests on that.
class HoverPreview : public Component, public PointerEnterHandler, public PointerExitHandler {
    DESCRIBED(HoverPreview, Component)

public:
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent&) override { Hide(); }

protected:
    void SetPlace(const HoverPreviewPlace& place, const char* caller);
    void ShowTooltipDeckCard(const Rectangle& anchor, bool instantHangers = false);
    void Hide();
    // Half a second before the widget is shown.
    virtual void Prepare(DeckCard& /*widget*/) {}
    // False when there is nothing to show.
    virtual bool Fill(DeckCard& widget) = 0;

private:
    void Enabled() override { _showTime = GameTime::RealSinceStart(); }
    void Disabled() override { Hide(); }
    Routine ShowAfterRest();
    DeckCard& TakeWidget();

    HoverPreviewPlace _place;
    // None while this one shows nothing: the shared widget may be somebody else's.
    Ref<DeckCard> _shown;
    double _showTime = 0;
    RoutineHandle _showCardCoroutine;
};

class ShowCardOnHover : public HoverPreview {
    DESCRIBED(ShowCardOnHover, HoverPreview)

public:
    void SetData(int32_t cardHash, bool isPremium, const HoverPreviewPlace& place = {});
    // Shows a card at once beside its row in a list, or hides it again.
    void HandleDeckCardSmallInspectChangeRequested(int32_t cardId, bool isPremium, const Rectangle& row,
                                                   bool wantInspect);

private:
    bool Fill(DeckCard& widget) override;

    int32_t _cardHash = 0;
    bool _isPremium = false;
};

class ShowCardBackOnHover : public HoverPreview {
    DESCRIBED(ShowCardBackOnHover, HoverPreview)

public:
    void SetData(const std::string& cardBackItemKey, const HoverPreviewPlace& place = {});

private:
    // While a back is loaded, the widget would show the one before.
    void Prepare(DeckCard& widget) override { Fill(widget); }
    bool Fill(DeckCard& widget) override;

    std::string _cardBackItemKey;
};
