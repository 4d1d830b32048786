// Cards that players put into play: from the hand, as a prophecy, or for a second time.

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "match/protocol/CardCommand.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/commands/PlayCardHandler.h"
#include "rules/effects/DiscardUtilities.h"
#include "rules/effects/Selectors.h"
#include "rules/effects/cards/HealthAndRemovalActions.h"
#include "rules/effects/cards/ItemActions.h"
#include "rules/effects/cards/MoveActions.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/effects/players/DrawActions.h"
#include "rules/effects/players/PlayerStateActions.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/host/Simulation.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/EnchantmentUtilities.h"
#include "rules/triggers/ServerEffectUtilities.h"

using ServerEffectUtilities::TriggerDirectEffectEvent;
using ServerEffectUtilities::TriggerEffectEvent;
using enum EffectTriggerType;

// Asks where the card belongs once it is on the board, not where it is now. That makes it usable
// for a card still in the hand.
static bool IsOneOf(const ServerCard& card, GameZoneName zone) {
    return card.FindGameZoneName(GameZoneType::Board) == zone;
}

// Quest progress for one card, which is passed both as the source of the event and as its subject.
static void Count(const TriggerGameState& gameState, QuestGoalType goal, ServerCard& card) {
    ActiveQuestUtilities::ExecuteCardQuestEvent(goal, gameState, &card, &card, 1);
}

// ---- Decisions ----

Simulation::DecisionStatus Simulation::ProcessDecision(TurnState& turnState, const CcgRpc::Decision& decision) {
    // The handlers work in stages kept in the sequence of the turn state. Processing means that
    // more is to come, so a handler must expect the same decision again and look at the stage
    // before it acts.
    switch (decision.type()) {
        case CcgRpc::PLAY:
            return ProcessPlayCard(turnState, decision);
        case CcgRpc::ATTACK:
            return ProcessAttack(turnState, decision);
        case CcgRpc::ACTIVATE:
            return ProcessActivate(turnState, decision);
        case CcgRpc::USE_RING:
            return ProcessRing(turnState);
        case CcgRpc::TO_HAND:
            return ProcessToHand(turnState, decision);
        case CcgRpc::BETRAY:
            return ProcessBetray(turnState, decision);
        case CcgRpc::NO_COMMAND:
            // Outside an interrupt the player has no offer to refuse, so the same command ends the
            // phase.
            return turnState.Phase == TurnPhase::Interrupt ? DeclineOffer(turnState) : DecisionStatus::EndPhase;
        default:
            Log::Error(Format("{0} sent a decision that nothing asked for: {1}", CurrentPlayer->Name,
                              CcgRpc::DecisionType_Name(decision.type())));
            return DecisionStatus::Error;
    }
}

// ---- Playing a card ----

Simulation::DecisionStatus Simulation::ProcessPlayCard(TurnState& turnState, const CcgRpc::Decision& decision) {
    // The stages run in this order: checks and payment, arrival on the board with its effects,
    // then exalt and the discard of a spent action, and last the offer to play an action again.
    // Returning Processing between them leaves room for effects to resolve, so each stage has to
    // look again at where the card is.
    enum class Stage { Pay, Arrive, Finish, OfferBetray };
    SequenceData& sequence = *turnState.CurrentSequence;
    // The decision names the card by id, which counts in the first stage only. Later stages use
    // the card stored by BeginPlay, wherever it has gone since.
    ServerCard* card = sequence.IsAtFirstStage()
                           ? CardCatalog->FindDynamicCard(CardNetUid(decision.actor_card_net_uid()))
                           : sequence.PlayedCard;
    switch (sequence.StageAs<Stage>()) {
        case Stage::Pay:
            if (!card) {
                Log::Error(Format("{0} wants to play a card that isn't there", CurrentPlayer->Name));
                return DecisionStatus::Error;
            }
            return BeginPlay(sequence, *card, decision);
        case Stage::Arrive:
            // The mark covers the time in which effects answer a sacrifice while the card has its
            // place but hasn't been announced. That time is over now.
            sequence.Newcomer = nullptr;
            // The card may have its place already, or may have gone with what was given up for that place.
            if (card->CurrentGameZoneType == sequence.PlayedFrom || card->CurrentGameZoneType == GameZoneType::Board)
                PutIntoPlay(*card, sequence);
            return DecisionStatus::Processing;
        case Stage::Finish:
            // If something was done, its effects come first, and the betray offer waits for the
            // next stage.
            if (FinishPlay(*card))
                return DecisionStatus::Processing;
            // The next case runs within this same call, so the counter is moved from 2 to 3 by
            // hand. Otherwise it would still stand at Finish when the offer returns Processing.
            sequence.Stage++;
            [[fallthrough]];
        case Stage::OfferBetray:
            // An action that came from the betray zone is already the second play. Without this
            // check it could be offered again and again.
            if (sequence.PlayedFrom != GameZoneType::Betray && card->Has(AttributeType::Betray)) {
                OfferBetray(*card);
                return DecisionStatus::Processing;
            }
            [[fallthrough]];
        default:
            return DecisionStatus::Complete;
    }
}

