/*
 * Builds the card offers that a player chooses from and, for fabricated cards, makes the card that
 * was chosen. `Fabricate` rolls three powers and three upgrades, packs them into one number on the
 * player and adds a preview of each combination. `CompleteFabricate` later unpacks that number by
 * the chosen indexes and creates the card in the hand. The two share nothing but this number, so
 * the packing and the order of the upgrade lists must agree between them. `BuildCustomUiCards` is
 * separate and turns a list of card references into previews.
 */
#include "rules/effects/players/FabricateActions.h"

#include <algorithm>
#include <numeric>

#include "base/Lists.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "config/effects/Enchantment.h"
#include "config/effects/Fabrication.h"
#include "config/match/ListShuffle.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/ActionArguments.h"
#include "rules/effects/Offers.h"
#include "rules/effects/References.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

namespace PlayerActions {

struct Fabricate : IPlayerAction {
    PLAYER_ACTION(Fabricate, Fabricate)

    // How many bits each value of a roll takes.
    static constexpr int32_t EncodePowerOfTwo = 5;
    // The largest number that five bits hold. A power may thus be 31 at most, while upgrades are
    // numbered from 0, so 32 of them fit.
    static constexpr int32_t MaxEncodeValue = 31;

    // The rolled powers are sorted, so this card gets the lowest, the next one the middle and the
    // last one the highest. All three must be found, or nothing is offered.
    EditorCardReference LowCardRef;
    EditorCardReference MidCardRef;
    EditorCardReference HighCardRef;
    int32_t MinPower = 1;
    int32_t MaxPower = 10;
    // At most one power of this height is offered.
    int32_t HighLevelMark = 8;
    // Upgrades are numbered through both lists, keywords first. A roll keeps only these numbers,
    // so a changed order or length would give a stored roll another meaning.
    std::vector<AttributeType> KeywordChoices;
    std::vector<Ptr<Enchantment>> EnchantChoices;
};

// Its choices must be those of the `Fabricate` that rolled.
struct CompleteFabricate : IPlayerAction {
    PLAYER_ACTION(CompleteFabricate, CompleteFabricate)

