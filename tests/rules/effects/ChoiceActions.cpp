/*
 * Checks the actions that lay cards before a player to choose from, and ResolveFerrowin, which
 * carries a choice out. The preparing actions fill match.Offers, where an offer holds a picture of
 * a card, the id of the card behind it and its CardOrder, the place it had among the candidates.
 * Offers() turns the list into one line, read from the pictures and not from the live cards. The
 * other checks see to it that preparing leaves board, history and enchantments as they were, apart
 * from what an action is meant to report.
 */
#include <gtest/gtest.h>

#include "base/Text.h"
#include "match/protocol/PlayerService.pb.h"
#include "tests/support/rules/TestMatch.h"

using enum EnchantmentAttributeModificationType;

namespace {

// A picture keeps names and values in two lists of the same order, so the position of the name
// finds the value. An attribute that is not listed reads as 0.
int32_t Shown(const CcgRpc::HistoryCard& card, AttributeType name) {
    for (int i = 0; i < card.affected_attribute_name_size(); i++) {
        if (card.affected_attribute_name(i) == static_cast<int32_t>(name))
            return card.affected_attribute_value(i);
    }
    return 0;
}

// "0 Wolf 3/2, 1 Bear 4/5": what each offer stands for, and how it is shown.
std::string Offers(const TestMatch& match) {
    std::vector<std::string> offers;
    for (const CustomDisplayCard& offer : match.Offers) {
        const CcgRpc::HistoryCard& card = *offer.HistoryCard;
        // The name comes from the configuration by way of the pictured card id, so an offer shows
        // what the player would see even where another card stands behind it.
        offers.push_back(std::to_string(offer.CardOrder) + " " +
                         match.Configuration->FindCardById(card.card_id())->Name + " " +
                         std::to_string(Shown(card, AttributeType::Attack)) + "/" +
                         std::to_string(Shown(card, AttributeType::MaxHealth)));
    }
    return Text::Join(offers, ", ");
}

TEST(PrepareAssemble, ShowsEachUpgradeAndLeavesNoTrace) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    // Damaged before the previews are made, so that a preview which touched health or the Wounded
    // mark would show below.
    bear.CurrentHealth = 2;
    // A limit stands behind all other enchantments, so that the previews are not the last.
    match.Enchant(bear, {{Min, AttributeType::Attack, 7}});
    const std::string change = "{'AttributeModifications': [{'AttributeName': ";
    match.Run(&bear, {&bear}, "PrepareAssemble",
              "'Choices': [" + change + "'Attack', 'Value': 9}]}, " + change + "'MaxHealth', 'Value': 2}]}, " + change +
                  "'MaxHealth', 'Value': -1}]}]");
    // The Bear is 4/5. An attack of 4 + 9 = 13 is held at 7 by the limit, which shows that the
    // preview is placed before it; the maximum health becomes 5 + 2 = 7 and 5 - 1 = 4.
    EXPECT_EQ(Offers(match), "0 Bear 7/5, 1 Bear 4/7, 2 Bear 4/4");
    for (const CustomDisplayCard& offer : match.Offers) {
        // The offer leads back to the real Bear, but its picture has a net id of its own, so the
        // previews are not taken for the card on the board.
        EXPECT_EQ(offer.CardInstanceId, bear.InstanceId);
        EXPECT_NE(offer.HistoryCard->card_net_uid(), bear.NetUid.Id);
    }
    EXPECT_EQ(match.Board(), "Bear 4/2 | -");
    EXPECT_EQ(bear.QueryAttribute(AttributeType::Wounded).Value, 1);
    // Preparing is not choosing: no choice is noted on the card yet.
    EXPECT_EQ(bear.QueryAttribute(RareAttributeType::FactotumAssembleChoice).Value, 0);
    // Of all the enchantments the previews needed, none is left, and the limit stands alone again.
    ASSERT_EQ(bear.Enchantments.size(), 1);
    EXPECT_EQ(bear.Enchantments[0]->Enchantment->AttributeModifications[0].ModificationType, Min);
}

TEST(PrepareDrawFromDeck, HidesTheOrderOfTheDeck) {
    TestMatch match;
    CardList deck;
    for (const char* name : {"Troll", "Acolyte", "Wolf", "Rat", "Sentry", "Wolf", "Mammoth"})
        deck.push_back(&match.Put(name, GameZoneName::Deck));
    // Raises the attack of the Wolf in place 2 from 3 to 4, so the two Wolves can be told apart.
    // The unchanged one comes first in the offers although it lies deeper, in place 5.
    match.Run(deck[2], {deck[2]}, "BuffAttributeToValue",
              "'AttributeName': 'Attack', 'Value': {'ConstantValue': 1}, 'Permanent': true");
    match.Run(nullptr, deck, "PrepareDrawFromDeck");
    // By cost, colour and changes; each knows its place in the deck.
    EXPECT_EQ(Offers(match),
              "3 Rat 1/1, 5 Wolf 3/2, 2 Wolf 4/2, 1 Acolyte 2/2, 4 Sentry 1/4, 0 Troll 3/7, 6 Mammoth 6/6");
}

