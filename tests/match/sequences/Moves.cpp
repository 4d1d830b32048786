/*
 * Moves cards between the zones of a running match and checks what the board then shows. Most
 * tests go round the host: Tell builds a history by hand and gives it to the board, so the host
 * still believes the cards are where they were. That is why these tests look for stray cards with
 * StrayCards, which takes the board alone, or read lanes, piles and animations directly. Tests
 * that send a Decision or pass the turn let the match itself move the cards. Waiting comes before
 * checking throughout, since the board shows a history over time.
 */
#include <gtest/gtest.h>

#include "engine/sound/SoundGroup.h"
#include "match/board/effects/VisualDirector.h"
#include "match/board/zones/CardHandController.h"
#include "tests/support/app/BoardDifferences.h"
#include "tests/support/app/TestTable.h"

namespace {

using Side = PlayerControllerType;
using Lines = std::vector<std::string>;
using enum GameZoneName;

// One row of a Tell. With Definition left at 0 the row moves a card that exists; any other value
// makes it a new card with its full state.
struct Move {
    int32_t Card;
    GameZoneName To;
    int32_t Place = 0;
    // Of a new card.
    int32_t Definition = 0;
};

// Only the board hears of it.
void Tell(TestTable& table, Side owner, std::initializer_list<Move> moves, int32_t assetHash = -1,
          CcgRpc::HistoryType type = CcgRpc::ACTION_MOVE_CARDS) {
    // All moves travel in a single item between an opening EVENT_REPOSITION and a closing
    // EVENT_FOOTER, so the board gets them as one action and not as several in a row.
    CcgRpc::HistoryQueue history;
    history.add_queue()->set_type(CcgRpc::EVENT_REPOSITION);
    history.mutable_queue(0)->set_asset_hash(-1);
    CcgRpc::HistoryItem& item = *history.add_queue();
    // The first move alone decides this, and a definition there overrides the type that was passed
    // in. New and existing cards therefore do not mix in one call, and the list must not be empty.
    item.set_type(moves.begin()->Definition != 0 ? CcgRpc::ACTION_CREATE_TOKEN : type);
    item.set_asset_hash(assetHash);
    for (const Move& move : moves) {
        CcgRpc::HistoryCard& card = *item.add_affected_cards_array();
        card.set_card_net_uid(move.Card);
        card.set_card_id(move.Definition);
        card.set_is_full_state(move.Definition != 0);
        // One owner serves for all the moves. Naming the other side here is how a card changes
        // hands, as from one discard pile to the other.
        card.mutable_current_position()->set_owning_player_uid(table.UidOf(owner));
        card.mutable_current_position()->set_game_zone_name(static_cast<int32_t>(move.To));
        card.mutable_current_position()->set_position_index(move.Place);
    }
    history.add_queue()->set_type(CcgRpc::EVENT_FOOTER);
    table.Tell(history);
}

// The uids come in the order of the lane, so comparing two results also compares places.
std::vector<int32_t> LeftLane() {
    std::vector<int32_t> uids;
    for (const auto& card : TestTable::Cards(CreatureBoard))
        uids.push_back(card->NetUid().Id);
    return uids;
}

// Lets the board finish and then a further second pass before it looks. Anything that has to be
// seen halfway must be checked before this call.
Lines StrayCards(TestTable& table) {
    table.UntilShown();
    table.Run(1);
    return BoardDifferences::StrayCards(TestTable::Board());
}

class Moves : public testing::Test {
protected:
    // If the match does not begin, the turn is not played, and the failed assertion keeps the test
    // body from running.
    void SetUp() override {
        ASSERT_TRUE(table.Begin({.Deck = "kettle_ram", .OpponentDeck = "parade_dragon"}) && table.PlayToTurn(1));
    }
    std::vector<int32_t> FillLane() {
        for (int i = 0; i < 3; i++)
            table.Put("kettle_ram");
        return LeftLane();
    }

    TestTable table;
};

}  // namespace

TEST_F(Moves, CardsSwapPlacesWithinALane) {
    const std::vector<int32_t> lane = FillLane();
    // Each card names the place that the other still holds. Uids a, b, c must come out as b, a, c,
    // with the third untouched although the history does not mention it.
    Tell(table, Side::Player, {{lane[0], CreatureBoard, 1}, {lane[1], CreatureBoard, 0}});
    EXPECT_EQ(StrayCards(table), Lines());
    EXPECT_EQ(LeftLane(), (std::vector{lane[1], lane[0], lane[2]}));
}