    EditorCardReference CardRef;
    // From 0 to 2, where 0 is the lowest of the rolled powers.
    int32_t powerChoiceIndex = 0;
    // From 0 to 2 in the order of the roll; it is not an index into the lists below.
    int32_t enchantChoiceIndex = 0;
    std::vector<AttributeType> KeywordChoices;
    std::vector<Ptr<Enchantment>> EnchantChoices;
};

DESCRIBE(BuildCustomUiCards, RandomizeOrder, EnforceUniqueness, Choices, FailureCase);
DESCRIBE(Fabricate, LowCardRef, MidCardRef, HighCardRef, MinPower, MaxPower, HighLevelMark, KeywordChoices,
         EnchantChoices);
DESCRIBE(CompleteFabricate, CardRef, powerChoiceIndex, enchantChoiceIndex, KeywordChoices, EnchantChoices);

// ---- BuildCustomUiCards ----

void BuildCustomUiCards::Execute(const PlayerActionArguments& actionArguments) const {
    StaticExecute(actionArguments);
}

// The ids passed in are offered along with the choices and also count as taken when cards must be
// unique. They keep the failure card away too, since that is used only if there is no id at all.
void BuildCustomUiCards::StaticExecute(const ActionArguments& arguments, std::vector<int32_t> currentCardIdList) const {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    std::vector<CustomDisplayCard>* offers = Offers::Find(arguments, "BuildCustomUiCards");
    if (!offers)
        return;
    std::vector<int32_t> ids = std::move(currentCardIdList);
    for (const NamedEditorCardReference& choice : Choices) {
        // With uniqueness, each reference is told the ids gathered so far, including those just
        // found. Otherwise it gets an empty list, and the same card may come up twice.
        const Card* card = EvaluateReference(choice.CardReference, arguments, offers,
                                             EnforceUniqueness ? ids : std::vector<int32_t>());
        if (card)
            ids.push_back(card->ResourceId.Id);
    }
    const Card* failureCard = ids.empty() ? FindFailureCard(FailureCase) : nullptr;
    if (failureCard)
        ids.push_back(failureCard->ResourceId.Id);

    const ServerCard* self = arguments.CardArguments.SelfCard;
    for (int32_t id : ids) {
        Ptr<Card> card = GameManager::Instance().GetCard(id);
        // Checked again against the offers themselves, which may hold cards that were never in
        // `ids`.
        if (card && !(EnforceUniqueness && Offers::HasCard(*offers, id)))
            Offers::AddPreview(*offers, *gameState.CardCatalog,
                               card->CreateHistoryCardForDisplay(self && self->Premium));
    }
    // Shuffles the whole list, including offers that were there before this call.
    if (RandomizeOrder)
        ListShuffle::Shuffle(*offers, *gameState.RandomGenerator);
}

// ---- Fabricate ----

namespace {

// Both ends are included, and each value occurs once, so taking the first few gives distinct
// picks. `maxValue` must not lie far below `minValue`, as the size would turn negative;
// `FindMistake` rules this out for `Fabricate`.
std::vector<int32_t> GetShuffledIntList(int32_t minValue, int32_t maxValue, RandomIntegerGenerator& generator) {
    std::vector<int32_t> values(static_cast<size_t>(maxValue - minValue + 1));
    std::iota(values.begin(), values.end(), minValue);
    ListShuffle::Shuffle(values, generator);
    return values;
}

// The first high power stays; others give way to the next low one, as long as there is one.
void KeepOneHighPower(std::vector<int32_t>& powers, int32_t highLevelMark) {
    bool hasHigh = false;
    for (int32_t i = 0; i < Fabrication::NumPowersToChoose; i++) {
        auto power = powers.begin() + i;
        if (*power < highLevelMark || !std::exchange(hasHigh, true))
            continue;
        // The search starts at the present place, so powers already settled stay put. With a mark
        // of 8, 9 10 4 8 2 becomes 9 4 10 8 2 and then 9 4 2 8 10, which leaves 9, 4 and 2 as the
        // picks.
        auto low = std::find_if(power, powers.end(), [&](int32_t value) { return value < highLevelMark; });
        if (low != powers.end())
            std::iter_swap(power, low);
    }
}

// Three powers, then three upgrades, from the lowest bits up.
int32_t Encode(const std::vector<int32_t>& powers, const std::vector<int32_t>& upgrades) {
    // Six values of five bits take 30 bits, which leaves the sign bit clear. Powers 2, 5, 9 and
    // upgrades 0, 3, 1 give 2 + 5·2^5 + 9·2^10 + 0·2^15 + 3·2^20 + 1·2^25 = 36709538.
    int32_t rolls = 0;
    for (size_t i = 0; i < Fabrication::NumPowersToChoose; i++)
        rolls |= powers[i] << (Fabricate::EncodePowerOfTwo * i) |
                 upgrades[i] << (Fabricate::EncodePowerOfTwo * (Fabrication::NumPowersToChoose + i));
    return rolls;
}

// Indexes 0 to 2 are powers and 3 to 5 upgrades. For 36709538, index 4 shifts by 20 bits to 35,
// and the mask leaves 3.
int32_t Decode(int32_t rolls, int32_t index) {
    return (rolls >> (Fabricate::EncodePowerOfTwo * index)) & Fabricate::MaxEncodeValue;
}

// The keywords come first. None for a choice that the action does not know.
template <class Action>
Ptr<Enchantment> FindUpgrade(const Action& action, int32_t choice) {
    // With two keywords and three enchantments, choice 1 is the second keyword, choice 3 the
    // second enchantment (3 - 2 = 1), and choice 5 gives none. A negative choice turns into a huge
    // index and gives none as well.
    auto index = static_cast<size_t>(choice);
    if (index < action.KeywordChoices.size())
        return EnchantmentUtilities::CreateKeywordEnchantment(action.KeywordChoices[index],
                                                              EnchantmentAttributeModificationType::Set, 1);
    index -= action.KeywordChoices.size();
    return index < action.EnchantChoices.size() ? action.EnchantChoices[index] : nullptr;
}

// An upgrade is shown as a gain over the card without it. The record alone takes it for the base, and for wounds.
CcgRpc::HistoryCard BuildHistoryCard(const Card& base, int32_t power, const Enchantment* upgrade) {
    CcgRpc::HistoryCard record = base.CreateHistoryCardForFabricate(power, upgrade);
    const CcgRpc::HistoryCard plain = base.CreateHistoryCardForFabricate(power, nullptr);
    *record.mutable_base_override_attribute_name() = plain.base_override_attribute_name();
    *record.mutable_base_override_attribute_value() = plain.base_override_attribute_value();
    // Current health follows the raised maximum, or the card would look wounded. If the record
    // does not list the maximum, there is nothing to adjust.
    const int health = Lists::IndexOf(record.affected_attribute_name(), static_cast<int32_t>(AttributeType::MaxHealth));
    if (health >= 0)
        record.set_current_health(record.affected_attribute_value(health));
    return record;
}

// What is wrong with the action, or none. All that it rolls must fit into the bits kept for it.
const char* FindMistake(const Fabricate& action) {
    // The later steps rely on these checks: they read the first three entries of both shuffled
    // lists without looking at their size. Powers start at 1 because `CompleteFabricate` takes a
    // power of 0 for a missing roll.
    auto numUpgrades = static_cast<int32_t>(action.KeywordChoices.size() + action.EnchantChoices.size());
    if (action.MaxPower > Fabricate::MaxEncodeValue)
        return "Power level for Fabricate is too high to encode";
    if (numUpgrades > Fabricate::MaxEncodeValue + 1 || std::ssize(action.EnchantChoices) > Fabricate::MaxEncodeValue)
        return "Enchantments for Fabricate are too many to encode";
    if (action.MinPower < 1 || action.MaxPower - action.MinPower + 1 < Fabrication::NumPowersToChoose)
        return "Fabricate needs at least three power levels above 0";
    if (numUpgrades < Fabrication::NumEnchantsToChoose)
        return "Fabricate needs at least three upgrades";
    return nullptr;
}

}  // namespace

void Fabricate::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    std::vector<CustomDisplayCard>* offers = Offers::Find(actionArguments, "Fabricate");
    if (!offers)
        return;
    if (const char* mistake = FindMistake(*this))
        return Log::Error(mistake);

