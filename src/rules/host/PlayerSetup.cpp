/*
 * Turns the start record and an optional scenario into two players with attributes, zones and
 * cards. DecideWhoBegins has to run first, since it may swap the seats and everything after it
 * looks things up by seat. FindDifficulty then gives the value that Prepare uses to choose a
 * preset deck. Prepare describes the player, sets the attributes, creates the cards and finally
 * trims the runes to the avatar's health. Scenario overrides are matched to a seat by slot masks,
 * which combine the seat's order with whether a human sits there.
 */
#include "rules/host/PlayerSetup.h"

#include <algorithm>

#include "base/Log.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/host/Simulation.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/TriggerGameState.h"

using MatchConfiguration::StartInfo;
using MatchConfiguration::User;

namespace {

// One physical card; a deck line with a count of 3 becomes three of these.
struct CardCopy {
    int32_t Id = 0;
    bool IsPremium = false;
};

// A negative count is taken as 0, since as a size it would turn into a huge number. Cards that
// come from such lines are not premium.
std::vector<CardCopy> ExpandCards(const std::vector<DeckCardInfo>& lines) {
    std::vector<CardCopy> cards;
    for (const DeckCardInfo& line : lines)
        cards.insert(cards.end(), static_cast<size_t>(std::max(0, line.Count)), {line.Id});
    return cards;
}

// One player's place in the match that is set up.
struct Seat {
    // Seat holds references, so it must not outlive the start record and the scenario it was made
    // from.
    const StartInfo& Start;
    size_t Index;
    // Empty for a match without one.
    const ::Scenario& Scenario;
    DeckDifficulty Difficulty;
    PlayerSlotMask Slots = PlayerSlotMask();

