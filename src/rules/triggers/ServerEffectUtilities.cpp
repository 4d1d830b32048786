/*
 * Runs the effects of cards, from a played, activated or queued card text down to single actions.
 * The entry functions turn the player's decisions into a target, a lane or a group of effects,
 * pack them into an EffectRun and pass the group to TestAndExecuteEffectList. That tests each
 * effect just before running it, so later effects see what earlier ones changed, and it stops once
 * the match is decided. A custom choice takes two runs: the main effects first, then the chosen
 * group followed by the group for after the choice.
 */
#include <algorithm>

#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/References.h"
#include "rules/effects/Selectors.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/CustomDisplayCard.h"
#include "rules/state/EnchantmentUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/MatchResult.h"
#include "rules/triggers/ServerEffectUtilities.h"

namespace ServerEffectUtilities {

namespace {

// ---- What an effect may look at ----

LaneIdentifier FindSelfLane(const EffectRun& run) {
    // The acting card's present position goes first. Without a card the lane index of the trigger
    // is used, where 0 is a valid lane, and the owner stays invalid because no card tells the
    // side.
    if (const ServerCard* card = run.ActingCard)
        return {card->CurrentGameZoneName, card->OwnerNetId, card->CurrentLaneIndex};
    if (run.TriggerArguments.ActingLaneIndex >= 0)
        return {GameZoneName::CreatureBoard, PlayerUniqueId::GetInvalid(), run.TriggerArguments.ActingLaneIndex};
    return LaneIdentifier::GetInvalid();
}

// The argument sets that requirements and actions read, all taken from one run. Testing and
// executing each build their own, so neither works with positions from before an earlier effect.
struct EffectArguments {
    EffectArguments(const TriggerGameState& gameState, const EffectRun& run)
        : Players(MakePlayerArguments(gameState, run.ActingCard, run.EventTargetCard, run.EventInciterPlayerState)),
          Lanes{gameState.CardCatalog, FindSelfLane(run),
                CardCommandUtilities::FindTargetedLane(run.BoardLaneTarget, Players.SelfPlayerState,
                                                       Players.OpponentPlayerState)},
          Cards{gameState.CardCatalog,  run.ActingCard,           run.EventInciterCard, run.EventTargetCard,
                run.DecisionTargetCard, run.PostCustomTargetCard, Lanes.DecisionLane} {}

    // The order of these fields matters. Members are initialized as declared, and Lanes reads
    // Players while Cards reads Lanes.DecisionLane, so moving one up would make it read a member
    // that is not built yet.
    PlayerConditionalArguments Players;
    LaneConditionalArguments Lanes;
    CardConditionalArguments Cards;
};

// ---- Actions ----

// Made out of the game, for the action to have something to work on.
CardList CreateFailureCard(const CardEffectAction& action, const ActionArguments& arguments) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    const CardConditionalArguments& cards = arguments.CardArguments;
    const Card* baseCard = FindFailureCard(action.FailureCard);
    const PlayerState* owner = arguments.PlayerArguments.GetEventRolePlayerState(action.FailureCardOwner);
    // The empty list tells ExecuteCardEffectActions to skip the action.
    if (!baseCard || !owner)
        return {};

