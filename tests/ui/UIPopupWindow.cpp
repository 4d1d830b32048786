/*
 * Drives the game's popup dialogs through a simulated client. A test takes a dialog from the
 * manager with Popup(), fills it with Show() and lets time pass with client.Run(), because opening
 * and closing are spread over frames. Callbacks made by Tell() append to one shared story, so
 * comparing the story proves both which callbacks ran and in what order. Closed dialogs are handed
 * out again by Popup(), so several tests also check that nothing of the previous caller is left.
 * The last test compares whole screens with stored pictures.
 */
#include "ui/windows/UIPopupWindow.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Slider.h"
#include "tests/support/assets/TestBundles.h"
#include "tests/support/engine/TestScreen.h"
#include "tests/support/ui/TestWindows.h"
#include "ui/windows/MobileUiSizer.h"
#include "ui/windows/QuorrinWindow.h"

namespace {

using Story = std::vector<std::string>;
using ImageType = UIPopupWindow::GenericImageType;

class UIPopupWindowTest : public TestWindows<> {
protected:
    // The callback keeps the pointer and not a copy of the text, so pass a literal or something
    // that lives as long as the dialog may call it.
    std::function<void()> Tell(const char* what) {
        return [this, what] { story.push_back(what); };
    }
    // Gives the sprite's name if the picture room is switched on and the image enabled, else an
    // empty string, which the tests read as "no picture". The found objects are used unchecked, so
    // the paths must match the dialog's tree even while the picture is hidden.
    static std::string PictureOf(const Ref<UIPopupWindow>& popup) {
        Ref<SceneObject> room =
            popup->Object().FindChild("_window/_contentContainer/_genericContentContainer/_pictureRoom");
        auto picture = room->FindChild("View/Picture/Scenery")->GetComponent<Image>();
        return room->IsActiveSelf() && picture->IsEnabled() ? picture->Sprite()->Name() : "";
    }

    // Call it before the Show() whose picture matters. The bundles live in a member because the
    // pictures are fetched later, while the test is running frames.
    void PackPictures() {
        pictures.emplace();
        pictures->AddReal("pictures/ContentPack009");
        pictures->AddReal("pictures/ContentPack011");
        pictures->Pack();
        pictures->StartCatalog(client);
    }

