#include "rules/ai/AiView.h"

#include "config/cards/Deck.h"
#include "rules/ai/AiWeighting.h"
#include "rules/ai/ServerAiUtils.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

AiAttention AiAttention::For(DeckDifficulty difficulty) {
    switch (difficulty) {
        case DeckDifficulty::Normal:
            return {};
        case DeckDifficulty::Hard:
            return {.UsesRing = true, .PlansTurn = true};
        case DeckDifficulty::Hardest:
            break;
    }
    return {true, true, true, true, true};
}

ServerCard* AiView::Find(int32_t netUid) const {
    return GameState.CardCatalog->FindServerCard(CardNetUid(netUid));
}

bool AiView::IsMine(const ServerCard& card) const {
    return card.OwnerNetId == Me.NetId;
}

int32_t AiView::HealthOf(const PlayerState* player) const {
    const ServerCard* avatar = player ? GameState.CardCatalog->FindAvatar(player->NetId) : nullptr;
    return avatar ? avatar->CurrentHealth : 0;
}

float AiView::Worth(const ServerCard& card) const {
    return ServerAiUtils::EvalCardValue(card, GameState.FindOwner(&card), *GameState.CardCatalog, 0, false, true);
}

int32_t AiView::PowerOf(const PlayerState* player, int32_t lane) const {
    int32_t power = 0;
    if (player) {
        GameState.CardCatalog->GetFirstMatchingCard(
            [&](const ServerCard& creature) {
                if (lane < 0 || creature.CurrentLaneIndex == lane)
                    power += creature.QueryAttribute(AttributeType::Attack).Value;
                return false;
            },
            player->NetId, GameZoneName::CreatureBoard);
    }
    return power;
}

float AiView::WeighTarget(const FullAiWeight& weight, ServerCard& source, ServerCard* target,
                          const LaneIdentifier& lane) const {
    ServerCardCatalog& catalog = *GameState.CardCatalog;
    const CardConditionalArguments cards{.CardCatalog = &catalog,
                                         .SelfCard = &source,
                                         .InciterCard = &source,
                                         .DecisionTargetCard = target,
                                         .LaneDecision = lane};
    PlayerConditionalArguments players = CardCommandUtilities::MakeActor(catalog, Me, Opponent);
    players.DecisionTargetPlayerState = GameState.FindOwner(target);
    const LaneIdentifier own{source.CurrentGameZoneName, source.OwnerNetId, source.CurrentLaneIndex};
    int32_t points = AiWeighting::CalculateWeight(weight, cards, players, {&catalog, own, lane}, Guesses);
    if (target)
        points += target->QueryAttribute(RareAttributeType::TargetWeightBonus).Value;
    return static_cast<float>(points);
}

bool AiView::IsAllowed(const AiTargetRules& rules, const ServerCard& target) const {
    using enum AiTargetRules::AllyRuleEnum;
    return rules.AllyRule == TargetBoth || (rules.AllyRule == TargetFriends) == IsMine(target);
}
