/*
 * Checks that a dialog which awaits still hands ignores presses made before the player can have
 * seen it, and takes them afterwards. The fixture opens a popup whose confirm button counts its
 * presses; the tests then press by mouse, key or finger at chosen times and read the counter.
 * Waiting is measured in the seconds that Pointer has watched. The wait is longer when a press has
 * just landed at the same place or has answered the dialog before, so the tests take care where
 * and when they press last.
 */
#include "ui/controls/StillHands.h"

#include "engine/input/InputEvents.h"
#include "engine/ui/Selection.h"
#include "tests/support/ui/TestWindows.h"
#include "ui/controls/FirstLook.h"

namespace {

class StillHandsTest : public TestWindows<> {
protected:
    // It counts the presses of its button and stays open.
    Ref<UIPopupWindow> Ask(UIPopupWindow::Message message) {
        Ref<UIPopupWindow> popup = Manager().Popup();
        message.ConfirmBtnText = "Buy";
        message.ConfirmCallback = [this] { presses++; };
        popup->Show(message);
        popup->SetHideOnButtonPress(false);
        return popup;
    }
    // Four clicks in about 0.2 seconds, faster than anyone reads a new dialog.
    void ClickQuickly(const Ref<SceneObject>& button) {
        for (int i = 0; i < 4; i++) {
            client.Click(button);
            client.Run(0.05);
        }
    }

