// Offer cards for a choice, and act on the answer.

#include <algorithm>

#include "base/Log.h"
#include "config/GameManager.h"
#include "config/effects/Enchantment.h"
#include "config/match/ListShuffle.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/ActionArguments.h"
#include "rules/effects/Offers.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

using enum EnchantmentAttributeModificationType;

namespace CardActions {

// Offers each valid target once for every entry of `Choices`: two targets and three upgrades give
// six previews. No upgrade stays on the card, since `Preview` takes it off again before the next
// one is tried.
struct PrepareAssemble : ICardAction {
    CARD_ACTION(PrepareAssemble, Assemble)

    std::vector<Ptr<Enchantment>> Choices;
};

// Offers the targets sorted by `SortComparison`; nothing is drawn or moved here.
struct PrepareDrawFromDeck : ICardAction {
    CARD_ACTION(PrepareDrawFromDeck, Invalid)

    // Negative when `lhs` comes first.
    static int32_t SortComparison(const ServerCard& lhs, const ServerCard& rhs);
};

// Offers the targets in the order in which they come, unsorted.
struct PrepareChooseFromGraveyard : ICardAction {
    CARD_ACTION(PrepareChooseFromGraveyard, Invalid)
};

// Offers the valid targets either as they stand or as fresh copies. A copy is a real card in
// purgatory, so it has an instance id of its own for the offer to refer to.
struct BuildCustomUiServerCards : ICardAction {
    CARD_ACTION(BuildCustomUiServerCards, BuildCustomUiCards)

    bool RandomizeOrder = true;
    // Compared by card id against the whole list of offers, so an entry that was there before this
    // action ran counts too.
    bool EnforceUniqueness = true;
    // When set, the offer shows the target itself, with its present enchantments and its own
    // instance id, and no copy is made.
    bool ShowCardWithBuffs = false;
};

// Offers two creatures, one from each deck, joined into one.
struct PrepareFerrowin : ICardAction {
    CARD_ACTION(PrepareFerrowin, PrepOssivant)
};

// Acts on the answer to `PrepareFerrowin`. The picks are not handed over but looked up again, so
// the topmost creatures of both decks must still be the same for `ChosenIndex` to mean the card
// that the player saw.
struct ResolveFerrowin : ICardAction {
    CARD_ACTION(ResolveFerrowin, CreateToken)

