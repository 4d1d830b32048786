/*
 * Carries out a player's decisions to play a card, to take or decline an offered card, and to
 * betray a creature for a second play. Each process function handles one stage per call and picks
 * it from the sequence. Processing asks for another call at the next stage, so that effects can
 * resolve in between, and Complete ends the decision. What later stages need is kept in the
 * sequence: the completed decision, the card, where it came from and its cost. The card under a
 * betray offer is kept in the turn state instead, because the offer outlasts the play that made
 * it.
 */
#include "rules/host/Plays.h"

#include <algorithm>
#include <utility>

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
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/EnchantmentUtilities.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

using ServerEffectUtilities::TriggerDirectEffectEvent;
using ServerEffectUtilities::TriggerEffectEvent;
using enum EffectTriggerType;

// Added once for each card played, so three plays give the next player 6000 more.
static constexpr int32_t BonusTimeForCardPlayMilliseconds = 2000;

// Asks which board zone the card is made for, not where it is now.
static bool BelongsIn(const ServerCard& card, GameZoneName zone) {
    return card.FindGameZoneName(GameZoneType::Board) == zone;
}

static void CountForQuests(const TriggerGameState& match, QuestGoalType goal, ServerCard& card) {
    ActiveQuestUtilities::ExecuteCardQuestEvent(goal, match, &card, &card, 1);
}

// ---- Playing a card ----

// The client names the lane, the place in it, or neither. Fills in the rest.
static std::shared_ptr<CcgRpc::Decision> CompletePlay(const CcgRpc::Decision& decision, const ServerCard& card) {
    // The client's decision is const, so the gaps are filled in a copy. BeginPlay stores that copy
    // for the later stages.
    auto complete = std::make_shared<CcgRpc::Decision>(decision);
    const CcgRpc::BoardLaneTarget target = decision.lane_target();
    if (target != CcgRpc::NONE) {
        // An action or support only aims at the lane: its own zone has no second one.
        const bool entersLane = BelongsIn(card, GameZoneName::CreatureBoard) || card.Has(AttributeType::Mobilize);
        // An item with Mobilize needs the lane as well, because the creature it brings will stand
        // there.
        complete->set_lane_index(entersLane ? CardCommandUtilities::FindLaneIndex(target) : 0);
        // A negative index means no particular place, and ShowAndMove then uses the end of the
        // lane. A creature sent without a lane target skips both branches and keeps the indexes
        // from the client.
        complete->set_position_index(-1);
    } else if (!BelongsIn(card, GameZoneName::CreatureBoard)) {
        complete->set_lane_index(0);
        complete->set_position_index(-1);
    }
    return complete;
}

static void PayCastingCost(const TriggerGameState& match, int32_t manaCost, PlayerUniqueId ownerNetId) {
    // ModifyMana takes a change, so a cost of 3 goes in as -3. If the owner isn't found, nobody
    // pays.
    if (PlayerState* payer = match.FindPlayer(ownerNetId))
        PlayerActions::ModifyMana::StaticExecute(match, *payer, -manaCost);
}

static bool HasRoomFor(const PlayerStep& step, const ServerCard& card, int32_t laneIndex, const ServerCard* sacrifice) {
    const GameZoneName zone = card.FindGameZoneName(GameZoneType::Board);
    // A sacrifice will free a place, so a full lane is no obstacle then. Cards for other zones
    // than the creature and support boards are not checked for room.
    if (sacrifice || (zone != GameZoneName::CreatureBoard && zone != GameZoneName::SupportBoard) ||
        !step.Match.CardCatalog->IsLaneFull(zone, laneIndex, card.OwnerNetId))
        return true;
    Log::Error(
        Format("{0} wants to play {1} into lane {2}, which is full", step.Player.Name, card.GetCardName(), laneIndex));
    return false;
}

static CardFxAction FindPlayFx(const ServerCard& card) {
    // The first subtype that fits decides; a card with none of the three gets the general effect.
    if (card.HasSubtype(CardSubtype::Spell))
        return CardFxAction::PlayCardAction;
    if (card.HasSubtype(CardSubtype::Item))
        return CardFxAction::PlayCardItem;
    return card.HasSubtype(CardSubtype::Support) ? CardFxAction::PlayCardSupport : CardFxAction::PlayCard;
}

