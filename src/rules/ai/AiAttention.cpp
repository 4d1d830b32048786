#include "rules/ai/AiAttention.h"

#include "config/cards/Deck.h"

AiAttention AiAttention::For(DeckDifficulty difficulty) {
    const bool isHard = difficulty != DeckDifficulty::Normal;
    const bool isHardest = isHard && difficulty != DeckDifficulty::Hard;
    return {.UsesRing = isHard,
            .PlansTurn = isHard,
            .PlansAttacks = isHardest,
            .SeesDanger = isHardest,
            .ForeseesAnswer = isHardest,
            .MindsRunes = isHardest};
}