    const User& Occupant() const { return Start.Users[Index]; }
    template <class Override>
    bool IsMeantBy(const Override& override) const {
        // An override applies as soon as its mask shares slots with the seat's own mask.
        return ShareSlots(override.SlotMask, Slots);
    }
};

// Joins two facts in one mask: a human in seat 0 has FirstPlayer and Human, a computer in seat 1
// has SecondPlayer and Ai.
PlayerSlotMask FindSlots(size_t seat, bool isHuman) {
    return (seat == 0 ? PlayerSlotMask::FirstPlayer : PlayerSlotMask::SecondPlayer) |
           (isHuman ? PlayerSlotMask::Human : PlayerSlotMask::Ai);
}

// The version of the scenario's deck for this difficulty, or the nearest thing to it.
const PresetDeck* FindPresetDeck(const Seat& seat) {
    const DeckOverride* chosen = nullptr;
    for (const DeckOverride& override : seat.Scenario.DeckOverrides) {
        // The first override for this seat is the fallback, and one with the right difficulty
        // replaces it. If only the third of three fits the difficulty, the first is chosen and
        // then gives way to the third.
        if (seat.IsMeantBy(override) && (!chosen || override.Difficulty == seat.Difficulty))
            chosen = &override;
    }
    Ptr<CustomDeck> deck =
        chosen ? FindById(GameManager::Instance().Config->CustomDecks, chosen->Override.resourceId) : nullptr;
    // Without an override, or with one whose deck is unknown or has no versions, the caller falls
    // back to the deck that the player brought.
    if (!deck || deck->Decks.empty())
        return nullptr;
    // The override's difficulty and those of its deck versions are separate, so the version is
    // looked up again. If none fits, the first one is used.
    auto version = std::ranges::find(deck->Decks, seat.Difficulty, &PresetDeck::Difficulty);
    return version == deck->Decks.end() ? &deck->Decks.front() : &*version;
}

// A scenario's deck wins over the player's own.
std::vector<CardCopy> FindDeck(const Seat& seat) {
    if (const PresetDeck* preset = FindPresetDeck(seat))
        return ExpandCards(preset->Cards);
    std::vector<CardCopy> cards;
    const auto& brought = seat.Occupant().CustomDeck;
    // A player without a deck skips the loop and gets an empty list. The premium flags may be
    // fewer than the cards; cards beyond their end are not premium.
    for (int32_t i = 0; brought && i < brought->deck_size(); i++)
        cards.push_back({brought->deck(i), i < brought->premium_size() && brought->premium(i)});
    return cards;
}

int32_t FindAvatarCard(const Seat& seat) {
    const auto& brought = seat.Occupant().CustomDeck;
    // The player's own avatar is the starting point, and the last override meant for this seat
    // wins over it.
    int32_t chosen = brought ? brought->avatarcardid() : UniqueResourceId::InvalidResourceId_;
    for (const AvatarOverride& override : seat.Scenario.AvatarOverrides) {
        if (seat.IsMeantBy(override))
            chosen = override.Override.GetSpecificCardId();
    }
    if (Simulation::IsValidAvatarCard(chosen))
        return chosen;
    // A match can't do without an avatar.
    for (const Ptr<Card>& card : GameManager::Instance().GetCollectionCardList()) {
        // The first valid avatar in the collection is taken, so the substitute depends on the
        // order of that list.
        if (!Simulation::IsValidAvatarCard(card->ResourceId.Id))
            continue;
        // Warns only when somebody had asked for an avatar; a player who named none gets the
        // substitute quietly.
        if (chosen != UniqueResourceId::InvalidResourceId_)
            Log::Warning("There is no avatar " + std::to_string(chosen) + "; " + card->Name + " plays in its place");
        return card->ResourceId.Id;
    }
    Log::Error("The content has no avatar at all, so a player begins without one");
    return UniqueResourceId::InvalidResourceId_;
}

void SetAttributes(PlayerState& player, const PlayerDefinition& definition) {
    for (const Ptr<Attribute>& attribute : definition.EntityAttributes)
        player.SetAttribute(attribute->Name, attribute->AsNumber());
}

void DescribePlayer(PlayerState& player, const User& user) {
    player.IsHuman = user.Type == PlayerType::Normal;
    player.PlayerType = static_cast<int32_t>(user.Type);
    player.Rank = user.Rank;
    player.LegendRank = user.LegendRank;
    player.ArenaBonusMatch = user.ArenaBonusMatch;
    // What comes from the user record is set by now; the name, inventory and the rest need the
    // description.
    if (!user.CustomDeck)
        return;
    const CcgRpc::PlayerDescription& description = *user.CustomDeck;
    player.Name = description.player_name();
    player.AiOpponentReference.resourceId = description.ai_opponent_id();
    player.DeckModifiedTime = description.deck_modified_time();
    // Types and values are two parallel lists. If one is longer, its surplus is ignored.
    for (int32_t i = 0; i < std::min(description.inventory_types_size(), description.inventory_values_size()); i++)
        player.AccountInventory[description.inventory_types(i)] = description.inventory_values(i);
}

// StartingDeck and StartingDeckPremiums run in parallel, so both grow for each copy, even when the
// card itself is unknown. Such a card merely adds no colors.
void RememberDeck(PlayerState& player, const std::vector<CardCopy>& deck) {
    for (const CardCopy& copy : deck) {
        player.StartingDeck.push_back(copy.Id);
        player.StartingDeckPremiums.push_back(copy.IsPremium);
        Ptr<Card> card = GameManager::Instance().GetCard(copy.Id);
        if (!card)
            continue;
        for (CardSubtype subtype : card->Subtypes) {
            if (SubtypeUtils::IsColorSubtype(subtype) && subtype != CardSubtype::Neutral &&
                std::ranges::find(player.StartingDeckColors, subtype) == player.StartingDeckColors.end())
                player.StartingDeckColors.push_back(subtype);
        }
    }
    // Sorting makes the colors independent of the order of the cards in the deck.
    std::ranges::sort(player.StartingDeckColors);
    player.DeckDisplayColors = player.StartingDeckColors;
    // Neutral is left out above, so a deck of neutral cards ends up without colors. It is shown as
    // Neutral, while StartingDeckColors stays empty.
    if (player.DeckDisplayColors.empty())
        player.DeckDisplayColors.push_back(CardSubtype::Neutral);
}

// The first entry for a zone counts, so the start record goes before the scenario.
GameZoneOverrideList GatherZoneOverrides(const Seat& seat) {
    GameZoneOverrideList all{.SlotMask = seat.Slots};
    // The board override in the start record is optional for each seat.
    if (const auto& board = seat.Start.OptionalCreatureBoardOverride[seat.Index])
        all.ZoneList.push_back(*board);
    for (const GameZoneOverrideList& list : seat.Scenario.GameZoneOverrides) {
        if (seat.IsMeantBy(list))
            all.ZoneList.insert(all.ZoneList.end(), list.ZoneList.begin(), list.ZoneList.end());
    }
    return all;
}

void SetStartingValues(PlayerState& player, const Seat& seat) {
    const std::vector<Ptr<PlayerDefinition>>& definitions = GameManager::Instance().Config->PlayerDefinitions;
    // With fewer definitions than seats, the last one serves the rest: given one definition, seat
    // 1 uses index 0. The check for an empty list also keeps the subtraction from wrapping around.
    if (!definitions.empty())
        SetAttributes(player, *definitions[std::min(seat.Index, definitions.size() - 1)]);
    // Overrides come after the definition and in list order, so a later one replaces an attribute
    // that an earlier one has set.
    for (const PlayerOverride& override : seat.Scenario.PlayerOverrides) {
        if (seat.IsMeantBy(override))
            SetAttributes(player, *override.Override);
    }
}

void CreateCards(const TriggerGameState& unseen, const PlayerState& player, const std::vector<CardCopy>& cards,
                 GameZoneName zone, int32_t lane = 0) {
    for (const CardCopy& copy : cards) {
        ServerCard* card = unseen.CardCatalog->CreateCard(
            unseen, {.CardId = copy.Id, .Owner = player.NetId, .IsPremium = copy.IsPremium}, zone, lane);
        // Marks the cards created straight into the deck, and unmarks those that begin in another
        // zone.
        if (card)
            card->StartedInDeck = zone == GameZoneName::Deck;
    }
}

void CreateAvatar(const TriggerGameState& unseen, const PlayerState& player, const Seat& seat) {
    CreateCards(unseen, player, {{FindAvatarCard(seat)}}, GameZoneName::AvatarDeck);
    // Zero or less means that the avatar keeps its own health.
    if (seat.Start.PlayerHealthOverride <= 0)
        return;
    for (ServerCard* avatar : unseen.CardCatalog->GatherCardsInZone(player.NetId, GameZoneName::AvatarDeck))
        avatar->SetAvatarHealthPreGame(seat.Start.PlayerHealthOverride);
}

void CreateStartingCards(const TriggerGameState& unseen, PlayerState& player, const Seat& seat) {
    const GameZoneOverrideList overrides = GatherZoneOverrides(seat);
    // The zones have to exist before cards can be created in them.
    unseen.CardCatalog->CreatePlayerGameZones(player.NetId, GameManager::Instance().Config->Zones, &overrides);
    CreateAvatar(unseen, player, seat);

    auto isDeck = [](const GameZoneOverride& zone) { return zone.ZoneToOverride == GameZoneName::Deck; };
    std::vector<CardCopy> deck;
    // A zone override for the deck replaces the usual deck completely, even if its lanes hold no
    // cards.
    if (std::ranges::none_of(overrides.ZoneList, isDeck))
        deck = FindDeck(seat);
    CreateCards(unseen, player, deck, GameZoneName::Deck);
    for (const GameZoneOverride& zone : overrides.ZoneList) {
        // The index of the lane override is also the number of the lane that its cards go to.
        for (size_t lane = 0; lane < zone.LaneOverrides.size(); lane++) {
            const std::vector<CardCopy> cards = ExpandCards(zone.LaneOverrides[lane].StartingCards);
            CreateCards(unseen, player, cards, zone.ZoneToOverride, static_cast<int32_t>(lane));
            // Cards from a deck override belong to the deck that is remembered below; those for
            // other zones don't.
            if (isDeck(zone))
                deck.insert(deck.end(), cards.begin(), cards.end());
        }
    }
    // These name no seat, so both players get them.
    for (const MatchConfiguration::ExtraZoneCards& extra : seat.Start.OptionalExtraCards)
        CreateCards(unseen, player, ExpandCards(extra.CardsToAdd), extra.ZoneName);

    // Extra cards are not in this list, even when they were added to the deck zone.
    RememberDeck(player, deck);
    // Comes last so that cards from overrides and extras are mixed in with the others.
    unseen.CardCatalog->ShuffleCardsInZone(GameZoneName::Deck, player.NetId);
}

// Runes above an avatar's health would break before anybody has struck.
void DropRunesAboveHealth(PlayerState& player, const ServerCardCatalog& catalog) {
    const CardList avatars = catalog.GatherCardsInZone(player.NetId, GameZoneName::AvatarDeck);
    const int32_t runeHealth = player.QueryAttribute(AttributeType::RuneHealth).Value;
    // The division below needs a rune health above zero, and without an avatar there is no health
    // to compare with.
    if (avatars.empty() || runeHealth <= 0)
        return;
    // The runes together must stay below the avatar's health, hence the minus one. With health 30
    // and 5 per rune, 29 / 5 allows 5 runes; with health 25, 24 / 5 allows 4.
    const int32_t most = std::max(0, avatars.front()->CurrentHealth - 1) / runeHealth;
    for (AttributeType name : {AttributeType::NumRunes, AttributeType::NumStartingRunes}) {
        if (player.QueryAttribute(name).Value > most)
            player.SetAttribute(name, most);
    }
}

}  // namespace