    int32_t ChosenIndex = -1;
    LocalizedStringKey HangerTitle;
    LocalizedStringKey HangerBody;
};

DESCRIBE(PrepareAssemble, Choices);
DESCRIBE(PrepareDrawFromDeck) {}
DESCRIBE(PrepareChooseFromGraveyard) {}
DESCRIBE(BuildCustomUiServerCards, RandomizeOrder, EnforceUniqueness, ShowCardWithBuffs);
DESCRIBE(PrepareFerrowin) {}
DESCRIBE(ResolveFerrowin, ChosenIndex, HangerTitle, HangerBody);

// ---- PrepareAssemble ----

// What the card would be with the upgrade. The card itself is as it was afterwards, down to its wounds.
static CcgRpc::HistoryCard Preview(ServerCard& card, const Ptr<const Enchantment>& upgrade, int32_t choice,
                                   const ServerCardCatalog& catalog) {
    // Kept because the upgrade can raise it for good. A card at 3 of 5 health with an upgrade of 2
    // more shows 5 of 7; without the upgrade it would be left at 5 of 5, so the 3 has to be put
    // back by hand.
    const int32_t health = card.CurrentHealth;
    auto instance = Make<EnchantmentInstance>(upgrade, 1, 0, &card);
    card.AddEnchantmentWithSorting(instance);
    card.RecalculateEnchantments();
    // Tells the previews of one card apart. It must be set before the snapshot is taken, and goes
    // back to 0 afterwards, so that the card itself carries no choice.
    card.SetRareAttribute(RareAttributeType::FactotumAssembleChoice, choice);
    CcgRpc::HistoryCard preview = card.HistoryCreate_FullStateCard(catalog);

    std::erase(card.Enchantments, instance);
    card.SetRareAttribute(RareAttributeType::FactotumAssembleChoice, 0);
    card.RecalculateEnchantments();
    // Health follows its maximum up but not down, and wounds follow health.
    card.CurrentHealth = health;
    card.RecalculateEnchantments();
    return preview;
}

void PrepareAssemble::Execute(const CardActionArguments& actionArguments) const {
    ServerCardCatalog& catalog = *actionArguments.TriggerGameState.CardCatalog;
    std::vector<CustomDisplayCard>* offers = Offers::Find(actionArguments, "Assemble");
    if (!offers)
        return;
    for (ServerCard* target : actionArguments.ValidTargetList) {
        // Starts anew for each target and is raised before use, so the choices are numbered from 1
        // and 0 is left to mean none.
        int32_t number = 0;
        for (const Ptr<Enchantment>& choice : Choices)
            Offers::AddPreview(*offers, catalog, Preview(*target, choice, ++number, catalog), target->InstanceId);
    }
}

// ---- Cards of a pile ----

void PrepareDrawFromDeck::Execute(const CardActionArguments& actionArguments) const {
    ServerCardCatalog& catalog = *actionArguments.TriggerGameState.CardCatalog;
    std::vector<CustomDisplayCard>* offers = Offers::Find(actionArguments, "DrawFromDeck");
    if (!offers)
        return;
    // The deck's own order stays secret.
    CardList cards = actionArguments.ValidTargetList;
    // Works on a copy, as the target list belongs to the caller. The sort isn't stable, so cards
    // that compare as equal may change places.
    std::ranges::sort(cards,
                      [](const ServerCard* lhs, const ServerCard* rhs) { return SortComparison(*lhs, *rhs) < 0; });
    for (const ServerCard* card : cards)
        Offers::AddPreview(*offers, catalog, card->HistoryCreate_FullStateCard(catalog), card->InstanceId).CardOrder =
            catalog.FindCardPosition(*card).CardIndex;
}

// The first difference decides: cost, color rank, number of permanent enchantments, then the
// card's own sort order. Costs of 2 and 5 give -3, so the cheaper card comes first and the rest
// isn't looked at.
int32_t PrepareDrawFromDeck::SortComparison(const ServerCard& lhs, const ServerCard& rhs) {
    auto cost = [](const ServerCard& card) { return card.QueryAttribute(AttributeType::ManaCost).Value; };
    auto changes = [](const ServerCard& card) { return static_cast<int32_t>(card.PermanentEnchantments.size()); };
    if (int32_t costs = cost(lhs) - cost(rhs))
        return costs;
    if (int32_t colors = lhs.FindColorRank() - rhs.FindColorRank())
        return colors;
    if (int32_t numbers = changes(lhs) - changes(rhs))
        return numbers;
    return lhs.DetermineSortOrder(rhs);
}

void PrepareChooseFromGraveyard::Execute(const CardActionArguments& actionArguments) const {
    std::vector<CustomDisplayCard>* offers = Offers::Find(actionArguments, "ChooseFromGraveyard");
    if (!offers)
        return;
    for (const ServerCard* target : actionArguments.ValidTargetList)
        Offers::Add(*offers, target->HistoryCreate_FullStateCard(*actionArguments.TriggerGameState.CardCatalog),
                    target->InstanceId);
}

// ---- BuildCustomUiServerCards ----

// Made out of the game, with no enchantments but the permanent ones.
static ServerCard* MakeCopyForOffer(const TriggerGameState& gameState, const ServerCard& card, bool isPremium) {
    TokenCreation copy{.TokenCard = GameManager::Instance().GetCard(card.CardId).Get(),
                       .IsPremium = isPremium,
                       .GameZoneType = GameZoneType::Purgatory,
                       .InsertionPosition = gameState.CardCatalog->FindInsertionPosition(
                           card.OwnerNetId, ServerCardCatalog::PurgatoryZoneName_, 0, CardInsertionType::Bottom),
                       .NewOwnerNetId = card.OwnerNetId,
                       .PermanentEnchantments = card.PermanentEnchantments,
                       .GenerateLog = false};
    const CardList created = PlayerActions::CreateToken::StaticExecuteWithBuffs(gameState, copy);
    return created.empty() ? nullptr : created.front();
}

void BuildCustomUiServerCards::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    const ServerCard* self = actionArguments.CardArguments.SelfCard;
    std::vector<CustomDisplayCard>* offers = Offers::Find(actionArguments, "BuildCustomUiServerCards");
    if (!offers)
        return;
    for (const ServerCard* target : actionArguments.ValidTargetList) {
        // Tested before a copy is made, so a duplicate leaves no stray card in purgatory. Targets
        // A, A and B add two offers to an empty list, A and B.
        if (EnforceUniqueness && Offers::HasCard(*offers, target->CardId))
            continue;
        const bool isPremium = self && self->Premium;
        // Three steps down: the target itself, a copy of it or, where no copy could be made, a
        // display card from the definition, which is offered without an instance id.
        if (const ServerCard* shown = ShowCardWithBuffs ? target : MakeCopyForOffer(gameState, *target, isPremium))
            Offers::AddPreview(*offers, catalog, shown->HistoryCreate_FullStateCard(catalog), shown->InstanceId);
        else if (Ptr<Card> definition = GameManager::Instance().GetCard(target->CardId))
            Offers::AddPreview(*offers, catalog, definition->CreateHistoryCardForDisplay(isPremium));
    }
    // Shuffles the whole list, with the generator of the match, once all entries are in it.
    if (RandomizeOrder)
        ListShuffle::Shuffle(*offers, *gameState.RandomGenerator);
}

