/*
 * Checks what a person who watches a match sees and can do: captions name the one who decides,
 * piles open and questions appear, but presses answer nothing. Two roles share one table. Use
 * moves the match on for the player by a decision of its own, while PressAll and the table's mouse
 * calls act as the watcher through the client's controls. Where a test tries to interfere, it
 * reads the list revision first and expects the same number afterwards.
 */
#include "engine/ui/Button.h"
#include "match/hud/picker/CardListItem.h"
#include "match/input/choices/CardRowChoices.h"
#include "match/protocol/PlayerServiceClient.h"
#include "tests/match/input/InputTable.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

using enum GameZoneName;
using Side = InputTable::Side;

namespace {

MatchOptions Watched() {
    MatchOptions match = InputTable::Quiet();
    match.IsWatched = true;
    return match;
}

// Mia does something with it.
void Use(InputTable& table, const InputTable::Card& card) {
    // The offer is narrowed to the commands of this one card, so the choice by chance can't fall
    // on another card. The card must be among the valid commands when this is called.
    CcgRpc::CardCommandList offer = table.List();
    // Copied by value, because the next step clears the list that the entry was found in.
    const CcgRpc::CardCommandState state =
        *CardCommandStateUtilities::FindCardCommandState(offer.valid_commands(), card.Uid.Id);
    offer.clear_valid_commands();
    *offer.add_valid_commands() = state;
    table.Decide(RandomPlayer(1, table.Host().CardCatalog.get()).Decide(offer));
    table.UntilAsked();
}

// A question may stand in the custom window or in the card list. Either may be absent, so each is
// tested before its children are.
bool BelongsToQuestion(const Component& control) {
    const Ref<SceneObject> window = TestTable::Board().CurrentCustomUI, list = TestTable::Find("CardListPicker");
    return (window && control.Object().IsOrLiesUnder(*window)) || (list && control.Object().IsOrLiesUnder(*list));
}

// As somebody would who wants to answer it.
void PressAll(InputTable& table) {
    // Needs an open custom window. Cards in a row are objects in the world, so their positions go
    // through the input camera to become points on the screen.
    if (const auto row = table.Board().CurrentCustomUI->GetComponent<CardRowChoice>()) {
        for (const Ref<Card3D>& card : row->Cards())
            table.PressAt(Vector2(table.Board().InputCamera->WorldToScreen(card->Transform().Position())));
    }
    for (const Ref<CardListItem>& item : SceneObject::FindAll<CardListItem>())
        table.PressAt(item);
    // The controls are gathered before the first press, so each is tested again right before its
    // own.
    for (const Ref<Selectable>& control : SceneObject::FindAll<Selectable>()) {
        if (control && control->IsInteractable() && BelongsToQuestion(*control))
            table.PressAt(control);
    }
    // Gives a press that did get through time to take effect before the caller compares revisions.
    table.Run(0.5);
}

}  // namespace

TEST(Spectators, OpenPilesAndPlayNothing) {
    InputTable table(Watched());
    EXPECT_EQ(table.TextOf("_endTurn/Caption"), FormatLocalized(Localized("hud.playersTurn"), "Mia"));
    const uint32_t list = InputTable::ListRevision();
    const InputTable::Card pup{table.Cards(Hand).front()->NetUid()};
    table.Drop(pup, BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE));
    table.PressAt(table.Board().MatchUI->EndTurnButton);
    table.Press(&table.Board().MatchUI->GraveyardButtons[Side::Opponent]->Object());
    table.Run(0.5);
    EXPECT_TRUE(table.Board().MatchUI->GetCardListPickerActive());
    EXPECT_EQ(table.TextOf("CardListPicker/Title"),
              FormatLocalized(Localized("hud.playersPile"), table.Board().FindMatchPlayerData(Side::Opponent)->Name));
    EXPECT_EQ(InputTable::ListRevision(), list);
}

