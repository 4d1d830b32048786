/*
 * Pushes SDL events into the queue as a window system would and checks what the engine makes of
 * them in the next step. Make fills in the type and window, a test adds the rest, and Send queues
 * the event and runs one frame. Tests that need several events in the same frame call
 * SDL_PushEvent themselves and step afterwards. The screen is 200 by 100, and SDL counts from the
 * top while the engine counts from the bottom.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/device/Device.h"
#include "engine/input/InputEvents.h"
#include "tests/support/engine/TestScreen.h"

namespace {

// What the window system would send.
struct WindowEventsTest : testing::Test {
    SDL_Event Make(Uint32 type) const {
        SDL_Event event = {};
        event.type = type;
        // Mouse, key and text events keep the window id in the same place as window events, so
        // this serves them too.
        event.window.windowID = SDL_GetWindowID(SDL_GL_GetCurrentWindow());
        return event;
    }
    void Send(SDL_Event event) {
        // SDL copies the event into its queue, so the local one may go.
        SDL_PushEvent(&event);
        screen.Step();
    }
    void SendKey(Uint32 type, SDL_Scancode place, SDL_Keycode letter) {
        SDL_Event event = Make(type);
        event.key.keysym.scancode = place;
        event.key.keysym.sym = letter;
        Send(event);
    }

    TestScreen screen{200, 100};
};

TEST_F(WindowEventsTest, MouseAndFingersCountFromTheLowerLeft) {
    SDL_Event motion = Make(SDL_MOUSEMOTION);
    // In a window 100 high, 10 from the top is 90 from the bottom. SDL gives fingers as parts of
    // the window: 0.25 of 200 and 0.1 of 100 lead to the same point.
    motion.motion.x = 50;
    motion.motion.y = 10;
    Send(motion);
    EXPECT_EQ(Mouse::Position(), (Vector2{50, 90}));

    SDL_Event finger = Make(SDL_FINGERDOWN);
    finger.tfinger.fingerId = 77;
    finger.tfinger.x = 0.25f;
    finger.tfinger.y = 0.1f;
    Send(finger);
    ASSERT_EQ(Touches::Count(), 1);
    // Fingers are numbered from 0, whatever id SDL gives them.
    EXPECT_EQ(Touches::All()[0].Finger, 0);
    EXPECT_EQ(Touches::All()[0].Position, (Vector2{50, 90}));
}

TEST_F(WindowEventsTest, ATouchInDisguisePressesNoButton) {
    SDL_Event press = Make(SDL_MOUSEBUTTONDOWN);
    press.button.button = SDL_BUTTON_RIGHT;
    Send(press);
    EXPECT_TRUE(Mouse::IsHeld(MouseButton::Right));
    press.button.button = SDL_BUTTON_LEFT;
    // SDL also makes mouse events out of touches and marks them with this id. They must not count
    // as a button, or one touch would be heard twice.
    press.button.which = SDL_TOUCH_MOUSEID;
    Send(press);
    EXPECT_FALSE(Mouse::IsHeld(MouseButton::Left));
}

TEST_F(WindowEventsTest, AFingerCanActAsTheMouse) {
    // Now it is the other way round: the finger event makes no touch, and the mouse event made
    // from it counts.
    Touches::ActAsMouse(true);
    SDL_Event finger = Make(SDL_FINGERDOWN);
    finger.tfinger.fingerId = 77;
    Send(finger);
    EXPECT_EQ(Touches::Count(), 0);

    SDL_Event press = Make(SDL_MOUSEBUTTONDOWN);
    press.button.button = SDL_BUTTON_LEFT;
    press.button.which = SDL_TOUCH_MOUSEID;
    Send(press);
    EXPECT_TRUE(Mouse::IsHeld(MouseButton::Left));
}

TEST_F(WindowEventsTest, OnAPhoneTheLeftButtonIsAFinger) {
    Device::SetPlatform(PlatformKind::Mobile);
    SDL_Event motion = Make(SDL_MOUSEMOTION);
    motion.motion.x = 50;
    motion.motion.y = 10;
    Send(motion);
    // Moving without a button is no touch, as a finger in the air would not be one.
    EXPECT_EQ(Touches::Count(), 0);

    SDL_Event button = Make(SDL_MOUSEBUTTONDOWN);
    button.button.button = SDL_BUTTON_LEFT;
    button.button.x = 50;
    button.button.y = 10;
    Send(button);
    // With the button down, the motion moves the finger from 50 to 80.
    motion.motion.x = 80;
    Send(motion);
    ASSERT_EQ(Touches::Count(), 1);
    EXPECT_EQ(Touches::All()[0].Position, (Vector2{80, 90}));
    EXPECT_FALSE(Mouse::IsHeld(MouseButton::Left));

    button.type = SDL_MOUSEBUTTONUP;
    Send(button);
    // The touch is still listed in the frame in which it ends.
    screen.Step();
    EXPECT_EQ(Touches::Count(), 0);
}

TEST_F(WindowEventsTest, KeysAreNamedByLetterOrPlace) {
    // The letter of the layout decides here, not the place of the key.
    SendKey(SDL_KEYDOWN, SDL_SCANCODE_Q, SDLK_a);
    EXPECT_TRUE(Keyboard::IsHeld(Key::A)) << "as printed on a French keyboard";
    SendKey(SDL_KEYUP, SDL_SCANCODE_Q, SDLK_a);
    EXPECT_TRUE(Keyboard::WentUp(Key::A));
    // This letter is not Latin and names no key, so the place decides.
    SendKey(SDL_KEYDOWN, SDL_SCANCODE_Q, 0x439);
    EXPECT_TRUE(Keyboard::IsHeld(Key::Q)) << "where letters are Cyrillic";
    SendKey(SDL_KEYDOWN, SDL_SCANCODE_KP_0, SDLK_KP_0);
    EXPECT_TRUE(Keyboard::IsHeld(Key::Keypad0));
    SendKey(SDL_KEYDOWN, SDL_SCANCODE_F12, SDLK_F12);
    EXPECT_TRUE(Keyboard::IsHeld(Key::F12));
    // The mask alone is a key code without a letter, so again the place is what is left.
    SendKey(SDL_KEYDOWN, SDL_SCANCODE_EQUALS, static_cast<SDL_Keycode>(SDLK_SCANCODE_MASK));
    EXPECT_TRUE(Keyboard::IsHeld(Key::Equals)) << "a dead accent";
}

TEST_F(WindowEventsTest, TheKeyForCapitalsDoesWhatThePlayerMadeOfIt) {
    const std::pair<SDL_Keycode, Key> rows[] = {
        {SDLK_ESCAPE, Key::Escape}, {SDLK_BACKSPACE, Key::Backspace}, {SDLK_LCTRL, Key::LeftControl}};
    for (const auto& [meaning, key] : rows) {
        // The place says CapsLock, but the meaning that the system gives the key must win.
        SendKey(SDL_KEYDOWN, SDL_SCANCODE_CAPSLOCK, meaning);
        EXPECT_TRUE(Keyboard::IsHeld(key)) << ToString(key);
        EXPECT_FALSE(Keyboard::IsHeld(Key::CapsLock));
    }
}

TEST_F(WindowEventsTest, ALongTextIsComposedInOnePiece) {
    const std::string sentence(100, 'n');
    SDL_Event event = Make(SDL_TEXTEDITING_EXT);
    // A hundred letters do not fit the fixed array of the plain event, so this kind carries a
    // pointer. The text comes from SDL's allocator because its receiver has to release it with
    // SDL_free.
    event.editExt.text = SDL_strdup(sentence.c_str());
    Send(event);
    ASSERT_EQ(InputEvents::OfFrame().size(), 1);
    EXPECT_EQ(InputEvents::OfFrame()[0].Text, sentence);
}

TEST_F(WindowEventsTest, ComposedLettersComeOnceAndBeforeTheKeyThatEndsThem) {
    auto send = [&](Uint32 type, const char* letters) {
        SDL_Event event = Make(type);
        // Both kinds have them in the same place.
        SDL_strlcpy(event.text.text, letters, sizeof event.text.text);
        SDL_PushEvent(&event);
    };
    // Runs one frame and joins what it brought in order: written text as it is, "key" for a key
    // press, and nothing for composing.
    auto written = [&] {
        screen.Step();
        std::string all;
        for (const InputEvent& event : InputEvents::OfFrame())
            all += event.Kind == InputKind::KeyDown ? "key" : event.Kind == InputKind::Written ? event.Text : "";
        return all;
    };
    send(SDL_TEXTEDITING, "녕");
    screen.Step();
    SDL_Event space = Make(SDL_KEYDOWN);
    // The finished letter arrives last in the queue, behind the key that ended it. It must be told
    // before that key, and not a second time when its own event comes.
    SDL_PushEvent(&space);
    send(SDL_TEXTINPUT, " ");
    send(SDL_TEXTEDITING, "");
    send(SDL_TEXTINPUT, "녕");
    EXPECT_EQ(written(), "녕key ");

    // The text that the player leaves keeps them.
    send(SDL_TEXTEDITING, "녕");
    screen.Step();
    // The letters stay with the text that is left, so the late event for them must be dropped.
    InputEvents::EndWriting();
    send(SDL_TEXTINPUT, "녕");
    EXPECT_EQ(written(), "");

    // Some input methods drop them, and the player writes the same again.
    send(SDL_TEXTEDITING, "녕");
    screen.Step();
    InputEvents::EndWriting();
    // A new composition has begun, so the same letter is no longer the late one and counts.
    send(SDL_TEXTEDITING, "녕");
    send(SDL_TEXTINPUT, "녕");
    EXPECT_EQ(written(), "녕");
}

TEST_F(WindowEventsTest, TheClientFollowsItsWindow) {
    SDL_Event window = Make(SDL_WINDOWEVENT);
    // A window may come back in either way, and each has to end the pause.
    for (auto comesBack : {SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_MAXIMIZED}) {
        window.window.event = SDL_WINDOWEVENT_MINIMIZED;
        Send(window);
        EXPECT_TRUE(Engine::IsPaused());
        window.window.event = comesBack;
        Send(window);
        EXPECT_FALSE(Engine::IsPaused());
    }
    // Comes last, since the engine has ended after it.
    Send(Make(SDL_QUIT));
    EXPECT_TRUE(Engine::HasEnded());
}

}  // namespace