    // A power other than 0 sets cost, attack and health alike, so 3 makes a 3/3 card that costs 3.
    // With 0 the card is made as a token further down.
    if (int32_t power = EvaluateValue(action.FailureCard.Power, arguments)) {
        int32_t assetHash = action.HashId;
        // An id of -1 means that the action names no asset, so the inciter's own or default one is
        // taken if there is an inciter.
        if (assetHash == -1 && cards.InciterCard)
            assetHash = cards.InciterCard->FindOverrideOrDefaultAssetHash(action.Action->GetFxActionType());
        ServerCard* created =
            PlayerActions::CreateCardFromTemplate::StaticExecute(gameState, owner->NetId, cards,
                                                                 {.TokenCard = baseCard,
                                                                  .InZoneType = GameZoneType::Purgatory,
                                                                  .ManaCost = power,
                                                                  .Attack = power,
                                                                  .Health = power,
                                                                  .AssetHash = assetHash,
                                                                  .GenerateLog = false});
        return created ? CardList{created} : CardList();
    }
    return PlayerActions::CreateToken::StaticExecuteWithBuffs(
        gameState, {.Creator = cards.SelfCard,
                    .TokenCard = baseCard,
                    .IsPremium = cards.SelfCard && cards.SelfCard->Premium,
                    .GameZoneType = GameZoneType::Purgatory,
                    .InsertionPosition = gameState.CardCatalog->FindInsertionPosition(
                        owner->NetId, GameZoneName::RemoveFromGame, 0, CardInsertionType::Bottom),
                    .NewOwnerNetId = owner->NetId,
                    .GenerateLog = false});
}

template <class Action>
int32_t FindActionAsset(int32_t hashId, const Action& action, const ServerCard* selfCard) {
    // An id that passes the validation is kept. Without a card there is nobody to ask for a
    // substitute, so the id goes back as it came.
    if (!selfCard || ServerCard::ValidateFxAssetHash(hashId))
        return hashId;
    return selfCard->FindOverrideOrDefaultAssetHash(action.GetFxActionType());
}

// ---- What the player chose ----

ServerCard* FindDecisionTarget(const TriggerGameState& gameState, const CcgRpc::Decision* decision) {
    // A missing decision is turned into the invalid uid, so that it ends in null just like a
    // decision without a target.
    CardNetUid target(decision ? decision->target_card_net_uid() : CardNetUid::InvalidCardNetUid_);
    return target.IsValid() ? gameState.CardCatalog->FindDynamicCard(target) : nullptr;
}

void AnnounceTarget(const TriggerGameState& gameState, ServerCard* owner, ServerCard* target) {
    if (owner && target)
        TriggerEffectEvent(gameState, {EffectTriggerType::WhenPlayerTargetsCard, owner, target, gameState.Players});
}

// None when the player declined, or when there is nothing to choose.
const EffectGroup* FindChosenGroup(const TriggerGameState& gameState, const TriggerContext& context,
                                   const CcgRpc::Decision& decision) {
    // Asking for the choice can also shorten gameState.CustomUiCards to the chosen card. Callers
    // must therefore do this before GetCustomEventTarget. The result points into the effect's own
    // groups and is not a copy.
    const std::vector<EffectGroup>& groups = context.TriggeredEffect->CustomUiEffectGroups;
    int32_t choice = DeterminePlayerCustomUIChoice(gameState, context, decision);
    return choice >= 0 && choice < std::ssize(groups) ? &groups[static_cast<size_t>(choice)] : nullptr;
}

// The text of a card that its player plays or uses.
void RunCardText(const TriggerGameState& gameState, const TriggerContext& context,
                 const CcgRpc::Decision* firstDecision, const CcgRpc::Decision* secondDecision,
                 ServerCard* decisionTarget) {
    // The first decision supplies the lane and, through the caller, the target. The presence of a
    // second one means that this is the run after a custom choice.
    const TriggeredEffect& effect = *context.TriggeredEffect;
    // Must come before the run is built below, because finding the group may leave the single
    // offered card that GetCustomEventTarget needs.
    const EffectGroup* group =
        secondDecision ? FindChosenGroup(gameState, context, *secondDecision) : &effect.EffectGroup;
    if (!group)
        return;
    // The played card is its own inciter, and there is no event target, since no other card has
    // caused this.
    const EffectRun run{
        .TriggerType = context.TriggerEvent.Type,
        .ActingCard = context.EffectOwner,
        .EventInciterCard = context.EffectOwner,
        .DecisionTargetCard = decisionTarget,
        .PostCustomTargetCard = GetCustomEventTarget(gameState),
        .EventInciterPlayerState = gameState.FindOwner(context.EffectOwner),
        .TriggerArguments = {0, AttributeType::None, context.ActingLaneIndex, context.ActingLaneIndexType},
        .BoardLaneTarget = firstDecision ? firstDecision->lane_target() : CcgRpc::NONE};
    TestAndExecuteEffectList(gameState, group->Effects, run);
    // Follows the chosen group, never the main effects. If the player declined, the function has
    // already returned and this group is skipped as well.
    if (secondDecision)
        TestAndExecuteEffectList(gameState, effect.PostCustomUiEffectGroup.Effects, run);
}

}  // namespace

