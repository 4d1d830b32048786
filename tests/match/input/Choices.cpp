/*
 * Drives the questions that cards ask of their player, through simulated pointer, touch, key and
 * gamepad input on a test table. Most tests play a card, wait until its question is open, mark or
 * choose an offer, let the result be shown and then check hand, board or piles. One table of
 * choices holds an answer and a check for each card; it is run in full on pointer and gamepad, and
 * some of its rows serve again where time runs out. The last tests hand over questions built by
 * hand, so that kinds and numbers of offers can be set freely.
 */
#include "cards/ScreenRects.h"
#include "cards/hangers/CardHangers.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "match/hud/log/GameHistoryLogItem.h"
#include "match/input/choices/CardRowChoices.h"
#include "match/input/choices/CustomCommandController.h"
#include "tests/match/input/InputTable.h"
#include "ui/PlatformUtils.h"

using enum GameZoneName;
using Side = InputTable::Side;
using Device = BoardPlayer::Device;

namespace {

// Reads the first command of the current list, so a list with at least one command must be there.
// The result refers into that list; callers copy it before they answer, because the checks need
// the offers afterwards.
const CcgRpc::CardCommandState& Question() {
    return BoardPlayer::Input().List()->valid_commands(0);
}

int32_t AttackOf(const ClientCard& card) {
    return card.GetAttributeValue(AttributeType::Attack);
}

// What was known before the answer, kept so that a check can compare it with the table afterwards.
struct Outcome {
    // The card that asked; gone for an action.
    InputTable::Card Played;
    CcgRpc::CardCommandState Asked;
    // The size of the hand without the asking card. If the hand holds 4 with that card, this is 3,
    // and one drawn card brings the hand to 4 again.
    size_t HandBefore;

