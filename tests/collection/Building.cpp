/*
 * Covers the building of decks, from free names and cost counts to adding and removing cards,
 * saving, cancelling, leaving and decks for events. Many tests open or make a deck, press cards in
 * the grid or rows in the deck, leave by DeckBuilderDoneButton or DeckBuilderCancelButton, answer
 * what is asked and wait for DeckPane. AnswerOnce puts another answer in place of a backend reply
 * and has to be set before the press that sends the request. Fetch gets the decks from the backend
 * again, so checks after it tell what was really saved.
 */
#include <numeric>

#include "assets/UIResourceManager.h"
#include "base/Preferences.h"
#include "collection/DeckEditorState.h"
#include "collection/decks/DeckLooks.h"
#include "collection/decks/DeckPickerWin.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/device/Clipboard.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Toggle.h"
#include "localserver/collection/PlayerDecks.h"
#include "services/features/collection/UnfinishedDecks.h"
#include "services/features/matches/Events.h"
#include "tests/collection/Library.h"
#include "tests/support/ui/TestGamepad.h"
#include "ui/settings/SettingsManager.h"

namespace {

// Three to play with, and a locked one.
constexpr size_t StartingDecks = 4;

// The next count is looked for from the one in the name: "Aggro" tries 1, which is taken, then 2,
// while "Aggro (3)" goes on to 4 although 2 is free. A name is not handed back just because it is
// free: "Aggro (x)" is not among the existing ones and still gets a count. Past 2147483647 an int
// would overflow, so counting begins anew with the bare name.
TEST(DeckNames, GetTheNextFreeCount) {
    const struct {
        const char* Case;
        const char* Name;
        std::vector<std::string> Existing;
        const char* Unique;
    } cases[] = {
        {"a gap is filled", "Aggro", {"Aggro", "Aggro (1)", "Aggro (3)"}, "Aggro (2)"},
        {"a count goes on", "Aggro (3)", {"Aggro", "Aggro (1)", "Aggro (3)"}, "Aggro (4)"},
        {"a leading zero", "Aggro", {"Aggro (1)", "Aggro (01)", "Aggro (2)"}, "Aggro (3)"},
        {"the last count begins anew", "Aggro (2147483647)", {"Aggro (2147483647)"}, "Aggro"},
        {"as does one beyond it", "Aggro (99999999999)", {"Aggro"}, "Aggro (1)"},
        {"no count", "Aggro (x)", {"Aggro (1)"}, "Aggro (x) (1)"},
    };
    for (const auto& one : cases)
        EXPECT_EQ(UIDeckUtils::GenerateUniqueDeckName(one.Name, one.Existing), one.Unique) << one.Case;
    // The digits are kept as they are written, with the leading zero; brackets without a number
    // give "0".
    EXPECT_EQ(UIDeckUtils::ExtractCountAsString("Aggro (03)"), "03");
    EXPECT_EQ(UIDeckUtils::ExtractCountAsString("Aggro (x)"), "0");
}

TEST(Building, TheLastPlaceCountsAllCardsThatCostMore) {
    Library game;
    // Starts with the id 0, which belongs to no card and must not be counted.
    std::vector<int32_t> cards = {0};
    for (const Ptr<Card>& card : GameManager::Instance().GetCollectionCardList())
        cards.push_back(card->ResourceId.Id);
    const std::vector<int32_t> all = UIDeckUtils::GetDeckMagicaCosts(cards, 20);
    const std::vector<int32_t> few = UIDeckUtils::GetDeckMagicaCosts(cards, 3);
    // With three places, the first two hold the costs 0 and 1, and the third holds the sum of the
    // longer list from 2 on.
    EXPECT_EQ(few, (std::vector{all[0], all[1], std::accumulate(all.begin() + 2, all.end(), 0)}));
    // The sum starts at 1 to make up for the id 0. With 100 cards the list has 101 ids, the places
    // add up to 100, and 1 + 100 fits again.
    EXPECT_EQ(std::accumulate(few.begin(), few.end(), 1), int(cards.size())) << "One id is no card's.";
}

// Follows a deck that has no name or picture chosen by the player: both go with its attributes
// until it is finished, saved and read back from the backend.
TEST(Building, ANewDeckIsBuiltByHandFinishedAndKept) {
    Library game;
    game.NewDeck();
    game.Look("NewDeck");
    // Three copies go into the deck and the fourth press brings up the question about the limit.
    // With the next card the count is therefore 04.
    for (int i = 0; i < 4; i++)
        game.Press(game.CardOnPage("coal_scrapper"));
    EXPECT_TRUE(game.IsAsked("deckbuilder.ui.cardmax.header"));
    game.Reply();
    std::string firstName = game.OpenDeck()->DisplayName();
    int32_t firstArt = game.OpenDeck()->artTypeHash;

    game.Drag(game.CardOnPage("reed_rat"), game.Find("DeckCardsPane"));
    EXPECT_EQ(game.TextOf("_cardCountText"), "04/50");
    // The second card brings another attribute, so the automatic name and picture both change.
    EXPECT_NE(game.OpenDeck()->DisplayName(), firstName);
    const int32_t artOfBoth = game.OpenDeck()->artTypeHash;
    EXPECT_NE(artOfBoth, firstArt);
    game.Press("DeckCardsPane/_activeDeckTile");
    game.Press("_buttonNextImage");
    game.Press("_closeButton");
    EXPECT_NE(game.OpenDeck()->artTypeHash, artOfBoth);
    // Pressing a row takes one copy out. This was the only card of its attribute, so the name goes
    // back to the one for the first attribute.
    game.Press(game.Row("reed_rat"));
    EXPECT_EQ(game.OpenDeck()->DisplayName(), firstName) << "names an attribute that has left";
    game.Drag(game.CardOnPage("reed_rat"), game.Find("DeckCardsPane"));
    // The picture chosen by hand was dropped when the attribute left. When the attribute returns,
    // the automatic picture for both is back, not the chosen one.
    EXPECT_EQ(game.OpenDeck()->artTypeHash, artOfBoth) << "shows what suits other attributes";
    game.Press("CancelButton");
    EXPECT_FALSE(game.HasTab(ColorSubType::Willpower));

    game.Press(game.Row("coal_scrapper"));
    Vector2 row = TestClient::Place(game.Row("coal_scrapper")).Position;
    // Dragging a row out to the left removes a copy just as a press does: four cards, one pressed
    // and one dragged away, leave two.
    game.Drag(row, Vector2(row.x - 500, row.y));
    EXPECT_EQ(game.TextOf("_cardCountText"), "02/50");
    game.MoveMouse(game.Row("reed_rat"));
    game.Run(1.5);
    game.Look("RowPreview");

    // The id is noted because no deck is open any more after Done.
    int64_t id = game.OpenDeck()->id;
    game.Press("DeckBuilderDoneButton");
    // A deck with 2 of 50 cards makes Done ask first. Agreeing has it filled up, which is why 50
    // cards and a valid deck are expected.
    game.Reply();
    ASSERT_TRUE(game.See("DeckPane"));
    game.Fetch();
    EXPECT_EQ(UIDeckUtils::FindDeck(id)->TotalCardsOwned(), 50);
    EXPECT_TRUE(UIDeckUtils::FindDeck(id)->isValid);
}

// A deck of neutral cards alone has a name of its own, which gives way once a card with an
// attribute joins. Taking the neutral card out again also counts as a change of attributes and
// drops the picture chosen by hand.
TEST(Building, ADecksNameAndPictureFollowItsAttributesAlsoTheNeutralOne) {
    Library game;
    game.Own("tin_servant", 3);
    game.NewDeck();
    game.Press(game.CardOnPage("tin_servant"));
    EXPECT_EQ(game.OpenDeck()->DisplayName(), Localized("deckEditor.autoDeckName.Neutral"));
    game.Press(game.CardOnPage("coal_scrapper"));
    const std::string ofStrength = game.OpenDeck()->DisplayName();
    EXPECT_NE(ofStrength, Localized("deckEditor.autoDeckName.Neutral"));
    game.Press(game.CardOnPage("reed_rat"));
    const int32_t artOfBoth = game.OpenDeck()->artTypeHash;
    game.Press("DeckCardsPane/_activeDeckTile");
    game.Press("_buttonNextImage");
    game.Press("_closeButton");
    EXPECT_NE(game.OpenDeck()->artTypeHash, artOfBoth);
    game.Press(game.Row("tin_servant"));
    EXPECT_EQ(game.OpenDeck()->artTypeHash, artOfBoth);
    game.Press(game.Row("reed_rat"));
    EXPECT_EQ(game.OpenDeck()->DisplayName(), ofStrength);
}

TEST(Building, RowsMakeRoomForACardThatIsCarriedToThem) {
    Library game;
    // Which row comes before the new one can depend on the card names, so the language is fixed.
    game.SpeakEnglish();
    game.Own("whetstone", 1);
    game.Open(game.KettleCharge());
    const Vector2 card = TestClient::Place(game.CardOnPage("whetstone")).Position;
    const Vector2 deck = TestClient::Place(game.Find("DeckCardsPane")).Position;
    // The button stays down through all the moves and the Fetch, until ReleaseMouse; in between
    // the card is being carried.
    game.PressMouse(card);
    for (float way : {0.2f, 0.6f, 1.f})
        game.MoveMouse(Lerp(card, deck, way));
    game.Step();
    const Ref<SceneObject> gap = game.Find("_gap");
    ASSERT_TRUE(gap);
    const int place = gap->SiblingIndex();
    // The gap opens directly after this row, where the card would be sorted in.
    EXPECT_EQ(game.Row("nettle_dart")->SiblingIndex(), place - 1);
    // New data from the backend in the middle of carrying must not remove or move the gap.
    game.Fetch();
    EXPECT_TRUE(gap->IsActive()) << "The backend has told of the deck anew.";
    EXPECT_EQ(gap->SiblingIndex(), place);
    game.ReleaseMouse(deck);
    game.Step();
    EXPECT_FALSE(gap->IsActive());
    // The new row takes exactly the place that the gap had shown.
    EXPECT_EQ(game.Row("whetstone")->SiblingIndex(), place);
}

TEST(Building, ADoubleClickOnlyOpensOrClosesADeck) {
    Library game;
    game.Run(1);
    auto doubleClick = [&](const Ref<SceneObject>& object) {
        // The place is worked out once, so the second click hits whatever has come to lie there
        // after the first.
        Vector2 place = TestClient::Place(object).Position;
        for (int click = 0; click < 2; click++) {
            game.Click(place);
            game.Run(0.15);
        }
        game.Run(1);
    };
    doubleClick(game.Tile(game.KettleCharge()));
    // A second click that reached the opened deck and took out a card would show 49.
    EXPECT_EQ(game.TextOf("_cardCountText"), "50/50");
    doubleClick(game.Find("DeckBuilderDoneButton"));
    EXPECT_TRUE(game.Find("DeckPane"));
    // The second click on Done must not start a new deck, whose button appears at the same place.
    EXPECT_EQ(game.Decks().size(), StartingDecks);
}

TEST(Building, ADeckGetsANameAndArtInItsView) {
    Library game;
    game.Open(game.KettleCharge());
    int32_t art = game.OpenDeck()->artTypeHash;
    game.Press("_activeDeckTile");
    // Phones do not open their keyboard by themselves.
    if (game.IsPhone()) {
        game.Press("_deckNameInput");
        // Selects the whole name, so that what is typed next replaces it.
        game.PressKey(Key::A, {Key::LeftControl});
    }
    game.Type("x");
    EXPECT_EQ(game.OpenDeck()->DisplayName(), "x");
    game.PressKey(Key::Backspace);
    // With the field empty again, the deck goes back to the name it had and is not left without
    // one.
    EXPECT_EQ(game.OpenDeck()->DisplayName(), game.KettleCharge());
    game.Type("My Kettle");
    game.Press("_buttonNextImage");
    // Pressing a tile in the view takes that card out of the deck, so 50 becomes 49 and the deck
    // is invalid until FinishButton fills it.
    game.Press("DeckViewWin/Tiles");
    EXPECT_EQ(game.TextOf("DeckViewWin/_cardCountText"), "49/50");
    EXPECT_TRUE(game.See("DeckViewWin/InvalidIcon"));
    game.Press("FinishButton");
    game.Settle();
    EXPECT_FALSE(game.Find("DeckViewWin/InvalidIcon"));
    game.Look("DeckView");
    game.Press("_deckNameInput");
    game.PressKey(Key::A, {Key::LeftControl});
    // This looks like text markup but has to be kept letter for letter; the deck is looked up by
    // the same string after saving.
    game.Type("</noparse><b>Mine");
    game.PressKey(Key::Return);
    game.Press("DeckViewWin/_closeButton");
    game.Press("DeckBuilderDoneButton");
    ASSERT_TRUE(game.See("DeckPane"));

    game.Fetch();
    ASSERT_TRUE(game.DeckNamed("</noparse><b>Mine"));
    EXPECT_NE(game.DeckNamed("</noparse><b>Mine")->artTypeHash, art);
}

// The picture is chosen in the deck's view and the cards are taken out in that same view. The
// choice must then stay, while the automatic name still follows the attributes. Had the cards been
// taken out after closing the view, the picture would have changed back, as in the tests above.
TEST(Building, InADecksViewOnlyWhatWasChosenThereOutlastsItsAttributes) {
    Library game;
    game.Own("tin_servant", 1);
    game.NewDeck();
    game.Press(game.CardOnPage("coal_scrapper"));
    const std::string ofStrength = game.OpenDeck()->DisplayName();
    game.Press(game.CardOnPage("reed_rat"));
    game.Press(game.CardOnPage("tin_servant"));
    game.Press("DeckCardsPane/_activeDeckTile");
    game.Press("_buttonNextImage");
    const int32_t chosen = game.OpenDeck()->artTypeHash;
    auto takeOut = [&](std::string_view card) {
        // Looks at the view's own rows alone, as the builder behind it shows the same cards. The
        // card must have a row there, because the result is used unchecked.
        const auto rows = game.All<DeckCardSmall>("DeckViewWin");
        game.Press(
            &(*std::ranges::find(rows, game.IdOf(card), [](const auto& row) { return row->GetCardId(); }))->Object());
    };
    takeOut("tin_servant");
    takeOut("reed_rat");
    EXPECT_EQ(game.TextOf("_deckNameInput"), ofStrength);
    game.Press("DeckViewWin/_closeButton");
    EXPECT_EQ(game.OpenDeck()->DisplayName(), ofStrength);
    EXPECT_EQ(game.OpenDeck()->artTypeHash, chosen);
}

TEST(Building, LookingAtADeckKeepsItsLongName) {
    // 38 characters with a count at the end. Nothing is typed in the view, so whatever its field
    // makes of such a name must not reach the deck.
    const std::string name = "The Slow and Steady Kettle Parade (12)";
    Library game;
    game.DeckNamed(game.KettleCharge())->SetDisplayName(name);
    game.Open(game.KettleCharge());
    game.Press("_activeDeckTile");
    ASSERT_TRUE(game.See("DeckViewWin"));
    game.Press("DeckViewWin/_closeButton");
    EXPECT_EQ(game.OpenDeck()->DisplayName(), name);
}

TEST(Building, DecksAreCopiedExportedImportedAndDeleted) {
    Library game;
    // The toggle makes the next press on a tile copy the deck instead of opening it; exporting and
    // deleting work the same way.
    game.Press("CopyDeckToggle");
    game.Press(game.Tile(game.KettleCharge()));
    ASSERT_TRUE(game.IsAsked("deckbuilder.ui.copyDeck.header"));
    game.Look("Copied");
    game.Reply();
    ASSERT_TRUE(game.Tile(game.KettleCharge() + " (1)"));
    EXPECT_FALSE(game.Find("CopyDeckToggle/selectedGraphic")) << "It no longer waits for a deck.";

    game.Press("ExportDeckToggle");
    game.Press(game.Tile(game.KettleCharge() + " (1)"));
    game.Reply();
    // The exported code is on the clipboard, so starting a new deck asks whether to import it, and
    // agreeing gives a full deck.
    game.NewDeck();
    game.Reply();
    EXPECT_EQ(game.TextOf("_cardCountText"), "50/50");
    game.Press("DeckBuilderDoneButton");
    ASSERT_TRUE(game.See("DeckPane"));

    game.Press("DeleteDeckToggle");
    game.Look("Chooser");
    game.Press(game.Tile(game.KettleCharge() + " (1)"));
    game.Reply();
    game.Settle();
    game.Fetch();
    // The four decks from the start, plus the copy and the imported one, less the copy that was
    // deleted.
    EXPECT_EQ(game.Decks().size(), StartingDecks + 1);
    EXPECT_EQ(std::ranges::count_if(game.Decks(), [](const auto& deck) { return deck->isValid; }), 4)
        << "all but the locked one";
}

TEST(Building, ADamagedDeckCodeIsTold) {
    Library game;
    // This is taken for a deck code, so the new deck offers to import it. The failure is told only
    // after the player has agreed.
    Clipboard::SetText("KXzzzzzzzzzz");
    game.NewDeck();
    game.Reply();
    EXPECT_TRUE(game.IsAsked("deck.import.title.error.import.failed"));
}

TEST(Building, CancelRemovesAnEmptyNewDeckAndUndoesEdits) {
    Library game;
    // The deletion that works comes first and leaves the number of decks as it was for the round
    // in which it fails.
    for (bool isDeleted : {true, false}) {
        game.NewDeck();
        if (!isDeleted)
            game.AnswerOnce("/Inventory/deleteDeck", {.Status = 500});
        game.Press("DeckBuilderCancelButton");
        if (!isDeleted)
            game.Reply();
        ASSERT_TRUE(game.See("DeckPane"));
        // A deck that the backend could not delete stays in the list: 4 decks after the first
        // round, 4 + 1 after the second.
        EXPECT_EQ(game.Decks().size(), StartingDecks + !isDeleted);
    }

    game.Open(game.KettleCharge());
    game.Press(game.Row("coal_scrapper"));
    const int32_t art = game.OpenDeck()->artTypeHash;
    game.Press("_activeDeckTile");
    game.Press("_buttonNextImage");
    game.Press("DeckBuilderCancelButton");
    ASSERT_TRUE(game.See("DeckPane"));
    EXPECT_EQ(game.DeckNamed(game.KettleCharge())->TotalCardsOwned(), 50);
    // Cancel brings back the picture as well as the card that was taken out.
    EXPECT_EQ(game.DeckNamed(game.KettleCharge())->artTypeHash, art);
}

TEST(Building, EachVisitOpensTheDeckThatWasAskedFor) {
    Library game;
    // Leaves for the main menu, runs the given way of opening and waits for the editor, so each
    // way is tried on a fresh visit.
    auto comeBack = [&](const std::function<void()>& open) {
        game.Press("_backBtn");
        ASSERT_TRUE(game.Reach("MainMenu"));
        open();
        ASSERT_TRUE(game.Reach("DeckEditorState"));
    };
    // The last deck of the list is the locked one, so the list of decks is shown instead of an
    // open deck.
    comeBack([&] { DeckEditorState::Open(game.Decks().back()->id); });
    EXPECT_TRUE(game.Find("DeckPane")) << "A locked deck stays shut.";

    comeBack([&] { DeckEditorState::Open(game.DeckNamed(Localized("deck.bottled_weather.name"))->id); });
    EXPECT_EQ(game.TextOf("_activeDeckTile/DeckNameText"), Localized("deck.bottled_weather.name"));
    game.PressKey(Key::Escape);
    EXPECT_FALSE(game.See("DeckPane", 1)) << "Only its buttons close a deck.";
    game.Press("DeckBuilderDoneButton");
    ASSERT_TRUE(game.See("DeckPane"));

    comeBack(&DeckEditorState::OpenNewDeck);
    EXPECT_EQ(game.TextOf("_cardCountText"), "00/50");
}

TEST(Building, WhoeverIsLedAwayComesBackToTheListWithTheirChanges) {
    for (bool isSaved : {true, false}) {
        SCOPED_TRACE(isSaved);
        Library game;
        game.Open(game.KettleCharge());
        game.Press(game.Row("coal_scrapper"));
        // Just the first save fails. The one that is sent by itself afterwards gets the backend's
        // usual answer.
        if (!isSaved)
            game.AnswerOnce("/Inventory/saveDeck_v2", {.Status = 500});
        game.Press("_friendsBtn");
        game.Press("OwnProfile");
        if (!game.IsPhone())
            game.Press("_avatarBtn");
        // On a phone the way ends at the profile; on a desktop the avatar button there leads one
        // step further.
        ASSERT_TRUE(game.Reach(game.IsPhone() ? "PlayerProfileState" : "AvatarPickerState"));
        EXPECT_FALSE(game.Find("_friendsPanel"));
        game.Fetch();
        // A deck whose save failed stays marked as changed even after the backend's decks were
        // read again, so the edit is not overwritten.
        EXPECT_EQ(game.DeckNamed(game.KettleCharge())->isDirty, !isSaved);
        game.Run(5);
        EXPECT_FALSE(game.DeckNamed(game.KettleCharge())->isDirty) << "It was sent again.";
        game.PressKey(Key::Escape);
        ASSERT_TRUE(game.Reach("DeckEditorState"));
        // Coming back shows the list and not the deck that was open before.
        ASSERT_TRUE(game.Find("DeckPane"));
        game.Open(game.KettleCharge());
        EXPECT_EQ(game.TextOf("_cardCountText"), "49/50");
        game.TakeErrors();
    }
}

// Neither Done nor Cancel is pressed before the client restarts, so the new name and the removed
// card can be there afterwards only if unsaved edits are kept across the restart.
TEST(Building, UnsavedChangesOutliveTheRestartOfTheClient) {
    Library game;
    // Goes from the start of the client back into the collection, past the quest window, and opens
    // the deck by its new name.
    auto findDeck = [&] {
        game.See("SplashWin");
        game.Press("QuestWin/_background");
        game.Enter();
        game.Open("Mine");
        return game.TextOf("_cardCountText");
    };
    game.Open(game.KettleCharge());
    game.Press("_activeDeckTile");
    if (game.IsPhone()) {
        game.Press("_deckNameInput");
        game.PressKey(Key::A, {Key::LeftControl});
    }
    game.Type("Mine");
    game.Press("DeckViewWin/Tiles");
    // After an hour without a press it starts anew.
    game.SetClocksForward(3601);
    game.MoveMouse(Vector2(1, 1));
    // Confirms the message that comes up after the hour, and the client starts again.
    game.Press("_buttonConfirm");
    EXPECT_EQ(findDeck(), "49/50");
}

TEST(Building, ANewLanguageIsConfirmedWhileADeckIsOpen) {
    Library game;
    game.Open(game.KettleCharge());
    game.Press("_optionsBtn");
    ASSERT_TRUE(game.See("OptionsWin"));
    auto languages = game.Find("OptionsWin")->GetComponentInChildren<Dropdown>();
    // Picks a value that differs from the current one: 1 if that is 0, otherwise 0.
    const int before = languages->Value(), other = before == 0 ? 1 : 0;
    languages->SetValue(other);
    ASSERT_TRUE(game.IsAsked("currency.overflowConfirm.title"));
    game.Look("LanguageWithOpenDeck");
    game.Reply("_buttonCancel");
    // Declining has to set the dropdown back too, not just leave the language alone.
    EXPECT_EQ(languages->Value(), before);
    EXPECT_TRUE(game.OpenDeck());

    languages->SetValue(other);
    game.Reply();
    EXPECT_TRUE(game.See("SplashWin"));
}

// A deck that was saved with one card and then emptied by hand is not a new empty deck, so Cancel
// must bring its card back and not delete it.
TEST(Building, CancelKeepsASavedDeckWhenTheBackendFails) {
    Library game;
    game.NewDeck();
    game.Press(game.CardOnPage("coal_scrapper"));
    game.Press("DeckBuilderDoneButton");
    // Declines to have the deck filled up. It is then saved with its single card, and the player
    // is told that it is invalid.
    game.Reply("_buttonCancel");
    ASSERT_TRUE(game.IsAsked("deckbuilder.ui.saveDeck.invalid.header"));
    game.Reply();

    std::string name = game.Decks().front()->DisplayName();
    game.Open(name);
    game.Press(game.Row("coal_scrapper"));
    // Makes the reading of the deck list fail, which Cancel relies on to undo the edit.
    game.AnswerOnce("/Inventory/list_v2", {.Status = 500});
    game.Press("DeckBuilderCancelButton");
    ASSERT_TRUE(game.See("DeckPane"));
    // The list has to be read successfully before the decks can be counted.
    ASSERT_TRUE(game.Until([] { return bool(UIDeckUtils::ReadyInventory()); }));
    EXPECT_EQ(game.Decks().size(), StartingDecks + 1);
    EXPECT_EQ(game.DeckNamed(name)->TotalCardsOwned(), 1);
    game.TakeErrors();
}

TEST(Building, ASaveThatFailsIsToldAndKeepsTheChanges) {
    Library game;
    game.Open(game.KettleCharge());
    game.Press(game.Row("coal_scrapper"));
    // Who has heard nothing does not know whether it was saved.
    for (auto [reply, title] :
         {std::pair(ServerReply{.Body = R"({"resultCode": 33})"}, "deckbuilder.ui.saveFailed.header"),
          {ServerReply{.Status = 500}, "error.generic.title"}}) {
        game.AnswerOnce("/Inventory/saveDeck_v2", reply);
        game.Press("DeckBuilderDoneButton");
        // Declines to have the 49 cards filled up, so the deck is saved as it is and meets the
        // prepared answer.
        game.Reply("_buttonCancel");
        EXPECT_TRUE(game.IsAsked(title));
        game.Reply();
        ASSERT_TRUE(game.See("DeckPane"));
        // Opening the deck again must show the edit still there after either failure, ready for
        // another try.
        game.Open(game.KettleCharge());
        EXPECT_EQ(game.TextOf("_cardCountText"), "49/50");
    }
    // No answer is prepared this time, so the save works and what is told is merely that 49 cards
    // make no valid deck.
    game.Press("DeckBuilderDoneButton");
    game.Reply("_buttonCancel");
    EXPECT_TRUE(game.IsAsked("deckbuilder.ui.saveDeck.invalid.header"));
    game.Reply();
    EXPECT_TRUE(game.See("DeckPane"));
    game.TakeErrors();
}

TEST(Building, ADeckThatTheCollectionCannotFillNamesWhatIsMissing) {
    Library game;
    // Empties the collection, so that the three copies given next are all there is to fill the
    // deck with.
    game.Backend.ChangeAccount(game.Ouid).owned.cards.clear();
    game.Own("coal_scrapper", 3);
    game.NewDeck();
    game.Press(game.CardOnPage("coal_scrapper"));
    game.Press("FinishButton");
    ASSERT_TRUE(game.IsAsked("deckbuilder.finishdeckfail.header"));
    game.Look("NotEnoughCards");
    EXPECT_EQ(game.TextOf("_genericBodyText"), Localized("cards.colorFilter.tooltip.Strength.notEnoughCards"));
    // A deck that cannot be filled is left as it was, not filled in part.
    EXPECT_EQ(game.TextOf("_cardCountText"), "01/50");
}

TEST(Building, TheLastCardOfThreeAttributesGoesAfterAQuestion) {
    Library game;
    game.Own("harvest_fair", 1);
    game.NewDeck();
    for (const char* card : {"harvest_fair", "coal_scrapper"})
        game.Press(game.CardOnPage(card));
    // With harvest_fair in it the deck holds 75 cards, without it 50. Declining comes first, since
    // the card has to be there for the second question: 02/75 stays, then 01/50 is left.
    for (auto [answer, count] : {std::pair("_buttonCancel", "02/75"), {"_buttonConfirm", "01/50"}}) {
        game.Press(game.Row("harvest_fair"));
        game.Look("LastOfThree");
        game.Reply(answer);
        EXPECT_EQ(game.TextOf("_cardCountText"), count);
    }
}

TEST(Building, QuittingWarnsOfUnsavedChanges) {
    Library game;
    game.NewDeck();
    game.Press(game.CardOnPage("coal_scrapper"));
    SettingsManager::Instance()->ShowQuitConfirmationPopup();
    ASSERT_TRUE(game.IsAsked("exitApplication.confirm.title"));
    // The question before quitting speaks of unsaved changes because the deck has a card in it.
    EXPECT_EQ(game.TextOf("_genericTopBodyText"), Localized("logout.confirm.unsavedDeckChangesMessage"));
}

TEST(Building, QuittingDeletesAnEmptyDeckFirst) {
    Library game;
    game.NewDeck();
    SettingsManager::Instance()->ShowQuitConfirmationPopup();
    ASSERT_TRUE(game.IsAsked("exitApplication.confirm.title"));
    game.Press("_buttonConfirm");
    EXPECT_TRUE(game.Until([&] { return game.HasLogged("QuitApplication"); }));
    // This is checked without waiting, right after the quitting was logged, so the backend's
    // answer to the deletion must have come before it.
    EXPECT_TRUE(game.HasLogged("DeleteDeck callback success:True"));
}

// Goes through crafting a card, editing a deck and leaving with the buttons of a gamepad alone.
// Each step starts from the selection that the one before it left, so the order and the directions
// belong together.
TEST(Building, TheGamepadCraftsEditsAndLeaves) {
    Library game({.Prepare = [](TestGame&) {
        Preferences::SetInt("IsSwitchPrototypeTest", 1);
        // Its steps follow the order of the English names.
        Preferences::SetInt("CurrentLanguage", static_cast<int>(LocalizedLanguage::en_US));
    }});
    if (game.IsPhone())
        GTEST_SKIP() << "There decks and rows lie side by side, and its steps lead past them.";
    TestGamepad gamepad(game);
    auto press = [&](SDL_GameControllerButton button) {
        gamepad.Press(button);
        game.Run(0.7);
    };
    auto moveTo = [&](const Ref<SceneObject>& goal, SDL_GameControllerButton direction) {
        // Being on something inside the goal counts too, so a whole list or pane can be a goal.
        auto isThere = [&] { return Selection::Current() && Selection::Current()->IsOrLiesUnder(*goal); };
        // Presses one direction until the goal is reached. The limit of 30 ends the search when
        // the goal does not lie that way.
        for (int step = 0; step < 30 && !isThere(); step++)
            press(direction);
        ASSERT_TRUE(isThere()) << goal->Name();
    };
    auto choose = [&](const Ref<SceneObject>& goal, SDL_GameControllerButton direction) {
        moveTo(goal, direction);
        press(SDL_CONTROLLER_BUTTON_A);
    };
    moveTo(game.Find("DeckTileScrollRect"), SDL_CONTROLLER_BUTTON_DPAD_UP);
    choose(game.Find("CollectionPane/CardHolder"), SDL_CONTROLLER_BUTTON_DPAD_LEFT);
    moveTo(game.Find("_sellButton"), SDL_CONTROLLER_BUTTON_DPAD_DOWN);
    choose(game.Find("_purchaseButton"), SDL_CONTROLLER_BUTTON_DPAD_UP);
    press(SDL_CONTROLLER_BUTTON_B);
    // The purchase is confirmed by the backend's account, where the gems must have gone down by
    // the price of a common card.
    ASSERT_TRUE(game.Until([&] {
        return game.Owned().Amount(LocalServer::Currency::gems) == Library::StartGems - Library::PriceOfCommon;
    }));
    game.Settle();

    moveTo(game.Find("DeckTileScrollRect"), SDL_CONTROLLER_BUTTON_DPAD_RIGHT);
    choose(game.Tile(Localized("deck.bottled_weather.name")), SDL_CONTROLLER_BUTTON_DPAD_UP);
    moveTo(game.Find("DeckCardsPane/_deckCardTilesScrollRect"), SDL_CONTROLLER_BUTTON_DPAD_UP);
    // Its card lies beside it.
    choose(game.Row("marsh_lightning"), SDL_CONTROLLER_BUTTON_DPAD_UP);
    EXPECT_EQ(game.TextOf("_cardCountText"), "49/50");
    // The card that was just taken out is selected in the grid and pressed, which puts it back: 49
    // becomes 50.
    choose(game.Find("CollectionPane/CardHolder"), SDL_CONTROLLER_BUTTON_DPAD_LEFT);
    EXPECT_EQ(game.TextOf("_cardCountText"), "50/50");
    moveTo(game.Find("DeckCardsPane/_deckCardTilesScrollRect"), SDL_CONTROLLER_BUTTON_DPAD_RIGHT);
    choose(game.Find("_activeDeckTile"), SDL_CONTROLLER_BUTTON_DPAD_UP);
    ASSERT_TRUE(game.See("DeckViewWin"));
    // B goes back one level: here it closes the view and leaves the deck open, and in the list of
    // decks further down it leads to the main menu.
    press(SDL_CONTROLLER_BUTTON_B);
    ASSERT_TRUE(game.See("DeckCardsPane"));
    choose(game.Find("DeckBuilderDoneButton"), SDL_CONTROLLER_BUTTON_DPAD_DOWN);
    ASSERT_TRUE(game.See("DeckPane"));
    game.Settle();
    press(SDL_CONTROLLER_BUTTON_B);
    EXPECT_TRUE(game.Reach("MainMenu"));
}

TEST(Building, ASecondPressOnDoneBeginsNoDeck) {
    Library game;
    const size_t count = game.Decks().size();
    game.Open(game.KettleCharge());
    // Keeps the place and not the button, because the second press is meant for whatever stands
    // there once the deck has closed.
    const TestClient::Place done = game.Find("DeckBuilderDoneButton");
    game.Press("DeckBuilderDoneButton");
    ASSERT_TRUE(game.See("ButtonNewDeck"));
    game.Run(0.2);
    game.PressAt(done);
    // Comes 0.2 s after the new-deck button has appeared where Done was, so it counts as part of
    // the earlier press and must do nothing.
    game.Run(0.5);
    EXPECT_EQ(game.Decks().size(), count);
    // The same place works half a second later, which shows that the press was ignored for its
    // time and not because it missed.
    game.PressAt(done);
    EXPECT_TRUE(game.Until([&] { return game.Decks().size() > count; }));
}

TEST(Building, AtTheLimitNoDeckIsMadeOrCopied) {
    Library game;
    LocalServer::PlayerDecks decks(game.Backend, game.Ouid);
    int64_t last = 0;
    // Adds decks until the backend gives no id any more. Removing the last one then leaves room
    // for exactly one.
    while (const auto id = decks.Add("Spare"))
        last = *id;
    decks.Remove(last);
    game.Fetch();
    game.Press("CopyDeckToggle");
    game.Press(game.Tile(game.KettleCharge()));
    // This copy takes the last free place, so the new deck and the second copy below must both be
    // turned down.
    game.Reply();
    game.Press("ButtonNewDeck");
    EXPECT_TRUE(game.IsAsked("collection.fulldeckslots.title"));
    EXPECT_EQ(game.TextOf("_genericBodyText"),
              FormatLocalized(Localized("collection.fulldeckslots.message"), LocalServer::PlayerDecks::MostDecks));
    game.Reply();
    game.Press("CopyDeckToggle");
    game.Press(game.Tile(game.KettleCharge()));
    EXPECT_TRUE(game.IsAsked("collection.fulldeckslots.title"));
}

// Makes a new deck for an event that lends cards and has rules.
void BuildForEvent(Library& game) {
    game.NewDeck();
    EventDescriptionStruct& event = *UIDeckUtils::CurrentEvent();
    event.isRegistered = event.allowUnownedCards = true;
    event.deckRulesDisallowedCosts = {1, 3};
    event.deckRulesAllowedRarities = {"Common"};
    // Names a card that is allowed although its cost of 1 is among the forbidden ones.
    event.deckRulesCardTypeWhitelists = {game.IdOf("coal_scrapper")};
    // Event and deck have to refer to each other, so the deck must be open before this can be set.
    event.builtDeckId = game.OpenDeck()->id;
    game.OpenDeck()->eventId = event.eventId;
    game.OpenDeck()->allowUnownedCards = true;
}

TEST(Building, AnEventsDeckWithoutArtShowsTheUsualPicture) {
    Library game;
    BuildForEvent(game);
    // The backend gives it no art.
    game.OpenDeck()->artTypeHash = 0;
    game.Press("_activeDeckTile");
    for (const char* picture : {"DeckViewWin/_deckImage", "DeckViewWin/_deckTile/BackgroundImage"}) {
        const Ref<Image> image = game.Find(picture)->GetComponent<Image>();
        // The picture can arrive late, so this waits until the sprite is no longer the one for
        // invalid images.
        EXPECT_TRUE(game.Until([&] { return image->Sprite() != UIResourceManager::Instance()->invalidImageSprite; }));
    }
    game.Look("EventDeckView");
    game.Press("DeckViewWin/_closeButton");
}

TEST(Building, AnEventLendsCardsAndHidesWhatItForbids) {
    Library game;
    BuildForEvent(game);
    EXPECT_EQ(UnfinishedDecks::Find().EmptyDeckId, 0) << "Whoever leaves would delete it, and with it the event.";

    game.Press(game.CardOnPage("coal_scrapper"));
    // The player owns none. Whether the rules allow it is for the backend to say.
    game.Press(game.CardOnPage("champion_ox"));
    EXPECT_EQ(game.TextOf("_cardCountText"), "02/50");
    EXPECT_TRUE(game.Row("champion_ox"));
    // On a phone the costs lie in a list that has to be open for them to be found; the same press
    // closes it again below.
    if (game.IsPhone())
        game.Press("MagicaCostFilter/_visibilityButton");
    EXPECT_TRUE(game.Find("MagicaCostFilter/Cost1")) << "The card that is allowed by name costs 1.";
    EXPECT_FALSE(game.Find("MagicaCostFilter/Cost3"));
    if (game.IsPhone())
        game.Press("MagicaCostFilter/_visibilityButton");
    game.Press("RarityFilter/_visibilityButton");
    // The event allows Common alone, so the other rarities lose their buttons.
    EXPECT_FALSE(game.Find("EpicButton"));
    game.Press("CommonButton");

    game.Press("DeckBuilderDoneButton");
    game.Reply();
    // Done leads back to the event and not to the list of decks.
    EXPECT_TRUE(game.Reach("EventsState"));
}

TEST(DeckPicker, PrefersAValidDeckAndKeepsOneChosen) {
    TestGame game;
    auto picker = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("DeckPickerWin"),
                                    WinManager::Instance()->GetCanvasTransform().Get())
                      ->GetComponent<DeckPickerWin>();
    int64_t chosen = 0;
    picker->OnDeckSelected.Add([&](int64_t id) { chosen = id; });
    constexpr bool OfTheEvent = true;
    std::vector<Ptr<InventoryDeck>> decks = Library::Decks();
    // One card short, the first deck is invalid, so the picker has to prefer the second.
    decks[0]->cards.pop_back();
    game.Services().Inventory->OpenDeck(decks[2]->id);

