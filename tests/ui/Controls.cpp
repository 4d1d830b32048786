/*
 * Drives the interface controls as a player would, with mouse, finger and keys, in a scene made
 * for this. The fixture loads the scene into a screen of 1280 by 720 and replaces the sounds by
 * long ones that can be collected after each action. Tests let time pass between input and check,
 * because glows and tooltips fade and tooltips wait before they appear. The first tests are about
 * buttons and lists, the later ones mainly about tooltips: when they come, when they go and what
 * they say.
 */
#include <gtest/gtest.h>

#include "engine/Scenes.h"
#include "engine/content/ContentSource.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/sound/SoundGroup.h"
#include "engine/ui/AspectFitter.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "tests/support/engine/TestScreen.h"
#include "tests/support/engine/TestSound.h"
#include "tests/support/ui/TestTexts.h"
#include "ui/controls/QuorrinButton.h"
#include "ui/controls/ScrollRectExtended.h"
#include "ui/controls/SpriteOutlineGlow.h"
#include "ui/controls/Tooltip.h"
#include "ui/controls/TooltipManager.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/controls/TooltipTrigger3D.h"

namespace {

using Sounds = std::vector<std::string>;

// The scene in tests/gallery/, with a player before it.
class Controls : public testing::Test {
protected:
    // The screen is a member and exists already. Sounds, texts and the gallery must be ready
    // before the scene is loaded, and the run at the end lets it settle.
    Controls() {
        // They last until somebody has asked for them.
        Asset<SoundClip> minute = Make<SoundClip>(SoundFile::Decode(ToneFile(60)));
        // Several voices per group, so that the same sound can play more than once at a time and
        // each is counted.
        for (std::string name : {"MouseOverBtn", "MouseClickBtn", "globalui_nodelocked", "ui_modal_close"})
            SoundGroup::Add({.Name = name, .Clips = {minute}, .Voices = 9});
        LoadTexts();
        ContentSource::AlsoLookIn("tests/gallery");
        Scenes::Load("Controls");
        screen.Run(0.3);
    }
    ~Controls() override { ContentSource::AlsoLookIn(""); }

    // Paths start below the Screen object; the tooltips lie beside it and are found separately.
    static Ref<SceneObject> Find(std::string_view path) {
        return SceneObject::Find("CanvasRoot")->FindChild("Screen")->FindChild(path);
    }
    template <class T>
    static Ref<T> Find(std::string_view path) {
        return Find(path)->GetComponent<T>();
    }
    // Returns the sounds since the last call. Stopping them makes the next call start from
    // nothing.
    static Sounds TakeSounds() {
        Sounds played;
        // Loops over a copy, since stopping a voice may change the list of playing ones.
        for (const Ptr<SoundVoice>& voice : std::vector(SoundGroup::PlayingVoices())) {
            played.push_back(voice->GroupName());
            voice->Stop();
        }
        return played;
    }

    // A panel that is still fading in or out does not count as shown, hence the waits before this
    // is asked.
    static bool IsShown(const Ref<SceneObject>& panel) {
        return panel->IsActive() && panel->GetComponent<CanvasGroup>()->Alpha() == 1;
    }
    // The panel is an instance of a template, made when it is first needed; asked for earlier, it
    // would not be found.
    static Ref<Tooltip> TooltipPanel() {
        return SceneObject::Find("CanvasRoot")->FindChild("Tooltips/UITooltip(Clone)")->GetComponent<Tooltip>();
    }
    static bool IsTooltipShown() { return IsShown(&TooltipPanel()->Object()); }

