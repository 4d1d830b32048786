/*
 * Checks what happens when ServerCardCatalog creates cards, moves them, swaps them or sends them
 * to die. A test sets up a small match, calls the catalog directly and reads the result as text: a
 * board shows its two lanes on either side of a bar, with attack and health behind each creature
 * and a dash for an empty lane. Besides the place of a card the tests follow what hangs on it,
 * such as its uid, journal, items and links. Triggers can run in the middle of a move, so several
 * tests let an effect interfere.
 */
#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "rules/state/ServerCardCatalog.h"
#include "tests/support/rules/TestMatch.h"

using enum GameZoneOperationResult;
using enum GameZoneName;

TEST(CardMoves, DeadCreatureLeavesACopyAndGoesWithTheFlush) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    // The enchantment and the journal entry are there to show that the copy takes them along: 3
    // attack and 1 from the scar make 4.
    auto scar =
        EnchantmentUtilities::CreateEnchantment({EnchantmentAttributeModificationType::Add, AttributeType::Attack, 1});
    wolf.PermanentEnchantments.push_back(OneStack(scar, wolf));
    wolf.AddToJournal(CardJournal::Attacked);

    // The creature itself goes to the Deathrattle zone, and the returned copy lies in the
    // Cemetery. The copy points back to the original through PreviousInstanceId.
    ServerCard* copy = match.Cards.MoveToDeathrattle(match.State(), &wolf);
    EXPECT_EQ(match.Board(), "- | -");
    EXPECT_EQ(match.Names(Deathrattle), "Wolf");
    EXPECT_EQ(match.Names(Cemetery), "Wolf");
    EXPECT_EQ(match.History(), "ADD_TO_DISCARD:Wolf");
    EXPECT_EQ(copy->PreviousInstanceId, wolf.InstanceId);
    EXPECT_EQ(copy->QueryAttribute(AttributeType::Attack).Value, 4);
    EXPECT_EQ(copy->QueryGameJournalCount(CardJournal::Attacked), 1);
    // The wolf has already left the board, so a second death gives no further copy.
    EXPECT_EQ(match.Cards.MoveToDeathrattle(match.State(), &wolf), nullptr) << "it died once";

    // Sends the original on to Purgatory and leaves the copy in the Cemetery alone.
    match.Cards.FlushDeathrattleZone(match.State());
    EXPECT_EQ(match.Names(Deathrattle), "");
    EXPECT_EQ(match.Names(Cemetery), "Wolf");
    EXPECT_EQ(match.Cards.FindZoneTypeThatContainsCardInstance(wolf), GameZoneType::Purgatory);
}

TEST(CardMoves, FlushTakesOutWhatIsNoCard) {
    TestMatch match;
    GameZone* zone = match.Cards.FindGameZone(match.Me.NetId, Deathrattle);
    // No card of the match has this id. The flush must clear it out all the same, or the zone
    // would never become empty.
    zone->InsertCard(CardInstanceId(999), {0, 0});
    match.Cards.FlushDeathrattleZone(match.State());
    EXPECT_EQ(zone->FindCardCount(), 0);
}

// Waits for all that a card may hear of a move.
static constexpr TestCard Witness = {"Witness", "Support", 0, 0, 0, "", R"({"TriggeredEffects": [
    {"TriggerType": "BeforeCardLeavesBoard", "SortOrder": "NonTriggered"},
    {"TriggerType": "WhenCardLeavesBoard", "SortOrder": "NonTriggered"},
    {"TriggerType": "WhenCardLeavesCemetery", "SortOrder": "NonTriggered"},
    {"TriggerType": "WhenCardChangesOwnership", "SortOrder": "NonTriggered"},
    {"TriggerType": "WhenCardIsDrawn", "SortOrder": "NonTriggered"},
    {"TriggerType": "WhenCardChangesLane", "SortOrder": "NonTriggered"},
    {"TriggerType": "WhenCardMoveComplete", "SortOrder": "NonTriggered"},
    {"TriggerType": "WhenCardLeavesDeathrattleForDiscard", "SortOrder": "NonTriggered"}]})"};

