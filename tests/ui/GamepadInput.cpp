/*
 * Checks how raw stick and button states become directions and actions. The first test feeds
 * angles straight into a DirectionState, while the others move a simulated gamepad and ask the
 * shared GamepadInputManager frame by frame. Much depends on time: how long a direction has been
 * held decides whether it counts, and when it repeats.
 */
#include <cmath>
#include <numbers>

#include "tests/support/ui/TestGamepad.h"
#include "ui/input/GamepadInputManager.h"

namespace {

using namespace GamepadInput;
using Channel = DirectionState::Type;

constexpr float Pi = std::numbers::pi_v<float>;

GamepadInputManager& Manager() {
    return GamepadInputManager::Instance();
}

// The vertical axis points down, so a positive angle leads downwards: Pi / 2 is Down and -Pi / 2
// is Up.
HardwareState LeftStickAt(float angle) {
    HardwareState hardware;
    hardware.Sticks.Vector[0] = {std::cos(angle), std::sin(angle)};
    return hardware;
}

// What a channel holds after the stick has rested at one angle after the other, from its middle on.
Direction After(TestClient& client, std::initializer_list<float> angles, Channel channel) {
    DirectionState state;
    for (float angle : angles) {
        // Each angle is held for 0.2 seconds, frame by frame, because a direction is taken over
        // only after some time. The state is new on each call, so no row affects the next.
        for (double passed = 0; passed < 0.2; passed += TestClient::FrameTime) {
            state.Update(LeftStickAt(angle));
            client.Step();
        }
    }
    return state.GetDirection(channel);
}

}  // namespace

TEST(GamepadInput, DirectionsStayUntilTheStickHasClearlyLeftThem) {
    TestClient client;
    // Eight-way sectors end Pi / 8 from their middle, four-way ones Pi / 4. Coming from Right,
    // 0.01 past the edge still gives Right and 0.055 gives UpRight, whereas a stick that starts
    // there is UpRight at once. The rows around Pi check that the jump from Pi to -Pi does not
    // look like a full turn.
    const struct {
        std::initializer_list<float> Angles;
        Direction EightWay, FourWay;
    } rows[] = {
        {{0}, Direction::Right, Direction::Right},
        {{-Pi / 2}, Direction::Up, Direction::Up},
        {{Pi / 2}, Direction::Down, Direction::Down},
        {{Pi}, Direction::Left, Direction::Left},
        {{-Pi + 0.01f}, Direction::Left, Direction::Left},
        {{-3 * Pi / 4 - 0.01f}, Direction::UpLeft, Direction::Left},
        {{3 * Pi / 4 - 0.01f}, Direction::DownLeft, Direction::Down},
        {{-Pi / 8 - 0.01f}, Direction::UpRight, Direction::Right},
        // A direction is left 3 degrees, or 0.052, behind the edge of its sector.
        {{0, -Pi / 8 - 0.01f}, Direction::Right, Direction::Right},
        {{0, -Pi / 8 - 0.055f}, Direction::UpRight, Direction::Right},
        {{0, -Pi / 4 - 0.05f}, Direction::UpRight, Direction::Right},
        {{0, -Pi / 4 - 0.055f}, Direction::UpRight, Direction::Up},
        {{Pi, -7 * Pi / 8 + 0.04f}, Direction::Left, Direction::Left},
        {{-Pi + 0.01f, 7 * Pi / 8 - 0.04f}, Direction::Left, Direction::Left},
        {{Pi, 7 * Pi / 8 - 0.06f}, Direction::DownLeft, Direction::Left},
    };
    for (const auto& row : rows) {
        // The last angle is printed to tell which row failed.
        EXPECT_EQ(After(client, row.Angles, Channel::Primary), row.EightWay) << *std::prev(row.Angles.end());
        EXPECT_EQ(After(client, row.Angles, Channel::Primary_FourWay), row.FourWay) << *std::prev(row.Angles.end());
    }
}

