/*
 * Answers which keywords a card has or could gain, and builds the enchantments that grant
 * keywords, cover, freeze and the stats of an item. The keyword lists are drawn from the
 * `Keywords` table at compile time, and the queries and `CreateKeywordEnchantment` rest on them.
 * The builders go through `CreateEnchantment` or fill a fresh `Enchantment`, which the caller may
 * still adjust before it goes on a card. Further helpers copy expiry rules and permanent
 * enchantments from one holder to another, or decide which half of a split card receives an
 * enchantment.
 */
#include "rules/state/EnchantmentUtilities.h"

#include <algorithm>
#include <array>
#include <ranges>

#include "base/Log.h"
#include "config/cards/Keywords.h"
#include "rules/effects/conditions/CardStateTests.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCard.h"
#include "rules/triggers/TriggerGameState.h"

using enum EnchantmentAttributeModificationType;

// Gathers the attributes of all table entries whose kind is among `Kinds`, in the order of the
// table. A keyword added to the table with a fitting kind thus turns up without a change here.
template <KeywordKind... Kinds>
static consteval auto KeywordsOf() {
    constexpr auto isMeant = [](const Keyword& keyword) { return ((keyword.Kind == Kinds) || ...); };
    // The size of an array must be a constant, so the matches are counted before they are copied.
    // Counting and filtering share `isMeant`, which makes the array exactly as long as what is
    // written to it.
    std::array<AttributeType, std::ranges::count_if(Keywords, isMeant)> attributes{};
    std::ranges::transform(Keywords | std::views::filter(isMeant), attributes.begin(), &Keyword::Attr);
    return attributes;
}
static constexpr auto StandardKeywords = KeywordsOf<KeywordKind::Standard>();
// Includes the standard keywords, so whatever passes `IsKeywordEnchantment` passes
// `IsExtendedKeywordEnchantment` too.
static constexpr auto ExtendedKeywords = KeywordsOf<KeywordKind::Standard, KeywordKind::Extended>();