    // Takes the last card of the hand as the newest, so the hand must not be empty.
    ClientCard& NewestInHand() const { return *InputTable::Cards(Hand).back()->ClientCard; }
    // True if the hand grew by exactly one and its last card is the offer at this index. The bound
    // is tested first, so a question with too few offers fails the check instead of reading past
    // the end. The size is tested before the last card is read, which also keeps an empty hand
    // from being read.
    bool Drew(int32_t offer) const {
        return offer < Asked.display_cards_size() && InputTable::Cards(Hand).size() == HandBefore + 1 &&
               NewestInHand().CardId == Asked.display_cards(offer).card_id();
    }
};

// One row: the card to play, the answer given to its question, and the check that must hold once
// the answer has been shown.
struct Choice {
    const char* Card;
    // Passed to the player's Choose. It isn't always a position among the offered cards: for
    // toymaker it counts abilities alone.
    int32_t Index;
    std::function<bool(const Outcome&)> Holds;
};

// The rows run in this order on one table, so the checks that count a graveyard rest on what
// earlier rows left there. A new row that sends a card to a pile can break a later count. For
// toymaker, answer 7 is 2 * 3 + 1, the second ability of the third body, while its offer is number
// 10, because the bodies are counted there too: 2 * 4 + 2.
const Choice Choices[] = {
    {"tin_servant", 1, [](const Outcome& so) { return so.Played->CurrentHealth == 4; }},
    {"clockwork_porter", 2,
     [](const Outcome& so) {
         return so.Played->GetAttributeValue(AttributeType::Attack) == 4 && so.Played->CurrentHealth == 6;
     }},
    {"night_post", 2, [](const Outcome& so) { return so.Drew(2); }},
    {"pen_friend", 2, [](const Outcome& so) { return so.Drew(2); }},
    // The second ability of the third body; each body is followed by its three.
    {"toymaker", 7,
     [](const Outcome& so) { return AttackOf(so.NewestInHand()) == AttackOf(ClientCard(so.Asked.display_cards(10))); }},
    {"hill_champion", 0, [](const Outcome& so) { return so.Played->CurrentHealth == 5; }},
    // With the two that fell before, the discarded card and the action itself.
    {"sort_the_post", 1, [](const Outcome&) { return InputTable::Board().Piles.PlayerGraveyard.size() == 4; }},
    {"customs_officer", 12,
     [](const Outcome& so) {
         // The chosen number must arrive twice: at the end of the enchantment's text key and as
         // the value of the attribute.
         return so.Played->Enchantments.back().HangerData.TextLocKey.ends_with("12") &&
                so.Played->GetRareAttributeValue(RareAttributeType::PreventOpponentManaPlayUi) == 12;
     }},
    {"card_catalogue", 0, [](const Outcome& so) { return InputTable::Cards(Hand).size() == so.HandBefore + 1; }},
    {"dig_up", 1, [](const Outcome& so) { return so.Drew(1); }},
    // Of the two that fell, one is banished.
    {"struck_from_the_ledger", 1,
     [](const Outcome&) { return InputTable::Board().Piles.OpponentGraveyard.size() == 1; }},
};

// Plays every row of the table with one device. It returns void because ASSERT_TRUE leaves the
// function by a plain return; a question that doesn't open therefore ends the run, while a failed
// EXPECT lets the next rows go on.
void MakeAllChoices(Device device) {
    InputTable table({.Deck = "moss_pup, kettle_ram, ink_sprite, fen_adder, old_stump",
                      .OpponentDeck = "standing_stone, old_stump, ridge_boar"});
    BoardPlayer player(table, device);
    // Two creatures fall on each side before the first row, so the cards that choose from a pile
    // find two entries there and the graveyard counts have a known start.
    for (Side side : {Side::Player, Side::Opponent}) {
        table.Kill(table.Put("barrow_beetle", side));
        table.Kill(table.Put("wind_up_knight", side));
    }
    for (const Choice& choice : Choices) {
        SCOPED_TRACE(choice.Card);
        // Set anew for each row, since the cards before have used some of it.
        table.SetAttribute(Side::Player, AttributeType::Mana, 12);
        // The braces are evaluated from left to right, so the card is already in the hand when its
        // size is read; the 1 taken off is that card.
        Outcome outcome{table.Give(choice.Card), {}, table.Cards(Hand).size() - 1};
        // Creatures stay on the table from row to row. With up to 3 on the board the card goes to
        // the left lane, from 4 on to the right.
        player.Play(outcome.Played,
                    table.Cards(CreatureBoard).size() < 4 ? CcgRpc::MY_LEFT_LANE : CcgRpc::MY_RIGHT_LANE);
        player.UntilAsked();
        ASSERT_TRUE(table.Board().CurrentCustomUI);
        // Must come before Choose, after which the current list may be a different one.
        outcome.Asked = Question();
        // The card under the pointer is explained after a moment.
        table.Run(1);
        table.Look(std::string(device == Device::Gamepad ? "PadChoice_" : "Choice_") + choice.Card);
        player.Choose(choice.Index);
        table.UntilShown();
        EXPECT_TRUE(choice.Holds(outcome));
        // Compared after each row, so that a difference is reported under the card that caused it.
        EXPECT_EQ(table.Differences(), std::vector<std::string>());
    }
}

}  // namespace

TEST(Choices, ThePointerMakesEachKind) {
    MakeAllChoices(Device::Pointer);
}

TEST(Choices, AGamepadMakesEachKind) {
    MakeAllChoices(Device::Gamepad);
}

// Points at each of three offers in turn and measures the gap between the card and its explanation
// on the screen.
TEST(Choices, ACardIsExplainedRightBesideIt) {
    InputTable table({.Deck = "ink_sprite, fen_adder, old_stump, standing_stone"});
    BoardPlayer player(table);
    player.Play(table.Give("night_post"));
    player.UntilAsked();
    table.Run(1);
    const std::vector<Ref<Card3D>> cards = table.Board().CurrentCustomUI->GetComponent<CardRowChoice>()->Cards();
    ASSERT_EQ(cards.size(), 3u);
    for (const Ref<Card3D>& explained : cards) {
        table.MoveMouse(Vector2(table.Board().InputCamera->WorldToScreen(explained->Transform().Position())));
        table.Run(1.5);
        const std::optional<Rect> boxes = SceneObject::FindAll<CardHangers>().at(0)->CoveredArea();
        // Without this the reads of the boxes below would use an empty optional if nothing is
        // explained.
        ASSERT_TRUE(boxes);
        const Rect card = *ScreenRects::Of(*explained->CardUI->CardBaseMeshRenderer);
        EXPECT_NEAR(boxes->Max().y, card.Max().y, 1);
        const bool isOnTheLeft = explained == cards.back();
        // The gap is measured on the side where the boxes stand: left of the last card, right of
        // the others. If a card ends at x 200, its boxes must begin at about 240; if the last card
        // begins at 800, they must end at about 760.
        EXPECT_NEAR(isOnTheLeft ? card.x - boxes->Max().x : boxes->x - card.Max().x, 40, 1);
    }
}

