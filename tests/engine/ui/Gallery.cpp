/*
 * Lays out the basic controls on one screen, puts them into different states by code, touch, mouse
 * and keys, and compares what is drawn with two named pictures. Add copies a part from its
 * template onto the canvas of the fixture and places it, and SetText fills in a label inside it.
 * The second picture builds on the state that the first one left, so the order of the steps
 * matters.
 */
#include <gtest/gtest.h>

#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "tests/support/engine/TestScreen.h"

namespace {

// Every basic control in all its states, made of the parts that windows use.
class Gallery : public testing::Test {
protected:
    Gallery() {
        auto camera = screen.Add<Camera>("CameraUI");
        // This camera draws nothing but the UI layer.
        camera->SetLayerMask(Layers::MaskOf({Layers::UI}));
        camera->SetBackground({0.1f, 0.09f, 0.12f, 1});
        canvas = screen.Add<Canvas>("CanvasRoot");
        canvas->SetCamera(camera);
    }

    // `corner` in pixels from the upper left of the screen.
    template <class Control>
    Ref<Control> Add(std::string_view part, Vector2 corner) {
        auto object = SceneObject::Copy(AssetCache::Load<ObjectTemplate>(part), &canvas->Object());
        // The cast is to a reference, so a part whose root has no Rectangle throws here instead of
        // being placed wrongly.
        auto& place = dynamic_cast<Rectangle&>(object->Transform());
        // The call sets the size as well as the inset, so the part's own size is passed back in to
        // keep it.
        place.SetInsetAndSize(RectangleEdge::Left, corner.x, place.Width());
        place.SetInsetAndSize(RectangleEdge::Top, corner.y, place.Height());
        return object->GetComponent<Control>();
    }

    // `label` may be a path through several children, as in "Area/placeholder".
    static void SetText(const Component& control, std::string_view label, std::string text) {
        control.Object().FindChild(label)->GetComponent<Label>()->SetText(std::move(text));
    }

    TestScreen screen{1280, 720};
    Ref<Canvas> canvas;
};

TEST_F(Gallery, ShowsAllControls) {
    std::vector<Ref<Button>> buttons;
    for (const char* text : {"Normal", "Highlighted", "Pressed", "Disabled"}) {
        // The size is read before the new button is added, so the buttons stand at 40, 120, 200
        // and 280.
        buttons.push_back(Add<Button>("Button", {40, 40 + 80 * static_cast<float>(buttons.size())}));
        SetText(*buttons.back(), "Caption", text);
    }
    buttons[3]->SetInteractable(false);

    auto on = Add<Toggle>("Toggle", {340, 40}), off = Add<Toggle>("Toggle", {340, 100});
    on->SetOn(true);
    SetText(*on, "Caption", "On");
    SetText(*off, "Caption", "Off");
    Add<Slider>("Slider", {340, 160})->SetValue(0.3f);
    Add<Slider>("Slider", {340, 220})->SetValue(1);
    SetText(*Add<TextField>("TextField", {340, 280}), "Area/placeholder", "Your name");
    auto field = Add<TextField>("TextField", {340, 350});
    field->SetText("selected words");
    auto dropdown = Add<Dropdown>("Dropdown", {340, 420});
    dropdown->AddOptions({"Very Low", "Low", "Medium", "High"});
    dropdown->SetValue(2);

    auto list = Add<ScrollView>("ScrollList", {700, 40});
    for (int i = 1; i <= 20; i++) {
        auto row = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("BodyText"), &list->Content()->Object());
        row->GetComponent<Label>()->SetText("Row " + std::to_string(i));
    }

    // The touch begins and is not ended, which holds this button down. That leaves the mouse free
    // to highlight another one in the same picture.
    screen.Touch(buttons[2], TouchPhase::Began);
    field->Focus();
    // The first eight characters are the word "selected".
    field->SelectText(0, 8);
    screen.MoveMouse(buttons[1]);
    // States other than a press fade in, so some time has to pass before the picture is taken.
    screen.Run(0.2);
    screen.ExpectLooksLike("Controls");

    // From here on only keys are used: Return opens the list and Up moves within it.
    dropdown->Select();
    screen.PressKey(Key::Return);
    screen.PressKey(Key::Up);
    screen.Run(0.2);
    screen.ExpectLooksLike("ControlsByKeyboard");
}

}  // namespace