// The client names the lane, the place in it, or neither.
static std::shared_ptr<CcgRpc::Decision> CompletePlay(const CcgRpc::Decision& decision, const ServerCard& card) {
    // Works on a copy, so that the decision that came from the client stays as it was sent.
    auto complete = std::make_shared<CcgRpc::Decision>(decision);
    const CcgRpc::BoardLaneTarget target = decision.lane_target();
    // A named lane wins over the indexes. An item with Mobilize takes the index of that lane,
    // because its recruit will stand there; a support without Mobilize gets lane 0. Both get
    // position -1, which ShowAndMove reads as no wish for a certain place.
    if (target != CcgRpc::NONE) {
        // An action or support only aims at the lane: its own zone has no second one.
        const bool entersLane = IsOneOf(card, GameZoneName::CreatureBoard) || card.Has(AttributeType::Mobilize);
        complete->set_lane_index(entersLane ? CardCommandUtilities::FindLaneIndex(target) : 0);
        complete->set_position_index(-1);
    } else if (!IsOneOf(card, GameZoneName::CreatureBoard)) {
        complete->set_lane_index(0);
        complete->set_position_index(-1);
    }
    return complete;
}

// Checks everything before it changes anything: a refused play leaves no event, no payment and no
// mark on the sequence. After the checks it records the play, opens its event, takes the mana and
// carries out a sacrifice.
Simulation::DecisionStatus Simulation::BeginPlay(SequenceData& sequence, ServerCard& card,
                                                 const CcgRpc::Decision& decision) {
    const std::shared_ptr<const CcgRpc::Decision> play = CompletePlay(decision, card);
    // An id that belongs to no dynamic card gives null, which stands for a missing target, bearer
    // or sacrifice from here on.
    auto find = [&](int32_t uid) { return CardCatalog->FindDynamicCard(CardNetUid(uid)); };
    ServerCard* target = find(play->target_card_net_uid());
    ServerCard* bearer = find(play->equip_card_net_uid());
    ServerCard* sacrifice = play->discard_card_net_uids_size() > 0 ? find(play->discard_card_net_uids(0)) : nullptr;
    if (!PlayCardHandler::PlayCardIsValid(*this, *CurrentPlayer, card, {target, bearer, sacrifice}, *play) ||
        !HasRoomFor(card, play->lane_index(), sacrifice))
        return DecisionStatus::Error;

    // Noted before the card moves. Afterwards its zone would read Board, and the later stages
    // couldn't tell a prophecy or a second play from a card out of the hand.
    sequence.PlayerDecision = play;
    sequence.PlayedCard = &card;
    sequence.PlayedFrom = card.CurrentGameZoneType;
    sequence.PlayedCost = card.QueryAttribute(AttributeType::ManaCost).Value;
    sequence.EventStarted = true;
    HistoryLog.StartEvent({.Type = CcgRpc::EVENT_PLAY_CARD,
                           .ActingPlayer = CurrentPlayer->NetId,
                           .Actor = card.NetUid,
                           .Target = target ? target->NetUid : CardNetUid()});
    const TriggerGameState gameState = MakeTriggerGameState();
    // Only cards from the hand cost mana; prophecies and second plays are free. The cost stays in
    // the sequence all the same, and AnnouncePlay passes it on to effects.
    if (card.CurrentGameZoneType == GameZoneType::Hand && sequence.PlayedCost > 0)
        PayCastingCost(gameState, sequence.PlayedCost, card.OwnerNetId);
    if (sacrifice) {
        // The sacrifice has to leave first, since the card may need the place that it frees in a
        // full lane.
        CardActions::Destroy::StaticExecute(gameState, OneCard(sacrifice), nullptr, -1, true);
        // The card moves before effects answer the sacrifice: creatures that they make could take its place.
        if (ShowAndMove(card, *play, nullptr))
            sequence.Newcomer = &card;
        // One creature has gone and the card may have arrived, so the auras are worked out again
        // before effects read any values.
        EnchantmentUtilities::RecalculateAuras(gameState, gameState.FindTurnPlayer());
    }
    return DecisionStatus::Processing;
}

