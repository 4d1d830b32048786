/*
 * Checks how a card reference in content resolves to a card: by a random draw, by a choice among
 * offers, by a specific id or by a role. The fixture puts a small collection into the shared
 * configuration, and Evaluate turns the resulting card into its id, with 0 for none.
 */
#include "rules/effects/References.h"

#include <gtest/gtest.h>

#include "base/ClassWide.h"
#include "config/GameManager.h"
#include "config/match/RandomIntegerGenerator.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/state/ServerCardCatalog.h"

// The collection holds cards 1 to 3, and one that has no id yet; chance never draws that one and card 3.
class References : public testing::Test {
protected:
    References() {
        auto set = Make<CardSet>();
        for (int id = 0; id <= 3; id++) {
            auto card = Make<Card>();
            card->ResourceId.Id = id;
            card->IneligibleForRandomPools = id == 0 || id == 3;
            set->Cards.push_back(card);
        }
        GameManager::Instance().Config = Make<GameConfiguration>();
        GameManager::Instance().Config->CardCollection = {set};
        // The arguments hold addresses of other members, so a copied fixture would still point
        // into the first one.
        _arguments.TriggerGameState.RandomGenerator = &_generator;
        _arguments.CardArguments.CardCatalog = &_catalog;
    }
    // The configuration hangs on a shared instance and would otherwise reach the next test.
    ~References() override { ClassWideBase::ResetAll(); }

    int Evaluate(const EditorCardReference& reference, const std::vector<int32_t>& excluded = {}) {
        const Card* card = EvaluateReference(reference, _arguments, &_offers, excluded);
        return card ? card->ResourceId.Id : 0;
    }

    // Members are built in the order they are declared: the catalog takes the generator, so the
    // generator must stay above it.
    RandomIntegerGenerator _generator{1};
    ServerCardCatalog _catalog{_generator};
    ActionArguments _arguments;
    std::vector<CustomDisplayCard> _offers;
};

TEST_F(References, ChanceDrawsWhatIsNotExcluded) {
    EditorCardReference random;
    random.ReferenceStyle = EditorCardReferenceStyle::RandomFromSelector;
    // Were the exclusion ignored, an even draw between cards 1 and 2 would still give ten 2s once
    // in 1024 times.
    for (int i = 0; i < 10; i++)
        EXPECT_EQ(Evaluate(random, {1}), 2);
    // Exclusions of the catalog and of the call add up: together they leave no card. The debug id
    // wins even over a card's ineligibility.
    _catalog.ExcludeCardIds = {2};
    EXPECT_EQ(Evaluate(random), 1);
    EXPECT_EQ(Evaluate(random, {1}), 0);
    _catalog.DebugRandomCardId = 3;
    EXPECT_EQ(Evaluate(random), 3);
}

TEST_F(References, ChoiceIsFoundByItsOrderNotItsPlace) {
    // Card 2 is stored first with order 1, card 1 last with order 0. The unset index finds card 1;
    // index 2 matches no order.
    for (int order : {1, 0}) {
        CustomDisplayCard offer;
        offer.HistoryCard = std::make_shared<CcgRpc::HistoryCard>();
        offer.HistoryCard->set_card_id(order + 1);
        offer.CardOrder = order;
        _offers.push_back(offer);
    }
    EditorCardReference chosen;
    chosen.ReferenceStyle = EditorCardReferenceStyle::ChosenCustomUiCard;
    EXPECT_EQ(Evaluate(chosen), 1);
    chosen.CustomUiCardIndex = 2;
    EXPECT_EQ(Evaluate(chosen), 0);
    chosen.SetToSpecificCard(3);
    EXPECT_EQ(Evaluate(chosen), 3);
    EXPECT_EQ(Evaluate(EditorCardReference(CardRole::Inciter)), 0);
}