// The clients see the card arrive before anything that its arrival sets off.
static bool ShowAndMove(const TriggerGameState& match, ServerCard& card, const CcgRpc::Decision& decision,
                        const ServerCard* bearer) {
    HistoryItemPtr item =
        NewHistoryItem(CcgRpc::ACTION_PLAY_TO_BOARD, &card, card.FindOverrideOrDefaultAssetHash(FindPlayFx(card)));
    item->set_acting_player_instance_id(card.OwnerNetId.Id);
    if (bearer)
        item->set_equip_card_net_uid(bearer->NetUid.Id);
    // The entry goes into the log before the move, so whatever the move logs comes after it. The
    // card's details are added later through the same pointer.
    match.Log->AddInstant(item);

    const GameZoneName zone = card.FindGameZoneName(GameZoneType::Board);
    GameZone::Position position = match.CardCatalog->FindInsertionPosition(card.OwnerNetId, zone, decision.lane_index(),
                                                                           CardInsertionType::Bottom);
    // The client may choose a place before the end but not beyond it. If the end is index 2, a
    // wish for 5 becomes 2 and a wish for 1 stays 1.
    if (decision.position_index() >= 0 && position.CardIndex >= 0)
        position.CardIndex = std::min(position.CardIndex, decision.position_index());
    if (!match.CardCatalog->MoveCard(match, card, {card.OwnerNetId, GameZoneType::Board}, position)) {
        // A card that could not move must not be shown as played, so the entry is taken back.
        match.Log->RemoveInstant(item);
        return false;
    }
    // Filled in after the move, so that the entry describes the card in its new place.
    AddFullCard(*item, card, *match.CardCatalog);
    return true;
}

static DecisionStatus BeginPlay(const PlayerStep& step, ServerCard& card, const CcgRpc::Decision& decision) {
    const TriggerGameState& match = step.Match;
    SequenceData& sequence = step.Sequence();
    const std::shared_ptr<const CcgRpc::Decision> play = CompletePlay(decision, card);
    auto find = [&](int32_t uid) { return match.CardCatalog->FindDynamicCard(CardNetUid(uid)); };
    ServerCard* target = find(play->target_card_net_uid());
    ServerCard* bearer = find(play->equip_card_net_uid());
    // Only the first card given up is looked at.
    ServerCard* sacrifice = play->discard_card_net_uids_size() > 0 ? find(play->discard_card_net_uids(0)) : nullptr;
    // All checks come before the first change, so a refused play leaves the sequence, the mana and
    // the history as they were.
    if (!PlayCardHandler::PlayCardIsValid(match, step.Player, card, {target, bearer, sacrifice}, *play) ||
        !HasRoomFor(step, card, play->lane_index(), sacrifice))
        return DecisionStatus::Error;

    sequence.PlayerDecision = play;
    sequence.PlayedCard = &card;
    // Noted before the card moves. Later stages use it to recognize a prophecy or a second play
    // after a betrayal.
    sequence.PlayedFrom = card.CurrentGameZoneType;
    // The cost is fixed now, since changes on the board could alter the attribute before the play
    // is announced.
    sequence.PlayedCost = card.QueryAttribute(AttributeType::ManaCost).Value;
    step.StartEvent({.Type = CcgRpc::EVENT_PLAY_CARD,
                     .ActingPlayer = step.Player.NetId,
                     .Actor = card.NetUid,
                     .Target = target ? target->NetUid : CardNetUid()});
    // Only cards from the hand are paid for; a prophecy or a betrayed action costs nothing here.
    if (card.CurrentGameZoneType == GameZoneType::Hand && sequence.PlayedCost > 0)
        PayCastingCost(match, sequence.PlayedCost, card.OwnerNetId);
    if (sacrifice) {
        CardActions::Destroy::StaticExecute(match, OneCard(sacrifice), nullptr, -1,
                                            CardActions::Destroy::Death::Sacrificed);
        // The card moves before effects answer the sacrifice: creatures that they make could take its place.
        if (ShowAndMove(match, card, *play, nullptr))
            sequence.Newcomer = &card;
        // The auras have to reflect both the loss of the creature and the arrival of the card. If
        // the card could not move, it is still where it came from and the next stage tries again.
        EnchantmentUtilities::RecalculateAuras(match, match.FindTurnPlayer());
    }
    return DecisionStatus::Processing;
}

