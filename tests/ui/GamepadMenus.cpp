#include "engine/draw/Camera.h"
#include "engine/input/Cursor.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Slider.h"
#include "tests/support/engine/TestScreen.h"
#include "tests/support/ui/TestGamepad.h"
#include "tests/support/ui/TestTexts.h"
#include "tests/support/ui/TestWindows.h"
#include "ui/LaterFloors.h"
#include "ui/input/EventTriggers.h"
#include "ui/input/GamepadActionIcon.h"
#include "ui/input/GamepadActionText.h"
#include "ui/input/InactiveCursorHider.h"
#include "ui/input/ScrollRectGamepadInput.h"
#include "ui/input/TabGroup.h"

namespace {

using Story = std::vector<std::string>;

class GamepadMenusTest : public TestWindows<> {
protected:
    static std::string Selected() { return Selection::Current() ? Selection::Current()->Name() : ""; }

    TestGamepad gamepad{client};
};

TEST_F(GamepadMenusTest, ChangesASettingFromTheStartMenu) {
    gamepad.Press(SDL_CONTROLLER_BUTTON_A);
    EXPECT_EQ(Selected(), "_welcomeButton") << "The first press only wakes the menu.";
    gamepad.Press(SDL_CONTROLLER_BUTTON_DPAD_DOWN);
    EXPECT_EQ(Selected(), "_optionsButton");
    gamepad.Press(SDL_CONTROLLER_BUTTON_A);
    ASSERT_TRUE(client.RunUntil([] { return Manager().IsWindowVisible("OptionsWinMobile"); }));
    client.Run(0.5);
    gamepad.Press(SDL_CONTROLLER_BUTTON_A);
    ASSERT_TRUE(client.RunUntil([] { return Manager().PopupCount() == 1; }));
    client.Run(0.5);
    gamepad.Press(SDL_CONTROLLER_BUTTON_RIGHTSHOULDER);
    EXPECT_EQ(Selected(), "Slider");
    float before = SettingsManager::Instance()->GetSettings().MasterVolume;
    gamepad.Press(SDL_CONTROLLER_BUTTON_DPAD_LEFT);
    EXPECT_NEAR(SettingsManager::Instance()->GetSettings().MasterVolume, before - 0.1f, 1e-4f);

    gamepad.Press(SDL_CONTROLLER_BUTTON_B);
    client.Run(0.5);
    EXPECT_EQ(Manager().PopupCount(), 0);
    EXPECT_EQ(SettingsManager::Instance()->GetSettings().MasterVolume, before);
}

}  // namespace
