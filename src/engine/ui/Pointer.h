#pragma once

#include "base/Math.h"
#include "engine/Ref.h"
#include "engine/input/Mouse.h"

class Camera;
class SceneObject;

// Leads the mouse and the fingers to the UI.
namespace Pointer {

inline constexpr int Mouse = -1;
// For questions to which all fingers have the same answer, and only the mouse another one.
inline constexpr int AnyFinger = 0;

// Whether the mouse or a finger is over a graphic that is a pointer target, or was when this frame's input happened.
bool IsOverUi(int finger = Mouse);

// The front-most object that the pointer would hit there, and the camera of its canvas.
struct Hit {
    Ref<SceneObject> Object;
    Ref<::Camera> Camera;
};
Hit HitAt(Vector2 screen);
// What a press there is for: a finger that has just missed a control means that control.
Hit HitByPress(Vector2 screen, bool isFinger);
// What would take a press there; none where nothing does.
Ref<SceneObject> TakerOf(const Hit& hit);
// From a finger that hits nothing to press to the control that it has just missed; zero if there is none.
Vector2 WayToControl(Vector2 finger);

// How long the player could watch. A frame that takes long, because something loads, still shows only one picture.
// After half an hour without a sign of the player the screen may be dark, and the next press is only for waking it.
double SecondsWatched();

// Whoever presses a thing sooner than this after it has come has not seen it yet.
inline constexpr double SecondsToLook = 0.4;
// For so long a hand may be on its way to what lay there before.
inline constexpr double SecondsToReach = 1.2;

// Whether a press there would count now. A quick second one at the same place is for what the first one hit, and for
// nobody when something else has just come to lie there. A `PressFilter` may wait for longer.
bool AcceptsPressAt(Vector2 screen, int finger = Mouse);

// False once a press on the object cannot become a click any more, as when something else is dragged.
bool MayClick(const SceneObject& object);

// A finger that is held on the object has been answered: letting go is no click.
void SpendTouchOn(const SceneObject& object);

// How far a finger may miss what it means, in pixels.
float Reach();
// How far a press must move before it is a drag, in pixels.
float DragDistance(int finger = Mouse);
// Where the finger means to be: it rolls while it taps.
Vector2 PlaceOfFinger(Vector2 finger, Vector2 press);
// How soon presses must follow each other to count together, in seconds.
inline constexpr double DoubleClickTime = 0.3;
// A finger that stays for longer looks at a card, and does not take it, in seconds.
inline constexpr float LongestTap = 0.4f;
// How long ago the latest press began. To be asked while it is held or released.
double SecondsHeld(int finger, MouseButton button = MouseButton::Left);

// The engine calls it in each frame: sends the events that follow from the input.
void SendEvents();

}  // namespace Pointer