// The owner of the card pays. A cost of 3 is given as a change of -3, and an owner who isn't in
// the match pays nothing.
void Simulation::PayCastingCost(const TriggerGameState& triggerGameState, int32_t manaCost, PlayerUniqueId ownerNetId) {
    if (PlayerState* payer = triggerGameState.FindPlayer(ownerNetId))
        PlayerActions::ModifyMana::StaticExecute(triggerGameState, *payer, -manaCost);
}

// Only creatures and supports can find their zone full. With a sacrifice the question is skipped,
// because the place becomes free before the card moves.
bool Simulation::HasRoomFor(const ServerCard& card, int32_t laneIndex, const ServerCard* sacrifice) const {
    const GameZoneName zone = card.FindGameZoneName(GameZoneType::Board);
    if (sacrifice || (zone != GameZoneName::CreatureBoard && zone != GameZoneName::SupportBoard) ||
        !CardCatalog->IsLaneFull(zone, laneIndex, card.OwnerNetId))
        return true;
    Log::Error(Format("{0} wants to play {1} into lane {2}, which is full", CurrentPlayer->Name, card.GetCardName(),
                      laneIndex));
    return false;
}

// Brings the card to the board in one of three ways: with a recruit, by an ordinary move, or not
// at all if BeginPlay moved it already. Then it equips an item, records the play and sets off its
// effects.
void Simulation::PutIntoPlay(ServerCard& card, SequenceData& sequence) {
    const TriggerGameState gameState = MakeTriggerGameState();
    const CcgRpc::Decision& decision = *sequence.PlayerDecision;
    ServerCard* bearer = CardCatalog->FindDynamicCard(CardNetUid(decision.equip_card_net_uid()));
    // An item mobilizes only if it names a lane and no bearer. With a bearer it is equipped as
    // usual, even if it has the attribute.
    const bool isMobilizing = card.HasSubtype(CardSubtype::Item) && !bearer && decision.lane_target() != CcgRpc::NONE &&
                              card.Has(AttributeType::Mobilize);
    // A card that can't be moved to the board is discarded, and the return skips the statistics
    // and the effects of a play.
    if (isMobilizing)
        bearer = Mobilize(card, decision.lane_index());
    else if (card.CurrentGameZoneType != GameZoneType::Board && !ShowAndMove(card, decision, bearer))
        return DiscardUtilities::DiscardCards(gameState, OneCard(&card));
    // The bearer is either the creature that the player chose or the recruit that Mobilize just
    // made. Without one this step is skipped.
    if (bearer && card.HasSubtype(CardSubtype::Item))
        CardActions::Equip::StaticExecute(gameState, card, *bearer,
                                          card.FindOverrideOrDefaultAssetHash(CardFxAction::Equip));
    // The zone noted at the start is asked, because the card itself is on the board by now.
    RememberPlay(card, sequence.PlayedFrom == GameZoneType::Prophecy);
    // Its own summon counts on what auras give it.
    EnchantmentUtilities::RecalculateAuras(gameState, gameState.FindTurnPlayer());
    // Comes last: effects that answer the play should find the item equipped, the play recorded
    // and the auras up to date.
    AnnouncePlay(card, sequence.PlayedCost);
}

// What is neither an action, an item nor a support counts as a creature and gets the general
// effect.
static CardFxAction FindPlayFx(const ServerCard& card) {
    if (card.HasSubtype(CardSubtype::Spell))
        return CardFxAction::PlayCardAction;
    if (card.HasSubtype(CardSubtype::Item))
        return CardFxAction::PlayCardItem;
    return card.HasSubtype(CardSubtype::Support) ? CardFxAction::PlayCardSupport : CardFxAction::PlayCard;
}

// The clients see the card arrive before anything that its arrival sets off.
bool Simulation::ShowAndMove(ServerCard& card, const CcgRpc::Decision& decision, const ServerCard* bearer) {
    // The item enters the log before the move, so that whatever the move logs comes after it. The
    // log and this method share the item, which allows it to be filled in or taken back below.
    HistoryItemPtr item =
        NewHistoryItem(CcgRpc::ACTION_PLAY_TO_BOARD, &card, card.FindOverrideOrDefaultAssetHash(FindPlayFx(card)));
    if (bearer)
        item->set_equip_card_net_uid(bearer->NetUid.Id);
    HistoryLog.AddInstant(item);

    const GameZoneName zone = card.FindGameZoneName(GameZoneType::Board);
    // Without a wish from the player the card goes to the place that the catalog finds for the
    // bottom of the lane.
    GameZone::Position place =
        CardCatalog->FindInsertionPosition(card.OwnerNetId, zone, decision.lane_index(), CardInsertionType::Bottom);
    // The wish can move the card forward but not past the end: with 3 as the found index, a wish
    // for 1 gives 1 and a wish for 5 gives 3. A negative found index is left alone, so that the
    // wish can't turn it into a place.
    if (decision.position_index() >= 0 && place.CardIndex >= 0)
        place.CardIndex = std::min(place.CardIndex, decision.position_index());
    // The arrival was logged in advance, so a failed move has to take it out again, or the clients
    // would show a card that never came.
    if (!CardCatalog->MoveCard(MakeTriggerGameState(), card, {card.OwnerNetId, GameZoneType::Board}, place)) {
        HistoryLog.RemoveInstant(item);
        return false;
    }
    // Filled in after the move, so that the clients get the card as it is on the board.
    AddFullCard(*item, card, *CardCatalog);
    return true;
}

