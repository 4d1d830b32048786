#include "rules/ai/AiAttention.h"

#include "config/cards/Deck.h"

AiAttention AiAttention::For(DeckDifficulty difficulty) {
    switch (difficulty) {
        case DeckDifficulty::Normal:
            return {};
        case DeckDifficulty::Hard:
            return {.UsesRing = true, .PlansTurn = true};
        case DeckDifficulty::Hardest:
            break;
    }
    return {.UsesRing = true,
            .PlansTurn = true,
            .PlansAttacks = true,
            .SeesDanger = true,
            .ForeseesAnswer = true,
            .MindsRunes = true};
}
