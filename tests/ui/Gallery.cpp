/*
 * Drives a gallery scene as a player would, by mouse, touch, wheel and keys, and checks both the
 * state of the controls and stored pictures of the screen. Gallery loads the scene and finds
 * things on its pages; UsedControls builds on it with a fixed course of input, and Switches with
 * the page of effects. Since the fixtures do their work in constructors, each test starts from a
 * freshly loaded scene.
 */
#include <gtest/gtest.h>

#include "engine/Scenes.h"
#include "engine/content/ContentSource.h"
#include "engine/motion/Director.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/sound/SoundSource.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "tests/support/engine/TestScreen.h"

namespace {

// The scene in tests/gallery/, with a player before it.
class Gallery : public testing::Test {
protected:
    Gallery() {
        // The folder must be known before the scene in it is loaded. It is static state, so the
        // destructor sets it back.
        ContentSource::AlsoLookIn("tests/gallery");
        Scenes::Load("Gallery");
        screen.Run(0.2);
    }
    ~Gallery() override { ContentSource::AlsoLookIn(""); }

    template <class T>
    static Ref<T> Find(std::string_view path) {
        // Paths start below the pages of the canvas. A missing object gives a null reference,
        // which a test must not follow.
        Ref<SceneObject> found = SceneObject::Find("CanvasRoot")->FindChild("Pages")->FindChild(path);
        return found ? found->GetComponent<T>() : nullptr;
    }
    void Open(std::string_view page) {
        screen.Click(SceneObject::Find("CanvasRoot")->FindChild("Tabs")->FindChild(page));
        // Takes the pointer off the tab and into a corner, so that it does not light up anything
        // in the pictures.
        screen.MoveMouse(Vector2{1, 1});
        screen.Run(0.2);
    }

    TestScreen screen{1280, 720};
};

// A player has used each control of the first page. A finger still lies on one and the pointer on another, and two
// letters are selected.
class UsedControls : public Gallery {
protected:
    UsedControls() {
        play->OnClick.Add(play.Get(), [this] { timesPlayed++; });
        screen.Click(music);
        screen.Tap(names);
        screen.Tap(locked);
        screen.Click(play);
        // Return goes to the control used last, so it must come straight after the click on the
        // button: one click and one key make two plays.
        screen.PressKey(Key::Return);
        screen.Click(name);
        screen.Type("Zoë");
        screen.Turn(list, {0, -1});
        screen.Run(0.5);

        // The touch begins but never ends, which keeps the button pressed for the picture.
        screen.Touch(Find<Button>("Controls/Left/Plain"), TouchPhase::Began);
        name->Focus();
        name->SelectText(0, 2);
        screen.MoveMouse(play);
        screen.Run(0.2);
    }

    // These are looked up after the base constructor has loaded the scene and before this class's
    // own constructor body uses them.
    Ref<Slider> music = Find<Slider>("Controls/Middle/Music/Slider");
    Ref<Toggle> names = Find<Toggle>("Controls/Middle/On");
    Ref<Toggle> locked = Find<Toggle>("Controls/Middle/ToggleOff");
    Ref<TextField> name = Find<TextField>("Controls/Middle/Name");
    Ref<ScrollView> list = Find<ScrollView>("Controls/Right/List");
    Ref<Button> play = Find<Button>("Controls/Left/Primary");
    int timesPlayed = 0;
};

TEST_F(UsedControls, HaveAnsweredMouseTouchAndKeys) {
    // A click lands on the middle of the slider, hence half its range.
    EXPECT_NEAR(music->Value(), 0.5f, 0.01f);
    EXPECT_FALSE(names->IsOn());
    // This toggle was tapped like the other one but must keep its value.
    EXPECT_TRUE(locked->IsOn());
    EXPECT_EQ(timesPlayed, 2);
    EXPECT_EQ(name->Text(), "Zoë");
    EXPECT_LT(list->VerticalPosition(), 1);
}

TEST_F(UsedControls, LookAsPainted) {
    screen.ExpectLooksLike("GalleryControls");
}

TEST_F(UsedControls, ADropdownIsLedByKeys) {
    auto quality = Find<Dropdown>("Controls/Middle/Quality");
    quality->Select();
    // The first Return opens the list, Up moves the choice within it, and the second Return takes
    // that choice and must set the value.
    screen.PressKey(Key::Return);
    screen.PressKey(Key::Up);
    screen.Run(0.2);
    screen.ExpectLooksLike("GalleryDropdown");
    screen.PressKey(Key::Return);
    EXPECT_EQ(quality->Value(), 1);
}

TEST_F(Gallery, TabsShowTheirPages) {
    for (const char* page : {"Windows", "Cards", "Texts"}) {
        Open(page);
        // The first page must be gone before the picture of another is taken.
        EXPECT_FALSE(Find<Image>("Controls")->IsActiveAndEnabled());
        screen.ExpectLooksLike(std::string("Gallery") + page);
    }
}

class Switches : public Gallery {
protected:
    Switches() { Open("Effects"); }
    // Names a switch by its place on the left of the page; what it sets off is looked up under the
    // stage or the sounds.
    void Press(std::string_view name) { screen.Click(Find<Toggle>("Effects/Left/" + std::string(name))); }
};

TEST_F(Switches, PlayOneEffectAtATime) {
    Press("Sparks");
    EXPECT_TRUE(Find<ParticleSystem>("Effects/Stage/Sparks")->IsAlive());
    // Nobody switches the sparks off by hand: choosing another effect must do it.
    Press("Bolt");
    EXPECT_FALSE(Find<ParticleSystem>("Effects/Stage/Sparks")->IsActiveAndEnabled());
}

TEST_F(Switches, PlayTimelines) {
    Press("Bolt");
    EXPECT_TRUE(Find<Director>("Effects/Stage/Bolt")->IsPlaying());
    // The impact comes partway through the timeline: no particles after about 0.3 seconds, but
    // some after 0.7.
    screen.Run(0.3);
    EXPECT_FALSE(Find<ParticleSystem>("Effects/Stage/Bolt/Impact/Burst")->IsAlive());
    screen.Run(0.4);
    EXPECT_TRUE(Find<ParticleSystem>("Effects/Stage/Bolt/Impact/Burst")->IsAlive());
}

TEST_F(Switches, PlaySounds) {
    Press("Open");
    EXPECT_TRUE(Find<SoundSource>("Effects/Sounds/Open")->IsPlaying());
}

}  // namespace