// The attack happens in Mia's turn, but the Prophecy is drawn by the opponent. The caption must
// therefore change to Ben while he decides, and back to Mia's turn when she is asked again.
TEST(Spectators, ReadWhoDecidesInTheOtherOnesTurn) {
    InputTable table(Watched());
    auto expect = [&](const char* key, const char* name) {
        EXPECT_EQ(table.TextOf("_endTurn/Caption"), FormatLocalized(Localized(key), name));
    };
    // It breaks a rune, which draws a Prophecy.
    const auto giant = table.Put("clock_giant");
    ASSERT_TRUE(table.PlayToTurn(2));
    // Put on the deck before the attack, so that this is the card drawn.
    table.PutOnDeck("night_watchman", Side::Opponent);
    CcgRpc::Decision attack;
    attack.set_type(CcgRpc::ATTACK);
    attack.set_actor_card_net_uid(giant.Uid.Id);
    attack.set_target_card_net_uid(table.Avatar(Side::Opponent).Uid.Id);
    table.Decide(attack);
    ASSERT_TRUE(table.Until([&] { return !table.Cards(Prophecy, Side::Opponent).empty(); }, 60));
    table.Run(0.3);
    table.Look("WatchedProphecy");
    expect("hud.playerDecides", "Ben");
    ASSERT_TRUE(table.UntilAsked());
    expect("hud.playersTurn", "Mia");
}

TEST(Spectators, SeeWhatThePlayerIsAskedAndCannotAnswer) {
    InputTable table(Watched());
    // Each of the two names dies once on either side, so four creatures have fallen before the
    // questions begin.
    for (const char* fallen : {"barrow_beetle", "wind_up_knight"}) {
        table.Kill(table.Put(fallen));
        table.Kill(table.Put(fallen, Side::Opponent));
    }
    const std::string prompt = FormatLocalized(Localized("customcardpicker.playerturn"), "Mia");
    Use(table, table.Give("moonlit_poacher"));
    table.Look("WatchedTarget");
    EXPECT_EQ(table.TextOf("_localizedSmallText"), prompt);
    EXPECT_FALSE(table.Find("_cancelButtonSmall"));
    table.Pass();
    ASSERT_TRUE(table.UntilAsked());

    for (const char* asking : {"night_post", "toymaker", "hill_champion", "customs_officer", "sort_the_post",
                               "card_catalogue", "dig_up", "struck_from_the_ledger"}) {
        SCOPED_TRACE(asking);
        // Set anew in each round, or the costs of the earlier cards would add up until a later one
        // couldn't be played.
        table.SetAttribute(Side::Player, AttributeType::Mana, 12);
        Use(table, table.Give(asking));
        ASSERT_TRUE(table.Until([&] { return static_cast<bool>(table.Board().CurrentCustomUI); }, 2));
        const auto question = table.Board().CurrentCustomUI->GetComponent<ICustomInputController>();
        EXPECT_EQ(question->Prompt()->GetLocalizedText(), prompt);
        if (const auto row = table.Board().CurrentCustomUI->GetComponent<CardRowChoice>()) {
            const bool isBuilding = std::string_view(asking) == "toymaker";
            EXPECT_EQ(row->Cards()[0]->CardUI->IsGlowOn(CardVisualGlowType::UsableInHand), isBuilding);
        }
        table.MoveMouse(Vector2());
        table.Look(std::string("Watched_") + asking);
        // Read after the question has opened, since playing the card may itself bring a new list.
        const uint32_t list = InputTable::ListRevision();
        PressAll(table);
        EXPECT_EQ(InputTable::ListRevision(), list);
        EXPECT_TRUE(table.Board().CurrentCustomUI);

        // Now the player answers, and the window that withstood the watcher's presses must close.
        table.DecideByChance();
        ASSERT_TRUE(table.UntilAsked());
        EXPECT_FALSE(table.Board().CurrentCustomUI);
    }
    EXPECT_EQ(table.Differences(), std::vector<std::string>());
    // An assertion that ends the test, because front() below needs an element. The watcher's
    // connection must hold no decision, which shows that the presses weren't even sent.
    ASSERT_EQ(table.Host().Connections.ObserverClients.size(), 1);
    EXPECT_FALSE(table.Host().Connections.ObserverClients.front()->PopNextDecision());
}

// The connection is cut while the question is open. Afterwards the window must come up again
// without the card being played anew.
TEST(Spectators, ComeBackIntoAnOpenChoice) {
    InputTable table(Watched());
    Use(table, table.Give("night_post"));
    table.CutConnection();
    ASSERT_TRUE(table.UntilAsked());
    EXPECT_TRUE(table.Until([&] { return static_cast<bool>(table.Board().CurrentCustomUI); }, 2));
}
