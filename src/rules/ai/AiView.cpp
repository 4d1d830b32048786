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
    const LaneIdentifier own{source.CurrentGameZoneName, source.OwnerNetId, source.CurrentLaneIndex};
    int32_t points = AiWeighting::CalculateWeight(weight, MakeCards(source, target, lane), MakePlayers(target),
                                                  {GameState.CardCatalog, own, lane}, Guesses);
    if (target)
        points += target->QueryAttribute(RareAttributeType::TargetWeightBonus).Value;
    return static_cast<float>(points);
}

int32_t AiView::AmountOf(const CommonWeightInfo& info, ServerCard& source, ServerCard* target) const {
    return EvaluateValue(info.TriggerValue, MakeCards(source, target, LaneIdentifier::GetInvalid()),
                         MakePlayers(target), {0, AttributeType::None, 0, 0}, Guesses);
}

bool AiView::Finds(const std::vector<Ptr<ICardConditionalExpression>>& selectors, ServerCard& source, ServerCard& card,
                   const LaneIdentifier& lane) const {
    const CardList cards = {&card};
    return !CardConditionals::EvaluateSelectorsOnServerCardList(selectors, cards, MakeCards(source, nullptr, lane),
                                                                MakePlayers(nullptr), {})
                .empty();
}

CardConditionalArguments AiView::MakeCards(ServerCard& source, ServerCard* target, const LaneIdentifier& lane) const {
    return {.CardCatalog = GameState.CardCatalog,
            .SelfCard = &source,
            .InciterCard = &source,
            .DecisionTargetCard = target,
            .LaneDecision = lane};
}

PlayerConditionalArguments AiView::MakePlayers(const ServerCard* target) const {
    PlayerConditionalArguments players = CardCommandUtilities::MakeActor(*GameState.CardCatalog, Me, Opponent);
    players.DecisionTargetPlayerState = GameState.FindOwner(target);
    return players;
}

bool AiView::IsAllowed(const AiTargetRules& rules, const ServerCard& target) const {
    using enum AiTargetRules::AllyRuleEnum;
    return rules.AllyRule == TargetBoth || (rules.AllyRule == TargetFriends) == IsMine(target);
}