// Fills in what the event knows. The chosen target, the chosen lane and the custom target stay at
// their defaults until TestAndExecuteTriggeredEffectFromQueue sets them.
EffectRun EffectRun::Answering(const TriggerContext& context) {
    const TriggerEvent& event = context.TriggerEvent;
    return {
        .TriggerType = event.Type,
        .ActingCard = context.EffectOwner,
        .EventInciterCard = event.Inciter,
        .EventTargetCard = event.Target,
        .EventInciterPlayerState = event.InciterPlayerState,
        .TriggerArguments = {event.Value, event.AttributeType, context.ActingLaneIndex, context.ActingLaneIndexType}};
}

void TestAndExecuteEffectList(const TriggerGameState& gameState, const std::vector<Ptr<Effect>>& effectList,
                              const EffectRun& run) {
    // Leaving here also skips the counting at the end, so an empty group adds nothing to quests,
    // journals or match stats.
    if (effectList.empty())
        return;
    for (const Ptr<Effect>& effect : effectList) {
        // Asked before the first effect, too. The loop is left without returning, so the counting
        // below still takes place when the last blow has fallen.
        if (MatchResult::IsDecided(gameState))
            break;
        // Built anew for each effect, because the one before may have moved the acting card to
        // another lane or owner.
        EffectArguments arguments(gameState, run);
        bool holds = TestConditions(gameState,
                                    {effect->ExecuteValueRequirements, effect->ExecuteCardRequirements,
                                     effect->ExecutePlayerRequirements, effect->ExecuteLaneRequirements},
                                    run.TriggerArguments, arguments.Cards, arguments.Players, arguments.Lanes);
        if (holds)
            ExecuteEffect(gameState, *effect, run);
    }

    // Counts once per call and not per effect: a list of three effects adds 1, even if none of
    // their requirements held.
    auto countQuest = [&](QuestGoalType goal) {
        ActiveQuestUtilities::ExecuteCardQuestEvent(goal, gameState, run.ActingCard, run.EventTargetCard, 1);
    };
    if (run.TriggerType == EffectTriggerType::Slay)
        countQuest(QuestGoalType::SlayCount);
    if (run.TriggerType == EffectTriggerType::LastGaspTrigger)
        countQuest(QuestGoalType::LastGaspCount);
    // The journal entry and the stat belong to the acting card and its owner, so without such a
    // card nothing is counted.
    if (run.TriggerType == EffectTriggerType::Pilfer && run.ActingCard) {
        run.ActingCard->AddToJournal(CardJournal::Pilfered);
        countQuest(QuestGoalType::PilferCount);
        if (PlayerState* owner = gameState.FindOwner(run.ActingCard))
            owner->AddToMatchStat(PlayerMatchStatType::NumPilfers, 1);
    }
}

void ExecuteEffect(const TriggerGameState& gameState, const Effect& effect, const EffectRun& run) {
    EffectArguments arguments(gameState, run);
    // Set only now, because requirements are tested without the owner of the chosen target.
    arguments.Players.DecisionTargetPlayerState = gameState.FindOwner(run.DecisionTargetCard);
    // Card actions come before player actions, so the latter find the cards as the former left
    // them. Both share the arguments built above.
    ExecuteCardEffectActions(gameState, effect.CardActions, arguments.Players, arguments.Cards, run.TriggerArguments);
    ExecutePlayerEffectActions(gameState, effect.PlayerActions, arguments.Players, arguments.Cards,
                               run.TriggerArguments);
    // Done after each effect and not once per list, so that the requirements of the next effect
    // are tested with current auras.
    EnchantmentUtilities::RecalculateAuras(gameState, gameState.FindTurnPlayer());
}

