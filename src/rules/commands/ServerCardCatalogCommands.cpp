/*
 * Builds the messages that tell a client what its player may do now: play, attack, use an ability,
 * pick a target or end the turn. A command list starts in CreateCommandItem, which gives it a
 * fresh uid, and is then filled with states, each pairing a bit mask of commands with the cards
 * and lanes they may aim at. The helpers add to a state and remove nothing, so in a turn's list a
 * mask still at 0 means the card has nothing to offer and is dropped. Playing a card passes
 * through prerequisites, then targets, then room on the board.
 */
#include "match/protocol/CardCommand.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/state/CustomDisplayCard.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

using CardCommandUtilities::MakeActor;
using LaneTargets = std::vector<CcgRpc::BoardLaneTarget>;

namespace {

// Ors the bits in, so commands added earlier stay. One call may carry several, as BetrayPlay |
// DeclineToPlay does.
void AddCommand(CcgRpc::CardCommandState& state, CardCommand command) {
    state.set_valid_card_command_mask(state.valid_card_command_mask() | static_cast<int32_t>(command));
}

// Appends without clearing what the field holds, which lets AttachFullLaneCardsToCommandList
// gather two boards into one field. The span must hold no null.
void AddCards(google::protobuf::RepeatedField<int32_t>& uids, CardSpan cards) {
    for (const ServerCard* card : cards)
        uids.Add(card->NetUid.Id);
}

void AddLanes(CcgRpc::CardCommandState& state, const LaneTargets& lanes) {
    for (CcgRpc::BoardLaneTarget lane : lanes)
        state.add_lane_targets(lane);
}

// Ends the turn or uses the ring: commands of the player, of no card.
void AddPlayerCommand(CcgRpc::CardCommandList& list, CardCommand command) {
    // The new state gets no card uid, which sets it apart from the states of cards.
    AddCommand(*list.add_valid_commands(), command);
}

// The other player hears that there is a list, but not what it offers.
void DescribeForOpponent(CcgRpc::CardCommandItem& item) {
    // Copies the uid from the player's own list, so that list must have been created first. Both
    // sides then refer to the same list by the same number.
    item.mutable_opponent_command_list()->set_list_uid(item.command_list().list_uid());
}

// Lists a card that can't attack or be used now by the reason, so that the client can tell the player.
void AddReasonForIdleness(CcgRpc::CardCommandList& list, const ServerCard& card) {
    // Supports are judged by their ability alone and end here: one that still has a use left, or
    // has no ability, gets no reason, even if it sleeps.
    if (card.HasSubtype(CardSubtype::Support)) {
        if (card.HasPotentialActivatedAbility() && card.HasConsumedAllAbilityUsesForThisTurn())
            list.add_already_used_card_uids(card.NetUid.Id);
    } else if (card.ActionCountThisTurn > 0 && card.HasConsumedAllActionsForThisTurn()) {
        // A card that has not acted this turn is not called used, even if it has no action left.
        // It goes on to the test for sleep instead.
        list.add_already_used_card_uids(card.NetUid.Id);
    } else if (card.IsSleeping()) {
        list.add_not_ready_card_uids(card.NetUid.Id);
    }
}

// Aims an effect that waits for its target.
void FillTargetCommand(CcgRpc::CardCommandState& state, const TriggerContext& context, ServerCardCatalog& catalog,
                       PlayerState& player, PlayerSpan players) {
    // Both pointers are dereferenced untested, so the caller must have an effect and an owner at
    // hand. GenerateEffectCommandItem tests the owner before it calls.
    const TriggeredEffect& effect = *context.TriggeredEffect;
    ServerCard& owner = *context.EffectOwner;
    // Set before the search for targets, so the command stands even if no card or lane is found.
    AddCommand(state, CardCommand::ChooseTarget);
    const std::string& prompt = effect.TargetingPrompt.RawKey;
    state.set_targeting_prompt_loc_key(prompt.empty() ? CardCommandUtilities::GeneralTargetPrompt : prompt);
    const TargetRules rules{effect.ClientTargetingType, effect.EffectGroup.Effects, effect.TargetSelectors};
    // Null unless the effect asks for the wielder and the item has one. The search for cards then
    // falls back on the owner.
    ServerCard* wielder = effect.ItemUsesWielderAsEffectSource ? catalog.FindItemBearer(owner) : nullptr;
    AddCards(*state.mutable_active_ability_targets(),
             catalog.GatherSpellCardTargets(wielder ? *wielder : owner, rules, players));
    // Lanes are searched from the owner even when a wielder stands in for it in the search for
    // cards.
    AddLanes(state, catalog.GatherSpellLaneTargets(owner, rules, player, players));
    if (effect.ClientTargetingType == PlayTargetingType::OptionalTarget)
        AddCommand(state, CardCommand::DeclineToPlay);
    // An item is shown at its bearer.
    if (const ServerCard* bearer = owner.ItemTarget.IsValid() ? catalog.FindDynamicCard(owner.ItemTarget) : nullptr)
        state.set_source_override_net_uid(bearer->NetUid.Id);
}

// Whether some lane holds a card that may be given up.
bool CanMakeRoom(const ServerCardCatalog& catalog, PlayerUniqueId owner, GameZoneName zone) {
    // One card in one lane is enough. A zone without lanes gives false.
    for (int32_t lane = 0; lane < catalog.FindLaneCount(zone, owner); lane++) {
        if (!catalog.GatherDiscardableCardsInZone(owner, zone, lane).empty())
            return true;
    }
    return false;
}

void FillAttackCommand(CcgRpc::CardCommandState& state, ServerCard& card, const PlayerConditionalArguments& actor) {
    // Without targets the state stays untouched, so a card that can do nothing else keeps a mask
    // of 0 and is left out of the list.
    const CardList targets = CardCommandUtilities::GatherAttackTargets(card, actor);
    if (targets.empty())
        return;
    AddCommand(state, CardCommand::Attack);
    AddCards(*state.mutable_attack_targets(), targets);
}

void FillAbilityCommand(CcgRpc::CardCommandState& state, ServerCard& card, const PlayerConditionalArguments& actor,
                        PlayerSpan players) {
    // Has to come first: the code below dereferences ActivatedAbility with no test of its own.
    if (!CardCommandUtilities::ActiveAbilityPrerequisitesMet(card, actor))
        return;
    const ActivatedAbility& ability = *card.ActivatedAbility;
    const std::vector<Ptr<Effect>> effects = ability.GatherAllEffects();
    const TargetRules rules{ability.TargetingType, effects, ability.TargetSelectors};
    const CardList targets = actor.CardCatalog->GatherSpellCardTargets(card, rules, players);
    const LaneTargets lanes = actor.CardCatalog->GatherSpellLaneTargets(card, rules, *actor.SelfPlayerState, players);
    // Cards and lanes count alike: no card but one lane passes the same flag as one card. Nothing
    // is written to the state before this point, so an ability that fails here leaves no trace.
    if (!CardCommandUtilities::TargetRequirementsMet(ability.TargetingType, !targets.empty() || !lanes.empty()))
        return;
    AddCommand(state, CardCommand::ActiveAbility);
    AddCards(*state.mutable_active_ability_targets(), targets);
    AddLanes(state, lanes);
}

}  // namespace