    picker->SetData(!OfTheEvent);
    EXPECT_EQ(chosen, decks[1]->id);
    EXPECT_EQ(Library::OpenDeck(), decks[2]) << "The choice opens no deck.";
    // The tiles are not in the order of the decks: the invalid first deck does not lead them, and
    // tile 1 belongs to decks[2].
    auto tiles = picker->Object().GetComponentsInChildren<DeckTile>();
    ASSERT_EQ(tiles.size(), StartingDecks);
    // The second press on the same tile must leave it chosen and not switch it off.
    for (int press = 0; press < 2; press++)
        game.Press(&tiles[1]->Object());
    EXPECT_EQ(chosen, decks[2]->id);
    EXPECT_TRUE(tiles[1]->DeckTileToggle->IsOn());
    game.Click(tiles.back());
    EXPECT_EQ(chosen, decks[2]->id) << "The last one is locked.";

    // For an event with decks of its own the picker shows just these two and reports the
    // deckTypeHash of the selected one, not an id.
    UIDeckUtils::CurrentEvent()->explicitDecks = {decks[0]->deckTypeHash, decks[1]->deckTypeHash};
    UIDeckUtils::CurrentEvent()->explicitDeckTypeHashSelected = decks[1]->deckTypeHash;
    picker->SetData(OfTheEvent);
    EXPECT_EQ(picker->Object().GetComponentsInChildren<DeckTile>().size(), 2u);
    EXPECT_EQ(chosen, decks[1]->deckTypeHash);
}

}  // namespace