// An item that finds no creature brings its own.
ServerCard* Simulation::Mobilize(ServerCard& item, int32_t laneIndex) {
    // Makes the creature first and then moves the item to the board, where PutIntoPlay equips it.
    // Null means that there is nobody to bear the item.
    const TriggerGameState gameState = MakeTriggerGameState();
    const Card* recruit = FindRecruit(item);
    if (!recruit)
        return nullptr;
    // The token takes over the item's owner and premium look. It makes no log entry of its own,
    // since the item below shows it together with the card that brought it.
    CardList recruits = PlayerActions::CreateToken::StaticExecute(
        gameState, {.Creator = &item,
                    .TokenCard = recruit,
                    .IsPremium = item.Premium,
                    .InsertionPosition = CardCatalog->FindInsertionPosition(
                        item.OwnerNetId, GameZoneName::CreatureBoard, laneIndex, CardInsertionType::Bottom),
                    .NewOwnerNetId = item.OwnerNetId,
                    .GenerateLog = false});
    CardCatalog->MoveCard(gameState, item, {item.OwnerNetId, GameZoneType::Board});
    // The lane may have had no place for the recruit. The item has moved by then, but no
    // mobilizing is shown.
    if (recruits.empty())
        return nullptr;
    HistoryItemPtr shown =
        NewHistoryItem(CcgRpc::ACTION_MOBILIZE, item.FindOverrideOrDefaultAssetHash(CardFxAction::Mobilize));
    // The item is added first and its recruit second.
    AddFullCard(*shown, item, *CardCatalog);
    AddFullCard(*shown, *recruits.front(), *CardCatalog);
    HistoryLog.AddInstant(std::move(shown));
    return recruits.front();
}

// The card's own recruit has priority. Only if its id leads to no card is a creature drawn from
// those in the collection that meet the recruit conditions.
const Card* Simulation::FindRecruit(ServerCard& item) {
    const int32_t named = item.GetCard()->MobilizeRecruitId.GetSpecificCardId();
    if (Ptr<Card> recruit = GameManager::Instance().GetCard(named))
        return recruit.Get();
    const TriggerGameState gameState = MakeTriggerGameState();
    std::vector<const Card*> creatures = CollectionConditionals::EvaluateSelectorsOnCollection(
        _mobilizeRecruitConditions, {.CardCatalog = CardCatalog.get(), .SelfCard = &item},
        ServerEffectUtilities::MakePlayerArguments(gameState, &item), {});
    // The conditions alone don't guarantee creatures, and nothing else could stand in the lane and
    // bear the item.
    std::erase_if(creatures, [](const Card* card) { return !card->HasSubtype(CardSubtype::Creature); });
    // The draw uses the simulation's own generator, like other chance in the match. No candidates
    // means no recruit.
    return creatures.empty() ? nullptr : DrawOne(creatures, *RandomGenerator);
}

// Keeps the records of a play: the card's journal, quests and match statistics. It runs before
// AnnouncePlay, so effects that answer the play find them up to date.
void Simulation::RememberPlay(ServerCard& card, bool isProphecy) {
    const TriggerGameState gameState = MakeTriggerGameState();
    PlayerState& player = *CurrentPlayer;
    card.AddToJournal(CardJournal::Played);
    Count(gameState, QuestGoalType::PlayCount, card);
    // A prophecy is counted in addition to the ordinary play, not instead of it.
    if (isProphecy) {
        card.AddToJournal(CardJournal::PlayedAsProphecy);
        player.AddToMatchStat(PlayerMatchStatType::PropheciesUsed, 1);
        Count(gameState, QuestGoalType::ProphecySummonCount, card);
    }
    if (card.HasSubtype(CardSubtype::Spell))
        player.AddToMatchStat(PlayerMatchStatType::ActionsPlayed, 1);
    // Each card id enters the list once. Playing the same legendary card twice adds 2 to the play
    // count, but 1 each to the unique cards and the unique legendaries.
    if (std::ranges::find(player.PlayedCardTypes, card.CardId) == player.PlayedCardTypes.end()) {
        player.PlayedCardTypes.push_back(card.CardId);
        player.AddToMatchStat(PlayerMatchStatType::UniqueCardsPlayed, 1);
        if (card.GetCard()->Rarity == CardRarity::Legendary)
            player.AddToMatchStat(PlayerMatchStatType::UniqueLegendariesPlayed, 1);
    }
    player.LastCardPlayedId = card.CardId;
    AddBonusMilliseconds(BonusTimeForCardPlayMilliseconds);
}