// ---- Lists ----

CcgRpc::CardCommandItem ServerCardCatalog::CreateCommandItem() {
    // The counter goes up before it is read, so two lists from this catalog don't share a uid. A
    // list that ends up without commands uses up a number too.
    CcgRpc::CardCommandItem item;
    item.mutable_command_list()->set_list_uid(++_commandListUuid);
    return item;
}

// Each card in the hand gets a state with its uid but no command bits. The phase flag on the list
// tells what the states mean, so the usual rule that drops empty masks must not be applied here.
CcgRpc::CardCommandItem ServerCardCatalog::GenerateMulliganCardCommandItem(const PlayerState& player) {
    CcgRpc::CardCommandItem item = CreateCommandItem();
    CcgRpc::CardCommandList& list = *item.mutable_command_list();
    list.set_must_select_command(true);
    list.set_is_mulligan_phase(true);
    for (const ServerCard* card : GatherCardsInZone(player.NetId, GameZoneName::Hand))
        list.add_valid_commands()->set_card_net_uid(card->NetUid.Id);
    return item;
}

CcgRpc::CardCommandItem ServerCardCatalog::GenerateCardCommandItem(PlayerState& player, PlayerSpan players) {
    const PlayerConditionalArguments actor = MakeActor(*this, player, players);
    CcgRpc::CardCommandItem item = CreateCommandItem();
    CcgRpc::CardCommandList& list = *item.mutable_command_list();
    // Moves the state into the list, so the caller must not read it afterwards. Each pass of the
    // loops below starts with a new one.
    auto addState = [&](const ServerCard& card, CcgRpc::CardCommandState& state) {
        if (state.valid_card_command_mask() == 0)
            return;
        state.set_card_net_uid(card.NetUid.Id);
        *list.add_valid_commands() = std::move(state);
    };

    for (ServerCard* card : GatherCardsInZone(player.NetId, GameZoneName::Hand)) {
        CcgRpc::CardCommandState state;
        FillPlayCardCommandState(state, *card, player, players);
        addState(*card, state);
    }
    for (GameZoneName zone : {GameZoneName::CreatureBoard, GameZoneName::SupportBoard, GameZoneName::AvatarBoard}) {
        for (ServerCard* card : GatherCardsInZone(player.NetId, zone)) {
            CcgRpc::CardCommandState state;
            // Both commands go into one state. A creature that can attack and use its ability gets
            // a single entry with two bits, and its targets are kept apart in attack_targets and
            // active_ability_targets.
            FillAttackCommand(state, *card, actor);
            FillAbilityCommand(state, *card, actor, players);
            addState(*card, state);
            // The avatar can attack or use an ability like the others, but no reason is given when
            // it can't.
            if (zone != GameZoneName::AvatarBoard)
                AddReasonForIdleness(list, *card);
        }
    }
    // The attribute must be present as well; its value is not looked at here.
    if (CardCommandUtilities::ManaRingRequirementsMet(player) &&
        player.QueryAttribute(AttributeType::RingUsesLeft).HasAttribute)
        AddPlayerCommand(list, CardCommand::UseRing);
    // Added without a condition, so this list holds at least one command even when no card can
    // act.
    AddPlayerCommand(list, CardCommand::EndTurn);
    AttachFullLaneCardsToCommandList(player, list);
    DescribeForOpponent(item);
    return item;
}