void ExecuteCardEffectActions(const TriggerGameState& gameState, const std::vector<CardEffectAction>& actionList,
                              const PlayerConditionalArguments& playerArguments,
                              const CardConditionalArguments& cardArguments,
                              const TriggerConditionalArguments& triggerArguments) {
    // One object serves the whole list of actions. Targets, asset and default flag must therefore
    // be set again for each action, or it would run with those of the one before.
    CardActionArguments arguments{{gameState, cardArguments, playerArguments, triggerArguments}, {}, false};
    for (const CardEffectAction& action : actionList) {
        if (!action.Action)
            continue;
        CardList& targets = arguments.ValidTargetList;
        targets = CardConditionals::SelectFromMatch(action.Selectors, cardArguments, playerArguments, triggerArguments);
        // The substitute is made only if the selectors found nobody. It may fail to appear as
        // well, which is why the list is tested for emptiness again after sorting.
        if (targets.empty())
            targets = CreateFailureCard(action, arguments);
        SortList(targets, action.SelectorSort, arguments);
        if (targets.empty())
            continue;
        arguments.AssetHash = FindActionAsset(action.HashId, *action.Action, cardArguments.SelfCard);
        // Looks at the id written in the action, not at the resolved asset, which may differ from
        // -1 by now.
        arguments.UsingDefaultFx = action.HashId == -1;
        action.Action->Execute(arguments);
    }
}

void ExecutePlayerEffectActions(const TriggerGameState& gameState, const std::vector<PlayerEffectAction>& actionList,
                                const PlayerConditionalArguments& playerArguments,
                                const CardConditionalArguments& cardArguments,
                                const TriggerConditionalArguments& triggerArguments) {
    PlayerActionArguments arguments{{gameState, cardArguments, playerArguments, triggerArguments}, {}};
    for (const PlayerEffectAction& action : actionList) {
        if (!action.Action)
            continue;
        arguments.ValidTargetList = PlayerConditionals::SelectFromMatch(action.Selectors, arguments);
        // Unlike card actions, these have no substitute: without a matching player the action is
        // skipped.
        if (arguments.ValidTargetList.empty())
            continue;
        arguments.AssetHash = FindActionAsset(action.HashId, *action.Action, cardArguments.SelfCard);
        action.Action->Execute(arguments);
    }
}

// All four lists must hold, and the first failing test ends the search, so player requirements are
// not reached if a card requirement fails. An empty list holds, which means that an effect without
// requirements passes.
bool TestConditions(const TriggerGameState& gameState, const ConditionLists& requirements,
                    const TriggerConditionalArguments& triggerArguments, const CardConditionalArguments& cardArguments,
                    const PlayerConditionalArguments& playerArguments, const LaneConditionalArguments& laneArguments) {
    // Carries the match log and the acting card, whereas MatchResult tests its conditions with an
    // empty one. Of the four kinds, only player requirements receive it.
    PlayerConditionalLog log{gameState.Log, cardArguments.SelfCard};
    return std::ranges::all_of(requirements.TriggerRequirements,
                               [&](const auto& test) { return test->IsRequirementMet(triggerArguments); }) &&
           std::ranges::all_of(requirements.CardRequirements,
                               [&](const auto& test) {
                                   return test->IsRequirementMet(cardArguments, playerArguments, triggerArguments);
                               }) &&
           std::ranges::all_of(requirements.PlayerRequirements,
                               [&](const auto& test) {
                                   return test->IsRequirementMet(log, playerArguments, cardArguments, triggerArguments);
                               }) &&
           std::ranges::all_of(requirements.LaneRequirements, [&](const auto& test) {
               return test->IsRequirementMet(laneArguments, cardArguments, playerArguments);
           });
}