// Sets off the effects of a play in a fixed order: the play itself, plot, summon, and finally the
// play ability or the entry to the board. The cost is passed in, because the mana cost may read
// differently by now.
void Simulation::AnnouncePlay(ServerCard& card, int32_t cost) {
    const TriggerGameState gameState = MakeTriggerGameState();
    PlayerState& player = *CurrentPlayer;
    TriggerEffectEvent(gameState, {WhenCardIsPlayed, &card, &card, Players, cost});
    // Read before this card is counted. The first card of a turn finds 0 and triggers PlotFailed;
    // the second finds 1 and triggers Plot.
    const bool isPlot = player.NumCardsPlayedThisTurn > 0;
    // The quest needs both: a plot that was met and an effect on the card that answered it. The
    // trigger is on the left, so it fires in either case.
    if (TriggerDirectEffectEvent(gameState, {isPlot ? Plot : PlotFailed, &card, Players}) && isPlot)
        Count(gameState, QuestGoalType::PlotCount, card);
    // Raised after the plot check and before the summon, so summon effects that look at the number
    // see this card included.
    player.NumCardsPlayedThisTurn++;
    TriggerDirectEffectEvent(gameState, {Summon, &card, Players});
    // A card with a play ability has that text queued, and the general trigger for entering the
    // board is left out.
    if (const PlayCardAbility* ability = CardCommandUtilities::FindPlayAbility(card, player))
        QueueCardText(_cardTexts.Of(*ability), card, ActionEffect);
    else
        ServerEffectUtilities::TriggerWhenCardEntersBoard(gameState, card);
}

// False when there was nothing left to do.
bool Simulation::FinishPlay(ServerCard& card) {
    // The card may have died or been moved by the effects of its own arrival. Then there is
    // nothing to exalt and nothing to discard.
    if (card.CurrentGameZoneType != GameZoneType::Board)
        return false;
    const bool isExalted = OfferExalt(card);
    if (!card.HasSubtype(CardSubtype::Spell))
        return isExalted;
    // Ends what OfferSecondPlay began. The flag is cleared before the discard, so the action
    // reaches the next zone without it.
    card.IsResolvingBetray = false;
    // An action doesn't stay on the board. The discard happens whether or not an exalt was
    // offered.
    DiscardUtilities::DiscardCards(MakeTriggerGameState(), OneCard(&card));
    return true;
}

// Content asks the player and takes the price.
bool Simulation::OfferExalt(ServerCard& card) {
    // With an exalt cost of 4, a player with 4 mana can pay alone, one with 3 needs the ring for
    // the last point, and one with 2 gets no offer. A cost of 0 or less means that the card has no
    // exalt.
    const int32_t cost = card.QueryAttribute(AttributeType::ExaltCost).Value;
    const int32_t mana = CurrentPlayer->QueryAttribute(AttributeType::Mana).Value;
    const bool needsRing = mana + 1 == cost;
    // The ring counts only if its requirements are met and it has uses left. It is asked about
    // just when exactly one mana is missing.
    if (cost <= 0 || (mana < cost && !needsRing) ||
        (needsRing && !(CardCommandUtilities::ManaRingRequirementsMet(*CurrentPlayer) &&
                        CurrentPlayer->QueryAttribute(AttributeType::RingUsesLeft).HasAttribute)))
        return false;
    // The trigger tells the content which way of paying applies, and its result tells FinishPlay
    // whether there is something to wait for.
    return TriggerDirectEffectEvent(MakeTriggerGameState(),
                                    {needsRing ? PrepareExaltWithRing : PrepareExalt, &card, Players});
}

// ---- Cards on offer: prophecies, and actions that may be played again ----

void Simulation::StartCardInterrupt(CardInterruptContext context) {
    // The interrupt may belong to either player, so the index is looked up from the context and
    // not taken from the current turn.
    const auto player = std::ranges::find(Players, context.PlayerId, &PlayerState::NetId);
    if (player == Players.end())
        return;
    TurnState interrupt;
    interrupt.ActivePlayerIndex = static_cast<int32_t>(player - Players.begin());
    interrupt.Phase = TurnPhase::Interrupt;
    interrupt.Question = TurnQuestion::Prophecy;
    // ProcessCardInterrupt reads its context from this sequence and relies on its being there.
    interrupt.CurrentSequence = std::make_unique<SequenceData>();
    interrupt.CurrentSequence->Type = SequenceType::CardInterrupt;
    interrupt.CurrentSequence->CardInterruptContext = std::move(context);
    PushTurnState(std::move(interrupt));
}

