/*
 * Checks on a running match that effects and cards start where their cause is. Each test begins on
 * turn 1 with known decks, moss_pup for the player and standing_stone for the opponent. It puts
 * cards on the table, triggers a change and then polls the board through Until, because the
 * positions and bolts in question exist just for a short time.
 */
#include <gtest/gtest.h>

#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/TestTable.h"

// Players see where a change comes from.

namespace {

using Side = PlayerControllerType;
using enum GameZoneName;

float Distance(const Vector3& a, const Ref<Card3D>& b) {
    return (a - b->Transform().Position()).Length();
}

class Causes : public testing::Test {
protected:
    void SetUp() override {
        // A fatal failure here keeps the test body from running, so the tests can count on a board
        // in turn 1.
        ASSERT_TRUE(table.Begin({.Deck = "moss_pup", .OpponentDeck = "standing_stone"}) && table.PlayToTurn(1));
    }

    Ref<Card3D> Portrait(Side side) { return table.Board().FindAvatar(side); }

    void Play(const char* name) {
        // Sets the mana before each card, so that its cost doesn't matter.
        table.SetAttribute(Side::Player, AttributeType::Mana, 12);
        BoardPlayer(table).Play(table.Give(name));
    }

    TestTable table{{.IsTester = true}};
};

}  // namespace

TEST_F(Causes, ABoltTellsOfEachDamageToAPlayer) {
    table.Put("nosy_postman");
    table.Put("nosy_postman");
    // Taken before the pass, as the damage comes with the opponent's draw.
    const int32_t health = Portrait(Side::Opponent)->ClientCard->CurrentHealth;
    // The opponent draws, and each postman deals 1 damage for it.
    table.Pass();
    // Waits for health - 1 and then for health - 2. If both wounds were shown in one step, the
    // first wait would run out.
    for (int32_t wounds : {1, 2}) {
        EXPECT_TRUE(table.Until([&] { return !table.FindAll("Bolt").empty(); }));
        EXPECT_TRUE(
            table.Until([&] { return Portrait(Side::Opponent)->ClientCard->CurrentHealth == health - wounds; }));
    }
}

TEST_F(Causes, ABoltGoesToWhoTakesTheBlowForAnother) {
    const int32_t guard = table.Put("sworn_shield")->NetUid().Id, toad = table.Put("ferry_toad")->NetUid().Id;
    const Ref<Card3D> golem = table.Put("vellum_golem", Side::Opponent);
    ASSERT_TRUE(table.PlayToTurn(2));
    BoardPlayer(table).Aim(table.Board().FindCardByNetUid(guard), table.Board().FindCardByNetUid(toad));
    // The second aim is a decision of its own and has to wait until the server asks again.
    ASSERT_TRUE(table.UntilAsked());
    BoardPlayer(table).Aim(table.Board().FindCardByNetUid(toad), golem);
    EXPECT_TRUE(table.Until([&] { return !table.FindAll("Bolt").empty(); }));
}

TEST_F(Causes, StolenCardsLeaveTheDeckOfTheirOwner) {
    Play("rooftop_heist");
    Ref<Card3D> stolen;
    ASSERT_TRUE(table.Until([&] {
        // The player's own deck is of moss_pup, so a standing_stone in this hand comes from the
        // opponent.
        for (const Ref<Card3D>& card : table.Cards(Hand)) {
            if (card->ClientCard->BaseCard->ResourceId.UniqueName == "standing_stone")
                stolen = card;
        }
        return static_cast<bool>(stolen);
    }));
    // Read as soon as the card is found, while it is still near its start. Later it would lie in
    // the player's hand, and the comparison would fail.
    const Vector3 start = stolen->Transform().Position();
    EXPECT_LT(Distance(start, Portrait(Side::Opponent)), Distance(start, Portrait(Side::Player)));
}

TEST_F(Causes, CreaturesThatChangeLanesLeaveFromTheirPlaces) {
    std::map<int32_t, Vector3> places;
    for (const char* name : {"ferry_toad", "sworn_shield", "coal_scrapper"})
        table.Put(name);
    table.Put("ridge_boar", Side::Player, 1);
    // Lets the cards come to rest, so that the places noted are not those of a movement.
    table.Run(1);
    for (int lane : {0, 1}) {
        for (const Ref<Card3D>& card : table.Cards(CreatureBoard, Side::Player, lane))
            places[card->NetUid().Id] = card->Transform().Position();
    }
    Play("revolving_stage");
    // Lane 1 held one creature before; three show that the others have arrived there.
    ASSERT_TRUE(table.Until([&] { return table.Cards(CreatureBoard, Side::Player, 1).size() == 3; }));
    constexpr float OneStep = 4;
    // Compares in the same step in which the lane has changed. A card that had jumped to its new
    // lane would be farther than OneStep from its noted place.
    for (const Ref<Card3D>& card : table.Cards(CreatureBoard, Side::Player, 1))
        EXPECT_LT(Distance(places[card->NetUid().Id], card), OneStep);
}
