/*
 * Works out which deck a player brings and how well the computer should play, and turns either
 * side into the description with which a match starts. FindDeck and FindDifficulty choose by the
 * mode of the request, looking at runs, ranks or past matches. Describe fills a description from
 * an account and its deck, MakeComputer from a role and a random generator. Both write cards and
 * looks through the same helpers into parallel lists, whose entries belong together by index;
 * AvatarOf relies on that when it reads a description back.
 */
#include "localserver/matches/MatchPlayers.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <ranges>

#include "base/Lists.h"
#include "config/GameManager.h"
#include "config/modes/RankLadders.h"
#include "config/modes/VersusArenaRules.h"
#include "localserver/Content.h"
#include "localserver/accounts/Accounts.h"
#include "localserver/collection/GenericInventory.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/matches/ArenaOffers.h"
#include "localserver/matches/ArenaRuns.h"
#include "localserver/matches/EventDeckRules.h"
#include "localserver/matches/EventRuns.h"
#include "localserver/matches/EventStanding.h"
#include "localserver/matches/RankStandings.h"
#include "localserver/progress/QuestLog.h"
#include "match/protocol/PlayerService.pb.h"

namespace LocalServer {

namespace {

// Adds one entry per copy to both lists, so that entry i of premium always tells about card i of
// the deck. Two premium copies add the card twice and true twice; a count of 0 adds nothing.
void AddCards(CcgRpc::PlayerDescription& player, int32_t card, int64_t count, bool isPremium = false) {
    for (int64_t i = 0; i < count; i++) {
        player.add_deck(card);
        player.add_premium(isPremium);
    }
}

// "avatar", "title" or "cardback".
void Wear(CcgRpc::PlayerDescription& player, const std::string& category, const std::string& key) {
    // Types and values must grow together, since AvatarOf takes the value at the index of the
    // type.
    player.add_inventory_types(category);
    player.add_inventory_values(key);
}

void PlayAs(CcgRpc::PlayerDescription& computer, const AiOpponent& opponent) {
    computer.set_ai_opponent_id(opponent.ResourceId.Id);
    Wear(computer, "avatar", opponent.ResourceId.UniqueName);
}

// A creature that the event allows, of the deck's attributes and of about the same cost.
Ptr<Card> FindStandIn(const Card& forbidden, const CustomDeck& deck, const std::map<int32_t, int64_t>& copies) {
    // Only colors can rule a card out. Subtypes that are no colors pass, as does Neutral; any
    // other color must be one of the deck's.
    auto fits = [&](CardSubtype subtype) {
        return !SubtypeUtils::IsColorSubtype(subtype) || subtype == CardSubtype::Neutral ||
               std::ranges::count(deck.Colors, subtype) > 0;
    };
    auto costDifference = [&](const Card& card) {
        return std::abs(card.GetIntegerAttribute(AttributeType::ManaCost) -
                        forbidden.GetIntegerAttribute(AttributeType::ManaCost));
    };
    // Stays null if nothing fits. Only a smaller difference replaces the card found so far, so the
    // first wins a tie: for a cost of 4 and candidates of 5, 3 and 4, the 5 is taken, the 3 is
    // passed over and the 4 replaces it.
    Ptr<Card> nearest;
    for (const Ptr<CardSet>& set : Content().CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            if (card->Definition == "Creature" && card->AvailableInPacks() && EventDeckRules::Allow(*card) &&
                Lists::ValueAt(copies, card->ResourceId.Id) < card->MaxCopies &&
                std::ranges::all_of(card->Subtypes, fits) &&
                (!nearest || costDifference(*card) < costDifference(*nearest)))
                nearest = card;
        }
    }
    return nearest;
}

// Replaces cards that the event forbids, because some decks would soon be empty without them.
std::map<int32_t, int64_t> FitForEvent(const std::vector<DeckCardInfo>& cards, const CustomDeck& deck) {
    std::map<int32_t, int64_t> copies;
    std::vector<Ptr<Card>> forbidden;
    for (const DeckCardInfo& line : cards) {
        const Ptr<Card> card = Content().FindCardById(line.Id);
        if (card && EventDeckRules::Allow(*card))
            copies[line.Id] += line.Count;
        else if (card)
            forbidden.insert(forbidden.end(), static_cast<size_t>(line.Count), card);
    }
    for (const Ptr<Card>& card : forbidden) {
        if (const Ptr<Card> standIn = FindStandIn(*card, deck, copies))
            copies[standIn->ResourceId.Id]++;
    }
    return copies;
}

// An unknown scenario counts as bringing none, so that FindDeck goes on to look for the player's
// own deck.
bool BringsDeck(const MatchRequest& request) {
    const std::string name = request["campaignData"]["scenarioName"].AsText();
    const Ptr<Scenario> scenario = GameManager::Instance().FindScenario(UniqueResourceId::FromName(name).Id);
    return scenario && !scenario->ScenarioAllowsUserDeckSelection();
}

// The deck of a run. Only one that the player has built for an event can be against the rules.
std::optional<MatchPlayers::DeckChoice> Choose(const PlayerDecks& decks, const std::optional<StoredDeck>& deck) {
    if (!deck)
        return std::nullopt;
    return MatchPlayers::DeckChoice{*deck, !deck->eventId || decks.IsValid(*deck)};
}

// The deck returned is cut down to what can be played, but its validity is judged on the whole
// deck as stored.
std::optional<MatchPlayers::DeckChoice> FindOwnDeck(const PlayerDecks& decks, int64_t id) {
    const StoredDeck* deck = decks.Find(id);
    if (!deck)
        return std::nullopt;
    // A deck for an event is no choice here: it may hold cards that the player doesn't own.
    return MatchPlayers::DeckChoice{decks.PlayablePartOf(*deck), decks.IsValid(*deck) && !deck->eventId};
}

// Of the last ten casual matches.
int64_t CountCasualWins(const Account& account) {
    auto isCasual = [](const PlayedGame& game) {
        return game.matchType == ToString(MatchType::Multi) && game.matchMode == ToString(MatchMode::PracticeBattle);
    };
    // Filtering comes before taking, so these are ten casual matches and not the casual ones among
    // ten matches. They are the latest only as long as the history has the newest match first.
    auto latest = account.matchHistory | std::views::filter(isCasual) | std::views::take(10);
    return std::ranges::count(latest, "win", &PlayedGame::result);
}

}  // namespace