TEST_F(Moves, HandMakesRoomForADrawBeforeItComes) {
    table.SetAttribute(Side::Player, AttributeType::Mana, 12);
    const auto hand = TestTable::Board().FindLane<CardHandController>(Hand, Side::Player);
    // The last card of the hand serves as the mark: it is neither played nor drawn here, so its
    // place tells how many cards the hand makes room for.
    const int32_t other = TestTable::Cards(Hand).back()->NetUid().Id;
    auto play = [&](const Ref<Card3D>& card) {
        const int32_t uid = card->NetUid().Id;
        CcgRpc::Decision decision;
        decision.set_type(CcgRpc::PLAY);
        decision.set_actor_card_net_uid(uid);
        table.Decide(decision);
        // Returns as soon as the card has left the hand, not when the play is over. The place
        // measured next thus belongs to the moment before the draw arrives.
        return table.Until([&] { return !hand->ContainsCard(uid); });
    };

    ASSERT_TRUE(play(table.Give("lamp_cartographer")));
    const int held = hand->GetCardCount();
    // The hand holds one card fewer than it soon will, yet this place must already be the final
    // one.
    const Vector3 place = hand->FindCardPosition(other);
    ASSERT_TRUE(table.UntilAsked());
    EXPECT_EQ(hand->GetCardCount(), held + 1);
    EXPECT_EQ(hand->FindCardPosition(other), place);

    // The room for a card that never came.
    const Ref<Card3D> ram = table.Give("kettle_ram");
    // Announces a card that is not sent. With the ram given and played the hand is back at held +
    // 1 cards, so the mark must stand where it stood; a leftover gap would shift it.
    hand->AwaitCards(1);
    ASSERT_TRUE(play(ram));
    EXPECT_EQ(hand->FindCardPosition(other), place);
}

TEST_F(Moves, CardsLeaveForTheDeckOneByOneOrWithoutAnEffect) {
    // The board asks for both effects, but only the first exists.
    constexpr int32_t WithEffect = 0x477F536A, WithoutEffect = static_cast<int32_t>(0xF78B446B);
    const std::vector<int32_t> lane = FillLane();

    Tell(table, Side::Player, {{lane[0], GameZoneName::Deck}, {lane[1], GameZoneName::Deck}}, WithEffect);
    // Stops at the first step in which a card is missing. Had both left together, the lane would
    // hold one card here and not two.
    ASSERT_TRUE(table.Until([] { return LeftLane().size() < 3; }));
    EXPECT_EQ(LeftLane().size(), 2u);
    Tell(table, Side::Player, {{lane[2], GameZoneName::Deck}}, WithoutEffect);
    EXPECT_EQ(StrayCards(table), Lines());
    // Counts places and not cards, so a gap kept for a card that has gone would be found as well.
    EXPECT_EQ(TestTable::Board().FindLane(CreatureBoard, Side::Player)->GetPositionCount(), 0);
}

TEST_F(Moves, CardsThatTheOpponentGivesBackFlyToTheirDeckTogether) {
    constexpr int32_t ReturnToDeck = 0x477F536A;
    const std::vector<Ref<Card3D>> cards = TestTable::Cards(Hand, Side::Opponent);
    const int32_t first = cards.at(0)->NetUid().Id, second = cards.at(1)->NetUid().Id;
    Tell(table, Side::Opponent, {{first, GameZoneName::Deck}, {second, GameZoneName::Deck}}, ReturnToDeck,
         CcgRpc::ACTION_DISCARD_FOR_MULLIGAN);
    // The second card is looked at in the same step in which the first is found moving. If they
    // left one after the other, it would still be at rest.
    ASSERT_TRUE(table.Until([&] { return cards[0]->Animating(); }));
    EXPECT_TRUE(cards[1]->Animating());
    EXPECT_EQ(StrayCards(table), Lines());
    EXPECT_EQ(TestTable::Cards(Hand, Side::Opponent).size(), cards.size() - 2);
}

TEST_F(Moves, ACardKnowsItsLinksToOneThatIsOutOfSight) {
    const int32_t card = FillLane().front();
    // The card is told to stay where it is, and the item names no partner. The links must
    // therefore be counted from the type of the action alone: one, two, and one again after a
    // removal.
    auto linksAfter = [&](CcgRpc::HistoryType type) {
        Tell(table, Side::Player, {{card, CreatureBoard}}, -1, type);
        table.UntilShown();
        return TestTable::Board().FindCardByNetUid(card)->ClientCard->Links.size();
    };
    EXPECT_EQ(linksAfter(CcgRpc::ACTION_LINK), 1u);
    EXPECT_EQ(linksAfter(CcgRpc::ACTION_LINK), 2u);
    EXPECT_EQ(linksAfter(CcgRpc::ACTION_REMOVE_LINK), 1u);
}

