/*
 * Checks lookups and choices over content that is built by hand and put straight into GameManager,
 * with no loading involved. The fixture shares one configuration with the manager, so what a test
 * changes in it is seen by the decks, name lookups and avatar choices that consult the manager on
 * their own. Its destructor resets the class-wide state, which keeps tests apart.
 */
#include "config/GameManager.h"

#include <gtest/gtest.h>

#include "base/ClassWide.h"
#include "config/modes/PlayerNameUtilities.h"
#include "match/protocol/PlayerService.pb.h"

namespace {

// Content made by hand, and gone after the test.
class GameManagerTest : public testing::Test {
protected:
    // Members are initialized before this body runs, so _config already exists here although it is
    // declared last.
    GameManagerTest() { _manager.Config = _config; }
    ~GameManagerTest() override { ClassWideBase::ResetAll(); }

    static Ptr<Card> NewCard(int32_t id, std::string name, std::vector<CardSubtype> subtypes = {}) {
        auto card = Make<Card>();
        card->ResourceId.Id = id;
        card->Name = std::move(name);
        card->Subtypes = std::move(subtypes);
        return card;
    }

    // Leaves the index alone, so cards added here are found by searching unless a test calls
    // IndexCards.
    void AddSet(std::vector<Ptr<Card>> cards) {
        auto set = Make<CardSet>();
        set->Cards = std::move(cards);
        _config->CardCollection.push_back(set);
    }

    static Ptr<CustomDeck> PracticeDeck(DeckDifficulty difficulty) {
        auto deck = Make<CustomDeck>();
        deck->AvailableInPractice = true;
        deck->Decks = {{.Difficulty = difficulty}};
        return deck;
    }

    GameManager& _manager = GameManager::Instance();
    Ptr<GameConfiguration> _config = Make<GameConfiguration>();
};

}  // namespace

TEST_F(GameManagerTest, FindsTheFirstCardOfAnIdWithAndWithoutIndex) {
    AddSet({NewCard(0, "Nothing"), NewCard(7, "Early")});
    AddSet({NewCard(7, "Late"), NewCard(8, "Other")});
    // The first pass searches without an index and builds one at its end, and the second repeats
    // the same questions with it. Both ways must agree that the earlier of two cards with id 7
    // wins and that 0 is an id like any other.
    for (int pass = 0; pass < 2; pass++) {
        EXPECT_EQ(_manager.GetCard(7)->Name, "Early");
        EXPECT_EQ(_manager.GetCard(0)->Name, "Nothing");
        EXPECT_FALSE(_manager.GetCard(9));
        _config->IndexCards();
    }
    EXPECT_EQ(_manager.GetCard("Other")->ResourceId.Id, 8);
    // The list keeps both cards with id 7.
    EXPECT_EQ(_manager.GetCollectionCardList().size(), 4);
}

TEST_F(GameManagerTest, LanesWithoutTriggersAreNone) {
    EXPECT_TRUE(_manager.GetLane(CardLaneType::Moonlight));
    // Count and -1 lie just past the two ends of the valid range and must give null instead of
    // reading outside the list.
    EXPECT_FALSE(_manager.GetLane(CardLaneType::Count));
    EXPECT_FALSE(_manager.GetLane(static_cast<CardLaneType>(-1)));
    _config->LaneTriggers.clear();
    EXPECT_FALSE(_manager.GetLane(CardLaneType::Default));
}

TEST_F(GameManagerTest, PracticeDecksFitTheDifficulty) {
    // The third deck keeps its defaults and is not offered for practice, which leaves one
    // candidate for Hard and none for Hardest.
    _config->CustomDecks = {PracticeDeck(DeckDifficulty::Normal), PracticeDeck(DeckDifficulty::Hard),
                            Make<CustomDeck>()};
    RandomIntegerGenerator generator(0);
    EXPECT_EQ(_config->PickRandomPracticeDeck(DeckDifficulty::Hard, generator), _config->CustomDecks[1]);
    EXPECT_FALSE(_config->PickRandomPracticeDeck(DeckDifficulty::Hardest, generator));
    // Neither pick drew.
    EXPECT_EQ(generator.GenerateInRange(0, 99), RandomIntegerGenerator(0).GenerateInRange(0, 99));
}

