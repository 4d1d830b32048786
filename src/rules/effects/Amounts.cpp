/*
 * Turns the numbers that content describes into values, both for the amounts of actions and for
 * what tests compare with. Each evaluation finds a base value in 64 bits, which `Scale` then
 * multiplies, shifts by the constant and caps; amounts of actions also get a lower bound. The
 * `FindBaseValue` template serves the methods that both kinds of data share, and the overload for
 * actions answers its own methods first. `ModifyCounter` is separate and applies a value that is
 * already known to a counter.
 */
#include "rules/effects/Amounts.h"

#include <algorithm>
#include <limits>

#include "config/effects/Enchantment.h"
#include "config/match/RandomIntegerGenerator.h"
#include "rules/ai/ServerAiUtils.h"
#include "rules/effects/Selectors.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

// `MaxMana` is read from the avatar card, other attributes from the player. Without a catalog in
// the player arguments or without an avatar, `MaxMana` is therefore 0 even though the player
// exists.
static int32_t AttributeOfPlayer(AttributeType name, const PlayerState* player, const TestArguments& arguments) {
    if (!player)
        return 0;
    if (name != AttributeType::MaxMana)
        return player->QueryAttribute(name).Value;
    // The avatar carries a player's greatest magica.
    const ServerCardCatalog* catalog = arguments.Players.CardCatalog;
    const ServerCard* avatar = catalog ? catalog->FindAvatar(player->NetId) : nullptr;
    return avatar ? avatar->QueryAttribute(name).Value : 0;
}

// A counter of 2 on the card and 3 on the player give 5. If either one is missing the result is 0,
// not the other's counter.
static int32_t TotalEmpowerCount(const ServerCard* card, const PlayerState* player) {
    if (!card || !player)
        return 0;
    constexpr auto Counter = RareAttributeType::EmpowerCounter;
    return card->QueryAttribute(Counter).Value + player->QueryAttribute(Counter).Value;
}

static int32_t NumStartingDeckColors(const PlayerState* player) {
    if (!player)
        return 0;
    const std::vector<CardSubtype>& colors = player->StartingDeckColors;
    // Neutral is no color, so the comparison, which counts as 1 when Neutral is found, is taken
    // off. Two colors and Neutral give 3 - 1 = 2.
    return static_cast<int32_t>(colors.size()) - (std::ranges::find(colors, CardSubtype::Neutral) != colors.end());
}

// The computer weighs only cards of a match.
static int32_t AiCardValue(const ServerCard* card, const TestArguments& arguments) {
    // The catalog of either the card or the player arguments is proof enough of a match.
    const bool isInMatch = arguments.Cards.CardCatalog || arguments.Players.CardCatalog;
    return card && isInMatch ? static_cast<int32_t>(ServerAiUtils::EvalCardValue(*card, {})) : 0;
}

// Keeps just the selected cards that are in a dynamic zone. `CountJournalEvents` selects without
// this filter, so cards elsewhere can still count there.
static CardList SelectInPlay(const CardSelectorList& selectors, const TestArguments& arguments) {
    if (!arguments.Cards.CardCatalog)
        return {};
    CardList cards =
        CardConditionals::SelectFromMatch(selectors, arguments.Cards, arguments.Players, arguments.Trigger);
    std::erase_if(cards, [](const ServerCard* card) { return !card->IsInDynamicZone; });
    return cards;
}

// The highest value among the cards, but at least 0.
template <class Measure>
static int32_t Highest(const CardList& cards, Measure measure) {
    // `std::max` needs two values of one type, so each measure has to return `int32_t`.
    int32_t highest = 0;
    for (const ServerCard* card : cards)
        highest = std::max(highest, measure(*card));
    return highest;
}

// What amounts and the values of tests have in common. Each counts these methods in an order of its own.
template <class Data>
static int64_t FindBaseValue(const Data& data, const TestArguments& arguments) {
    using Method = std::remove_cvref_t<decltype(data.ValueMethod)>;
    // Both lookups may give null. The cases that use the card or player check for it, here or in
    // the helper they call.
    const ServerCard* card = arguments.Cards.GetEventRoleCard(data.CardRole);
    const PlayerState* player = arguments.Players.GetEventRolePlayerState(data.PlayerRole);
    AttributeType attribute = data.AttributeName;
    RareAttributeType rareAttribute = data.RareAttributeName;

    // The cases go by name within the enum of `Data`, so both enums need all the names listed
    // here, or the template doesn't compile.
    switch (data.ValueMethod) {
        case Method::CountOfSelector:
            return static_cast<int64_t>(SelectInPlay(data.Selectors, arguments).size());
        case Method::ValueOfPlayerAttribute:
            return AttributeOfPlayer(attribute, player, arguments);
        case Method::ValueOfPlayerRareAttribute:
            return player ? player->QueryAttribute(rareAttribute).Value : 0;
        case Method::ValueOfCardAttribute:
            return card ? card->QueryAttribute(attribute).Value : 0;
        case Method::ValueOfCardHealth:
            return card ? card->CurrentHealth : 0;
        case Method::ValueOfCardRareAttribute:
            return card ? card->QueryAttribute(rareAttribute).Value : 0;
        case Method::TriggerValue:
            return arguments.Trigger.TriggerValue;
        case Method::HighestAttributeValueFromPool:
            return Highest(SelectInPlay(data.Selectors, arguments),
                           [&](const ServerCard& one) { return one.QueryAttribute(attribute).Value; });
        case Method::HighestRareAttributeValueFromPool:
            return Highest(SelectInPlay(data.Selectors, arguments),
                           [&](const ServerCard& one) { return one.QueryAttribute(rareAttribute).Value; });
        case Method::HighestCurrentHealthValueFromPool:
            return Highest(SelectInPlay(data.Selectors, arguments),
                           [](const ServerCard& one) { return one.CurrentHealth; });
        case Method::AiCardValue:
            return AiCardValue(card, arguments);
        case Method::TotalEmpowerCount:
            // Here the role of the card also says which player counts.
            return TotalEmpowerCount(card, arguments.Players.GetEventRolePlayerState(data.CardRole));
        case Method::NumStartingDeckColors:
            return NumStartingDeckColors(player);
        // For the value of a test, `Constant` ends here: a base of 0 leaves the constant that
        // `Scale` adds.
        default:
            return 0;
    }
}

