#include <gtest/gtest.h>

#include <set>

#include "base/ClassWide.h"
#include "base/Stopwatch.h"
#include "match/protocol/PlayerServiceClient.h"
#include "tests/support/rules/ContentMatch.h"
#include "tests/support/rules/LogLines.h"

namespace {

constexpr int32_t MostSteps = 5000;

class RandomMatches : public testing::Test {
protected:
    RandomMatches() {
        MonotonicClock::StandStillForTest();
        GameManager::Instance().InitializeForSim();
    }
    // Every card is known once and lies where it says.
    static void ExpectEveryCardOnce(const Simulation& match) {
        const ServerCardCatalog& catalog = *match.CardCatalog;
        std::set<const ServerCard*> found;
        for (const PlayerState* player : match.Players) {
            for (int32_t name = 0; name < static_cast<int32_t>(GameZoneName::CountOf); name++) {
                for (const ServerCard* card :
                     catalog.GatherCardsInZone(player->NetId, static_cast<GameZoneName>(name))) {
                    EXPECT_TRUE(found.insert(card).second) << card->GetCardName() << " lies in two places";
                    EXPECT_EQ(card->CurrentGameZoneName, static_cast<GameZoneName>(name)) << card->GetCardName();
                    EXPECT_EQ(card->OwnerNetId, player->NetId) << card->GetCardName();
                }
            }
        }
        EXPECT_EQ(found.size(), catalog.GatherCardList().size());
    }
    // The history alone tells a player where everything lies.
    static void ExpectCardsWherePlayersSeeThem(const ContentMatch& played, const ContentMatch::Player& player) {
        for (GameZoneName zone :
             {GameZoneName::CreatureBoard, GameZoneName::SupportBoard, GameZoneName::Hand, GameZoneName::Cemetery}) {
            std::set<int32_t> seen, real;
            for (const auto& [uid, position] : player.Positions) {
                if (position.game_zone_name() == static_cast<int32_t>(zone))
                    seen.insert(uid);
            }
            for (const PlayerState* owner : played.Match.Players) {
                for (const ServerCard* card : played.Match.CardCatalog->GatherCardsInZone(owner->NetId, zone))
                    real.insert(card->NetUid.Id);
            }
            EXPECT_EQ(seen, real) << ToString(zone);
        }
    }
    // What a client counts from the history alone.
    static void ExpectCountsAsTold(const Simulation& match) {
        std::map<int32_t, int32_t> decks, uses;
        const CcgRpc::HistoryQueue history =
            match.HistoryLog.GetCompleteHistoryQueue(*match.Connections.PlayerServiceClients[0]);
        for (const CcgRpc::HistoryItem& item : history.queue()) {
            for (const CcgRpc::HistoryPlayer& player : item.affected_players_array()) {
                if (player.valid_deck_count())
                    decks[player.player_uid()] = player.deck_card_count();
            }
            for (const CcgRpc::HistoryCard& card : item.affected_cards_array()) {
                if (card.is_full_state())
                    uses[card.card_net_uid()] = card.total_ability_uses();
                if (item.type() == CcgRpc::ACTION_SPLIT_DOUBLE_CARD) {
                    EXPECT_EQ(card.current_position().game_zone_name(), static_cast<int32_t>(GameZoneName::Hand));
                    EXPECT_EQ(card.current_position().owning_player_uid(), item.acting_player_instance_id());
                }
            }
        }
        for (const PlayerState* player : match.Players) {
            EXPECT_EQ(decks[player->NetId.Id], match.CardCatalog->FindCardCountInDeck(player->NetId));
            for (const ServerCard* card :
                 match.CardCatalog->GatherCardsInZone(player->NetId, GameZoneName::SupportBoard))
                EXPECT_EQ(uses[card->NetUid.Id], card->TotalAbilityUse) << card->GetCardName();
        }
    }
};

// A seed that fails here fails again.
TEST_F(RandomMatches, EndWithoutAnErrorAndLoseNoCard) {
    int32_t seed = 0;
    const int listener = Log::AddListener([&](const LogEntry& entry) {
        if (entry.Level >= LogLevel::Error || entry.Text.find("does not offer") != std::string::npos)
            ADD_FAILURE() << "Match " << seed << ": " << entry.Text;
    });
    while (++seed <= 60 && !HasFailure()) {
        SCOPED_TRACE("Match " + std::to_string(seed));
        ContentMatch played(seed, {PlayerType::Normal}, {seed % 2 == 0 ? PlayerType::AiOpponent : PlayerType::Normal});
        played.NotesPositions = true;
        for (int32_t step = 0; !played.Match.IsGameOver() && step < MostSteps; step++)
            played.Step();
        EXPECT_TRUE(played.Match.IsGameOver());
        ExpectEveryCardOnce(played.Match);
        ExpectCountsAsTold(played.Match);
        for (const ContentMatch::Player& player : played.Players)
            ExpectCardsWherePlayersSeeThem(played, player);
    }
    Log::RemoveListener(listener);
}

TEST_F(RandomMatches, RepeatByteForByte) {
    auto play = [](PlayerType type) {
        ContentMatch played(7, {type}, {PlayerType::Normal});
        while (!played.Match.IsGameOver())
            played.Step();
        return played.Match.HistoryLog.GetCompleteHistoryQueue(*played.Match.Connections.PlayerServiceClients[0])
            .SerializeAsString();
    };
    for (PlayerType type : {PlayerType::Normal, PlayerType::AiOpponent})
        EXPECT_TRUE(play(type) == play(type));
}

TEST_F(RandomMatches, OfEveryScenarioBeginWithAllRunesAndEnd) {
    for (const Ptr<Scenario>& scenario : GameManager::Instance().Config->Scenarios) {
        SCOPED_TRACE(scenario->ResourceId.UniqueName);
        ContentMatch played(1, {PlayerType::Normal}, {PlayerType::AiOpponent}, scenario->ResourceId.Id);
        played.Step();
        for (const PlayerState* player : played.Match.Players) {
            EXPECT_EQ(player->QueryAttribute(AttributeType::NumRunesLost).Value, 0);
            EXPECT_LT(player->QueryAttribute(AttributeType::NumRunes).Value * 5,
                      played.Match.CardCatalog->FindAvatar(player->NetId)->CurrentHealth);
            EXPECT_GT(played.Match.CardCatalog->FindCardCount(GameZoneName::Hand, player->NetId), 0);
        }
        EXPECT_EQ(played.Match.HistoryLog.OpenEventCount(), 0);
        for (int32_t step = 0; !played.Match.IsGameOver() && step < MostSteps; step++)
            played.Step();
        EXPECT_TRUE(played.Match.IsGameOver());
    }
}

TEST_F(RandomMatches, ShowWhatOnlyFewCardsDo) {
    for (const Ptr<CustomDeck>& deck : GameManager::Instance().Config->CustomDecks) {
        std::vector<DeckCardInfo>& cards = deck->Decks.front().Cards;
        cards.clear();
        for (const char* name : {"festival_banger", "tea_leaf_reader", "lantern_dance", "copycat_tailor", "wet_blanket",
                                 "headstone_counter", "iron_ladle"}) {
            cards.emplace_back().Id = UniqueResourceId::FromName(name).Id;
            cards.back().Count = 7;
        }
    }
    using namespace CcgRpc;
    std::set<HistoryType> unseen = {ACTION_DEBUFF,
                                    ACTION_COPY_ITEMS,
                                    ACTION_PLAY_CUSTOM_FX,
                                    ACTION_POSSIBLE_CUSTOM_FX,
                                    ACTION_BUFF_SIMULTANEOUS,
                                    CONDITION_TOP_OF_DECK_SUCCESS,
                                    CONDITION_TOP_OF_DECK_FAILURE,
                                    CONDITION_COUNT_OF_SUBTYPE_IN_ZONETYPE_SUCCESS,
                                    CONDITION_COUNT_OF_SUBTYPE_IN_ZONETYPE_FAILURE};
    bool hasLaneActed = false;
    for (int32_t seed = 1; seed <= 40; seed++) {
        ContentMatch played(seed, {PlayerType::Normal}, {PlayerType::AiOpponent},
                            UniqueResourceId::FromName("market_day").Id);
        for (int32_t step = 0; !played.Match.IsGameOver() && step < MostSteps; step++)
            played.Step();
        const HistoryQueue history =
            played.Match.HistoryLog.GetCompleteHistoryQueue(*played.Match.Connections.PlayerServiceClients[0]);
        for (const HistoryItem& item : history.queue()) {
            unseen.erase(item.type());
            hasLaneActed |= item.use_acting_lane() && item.type() == EVENT_TRIGGER;
        }
    }
    EXPECT_EQ(unseen, std::set<HistoryType>());
    EXPECT_TRUE(hasLaneActed);
    ClassWideBase::ResetAll();
}

}  // namespace
