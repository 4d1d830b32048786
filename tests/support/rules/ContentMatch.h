#pragma once

#include <map>

#include "config/GameManager.h"
#include "match/protocol/LocalConnection.h"
#include "rules/host/MatchConfiguration.h"
#include "rules/host/Simulation.h"
#include "tests/support/rules/RandomPlayer.h"

// A match with decks of the game's own content, which the caller has loaded. People play by chance.
class ContentMatch {
public:
    struct Seat {
        PlayerType Type = PlayerType::Normal;
        DeckDifficulty Difficulty = DeckDifficulty::Normal;
        // In place of what goes with the difficulty.
        std::optional<AiAttention> Attention = {};
    };

    ContentMatch(int32_t seed, const Seat& ann, const Seat& ben, int32_t scenarioId = 0) {
        MatchConfiguration::StartInfo start;
        start.ScenarioId = scenarioId;
        start.RandomNumberGenerator = Make<RandomIntegerGenerator>(seed);
        start.Users = {MakeUser("Ann", ann, seed), MakeUser("Ben", ben, seed / 3 + 1)};
        Match.SetUseHeartbeats(false);
        Match.Start(nullptr, start);
        for (const char* name : {"Ann", "Ben"}) {
            Players.push_back({.Chance = RandomPlayer(++seed, Match.CardCatalog.get())});
            Match.Connect(name, Players.back().Connection, name);
        }
    }

    // Lets the players read what has come, and answer.
    void Step() {
        Match.Update();
        for (Player& player : Players) {
            for (const auto& message : player.Connection->HistoryMessages) {
                for (const CcgRpc::HistoryItem& item : message->queue())
                    Read(player, item);
            }
            player.Connection->HistoryMessages.clear();
        }
    }

    struct Player {
        std::shared_ptr<LocalConnection> Connection = std::make_shared<LocalConnection>();
        RandomPlayer Chance;
        int32_t AnsweredList = 0;
        // Where the history has said that cards lie, for tests that set `NotesPositions`.
        std::map<int32_t, CcgRpc::CardPosition> Positions;
    };

    Simulation Match;
    std::vector<Player> Players;
    int32_t DecisionCount = 0;
    bool NotesPositions = false;

private:
    static MatchConfiguration::User MakeUser(const char* name, const Seat& seat, int32_t deckNumber) {
        const std::vector<Ptr<CustomDeck>>& decks = GameManager::Instance().Config->CustomDecks;
        auto description = std::make_shared<CcgRpc::PlayerDescription>();
        description->set_player_name(name);
        for (const DeckCardInfo& line : decks[static_cast<size_t>(deckNumber) % decks.size()]->Decks.front().Cards) {
            for (int32_t i = 0; i < line.Count; i++)
                description->add_deck(line.Id);
        }
        return {.Type = seat.Type,
                .SecretKey = name,
                .CustomDeck = description,
                .Difficulty = seat.Difficulty,
                .Attention = seat.Attention};
    }

    void Read(Player& player, const CcgRpc::HistoryItem& item) {
        for (const CcgRpc::HistoryCard& card : item.affected_cards_array()) {
            if (NotesPositions && card.has_current_position())
                player.Positions[card.card_net_uid()] = card.current_position();
        }
        // The halves take its place; it goes without a word of its own.
        if (item.type() == CcgRpc::ACTION_SPLIT_DOUBLE_CARD)
            player.Positions.erase(item.actor_card_net_uid());
        const CcgRpc::CardCommandList& list = item.card_command_item().command_list();
        if (list.valid_commands().empty() || list.list_uid() <= player.AnsweredList)
            return;
        player.AnsweredList = list.list_uid();
        DecisionCount++;
        // Those of the computer are made by the host.
        const PlayerState& state = *Match.Players[static_cast<size_t>(item.acting_player_instance_id() - 1)];
        if (state.IsHuman)
            player.Connection->Decisions.push_back(std::make_shared<CcgRpc::Decision>(player.Chance.Decide(list)));
    }
};