TEST(GamepadInput, FlicksCountWhenTheyEndAndDetoursNever) {
    TestClient client;
    TestGamepad gamepad(client);
    client.Step();
    auto pressedWithin = [&](double seconds) {
        std::vector<Direction> pressed;
        // The small margin keeps rounding in the sum of frame times from adding one more frame.
        for (double passed = 0; passed < seconds - 0.001; passed += TestClient::FrameTime) {
            client.Step();
            if (Direction now = Manager().GetDirectionThisFrame(); now != Direction::None)
                pressed.push_back(now);
        }
        return pressed;
    };
    using Directions = std::vector<Direction>;

    gamepad.Push(SDL_CONTROLLER_AXIS_LEFTX, -1);
    // After 0.05 seconds a push is too short to count yet. Letting go ends it, and only then is it
    // reported, once, as Left.
    EXPECT_EQ(pressedWithin(0.05), Directions());
    gamepad.Push(SDL_CONTROLLER_AXIS_LEFTX, 0);
    EXPECT_EQ(pressedWithin(0.2), Directions{Direction::Left});

    gamepad.Push(SDL_CONTROLLER_AXIS_LEFTY, -1);
    EXPECT_EQ(pressedWithin(0.2), Directions{Direction::Up});
    gamepad.Push(SDL_CONTROLLER_AXIS_LEFTY, 0);
    // Here the stick passes through Left on its way from Up to the middle. Up stays in force, and
    // the release must not be taken for a flick to the left.
    gamepad.Push(SDL_CONTROLLER_AXIS_LEFTX, -1);
    EXPECT_EQ(pressedWithin(0.05), Directions());
    EXPECT_EQ(Manager().GetDirection(), Direction::Up);
    gamepad.Push(SDL_CONTROLLER_AXIS_LEFTX, 0);
    EXPECT_EQ(pressedWithin(0.2), Directions());
}

TEST(GamepadInput, HeldDirectionsRepeatInTimeWhateverTheFramesTake) {
    TestClient client;
    TestGamepad gamepad(client);
    client.Step();
    gamepad.Hold(SDL_CONTROLLER_BUTTON_DPAD_UP);
    gamepad.Hold(SDL_CONTROLLER_BUTTON_DPAD_LEFT);
    auto repeats = [&](double seconds) {
        // Passes the whole time as a single frame, so one answer may have to hold several repeats.
        client.Step(seconds);
        return Manager().GetDirectionEvent_AllowDiagonals(true).Count;
    };
    EXPECT_EQ(repeats(0.01), 0);
    EXPECT_EQ(repeats(0.101), 1) << "the press";
    EXPECT_EQ(Manager().GetDirectionEvent_AllowDiagonals(true).Direction, Direction::UpLeft);
    // Without diagonals, the two held buttons come down to one of their directions.
    EXPECT_EQ(Manager().GetDirection(), Direction::Left);
    // The counts fit a first repeat 0.5 seconds after the press and more at steps of 0.15. This
    // frame ends at 0.49, just too early; the next ends at 0.85 and must make up for those at 0.5,
    // 0.65 and 0.8.
    EXPECT_EQ(repeats(0.49), 0);
    // 0.35 s too late: the next one is due in 0.1 s.
    EXPECT_EQ(repeats(0.36), 3);
    // Repeats are not new presses.
    EXPECT_EQ(Manager().GetDirectionThisFrame(), Direction::None);
    EXPECT_EQ(repeats(0.09), 0);
    EXPECT_EQ(repeats(0.02), 1);
}

TEST(GamepadInput, ActionsFollowTheirButtonsWhereGamepadsAreAllowed) {
    TestClient client;
    TestGamepad gamepad(client);
    client.Step();
    gamepad.Hold(SDL_CONTROLLER_BUTTON_RIGHTSHOULDER);
    gamepad.Push(SDL_CONTROLLER_AXIS_TRIGGERLEFT, 0.5f);
    client.Step();
    // Two inputs set off three actions, so one of them serves more than one action.
    for (ActionType action : {ActionType::TabRight, ActionType::UseRing, ActionType::PageLeft})
        EXPECT_TRUE(Manager().GetActionThisFrame(action)) << ToString(action);
    EXPECT_FALSE(Manager().GetAction(ActionType::Confirm));
    // ActionCount is no action but the end of the list, and must be answered without a button.
    EXPECT_FALSE(Manager().GetAction(ActionType::ActionCount));
    EXPECT_EQ(GamepadInputManager::GetButtonTypeMappedToAction(ActionType::ActionCount), ButtonType::Invalid);
    // One frame later the button is still held, so the action goes on but no longer counts as new.
    client.Step();
    EXPECT_TRUE(Manager().GetAction(ActionType::TabRight));
    EXPECT_FALSE(Manager().GetAnyActionThisFrame());

    *PlatformUtils::IsSwitchPrototypeTest = false;
    // With the flag off, even a button that is still held gives no action.
    EXPECT_FALSE(Manager().GetAction(ActionType::TabRight));
}