TEST_F(Moves, DiscardPileLightsUpOnceForACardThatIsConsumed) {
    BoardPiles& piles = TestTable::Board().Piles;
    const int32_t card = TestTable::Cards(Hand).front()->NetUid().Id;
    Tell(table, Side::Player, {{card, Cemetery}});
    ASSERT_TRUE(table.Until([&] { return !piles.PlayerGraveyard.empty(); }));
    // The arrival of the card changes the pile too. The listener is added after it has settled, so
    // that the count starts with the consuming.
    table.Run(1);
    // Shared with the listener, which stays on the board after this function has returned; a plain
    // local would be gone by then.
    const auto lights = std::make_shared<int>(0);
    piles.OnGraveyardChanged.Add(&TestTable::Board(), [lights](Side) { ++*lights; });
    Tell(table, Side::Player, {{card, RemoveFromGame}}, -1, CcgRpc::ACTION_CONSUME);
    EXPECT_EQ(StrayCards(table), Lines());
    EXPECT_TRUE(piles.PlayerGraveyard.empty());
    EXPECT_EQ(*lights, 1);
}

TEST_F(Moves, DiscardPileLosesACardBeforeTheOtherOneGetsIt) {
    BoardPiles& piles = TestTable::Board().Piles;
    const int32_t card = TestTable::Cards(Hand).front()->NetUid().Id;
    Tell(table, Side::Player, {{card, Cemetery}});
    ASSERT_TRUE(table.Until([&] { return !piles.PlayerGraveyard.empty(); }));
    table.UntilShown();
    const auto shown = std::make_shared<std::vector<std::pair<Side, size_t>>>();
    piles.OnGraveyardChanged.Add(
        &TestTable::Board(), [&piles, shown](Side side) { shown->emplace_back(side, piles.OpponentGraveyard.size()); });
    // The same card, now with the opponent as its owner, goes from one pile straight to the other.
    Tell(table, Side::Opponent, {{card, Cemetery}});
    EXPECT_EQ(StrayCards(table), Lines());
    // Each entry pairs the side that changed with the size of the opponent's pile at that moment.
    // The 0 in the first one shows that the card had left the player's pile before it reached the
    // other.
    EXPECT_EQ(*shown, (std::vector<std::pair<Side, size_t>>{{Side::Player, 0}, {Side::Opponent, 1}}));
}

TEST_F(Moves, BetrayedActionLeavesItsOwnersDiscardPile) {
    const int32_t card = table.Give("bitter_bargain", Side::Opponent)->NetUid().Id;
    Tell(table, Side::Opponent, {{card, Cemetery}});
    EXPECT_EQ(StrayCards(table), Lines());
    EXPECT_EQ(TestTable::Board().Piles.OpponentGraveyard.size(), 1u);

    // The card is in the pile already, so this move has to take it out there as well as add it to
    // the new zone.
    Tell(table, Side::Opponent, {{card, Betray}});
    table.UntilShown();
    EXPECT_TRUE(TestTable::Board().Piles.OpponentGraveyard.empty());
    EXPECT_EQ(TestTable::Cards(Betray, Side::Opponent).size(), 1u);
}

TEST_F(Moves, ANewCardForThePileSpeaksAlsoWithoutAnEffect) {
    const Ptr<Card> ram = TestTable::Cards(Hand).at(0)->ClientCard->BaseCard;
    // No asset hash is passed, so it stays at -1 and the voice line cannot come from an effect.
    Tell(table, Side::Player, {{.Card = 901, .To = Cemetery, .Definition = ram->ResourceId.Id}});
    EXPECT_TRUE(table.Until([&] {
        const auto line = SoundGroup::Find(ram->PlayCardVO);
        return line && line->IsPlaying();
    }));
}

TEST_F(Moves, ANewCardLiesOnItsPileUntilItsEffectHasFaded) {
    constexpr int32_t Summon = 1150777753, Uid = 901;
    const int32_t ram = TestTable::Cards(Hand).at(0)->ClientCard->CardId;
    Tell(table, Side::Player, {{.Card = Uid, .To = GameZoneName::Deck, .Definition = ram}}, Summon);
    // Searches the whole scene and not a zone, because the question is whether the card can be
    // seen at all.
    auto isSeen = [] {
        return std::ranges::any_of(SceneObject::FindAll<Card3D>(),
                                   [](const Ref<Card3D>& card) { return card->NetUid().Id == Uid; });
    };
    ASSERT_TRUE(table.Until(isSeen));
    const Ref<VisualDirector> effect = SceneObject::FindAll<VisualDirector>().back();
    ASSERT_TRUE(table.Until([&] { return effect->IsTimelineComplete(); }));
    // One more step gives the board the chance to clear up too early. Timeline complete and effect
    // gone are two moments, and the card has to last until the second.
    table.Step();
    EXPECT_TRUE(effect && isSeen());
    // The reference turns false once the effect is destroyed, and the card must be gone in that
    // same step.
    ASSERT_TRUE(table.Until([&] { return !effect; }));
    EXPECT_FALSE(isSeen());
}