TEST(PrepareChooseFromGraveyard, OffersTheCardsThemselves) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf", GameZoneName::Cemetery);
    match.Run(nullptr, {&wolf, &match.Put("Bear", GameZoneName::Cemetery)}, "PrepareChooseFromGraveyard");
    EXPECT_EQ(Offers(match), "0 Wolf 3/2, 1 Bear 4/5");
    // The picture keeps the card's own net id here, unlike the previews of PrepareAssemble.
    EXPECT_EQ(match.Offers[0].HistoryCard->card_net_uid(), wolf.NetUid.Id);
}

TEST(BuildCustomUiServerCards, OffersCopiesOrTheCardsAsTheyAre) {
    // A copy keeps the permanent change, 3 + 1 = 4, but not the enchantment of 5, while
    // ShowCardWithBuffs offers the card itself with 3 + 1 + 5 = 9. Uniqueness goes by card and not
    // by values: the second Wolf is dropped although it is 3/2. The order is fixed so that the
    // lines can be compared.
    const struct {
        const char* Fields;
        const char* Offers;
        bool IsCopy;
    } rows[] = {
        {"'RandomizeOrder': false", "0 Wolf 4/2, 1 Bear 4/5", true},
        {"'RandomizeOrder': false, 'EnforceUniqueness': false", "0 Wolf 4/2, 1 Bear 4/5, 2 Wolf 3/2", true},
        {"'RandomizeOrder': false, 'ShowCardWithBuffs': true", "0 Wolf 9/2, 1 Bear 4/5", false},
    };
    for (const auto& [fields, offers, isCopy] : rows) {
        TestMatch match;
        ServerCard& wolf = match.Put("Wolf");
        match.Run(&wolf, {&wolf}, "BuffAttributeToValue",
                  "'AttributeName': 'Attack', 'Value': {'ConstantValue': 1}, 'Permanent': true");
        match.Enchant(wolf, {{Add, AttributeType::Attack, 5}});
        // Throws away the items of the setup, so that the check at the end sees just what building
        // the offers wrote.
        match.History();
        match.Run(&wolf, {&wolf, &match.Put("Bear"), &match.Put("Wolf")}, "BuildCustomUiServerCards", fields);
        EXPECT_EQ(Offers(match), offers);
        // A copy has an instance id of its own, so comparing ids tells whether the Wolf itself was
        // offered.
        EXPECT_EQ(match.Offers[0].CardInstanceId != wolf.InstanceId, isCopy);
        EXPECT_EQ(match.History(), "");
    }
}

TEST(BuildCustomUiServerCards, OffersKeepTheirMeaningWhenShuffled) {
    TestMatch match;
    CardList targets;
    for (const char* name : {"Rat", "Wolf", "Bear", "Sentry", "Lancer", "Troll", "Leech", "Viper"})
        targets.push_back(&match.Put(name, GameZoneName::Deck));
    // With this field the targets themselves are offered, so their instance ids can be compared
    // below; copies would have other ids. The order is shuffled, as RandomizeOrder is not turned
    // off.
    match.Run(nullptr, targets, "BuildCustomUiServerCards", "'ShowCardWithBuffs': true");
    bool isShuffled = false;
    for (int32_t i = 0; i < 8; i++) {
        const CustomDisplayCard& offer = match.Offers[static_cast<size_t>(i)];
        isShuffled |= offer.CardOrder != i;
        // After the shuffle CardOrder still gives the index in the list of targets, which is how a
        // choice finds its card again.
        EXPECT_EQ(offer.CardInstanceId, targets[static_cast<size_t>(offer.CardOrder)]->InstanceId);
    }
    EXPECT_TRUE(isShuffled);
}

TEST(ChoiceActions, OfferNothingWhereNoChoiceCanFollow) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    CardActionArguments arguments = match.Arguments(&wolf, {&wolf});
    // Without a list to put them in, the offers have nowhere to go. Each action has to notice this
    // and do nothing, not even write history.
    arguments.TriggerGameState.CustomUiCards = nullptr;
    for (const char* action : {"PrepareAssemble", "PrepareDrawFromDeck", "PrepareChooseFromGraveyard",
                               "BuildCustomUiServerCards", "PrepareFerrowin"})
        match.Run(arguments, action);
    EXPECT_EQ(match.History(), "");
    EXPECT_TRUE(match.Offers.empty());
}

// The topmost creatures are a Wolf (3/2 for 2) and a Troll (3/7 for 5).
struct TwoDecks : TestMatch {
    TwoDecks() {
        // The joined creature is offered under this name, so the card has to be in the
        // configuration.
        Define({"Abomination", "Creature", 0, 1, 1});
        // Spark is no creature and is passed over, although it lies on top. The Bear lies below
        // the Wolf and stays in the deck.
        for (const char* name : {"Spark", "Wolf", "Bear"})
            Put(name, GameZoneName::Deck);
        Put("Troll", Opponent, GameZoneName::Deck);
    }
};

