/*
 * Plays whole matches from fixed seeds and then compares two records of each: the cards as the
 * catalog holds them, and the history as a client is told it. The fixture stops the clock and
 * loads the content before a test runs. The tests change that shared content in place first, by
 * wrapping actions or replacing decks, and build their matches afterwards. The static helpers read
 * a finished match and report through gtest's non-fatal checks, so one match can show several
 * failures at once.
 */
#include <gtest/gtest.h>

#include <set>

#include "base/ClassWide.h"
#include "base/Stopwatch.h"
#include "match/protocol/PlayerServiceClient.h"
#include "rules/effects/ActionArguments.h"
#include "tests/support/rules/ContentMatch.h"
#include "tests/support/rules/LogLines.h"

namespace {

// An upper bound on steps, so that a match that never ends fails the check for IsGameOver instead
// of hanging the test run.
constexpr int32_t MostSteps = 5000;

// Acts in place of an action whose targets chance has chosen.
struct WatchedAction : ICardAction {
    explicit WatchedAction(Ptr<ICardAction> action) : Action(std::move(action)) {}
    // Passed through from the wrapped action, so that whoever asks for the effect type gets the
    // same answer with or without the watcher.
    CardFxAction GetFxActionType() const override { return Action->GetFxActionType(); }
    void Execute(const CardActionArguments& arguments) const override {
        // Looks at the targets before the wrapped action runs, since the action itself may kill or
        // move them. A dying card outside the board is let pass.
        for (const ServerCard* target : arguments.ValidTargetList)
            EXPECT_FALSE(target->CurrentGameZoneType == GameZoneType::Board && target->IsDying())
                << target->GetCardName() << " was dying when chance chose it";
        // Runs even when the check above has failed, so the match goes on as it would without the
        // watcher.
        Action->Execute(arguments);
    }

    Ptr<ICardAction> Action;
};

// Wraps the randomly sorted actions of one group. The group is const, but the effects behind its
// pointers are not, so the change lands in the shared content. A second call over the same group
// would wrap the wrapper and report the same target twice.
void WatchChance(const EffectGroup& group) {
    for (const Ptr<Effect>& effect : group.Effects) {
        for (CardEffectAction& entry : effect->CardActions) {
            // Entries without an action stay empty, because a wrapper around nothing would be
            // called and would then follow a null pointer.
            if (entry.Action && entry.SelectorSort.Method == CardListSort::SortMethod::Random)
                entry.Action = Make<WatchedAction>(entry.Action);
        }
    }
}

// A card keeps effect groups in two places, in its triggered effects and in its play abilities,
// and both have to be walked to catch all of its random choices.
void WatchChance(const GameConfiguration& content) {
    for (const Ptr<CardSet>& set : content.CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            for (const Ptr<TriggeredEffect>& effect : card->TriggeredEffects)
                WatchChance(effect->EffectGroup);
            for (const Ptr<PlayCardAbility>& ability : card->ActionPlayInformation)
                WatchChance(ability->EffectGroup);
        }
    }
}

class RandomMatches : public testing::Test {
protected:
    // With the clock standing still, the time that the machine needs for a match cannot run down a
    // turn timer and change the outcome.
    RandomMatches() {
        MonotonicClock::StandStillForTest();
        GameManager::Instance().InitializeForSim();
    }
    // gtest builds a new fixture object for each test, so the constructor and this reset enclose
    // every single test.
    ~RandomMatches() override { ClassWideBase::ResetAll(); }