std::optional<MatchPlayers::DeckChoice> MatchPlayers::FindDeck(LocalBackend& backend, const std::string& ouid,
                                                               const MatchRequest& request) {
    const PlayerDecks decks(backend, ouid);
    switch (request.Mode) {
        case MatchMode::SoloArena:
            return Choose(decks, ArenaRuns::FindDeck(backend, ouid, "solo"));
        case MatchMode::VersusArena:
            return Choose(decks, ArenaRuns::FindDeck(backend, ouid, "versus"));
        case MatchMode::EventBattle:
            return Choose(decks, EventRuns::FindDeck(backend, ouid));
        case MatchMode::Campaign:
            // An empty choice that counts as valid, and not nullopt, which would mean that the
            // player lacks the deck. Other stories fall through to the deck that the request
            // names.
            if (BringsDeck(request))
                return DeckChoice();
            [[fallthrough]];
        default:
            return FindOwnDeck(decks, request["deckId"].AsInt());
    }
}

std::optional<DeckDifficulty> MatchPlayers::FindDifficulty(LocalBackend& backend, const std::string& ouid,
                                                           const MatchRequest& request) {
    // The number of levels, given that the levels count up from 0 without gaps.
    constexpr auto Levels = static_cast<int64_t>(DeckDifficulty::Hardest) + 1;
    // Clamping lets the formulas below run past either end: negative numbers become the lowest
    // level, and too large ones Hardest.
    auto level = [](int64_t number) { return static_cast<DeckDifficulty>(std::clamp<int64_t>(number, 0, Levels - 1)); };
    const int32_t rank = RankStandings(backend, ouid).RankOn(::RankLadders::RANKED_PVP);
    // A smaller rank number is a better rank. With five levels and a lowest rank of 30, rank 30
    // gives 5 * 0 / 30 = 0 and rank 12 gives 5 * 18 / 30 = 3. It has to multiply first, as the
    // integer division would otherwise drop nearly everything to 0.
    const DeckDifficulty ofRank = level(Levels * (::RankLadders::Lowest - rank) / ::RankLadders::Lowest);
    // Of ten casual matches. Whoever wins more plays better than the computer.
    constexpr int64_t EvenWins = 6;
    switch (request.Mode) {
        case MatchMode::PracticeBattle:
            // Requests count the difficulty from 1, the levels from 0. A request with 0 also ends
            // at the lowest level, by the clamping.
            if (request.Type == MatchType::Solo)
                return level(request["aiDifficulty"].AsInt() - 1);
            // Whoever plays only casual matches stays at the lowest rank.
            return std::max(ofRank, level(CountCasualWins(backend.AccountOf(ouid)) - EvenWins));
        case MatchMode::VersusBattle:
            return ofRank;
        case MatchMode::SoloArena:
            // Spreads the levels evenly over the run. With five levels and 12 matches, 6 wins give
            // 5 * 6 / 12 = 2; 12 wins give 5, which is clamped to 4. The other two runs below work
            // alike with their own maximum.
            return level(Levels * ArenaRuns::CountWins(backend, ouid, "solo") /
                         Content().SoloArenaData->Constants.TotalNumMatches);
        case MatchMode::VersusArena:
            return level(Levels * ArenaRuns::CountWins(backend, ouid, "versus") / MaxVersusArenaWins_);
        case MatchMode::EventBattle:
            return level(Levels * EventRuns::CountWins(backend, ouid) / EventStanding::MaxWins);
        default:
            return std::nullopt;
    }
}

