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

struct CardCopy {
    int32_t Id = 0;
    bool IsPremium = false;
};

std::vector<CardCopy> ExpandCards(const std::vector<DeckCardInfo>& lines) {
    std::vector<CardCopy> cards;
    for (const DeckCardInfo& line : lines)
        cards.insert(cards.end(), static_cast<size_t>(std::max(0, line.Count)), {line.Id});
    return cards;
}

// An override applies to whoever shares a bit with its mask.
PlayerSlotMask FindSlots(size_t seat, bool isHuman) {
    int32_t order = static_cast<int32_t>(seat == 0 ? PlayerSlotMask::FirstPlayer : PlayerSlotMask::SecondPlayer);
    int32_t kind = static_cast<int32_t>(isHuman ? PlayerSlotMask::Human : PlayerSlotMask::Ai);
    return static_cast<PlayerSlotMask>(order | kind);
}

template <class Override>
bool AppliesTo(const Override& override, PlayerSlotMask slots) {
    return (static_cast<int32_t>(override.SlotMask) & static_cast<int32_t>(slots)) != 0;
}

// The version of the scenario's deck for this difficulty, or the nearest thing to it.
const PresetDeck* FindPresetDeck(const std::vector<DeckOverride>& overrides, PlayerSlotMask slots,
                                 DeckDifficulty difficulty) {
    const DeckOverride* chosen = nullptr;
    for (const DeckOverride& override : overrides) {
        if (AppliesTo(override, slots) && (!chosen || override.Difficulty == difficulty))
            chosen = &override;
    }
    Ptr<CustomDeck> deck =
        chosen ? FindById(GameManager::Instance().Config->CustomDecks, chosen->Override.resourceId) : nullptr;
    if (!deck || deck->Decks.empty())
        return nullptr;
    auto version = std::ranges::find(deck->Decks, difficulty, &PresetDeck::Difficulty);
    return version == deck->Decks.end() ? &deck->Decks.front() : &*version;
}

std::vector<CardCopy> FindDeck(const User& user, const Scenario* scenario, PlayerSlotMask slots,
                               DeckDifficulty difficulty) {
    const PresetDeck* preset = scenario ? FindPresetDeck(scenario->DeckOverrides, slots, difficulty) : nullptr;
    if (preset)
        return ExpandCards(preset->Cards);
    std::vector<CardCopy> cards;
    if (!user.CustomDeck)
        return cards;
    for (int32_t i = 0; i < user.CustomDeck->deck_size(); i++)
        cards.push_back({user.CustomDeck->deck(i), i < user.CustomDeck->premium_size() && user.CustomDeck->premium(i)});
    return cards;
}

int32_t FindAvatarCard(const User& user, const Scenario* scenario, PlayerSlotMask slots) {
    int32_t chosen = user.CustomDeck ? user.CustomDeck->avatarcardid() : UniqueResourceId::InvalidResourceId_;
    if (scenario) {
        for (const AvatarOverride& override : scenario->AvatarOverrides) {
            if (AppliesTo(override, slots))
                chosen = override.Override.GetSpecificCardId();
        }
    }
    if (Simulation::IsValidAvatarCard(chosen))
        return chosen;
    // A match can't do without one.
    for (const Ptr<Card>& card : GameManager::Instance().GetCollectionCardList()) {
        if (!Simulation::IsValidAvatarCard(card->ResourceId.Id))
            continue;
        if (chosen != 0 && chosen != UniqueResourceId::InvalidResourceId_)
            Log::Warning("There is no avatar " + std::to_string(chosen) + "; " + card->Name + " plays in its place");
        return card->ResourceId.Id;
    }
    Log::Error("The content has no avatar at all");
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
    if (!user.CustomDeck)
        return;
    const CcgRpc::PlayerDescription& description = *user.CustomDeck;
    player.Name = description.player_name();
    player.AiOpponentReference.resourceId = description.ai_opponent_id();
    player.DeckModifiedTime = description.deck_modified_time();
    for (int32_t i = 0; i < std::min(description.inventory_types_size(), description.inventory_values_size()); i++)
        player.AccountInventory[description.inventory_types(i)] = description.inventory_values(i);
}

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
    std::ranges::sort(player.StartingDeckColors);
    player.DeckDisplayColors = player.StartingDeckColors;
    if (player.DeckDisplayColors.empty())
        player.DeckDisplayColors.push_back(CardSubtype::Neutral);
}