static const Card* FindRecruit(const TriggerGameState& match, ServerCard& item) {
    const int32_t named = item.GetCard()->MobilizeRecruitId.GetSpecificCardId();
    // The recruit named by the item has priority. A random one is drawn only when that card
    // doesn't exist.
    if (Ptr<Card> recruit = GameManager::Instance().GetCard(named))
        return recruit.Get();
    std::vector<const Card*> creatures = CollectionConditionals::EvaluateSelectorsOnCollection(
        {}, {.CardCatalog = match.CardCatalog, .SelfCard = &item},
        ServerEffectUtilities::MakePlayerArguments(match, &item), {});
    // The selection may contain other kinds of cards, but only a creature can bear the item.
    std::erase_if(creatures, [](const Card* card) { return !card->HasSubtype(CardSubtype::Creature); });
    // The empty list is handled first because there would be nothing to draw from.
    return creatures.empty() ? nullptr : DrawOne(creatures, *match.RandomGenerator);
}

// An item that finds no creature brings its own.
static ServerCard* Mobilize(const TriggerGameState& match, ServerCard& item, int32_t laneIndex) {
    const Card* recruit = FindRecruit(match, item);
    if (!recruit)
        return nullptr;
    // The token is made without a log entry of its own, as the mobilize entry below shows it
    // together with the item. It is premium when the item is.
    CardList recruits = PlayerActions::CreateToken::StaticExecuteWithBuffs(
        match, {.Creator = &item,
                .TokenCard = recruit,
                .IsPremium = item.Premium,
                .InsertionPosition = match.CardCatalog->FindInsertionPosition(
                    item.OwnerNetId, GameZoneName::CreatureBoard, laneIndex, CardInsertionType::Bottom),
                .NewOwnerNetId = item.OwnerNetId,
                .GenerateLog = false});
    // The item goes to the board even when no token could be made.
    match.CardCatalog->MoveCard(match, item, {item.OwnerNetId, GameZoneType::Board});
    if (recruits.empty())
        return nullptr;
    HistoryItemPtr shown =
        NewHistoryItem(CcgRpc::ACTION_MOBILIZE, item.FindOverrideOrDefaultAssetHash(CardFxAction::Mobilize));
    AddFullCard(*shown, item, *match.CardCatalog);
    AddFullCard(*shown, *recruits.front(), *match.CardCatalog);
    match.Log->AddInstant(std::move(shown));
    // The caller equips the item to this creature, just as it would to one that the player had
    // chosen.
    return recruits.front();
}

static void RememberPlay(const PlayerStep& step, ServerCard& card, bool isProphecy) {
    const TriggerGameState& match = step.Match;
    PlayerState& player = step.Player;
    card.AddToJournal(CardJournal::Played);
    CountForQuests(match, QuestGoalType::PlayCount, card);
    // A prophecy counts as an ordinary play too, so both journal marks and both quest goals apply.
    if (isProphecy) {
        card.AddToJournal(CardJournal::PlayedAsProphecy);
        player.AddToMatchStat(PlayerMatchStatType::PropheciesUsed, 1);
        CountForQuests(match, QuestGoalType::ProphecySummonCount, card);
    }
    if (card.HasSubtype(CardSubtype::Spell))
        player.AddToMatchStat(PlayerMatchStatType::ActionsPlayed, 1);
    // Remembers each card id once. Playing the same legendary twice adds 1 to the unique cards and
    // 1 to the unique legendaries, not 2.
    if (std::ranges::find(player.PlayedCardTypes, card.CardId) == player.PlayedCardTypes.end()) {
        player.PlayedCardTypes.push_back(card.CardId);
        player.AddToMatchStat(PlayerMatchStatType::UniqueCardsPlayed, 1);
        if (card.GetCard()->Rarity == CardRarity::Legendary)
            player.AddToMatchStat(PlayerMatchStatType::UniqueLegendariesPlayed, 1);
    }
    player.LastCardPlayedId = card.CardId;
    step.AddBonusMilliseconds(BonusTimeForCardPlayMilliseconds);
}

static void AnnouncePlay(const PlayerStep& step, ServerCard& card, int32_t cost) {
    const TriggerGameState& match = step.Match;
    PlayerState& player = step.Player;
    // The general event comes first, so effects that watch for played cards are raised before the
    // card's own.
    TriggerEffectEvent(match, {WhenCardIsPlayed, &card, &card, match.Players, cost});
    // Read before the counter goes up: the first card of a turn gives PlotFailed, and later ones
    // give Plot.
    const bool isPlot = player.NumCardsPlayedThisTurn > 0;
    // The event is raised in both cases, but the quest counts only when it was Plot and the call
    // reported success.
    if (TriggerDirectEffectEvent(match, {isPlot ? Plot : PlotFailed, &card, match.Players}) && isPlot)
        CountForQuests(match, QuestGoalType::PlotCount, card);
    player.NumCardsPlayedThisTurn++;
    TriggerDirectEffectEvent(match, {Summon, &card, match.Players});
    // A card with a play ability has its text queued. Other cards raise the event for entering the
    // board instead.
    if (const PlayCardAbility* ability = CardCommandUtilities::FindPlayAbility(card, player))
        step.QueueCardText(step.Texts.Of(*ability), card, ActionEffect);
    else
        ServerEffectUtilities::TriggerWhenCardEntersBoard(match, card);
}