TEST(PrepareFerrowin, OffersTwoCreaturesAsOne) {
    TwoDecks match;
    ServerCard& rat = match.Put("Rat");
    match.Run(&rat, {&rat}, "PrepareFerrowin");
    // Attack and health are added: 3 + 3 = 6 and 2 + 7 = 9. Both offers have the same values and
    // differ in looks alone.
    EXPECT_EQ(Offers(match), "0 Abomination 6/9, 1 Abomination 6/9");
    const char* looks[] = {"Wolf", "Troll"};
    // The pictures say Abomination, but the cards behind them are a Wolf and a Troll, in the order
    // of the offers.
    for (size_t i : {0, 1})
        EXPECT_EQ(match.Cards.FindServerCard(match.Offers[i].CardInstanceId)->GetCardName(), looks[i]);

    const CcgRpc::HistoryItem item = match.NewItems().queue(0);
    EXPECT_EQ(item.type(), CcgRpc::ACTION_PREP_TARVOLEN);
    EXPECT_EQ(item.affected_cards_array_size(), 2);
    // The rule that goes with the item lets the acting player see what is hidden, so it has to
    // name the right player below.
    EXPECT_EQ(item.sanitize_rule(), CcgRpc::SHOW_HIDDEN_INFO_TO_ACTOR);
    EXPECT_EQ(item.acting_player_instance_id(), match.Me.NetId.Id);
}

TEST(ResolveFerrowin, JoinsTwoCreaturesFromTheDecks) {
    // The card keeps its own values and is given the rest. As a Wolf (3/2) it got 3/7, so as a
    // Bear (4/5) it is 7/12; as a Troll (3/7) it got 3/2, hence 7/7. With index -1 it stays an
    // Abomination of 1/1 and gets 6/9, which makes 7/10, and 10/14 as a Bear.
    const struct {
        int32_t ChosenIndex;
        const char* Name;
        int32_t Attack, Health;
        // As a Bear (4/5) it keeps what the others gave it.
        int32_t AttackOfBear, HealthOfBear;
    } rows[] = {{0, "Wolf", 6, 9, 7, 12}, {1, "Troll", 6, 9, 7, 7}, {-1, "Abomination", 7, 10, 10, 14}};
    for (const auto& [index, name, attack, health, attackOfBear, healthOfBear] : rows) {
        TwoDecks match;
        match.BeginQuest(QuestGoalType::Ferrowin13PowerCount);
        ServerCard& rat = match.Put("Rat");
        match.Run(&rat, {&rat}, "ResolveFerrowin", "'ChosenIndex': " + std::to_string(index));
        EXPECT_EQ(match.Names(GameZoneName::Hand), name);
        // The Wolf and the Troll are used up whichever look is chosen, one from each deck.
        EXPECT_EQ(match.Names(GameZoneName::Deck), "Spark, Bear");
        EXPECT_EQ(match.Names(match.Opponent, GameZoneName::Deck), "");
        EXPECT_EQ(match.History(), std::string("CREATE_TOKEN:") + name);
        EXPECT_EQ(match.QuestProgress(), 1);

        ServerCard& card = *match.Cards.GatherCardsInZone(match.Me.NetId, GameZoneName::Hand).front();
        auto value = [&](AttributeType attribute) { return card.QueryAttribute(attribute).Value; };
        // The cost is the Troll's 5, not the sum 2 + 5.
        EXPECT_EQ(value(AttributeType::ManaCost), 5);
        EXPECT_EQ(value(AttributeType::Attack), attack) << name;
        EXPECT_EQ(value(AttributeType::MaxHealth), health) << name;
        // The joined card is Neutral although the Wolf has Strength. Once changed into a Bear it
        // takes on the Bear's colour, so this does not outlast the change, while the added attack
        // and health do.
        EXPECT_EQ(card.GatherAttributeSubtypes(), std::vector{CardSubtype::Neutral});
        card.ChangeCard(match.IdOf("Bear"));
        EXPECT_EQ(value(AttributeType::Attack), attackOfBear) << name;
        EXPECT_EQ(value(AttributeType::MaxHealth), healthOfBear) << name;
        EXPECT_EQ(card.GatherAttributeSubtypes(), std::vector{CardSubtype::Strength});
    }
}

TEST(ResolveFerrowin, LeavesTheDeckCountsRight) {
    TwoDecks match;
    ServerCard& rat = match.Put("Rat");
    match.Run(&rat, {&rat}, "ResolveFerrowin", "'ChosenIndex': 0");
    const CcgRpc::HistoryItem item = match.NewItems().queue(0);
    ASSERT_EQ(item.affected_players_array_size(), 2);
    // Counts taken after both creatures left: three cards less the Wolf for me, and one less the
    // Troll for the opponent.
    EXPECT_EQ(item.affected_players_array(0).deck_card_count(), 2);
    EXPECT_EQ(item.affected_players_array(1).deck_card_count(), 0);
}

}  // namespace