// ---- Two creatures in one ----

namespace {

// The text of the new card names the creatures that it is made of by these tags, one after the other.
constexpr int32_t FirstPickTag = 1000172;

// What the picks are joined into; their numbers and looks go on top of it.
Ptr<Card> FindJoinedCreature() {
    // Both actions stop when this gives none, before a card is offered, made or moved.
    Ptr<Card> card = GameManager::Instance().GetCard("Abomination");
    if (!card)
        Log::Error("Two creatures can't be joined: the content has no Abomination");
    return card;
}

int32_t Value(const ServerCard& card, AttributeType name) {
    return card.QueryAttribute(name).Value;
}

// The topmost creature of each deck, the owner's first.
CardList FindPicks(const TriggerGameState& gameState, PlayerUniqueId owner) {
    auto isWanted = [](const ServerCard& card) {
        return card.HasSubtype(CardSubtype::Creature) && !card.HasSubtype(CardSubtype::Double);
    };
    // Holds none, one or two cards. A deck without a fitting creature leaves no gap, so index 0 is
    // the opponent's creature if the owner's deck has none.
    CardList picks;
    for (const PlayerState* player : {gameState.FindPlayer(owner), gameState.FindOtherPlayer(owner)}) {
        ServerCard* pick =
            player ? gameState.CardCatalog->GetFirstMatchingCard(isWanted, player->NetId, GameZoneName::Deck) : nullptr;
        if (pick)
            picks.push_back(pick);
    }
    return picks;
}

// The joined creature costs as much as its dearer part, not the sum: costs of 3 and 5 give 5. No
// picks give 0.
int32_t FindHighestCost(const CardList& picks) {
    int32_t cost = 0;
    for (const ServerCard* pick : picks)
        cost = std::max(cost, Value(*pick, AttributeType::ManaCost));
    return cost;
}

int32_t Sum(const CardList& picks, AttributeType name) {
    int32_t sum = 0;
    for (const ServerCard* pick : picks)
        sum += Value(*pick, name);
    return sum;
}

// Seen by the player who is to choose only.
void ShowPicks(const CardActionArguments& arguments, const CardList& picks) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    if (!gameState.Log)
        return;
    const ServerCard* self = arguments.CardArguments.SelfCard;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_PREP_TARVOLEN, self, arguments.AssetHash);
    item->set_sanitize_rule(CcgRpc::SHOW_HIDDEN_INFO_TO_ACTOR);
    // The rule above reveals hidden cards to the actor, so the item has to say who that is: the
    // owner of the acting card.
    if (self)
        item->set_acting_player_instance_id(self->OwnerNetId.Id);
    for (const ServerCard* pick : picks)
        AddFullCard(*item, *pick, *gameState.CardCatalog);
    gameState.Log->AddInstant(std::move(item));
}