    // Decks of any cards, for what only happens when they meet.
    static void MixDecks(int32_t seed) {
        // With two copies on each line, a deck comes to 25 * 2 = 50 cards.
        constexpr size_t LineCount = 25;
        // One generator serves all decks in turn, so the decks differ from each other while the
        // same seed over the same content gives the same decks again.
        RandomIntegerGenerator generator(seed);
        const GameConfiguration& content = *GameManager::Instance().Config;
        std::vector<const Card*> cards;
        for (const Ptr<CardSet>& set : content.CardCollection) {
            for (const Ptr<Card>& card : set->Cards) {
                // Avatars are left out because they are the heroes themselves and do not belong
                // among the cards to be drawn.
                if (card->Production && !card->HasSubtype(CardSubtype::Avatar))
                    cards.push_back(card.Get());
            }
        }
        // Overwrites the decks in the shared content, so what stood there before is gone for later
        // matches of the same test.
        for (const Ptr<CustomDeck>& deck : content.CustomDecks) {
            deck->Decks.front().Cards.assign(LineCount, DeckCardInfo());
            for (DeckCardInfo& line : deck->Decks.front().Cards) {
                // The upper bound is the last index: 300 cards give the bounds 0 and 299. At least
                // one card must have been gathered. Cards are not taken out once chosen, so two
                // lines may name the same one and the deck then holds four copies.
                line.Id =
                    cards[static_cast<size_t>(generator.GenerateInRange(0, static_cast<int32_t>(cards.size()) - 1))]
                        ->ResourceId.Id;
                line.Count = 2;
            }
        }
    }
    // Every card is known once and lies where it says.
    static void ExpectEveryCardOnce(const Simulation& match) {
        const ServerCardCatalog& catalog = *match.CardCatalog;
        // Shared by all zones of both players, so that a card is also noticed when it lies once on
        // each side.
        std::set<const ServerCard*> found;
        for (const PlayerState* player : match.Players) {
            // Counts through the enumeration up to CountOf, so a zone added before that mark is
            // covered without a change here.
            for (int32_t name = 0; name < static_cast<int32_t>(GameZoneName::CountOf); name++) {
                for (const ServerCard* card :
                     catalog.GatherCardsInZone(player->NetId, static_cast<GameZoneName>(name))) {
                    // The insertion reports false when the card was already found in an earlier
                    // zone.
                    EXPECT_TRUE(found.insert(card).second) << card->GetCardName() << " lies in two places";
                    EXPECT_EQ(card->CurrentGameZoneName, static_cast<GameZoneName>(name)) << card->GetCardName();
                    EXPECT_EQ(card->OwnerNetId, player->NetId) << card->GetCardName();
                }
            }
        }
        // Completes the check above. If the catalog lists 100 cards and the zones yield 99
        // different ones, one card lies nowhere.
        EXPECT_EQ(found.size(), catalog.GatherCardList().size());
    }
    // The history alone tells a player where everything lies.
    static void ExpectCardsWherePlayersSeeThem(const ContentMatch& played, const ContentMatch::Player& player) {
        for (GameZoneName zone :
             {GameZoneName::CreatureBoard, GameZoneName::SupportBoard, GameZoneName::Hand, GameZoneName::Cemetery}) {
            // Made anew for each zone. Cards of both players go into the same set, so the
            // comparison tells whether a uid is in the right kind of zone, not on whose side.
            std::set<int32_t> seen, real;
            for (const auto& [uid, position] : player.Positions) {
                if (position.game_zone_name() == static_cast<int32_t>(zone))
                    seen.insert(uid);
            }
            // Uses the present uids. A card may get a new uid when it moves, and a player who
            // still held the old one would have it in the first set but not in the second.
            for (const PlayerState* owner : played.Match.Players) {
                for (const ServerCard* card : played.Match.CardCatalog->GatherCardsInZone(owner->NetId, zone))
                    real.insert(card->NetUid.Id);
            }
            EXPECT_EQ(seen, real) << ToString(zone);
        }
    }
    // Nobody who is dying gains health, and no card acts any more after the last blow.
    static void ExpectDeathsToBeFinal(const Simulation& match) {
        // Holds the health last told for each uid. A uid not told before reads as 0.
        std::map<int32_t, int32_t> health;
        std::set<int32_t> dying;
        std::set<int32_t> heroes;
        for (const PlayerState* player : match.Players)
            heroes.insert(match.CardCatalog->FindAvatar(player->NetId)->NetUid.Id);
        bool isDecided = false;
        // The view of the first client is enough here, since deaths and blows to heroes are looked
        // for and not what is hidden from whom.
        const CcgRpc::HistoryQueue history =
            match.HistoryLog.GetCompleteHistoryQueue(*match.Connections.PlayerServiceClients[0]);
        for (const CcgRpc::HistoryItem& item : history.queue()) {
            // Looks the card up by former uid, because the history keeps uids that the card may
            // have given up since. The question mark stands in where no card is found.
            auto name = [&](int32_t uid) {
                const ServerCard* card = match.CardCatalog->FindCardByFormerNetUid(CardNetUid(uid));
                return (card ? card->GetCardName() : "?") + " in " + CcgRpc::HistoryType_Name(item.type());
            };
            // Asked before the cards of the same item are read, so the item that brings the last
            // blow is not itself counted as coming after the end. Triggers without an acting card
            // are let pass.
            if (isDecided && item.type() == CcgRpc::EVENT_TRIGGER && item.actor_card_net_uid() != 0)
                ADD_FAILURE() << name(item.actor_card_net_uid()) << " acts after the end";
            for (const CcgRpc::HistoryCard& card : item.affected_cards_array()) {
                const int32_t uid = card.card_net_uid();
                // Marked before the health is compared, so a rise told in the death item itself is
                // noticed too. A uid is never taken out again.
                if (item.type() == CcgRpc::ACTION_LOG_CARD_DEATH)
                    dying.insert(uid);
                if (!card.use_current_health())
                    continue;
                // A dying creature may sink further, from -2 to -4, but a step from -2 to 1 is
                // reported.
                if (dying.contains(uid) && card.current_health() > health[uid])
                    ADD_FAILURE() << name(uid) << " rises from " << health[uid] << " to " << card.current_health();
                health[uid] = card.current_health();
                // Where several are hit at once, the first may have been answered before the hero fell.
                isDecided |=
                    heroes.contains(uid) && card.current_health() <= 0 && item.affected_cards_array_size() == 1;
            }
        }
    }
    // An effect on a card in the other player's hand would tell which one it is.
    static void ExpectNoLookOnHiddenCards(const Simulation& match, const PlayerServiceClient& client) {
        // Uids that this client has last been told of as lying in a hand without saying which card
        // it is. It follows the history item by item, so each look is judged by what was known at
        // that moment.
        std::set<int32_t> hidden;
        const CcgRpc::HistoryQueue history = match.HistoryLog.GetCompleteHistoryQueue(client);
        for (const CcgRpc::HistoryItem& item : history.queue()) {
            auto expectNoLook = [&](int32_t uid) {
                // An item without a valid asset hash shows no effect and therefore gives nothing
                // away.
                if (item.asset_hash() != CardFxRelationData::InvalidAssetHash_ && hidden.contains(uid))
                    ADD_FAILURE() << match.CardCatalog->FindCardByFormerNetUid(CardNetUid(uid))->GetCardName()
                                  << " is betrayed by " << CcgRpc::HistoryType_Name(item.type());
            };
            // Checked before the item's own cards are read, so the actor is judged by what earlier
            // items told.
            if (item.type() == CcgRpc::EVENT_TRIGGER)
                expectNoLook(item.actor_card_net_uid());
            for (const CcgRpc::HistoryCard& card : item.affected_cards_array()) {
                // Partial updates neither hide nor reveal a card here, so they leave the set as it
                // is.
                if (!card.is_full_state())
                    continue;
                const bool isInHand =
                    card.current_position().game_zone_name() == static_cast<int32_t>(GameZoneName::Hand);
                // A card stops being hidden when it leaves the hand or when its card id is told.
                // Otherwise the insertion decides: the first item that puts uid 40 into the hand
                // passes, while a second one for the same uid finds it already hidden and must not
                // carry an effect.
                if (!isInHand || card.card_id() != 0)
                    hidden.erase(card.card_net_uid());
                else if (!hidden.insert(card.card_net_uid()).second)
                    expectNoLook(card.card_net_uid());
            }
        }
    }
    // What a client counts from the history alone.
    static void ExpectCountsAsTold(const Simulation& match) {
        // Later items overwrite earlier ones, so at the end both maps hold the last values that
        // the client was told.
        std::map<int32_t, int32_t> decks, uses;
        const CcgRpc::HistoryQueue history =
            match.HistoryLog.GetCompleteHistoryQueue(*match.Connections.PlayerServiceClients[0]);
        for (const CcgRpc::HistoryItem& item : history.queue()) {
            for (const CcgRpc::HistoryPlayer& player : item.affected_players_array()) {
                // The count is taken only when the item marks it as valid, since an unset number
                // reads as 0 and would look like an empty deck.
                if (player.valid_deck_count())
                    decks[player.player_uid()] = player.deck_card_count();
            }
            for (const CcgRpc::HistoryCard& card : item.affected_cards_array()) {
                if (card.is_full_state())
                    uses[card.card_net_uid()] = card.total_ability_uses();
                // Both halves have to arrive in the hand of the player who split the card.
                if (item.type() == CcgRpc::ACTION_SPLIT_DOUBLE_CARD) {
                    EXPECT_EQ(card.current_position().game_zone_name(), static_cast<int32_t>(GameZoneName::Hand));
                    EXPECT_EQ(card.current_position().owning_player_uid(), item.acting_player_instance_id());
                }
            }
        }
        for (const PlayerState* player : match.Players) {
            // A player whose deck was never told reads as 0 here, which passes only if the deck is
            // really empty. The same holds for the uses below.
            EXPECT_EQ(decks[player->NetId.Id], match.CardCatalog->FindCardCountInDeck(player->NetId));
            for (const ServerCard* card :
                 match.CardCatalog->GatherCardsInZone(player->NetId, GameZoneName::SupportBoard))
                EXPECT_EQ(uses[card->NetUid.Id], card->TotalAbilityUse) << card->GetCardName();
        }
    }
};