void ExecuteOnPlayCardEffects(const TriggerGameState& gameState, const TriggerContext& context,
                              const CcgRpc::Decision* firstDecision, const CcgRpc::Decision* secondDecision) {
    // The first decision is passed again in the run after a choice, so the chosen group works on
    // the same target as the main effects did.
    ServerCard* target = FindDecisionTarget(gameState, firstDecision);
    // A choice comes after a first run, which has told of the target.
    if (!secondDecision)
        AnnounceTarget(gameState, context.EffectOwner, target);
    RunCardText(gameState, context, firstDecision, secondDecision, target);
    // While a choice is still to come, the card's arrival isn't complete.
    bool isComplete = context.TriggeredEffect->CustomUiType == CustomCardUiType::None || secondDecision;
    // For a text with a custom choice, the first call has no second decision and skips this, and
    // the call with the choice makes it up. A declined choice gets here, too, because RunCardText
    // merely returns early.
    if (isComplete && context.EffectOwner)
        TriggerWhenCardEntersBoard(gameState, *context.EffectOwner);
}

// In contrast to playing a card, using one neither announces the target nor reports an arrival on
// the board.
void ExecuteOnActivateCardEffects(const TriggerGameState& gameState, const TriggerContext& context,
                                  const CcgRpc::Decision* firstDecision, const CcgRpc::Decision* secondDecision) {
    RunCardText(gameState, context, firstDecision, secondDecision, FindDecisionTarget(gameState, firstDecision));
}

void TestAndExecuteTriggeredEffectFromQueue(const TriggerGameState& gameState, const TriggerContext& context,
                                            const CcgRpc::Decision* playerDecision) {
    const TriggeredEffect& effect = *context.TriggeredEffect;
    const TriggerEvent& event = context.TriggerEvent;
    // The running effects form a chain through the call stack, each pointing to the one that was
    // running before. Only the copied state below refers to this entry, so the caller's state
    // never points to a local that is gone.
    RunningEffect running{&effect, context.EffectOwner, context.AnswersItsLike, gameState.TriggeredEffectStack};
    TriggerGameState nested = gameState;
    nested.TriggeredEffectStack = &running;
    // Needs its name: an unnamed temporary would end on this line instead of lasting until the
    // function returns.
    EffectDepth depth(*gameState.CardCatalog, context.EffectOwner, event.Type);

    EffectRun run = EffectRun::Answering(context);
    const EffectGroup* group = &effect.EffectGroup;
    // The flag tells the second run from the first. In the second, the decision picks a group; in
    // the first, it names a target card or, failing that, a lane.
    if (context.DidMainEffectsRun) {
        bool hasChosen = playerDecision && playerDecision->type() == CcgRpc::CUSTOM_CHOICE;
        // A missing decision, one of another type and a declined choice all give null, and then
        // the group for after the choice does not run either.
        group = hasChosen ? FindChosenGroup(nested, context, *playerDecision) : nullptr;
        if (!group)
            return;
    } else if (playerDecision && playerDecision->target_card_net_uid() != CardNetUid::InvalidCardNetUid_) {
        run.DecisionTargetCard = FindDecisionTarget(nested, playerDecision);
        AnnounceTarget(nested, context.EffectOwner, run.DecisionTargetCard);
    } else if (playerDecision) {
        run.BoardLaneTarget = playerDecision->lane_target();
    }

    // Read only after the group was found, since that step may have reduced the offered cards to
    // the one chosen.
    run.PostCustomTargetCard = GetCustomEventTarget(nested);
    TestAndExecuteEffectList(nested, group->Effects, run);
    if (context.DidMainEffectsRun)
        TestAndExecuteEffectList(nested, effect.PostCustomUiEffectGroup.Effects, run);
}