// Takes the waiting triggers out of the queue, so each call tells what has come since the one
// before. A space follows every name, the last one included, and the expected strings have it too.
static std::string Heard(TestMatch& match) {
    std::string types;
    for (const TriggerContext& context : std::exchange(match.Queues.Pending, {}))
        types += ToString(context.TriggerEvent.Type) + " ";
    return types;
}

TEST(CardMoves, OtherCardsHearOfThem) {
    TestMatch match;
    match.Define(Witness);
    // The witness has to be in play before the wolf moves.
    match.Put("Witness");
    ServerCard& wolf = match.Put("Wolf", Deck);
    EXPECT_EQ(Heard(match), "") << "new cards come without a word";
    match.Move(wolf, GameZoneType::Hand);
    EXPECT_EQ(Heard(match), "WhenCardIsDrawn WhenCardMoveComplete ");
    // Coming from the hand onto the board is told by the completed move alone.
    match.Move(wolf, GameZoneType::Board);
    EXPECT_EQ(Heard(match), "WhenCardMoveComplete ");
    match.Move(wolf, GameZoneType::Board, 1);
    EXPECT_EQ(Heard(match), "WhenCardChangesLane WhenCardMoveComplete ");
    // Stays on the board but changes sides, which is heard as a change of owner and not as leaving
    // the board.
    match.Cards.MoveCard(match.State(), wolf, {match.Opponent.NetId, GameZoneType::Board});
    EXPECT_EQ(Heard(match), "WhenCardChangesOwnership WhenCardMoveComplete ");
    ServerCard* copy = match.Cards.MoveToDeathrattle(match.State(), &wolf);
    EXPECT_EQ(Heard(match), "BeforeCardLeavesBoard WhenCardLeavesBoard WhenCardMoveComplete ");
    match.Cards.FlushDeathrattleZone(match.State());
    EXPECT_EQ(Heard(match), "WhenCardLeavesDeathrattleForDiscard ");
    // The copy lies in the Cemetery, so its return is heard as leaving that zone.
    match.Move(*copy, GameZoneType::Board);
    EXPECT_EQ(Heard(match), "WhenCardLeavesCemetery WhenCardMoveComplete ");
}

TEST(CardMoves, NothingChangesWithoutRoom) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear", Hand);
    // Four creatures fill a lane. The bear is refused there and stays in the hand, yet the second
    // lane still takes it.
    for (int i = 0; i < 4; i++)
        match.Put("Rat");
    EXPECT_FALSE(match.Move(bear, GameZoneType::Board));
    EXPECT_EQ(match.Names(Hand), "Bear");
    EXPECT_TRUE(match.Move(bear, GameZoneType::Board, 1));
    EXPECT_EQ(match.Board(), "Rat 1/1, Rat 1/1, Rat 1/1, Rat 1/1 | Bear 4/5");
    // A player who is not in the match has no zones, so the move is refused.
    EXPECT_FALSE(match.Cards.MoveCard(match.State(), bear, {PlayerUniqueId(99), GameZoneType::Hand}));
}

TEST(CardMoves, EffectMayBeFaster) {
    TestMatch match;
    ServerCard* wolf = nullptr;
    // The effect takes the wolf away while its move is still under way. It refers to the pointer
    // and not to a card, since the wolf is put on the board later and replaced by a second one
    // further down.
    match.When(match.Define({"Shy wolf", "Creature", 1, 3, 2}), EffectTriggerType::BeforeCardLeavesBoard, [&] {
        match.Cards.MoveToPurgatory(match.State(), wolf, ServerCardCatalog::MoveOperationType::TransformCard);
    });
    wolf = &match.Put("Shy wolf");
    // The move has to notice that the card is gone: it gives back no copy and leaves nothing in
    // either zone.
    EXPECT_EQ(match.Cards.MoveToDeathrattle(match.State(), wolf), nullptr);
    EXPECT_EQ(match.Names(Deathrattle) + match.Names(Cemetery), "");

    wolf = &match.Put("Shy wolf");
    match.Put("Bear");
    // Two cards are asked for and the first slips away to Purgatory. That must not end the move
    // for the bear behind it.
    match.Cards.MoveCards(match.State(), match.Me.NetId, CreatureBoard, CardInsertionType::Top,
                          {match.Me.NetId, GameZoneType::Hand}, CardInsertionType::Bottom, 2);
    EXPECT_EQ(match.Names(Hand), "Bear") << "whoever comes next still goes";
}

