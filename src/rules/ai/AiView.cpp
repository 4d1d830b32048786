/*
 * Answers the questions that the computer's decisions ask about cards: whose they are, what they
 * are worth and whether an effect may or would reach them. Weighing a target and testing selectors
 * both go through MakeArguments, which builds the same surroundings that a card's text would run
 * in, but on a copy of the game state without a log.
 */
#include "rules/ai/AiView.h"

#include "rules/ai/AiWeighting.h"
#include "rules/ai/ServerAiUtils.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/Selectors.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

ServerCard* AiView::Find(int32_t netUid) const {
    return GameState.CardCatalog->FindServerCard(CardNetUid(netUid));
}

bool AiView::IsMine(const ServerCard& card) const {
    return card.OwnerNetId == Me.NetId;
}

float AiView::Worth(const ServerCard& card) const {
    return ServerAiUtils::EvalCardValue(card, {.IgnoreWinCheck = true});
}

float AiView::WeighTarget(const FullAiWeight& weight, ServerCard& source, ServerCard* target,
                          const LaneIdentifier& lane) const {
    // The weights are told two places: where the source is now, and the lane that is being
    // considered for it.
    const LaneIdentifier own{source.CurrentGameZoneName, source.OwnerNetId, source.CurrentLaneIndex};
    int32_t points = AiWeighting::CalculateWeight(weight, MakeArguments(source, target, lane),
                                                  {GameState.CardCatalog, own, lane}, Guesses);
    // The target's own bonus comes on top of what content says. Weights of 5 and a bonus of 3 give
    // 8; without a target it stays at 5.
    if (target)
        points += target->QueryAttribute(RareAttributeType::TargetWeightBonus).Value;
    return static_cast<float>(points);
}

bool AiView::Finds(const std::vector<Ptr<ICardConditionalExpression>>& selectors, ServerCard& source, ServerCard& card,
                   const LaneIdentifier& lane) const {
    // The selectors work on lists, so the card goes in as the only candidate, and anything left
    // over means that it was found.
    const CardList cards = {&card};
    return !CardConditionals::EvaluateSelectorsOnServerCardList(selectors, cards, MakeArguments(source, nullptr, lane))
                .empty();
}

ActionArguments AiView::MakeArguments(ServerCard& source, ServerCard* target, const LaneIdentifier& lane) const {
    PlayerConditionalArguments players = CardCommandUtilities::MakeActor(*GameState.CardCatalog, Me, GameState.Players);
    players.DecisionTargetPlayerState = GameState.FindOwner(target);
    TriggerGameState silent = GameState;
    // Only the copy loses its log; the real match goes on writing to its own.
    silent.Log = nullptr;
    return {.TriggerGameState = silent,
            .CardArguments = {.CardCatalog = GameState.CardCatalog,
                              .SelfCard = &source,
                              .InciterCard = &source,
                              .DecisionTargetCard = target,
                              .LaneDecision = lane},
            .PlayerArguments = players,
            .TriggerArguments = {0, AttributeType::None, 0, 0}};
}

bool AiView::IsAllowed(const AiTargetRules& rules, const ServerCard& target) const {
    using enum AiTargetRules::AllyRuleEnum;
    // The comparison covers both one-sided rules: for friends the card must be mine, for any other
    // rule it must not be.
    return rules.AllyRule == TargetBoth || (rules.AllyRule == TargetFriends) == IsMine(target);
}