static void PutIntoPlay(const PlayerStep& step, ServerCard& card) {
    const TriggerGameState& match = step.Match;
    SequenceData& sequence = step.Sequence();
    const CcgRpc::Decision& decision = *sequence.PlayerDecision;
    // The completed decision holds ids, so the bearer is looked up again at this stage and may be
    // gone by now.
    ServerCard* bearer = match.CardCatalog->FindDynamicCard(CardNetUid(decision.equip_card_net_uid()));
    // Mobilizing needs an item without a bearer, a lane to put the recruit in, and the attribute
    // itself.
    const bool isMobilizing = card.HasSubtype(CardSubtype::Item) && !bearer && decision.lane_target() != CcgRpc::NONE &&
                              card.Has(AttributeType::Mobilize);
    // Mobilize moves the item itself. Otherwise the card is moved here, unless it already took the
    // place of a sacrifice. If that move fails, the card is discarded and doesn't count as played.
    if (isMobilizing)
        bearer = Mobilize(match, card, decision.lane_index());
    else if (card.CurrentGameZoneType != GameZoneType::Board && !ShowAndMove(match, card, decision, bearer))
        return DiscardUtilities::DiscardCards(match, OneCard(&card));
    // Covers a bearer that the player chose as well as a recruit that was just made.
    if (bearer && card.HasSubtype(CardSubtype::Item))
        CardActions::Equip::StaticExecute(match, card, *bearer,
                                          card.FindOverrideOrDefaultAssetHash(CardFxAction::Equip));
    // The zone comes from the sequence, because the card itself has already left it.
    RememberPlay(step, card, sequence.PlayedFrom == GameZoneType::Prophecy);
    // The card's own summon counts on what auras give it.
    EnchantmentUtilities::RecalculateAuras(match, match.FindTurnPlayer());
    AnnouncePlay(step, card, sequence.PlayedCost);
}

// Only raises the event, when the player can pay. An effect in content asks the player and takes the price.
static bool OfferExalt(const PlayerStep& step, ServerCard& card) {
    const TriggerGameState& match = step.Match;
    const int32_t cost = card.QueryAttribute(AttributeType::ExaltCost).Value;
    const int32_t mana = step.Player.QueryAttribute(AttributeType::Mana).Value;
    // The ring covers exactly one missing mana. At a cost of 5, 5 mana is enough alone, 4 needs
    // the ring, and 3 makes no offer.
    const bool needsRing = mana + 1 == cost;
    // A cost of zero or less means that there is nothing to exalt. With the ring, its requirements
    // must be met and the player must have the attribute for its uses.
    if (cost <= 0 || (mana < cost && !needsRing) ||
        (needsRing && !(CardCommandUtilities::ManaRingRequirementsMet(step.Player) &&
                        step.Player.QueryAttribute(AttributeType::RingUsesLeft).HasAttribute)))
        return false;
    // Two different events tell the answering effect whether the ring is needed.
    return TriggerDirectEffectEvent(match, {needsRing ? PrepareExaltWithRing : PrepareExalt, &card, match.Players});
}

// False when there was nothing left to do.
static bool FinishPlay(const PlayerStep& step, ServerCard& card) {
    // Effects may have removed the card since it arrived, and then there is neither an exalt to
    // offer nor a spell to clear away.
    if (card.CurrentGameZoneType != GameZoneType::Board)
        return false;
    const bool isExaltOffered = OfferExalt(step, card);
    // Creatures, items and supports stay on the board, so only the offer decides whether something
    // is left to resolve.
    if (!card.HasSubtype(CardSubtype::Spell))
        return isExaltOffered;
    // The mark set when the action was offered again ends with its resolution, before it goes to
    // the discard.
    card.IsResolvingBetray = false;
    DiscardUtilities::DiscardCards(step.Match, OneCard(&card));
    // True even without an exalt offer, because the discard itself may have set something off.
    return true;
}

