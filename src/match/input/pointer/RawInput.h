#pragma once

#include <algorithm>
#include <vector>

#include "base/Enum.h"
#include "config/match/MatchIds.h"
#include "engine/GameTime.h"
#include "match/board/targeting/Raycasts.h"

// A release is fast or slow by how long the press lasted. The mouse cancels with the right button or Escape, and
// another window that comes to the front cancels any press.
ENUM(TouchEventType, int32_t, None, Held, Up_Fast, Up_Slow, Cancel);

// The press with which a gesture began.
struct RawOnDownInput {
    // Below 0 without one.
    double frameTime = -1;
    Vector2 screenPosition = {};
    Ref<Card3D> cardUnderPointer = {};
};

// The pointer went down or up. In a long frame it has moved on since, and what lay there may have closed.
struct PointerChange {
    bool isDown = false;
    Vector2 position;
    bool isOverUi = false;
    bool isCancelled = false;
    // The frame's own time, unless the frame was a long one: that must not make a hold of a tap.
    double earliestTime = GameTime::ExactNow() - std::max(GameTime::Delta() - UsualFrame, 0.0f);
    static constexpr float UsualFrame = 1.0f / 30;
};

// One frame of the mouse or the first finger. Without a finger on the screen there is no position.
struct RawInput {
    bool isTouch = false;
    // No card is found through the UI.
    bool isOverUi = false;
    // A card that is let go over a control of the HUD goes back. Signs of lanes don't count: they only explain.
    bool isOverControl = false;
    Vector2 screenPosition;
    Vector2 deltaScreenPosition;
    // On the board, and at the height of a dragged card.
    Vector3 worldPosition;
    Vector3 dragCardPosition;

    Ref<Card3D> cardUnderPointer;
    Ref<Card3D> doubleCardHalfUnderPointer;
    Ref<Card3D> avatarCardUnderPointer;
    CardNetUid cardUnderPointerId;

    TouchEventType lastTouchEvent = TouchEventType::None;
    TouchEventType touchEvent = TouchEventType::None;
    RawOnDownInput onDownInput;
    // Came in this frame and counts in later ones: a gesture makes one step a frame.
    std::vector<PointerChange> laterChanges;

    bool IsHeld() const { return touchEvent == TouchEventType::Held; }
    bool IsNewPress() const { return IsHeld() && lastTouchEvent != TouchEventType::Held; }
    bool IsReleased() const { return touchEvent == TouchEventType::Up_Fast || touchEvent == TouchEventType::Up_Slow; }
    bool IsHovering() const { return !isTouch && touchEvent == TouchEventType::None; }
    // A finger that rests for long only looks at a card.
    bool IsClick() const { return isTouch ? touchEvent == TouchEventType::Up_Fast : IsReleased(); }
    bool IsOn(CardNetUid card) const;
    bool HasMoved() const { return deltaScreenPosition != Vector2(); }
    float DistanceFromPress() const { return (screenPosition - onDownInput.screenPosition).Length(); }
};

struct CastRange {
    float MaxDistance;
    float DragCardHeight;
};

// The frame that follows `last`, in which the pointer can hit `cards` and the avatars.
RawInput CollectRawInput(const RawInput& last, const BoardState& board, CardCast::Cards cards, CastRange range);

// Up the screen, or at most 45 degrees aside.
bool IsUpGesture(Vector2 gesture);
// A card that is let go here has not left the hand.
bool IsPointerInsideReturnToHandBounds(const RawInput& input, const BoardState& board);