    Story story;
    std::optional<TestBundles> pictures;
};

TEST_F(UIPopupWindowTest, ActsWhenItHasClosed) {
    Ref<UIPopupWindow> popup = Manager().Popup();
    // Set ahead of Show() and still expected in the story, so Show() must leave this callback
    // alone.
    popup->SetBeginHideCallback(Tell("begins to hide"));
    popup->Show({.TitleText = "Leaving?",
                 .BodyText = "Do you want to quit the game?",
                 .ConfirmBtnText = "Yes",
                 .ConfirmCallback = Tell("confirmed"),
                 .HideCallback = Tell("hidden")});
    client.Run(0.4);
    EXPECT_EQ(client.TextOf(popup, "_titleBackground"), "Leaving?");
    EXPECT_FALSE(Button(popup, "_buttonCancel")->IsActive());

    // While presses do not hide the dialog, the confirm callback runs within the click. Once they
    // do, it is put off until the dialog has closed.
    popup->SetHideOnButtonPress(false);
    client.Click(Button(popup, "_buttonConfirm"));
    EXPECT_EQ(story, Story{"confirmed"});
    popup->SetHideOnButtonPress(true);
    client.Click(Button(popup, "_buttonConfirm"));
    // This click falls into the closing and must count for nothing: the story gets one "begins to
    // hide" and later one more "confirmed".
    client.Click(Button(popup, "_buttonConfirm"));
    EXPECT_EQ(story, (Story{"confirmed", "begins to hide"}));
    client.Run(0.4);
    EXPECT_EQ(story, (Story{"confirmed", "begins to hide", "confirmed", "hidden"}));
    EXPECT_EQ(Manager().PopupCount(), 0);
    // The closed dialog is free again and comes back from Popup() without its old confirm
    // callback, so a new caller cannot set off the last one's action.
    EXPECT_EQ(Manager().Popup(), popup);
    EXPECT_TRUE(popup->IsConfirmCallbackNull());
}

TEST_F(UIPopupWindowTest, CancelIsTheSecondAnswerUnlessThatDoesMoreThanDecline) {
    // Cancelling normally gives the second answer, here "Yes", and runs its callback before the
    // hide callback. With CancelOnlyCloses the dialog goes away and the cancel callback is left
    // out.
    for (bool onlyCloses : {false, true}) {
        Ref<UIPopupWindow> popup = Manager().Popup();
        popup->Show({.ConfirmBtnText = "No",
                     .CancelBtnText = "Yes",
                     .CancelOnlyCloses = onlyCloses,
                     .CancelCallback = Tell("cancelled"),
                     .HideCallback = Tell("hidden")});
        client.Run(0.4);
        UiEvent cancel;
        popup->GetComponent<QuorrinWindow>()->CancelHandler(cancel);
        client.Run(0.4);
        // Taking the story out with exchange leaves it empty for the second round.
        EXPECT_EQ(std::exchange(story, {}), onlyCloses ? Story{"hidden"} : (Story{"cancelled", "hidden"}));
    }
}

TEST_F(UIPopupWindowTest, PressesWhileItClosesAreForNobody) {
    // A button as large as the screen lies behind the dialog, so a click at (20, 20) would reach
    // it if the dialog let the click through.
    auto behind = SceneObject::Make("Behind", Find("Screen").Get())->AddComponent<Graphic>();
    behind->Rectangle().Fill();
    behind->Object().AddComponent<::Button>()->OnClick.Add(Tell("pressed what lies behind"));
    Manager().Popup()->Show({.ConfirmBtnText = "Yes", .ConfirmCallback = Tell("confirmed")});
    client.Run(0.4);
    client.PressKey(Key::KeypadEnter);
    // Short enough to stay within the closing, which the next click and key are meant to hit.
    client.Run(0.1);
    client.Click(Vector2{20, 20});
    client.PressKey(Key::Return);
    EXPECT_EQ(story, Story());
    client.Run(0.4);
    EXPECT_EQ(story, Story{"confirmed"});
    // The same click now arrives, which shows that the button worked all along and that the
    // closing dialog had held the first click back.
    client.Click(Vector2{20, 20});
    EXPECT_EQ(story.back(), "pressed what lies behind");
}

TEST_F(UIPopupWindowTest, EscapeClosesOnlyWhatAPressBesideItCloses) {
    // Closes tells whether Escape alone takes the dialog away. Two answers are not enough for
    // that: the fourth row closes because its cancel is marked as only closing, the third stays
    // because its cancel is not.
    const struct {
        UIPopupWindow::Message Message;
        bool Closes;
    } rows[] = {
        {{.ConfirmBtnText = "OK", .ClickingBackgroundTriggersHide = true, .HideCallback = Tell("read")}, true},
        {{.ConfirmBtnText = "Restart"}, false},
        {{.ConfirmBtnText = "Yes", .CancelBtnText = "No", .ConfirmCallback = Tell("agreed")}, false},
        {{.ConfirmBtnText = "Keep",
          .CancelBtnText = "Erase",
          .CancelOnlyCloses = true,
          .CancelCallback = Tell("erased")},
         true},
        {{.BodyText = "One moment"}, false},
    };
    for (const auto& row : rows) {
        Ref<UIPopupWindow> popup = Manager().Popup();
        popup->Show(row.Message);
        client.Run(0.4);
        client.PressKey(Key::Escape);
        client.Run(0.4);
        EXPECT_EQ(Manager().PopupCount() == 0, row.Closes) << row.Message.ConfirmBtnText;
        // A dialog that stayed is closed by hand, so that the next row starts from a count of
        // zero.
        if (!row.Closes)
            popup->Hide();
        client.Run(0.4);
    }
    // Neither "agreed" nor "erased" may turn up: Hide() gives no answer, and Escape on the fourth
    // row closes without erasing.
    EXPECT_EQ(story, Story{"read"});
}

TEST_F(UIPopupWindowTest, FailingActionDoesNotKeepItOpen) {
    Ref<UIPopupWindow> popup = Manager().Popup();
    // Without a closing phase the result can be checked right after Hide(), with no frames in
    // between.
    popup->SetHideImmediate(true);
    popup->Show({.HideCallback = [] { throw std::runtime_error("no such deck"); }});
    popup->Hide();
    EXPECT_EQ(Manager().PopupCount(), 0);
    EXPECT_EQ(client.TakeErrors().size(), 1u);
}

TEST_F(UIPopupWindowTest, NewerOneCoversItUntilItCloses) {
    auto first = Manager().Popup();
    first->Show({.BodyText = "first"});
    auto second = Manager().Popup();
    second->Show({.BodyText = "second"});
    EXPECT_FALSE(first->Object().IsActive());
    auto third = Manager().Popup();
    third->Show({.BodyText = "third"});

    // Closing the one in the middle must not uncover the first, because the third still lies over
    // it.
    second->Hide();
    client.Run(0.4);
    EXPECT_FALSE(first->Object().IsActive());
    EXPECT_TRUE(third->Object().IsActive());
    // The free one is older than the third, but must not open behind it.
    auto again = Manager().Popup();
    EXPECT_EQ(again, second);
    EXPECT_TRUE(third->Object().IsActive()) << "Only older ones are hidden.";
    again->Show({.Object = SceneObject::Make("Settings")});
    // A reused dialog keeps no old place among its siblings: Show() has to bring it in front of
    // the third.
    EXPECT_GT(again->Object().SiblingIndex(), third->Object().SiblingIndex());
    again->Hide();
    client.Run(0.4);
    third->Hide();
    client.Run(0.4);
    EXPECT_TRUE(first->Object().IsActive());
    EXPECT_EQ(Manager().PopupCount(), 1);
}

TEST_F(UIPopupWindowTest, CountdownAndPictureGoOnWhileCovered) {
    PackPictures();
    auto keepSettings = Manager().Popup();
    keepSettings->Show({.ImageType = ImageType::DeleteDeck});
    keepSettings->StartProgressQuorrin(1, Tell("replaced"));
    // A second countdown takes the place of the first. After 1.9 seconds the first would have run
    // out long ago, so the empty story proves it is gone; at 2.1 seconds the second has fired,
    // although its dialog was covered.
    keepSettings->StartProgressQuorrin(2, Tell("reverted"));
    auto warning = Manager().Popup();
    warning->Show({.ImageType = ImageType::SomethingWentWrong});
    client.Run(1.9);
    EXPECT_EQ(story, Story{});
    client.Run(0.2);
    EXPECT_EQ(story, Story{"reverted"});
    EXPECT_EQ(PictureOf(warning), "somethingwentwrong");
    warning->Hide();
    client.Run(0.4);

    // Hiding must stop the countdown as well: two seconds pass, twice its length, and nothing is
    // told.
    keepSettings->StartProgressQuorrin(1, Tell("after closing"));
    keepSettings->Hide();
    client.Run(2);
    EXPECT_EQ(story, Story{"reverted"});
}

TEST_F(UIPopupWindowTest, ShowsThePictureOfTheLastShow) {
    PackPictures();
    auto popup = Manager().Popup();
    // An empty Path leaves the choice to Type, and an empty Seen stands for no picture. An unknown
    // type and a path that leads nowhere both end at "Dialog".
    constexpr struct {
        ImageType Type;
        const char* Path;
        const char* Seen;
    } rows[] = {
        {ImageType::FinishDeck, "", "finishdeck"},
        {ImageType::Default, "", "Dialog"},
        {ImageType::Default, "ContentPack011/Images/PopupWindow/Pelloran", "pelloran"},
        {static_cast<ImageType>(99), "", "Dialog"},
        {ImageType::NoImage, "", ""},
        {ImageType::Default, "nowhere", "Dialog"},
    };
    for (const auto& row : rows) {
        // Two calls in a row, so that the picture of the first may still be loading when the
        // second asks for its own. A late arrival must not replace the newer one.
        popup->Show({.ImageType = ImageType::DeleteDeck});
        popup->Show({.ImageType = row.Type, .ImageResourcePath = row.Path});
        if (*row.Seen)
            EXPECT_TRUE(client.RunUntil([&] { return PictureOf(popup) == row.Seen; })) << row.Seen;
        // Leaves time for a late picture, then looks again. The row without a picture skips the
        // wait above, since an empty name could match before anything has loaded.
        client.Run(0.2);
        EXPECT_EQ(PictureOf(popup), row.Seen);
    }
    EXPECT_EQ(client.TakeErrors().size(), 2u);
}

TEST_F(UIPopupWindowTest, IsSmallerOnlyForATextThatWouldNotFit) {
    // The third row repeats the first on a dialog that has just been shrunk, so the scale must go
    // back to full size.
    for (const auto& [words, isSmaller] : {std::pair(8, false), {300, true}, {8, false}}) {
        Ref<UIPopupWindow> popup = Manager().Popup();
        std::string text;
        for (int i = 0; i < words; i++)
            text += "several ";
        popup->Show({.BodyText = text});
        client.Run(0.4);
        EXPECT_EQ(popup->Object().FindChild("_window")->Transform().LocalScale().x < 1, isSmaller);
        popup->Hide();
        client.Run(0.4);
    }
}

TEST_F(UIPopupWindowTest, ShowsContentOfItsCaller) {
    auto popup = Manager().Popup();
    Ref<SceneObject> volume = SceneObject::Make("Volume");
    volume->AddComponent<Slider>();
    Ref<SceneObject> other = SceneObject::Make("Other");
    popup->AddChildContent(*volume);
    popup->AddChildContent(*other);
    popup->SetCancelCallback(Tell("cancelled"));
    popup->Show({.Object = volume, .ShowCancelBtn = true});
    EXPECT_TRUE(volume->IsActive());
    // Swapping the content switches the old object off and the new one on; the old one stays
    // usable and can return.
    popup->UpdateContent({.Object = other, .ShowCancelBtn = true});
    EXPECT_FALSE(volume->IsActive());
    popup->UpdateContent({.Object = volume, .ShowCancelBtn = true});
    client.Run(0.4);

    // Escape on a control in it is no cancel.
    Selection::Set(volume);
    client.PressKey(Key::Escape);
    client.Run(0.4);
    EXPECT_EQ(story, Story());
    popup->Hide();
    client.Run(0.4);

    Manager().Popup()->Show(UIPopupWindow::Message{.BodyText = "texts again"});
    // The caller's object must not linger beside the texts of the next message.
    EXPECT_FALSE(volume->IsActive());
}

// --- To look at ---

class DialogPictures : public TestWindows<TestScreen> {
protected:
    // The size is fixed because the screen is compared with stored pictures.
    DialogPictures() : TestWindows(1280, 720) {}
};

TEST_F(DialogPictures, MenuWindowAndDialog) {
    client.Click(Find("Screen/StartMenu/_welcomeButton"));
    // Takes the pointer off the button just clicked, so that it does not affect the picture.
    client.MoveMouse(Vector2{1, 1});
    ASSERT_TRUE(client.RunUntil([] { return Manager().IsWindowVisible("WelcomeWin"); }));
    client.Run(0.5);
    client.ExpectLooksLike("WelcomeWin");
    client.PressKey(Key::Escape);
    client.Run(0.5);
    client.Click(Find("Screen/StartMenu/_exitButton"));
    client.MoveMouse(Vector2{1, 1});
    client.Run(0.5);
    client.ExpectLooksLike("Dialog");
}

}  // namespace