DecisionStatus Plays::ProcessPlayCard(const PlayerStep& step, const CcgRpc::Decision& decision,
                                      FunctionRef<void(const ServerCard& action)> offerBetray) {
    enum class Stage { Pay, Arrive, Finish, OfferBetray };
    SequenceData& sequence = step.Sequence();
    // The client's id is used only at the first stage. After that the card comes from the
    // sequence, so all stages work on the same one.
    ServerCard* card = sequence.IsAtFirstStage()
                           ? step.Match.CardCatalog->FindDynamicCard(CardNetUid(decision.actor_card_net_uid()))
                           : sequence.PlayedCard;
    switch (sequence.StageAs<Stage>()) {
        case Stage::Pay:
            if (!card) {
                Log::Error(Format("{0} wants to play a card that isn't there", step.Player.Name));
                return DecisionStatus::Error;
            }
            return BeginPlay(step, *card, decision);
        case Stage::Arrive:
            // Newcomer matters only while the effects of the sacrifice resolve, and that is over
            // by now.
            sequence.Newcomer = nullptr;
            // The card may have its place already, or may have gone with what was given up for that place.
            if (card->CurrentGameZoneType == sequence.PlayedFrom || card->CurrentGameZoneType == GameZoneType::Board)
                PutIntoPlay(step, *card);
            // Set even if the card never got into play, so that the next stage clears it in any
            // case.
            sequence.AwaitsExalt = card->Has(AttributeType::ExaltCost);
            return DecisionStatus::Processing;
        // The flag is taken and cleared in one step. FinishPlay stands first in the condition, so
        // it runs even when something has waited.
        case Stage::Finish:
            // What has waited for the exalt comes next, whether there was one or not.
            if (const bool hasWaited = std::exchange(sequence.AwaitsExalt, false); FinishPlay(step, *card) || hasWaited)
                return DecisionStatus::Processing;
            // Nothing was left to resolve, so the betray offer is made in this same call. The
            // stage is raised by hand, or the next call would come to OfferBetray a second time.
            sequence.Stage++;
            [[fallthrough]];
        case Stage::OfferBetray:
            // An action that is already played from the betray zone is not offered again, which
            // would otherwise allow an endless chain.
            if (sequence.PlayedFrom != GameZoneType::Betray && card->Has(AttributeType::Betray)) {
                offerBetray(*card);
                return DecisionStatus::Processing;
            }
            [[fallthrough]];
        // Also reached by falling through when there is no betrayal to offer.
        default:
            return DecisionStatus::Complete;
    }
}

// ---- Answers to an offer ----

DecisionStatus Plays::DeclineOffer(const PlayerStep& step) {
    const TriggerGameState& match = step.Match;
    SequenceData& sequence = step.Sequence();
    // Cleared first, so the offer is gone even if there turns out to be no card to put away.
    step.Turn.BetrayedCard = nullptr;
    if (!sequence.IsAtFirstStage())
        return DecisionStatus::Complete;
    // A waiting prophecy is answered before a betrayed action, and only the first one is taken.
    const CardList prophecies = match.CardCatalog->GatherCardsInZone(step.Player.NetId, GameZoneName::Prophecy);
    if (!prophecies.empty()) {
        CcgRpc::Decision toHand;
        // Built like a client's decision, so the same checks and history apply as when the player
        // declines by name.
        toHand.set_type(CcgRpc::TO_HAND);
        toHand.set_actor_card_net_uid(prophecies.front()->NetUid.Id);
        return ProcessToHand(step, toHand);
    }
    const CardList actions = match.CardCatalog->GatherCardsInZone(step.Player.NetId, GameZoneName::Betray);
    // A declined second play sends all the player's cards in the betray zone to the discard.
    if (!actions.empty()) {
        step.StartEvent({.Type = CcgRpc::EVENT_BETRAY, .ActingPlayer = step.Player.NetId});
        DiscardUtilities::DiscardCards(match, actions);
    }
    return DecisionStatus::Processing;
}