namespace EnchantmentUtilities {

bool IsKeywordEnchantment(AttributeType keywordType) {
    return std::ranges::find(StandardKeywords, keywordType) != StandardKeywords.end();
}

bool IsExtendedKeywordEnchantment(AttributeType keywordType) {
    return std::ranges::find(ExtendedKeywords, keywordType) != ExtendedKeywords.end();
}

// Searches the whole table, whatever the kind. An attribute that isn't in it has no amount.
bool IsIntegerKeywordEnchantment(AttributeType keywordType) {
    auto keyword = std::ranges::find(Keywords, keywordType, &Keyword::Attr);
    return keyword != Keywords.end() && keyword->HasAmount;
}

std::vector<AttributeType> GetStandardKeywords() {
    return {StandardKeywords.begin(), StandardKeywords.end()};
}

std::vector<AttributeType> GetExtendedKeywords() {
    return {ExtendedKeywords.begin(), ExtendedKeywords.end()};
}

std::vector<AttributeType> GetNonBuffAttributes() {
    return {AttributeType::Cover, AttributeType::Freeze};
}

// Looks at standard keywords alone; one that is merely extended is not reported even if the card
// has it.
std::vector<AttributeType> GetKeywordsOnCard(const ServerCard& serverCard) {
    std::vector<AttributeType> keywords;
    for (AttributeType keyword : StandardKeywords) {
        if (serverCard.QueryAttribute(keyword).Value != 0)
            keywords.push_back(keyword);
    }
    return keywords;
}

// On the board, charge only helps in the owner's turn in which the creature came.
static bool IsChargeOfUse(const ServerCard& card, const TriggerGameState& gameState) {
    if (card.CurrentGameZoneType != GameZoneType::Board)
        return true;
    const PlayerState* owner = gameState.FindPlayer(card.OwnerNetId);
    // An owner who can't be found makes charge useless, as does a card that has been there for a
    // turn or more.
    return owner && owner->IsMyTurn && card.NumTurns == 0;
}

std::vector<AttributeType> GetPossibleNewKeywords(const ServerCard& serverCard,
                                                  const TriggerGameState& triggerGameState) {
    std::vector<AttributeType> keywords = GetPossibleNewKeywordsFromList(serverCard, GetStandardKeywords());
    if (!IsChargeOfUse(serverCard, triggerGameState))
        std::erase(keywords, AttributeType::Charge);
    // Added after the list was filtered, so the test whether the card already has it must be made
    // again here.
    if (serverCard.HasSubtype(CardSubtype::Item) && !serverCard.Has(AttributeType::Mobilize))
        keywords.push_back(AttributeType::Mobilize);
    return keywords;
}

// Entries that aren't standard keywords are dropped, even extended ones. From a list with a
// standard keyword at 0, another at 1 and an extended one, just the first is returned. The order
// of the list is kept, and so are its duplicates.
std::vector<AttributeType> GetPossibleNewKeywordsFromList(const ServerCard& serverCard,
                                                          const std::vector<AttributeType>& keywordList) {
    std::vector<AttributeType> keywords;
    std::ranges::copy_if(keywordList, std::back_inserter(keywords), [&](AttributeType keyword) {
        return IsKeywordEnchantment(keyword) && serverCard.QueryAttribute(keyword).Value == 0;
    });
    return keywords;
}

Ptr<Enchantment> CreateEnchantment(const EnchantmentAttributeModification& modification) {
    auto enchantment = Make<Enchantment>();
    enchantment->AttributeModifications.push_back(modification);
    return enchantment;
}

// Returns null, with a warning, for an attribute outside the extended list, so callers must test
// the result.
Ptr<Enchantment> CreateKeywordEnchantment(AttributeType keywordType, EnchantmentAttributeModificationType modType,
                                          int32_t amount) {
    if (IsExtendedKeywordEnchantment(keywordType))
        return CreateEnchantment({modType, keywordType, amount});
    Log::Warning("Unable to create Keyword enchantment for " + ToString(keywordType));
    return nullptr;
}

// Cover ends on an attack in either case; the parameter merely adds the start of a turn as a
// second end.
Ptr<Enchantment> CreateCoverEnchantment(bool expireAtStartOfTurn) {
    Ptr<Enchantment> cover = CreateEnchantment({Set, AttributeType::Cover, 1});
    cover->ExpiresAtStartOfTurn = expireAtStartOfTurn;
    cover->ExpiresOnAttack = true;
    return cover;
}

// Always sets `Freeze`. A permanent one also sets `PermFreeze` and doesn't expire when the
// creature has not attacked; a look adds one more attribute.
Ptr<Enchantment> CreateFreezeEnchantment(bool isPermanent, FreezeType freezeType) {
    // Indexed by the value of `FreezeType`, so the order here must follow the enum.
    static constexpr AttributeType Looks[] = {AttributeType::None, AttributeType::IceFreeze, AttributeType::WebFreeze,
                                              AttributeType::BoneFreeze};
    Ptr<Enchantment> freeze = CreateEnchantment({Set, AttributeType::Freeze, 1});
    freeze->ExpiresAtEndOfTurnAfterNotAttacking = !isPermanent;
    if (isPermanent)
        freeze->AttributeModifications.emplace_back(Set, AttributeType::PermFreeze, 1);
    auto look = static_cast<size_t>(freezeType);
    // Value 2 picks `WebFreeze`. 0 means no special look, and values from 4 on, which have no
    // entry, are treated the same way instead of reading past the array.
    if (look > 0 && look < std::size(Looks))
        freeze->AttributeModifications.emplace_back(Set, Looks[look], 1);
    return freeze;
}

// Sets the attribute to 0 rather than adding to it. `Gives` therefore doesn't take this for an
// enchantment that gives `Freeze`.
Ptr<Enchantment> CreateFreezeBlockingEnchantment() {
    return CreateEnchantment({Set, AttributeType::Freeze, 0});
}

// Turns the item's attack and health into one enchantment, less what the enchantments in `given`
// already bring. An item with attack 5 and a given +2 yields +3, so that both together make 5
// again; without the subtraction the 2 would count twice. Returns null, with an error in the log,
// for a card that isn't an item.
Ptr<Enchantment> CreateBasicItemEnchantment(const ServerCard& itemCard, const EnchantmentList& given) {
    if (!itemCard.HasSubtype(CardSubtype::Item)) {
        Log::Error("Trying to equip a non-item. card instance id: " + ToString(itemCard.InstanceId));
        return nullptr;
    }
    auto enchantment = Make<Enchantment>();
    enchantment->BasicItemEnchantment = true;
    for (AttributeType name : {AttributeType::Attack, AttributeType::MaxHealth}) {
        int32_t value = itemCard.QueryAttribute(name).Value;
        for (const Ptr<EnchantmentInstance>& instance : given) {
            for (const EnchantmentAttributeModification& modification : instance->Enchantment->AttributeModifications)
                value -= modification.AttributeName == name ? modification.Value : 0;
        }
        // A negative rest is kept: attack 1 with a given +2 yields -1. A rest of 0 needs no
        // modification.
        if (value != 0)
            enchantment->AttributeModifications.emplace_back(Add, name, value);
    }
    itemCard.CopyMechanicsIconsToEnchantment(*enchantment);
    return enchantment;
}

// The value must be above 0, so a modification that takes the attribute away or sets it to 0
// doesn't count.
bool Gives(const Enchantment& enchantment, AttributeType name) {
    return HasModification(enchantment, [&](const EnchantmentAttributeModification& modification) {
        return modification.AttributeName == name && modification.Value > 0;
    });
}

// Not `ExpiresAfterRuneBreak` and `PermanentExpiresOnChange`: what is derived outlasts both.
void CopyExpirationFlags(const Enchantment& source, Enchantment& destination) {
    // Each assignment overwrites, so a flag that is off in the source is switched off in the
    // destination too. A new expiry rule in `Enchantment` has to be added here by hand to be
    // passed on.
    destination.MaxTurns = source.MaxTurns;
    destination.KeepWhenMovesOffBoard = source.KeepWhenMovesOffBoard;
    destination.ExpiresAtStartOfTurn = source.ExpiresAtStartOfTurn;
    destination.ExpiresAtStartOfSourcesTurn = source.ExpiresAtStartOfSourcesTurn;
    destination.ExpiresAtEndOfTurn = source.ExpiresAtEndOfTurn;
    destination.ExpiresAtEndOfFight = source.ExpiresAtEndOfFight;
    destination.ExpiresOnAttack = source.ExpiresOnAttack;
    destination.ExpiresOnIncomingDamage = source.ExpiresOnIncomingDamage;
    destination.ExpiresAtEndOfProphecy = source.ExpiresAtEndOfProphecy;
    destination.ExpiresAtEndOfTurnAfterNotAttacking = source.ExpiresAtEndOfTurnAfterNotAttacking;
    destination.PermanentExpiresOnLeavingBoard = source.PermanentExpiresOnLeavingBoard;
}

// Makes new instances, because an instance belongs to one card, but shares the `Enchantment`
// behind them. The copies name no source card, start with no turns active, and keep the remembered
// values of their originals. Without a card the list is empty.
EnchantmentList GetPermanentEnchantmentsCopy(const ServerCard* fromCard) {
    EnchantmentList copies;
    if (!fromCard)
        return copies;
    for (const Ptr<EnchantmentInstance>& instance : fromCard->PermanentEnchantments)
        copies.push_back(Make<EnchantmentInstance>(instance->Enchantment, instance->Stacks, 0, *instance));
    return copies;
}

// A half gets the enchantment if it has one of the wanted subtypes and can use what is given. An
// action that does no damage is refused a keyword enchantment, but gets one that just raises
// attack, for instance.
bool ShouldDistributeOnSplit(const Enchantment& doubleCardEnchantment, const Card& splitCard) {
    const std::vector<CardSubtype>& wanted = doubleCardEnchantment.SubcardDistributionSubtypes;
    // An empty list of subtypes means either half.
    bool isMeant = wanted.empty() ||
                   std::ranges::any_of(wanted, [&](CardSubtype subtype) { return splitCard.HasSubtype(subtype); });
    // An action has a use for keywords only if it does damage.
    bool needsNoKeywords = splitCard.HasSubtype(CardSubtype::Spell) &&
                           CardConditionals::IsDamageAction::StaticExecute(splitCard, IsOrNot::IsNot);
    // One standard keyword among the modifications is enough to withhold the whole enchantment,
    // including its other modifications.
    bool givesKeyword = std::ranges::any_of(doubleCardEnchantment.AttributeModifications, IsKeywordEnchantment,
                                            &EnchantmentAttributeModification::AttributeName);
    return isMeant && !(needsNoKeywords && givesKeyword);
}

}  // namespace EnchantmentUtilities