TEST(Choices, OfferedCardsGlowOnceTheyAreChosen) {
    // The name is a std::string, not a const char*, so that it can be joined to the picture's name
    // and compared by content below.
    for (const std::string name : {"night_post", "toymaker"}) {
        InputTable table({.Deck = "ink_sprite, fen_adder, old_stump, standing_stone"});
        BoardPlayer player(table);
        player.Play(table.Give(name));
        player.UntilAsked();
        table.Run(1);
        const std::vector<Ref<Card3D>> cards = table.Board().CurrentCustomUI->GetComponent<CardRowChoice>()->Cards();
        // Works out the point at each call, so it follows a card that has moved since the last
        // one.
        auto pointOn = [&](size_t place) {
            return Vector2(table.Board().InputCamera->WorldToScreen(cards.at(place)->Transform().Position()));
        };
        table.PressAt(pointOn(0));
        // The pointer leaves the chosen card, so the glow of the first comes from being chosen and
        // the look of the second from the pointer alone.
        table.MoveMouse(pointOn(1));
        table.Run(0.5);
        table.Look("Glows_" + name);
        using enum CardVisualGlowType;
        EXPECT_TRUE(cards[0]->CardUI->IsGlowOn(BasicTargetabletHover));
        EXPECT_FALSE(cards[1]->CardUI->IsGlowOn(BasicTargetable)) << "only the pointer is on it";
        EXPECT_EQ(cards[1]->CardUI->IsGlowOn(UsableInHand), name == "toymaker") << "a creature is built";
    }
}

TEST(Choices, AQuestionAboutTheLeftmostCreatureLiesOverTheLog) {
    InputTable table;
    if (PlatformUtils::IsMobileLayout())
        GTEST_SKIP() << "There the log lies apart.";
    BoardPlayer player(table);
    for (CcgRpc::BoardLaneTarget lane :
         {CcgRpc::MY_RIGHT_LANE, CcgRpc::MY_LEFT_LANE, CcgRpc::MY_LEFT_LANE, CcgRpc::MY_LEFT_LANE})
        player.Play(table.Give("moss_pup"), lane);
    // The drop lies 40 to the left of the first creature, so that the new card is placed, and
    // asks, at the left end of the row.
    table.Drop(table.Give("hill_champion"), BoardPlayer::PointOn(table.Cards(CreatureBoard).front()) - Vector2(40, 0));
    player.UntilAsked();
    table.Look("QuestionOverLog");
    const Rect refusal = ScreenRects::Of(Rectangle::Of(table.Find("CancelButton")->Transform()));
    const Rect entry = ScreenRects::Of(Rectangle::Of(*SceneObject::FindAll<GameHistoryLogItem>().back()));
    // The press below shows something only if button and log entry really overlap, so this is
    // required first.
    ASSERT_TRUE(ScreenRects::Overlap(entry, refusal));
    // Takes the column from the log entry and the row from the button. The question closes only if
    // the button, and not the entry, gets the press.
    table.PressAt(Vector2(entry.Centre().x, refusal.Centre().y));
    EXPECT_TRUE(table.Until([&] { return !table.Board().CurrentCustomUI; }, 2));
}

TEST(Choices, OneFollowsAnAim) {
    InputTable table;
    BoardPlayer player(table);
    const auto pup = table.Put("moss_pup");
    player.Aim(table.Give("three_candles"), pup);
    player.Choose(1);
    table.UntilShown();
    EXPECT_EQ(pup->GetAttributeValue(AttributeType::Ward), 1);
    EXPECT_EQ(table.Differences(), std::vector<std::string>());
}