CcgRpc::CardCommandItem ServerCardCatalog::GenerateProphecyCardCommandItem(PlayerState& player, PlayerSpan players,
                                                                           ServerCard& prophecyCard,
                                                                           bool allowPlayToHand) {
    CcgRpc::CardCommandItem item = CreateCommandItem();
    CcgRpc::CardCommandList& list = *item.mutable_command_list();
    // The state joins the list before it is filled, so unlike in a turn's list it stays there even
    // if the card can't be played. PlayToHand may then be the sole bit.
    CcgRpc::CardCommandState& state = *list.add_valid_commands();
    state.set_card_net_uid(prophecyCard.NetUid.Id);
    FillPlayCardCommandState(state, prophecyCard, player, players);
    if (allowPlayToHand)
        AddCommand(state, CardCommand::PlayToHand);
    // Must follow the filling above, which may set the general target prompt. The later call
    // replaces that text.
    if (prophecyCard.CurrentGameZoneType == GameZoneType::Betray) {
        AddCommand(state, CardCommand::BetrayPlay | CardCommand::DeclineToPlay);
        state.set_targeting_prompt_loc_key("match.betray.playAgain");
    }
    AttachFullLaneCardsToCommandList(player, list);
    DescribeForOpponent(item);
    return item;
}

CcgRpc::CardCommandItem ServerCardCatalog::GenerateBetrayCardCommandItem(PlayerState& player, PlayerSpan players,
                                                                         ServerCard& actionCard) {
    CardList creatures = GatherCardsInZone(player.NetId, GameZoneName::CreatureBoard);
    // Drops creatures that can't be given up, and those whose loss would leave the action without
    // a target. If the action requires a target and creature A is the only one, A is dropped while
    // creature B stays.
    std::erase_if(creatures, [&](const ServerCard* creature) {
        return creature->IsDying() || creature->Has(AttributeType::Indestructible) ||
               !FindsTargetWithout(*creature, actionCard, player, players);
    });
    CcgRpc::CardCommandItem item = CreateCommandItem();
    // The item returned here has a uid but no commands and no list for the opponent. Callers can
    // tell from the empty list that there is no choice to offer.
    if (creatures.empty() || !TestBetrayRequirements(actionCard, player, players))
        return item;
    CcgRpc::CardCommandState& state = *item.mutable_command_list()->add_valid_commands();
    state.set_card_net_uid(actionCard.NetUid.Id);
    AddCommand(state, CardCommand::BetrayChoice);
    // The creatures to choose from travel in the field for ability targets, while the state's card
    // uid names the action.
    AddCards(*state.mutable_active_ability_targets(), creatures);
    *state.add_display_cards() = actionCard.HistoryCreate_FullStateCard(*this);
    DescribeForOpponent(item);
    return item;
}

