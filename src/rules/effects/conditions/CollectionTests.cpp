/*
 * Decides whether a card definition meets a condition, such as its rarity, its subtype or its
 * place in a player's deck. Most tests read just the definition; the others use the arguments to
 * reach a player, a card with a role in the event, or the copies in the match. The fact found then
 * goes to Compare or Answers with the configured setting.
 */
#include "rules/effects/conditions/CollectionTests.h"

#include <algorithm>

#include "config/cards/Card.h"
#include "rules/effects/Amounts.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

namespace CollectionConditionals {

DESCRIBE(AttributeValue, AttributeName, Is, ValueData);
DESCRIBE(InPlayerStartingDeck, Role, Check);
DESCRIBE(InPlayerZone, Role, Check, ZoneTypeMask);
DESCRIBE(IsUnique, Check);
DESCRIBE(Rarity, Check, CardRarity);
DESCRIBE(RoleType, Check, CardRole);
DESCRIBE(Subtype, Check, SubtypeName);

bool AttributeValue::Test(const Card& lhs, const TestArguments& arguments) const {
    // An attribute is one or the other, and reads as 0 in the wrong form.
    int32_t value = lhs.GetIntegerAttribute(AttributeName) + lhs.GetBoolAttribute(AttributeName);
    // A boolean attribute that is set gives 0 + 1 = 1, so content can test it as a number.
    return Compare(value, Is, EvaluateValue(ValueData, arguments));
}

bool InPlayerStartingDeck::Test(const Card& lhs, const TestArguments& arguments) const {
    const PlayerState* player = arguments.Players.GetEventRolePlayerState(Role);
    // Without a player both forms fail, so IsNot does not pass by default.
    return player &&
           Answers(Check, std::ranges::find(player->StartingDeck, lhs.ResourceId.Id) != player->StartingDeck.end());
}

bool InPlayerZone::Test(const Card& lhs, const TestArguments& arguments) const {
    const PlayerState* player = arguments.Players.GetEventRolePlayerState(Role);
    if (!player)
        return false;
    // The lambda reads `player`, so the null check has to come first. Copies are matched by kind
    // of card and by their present owner.
    CardList copies = arguments.Players.CardCatalog->GatherCardList([&](const ServerCard& card) {
        return card.CardId == lhs.ResourceId.Id && card.OwnerNetId == player->NetId &&
               GameZone::IsTypeInMask(card.CurrentGameZoneType, ZoneTypeMask);
    });
    return Answers(Check, !copies.empty());
}

bool IsUnique::Test(const Card& lhs, const TestArguments&) const {
    return Answers(Check, lhs.Unique);
}

bool Rarity::Test(const Card& lhs, const TestArguments&) const {
    return Answers(Check, lhs.Rarity == CardRarity);
}

bool RoleType::Test(const Card& lhs, const TestArguments& arguments) const {
    const ServerCard* card = arguments.Cards.GetEventRoleCard(CardRole);
    // An invalid id is refused before the comparison, so it can't match another invalid one or
    // pass the negative form.
    return card && !lhs.ResourceId.IsInvalid() && Answers(Check, card->GetCardResourceId().Id == lhs.ResourceId.Id);
}

bool Subtype::Test(const Card& lhs, const TestArguments&) const {
    return Answers(Check, lhs.HasSubtype(SubtypeName));
}

}  // namespace CollectionConditionals
