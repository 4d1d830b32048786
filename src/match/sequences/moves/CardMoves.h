#pragma once

#include <vector>

#include "match/sequences/AnimationSequence.h"
#include "match/sequences/effects/SequenceFxUtils.h"

// The cards that one item of the history moves. They are prepared one by one and then fly together. From its
// preparation on a card is in no zone; it ends in one, or in the pool, also without an effect.
class CardMoves {
public:
    struct FoundCardData {
        Ref<Card3D> BoardCard;
        // Only for a card without an object.
        Ptr<ClientCard> CemeteryCard;
    };

    CardMoves(Ptr<MatchLogAnimationData> data, Ref<BoardState> board);

    // Takes the card out of its zone or its discard pile.
    static FoundCardData GetCardData(BoardState& board, int32_t netUid);
    // The drawn card's place in the hand; the last one when the history names none.
    static int FindDrawnCardPosition(const CcgRpc::HistoryCard& card, const IClientGameZone& hand);

    // Towards the zone that the card's position names.
    Routine Prepare(CcgRpc::HistoryCard card);
    // A card that the client has not seen comes from the deck into a hand. The item's own effect is used if allowed.
    Routine PrepareDraw(CcgRpc::HistoryCard card, bool allowsOwnEffect);
    Routine PrepareBurning(CcgRpc::HistoryCard card);
    Routine Play();

private:
    // The target of an entry is the card that moves, and its source the one that causes the move.
    using Entry = SequenceFxUtils::FxLoadedData;

    // ---- CardMoves.cpp ----

    Routine PrepareMove(CcgRpc::HistoryCard card);
    Routine PrepareDiscard(CcgRpc::HistoryCard card);
    Routine PrepareBanishment(CcgRpc::HistoryCard card);
    Routine PrepareDeath(CcgRpc::HistoryCard card);
    Routine PrepareMilling(CcgRpc::HistoryCard card, Ptr<ClientCard> model);
    void PrepareAvatar(const CcgRpc::HistoryCard& card);
    void PrepareRemoval(const CcgRpc::HistoryCard& card);

    // ---- CardMovesDraws.cpp ----

    Routine InitProphecyDrawFx(CcgRpc::HistoryCard card);
    Routine InitBetrayDrawFx(CcgRpc::HistoryCard card);
    Routine AddArrival(CcgRpc::HistoryCard historyCard, Ref<Card3D> card, Ptr<CardFxDefinition> definition,
                       FxVariantTestOverrides overrides = {});

    // ---- Shared: CardMoves.cpp ----

    // A new last entry with its effect loaded.
    Routine Load(Entry entry, Ptr<CardFxDefinition> definition, Ptr<ClientCard> source, Ptr<ClientCard> target,
                 FxVariantTestOverrides overrides = {});
    // The last entry's card goes to the pool when its effect is over.
    void RecycleAfterwards(Ref<Card3D> card);
    // From the pool, lying on a deck or a discard pile.
    Ref<Card3D> MakeCardAt(GameZoneName pile, PlayerControllerType side, GameZoneName forZone) const;
    Ref<Card3D> FindSource();
    static void PlaceAtOnce(Ref<Card3D> card, IClientGameZone& zone, int slot);

    Ptr<MatchLogAnimationData> _data;
    Ref<BoardState> _board;
    // The card that causes the moves.
    Ref<Card3D> _source;
    SequenceFxUtils::RepeatHandle _repeats = SequenceFxUtils::NewRepeatHandle();
    std::vector<Entry> _entries;
};