// The sources are tried in order: a card given by the context, cards that match its selectors, or
// else the top of the gathered deck.
static ServerCard* FindInterruptCard(const TriggerGameState& gameState, const CardInterruptContext& context) {
    if (context.PlaySpecificCard)
        return context.SpecificCard;
    CardList cards = gameState.CardCatalog->GatherCardsInZone(context.PlayerId, GameZoneName::Deck);
    // The cards gathered from the deck are dropped here, so an empty result of the selectors
    // doesn't fall back on them.
    if (!context.Selectors.empty()) {
        cards = CardConditionals::EvaluateSelectorsOnServerCardList(
            context.Selectors, gameState.CardCatalog->GatherCardList(), context.CardArguments, context.PlayerArguments,
            context.TriggerArguments);
        SortList(cards, context.SelectorSort, context.CardArguments, context.PlayerArguments, context.TriggerArguments,
                 *gameState.RandomGenerator);
    }
    return cards.empty() ? nullptr : cards.front();
}

// Decides between an offer and the hand. A card that is on its way out, or that belongs to the
// other player, must not reach the prophecy zone.
static bool MayPlayAtOnce(const TriggerGameState& gameState, const ServerCard& card,
                          const CardInterruptContext& context) {
    return card.IsInDynamicZone && card.OwnerNetId == context.PlayerId && !card.IsDying() &&
           (context.IgnoreManaCostRestrictions ||
            !CardCommandUtilities::HasManaCostRestriction(card, context.PlayerId, *gameState.CardCatalog)) &&
           (!context.RequireProphecyToPlay || card.Has(AttributeType::Prophecy));
}

Simulation::SequenceStatus Simulation::ProcessCardInterrupt(TurnState& turnState) {
    SequenceData& sequence = *turnState.CurrentSequence;
    // The card was handled on the first pass. The second one just ends the sequence, after which
    // ContinueInterrupt can make the offer.
    if (!sequence.IsAtFirstStage())
        return SequenceStatus::Complete;
    const CardInterruptContext& context = sequence.CardInterruptContext;
    const TriggerGameState gameState = MakeTriggerGameState();
    PlayerState& player = *CurrentPlayer;
    ServerCard* card = FindInterruptCard(gameState, context);
    if (card && MayPlayAtOnce(gameState, *card, context)) {
        OfferProphecy(*card, context);
    } else if (card && context.PlaySpecificCard) {
        // Only a card that the context named goes to the hand itself. A card that came from the
        // deck or the selectors gives way to an ordinary draw.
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
    // Moving the card to this zone is what makes the offer: ContinueInterrupt looks there for
    // cards to ask about.
    if (!CardCatalog->MoveCard(gameState, card, {card.OwnerNetId, GameZoneType::Prophecy}))
        return;
    AnnounceTurnControl();
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_MOVE_CARDS, context.AssetHash);
    // The banner is shown only if the card had to be a prophecy. Other cards can come this way
    // without it.
    item->set_use_prophecy_banner(context.RequireProphecyToPlay);
    AddFullCard(*item, card, *CardCatalog);
    HistoryLoggingUtilities::AddWithDeckCounts(gameState, std::move(item));
    if (context.FromRuneBreak)
        TriggerEffectEvent(gameState, {WhenProphecyDrawnOffRuneBreak, &card, &card, Players});
}

