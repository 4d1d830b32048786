#pragma once

#include <functional>
#include <string>

#include "base/DateTime.h"
#include "engine/SceneObject.h"

// Small things that many windows need.
namespace WindowUtils {

// --- Simple dialogs; the text is the title ---

void OpenAlertDialog(const std::string& text, std::function<void()> onAccept);
void OpenConfirmationDialog(const std::string& text, std::function<void()> onAccept, std::function<void()> onCancel);
// Only the caller closes this dialog.
void OpenLoadingDialog(const std::string& text);

// Shown, and not on its way out.
bool IsThere(const SceneObject& window);

// How much time is left, in days. For the last two days in hours, minutes and seconds.
std::string GetQuorrinString(TimeSpan timeSpan);
// "01:05"; whole hours are left out.
std::string MinutesAndSeconds(double seconds);

// --- Places ---

// Anchors a rectangle where the main camera sees a point of the world; answers that place as a fraction of the screen.
// A z above 0 counts as 1 less.
Vector2 MoveToWorldSpacePoint(Rectangle& rectTransform, Vector3 worldPosition);
void MatchRectTransform(const Ref<SceneObject>& source, const Ref<SceneObject>& target);
// Grows by the amount on each side.
void InflateRectTransform(const Ref<SceneObject>& object, Vector2 inflateAmount);
void CenterRectTransform(SceneObject& object);
// The middle of the screen, as near to the UI's camera as it sees.
Vector3 GetCenteredWorldPoint();
// How much the objects above the child, up to and with the parent, scale it.
Vector3 GetScalingFactorToParent(const SceneObject& child, const SceneObject& parent);

void RemoveChildren(SceneObject& object);

}  // namespace WindowUtils
