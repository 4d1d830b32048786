/*
 * Answers yes-or-no questions about where a card stands and how it is tied to other cards, by
 * lane, zone, item, link, name or shared type. Each Test gets the card in question as lhs and
 * looks up what else it needs through its arguments, such as a card by its event role or a list
 * from the catalog. Where a setting applies, the bare fact goes to Answers or Compare together
 * with it. A null check in front of Answers makes the test fail under either setting, while one
 * inside its argument turns a missing card into a false fact that the setting still weighs.
 */
#include "rules/effects/conditions/CardRelationTests.h"

#include <algorithm>

#include "base/Log.h"
#include "config/match/LaneSides.h"
#include "rules/effects/Amounts.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

namespace CardConditionals {

DESCRIBE(AloneInLane, Check);
DESCRIBE(CardPosition, Is, Value);
DESCRIBE(CardsInLaneComparison, Owner, HowToCompare, RelativeComparison, AbsoluteValue);
DESCRIBE(InLane, Check, Lane, IgnoreCheckIfLaneMissing);
DESCRIBE(InLaneType, LaneType);
DESCRIBE(InLaneTypeCount, LaneTypes, Is, Value);
DESCRIBE(InSameLane, Same, OtherCard, UseBoardLaneIndex, UseItemOwner);
DESCRIBE(InTargetedLane, Lane, Owner);
DESCRIBE(LaneHasOpenCreatureSpot, Lane, Check);
DESCRIBE(SameZoneType, Check, OtherCard);
DESCRIBE(ZoneHasRoom, PlayerBoardSide, GameZoneName);
DESCRIBE(ZoneTypeHasRoom, PlayerBoardSide, GameZoneType);
DESCRIBE(HasItemEquipped, EquipState);
DESCRIBE(HasItemSubtypeEquipped, ItemSubtype, Check);
DESCRIBE(HasThreeItems) {}
DESCRIBE(IsEquipped, Check);
DESCRIBE(IsEquippedToRole, Wielder, Check);
DESCRIBE(IsEquippedWith, Item, Check);
DESCRIBE(SharesCreatureTypeWithWielder, Check, Item);
DESCRIBE(CardRoleType, Check, Role);
DESCRIBE(HasSameName, Same, OtherCard);
DESCRIBE(IsDiscardCopy, Check, Role);
DESCRIBE(LinkedTo, Check, LinkedToRole, LinkType, LinkRole);
DESCRIBE(Relationship, OtherCard, Are);
DESCRIBE(SharesAttributeType, Check, OtherCard);
DESCRIBE(SharesCreatureType, Check, OtherCard);

// The cards of both players in the lane of `card`, which is one of them.
static CardList GatherLaneOf(const ServerCard& card, const TestArguments& arguments) {
    // Lane index and zone must both match, so a card with the same index in another zone is left
    // out.
    auto isInLane = [&](const ServerCard& other) { return other.CurrentLaneIndex == card.CurrentLaneIndex; };
    return arguments.Cards.CardCatalog->GatherCardsInZone(isInLane, card.CurrentGameZoneName);
}

// A lane can have two types at once, and either of them is enough.
static bool IsInLaneOfType(const ServerCard& card, CardLaneType type) {
    return card.CurrentLaneType == type || card.CurrentExtraLaneType == type;
}

// None without an item, and when no card in the game carries it.
static ServerCard* FindWielder(const ServerCard* item, const TestArguments& arguments) {
    // An item keeps the instance id of its carrier in ItemTarget; an id that is not valid means
    // that nobody carries it.
    return item && item->ItemTarget.IsValid() ? arguments.Cards.CardCatalog->FindDynamicCard(item->ItemTarget)
                                              : nullptr;
}

// False for an empty list, so a card without subtypes of the wanted kind shares nothing.
static bool HasAnySubtype(const ServerCard& card, const std::vector<CardSubtype>& subtypes) {
    return std::ranges::any_of(subtypes, [&](CardSubtype subtype) { return card.HasSubtype(subtype); });
}

// Not symmetric: if `other` has All_Creature_Types, the answer is yes without a look at the types
// of `card`. Otherwise `card` must have one of the creature types gathered from `other`. Without
// `other` nothing is shared.
static bool SharesCreatureTypes(const ServerCard& card, const ServerCard* other) {
    return other &&
           (other->HasSubtype(CardSubtype::All_Creature_Types) || HasAnySubtype(card, other->GatherCreatureSubtypes()));
}

static bool HasRoom(const ServerCard& card, ::GameZoneName zoneName, PlayerRole side, const TestArguments& arguments) {
    const PlayerState* player = arguments.Players.GetEventRolePlayerState(side);
    // A double card falls apart into its halves.
    int32_t needed = card.HasSubtype(CardSubtype::Double) ? 2 : 1;
    // No player in that role means no room. A double card with a single empty slot fails, since 1
    // is less than 2, where any other card would fit.
    return player && arguments.Cards.CardCatalog->GetEmptySlotsInZone(zoneName, player->NetId) >= needed;
}

bool AloneInLane::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    // The card counts itself, so 1 means alone. Cards of the opponent count too, and one of them
    // in the lane is enough to make the fact false.
    return Answers(Check, GatherLaneOf(lhs, arguments).size() == 1);
}