TEST(CardMoves, OnlyHiddenCardsBecomeUnknown) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf", Deck);
    // Kept from before the move, because the card gets a new uid on its way from the deck to the
    // hand. The old one then finds nothing, so nobody can follow a card from the deck by its uid.
    // From the hand to the board the uid stays.
    CardNetUid inDeck = wolf.NetUid;
    match.Move(wolf, GameZoneType::Hand);
    CardNetUid inHand = wolf.NetUid;
    EXPECT_NE(inHand, inDeck);
    EXPECT_EQ(match.Cards.FindServerCard(inDeck), nullptr);
    match.Move(wolf, GameZoneType::Board);
    EXPECT_EQ(wolf.NetUid, inHand);
    EXPECT_EQ(match.Cards.FindServerCard(inHand), &wolf);
}

TEST(CardMoves, JournalCountsForTheOwnerOfTheMoment) {
    TestMatch match;
    // Cards drawn during the mulligan are noted in the journal of the card but not in the player's
    // statistics.
    match.Me.MulliganState = PlayerMulliganState::Mulligan_Draw;
    ServerCard& wolf = match.Put("Wolf", Deck);
    match.Move(wolf, GameZoneType::Hand);
    EXPECT_EQ(wolf.QueryGameJournalCount(match.Me.NetId, CardJournal::Drawn), 1);
    EXPECT_EQ(match.Me.MatchStatValues[static_cast<size_t>(PlayerMatchStatType::CardsDrawn)], 0);

    match.Me.MulliganState = PlayerMulliganState::Mulligan_Complete;
    match.Move(wolf, GameZoneType::Board);
    // Returns from the board, so the count of draws stays at 1.
    match.Move(wolf, GameZoneType::Hand);
    EXPECT_EQ(wolf.QueryGameJournalCount(CardJournal::Drawn), 1) << "a card from the board is not drawn";
    match.Move(wolf, GameZoneType::Deck);
    // Drawn from my deck into the other hand, which counts for the receiver. The journal then
    // holds two draws in all, one for each player, while the summoning stays with the player who
    // owned the card at that time.
    match.Cards.MoveCard(match.State(), wolf, {match.Opponent.NetId, GameZoneType::Hand});
    EXPECT_EQ(wolf.QueryGameJournalCount(CardJournal::Drawn), 2);
    EXPECT_EQ(wolf.QueryGameJournalCount(match.Opponent.NetId, CardJournal::Drawn), 1);
    EXPECT_EQ(wolf.QueryGameJournalCount(match.Me.NetId, CardJournal::Summoned), 1);
    EXPECT_EQ(match.Opponent.MatchStatValues[static_cast<size_t>(PlayerMatchStatType::CardsDrawn)], 1);
}