template <class Data>
static int32_t Scale(const Data& data, int64_t base) {
    // A constant of 2, a multiplier of 3 and a base of 4 give 2 + 4 * 3 = 14, which a `MaxValue`
    // of 10 cuts to 10 and a `MaxValue` of 0 leaves alone. The cap is applied before the value is
    // narrowed, so a huge product ends at the cap instead of wrapping.
    int64_t value = data.ConstantValue + base * (data.ConstantMultiplier == 0 ? 1 : data.ConstantMultiplier);
    return static_cast<int32_t>(data.MaxValue >= 1 ? std::min<int64_t>(data.MaxValue, value) : value);
}

// Adds up the journal counts of the selected cards. With `AllPlayers` the journals are asked with
// the invalid id instead of a player's, but the player of the role must still exist, or the count
// is 0.
static int64_t CountJournalEvents(const ActionValueData& data, const TestArguments& arguments) {
    const PlayerState* player = arguments.Players.GetEventRolePlayerState(data.PlayerRole);
    if (!player || !arguments.Cards.CardCatalog)
        return 0;
    CardList pool =
        CardConditionals::SelectFromMatch(data.Selectors, arguments.Cards, arguments.Players, arguments.Trigger);
    PlayerUniqueId journalOwner = data.AllPlayers ? PlayerUniqueId::GetInvalid() : player->NetId;
    int64_t count = 0;
    for (const ServerCard* card : pool)
        count += card->QueryJournalCount(data.TimeWindow, data.JournalType, journalOwner);
    return count;
}

// Answers the two methods that tests don't have. The call with two arguments at the end can't come
// back here, because this overload takes three, so it reaches the template.
static int64_t FindBaseValue(const ActionValueData& data, const TestArguments& arguments,
                             RandomIntegerGenerator& generator) {
    switch (data.ValueMethod) {
        case ActionValueMethod::RandomRange:
            // Each evaluation draws again, so evaluating the same amount twice can give two
            // numbers.
            return generator.GenerateInRange(data.MinRandom, data.MaxRandom);
        case ActionValueMethod::CountOfJournalEvents:
            return CountJournalEvents(data, arguments);
        default:
            return FindBaseValue(data, arguments);
    }
}

// The cap in `Scale` comes first and the lower bound second. With a `MinValue` of 5 and a
// `MaxValue` of 3, a scaled value of 4 is cut to 3 and then raised to 5.
int32_t EvaluateValue(const ActionValueData& valueData, const CardConditionalArguments& cardArguments,
                      const PlayerConditionalArguments& playerArguments,
                      const TriggerConditionalArguments& triggerArguments, RandomIntegerGenerator& generator) {
    int64_t base = FindBaseValue(valueData, {cardArguments, playerArguments, triggerArguments}, generator);
    // The lower bound wins over the upper one.
    return std::max(valueData.MinValue, Scale(valueData, base));
}

// Takes everything from the running action. The random generator is dereferenced whatever the
// method, so the game state must hold one.
int32_t EvaluateValue(const ActionValueData& valueData, const ActionArguments& arguments) {
    return EvaluateValue(valueData, arguments.CardArguments, arguments.PlayerArguments, arguments.TriggerArguments,
                         *arguments.TriggerGameState.RandomGenerator);
}

// For `SumValues`, each operand is first evaluated in full, with its own constant, multiplier and
// cap, and may be a sum itself. The outer data then scales the total: operands of 3 and 4 with an
// outer multiplier of 2 and constant of 1 give 1 + 7 * 2 = 15.
int32_t EvaluateValue(const ConditionalValueData& valueData, const TestArguments& arguments) {
    if (valueData.ValueMethod != ConditionalValueMethod::SumValues)
        return Scale(valueData, FindBaseValue(valueData, arguments));
    int64_t sum = 0;
    for (const ConditionalValueData& operand : valueData.Values)
        sum += EvaluateValue(operand, arguments);
    return Scale(valueData, sum);
}

int32_t ModifyCounter(int32_t current, EnchantmentAttributeModificationType modificationType, int32_t value) {
    using enum EnchantmentAttributeModificationType;
    // Sums and products are worked out in 64 bits and then clamped, so a counter stops at the end
    // of its range instead of wrapping: 2,000,000,000 added to itself gives 2,147,483,647.
    auto limit = [](int64_t wide) {
        using Limits = std::numeric_limits<int32_t>;
        return static_cast<int32_t>(std::clamp<int64_t>(wide, Limits::min(), Limits::max()));
    };
    switch (modificationType) {
        case Add:
            return limit(int64_t{current} + value);
        case Multiply:
            return limit(int64_t{current} * value);
        case Max:
            return std::max(current, value);
        case Min:
            return std::min(current, value);
        // Any other type replaces the counter, and its current value is lost.
        default:
            return value;
    }
}
