/*
 * Checks a player's decision to play a card, attack or activate an ability against the current
 * state of the match, and logs the reason when it refuses. The three entry points look at
 * ownership and zones first, then build the player arguments with MakeActor and leave the actual
 * rules to CardCommandUtilities. They return at the first failure, and later steps rely on earlier
 * ones having ruled out missing cards and players. Nothing is played or changed here; the answer
 * only tells the caller whether to go on.
 */
#include "rules/commands/PlayCardHandler.h"

#include <algorithm>

#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/TriggerGameState.h"

using namespace CardCommandUtilities;

namespace PlayCardHandler {

namespace {

// Returns false so that a check can log and refuse in one expression, either after return or on
// the right of ||, where it runs only if the condition on the left failed.
bool Reject(const std::string& reason) {
    Log::Error(reason);
    return false;
}

// False when the decision names no lane.
bool IsLaneTargetValid(const TriggerGameState& match, PlayerState& player, ServerCard& card, const TargetRules& rules,
                       const CcgRpc::Decision& decision) {
    const PlayerState* opponent = match.FindOtherPlayer(player.NetId);
    const LaneIdentifier lane = FindTargetedLane(decision.lane_target(), &player, opponent);
    // The validity test has to come first, so that a decision without a lane never gets as far as
    // the selectors.
    return lane.IsValid() &&
           IsValidSpellTarget(card, rules, lane, MakeActor(*match.CardCatalog, player, match.Players));
}

// A sacrifice makes room, so it must be a card of the same owner in the very zone and lane where
// the new card will land, and that lane must be full. Indestructible cards can't be given up.
bool IsSacrificeValid(const TriggerGameState& match, const PlayerState& player, const ServerCard& playCard,
                      const ServerCard& discardCard, int32_t laneIndex) {
    const std::string who = player.Name + " card net uid: " + ToString(discardCard.NetUid);
    if (discardCard.OwnerNetId != playCard.OwnerNetId)
        return Reject("PlayCardHelper failed. Discard card belongs to different player. PlayerName: " + who);
    // FindGameZoneName gives the board zone that the new card belongs to, which needn't be the
    // creature board.
    if (discardCard.CurrentGameZoneName != playCard.FindGameZoneName(GameZoneType::Board) ||
        discardCard.CurrentLaneIndex != laneIndex)
        return Reject("PlayCardHelper failed. Discard card not in correct lane. PlayerName: " + who);
    if (discardCard.Has(AttributeType::Indestructible))
        return Reject("Indestructible cards aren't eligible to be lane sacrificed. PlayerName: " + who);
    const BoardLaneMask fullLanes =
        match.CardCatalog->GatherFilledBoardLanesMask(player.NetId, discardCard.CurrentGameZoneName);
    // The zone was matched above, so the sacrifice's own zone can stand for that of the new card
    // when full lanes are gathered.
    return BoardLaneMaskUtilities::IsLaneSet(fullLanes, laneIndex) ||
           Reject("PlayCardHelper failed. Discard card not in full lane. PlayerName: " + who);
}

bool IsMobilizeValid(const TriggerGameState& match, const ServerCard& item, const CcgRpc::Decision& decision,
                     const std::string& who) {
    const ServerCardCatalog& catalog = *match.CardCatalog;
    // Reached only for an item with neither a bearer nor an action text, so Mobilize is the one
    // thing left that can make it playable.
    if (!item.Has(AttributeType::Mobilize))
        return Reject("PlayCardHelper rejection: Item with no target, no spell, and no mobilize. Player: " + who);
    if (decision.lane_index() >= catalog.FindLaneCount(GameZoneName::CreatureBoard, item.OwnerNetId))
        return Reject("PlayCardHelper rejection: Mobilize Item target bad lane. Player: " + who);
    const int32_t lane = decision.lane_target() == CcgRpc::MY_LEFT_LANE ? 0 : 1;
    auto isThere = [&](const ServerCard& creature) { return creature.CurrentLaneIndex == lane; };
    // One creature in that lane on the item owner's side is enough to refuse. Creatures of the
    // opponent aren't searched.
    return !catalog.GetFirstMatchingCard(isThere, item.OwnerNetId, GameZoneName::CreatureBoard) ||
           Reject("PlayCardHelper rejection: Mobilize Item target lane with creature. Player: " + who);
}

bool IsItemValid(const TriggerGameState& match, const PlayerState& player, const ServerCard& item,
                 const ServerCard* equipCard, const CcgRpc::Decision& decision) {
    const std::string who = player.Name + ", Card: " + item.GetCardName();
    // Without a bearer, an item that has an action text passes at once, and only one without such
    // a text has to go through the Mobilize test.
    if (!equipCard)
        return !item.GetCard()->ActionPlayInformation.empty() || IsMobilizeValid(match, item, decision, who);
    if (!equipCard->HasSubtype(CardSubtype::Creature))
        return Reject("PlayCardHelper rejection: Item equipped to non-creature. Player: " + who);
    // Items go on creatures of their own owner only, even when an enemy creature would otherwise
    // fit.
    return equipCard->OwnerNetId == item.OwnerNetId ||
           Reject("PlayCardHelper rejection: Item equipped to opponent creature. Player: " + who);
}

}  // namespace

// Partners are the target, sacrifice and bearer that go with the play, and each may be null. The
// order of the tests matters: ownership and zone first, then the partners, then the definition,
// and only then the rules that read it.
bool PlayCardIsValid(const TriggerGameState& match, PlayerState& player, ServerCard& playCard,
                     const PlayPartners& partners, const CcgRpc::Decision& decision) {
    const std::string& name = player.Name;
    const std::string uid = " card net uid: " + ToString(playCard.NetUid);
    if (playCard.OwnerNetId != player.NetId)
        return Reject("PlayCardHelper failed. Couldn't find card in Hand for player: " + name + uid);
    const GameZoneType zone = playCard.CurrentGameZoneType;
    if (zone != GameZoneType::Hand && zone != GameZoneType::Prophecy && zone != GameZoneType::Betray)
        return Reject(
            "PlayCardHelper failed. Specified card wasn't in the player's Hand or Prophecy or Betray zone. "
            "PlayerName: " +
            name + uid);
    // Only a named target needs an owner. Without a target the owner isn't checked, and the play
    // goes on.
    PlayerState* targetOwner = FindOwner(partners.Target, match.Players);
    if (partners.Target && !targetOwner)
        return Reject("PlayCardHelper failed. Targeting a card without a valid owner PlayerState: " + name +
                      ", target card instance: " + ToString(partners.Target->InstanceId));
    if (partners.Sacrifice && !IsSacrificeValid(match, player, playCard, *partners.Sacrifice, decision.lane_index()))
        return false;
    // Must stay ahead of the rules below, since PlayCardPrerequisitesMet and IsItemValid read the
    // definition without asking whether it is there.
    if (!playCard.GetCard())
        return Reject("PlayCardHelper failed. The card has no definition: " + name + uid);

    PlayerConditionalArguments arguments = MakeActor(*match.CardCatalog, player, match.Players);
    // MakeActor knows nothing of the target, so its owner is added here for requirements that ask
    // about the player on the receiving end.
    arguments.EventTargetPlayerState = targetOwner;
    const PlayCardAbility* ability = FindPlayAbility(playCard, player);
    const bool isSpell = playCard.HasSubtype(CardSubtype::Spell);
    // The list that offered the card has asked this already. Only actions are asked again.
    if (isSpell && !PlayCardPrerequisitesMet(playCard, arguments))
        return Reject("PlayCardHelper rejection: Player prerequisites failed.");
    // A spell without an action text has no selectors to test, so it skips the target rules
    // altogether.
    if (isSpell && ability) {
        const TargetRules rules = TargetRules::Of(*ability);
        // Either a card or a lane will do. The lane is looked at only when the card doesn't fit or
        // none was named, so a bad card together with a fitting lane still counts as having a
        // target.
        const bool hasTarget = IsValidSpellTarget(playCard, rules, partners.Target, arguments) ||
                               IsLaneTargetValid(match, player, playCard, rules, decision);
        if (!TargetRequirementsMet(rules.Type, hasTarget))
            return Reject("PlayCardHelper rejection: Card requires a target, but one wasn't found.");
    }
    // Applies to cards bound for the creature board. A full lane can still pass, because
    // FindLegalLanes asks the rules of the lane and not whether there is room.
    if (playCard.FindGameZoneName(GameZoneType::Board) == GameZoneName::CreatureBoard &&
        !BoardLaneMaskUtilities::IsLaneSet(FindLegalLanes(playCard, arguments), decision.lane_index()))
        return Reject("PlayCardHelper rejection: Specified card lane is not open. Player: " + name +
                      ", Lane: " + std::to_string(decision.lane_index()));
    // Anything that isn't an item has passed by now. Items still have to answer for their bearer
    // or for the lane they are played to.
    return !playCard.HasSubtype(CardSubtype::Item) || IsItemValid(match, player, playCard, partners.Bearer, decision);
}

// The attacker is checked first, then whether it belongs to this player, then the target, and last
// the two together. GatherAttackTargets repeats several of these tests; the earlier ones give a
// more exact reason in the log.
bool AttackIsValid(const TriggerGameState& match, PlayerState& player, const CcgRpc::Decision& decision) {
    ServerCardCatalog& catalog = *match.CardCatalog;
    const CardNetUid attackerUid(decision.actor_card_net_uid());
    const std::string who = player.Name + " card net uid: " + std::to_string(decision.target_card_net_uid());
    if (!ValidateAttackingCard(match, player, attackerUid, "OnCardAttackCard"))
        return false;
    // Can be dereferenced because ValidateAttackingCard has just found this id in the same
    // catalog.
    ServerCard& attacker = *catalog.FindDynamicCard(attackerUid);
    // ValidateAttackingCard judges the card by its owner, whoever that is, so an opponent's card
    // that is able to attack would get this far.
    if (attacker.OwnerNetId != player.NetId)
        return Reject("OnCardAttackCard failed. The attacker belongs to another player: " + player.Name +
                      " card net uid: " + ToString(attackerUid));
    ServerCard* target = catalog.FindDynamicCard(CardNetUid(decision.target_card_net_uid()));
    if (!target)
        return Reject("OnCardAttackCard failed. Couldn't find target card: " + who);
    if (!target->CanBeExplicitlyTargetedByOpponentAttack(&attacker))
        return Reject("OnCardAttackCard failed. Target cannot be explicitly targeted by an opponent: " + who);
    if (!FindOwner(target, match.Players))
        return Reject("OnCardAttackCard failed. Couldn't find target owner for card: " + who);
    const CardList targets = GatherAttackTargets(attacker, MakeActor(catalog, player, match.Players));
    // Being in the gathered list covers reach, guards and immunity at once. The list is also empty
    // when the attacker may not attack, which is why the message names both causes.
    return std::ranges::find(targets, target) != targets.end() ||
           Reject(
               "OnCardAttackCard failed: the attacker is not allowed to attack or the target is not valid. "
               "Attacker InstanceId: " +
               ToString(attacker.InstanceId));
}

// The player passed in serves only for the messages. The rules are asked for the card's owner, so
// a caller that cares who gives the command has to compare the owner itself, as AttackIsValid
// does.
bool ValidateAttackingCard(const TriggerGameState& match, const PlayerState& player, CardNetUid attackingCardNetUid,
                           const char* callerDebugName) {
    ServerCardCatalog& catalog = *match.CardCatalog;
    // The caller's name opens each message, so that a refusal can be traced to the command behind
    // it. It must not be null, as a std::string is made from it.
    const std::string caller = callerDebugName;
    const std::string& name = player.Name;
    const std::string uid = " card net uid: " + ToString(attackingCardNetUid);
    ServerCard* card = catalog.FindDynamicCard(attackingCardNetUid);
    if (!card)
        return Reject(caller + " failed. Couldn't find dynamic card: " + name + uid);
    PlayerState* owner = FindOwner(card, match.Players);
    if (!owner || !AttackCardPrerequisitesMet(*card, MakeActor(catalog, *owner, match.Players)))
        return Reject(caller + " failed. Attacking card is not allowed to attack right now.: " + name + uid);
    // Compares addresses, so it is this very card that must be in the zone and not another one
    // like it.
    auto isCard = [&](const ServerCard& other) { return &other == card; };
    return catalog.ExistsInDynamicZone(isCard, *card, GameZoneType::Board) ||
           Reject(caller + " failed. Specified card wasn't in the player's relevant Board zone. PlayerName: " + name);
}

// Unlike the other two checks, this one takes the player as a pointer and refuses null before
// anything else. The actor comes next, then the target, and the ability's own rules last.
bool ActivateCardIsValid(const TriggerGameState& match, PlayerState* player, const CcgRpc::Decision& decision) {
    ServerCardCatalog& catalog = *match.CardCatalog;
    if (!player)
        return Reject("ActivateCardHelper failed. Activating player wasn't found.");
    const std::string& name = player->Name;
    const std::string actorUid = " card net uid: " + std::to_string(decision.actor_card_net_uid());
    ServerCard* actor = catalog.FindServerCard(CardNetUid(decision.actor_card_net_uid()));
    if (!actor)
        return Reject("ActivateCardHelper failed. Couldn't find card for player: " + name + actorUid);
    if (actor->OwnerNetId != player->NetId)
        return Reject("ActivateCardHelper failed. The card belongs to another player: " + name + actorUid);
    const CardNetUid targetUid(decision.target_card_net_uid());
    ServerCard* target = catalog.FindServerCard(targetUid);
    // An invalid id means that no card was chosen, which is allowed here. A valid id that finds
    // nothing is refused, so that a missing target isn't mistaken for none.
    if (targetUid.IsValid() && !target)
        return Reject("ActivateCardHelper failed. Couldn't find target card: " + name +
                      ", target card net uid: " + ToString(targetUid));
    PlayerState* targetOwner = FindOwner(target, match.Players);
    if (target && !targetOwner)
        return Reject("ActivateCardHelper failed. Targeting a card without a valid owner PlayerState: " + name +
                      ", target card net uid: " + ToString(targetUid));
    PlayerConditionalArguments arguments = MakeActor(catalog, *player, match.Players);
    // Requirements may ask about the target's owner, so this has to be set before the
    // prerequisites are tested. It stays null when there is no target.
    arguments.EventTargetPlayerState = targetOwner;
    if (!ActiveAbilityPrerequisitesMet(*actor, arguments))
        return Reject("ActivateCardHelper rejection: Prerequisites failed.");
    const ActivatedAbility& ability = *actor->ActivatedAbility;
    // TargetRules holds only a reference to the effects, so the gathered list is kept in a local
    // that lives as long as the rules do.
    const std::vector<Ptr<Effect>> effects = ability.GatherAllEffects();
    const TargetRules rules{ability.TargetingType, effects, ability.TargetSelectors};
    // As with spells, a card or a lane will do, and the lane is tried only after the card has
    // failed.
    const bool hasTarget = IsValidSpellTarget(*actor, rules, target, arguments) ||
                           IsLaneTargetValid(match, *player, *actor, rules, decision);
    // An ability whose type isn't RequiredTarget goes through even if neither the card nor the
    // lane was valid.
    return TargetRequirementsMet(rules.Type, hasTarget) ||
           Reject("ActivateCardHelper rejection: Target requirements failed.");
}

}  // namespace PlayCardHandler