TEST(CardMoves, ItemsFollowTheirBearer) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& sword = match.Put("Sword");
    // Setting the target alone does not change the numbers of the wolf. They follow when its
    // enchantments are reckoned anew, here from 3/2 to 5/2.
    auto equip = [&] {
        sword.SetItemTarget(wolf, match.Cards);
        wolf.RecalculateEnchantments();
    };
    equip();
    // The wolf changes sides and the sword goes with it, onto the item board of the new owner.
    match.Cards.MoveCard(match.State(), wolf, {match.Opponent.NetId, GameZoneType::Board});
    EXPECT_EQ(match.Board(match.Opponent), "Wolf 5/2 | -");
    EXPECT_EQ(match.Names(match.Opponent, ItemBoard), "Sword");

    // Leaving the board parts the sword from its bearer, and the wolf falls back to 3 attack
    // without a further call.
    match.Move(sword, GameZoneType::Hand);
    EXPECT_EQ(match.Board(match.Opponent), "Wolf 3/2 | -");
    EXPECT_FALSE(sword.ItemTarget.IsValid());

    // Last gasps may ask what the creature carried.
    match.Move(sword, GameZoneType::Board);
    equip();
    // The mark comes before the sword dies. With its bearer dying too, the sword keeps its target
    // and the wolf its 5 attack until the flush parts them.
    wolf.MarkedForDeath = true;
    match.Cards.MoveToDeathrattle(match.State(), &sword);
    match.Cards.MoveToDeathrattle(match.State(), &wolf);
    EXPECT_EQ(wolf.QueryAttribute(AttributeType::Attack).Value, 5);
    EXPECT_EQ(sword.ItemTarget, wolf.InstanceId);
    match.Cards.FlushDeathrattleZone(match.State());
    EXPECT_FALSE(sword.ItemTarget.IsValid());
}

TEST(CardMoves, SeveralCardsGoWhileThereIsRoom) {
    TestMatch match;
    for (const char* name : {"Rat", "Wolf", "Bear", "Troll", "Leech", "Viper"})
        match.Put(name, Deck);
    // The helper reads this pointer at each call, so pointing it at the opponent further down
    // redirects the moves that follow.
    const PlayerState* receiver = &match.Me;
    auto move = [&](GameZoneType to, int32_t count) {
        std::string moved;
        // The place given back is the one the card had just before its own move. Cards are taken
        // from the top one after another, so each of them reports index 0.
        for (auto& [card, from] : match.Cards.MoveCards(match.State(), match.Me.NetId, Deck, CardInsertionType::Top,
                                                        {receiver->NetId, to}, CardInsertionType::Bottom, count))
            moved +=
                card->GetCardName() + " from " + ToString(from.ZoneName) + std::to_string(from.PositionIndex) + " ";
        return moved;
    };
    EXPECT_EQ(move(GameZoneType::Hand, 0), "");
    // A move to the Cemetery goes the way of a death, so the rat is found there and in the
    // Deathrattle zone as well.
    EXPECT_EQ(move(GameZoneType::Cemetery, 1), "Rat from Deck0 ");
    EXPECT_EQ(match.Names(Cemetery), "Rat");
    EXPECT_EQ(match.Names(Deathrattle), "Rat");
    // Nine are asked for, but the lane is full after four and the viper stays in the deck.
    EXPECT_EQ(move(GameZoneType::Board, 9), "Wolf from Deck0 Bear from Deck0 Troll from Deck0 Leech from Deck0 ");
    EXPECT_EQ(match.Names(Deck), "Viper");
    receiver = &match.Opponent;
    // Asking for more than the deck holds moves what is there.
    EXPECT_EQ(move(GameZoneType::Hand, 9), "Viper from Deck0 ");
    EXPECT_EQ(match.Names(match.Opponent, Hand), "Viper");
}

TEST(CardMoves, LinksEndForTheirReasons) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& bear = match.Put("Bear");
    ServerCard& rat = match.Put("Rat", Deck);
    // One link without exceptions and one that withstands silencing, so that a single call can end
    // the first and spare the second.
    wolf.CreateLink(&rat, LinkType::Link1);
    wolf.CreateLink(&bear, LinkType::Link1, {.SourceExceptions = LinkBreakExceptions::Silenced});
    // Has to be read before the move to the hand, which gives the rat a new uid.
    const int32_t formerUid = rat.NetUid.Id;
    match.Move(rat, GameZoneType::Hand);

    // A link is kept at both of its ends, so the checks below look at the source and at the
    // target.
    wolf.RemoveLinks(match.Cards, LinkBreakReasons::Silenced, &match.Log);
    EXPECT_TRUE(wolf.IsLinkedTo(&bear, LinkType::Link1, LinkedCard::LinkRole::Source));
    EXPECT_TRUE(bear.IsLinkedTo(&wolf, LinkType::Link1, LinkedCard::LinkRole::Target));
    EXPECT_EQ(wolf.LinkedCards.size(), 1);
    EXPECT_TRUE(rat.LinkedCards.empty());

    // Leaving the board is a different reason from silencing, and the exception does not cover it.
    match.Move(wolf, GameZoneType::Hand);
    EXPECT_TRUE(wolf.LinkedCards.empty() && bear.LinkedCards.empty());
    // Clients know the rat by the uid that it had when it was linked.
    EXPECT_EQ(match.History(), Format("REMOVE_LINK:{0} REMOVE_LINK:Bear", formerUid));
}