DecisionStatus Plays::ProcessToHand(const PlayerStep& step, const CcgRpc::Decision& decision) {
    const TriggerGameState& match = step.Match;
    SequenceData& sequence = step.Sequence();
    // All the work is done at the first stage; the next call merely ends the decision.
    if (!sequence.IsAtFirstStage())
        return DecisionStatus::Complete;
    // Puts the log entry and the error status into one expression, so each check below is a single
    // return.
    auto refuse = [](const char* reason) {
        Log::Error(reason);
        return DecisionStatus::Error;
    };
    ServerCard* card = match.CardCatalog->FindDynamicCard(CardNetUid(decision.actor_card_net_uid()));
    if (!card)
        return refuse("Declining prophecy on unknown card");
    // The id comes from the decision and could name any card, so the owner and the zone are
    // checked before the event begins.
    if (card->OwnerNetId != step.Player.NetId)
        return refuse("Wrong player declining prophecy");
    if (card->CurrentGameZoneType != GameZoneType::Prophecy)
        return refuse("Wrong card declining prophecy");
    step.StartEvent({.Type = CcgRpc::EVENT_DECLINE_PROPHECY, .ActingPlayer = step.Player.NetId, .Actor = card->NetUid});
    // The prophecy goes to the hand even if that is full, since declining it should not cost the
    // card.
    CardActions::ReturnToHand::StaticExecute(
        match, card, *card, step.Player,
        {.AllowOverHandLimit = true, .AssetHash = card->FindOverrideOrDefaultAssetHash(CardFxAction::ActionMoveCard)});
    return DecisionStatus::Processing;
}

// ---- Betray ----

static void OfferSecondPlay(const TriggerGameState& match, ServerCard& action) {
    // Counted before the move, so the betrayal counts for quests even if the action can't be
    // offered again.
    CountForQuests(match, QuestGoalType::BetrayCount, action);
    if (!match.CardCatalog->MoveCard(match, action, {action.OwnerNetId, GameZoneType::Betray}))
        return;
    // Stays set until FinishPlay has dealt with the second play.
    action.IsResolvingBetray = true;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_MOVE_CARDS);
    AddFullCard(*item, action, *match.CardCatalog);
    match.Log->AddInstant(std::move(item));
}

static DecisionStatus BeginBetray(const PlayerStep& step, const CcgRpc::Decision& decision) {
    const TriggerGameState& match = step.Match;
    ServerCard* action = step.Turn.BetrayedCard;
    // Only the action now under offer can be betrayed for, and the client has to name that very
    // card.
    if (!action || action->NetUid.Id != decision.actor_card_net_uid()) {
        Log::Error(step.Player.Name + " has nothing to betray for");
        return DecisionStatus::Error;
    }
    // Naming no creature means no. DeclineOffer clears the betrayed card, so the next stage has
    // nothing to offer.
    if (decision.discard_card_net_uids_size() == 0)
        return Plays::DeclineOffer(step);
    ServerCard* creature = match.CardCatalog->FindDynamicCard(CardNetUid(decision.discard_card_net_uids(0)));
    // The creature must belong to this player and stand on the creature board. An indestructible
    // one can't be given up.
    if (!creature || creature->OwnerNetId != step.Player.NetId ||
        creature->CurrentGameZoneName != GameZoneName::CreatureBoard || creature->Has(AttributeType::Indestructible)) {
        Log::Error(step.Player.Name + " can't betray that card");
        return DecisionStatus::Error;
    }
    step.StartEvent({.Type = CcgRpc::EVENT_BETRAY,
                     .ActingPlayer = step.Player.NetId,
                     .Actor = action->NetUid,
                     .Target = creature->NetUid});
    // The action is passed as the cause of the death, unlike the sacrifice for a place on the
    // board, which passes none.
    CardActions::Destroy::StaticExecute(match, OneCard(creature), action, -1, CardActions::Destroy::Death::Sacrificed);
    // The lost creature may have been the source of an aura or have counted for one.
    EnchantmentUtilities::RecalculateAuras(match, match.FindTurnPlayer());
    return DecisionStatus::Processing;
}

DecisionStatus Plays::ProcessBetray(const PlayerStep& step, const CcgRpc::Decision& decision) {
    enum class Stage { Sacrifice, OfferAgain };
    // The second play is offered one stage after the sacrifice, so that effects of the death can
    // come before it.
    switch (step.Sequence().StageAs<Stage>()) {
        case Stage::Sacrifice:
            return BeginBetray(step, decision);
        case Stage::OfferAgain:
            // Empty when the player declined at the stage before.
            if (step.Turn.BetrayedCard)
                OfferSecondPlay(step.Match, *step.Turn.BetrayedCard);
            // The offer is used up, and a later betray decision must not find the old card.
            step.Turn.BetrayedCard = nullptr;
            return DecisionStatus::Processing;
        default:
            return DecisionStatus::Complete;
    }
}