// The base for what the new card loses when it changes: its color, its icons and its text. The
// joined attack and health are made without it, and so stay.
Ptr<Enchantment> NewUntilChange() {
    auto enchantment = Make<Enchantment>();
    enchantment->PermanentExpiresOnChange = true;
    return enchantment;
}

// Adds an enchantment that only describes the card, and changes none of its numbers.
void AddDescription(ServerCard& card, const Ptr<const Enchantment>& description) {
    // Added straight to the list, with no recalculation, which will do only as long as the
    // enchantment changes no numbers.
    card.PermanentEnchantments.push_back(Make<EnchantmentInstance>(description, 1, card.CardId, &card));
}

}  // namespace

// Both offers have the same cost, attack and health and differ in looks alone. A 2/3 for 4 and a
// 5/1 for 2 give a 7/4 for 4, shown once with the look of each.
void PrepareFerrowin::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    std::vector<CustomDisplayCard>* offers = Offers::Find(actionArguments, "Ferrowin");
    const Ptr<Card> joined = FindJoinedCreature();
    if (!offers || !joined)
        return;
    for (const ServerCard* target : actionArguments.ValidTargetList) {
        const CardList picks = FindPicks(gameState, target->OwnerNetId);
        ShowPicks(actionArguments, picks);
        // With no creature in either deck, the offers are 1/1 for 1.
        const bool isEmpty = picks.empty();
        // Two offers are tried however many picks there are. One without a pick of its own keeps
        // the look of the joined creature.
        for (size_t index : {0, 1}) {
            ServerCard* offered = PlayerActions::CreateCardFromTemplate::StaticExecute(
                gameState, target->OwnerNetId, actionArguments.CardArguments,
                {.TokenCard = joined.Get(),
                 .InZoneType = GameZoneType::Purgatory,
                 .ManaCost = isEmpty ? 1 : FindHighestCost(picks),
                 .Attack = isEmpty ? 1 : Sum(picks, AttributeType::Attack),
                 .Health = isEmpty ? 1 : Sum(picks, AttributeType::MaxHealth),
                 .GenerateLog = false});
            if (!offered)
                continue;
            if (index < picks.size())
                offered->OverrideCardType(picks[index]->CardId);
            Offers::AddPreview(*offers, catalog, offered->HistoryCreate_FullStateCard(catalog), offered->InstanceId);
        }
    }
}

// The numbers of the creature that was not chosen stay when the new card changes.
static std::vector<Ptr<const Enchantment>> MakeJoinedEnchantments(int32_t attack, int32_t health,
                                                                  const CardList& others) {
    std::vector<Ptr<const Enchantment>> enchantments;
    int32_t moreAttack = Sum(others, AttributeType::Attack), moreHealth = Sum(others, AttributeType::MaxHealth);
    if (moreAttack > 0 || moreHealth > 0) {
        auto joined = Make<Enchantment>();
        // Set to the full sum rather than added, so the total doesn't rest on the base numbers,
        // which go when the card changes. A chosen 2/3 with a 5/1 beside it gets 7 and 4.
        joined->AttributeModifications = {{ModifySet, AttributeType::Attack, attack + moreAttack},
                                          {ModifySet, AttributeType::MaxHealth, health + moreHealth}};
        enchantments.push_back(joined);
    }
    Ptr<Enchantment> neutral = NewUntilChange();
    neutral->NewColorSubtypes = {CardSubtype::Neutral};
    enchantments.push_back(neutral);
    return enchantments;
}