    TestScreen screen{1280, 720};
};

TEST_F(Controls, ButtonGlowsUnderThePointerAndWhilePressed) {
    auto play = Find("Buttons/Play");
    // Made in this order, each just behind the button.
    Ref<SceneObject> hover = Find("Buttons")->Child(0), pressed = Find("Buttons")->Child(1);
    // The glow needs a moment to fade in, and the run gives it 0.4 seconds.
    screen.MoveMouse(play);
    screen.Run(0.4);
    EXPECT_TRUE(IsShown(hover));
    EXPECT_EQ(TakeSounds(), Sounds{"MouseOverBtn"});
    // The pointer rests while the button goes and returns. The neighbour that moves under it
    // sounds once and the returning button once, which makes two.
    play->SetActive(false);
    screen.Run(0.2);
    play->SetActive(true);
    screen.Run(0.4);
    EXPECT_TRUE(IsShown(hover));
    EXPECT_EQ(TakeSounds(), (Sounds{"MouseOverBtn", "MouseOverBtn"})) << "The next one had taken its place.";

    screen.PressMouse(play);
    screen.Run(0.4);
    EXPECT_TRUE(IsShown(pressed));
    screen.ExpectLooksLike("ControlsGlow");
    screen.ReleaseMouse(play);
    // The click sounds on release, not on press. Both glows then go, though the pointer is still
    // over the button.
    EXPECT_EQ(TakeSounds(), Sounds{"MouseClickBtn"});
    screen.Run(0.4);
    EXPECT_FALSE(pressed->IsActive());
    EXPECT_FALSE(hover->IsActive());

    // The right button neither lights the button up nor makes a sound.
    screen.PressMouse(play, MouseButton::Right);
    screen.Run(0.4);
    EXPECT_FALSE(pressed->IsActive());
    screen.ReleaseMouse(play, MouseButton::Right);
    EXPECT_EQ(TakeSounds(), Sounds());

    // Its window closes under the player's hand.
    screen.PressMouse(play);
    // Going inactive must end the press, or the glow would still be there when the button returns,
    // with no release to remove it.
    play->SetActive(false);
    play->SetActive(true);
    screen.Run(0.4);
    EXPECT_FALSE(pressed->IsActive());

    // The keys lead to it while the pointer rests there, and on.
    screen.MoveMouse(Vector2{1, 1});
    screen.MoveMouse(play);
    screen.Run(0.4);
    EXPECT_TRUE(IsShown(hover));
    // After a key the selection leads, and the hover glow goes although the pointer has not moved.
    screen.PressKey(Key::Tab);
    play->GetComponent<Button>()->Select();
    screen.Run(0.4);
    EXPECT_FALSE(hover->IsActive());
}

TEST_F(Controls, EachControlHasItsSounds) {
    // A click first moves the pointer there, so each list below begins with the sound of hovering.
    auto clicked = [&](const char* path) {
        screen.Click(Find(path));
        return TakeSounds();
    };
    // A locked button has its own sound in place of the click.
    EXPECT_EQ(clicked("Buttons/Locked"), (Sounds{"MouseOverBtn", "globalui_nodelocked"}));
    // This button plays the click twice for a single click.
    EXPECT_EQ(clicked("Buttons/Sounds"), (Sounds{"MouseOverBtn", "MouseClickBtn", "MouseClickBtn"}));
    EXPECT_EQ(clicked("Buttons/Name"), (Sounds{"MouseOverBtn", "MouseClickBtn"}));

    EXPECT_EQ(clicked("Buttons/Quality"), (Sounds{"MouseOverBtn", "MouseClickBtn"}));
    auto companion = Find<QuorrinButton>("Buttons/Quality");
    // While the list is open, the button beside the dropdown on the same object is disabled, and
    // closing brings it back.
    EXPECT_FALSE(companion->IsEnabled());
    Find<Dropdown>("Buttons/Quality")->Close();
    screen.Run(0.3);
    EXPECT_TRUE(companion->IsEnabled());
    EXPECT_EQ(TakeSounds(), Sounds{"ui_modal_close"});

    screen.Click(Find("Buttons/Quality"));
    // Hiding the open dropdown has to enable its button, too, and without a frame in between;
    // otherwise it would stay dead.
    Find("Buttons")->SetActive(false);
    EXPECT_TRUE(companion->IsEnabled());
}

TEST_F(Controls, ListInAListHandsOnDragsThatItCannotUse) {
    // The outer list scrolls up and down, and each shelf in it scrolls sideways.
    auto shelves = Find<ScrollView>("Shelves");
    auto shelf = Find("Shelves/viewport/content")->Child(0);
    auto view = shelf->GetComponent<ScrollView>();
    Vector2 start = TestClient::Place(shelf).Position;

    // 80 across and 8 along is a sideways drag: the shelf takes it, and the outer list stays at 1,
    // its top.
    screen.Drag(start, start + Vector2{-80, 8});
    EXPECT_GT(view->HorizontalPosition(), 0.1f);
    EXPECT_FLOAT_EQ(shelves->VerticalPosition(), 1);

    // It glides on for a moment.
    screen.Run(3);
    // Read after the glide has ended, so that a difference below could come from the second drag
    // alone.
    float before = view->HorizontalPosition();
    // 8 across and 60 along is no use to the shelf, so it passes the drag to the outer list and
    // does not move itself.
    screen.Drag(start, start + Vector2{8, 60});
    EXPECT_LT(shelves->VerticalPosition(), 0.9f);
    EXPECT_FLOAT_EQ(view->HorizontalPosition(), before);
}

TEST_F(Controls, TooltipExplainsAButton) {
    auto play = Find("Buttons/Play");
    screen.MoveMouse(play);
    // Half of the waiting time: nothing yet at 0.3 seconds, but shown after 0.3 more. The tap
    // between them does not start the wait again.
    screen.Run(0.3);
    EXPECT_FALSE(IsTooltipShown());
    // A short tap elsewhere, before it is due.
    screen.Tap(Vector2{1, 1});
    screen.Run(0.3);
    EXPECT_TRUE(IsTooltipShown());
    screen.ExpectLooksLike("ControlsTooltip");
    // Once the tooltip is shown, the same tap takes it away at once.
    screen.Tap(Vector2{1, 1});
    EXPECT_FALSE(IsTooltipShown());

    // A pointer that merely passes over starts the wait and must also cancel it.
    screen.MoveMouse(Vector2{1, 1});
    screen.MoveMouse(play);
    screen.MoveMouse(Vector2{1, 1});
    screen.Run(1);
    EXPECT_FALSE(IsTooltipShown());
}

TEST_F(Controls, TooltipGoesWithItsButton) {
    auto play = Find("Buttons/Play");
    screen.MoveMouse(play);
    screen.Run(0.6);
    EXPECT_TRUE(IsTooltipShown());
    // Hides the parent, so the button gets no pointer event for leaving; the tooltip has to notice
    // by itself, within a frame.
    Find("Buttons")->SetActive(false);
    screen.Step();
    EXPECT_FALSE(IsTooltipShown());

    Find("Buttons")->SetActive(true);
    // The pointer has not moved, so the button's return alone must start the wait again.
    screen.Run(1);
    EXPECT_TRUE(IsTooltipShown()) << "The pointer still rests there.";
}

TEST_F(Controls, FingerThatHasReadAnExplanationPressesNothing) {
    auto play = Find("Buttons/Play");
    int clicks = 0;
    play->GetComponent<Button>()->OnClick.Add([&] { clicks++; });
    // Short enough to separate a slow tap, which still counts, from a long read, which does not.
    play->GetComponent<TooltipTrigger>()->TooltipSettings.delaySeconds = 0.2f;
    // It shows after its delay, but a slow tap is still a press.
    for (double seconds : {0.1, 0.3, 0.8}) {
        screen.Touch(play, TouchPhase::Began);
        screen.Run(seconds);
        // The limit of 0.25 lies between the rows: at 0.1 no tooltip, at 0.3 and 0.8 there is one.
        EXPECT_EQ(IsTooltipShown(), seconds > 0.25);
        screen.Touch(play, TouchPhase::Ended);
    }
    // The taps of 0.1 and 0.3 seconds press the button; after 0.8 the finger has been reading, and
    // its release does nothing.
    EXPECT_EQ(clicks, 2);
}

TEST_F(Controls, TooltipGoesWithTheFinger) {
    auto play = Find("Buttons/Play");
    // The button cannot be pressed, but it still has a tooltip, whose wait must end when the
    // finger lifts.
    play->GetComponent<Button>()->SetInteractable(false);
    screen.Tap(play);
    screen.Run(2);
    EXPECT_FALSE(IsTooltipShown());
}

TEST_F(Controls, TooltipGoesWithATapThatIsOverWithinAFrame) {
    // Shows it without the wait, and without a pointer over the button.
    Find<TooltipTrigger>("Buttons/Play")->Fire(/*instant=*/true);
    screen.Run(0.6);
    ASSERT_TRUE(IsTooltipShown());
    // Puts the start into the queue directly, so that no frame passes before the end arrives and
    // one frame sees both.
    InputEvents::Add({.Kind = InputKind::TouchChanged, .Position = {1, 1}, .Phase = TouchPhase::Began});
    screen.Touch(Vector2{1, 1}, TouchPhase::Ended);
    EXPECT_FALSE(IsTooltipShown());
}

TEST_F(Controls, TooltipExplainsAThingInTheWorldUnlessTheUiLiesOverIt) {
    // The sign stands in the world, so its place on the screen comes from the camera.
    Vector2 sign =
        static_cast<Vector2>(Camera::Main()->WorldToScreen(SceneObject::Find("Sign")->Transform().Position()));
    auto cover = SceneObject::Make("Cover", Find("Grid")->Parent().Get());
    // A graphic that fills its parent and so lies between the pointer and the sign.
    cover->AddComponent<Graphic>()->Rectangle().Fill();
    screen.MoveMouse(sign);
    screen.Run(0.6);
    EXPECT_FALSE(IsTooltipShown());

    // Without the cover the tooltip comes though the mouse has not moved; with the cover back, it
    // goes again.
    cover->SetActive(false);
    screen.Run(0.6);
    EXPECT_TRUE(IsTooltipShown());
    screen.ExpectLooksLike("ControlsSign");
    cover->SetActive(true);
    screen.Run(0.1);
    EXPECT_FALSE(IsTooltipShown());

    // What is left does not take away the tooltip of what comes next.
    cover->SetActive(false);
    screen.Run(0.6);
    // Now the cover has a tooltip of its own. The sign, on losing the pointer, must not close the
    // one that the cover has just opened.
    cover->AddComponent<TooltipTrigger>()->SetLocalizedMessages({"Gold"});
    cover->SetActive(true);
    screen.MoveMouse(sign + Vector2{3, 0});
    screen.Run(0.6);
    EXPECT_TRUE(IsTooltipShown());

    // Its own goes, though that was on the other panel.
    cover->SetActive(false);
    // Makes the sign use a second panel, so that two panels are in play when the pointer passes to
    // the cover.
    SceneObject::Find("Sign")->GetComponent<TooltipTrigger3D>()->IsArenaRankTooltipTrigger = true;
    auto arenaPanel = SceneObject::Find("CanvasRoot")->FindChild("Tooltips/widget_currentArena_tip(Clone)");
    screen.Run(0.6);
    EXPECT_TRUE(IsShown(arenaPanel));
    cover->SetActive(true);
    screen.MoveMouse(sign);
    screen.Run(0.6);
    // The sign has to close the panel it opened, while the cover's text appears on the usual one.
    EXPECT_FALSE(IsShown(arenaPanel));
    EXPECT_TRUE(IsTooltipShown());
}

TEST_F(Controls, GlowLiesAroundAnImageThatKeepsItsProportions) {
    auto frame = SceneObject::Make("Frame", Find("Grid")->Parent().Get());
    // A frame of 200 by 100, in which the fitter sizes the picture by its own proportions.
    frame->AddComponent<Rectangle>()->SetSize({200, 100});
    auto image = SceneObject::Make("Picture", frame.Get())->AddComponent<Image>();
    image->SetSprite(Find<Image>("Buttons/Play")->Sprite());
    image->Object().AddComponent<AspectFitter>();
    auto glow = SpriteOutlineGlow::Create(image, Colour::White, 3);
    // Hidden at first, because the picture has no final size yet that the glow could follow.
    EXPECT_FALSE(glow->GetComponent<Image>()->IsEnabled());
    screen.Run(0.3);
    EXPECT_TRUE(glow->GetComponent<Image>()->IsEnabled());
    // A width of 3 on each side adds 6 in both directions: a picture of 100 by 100 would get a
    // glow of 106 by 106.
    EXPECT_EQ(Rectangle::Of(*glow->GetComponent<Image>()).Size(), image->Rectangle().Size() + Vector2(6, 6));
}

TEST_F(Controls, TooltipHasABoxForEachTextAndKeepsOnTheScreen) {
    auto trigger = Find<TooltipTrigger>("Buttons/Play");
    trigger->SetLocalizedMessages({"one", "", "two", "three"});
    // The tooltip's right edge meets the button's left edge, which would push the panel over the
    // border of the screen.
    trigger->SetAnchorEdge(RectangleEdge::Left);
    trigger->SetTooltipEdge(RectangleEdge::Right);
    trigger->Fire(/*instant=*/true);
    screen.Run(0.1);
    ASSERT_TRUE(IsTooltipShown());
    // Four texts, of which the empty one gets no box.
    EXPECT_EQ(TooltipPanel()->Object().ChildCount(), 3);
    EXPECT_EQ(screen.TextOf(TooltipPanel(), "Message"), "one");
    Camera& camera = *SceneObject::Find("UI")->FindChild("Camera")->GetComponent<Camera>();
    // The panel's left corner is held 20 pixels from the border.
    EXPECT_NEAR(camera.WorldToScreen(Rectangle::Of(*TooltipPanel()).WorldCorners()[0]).x, 20, 0.1f);

    // The text comes at the last moment.
    trigger->OnTooltipShow = [&] { trigger->SetLocKeys({"common.dialog.accept"}); };
    // The callback sets one text in place of three while the tooltip is being shown, and the panel
    // must use the new one. Boxes left over are switched off.
    trigger->Fire(/*instant=*/true);
    screen.Run(0.1);
    EXPECT_FALSE(TooltipPanel()->Object().Child(1)->IsActive());
    EXPECT_EQ(screen.TextOf(TooltipPanel(), "Message"), LocalizationManager::GetText("common.dialog.accept"));
}

TEST_F(Controls, TooltipTellsWhatIsTrueNow) {
    auto play = Find("Buttons/Play");
    auto trigger = play->GetComponent<TooltipTrigger>();
    screen.MoveMouse(play);
    screen.Run(0.3);
    // Changed during the wait, which goes on: 0.3 and 0.3 seconds are still enough for it to
    // appear, with the new text.
    trigger->SetLocalizedMessages({"Two players wait"});
    screen.Run(0.3);
    ASSERT_TRUE(IsTooltipShown());
    EXPECT_EQ(screen.TextOf(TooltipPanel(), "Message"), "Two players wait");
    // A tooltip on show takes over a new text without being opened again.
    trigger->SetLocalizedMessages({"One player waits"});
    screen.Run(0.1);
    EXPECT_EQ(screen.TextOf(TooltipPanel(), "Message"), "One player waits");
    // With no text left there is nothing to show, so the panel goes while the pointer stays.
    trigger->SetLocalizedMessages({});
    screen.Run(0.1);
    EXPECT_FALSE(IsTooltipShown());
}

TEST_F(Controls, TooltipGoesByItselfOnPhones) {
    Find<TooltipTrigger>("Buttons/Play")->Fire(/*instant=*/true);
    screen.Run(0.1);
    // The platform changes while the tooltip is open, so the time limit must apply to one already
    // on show.
    Device::SetPlatform(PlatformKind::Mobile);
    // Still there after about 14.1 seconds and gone after 15.3, so the limit lies between them.
    screen.Run(14);
    EXPECT_TRUE(IsTooltipShown());
    screen.Run(1.2);
    EXPECT_FALSE(IsTooltipShown());
}

}  // namespace