// Choosing from a deck or a cemetery may be declined even if the effect is not marked as optional.
bool MayDeclineCustomChoice(const TriggeredEffect& effect) {
    return effect.OptionalCustomUiType || effect.CustomUiType == CustomCardUiType::TargetDeck ||
           effect.CustomUiType == CustomCardUiType::TargetCemetery ||
           effect.CustomUiType == CustomCardUiType::TargetOpponentCemetery;
}

// Returns the index of a group, or -1 for no choice. With a single group it also removes the cards
// that were not chosen from gameState.CustomUiCards.
int32_t DeterminePlayerCustomUIChoice(const TriggerGameState& gameState, const TriggerContext& context,
                                      const CcgRpc::Decision& playerDecision) {
    const TriggeredEffect& effect = *context.TriggeredEffect;
    std::vector<CustomDisplayCard>* cards = gameState.CustomUiCards;
    auto cardCount = cards ? static_cast<int32_t>(cards->size()) : 0;
    auto groupCount = static_cast<int32_t>(effect.CustomUiEffectGroups.size());
    if (groupCount == 0)
        return -1;

    int32_t choice = playerDecision.custom_choice();
    // NO_COMMAND counts as declining whatever number comes with it. Where declining is not
    // allowed, the first offer is taken, so the effect still goes on.
    if (choice < 0 || playerDecision.type() == CcgRpc::NO_COMMAND) {
        if (MayDeclineCustomChoice(effect))
            return -1;
        Log::Error("Negative player choice index from player");
        choice = 0;
    }
    // The number may count cards or groups, so the larger count is the limit. With 5 cards and 2
    // groups, 4 is accepted and 5 becomes 0.
    if (choice >= std::max(cardCount, groupCount)) {
        Log::Error("Invalid player choice index from player");
        choice = 0;
    }
    // All offers lead to the same effects, which then look at the card that is left.
    if (groupCount == 1) {
        // Choosing 2 among three cards leaves the third one in the list. Without cards the count
        // is 0, so the test fails and the null list is not touched.
        if (choice < cardCount)
            *cards = {(*cards)[static_cast<size_t>(choice)]};
        return 0;
    }
    // No card stands for this number, so it is the group index itself. It is below groupCount,
    // because the limit above was the larger of both counts.
    if (choice >= cardCount)
        return choice;
    // Cards need not be shown in the order of the groups, so the card names its group: if the
    // first card shown has CardOrder 2, choice 0 leads to group 2.
    int32_t group = (*cards)[static_cast<size_t>(choice)].CardOrder;
    if (group >= 0 && group < groupCount)
        return group;
    Log::Error("Invalid card order on custom card choice");
    return 0;
}

ServerCard* GetCustomEventTarget(const TriggerGameState& gameState) {
    // Several cards mean that the choice is still open or was among groups, so there is no single
    // target to name.
    if (!gameState.CustomUiCards || gameState.CustomUiCards->size() != 1)
        return nullptr;
    const CustomDisplayCard& card = gameState.CustomUiCards->front();
    if (!card.HistoryCard)
        return nullptr;
    const CcgRpc::CardPosition& position = card.HistoryCard->current_position();
    // Cards of a deck are offered under other uids, so that they stay secret.
    if (position.game_zone_type() == static_cast<int32_t>(GameZoneType::Deck)) {
        CardList deck =
            gameState.CardCatalog->GatherCardsInZone(PlayerUniqueId(position.owning_player_uid()), GameZoneName::Deck);
        // For deck cards CardOrder is the position in the deck, not a group, so the deck must keep
        // its order between offer and choice. Position 4 in a deck of 4 cards gives null.
        bool isThere = card.CardOrder >= 0 && card.CardOrder < std::ssize(deck);
        return isThere ? deck[static_cast<size_t>(card.CardOrder)] : nullptr;
    }
    // Outside the deck the offered uid is the card's own, so the catalog can look it up directly.
    return gameState.CardCatalog->FindDynamicCard(CardNetUid(card.HistoryCard->card_net_uid()));
}

}  // namespace ServerEffectUtilities
