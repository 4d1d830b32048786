// What a player has decided, and the offers that interrupt a turn: to play a drawn card at once, or an action again.

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "match/protocol/CardCommand.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/effects/Selectors.h"
#include "rules/effects/cards/MoveActions.h"
#include "rules/effects/players/DrawActions.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/host/AttacksAndAbilities.h"
#include "rules/host/Plays.h"
#include "rules/host/Simulation.h"
#include "rules/triggers/ServerEffectUtilities.h"

using ServerEffectUtilities::TriggerEffectEvent;
using enum EffectTriggerType;

// ---- Decisions ----

DecisionStatus Simulation::ProcessDecision(TurnState& turnState, const CcgRpc::Decision& decision) {
    // The step bundles the game state, the deciding player, the turn state and the card texts, so
    // that the handlers can work without access to the simulation itself.
    const PlayerStep step{MakeTriggerGameState(), *CurrentPlayer, turnState, _cardTexts};
    switch (decision.type()) {
        case CcgRpc::PLAY:
            // Handed over as a callback, because opening the betray question pushes a state onto
            // the turn stack, which belongs to the simulation.
            return Plays::ProcessPlayCard(step, decision, [this](const ServerCard& action) { OfferBetray(action); });
        case CcgRpc::ATTACK:
            return AttacksAndAbilities::ProcessAttack(step, decision);
        case CcgRpc::ACTIVATE:
            return AttacksAndAbilities::ProcessActivate(step, decision);
        case CcgRpc::USE_RING:
            return AttacksAndAbilities::ProcessRing(step);
        case CcgRpc::TO_HAND:
            return Plays::ProcessToHand(step, decision);
        case CcgRpc::BETRAY:
            return Plays::ProcessBetray(step, decision);
        case CcgRpc::NO_COMMAND:
            // The same empty answer has two meanings: during an interrupt it refuses the offered
            // card, in other phases it ends the phase.
            return turnState.Phase == TurnPhase::Interrupt ? Plays::DeclineOffer(step) : DecisionStatus::EndPhase;
        default:
            Log::Error(Format("{0} sent a decision that nothing asked for: {1}", CurrentPlayer->Name,
                              CcgRpc::DecisionType_Name(decision.type())));
            return DecisionStatus::Error;
    }
}

// ---- Cards on offer: prophecies, and actions that may be played again ----

void Simulation::StartCardInterrupt(CardInterruptContext context) {
    // A player id that matches nobody leaves the turn stack as it is, so no interrupt opens.
    const auto player = std::ranges::find(Players, context.PlayerId, &PlayerState::NetId);
    if (player == Players.end())
        return;
    TurnState interrupt;
    // The index is the distance from the start of the list: the second player gets 1.
    interrupt.ActivePlayerIndex = static_cast<int32_t>(player - Players.begin());
    interrupt.Phase = TurnPhase::Interrupt;
    interrupt.Question = TurnQuestion::Prophecy;
    // The sequence is made here, not by a decision, so ProcessCardInterrupt finds it at its first
    // stage with the context inside.
    interrupt.CurrentSequence = std::make_unique<SequenceData>();
    interrupt.CurrentSequence->Type = SequenceType::CardInterrupt;
    interrupt.CurrentSequence->CardInterruptContext = std::move(context);
    PushTurnState(std::move(interrupt));
}

// Picks the card that the interrupt is about. Null is a regular result, and ProcessCardInterrupt
// answers it with an ordinary draw.
static ServerCard* FindInterruptCard(const TriggerGameState& gameState, const CardInterruptContext& context) {
    if (context.PlaySpecificCard)
        return context.SpecificCard;
    CardList cards = gameState.CardCatalog->GatherCardsInZone(context.PlayerId, GameZoneName::Deck);
    // Selectors replace the deck as the source: they run over the catalog's whole card list. The
    // sort then matters, because only the first card is taken.
    if (!context.Selectors.empty()) {
        cards = CardConditionals::EvaluateSelectorsOnServerCardList(
            context.Selectors, gameState.CardCatalog->GatherCardList(), context.CardArguments, context.PlayerArguments,
            context.TriggerArguments);
        SortList(cards, context.SelectorSort, context.CardArguments, context.PlayerArguments, context.TriggerArguments,
                 *gameState.RandomGenerator);
    }
    return cards.empty() ? nullptr : cards.front();
}

// A specific or selected card need not come from the player's deck, so the owner, the zone and a
// pending death are checked here. Mana and the prophecy attribute count only if the context asks
// for them.
static bool MayPlayAtOnce(const TriggerGameState& gameState, const ServerCard& card,
                          const CardInterruptContext& context) {
    return card.IsInDynamicZone && card.OwnerNetId == context.PlayerId && !card.IsDying() &&
           (context.IgnoreManaCostRestrictions ||
            !CardCommandUtilities::HasManaCostRestriction(card, context.PlayerId, *gameState.CardCatalog)) &&
           (!context.RequireProphecyToPlay || card.Has(AttributeType::Prophecy));
}