// To be called when nothing else is left to do while somebody interrupts the turn.
void Simulation::ContinueInterrupt(TurnState& state) {
    // The question decides which zone is searched, so a prophecy that waits during a betray choice
    // isn't mixed up with it.
    const bool isProphecy = state.Question == TurnQuestion::Prophecy;
    const CardList offered = CardCatalog->GatherCardsInZone(CurrentPlayer->NetId,
                                                            isProphecy ? GameZoneName::Prophecy : GameZoneName::Betray);
    // Cards that wait in the zone come before the question of a sacrifice. After a betrayal, this
    // is where the action is offered for its second play.
    if (!offered.empty()) {
        CcgRpc::CardCommandItem item =
            CardCatalog->GenerateProphecyCardCommandItem(*CurrentPlayer, Players, *offered.front(), isProphecy);
        // Without a way to play the card the player would have nothing to choose, so a refusal is
        // selected at once.
        if (CardCommandStateUtilities::LogicalAnd(&item.command_list().valid_commands(0), CardCommand::AiMainPhasePlay))
            return OfferCommands(state, std::move(item));
        auto decline = std::make_shared<CcgRpc::Decision>();
        decline->set_type(CcgRpc::NO_COMMAND);
        return SelectDecision(state, std::move(decline));
    }
    // The player hasn't chosen a sacrifice yet. If the list has no commands, because there is
    // nothing to give up for example, the interrupt ends below without a question.
    if (state.BetrayedCard) {
        state.BetrayedCard->IsPreparingBetray = true;
        CcgRpc::CardCommandItem item =
            CardCatalog->GenerateBetrayCardCommandItem(*CurrentPlayer, Players, *state.BetrayedCard);
        state.BetrayedCard->IsPreparingBetray = false;
        if (item.command_list().valid_commands_size() > 0)
            return OfferCommands(state, std::move(item));
    }
    for (ServerCard* card : CardCatalog->GatherInPlayCardList())
        card->CullExpiredEnchantments(CullEnchantmentReason::EndOfProphecy, MakeTriggerGameState());
    // The state goes last, after the cleanup that belongs to it.
    PopTurnState();
}

// Refuses whatever is on offer, for an empty answer during an interrupt and for a betrayal without
// a sacrifice. A prophecy goes to the hand and an action from the betray zone to the discard pile.
Simulation::DecisionStatus Simulation::DeclineOffer(TurnState& turnState) {
    SequenceData& sequence = *turnState.CurrentSequence;
    // Cleared first and at every stage. If it stayed, ContinueInterrupt would ask for a sacrifice
    // again.
    turnState.BetrayedCard = nullptr;
    if (!sequence.IsAtFirstStage())
        return DecisionStatus::Complete;
    const CardList prophecies = CardCatalog->GatherCardsInZone(CurrentPlayer->NetId, GameZoneName::Prophecy);
    if (!prophecies.empty()) {
        // Built as if the player had sent it, so the refusal passes the same checks and opens the
        // same event as a direct command.
        CcgRpc::Decision toHand;
        toHand.set_type(CcgRpc::TO_HAND);
        toHand.set_actor_card_net_uid(prophecies.front()->NetUid.Id);
        return ProcessToHand(turnState, toHand);
    }
    const CardList actions = CardCatalog->GatherCardsInZone(CurrentPlayer->NetId, GameZoneName::Betray);
    // Before the sacrifice the zone is still empty and the copy is in the discard pile already.
    // Then no event is opened, and forgetting the copy was all there was to do.
    if (!actions.empty()) {
        sequence.EventStarted = true;
        HistoryLog.StartEvent({.Type = CcgRpc::EVENT_BETRAY, .ActingPlayer = CurrentPlayer->NetId});
        DiscardUtilities::DiscardCards(MakeTriggerGameState(), actions);
    }
    return DecisionStatus::Processing;
}

Simulation::DecisionStatus Simulation::ProcessToHand(TurnState& turnState, const CcgRpc::Decision& decision) {
    SequenceData& sequence = *turnState.CurrentSequence;
    if (!sequence.IsAtFirstStage())
        return DecisionStatus::Complete;
    // The three checks below refuse alike: they log the reason and return before an event is
    // opened or a card moves.
    auto refuse = [](const char* reason) {
        Log::Error(reason);
        return DecisionStatus::Error;
    };
    ServerCard* card = CardCatalog->FindDynamicCard(CardNetUid(decision.actor_card_net_uid()));
    if (!card)
        return refuse("Declining prophecy on unknown card");
    if (card->OwnerNetId != CurrentPlayer->NetId)
        return refuse("Wrong player declining prophecy");
    // Without this check the command could bring back any card of the player's own, from the board
    // for instance.
    if (card->CurrentGameZoneType != GameZoneType::Prophecy)
        return refuse("Wrong card declining prophecy");
    sequence.EventStarted = true;
    HistoryLog.StartEvent({.Type = CcgRpc::EVENT_DECLINE_PROPHECY,
                           .ActingPlayer = Players[static_cast<size_t>(turnState.ActivePlayerIndex)]->NetId,
                           .Actor = card->NetUid});
    // The hand limit is lifted for this move, so a prophecy that is refused with a full hand still
    // arrives there.
    CardActions::ReturnToHand::StaticExecute(
        MakeTriggerGameState(), card, *card, *CurrentPlayer,
        {.AllowOverHandLimit = true, .AssetHash = card->FindOverrideOrDefaultAssetHash(CardFxAction::ActionMoveCard)});
    return DecisionStatus::Processing;
}

// ---- Betray ----