// The start record has the last word on the creature board.
GameZoneOverrideList GatherZoneOverrides(const StartInfo& startInfo, size_t seat, const Scenario* scenario,
                                         PlayerSlotMask slots) {
    GameZoneOverrideList all{.SlotMask = slots};
    if (const auto& board = startInfo.OptionalCreatureBoardOverride[seat])
        all.ZoneList.push_back(*board);
    if (scenario) {
        for (const GameZoneOverrideList& list : scenario->GameZoneOverrides) {
            if (AppliesTo(list, slots))
                all.ZoneList.insert(all.ZoneList.end(), list.ZoneList.begin(), list.ZoneList.end());
        }
    }
    return all;
}

void SetStartingValues(PlayerState& player, size_t seat, const Scenario* scenario, PlayerSlotMask slots) {
    const std::vector<Ptr<PlayerDefinition>>& definitions = GameManager::Instance().Config->PlayerDefinitions;
    if (!definitions.empty())
        SetAttributes(player, *definitions[std::min(seat, definitions.size() - 1)]);
    if (!scenario)
        return;
    for (const PlayerOverride& override : scenario->PlayerOverrides) {
        if (AppliesTo(override, slots))
            SetAttributes(player, *override.Override);
    }
}

void CreateStartingCards(PlayerState& player, const TriggerGameState& unseen, const StartInfo& startInfo, size_t seat,
                         const Scenario* scenario, PlayerSlotMask slots, DeckDifficulty difficulty) {
    const User& user = startInfo.Users[seat];
    ServerCardCatalog& catalog = *unseen.CardCatalog;
    const GameZoneOverrideList overrides = GatherZoneOverrides(startInfo, seat, scenario, slots);
    catalog.CreatePlayerGameZones(player.NetId, GameManager::Instance().Config->Zones, &overrides);

    auto create = [&](const std::vector<CardCopy>& cards, GameZoneName zone, int32_t lane) {
        for (const CardCopy& copy : cards) {
            ServerCard* card = catalog.CreateCard(unseen, copy.Id, copy.IsPremium, zone, lane,
                                                  CardInsertionType::Bottom, player.NetId, nullptr);
            if (card)
                card->StartedInDeck = zone == GameZoneName::Deck;
        }
    };

    int32_t avatarId = FindAvatarCard(user, scenario, slots);
    create({{avatarId}}, GameZoneName::AvatarDeck, 0);
    for (ServerCard* avatar : catalog.GatherCardsInZone(player.NetId, GameZoneName::AvatarDeck)) {
        if (startInfo.PlayerHealthOverride > 0)
            avatar->SetAvatarHealthPreGame(startInfo.PlayerHealthOverride);
    }

    auto isDeck = [](const GameZoneOverride& zone) { return zone.ZoneToOverride == GameZoneName::Deck; };
    std::vector<CardCopy> deck = FindDeck(user, scenario, slots, difficulty);
    if (std::ranges::any_of(overrides.ZoneList, isDeck))
        deck.clear();
    create(deck, GameZoneName::Deck, 0);
    for (const GameZoneOverride& zone : overrides.ZoneList) {
        for (size_t lane = 0; lane < zone.LaneOverrides.size(); lane++) {
            std::vector<CardCopy> cards = ExpandCards(zone.LaneOverrides[lane].StartingCards);
            create(cards, zone.ZoneToOverride, static_cast<int32_t>(lane));
            if (isDeck(zone))
                deck.insert(deck.end(), cards.begin(), cards.end());
        }
    }
    // These name no seat, so both players get them.
    for (const MatchConfiguration::ExtraZoneCards& extra : startInfo.OptionalExtraCards)
        create(ExpandCards(extra.CardsToAdd), extra.ZoneName, 0);

    RememberDeck(player, deck);
    catalog.ShuffleCardsInZone(GameZoneName::Deck, player.NetId);
}

