// play_decks [--cards] [MATCHES [DECK...]]: lets computer players play the decks of opponents against each other, so
// many matches for each pair of decks, and prints how often each deck wins.
//     --cards  also prints how often each card was on the winning side, deck by deck
//     --without SKILL[,SKILL...]  tells what skills of the computer are worth instead: both players have the same deck,
//         one of them lacks the skills, and so many matches in all show how often the other one wins
#include <algorithm>
#include <array>
#include <atomic>
#include <iostream>
#include <map>
#include <optional>
#include <thread>

#include "base/Format.h"
#include "base/Log.h"
#include "base/Text.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/host/MatchConfiguration.h"
#include "rules/host/Simulation.h"

namespace {

// A match without an end is a mistake in content.
constexpr int32_t MostTurns = 100;
// Matches that end by this turn are listed one by one in PrintLengths, as are those that reach
// MostTurns.
constexpr int32_t EarlyTurn = 4;

const AiAttention Best = AiAttention::For(DeckDifficulty::Hardest);
// Pairs the exact word typed after --without with the flag it clears. LackSkills searches the
// table and main prints it as help, so a new skill needs only a row here.
const std::pair<std::string_view, bool AiAttention::*> Skills[] = {
    {"UsesRing", &AiAttention::UsesRing},
    {"PlansTurn", &AiAttention::PlansTurn},
    {"PlansAttacks", &AiAttention::PlansAttacks},
    {"SeesDanger", &AiAttention::SeesDanger},
    {"ForeseesAnswer", &AiAttention::ForeseesAnswer},
    {"MindsRunes", &AiAttention::MindsRunes},
    {"UsesLeftLane", &AiAttention::UsesLeftLane},
    {"UsesRightLane", &AiAttention::UsesRightLane},
};

struct Count {
    int32_t Matches = 0;
    int32_t Victories = 0;

    // A draw comes in as false: it raises Matches but not Victories, so it lowers the percentage
    // of both sides.
    void Add(bool isVictory) {
        ++Matches;
        Victories += isVictory;
    }
    // Adding half the divisor rounds to the nearest whole: 2 of 3 gives (200 + 1) / 3 = 67.
    // Without matches the result is 0 instead of a division by zero.
    int32_t Percent() const { return Matches > 0 ? (100 * Victories + Matches / 2) / Matches : 0; }
};

// Holds both the order for a match and its result. First and Second are indexes into the decks and
// take seats 0 and 1; Attention, Winner and PlayedCards go by seat. The callers fill the first
// three members by position, so their order matters.
struct Pairing {
    size_t First;
    size_t Second;
    int32_t Seed;
    std::array<AiAttention, 2> Attention = {Best, Best};

