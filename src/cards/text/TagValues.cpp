/*
 * Turns a numbered tag of a card's text into a string or a number: it finds the row for the tag
 * and computes what the row's method asks for. The text entry point deals with names first and
 * leaves numbers to Evaluate, which falls back to the bare definition when there is no client
 * card. A number that can't be told travels as an empty optional until an entry point replaces it,
 * with 0 in a text and -1 in a condition. Nothing is kept between calls, so each one reads the
 * context it is given anew.
 */
#include "cards/text/TagValues.h"

#include "base/Lists.h"
#include "base/Log.h"
#include "base/Text.h"
#include "cards/CardSurroundings.h"
#include "config/GameManager.h"
#include "ui/localisation/LocalizationManager.h"

namespace DynamicTextUtilities {
namespace {

using Method = DynamicTextMethods;
using Cards = CardSurroundings::Cards;
using Number = std::optional<int32_t>;

constexpr int32_t NoValue = -1;
// These rows serve a card that has no row of its own for the tag.
constexpr DynamicTextAssignment StandardLookups[] = {{.Tag = 10140, .Method = Method::CardName}};

const DynamicTextAssignment* FindRow(std::span<const DynamicTextAssignment> rows, int32_t tag) {
    return Lists::Find(rows, tag, &DynamicTextAssignment::Tag);
}

// With a client card the context's own definition is ignored, even if the shown card turns out to
// be none.
const Card* DefinitionOf(const CardTextContext& context) {
    return context.ClientCard ? context.ClientCard->ShownCard().Get() : context.Card;
}

const DynamicTextAssignment* FindRow(const Card* card, int32_t tag) {
    const DynamicTextAssignment* own = card ? FindRow(card->DynamicTextAssignments, tag) : nullptr;
    return own ? own : FindRow(StandardLookups, tag);
}

// Without surroundings the list is empty and counts come to 0. With them the client card must be
// set, which the callers make sure of first.
Cards OwnersCards(const CardTextContext& context, GameZoneName zone) {
    return context.Surroundings ? context.Surroundings->FindOwnersCards(*context.ClientCard, zone) : Cards();
}

// --- Numbers ---

int32_t CountBuried(const CardTextContext& context, CardSubtype kind) {
    return int32_t(std::ranges::count_if(OwnersCards(context, GameZoneName::Cemetery),
                                         [&](const auto& card) { return card->HasCardSubtype(kind); }));
}

// The card counts itself before it is played, too.
int32_t WardDamage(const CardTextContext& context) {
    constexpr int32_t Each = 2;
    auto wards = std::ranges::count_if(OwnersCards(context, GameZoneName::CreatureBoard), [](const auto& card) {
        return card->GetAttributeValue(AttributeType::Ward) > 0;
    });
    // With two wards on the board, this card being one, the result is 2 * 2 = 4. From the hand
    // with one other ward out it is 2 * (1 + 1) = 4 as well, and without surroundings 2 * (0 + 1)
    // = 2.
    bool isInPlay = context.Surroundings && context.ClientCard->GameZoneName == GameZoneName::CreatureBoard;
    return Each * int32_t(wards + !isInPlay);
}

// A gate gives two keywords from level 5 on, and one more with each further level.
int32_t InvadeKeywordCount(const ClientCard& gate) {
    // Level 5 gives 2, level 6 gives 3, and from level 11 on it stays at 8. Level 4 would give 1,
    // which is logged and raised to 2.
    int32_t count = gate.GetAttributeValue(AttributeType::UmbrathGateLevel) - 3;
    if (count < 2)
        Log::Error("Generated an invade keyword counter string with a value less than 2, which shouldn't be possible");
    return std::clamp(count, 2, 8);
}

// A card of the play history tells its own level. Any other takes the highest level among its
// owner's cards on the board, or 0 if none has one.
int32_t GateLevel(const CardTextContext& context) {
    if (context.ClientCard->IsPlayHistory)
        return context.ClientCard->GetAttributeValue(AttributeType::UmbrathGateLevel);
    int32_t highest = 0;
    for (const Ptr<ClientCard>& card : OwnersCards(context, GameZoneName::CreatureBoard))
        highest = std::max(highest, card->GetAttributeValue(AttributeType::UmbrathGateLevel));
    return highest;
}

Number HuntSuccesses(const ClientCard& card, const DynamicTextAssignment& row) {
    auto hunt = std::ranges::find(card.HuntStatus, row.HuntType, &ClientHuntState::HuntType);
    // A card without this hunt, or an index outside the list, gives no number instead of 0, so
    // that a condition can tell it from a hunt without successes.
    if (hunt == card.HuntStatus.end() || row.HuntIndex < 0 || row.HuntIndex >= std::ssize(hunt->HuntSuccesses))
        return std::nullopt;
    return hunt->HuntSuccesses[row.HuntIndex];
}

// Outside a match only these two methods have an answer; the rest give no number.
Number EvaluateDefinition(const Card& card, const DynamicTextAssignment& row) {
    if (row.Method == Method::CardAttribute)
        return card.GetIntegerAttribute(row.CardAttribute);
    int32_t value = 0;
    if (row.Method == Method::CardRareAttribute && card.TryGetDefaultRareAttributeValue(row.CardRareAttribute, value))
        return value;
    return std::nullopt;
}

Number Evaluate(const CardTextContext& context, const DynamicTextAssignment& row) {
    const ClientPlayerState* owner = context.PlayerState;
    // The definition is dereferenced unchecked here, so callers must have ruled out that both
    // cards are missing.
    if (!context.ClientCard)
        return EvaluateDefinition(*context.Card, row);
    const ClientCard& card = *context.ClientCard;
    switch (row.Method) {
        case Method::CardAttribute:
            return card.GetAttributeValue(row.CardAttribute);
        case Method::CardRareAttribute:
            return card.GetRareAttributeValue(row.CardRareAttribute);
        case Method::PlayerRareAttribute:
            return owner ? Number(owner->GetRareAttribute(row.PlayerRareAttribute)) : std::nullopt;
        case Method::TreasureHunt:
            return HuntSuccesses(card, row);
        case Method::ShoutLevel:
            return owner ? Number(owner->GetActionLevel(card.CardId)) : std::nullopt;
        case Method::TotalEmpowerCount:
            // A missing owner counts as 0 here, since the card's own counter is still known: 3 on
            // the player and 1 on the card make 4.
            return (owner ? owner->GetRareAttribute(RareAttributeType::EmpowerCounter) : 0) +
                   card.GetRareAttributeValue(RareAttributeType::EmpowerCounter);
        case Method::HarlundWardDamageValue:
            return WardDamage(context);
        case Method::BuriedActionsCount:
            return CountBuried(context, CardSubtype::Spell);
        case Method::FleshElementalCount:
            return CountBuried(context, CardSubtype::Creature);
        case Method::InvadeKeywordCount:
            return InvadeKeywordCount(card);
        case Method::GateLevel:
            return GateLevel(context);
        // The methods that stand for names end up here, so a condition on such a tag sees -1.
        default:
            return std::nullopt;
    }
}

bool DetermineIsVaryingValue(const DynamicTextAssignment& row) {
    // The range relies on the order of the enum: a method inserted between these two becomes
    // varying without a change here.
    return row.Method == Method::CardRareAttribute || row.Method == Method::PlayerRareAttribute ||
           (row.Method >= Method::TotalEmpowerCount && row.Method <= Method::GateLevel);
}

// An item's text tells its bonuses; they stand out only when something has raised them.
bool IsRaisedBonus(const ClientCard& item, const DynamicTextAssignment& row) {
    AttributeType bonus = row.CardAttribute;
    return row.Method == Method::CardAttribute &&
           (bonus == AttributeType::Attack || bonus == AttributeType::MaxHealth) &&
           item.GetAttributeValue(bonus) > item.GetBaseAttributeValue(bonus);
}

// --- Names ---

std::string BuriedLinkNames(const CardTextContext& context) {
    constexpr size_t MostNames = 10;
    Cards graveyard = OwnersCards(context, GameZoneName::Cemetery);
    std::vector<std::string> names;
    for (const ClientLinkData& link : context.ClientCard->Links) {
        auto buried =
            std::ranges::find(graveyard, link.LinkedCardNetId, [](const auto& card) { return card->NetUid.Id; });
        // Links to cards outside the graveyard, or without a base card, are passed over and don't
        // use up the limit.
        if (buried == graveyard.end() || !(*buried)->BaseCard)
            continue;
        names.push_back(GetCardName(*(*buried)->BaseCard));
        if (names.size() == MostNames) {
            names.push_back(Localized("common.dialog.additional"));
            break;
        }
    }
    return Text::Join(names, ", ");
}

// The first enchantment that refers to the tag decides. If its card can't be found the name is
// empty, and later enchantments aren't asked.
std::string ReferencedName(const ClientCard& card, int32_t tag) {
    for (const ClientEnchantment& enchantment : card.Enchantments) {
        auto reference = std::ranges::find(enchantment.TagReferences, tag, &DynamicTagReference::DynamicTagValue);
        if (reference == enchantment.TagReferences.end())
            continue;
        Ptr<Card> named = GameManager::Instance().GetCard(reference->ResourceReference.GetSpecificCardId());
        return named ? GetCardName(*named) : "";
    }
    return {};
}

}  // namespace

TagText EvaluateTextTagString(const CardTextContext& context, int32_t tag, int32_t constantModifier) {
    const ClientCard* card = context.ClientCard;
    const Card* definition = DefinitionOf(context);
    if (!card && !definition)
        return {};
    const DynamicTextAssignment* row = FindRow(definition, tag);
    // The standard rows have been searched by now, so the base card matters only for tags that
    // neither they nor the shown card know.
    if (!row && card)
        row = FindRow(card->BaseCard.Get(), tag);
    if (!row) {
        // A card that has changed keeps its enchantments, but no row for the names in their texts.
        const std::string name = card ? ReferencedName(*card, tag) : "";
        // Without a name the text is a number: a modifier of 3 gives -1 + 3, so "2".
        return name.empty() ? TagText{std::to_string(NoValue + constantModifier)} : TagText{name, true};
    }

    // Names return before the arithmetic, so the modifier has no effect on them.
    if (row->Method == Method::CardName)
        return {definition ? GetCardName(*definition) : ""};
    if (row->Method == Method::MordaneLinks)
        return {card ? BuriedLinkNames(context) : ""};
    if (row->Method == Method::EnchantmentTagReference)
        return {card ? ReferencedName(*card, tag) : "", card != nullptr};
    bool isItem = card && card->HasCardSubtype(CardSubtype::Item);
    // The sum is made in 64 bits so that it can't overflow: 2147483647 with a modifier of 1 reads
    // "2147483648". An item with base attack 2 is marked at 3, but not at 2 or 1.
    return {std::to_string(int64_t{Evaluate(context, *row).value_or(0)} + constantModifier),
            isItem ? IsRaisedBonus(*card, *row) : DetermineIsVaryingValue(*row)};
}

int32_t EvaluateTextTag(const CardTextContext& context, int32_t tag) {
    if (!context.ClientCard && !context.Card)
        return 0;
    // The definition may be none here; FindRow then searches only the standard rows.
    const DynamicTextAssignment* row = FindRow(DefinitionOf(context), tag);
    return row ? Evaluate(context, *row).value_or(NoValue) : NoValue;
}

}  // namespace DynamicTextUtilities