TEST(Choices, OneFollowsTheDisplayOfTwoCards) {
    InputTable table;
    BoardPlayer player(table);
    player.Play(table.Give("strange_menagerie"));
    player.Choose(1);
    table.UntilShown();
    EXPECT_EQ(table.Cards(Hand).back()->ClientCard->GetAttributeValue(AttributeType::Indestructible), 1);
    EXPECT_EQ(table.Differences(), std::vector<std::string>());
}

// Looking into piles while a question is open must not count as an answer; only the cancel button
// at the end declines it.
TEST(Choices, APilesListIsClosedReopenedAndDeclined) {
    InputTable table;
    BoardPlayer player(table);
    table.Kill(table.Put("barrow_beetle"));
    player.Play(table.Give("rag_picker"));
    player.UntilAsked();
    // Remembered to show that closing the list leaves the question as it was: no new list has come
    // in between.
    const uint32_t list = table.ListRevision();
    table.Press(&table.Board().MatchUI->GraveyardButtons[Side::Player]->Object());
    table.Look("PileWaits");
    EXPECT_FALSE(table.Board().MatchUI->GetCardListPickerActive());
    EXPECT_EQ(table.ListRevision(), list);

    // The icon also closes the list of the other pile.
    for (Side side : {Side::Opponent, Side::Player}) {
        // The first press opens the opponent's pile and the second, on the other icon, closes it,
        // so the list is expected open after the first round only.
        table.Press(&table.Board().MatchUI->GraveyardButtons[side]->Object());
        table.Run(1);
        EXPECT_EQ(table.Board().MatchUI->GetCardListPickerActive(), side == Side::Opponent);
    }
    table.Press(&table.Board().MatchUI->GraveyardButtons[Side::Player]->Object());
    ASSERT_TRUE(table.See("CardListPicker"));
    table.Run(1);
    // The button that a marked row brings does not take the place of this one.
    const TestClient::Place cancel = table.Find("CardListPicker/_cancelButton");
    table.Press(table.Find("CardListPicker/content")->Child(0));
    ASSERT_TRUE(table.See("CardListPicker/_confirmButton"));
    table.Run(0.5);
    // Presses the place found before a row was marked. Had the confirm button moved in there, the
    // card would be taken and the pile would not keep its 1 card.
    table.PressAt(cancel);
    table.UntilShown();
    EXPECT_EQ(table.Board().Piles.PlayerGraveyard.size(), 1);
}

// Covers the short time between the arrival of a question and the opening of its window.
TEST(Choices, APileStaysShutWhileAChoiceFromItWaitsForItsWindow) {
    InputTable table;
    table.Kill(table.Put("barrow_beetle"));
    const Ref<MatchUI> hud = table.Board().MatchUI;
    // Dropped directly and not through a BoardPlayer, so that the test itself decides how far to
    // wait.
    table.Drop(table.Give("rag_picker"), BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE));
    // Stops as soon as the one offered command carries a question, which is a value other than 0.
    ASSERT_TRUE(table.Until([] {
        const auto& offered = BoardPlayer::Input().Offer().Shown();
        return offered && OnlyCommand(*offered) && OnlyCommand(*offered)->custom_card_ui_enum() != 0;
    }));
    ASSERT_FALSE(table.Board().CurrentCustomUI);
    table.Press(&hud->GraveyardButtons[Side::Player]->Object());
    // An open list is accepted only together with the question's window, so the check also holds
    // if the window opens during the press.
    EXPECT_FALSE(hud->GetCardListPickerActive() && !table.Board().CurrentCustomUI);
    EXPECT_TRUE(table.Until([&] { return table.Board().CurrentCustomUI && hud->GetCardListPickerActive(); }));
}

