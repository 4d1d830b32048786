#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "cards/effects/SequenceDataLookup.h"
#include "match/board/effects/FxLoading.h"
#include "match/board/effects/MatchFxTracker.h"
#include "match/board/effects/VisualDirector.h"
#include "match/sequences/AnimationSequence.h"

class Card3D;
class IClientGameZone;

// How sequences play the effects of cards, and bring the cards to their new state.
namespace SequenceFxUtils {

using RepeatHandle = Ptr<MatchFxTracker::RepeatableFxInstanceHandle>;
inline RepeatHandle NewRepeatHandle() {
    return Make<MatchFxTracker::RepeatableFxInstanceHandle>();
}

// The effect that the item names, or else its header; may be none.
Ptr<CardFxDefinition> FindFxDefinition(const MatchLogAnimationData& data);
inline Ptr<CardFxDefinition> FindFxDefinition(std::string_view name) {
    return SequenceDataLookup::FindFxDefinitionByName(name);
}
// The card's own effect for the trigger, or else that of all cards; none without a card.
Ptr<CardFxDefinition> FindFxDefinition(const Ref<Card3D>& card, EffectTriggerType trigger);
using SequenceDataLookup::FindOverrideOrDefaultFxDefinition;

// ---- One effect: SequenceFxUtils.cpp ----

struct CardFx {
    // With none, nothing happens.
    Ptr<CardFxDefinition> Definition;
    PlayerControllerType Owner = PlayerControllerType::Player;
    Ref<Card3D> Source = {};
    Ref<Card3D> Target = {};
    // These models choose the effect's variant. Unless given, they are those of the two cards.
    Ptr<ClientCard> SourceModel = {};
    Ptr<ClientCard> TargetModel = {};
    FxVariantTestOverrides Overrides = {};
    // Shared by the effects of one action; a new one unless given.
    RepeatHandle Repeats = {};
    // The source speaks its line for being played, if the definition wants that.
    bool SourceSpeaks = false;
    // Speaks in place of a source without an object.
    Ptr<ClientCard> HiddenSource = {};

    // These are called only when there is an effect. `Aim` takes the place of "from source to target".
    std::function<void(VisualDirector&)> Aim = {};
    std::function<void(VisualDirector&)> OnStart = {};
    std::function<void(VisualDirector&)> EachFrame = {};
    std::function<void(const FxDefinitionLoadResult&)> OnComplete = {};
};

// Loads, aims, plays and waits. The callbacks end with it, so they may capture the locals of a routine that awaits it.
//
//     co_await PlayFx(board, {.Definition = FindFxDefinition(*data), .Owner = side, .Source = card});
//
Routine PlayFx(Ref<BoardState> board, CardFx fx);

// Begins to load at once; never none. Whoever gets a director plays or discards it.
//
//     auto effect = LoadCardFx(board, definition, card->ClientCard, nullptr);
//     co_await effect;
//     if (effect->Visual) ...
//
Ptr<FxDefinitionLoadResult> LoadCardFx(Ref<BoardState> board, Ptr<CardFxDefinition> definition, Ptr<ClientCard> source,
                                       Ptr<ClientCard> target, const FxVariantTestOverrides& overrides = {},
                                       const RepeatHandle& repeats = nullptr);

// What a definition, which may be none, shows on the decks and discard piles.
void PlayHudEffects(const BoardState& board, const Ptr<CardFxDefinition>& definition, PlayerControllerType actingSide);

// The model of a card that may be none.
Ptr<ClientCard> ModelOf(Ref<Card3D> card);
// The card's object; for an item, that of its bearer.
Ref<Card3D> FindCardOrBearer(const BoardState& board, int32_t netUid);
// The model of the card's object, or one from the lists of cards without an object.
Ptr<ClientCard> FindModel(const BoardState& board, int32_t netUid);
// None unless the card has just died.
std::optional<Vector3> FindDeadCardPosition(const BoardState& board, int32_t netUid);
// Places a card that `AddCardAnimating` has left to an effect, when there is no effect.
void PutInSlot(Card3D& card, const IClientGameZone& zone);
// Out of its zone, if it is in one, and into the pool. Nothing for none.
void RecycleCard(BoardState& board, Ref<Card3D> card);
// Once the effect is complete.
Routine RemoveCardAfterFx(Ref<BoardState> board, Ref<Card3D> card, Ref<VisualDirector> director);

// ---- Several effects of one action: SequenceFxUtilsLists.cpp ----

// An effect that is ready to play. The callbacks get the entry itself, and may outlive the routine that made them.
struct FxLoadedData {
    using Callback = std::function<void(FxLoadedData&)>;