    std::vector<int32_t> powers = GetShuffledIntList(MinPower, MaxPower, *gameState.RandomGenerator);
    KeepOneHighPower(powers, HighLevelMark);
    // Only the three picks are sorted, so that they rise along with the low, middle and high card.
    // This has to come before the encoding, since the choice index counts in this order.
    std::sort(powers.begin(), powers.begin() + Fabrication::NumPowersToChoose);
    const std::vector<int32_t> upgrades = GetShuffledIntList(
        0, static_cast<int32_t>(KeywordChoices.size() + EnchantChoices.size()) - 1, *gameState.RandomGenerator);
    const Card* const bases[] = {EvaluateReference(LowCardRef, actionArguments, nullptr),
                                 EvaluateReference(MidCardRef, actionArguments, nullptr),
                                 EvaluateReference(HighCardRef, actionArguments, nullptr)};
    // Checked before anything is stored or offered, so a missing card leaves the player's earlier
    // roll and the offers as they were.
    if (std::ranges::find(bases, nullptr) != std::end(bases))
        return Log::Error("Fabricate needs a card for each of its three levels");

    // All targets get the same roll, which replaces any earlier one.
    for (PlayerState* player : actionArguments.ValidTargetList)
        player->SetRareAttribute(RareAttributeType::FabricateRolls, Encode(powers, upgrades));
    for (size_t level = 0; level < Fabrication::NumPowersToChoose; level++) {
        const Card& base = *bases[level];
        // Each level adds its plain card first and then the same three upgrades, which makes four
        // previews a level and twelve in all.
        Offers::AddPreview(*offers, catalog, BuildHistoryCard(base, powers[level], nullptr));
        for (size_t i = 0; i < Fabrication::NumEnchantsToChoose; i++) {
            CcgRpc::HistoryCard card = BuildHistoryCard(base, powers[level], FindUpgrade(*this, upgrades[i]).Get());
            // Names and values are parallel lists, so both must be added together. The number is
            // the same one that `CompleteFabricate` puts on the finished card.
            card.add_affected_rare_attribute_name(static_cast<int32_t>(RareAttributeType::CustomFabricantChoice));
            card.add_affected_rare_attribute_value(upgrades[i]);
            Offers::AddPreview(*offers, catalog, std::move(card));
        }
    }
}

void CompleteFabricate::Execute(const PlayerActionArguments& actionArguments) const {
    for (const PlayerState* player : actionArguments.ValidTargetList) {
        const int32_t rolls = player->QueryAttribute(RareAttributeType::FabricateRolls).Value;
        const int32_t power = Decode(rolls, powerChoiceIndex);
        const int32_t choice = Decode(rolls, Fabrication::NumPowersToChoose + enchantChoiceIndex);
        const Card* card = EvaluateReference(CardRef, actionArguments, nullptr);
        const Ptr<Enchantment> upgrade = FindUpgrade(*this, choice);
        // The power tells whether there was a roll: an upgrade of 0 is a valid choice, a power of
        // 0 is not. A player who fails any of these tests is skipped, and the others still get
        // their card.
        if (power == 0 || !card || !upgrade)
            continue;
        CreateCardFromTemplate::StaticExecute(
            actionArguments.TriggerGameState, player->NetId, actionArguments.CardArguments,
            {.TokenCard = card,
             .InZoneType = GameZoneType::Hand,
             .ManaCost = power,
             .Attack = power,
             .Health = power,
             .ExtraEnchantments = {upgrade},
             .AssetHash = actionArguments.AssetHash,
             .OnCardCreated = [&](ServerCard& created) {
                 // `choice` is captured by reference, so this must run before the present turn of
                 // the loop ends.
                 created.SetRareAttribute(RareAttributeType::CustomFabricantChoice, choice);
             }});
    }
}

}  // namespace PlayerActions