void Simulation::OfferBetray(const ServerCard& action) {
    // The copy names the action's instance as its previous one. Comparing card ids instead could
    // find an older copy of the same card in the discard pile.
    auto isCopy = [&](const ServerCard& card) { return card.PreviousInstanceId == action.InstanceId; };
    ServerCard* copy = CardCatalog->GetFirstMatchingCard(isCopy, action.OwnerNetId, GameZoneName::Cemetery);
    if (!copy)
        return;
    TurnState choice;
    // Read from the top of the stack before the new state is pushed, so a second play stays with
    // the player who made the first.
    choice.ActivePlayerIndex = GetTopTurnState()->ActivePlayerIndex;
    choice.Phase = TurnPhase::Interrupt;
    choice.Question = TurnQuestion::Betray;
    // The state carries the copy and not the action, because it is the copy that moves to the
    // betray zone later.
    choice.BetrayedCard = copy;
    PushTurnState(std::move(choice));
}

// Puts the action on offer again once its price is paid. The quest counts the betrayal even if the
// move fails, but the flag and the history item need the move.
static void OfferSecondPlay(const TriggerGameState& gameState, ServerCard& action) {
    Count(gameState, QuestGoalType::BetrayCount, action);
    if (!gameState.CardCatalog->MoveCard(gameState, action, {action.OwnerNetId, GameZoneType::Betray}))
        return;
    // Stays set through the second play, until FinishPlay discards the action.
    action.IsResolvingBetray = true;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_MOVE_CARDS);
    AddFullCard(*item, action, *gameState.CardCatalog);
    gameState.Log->AddInstant(std::move(item));
}

Simulation::DecisionStatus Simulation::ProcessBetray(TurnState& turnState, const CcgRpc::Decision& decision) {
    // The creature is given up in stage 0, and the action returns in stage 1. Effects that answer
    // the sacrifice get their turn between the two.
    enum class Stage { Sacrifice, OfferAgain };
    switch (turnState.CurrentSequence->StageAs<Stage>()) {
        case Stage::Sacrifice:
            return BeginBetray(turnState, decision);
        case Stage::OfferAgain:
            // Null here means that the player declined: BeginBetray went to DeclineOffer, which
            // cleared the card.
            if (turnState.BetrayedCard)
                OfferSecondPlay(MakeTriggerGameState(), *turnState.BetrayedCard);
            // The price is paid once. With the card forgotten, ContinueInterrupt offers the action
            // from its zone and doesn't ask for another creature.
            turnState.BetrayedCard = nullptr;
            return DecisionStatus::Processing;
        default:
            return DecisionStatus::Complete;
    }
}

Simulation::DecisionStatus Simulation::BeginBetray(TurnState& turnState, const CcgRpc::Decision& decision) {
    ServerCard* action = turnState.BetrayedCard;
    // The decision has to name the very card that this state offers, so a late answer to an
    // earlier offer is refused.
    if (!action || action->NetUid.Id != decision.actor_card_net_uid()) {
        Log::Error(CurrentPlayer->Name + " has nothing to betray for");
        return DecisionStatus::Error;
    }
    // The right action without a creature is a refusal, not an error.
    if (decision.discard_card_net_uids_size() == 0)
        return DeclineOffer(turnState);
    ServerCard* creature = CardCatalog->FindDynamicCard(CardNetUid(decision.discard_card_net_uids(0)));
    // The price must be a creature of the player's own that stands in a lane. An indestructible
    // one would survive, and the action would come back for nothing.
    if (!creature || creature->OwnerNetId != CurrentPlayer->NetId ||
        creature->CurrentGameZoneName != GameZoneName::CreatureBoard || creature->Has(AttributeType::Indestructible)) {
        Log::Error(CurrentPlayer->Name + " can't betray that card");
        return DecisionStatus::Error;
    }
    // Marked together with the start of the event, and only after the last check, so a refused
    // decision leaves no open event behind.
    turnState.CurrentSequence->EventStarted = true;
    HistoryLog.StartEvent({.Type = CcgRpc::EVENT_BETRAY,
                           .ActingPlayer = CurrentPlayer->NetId,
                           .Actor = action->NetUid,
                           .Target = creature->NetUid});
    const TriggerGameState gameState = MakeTriggerGameState();
    // The action is given as the source of the destruction, unlike the sacrifice for a place in
    // BeginPlay, which has none.
    CardActions::Destroy::StaticExecute(gameState, OneCard(creature), action, -1, true);
    // The creature may have carried an aura, so the values are brought up to date before effects
    // answer its death.
    EnchantmentUtilities::RecalculateAuras(gameState, gameState.FindTurnPlayer());
    return DecisionStatus::Processing;
}