bool CardPosition::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    // The value is evaluated for these arguments on each test, so it may depend on the event and
    // need not be a fixed number.
    return Compare(arguments.Cards.CardCatalog->FindCardPosition(lhs).CardIndex, Is, EvaluateValue(Value, arguments));
}

bool CardsInLaneComparison::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    CardList cards = GatherLaneOf(lhs, arguments);
    // Counts the card itself among those of its owner. Three cards of the owner and one of the
    // opponent give own 3 and others 1.
    auto own = static_cast<int32_t>(std::ranges::count(cards, lhs.OwnerNetId, &ServerCard::OwnerNetId));
    auto others = static_cast<int32_t>(cards.size()) - own;
    // For OtherPlayer the sides change places, so the example becomes own 1 and others 3. An owner
    // setting other than these two compares with both counts at 0.
    if (Owner == OwnerRequirement::OtherPlayer)
        std::swap(own, others);
    else if (Owner != OwnerRequirement::SamePlayer)
        own = others = 0;
    // Relative compares with the other side of the lane and Absolute with the configured number;
    // another style leaves the limit at 0.
    int32_t limit = 0;
    if (HowToCompare == ComparisonStyle::Relative)
        limit = others;
    else if (HowToCompare == ComparisonStyle::Absolute)
        limit = AbsoluteValue;
    return Compare(own, RelativeComparison, limit);
}

bool InLane::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    auto lane = static_cast<int32_t>(Lane);
    if (IgnoreCheckIfLaneMissing) {
        // Looks at the lanes that exist in the board zone meant for this card on its owner's side.
        // If the wanted lane is not among them, the test passes whatever Check says.
        BoardLaneMask lanes = arguments.Cards.CardCatalog->GatherAllBoardLanesMask(
            lhs.OwnerNetId, lhs.FindGameZoneName(GameZoneType::Board));
        if (!BoardLaneMaskUtilities::IsLaneSet(lanes, lane))
            return true;
    }
    return Answers(Check, lhs.CurrentLaneIndex == lane);
}

bool InLaneType::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    // What a lane does happens in itself, not in the other one of its type.
    const TriggerConditionalArguments& trigger = arguments.Trigger;
    // Matters only while a lane of the wanted type is acting. If lanes 0 and 1 both have that type
    // and lane 0 acts, a card in lane 1 fails and a card in lane 0 goes on to the plain type
    // check.
    bool isElsewhere = LaneType != CardLaneType::None && trigger.ActingLaneType == static_cast<int32_t>(LaneType) &&
                       trigger.ActingLaneIndex != lhs.CurrentLaneIndex;
    return !isElsewhere && IsInLaneOfType(lhs, LaneType);
}