    int presses = 0;
};

TEST_F(StillHandsTest, HearThePlayerWhoPressesOnAndOnAsSoonAsTheWaitIsOver) {
    constexpr double SecondsToOpen = 0.2;
    for (bool awaitsLonger : {false, true}) {
        for (double rhythm : {0.2, 0.3, 0.42, 0.5}) {
            SCOPED_TRACE(rhythm);
            Ref<UIPopupWindow> popup = Ask({.AwaitsStillHands = true, .AwaitsLonger = awaitsLonger});
            Ref<SceneObject> buy = Button(popup, "_buttonConfirm");
            const double began = Pointer::SecondsWatched();
            // Presses that come too soon must not start the wait again, or a steady rhythm would
            // push it on and on. The limit of 5 seconds ends the loop in that case.
            for (presses = 0; presses == 0 && Pointer::SecondsWatched() - began < 5;) {
                // Leaves one frame of the beat for the click itself.
                client.Run(rhythm - TestClient::FrameTime);
                client.Click(buy);
            }
            const double waited = Pointer::SecondsWatched() - began;
            const double wait = awaitsLonger ? Pointer::SecondsToReach : Pointer::SecondsToLook;
            EXPECT_GT(waited, wait);
            // The first press after the wait has to count, so at most one more beat is lost.
            EXPECT_LT(waited, SecondsToOpen + wait + rhythm);
            popup->Hide();
            client.Run(1);
            // A press elsewhere, so that the next popup doesn't open where the player has just
            // pressed and wait longer for it.
            client.Click(Vector2(3, 3));
        }
    }
}

TEST_F(StillHandsTest, NobodySeesWhileTheClientIsBusy) {
    Ref<SceneObject> buy = Button(Ask({.AwaitsStillHands = true}), "_buttonConfirm");
    client.Run(0.2);
    // A single frame of two seconds. The player saw nothing new during it, so it doesn't count as
    // time to look.
    client.Step(2);
    client.Click(buy);
    EXPECT_EQ(presses, 0);
}

TEST_F(StillHandsTest, WindowThatComesBackAwaitsThemAnew) {
    Ref<UIPopupWindow> popup = Ask({.AwaitsStillHands = true});
    client.Run(1.2);
    client.Click(Button(popup, "_buttonConfirm"));
    EXPECT_EQ(presses, 1);

    popup->ToggleVisuals(false);
    client.Step();
    // Showing the window again starts a new wait, although the one before was over and a press had
    // been taken.
    popup->ToggleVisuals(true);
    ClickQuickly(Button(popup, "_buttonConfirm"));
    EXPECT_EQ(presses, 1);
}

TEST_F(StillHandsTest, WhatOpensWhereThePlayerHasJustPressedWaitsLonger) {
    Ref<UIPopupWindow> popup = Ask({.AwaitsStillHands = true});
    client.Run(1);
    // Kept as a place, since the popup that owns the button is hidden and asked for anew below.
    const TestClient::Place place = Button(popup, "_buttonConfirm");
    auto pressAndAskAnew = [&] {
        client.Run(0.5);
        client.Click(place);
        popup->Hide();
        popup = Ask({.AwaitsStillHands = true});
        // The click above was for the old popup and may have counted there.
        presses = 0;
    };
    pressAndAskAnew();
    // These presses come about 0.5 and 1 second after the opening, both within the longer wait.
    // The one at 1.5 seconds counts.
    for (int press = 0; press < 2; press++) {
        client.Run(0.5);
        client.Click(place);
    }
    EXPECT_EQ(presses, 0) << "as they were meant for what lay there before";
    client.Run(0.5);
    client.Click(place);
    EXPECT_EQ(presses, 1);

    pressAndAskAnew();
    // With the mouse unmoved, even a press after 1 second was too early; moved by 30 units, 0.8
    // seconds are enough.
    client.Run(0.8);
    client.Click(place.Position + Vector2(30, 0));
    EXPECT_EQ(presses, 1) << "the mouse has moved, and so aims at the button";
}

TEST_F(StillHandsTest, ReturnThatHasAnsweredOneDialogWaitsLongerForTheNext) {
    for (double rhythm : {0.2, 0.3, 0.42, 0.5}) {
        SCOPED_TRACE(rhythm);
        Ref<UIPopupWindow> first = Manager().Popup();
        // The first dialog doesn't await still hands, so the first Return answers it and opens the
        // second, which the next ones meet.
        first->Show({.ConfirmBtnText = "Go on", .ConfirmCallback = [this] { Ask({.AwaitsStillHands = true}); }});
        client.Run(0.5);
        presses = 0;
        const double began = Pointer::SecondsWatched();
        while (presses == 0 && Pointer::SecondsWatched() - began < 5) {
            client.PressKey(Key::Return);
            client.Run(rhythm - TestClient::FrameTime);
        }
        // The loop runs one more beat after the press that counted, so that beat is taken off.
        const double waited = Pointer::SecondsWatched() - rhythm - began;
        EXPECT_GT(waited, Pointer::SecondsToReach - 2 * TestClient::FrameTime);
        EXPECT_LT(waited, Pointer::SecondsToReach + rhythm + 0.1);
        for (const auto& popup : SceneObject::FindAll<UIPopupWindow>())
            popup->Hide();
        client.Run(1.5);
    }
}

TEST_F(StillHandsTest, AFingerThatCameTooSoonIsTakenTheNextTime) {
    Ref<SceneObject> buy = Button(Ask({.AwaitsStillHands = true, .AwaitsLonger = true}), "_buttonConfirm");
    client.Run(0.9);
    client.Tap(buy);
    EXPECT_EQ(presses, 0);
    // The finger's second tap comes 0.9 + 0.6 = 1.5 seconds after the opening. Counted from the
    // first tap it would be only 0.6, too short for the longer wait.
    client.Run(0.6);
    client.Tap(buy);
    EXPECT_EQ(presses, 1) << "it has pressed nothing else";
}

// On the turn's last button, and on choices for good.
TEST_F(StillHandsTest, FirstLookTakesHastyHandsOnceItHasBeenSeen) {
    Ref<SceneObject> choice = Button(Ask({}), "_buttonConfirm");
    auto firstLook = choice->AddComponent<FirstLook>();
    client.Run(1);
    ClickQuickly(choice);
    EXPECT_EQ(presses, 4);

    presses = 0;
    // Puts the button back to its first look, so the same quick clicks that all counted above are
    // now ignored.
    firstLook->Await();
    ClickQuickly(choice);
    EXPECT_EQ(presses, 0) << "these were meant for what lay there before";
    client.Run(0.5);
    client.Click(choice);
    EXPECT_EQ(presses, 1);
}

TEST_F(StillHandsTest, AWindowThatCostsSomethingClosesAtOnce) {
    Ref<UIPopupWindow> popup = Manager().Popup();
    popup->Show({.ConfirmBtnText = "Buy", .ShowCloseBtn = true, .AwaitsStillHands = true});
    client.Run(0.4);
    // Only confirming has to wait; closing costs nothing and works while the wait is still on.
    client.Click(popup->Object().FindChild("_window/_buttonClose"));
    client.Run(0.4);
    // A popup that is gone and one that is merely inactive both count as closed.
    EXPECT_FALSE(popup && popup->Object().IsActive());
}

TEST_F(StillHandsTest, OtherDialogsAnswerAtOnce) {
    Ref<UIPopupWindow> popup = Ask({.AwaitsStillHands = true});
    popup->SetHideOnButtonPress(true);
    popup->Hide();
    client.Run(1);
    // The dialogs are used again.
    Ref<SceneObject> go = Button(Ask({}), "_buttonConfirm");
    // Waiting must not stay behind in a dialog that is used again: this one asks for none, so a
    // click after 0.4 seconds counts.
    client.Run(0.4);
    client.Click(go);
    EXPECT_EQ(presses, 1);
}

}  // namespace