    // When this is none or has no director, `OnNonFxExecute` is called in place of all other callbacks.
    Ptr<FxDefinitionLoadResult> LoadResult = {};
    CcgRpc::HistoryCard HistoryCard = {};
    Ref<Card3D> SourceCard = {};
    Ref<Card3D> TargetCard = {};
    Ref<Card3D> TokenCard = {};
    Ref<IClientGameZone> DestinationLane = {};

    // The target's line for being hit at the end, and for being played at the start.
    bool PlayDamageVO = false;
    bool PlaySummonVO = false;
    // The target becomes the card of `HistoryCard`, and speaks as that.
    bool IsChangeCard = false;
    // Speaks in place of the target.
    Ref<Card3D> SummonVOCard = {};

    // Aims the effect, which else goes from the source to the target.
    Callback OnEachPrePlay = {};
    Callback OnEachStartPlay = {};
    Callback OnEachUpdate = {};
    Callback OnEachComplete = {};
    Callback OnNonFxExecute = {};

    Ref<VisualDirector> Visual() const { return LoadResult ? LoadResult->Visual : nullptr; }
};

// Together, or one after another when the first definition wants that. Ends when all are complete.
Routine PlayLoadedFx(Ref<BoardState> board, std::vector<FxLoadedData> effects);

// Plays one effect several times, each after the one before it, while the later ones are still being prepared.
//
//     for (...) {
//         auto loaded = series.Load(source, target);
//         co_await loaded;
//         co_await series.PlayLoadedFxIndividual({.LoadResult = loaded, ...});
//     }
//     co_await series.WaitForAll();
//
class FxSeries {
public:
    FxSeries(Ref<BoardState> board, Ptr<CardFxDefinition> definition)
        : _board(board), _definition(std::move(definition)) {}

    Ptr<FxDefinitionLoadResult> Load(Ptr<ClientCard> source, Ptr<ClientCard> target) const;
    // Ends when the effect has started: after the one before it, or in a repeatable chain after its hold time.
    Routine PlayLoadedFxIndividual(FxLoadedData effect);
    Routine WaitForAll();

private:
    Ref<BoardState> _board;
    Ptr<CardFxDefinition> _definition;
    RepeatHandle _repeats = NewRepeatHandle();
    Ref<VisualDirector> _previous;
    std::vector<RoutineHandle> _playing;
};

// The item's effect on each of its cards, which then take their new state; also those without an effect.
// A definition that is given takes the place of the item's.
Routine PlayCardFx(Ref<BoardState> board, Ptr<MatchLogAnimationData> data, Ptr<CardFxDefinition> definition = nullptr);

// ---- The new state of cards: SequenceFxUtilsCardStates.cpp ----

// With marks and numbers for what has changed. Without an object, the card is looked for in the discard piles.
void UpdateModifiedAttributes(BoardState& board, const MatchLogAnimationData& data, Ref<Card3D> existingCard,
                              const CcgRpc::HistoryCard& updateData);
// For all cards of the item.
void UpdateModifiedAttributesMultiple(BoardState& board, const MatchLogAnimationData& data,
                                      const std::vector<int32_t>& skipCardNetUids = {});
void UpdateForAvatar(BoardState& board, const CcgRpc::HistoryCard& historyCard, Ref<Card3D> card);
// False when the card is not there.
bool TryUpdateItemBoardModifiedAttributes(BoardState& board, const CcgRpc::HistoryCard& historyCard);
bool TryUpdateCemeteryModifiedAttributes(BoardState& board, const CcgRpc::HistoryCard& historyCard);
// A card that was hidden gets its identity from a full record.
void UpdateCardFromHistoryCard(Ref<Card3D> card, const CcgRpc::HistoryCard& historyCard, BoardState& board);

}  // namespace SequenceFxUtils