TEST(Choices, ARefusalStandsBelowTheQuestionAboutAPile) {
    InputTable table;
    BoardPlayer player(table);
    table.Kill(table.Put("barrow_beetle"));
    const auto pup = table.Give("moss_pup");
    player.Play(table.Give("rag_picker"));
    player.UntilAsked();
    // The creature was given before the question, and playing it while the question is open brings
    // up the error line.
    table.Drop(pup, BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE));
    ASSERT_TRUE(table.See("ErrorLine/TextHolder"));
    table.Step();
    const auto areaOf = [&](const char* name) { return ScreenRects::Of(Rectangle::Of(table.Find(name)->Transform())); };
    EXPECT_FALSE(ScreenRects::Overlap(areaOf("ErrorLine/TextHolder"), areaOf("PileChoiceWin")));
}

TEST(Choices, APickIsPutAsideAndComesAgainAfterALostConnection) {
    InputTable table;
    BoardPlayer player(table);
    player.Play(table.Give("night_post"));
    player.UntilAsked();
    table.Press("CardPickWin/MinimizeToggle");
    table.Look("PickAside");
    // The question is still there, but its cards are switched off while it is put aside.
    EXPECT_FALSE(table.Board().CurrentCustomUI->GetComponent<CardRowChoice>()->Cards().at(0)->Object().IsActive());

    table.CutConnection();
    ASSERT_TRUE(table.UntilAsked());
    // Counted after the connection is back and the question has come again, so the one card more
    // can only come from the answer.
    const size_t held = table.Cards(Hand).size();
    player.Choose(0);
    table.UntilShown();
    EXPECT_EQ(table.Cards(Hand).size(), held + 1);
    EXPECT_EQ(table.Differences(), std::vector<std::string>());
}

TEST(Choices, AMarkedCardStaysMarkedWhileThePlayerLooksElsewhere) {
    for (const bool isPhone : {true, false}) {
        InputTable table(InputTable::Quiet(), isPhone);
        // Three different cards, so that the id of the drawn card tells which offer was taken.
        for (const char* name : {"kettle_ram", "ridge_boar", "coal_scrapper"})
            table.PutOnDeck(name);
        BoardPlayer player(table);
        player.Play(table.Give("night_post"));
        player.UntilAsked();
        table.Run(1);
        const Ref<Card3D> marked = table.Board().CurrentCustomUI->GetComponent<CardRowChoice>()->Cards().at(0);
        const int32_t cardId = marked->ClientCard->CardId;
        table.PressAt(Vector2(table.Board().InputCamera->WorldToScreen(marked->Transform().Position())));

        // Other cards lie below the sign that brings the row back, and below the settings.
        if (isPhone) {
            table.Press("CardPickWin/MinimizeToggle");
            table.Press("CardPickWin/MinimizeToggle");
        } else {
            table.PressKey(Key::Escape);
            table.Press("Settings");
            table.Press("_buttonCancel");
            table.Run(1);
            table.PressKey(Key::Escape);
        }
        // No card is marked again before this, so the right card arrives only if the first mark
        // has outlasted the detour.
        table.Press("Contents/ConfirmButton");
        table.UntilShown();
        EXPECT_EQ(table.Cards(Hand).back()->ClientCard->CardId, cardId) << (isPhone ? "phone" : "desktop");
    }
}

TEST(Choices, ACardCanBeMarkedWhileTheRowComesBack) {
    InputTable table;
    BoardPlayer player(table);
    player.Play(table.Give("night_post"));
    player.UntilAsked();
    table.Run(1);
    const Ref<Card3D> card = table.Board().CurrentCustomUI->GetComponent<CardRowChoice>()->Cards().at(0);
    table.Press("CardPickWin/MinimizeToggle");
    table.Run(1);
    table.Press("CardPickWin/MinimizeToggle");
    table.PressAt(Vector2(table.Board().InputCamera->WorldToScreen(card->Transform().Position())));
    // The toggle is still locked here, which shows that the press on the card came before the row
    // had settled.
    EXPECT_FALSE(table.Find("CardPickWin/MinimizeToggle")->GetComponent<Toggle>()->IsInteractable());
    EXPECT_TRUE(table.Find("Contents/ConfirmButton"));
}

