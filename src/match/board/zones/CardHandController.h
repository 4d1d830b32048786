#pragma once

#include "base/Stopwatch.h"
#include "match/board/zones/HandLayout.h"
#include "match/board/zones/IClientGameZone.h"

// A player's hand; with other settings also the place where a prophecy or a betrayed action waits. It lifts the card
// that is pointed at, lends one to a drag, and keeps one that was played until the history takes it away.
class CardHandController : public IClientGameZone {
    DESCRIBED(CardHandController, IClientGameZone)

public:
    float LayoutAnimSpeed = 12;
    std::vector<CardHandDisplayStyle> DisplayStyles;
    // A hand follows this place and these bounds. A waiting prophecy or betrayed action has none.
    Ref<::Transform> Place;
    DeckBounds DeckDisplayBounds;

    // Goes by what the player sees: a point on the table lies in the hand when the hand covers it.
    bool ContainsPoint(const Vector3& point) const override;
    using IClientGameZone::AddCard;
    Vector3 AddCard(const Ref<Card3D>& card, int positionIndex) override;
    // During the mulligan the held cards stay, and only those are added that the hand lacks.
    void SetAllCards(BoardState& board, const ClientCards& clientCards, Refill refill) override;
    void ClearAllCards(BoardState& board, Refill refill) override;

    // Whether the cards slide to their places, or lie there at once.
    enum class Way { Slide, Jump };
    void RefreshHandLayout(Way way);
    // Holds until the next layout.
    void SetCardPosition(int32_t cardNetUid, const Vector3& position);
    // Keeps places for cards that are on their way, so that no other moves when they come.
    void AwaitCards(int count);

    // The inspection card stands in for the card, and rises with it.
    void PreviewCard(int32_t cardNetUid, const Ref<Card3D>& inspectionCard);
    void ClearPreview();
    // The previewed card shows itself, lifted half-way.
    void SetHalfPreviewActive(bool isActive) { _useHalfPreview = isActive; }

    void SetDragCard(BoardState& board, const Ref<Card3D>& dragCard);
    // The dragged card slides home.
    void ClearDragCard();
    // The held card that would be played if it were let go now. The others close up before it is, because the player
    // then already looks at the next one.
    void SetLeavingCard(const Ref<Card3D>& card);
    // The dragged card was played: it stays where it is.
    void DetachDragCard();
    void AddDetachedCard(const Ref<Card3D>& card);
    void ResetDetachedCards();

    // The zone holds such a card but leaves its movement to the mulligan.
    void AddCardMulligan(const Ref<Card3D>& card, int positionIndex);
    bool IsMulliganCard(const Ref<Card3D>& card) const;
    void ClearMulliganCards() { _mulliganCards.clear(); }

private:
    struct DetachedCard {
        Ref<Card3D> Card;
        Stopwatch Timer;
    };

    void Created() override;
    void EachFrame() override;
    void FollowPlace();
    Ref<Card3D> TakeCardAt(int positionIndex, Leaving leaving) override;
    CardVisualLayoutType LayoutFor(const ClientCard& clientCard) const override;

    bool BelongsToOpponent() const;
    const CardHandDisplayStyle* FindStyle() const;
    const CardHandDisplayStyle* RequireStyle() const;
    void Admit(Card3D& card);
    HandLayout::Room FindRoom() const;
    void FitHighlight(const HandLayout& layout);

    bool IsOpponentPreview(const Ref<Card3D>& card) const;
    // The share of a card's width.
    float PartBelowNext(size_t index, const CardHandDisplayStyle& style) const;
    bool IsLeaving(const Ref<Card3D>& card) const;
    bool IsRaised(const Ref<Card3D>& card) const;
    bool IsCarriedAway() const;
    int CountPlacesToCome() const;
    bool IsOutOfLayout(const Ref<Card3D>& card) const;
    void MoveCard(const Ref<Card3D>& card, const Vector3& target, const CardHandDisplayStyle& style);
    bool MakesWayForQuestion() const;
    Vector3 LiftOf(const Card3D& card, bool isPreviewed) const;
    void PlaceInspectionCard(const Vector3& boardPoint);
    void TurnCard(Card3D& card, const CardHandDisplayStyle& style) const;

    bool DoDetachedCardsReturn() const;
    void RunDetachTimers();
    static void Hide(DetachedCard& detached);
    void ApplyHandSettings(const Ref<Card3D>& card);
    Routine ScaleDragCard(Ref<Card3D> card, Vector3 startScale);

    CardHandDisplayState _state = CardHandDisplayState::Scaling;
    int _expandedColumnCount = 4;
    float _detachScaleSpeed = 1;
    float _detachScaleInc = 0.05f;

    Vector3 _previewOffset{0, 3, 6.5f};
    Vector3 _opponentPreviewOffset{0, 3, 10.2f};
    bool _useHalfPreview = false;
    int _awaitedCount = 0;
    // Of cards that were played or are awaited. In the player's turn the next ones come there, so that no other moves.
    std::vector<Vector3> _freePlaces;
    // Some card was out of the layout in the frame before.
    bool _previouslyDragging = false;
    Ref<Card3D> _lastPreviewCard;
    Ref<Card3D> _inspectionCard;
    Ref<Card3D> _dragCard;
    Ref<Card3D> _leavingCard;
    // It was played with an aim, and leaves its place to the next card that is drawn.
    Ref<Card3D> _aimedCard;
    RoutineHandle _dragScaleRoutine;
    std::vector<DetachedCard> _detachedCards;
    std::vector<Ref<Card3D>> _mulliganCards;
};