// Does its work in the first stage and reports Processing; at a later stage there is nothing left,
// and it reports Complete.
Simulation::SequenceStatus Simulation::ProcessCardInterrupt(TurnState& turnState) {
    SequenceData& sequence = *turnState.CurrentSequence;
    if (!sequence.IsAtFirstStage())
        return SequenceStatus::Complete;
    const CardInterruptContext& context = sequence.CardInterruptContext;
    const TriggerGameState gameState = MakeTriggerGameState();
    PlayerState& player = *CurrentPlayer;
    ServerCard* card = FindInterruptCard(gameState, context);
    // Three ways out. A playable card is offered. A specific card that may not be played goes to
    // the hand. In the remaining cases the player draws one card, even if selectors had found
    // another one that may not be played.
    if (card && MayPlayAtOnce(gameState, *card, context)) {
        OfferProphecy(*card, context);
    } else if (card && context.PlaySpecificCard) {
        CardActions::ReturnToHand::StaticExecute(gameState, card, *card, player, {.AssetHash = context.AssetHash});
    } else {
        PlayerActions::DrawCards::StaticExecute(
            gameState, player, 1,
            {.OperationType = ServerCardCatalog::MoveOperationType::DefaultDraw, .AssetHash = context.AssetHash});
    }
    return SequenceStatus::Processing;
}

void Simulation::OfferProphecy(ServerCard& card, const CardInterruptContext& context) {
    const TriggerGameState gameState = MakeTriggerGameState();
    // The move comes first: if it fails, neither the history nor the effects hear of an offer.
    if (!CardCatalog->MoveCard(gameState, card, {card.OwnerNetId, GameZoneType::Prophecy}))
        return;
    // Turn control is announced before the item that shows the card.
    AnnounceTurnControl();
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_MOVE_CARDS, context.AssetHash);
    item->set_use_prophecy_banner(context.RequireProphecyToPlay);
    AddFullCard(*item, card, *CardCatalog);
    HistoryLoggingUtilities::AddWithDeckCounts(gameState, std::move(item));
    // Prophecies that come from other sources than a broken rune must not set off this trigger.
    if (context.FromRuneBreak)
        TriggerEffectEvent(gameState, {WhenProphecyDrawnOffRuneBreak, &card, &card, Players});
}

// To be called when nothing else is left to do while somebody interrupts the turn.
void Simulation::ContinueInterrupt(TurnState& state) {
    // Ends in one of three ways: an offer to the player, a refusal made on the player's behalf, or
    // the end of the interrupt.
    const bool isProphecy = state.Question == TurnQuestion::Prophecy;
    const CardList offered = CardCatalog->GatherCardsInZone(CurrentPlayer->NetId,
                                                            isProphecy ? GameZoneName::Prophecy : GameZoneName::Betray);
    // Just the first card is put on offer. Others in the zone get their turn when this method runs
    // again.
    if (!offered.empty()) {
        CcgRpc::CardCommandItem item =
            CardCatalog->GenerateProphecyCardCommandItem(*CurrentPlayer, Players, *offered.front(), isProphecy);
        // These flags stand for any way to play the card, by people, too.
        if (CardCommandStateUtilities::LogicalAnd(&item.command_list().valid_commands(0), CardCommand::AiMainPhasePlay))
            return OfferCommands(state, std::move(item));
        // The card can't be played, so the player isn't asked. The refusal is selected like a
        // player's own decision and reaches the NO_COMMAND case of ProcessDecision.
        auto decline = std::make_shared<CcgRpc::Decision>();
        decline->set_type(CcgRpc::NO_COMMAND);
        return SelectDecision(state, std::move(decline));
    }
    if (state.BetrayedCard) {
        // The flag is up only while the command list is generated. It has to be down again before
        // the offer goes out.
        state.BetrayedCard->IsPreparingBetray = true;
        CcgRpc::CardCommandItem item =
            CardCatalog->GenerateBetrayCardCommandItem(*CurrentPlayer, Players, *state.BetrayedCard);
        state.BetrayedCard->IsPreparingBetray = false;
        if (item.command_list().valid_commands_size() > 0)
            return OfferCommands(state, std::move(item));
    }
    // Nothing is on offer any more. Enchantments that last until the end of the prophecy go before
    // the turn beneath resumes.
    for (ServerCard* card : CardCatalog->GatherInPlayCardList())
        card->CullExpiredEnchantments(CullEnchantmentReason::EndOfProphecy, MakeTriggerGameState());
    PopTurnState();
}

// The action itself leaves the match. What may be played again is the copy that it left in the discard pile.
void Simulation::OfferBetray(const ServerCard& action) {
    // The link between the two cards is the instance id: the copy remembers the action's id as its
    // previous one.
    auto isCopy = [&](const ServerCard& card) { return card.PreviousInstanceId == action.InstanceId; };
    ServerCard* copy = CardCatalog->GetFirstMatchingCard(isCopy, action.OwnerNetId, GameZoneName::Cemetery);
    if (!copy)
        return;
    TurnState choice;
    // The choice stays with whoever was active when the action was played, which may be a player
    // who is interrupting the other's turn.
    choice.ActivePlayerIndex = GetTopTurnState()->ActivePlayerIndex;
    choice.Phase = TurnPhase::Interrupt;
    choice.Question = TurnQuestion::Betray;
    choice.BetrayedCard = copy;
    PushTurnState(std::move(choice));
}