void PlayerSetup::DecideWhoBegins(StartInfo& startInfo, RandomIntegerGenerator& generator) {
    Ptr<Scenario> scenario = GameManager::Instance().FindScenario(startInfo.ScenarioId);
    // A match without a scenario is decided at random.
    const SinglePlayerFirstToAct rule = scenario ? scenario->StartingPlayer : SinglePlayerFirstToAct::Random;
    const bool isHumanFirst = startInfo.Users[0].Type == PlayerType::Normal;
    const bool areAlike = startInfo.Users[0].Type == startInfo.Users[1].Type;
    bool changesSeats = false;
    // When both seats have the same type, a rule about human or computer can't tell them apart, so
    // chance decides. The generator is used in this branch only.
    if (rule == SinglePlayerFirstToAct::Random || areAlike)
        changesSeats = generator.GenerateInRange(0, 1) == 1;
    else
        changesSeats = isHumanFirst != (rule == SinglePlayerFirstToAct::HumanPlayer);
    if (!changesSeats)
        return;
    // The first turn belongs to the first seat.
    std::swap(startInfo.Users[0], startInfo.Users[1]);
    // Everything stored by seat has to move along with its user, or a player would get the other
    // one's board and statistics.
    std::swap(startInfo.OptionalCreatureBoardOverride[0], startInfo.OptionalCreatureBoardOverride[1]);
    if (startInfo.MatchStats.size() == 2)
        std::swap(startInfo.MatchStats[0], startInfo.MatchStats[1]);
}

