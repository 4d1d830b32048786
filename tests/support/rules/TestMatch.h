#pragma once

#include <functional>

#include "match/protocol/PlayerServiceClient.h"
#include "rules/effects/ActionArguments.h"
#include "rules/history/HistoryLog.h"
#include "rules/quests/ActiveQuest.h"
#include "rules/state/CustomDisplayCard.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/TriggerGameState.h"
#include "rules/triggers/TriggerQueues.h"
#include "tests/support/rules/TestCards.h"

// "Wolf 3/2, Bear 4/5 | Rat 1/1": the creatures of both lanes with their attack and health. "-" is an empty lane.
std::string DescribeBoard(const ServerCardCatalog& cards, const PlayerState& owner);
// The enchantment as the card bears it, once and without a source.
Ptr<EnchantmentInstance> OneStack(Ptr<const Enchantment> enchantment, const ServerCard& bearer);

// Two players and their cards, without a host: a test puts cards where it wants them, lets the rules act on them, and
// reads what came of it as text.
//
//     TestMatch match;
//     ServerCard& wolf = match.Put("Wolf");
//     match.Put("Bear", match.Opponent);
//     ...
//     EXPECT_EQ(match.Board(), "Wolf 3/2 | -");
//     EXPECT_EQ(match.Board(match.Opponent), "Bear 4/5 | -");
//
// It is the first player's turn. Both have a hero, 12 magica, and room for 10 cards in their hands. An event of the
// history is open.
class TestMatch {
public:
    TestMatch() : TestMatch(MakeTestConfiguration(), "Hero", "Rival") {}
    // With other cards than those of the tests.
    TestMatch(Ptr<GameConfiguration> configuration, std::string_view myAvatar, std::string_view opponentsAvatar);
    ~TestMatch();
    TestMatch(const TestMatch&) = delete;

    // The match as the rules pass it on.
    TriggerGameState State();

    // A new card, at the bottom of the lane. Without a zone, it goes on the board.
    ServerCard& Put(std::string_view name, GameZoneName zone = GameZoneName::None, int32_t lane = 0);
    ServerCard& Put(std::string_view name, const PlayerState& owner, GameZoneName zone = GameZoneName::None,
                    int32_t lane = 0);
    // A card that only one test knows.
    Card& Define(const TestCard& card) { return AddTestCard(*Configuration, card); }
    int32_t IdOf(std::string_view name) const;
    // Runs `action` on that event, for cards made of `card` from now on.
    static void When(Card& card, EffectTriggerType type, std::function<void()> action);

    // Without a source, for good.
    void Enchant(ServerCard& card, std::vector<EnchantmentAttributeModification> modifications);
    // Runs a card action as content writes it, with ' in place of ". The first target is the one that the player chose.
    //     match.Run(&wolf, {&bear}, "Damage", "'HealthLoss': {'ConstantValue': 3}");
    void Run(ServerCard* self, const CardList& targets, const std::string& action, const std::string& fields = "");
    // For actions that ask for more, such as what set the effect off.
    CardActionArguments Arguments(ServerCard* self, const CardList& targets);
    static void Run(const CardActionArguments& arguments, const std::string& action, const std::string& fields = "");
    // A player action.
    void RunForPlayers(ServerCard* self, const std::vector<PlayerState*>& targets, const std::string& action,
                       const std::string& fields = "");
    // A quest of the first player. `QuestProgress` tells how far the latest has come.
    QuestGoal& BeginQuest(QuestGoalType type);
    int32_t QuestProgress() const { return Quests.back().GetValueAddedDuringMatch(); }
    // To the bottom of its owner's zone of that type. True when it lies there.
    bool Move(ServerCard& card, GameZoneType type, int32_t lane = 0);

    // See `DescribeBoard`.
    std::string Board() { return Board(Me); }
    std::string Board(const PlayerState& owner);
    // "Wolf, Spark"
    std::string Names(GameZoneName zone) { return Names(Me, zone); }
    std::string Names(const PlayerState& owner, GameZoneName zone);
    // What was written since the last call of either; as text, "BUFF:Wolf TRIGGER( HEAL:Hero )".
    std::string History();
    CcgRpc::HistoryQueue NewItems();
    ServerCard& Hero(const PlayerState& owner) { return *Cards.FindAvatar(owner.NetId); }

    Ptr<GameConfiguration> Configuration;
    RandomIntegerGenerator Generator{1};
    ServerCardCatalog Cards;
    PlayerState Me, Opponent;
    HistoryLog Log;
    ::TriggerQueues Queues;
    std::vector<CustomDisplayCard> Offers;
    std::vector<ActiveQuest> Quests;

private:
    void Seat(PlayerState& player, int32_t id, std::string_view avatar);

    PlayerState* _players[2] = {&Me, &Opponent};
    // Hears of everything that anybody hears of.
    PlayerServiceClient _observer{{.PlayerUid = 1, .IsObserver = true, .IsDualObserver = true}};
    int32_t _itemsRead = 0;
};
