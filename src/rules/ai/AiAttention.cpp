/*
 * Turns a deck's difficulty into switches by thresholds, so the hardest level also has everything
 * that the hard level has.
 */
#include "rules/ai/AiAttention.h"

#include "config/cards/Deck.h"

AiAttention AiAttention::For(DeckDifficulty difficulty) {
    const bool isHard = difficulty >= DeckDifficulty::Hard;
    const bool isHardest = difficulty >= DeckDifficulty::Hardest;
    return {.UsesRing = isHard,
            .PlansTurn = isHard,
            .PlansAttacks = isHardest,
            .SeesDanger = isHardest,
            .ForeseesAnswer = isHardest,
            .MindsRunes = isHardest};
}