TEST(Choices, WhatIsMarkedWhenTheTimeRunsOutIsTheAnswer) {
    InputTable table({.Deck = "moss_pup, kettle_ram, ink_sprite, fen_adder, old_stump"});
    BoardPlayer player(table);
    for (const char* name : {"barrow_beetle", "wind_up_knight"})
        table.Kill(table.Put(name));
    // Each action only marks an answer and doesn't confirm it. It has to mark the same one as the
    // row of that name in Choices, whose check is used below: place 2, the number 12 and entry 1.
    const std::pair<const char*, std::function<void()>> marks[] = {
        {"night_post",
         [&] {
             const Ref<Card3D> card = table.Board().CurrentCustomUI->GetComponent<CardRowChoice>()->Cards().at(2);
             table.PressAt(Vector2(table.Board().InputCamera->WorldToScreen(card->Transform().Position())));
         }},
        {"customs_officer", [&] { table.Press("Cost12"); }},
        {"dig_up", [&] { table.Press(table.Find("CardListPicker/content")->Child(1)); }},
    };
    for (const auto& [name, mark] : marks) {
        SCOPED_TRACE(name);
        // The name must be in the table, since the result of the search is used without a test for
        // the end.
        const Choice& choice = *std::ranges::find(Choices, std::string_view(name), &Choice::Card);
        table.SetAttribute(Side::Player, AttributeType::Mana, 12);
        Outcome outcome{table.Give(name), {}, table.Cards(Hand).size() - 1};
        player.Play(outcome.Played, CcgRpc::MY_LEFT_LANE);
        player.UntilAsked();
        outcome.Asked = Question();
        table.Run(1);
        // Set before the mark, so that the time is already running out when the card is marked.
        // After 0.5 the question must still be open; 2 more make 2.5, which is past the 2 given
        // here.
        table.Board().MatchUI->SetTurnTimeLength(PlayerControllerType::Player, 2, 75);
        mark();
        table.Run(0.5);
        EXPECT_TRUE(table.Board().CurrentCustomUI) << "It may still be changed.";
        table.Run(2);
        table.UntilShown();
        EXPECT_TRUE(choice.Holds(outcome));
    }
}

TEST(Choices, ABodyThatIsMarkedWhenTheTimeRunsOutIsBuilt) {
    InputTable table;
    BoardPlayer player(table);
    player.Play(table.Give("toymaker"));
    player.UntilAsked();
    const CcgRpc::CardCommandState asked = Question();
    table.Run(1);
    table.Board().MatchUI->SetTurnTimeLength(PlayerControllerType::Player, 2, 75);
    const Ref<Card3D> third = table.Board().CurrentCustomUI->GetComponent<CardRowChoice>()->Cards().at(2);
    table.PressAt(Vector2(table.Board().InputCamera->WorldToScreen(third->Transform().Position())));
    table.Run(2.5);
    table.UntilShown();
    // With the first of its abilities.
    EXPECT_EQ(AttackOf(*table.Cards(Hand).back()->ClientCard), AttackOf(ClientCard(asked.display_cards(9))));
}

TEST(Choices, AHeldCardOfARowIsExplainedAndNotMarked) {
    PhoneInputTable table;
    for (int i = 0; i < 3; i++)
        table.PutOnDeck("fen_adder");
    BoardPlayer player(table);
    player.Play(table.Give("night_post"));
    player.UntilAsked();
    table.Run(1);
    const std::vector<Ref<Card3D>> offers = table.Board().CurrentCustomUI->GetComponent<CardRowChoice>()->Cards();
    const Vector2 finger(table.Board().InputCamera->WorldToScreen(offers.at(0)->Transform().Position()));
    // True while an explanation covers some area. The list is tested first because there may be no
    // hangers at all.
    auto isExplained = [] {
        const std::vector<Ref<CardHangers>> words = SceneObject::FindAll<CardHangers>();
        return !words.empty() && words[0]->CoveredArea();
    };
    table.Touch(finger, TouchPhase::Began);
    EXPECT_TRUE(table.Until(isExplained, 2));
    table.Touch(finger, TouchPhase::Ended);
    table.Run(0.5);
    EXPECT_FALSE(isExplained());
    // A confirm button would mean that lifting the finger had marked the card.
    EXPECT_FALSE(table.Find("Contents/ConfirmButton"));
}