static void NamePicks(ServerCard& card, const CardList& picks, const ResolveFerrowin& action) {
    Ptr<Enchantment> hanger = NewUntilChange();
    hanger->DisplayTitle = action.HangerTitle;
    hanger->DisplayText = action.HangerBody;
    // The picks come in the order of `FindPicks`: the first gets 1000172, the second 1000173.
    int32_t tag = FirstPickTag;
    for (const ServerCard* pick : picks)
        hanger->TagReferences.push_back({EditorCardReference(pick->CardId), tag++});
    AddDescription(card, hanger);
}

// The new card looks like the one that was chosen, but its text names all that it is made of.
static void Portray(ServerCard& card, const CardList& picks, const ServerCard* chosen, const ResolveFerrowin& action) {
    // The text refers to two creatures, so it is left off when a deck gave none.
    if (picks.size() == 2)
        NamePicks(card, picks, action);
    if (!chosen)
        return;
    Ptr<Enchantment> icons = NewUntilChange();
    chosen->CopyMechanicsIconsToEnchantment(*icons);
    AddDescription(card, icons);
    card.OverrideCardType(chosen->CardId);
}

static void ShowJoined(const CardActionArguments& arguments, const ServerCard& card) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    HistoryItemPtr item =
        NewHistoryItem(CcgRpc::ACTION_CREATE_TOKEN, arguments.CardArguments.SelfCard, arguments.AssetHash);
    AddFullCard(*item, card, *gameState.CardCatalog);
    // The picks have left their decks unseen.
    HistoryLoggingUtilities::AddWithDeckCounts(gameState, std::move(item));
}

void ResolveFerrowin::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const Ptr<Card> joined = FindJoinedCreature();
    if (!joined)
        return;
    for (const ServerCard* target : actionArguments.ValidTargetList) {
        const CardList picks = FindPicks(gameState, target->OwnerNetId);
        // The default of -1 and any other index outside the picks mean that nothing was chosen.
        // The new card then starts from 1 attack and 1 health and keeps its own look.
        const ServerCard* chosen =
            ChosenIndex >= 0 && ChosenIndex < std::ssize(picks) ? picks[static_cast<size_t>(ChosenIndex)] : nullptr;
        CardList others = picks;
        std::erase(others, chosen);
        const int32_t attack = chosen ? Value(*chosen, AttributeType::Attack) : 1;
        const int32_t health = chosen ? Value(*chosen, AttributeType::MaxHealth) : 1;
        // The chosen creature gives the base numbers and the rest go on top as an enchantment. All
        // are read while the picks are still in their decks.
        ServerCard* card = PlayerActions::CreateCardFromTemplate::StaticExecute(
            gameState, target->OwnerNetId, actionArguments.CardArguments,
            {.TokenCard = joined.Get(),
             .InZoneType = GameZoneType::Hand,
             .ManaCost = FindHighestCost(picks),
             .Attack = attack,
             .Health = health,
             .ExtraEnchantments = MakeJoinedEnchantments(attack, health, others),
             .GenerateLog = false,
             .RemoveBaseStatsOnChange = true});
        // The picks leave their decks, the one not chosen too, and also when no new card could be
        // made. `Portray` reads them afterwards, so they have to outlive the move.
        for (ServerCard* pick : picks)
            gameState.CardCatalog->MoveToPurgatory(gameState, pick);
        if (!card)
            continue;
        Portray(*card, picks, chosen, *this);
        ShowJoined(actionArguments, *card);
        ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::Ferrowin13PowerCount, gameState, card, card, 1);
    }
}

}  // namespace CardActions