// A seed that fails here fails again.
TEST_F(RandomMatches, EndWithoutAnErrorAndLoseNoCard) {
    // Comes before the first match and is done once, as the wrapped actions stay in the content
    // for all matches that follow.
    WatchChance(*GameManager::Instance().Config);
    int32_t seed = 0;
    // Captures the seed by reference, so a message names the match that is running when the entry
    // is logged.
    const int listener = Log::AddListener([&](const LogEntry& entry) {
        // The phrase is looked for at any level, because such an entry need not be logged as an
        // error.
        if (entry.Level >= LogLevel::Error || entry.Text.find("does not offer") != std::string::npos)
            ADD_FAILURE() << "Match " << seed << ": " << entry.Text;
    });
    // Seeds run from 1 to 120. The loop stops after the first match with a failure, which keeps
    // the output to one seed that can be played again.
    while (++seed <= 120 && !HasFailure()) {
        SCOPED_TRACE("Match " + std::to_string(seed));
        // The factor is chosen for decks that have shown each of the faults that are watched for.
        if (seed > 60)
            MixDecks(25 * seed);
        // Built after the decks are mixed, so that it can draw on them. Seeds up to 60 play the
        // decks of the content, and match 61 is the first with mixed ones, from generator seed 25
        // * 61 = 1525. Even seeds play against the computer.
        ContentMatch played(seed, {PlayerType::Normal}, {seed % 2 == 0 ? PlayerType::AiOpponent : PlayerType::Normal});
        // Set before the first step, so that the players follow the cards from the beginning of
        // the match.
        played.NotesPositions = true;
        for (int32_t step = 0; !played.Match.IsGameOver() && step < MostSteps; step++)
            played.Step();
        EXPECT_TRUE(played.Match.IsGameOver());
        ExpectEveryCardOnce(played.Match);
        ExpectCountsAsTold(played.Match);
        ExpectDeathsToBeFinal(played.Match);
        for (const auto& client : played.Match.Connections.PlayerServiceClients)
            ExpectNoLookOnHiddenCards(played.Match, *client);
        for (const ContentMatch::Player& player : played.Players)
            ExpectCardsWherePlayersSeeThem(played, player);
    }
    // The listener refers to local variables of this test and must be gone before they are.
    Log::RemoveListener(listener);
}