TEST(Choices, OnlyAQuickClickMarksACardOfARow) {
    InputTable table;
    BoardPlayer player(table);
    player.Play(table.Give("toymaker"));
    player.UntilAsked();
    table.Run(1);
    const Ref<Card3D> body = table.Board().CurrentCustomUI->GetComponent<CardRowChoice>()->Cards().at(0);
    const Vector2 point(table.Board().InputCamera->WorldToScreen(body->Transform().Position()));
    // The long press comes first. After a quick click the card would be marked and the button
    // would be there for the long one as well.
    for (double seconds : {0.3, 0.1}) {
        table.PressMouse(point);
        table.Run(seconds);
        table.ReleaseMouse(point);
        table.Run(0.1);
        EXPECT_EQ(static_cast<bool>(table.Find("Contents/ConfirmButton")), seconds < 0.2);
    }
}

// Hands the controller a question that no played card has asked. All offers carry the id of the
// first card in the hand, so the hand may be empty only if there are no offers.
static void Ask(InputTable& table, int32_t kind, int32_t offers, double seconds = 0.2) {
    auto list = std::make_shared<CcgRpc::CardCommandList>();
    CcgRpc::CardCommandState& question = *list->add_valid_commands();
    question.set_custom_card_ui_enum(kind);
    for (int32_t i = 0; i < offers; i++)
        question.add_display_cards()->set_card_id(table.Cards(Hand)[0]->ClientCard->CardId);
    BoardPlayer::Controller()->ReceiveCardCommandState(list);
    table.Run(seconds);
}

TEST(Choices, APressThatIsOlderThanTheRowMarksACard) {
    InputTable table;
    const auto kind = static_cast<int32_t>(CustomCardUiType::DrawOne);
    Ask(table, kind, 3);
    const Ref<Card3D> card = table.Board().CurrentCustomUI->GetComponent<CardRowChoice>()->Cards().at(0);
    const Vector2 point(table.Board().InputCamera->WorldToScreen(card->Transform().Position()));
    table.PressMouse(point);
    // Replaces the row while the button is held. The run is cut to 0.1 because a press held for
    // 0.3 no longer counts as a click.
    Ask(table, kind, 3, 0.1);
    table.ReleaseMouse(point);
    table.Run(0.1);
    EXPECT_TRUE(table.Find("Contents/ConfirmButton"));
}

TEST(Choices, EveryKindOpensAndABrokenOneIsLogged) {
    InputTable table;
    auto ask = [&](int32_t kind, int32_t offers) { Ask(table, kind, offers); };
    // Starts at 1, as 0 means that a command has no question. Twelve offers are enough for each
    // kind, among them the one that needs three groups of four.
    for (int32_t kind = 1; kind < static_cast<int32_t>(CustomCardUiType::Count); kind++) {
        ask(kind, 12);
        EXPECT_TRUE(table.Board().CurrentCustomUI) << kind;
    }
    EXPECT_EQ(table.TakeErrors(), std::vector<std::string>());

    // Too few offers, and a kind that doesn't exist.
    ask(static_cast<int32_t>(CustomCardUiType::Fabricate), 5);
    EXPECT_FALSE(table.TakeErrors().empty());
    ask(40, 0);
    // Exactly one line: the errors of the question before were already taken by the check above.
    EXPECT_EQ(table.TakeErrors().size(), 1);
}

TEST(Choices, AQuestionOfAnUnknownKindCostsOnlyALogLine) {
    TestClient client;
    auto choices = client.Add<CustomCommandController>();
    choices->Initialize(*client.Add<BoardState>());
    for (int32_t kind : {-1, 3, 17}) {
        auto commands = std::make_shared<CommandStates>();
        commands->Add()->set_custom_card_ui_enum(kind);
        // No window is made, and the whole list of errors is compared, so each unknown kind must
        // log one line with its own number and nothing else.
        EXPECT_FALSE(choices->CreateCommandUi(commands, Side::Player));
        EXPECT_EQ(client.TakeErrors(), std::vector{Format("Unknown Custom Command UI requested. {0}", kind)});
    }
}
