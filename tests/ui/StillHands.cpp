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
    void ClickQuickly(const Ref<SceneObject>& button) {
        for (int i = 0; i < 20; i++) {
            client.Click(button);
            client.Run(0.05);
        }
    }

    int presses = 0;
};

TEST_F(StillHandsTest, FirstPressCountsOnlyAfterRest) {
    Ref<SceneObject> buy = Button(Ask({.AwaitsStillHands = true}), "_buttonConfirm");
    ClickQuickly(buy);
    client.PressKey(Key::Return);
    client.Step(2);
    client.Click(buy);
    EXPECT_EQ(presses, 0) << "the client was busy, and the player saw nothing";

    client.Run(0.6);
    client.Click(buy);
    client.Click(buy);
    EXPECT_EQ(presses, 2);
}

TEST_F(StillHandsTest, PressesBesideTheWindowAreNoRest) {
    Ref<SceneObject> buy = Button(Ask({.AwaitsStillHands = true}), "_buttonConfirm");
    client.Run(0.4);
    client.Click(Vector2(3, 3));
    client.Run(0.4);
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
    popup->ToggleVisuals(true);
    ClickQuickly(Button(popup, "_buttonConfirm"));
    EXPECT_EQ(presses, 1);
}

TEST_F(StillHandsTest, WhatOpensWhereThePlayerHasJustPressedWaitsLonger) {
    Ref<UIPopupWindow> popup = Ask({.AwaitsStillHands = true});
    client.Run(1);
    const TestClient::Place place = Button(popup, "_buttonConfirm");
    popup->Hide();
    client.Run(1);
    client.Click(place);
    popup = Ask({.AwaitsStillHands = true});
    client.Run(1);
    client.Click(place);
    EXPECT_EQ(presses, 0) << "as it was meant for what lay there before";
    client.Run(0.6);
    client.Click(place);
    EXPECT_EQ(presses, 1);

    popup->Hide();
    client.Run(1);
    client.Click(place);
    Ask({.AwaitsStillHands = true});
    client.Run(1.25);
    client.Click(place.Position + Vector2(30, 0));
    EXPECT_EQ(presses, 2) << "the mouse has moved, and so aims at the button";
}

TEST_F(StillHandsTest, AFingerThatCameTooSoonIsTakenTheNextTime) {
    Ref<SceneObject> buy = Button(Ask({.AwaitsStillHands = true, .AwaitsLonger = true}), "_buttonConfirm");
    client.Run(0.9);
    client.Tap(buy);
    EXPECT_EQ(presses, 0);
    client.Run(0.6);
    client.Tap(buy);
    EXPECT_EQ(presses, 1) << "it has pressed nothing else";
}

TEST_F(StillHandsTest, WhoeverPressesOnAndOnWhatHasLongBeenSeenIsHeard) {
    Ref<SceneObject> buy = Button(Ask({.AwaitsStillHands = true, .AwaitsLonger = true}), "_buttonConfirm");
    client.Run(0.9);
    for (int press = 0; press < 3; press++) {
        client.Click(buy);
        client.Run(0.3);
    }
    EXPECT_EQ(presses, 0);
    for (int press = 0; press < 5; press++) {
        client.Click(buy);
        client.Run(0.3);
    }
    EXPECT_GT(presses, 0);
}

TEST_F(StillHandsTest, AHeldKeyIsNoPress) {
    Ref<SceneObject> buy = Button(Ask({.AwaitsStillHands = true}), "_buttonConfirm");
    for (int i = 0; i < 36; i++) {
        InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::V, .IsRepeat = i > 0});
        client.Run(0.033);
    }
    client.Click(buy);
    EXPECT_EQ(presses, 1);
}

// On the turn's last button, and on choices for good.
TEST_F(StillHandsTest, FirstLookTakesHastyHandsUnlessTheyWereBusyBefore) {
    Ref<SceneObject> choice = Button(Ask({}), "_buttonConfirm");
    auto firstLook = choice->AddComponent<FirstLook>();
    client.Run(1);
    ClickQuickly(choice);
    EXPECT_GT(presses, 5) << "nobody has to rest first";

    presses = 0;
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
    client.Click(popup->Object().FindChild("_window/_buttonClose"));
    client.Run(0.4);
    EXPECT_FALSE(popup && popup->Object().IsActive());
}

TEST_F(StillHandsTest, OtherDialogsAnswerAtOnce) {
    Ref<UIPopupWindow> popup = Ask({.AwaitsStillHands = true});
    popup->SetHideOnButtonPress(true);
    popup->Hide();
    client.Run(1);
    // The dialogs are used again.
    Ref<SceneObject> go = Button(Ask({}), "_buttonConfirm");
    client.Run(0.4);
    client.Click(go);
    EXPECT_EQ(presses, 1);
}

}  // namespace