TEST_F(GameManagerTest, DeckMayHaveTwoColours) {
    AddSet({NewCard(1, "Red", {CardSubtype::Strength}), NewCard(2, "Yellow", {CardSubtype::Willpower}),
            NewCard(3, "Grey", {CardSubtype::Neutral, CardSubtype::Creature}),
            NewCard(4, "Green", {CardSubtype::Agility})});
    Deck deck;
    // No card has the id 99; the deck accepts it, and the colour checks pass over it.
    for (int id : {1, 2, 3, 99})
        deck.AddCard(id);
    constexpr bool IncludeNeutral = true;
    // Strength, Willpower and Neutral make three; Creature is a subtype but not a colour. Neutral
    // does not count towards the limit of two, so the deck is still valid until Agility joins as a
    // third real colour.
    EXPECT_EQ(deck.GetDeckCardColors(IncludeNeutral).size(), 3);
    EXPECT_TRUE(deck.AreDeckColorsValid());
    deck.AddCard(4);
    EXPECT_FALSE(deck.AreDeckColorsValid());
}

TEST_F(GameManagerTest, GuestsAreNamedAfterTheRaceOfTheirAvatar) {
    auto race = Make<AvatarRaceData>();
    race->ResourceId = UniqueResourceId::FromName("Giants");
    race->GuestPlayerName.RawKey = "username.byRace.Giant";
    auto avatar = Make<AvatarData>();
    avatar->ResourceId = UniqueResourceId::FromName("Old Giant");
    avatar->RaceId.resourceId = race->ResourceId.Id;
    _config->AvatarCollection->Races = {race};
    _config->AvatarCollection->Avatars = {avatar};

    EXPECT_EQ(PlayerNameUtilities::FindGuestUsernameLocKey("Old Giant"), "username.byRace.Giant");
    EXPECT_EQ(PlayerNameUtilities::FindGuestUsernameLocKey(avatar->ResourceId.Id), "username.byRace.Giant");
    // Names are matched by case, and an unknown avatar gives the Invalid key instead of an empty
    // one. An avatar without a race, as below, ends the same way.
    EXPECT_EQ(PlayerNameUtilities::FindGuestUsernameLocKey("old giant"), "username.byRace.Invalid");
    avatar->RaceId = {};
    EXPECT_EQ(PlayerNameUtilities::FindGuestUsernameLocKey("Old Giant"), "username.byRace.Invalid");
}

TEST_F(GameManagerTest, ComputerPlayerTakesAnAvatarOfItsDeck) {
    auto opponent = Make<AiOpponent>();
    opponent->ResourceId = UniqueResourceId::FromName("Old Smith");
    _config->AiOpponents = {opponent};
    RandomIntegerGenerator generator(0);
    CustomDeck deck;

    CcgRpc::PlayerDescription player;
    // This deck lists no avatars, so the call leaves the opponent's id at 0.
    CustomDeckUtilities::SetAIAvatarData(player, generator, &deck);
    EXPECT_EQ(player.ai_opponent_id(), 0);

    // With a single valid avatar the outcome does not depend on the generator.
    deck.ValidAvatars = {{opponent->ResourceId.Id}};
    CustomDeckUtilities::SetAIAvatarData(player, generator, &deck);
    EXPECT_EQ(player.ai_opponent_id(), opponent->ResourceId.Id);
    // Types and values are parallel lists, so index 0 of both describes one item. The item carries
    // the opponent's name, while ai_opponent_id carries the numeric id.
    EXPECT_EQ(player.inventory_types(0), "avatar");
    EXPECT_EQ(player.inventory_values(0), "Old Smith");
}
