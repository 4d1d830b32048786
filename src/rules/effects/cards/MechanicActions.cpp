/*
 * Carries out the rally and exalt mechanics and the effects of a few single cards. Each Execute
 * takes what it needs from the arguments and changes the match through the card catalog, the
 * random generator or the static helpers of other actions. Those that need the acting card do
 * nothing without it. Rally finishes its buffs before it raises its events, so whatever reacts to
 * them finds the attack and health already raised.
 */
#include "rules/effects/cards/MechanicActions.h"

#include <algorithm>

#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/cards/PresentationActions.h"
#include "rules/effects/cards/StatActions.h"
#include "rules/effects/cards/TriggerAndLinkActions.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/effects/players/MatchFlowActions.h"
#include "rules/effects/players/PlayerStateActions.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

using ServerEffectUtilities::TriggerEffectEvent;

namespace CardActions {

DESCRIBE(PrepareRally) {}
DESCRIBE(Rally, RallyHangerTitle, RallyHangerText);
DESCRIBE(PayExaltCost, UseRing);
DESCRIBE(ManyKinChampionChoose, HangerDisplayTitle);
DESCRIBE(BrumondPickValue, RareAttribute);
DESCRIBE(PellwynOrthesaResolve, TriggeredEffect);
DESCRIBE(KestrithSpymasterSummon) {}

// ---- Rally ----

void PrepareRally::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    if (!self)
        return;
    auto isCreature = [](const ServerCard& card) { return card.HasSubtype(CardSubtype::Creature); };
    // Counted once before the loop, so each event carries the same number of creatures, whatever
    // happens to the hand in between.
    const auto creatures = static_cast<int32_t>(
        gameState.CardCatalog->GatherCardsInZone(isCreature, self->OwnerNetId, GameZoneName::Hand).size());
    // Each target counts once, whoever it is.
    for (size_t i = 0; i < actionArguments.ValidTargetList.size(); i++)
        TriggerEffectEvent(gameState,
                           {EffectTriggerType::WhenCardPreparesRally, self, nullptr, gameState.Players, creatures});
}

void Rally::Execute(const CardActionArguments& actionArguments) const {
    using enum EnchantmentAttributeModificationType;
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const CardList& targets = actionArguments.ValidTargetList;
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    // The number of rounds is the card's own rally plus its bonus: rally 2 with a bonus of 1 gives
    // 3. Without an acting card it is 0, and the check below ends the action before any icon, buff
    // or event.
    const int32_t times = self ? self->QueryAttribute(AttributeType::Rally).Value +
                                     self->QueryAttribute(AttributeType::BonusRallyAmount).Value
                               : 0;
    if (times < 1)
        return;
    TriggerIconFx::StaticExecute(gameState.Log, self, UIGameMechanicTypes::Rally);

    // One enchantment of +1 attack and +1 health serves all rounds and all targets. Higher rally
    // values repeat it instead of raising its numbers, so 3 rounds apply +1/+1 three times.
    auto strength = Make<Enchantment>();
    strength->DisplayTitle = RallyHangerTitle;
    strength->DisplayText = RallyHangerText;
    strength->AttributeModifications = {{Add, AttributeType::Attack, 1}, {Add, AttributeType::MaxHealth, 1}};
    const bool isAnyRevealed = std::ranges::any_of(targets, &ServerCard::IsRevealed);
    Buff::Display display{
        .ActingPlayerState = actionArguments.PlayerArguments.InciterPlayerState,
        .AssetHash = actionArguments.AssetHash,
        .OnlyFxForVisualZones = actionArguments.UsingDefaultFx,
        .SanitizeRule = isAnyRevealed ? SanitizeRule::ShowHiddenInfoToAll : SanitizeRule::RemoveOpponent};
    for (int32_t i = 1; i <= times; i++) {
        // All are shown at once, with the last.
        display.SkipLogging = i < times;
        // With 3 rounds, rounds 1 and 2 skip logging and round 3 logs. The flag has to be set anew
        // in each round because the same display object is reused.
        Buff::StaticExecute(gameState, self, targets, strength, Buff::EnchantmentType::Normal, display);
    }

    // Runs after all rounds and once for each target, not once for each round. A card with rally 3
    // and two targets therefore raises two events and adds 2 to the quest count.
    for (ServerCard* target : targets) {
        TriggerEffectEvent(gameState, {EffectTriggerType::WhenCardRallies, self, target, gameState.Players});
        ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::RallyCount, gameState, self, target, 1);
    }
}

// ---- Exalt ----

void PayExaltCost::Execute(const CardActionArguments& actionArguments) const {
    // The ring is used by the owner of each target, while the mana comes from the acting player.
    // The ring is tried first, so a target whose ring use fails costs no mana; targets handled
    // before it stay paid.
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    PlayerState* payer = actionArguments.PlayerArguments.SelfPlayerState;
    for (const ServerCard* target : actionArguments.ValidTargetList) {
        PlayerState* owner = gameState.FindOwner(target);
        // Without a ring the targets that follow are not paid for either.
        if (UseRing && !(owner && PlayerActions::UseRing::StaticExecute(gameState, *owner)))
            return;
        // The cost is negated because ModifyMana takes a change: an exalt cost of 3 passes -3.
        // Without a payer the ring part still runs.
        if (payer)
            PlayerActions::ModifyMana::StaticExecute(gameState, *payer,
                                                     -target->QueryAttribute(AttributeType::ExaltCost).Value);
    }
}

// ---- Single cards ----