// Plays seed 7 twice with the same kinds of players and compares the serialized histories, so any
// choice that depends on something besides the seed shows up as a difference.
TEST_F(RandomMatches, RepeatByteForByte) {
    auto play = [](PlayerType type) {
        ContentMatch played(7, {type}, {PlayerType::Normal});
        while (!played.Match.IsGameOver())
            played.Step();
        return played.Match.HistoryLog.GetCompleteHistoryQueue(*played.Match.Connections.PlayerServiceClients[0])
            .SerializeAsString();
    };
    // Compared inside EXPECT_TRUE, as EXPECT_EQ would print both byte strings in full on a
    // failure.
    for (PlayerType type : {PlayerType::Normal, PlayerType::AiOpponent})
        EXPECT_TRUE(play(type) == play(type));
}

TEST_F(RandomMatches, OfEveryScenarioBeginWithAllRunesAndEnd) {
    for (const Ptr<Scenario>& scenario : GameManager::Instance().Config->Scenarios) {
        SCOPED_TRACE(scenario->ResourceId.UniqueName);
        ContentMatch played(1, {PlayerType::Normal}, {PlayerType::AiOpponent}, scenario->ResourceId.Id);
        // One step is enough to deal the hands, and the checks below need the heroes before they
        // have lost health or runes.
        played.Step();
        // The comparison of runes and health is strict: a hero with 5 runes needs at least 26
        // health, so that some is left below the last rune.
        for (const PlayerState* player : played.Match.Players) {
            EXPECT_EQ(player->QueryAttribute(AttributeType::NumRunesLost).Value, 0);
            // Each rune stands for 5 health.
            EXPECT_LT(player->QueryAttribute(AttributeType::NumRunes).Value * 5,
                      played.Match.CardCatalog->FindAvatar(player->NetId)->CurrentHealth);
            EXPECT_GT(played.Match.CardCatalog->FindCardCount(GameZoneName::Hand, player->NetId), 0);
        }
        // After a full step, each event that was opened in the history must have been closed
        // again.
        EXPECT_EQ(played.Match.HistoryLog.OpenEventCount(), 0);
        for (int32_t step = 0; !played.Match.IsGameOver() && step < MostSteps; step++)
            played.Step();
        EXPECT_TRUE(played.Match.IsGameOver());
    }
}

