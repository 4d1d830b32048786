/*
 * Answers which plays, abilities, attacks and targets the rules allow, and gathers the legal lanes
 * and attack targets. Callers first build the player arguments with MakeActor; the larger tests
 * read the catalog and the acting player through them, and wrap the card with MakeSelf when
 * requirement objects have to be evaluated. Those tests combine smaller ones and end in the three
 * list tests for player, card and lane requirements. No result is kept between calls, so an answer
 * holds only for the match as it stands at that moment.
 */
#include "rules/commands/CardCommandUtilities.h"

#include <algorithm>

#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

namespace CardCommandUtilities {

namespace {

// The card is both the subject and the inciter, since it causes its own play, attack or ability.
// Only pointers are stored, so the catalog and the card must outlive the result. LaneDecision
// keeps its default until a caller fills it in.
CardConditionalArguments MakeSelf(ServerCardCatalog& catalog, ServerCard& card, ServerCard* target = nullptr) {
    return {.CardCatalog = &catalog, .SelfCard = &card, .InciterCard = &card, .DecisionTargetCard = target};
}

// Describes where the card is now. For a card that isn't on the board, the result names that other
// zone and not the lane it is headed for.
LaneIdentifier LaneOf(const ServerCard& card) {
    return {card.CurrentGameZoneName, card.OwnerNetId, card.CurrentLaneIndex};
}

// The limit is an attribute of the player's avatar. A missing avatar or a limit of 0 or less means
// no limit. With a limit of 3, a player who has played 2 cards may play another, and one who has
// played 3 may not.
bool HasPlaysLeft(const PlayerConditionalArguments& playerArguments) {
    const PlayerState& player = *playerArguments.SelfPlayerState;
    const ServerCard* avatar = playerArguments.CardCatalog->FindAvatar(player.NetId);
    int32_t limit = avatar ? avatar->QueryAttribute(AttributeType::MaxCardsPlayedPerTurn).Value : 0;
    return limit <= 0 || player.NumCardsPlayedThisTurn < limit;
}

// What the rules of both types of a lane ask of a creature that arrives there.
bool IsLaneOpenTo(ServerCard& card, int32_t laneIndex, const PlayerConditionalArguments& playerArguments) {
    const ServerCardCatalog& catalog = *playerArguments.CardCatalog;
    PlayerUniqueId player = playerArguments.SelfPlayerState->NetId;
    const LaneIdentifier lane{GameZoneName::CreatureBoard, player, laneIndex};
    CardConditionalArguments cardArguments = MakeSelf(*playerArguments.CardCatalog, card);
    // The card itself still carries the lane index of the place it is in now, so the lane under
    // test has to be handed over as the decision.
    cardArguments.LaneDecision = lane;
    // A lane has two types, and both have to agree: the first one whose requirements fail closes
    // the lane to this card.
    for (CardLaneType type : {catalog.QueryCreatureBoardLaneType(player, laneIndex),
                              catalog.QueryCreatureBoardExtraLaneType(player, laneIndex)}) {
        // A type for which no rules are found asks nothing of the card.
        Ptr<LaneTrigger> rules = GameManager::Instance().GetLane(type);
        if (rules && !(CardRequirementsMet(rules->CreatureSummonRequirements, cardArguments, playerArguments) &&
                       LaneRequirementsMet(rules->LaneSummonRequirements, {playerArguments.CardCatalog, lane, lane},
                                           cardArguments, playerArguments)))
            return false;
    }
    return true;
}

}  // namespace

// The acting player is both the subject and the inciter. The result points at the catalog and the
// player, which must outlive it. The opponent may come out null, which the searches for targets
// below check for.
PlayerConditionalArguments MakeActor(ServerCardCatalog& catalog, PlayerState& player, PlayerSpan players) {
    return {.CardCatalog = &catalog,
            .SelfPlayerState = &player,
            .InciterPlayerState = &player,
            .OpponentPlayerState = TriggerGameState{.Players = players}.FindOtherPlayer(player.NetId)};
}

// The player's action level for the card's resource id picks the entry. With three entries the
// highest index is 2, so a level of 5 gives entry 2 and a level of -1 gives entry 0.
const PlayCardAbility* FindPlayAbility(const ServerCard& card, const PlayerState& player) {
    const Card* definition = card.GetCard();
    // An empty list must be turned away before the clamp: its highest index would be -1, below the
    // lower bound of 0, and std::clamp is undefined for bounds in that order.
    if (!definition || definition->ActionPlayInformation.empty())
        return nullptr;
    const auto highest = static_cast<int32_t>(definition->ActionPlayInformation.size()) - 1;
    int32_t level = std::clamp(player.GetActionLevel(definition->ResourceId.Id), 0, highest);
    return definition->ActionPlayInformation[static_cast<size_t>(level)].Get();
}

LaneIdentifier FindTargetedLane(CcgRpc::BoardLaneTarget target, const PlayerState* player,
                                const PlayerState* opponent) {
    const bool isOwn = target == CcgRpc::MY_LEFT_LANE || target == CcgRpc::MY_RIGHT_LANE;
    const PlayerState* owner = isOwn ? player : opponent;
    // NONE has to be caught here. It isn't an own lane, so the opponent was picked as the owner
    // above, and FindLaneIndex would turn it into lane 1 of the opponent.
    if (target == CcgRpc::NONE || !owner)
        return LaneIdentifier::GetInvalid();
    return {GameZoneName::CreatureBoard, owner->NetId, FindLaneIndex(target)};
}

// Whatever isn't a left lane comes out as 1, NONE included, so a caller has to rule out NONE
// first.
int32_t FindLaneIndex(CcgRpc::BoardLaneTarget target) {
    return target == CcgRpc::MY_LEFT_LANE || target == CcgRpc::OTHER_LEFT_LANE ? 0 : 1;
}

// Only RequiredTarget can fail. For any other type the answer is true even when the chosen target
// was found invalid, so true doesn't vouch for the target.
bool TargetRequirementsMet(PlayTargetingType targetingType, bool hasValidTarget) {
    return targetingType != PlayTargetingType::RequiredTarget || hasValidTarget;
}

// The mask comes in by value and the card's own lane is added to that copy. With only lane 1 open
// and the card in lane 0, the result holds both lanes.
BoardLaneMask GatherRepositionBoardLanes(const ServerCardCatalog& catalog, const ServerCard& card,
                                         BoardLaneMask openLanes) {
    GameZone::Position position = catalog.FindCardPosition(card);
    // A card without a full position gets no lanes at all, not even the open ones.
    if (position.LaneIndex == ServerCard::InvalidPositionIndex ||
        position.CardIndex == ServerCard::InvalidPositionIndex)
        return {};
    BoardLaneMaskUtilities::AddLaneIndexToMask(openLanes, position.LaneIndex);
    return openLanes;
}

// ---- Lists of requirements ----

bool PlayerRequirementsMet(const std::vector<Ptr<IPlayerRequirement>>& requirements,
                           const PlayerConditionalArguments& playerArguments,
                           const CardConditionalArguments& cardArguments) {
    // An empty list counts as met, here and in the two tests below, and the first requirement that
    // fails ends the search.
    return std::ranges::all_of(requirements, [&](const Ptr<IPlayerRequirement>& requirement) {
        // Requirements need a log to write to. Only the answer matters here, so each gets a fresh
        // one that is then dropped.
        PlayerConditionalLog silent;
        return requirement->IsRequirementMet(silent, playerArguments, cardArguments, {});
    });
}

// The card arguments come before the player arguments here, the reverse of PlayerRequirementsMet,
// both in the signature and in the call to each requirement.
bool CardRequirementsMet(const std::vector<Ptr<ICardRequirement>>& requirements,
                         const CardConditionalArguments& cardArguments,
                         const PlayerConditionalArguments& playerArguments) {
    return std::ranges::all_of(requirements, [&](const Ptr<ICardRequirement>& requirement) {
        return requirement->IsRequirementMet(cardArguments, playerArguments, {});
    });
}

bool LaneRequirementsMet(const std::vector<Ptr<ILaneRequirement>>& requirements,
                         const LaneConditionalArguments& laneArguments, const CardConditionalArguments& cardArguments,
                         const PlayerConditionalArguments& playerArguments) {
    // The lane arguments name two lanes. The callers in this file pass the same lane for both.
    return std::ranges::all_of(requirements, [&](const Ptr<ILaneRequirement>& requirement) {
        return requirement->IsRequirementMet(laneArguments, cardArguments, playerArguments);
    });
}

// ---- Magica and the ring ----

bool ManaRequirementsMet(const ServerCard& card, const PlayerConditionalArguments& playerArguments) {
    // Cards in these two zones are played without payment, so neither their cost nor a ban on that
    // cost is looked at.
    if (card.CurrentGameZoneType == GameZoneType::Prophecy || card.CurrentGameZoneType == GameZoneType::Betray)
        return true;
    const PlayerState& player = *playerArguments.SelfPlayerState;
    return card.CanAffordCard(player.QueryAttribute(AttributeType::Mana).Value) &&
           !HasManaCostRestriction(card, player.NetId, *playerArguments.CardCatalog);
}

bool HasManaCostRestriction(const ServerCard& card, PlayerUniqueId playerId, const ServerCardCatalog& catalog) {
    const ServerCard* avatar = catalog.FindAvatar(playerId);
    // Bans on a cost count only while the player's own avatar has this attribute. Without it the
    // board isn't searched.
    if (!avatar || !avatar->Has(AttributeType::ExtraManaPlayRules))
        return false;
    // Cards store the cost that they forbid plus one.
    const int32_t forbidden = card.QueryAttribute(AttributeType::ManaCost).Value + 1;
    // A card that costs 3 looks for an enemy card with the value 4. Because of the added one, a
    // ban on cost 0 is stored as 1, and a value of 0 bans no card with a cost of 0 or more.
    return std::ranges::any_of(catalog.GatherInPlayCardList(), [&](const ServerCard* other) {
        return other->OwnerNetId != playerId && other->CurrentGameZoneType == GameZoneType::Board &&
               other->QueryAttribute(AttributeType::PreventOpponentManaPlay).Value == forbidden;
    });
}

// A missing attribute counts as permission, so a player who has neither passes. If both are there,
// CanUseRing 1 with RingUsesLeft 2 passes, while CanUseRing 1 with RingUsesLeft 0 fails.
bool ManaRingRequirementsMet(const PlayerState& player) {
    PlayerAttributeQueryResult canUse = player.QueryAttribute(AttributeType::CanUseRing);
    PlayerAttributeQueryResult usesLeft = player.QueryAttribute(AttributeType::RingUsesLeft);
    return (!canUse.HasAttribute || canUse.Value >= 1) && (!usesLeft.HasAttribute || usesLeft.Value > 0);
}

// ---- What a card may do ----

bool PlayCardPrerequisitesMet(ServerCard& card, const PlayerConditionalArguments& playerArguments) {
    // The card must have a definition by the time its player requirements are read;
    // PlayCardIsValid makes sure of that before it calls this. Cost and plays left come first, so
    // requirement objects are evaluated only for a card that passes both.
    return ManaRequirementsMet(card, playerArguments) && HasPlaysLeft(playerArguments) &&
           PlayerRequirementsMet(card.GetCard()->PlayRequirements->PlayerRequirements, playerArguments,
                                 MakeSelf(*playerArguments.CardCatalog, card));
}

// Starts from all lanes of the board zone that the card goes to and strikes out those whose rules
// refuse it.
BoardLaneMask FindLegalLanes(ServerCard& card, const PlayerConditionalArguments& playerArguments) {
    const GameZoneName board = card.FindGameZoneName(GameZoneType::Board);
    BoardLaneMask lanes =
        playerArguments.CardCatalog->GatherAllBoardLanesMask(playerArguments.SelfPlayerState->NetId, board);
    // Lane rules are asked for the creature board only. A card bound for another board zone keeps
    // the whole mask.
    if (board != GameZoneName::CreatureBoard)
        return lanes;
    // The loop runs over each index that a mask can hold, so a lane that isn't set is skipped
    // before its types are looked up.
    for (int32_t lane = 0; lane < static_cast<int32_t>(BoardLaneMask::Index::Count); lane++) {
        if (BoardLaneMaskUtilities::IsLaneSet(lanes, lane) && !IsLaneOpenTo(card, lane, playerArguments))
            BoardLaneMaskUtilities::ClearLaneIndexOnMask(lanes, lane);
    }
    return lanes;
}

// Tests a record that asks something of the player, of the card and of its lane.
template <class Requirements>
static bool AllRequirementsMet(const Requirements& requirements, ServerCard& card,
                               const PlayerConditionalArguments& players) {
    // Works for records with these three lists, such as attack requirements and strong hints. The
    // lane is the one where the card stands now, not one that it might move to.
    const CardConditionalArguments cards = MakeSelf(*players.CardCatalog, card);
    const LaneIdentifier lane = LaneOf(card);
    return PlayerRequirementsMet(requirements.PlayerRequirements, players, cards) &&
           CardRequirementsMet(requirements.CardRequirements, cards, players) &&
           LaneRequirementsMet(requirements.LaneRequirements, {players.CardCatalog, lane, lane}, cards, players);
}

// Judges the attacker and its player alone; what can be hit is left to HasAttackTarget and
// GatherAttackTargets. A PlayerCannotAttack value above 0 stops the attack, and a card without
// attack requirements skips the last test.
bool AttackCardPrerequisitesMet(ServerCard& attacker, const PlayerConditionalArguments& playerArguments) {
    return attacker.CurrentGameZoneType == GameZoneType::Board && !attacker.IsDying() && attacker.CanCardAttack() &&
           playerArguments.SelfPlayerState->QueryAttribute(AttributeType::PlayerCannotAttack).Value <= 0 &&
           (!attacker.AttackRequirements ||
            AllRequirementsMet(*attacker.AttackRequirements, attacker, playerArguments));
}

bool StrongHintPrerequisitesMet(ServerCard& card, const PlayerConditionalArguments& playerArguments) {
    const StrongHintRequirements* hint = card.StrongHintRequirements;
    // Empty lists count as met in AllRequirementsMet, so a hint that asks nothing must be caught
    // here, or it would pass at any time.
    const bool asksNothing =
        !hint || (hint->PlayerRequirements.empty() && hint->CardRequirements.empty() && hint->LaneRequirements.empty());
    return !asksNothing && AllRequirementsMet(*hint, card, playerArguments);
}

// Uses and dying are settled before any requirement is evaluated. Neither a lane nor a target is
// asked about; ActivateCardIsValid tests the target afterwards.
bool ActiveAbilityPrerequisitesMet(ServerCard& card, const PlayerConditionalArguments& playerArguments) {
    if (card.HasConsumedAllUses() || card.IsDying() || card.HasConsumedAllAbilityUsesForThisTurn())
        return false;
    const CardConditionalArguments cards = MakeSelf(*playerArguments.CardCatalog, card);
    return PlayerRequirementsMet(card.ActivatedAbility->ActivationPlayerRequirements, playerArguments, cards) &&
           CardRequirementsMet(card.ActivatedAbility->ActivationCardRequirements, cards, playerArguments);
}

// ---- Targets of an attack ----

namespace {

// The lane that decides which guards stand in the way.
int32_t FindContestedLane(const ServerCard& attacker, const ServerCard& target) {
    // An attack on an avatar has to get past the guards of the attacker's lane. For a creature its
    // own lane counts: when an attacker in lane 0 reaches for a creature in lane 1, the guards of
    // lane 1 matter.
    return target.HasSubtype(CardSubtype::Avatar) ? attacker.CurrentLaneIndex : target.CurrentLaneIndex;
}

bool IsWithinReach(const ServerCard& attacker, const ServerCard& target) {
    const bool isFriend = attacker.OwnerNetId == target.OwnerNetId;
    // Lanes don't matter for an avatar. The enemy's is in reach, and the attacker's own only with
    // CanAttackFriendFace; CanAttackFriendlies opens friendly creatures but not the avatar.
    if (target.HasSubtype(CardSubtype::Avatar))
        return !isFriend || attacker.Has(AttributeType::CanAttackFriendFace);
    if (isFriend && !attacker.Has(AttributeType::CanAttackFriendlies))
        return false;
    // One of these is enough. A guard of both lanes can be hit from either of them, and an
    // attacking avatar isn't bound to a lane.
    return target.CurrentLaneIndex == attacker.CurrentLaneIndex || attacker.Has(AttributeType::CanAttackOtherLane) ||
           target.CanBeAttackedFromAnyLane() || (target.MustBeAttackedFirst() && target.GuardsBothLanes()) ||
           attacker.HasSubtype(CardSubtype::Avatar);
}

// The guard must be an enemy of the attacker and on the target's side, so an attack on a friendly
// card is never blocked.
bool IsGuardedBy(const ServerCard& guard, const ServerCard& attacker, const ServerCard& target) {
    return guard.MustBeAttackedFirst() && guard.OwnerNetId != attacker.OwnerNetId &&
           guard.OwnerNetId == target.OwnerNetId && !attacker.CanIgnoreEnemyKeywords(&guard) &&
           (guard.GuardsBothLanes() || guard.CurrentLaneIndex == FindContestedLane(attacker, target));
}

// Leaves guards aside, because they depend on the other targets; GatherAttackTargets deals with
// them. The last test is asked of friendly targets as well.
bool IsLegalTarget(const ServerCard& attacker, const ServerCard& target) {
    return &target != &attacker && !target.IsDying() && IsWithinReach(attacker, target) &&
           target.CanBeExplicitlyTargetedByOpponentAttack(&attacker);
}

}  // namespace

// Stops at the first legal target instead of building a list. It can be true while
// GatherAttackTargets returns nothing, namely when the only legal targets are immune.
bool HasAttackTarget(ServerCard& attacker, const PlayerConditionalArguments& playerArguments) {
    if (!AttackCardPrerequisitesMet(attacker, playerArguments))
        return false;
    auto isLegal = [&](const ServerCard& target) { return IsLegalTarget(attacker, target); };
    // A guard in the way is a target itself.
    for (GameZoneName zone : {GameZoneName::AvatarBoard, GameZoneName::CreatureBoard}) {
        // The player's own side can be searched without a condition, since IsWithinReach turns
        // away friends that the attacker may not hit.
        for (const PlayerState* side : {playerArguments.OpponentPlayerState, playerArguments.SelfPlayerState}) {
            if (side && playerArguments.CardCatalog->GetFirstMatchingCard(isLegal, side->NetId, zone))
                return true;
        }
    }
    return false;
}

// Collects the legal targets first and then drops those behind a guard. Say an attacker in lane 0
// that ignores no keywords faces a guard and another creature in lane 0 and the enemy avatar: all
// three are collected, and only the guard is returned.
CardList GatherAttackTargets(ServerCard& attacker, const PlayerConditionalArguments& playerArguments) {
    if (!AttackCardPrerequisitesMet(attacker, playerArguments))
        return {};
    // Immune cards are dropped before guards are looked up among the targets, so an immune guard
    // holds nothing back.
    auto isLegal = [&](const ServerCard& target) {
        return IsLegalTarget(attacker, target) && !target.Has(AttributeType::Immune);
    };
    // Either attribute is reason enough to search the player's own side. Whether a creature or
    // only the avatar may be hit there is still up to IsWithinReach.
    const bool attacksFriends =
        attacker.Has(AttributeType::CanAttackFriendlies) || attacker.Has(AttributeType::CanAttackFriendFace);
    CardList targets;
    for (const PlayerState* side :
         {playerArguments.OpponentPlayerState, attacksFriends ? playerArguments.SelfPlayerState : nullptr}) {
        if (!side)
            continue;
        for (GameZoneName zone : {GameZoneName::CreatureBoard, GameZoneName::AvatarBoard}) {
            CardList legal = playerArguments.CardCatalog->GatherCardsInZone(isLegal, side->NetId, zone);
            targets.insert(targets.end(), legal.begin(), legal.end());
        }
    }
    // When the attacker ignores guards or none were collected, no target can be blocked and the
    // list is final.
    if (attacker.CanIgnoreMustBeAttackedFirst() || std::ranges::none_of(targets, &ServerCard::MustBeAttackedFirst))
        return targets;

    // One guard doesn't hide another: with two guards in the way, both stay open to attack.
    auto isGuarded = [&](const ServerCard* target) {
        return !target->MustBeAttackedFirst() && std::ranges::any_of(targets, [&](const ServerCard* guard) {
            return IsGuardedBy(*guard, attacker, *target);
        });
    };
    // Guards are looked up in the whole list, so that it must stay as it is meanwhile.
    CardList open;
    std::ranges::copy_if(targets, std::back_inserter(open),
                         [&](const ServerCard* target) { return !isGuarded(target); });
    return open;
}

// ---- Targets of an effect ----

bool IsValidSpellTarget(ServerCard& card, const TargetRules& rules, ServerCard* targetCard,
                        const PlayerConditionalArguments& playerArguments) {
    // A card can't aim at itself while it is being played, because it isn't on the board yet.
    if (!targetCard || targetCard->IsDying() ||
        (targetCard == &card && card.CurrentGameZoneType != GameZoneType::Board))
        return false;
    const CardConditionalArguments cardArguments = MakeSelf(*playerArguments.CardCatalog, card);
    // All card expressions of one selector must hold together, so a card selector without
    // expressions accepts any card. Selectors of another decision type accept none.
    auto accepts = [&](const DecisionConditionalExpression& selector) {
        return selector.DecisionType == DecisionType::Card &&
               std::ranges::all_of(selector.CardConditionalExpressions, [&](const auto& test) {
                   return test->Evaluate(targetCard, cardArguments, playerArguments, {});
               });
    };
    // One fitting selector is enough, and without selectors no card is valid. The target then has
    // its own say, which may depend on the effects and on whether they only deal damage.
    return std::ranges::any_of(rules.Selectors, accepts) &&
           targetCard->CanBeExplicitlyTargetedByCard(card, &rules.Effects, rules.IsDamageOnly);
}

bool IsValidSpellTarget(ServerCard& card, const TargetRules& rules, const LaneIdentifier& lane,
                        const PlayerConditionalArguments& playerArguments) {
    ServerCardCatalog& catalog = *playerArguments.CardCatalog;
    // The count is that of the named zone and player. With two lanes, the indices 0 and 1 pass,
    // and -1 and 2 don't.
    if (lane.LaneIndex < 0 || lane.LaneIndex >= catalog.FindLaneCount(lane.ZoneName, lane.ZonePlayer))
        return false;
    CardConditionalArguments cardArguments = MakeSelf(catalog, card);
    // Expressions that read the decision see the lane as the player named it, even while the other
    // half of it is being tested.
    cardArguments.LaneDecision = lane;
    auto accepts = [&](const DecisionConditionalExpression& selector, const PlayerState* half) {
        // Keeps the zone and index and swaps the player: a decision for the player's own lane 0
        // becomes lane 0 of the opponent when the opponent's half is tested.
        const LaneIdentifier tested{lane.ZoneName, half->NetId, lane.LaneIndex};
        return std::ranges::all_of(selector.LaneConditionalExpressions, [&](const auto& test) {
            return test->Evaluate(tested, {&catalog, LaneOf(card), tested}, cardArguments, playerArguments);
        });
    };
    const PlayerState* halves[] = {playerArguments.SelfPlayerState, playerArguments.OpponentPlayerState};
    return std::ranges::any_of(rules.Selectors, [&](const DecisionConditionalExpression& selector) {
        // Every decision type other than Card is treated as asking for a lane.
        if (selector.DecisionType == DecisionType::Card)
            return false;
        // A whole lane is meant by either of its halves.
        return std::ranges::any_of(halves, [&](const PlayerState* half) {
            // LaneLeftOrRight may be met by either half. The other types are asked only of the
            // half whose player the decision named. A null opponent is ruled out first, before its
            // id is read.
            bool isAsked =
                half && (selector.DecisionType == DecisionType::LaneLeftOrRight || half->NetId == lane.ZonePlayer);
            return isAsked && accepts(selector, half);
        });
    });
}

}  // namespace CardCommandUtilities