void ManyKinChampionChoose::Execute(const CardActionArguments& actionArguments) const {
    using enum RareAttributeType;
    // The number of slots caps how many subtypes are kept. A target with six creature subtypes
    // fills all four slots and its last two are dropped; one with two subtypes fills just the
    // first two.
    constexpr RareAttributeType Slots[] = {ManyKinChampion1, ManyKinChampion2, ManyKinChampion3, ManyKinChampion4};
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    if (!self)
        return;
    for (const ServerCard* target : actionArguments.ValidTargetList) {
        const std::vector<CardSubtype> subtypes = target->GatherCreatureSubtypes();
        for (size_t i = 0; i < std::min(subtypes.size(), std::size(Slots)); i++) {
            // The subtype is stored as its number, since rare attributes hold integers. The hanger
            // below shows the same choice to players and is set to go when the card is discarded
            // or leaves the board.
            self->SetRareAttribute(Slots[i], static_cast<int32_t>(subtypes[i]));
            self->AddHanger(
                {.HangerText = {HangerDisplayTitle.RawKey, SubtypeUtils::GetSubtypeLocalizationKey(subtypes[i])},
                 .RemoveOnDiscard = true,
                 .RemoveOnLeavingBoard = true,
                 .SourceCardReference = {self->CardId}});
        }
    }
    // The attributes and hangers are already set, so without a log only the record is left out.
    if (!gameState.Log)
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_MANY_KIN_CHAMPION_CHOOSE, actionArguments.AssetHash);
    AddFullCard(*item, *self, *gameState.CardCatalog);
    gameState.Log->AddInstant(std::move(item));
}

void BrumondPickValue::Execute(const CardActionArguments& actionArguments) const {
    constexpr int32_t HighestValue = 12;
    constexpr int32_t MostDraws = 12;
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    for (ServerCard* target : actionArguments.ValidTargetList) {
        // The upper limit comes from the avatar of the target's owner, not of the acting player,
        // so targets on both sides can have different ranges.
        const ServerCard* avatar = gameState.CardCatalog->FindAvatar(target->OwnerNetId);
        const CardAttributeQueryResult maxMana =
            avatar ? avatar->QueryAttribute(AttributeType::MaxMana) : CardAttributeQueryResult();
        // An owner without max mana leaves the counter as it was.
        if (!maxMana.HasAttribute)
            continue;
        const int32_t current = target->QueryAttribute(RareAttribute).Value;
        // Starting from the current value makes the loop draw at least once, and it goes on while
        // the result is no change. With max mana 5 the range is 0 to 5, with 15 it is 0 to 12. The
        // limit on draws ends the loop when no other value comes up, as with max mana 0 and a
        // counter at 0; the old value then stays.
        int32_t drawn = current;
        for (int32_t i = 0; i < MostDraws && drawn == current; i++)
            drawn = gameState.RandomGenerator->GenerateInRange(0, std::min(HighestValue, maxMana.Value));
        target->SetRareAttribute(RareAttribute, drawn);
    }
    HistoryLoggingUtilities::LogFullCardRefresh(gameState, actionArguments.ValidTargetList, ClientLog::Ignores);
}

void PellwynOrthesaResolve::Execute(const CardActionArguments& actionArguments) const {
    // The field is created with an effect of its own in its declaration, so there is an object to
    // queue even when nothing was configured.
    AddTriggerToPendingQueue::StaticExecute(*TriggeredEffect, actionArguments);
}

void KestrithSpymasterSummon::Execute(const CardActionArguments& actionArguments) const {
    // Stands in for all creatures of that cost or more, because no other is so dear.
    constexpr int32_t StandInId = -1859921962;
    constexpr int32_t LeastCostOfStandIn = 13;
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    RandomIntegerGenerator& generator = *gameState.RandomGenerator;
    const CardConditionalArguments& cards = actionArguments.CardArguments;
    ServerCard* self = cards.SelfCard;
    // A missing acting card and a missing avatar end in the same null, so one check covers both.
    const ServerCard* avatar = self ? gameState.CardCatalog->FindAvatar(self->OwnerNetId) : nullptr;
    if (!avatar)
        return;
    const InsertPosition ownLane{.Type = InsertPosition::LaneChoiceType::Relative, .UseOtherLaneIfFull = true};
    const GameZone::Position position =
        ownLane.EvaluateValue(cards, self->OwnerNetId, GameZoneName::CreatureBoard, generator);
    // A default position means that neither lane has room. Leaving here keeps the random generator
    // from being used for a cost that could not be spent.
    if (position == GameZone::Position())
        return;

    // With max mana 10, each cost from 2 to 10 has a chance of one in ten, while 0 and 1 split the
    // remaining tenth and get one in twenty each.
    int32_t cost = generator.GenerateInRange(1, avatar->QueryAttribute(AttributeType::MaxMana).Value);
    // Creatures that cost nothing share the chance of those that cost 1.
    if (cost == 1)
        cost = generator.GenerateInRange(0, 1);
    if (cost < LeastCostOfStandIn) {
        PlayerActions::SummonOfCost(actionArguments, cost, CardSubtype::Creature, position, self);
        return;
    }
    // The drawn cost also becomes attack and health, so a draw of 14 makes a 14/14 creature that
    // costs 14.
    if (Ptr<Card> creature = GameManager::Instance().GetCard(StandInId))
        PlayerActions::CreateCardFromTemplate::StaticExecute(gameState, self->OwnerNetId, cards,
                                                             {.TokenCard = creature.Get(),
                                                              .InsertPosition = ownLane,
                                                              .ManaCost = cost,
                                                              .Attack = cost,
                                                              .Health = cost,
                                                              .AssetHash = actionArguments.AssetHash,
                                                              .CreateAtCard = self});
}

}  // namespace CardActions
