/*
 * Walks through the choice of an avatar in a running game: turning the pages, choosing a face,
 * confirming, and reading from the inventory who is selected. ForgetAvatar makes the player
 * somebody new, for whom the choice is still open. The tests enter the picker by changing the
 * state directly and wait for its second slot before they press anything.
 */
#include <gtest/gtest.h>

#include "menu/StateMachine.h"
#include "menu/hints/NewPlayer.h"
#include "services/features/collection/GenericInventory.h"
#include "tests/support/app/TestGame.h"
#include "tests/support/ui/TestGamepad.h"
#include "ui/localisation/LocalizationManager.h"

// Clears this one bit in the account of the backend and leaves the player's other progress alone.
// Handed in as Prepare, so that the game starts with it.
static void ForgetAvatar(TestGame& early) {
    early.Backend.ChangeAccount(early.Ouid).onboardingProgressFlags &= ~BitOf(NewPlayer::Flag::HasSelectedAvatar);
}

TEST(AvatarPicker, PagesAroundAndSendsWhoWasChosenLast) {
    TestGame game({.Prepare = &ForgetAvatar});
    SceneObject::FindAll<StateMachine>().at(0)->ChangeState("AvatarPickerState", "");
    ASSERT_TRUE(game.Reach("AvatarPickerState") && game.See("Slots/Second"));
    game.Look("AvatarPicker");
    game.PressKey(Key::Escape);
    game.Run(1);
    EXPECT_EQ(game.CurrentState(), "AvatarPickerState") << "Somebody new must choose.";

    // Going back from the first page leads around to the last, whose folk has a single face; hence
    // no second slot.
    game.Press("_prevRaceBtn");
    EXPECT_EQ(game.TextOf("Race"), Localized("race.treekin.name"));
    EXPECT_FALSE(game.Find("Slots/Second"));
    game.Look("AvatarOfAnotherFolk");
    // The second press doesn't take the choice back.
    game.Press("Slots/First");
    game.Press("Slots/First");
    // Turns away from the chosen face before confirming. What is sent must be the face that was
    // pressed, not one of the page on show.
    game.Press("_nextRaceBtn");
    game.Press("_doneBtn");
    ASSERT_TRUE(game.Reach("MainMenu"));
    EXPECT_EQ(game.Services().GenericInventory->GetSelected("avatar"), "treekin_elder");
}

TEST(AvatarPicker, TurningPagesLeavesTheChoiceOfSomebodyNew) {
    TestGame game({.Prepare = &ForgetAvatar});
    const std::string before = game.Services().GenericInventory->GetSelected("avatar");
    SceneObject::FindAll<StateMachine>().at(0)->ChangeState("AvatarPickerState", "");
    ASSERT_TRUE(game.Reach("AvatarPickerState") && game.See("Slots/Second"));
    game.Press("_prevRaceBtn");
    game.Press("_doneBtn");
    ASSERT_TRUE(game.Reach("MainMenu"));
    EXPECT_EQ(game.Services().GenericInventory->GetSelected("avatar"), before);
}

TEST(AvatarPicker, TakesTheFirstFaceThoughTheBackendHasNotToldWhoIsChosen) {
    // Declared before the game, because the lambda fills it while the game is being prepared.
    HttpHandlers usual;
    TestGame game({.Prepare = [&](TestGame& early) {
        ForgetAvatar(early);
        usual = early.Http.Handlers;
        early.Http.Answer("GET", "/GenericInventory/fetch", {.Status = 500});
    }});
    SceneObject::FindAll<StateMachine>().at(0)->ChangeState("AvatarPickerState", "");
    ASSERT_TRUE(game.Reach("AvatarPickerState") && game.See("Slots/Second"));
    // The usual answers come back once the picker is open, so that the choice can be sent although
    // the fetch before it had failed.
    game.Http.Handlers = usual;
    game.Press("_doneBtn");
    EXPECT_TRUE(game.Reach("MainMenu"));
    EXPECT_EQ(game.Services().GenericInventory->GetSelected("avatar"), "westfolk_scholar");
}

TEST(AvatarPicker, AGamepadReadsWhichButtonConfirms) {
    TestGame game;
    TestGamepad gamepad(game);
    // The gamepad is awake before the picker opens, so the label must carry the sprite of its
    // button from the start.
    gamepad.Wake();
    SceneObject::FindAll<StateMachine>().at(0)->ChangeState("AvatarPickerState", "");
    ASSERT_TRUE(game.Reach("AvatarPickerState") && game.See("Slots/Second"));
    EXPECT_EQ(game.TextOf("_doneBtn"), Localized("avatarPicker.done") + " <sprite name=\"gamepadButton_South\">");
}