TEST(CardCreation, NeedsACardAndAPlace) {
    TestMatch match;
    auto create = [&](int32_t id, GameZoneName zone) {
        return match.Cards.CreateCard(
            match.State(), {.CardId = id, .Owner = match.Me.NetId, .IsPremium = true, .Creator = &match.Hero(match.Me)},
            zone);
    };
    // The next instance id follows from the number of cards. The two attempts that fail in between
    // must not use one up, hence count + 1 for the wolf.
    int32_t count = static_cast<int32_t>(match.Cards.GatherCardList().size());
    // A card that exists but a zone that does not take it, and then a proper zone with an id that
    // belongs to no card. Both give null.
    EXPECT_EQ(create(match.IdOf("Wolf"), EquipHandBoard), nullptr);
    EXPECT_EQ(create(12345, Hand), nullptr);
    ServerCard* wolf = create(match.IdOf("Wolf"), Hand);
    EXPECT_EQ(wolf->InstanceId.Id, count + 1);
    EXPECT_EQ(wolf->CreatorCardId, match.IdOf("Hero"));
    EXPECT_TRUE(wolf->Premium);
}

TEST(CardCreation, TransformedCardsWereNotDrawnOrSummoned) {
    TestMatch match;
    auto create = [&](GameZoneName zone) {
        // Shows the bear while the card underneath remains the wolf: name and numbers come from
        // the shown card, CardId from the real one.
        return match.Cards.CreateCardAtPosition(match.State(),
                                                {.CardId = match.IdOf("Wolf"),
                                                 .Owner = match.Me.NetId,
                                                 .ShownCard = match.Configuration->FindCardByName("Bear")->ResourceId,
                                                 .IsTransformed = true},
                                                zone, {0, 0});
    };
    ServerCard* creature = create(CreatureBoard);
    EXPECT_EQ(match.Board(), "Bear 4/5 | -");
    EXPECT_TRUE(creature->IsCardOverridden());
    EXPECT_EQ(creature->CardId, match.IdOf("Wolf"));
    EXPECT_EQ(creature->QueryGameJournalCount(CardJournal::Summoned), 0);
    EXPECT_FALSE(creature->TransformedInHand);
    // The same call marks the card as transformed in hand when the zone is the hand, and not when
    // it is the board.
    EXPECT_TRUE(create(Hand)->TransformedInHand);
}

TEST(LaneSwaps, CreaturesChangeSides) {
    TestMatch match;
    for (const char* name : {"Rat", "Wolf", "Bear"})
        match.Put(name);
    match.Put("Troll", CreatureBoard, 1);
    // Whole lanes change places, and the creatures keep their order within them.
    match.Cards.SwapCreatureCardLanes(match.State(), match.Me.NetId);
    EXPECT_EQ(match.Board(), "Troll 3/7 | Rat 1/1, Wolf 3/2, Bear 4/5");
    EXPECT_EQ(match.Cards.FindLaneCount(CreatureBoard, match.Me.NetId), 2);
}

