#pragma once

#include "base/ClassWide.h"
#include "engine/SceneObject.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiEvents.h"

class DeckCardSmall;
struct Card;

void PlayCardPickupAudio();
void PlayCardDropAudio();

// The one card drag of the whole client, and the row that follows the pointer meanwhile.
class CardDragManager : public Component {
    DESCRIBED(CardDragManager, Component)

public:
    NESTED_ENUM(DraggableSourceTypes, int32_t, Invalid, CollectionPane, DeckCardPane);

    struct Drag {
        DraggableSourceTypes Source = DraggableSourceTypes::Invalid;
        int32_t CardId = 0;
        bool IsPremium = false;
        int32_t StartObjectId = 0;
    };

    static bool IsDragging() { return _drag->Source != DraggableSourceTypes::Invalid; }
    static const Drag& Current() { return *_drag; }

    static void StartDrag(const Drag& drag);
    static void ContinueDrag(const PointerEvent& event);
    static void EndDrag();
    static void OnDraggableCardDisabled(int32_t objectId);
    // Lets the row of a card that was pressed fly by itself.
    static void ShowFlight(int32_t cardId, bool isPremium, const Vector3& from, const Vector3& to);

private:
    void Created() override { *_instance = this; }
    void Disabled() override { EndDrag(); }
    void FillRow(const Ptr<Card>& card, bool isPremium) const;

    static ClassWide<Ref<CardDragManager>> _instance;
    static ClassWide<Drag> _drag;

    Ref<DeckCardSmall> _draggingDeckCard;
    // The size of the row of a single card; a double one has two lines.
    Vector2 CardSize;
};

// Lets the card widget or row on its object be dragged. Templates have it disabled; the deck builder enables it.
class DraggableCard : public Component,
                      public PrepareDragHandler,
                      public BeginDragHandler,
                      public DragHandler,
                      public EndDragHandler,
                      public HitFilter {
    DESCRIBED(DraggableCard, Component)

public:
    void ToggleDragability(bool isDraggable) { _isDraggable = isDraggable; }
    // In a list only a move to the side drags the card; all moves also go on to the list.
    void SetAncestorScrollRect(Ref<ScrollView> list) { _ancestorScrollRect = list; }

    void OnPrepareDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    bool AcceptsHit(Vector2, const Camera*) const override { return !CardDragManager::IsDragging(); }

private:
    enum class Gesture { Undecided, Scrolling, Dragging };

    void Disabled() override;
    Gesture Judge(const PointerEvent& event) const;
    void StartCardDrag();

    bool _isDraggable = true;
    Gesture _gesture = Gesture::Undecided;
    bool _isListHeld = false;
    Ref<ScrollView> _ancestorScrollRect;
};

// An area that takes cards which are dragged from certain places.
class DraggableCardDropTarget : public Component, public DropHandler {
    DESCRIBED(DraggableCardDropTarget, Component)

public:
    void AddCardDroppedCallback(std::function<void(int32_t cardId, bool isPremium)> callback) {
        _onCardDroppedCallback.Add(std::move(callback));
    }

    void OnDrop(PointerEvent& event) override;

private:
    bool Takes(const CardDragManager::Drag& drag) const;
    void EachFrame() override;

    std::vector<CardDragManager::DraggableSourceTypes> ValidDragSources;
    // Shines while a card is carried that may be dropped here; may be left out.
    Ref<SceneObject> _welcome;

    Event<int32_t, bool> _onCardDroppedCallback;
};

// On what may cover a place for dragged cards, such as a hint: takes the presses there, and lets those cards pass.
class DropTargetCover : public Component, public PointerDownHandler, public HitFilter {
    DESCRIBED(DropTargetCover, Component)

public:
    void OnPointerDown(PointerEvent&) override {}
    bool AcceptsHit(Vector2, const Camera*) const override { return !CardDragManager::IsDragging(); }
};