CcgRpc::CardCommandItem ServerCardCatalog::GenerateEffectCommandItem(
    const TriggerContext& context, PlayerState& player, PlayerSpan players,
    const std::vector<CustomDisplayCard>& displayCards) {
    const TriggeredEffect& effect = *context.TriggeredEffect;
    CcgRpc::CardCommandItem item = CreateCommandItem();
    CcgRpc::CardCommandState& state = *item.mutable_command_list()->add_valid_commands();
    if (context.EffectOwner)
        state.set_card_net_uid(context.EffectOwner->NetUid.Id);
    // Joins whichever command is added below and does not replace it.
    if (effect.SecretTarget)
        AddCommand(state, CardCommand::SecretChoice);

    // The same method serves two moments of an effect. Once the main effects have run, the player
    // picks among the offers; before that, the player aims. Without an owner there is nothing to
    // aim from, and no target command is added.
    if (context.DidMainEffectsRun) {
        AddCommand(state, CardCommand::EffectGroupChoice);
        state.set_custom_card_ui_enum(static_cast<int32_t>(effect.CustomUiType));
        state.set_custom_prompt_loc_key(effect.CustomUiPrompt.RawKey);
        for (const CustomDisplayCard& offer : displayCards)
            *state.add_display_cards() = *offer.HistoryCard;
        // Between several groups of effects, the cards only show what each would do.
        const size_t groups = effect.CustomUiEffectGroups.size();
        // With 3 groups and 5 cards there are 3 choices. With 1 group and 4 cards there are 4, and
        // with 1 group and no cards there is 1.
        const size_t choices = groups > 1 ? groups : std::max(displayCards.size(), groups);
        state.set_num_action_choices(static_cast<int32_t>(choices));
        if (effect.OptionalCustomUiType)
            AddCommand(state, CardCommand::DeclineToPlay);
    } else if (context.EffectOwner) {
        FillTargetCommand(state, context, *this, player, players);
    }
    DescribeForOpponent(item);
    return item;
}

// ---- States of cards ----

void ServerCardCatalog::FillPlayCardCommandState(CcgRpc::CardCommandState& commandState, ServerCard& card,
                                                 PlayerState& player, PlayerSpan players) {
    const PlayerConditionalArguments actor = MakeActor(*this, player, players);
    // The test for a missing card definition comes first because the methods called later
    // dereference it.
    if (!card.GetCard() || !CardCommandUtilities::PlayCardPrerequisitesMet(card, actor))
        return;
    const BoardLaneMask legalLanes = CardCommandUtilities::FindLegalLanes(card, actor);
    // A card bound for the creature board needs a legal lane. Others pass without one, and
    // supports get their own test of room later. If this fails, the state is left as it came.
    if (card.FindGameZoneName(GameZoneType::Board) != GameZoneName::CreatureBoard ||
        BoardLaneMaskUtilities::AreAnyLanesSet(legalLanes))
        FillPlayCardCommandStateNoPrerequisites(commandState, card, player, players, legalLanes);
}

