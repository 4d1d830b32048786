/*
 * Shows the result of a card's condition, either with a full effect and a voice line, or with just
 * an icon flash or a spoken line. The macro lines tie history types to three shared routines,
 * which hold all the logic. When the card can't be found, nothing is shown and the sequence simply
 * ends.
 */
#include "cards/Card3D.h"
#include "match/board/BoardState.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"

// A card shows how the test of its effect came out.

using namespace SequenceFxUtils;
using namespace SequenceUtils;

// --- With an effect ---

enum class Outcome { Failure, Success, SuccessOfSubtype };

static Routine ShowOutcome(Outcome outcome, Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    if (!data->ActionData)
        co_return;
    // A failure takes card, side and subtype from the header, a success from ActionData. A failure
    // still needs ActionData, or the check above ends it.
    const CcgRpc::HistoryItem& item = outcome == Outcome::Failure ? *data->HeaderContext : *data->ActionData;
    Ref<Card3D> card = board->FindCardByNetUid(item.actor_card_net_uid());
    if (!card)
        co_return;
    // Spoken before the effect loads, so the line is started even when no definition is found.
    PlayCardVO(card, outcome == Outcome::Failure ? CardVOType::Failure : CardVOType::Success);
    co_await PlayFx(board, {.Definition = FindFxDefinition(*data),
                            .Owner = SideOf(item.acting_player_instance_id()),
                            .Source = card,
                            .Overrides = {.IsConditionalSubtypeEffect = outcome == Outcome::SuccessOfSubtype,
                                          .ConditionalSubtype = CardSubtype(item.test_subtype())}});
}

// The last argument is the bare enumerator: Failure becomes Outcome::Failure.
#define OUTCOME_SEQUENCE(T, historyType, outcome) \
    ONE_STEP_SEQUENCE(T, historyType, ShowOutcome(Outcome::outcome, data, board))

OUTCOME_SEQUENCE(SequenceTopOfDeckSuccess, CONDITION_TOP_OF_DECK_SUCCESS, SuccessOfSubtype)
OUTCOME_SEQUENCE(SequenceTopOfDeckFailure, CONDITION_TOP_OF_DECK_FAILURE, Failure)
OUTCOME_SEQUENCE(SequenceHasCreaturesSuccess, CONDITION_HAS_CREATURES_SUCCESS, SuccessOfSubtype)
OUTCOME_SEQUENCE(SequenceHasCreaturesFailure, CONDITION_HAS_CREATURES_FAILURE, Failure)
OUTCOME_SEQUENCE(SequenceCountOfSubtypeInZonetypeSuccess, CONDITION_COUNT_OF_SUBTYPE_IN_ZONETYPE_SUCCESS,
                 SuccessOfSubtype)
OUTCOME_SEQUENCE(SequenceCountOfSubtypeInZonetypeFailure, CONDITION_COUNT_OF_SUBTYPE_IN_ZONETYPE_FAILURE, Failure)
OUTCOME_SEQUENCE(SequenceMoreHealthThanOpponentSuccess, CONDITION_MORE_HEALTH_THAN_OPPONENT_SUCCESS, Success)
OUTCOME_SEQUENCE(SequenceMoreHealthThanOpponentFailure, CONDITION_MORE_HEALTH_THAN_OPPONENT_FAILURE, Failure)

// --- With a flash or a word ---

static Routine FlashIcon(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    // A reference into data, which the coroutine holds as a by-value parameter, so it stays valid
    // for the whole routine.
    const auto& item = data->ActionData;
    if (auto card = item ? board->FindCardByNetUid(item->actor_card_net_uid()) : nullptr) {
        // This type has its own visual; others flash the mechanic that the item carries.
        if (item->type() == CcgRpc::CONDITION_COUNT_OF_CARDS_POWER_OF_FIVE_SUCCESS)
            card->ShowPowerOfFiveFx();
        else
            card->ShowMechanicFx(UIGameMechanicTypes(item->mechanic_type()));
    }
    co_await NextFrame();
}

static Routine Speak(CardVOType line, Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    // ActionData only has to exist; the speaking card is the header's actor.
    if (auto card = data->ActionData ? board->FindCardByNetUid(data->HeaderContext->actor_card_net_uid()) : nullptr)
        PlayCardVO(card, line);
    co_await NextFrame();
}

ONE_STEP_SEQUENCE(SequenceCountOfCardsPowerOfFiveSuccess, CONDITION_COUNT_OF_CARDS_POWER_OF_FIVE_SUCCESS,
                  FlashIcon(data, board))
ONE_STEP_SEQUENCE(SequenceMechanicsIconSuccess, ACTION_MECHANICS_ICON_SUCCESS, FlashIcon(data, board))
ONE_STEP_SEQUENCE(SequenceSuccessVO, ACTION_SUCCESS_VO, Speak(CardVOType::Success, data, board))
ONE_STEP_SEQUENCE(SequenceFailureVO, ACTION_FAILURE_VO, Speak(CardVOType::Failure, data, board))
