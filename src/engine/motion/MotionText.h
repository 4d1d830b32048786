#pragma once

#include <optional>

#include "base/ContentNode.h"

struct AssetFile;

// Authored motion is short to write. This brings it into the form of the records that it fills:
//
//     {path: Coin, field: position.y, keys: [[0, 5], [1.2, 0, ease-out]]}     time, value, how it comes there
//     {time: 0.8, call: ReceiveIntValue, value: 1}
//     {class: AnimationTrack, ...}                                            in place of "$type"
//
// A clip without a length ends with its last key or event.
namespace MotionText {

// May be called from any thread. None when the file cannot be read at all.
std::optional<ContentNode> Parse(AssetFile& file);

}  // namespace MotionText