// Cards that are skipped leave the deck smaller than the stored one. Regular and premium copies of
// a line become separate entries.
MatchPlayers::Description MatchPlayers::Describe(LocalBackend& backend, const std::string& ouid,
                                                 const StoredDeck& deck) {
    const Account& account = backend.AccountOf(ouid);
    auto player = std::make_shared<CcgRpc::PlayerDescription>();
    player->set_player_name(Accounts::ShownName(account));
    for (const DeckLine& line : deck.cards) {
        // The content may no longer have the card.
        if (!Content().FindCardById(line.typeHash))
            continue;
        AddCards(*player, line.typeHash, line.numRegular);
        AddCards(*player, line.typeHash, line.numPremium, true);
    }
    // Ids and times are parallel lists, too, so both must be added for every quest.
    for (const QuestLog::Active& quest : QuestLog::FindActive(backend, ouid)) {
        player->add_quest_resource_ids(quest.Id);
        player->add_quest_created_times(static_cast<int32_t>(quest.Since));
    }
    player->set_deck_modified_time(static_cast<int32_t>(deck.modified));
    for (const auto& [category, key] : GenericInventory::SelectedBy(account))
        Wear(*player, category, key);
    return player;
}

MatchPlayers::Description MatchPlayers::MakeComputer(const Role& role, RandomIntegerGenerator& random) {
    const GameConfiguration& content = *GameManager::Instance().Config;
    auto player = std::make_shared<CcgRpc::PlayerDescription>();
    const int32_t named = role.Scenario ? role.Scenario->AiOpponent.resourceId : 0;
    // The named opponent brings its own deck, so the description gets only its id and avatar, and
    // no cards. An id that the content doesn't have leads on to the choice of a deck.
    if (Ptr<AiOpponent> opponent = FindById(content.AiOpponents, named)) {
        PlayAs(*player, *opponent);
        return player;
    }
    Ptr<CustomDeck> deck = FindById(content.CustomDecks, role.DeckId);
    // Reached when the role names no deck or one that the content lacks. This draw comes before
    // the one for the avatar, and a seed repeats a match only if that order stays.
    if (!deck)
        deck = content.PickRandomPracticeDeck(role.Difficulty, random);
    // Without any deck the description stays empty, and AvatarOf then returns an empty string.
    if (!deck)
        return player;
    // Takes the deck's version for the difficulty, or its first one if there is none. A deck
    // therefore needs at least one version, even where the cards are drafted.
    auto version = std::ranges::find(deck->Decks, role.Difficulty, &PresetDeck::Difficulty);
    const auto& cards = version == deck->Decks.end() ? deck->Decks.at(0).Cards : version->Cards;
    // Drafting goes before the event's rules. The preset cards are then unused, but the deck still
    // serves below to choose an avatar.
    if (role.HasDrafted) {
        for (int32_t card : ArenaOffers::Draft())
            AddCards(*player, card, 1);
    } else if (role.IsForEvent) {
        for (auto [card, count] : FitForEvent(cards, *deck))
            AddCards(*player, card, count);
    } else {
        for (const DeckCardInfo& line : cards)
            AddCards(*player, line.Id, line.Count);
    }
    if (Ptr<AiOpponent> opponent = FindById(content.AiOpponents, role.OpponentId))
        PlayAs(*player, *opponent);
    else
        CustomDeckUtilities::SetAIAvatarData(*player, random, deck.Get());
    return player;
}

// Returns the first avatar, or an empty string if the player wears none. The description itself
// must not be null.
std::string MatchPlayers::AvatarOf(const Description& player) {
    for (int32_t i = 0; i < player->inventory_types_size(); i++) {
        if (player->inventory_types(i) == "avatar")
            return player->inventory_values(i);
    }
    return {};
}

}  // namespace LocalServer