void ServerCardCatalog::FillPlayCardCommandStateNoPrerequisites(CcgRpc::CardCommandState& commandState,
                                                                ServerCard& card, PlayerState& player,
                                                                PlayerSpan players, BoardLaneMask legalLanes) {
    const PlayCardAbility* ability = CardCommandUtilities::FindPlayAbility(card, player);
    // A local copy that is trimmed further down, after the requirements were tested on the full
    // set.
    PlayTargets targets = GatherPlayTargets(card, player, players);
    if (!AreTargetRequirementsMet(card, ability, targets))
        return;
    const GameZoneName boardZone = card.FindGameZoneName(GameZoneType::Board);
    const BoardLaneMask filledLanes = GatherFilledBoardLanesMask(player.NetId, boardZone);
    // Written before the test of room, so a support refused below leaves its lanes in the state
    // but no command bit.
    commandState.set_valid_board_lanes(legalLanes.Value);
    commandState.set_full_board_lanes(filledLanes.Value);

    switch (boardZone) {
        case GameZoneName::CreatureBoard:
            AddCommand(commandState, CardCommand::PlayToPosition);
            break;
        case GameZoneName::ItemBoard:
            AddCommand(commandState, CardCommand::PlayToEquip);
            break;
        case GameZoneName::SupportBoard:
            // Refuses a support if each lane it may enter is full and no card there can be given
            // up. With two legal lanes and one of them full, the masks differ and the play goes
            // on.
            if (legalLanes == filledLanes && BoardLaneMaskUtilities::AreAnyLanesSet(filledLanes) &&
                !CanMakeRoom(*this, player.NetId, GameZoneName::SupportBoard))
                return;
            // Sets no bit: a support gets its command from the fallback to PlayPositionless below.
            break;
        default:
            break;
    }
    // An item gets its bearer first, and is asked for the target of its text later: the client would send the target
    // and forget the bearer.
    if (!targets.Equip.empty())
        targets.Cards.clear();
    // A person who aims a creature as it enters cannot decline; asked afterwards, they can.
    if (player.IsHuman && ability && ability->PlayTargetingType == PlayTargetingType::OptionalTarget &&
        CardCommandStateUtilities::LogicalAnd(&commandState, CardCommand::PlayToPosition))
        targets = {};
    // These are lanes that the text aims at or, for an item with Mobilize, empty lanes. The lanes
    // a creature may enter are in valid_board_lanes.
    if (!targets.Lanes.empty())
        AddCommand(commandState, CardCommand::PlayToLane);
    // The fallback needs the bits set so far. An action without targets has a mask of 0 and gets
    // this command; one that aims at lanes alone already has PlayToLane and doesn't. A creature
    // with card targets gets it beside PlayToPosition.
    if (!targets.Cards.empty() || commandState.valid_card_command_mask() == 0)
        AddCommand(commandState, CardCommand::PlayPositionless);
    // Has to stay behind the test for a mask of 0. Set earlier, the hint would count as a command
    // and keep PlayPositionless away.
    if (CardCommandUtilities::StrongHintPrerequisitesMet(card, MakeActor(*this, player, players)))
        AddCommand(commandState, CardCommand::StrongHint);
    if (!targets.Cards.empty())
        commandState.set_targeting_prompt_loc_key(CardCommandUtilities::GeneralTargetPrompt);
    AddCards(*commandState.mutable_play_targets(), targets.Cards);
    AddCards(*commandState.mutable_equip_targets(), targets.Equip);
    AddLanes(commandState, targets.Lanes);
}

void ServerCardCatalog::AttachFullLaneCardsToCommandList(const PlayerState& player,
                                                         CcgRpc::CardCommandList& commandList) const {
    for (GameZoneName name : {GameZoneName::CreatureBoard, GameZoneName::SupportBoard}) {
        // Lists the player's own cards that stand in a full lane. Name is captured by reference,
        // which holds because the test is used up within the same pass of the loop.
        auto isInFullLane = [&](const ServerCard& card) {
            return IsLaneFull(name, card.CurrentLaneIndex, player.NetId);
        };
        AddCards(*commandList.mutable_full_lane_card_uids(), GatherCardsInZone(isInFullLane, player.NetId, name));
    }
}

// ---- Creatures that float, ready to attack ----

CcgRpc::FloatingCards ServerCardCatalog::GenerateFloatingCardList(PlayerState& player, PlayerSpan players) {
    const PlayerConditionalArguments actor = MakeActor(*this, player, players);
    CardList creatures = GatherCardsInZone(player.NetId, GameZoneName::CreatureBoard);
    // Orders the creatures by instance id, lowest first, and the removal below keeps that order.
    // The result therefore doesn't depend on the order in which the zone returns them.
    std::ranges::sort(creatures, {}, [](const ServerCard* card) { return card->InstanceId.Id; });
    std::erase_if(creatures,
                  [&](ServerCard* creature) { return !CardCommandUtilities::HasAttackTarget(*creature, actor); });
    CcgRpc::FloatingCards floating;
    AddCards(*floating.mutable_card_net_uids(), creatures);
    return floating;
}

// Reads the answer from a finished list and tests no targets again. It keeps the order of that
// list and takes in an avatar that may attack, whereas the overload above looks at the creature
// board alone.
CcgRpc::FloatingCards ServerCardCatalog::GenerateFloatingCardList(const CcgRpc::CardCommandList& commandList) {
    CcgRpc::FloatingCards floating;
    for (const CcgRpc::CardCommandState& state : commandList.valid_commands()) {
        if (CardCommandStateUtilities::LogicalAnd(&state, CardCommand::Attack))
            floating.add_card_net_uids(state.card_net_uid());
    }
    return floating;
}