TEST(LaneSwaps, CardThatFindsItsNewPlaceTakenStaysOnTheBoard) {
    TestMatch match;
    Card& bear = match.Define({"Inviting bear", "Creature", 4, 4, 5});
    // Runs as soon as the bear has changed lanes and fills the lane it left with rats, before the
    // wolf can get there. The loop ends because each rat takes one of the four places.
    match.When(bear, EffectTriggerType::WhenCardChangesLane, [&] {
        while (!match.Cards.IsLaneFull(CreatureBoard, 1, match.Me.NetId))
            match.Put("Rat", CreatureBoard, 1);
    });
    match.Put("Wolf");
    match.Put("Inviting bear", CreatureBoard, 1);
    match.Cards.SwapCreatureCardLanes(match.State(), match.Me.NetId);
    // The wolf finds no room and is kept in its old lane, behind the bear that has moved in.
    EXPECT_EQ(match.Board(), "Inviting bear 4/5, Wolf 3/2 | Rat 1/1, Rat 1/1, Rat 1/1, Rat 1/1");
}

TEST(LaneSwaps, CardsChangePlacesAndOwners) {
    TestMatch match;
    CardList mine;
    for (const char* name : {"Rat", "Wolf", "Bear", "Troll"})
        mine.push_back(&match.Put(name));
    ServerCard& theirs = match.Put("Leech", match.Opponent, CreatureBoard, 1);
    auto swap = [&](ServerCard& a, ServerCard& b) {
        return match.Cards.SwapCreatureCardPositions(match.State(), a, b);
    };
    // The pointers follow the cards and not the places: after this swap mine[2] is still the bear,
    // now at the front. The next swap therefore exchanges two neighbours.
    EXPECT_EQ(swap(*mine[0], *mine[2]), Succeeded);
    EXPECT_EQ(match.Board(), "Bear 4/5, Wolf 3/2, Rat 1/1, Troll 3/7 | -");
    EXPECT_EQ(swap(*mine[1], *mine[2]), Succeeded);
    EXPECT_EQ(match.Board(), "Wolf 3/2, Bear 4/5, Rat 1/1, Troll 3/7 | -");
    // Across sides each card takes over the exact place of the other, including lane and owner:
    // the leech becomes fourth in my first lane, the troll lands in the opponent's second.
    EXPECT_EQ(swap(*mine[3], theirs), Succeeded);
    EXPECT_EQ(match.Board(), "Wolf 3/2, Bear 4/5, Rat 1/1, Leech 2/3 | -");
    EXPECT_EQ(match.Board(match.Opponent), "- | Troll 3/7");
    // One of the two lies in the hand, so there are no two board places to exchange.
    EXPECT_EQ(swap(theirs, match.Put("Rat", Hand)), Failed);
}

TEST(LaneTypes, StealthStaysAndTakesTheOtherTypeAlong) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf", match.Opponent, CreatureBoard, 1);
    constexpr bool ClearsExtraType = false;
    // The second lane has Stealth from the start, which stays as the main type while Water becomes
    // the extra one. With a single creature out, the 2 cannot be a number of creatures. Asking for
    // the same type once more changes nothing and gives 0.
    EXPECT_EQ(match.Cards.ChangeCreatureCardLaneType(1, CardLaneType::Water, ClearsExtraType).size(), 2);
    EXPECT_EQ(wolf.CurrentLaneType, CardLaneType::Stealth);
    EXPECT_EQ(wolf.CurrentExtraLaneType, CardLaneType::Water);
    EXPECT_EQ(match.Cards.ChangeCreatureCardLaneType(1, CardLaneType::Water, ClearsExtraType).size(), 0);
    // Replaces one type by another wherever it is found, so Water is exchanged even where it is
    // the extra type.
    EXPECT_EQ(match.Cards.ChangeCreatureCardLaneTypes(CardLaneType::Water, CardLaneType::Docks).size(), 2);
    EXPECT_EQ(wolf.CurrentExtraLaneType, CardLaneType::Docks);
    // Even when both types are set to Water with -1 for the lane, the second lane keeps Stealth.
    match.Cards.SetCreatureCardLaneTypes(-1, CardLaneType::Water, CardLaneType::Water);
    EXPECT_EQ(match.Cards.QueryCreatureBoardLaneType(match.Me.NetId, 1), CardLaneType::Stealth);
}