    // 0 or 1; none after a draw.
    std::optional<size_t> Winner = {};
    int32_t Turns = 0;
    std::vector<int32_t> PlayedCards[2] = {};
};

using Decks = std::vector<Ptr<CustomDeck>>;

// Takes the last entry of deck.Decks, which must exist, and adds a card's id once per copy: a line
// with Count 3 becomes three equal ids. The name matters to Play, which tells the seats apart by
// it.
MatchConfiguration::User MakeUser(const CustomDeck& deck, const char* name, const AiAttention& attention) {
    auto description = std::make_shared<CcgRpc::PlayerDescription>();
    description->set_player_name(name);
    for (const DeckCardInfo& line : deck.Decks.back().Cards) {
        for (int32_t i = 0; i < line.Count; i++)
            description->add_deck(line.Id);
    }
    return {.Type = PlayerType::AiOpponent, .SecretKey = name, .CustomDeck = description, .Attention = attention};
}

// Runs one match in the calling thread and writes only to its own pairing, which lets PlayAll run
// many at once. The seed and the attention must be set beforehand.
void Play(const Decks& decks, Pairing& pairing) {
    MatchConfiguration::StartInfo start;
    start.RandomNumberGenerator = Make<RandomIntegerGenerator>(pairing.Seed);
    start.Users = {MakeUser(*decks[pairing.First], "First", pairing.Attention[0]),
                   MakeUser(*decks[pairing.Second], "Second", pairing.Attention[1])};
    Simulation match;
    match.SetUseHeartbeats(false);
    match.Start(nullptr, start);
    // Turns holds the highest turn count of either player so far, so the match is abandoned as
    // soon as one of them reaches MostTurns.
    while (!match.IsGameOver() && pairing.Turns < MostTurns) {
        match.Update();
        for (const PlayerState* player : match.Players)
            pairing.Turns = std::max(pairing.Turns, player->QueryAttribute(AttributeType::TurnCount).Value);
    }
    for (const PlayerState* player : match.Players) {
        // The seat comes from the name given in MakeUser, so the order of match.Players doesn't
        // matter.
        const size_t seat = player->Name == "Second";
        pairing.PlayedCards[seat] = player->PlayedCardTypes;
        if (player->NetId == match.WinnerId)
            pairing.Winner = seat;
    }
}

// Returns only when all matches are played, because the threads join when the vector is destroyed.
// The pairings must not grow or move meanwhile, since the threads write into them.
void PlayAll(const Decks& decks, std::vector<Pairing>& pairings) {
    // Hands each index to one thread only, so the pairings need no lock. It is declared before the
    // threads and so outlives them.
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> threads;
    // hardware_concurrency may return 0, and half of 1 is 0 too; the maximum still leaves one
    // thread.
    for (unsigned i = 0; i < std::max(std::thread::hardware_concurrency() / 2, 1u); i++) {
        threads.emplace_back([&] {
            for (size_t index = next++; index < pairings.size(); index = next++)
                Play(decks, pairings[index]);
        });
    }
}

void PrintDecks(const Decks& decks, const std::vector<Pairing>& pairings) {
    std::map<std::pair<size_t, size_t>, Count> against;
    std::vector<Count> total(decks.size());
    std::vector<int32_t> turns(decks.size());
    for (const Pairing& pairing : pairings) {
        const size_t seats[] = {pairing.First, pairing.Second};
        for (size_t seat : {0, 1}) {
            // An empty Winner equals neither seat. With 9 wins, 8 losses and 3 draws in 20
            // matches, one deck shows 45 % and the other 40 %, not a sum of 100.
            against[{seats[seat], seats[1 - seat]}].Add(pairing.Winner == seat);
            total[seats[seat]].Add(pairing.Winner == seat);
            turns[seats[seat]] += pairing.Turns;
        }
    }
    for (size_t deck = 0; deck < decks.size(); deck++) {
        std::cout << Format("{0,-20}{1,3} %, {2,4:0.0} turns; against each:", decks[deck]->ResourceId.UniqueName,
                            total[deck].Percent(), 1.0 * turns[deck] / total[deck].Matches);
        // Columns follow the same order as the rows, with a dash where a deck would meet itself.
        for (size_t other = 0; other < decks.size(); other++)
            std::cout << (other == deck ? "   -" : Format("{0,4}", against[{deck, other}].Percent()));
        std::cout << '\n';
    }
}

void PrintLengths(const Decks& decks, const std::vector<Pairing>& pairings) {
    std::map<int32_t, int32_t> lengths;
    for (const Pairing& pairing : pairings)
        ++lengths[pairing.Turns];
    std::cout << "Matches by turns:";
    for (auto [turns, matches] : lengths)
        std::cout << Format(" {0}: {1}", turns, matches);
    std::cout << '\n';
    for (const Pairing& pairing : pairings) {
        // Lists matches of up to 4 turns and those stopped at 100, with the seed and the decks in
        // seat order, which is what Play needs to set up the same deal.
        if (pairing.Turns <= EarlyTurn || pairing.Turns >= MostTurns)
            std::cout << Format("{0} against {1}, seed {2}: {3} turns\n", decks[pairing.First]->ResourceId.UniqueName,
                                decks[pairing.Second]->ResourceId.UniqueName, pairing.Seed, pairing.Turns);
    }
}

void PrintCards(const Decks& decks, const std::vector<Pairing>& pairings) {
    std::vector<std::map<int32_t, Count>> cards(decks.size());
    for (const Pairing& pairing : pairings) {
        for (size_t seat : {0, 1}) {
            const size_t deck = seat == 0 ? pairing.First : pairing.Second;
            const std::vector<DeckCardInfo>& inDeck = decks[deck]->Decks.back().Cards;
            // Each entry counts by itself, so a card listed twice for a match adds two to its
            // tally. Cards that were never played don't appear at all.
            for (int32_t card : pairing.PlayedCards[seat]) {
                // Others came into the hand by chance.
                if (std::ranges::find(inDeck, card, &DeckCardInfo::Id) != inDeck.end())
                    cards[deck][card].Add(pairing.Winner == seat);
            }
        }
    }
    for (size_t deck = 0; deck < decks.size(); deck++) {
        std::cout << '\n' << decks[deck]->ResourceId.UniqueName << '\n';
        std::vector<std::pair<int32_t, Count>> sorted(cards[deck].begin(), cards[deck].end());
        // Highest percentage first, by the rounded value; cards with equal percentages come in no
        // particular order.
        std::ranges::sort(sorted, std::greater(), [](const auto& card) { return card.second.Percent(); });
        for (auto& [id, count] : sorted)
            std::cout << Format("{0,5} % of {1,4}  {2}\n", count.Percent(), count.Matches,
                                GameManager::Instance().GetCard(id)->Name);
    }
}

// Starts from Best and clears each named flag. A single unknown name voids the whole list, and
// main then prints the usage.
std::optional<AiAttention> LackSkills(const std::string& names) {
    AiAttention attention = Best;
    for (const std::string& name : Text::Split(names, ',')) {
        const auto skill = std::ranges::find(Skills, name, [](const auto& row) { return row.first; });
        if (skill == std::end(Skills))
            return {};
        // The arrow binds before the member pointer, so this clears the flag of attention that the
        // row points to.
        attention.*skill->second = false;
    }
    return attention;
}

// Each deal is played twice, so that luck evens out.
int CompareSkills(const Decks& decks, const AiAttention& lacking, int32_t matches) {
    std::vector<Pairing> pairings;
    for (int32_t i = 0; i < matches; i++) {
        // Matches 0 and 1 share deck 0 and seed 1, matches 2 and 3 deck 1 and seed 2. With three
        // decks, match 6 is back at deck 0, now with seed 4.
        const size_t deck = static_cast<size_t>(i / 2) % decks.size();
        pairings.push_back({deck, deck, i / 2 + 1});
        // The lacking player has seat 1 in even matches and seat 0 in odd ones, so the complete
        // player sits at i % 2, which the count below relies on.
        pairings.back().Attention[i % 2 == 0 ? 1 : 0] = lacking;
    }
    PlayAll(decks, pairings);
    Count total;
    for (size_t i = 0; i < pairings.size(); i++)
        total.Add(pairings[i].Winner == i % 2);
    std::cout << Format("{0} of {1} matches won: {2} %\n", total.Victories, total.Matches, total.Percent());
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    std::vector<std::string> words(arguments + 1, arguments + count);
    const bool withCards = std::erase(words, "--cards") > 0;
    std::optional<AiAttention> lacking;
    const auto without = std::ranges::find(words, "--without");
    // Must be settled before the erase below, which invalidates the iterator.
    const bool comparesSkills = without != words.end();
    if (comparesSkills && without + 1 != words.end()) {
        lacking = LackSkills(without[1]);
        words.erase(without, without + 2);
    }
    // The first word left must be the number of matches, even if only decks are to be chosen; a
    // word that is no number becomes 0 and is refused.
    const int32_t matches = words.empty() ? 20 : Text::ToInt(words[0]).value_or(0);
    // The second condition holds if --without has no list after it or the list names an unknown
    // skill.
    if (matches <= 0 || comparesSkills != lacking.has_value()) {
        std::cerr << "play_decks [--cards | --without SKILL[,SKILL...]] [MATCHES [DECK...]]\nSkills:";
        for (const auto& skill : Skills)
            std::cerr << ' ' << skill.first;
        std::cerr << '\n';
        return 1;
    }
    Log::SetConsole(false);
    GameManager::Instance().InitializeForSim();
    Decks decks = GameManager::Instance().Config->CustomDecks;
    // words[0] is the number of matches, so deck names start at the second word. Without names all
    // decks stay; a name that fits no deck is ignored.
    if (words.size() > 1)
        std::erase_if(decks, [&](const auto& deck) {
            return std::find(words.begin() + 1, words.end(), deck->ResourceId.UniqueName) == words.end();
        });

    if (lacking)
        return CompareSkills(decks, *lacking, matches);

    std::vector<Pairing> pairings;
    // Each pair meets in one seating only, the earlier deck first, and with the same seeds 1 to
    // matches. Three decks and 20 matches make 60 pairings, 40 for each deck.
    for (size_t first = 0; first < decks.size(); first++) {
        for (size_t second = first + 1; second < decks.size(); second++) {
            for (int32_t seed = 1; seed <= matches; seed++)
                pairings.push_back({first, second, seed});
        }
    }
    PlayAll(decks, pairings);
    PrintDecks(decks, pairings);
    PrintLengths(decks, pairings);
    if (withCards)
        PrintCards(decks, pairings);
}
