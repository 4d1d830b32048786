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
        ContentSource::AlsoLookIn("tests/gallery");
        Scenes::Load("Gallery");
        screen.Run(0.2);
    }
    ~Gallery() override { ContentSource::AlsoLookIn(""); }

    template <class T>
    static Ref<T> Find(std::string_view path) {
        Ref<SceneObject> found = SceneObject::Find("CanvasRoot")->FindChild("Pages")->FindChild(path);
        return found ? found->GetComponent<T>() : nullptr;
    }
    void Open(std::string_view page) {
        screen.Click(SceneObject::Find("CanvasRoot")->FindChild("Tabs")->FindChild(page));
        screen.MoveMouse(Vector2{1, 1});
        screen.Run(0.2);
    }

    TestScreen screen{1280, 720};
};

TEST_F(Gallery, ControlsAnswerMouseTouchAndKeys) {
    auto music = Find<Slider>("Controls/Middle/Music/Slider");
    auto names = Find<Toggle>("Controls/Middle/On");
    auto locked = Find<Toggle>("Controls/Middle/ToggleOff");
    auto quality = Find<Dropdown>("Controls/Middle/Quality");
    auto name = Find<TextField>("Controls/Middle/Name");
    auto list = Find<ScrollView>("Controls/Right/List");
    auto play = Find<Button>("Controls/Left/Primary");
    int timesPlayed = 0;
    play->OnClick.Add(play.Get(), [&] { timesPlayed++; });

    screen.Click(music);
    EXPECT_NEAR(music->Value(), 0.5f, 0.01f);
    screen.Tap(names);
    screen.Tap(locked);
    EXPECT_FALSE(names->IsOn());
    EXPECT_TRUE(locked->IsOn());
    screen.Click(play);
    screen.PressKey(Key::Return);
    EXPECT_EQ(timesPlayed, 2);
    screen.Click(name);
    screen.Type("Zoë");
    EXPECT_EQ(name->Text(), "Zoë");
    screen.Turn(list, {0, -1});
    screen.Run(0.5);
    EXPECT_LT(list->VerticalPosition(), 1);

    name->SelectText(0, 2);
    screen.Touch(Find<Button>("Controls/Left/Plain"), TouchPhase::Began);
    name->Focus();
    name->SelectText(0, 2);
    screen.MoveMouse(play);
    screen.Run(0.2);
    screen.ExpectLooksLike("GalleryControls");

    quality->Select();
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
        EXPECT_FALSE(Find<Image>("Controls")->IsActiveAndEnabled());
        screen.ExpectLooksLike(std::string("Gallery") + page);
    }
}

TEST_F(Gallery, SwitchesPlayEffectsTimelinesAndSounds) {
    Open("Effects");
    auto press = [&](std::string_view name) { screen.Click(Find<Toggle>("Effects/Left/" + std::string(name))); };

    press("Sparks");
    EXPECT_TRUE(Find<ParticleSystem>("Effects/Stage/Sparks")->IsAlive());
    press("Bolt");
    EXPECT_FALSE(Find<ParticleSystem>("Effects/Stage/Sparks")->IsActiveAndEnabled());
    EXPECT_TRUE(Find<Director>("Effects/Stage/Bolt")->IsPlaying());
    screen.Run(0.3);
    EXPECT_FALSE(Find<ParticleSystem>("Effects/Stage/Bolt/Impact/Burst")->IsAlive());
    screen.Run(0.4);
    EXPECT_TRUE(Find<ParticleSystem>("Effects/Stage/Bolt/Impact/Burst")->IsAlive());
    press("Open");
    EXPECT_TRUE(Find<SoundSource>("Effects/Sounds/Open")->IsPlaying());
}

}  // namespace