TEST_F(Moves, WhatADeadCreatureLeavesComesFromWhereItDied) {
    table.Put("clock_giant");
    ASSERT_TRUE(table.PlayToTurn(2));
    const Ref<Card3D> mother = table.Put("mound_mother", Side::Opponent);
    // Read before the attack, since the mother is not there to ask afterwards.
    const Vector3 place = mother->Transform().Position();
    CcgRpc::Decision attack;
    attack.set_type(CcgRpc::ATTACK);
    attack.set_actor_card_net_uid(LeftLane().at(0));
    attack.set_target_card_net_uid(mother->NetUid().Id);
    table.Decide(attack);
    Ref<Card3D> beetle;
    ASSERT_TRUE(table.Until([&] {
        for (const Ref<Card3D>& card : TestTable::Cards(CreatureBoard, Side::Opponent)) {
            // The beetle may be in the lane before it is visible. Waiting until it is active makes
            // the measured place the one where the player first sees it.
            if (card->ClientCard->BaseCard->ResourceId.UniqueName == "barrow_beetle" && card->Object().IsActive())
                beetle = card;
        }
        return static_cast<bool>(beetle);
    }));
    EXPECT_LT((beetle->Transform().Position() - place).Length(), 1);
}

TEST_F(Moves, OpponentsProphecyShowsItsBack) {
    table.Put("clock_giant");
    ASSERT_TRUE(table.PlayToTurn(2));
    table.PutOnDeck("night_watchman", Side::Opponent);
    CcgRpc::Decision attack;
    attack.set_type(CcgRpc::ATTACK);
    attack.set_actor_card_net_uid(LeftLane().at(0));
    attack.set_target_card_net_uid(TestTable::Cards(AvatarBoard, Side::Opponent).at(0)->NetUid().Id);
    table.Decide(attack);
    table.TakeStrip("Rune", 1.5);
    ASSERT_TRUE(table.Until([] { return !TestTable::Cards(Prophecy, Side::Opponent).empty(); }));
    // Being flipped means that the back is up, so the player learns that there is a prophecy but
    // not which.
    EXPECT_TRUE(TestTable::Cards(Prophecy, Side::Opponent)[0]->IsFlipped());
    table.TakeStrip("OpponentsProphecy", 4);
    ASSERT_TRUE(table.UntilAsked());
    EXPECT_EQ(table.Differences(), Lines());
}

TEST_F(Moves, ThePlayersProphecyWaitsForThem) {
    table.Put("clock_giant", Side::Opponent, 1);
    table.PutOnDeck("night_watchman");
    table.Pass();
    // No attack is ordered here: after the pass the opponent's giant has to strike by itself,
    // hence the longer limit.
    ASSERT_TRUE(table.Until([] { return !TestTable::Cards(Prophecy).empty(); }, 60));
    table.TakeStrip("Prophecy", 2);
    ASSERT_TRUE(table.UntilAsked());
    table.Look("ProphecyWaits");
    // Being asked while the card is still in its zone is the point; had it been settled without
    // the player, the zone would be empty.
    EXPECT_EQ(TestTable::Cards(Prophecy).size(), 1u);
    EXPECT_EQ(table.Differences(), Lines());
}

TEST(DoubleCards, TheOpeningHandSplitsInTheFirstTurn) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "salt_and_pepper", .OpponentDeck = "salt_and_pepper"}) && table.PlayToTurn(1));
    const auto hand = TestTable::Cards(Hand);
    // From the three that were dealt and the one that was drawn.
    EXPECT_EQ(hand.size(), 8u);
    // A card that still has references to its halves has not been split, so the count of eight
    // alone would not be enough: four cards make eight halves.
    for (const auto& card : hand)
        EXPECT_TRUE(card->ClientCard->BaseCard->DoubleCardReferences.empty()) << card->ClientCard->BaseCard->Name;
    EXPECT_EQ(table.Differences(), Lines());
}
