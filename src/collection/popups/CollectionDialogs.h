#pragma once

#include <functional>
#include <string>

// The dialogs that several parts of the collection show. All take keys, and finished texts only as `body`.
namespace CollectionDialogs {

inline constexpr int32_t MaxGems_ = 99'999;

void TellSaveFailed();

// Shows a warning over another dialog; `onConfirmed` runs when that one is back.
void Warn(const std::string& titleKey, const std::string& body, std::function<void()> onConfirmed);
void WarnOfGemOverflow(std::function<void()> onConfirmed);

}  // namespace CollectionDialogs