// Gives all decks the same few cards, so that rare kinds of history items come up often, and
// crosses off each kind as it appears.
TEST_F(RandomMatches, ShowWhatOnlyFewCardsDo) {
    for (const Ptr<CustomDeck>& deck : GameManager::Instance().Config->CustomDecks) {
        std::vector<DeckCardInfo>& cards = deck->Decks.front().Cards;
        // Seven names with seven copies each make a deck of 49 cards.
        cards.clear();
        for (const char* name : {"festival_banger", "tea_leaf_reader", "lantern_dance", "copycat_tailor", "wet_blanket",
                                 "headstone_counter", "iron_ladle"}) {
            cards.emplace_back().Id = UniqueResourceId::FromName(name).Id;
            cards.back().Count = 7;
        }
    }
    using namespace CcgRpc;
    // Shrinks over all 40 matches together, because a single match need not show every kind.
    std::set<HistoryType> unseen = {ACTION_DEBUFF,
                                    ACTION_COPY_ITEMS,
                                    ACTION_PLAY_CUSTOM_FX,
                                    ACTION_POSSIBLE_CUSTOM_FX,
                                    ACTION_BUFF_SIMULTANEOUS,
                                    CONDITION_TOP_OF_DECK_SUCCESS,
                                    CONDITION_TOP_OF_DECK_FAILURE,
                                    CONDITION_COUNT_OF_SUBTYPE_IN_ZONETYPE_SUCCESS,
                                    CONDITION_COUNT_OF_SUBTYPE_IN_ZONETYPE_FAILURE};
    // In this scenario lanes have effects of their own.
    const int32_t scenario = UniqueResourceId::FromName("market_day").Id;
    bool hasLaneActed = false;
    for (int32_t seed = 1; seed <= 40; seed++) {
        ContentMatch played(seed, {PlayerType::Normal}, {PlayerType::AiOpponent}, scenario);
        for (int32_t step = 0; !played.Match.IsGameOver() && step < MostSteps; step++)
            played.Step();
        const HistoryQueue history =
            played.Match.HistoryLog.GetCompleteHistoryQueue(*played.Match.Connections.PlayerServiceClients[0]);
        for (const HistoryItem& item : history.queue()) {
            unseen.erase(item.type());
            // Once true it stays true, so one trigger from a lane in any of the matches is enough.
            hasLaneActed |= item.use_acting_lane() && item.type() == EVENT_TRIGGER;
        }
    }
    // Compared with an empty set and not merely tested for emptiness, so a failure prints the
    // kinds that never came.
    EXPECT_EQ(unseen, std::set<HistoryType>());
    EXPECT_TRUE(hasLaneActed);
}

}  // namespace