bool InLaneTypeCount::Test(const ServerCard& lhs, const TestArguments&) const {
    // Counts the entries of the list that fit, not lanes. A card whose lane has two types, both of
    // them listed, gives 2.
    auto count = std::ranges::count_if(LaneTypes, [&](CardLaneType type) { return IsInLaneOfType(lhs, type); });
    return Compare(static_cast<int32_t>(count), Is, Value);
}

bool InSameLane::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    const ServerCard* other = arguments.Cards.GetEventRoleCard(OtherCard);
    if (!other) {
        // A missing role card counts as not being in the same lane, so the test holds for IsNot
        // and fails otherwise.
        Log::Error("InSameLane missing rolecard " + ToString(OtherCard));
        return Same == IsOrNot::IsNot;
    }
    // An item that is being carried is replaced by its carrier, whose lane is then compared. An
    // item without a valid target is compared by its own place.
    if (UseItemOwner && other->ItemTarget.IsValid())
        other = FindWielder(other, arguments);
    // Reached with null only if the item's carrier was not found. Unlike a missing role card, this
    // fails for IsNot as well.
    if (!other)
        return false;
    // The board lane comparison leaves the zone out, so the cards may be in different zones. The
    // other one needs both the same lane index and the same zone.
    return Answers(Same, UseBoardLaneIndex ? lhs.CurrentLaneIndex == other->BoardLaneIndex
                                           : lhs.CurrentLaneIndex == other->CurrentLaneIndex &&
                                                 lhs.CurrentGameZoneName == other->CurrentGameZoneName);
}

bool InTargetedLane::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    const LaneIdentifier& chosen = arguments.Cards.LaneDecision;
    // Without a valid lane decision, or for a card in a zone other than the chosen one, the test
    // fails before Lane and Owner are looked at.
    if (!chosen.IsValid() || lhs.CurrentGameZoneName != chosen.ZoneName)
        return false;
    bool isSameLane = lhs.BoardLaneIndex == chosen.LaneIndex;
    // A setting other than SameLane and OtherLane rules out neither lane.
    if ((Lane == LaneRequirement::SameLane && !isSameLane) || (Lane == LaneRequirement::OtherLane && isSameLane))
        return false;
    bool isSamePlayer = lhs.OwnerNetId == chosen.ZonePlayer;
    // SamePlayer and OtherPlayer each demand their side; any other setting accepts both players.
    return Owner == OwnerRequirement::SamePlayer ? isSamePlayer
                                                 : Owner != OwnerRequirement::OtherPlayer || !isSamePlayer;
}

bool LaneHasOpenCreatureSpot::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    // A card outside the creature board fails whatever Check says, so a negated check does not
    // pick up cards in hand or deck.
    if (lhs.CurrentGameZoneName != ::GameZoneName::CreatureBoard)
        return false;
    int32_t lane = lhs.BoardLaneIndex;
    if (Lane == LaneRequirement::Other)
        lane = LaneSides::Other(lane);
    // Only the lanes on the side of the card's owner are considered, also when the lane asked
    // about is the other one.
    BoardLaneMask open = arguments.Cards.CardCatalog->GatherOpenCreatureBoardLanesMask(lhs.OwnerNetId);
    return Answers(Check, BoardLaneMaskUtilities::IsLaneSet(open, lane));
}

bool SameZoneType::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    const ServerCard* other = arguments.Cards.GetEventRoleCard(OtherCard);
    // Compares the type of the zone and not its name, so two different zones of one type count as
    // the same.
    return other && Answers(Check, lhs.CurrentGameZoneType == other->CurrentGameZoneType);
}

bool ZoneHasRoom::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    return HasRoom(lhs, GameZoneName, PlayerBoardSide, arguments);
}

bool ZoneTypeHasRoom::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    // The card itself turns the zone type into a zone name, so the zone that is checked can differ
    // from card to card.
    return HasRoom(lhs, lhs.FindGameZoneName(GameZoneType), PlayerBoardSide, arguments);
}

bool HasItemEquipped::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    return Answers(EquipState, !arguments.Cards.CardCatalog->GatherItemsOf(lhs).empty());
}