DeckDifficulty PlayerSetup::FindDifficulty(const StartInfo& startInfo, size_t seat) {
    const User& user = startInfo.Users[seat];
    if (user.Difficulty)
        return *user.Difficulty;
    if (const Ptr<Scenario> scenario = GameManager::Instance().FindScenario(startInfo.ScenarioId)) {
        // Uses the same masks as the search for the deck, so both agree on which overrides are
        // meant for this seat.
        const PlayerSlotMask slots = FindSlots(seat, user.Type == PlayerType::Normal);
        for (const DeckOverride& deck : scenario->DeckOverrides) {
            if (ShareSlots(deck.SlotMask, slots))
                return deck.Difficulty;
        }
    }
    // Neither the user nor a fitting deck override has named a difficulty.
    return DeckDifficulty::Normal;
}

void PlayerSetup::AddQuests(const PlayerState& player, const User& user, std::vector<ActiveQuest>& quests) {
    if (!user.CustomDeck)
        return;
    const CcgRpc::PlayerDescription& description = *user.CustomDeck;
    for (int32_t i = 0; i < description.quest_resource_ids_size(); i++) {
        Ptr<Quest> quest = FindById(GameManager::Instance().Config->Quests, description.quest_resource_ids(i));
        if (!quest) {
            Log::Warning("Quest " + std::to_string(description.quest_resource_ids(i)) + " is unknown and won't count");
            continue;
        }
        ActiveQuest& active = quests.emplace_back();
        active.Owner = player.NetId;
        active.Quest = quest;
        // The times may be fewer than the quests; a missing one becomes 0.
        active.CreatedTime = i < description.quest_created_times_size() ? description.quest_created_times(i) : 0;
        // This is the place in the player's own list, and unknown quests count too. If the second
        // of three is unknown, the other two keep 0 and 2.
        active.QuestBackendIndex = i;
    }
}

void PlayerSetup::Prepare(PlayerState& player, const TriggerGameState& unseen, const StartInfo& startInfo, size_t seat,
                          DeckDifficulty difficulty) {
    // Static, so that the scenario reference below stays valid when no scenario is found.
    static const Scenario NoScenario;
    const User& user = startInfo.Users[seat];
    const Ptr<Scenario> found = GameManager::Instance().FindScenario(startInfo.ScenarioId);
    const Scenario& scenario = found ? *found : NoScenario;
    DescribePlayer(player, user);
    // DescribePlayer has to run first, as it sets both IsHuman and the opponent named by the
    // player's description. The scenario's opponent is used only when that one is missing.
    if (player.AiOpponentReference == UniqueResourceReference() && !player.IsHuman)
        player.AiOpponentReference = scenario.AiOpponent;
    if (seat < startInfo.MatchStats.size()) {
        const std::vector<int32_t>& stats = startInfo.MatchStats[seat];
        // Copies as many values as both sides have room for. A shorter list leaves the remaining
        // statistics as they were.
        std::ranges::copy_n(stats.begin(), std::min(std::ssize(stats), std::ssize(player.MatchStatValues)),
                            player.MatchStatValues.begin());
    }
    // Progress in the start record belongs to a person, so a computer player doesn't get it.
    if (player.IsHuman) {
        player.CompletedEvents = startInfo.CompletedEvents;
        player.ScenarioLossStreak = startInfo.ScenarioLossStreak;
    }
    const Seat place{startInfo, seat, scenario, difficulty, FindSlots(seat, player.IsHuman)};
    SetStartingValues(player, place);
    CreateStartingCards(unseen, player, place);
    // Needs the attributes for the runes and the avatar with its final health, so it follows both
    // steps above.
    DropRunesAboveHealth(player, *unseen.CardCatalog);
}