// They would break before anybody has struck.
void DropRunesAboveHealth(PlayerState& player, const ServerCardCatalog& catalog) {
    const CardList avatars = catalog.GatherCardsInZone(player.NetId, GameZoneName::AvatarDeck);
    const int32_t runeHealth = player.QueryAttribute(AttributeType::RuneHealth).Value;
    if (avatars.empty() || runeHealth <= 0)
        return;
    const int32_t most = std::max(0, avatars.front()->CurrentHealth - 1) / runeHealth;
    for (AttributeType name : {AttributeType::NumRunes, AttributeType::NumStartingRunes}) {
        if (player.QueryAttribute(name).Value > most)
            player.SetAttribute(name, most);
    }
}

}  // namespace

void PlayerSetup::DecideWhoBegins(StartInfo& startInfo, RandomIntegerGenerator& generator) {
    Ptr<Scenario> scenario = GameManager::Instance().FindScenario(startInfo.ScenarioId);
    const SinglePlayerFirstToAct rule = scenario ? scenario->StartingPlayer : SinglePlayerFirstToAct::Random;
    const bool isHumanFirst = startInfo.Users[0].Type == PlayerType::Normal;
    const bool areAlike = startInfo.Users[0].Type == startInfo.Users[1].Type;
    bool changesSeats = false;
    if (rule == SinglePlayerFirstToAct::Random || areAlike)
        changesSeats = generator.GenerateInRange(0, 1) == 1;
    else
        changesSeats = isHumanFirst != (rule == SinglePlayerFirstToAct::HumanPlayer);
    if (!changesSeats)
        return;
    // The first turn belongs to the first seat.
    std::swap(startInfo.Users[0], startInfo.Users[1]);
    std::swap(startInfo.OptionalCreatureBoardOverride[0], startInfo.OptionalCreatureBoardOverride[1]);
    if (startInfo.MatchStats.size() == 2)
        std::swap(startInfo.MatchStats[0], startInfo.MatchStats[1]);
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
        active.CreatedTime = i < description.quest_created_times_size() ? description.quest_created_times(i) : 0;
        active.QuestBackendIndex = i;
    }
}

void PlayerSetup::Prepare(PlayerState& player, const TriggerGameState& unseen, const StartInfo& startInfo, size_t seat,
                          DeckDifficulty difficulty) {
    const User& user = startInfo.Users[seat];
    const Ptr<Scenario> scenario = GameManager::Instance().FindScenario(startInfo.ScenarioId);
    const PlayerSlotMask slots = FindSlots(seat, user.Type == PlayerType::Normal);
    DescribePlayer(player, user);
    if (player.AiOpponentReference == UniqueResourceReference() && !player.IsHuman && scenario)
        player.AiOpponentReference = scenario->AiOpponent;
    if (seat < startInfo.MatchStats.size()) {
        const std::vector<int32_t>& stats = startInfo.MatchStats[seat];
        std::ranges::copy_n(stats.begin(), std::min(std::ssize(stats), std::ssize(player.MatchStatValues)),
                            player.MatchStatValues.begin());
    }
    if (player.IsHuman) {
        player.CompletedEvents = startInfo.CompletedEvents;
        player.ScenarioLossStreak = startInfo.ScenarioLossStreak;
    }
    SetStartingValues(player, seat, scenario.Get(), slots);
    CreateStartingCards(player, unseen, startInfo, seat, scenario.Get(), slots, difficulty);
    DropRunesAboveHealth(player, *unseen.CardCatalog);
}