bool HasItemSubtypeEquipped::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    // Works from the items' end: collects cards that name this card as their target and have the
    // subtype. One is enough.
    CardList items = arguments.Cards.CardCatalog->GatherCardList(
        [&](const ServerCard& card) { return card.ItemTarget == lhs.InstanceId && card.HasSubtype(ItemSubtype); });
    return Answers(Check, !items.empty());
}

bool HasThreeItems::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    // Three is the lower bound, so a card with four items passes as well.
    return arguments.Cards.CardCatalog->GatherItemsOf(lhs).size() >= 3;
}

bool IsEquipped::Test(const ServerCard& lhs, const TestArguments&) const {
    // Here the tested card is the item; HasItemEquipped asks the same of the carrier.
    return Answers(Check, lhs.ItemTarget.IsValid());
}

bool IsEquippedToRole::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    const ServerCard* wielder = arguments.Cards.GetEventRoleCard(Wielder);
    // The tested card is the item. If it is not attached, or no card has the role, the test fails
    // even when Check is negated.
    return wielder && lhs.ItemTarget.IsValid() && Answers(Check, wielder->InstanceId == lhs.ItemTarget);
}

bool IsEquippedWith::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    const ServerCard* item = arguments.Cards.GetEventRoleCard(Item);
    // The mirror image of IsEquippedToRole: the tested card is the carrier and the role names the
    // item. An unattached item fails under either setting.
    return item && item->ItemTarget.IsValid() && Answers(Check, item->ItemTarget == lhs.InstanceId);
}

bool SharesCreatureTypeWithWielder::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    // Becomes null if the role has no card, the item is not attached or its carrier is not found.
    // In all three cases no type is shared, and Check weighs that fact.
    const ServerCard* wielder = FindWielder(arguments.Cards.GetEventRoleCard(Item), arguments);
    return Answers(Check, SharesCreatureTypes(lhs, wielder));
}

bool CardRoleType::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    const ServerCard* other = arguments.Cards.GetEventRoleCard(Role);
    // Compares addresses, so only the very same card object matches and not another copy with the
    // same name.
    return other && Answers(Check, &lhs == other);
}

bool HasSameName::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    const ServerCard* other = arguments.Cards.GetEventRoleCard(OtherCard);
    // Without a role card the name is compared with an empty one, so a card that has a name does
    // not count as having the same.
    return Answers(Same, other ? lhs.GetCardName() == other->GetCardName() : lhs.GetCardName().empty());
}

bool IsDiscardCopy::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    const ServerCard* original = arguments.Cards.GetEventRoleCard(Role);
    // The id of the original must be valid, because otherwise an original without an id could
    // match a card that has no previous id.
    return Answers(Check, original && original->InstanceId.IsValid() && lhs.PreviousInstanceId == original->InstanceId);
}

bool LinkedTo::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    // The role card is passed on as it was found, so IsLinkedTo also gets null when no card has
    // that role.
    return Answers(Check, lhs.IsLinkedTo(arguments.Cards.GetEventRoleCard(LinkedToRole), LinkType, LinkRole));
}

bool Relationship::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    const ServerCard* other = arguments.Cards.GetEventRoleCard(OtherCard);
    // The fact put to Are is that the owners differ; for two cards of one player it is false.
    return other && Answers(Are, lhs.OwnerNetId != other->OwnerNetId);
}

bool SharesAttributeType::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    const ServerCard* other = arguments.Cards.GetEventRoleCard(OtherCard);
    // Has no counterpart to All_Creature_Types: the card must have one of the attribute subtypes
    // gathered from the other.
    return Answers(Check, other && HasAnySubtype(lhs, other->GatherAttributeSubtypes()));
}

bool SharesCreatureType::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    // A missing role card counts as sharing nothing, and Check still weighs that.
    return Answers(Check, SharesCreatureTypes(lhs, arguments.Cards.GetEventRoleCard(OtherCard)));
}

}  // namespace CardConditionals
